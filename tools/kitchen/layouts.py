"""Compiles layouts (res/ui/**/*.layout) into what the engine reads. docs/layouts.md tells how they are
written.

layout_source.py cuts lines into words and puts in the pieces; here every widget gets its size and place.
`X.layout` becomes `X.json`; `X.bin.layout`, or any other second ending, becomes `X.bin` in the binary form.
"""
import json
import pathlib
import re
import struct

from layout_source import FLAGS, NUMBER, SIDES, Book, read_lines
from package import Fault, sources

SCREEN = (1136, 640)

# What each kind may be told, besides what every kind may.
COMMON = {"name", "tag", "z", "scale", "rotation", "opacity", "tint", "w", "h"}
WORDS = {"text", "size", "color", "face", "outline", "outlineColor"}
KINDS = {
    "panel": {"back", "shade"},
    "image": {"picture"},
    "button": WORDS | {"picture", "pressed", "disabled"},
    "text": WORDS | {"align", "valign", "wrap", "fit", "shadow"},
    "digits": {"text", "picture", "cell", "first"},
    "bar": {"picture", "percent"},
    "slider": {"picture", "fill", "knob", "percent"},
    "check": {"picture", "tick"},
    "edit": {"text", "picture", "placeholder", "size", "color", "align", "max"},
    "list": {"back", "shade", "margin", "gravity"},
    "scroll": {"back", "shade", "inner"},
    "page": {"back", "shade"},
    "rich": set(),
}
CORNER_KINDS = {"panel", "list", "scroll", "page"}


def number(text, where):
    if not re.fullmatch(NUMBER, text):
        raise Fault(where, f"{text!r} is no number")
    value = float(text)
    return int(value) if value.is_integer() else value


class Pictures:
    """Sizes and stretchable middles of the pictures in the package."""

    def __init__(self, package):
        self._package = package
        self._sizes = {}
        slices = package / "res" / "nine-slices.json"
        self.slices = json.loads(slices.read_text()) if slices.exists() else {}

    def path(self, name, where, state=""):
        """`close` is short for res/pieces/close.png. A button adds the letter of its state."""
        path = name if "/" in name else f"res/pieces/{name}"
        if not path.endswith((".png", ".jpg")):
            path += f"{state}.png"
        if not (self._package / path).is_file():
            if state in ("_S", "_D"):
                return None
            raise Fault(where, f"there is no picture {path}")
        return path

    def size(self, path):
        if path not in self._sizes:
            with open(self._package / path, "rb") as file:
                head = file.read(24)
                self._sizes[path] = (struct.unpack(">II", head[16:24]) if head[1:4] == b"PNG"
                                     else self._jpeg_size(file))
        return self._sizes[path]

    @staticmethod
    def _jpeg_size(file):
        file.seek(2)
        while True:
            mark, length = struct.unpack(">HH", file.read(4))
            if 0xFFC0 <= mark <= 0xFFCF and mark not in (0xFFC4, 0xFFC8, 0xFFCC):
                height, width = struct.unpack(">xHH", file.read(5))
                return width, height
            file.seek(length - 2, 1)


class Place:
    """What a line says about one axis: distances to both edges, a corner or a middle."""

    def __init__(self):
        self.near = self.far = self.corner = self.middle = None
        self.centered = False

    def is_open(self):
        return (self.near, self.far, self.corner, self.middle) == (None,) * 4 and not self.centered

    def solve(self, length, room, anchor, scale):
        """(length, position of the anchor, anchor). Without a length, as for texts that are as wide as
        they turn out, the anchor is put where the text is held."""
        if length is None and self.near is not None and self.far is not None:
            length = (room - self.near - self.far) / scale
        start = self.corner if self.corner is not None else self.near
        if length is None:
            if self.middle is not None:
                return None, self.middle, 0.5
            if start is not None:
                return None, start, 0
            if self.far is not None:
                return None, room - self.far, 1
            return (None, room / 2, 0.5) if self.centered else (None, 0, 0)
        shown = length * scale
        if start is None:
            if self.middle is not None:
                start = self.middle - shown / 2
            elif self.far is not None:
                start = room - self.far - shown
            else:
                start = (room - shown) / 2 if self.centered else 0
        return length, start + anchor * shown, anchor


class Compiler:
    def __init__(self, book, pictures):
        self.book, self.pictures = book, pictures

    def widget(self, line, room, flow=None):
        kind = line.words[0][1]
        if line.words[0][0] != "" or kind not in KINDS:
            known = ", ".join([*KINDS, *self.book.pieces])
            raise Fault(line.where, f"{kind!r} is neither a kind of widget nor a piece; known are {known}")
        values, across, up, own_flow = self._read(line, kind)
        node = {"kind": kind}
        native = self._pictures(node, kind, values, line.where)
        width = values.pop("w", None)
        height = values.pop("h", None)
        width = number(width, line.where) if width is not None else None
        height = number(height, line.where) if height is not None else None

        if flow:
            flow.take(across, up)
        if kind not in ("text", "rich", "digits"):
            stretched_x = across.near is not None and across.far is not None
            stretched_y = up.near is not None and up.far is not None
            width = width if width is not None or stretched_x else (native or room)[0]
            height = height if height is not None or stretched_y else (native or room)[1]
        anchor = 0 if kind in CORNER_KINDS else 0.5
        scale = number(values.get("scale", "1"), line.where)
        width, x, anchor_x = across.solve(width, room[0], anchor, scale)
        height, y, anchor_y = up.solve(height, room[1], anchor, scale)
        node["x"], node["y"] = x, y
        if (anchor_x, anchor_y) != (anchor, anchor):
            node["anchor"] = [anchor_x, anchor_y]
        if kind == "text" and anchor_x == 0.5 and (across.centered or across.middle is not None):
            node["align"] = "center"
        elif kind == "text" and across.far is not None and across.near is None:
            node["align"] = "right"
        if (width, height) != native:
            if width is not None:
                node["w"] = width
            if height is not None:
                node["h"] = height
            middle = self.pictures.slices.get(node.get("picture"))
            if middle:
                node["slice"] = middle
        self._settle(node, values, line.where)
        if flow:
            flow.advance(width if width is not None else guessed_width(node),
                         height if height is not None else node.get("size", 20) * 1.25)

        size = (width or 0, height or 0)
        inner_flow = Flow(*own_flow, size) if own_flow else None
        if line.below:
            node["children"] = [self.widget(each, size, inner_flow) for each in line.below]
        return tidy(node)

    def _read(self, line, kind):
        values = dict(self.book.usual.get(kind, {}))
        across, up, flow = Place(), Place(), None
        words, at = line.words[1:], 0

        def distance(otherwise):
            nonlocal at
            if at < len(words) and words[at][0] == "" and re.fullmatch(NUMBER, words[at][1]):
                at += 1
                return number(words[at - 1][1], line.where)
            return otherwise

        while at < len(words):
            key, value = words[at]
            at += 1
            if key:
                if key not in KINDS[kind] | COMMON:
                    raise Fault(line.where, f"{kind} has no {key!r}")
                values[key] = value
            elif pair := re.fullmatch(rf"(@?)({NUMBER}),({NUMBER})", value):
                across, up = Place(), Place()
                what = "middle" if pair[1] else "corner"
                setattr(across, what, number(pair[2], line.where))
                setattr(up, what, number(pair[3], line.where))
            elif pair := re.fullmatch(rf"({NUMBER})x({NUMBER})", value):
                values["w"], values["h"] = pair.groups()
            elif value in SIDES:
                place = across if value in ("left", "right") else up
                setattr(place, "near" if value in ("left", "bottom") else "far", distance(0))
            elif value == "fill":
                across.near = across.far = up.near = up.far = distance(0)
            elif value == "center":
                across.centered = up.centered = True
            elif value in ("across", "down"):
                flow = (value, distance(0))
            elif value in FLAGS:
                flag, meaning = FLAGS[value]
                values[flag] = meaning
            else:
                raise Fault(line.where, f"{value!r} means nothing here")
        return values, across, up, flow

    def _pictures(self, node, kind, values, where):
        """Puts in the pictures and gives the size of the one that counts."""
        for key in ("picture", "pressed", "disabled", "fill", "knob", "tick"):
            name = values.pop(key, None)
            if not name:
                continue
            state = "_N" if kind == "button" and key == "picture" or key == "knob" else ""
            node[key] = self.pictures.path(name, where, state)
            if kind == "button" and node[key].endswith("_N.png"):
                stem = node[key][:-len("_N.png")]
                node["pressed"] = self.pictures.path(stem, where, "_S")
                node["disabled"] = self.pictures.path(stem, where, "_D")
        return self.pictures.size(node["picture"]) if "picture" in node else None

    def _settle(self, node, values, where):
        for key, value in values.items():
            if key in ("color", "outlineColor", "back", "tint"):
                node[key] = self.book.color(value, where)
            elif key in ("cell", "inner", "shadow"):
                node[key] = [number(part, where) for part in re.split("[x,]", value)]
            elif isinstance(value, bool) or key in ("name", "text", "placeholder", "face", "align", "valign",
                                                    "first", "direction", "gravity"):
                node[key] = value
            else:
                node[key] = number(value, where)


class Flow:
    """Places children one after another: from the left, or from the top down."""

    def __init__(self, direction, gap, size):
        self.down, self.gap, self.at, self.size = direction == "down", gap, 0, size

    def take(self, across, up):
        place = up if self.down else across
        self.placed = place.is_open()
        if self.placed:
            if self.down:
                place.far = self.at
            else:
                place.near = self.at
        other = across if self.down else up
        if other.is_open():
            other.centered = True

    def advance(self, width, height):
        if self.placed:
            self.at += (height if self.down else width) + self.gap


def guessed_width(node):
    size = node.get("size", 20)
    return sum(size if ord(c) >= 0x2E80 else size * 0.55 for c in node.get("text", ""))


def tidy(node):
    """Without what says nothing, and whole numbers as such."""
    def short(value):
        return int(value) if isinstance(value, float) and value.is_integer() else value

    return {key: [short(v) for v in value] if isinstance(value, list) and key != "children" else short(value)
            for key, value in node.items() if value is not None and value != ""}


def packed(value):
    """The binary form: MessagePack as the engine reads it."""
    if value is None or isinstance(value, bool):
        return {None: b"\xc0", False: b"\xc2", True: b"\xc3"}[value]
    if isinstance(value, int):
        return struct.pack(">Bq", 0xD3, value)
    if isinstance(value, float):
        return struct.pack(">Bd", 0xCB, value)
    if isinstance(value, str):
        data = value.encode()
        return struct.pack(">BH", 0xDA, len(data)) + data
    if isinstance(value, list):
        return struct.pack(">BH", 0xDC, len(value)) + b"".join(map(packed, value))
    return struct.pack(">BH", 0xDE, len(value)) + b"".join(packed(k) + packed(v) for k, v in value.items())


def compile_file(path, shown, book, pictures):
    lines = read_lines(path, shown)
    if len(lines) != 1:
        raise Fault(shown, "a layout is one widget that holds all others")
    return Compiler(book, pictures).widget(book.put_in(lines[0]), SCREEN)


def compile_folder(source_folder, target_folder):
    """Compiles all layouts below `source_folder` to the same places below `target_folder`, a folder
    "res/ui" of the package. Results whose source has gone are removed."""
    source_folder, target_folder = pathlib.Path(source_folder), pathlib.Path(target_folder)
    pictures = Pictures(target_folder.parent.parent)
    piece_files = [source_folder / "pieces.layout", *sources(source_folder, "pieces/*.layout")]
    book = Book(line for path in piece_files for line in read_lines(path, str(path.relative_to(source_folder))))
    list_file = target_folder / "layouts.txt"
    former = set(list_file.read_text().splitlines()) if list_file.exists() else set()
    made = set()
    target_folder.mkdir(parents=True, exist_ok=True)
    for path in sources(source_folder, "**/*.layout"):
        if path in piece_files:
            continue
        inner = path.relative_to(source_folder)
        node = compile_file(path, str(inner), book, pictures)
        target = target_folder / inner.with_suffix("")
        if target.suffix:
            data = packed(node)
        else:
            target = target.with_suffix(".json")
            data = json.dumps(node, ensure_ascii=False, separators=(",", ":")).encode()
        name = str(target.relative_to(target_folder))
        made.add(name)
        if name not in former:
            # Noted before it is there: whatever breaks this run off, a later one knows what to remove.
            with list_file.open("a") as noted:
                noted.write(f"{name}\n")
        target.parent.mkdir(parents=True, exist_ok=True)
        if not target.exists() or target.read_bytes() != data:
            target.write_bytes(data)
    for gone in former - made:
        (target_folder / gone).unlink(missing_ok=True)
    list_file.write_text("".join(f"{name}\n" for name in sorted(made)))
