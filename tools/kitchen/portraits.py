"""Portraits of all roles that have a head, drawn from their figures.

`res/icon/halfbody/<figure>.png` is how one speaks in a dialogue, `res/icon/role/<figure>.png` the head in a ring.
Whoever makes a hero chooses between such heads, too.
Heroes look to the left, where those stand who talk to them.
"""
import re

import figures
import shapes
from figure_source import Source
from package import render, sources
from svg import ACROSS, box, ellipse, faded, gradient, picture, place, stretched

HERO = re.compile(r"\d{6}")
# What the screens where heroes are made and chosen call them.
CHOICES = {"101000": ("knifeMan", "dvk"), "201000": ("swordMan", "qorv")}
# Who stands at the help desk.
HELPER = "13010011"
RING = '<circle cx="44" cy="44" r="41.5" fill="none" stroke="url(#gold)" stroke-width="3"/>'
DULL_RING = RING.replace("gold", "stone")
SHADE = faded(.5, ellipse(44, 44, 41, 41, "#0a0605"))
GROUND = ellipse(44, 44, 42, 42, "url(#night-round)")
# Arms and weapons that reach beyond a half-length picture fade at its sides.
SOFT_SIDES = (gradient("sides", [(0, "#000"), (.1, "#fff"), (.9, "#fff"), (1, "#000")], ACROSS)
              + '<mask id="soft" maskUnits="userSpaceOnUse" x="0" y="0" width="360" height="432">'
              + box(0, 0, 360, 432, "url(#sides)") + "</mask>")
PALE = '<filter id="pale"><feColorMatrix type="saturate" values=".12"/></filter>'
ROUND = '<clipPath id="in"><circle cx="44" cy="44" r="40"/></clipPath>'


def posed(figure, faces_left, x, y, scale):
    """The figure as it stands, with its neck at a settled place."""
    frame = figure.movements["stand"].frames[0]
    *_, right, up = figure.rig.matrices(frame)[figure.rig.names.index("head")]
    side = scale if faces_left else -scale
    return place(x - right * side, y + up * scale, stretched(side, scale, "".join(figure.drawing(frame))))


def defined(figure, *others):
    return f'<defs>{"".join(others)}{"".join(figure.definitions())}</defs>'


def half_body(figure, faces_left, _):
    body = posed(figure, faces_left, 180, 242, 2.9)
    return picture(360, 432, f'{defined(figure, SOFT_SIDES)}<g mask="url(#soft)">{body}</g>')


def beaten(figure, faces_left, _):
    """Bowed, and without colour."""
    bowed = f'<g transform="rotate(6 180 432)">{posed(figure, faces_left, 170, 240, 2.9)}</g>'
    return picture(360, 432, f'{defined(figure, PALE)}<g filter="url(#pale)">{bowed}</g>')


def head(figure, faces_left, palette, size=88, over=RING):
    face = f'<g clip-path="url(#in)">{posed(figure, faces_left, 44, 63, 1.25)}</g>'
    definitions = defined(figure, palette.definitions(GROUND + over), ROUND)
    return picture(size, size, definitions + GROUND + face + over, (0, 0, 88, 88))


def chosen(figure, faces_left, palette):
    return head(figure, faces_left, palette, 130)


def not_chosen(figure, faces_left, palette):
    return head(figure, faces_left, palette, 130, SHADE + DULL_RING)


def make(source, draw, palette):
    def drawn(fresh):
        figure = figures.Figure(source, only="stand")
        render(draw(figure, HERO.fullmatch(source.stem), palette), fresh, source)
    return drawn


def add_to(package, root):
    art = root / "art" / "palette.txt"
    palette = shapes.Palette(art)
    recipe = "".join((root / "tools" / "kitchen" / name).read_text() for name in ("portraits.py", "svg.py"))
    recipe += art.read_text()
    for source in sources(root / "res" / "figures" / "role", "*/*.figure"):
        read = Source(source)
        if source.stem != source.parent.name or "head" not in read.bones:
            continue
        pictures = {f"res/icon/halfbody/{source.stem}.png": half_body, f"res/icon/role/{source.stem}.png": head}
        if source.stem == HELPER:
            pictures[f"res/icon/halfbody/png_{HELPER}.png"] = half_body
        if choice := CHOICES.get(source.stem):
            button, icon = choice
            pictures |= {f"res/ui/UICreateRole/{button}_D.png": chosen,
                         f"res/ui/UICreateRole/{button}_N.png": not_chosen,
                         f"res/ui/UIAccountRoles/head_icon_{icon}.png": head,
                         f"res/ui/roleIcon/pvp_icon_fail_{source.stem[0]}.png": beaten}
        for target, draw in pictures.items():
            package.add(target, f"{recipe}{draw.__name__} {figures.made_of(read.files)}", make(source, draw, palette))
