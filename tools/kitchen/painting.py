"""The brushes of art/places/: ground, what lies and grows on it, walls and water. Things are drawn around the
point where they stand, stretches from 0 to a width. All throw the same dice, which are seeded for each line."""
import functools
import math
import random

import drawings
import scenery
import shapes
from colours import channels, mixed
from scenery import glow
from svg import (box, clipped, corners, dashed, ellipse, evenly, faded, fill, gradient, line, place, sized, stretched,
                 strip, whole)

dice = random.Random()
some = dice.uniform
# Painters count downwards. This is where the depth of the ground is 0; a place says how far it goes on to the eye.
FLOOR = 768
lowest = FLOOR
# Of shadows.
NIGHT = "#0c0a18"
# Mist reaches as far down as the ground of a town, in every place: what was read before it changes no picture.
MIST_END = 958


def one(*choices):
    return dice.choice(choices)


def seed():
    return dice.randrange(1 << 30)


def darker(colour, share=0.25):
    return mixed(colour, NIGHT, share)


def lighter(colour, share=0.2):
    return mixed(colour, "#fff6dc", share)


def rounded(points):
    """A closed curve that keeps close to the points."""
    pairs = list(zip(points, points[1:] + points[:1]))
    middles = [f"{(a[0] + b[0]) / 2:.1f} {(a[1] + b[1]) / 2:.1f}" for a, b in pairs]
    return f"M{middles[-1]}" + "".join(f"Q{x:.1f} {y:.1f} {middle}" for (x, y), middle in zip(points, middles)) + "z"


def blob(across, high, rough=0.22, count=10):
    return rounded([(across * math.cos(n * math.tau / count) * some(1 - rough, 1 + rough),
                     high * math.sin(n * math.tau / count) * some(1 - rough, 1 + rough)) for n in range(count)])


def graded(path, top, bottom, *colours):
    """Filled from `top` to `bottom` with colours; one may be (colour, opacity)."""
    key = f"g{seed()}"
    way = f'gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="{top:.0f}" y2="{bottom:.0f}"'
    stops = [(round(share, 2), *colour) for share, *colour in evenly(colours)]
    return gradient(key, stops, way) + fill(path, f"url(#{key})")


def within(path, drawing):
    return clipped(f"c{seed()}", path, drawing)


def filtered(key, effect, drawing):
    return (f'<filter id="{key}" color-interpolation-filters="sRGB">{effect}</filter>'
            f'<g filter="url(#{key})">{drawing}</g>')


def through(matrix, drawing):
    return filtered(f"f{shapes.hash_of(matrix, '')}", f'<feColorMatrix values="{matrix}"/>', drawing)


def lit(colour, drawing):
    """As it looks in light of that colour."""
    red, green, blue = (channel / 255 for channel in channels(colour))
    return through(f"{red:.2f} 0 0 0 0  0 {green:.2f} 0 0 0  0 0 {blue:.2f} 0 0  0 0 0 1 0", drawing)


def veiled(colour, share, drawing):
    """Seen through air of that colour; with a share of 1 only its outline is left."""
    red, green, blue = (f"{channel / 255 * share:.2f}" for channel in channels(colour))
    kept = f"{1 - share:.2f}"
    return through(f"{kept} 0 0 0 {red}  0 {kept} 0 0 {green}  0 0 {kept} 0 {blue}  0 0 0 1 0", drawing)


def by_night(drawing):
    """Dark and blue, but for what shines itself. By day nothing may be as bright as the lamps, as under an evening
    sky."""
    curves = {"R": "0 .05 .08 .12 .16 .21 .3 .6 .8 .95 1", "G": ".04 .09 .14 .2 .27 .42 .62 .72 .8 .9 .96",
              "B": ".1 .2 .28 .36 .4 .43 .47 .52 .6 .7 .8"}
    effect = "".join(f'<feFunc{channel} type="table" tableValues="{curve}"/>' for channel, curve in curves.items())
    return filtered("afterDark", f"<feComponentTransfer>{effect}</feComponentTransfer>", drawing)


def hazy(width, colour, above, below, drawing):
    """Mist that thickens downwards. It lies only on what is drawn, so the empty parts of a layer stay empty and
    cost nothing."""
    channels(colour)  # Complains of one that is none.
    key = f"H{shapes.hash_of(drawing, '')}"
    outline = veiled("#ffffff", 1, f'<use href="#{key}"/>')
    mist = gradient(f"{key}g", [(.35, colour, above), (.72, colour, below)])
    return (f'<g id="{key}">{drawing}</g><mask id="{key}m">{outline}</mask>{mist}'
            f'<g mask="url(#{key}m)">{box(0, 0, width, MIST_END, f"url(#{key}g)")}</g>')


# Putting things in their places.

@functools.cache
def props():
    """The things of props.svg, and what they share; both as {name: element}."""
    return drawings.read(shapes.ROOT / "art/places/props.svg")


def prop(name, colour="#b8402c"):
    """A drawing of props.svg; its cloth has the colour."""
    things, _ = props()
    if name not in things:
        raise ValueError(f'there is no prop "{name}"; there are {", ".join(things)}')
    return f'<use href="#{name}" color="{colour}"/>'


def mirrored(drawing):
    return stretched(-1, 1, drawing)


def stand(x, y, thing, size=1.0, shade=60):
    """On the ground, with a shadow; a prop may be given by its name."""
    shadow = faded(.26, ellipse(-4, 0, shade, round(shade * .13 + 2), NIGHT))
    return place(x, y, shadow + (thing if "<" in thing else prop(thing)), size)


def strew(width, count, top, bottom, draw, left=0):
    """Evenly but not in step, from the back to the front, and larger towards the eye."""
    spots = sorted((some(top, bottom), left + (width - left) * (n + dice.random()) / count) for n in range(count))
    return "".join(place(x, y, draw(), 1 + max(y - 560, 0) / 420) for y, x in spots)


def every(left, right, step, y, draw):
    return "".join(place(x, y, draw()) for x in range(int(left), int(right), step))


def wander(width, y, sway, step=24, rough=0.12):
    """The points of a line that never runs straight."""
    waves = [(length, some(0, math.tau)) for length in (211, 97, 43)]

    def off(x):
        return sum(math.sin(x / length + phase) * length / 300 for length, phase in waves) + some(-rough, rough)

    return [(x, y + sway * off(x)) for x in range(-step, int(width) + 2 * step, step)]


def below(points):
    return corners(points) + f"V{lowest + 8}H{points[0][0]}z"


# Ground.

def land(width, back, middle, front, y=516, sway=20):
    """Soil up to a broken edge that catches the light, with lighter and darker spots."""
    def spot():
        return fill(blob(some(40, 150), some(5, 15)), one(darker(front), lighter(middle, .35)), some(.08, .2))

    edge = wander(width, y, sway)
    soil, spots = below(edge), strew(width, width // 34, y, lowest, spot)
    return (graded(soil, y, lowest, back, middle, middle, front)
            + within(soil, spots + line(corners(edge), lighter(back, .3), 7, .6)))


def trail(width, colour, y=648, half=52, opacity=0.85):
    """Where many have walked."""
    upper, lower = wander(width, y - half, 20, rough=.2), wander(width, y + half, 26, rough=.2)
    ruts = "".join(line(corners(wander(width, y + off, 12, rough=.05)), darker(colour, .3), 4, .16)
                   for off in (-half * .35, half * .4))
    return fill(rounded(upper + lower[::-1]), colour, opacity) + ruts


def flagstones(width, colour, top=540, bottom=None, missing=0.04, long=3.6):
    """No two alike, and more of them are missing towards the edges."""
    bottom = bottom or lowest
    drawn, y = "", top
    while y < bottom:
        high = 11 + (y - 520) * .12
        x = -some(0, 80)
        gone = missing + (.42 if y == top or y + high >= bottom else .14 if y < top + 22 else 0)
        while x < width + 60:
            wide, lean = high * long * some(.6, 1.5), high * .55
            left, right, back, front = x + 3, x + wide - 3, y + 1.5, y + high - 2
            points = [(left + lean, back), (right + lean, back), (right, front), (left, front)]
            points = [(px + some(-3, 3), py + some(-1.2, 1.2)) for px, py in points]
            if dice.random() > gone:
                drawn += flagstone(points, one(darker, lighter)(colour, some(0, .1)), darker(colour, .42))
            x += wide
        y += high
    return drawn


def flagstone(points, colour, joint):
    """Its first two points are those at the back, where its edge catches the light."""
    outline = corners(points) + "z"
    return (place(0, 2.5, fill(outline, joint, .8)) + fill(outline, colour) + line(outline, colour, 2)
            + line(corners(points[:2]), lighter(colour, .3), 1.2, .6))


def planks(left, right, top, bottom, colour, broad=34, ragged=9):
    """Laid across the way, their ends uneven."""
    def at(x, y):
        return x + (640 - y) * .3, y

    drawn = ""
    for x in range(int(left), int(right), broad):
        back, front = top + some(-ragged, ragged), bottom + some(-ragged, ragged) * .6
        tone = one(darker, lighter)(colour, some(0, .13))
        board = corners([at(x, back), at(x + broad, back), at(x + broad, front), at(x, front)]) + "z"
        grain = corners([at(x + broad * some(.3, .7), y) for y in (some(back, 620), some(640, front))])
        nails = "".join(corners([at(x + broad / 2, y)]) + "h1" for y in (top + 22, bottom - 22))
        drawn += (box(*at(x, front), broad - 1, 9, darker(colour, .55)) + fill(board, tone)
                  + line(board, darker(colour, .6), 2, .7) + line(grain, darker(tone), 1.2, .4)
                  + line(nails, darker(colour, .6), 3, .7))
    return drawn


def dusk(width, colour, strength=0.5):
    """Darkens the lower edge, so that the eye stays where people stand."""
    return graded(f"M0 {lowest - 108}H{width}V{lowest}H0z", lowest - 108, lowest, (colour, 0), (colour, strength))


def ripples(across, high, colour, count):
    def ripple():
        path = whole(f"M{some(-across, across)} {some(-high, high)}h{some(10, 44)}")
        return line(path, colour, 1.8, some(.25, .7))

    return "".join(ripple() for _ in range(count))


def pond(across, high, water, bank):
    """Sunk into the ground, with stones round it."""
    shore = blob(across, high, .1, 14)
    turns = [some(0, math.tau) for _ in range(int(across / 9))]
    stones = sorted((high * math.sin(turn), across * math.cos(turn)) for turn in turns)
    surface = place(0, 9, graded(shore, -high, high, darker(water, .3), water, lighter(water, .15)))
    return (line(shore, darker(bank, .3), 14, .6) + fill(shore, darker(bank, .5))
            + within(shore, surface + ripples(across, high, lighter(water, .7), int(across / 8)))
            + "".join(place(x, y + 4, rock(some(9, 22), bank)) for y, x in stones))


def puddle(across, colour, opacity=0.55):
    shore = blob(across, across * .13, .3)
    shine = line(sized("M-.4 0h.45", across), lighter(colour, .6), 1.5, .6)
    return place(0, -1.5, fill(shore, NIGHT, .25)) + fill(shore, colour, opacity) + shine


def crossing(x, water, bank, deck, half=110):
    """A stream or a cleft through the whole depth of the ground. Its bridge spans rows 4 to 9."""
    def shore(side):
        return [(x + side * (half * (.72 + (y - 490) / 700) + some(-9, 9)) + (640 - y) * .16, y)
                for y in range(512, lowest + 30, 22)]

    left, right = shore(-1), shore(1)
    bed = corners(left + right[::-1]) + "z"
    stones = "".join(place(px, py + 4, rock(some(12, 26), bank))
                     for px, py in sorted(left + right, key=lambda point: point[1]))
    stream = graded(bed, 490, lowest, lighter(water, .25), water, darker(water, .35))
    waves = place(x, 630, ripples(half, 140, lighter(water, .7), 50))
    shadows = line(corners(left), darker(bank, .6), 26, .6) + box(x - 2 * half, 700, 4 * half, 32, NIGHT, .4)
    return (stream + within(bed, waves + shadows) + stones
            + planks(x - half - 36, x + half + 36, 584, 708, deck, 24, 3)
            + handrail(x + 18, 586, half + 20, 52, deck) + handrail(x - 18, 720, half + 20, 20, deck))


def handrail(x, y, half, high, wood):
    """A rope over three posts, the middle one at x."""
    sag = f"q{half / 2} 14 {half} 0"
    return (line(f"M{x - half} {y - high + 8}{sag}{sag}", lighter(wood, .25), 3.5)
            + "".join(line(f"M{post} {y}v{-high}", darker(wood, .3), 9) for post in (x - half, x, x + half)))


def crack(length, colour, thick=2):
    return line(corners([(length * n / 5 + some(-6, 6), some(-7, 7)) for n in range(6)]), colour, thick, .6)


def speck(size, *colours):
    """A pebble, a petal or a fallen leaf."""
    return place(0, 0, ellipse(0, 0, size * some(.6, 1.3), size * .36, one(*colours)), turn=some(-24, 24))


def rock(size, colour, cap=None):
    """With a lit and a dark side; `cap` is moss or snow."""
    high = size * some(.6, 1.05)
    top = [(-size, 0), (-size * some(.7, .95), -high * some(.4, .65)), (-size * some(.15, .45), -high),
           (size * some(.25, .55), -high * some(.75, 1)), (size * some(.8, .95), -high * .35), (size, 0)]
    foot, heart = (0, size * .1), (size * some(-.1, .25), -high * .5)
    drawn = (faded(.22, ellipse(0, 0, round(size * 1.2), round(size * .17), NIGHT))
             + fill(corners([*top, foot]), colour) + fill(corners([heart, *top[3:], foot]), darker(colour, .3))
             + fill(corners([*top[1:4], heart]), lighter(colour, .18)))
    if cap:
        upper = [(x * 1.16, y - high * .1) for x, y in top[1:4]]
        lower = [(size * .7, -high * .55), (heart[0], -high * .66), (-size * .4, -high * .45)]
        drawn += fill(rounded(upper + lower), cap)
    return drawn


# What grows.

def tuft(high, *colours, bloom=None, blades=7):
    drawn = ""
    for n in range(blades):
        lean, tall = (n / (blades - 1) - .5) * high * 1.1 + some(-4, 4), high * some(.55, 1)
        left, right = (lean * .2 + side * (1.2 + high / 45) for side in (-1, 1))
        blade = (f"M{left:.1f} 0Q{lean * .3:.0f} {-tall * .65:.0f} {lean:.0f} {-tall:.0f}"
                 f"Q{lean * .45:.0f} {-tall * .5:.0f} {right:.1f} 0z")
        drawn += fill(blade, one(*colours))
        if bloom and n % 2:
            flower = ellipse(0, 0, 2.2 + high * .02, max(2.6, high * .14), bloom)
            drawn += place(lean, -tall, flower, turn=lean / high * 70)
    return drawn


def foliage(across, high, colour):
    """Dabs of leaves: dark below, light above."""
    drawn = fill(blob(across * .92, high * .88), darker(colour, .34))
    for tone, reach, rise in ((darker(colour, .2), 1, 0), (colour, .82, .2), (lighter(colour, .24), .55, .45)):
        for _ in range(int(10 + across * reach / 3.4)):
            turn, out = some(0, math.tau), dice.random() ** .4 * reach
            dab = some(.7, 1.3) * (5 + across * .085)
            x, y = across * (out * math.cos(turn) - rise * .3), high * (out * math.sin(turn) * .85 - rise)
            drawn += ellipse(round(x), round(y), round(dab), round(dab * .62), tone)
    return drawn


def bush(size, colour):
    return place(0, -size * .42, foliage(size, size * .52, colour))


def tree(height, wood, leaves=None, forks=3):
    """It forks, and each end bears a crown; without leaves it is dead."""
    ends = []

    def branch(x, y, turn, length, thick, left):
        x2, y2 = x + length * math.sin(turn), y - length * math.cos(turn)
        bend = (x + x2) / 2 + some(-.22, .22) * length
        drawn = line(whole(f"M{x} {y}Q{bend} {(y + y2) / 2} {x2} {y2}"), wood, thick)
        if not left:
            ends.append((x2, y2))
            return drawn
        for side in (-1, 1):
            fork = turn * .8 + side * some(.3, .8)
            drawn += branch(x2, y2, fork, length * some(.6, .82), thick * .62, left - 1)
        return drawn

    foot = height * .075
    roots = whole(f"M{-foot} 3Q{-foot * .3} {-foot * .5} 0 {-foot * 3}Q{foot * .3} {-foot * .5} {foot} 3z")
    drawn = fill(roots, wood) + branch(0, -foot * .4, some(-.15, .15), height * .38, height * .07, forks)
    return drawn + "".join(place(x, y, foliage(height * some(.15, .22), height * .1, leaves))
                           for x, y in sorted(ends, key=lambda end: -end[1]) if leaves)


def willow(height, wood, leaves):
    strands = ""
    for _ in range(64):
        out = some(-.5, .5)
        x, y = out * height * .8, -height * (.98 - out * out * 1.1 - some(0, .16))
        strand = whole(f"M{x * .6} {y}q{x * .45} -14 {x * .5 - 8} {height * some(.3, .58)}")
        strands += line(strand, one(darker, lighter)(leaves, some(0, .25)), 5)
    return tree(height * .95, wood) + dashed(9, 6, strands)


def lotus(colour, bloom):
    flower = ""
    if dice.random() < .35:
        petals = "".join(place(0, 0, scenery.leaf(17, lighter(bloom, n % 2 * .4), -150 + n * 30)) for n in range(5))
        flower = place(6, -4, petals)
    return fill("M0 0L17 -3A18 6 0 1 0 17 3z", one(darker, lighter)(colour, some(0, .2))) + flower


# Far away.

def peak(across, height, colour, trees=None):
    """A steep one that stands alone, with its folds."""
    def flank(side):
        return [(side * across * (share ** .62) * some(.85, 1.1), -height * (1 - share))
                for share in (.03, .12, .28, .45, .66, .85, 1)]

    def fold(x):
        top, bend, long = -height * some(.35, .95), x * .2 + some(-9, 9), height * some(.2, .45)
        path = f"M{x} {top}q{bend} {height * .15} {x * .3} {long}"
        return line(whole(path), darker(colour), some(2, 6), .3)

    def copse(x):
        y = -height * (1 - abs(x / across) ** 1.6 - some(0, .12))
        return place(x, y, fill(blob(across * .3, across * .08, .4), trees, .8))

    outline = rounded([(-across * 1.6, 160), *flank(-1)[::-1], *flank(1), (across * 1.6, 160)])
    folds = "".join(fold(some(-.6, .6) * across) for _ in range(9))
    ridge = corners([(across * some(-.1, .25) + n * across * .05, -height * (1 - n / 6)) for n in range(8)])
    shade = fill(f"{ridge}H{across * 2}V{-height}z", darker(colour), .4)
    crown = "".join(copse(some(-.7, .7) * across) for _ in range(12)) if trees else ""
    return fill(outline, colour) + within(outline, shade + folds + crown)


def hills(width, y, height, colour, rough=0.4):
    return fill(scenery.ridge(width, y, height, seed(), rough), colour)


def billows(width, y, size, colour, shade):
    """The top of a sea of clouds. It fits to itself, so it can roll."""
    count = int(width / size * 1.5)
    puffs = [(width * (n + some(0, .8)) / count, y + some(-.3, .3) * size, size * some(.6, 1.3)) for n in range(count)]
    path = f"M0 {y}H{width}V{FLOOR}H0z" + "".join(f"M{x + turn - r:.0f} {py:.0f}a{r:.0f} {r * .5:.0f} 0 1 1 0 1z"
                                                  for x, py, r in puffs for turn in (-width, 0, width))
    return graded(path, y - size * .6, y + size * 1.3, colour, shade)


def birds(count, colour):
    bird = line("M-9 -3q6 -3 9 3q3 -7 10 -5", colour, 1.8)
    return "".join(place(n * 26 + some(-9, 9), abs(n - count / 2) * 11 + some(-6, 6), bird, some(.7, 1.1))
                   for n in range(count))


# What was built.

def script(text, size, colour, opacity=1):
    """Written downwards."""
    return "".join(place(0, round(size * n * 1.08), faded(opacity, scenery.lettering(sign, size, colour)))
                   for n, sign in enumerate(text, 1))


def names(columns, rows, size, colour, scraped=0.12):
    """As they stand in the cliff; some have been scraped off."""
    def scratch():
        return line(sized(f"M{some(-.5, .1)} {some(.3, 1)}l.4 {some(1.4, 2.2)}", size), colour, 2, .4)

    def name():
        if dice.random() < scraped:
            return "".join(scratch() for _ in range(5))
        text = one(*"陆叶沈韩罗柳崔石白江周许") + one(*"青长小三云守望阿念九") + one(*"山舟霜河生娘安禾灯川")
        return script(text, size, colour, round(some(.45, .9), 2))

    return "".join(place(column * size * 1.6, row * size * 3.9, name())
                   for column in range(columns) for row in range(rows))


def sign(text, cloth, ink, size=26, rod="#2a1c16"):
    """A shop's, hanging from its upper edge."""
    long = size * (len(text) * 1.08 + .7)
    banner = f"M{-size * .75} 0h{size * 1.5}v{long + 10}l{-size * .75} -10l{-size * .75} 10z"
    return fill(banner, cloth) + line(f"M{-size} 0h{size * 2}", rod, 5) + script(text, size, ink)


def garland(length, count, colour, sag=46, size=13):
    """Lanterns on a rope."""
    shares = [(n + .5) / count for n in range(count)]
    return line(f"M0 0q{length / 2} {sag * 2} {length} 0", "#241816", 2) + "".join(
        place(length * share, 4 * sag * share * (1 - share) + size, scenery.lantern(size, colour)) for share in shares)


def shop(width, wall, beam, tiles, light, floors=1):
    """A house in which a person fits through the door, on a footing of stone with steps."""
    def step(half, y, tone):
        return box(-half, y, 2 * half, 12, tone) + box(-half, y, 2 * half, 3, lighter(tone, .3))

    house = scenery.house(width / 1.5, wall, beam, tiles, lighter(tiles, .3), light, seed(), floors, 132)
    return (place(0, -20, house, 1.5) + step(width / 2 + 14, -20, "#8d887c") + step(width / 2 + 22, -9, "#77736b")
            + step(64, 1, "#8d887c"))


def masonry(left, right, top, bottom, colour, course=38):
    drawn = box(left, top, right - left, bottom - top, darker(colour, .45))
    for y in range(top, bottom, course):
        x, high = left - some(0, course * 2), min(course - 3, bottom - y)
        while x < right:
            long, start = course * some(1.6, 3.2), max(x, left)
            if (seen := min(x + long - 3, right) - start) > 0:
                drawn += (box(start, y + 1, seen, high, one(darker, lighter)(colour, some(0, .09)))
                          + box(start, y + 1, seen, 2, lighter(colour), .5))
            x += long
    return drawn


def wall(length, height, plaster, tiles):
    """Of a garden or a temple, with tiles on it and bricks where the plaster has come off."""
    def bare():
        return within(blob(some(22, 46), some(12, 22), .35), masonry(-70, 70, -40, 40, darker(plaster, .2), 12))

    spots = "".join(place(some(50, length - 50), -some(30, height * .6), bare()) for _ in range(length // 170))
    face = graded(f"M0 0V{-height}H{length}V0z", -height, 0, darker(plaster, .3), plaster, plaster, darker(plaster, .2))
    rows = every(-4, length + 10, 14, -height, lambda: line("M0 -17V3", lighter(tiles, .16), 7))
    return (face + spots + masonry(0, length, -24, 4, "#7c7a74", 14) + box(-10, -height - 20, length + 20, 22, tiles)
            + rows + box(-14, -height - 26, length + 28, 8, darker(tiles)))


def palisade(length, height, wood):
    def stake():
        tall, tone = height * some(.84, 1.1), one(darker, lighter)(wood, some(0, .16))
        neck = 22 - tall
        post = fill(whole(f"M-11 0V{neck}L0 {-tall} 11 {neck}V0z"), tone)
        tip = fill(whole(f"M-11 {neck}L0 {-tall} 11 {neck}z"), lighter(wood, .45))
        return place(0, some(-3, 4), post + box(4, neck, 7, -neck, darker(tone), .7) + tip, turn=some(-2.5, 2.5))

    def rail(y):
        return line(f"M-14 {-y:.0f}l{length + 8} {some(-6, 6):.0f}", darker(wood, .4), 9)

    return every(0, length, 21, 0, stake) + rail(height * .25) + rail(height * .62)


def railing(length, colour, high=58, step=96):
    def post():
        return (box(-7, -high, 14, high, colour) + box(2, -high, 5, high, darker(colour), .7)
                + ellipse(0, -high - 6, 9, 9, lighter(colour, .12)))

    rails = "".join(box(0, -high * share, length // step * step, 8, darker(colour, .14)) for share in (.8, .36))
    return rails + every(0, length + 1, step, 0, post)


def arch_bridge(span, rise, stone):
    deck = f"M{-span} 0C{-span * .5} {-rise * .25} {-span * .4} {-rise} 0 {-rise}S{span * .5} {-rise * .25} {span} 0"
    arch = f"{rise * .72} 0A{rise * .72} {rise * .76} 0 0 0 {-rise * .72} 0"
    body = f"{deck}L{arch}z"
    reflection = faded(.25, stretched(1, -.5, fill(body, darker(stone))))
    parapet = place(0, -24, line(deck, stone, 5)) + place(0, -12, dashed(6, 30, strip(deck, stone, 30)))
    bricks = masonry(-span, span, -rise, 0, stone, 18) + line(f"M{arch}", lighter(stone), 24)
    return reflection + parapet + within(body, bricks) + line(deck, lighter(stone), 7)


def lamplight(x, y, reach, colour, strength=0.5, foot=None):
    """Round a flame, and with `foot` also on the ground there."""
    ground = place(x, foot, scenery.pool(reach * 2, colour, strength * .7)) if foot else ""
    return place(x, y, glow(reach, colour, strength)) + ground


TOOLS = {"some": some, **{tool.__name__: tool for tool in (
    one, seed, darker, lighter, corners, blob, fill, line, box, graded, within, lit, veiled, prop, mirrored, stand,
    strew, every, wander, below, land, trail, flagstones, planks, dusk, ripples, pond, puddle, crossing, crack, speck,
    rock, tuft, foliage, bush, tree, willow, lotus, peak, hills, billows, birds, script, names, sign, garland, shop,
    masonry, wall, palisade, railing, arch_bridge, lamplight)}}
