"""Makes the figures that the engine plays out of their sources, see docs/figures.md.

`compile_folder` turns every X.figure below a folder into X.export and X.png. Movements are drawn as a
few poses; what a person would add by hand between them is worked out here once: legs that reach their
feet, hair and cloth that lag behind, the light that follows a blade.
"""

import concurrent.futures
import copy
import hashlib
import json
import math
import os
import pathlib
import re
import subprocess
import sys
import xml.etree.ElementTree as ET

from package import Fault

ROOT = pathlib.Path(__file__).resolve().parents[2]
ART = ROOT / "art" / "figure"
RATE = 30
PIXELS = 2  # a design unit in the picture, so that figures stay sharp on fine displays
INK = "#1a1418"
OUTLINE = 1.5
CHANNELS = ("a", "x", "y", "sx", "sy", "o")
REST = {"a": None, "x": 0.0, "y": 0.0, "sx": 1.0, "sy": 1.0, "o": 1.0}


# ---------------------------------------------------------------- small geometry

def turned(x, y, degrees):
    """The point turned clockwise, y upwards."""
    r = math.radians(degrees)
    return x * math.cos(r) + y * math.sin(r), -x * math.sin(r) + y * math.cos(r)


def clock(dx, dy):
    """The angle of a direction: 0 down, 90 forward (left), 180 up."""
    return math.degrees(math.atan2(-dx, -dy))


def matrix(a, x, y, sx, sy):
    r = math.radians(a)
    return (math.cos(r) * sx, -math.sin(r) * sx, math.sin(r) * sy, math.cos(r) * sy, x, y)


def times(m, n):
    return (m[0] * n[0] + m[2] * n[1], m[1] * n[0] + m[3] * n[1],
            m[0] * n[2] + m[2] * n[3], m[1] * n[2] + m[3] * n[3],
            m[0] * n[4] + m[2] * n[5] + m[4], m[1] * n[4] + m[3] * n[5] + m[5])


def applied(m, x, y):
    return m[0] * x + m[2] * y + m[4], m[1] * x + m[3] * y + m[5]


def near(angle, to):
    """The same direction as `angle`, written as the number closest to `to`."""
    return angle + 360 * round((to - angle) / 360)


# ---------------------------------------------------------------- parts

NUMBER = re.compile(r"[-+]?(?:\d+\.?\d*|\.\d+)(?:[eE][-+]?\d+)?")
PATH = re.compile(r"([a-zA-Z])|(" + NUMBER.pattern + ")")
ARGUMENTS = {"m": 2, "l": 2, "h": 1, "v": 1, "c": 6, "s": 4, "q": 4, "t": 2, "z": 0}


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
            n = (c, s, -s, c, 0, 0)
        else:
            raise ValueError(f"transform {name} is not known here")
        m = times(m, n)
    return m


def box_of(element, outer=(1, 0, 0, 1, 0, 0)):
    """Left, top, right, bottom of what an element draws."""
    m = times(outer, svg_transform(element.get("transform")))
    get = lambda key: float(element.get(key, 0))
    points, tag = [], element.tag
    if tag == "path":
        points = path_points(element.get("d"))
    elif tag in ("circle", "ellipse"):
        rx, ry = (get("r"), get("r")) if tag == "circle" else (get("rx"), get("ry"))
        points = [(get("cx") + rx * math.cos(k / 8 * math.pi), get("cy") + ry * math.sin(k / 8 * math.pi))
                  for k in range(16)]
    elif tag == "rect":
        points = [(get("x") + i * get("width"), get("y") + j * get("height")) for i in (0, 1) for j in (0, 1)]
    elif tag != "g":
        raise ValueError(f"<{tag}> is not known here")
    edge = get("stroke-width") / 2 if element.get("stroke") else 0
    edge *= math.sqrt(abs(m[0] * m[3] - m[1] * m[2]))
    points = [applied(m, *p) for p in points]
    boxes = [(min(p[0] for p in points) - edge, min(p[1] for p in points) - edge,
              max(p[0] for p in points) + edge, max(p[1] for p in points) + edge)] if points else []
    boxes += [b for b in (box_of(child, m) for child in element) if b]
    if not boxes:
        return None
    return (min(b[0] for b in boxes), min(b[1] for b in boxes), max(b[2] for b in boxes), max(b[3] for b in boxes))


def mixed(colour, other, share):
    a, b = (tuple(int(c[i:i + 2], 16) for i in (1, 3, 5)) for c in (colour, other))
    return "#" + "".join(f"{round(p + (q - p) * share):02x}" for p, q in zip(a, b))


SHADES = {"": lambda c: c, "-dark": lambda c: mixed(c, "#2a1c3c", 0.3), "-deep": lambda c: mixed(c, "#1c1430", 0.55),
          "-light": lambda c: mixed(c, "#fff6e0", 0.38)}


def outline_of(element):
    """The silhouette of a part, a little larger, in ink."""
    if element.get("plain"):
        return None
    out = copy.deepcopy(element)
    for shape in list(out.iter()):
        for child in list(shape):
            if child.get("inner"):
                shape.remove(child)
        if shape.tag == "g":
            continue
        width = float(shape.get("stroke-width", 0)) if shape.get("stroke") else 0
        shape.set("stroke-width", str(width + 2 * OUTLINE))
        shape.set("stroke", INK)
        shape.set("stroke-linejoin", "round")
        if shape.get("fill") != "none":
            shape.set("fill", INK)
        shape.attrib.pop("opacity", None)
    return out


# ---------------------------------------------------------------- the source of a figure

class Source:
    """What the text of a figure and the files it uses say."""

    def __init__(self, path):
        self.path = path
        self.name = path.stem
        self.size = 1.0
        self.centred = False
        self.colours = {}
        # The light of a blade stays where the blade was, whatever the body does.
        self.bones = {"body": (None, 0.0, 0.0), "sweep": (None, 0.0, 0.0)}
        self.hung = {}
        self.layers = {}
        self.shown = {}
        self.reaches = {}
        self.grips = {}
        self.trails = {}
        self.late = {}
        self.pivot = (0.0, 0.0)
        self.loose = []
        self.hidden = set()
        self.poses = {"rest": {}}
        self.moves = {}
        self.only = None
        self.parts = {}
        self.defs = {}
        self.files = []
        self.where = ""
        self.read(path)
        if self.only is not None:
            missing = [m for m in self.only if m not in self.moves]
            if missing:
                raise Fault(self.short(path), f"no movement {missing[0]}")
            self.moves = {m: self.moves[m] for m in self.only}
        if not self.moves:
            raise Fault(self.short(path), "no movements")

    @staticmethod
    def short(path):
        return os.path.relpath(path, ROOT)

    def fail(self, text):
        raise Fault(self.where, text)

    def read(self, path):
        if path in self.files:
            return
        if not path.exists():
            self.fail(f"no file {self.short(path)}")
        self.files.append(path)
        move = None
        for number, raw in enumerate(path.read_text("utf-8").splitlines(), 1):
            self.where = f"{self.short(path)}:{number}"
            text = re.sub(r"(^|\s)#(\s.*|$)", "", raw).rstrip()
            if not text:
                continue
            try:
                if text[0] in " \t":
                    if move is None:
                        self.fail("an indented line belongs under a move")
                    self.key(move, text.strip())
                    continue
                word, _, rest = text.partition(" ")
                operation = getattr(self, "do_" + word, None)
                if operation is None:
                    self.fail(f"unknown word {word}")
                move = operation(rest.strip())
            except (ValueError, IndexError, KeyError, ET.ParseError) as error:
                self.fail(f"can't read this: {error}")

    def bone(self, name):
        if name not in self.bones:
            self.fail(f"no bone {name}")
        return name

    def do_use(self, rest):
        here = self.where
        for name in rest.split():
            self.read(ART / f"{name}.rig")
            self.where = here

    def do_parts(self, rest):
        for name in rest.split():
            path = ART / f"{name}.svg"
            if not path.exists():
                self.fail(f"no file {self.short(path)}")
            self.files.append(path)
            root = ET.fromstring(re.sub(r'\sxmlns="[^"]*"', "", path.read_text("utf-8")))
            for element in root:
                if element.tag == "defs":
                    self.defs.update({child.get("id"): child for child in element})
                else:
                    self.parts[element.get("id")] = element

    def do_name(self, rest):
        self.name = rest

    def do_size(self, rest):
        self.size = float(rest)

    def do_centred(self, _):
        """The figure floats about its middle instead of standing on the ground."""
        self.centred = True

    def do_colour(self, rest):
        words = rest.split()
        for slot, value in zip(words[::2], words[1::2]):
            if not re.fullmatch("#[0-9a-fA-F]{6}", value):
                self.fail(f"{value} is no colour")
            self.colours[slot] = value.lower()

    def do_bone(self, rest):
        name, parent, x, y, *angle = rest.split()
        self.bones[name] = (self.bone(parent), float(x), float(y))
        self.hung[name] = float(angle[0]) if angle else 0.0

    def do_layer(self, rest):
        name, *bones = rest.split()
        self.layers[name] = [self.bone(b) for b in bones]

    def do_show(self, rest):
        bone, *parts = rest.split()
        self.shown[self.bone(bone)] = parts

    def do_reach(self, rest):
        foot, upper, lower, way = rest.split()
        self.reaches[self.bone(foot)] = (self.bone(upper), self.bone(lower), {"forward": 1, "back": -1}[way])

    def do_grip(self, rest):
        """An arm whose hand holds on to a point of another bone."""
        words = rest.split()
        if words[1] == "off":
            self.grips.pop(words[0], None)
            return
        hand, upper, lower, way, held, x, y = words
        self.grips[self.bone(hand)] = (self.bone(upper), self.bone(lower), {"forward": 1, "back": -1}[way],
                                       self.bone(held), float(x), float(y))

    def do_trail(self, rest):
        bone, *values = rest.split()
        length, stiffness, damping = (float(v) for v in values)
        self.trails[self.bone(bone)] = (length, stiffness, damping)

    def do_pivot(self, rest):
        """What the whole body turns about."""
        self.pivot = tuple(float(v) for v in rest.split())

    def do_late(self, rest):
        words = rest.split()
        for bone, frames in zip(words[::2], words[1::2]):
            self.late[self.bone(bone)] = float(frames)

    def do_loose(self, rest):
        """What does not count as the body when a blow looks for it."""
        self.loose = [self.bone(b) for b in rest.split()]

    def do_hidden(self, rest):
        """Not seen unless a pose gives it an opacity."""
        self.hidden.update(self.bone(b) for b in rest.split())

    def do_only(self, rest):
        self.only = rest.split()

    def do_pose(self, rest):
        head, _, items = rest.partition(":")
        name, *of = head.split()
        base = self.poses[of[1]] if len(of) == 2 and of[0] == "from" else {}
        self.poses[name] = self.changed(base, items)

    def do_move(self, rest):
        """`move NAME = OTHER` is the same movement under another name."""
        words = rest.split()
        name = words[0]
        if len(words) == 3 and words[1] == "=":
            self.moves[name] = self.moves[words[2]]
            return None
        move = {"loop": False, "wind": 0.0, "blend": 3.0, "keys": [], "events": [], "sweep": [], "strike": [], "where": self.where}
        options = iter(words[1:])
        for option in options:
            if option == "loop":
                move["loop"] = True
            elif option in ("wind", "blend"):
                move[option] = float(next(options))
            else:
                self.fail(f"unknown word {option}")
        self.moves[name] = move
        return move

    def key(self, move, text):
        when, _, rest = text.partition(" ")
        rest = rest.strip()
        if "-" in when:
            first, last = when.split("-")
            word, bone = rest.split()
            if word not in ("sweep", "strike"):
                self.fail(f"unknown word {word}")
            move[word].append((int(first), int(last), self.bone(bone)))
            return
        frame = int(when)
        if rest.startswith("event "):
            move["events"].append((frame, rest[6:].strip()))
            return
        name, _, items = rest.partition(",")
        if name.strip() not in self.poses:
            self.fail(f"no pose {name.strip()}")
        if move["keys"] and frame <= move["keys"][-1][0]:
            self.fail("frames must rise")
        if not move["keys"] and frame != 0:
            self.fail("a movement begins at frame 0")
        move["keys"].append((frame, self.changed(self.poses[name.strip()], items)))

    def changed(self, base, items):
        """A pose with some bones set anew: `bone angle x y s1.1 sx1 sy1 o50 =variant`."""
        pose = {bone: dict(value) for bone, value in base.items()}
        for item in filter(None, (i.strip() for i in items.split(","))):
            bone, *words = item.split()
            value = pose.setdefault(self.bone(bone), {})
            place = iter("axy")
            for word in words:
                if word[0] == "=":
                    value["v"] = word[1:]
                elif word[0] == "o":
                    value["o"] = float(word[1:]) / 100
                elif word[:2] in ("sx", "sy"):
                    value[word[:2]] = float(word[2:])
                elif word[0] == "s":
                    value["sx"] = value["sy"] = float(word[1:])
                else:
                    value[next(place, "?")] = float(word)
            if "?" in value:
                self.fail(f"too many numbers for {bone}")
        return pose


# ---------------------------------------------------------------- movement

class Rig:
    """Poses over time: bones in their order, joints, reaching limbs and what trails."""

    def __init__(self, source):
        self.source = source
        self.names = self.sorted_names()
        self.index = {name: i for i, name in enumerate(self.names)}
        self.parent = [self.index.get(source.bones[n][0], -1) for n in self.names]
        self.joint = [source.bones[n][1:] for n in self.names]
        self.rest = []
        for i, (x, y) in enumerate(self.joint):
            px, py = self.rest[self.parent[i]] if self.parent[i] >= 0 else (0, 0)
            self.rest.append((px + x, py + y))

    def sorted_names(self):
        """Parents first, though a figure may hang a bone on one that is written later."""
        names, bones = [], self.source.bones

        def add(name):
            if name not in names:
                if bones[name][0]:
                    add(bones[name][0])
                names.append(name)

        for name in bones:
            add(name)
        return names

    def settled(self, pose):
        """Every channel of every bone as numbers. Feet become the places they reach."""
        values = []
        for i, name in enumerate(self.names):
            value = {**REST, "v": "", "o": 0.0 if name in self.source.hidden else 1.0, **pose.get(name, {})}
            if value["a"] is None:
                # As drawn, a bone goes with its parent; feet stay flat.
                value["a"] = self.source.hung.get(name, 0.0)
                if self.parent[i] > 0 and name not in self.source.reaches:
                    value["a"] += values[self.parent[i]]["a"]
            values.append(value)
        for foot, (upper, lower, _) in self.source.reaches.items():
            given = pose.get(foot, {})
            if "x" in given or ("a" not in pose.get(upper, {}) and "a" not in pose.get(lower, {})):
                continue
            x, y = self.places(values)[self.index[foot]]
            rx, ry = self.rest[self.index[foot]]
            values[self.index[foot]].update(x=x - rx, y=y - ry)
        return values

    def places(self, values, solve=False):
        """Where the joints are inside the body; sets the angles of reaching limbs on the way."""
        places = [(0.0, 0.0)] * len(self.names)
        skipped = set(self.source.reaches)

        def place(i):
            p = self.parent[i]
            angle = values[p]["a"] if p > 0 else 0.0
            x, y = self.joint[i]
            if not solve or self.names[i] not in skipped:
                x, y = x + values[i]["x"], y + values[i]["y"]
            x, y = turned(x, y, angle)
            return (places[p][0] + x, places[p][1] + y) if p >= 0 else (x, y)

        for i in range(1, len(self.names)):
            places[i] = place(i)
        if solve:
            for foot, (upper, lower, way) in self.source.reaches.items():
                i = self.index[foot]
                x, y = self.rest[i][0] + values[i]["x"], self.rest[i][1] + values[i]["y"]
                self.reach(values, places, upper, lower, self.joint[i], way, x, y)
            for i in range(1, len(self.names)):
                places[i] = place(i)
            for hand, (upper, lower, way, held, hx, hy) in self.source.grips.items():
                h = self.index[held]
                x, y = turned(hx, hy, values[h]["a"])
                self.reach(values, places, upper, lower, self.joint[self.index[hand]], way,
                           places[h][0] + x, places[h][1] + y)
            for i in range(1, len(self.names)):
                places[i] = place(i)
        return places

    def reach(self, values, places, upper, lower, end, way, x, y):
        """Bends a limb of two bones so that its end comes to (x, y), or as near as it gets."""
        u, l = self.index[upper], self.index[lower]
        dx, dy = x - places[u][0], y - places[u][1]
        first, second = math.hypot(*self.joint[l]), math.hypot(*end)
        far = min(max(math.hypot(dx, dy), abs(first - second) + 0.01), first + second - 0.01)
        bend = math.degrees(math.acos((first ** 2 + far ** 2 - second ** 2) / (2 * first * far)))
        angle = clock(dx, dy) + way * bend
        kx, ky = turned(0, -first, angle)
        tx, ty = turned(0, -far, clock(dx, dy))
        values[u]["a"] = near(angle - clock(*self.joint[l]), values[u]["a"])
        values[l]["a"] = near(clock(tx - kx, ty - ky) - clock(*end), values[u]["a"])

    def locals(self, values):
        """Angles as they stand in the parent, as the engine wants them."""
        out = []
        for i, value in enumerate(values):
            p = self.parent[i]
            angle = value["a"] - (values[p]["a"] if p > 0 else 0)
            offset = (0, 0) if self.names[i] in self.source.reaches else (value["x"], value["y"])
            out.append({"a": angle, "x": self.joint[i][0] + offset[0], "y": self.joint[i][1] + offset[1],
                        "sx": value["sx"], "sy": value["sy"], "v": value["v"],
                        "o": value["o"] * (out[p]["o"] if p >= 0 else 1)})
        px, py = self.source.pivot
        tx, ty = turned(-px, -py, out[0]["a"])
        out[0].update(x=out[0]["x"] + px + tx, y=out[0]["y"] + py + ty)
        return out

    def matrices(self, frame):
        out = []
        for i, v in enumerate(frame):
            own = matrix(v["a"], v["x"], v["y"], v["sx"], v["sy"])
            out.append(times(out[self.parent[i]], own) if self.parent[i] >= 0 else own)
        return out


class Movement:
    """One movement as frames."""

    def __init__(self, rig, name, move):
        self.rig, self.name, self.loop = rig, name, move["loop"]
        self.thrusts = move["strike"]
        self.blend = move["blend"] / RATE
        self.events, self.sweeps = sorted(move["events"]), move["sweep"]
        keys = move["keys"]
        if not keys:
            raise Fault(move['where'], "no frames")
        self.times = [frame for frame, _ in keys]
        self.length = self.times[-1] + (0 if self.loop else 1)
        if self.length < 1:
            raise Fault(move['where'], "a looping movement needs a last key, which is the first again")
        if any(frame >= self.length for frame, _ in self.events):
            raise Fault(move['where'], "an event after the last frame")
        self.poses = [rig.settled(pose) for _, pose in keys]
        self.curves = [{c: self.curve([pose[i][c] for pose in self.poses]) for c in CHANNELS}
                       for i in range(len(rig.names))]
        self.frames = [rig.locals(self.values(f)) for f in range(self.length)]
        self.trail(move["wind"])
        self.smooth_turns()

    def curve(self, values):
        """Values with tangents that never swing beyond them; none when nothing changes."""
        if all(v == values[0] for v in values):
            return values[0]
        times, n = self.times, len(values)
        slopes = [(values[k + 1] - values[k]) / (times[k + 1] - times[k]) for k in range(n - 1)]

        def tangent(before, after):
            return 0.0 if before * after <= 0 else 2 * before * after / (before + after)

        inner = [tangent(slopes[k - 1], slopes[k]) for k in range(1, n - 1)]
        ends = tangent(slopes[-1], slopes[0]) if self.loop else 0.0
        return values, [ends] + inner + [ends]

    def at(self, curve, time):
        if not isinstance(curve, tuple):
            return curve
        values, tangents = curve
        times = self.times
        time = time % times[-1] if self.loop else min(max(time, 0), times[-1])
        k = max(i for i in range(len(times)) if times[i] <= time)
        if k == len(times) - 1:
            return values[-1]
        span = times[k + 1] - times[k]
        t = (time - times[k]) / span
        return ((1 + 2 * t) * (1 - t) ** 2 * values[k] + t * (1 - t) ** 2 * span * tangents[k]
                + t * t * (3 - 2 * t) * values[k + 1] + t * t * (t - 1) * span * tangents[k + 1])

    def values(self, time):
        late = self.rig.source.late
        out = []
        for i, name in enumerate(self.rig.names):
            when = time - late.get(name, 0)
            value = {c: self.at(self.curves[i][c], when) for c in CHANNELS}
            value["v"] = self.poses[max(k for k in range(len(self.times)) if self.times[k] <= time)][i]["v"]
            out.append(value)
        self.rig.places(out, solve=True)
        return out

    def trail(self, wind):
        """Hair and cloth as small weights on strings that want to hang as drawn."""
        rig, trails = self.rig, self.rig.source.trails
        if not trails:
            return
        steps, dt = 4, 1 / RATE / 4
        tips = {}
        order = [i for i, n in enumerate(rig.names) if n in trails]

        def advance(frame, time):
            gust = wind * (1 + 0.5 * math.sin(time / self.length * 2 * math.pi))
            matrices = rig.matrices(frame)
            for i in order:
                length, stiffness, damping = trails[rig.names[i]]
                parent = matrices[rig.parent[i]]
                jx, jy = applied(parent, frame[i]["x"], frame[i]["y"])
                # The angle the parent has turned by, in the figure.
                lean = math.degrees(math.atan2(-parent[1], parent[0]))
                rx, ry = turned(0, -length, lean + self.rig.source.hung.get(rig.names[i], 0))
                x, y, vx, vy = tips.get(i, (jx + rx, jy + ry, 0.0, 0.0))
                for _ in range(steps):
                    ax = stiffness * (jx + rx - x) - damping * vx + gust
                    ay = stiffness * (jy + ry - y) - damping * vy - 700
                    nx, ny = x + (vx + ax * dt) * dt, max(y + (vy + ay * dt) * dt, 2.0)
                    far = math.hypot(nx - jx, ny - jy) or 1.0
                    nx, ny = jx + (nx - jx) * length / far, jy + (ny - jy) * length / far
                    vx, vy = (nx - x) / dt, (ny - y) / dt
                    speed = math.hypot(vx, vy)
                    if speed > 900:
                        vx, vy = vx * 900 / speed, vy * 900 / speed
                    x, y = nx, ny
                tips[i] = (x, y, vx, vy)
                frame[i]["a"] = near(clock(x - jx, y - jy) - lean, 0)
                matrices[i] = times(parent, matrix(frame[i]["a"], frame[i]["x"], frame[i]["y"],
                                                   frame[i]["sx"], frame[i]["sy"]))
                for j in range(i + 1, len(matrices)):
                    if rig.parent[j] == i:
                        v = frame[j]
                        matrices[j] = times(matrices[i], matrix(v["a"], v["x"], v["y"], v["sx"], v["sy"]))

        # A loop is run until it meets itself; anything else starts from rest.
        lead = self.frames * (1 + 90 // self.length) if self.loop else [self.frames[0]] * 40
        for time, frame in enumerate(lead):
            advance(frame, time if self.loop else 0)
        for time, frame in enumerate(self.frames):
            advance(frame, time)

    def smooth_turns(self):
        """No jump by a full turn between two frames."""
        for before, after in zip(self.frames, self.frames[1:]):
            for b, a in zip(before, after):
                a["a"] = near(a["a"], b["a"])


# ---------------------------------------------------------------- the compiled figure

class Figure:
    def __init__(self, path):
        self.source = source = Source(path)
        self.rig = Rig(source)
        self.pictures = []  # {svg, box}
        self.displays = [[] for _ in self.rig.names]
        self.variants = [{} for _ in self.rig.names]
        for i, name in enumerate(self.rig.names):
            self.add_displays(i, name)
        self.order = self.drawing_order()
        self.movements, done = {}, {}
        for name, move in source.moves.items():
            if id(move) not in done:
                done[id(move)] = Movement(self.rig, name, move)
            self.movements[name] = done[id(move)]
        self.strikes = {}
        for movement in done.values():
            self.add_sweeps(movement)

    def drawn(self, element, far, part):
        text = ET.tostring(element, encoding="unicode")

        def colour(match):
            slot, shade = match.group(1), match.group(2) or ""
            if slot not in self.source.colours or shade not in SHADES:
                raise Fault(Source.short(self.source.path), f"part {part} wants the colour {match.group(0)[1:]}")
            return SHADES[shade](self.source.colours[slot])

        text = re.sub(r"\$([a-z0-9]+)(-[a-z]+)?", colour, text)
        if far:
            text = re.sub("#[0-9a-f]{6}", lambda m: mixed(m.group(0), "#241a38", 0.26), text)
        return text

    def add_picture(self, element, far, part, scale=PIXELS):
        try:
            box = box_of(element)
        except ValueError as error:
            raise Fault(Source.short(self.source.path), f"part {part}: {error}") from error
        used = [self.source.defs[d] for d in re.findall(r"url\(#([\w-]+)\)", ET.tostring(element, encoding="unicode"))
                if d in self.source.defs]
        text = "".join(self.drawn(d, far, part) for d in used) + self.drawn(element, far, part)
        number = len(self.pictures)
        text = re.sub(r'id="([\w-]+)"', rf'id="p{number}-\1"', text)
        text = re.sub(r"url\(#([\w-]+)\)", rf"url(#p{number}-\1)", text)
        self.pictures.append({"svg": text, "box": box, "scale": scale})
        return number

    def add_displays(self, i, name):
        shown = self.source.shown.get(name, [name] if name in self.source.parts else [])
        far = "far" in shown
        glow = "glow" in shown
        for part in (p for p in shown if p not in ("far", "glow", "-")):
            if part not in self.source.parts:
                raise Fault(Source.short(self.source.path), f"no part {part} for the bone {name}")
            for variant, element in self.source.parts.items():
                if variant != part and not variant.startswith(part + "."):
                    continue
                self.variants[i][variant[len(part) + 1:]] = len(self.displays[i])
                outline = None if glow else outline_of(element)
                display = {"picture": self.add_picture(element, far, part)}
                if outline is not None:
                    display["outline"] = self.add_picture(outline, False, part)
                if glow:
                    display["glow"] = True
                self.displays[i].append(display)

    def drawing_order(self):
        """Groups from back to front, in each all outlines before all fills. A bone that no layer
        names is drawn right after its parent."""
        layers = [list(bones) for bones in self.source.layers.values()] or [["body"]]
        named = {b for layer in layers for b in layer}
        for name in self.rig.names:
            if name in named:
                continue
            parent = self.source.bones[name][0]
            layer = next((l for l in layers if parent in l), layers[-1])
            layer.insert(layer.index(parent) + 1 if parent in layer else len(layer), name)
            named.add(name)
        order = []
        for layer in layers:
            bones = [self.rig.index[b] for b in layer]
            order += [[b, 0] for b in bones if any("outline" in d for d in self.displays[b])]
            order += [[b, 1] for b in bones]
        return order

    def add_sweeps(self, movement):
        """The light behind a blade: a crescent between where it was and where it is."""
        sweep = self.rig.index["sweep"]
        for frame in movement.frames:
            frame[sweep].update(o=0.0)
        strikes = self.strikes.setdefault(id(movement), {})
        for first, last, bone in movement.thrusts:
            i = self.rig.index[bone]
            for f in range(first, min(last + 1, movement.length)):
                l, t, r, b = self.pictures[self.displays[i][0]["picture"]]["box"]
                m = self.rig.matrices(movement.frames[f])[i]
                strikes.setdefault(f, []).extend(applied(m, x, -y) for x in (l, r) for y in (t, b))
        for first, last, bone in movement.sweeps:
            i = self.rig.index[bone]
            display = self.displays[i]
            if not display:
                continue
            top = self.pictures[display[0]["picture"]]["box"][3]
            for f in range(first + 1, min(last + 3, movement.length)):
                end = min(f, last)
                start = max(first, f - 3)
                if end - start < 0.2:
                    continue
                edge = []
                for k in range(49):
                    time = start + (end - start) * k / 48
                    m = self.rig.matrices(self.rig.locals(movement.values(time)))[i]
                    inner = 0.3 + 0.68 * (1 - k / 48) ** 1.5
                    edge.append((applied(m, 0, -top * 1.02), applied(m, 0, -top * inner)))
                if f <= last + 1:
                    strikes.setdefault(f, []).extend(p for pair in edge for p in pair)
                group = ET.Element("g")
                for k in range(0, 48, 2):
                    points = [p[0] for p in edge[k:]] + [p[1] for p in reversed(edge[k:])]
                    ET.SubElement(group, "path", fill="$sweep", opacity="0.065",
                                  d="M" + "L".join(f"{x:.1f} {-y:.1f}" for x, y in points) + "Z")
                ET.SubElement(group, "path", fill="none", stroke="#ffffff", opacity="0.85",
                              **{"stroke-width": "1.6", "stroke-linecap": "round"},
                              d="M" + "L".join(f"{p[0][0]:.1f} {-p[0][1]:.1f}" for p in edge[15:]))
                self.displays[sweep].append({"picture": self.add_picture(group, False, "sweep", 1)})
                movement.frames[f][sweep].update(a=0.0, x=0.0, y=0.0, sx=1.0, sy=1.0, v=len(self.displays[sweep]) - 1,
                                                 o=1.0 if f <= last else 0.55 if f == last + 1 else 0.25)

    def variant(self, i, value):
        if isinstance(value, int):
            return value
        return self.variants[i].get(value, 0)

    # Boxes

    def boxes(self, movement):
        """What the body covers in each frame: x, y, width, height in design units."""
        loose = set(self.source.trails) | set(self.source.loose) | {"sweep"}
        out = []
        for frame in movement.frames:
            matrices = self.rig.matrices(frame)
            box = None
            for i, name in enumerate(self.rig.names):
                if name in loose or self.source.bones[name][0] in loose or not self.displays[i] or frame[i]["o"] < 0.3:
                    continue
                l, t, r, b = self.pictures[self.displays[i][self.variant(i, frame[i]["v"])]["picture"]]["box"]
                m = matrices[i]
                cx, cy = applied(m, (l + r) / 2, -(t + b) / 2)
                # The part as an oval: its corners are hardly ever filled.
                ex = math.hypot(m[0] * (r - l) / 2, m[2] * (b - t) / 2)
                ey = math.hypot(m[1] * (r - l) / 2, m[3] * (b - t) / 2)
                box = grown(box, (cx - ex, cy - ey, cx + ex, cy + ey))
            out.append(self.measured(box))
        return out

    def measured(self, box):
        if box is None:
            return None
        s = self.source.size
        return [round(v * s) for v in (box[0], box[1], box[2] - box[0], box[3] - box[1])]

    def strike_boxes(self, movement):
        return {frame: self.measured((min(p[0] for p in points), min(p[1] for p in points),
                                      max(p[0] for p in points), max(p[1] for p in points)))
                for frame, points in sorted(self.strikes[id(movement)].items())}

    # Output

    def pack(self):
        """Places all pictures on one sheet, tall ones first, row by row."""
        s = self.source.size
        for p in self.pictures:
            l, t, r, b = p["box"]
            k = p["scale"] * s
            p["w"], p["h"] = math.ceil((r - l) * k) + 2, math.ceil((b - t) * k) + 2
        area = sum((p["w"] + 2) * (p["h"] + 2) for p in self.pictures)
        width = max(2 ** math.ceil(math.log2(math.sqrt(area) + 1)), 64)
        width = max(width, *(p["w"] + 4 for p in self.pictures))
        x = y = 2
        row = 0
        for p in sorted(self.pictures, key=lambda p: -p["h"]):
            if x + p["w"] + 2 > width:
                x, y, row = 2, y + row + 2, 0
            p["at"] = (x, y)
            x += p["w"] + 2
            row = max(row, p["h"])
        return width, y + row + 2

    def sheet(self, width, height):
        lines = [f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}">']
        for p in self.pictures:
            k = p["scale"] * self.source.size
            x, y = p["at"][0] + 1 - p["box"][0] * k, p["at"][1] + 1 - p["box"][1] * k
            lines.append(f'<g transform="translate({x:.3f} {y:.3f}) scale({k:g})">{p["svg"]}</g>')
        return "\n".join(lines + ["</svg>"])

    def export(self, made):
        """The data that engine/armature/ArmatureData reads."""
        width, height = self.pack()
        s = self.source.size
        movements = []
        for name, movement in self.movements.items():
            tracks = []
            for i in range(len(self.rig.names)):
                track = {}
                for channel, standard in (("x", 0), ("y", 0), ("a", 0), ("sx", 1), ("sy", 1), ("o", 1), ("v", 0)):
                    column = [self.variant(i, f[i]["v"]) if channel == "v" else f[i][channel] for f in movement.frames]
                    if channel in "xy":
                        column = [c * s for c in column]
                    digits = 1 if channel in "axy" else 2
                    column = [f"{round(c, digits) + 0:g}" for c in column]
                    if any(c != f"{standard}" for c in column):
                        track[channel] = column[0] if len(set(column)) == 1 else " ".join(column)
                tracks.append(track)
            movements.append({"name": name, "frames": movement.length, "loop": movement.loop,
                              "blend": round(movement.blend, 3), "events": [{"frame": f, "text": t} for f, t in movement.events], "bones": tracks})
        x, y, w, h = next(b for b in self.boxes(next(iter(self.movements.values()))) + [[0, 0, 0, 0]] if b)
        # Symmetrical about the place where the figure stands.
        size = [2 * max(-x, x + w), 2 * max(-y, y + h) if self.source.centred else y + h]
        return {"made": made, "figures": [{
            "name": self.source.name, "rate": RATE, "picture": self.source.path.stem + ".png",
            "size": size, "anchor": [0.5, 0.5 if self.source.centred else 0],
            "pictures": [{"part": [*p["at"], p["w"], p["h"]], "scale": p["scale"],
                          "at": [round(p["box"][0] * s - 1 / p["scale"], 2), round(-p["box"][1] * s + 1 / p["scale"], 2)]}
                         for p in self.pictures],
            "bones": [{"name": n, "parent": p, "displays": d}
                      for n, p, d in zip(self.rig.names, self.rig.parent, self.displays)],
            "order": self.order, "movements": movements}]}, (width, height)

    def summary(self, file, made):
        return {"id": self.source.name, "file": file, "made": made, "movements": {
            name: {"frames": m.length, "loop": m.loop, "events": [list(e) for e in m.events],
                   "body": self.boxes(m), "strike": self.strike_boxes(m)} for name, m in self.movements.items()}}


def grown(box, other):
    if box is None:
        return other
    return (min(box[0], other[0]), min(box[1], other[1]), max(box[2], other[2]), max(box[3], other[3]))


def made_of(files):
    """What a figure was made of, as a short text that changes with any of it."""
    digest = hashlib.sha256(pathlib.Path(__file__).read_bytes())
    for file in files:
        digest.update(file.read_bytes())
    return digest.hexdigest()[:24]


def render(svg, file):
    part = file.with_suffix(".part")
    subprocess.run(["rsvg-convert", "-f", "png", "-o", str(part)], input=svg.encode(), check=True)
    os.replace(part, file)


def compile_figure(path, target, name, former):
    """Makes one figure unless `former`, its last entry in the list, still fits."""
    export, picture = target / name, (target / name).with_suffix(".png")
    made = made_of(Source(path).files)
    if former and former.get("made") == made and export.exists() and picture.exists():
        return former
    figure = Figure(path)
    data, (width, height) = figure.export(made)
    export.parent.mkdir(parents=True, exist_ok=True)
    render(figure.sheet(width, height), picture)
    export.write_text(json.dumps(data, separators=(",", ":"), ensure_ascii=False), "utf-8")
    return figure.summary(name, made)


def compile_folder(source_folder, target_folder):
    """Makes all figures below `source_folder`; unchanged ones cost nothing. Lists them with their
    movements and boxes in armatures.json, which the tables' hit boxes come from. Raises a
    `Fault` with every mistake found."""
    source, target = pathlib.Path(source_folder).resolve(), pathlib.Path(target_folder).resolve()
    listing = target / "armatures.json"
    former = {e["file"]: e for e in json.loads(listing.read_text("utf-8"))} if listing.exists() else {}
    names = {p: str(p.relative_to(source).with_suffix(".export")) for p in sorted(source.rglob("*.figure"))}
    entries, mistakes = [], []
    with concurrent.futures.ProcessPoolExecutor() as pool:
        jobs = [pool.submit(compile_figure, p, target, n, former.get(n)) for p, n in names.items()]
        for job in jobs:
            try:
                entries.append(job.result())
            except Fault as error:
                mistakes.append(str(error))
    for gone in former.keys() - names.values():
        (target / gone).unlink(missing_ok=True)
        (target / gone).with_suffix(".png").unlink(missing_ok=True)
    if entries != list(former.values()):
        target.mkdir(parents=True, exist_ok=True)
        listing.write_text(json.dumps(entries, separators=(",", ":"), ensure_ascii=False), "utf-8")
    if mistakes:
        raise Fault("figures", "\n".join(dict.fromkeys(mistakes)))
    return entries


# ---------------------------------------------------------------- looking at it

def strips(path, names, file, columns=9, scale=1.0, background="#8f9a86"):
    """Movements as rows of a few frames in one picture."""
    figure = Figure(pathlib.Path(path).resolve())
    names = names or list(figure.movements)
    s = figure.source.size * scale
    width, height = 210 * s, 235 * s
    rows = []
    for name in names:
        length = figure.movements[name].length
        rows.append(sorted({round(k * (length - 1) / (columns - 1)) for k in range(columns)}))
    out = [f'<svg xmlns="http://www.w3.org/2000/svg" width="{columns * width + 10:g}" height="{len(names) * height:g}">'
           f'<rect width="100%" height="100%" fill="{background}"/><defs>']
    out += [f'<g id="picture{i}">{p["svg"]}</g>' for i, p in enumerate(figure.pictures)]
    out.append("</defs>")
    for row, (name, frames) in enumerate(zip(names, rows)):
        ground = (row + 0.5) * height if figure.source.centred else (row + 1) * height - 30 * s
        out.append(f'<path d="M0 {ground}H{columns * width}" stroke="#00000055"/>'
                   f'<text x="4" y="{row * height + 14}" font-size="12">{name} {frames}</text>')
        for column, f in enumerate(frames):
            frame = figure.movements[name].frames[f]
            matrices = figure.rig.matrices(frame)
            out.append(f'<g transform="translate({column * width + 0.52 * width:.1f} {ground:.1f}) scale({s})">')
            for bone, layer in figure.order:
                if not figure.displays[bone] or frame[bone]["o"] <= 0:
                    continue
                display = figure.displays[bone][figure.variant(bone, frame[bone]["v"])]
                picture = display.get(("outline", "picture")[layer])
                if picture is not None:
                    a, b, c, d, x, y = matrices[bone]
                    if abs(a * d - b * c) < 1e-4:
                        continue
                    out.append(f'<use href="#picture{picture}" opacity="{frame[bone]["o"]:.2f}" '
                               f'transform="matrix({a:.4f} {-b:.4f} {-c:.4f} {d:.4f} {x:.2f} {-y:.2f})"/>')
            out.append("</g>")
    render("".join(out) + "</svg>", pathlib.Path(file))


def main(arguments):
    """figures.py SOURCE TARGET, or figures.py strip X.figure PICTURE.png [MOVEMENT ...]"""
    try:
        if arguments[:1] == ["strip"] and len(arguments) > 2:
            strips(arguments[1], arguments[3:], arguments[2])
        elif len(arguments) == 2:
            print(f"{len(compile_folder(*arguments))} figures")
        else:
            sys.exit(main.__doc__)
    except Fault as error:
        sys.exit(str(error))


if __name__ == "__main__":
    main(sys.argv[1:])
