"""What pieces can call in their expressions: colours, texts, icons of the icon set and simple shapes."""
import difflib
import functools
import json
import math
import os
import pathlib
import random
import re
import shutil
import subprocess
from html import escape

import scenery
from colours import channels, mixed
from package import Fault
from svg import ACROSS, DOWN, clipped, evenly, fill, gradient, line, place, round_gradient

ROOT = pathlib.Path(__file__).resolve().parent.parent.parent
ICON_SET = "@iconify-json/game-icons"
ICON_SET_VERSION = "1.2.4"
INK = "#150d0a"
FACES = {"title": ("LXGW WenKai", "bold"), "text": ("WenQuanYi Micro Hei", "normal"), "digits": ("DejaVu Sans", "bold")}


class Palette:
    def __init__(self, path):
        self._stops = {}
        for number, line in enumerate(path.read_text().splitlines(), 1):
            words = line.split()
            if words and not line.startswith("#"):
                self._stops[words[0]] = words[1:]
                if len(words) < 3:
                    raise Fault(f"{path}:{number}", f"{words[0]} needs two colours or more, from light to deep")
                try:
                    list(map(channels, words[1:]))
                except ValueError as error:
                    raise Fault(f"{path}:{number}", error) from error
        self._path = path

    def stops(self, name):
        if name not in self._stops:
            raise Fault(self._path, f'there is no colour "{name}"')
        return self._stops[name]

    def light(self, name):
        return name if str(name).startswith("#") else self.stops(name)[0]

    def deep(self, name):
        return name if str(name).startswith("#") else self.stops(name)[-1]

    def mix(self, one, other, share):
        """A colour between two; names stand for their light end."""
        return mixed(self.light(one), self.light(other), share)

    def tools(self):
        return {"light": self.light, "deep": self.deep, "mix": self.mix, "glyph": self.icon, "words": self.words}

    def definitions(self, body):
        """The gradients and filters that a picture uses, and no others: changing one colour draws only the
        pictures again that show it."""
        used = sorted(set(re.findall(r"url\(#([\w-]+)\)", body)))
        found = []
        for name in used:
            colour, _, kind = name.partition("-")
            if name in SHARED:
                found.append(SHARED[name])
            elif colour in self._stops:
                stops = evenly(self._stops[colour])
                if kind == "round":
                    found.append(round_gradient(name, stops, 'cx=".42" cy=".35" r=".75"'))
                else:
                    found.append(gradient(name, stops, ACROSS if kind == "side" else DOWN))
            elif f'id="{name}"' not in body.replace("'", '"'):
                self.stops(colour)
        return "".join(found)

    def words(self, text, x, y, size, tone, edge, face="title", thick=None):
        """A centred line of text with an outline."""
        family, weight = FACES[face]
        common = (f'x="{x:g}" y="{y:g}" font-family="{family}" font-weight="{weight}" font-size="{size:g}" '
                  f'text-anchor="middle"')
        text = escape(str(text))
        return (f'<text {common} fill="none" stroke="{edge}" stroke-width="{thick or size * 0.15:g}" '
                f'stroke-linejoin="round">{text}</text><text {common} fill="{self.light(tone)}" '
                f'stroke="{self.light(tone)}" stroke-width="{size * 0.02 if face == "title" else 0:g}">{text}</text>')

    def icon(self, name, size, tone, second=None, cut=0.36, turn=0, shade=None, contour=30):
        """An icon of the set, as one hand paints them all: a dark contour, the body in a deep tone, the
        drawing in a light one, a rim of light from the upper left. With a second colour, the lower left
        part up to `cut` takes it: hilts, corks, soles."""
        whole, body = outlines(name)
        mark = f"i{abs(hash_of(name, tone, second, cut, turn)):x}"
        upper, lower, way = self._icon_colours(tone, shade or tone, second, cut)
        drawn = (gradient(f"{mark}a", upper, way) + gradient(f"{mark}b", lower, way) + fill(body, INK)
                 + line(body, INK, contour * 1.6) + fill(body, f"url(#{mark}b)") + fill(whole, "#fff6dc")
                 + clipped(f"{mark}c", whole, place(9, 12, fill(whole, f"url(#{mark}a)"))))
        scale = size / (512 + 2 * contour)
        return (f'<g transform="scale({scale:.5f}) translate({contour} {contour}) rotate({turn} 256 256)">'
                f'{drawn}</g>')

    def _icon_colours(self, tone, shade, second, cut):
        """The colours of the drawing, those of the body under it, and the way that both run."""
        light, deep = self.light(tone), self.deep(shade)
        bright, dim, dark = self.mix(light, "#ffffff", 0.12), self.mix(light, deep, 0.62), self.mix(light, deep, 0.72)
        if not second:
            return [(0, bright), (1, dim)], [(0, dark), (1, self.mix(deep, INK, 0.35))], 'x1=".1" y1="0" x2=".8" y2="1"'
        light, deep = self.light(second), self.deep(second)
        return ([(0, self.mix(light, deep, 0.55)), (cut, light), (cut, self.mix(dim, bright, 0.35)), (1, bright)],
                [(0, self.mix(deep, INK, 0.3)), (cut, deep), (cut, dark), (1, dark)], 'x1="0" y1="1" x2="1" y2="0"')


def blur(key, reach, strength):
    """A filter whose drawing reaches beyond the sharp one by so many hundredths of its size."""
    size = 100 + 2 * reach
    return (f'<filter id="{key}" x="-{reach}%" y="-{reach}%" width="{size}%" height="{size}%">'
            f'<feGaussianBlur stdDeviation="{strength}"/></filter>')


SHARED = {"slotlight": round_gradient("slotlight", [(0, "#3a2c25"), (1, "#150e0c")], 'cy=".4" r=".75"'),
          "soft": blur("soft", 30, 3), "blur": blur("blur", 50, 8), "haze": blur("haze", 50, 24)}


def hash_of(*parts):
    """The same on every machine and in every run, unlike Python's own."""
    number = 5381
    for char in repr(parts):
        number = (number * 33 + ord(char)) & 0xFFFFFFFF
    return number


@functools.cache
def icon_set():
    """Installed through npm into the build folder when it is not there yet; never part of the repository."""
    folder = ROOT / "build" / "kitchen" / f"icons-{ICON_SET_VERSION}"
    path = folder / "node_modules" / ICON_SET / "icons.json"
    if not path.exists():
        folder.mkdir(parents=True, exist_ok=True)
        (folder / "package.json").write_text("{}")
        # One that is not Debian's has its own node beside it.
        path_of_npm = f"{os.path.dirname(shutil.which('npm') or '')}:{os.environ['PATH']}"
        try:
            for where in "--offline", "--no-offline":
                done = subprocess.run(["npm", "install", where, "--no-audit", "--no-fund", "--ignore-scripts",
                                       "--loglevel=error", f"{ICON_SET}@{ICON_SET_VERSION}"], cwd=folder,
                                      capture_output=True, text=True, env={**os.environ, "PATH": path_of_npm})
                if done.returncode == 0:
                    break
        except FileNotFoundError:
            raise Fault(ICON_SET, "npm is needed to install the icons and is missing") from None
        if done.returncode or not path.exists():
            raise Fault(ICON_SET, f"npm could not install the icons:\n{done.stderr.strip()}")
    return json.loads(path.read_text())["icons"]


NUMBER = re.compile(r"[\s,]*([-+]?(?:\d+\.?\d*|\.\d+)(?:e[-+]?\d+)?)", re.I)
FLAG = re.compile(r"[\s,]*([01])")
COMMAND = re.compile(r"[\s,]*([a-z])", re.I)
ARGUMENTS = {"m": 2, "l": 2, "h": 1, "v": 1, "c": 6, "s": 4, "q": 4, "t": 2, "a": 7, "z": 0}


def subpaths(path):
    """Cuts a path into its closed shapes, each standing on its own, with the box of its corner points."""
    found, at, x, y, start, command = [], 0, 0.0, 0.0, (0.0, 0.0), ""
    while at < len(path.rstrip()):
        named = COMMAND.match(path, at)
        if named:
            command, at = named[1], named.end()
        kind, relative = command.lower(), command.islower()
        numbers = []
        for index in range(ARGUMENTS[kind]):
            part = (FLAG if kind == "a" and index in (3, 4) else NUMBER).match(path, at)
            numbers.append(float(part[1]))
            at = part.end()
        if kind == "z":
            x, y = start
            continue
        text = command + " ".join(f"{number:g}" for number in numbers)
        if kind == "h":
            x = numbers[0] + (x if relative else 0)
        elif kind == "v":
            y = numbers[0] + (y if relative else 0)
        else:
            x, y = numbers[-2] + (x if relative else 0), numbers[-1] + (y if relative else 0)
        if kind == "m":
            start, text = (x, y), f"M{x:g} {y:g}"
            found.append([[], []])
            command = "l" if relative else "L"
        elif not found[-1][0]:
            found[-1][0].append(f"M{start[0]:g} {start[1]:g}")
        found[-1][0].append(text)
        found[-1][1].append((x, y))
    return [("".join(text) + "z", points) for text, points in found]


@functools.cache
def own_icons():
    lines = (ROOT / "art" / "glyphs.txt").read_text().splitlines()
    return dict(line.split(None, 1) for line in lines if line and not line.startswith("#"))


@functools.cache
def outlines(name):
    """The drawing of an icon, and its body: the same without the small holes that draw its details."""
    icons = icon_set()
    if name in own_icons():
        whole = own_icons()[name]
    elif name in icons:
        whole = re.search(r' d="([^"]*)"', icons[name]["body"])[1]
    else:
        related = sorted(other for other in icons if name.split("-")[0] in other)
        near = list(dict.fromkeys([*difflib.get_close_matches(name, icons), *related]))[:8]
        raise Fault(ICON_SET, f'there is no icon "{name}"; near it are {", ".join(near) or "none"}')
    parts = []
    for text, points in subpaths(whole):
        xs, ys = zip(*points)
        parts.append((max(max(xs) - min(xs), max(ys) - min(ys)), text))
    largest = max(size for size, _ in parts)
    return whole, "".join(text for size, text in parts if size > largest * 0.42)


def each(items, draw):
    return "".join(draw(item) for item in items)


def star(x, y, outer, inner, points=5):
    corners = [(outer if n % 2 == 0 else inner, math.pi * n / points) for n in range(2 * points)]
    return "M" + "L".join(f"{x + r * math.sin(turn):.2f} {y - r * math.cos(turn):.2f}" for r, turn in corners) + "z"


def scatter(seed, count, *ranges):
    """`count` tuples of numbers within the ranges, always the same for a seed."""
    dice = random.Random(seed)
    return [tuple(dice.uniform(low, high) for low, high in ranges) for _ in range(count)]


TOOLS = {**scenery.TOOLS, "math": math, **{tool.__name__: tool for tool in (
    each, scatter, star, hash_of, dict, ord, range, str, min, max, len, round, int, abs, enumerate)}}
