"""What pictures are made of, as SVG text. Paths are written as in SVG, lengths are points, and y counts downwards."""
import re

NUMBER = re.compile(r"-?(?:\d+\.?\d*|\.\d+)(?:e-?\d+)?")
DOWN, ACROSS = 'x2="0" y2="1"', 'x2="1" y2="0"'


# Paths.

def sized(path, size, digits=0):
    """A path whose numbers are shares of a size. Large things do with whole points, small ones need digits behind them.
    Blanks stand between its numbers, and it has no arcs."""
    return NUMBER.sub(lambda share: f"{float(share[0]) * size:.{digits}f}", path)


def whole(path):
    """A path in whole points."""
    return sized(path, 1)


def corners(points, digits=1):
    """A path straight from one point to the next."""
    return "M" + "L".join(f"{x:.{digits}f} {y:.{digits}f}" for x, y in points)


# Strokes and surfaces. A colour may be "url(#key)" of a gradient.

def fill(path, colour, opacity=1):
    return f'<path d="{path}" fill="{colour}" fill-opacity="{opacity:.2f}"/>'


def line(path, colour, thick, opacity=1):
    """As a brush leaves it, with round ends and corners."""
    return (f'<path d="{path}" fill="none" stroke="{colour}" stroke-width="{thick:.1f}" stroke-opacity="{opacity:.2f}" '
            f'stroke-linecap="round" stroke-linejoin="round"/>')


def strip(path, colour, thick, opacity=1):
    """A line that is cut off straight, as stems and laths are."""
    return f'<path d="{path}" fill="none" stroke="{colour}" stroke-width="{thick:.1f}" stroke-opacity="{opacity:.2f}"/>'


def box(x, y, width, height, colour, opacity=1):
    return fill(f"M{x:.1f} {y:.1f}h{width:.1f}v{height:.1f}h{-width:.1f}z", colour, opacity)


def ellipse(x, y, across, high, colour):
    """Around x and y; it reaches so far to either side, and so far up and down."""
    return f'<ellipse cx="{x:.1f}" cy="{y:.1f}" rx="{across:.1f}" ry="{high:.1f}" fill="{colour}"/>'


def gradient(key, stops, way=DOWN):
    """What "url(#key)" stands for, drawn with the rest. Each stop is (share of the way, colour) or (share of the way,
    colour, opacity)."""
    return f'<linearGradient id="{key}" {way}>{_stops(stops)}</linearGradient>'


def round_gradient(key, stops, centre=""):
    """From the centre outwards."""
    return f'<radialGradient id="{key}" {centre}>{_stops(stops)}</radialGradient>'


def evenly(colours):
    """Stops that are equally far from each other. A colour may be (colour, opacity)."""
    return [(n / max(len(colours) - 1, 1), *(colour if isinstance(colour, tuple) else (colour,)))
            for n, colour in enumerate(colours)]


def _stops(stops):
    return "".join(f'<stop offset="{share:g}" stop-color="{colour}" stop-opacity="{opacity[0] if opacity else 1:g}"/>'
                   for share, colour, *opacity in stops)


# What is done with a drawing.

def place(x, y, drawing, size=1.0, turn=0.0):
    scaled = f" scale({size:g})" if size != 1 else ""
    turned = f" rotate({turn:.1f})" if turn else ""
    return f'<g transform="translate({x:.1f} {y:.1f}){scaled}{turned}">{drawing}</g>'


def stretched(across, high, drawing):
    """So many times as wide and as high; below 0 it is mirrored."""
    return f'<g transform="scale({across} {high})">{drawing}</g>'


def faded(opacity, drawing):
    """As a whole, so that nothing in it shines through the rest."""
    return f'<g opacity="{opacity}">{drawing}</g>'


def dashed(long, gap, drawing):
    """All its lines are."""
    return f'<g stroke-dasharray="{long} {gap}">{drawing}</g>'


def clipped(key, path, drawing):
    """Only what lies within the path."""
    return f'<clipPath id="{key}"><path d="{path}"/></clipPath><g clip-path="url(#{key})">{drawing}</g>'


def picture(width, height, drawing, view=None):
    """A whole file. `view` says what it shows: left, top, width and height."""
    left, top, across, high = view or (0, 0, width, height)
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" '
            f'viewBox="{left} {top} {across} {high}">{drawing}</svg>')
