"""Landscapes: things that grow, things that were built, weather. Everything is SVG text, drawn around the
place where it stands, and the same for the same seed."""
import math
import random

from svg import (box, clipped, corners, ellipse, evenly, faded, fill, gradient, place, round_gradient, sized, stretched,
                 strip, whole)


def around(width, x, y, drawing, size=1.0, reach=400):
    """Stands at x of a strip that is put side by side with copies of itself: what leaves it at one end comes
    back at the other."""
    spots = [x] + ([x + width] if x < reach else []) + ([x - width] if x > width - reach else [])
    return "".join(place(spot, y, drawing, size) for spot in spots)


def block(x, y, width, height, colour):
    """A box in whole points."""
    return box(round(x), round(y), round(width), round(height), colour)


# Sky and air.

def ridge(width, base, height, seed, rough=0.5, floor=768):
    """The path of a mountain line that ends at the height it began with."""
    dice = random.Random(seed)
    waves = [(n, dice.uniform(0.35, 1) / n ** (1.9 - rough), dice.uniform(0, math.tau)) for n in range(1, 26)]
    total = sum(share for _, share, _ in waves)

    def up(x):
        wave = sum(share * (1 - 2 * abs(math.sin(math.pi * n * x / width + phase))) for n, share, phase in waves)
        return base - height * (0.5 + 1.3 * wave / total)

    line = "".join(f"L{x} {up(x):.1f}" for x in range(0, width + 1, 8))
    return f"M0 {floor}{line}L{width} {floor}z"


def vault(width, base, height, seed, colour):
    """The ceiling of a cave: a mountain line upside down."""
    return place(0, 768, stretched(1, -1, fill(ridge(width, 768 - base, height, seed, .25), colour)))


def mist(width, y, height, colour, strength=0.6):
    """A band that is thickest in its middle."""
    key = f"m{colour.lstrip('#')}{int(strength * 100)}"
    return (gradient(key, [(0, colour, 0), (.6, colour, strength), (1, colour, 0)])
            + box(0, y, width, height, f"url(#{key})"))


def sky(width, height, colours, stars=0, seed=1):
    dice = random.Random(seed)
    drawn = gradient("heaven", evenly(colours)) + box(0, 0, width, height, "url(#heaven)")
    for _ in range(stars):
        x, y, size = dice.uniform(0, width), dice.uniform(0, height * .55), dice.uniform(.5, 1.6)
        drawn += faded(round(dice.uniform(.25, .9), 2), ellipse(round(x), round(y), size, size, "#fff"))
    return drawn


def glow(reach, colour, strength=0.5):
    """Light around a lamp, a crystal or the moon."""
    key = f"l{colour.lstrip('#')}{int(strength * 100)}"
    return (round_gradient(key, [(0, colour, strength), (.45, colour, round(strength * .36, 3)), (1, colour, 0)])
            + ellipse(0, 0, round(reach), round(reach), f"url(#{key})"))


def pool(reach, colour, strength=0.5):
    """Lamplight on the ground."""
    return stretched(1, .22, glow(reach, colour, strength))


def sun(x, y, size, colour, shine=0.5):
    return place(x, y, glow(size * 4, colour, shine) + ellipse(0, 0, size, size, colour))


def moon(x, y, size, colour, shine=0.5):
    seas = "".join(ellipse(size * right, size * down, size * part, size * part, "#000")
                   for right, down, part in ((-.3, -.2, .25), (.35, .3, .32), (.2, -.5, .14)))
    return sun(x, y, size, colour, shine) + place(x, y, faded(.05, seas))


def cloud(length, colour, opacity=0.6):
    """A long thin one, as painters draw them."""
    above = (.08, -9, .2, -6), (.06, -16, .2, -9), (.1, -14, .24, -1), (.14, -6, .36, 12)
    below = (-.3, 5, -.5, 5), (-.34, 2, -.5, -1)
    outline = "".join(f"q{length * x1} {y1} {length * x2} {y2}" for x1, y1, x2, y2 in above + below)
    return faded(opacity, fill(f"M0 0{outline}z", colour))


# What grows.

def leaf(length, colour, turn):
    upper, lower = f"{length * .35:.0f} {-length * .16:.1f}", f"{length * .4:.0f} {length * .13:.1f}"
    return place(0, 0, fill(f"M0 0Q{upper} {length:.0f} 0 {lower} 0 0z", colour), turn=round(turn))


def bamboo(height, thick, stem, shine, leaves, seed):
    """A stalk with its joints, leaning a little, and leaves in the upper part."""
    dice = random.Random(seed)
    lean = dice.uniform(-0.06, 0.06) * height
    joint = thick * dice.uniform(8, 11)
    lit = thick * .22
    light = f"M{-lit:.1f} 0Q{-lit:.1f} {-height / 2:.0f} {lean - lit:.1f} {-height:.0f}"
    drawn = strip(whole(f"M0 0Q0 {-height / 2} {lean} {-height}"), stem, thick) + faded(.6, strip(light, shine, lit))
    y = joint * dice.uniform(0.3, 1)
    while y < height:
        x = lean * (y / height) ** 2
        drawn += strip(f"M{x - thick * .62:.1f} {-y:.0f}h{thick * 1.24:.1f}", leaves[0], max(1, thick * .16))
        if y > height * 0.35 and dice.random() < 0.75:
            drawn += bamboo_twig(x, -y, thick, stem, leaves, dice)
        y += joint
    return drawn


def bamboo_twig(x, y, thick, stem, leaves, dice):
    side = dice.choice((-1, 1))
    reach = thick * dice.uniform(3, 8)
    across, up = side * reach, reach * .45
    twig = whole(f"M{x} {y}Q{x + across * .5} {y - reach * .5} {x + across} {y - up}")
    drawn = strip(twig, stem, max(1, thick * .14))
    for _ in range(dice.randint(4, 7)):
        share, turn = dice.uniform(0.4, 1), dice.uniform(5, 70)
        blade = leaf(thick * dice.uniform(3, 5.5), dice.choice(leaves), turn if side > 0 else 180 - turn)
        drawn += place(x + across * share, y - up * share, blade)
    return drawn


def pine(height, wood, needles, seed):
    """An old one on a cliff: a bent trunk and flat cushions of needles."""
    dice = random.Random(seed)
    side = dice.choice((-1, 1))
    x1, x2, top = side * height * .12, -side * height * .05, side * height * .16
    y1, y2 = -height * .35, -height * .65
    trunk = (f"M{-height * .05} 0C{x1} {y1} {x2} {y2} {top} {-height}h3"
             f"C{x2 + height * .07} {y2} {x1 + height * .09} {y1} {height * .06} 0z")
    boughs = []
    for n in range(7):
        up = 0.42 + n * 0.095
        reach = height * (0.42 - n * 0.035) * dice.uniform(0.75, 1.1)
        x = (1 if n % 2 else -1) * side * height * dice.uniform(0.1, 0.3) * (1.2 - up * 0.7) + top * up
        boughs.append((x, -height * up, reach, top * up * .5))
    drawn = fill(whole(trunk), wood)
    for x, y, reach, root in boughs:
        drawn += strip(whole(f"M{root} {y + height * .06}Q{x * .6} {y + 4} {x} {y}"), wood, height * .022)
        drawn += cushion(x, y, reach, needles, dice)
    return drawn


def cushion(x, y, reach, needles, dice):
    """Of a pine's needles, lighter above."""
    bumps = "".join(f"q{reach / 5} {-reach * dice.uniform(.16, .3)} {reach * 2 / 5} 0" for _ in range(5))
    under = f"q{-reach * .5} {reach * .17} {-reach} {reach * .1}t{-reach} {-reach * .1}z"
    lit = fill(whole(f"M{x - reach * .86} {y - 2}{bumps}"), needles[0])
    return (fill(whole(f"M{x - reach} {y}{bumps}{under}"), needles[1])
            + place(round(x * .14), round(y * .14 + reach * .02), lit, .86))


def grass(width, y, height, colours, seed, count=160):
    dice = random.Random(seed)
    drawn = ""
    for _ in range(count):
        x, tall, lean = dice.uniform(0, width), height * dice.uniform(.35, 1), dice.uniform(-.6, .6)
        tip = lean * tall
        blade = whole(f"M-3 0Q{tip * .3} {-tall * .6} {tip} {-tall}Q{tip * .5} {-tall * .5} 4 0z")
        drawn += around(width, x, y, fill(blade, dice.choice(colours)), reach=40)
    return drawn


# What was built.

def roof(width, height, colour, edge, ends=0.16):
    """Seen from the front, with the corners turned up."""
    half, out = width / 2, width * ends
    top, tip = half * .62, half + out
    eaves = (f"M{-tip} {-height * .28}Q{-half - out * .4} {height * .08} {-half * .8} {height * .1}"
             f"H{half * .8}Q{half + out * .4} {height * .08} {tip} {-height * .28}")
    slopes = f"Q{half * .82} {-height * .3} {top} {-height}H{-top}Q{-half * .82} {-height * .3} {-tip} {-height * .28}z"
    crest = f"M{-top - 6} {-height - 5}q6 5 12 3H{top - 6}q6 2 12 -3l-2 10H{-top - 4}z"
    rows = [f"M{top * n / 5} {-height}Q{half * .85 * n / 5} {-height * .4} {half * n / 5} 0" for n in range(-4, 5)]
    return (fill(whole(eaves + slopes), colour) + "".join(strip(whole(row), "#000", 1.6, .2) for row in rows)
            + fill(whole(crest), edge) + strip(whole(eaves), edge, 3))


def house(width, wall, beam, tiles, edge, light, seed, floors=1, height=None):
    """Posts, lattice windows with or without light, and a tiled roof for each floor."""
    dice = random.Random(seed)
    drawn, base = "", 0.0
    for floor in range(floors):
        w, h = width * (1 - 0.16 * floor), (height or width * 0.42) * (1 - 0.14 * floor)
        rise = w * (0.3 if floor == floors - 1 else 0.17)
        drawn += storey(w, base - h, base, wall, beam, light, floor == 0, dice)
        drawn += place(0, base - h, roof(w * 1.16, rise, tiles, edge))
        base -= h + rise * (0.55 if floor < floors - 1 else 0)
    return drawn


def storey(width, top, base, wall, beam, light, has_door, dice):
    """Of a house, up to its roof."""
    left, height, bays = -width / 2, base - top, max(2, round(width / 60))
    bay = width / bays
    drawn = block(left, top, width, height, wall) + faded(.28, block(left, top, width, height * .2, "#000"))
    for n in range(bays):
        is_door = has_door and n == bays // 2
        sill = base if is_door else base - height * .26
        pane = light if dice.random() < 0.7 or is_door else beam
        drawn += lattice(left + (n + .18) * bay, base - height * .74, bay * .64, sill, pane, beam)
    return drawn + "".join(box(left + n * bay - 3, round(top), 6, round(height), beam) for n in range(bays + 1))


def lattice(left, top, width, bottom, pane, beam):
    """A window's or a door's, before paper of the pane's colour."""
    height = bottom - top
    upright = [f"M{left + width * n / 4:.1f} {top:.1f}V{bottom:.1f}" for n in (1, 2, 3)]
    level = [f"M{left:.1f} {top + height * n / 3:.1f}h{width:.1f}" for n in (1, 2)]
    return box(left, top, width, height, pane) + "".join(strip(bar, beam, 2) for bar in upright + level)


def pagoda(width, wall, tiles, edge, light, floors=5):
    """On a hill of its own, which the mist below it swallows."""
    drawn, base = fill(sized("M-2.4 3Q-.9 -.1 0 -.03T2.6 3z", width), wall), 0.0
    for floor in range(floors):
        w = width * (1 - 0.13 * floor)
        h = w * 0.36
        drawn += (box(-w * .34, base - h, w * .68, h + 2, wall) + box(-w * .1, base - h * .75, w * .2, h * .6, light)
                  + place(0, base - h, roof(w * 0.86, w * 0.2, tiles, edge, 0.12)))
        base -= h + w * 0.12
    spire = whole(f"M-2 {base - 4}l2 {-width * .42} 2 {width * .42}z")
    return drawn + fill(spire, "#000") + strip(spire, edge, 3)


def gate(width, wood, tiles, edge, dark, name=""):
    """Stands alone before a temple: four posts, beams and three roofs. One with a name has a larger board for it."""
    tall = width * 0.5
    posts = "".join(block(x * width - width * .022, -tall * high, width * .044, tall * high, wood)
                    + faded(.5, block(x * width + width * .004, -tall * high, width * .018, tall * high, dark))
                    for x, high in ((-.46, .74), (-.2, 1), (.2, 1), (.46, .74)))
    beams = "".join(block(x * width, -tall * y, w * width, tall * .07, wood)
                    for x, y, w in ((-.5, .72, 1), (-.24, .98, .48), (-.24, .84, .48)))
    roofs = "".join(place(x * width, -tall * y, roof(w * width, tall * .17, tiles, edge))
                    for x, y, w in ((-.36, .75, .3), (.36, .75, .3), (0, 1.02, .48)))
    half, top, high = (.156, 1.04, .19) if name else (.1, .97, .15)
    board = whole(f"M{-width * half} {-tall * top}h{width * half * 2}v{tall * high}h{-width * half * 2}z")
    return (posts + beams + roofs + fill(board, dark) + strip(board, edge, 2)
            + place(0, -tall * .89, lettering(name, round(width * .078), "#e8c070")))


def lettering(text, size, colour):
    """Written across a board."""
    return (f'<text font-family="LXGW WenKai" font-weight="bold" font-size="{size}" text-anchor="middle" '
            f'fill="{colour}">{text}</text>')


def pillar(height, thick, stone, shine, dark, seed, is_whole=False):
    """A temple's column of stone drums, broken off unless it is whole."""
    dice = random.Random(seed)
    upper = thick * .43
    if is_whole:
        top = [(-upper, thick * .5 - height), (upper, thick * .5 - height)]
        end = capital(height, thick, stone, shine, dark)
    else:
        top = [(upper * share, -height * (1 - dice.uniform(0, .13)) - (thick * .3 if share == -.45 else 0))
               for share in (-1, -.45, .1, .55, 1)]
        end = faded(.6, strip(corners(top[:3], 0), shine, 2))
    shaft = corners([(-thick * .5, 0), *top, (thick * .5, 0)], 0) + "z"
    light = faded(.32, block(-thick * .5, -height - thick, thick * .17, height + thick, shine))
    shade = faded(.38, block(thick * .1, -height - thick, thick, height + thick, dark))
    surface = clipped(f"p{seed}-{thick:.0f}-{height:.0f}", shaft, light + shade + wear(height, thick, dark, dice))
    foot = fill(whole(f"M{-thick * .72} 2h{thick * 1.44}l{-thick * .1} {-thick * .24}H{-thick * .62}z"), dark)
    edge = faded(.5, strip(whole(f"M{-thick * .62} {2 - thick * .24}h{thick * 1.24}"), shine, 2))
    return fill(shaft, stone) + surface + end + foot + edge


def capital(height, thick, stone, shine, dark):
    """Three slabs, each wider than the one below it."""
    drawn = ""
    for half, low, colour in ((.5, .5, dark), (.62, .33, stone), (.78, .16, stone)):
        half, out = half * thick, thick * .08
        drawn += fill(whole(f"M{-half} {low * thick - height}H{half}l{out} {-thick * .17}H{-half - out}z"), colour)
    return drawn + faded(.55, strip(whole(f"M{-thick * .86} {-height - thick * .01}H{thick * .86}"), shine, 2))


def wear(height, thick, dark, dice):
    """The joints between a pillar's drums, and where it is chipped."""
    joints = "".join(faded(.6, strip(f"M{-thick} {-y}q{thick} {thick * .12:.0f} {thick * 2} 0", dark, 2))
                     for y in range(int(thick * 1.1), int(height), int(thick * 1.25)))
    chips = ""
    for _ in range(6):
        x, y = thick * dice.uniform(-.4, .1), -height * dice.uniform(.08, .85)
        wide, rise = thick * dice.uniform(.1, .2), thick * dice.uniform(-.1, .02)
        chip = f"M{x} {y}l{wide} {rise} {thick * .1} {thick * .12} {-thick * .22} {thick * .06}z"
        chips += faded(.5, fill(whole(chip), dark))
    return joints + chips


def lantern(size, colour, light="#ffb35a"):
    middle, high = size * 1.3, size * .86
    return (place(0, middle, glow(size * 4.5, light, 0.6)) + strip(sized("M0 -1V.4", size, 1), "#1a0d08", 2)
            + ellipse(0, middle, size, high, colour) + faded(.75, ellipse(0, middle, size * .45, high, light))
            + strip(sized("M-.5 .48h1M-.5 2.12h1M0 2.2v.9", size, 1), "#3c1408", 3))


def boat(length, hull, sail, ribs):
    """A junk under its battened sail."""
    body = sized("M-.54 -.17Q-.2 -.02 .3 -.08L.52 -.2Q.46 .08 .3 .08H-.34Q-.48 .04 -.54 -.17z", length)
    canvas = sized("M-.1 -.153Q-.22 -.54 .02 -.9Q.3 -.72 .35 -.126z", length)
    drawn = strip(sized("M.06 0V-.9", length), ribs, length * .025) + fill(canvas, sail)
    for n in range(6):
        left, right = -length * .1 - n * 2, length * (.34 - n * .02)
        drawn += strip(whole(f"M{left} {-length * (.18 + n * .126)}L{right} {-length * (.144 + n * .135)}"), ribs, 2)
    return drawn + fill(body, hull) + faded(.6, strip(sized("M-.5 -.12Q-.2 .02 .46 -.08", length), sail, 2))


# Water and stone.

def water(width, top, bottom, colours, seed, shine="#ffe0a8"):
    """Flat water with lines of light that grow towards the eye."""
    dice = random.Random(seed)
    key = f"w{colours[0].lstrip('#')}"
    drawn = gradient(key, evenly(colours)) + box(0, top, width, bottom - top, f"url(#{key})")
    for _ in range(int(width / 9)):
        depth = dice.random() ** 1.5
        y, length = top + (bottom - top) * depth, 16 + 110 * depth * dice.random()
        wave = f"M{dice.uniform(0, width - length):.0f} {y:.0f}q{length / 2:.0f} {-2 - 2 * depth:.1f} {length:.0f} 0"
        drawn += faded(round(dice.uniform(.1, .5), 2), strip(wave, shine, 1 + 1.6 * depth))
    return drawn


def spikes(width, y, reach, colour, shine, seed, down=True, count=24):
    """Stones that hang from a ceiling or stand on the floor of a cave."""
    dice = random.Random(seed)
    drawn = ""
    for n in range(count):
        x, half = width * (n + dice.uniform(.1, .9)) / count, dice.uniform(14, 44)
        length = reach * dice.uniform(0.25, 1)
        stone = whole(f"M{-half} -60Q{-half * .35} {length * .4} 0 {length}Q{half * .3} {length * .4} {half} -60z")
        light = whole(f"M{-half * .5} 0Q{-half * .2} {length * .4} -1 {length * .9}")
        spike = fill(stone, colour) + faded(.45, strip(light, shine, 2.5))
        drawn += around(width, x, y, spike if down else stretched(1, -1, spike), reach=60)
    return drawn


def crystals(size, colours, seed):
    dice = random.Random(seed)
    drawn = place(0, -size * 0.4, glow(size * 2.2, colours[0], 0.55))
    for turn in sorted((dice.uniform(-52, 52) for _ in range(6)), key=abs, reverse=True):
        length, half = size * dice.uniform(.6, 1.1) * (1 - abs(turn) / 110), size * dice.uniform(.09, .15)
        left = f"M{-half:.1f} 6L{-half:.1f} {-length * .8:.1f} 0 {-length:.1f}V6z"
        right = f"M0 6V{-length:.1f}L{half:.1f} {-length * .78:.1f}V6z"
        drawn += place(0, 0, fill(left, colours[0]) + fill(right, colours[1]), turn=round(turn))
    return drawn


def shadows(width, top, bottom, colour, seed, count=24, opacity=0.16, lean=-0.9):
    """What stands between the light and the ground, lying towards the eye."""
    dice = random.Random(seed)
    drawn, deep = "", bottom - top
    for _ in range(count):
        thick, far = dice.uniform(5, 11), dice.uniform(0.55, 1) * deep
        shadow = whole(f"M0 0h{thick}l{lean * far + thick * .8} {far}h{-thick * 2.4}z")
        drawn += around(width, dice.uniform(0, width), top, fill(shadow, colour), reach=300)
    return faded(opacity, drawn)


def layers(wanted, *drawings):
    """One layer of a landscape, or with `whole` all of them, for a picture that does not scroll."""
    return "".join(drawing() for name, drawing in drawings if wanted in (name, "whole"))


TOOLS = {tool.__name__: tool for tool in (
    place, around, ridge, vault, mist, sky, glow, sun, moon, cloud, leaf, bamboo, pine, house, pagoda, lantern, boat,
    water, spikes, crystals, pillar, lettering, gate, grass, shadows, pool, layers)}
