"""The drawn parts of figures: how large they are, their colours and their outlines."""
import cmath
import copy
import math
import re

from colours import mixed
from figure_geometry import applied, times

INK = "#1a1418"
OUTLINE = 1.5

NUMBER = re.compile(r"[-+]?(?:\d+\.?\d*|\.\d+)(?:[eE][-+]?\d+)?")
PATH = re.compile(r"([a-zA-Z])|(" + NUMBER.pattern + ")")
ARGUMENTS = {"m": 2, "l": 2, "h": 1, "v": 1, "c": 6, "s": 4, "q": 4, "t": 2, "a": 7, "z": 0}


def arc_points(start, across, high, lean, is_long, is_clockwise, end):
    """Points on a part of an ellipse, seen as a circle of size 1 round 0."""
    axis = cmath.rect(1, math.radians(lean))
    first, last = (complex((p / axis).real / across, (p / axis).imag / high) for p in (start, end))
    size = max(abs(last - first) / 2, 1)  # One that is too small to reach the end is larger.
    first, last = first / size, last / size
    way = last - first
    aside = math.sqrt(max(1 / abs(way) ** 2 - 1 / 4, 0)) * (1 if is_long != is_clockwise else -1)
    centre = (first + last) / 2 + way * 1j * aside
    turn = cmath.phase((last - centre) / (first - centre)) % math.tau - (0 if is_clockwise else math.tau)
    for step in range(1, 13):
        point = (centre + (first - centre) * cmath.rect(1, turn * step / 12)) * size
        point = complex(point.real * across, point.imag * high) * axis
        yield point.real, point.imag


def path_points(d):
    """Points on a path, close enough for its box."""
    tokens = [(c or float(n)) for c, n in PATH.findall(d)]
    points, x, y, start, control, i, command = [], 0.0, 0.0, (0.0, 0.0), None, 0, "M"
    while i < len(tokens):
        if isinstance(tokens[i], str):
            command = tokens[i]
            i += 1
        kind, relative = command.lower(), command.islower()
        if kind not in ARGUMENTS:
            raise ValueError(f"path command {command} is not known here")
        count = ARGUMENTS[kind]
        if kind == "z":
            x, y = start
            continue
        values = tokens[i:i + count]
        if len(values) < count or any(isinstance(v, str) for v in values):
            raise ValueError("broken path: " + d[:40])
        i += count
        ox, oy = (x, y) if relative else (0.0, 0.0)
        if kind == "h":
            x = ox + values[0]
        elif kind == "v":
            y = oy + values[0]
        elif kind == "a":
            end = ox + values[5], oy + values[6]
            if values[0] and values[1] and end != (x, y):
                points += arc_points(complex(x, y), *values[:5], complex(*end))
            x, y = end
        else:
            p = [(ox + values[k], oy + values[k + 1]) for k in range(0, count, 2)]
            if kind == "s":
                p.insert(0, (2 * x - control[0], 2 * y - control[1]) if control else (x, y))
            if kind == "t":
                p.insert(0, (2 * x - control[0], 2 * y - control[1]) if control else (x, y))
            for step in range(1, 13) if len(p) > 1 else ():
                t = step / 12
                line = [(x, y)] + p
                while len(line) > 1:
                    line = [(a[0] + (b[0] - a[0]) * t, a[1] + (b[1] - a[1]) * t)
                            for a, b in zip(line, line[1:])]
                points.append(line[0])
            control = p[-2] if len(p) > 1 else None
            x, y = p[-1]
            if kind == "m":
                start = (x, y)
                command = "l" if relative else "L"
        points.append((x, y))
    return points


def svg_transform(text):
    """An SVG transform as a matrix; y downwards, so a positive turn is clockwise there as well."""
    m = (1, 0, 0, 1, 0, 0)
    for name, inside in re.findall(r"(\w+)\(([^)]*)\)", text or ""):
        v = [float(n) for n in NUMBER.findall(inside)]
        if name == "translate":
            n = (1, 0, 0, 1, v[0], v[1] if len(v) > 1 else 0)
        elif name == "scale":
            n = (v[0], 0, 0, v[-1], 0, 0)
        elif name == "rotate":
            c, s = math.cos(math.radians(v[0])), math.sin(math.radians(v[0]))
            x, y = v[1:] or (0, 0)
            n = (c, s, -s, c, x - c * x + s * y, y - s * x - c * y)
        elif name == "matrix":
            n = v
        else:
            raise ValueError(f"transform {name} is not known here")
        m = times(m, n)
    return m


def size_of(m):
    """How many times as large things are drawn."""
    return math.sqrt(abs(m[0] * m[3] - m[1] * m[2]))


def thickness(shape):
    """Of its own line."""
    return float(shape.get("stroke-width", 1)) if shape.get("stroke", "none") != "none" else 0


def box_of(element, outer=(1, 0, 0, 1, 0, 0)):
    """Left, top, right, bottom of what an element draws."""
    if element.get("filter", "none") != "none":
        raise ValueError("a blur would be cut off here; a gradient fades, too")
    m = times(outer, svg_transform(element.get("transform")))
    get = lambda key: float(element.get(key, 0))
    points, tag = [], element.tag
    if tag == "path":
        points = path_points(element.get("d"))
    elif tag in ("circle", "ellipse"):
        rx, ry = (get("r"), get("r")) if tag == "circle" else (get("rx"), get("ry"))
        points = [(get("cx") + rx * math.cos(k / 32 * math.pi), get("cy") + ry * math.sin(k / 32 * math.pi))
                  for k in range(64)]
    elif tag == "rect":
        points = [(get("x") + i * get("width"), get("y") + j * get("height")) for i in (0, 1) for j in (0, 1)]
    elif tag == "text":
        if len("".join(element.itertext()).strip()) > 1 or element.get("text-anchor") != "middle":
            raise ValueError("a text here is one centred sign; make others a path")
        size = get("font-size")
        points = [(get("x") + i * size, get("y") + j * size) for i in (-.5, .5) for j in (-.88, .12)]
    elif tag not in ("g", "tspan"):
        raise ValueError(f"<{tag}> is not known here")
    edge = thickness(element) / 2 * size_of(m)
    points = [applied(m, *p) for p in points]
    boxes = [(min(p[0] for p in points) - edge, min(p[1] for p in points) - edge,
              max(p[0] for p in points) + edge, max(p[1] for p in points) + edge)] if points else []
    boxes += [b for b in (box_of(child, m) for child in element) if b]
    if not boxes:
        return None
    return (min(b[0] for b in boxes), min(b[1] for b in boxes), max(b[2] for b in boxes), max(b[3] for b in boxes))


SHADES = {"": lambda c: c, "-dark": lambda c: mixed(c, "#2a1c3c", 0.3), "-deep": lambda c: mixed(c, "#1c1430", 0.55),
          "-light": lambda c: mixed(c, "#fff6e0", 0.38)}


def outline_of(element):
    """The silhouette of a part, a little larger, in ink."""
    if element.get("plain"):
        return None
    out = copy.deepcopy(element)
    ink(out)
    return out


def ink(shape, size=1):
    """It is as thick round what is drawn `size` times as large."""
    size *= size_of(svg_transform(shape.get("transform")))
    for child in list(shape):
        if child.get("inner"):
            shape.remove(child)
        else:
            ink(child, size)
    if shape.tag == "g":
        return
    shape.set("stroke-width", str(thickness(shape) + 2 * OUTLINE / size))
    shape.set("stroke", INK)
    shape.set("stroke-linejoin", "round")
    if shape.get("fill") != "none":
        shape.set("fill", INK)
    for opacity in ("opacity", "fill-opacity", "stroke-opacity"):
        shape.attrib.pop(opacity, None)
