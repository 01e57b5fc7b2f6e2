"""Places: a file under art/places/ paints the layers of a landscape, and says which maps show it. Pictures and
map files come from the same lines, so they cannot disagree. docs/art.md tells designers how to write one."""
import dataclasses
import functools
import pathlib
import re

import painting
import shapes
from package import Fault, render
from painting import FLOOR

FOLDER = pathlib.Path(__file__).resolve().parents[2] / "art" / "places"
SCREEN_WIDTH, SCREEN_HEIGHT = 1136, 640
FOREGROUND, GROUND, BACKGROUND = 1, 2, 3
# Many phones take no larger picture.
WIDEST = 4096


@dataclasses.dataclass
class Layer:
    name: str
    kind: int
    width: int
    pace: float = 1
    top: float = 64
    bottom: float = 620
    roll: float = 0
    bob: float = 0
    light: str = ""
    haze: str = ""
    strokes: list = dataclasses.field(default_factory=list)
    shown: list = dataclasses.field(default_factory=list)

    def drawing(self):
        drawn = "".join(self.strokes)
        if self.light:
            drawn = painting.lit(self.light, drawn)
        if self.haze:
            colour, above, below = self.haze.split(",")
            drawn = painting.hazy(self.width, colour, float(above), float(below), drawn)
        return drawn

    def svg(self):
        height = self.bottom - self.top
        return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{self.width}" height="{height:g}" '
                f'viewBox="0 {self.top:g} {self.width} {height:g}">{with_props(self.drawing())}</svg>')


class Place:
    def __init__(self, path):
        self.name = path.stem
        self.width = SCREEN_WIDTH
        self.maps = []
        self.layers = []
        self._scope = {**shapes.TOOLS, **painting.TOOLS}
        for number, line in enumerate(path.read_text().splitlines(), 1):
            if not line.strip() or line.lstrip().startswith("# "):
                continue
            try:
                self._read(line)
            except Exception as error:
                raise Fault(f"{path}:{number}", f"{type(error).__name__}: {error}") from error

    def _read(self, line):
        word, *rest = line.split()
        if word == "show":
            path, x, y, *scale = rest
            self.layers[-1].shown.append((path, float(x), float(y), float(scale[0]) if scale else 1))
        elif line[0].isspace():
            # By its own words, so that a line stays as it is when others change.
            painting.dice.seed(self.name + line)
            self.layers[-1].strokes.append(eval(line.strip(), self._scope))
        elif word == "width":
            self.width = int(rest[0])
        elif word == "map":
            number, name, *stretch = rest
            self.maps.append((number, name, *(map(int, stretch) if stretch else (0, self.width))))
        elif word == "let":
            self._scope[rest[0]] = eval(line.partition("=")[2].strip(), self._scope)
        elif word == "people":
            self.layers.append(Layer(word, GROUND, self.width))
        elif word == "layer":
            self._begin_layer(rest[0], dict(pair.split("=") for pair in rest[1:]))
        else:
            raise ValueError(f'"{word}" is none of width, map, let, layer, people and show')

    def _begin_layer(self, name, given):
        is_before_people = any(layer.kind == GROUND for layer in self.layers)
        given = {key: text if key in ("light", "haze") else float(text) for key, text in given.items()}
        width = round(SCREEN_WIDTH + (self.width - SCREEN_WIDTH) * given.get("pace", 1))
        if given.get("pace", 1) >= 1:
            given.setdefault("bottom", FLOOR)
        if width > WIDEST:
            raise ValueError(f"the layer is {width} wide, and many phones show no more than {WIDEST}")
        self.layers.append(Layer(name, FOREGROUND if is_before_people else BACKGROUND, width, **given))
        self._scope["w"] = width

    def picture_of(self, layer):
        return f"res/scene/{self.name}/{layer.name}.png"

    def map_file(self, name, left, right):
        """The stretch of the place between `left` and `right`."""
        layers = "".join(self._map_layer(tag, layer, left) for tag, layer in enumerate(self.layers, 1))
        return (f'{{\n  name = "{name}", startPoint = {{x = {SCREEN_WIDTH // 2}, y = 120}}, '
                f'endPoint = {{x = {right - left}}},\n  layers = {{\n{layers}  }},\n}}\n')

    def _map_layer(self, tag, layer, left):
        own = [(self.picture_of(layer), 0, layer.bottom, 1)] if layer.strokes else []
        shift = 0 if layer.roll else left * layer.pace
        elements = "".join(f'      {{image = "{path}", position = {{x = {x - shift:g}, y = {FLOOR - y:g}}}, scale = {scale:g}}},\n'
                           for path, x, y, scale in own + layer.shown)
        # A rolling layer has nothing to show beyond its two copies, so only the wind moves it.
        across = 0 if layer.roll else layer.pace
        motion = f"moveRatio = {{x = {across:g}, y = {min(layer.pace, 1):g}}}"
        if layer.roll:
            motion += f", rollData = {{rollOn = true, rollRange = {{w = {layer.width}}}, rollRatio = {{x = {layer.roll:g}}}}}"
        if layer.bob:
            motion += (f", fluctuateData = {{fluctuateOn = true, fluctuateRange = {{h = {layer.bob:g}}}, "
                       f"fluctuateRatio = {{y = {layer.bob:g}}}}}")
        return f"    {{tag = {tag}, mapScene = {layer.kind}, {motion}, elements = {{\n{elements}    }}}},\n"


@functools.cache
def props():
    """{name: drawing}; each is a line of props.svg."""
    return {match[1]: match[0] for match in re.finditer(r'^<g id="(.+?)".*$', (FOLDER / "props.svg").read_text(), re.M)}


def with_props(drawing):
    wanted = set(re.findall(r'href="#([a-z_]+)"', drawing))
    wanted |= {inner for name in wanted for inner in re.findall(r'href="#(\w+)"', props()[name])}
    return f'<defs>{"".join(props()[name] for name in sorted(wanted))}</defs>{drawing}'


@functools.cache
def place_called(name):
    return Place(FOLDER / f"{name}.place")


def view(name, shift):
    """What the screen shows of a place's paintings, `shift` points from its left end."""
    place = place_called(name)
    shift = min(shift, place.width - SCREEN_WIDTH)
    return with_props("".join(
        f'<g transform="translate({-shift * layer.pace:g} {SCREEN_HEIGHT - FLOOR})">{layer.drawing()}</g>' for layer in place.layers))


def add_to(package, _root):
    for path in sorted(FOLDER.glob("*.place")):
        place = place_called(path.stem)
        for layer in place.layers:
            if layer.strokes:
                svg = layer.svg()
                package.add(place.picture_of(layer), svg, functools.partial(render, svg, where=f"{path}: {layer.name}"))
        for number, *stretch in place.maps:
            text = place.map_file(*stretch)
            package.add(f"res/json/map/map_{number}.table", text, lambda fresh, text=text: fresh.write_text(text, "utf-8"))
