"""Reads the SVG files that people draw, whether they wrote them or saved them from Inkscape."""
import re
import xml.etree.ElementTree as ET

from package import Fault

SVG, HREF = "{http://www.w3.org/2000/svg}", "{http://www.w3.org/1999/xlink}href"
REFERENCE = re.compile(r'(?:url\(|href=")#([\w.-]+)')
PIXELS = re.compile(r"^(-?[\d.]+)px$")
LAYER = "{http://www.inkscape.org/namespaces/inkscape}groupmode"
# What Inkscape calls things until somebody gives them a name.
NAMELESS = re.compile(r"(layer|g|path|rect|circle|ellipse|text|image|use)\d+(-\d+)*")
SHAPES = ("path", "rect", "circle", "ellipse", "line", "polyline", "polygon")


def read(path):
    """What is drawn there, and what that shares, such as gradients; both as {name: element}."""
    try:
        root = ET.fromstring(path.read_text("utf-8"))
    except ET.ParseError as error:
        raise Fault(path, f"this is no SVG: {error}") from None
    layers = [element for element in root.iter() if element.get(LAYER)]
    move_back(root, layers)
    tidy(root)
    things = {}
    for thing, is_seen in lying_on(root, layers):
        name = thing.get("id")
        if not NAMELESS.fullmatch(name):
            things[name] = thing
        elif is_seen:
            raise Fault(path, f"{name} belongs to nothing that has a name; put it into a group that has one, "
                              "give it an ID of its own, or hide it")
    for name, thing in things.items():
        for shape in colourless(thing):
            raise Fault(path, f"{shape.get('id', shape.tag)} in {name} has no colour; Inkscape drops those such as $cloth "
                              "when it makes a new path")
    return things, {element.get("id"): element for defs in root.iter("defs") for element in defs}


def move_back(root, layers):
    """Inkscape fits the page to a drawing by moving all of it: groups by their transform, a path point by point."""
    moves = [group.get("transform", "") for group in root.iterfind(f"{SVG}g")]
    move = max(moves, key=moves.count, default="")
    is_shared = moves.count(move) > len(moves) / 2
    # A page that was never fitted has no size. Who has a single thing has moved it himself, but nobody moves a layer.
    if root.get("width") and move.startswith("translate") and is_shared and (len(moves) > 1 or layers):
        for thing in root:
            thing.set("transform", f"scale(-1) {move} scale(-1) {thing.get('transform', '')}")
        names = [f"#{thing.get('id')}" for thing in root]
        for clone in root.iter(f"{SVG}use"):
            # Inkscape has taken the move out of it, for it comes along with what it shows.
            if clone.get(HREF) in names:
                clone.set("transform", f"{clone.get('transform', '')} {move}")


def lying_on(paper, layers):
    """What has an ID there or on a layer, and whether it is seen. A layer with a name of its own is a thing itself."""
    for thing in paper:
        # Whoever draws one hides the others, which lie under it.
        is_seen = thing.attrib.pop("display", None) != "none"
        if thing in layers and NAMELESS.fullmatch(thing.get("id", "")):
            for inner, is_inner_seen in lying_on(thing, layers):
                inner.set("transform", f"{thing.get('transform', '')} {inner.get('transform', '')}")
                yield inner, is_seen and is_inner_seen
        elif thing.tag != "defs" and thing.get("id"):
            yield thing, is_seen


def colourless(drawing):
    """Shapes that would be black, or not seen at all."""
    is_painted = any(drawing.get(paint, "none") != "none" for paint in ("fill", "stroke"))
    if is_painted or drawing.tag in ("defs", "clipPath", "mask"):
        return
    if drawing.tag in SHAPES:
        yield drawing
    for part in drawing:
        yield from colourless(part)


def tidy(element):
    """Without an editor's own notes, and with attributes in place of a style, which wins over them."""
    element.tag = element.tag.removeprefix(SVG)
    written = {"href" if name == HREF else name: value for name, value in element.attrib.items()}
    for rule in written.pop("style", "").split(";"):
        name, _, value = rule.partition(":")
        written[name.strip()] = value.strip()
    element.attrib.clear()
    element.attrib.update((name, PIXELS.sub(r"\1", value)) for name, value in written.items() if name[:1].isalpha())
    for child in list(element):
        tidy(child)
        if child.tag[0] == "{" or child.tag in ("title", "desc", "metadata"):
            element.remove(child)


def referred(drawing, shared):
    """The text of all that a drawing refers to, and of what this refers to."""
    found = {}

    def follow(text):
        for key in REFERENCE.findall(text):
            if key in shared and key not in found:
                found[key] = ET.tostring(shared[key], encoding="unicode")
                follow(found[key])

    follow(drawing)
    return "".join(found.values())
