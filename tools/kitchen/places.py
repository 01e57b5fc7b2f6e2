"""Places: a file under art/places/ paints the layers of a landscape, and says which maps show it. Pictures and
map files come from the same lines, so they cannot disagree. docs/art.md tells designers how to write one."""
import dataclasses
import functools
import pathlib
import re

import painting
import shapes
from colours import check_painted
from drawings import referred
from package import Fault, render, sources
from painting import FLOOR, props
from svg import clipped, picture, stretched

FOLDER = pathlib.Path(__file__).resolve().parents[2] / "art" / "places"
SCREEN_WIDTH, SCREEN_HEIGHT = 1136, 640
FOREGROUND, GROUND, BACKGROUND = 1, 2, 3
# A map goes on so far beyond its ground, at either end, that whoever is driven there still stands clear of the stick
# and the buttons, and so does a boss beside him. Nobody walks there, so a mirror image of the painting does.
BEYOND = 420
# And so far in front of it: for the skills in a fight, for the menu in a town.
BEFORE = {"map": 75, "town": 190}
# A shake throws the map about by as much.
SHAKE = 30
# Many phones take no picture above 4096, and a map loads only those that it shows.
PICTURE_WIDTH = 2048
# They overlap by this much: two edges that only meet leave a line open wherever the camera puts them on a pixel's
# middle.
OVERLAP = .1
# What stands there and closes the way: so far outside, at that height, so large. Each of its kinds has this room round
# its foot.
END_SPOTS = ((24, 562, .9), (52, 596, 1), (40, 634, 1), (76, 668, 1.05), (70, 712, 1.1), (104, 748, 1.2),
             (128, 566, .9), (160, 622, 1), (184, 690, 1.1), (242, 580, .95), (272, 650, 1.05), (246, 738, 1.2),
             (346, 604, 1), (350, 700, 1.1))
END_KINDS = 3
END_WIDTH, END_HEIGHT, END_FOOT = 200, 180, 20
LAYER_VALUES = ("pace", "top", "bottom", "roll", "bob", "light", "haze")


@dataclasses.dataclass
class Layer:
    name: str
    kind: int
    width: int
    pace: float = 1
    top: float = 64
    bottom: float = FLOOR
    roll: float = 0
    bob: float = 0
    light: str = ""
    haze: str = ""
    at_night: bool = False
    strokes: list = dataclasses.field(default_factory=list)
    shown: list = dataclasses.field(default_factory=list)

    @property
    def beyond(self):
        """What is seen of it beyond either end. Two copies of a rolling layer fit to each other as they are."""
        return 0 if self.roll else round(BEYOND * self.pace) + SHAKE

    def pictures(self):
        """(number, left, right) of each picture that it is cut into."""
        end = self.width + self.beyond
        return [(number, left, min(left + PICTURE_WIDTH, end))
                for number, left in enumerate(range(-self.beyond, end, PICTURE_WIDTH), 1)]

    def motion(self, before):
        """What share of the camera's way it moves across and up, and how much higher it hangs than it is painted. The
        picture is as painted while the camera stands lowest, `before` the ground."""
        # A rolling layer has nothing to show beyond its two copies, so only the wind moves it.
        across = 0 if self.roll else self.pace
        if self.kind == FOREGROUND:
            return (across, 0, 0) if self.bottom < FLOOR or not self.pace else (across, 1, -before)
        return across, self.pace, before * (1 - self.pace) if self.pace else 0

    def shown_everywhere(self):
        """Figures are to be seen in the mirror, too."""
        for path, x, y, scale in self.shown:
            places = [x]
            if self.beyond and path.endswith(".export"):
                places += [other for other in (-x, 2 * self.width - x)
                           if -self.beyond < other < self.width + self.beyond]
            yield from ((path, place, y, scale) for place in places)

    def drawing(self):
        drawn = "".join(self.strokes)
        if self.light:
            drawn = painting.lit(self.light, drawn)
        if self.haze:
            colour, above, below = self.haze.split(",")
            drawn = painting.hazy(self.width, colour, float(above), float(below), drawn)
        return painting.by_night(drawn) if self.at_night else drawn

    def svg(self, left, right):
        drawn = self.drawing()
        if self.beyond:
            # Nobody reads mirror writing.
            image = re.sub("<text.*?</text>", "", drawn)
            own = f"M0 0H{self.width}V{self.bottom:g}H0z"
            mirrored = stretched(-1, 1, f'<use href="#Image"/><use href="#Image" x="{-2 * self.width}"/>')
            drawn = (f'<defs><g id="Image">{clipped("OwnImage", own, image)}</g></defs>{mirrored}'
                     + clipped("Own", own, drawn))
        return svg_of(left, self.top, right - left, self.bottom - self.top, drawn)


def svg_of(left, top, width, height, drawing):
    return picture(width, height, with_props(drawing), (left, top, width, height))


class Place:
    def __init__(self, path):
        self.name = path.stem
        self.width = SCREEN_WIDTH
        self.maps = []
        # Where each map's number is written.
        self.named_at = {}
        self.ends = []
        self.layers = []
        self._scope = {**shapes.TOOLS, **painting.TOOLS}
        painting.lowest = FLOOR
        for number, line in enumerate(path.read_text().splitlines(), 1):
            if not line.strip() or line.lstrip().startswith("# "):
                continue
            self._where = f"{path}:{number}"
            try:
                self._read(line)
            except Fault:
                raise
            except Exception as error:
                kind = "" if isinstance(error, ValueError) else f"{type(error).__name__}: "
                raise Fault(self._where, f"{kind}{error}") from error

    def _read(self, line):
        word, *rest = line.split()
        if word == "show":
            path, x, y, *scale = rest
            source = re.sub(r"^res/(.*)\.export$", r"res/figures/\1.figure", path)
            if not (shapes.ROOT / source).exists():
                raise ValueError(f"there is no {source}")
            self._layer.shown.append((path, float(x), float(y), float(scale[0]) if scale else 1))
        elif line[0].isspace():
            # By its own words, so that a line stays as it is when others change.
            painting.dice.seed(self.name + line)
            self._layer.strokes.append(eval(line.strip(), self._scope))
            check_painted(self._layer.strokes[-1])
        elif word == "width":
            self.width = int(rest[0])
        elif word == "night":
            day = place_called(rest[0])
            self.width = day.width
            self.layers = [dataclasses.replace(layer, at_night=True) for layer in day.layers]
            self.ends = [painting.by_night(drawing) for drawing in day.ends]
            painting.lowest = FLOOR
        elif word in BEFORE:
            if len(rest) not in (2, 4):
                raise ValueError(f"behind {word} a number and a name are expected, "
                                 "and then nothing or where it begins and ends")
            number, name, *stretch = rest
            painting.lowest = max(painting.lowest, FLOOR + BEFORE[word])
            self.maps.append((number, name, BEFORE[word], *(map(int, stretch) if stretch else (0, self.width))))
            self.named_at[number] = self._where
        elif word == "let":
            self._scope[rest[0]] = eval(line.partition("=")[2].strip(), self._scope)
        elif word == "end":
            painting.dice.seed(self.name + line)
            self.ends = [eval(line.partition("end")[2].strip(), self._scope) for _ in range(END_KINDS)]
            check_painted("".join(self.ends))
        elif word == "people":
            self._put(Layer(word, GROUND, self.width), len(self.layers))
        elif word == "layer":
            self._begin_layer(rest[0], dict(pair.split("=") for pair in rest[1:]))
        else:
            raise ValueError(f'"{word}" is none of width, map, town, night, let, end, layer, people and show')

    def _begin_layer(self, name, given):
        # One that is painted anew keeps its place among the others.
        spot = next((n for n, layer in enumerate(self.layers) if layer.name == name), len(self.layers))
        is_foreground = any(layer.kind == GROUND for layer in self.layers[:spot])
        for key in given:
            if key not in LAYER_VALUES:
                raise ValueError(f'a layer has no "{key}"; it has {", ".join(LAYER_VALUES)}')
        given = {key: text if key in ("light", "haze") else float(text) for key, text in given.items()}
        pace = given.get("pace", 1)
        width = round(SCREEN_WIDTH + (self.width - SCREEN_WIDTH) * pace)
        # The slower it moves, the more of its lower part comes to light as the camera rises.
        lowest = FLOOR if is_foreground else painting.lowest
        given.setdefault("bottom", 620 if pace == 0 else 700 if pace < 1 else lowest)
        self._put(Layer(name, FOREGROUND if is_foreground else BACKGROUND, width, **given), spot)
        # Tells of a colour that is none while this line is read.
        self._layer.drawing()
        self._scope["w"] = width

    def _put(self, layer, spot):
        self.layers[spot:spot + 1] = [layer]
        self._layer = layer

    def pictures(self):
        """{path in the package: its SVG}"""
        painted = {self._picture_of(layer, number): layer.svg(left, right)
                   for layer in self.layers if layer.strokes for number, left, right in layer.pictures()}
        room = (-END_WIDTH / 2, -END_HEIGHT, END_WIDTH, END_HEIGHT + END_FOOT)
        return painted | {self._end_picture(kind): svg_of(*room, drawing) for kind, drawing in enumerate(self.ends)}

    def _picture_of(self, layer, number):
        return f"res/scene/{self.name}/{layer.name}{number if number > 1 else ''}.png"

    def _end_picture(self, kind):
        return f"res/scene/{self.name}/end{kind + 1}.png"

    def map_file(self, name, before, left, right):
        """The stretch of the place between `left` and `right`."""
        layers = "".join(self._map_layer(tag, layer, before, left, right) for tag, layer in enumerate(self.layers, 1))
        return (f'{{\n  name = "{name}", startPoint = {{x = {SCREEN_WIDTH // 2}, y = 120}}, '
                f'beginPoint = {{x = {-BEYOND}, y = {-before}}}, endPoint = {{x = {right - left + BEYOND}}},\n'
                f'  layers = {{\n{layers}  }},\n}}\n')

    def _map_layer(self, tag, layer, before, left, right):
        across, up, lift = layer.motion(before)
        shift = 0 if layer.roll else left * layer.pace
        elements = self._paintings(layer, shift, lift, before, right - left)
        elements += [(path, x - shift, FLOOR - y + lift, f", scale = {scale:g}")
                     for path, x, y, scale in layer.shown_everywhere()]
        if layer.kind == GROUND:
            elements += self._end_things(right - left)
        motion = f"moveRatio = {{x = {across:g}, y = {up:g}}}"
        if layer.roll:
            motion += (f", rollData = {{rollOn = true, rollRange = {{w = {layer.width}}}, "
                       f"rollRatio = {{x = {layer.roll:g}}}}}")
        if layer.bob:
            motion += (f", fluctuateData = {{fluctuateOn = true, fluctuateRange = {{h = {layer.bob:g}}}, "
                       f"fluctuateRatio = {{y = {layer.bob:g}}}}}")
        listed = "".join(f'      {{image = "{path}", position = {{x = {x:g}, y = {y:g}}}{more}}},\n'
                         for path, x, y, more in elements)
        return f"    {{tag = {tag}, mapScene = {layer.kind}, {motion}, elements = {{\n{listed}    }}}},\n"

    def _paintings(self, layer, shift, lift, before, width):
        """Those of the layer's pictures that a map of this width shows."""
        end = shift + SCREEN_WIDTH + (width - SCREEN_WIDTH) * layer.pace
        seen = range(layer.width) if layer.roll else range(round(shift - layer.beyond), round(end + layer.beyond))
        y = FLOOR - layer.bottom + lift
        elements = [(self._picture_of(layer, number), start - shift - OVERLAP * (number - 1), y, "")
                    for number, start, end in layer.pictures()
                    if layer.strokes and start < seen.stop and end > seen.start]
        if y <= -before:
            # Shakes show what lies below the screen's edge.
            image = y + OVERLAP - (layer.bottom - layer.top)
            elements += [(path, x, image, ", flipY = true") for path, x, _, _ in elements]
        return elements

    def _end_things(self, width):
        """They stand among the people, so that whoever comes near passes before them and behind them."""
        for number, (away, y, size) in enumerate(END_SPOTS if self.ends else ()):
            for foot, flip in ((-away, "false"), (width + away, "true")):
                yield (self._end_picture(number % END_KINDS), foot - END_WIDTH / 2 * size, FLOOR - y - END_FOOT * size,
                       f", scale = {size:g}, zOrder = {10000 - (FLOOR - y) // 5}, flipX = {flip}")


def with_props(drawing):
    things, shared = props()
    return f"<defs>{referred(drawing, shared | things)}</defs>{drawing}"


@functools.cache
def place_called(name):
    return Place(FOLDER / f"{name}.place")


@functools.cache
def drawings(name):
    """(pace, drawing) of each of its layers; many pictures show the same place."""
    return [(layer.pace, layer.drawing()) for layer in place_called(name).layers]


def view(name, shift):
    """What the screen shows of a place's paintings, `shift` points from its left end."""
    shift = min(shift, place_called(name).width - SCREEN_WIDTH)
    return with_props("".join(f'<g transform="translate({-shift * pace:g} {SCREEN_HEIGHT - FLOOR})">{drawing}</g>'
                              for pace, drawing in drawings(name)))


def add_to(package, _root):
    owners = {}
    for path in sources(FOLDER, "*.place"):
        place = place_called(path.stem)
        for target, svg in place.pictures().items():
            package.add(target, svg, functools.partial(render, svg, where=f"{path}: {target}"))
        for number, *stretch in place.maps:
            if number in owners:
                raise Fault(place.named_at[number], f"map {number} is shown by {owners[number]} already")
            owners[number] = place.named_at[number]
            text = place.map_file(*stretch)
            package.add(f"res/json/map/map_{number}.table", text,
                        lambda fresh, text=text: fresh.write_text(text, "utf-8"))
