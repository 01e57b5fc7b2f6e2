"""A contact sheet: many finished pictures on one, each with its name."""
import base64
import fnmatch
import struct
from html import escape

from package import run

CELL_WIDTH, CELL_HEIGHT, COLUMNS = 132, 128, 12


def size_of(data):
    return struct.unpack(">II", data[16:24])


def make(package, path, patterns):
    names = sorted(str(found.relative_to(package.folder)) for found in package.folder.rglob("*.png"))
    names = [name for name in names if any(fnmatch.fnmatch(name, pattern) for pattern in patterns)]
    cells = []
    for index, name in enumerate(names):
        data = (package.folder / name).read_bytes()
        width, height = size_of(data)
        scale = min(1, (CELL_WIDTH - 8) / width, (CELL_HEIGHT - 24) / height)
        x, y = index % COLUMNS * CELL_WIDTH, index // COLUMNS * CELL_HEIGHT
        cells.append(
            f'<image x="{x + (CELL_WIDTH - width * scale) / 2}" y="{y + 4}" width="{width * scale}" '
            f'height="{height * scale}" xlink:href="data:image/png;base64,{base64.b64encode(data).decode()}"/>'
            f'<text x="{x + CELL_WIDTH / 2}" y="{y + CELL_HEIGHT - 8}" text-anchor="middle" font-size="10" '
            f'font-family="sans-serif" fill="#cde">{escape(name.rsplit("/", 1)[-1][:-4])} {width}x{height}</text>')
    width, height = COLUMNS * CELL_WIDTH, (len(names) + COLUMNS - 1) // COLUMNS * CELL_HEIGHT
    svg = (f'<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="{width}" '
           f'height="{height}"><rect width="100%" height="100%" fill="#4b5257"/>{"".join(cells)}</svg>')
    run(["rsvg-convert", "--unlimited", "-o", path], "librsvg2-bin", path, input=svg.encode())
