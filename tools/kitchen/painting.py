"""The brushes of art/places/: ground, what lies and grows on it, walls and water. Things are drawn around the
point where they stand, stretches from 0 to a width. All throw the same dice, which are seeded for each line."""
import functools
import math
import random
import re

import scenery
import shapes
from colours import channels, mixed
from scenery import glow, place

dice = random.Random()
some = dice.uniform
# Painters count downwards. This is where the depth of the ground is 0; a place says how far it goes on to the eye.
FLOOR = 768
lowest = FLOOR
# Mist reaches as far down as the ground of a town, in every place: what was read before it changes no picture.
MIST_END = 958


def one(*choices):
    return dice.choice(choices)


def seed():
    return dice.randrange(1 << 30)


def darker(colour, share=0.25):
    return mixed(colour, "#0c0a18", share)


def lighter(colour, share=0.2):
    return mixed(colour, "#fff6dc", share)


def corners(points):
    return "M" + "L".join(f"{x:.1f} {y:.1f}" for x, y in points)


def rounded(points):
    """A closed curve that keeps close to the points."""
    pairs = list(zip(points, points[1:] + points[:1]))
    middles = [f"{(a[0] + b[0]) / 2:.1f} {(a[1] + b[1]) / 2:.1f}" for a, b in pairs]
    return f"M{middles[-1]}" + "".join(f"Q{x:.1f} {y:.1f} {middle}" for (x, y), middle in zip(points, middles)) + "z"


def blob(across, high, rough=0.22, count=10):
    return rounded([(across * math.cos(n * math.tau / count) * some(1 - rough, 1 + rough),
                     high * math.sin(n * math.tau / count) * some(1 - rough, 1 + rough)) for n in range(count)])


def fill(path, colour, opacity=1):
    return f'<path d="{path}" fill="{colour}" fill-opacity="{opacity:.2f}"/>'


def line(path, colour, thick, opacity=1):
    return (f'<path d="{path}" fill="none" stroke="{colour}" stroke-width="{thick:.1f}" stroke-opacity="{opacity:.2f}" '
            f'stroke-linecap="round" stroke-linejoin="round"/>')


def box(x, y, width, height, colour, opacity=1):
    return fill(f"M{x:.1f} {y:.1f}h{width:.1f}v{height:.1f}h{-width:.1f}z", colour, opacity)


def graded(path, top, bottom, *colours):
    """Filled from `top` to `bottom` with colours; one may be (colour, opacity)."""
    key, pairs = f"g{seed()}", [colour if isinstance(colour, tuple) else (colour, 1) for colour in colours]
    stops = "".join(f'<stop offset="{n / (len(pairs) - 1):.2f}" stop-color="{colour}" stop-opacity="{opacity}"/>' for n, (colour, opacity) in enumerate(pairs))
    return (f'<linearGradient id="{key}" gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="{top:.0f}" y2="{bottom:.0f}">{stops}</linearGradient>'
            f'<path d="{path}" fill="url(#{key})"/>')


def within(path, drawing):
    key = f"c{seed()}"
    return f'<clipPath id="{key}"><path d="{path}"/></clipPath><g clip-path="url(#{key})">{drawing}</g>'


def through(matrix, drawing):
    key = f"f{shapes.hash_of(matrix, '')}"
    return (f'<filter id="{key}" color-interpolation-filters="sRGB"><feColorMatrix values="{matrix}"/></filter>'
            f'<g filter="url(#{key})">{drawing}</g>')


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
    """Dark and blue, but for what shines itself. By day nothing may be as bright as the lamps, as under an evening sky."""
    red, green, blue = ("0 .05 .08 .12 .16 .21 .3 .6 .8 .95 1", ".04 .09 .14 .2 .27 .42 .62 .72 .8 .9 .96", ".1 .2 .28 .36 .4 .43 .47 .52 .6 .7 .8")
    return (f'<filter id="afterDark" color-interpolation-filters="sRGB"><feComponentTransfer><feFuncR type="table" tableValues="{red}"/>'
            f'<feFuncG type="table" tableValues="{green}"/><feFuncB type="table" tableValues="{blue}"/></feComponentTransfer></filter>'
            f'<g filter="url(#afterDark)">{drawing}</g>')


def hazy(width, colour, above, below, drawing):
    """Mist that thickens downwards. It lies only on what is drawn, so the empty parts of a layer stay empty and
    cost nothing."""
    channels(colour)  # Complains of one that is none.
    key = f"H{shapes.hash_of(drawing, '')}"
    outline = veiled("#ffffff", 1, f'<use href="#{key}"/>')
    return (f'<g id="{key}">{drawing}</g><mask id="{key}m">{outline}</mask><linearGradient id="{key}g" x2="0" y2="1">'
            f'<stop offset=".35" stop-color="{colour}" stop-opacity="{above}"/><stop offset=".72" stop-color="{colour}" stop-opacity="{below}"/>'
            f'</linearGradient><rect width="{width}" height="{MIST_END}" fill="url(#{key}g)" mask="url(#{key}m)"/>')


# Putting things in their places.

@functools.cache
def props():
    """{name: drawing}; each is a line of props.svg."""
    return {match[1]: match[0] for match in re.finditer(r'^<g id="(.+?)".*$', (shapes.ROOT / "art/places/props.svg").read_text(), re.M)}


def prop(name, colour="#b8402c"):
    """A drawing of props.svg; its cloth has the colour."""
    if name not in props():
        raise ValueError(f'there is no prop "{name}"; there are {", ".join(props())}')
    return f'<use href="#{name}" color="{colour}"/>'


def mirrored(drawing):
    return f'<g transform="scale(-1 1)">{drawing}</g>'


def stand(x, y, thing, size=1.0, shade=60):
    """On the ground, with a shadow; a prop may be given by its name."""
    shadow = f'<ellipse cx="-4" rx="{shade}" ry="{shade * .13 + 2:.0f}" fill="#0c0a18" opacity=".26"/>'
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
    return [(x, y + sway * (sum(math.sin(x / length + phase) * length / 300 for length, phase in waves) + some(-rough, rough)))
            for x in range(-step, int(width) + 2 * step, step)]


def below(points):
    return corners(points) + f"V{lowest + 8}H{points[0][0]}z"


# Ground.

def land(width, back, middle, front, y=516, sway=20):
    """Soil up to a broken edge that catches the light, with lighter and darker spots."""
    edge = wander(width, y, sway)
    spots = strew(width, width // 34, y, lowest, lambda: fill(blob(some(40, 150), some(5, 15)), one(darker(front), lighter(middle, .35)), some(.08, .2)))
    return graded(below(edge), y, lowest, back, middle, middle, front) + within(below(edge), spots + line(corners(edge), lighter(back, .3), 7, .6))


def trail(width, colour, y=648, half=52, opacity=0.85):
    """Where many have walked."""
    upper, lower = wander(width, y - half, 20, rough=.2), wander(width, y + half, 26, rough=.2)
    ruts = "".join(line(corners(wander(width, y + off, 12, rough=.05)), darker(colour, .3), 4, .16) for off in (-half * .35, half * .4))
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
            points = [(x + 3 + lean, y + 1.5), (x + wide - 3 + lean, y + 1.5), (x + wide - 3, y + high - 2), (x + 3, y + high - 2)]
            points = [(px + some(-3, 3), py + some(-1.2, 1.2)) for px, py in points]
            if dice.random() > gone:
                tone = one(darker, lighter)(colour, some(0, .1))
                drawn += (place(0, 2.5, fill(corners(points), darker(colour, .42), .8))
                          + f'<path d="{corners(points)}z" fill="{tone}" stroke="{tone}" stroke-width="2" stroke-linejoin="round"/>'
                          + line(corners(points[:2]), lighter(tone, .3), 1.2, .6))
            x += wide
        y += high
    return drawn


def planks(left, right, top, bottom, colour, broad=34, ragged=9):
    """Laid across the way, their ends uneven."""
    def at(x, y):
        return x + (640 - y) * .3, y

    drawn = ""
    for x in range(int(left), int(right), broad):
        back, front, tone = top + some(-ragged, ragged), bottom + some(-ragged, ragged) * .6, one(darker, lighter)(colour, some(0, .13))
        board = corners([at(x, back), at(x + broad, back), at(x + broad, front), at(x, front)]) + "z"
        grain = corners([at(x + broad * some(.3, .7), y) for y in (some(back, 620), some(640, front))])
        nails = "".join(corners([at(x + broad / 2, y)]) + "h1" for y in (top + 22, bottom - 22))
        drawn += (box(*at(x, front), broad - 1, 9, darker(colour, .55)) + fill(board, tone) + line(board, darker(colour, .6), 2, .7)
                  + line(grain, darker(tone), 1.2, .4) + line(nails, darker(colour, .6), 3, .7))
    return drawn


def dusk(width, colour, strength=0.5):
    """Darkens the lower edge, so that the eye stays where people stand."""
    return graded(f"M0 {lowest - 108}H{width}V{lowest}H0z", lowest - 108, lowest, (colour, 0), (colour, strength))


def ripples(across, high, colour, count):
    return "".join(line(f"M{some(-across, across):.0f} {some(-high, high):.0f}h{some(10, 44):.0f}", colour, 1.8, some(.25, .7)) for _ in range(count))


def pond(across, high, water, bank):
    """Sunk into the ground, with stones round it."""
    shore = blob(across, high, .1, 14)
    stones = sorted((high * math.sin(turn), across * math.cos(turn)) for turn in (some(0, math.tau) for _ in range(int(across / 9))))
    return (line(shore, darker(bank, .3), 14, .6) + fill(shore, darker(bank, .5))
            + within(shore, place(0, 9, graded(shore, -high, high, darker(water, .3), water, lighter(water, .15))) + ripples(across, high, lighter(water, .7), int(across / 8)))
            + "".join(place(x, y + 4, rock(some(9, 22), bank)) for y, x in stones))


def puddle(across, colour, opacity=0.55):
    shore = blob(across, across * .13, .3)
    return place(0, -1.5, fill(shore, "#0c0a18", .25)) + fill(shore, colour, opacity) + line(f"M{-across * .4:.0f} 0h{across * .45:.0f}", lighter(colour, .6), 1.5, .6)


def crossing(x, water, bank, deck, half=110):
    """A stream or a cleft through the whole depth of the ground. Its bridge spans rows 4 to 9."""
    def shore(side):
        return [(x + side * (half * (.72 + (y - 490) / 700) + some(-9, 9)) + (640 - y) * .16, y) for y in range(512, lowest + 30, 22)]

    left, right = shore(-1), shore(1)
    bed = corners(left + right[::-1]) + "z"
    stones = "".join(place(px, py + 4, rock(some(12, 26), bank)) for px, py in sorted(left + right, key=lambda point: point[1]))
    posts = [x - half - 20, x, x + half + 20]

    def rail(y, shift, high):
        return (line(f"M{posts[0] + shift} {y - high + 8}q{half / 2 + 10} 14 {half + 20} 0q{half / 2 + 10} 14 {half + 20} 0", lighter(deck, .25), 3.5)
                + "".join(line(f"M{post + shift} {y}v{-high}", darker(deck, .3), 9) for post in posts))

    return (graded(bed, 490, lowest, lighter(water, .25), water, darker(water, .35))
            + within(bed, place(x, 630, ripples(half, 140, lighter(water, .7), 50)) + line(corners(left), darker(bank, .6), 26, .6) + box(x - 2 * half, 700, 4 * half, 32, "#0c0a18", .4))
            + stones + planks(x - half - 36, x + half + 36, 584, 708, deck, 24, 3) + rail(586, 18, 52) + rail(720, -18, 20))


def crack(length, colour, thick=2):
    return line(corners([(length * n / 5 + some(-6, 6), some(-7, 7)) for n in range(6)]), colour, thick, .6)


def speck(size, *colours):
    """A pebble, a petal or a fallen leaf."""
    return place(0, 0, f'<ellipse rx="{size * some(.6, 1.3):.1f}" ry="{size * .36:.1f}" fill="{one(*colours)}"/>', turn=some(-24, 24))


def rock(size, colour, cap=None):
    """With a lit and a dark side; `cap` is moss or snow."""
    high = size * some(.6, 1.05)
    top = [(-size, 0), (-size * some(.7, .95), -high * some(.4, .65)), (-size * some(.15, .45), -high), (size * some(.25, .55), -high * some(.75, 1)), (size * some(.8, .95), -high * .35), (size, 0)]
    heart = (size * some(-.1, .25), -high * .5)
    drawn = (f'<ellipse rx="{size * 1.2:.0f}" ry="{size * .17:.0f}" fill="#0c0a18" opacity=".22"/>' + fill(corners(top + [(0, size * .1)]), colour)
             + fill(corners([heart, *top[3:], (0, size * .1)]), darker(colour, .3)) + fill(corners([*top[1:4], heart]), lighter(colour, .18)))
    if cap:
        drawn += fill(rounded([(px * 1.16, py - high * .1) for px, py in top[1:4]] + [(size * .7, -high * .55), (heart[0], -high * .66), (-size * .4, -high * .45)]), cap)
    return drawn


# What grows.

def tuft(high, *colours, bloom=None, blades=7):
    drawn = ""
    for n in range(blades):
        lean, tall = (n / (blades - 1) - .5) * high * 1.1 + some(-4, 4), high * some(.55, 1)
        foot = 1.2 + high / 45
        drawn += fill(f"M{lean * .2 - foot:.1f} 0Q{lean * .3:.0f} {-tall * .65:.0f} {lean:.0f} {-tall:.0f}Q{lean * .45:.0f} {-tall * .5:.0f} {lean * .2 + foot:.1f} 0z", one(*colours))
        if bloom and n % 2:
            drawn += place(lean, -tall, f'<ellipse rx="{2.2 + high * .02:.1f}" ry="{max(2.6, high * .14):.1f}" fill="{bloom}"/>', turn=lean / high * 70)
    return drawn


def foliage(across, high, colour):
    """Dabs of leaves: dark below, light above."""
    drawn = fill(blob(across * .92, high * .88), darker(colour, .34))
    for tone, reach, rise in ((darker(colour, .2), 1, 0), (colour, .82, .2), (lighter(colour, .24), .55, .45)):
        for _ in range(int(10 + across * reach / 3.4)):
            turn, out = some(0, math.tau), dice.random() ** .4 * reach
            dab = some(.7, 1.3) * (5 + across * .085)
            drawn += (f'<ellipse cx="{across * (out * math.cos(turn) - rise * .3):.0f}" cy="{high * (out * math.sin(turn) * .85 - rise):.0f}" '
                      f'rx="{dab:.0f}" ry="{dab * .62:.0f}" fill="{tone}"/>')
    return drawn


def bush(size, colour):
    return place(0, -size * .42, foliage(size, size * .52, colour))


def tree(height, wood, leaves=None, forks=3):
    """It forks, and each end bears a crown; without leaves it is dead."""
    ends = []

    def branch(x, y, turn, length, thick, left):
        tip = (x + length * math.sin(turn), y - length * math.cos(turn))
        bend = some(-.22, .22) * length
        drawn = line(f"M{x:.0f} {y:.0f}Q{(x + tip[0]) / 2 + bend:.0f} {(y + tip[1]) / 2:.0f} {tip[0]:.0f} {tip[1]:.0f}", wood, thick)
        if not left:
            ends.append(tip)
            return drawn
        return drawn + "".join(branch(*tip, turn * .8 + side * some(.3, .8), length * some(.6, .82), thick * .62, left - 1) for side in (-1, 1))

    foot = height * .075
    drawn = fill(f"M{-foot:.0f} 3Q{-foot * .3:.0f} {-foot * .5:.0f} 0 {-foot * 3:.0f}Q{foot * .3:.0f} {-foot * .5:.0f} {foot:.0f} 3z", wood)
    drawn += branch(0, -foot * .4, some(-.15, .15), height * .38, height * .07, forks)
    return drawn + "".join(place(x, y, foliage(height * some(.15, .22), height * .1, leaves)) for x, y in sorted(ends, key=lambda end: -end[1]) if leaves)


def willow(height, wood, leaves):
    strands = ""
    for _ in range(64):
        out = some(-.5, .5)
        x, y = out * height * .8, -height * (.98 - out * out * 1.1 - some(0, .16))
        strands += (f'<path d="M{x * .6:.0f} {y:.0f}q{x * .45:.0f} -14 {x * .5 - 8:.0f} {height * some(.3, .58):.0f}" fill="none" stroke-linecap="round" '
                    f'stroke="{one(darker, lighter)(leaves, some(0, .25))}" stroke-width="5" stroke-dasharray="9 6"/>')
    return tree(height * .95, wood) + strands


def lotus(colour, bloom):
    flower = place(6, -4, "".join(place(0, 0, scenery.leaf(17, lighter(bloom, n % 2 * .4), -150 + n * 30)) for n in range(5))) if dice.random() < .35 else ""
    return fill("M0 0L17 -3A18 6 0 1 0 17 3z", one(darker, lighter)(colour, some(0, .2))) + flower


# Far away.

def peak(across, height, colour, trees=None):
    """A steep one that stands alone, with its folds."""
    def flank(side):
        return [(side * across * (share ** .62) * some(.85, 1.1), -height * (1 - share)) for share in (.03, .12, .28, .45, .66, .85, 1)]

    outline = rounded([(-across * 1.6, 160), *flank(-1)[::-1], *flank(1), (across * 1.6, 160)])
    folds = "".join(line(f"M{x:.0f} {-height * some(.35, .95):.0f}q{x * .2 + some(-9, 9):.0f} {height * .15:.0f} {x * .3:.0f} {height * some(.2, .45):.0f}", darker(colour), some(2, 6), .3)
                    for x in (some(-.6, .6) * across for _ in range(9)))
    shade = fill(corners([(across * some(-.1, .25) + n * across * .05, -height * (1 - n / 6)) for n in range(8)]) + f"H{across * 2}V{-height}z", darker(colour), .4)
    crown = "".join(place(x, -height * (1 - abs(x / across) ** 1.6 - some(0, .12)), fill(blob(across * .3, across * .08, .4), trees, .8)) for x in (some(-.7, .7) * across for _ in range(12))) if trees else ""
    return fill(outline, colour) + within(outline, shade + folds + crown)


def hills(width, y, height, colour, rough=0.4):
    return fill(scenery.ridge(width, y, height, seed(), rough), colour)


def billows(width, y, size, colour, shade):
    """The top of a sea of clouds. It fits to itself, so it can roll."""
    count = int(width / size * 1.5)
    puffs = [(width * (n + some(0, .8)) / count, y + some(-.3, .3) * size, size * some(.6, 1.3)) for n in range(count)]
    path = f"M0 {y}H{width}V{FLOOR}H0z" + "".join(f"M{x + turn - r:.0f} {py:.0f}a{r:.0f} {r * .5:.0f} 0 1 1 0 1z" for x, py, r in puffs for turn in (-width, 0, width))
    return graded(path, y - size * .6, y + size * 1.3, colour, shade)


def birds(count, colour):
    return "".join(place(n * 26 + some(-9, 9), abs(n - count / 2) * 11 + some(-6, 6), line("M-9 -3q6 -3 9 3q3 -7 10 -5", colour, 1.8), some(.7, 1.1)) for n in range(count))


# What was built.

def script(text, size, colour, opacity=1):
    """Written downwards."""
    return "".join(f'<text y="{size * (n + 1) * 1.08:.0f}" font-family="{shapes.FACES["title"][0]}" font-weight="{shapes.FACES["title"][1]}" font-size="{size}" text-anchor="middle" '
                   f'fill="{colour}" opacity="{opacity}">{sign}</text>' for n, sign in enumerate(text))


def names(columns, rows, size, colour, scraped=0.12):
    """As they stand in the cliff; some have been scraped off."""
    def name():
        if dice.random() < scraped:
            return "".join(line(f"M{some(-.5, .1) * size:.0f} {some(.3, 1) * size:.0f}l{size * .4:.0f} {size * some(1.4, 2.2):.0f}", colour, 2, .4) for _ in range(5))
        return script(one(*"陆叶沈韩罗柳崔石白江周许") + one(*"青长小三云守望阿念九") + one(*"山舟霜河生娘安禾灯川"), size, colour, round(some(.45, .9), 2))

    return "".join(place(column * size * 1.6, row * size * 3.9, name()) for column in range(columns) for row in range(rows))


def sign(text, cloth, ink, size=26, rod="#2a1c16"):
    """A shop's, hanging from its upper edge."""
    long = size * (len(text) * 1.08 + .7)
    return (fill(f"M{-size * .75} 0h{size * 1.5}v{long + 10}l{-size * .75} -10l{-size * .75} 10z", cloth) + line(f"M{-size} 0h{size * 2}", rod, 5) + script(text, size, ink))


def garland(length, count, colour, sag=46, size=13):
    """Lanterns on a rope."""
    return line(f"M0 0q{length / 2} {sag * 2} {length} 0", "#241816", 2) + "".join(
        place(length * share, 4 * sag * share * (1 - share) + size, scenery.lantern(size, colour)) for share in ((n + .5) / count for n in range(count)))


def shop(width, wall, beam, tiles, light, floors=1):
    """A house in which a person fits through the door, on a footing of stone with steps."""
    footing = "".join(box(-half, y, 2 * half, 12, tone) + box(-half, y, 2 * half, 3, lighter(tone, .3))
                      for half, y, tone in ((width / 2 + 14, -20, "#8d887c"), (width / 2 + 22, -9, "#77736b"), (64, 1, "#8d887c")))
    return place(0, -20, scenery.house(width / 1.5, wall, beam, tiles, lighter(tiles, .3), light, seed(), floors, 132), 1.5) + footing


def masonry(left, right, top, bottom, colour, course=38):
    drawn = box(left, top, right - left, bottom - top, darker(colour, .45))
    for y in range(top, bottom, course):
        x = left - some(0, course * 2)
        while x < right:
            long, start = course * some(1.6, 3.2), max(x, left)
            if (seen := min(x + long - 3, right) - start) > 0:
                drawn += box(start, y + 1, seen, min(course - 3, bottom - y), one(darker, lighter)(colour, some(0, .09))) + box(start, y + 1, seen, 2, lighter(colour), .5)
            x += long
    return drawn


def wall(length, height, plaster, tiles):
    """Of a garden or a temple, with tiles on it and bricks where the plaster has come off."""
    bare = "".join(place(some(50, length - 50), -some(30, height * .6), within(blob(some(22, 46), some(12, 22), .35), masonry(-70, 70, -40, 40, darker(plaster, .2), 12))) for _ in range(length // 170))
    return (graded(f"M0 0V{-height}H{length}V0z", -height, 0, darker(plaster, .3), plaster, plaster, darker(plaster, .2)) + bare + masonry(0, length, -24, 4, "#7c7a74", 14)
            + box(-10, -height - 20, length + 20, 22, tiles) + every(-4, length + 10, 14, -height, lambda: line("M0 -17V3", lighter(tiles, .16), 7)) + box(-14, -height - 26, length + 28, 8, darker(tiles)))


def palisade(length, height, wood):
    def stake():
        tall, tone = height * some(.84, 1.1), one(darker, lighter)(wood, some(0, .16))
        return place(0, some(-3, 4), fill(f"M-11 0V{22 - tall:.0f}L0 {-tall:.0f} 11 {22 - tall:.0f}V0z", tone) + box(4, 22 - tall, 7, tall - 22, darker(tone), .7)
                     + fill(f"M-11 {22 - tall:.0f}L0 {-tall:.0f} 11 {22 - tall:.0f}z", lighter(wood, .45)), turn=some(-2.5, 2.5))

    return every(0, length, 21, 0, stake) + "".join(line(f"M-14 {-height * share:.0f}l{length + 8} {some(-6, 6):.0f}", darker(wood, .4), 9) for share in (.25, .62))


def railing(length, colour, high=58, step=96):
    def post():
        return box(-7, -high, 14, high, colour) + box(2, -high, 5, high, darker(colour), .7) + f'<circle cy="{-high - 6}" r="9" fill="{lighter(colour, .12)}"/>'

    return "".join(box(0, -high * share, length // step * step, 8, darker(colour, .14)) for share in (.8, .36)) + every(0, length + 1, step, 0, post)


def arch_bridge(span, rise, stone):
    deck = f"M{-span} 0C{-span * .5} {-rise * .25} {-span * .4} {-rise} 0 {-rise}S{span * .5} {-rise * .25} {span} 0"
    body = f"{deck}H{rise * .72}A{rise * .72} {rise * .76} 0 0 0 {-rise * .72} 0z"
    return (f'<g transform="scale(1 -.5)" opacity=".25">{fill(body, darker(stone))}</g>' + place(0, -24, line(deck, stone, 5))
            + place(0, -12, f'<path d="{deck}" fill="none" stroke="{stone}" stroke-width="30" stroke-dasharray="6 30"/>')
            + within(body, masonry(-span, span, -rise, 0, stone, 18) + line(f"M{rise * .72} 0A{rise * .72} {rise * .76} 0 0 0 {-rise * .72} 0", lighter(stone), 24)) + line(deck, lighter(stone), 7))


def lamplight(x, y, reach, colour, strength=0.5, foot=None):
    """Round a flame, and with `foot` also on the ground there."""
    return place(x, y, glow(reach, colour, strength)) + (place(x, foot, scenery.pool(reach * 2, colour, strength * .7)) if foot else "")


TOOLS = {"some": some, **{tool.__name__: tool for tool in (
    one, seed, darker, lighter, corners, blob, fill, line, box, graded, within, lit, veiled, prop, mirrored, stand, strew, every, wander, below,
    land, trail, flagstones, planks, dusk, ripples, pond, puddle, crossing, crack, speck, rock, tuft, foliage, bush, tree, willow, lotus,
    peak, hills, billows, birds, script, names, sign, garland, shop, masonry, wall, palisade, railing, arch_bridge, lamplight)}}
