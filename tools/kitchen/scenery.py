"""Landscapes: things that grow, things that were built, weather. Everything is SVG text, drawn around the
place where it stands, and the same for the same seed."""
import math
import random


def place(x, y, drawing, size=1.0, turn=0.0):
    flip = f" scale({size:g})" if size != 1 else ""
    return f'<g transform="translate({x:.1f} {y:.1f}){flip}{f" rotate({turn:.1f})" if turn else ""}">{drawing}</g>'


def around(width, x, y, drawing, size=1.0, reach=400):
    """Stands at x of a strip that is put side by side with copies of itself: what leaves it at one end comes
    back at the other."""
    spots = [x] + ([x + width] if x < reach else []) + ([x - width] if x > width - reach else [])
    return "".join(place(spot, y, drawing, size) for spot in spots)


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
    return f'<path transform="translate(0 768) scale(1 -1)" d="{ridge(width, 768 - base, height, seed, .25)}" fill="{colour}"/>'


def mist(width, y, height, colour, strength=0.6):
    """A band that is thickest in its middle."""
    key = f"m{colour.lstrip('#')}{int(strength * 100)}"
    return (f'<defs><linearGradient id="{key}" x2="0" y2="1"><stop offset="0" stop-color="{colour}" stop-opacity="0"/>'
            f'<stop offset=".6" stop-color="{colour}" stop-opacity="{strength}"/><stop offset="1" stop-color="{colour}" '
            f'stop-opacity="0"/></linearGradient></defs><rect y="{y}" width="{width}" height="{height}" fill="url(#{key})"/>')


def sky(width, height, colours, stars=0, seed=1):
    stops = "".join(f'<stop offset="{n / max(len(colours) - 1, 1):g}" stop-color="{colour}"/>' for n, colour in enumerate(colours))
    dice = random.Random(seed)
    points = "".join(f'<circle cx="{dice.uniform(0, width):.0f}" cy="{dice.uniform(0, height * .55):.0f}" r="{dice.uniform(.5, 1.6):.1f}" '
                     f'fill="#fff" opacity="{dice.uniform(.25, .9):.2f}"/>' for _ in range(stars))
    return (f'<defs><linearGradient id="heaven" x2="0" y2="1">{stops}</linearGradient></defs>'
            f'<rect width="{width}" height="{height}" fill="url(#heaven)"/>{points}')


def glow(reach, colour, strength=0.5):
    """Light around a lamp, a crystal or the moon."""
    key = f"l{colour.lstrip('#')}{int(strength * 100)}"
    return (f'<defs><radialGradient id="{key}"><stop offset="0" stop-color="{colour}" stop-opacity="{strength}"/>'
            f'<stop offset=".45" stop-color="{colour}" stop-opacity="{strength * .36:.3f}"/>'
            f'<stop offset="1" stop-color="{colour}" stop-opacity="0"/></radialGradient></defs><circle r="{reach:.0f}" fill="url(#{key})"/>')


def sun(x, y, size, colour, shine=0.5):
    return place(x, y, glow(size * 4, colour, shine) + f'<circle r="{size}" fill="{colour}"/>')


def moon(x, y, size, colour, shine=0.5):
    shadows = "".join(f'<circle cx="{size * right:.1f}" cy="{size * down:.1f}" r="{size * part:.1f}"/>'
                      for right, down, part in ((-0.3, -0.2, 0.25), (0.35, 0.3, 0.32), (0.2, -0.5, 0.14)))
    return sun(x, y, size, colour, shine) + place(x, y, f'<g opacity=".05">{shadows}</g>')


def cloud(length, colour, opacity=0.6):
    """A long thin one, as painters draw them."""
    return (f'<path d="M0 0q{length * .08} -9 {length * .2} -6 {length * .06} -16 {length * .2} -9 {length * .1} -14 {length * .24} -1 '
            f'{length * .14} -6 {length * .36} 12 -{length * .3} 5 -{length * .5} 5 -{length * .34} 2 -{length * .5} -1z" fill="{colour}" opacity="{opacity}"/>')


def leaf(length, colour, turn):
    return (f'<path transform="rotate({turn:.0f})" d="M0 0Q{length * .35:.0f} {-length * .16:.1f} {length:.0f} 0 {length * .4:.0f} '
            f'{length * .13:.1f} 0 0z" fill="{colour}"/>')


def bamboo(height, thick, stem, shine, leaves, seed):
    """A stalk with its joints, leaning a little, and leaves in the upper part."""
    dice = random.Random(seed)
    lean = dice.uniform(-0.06, 0.06) * height
    joint = thick * dice.uniform(8, 11)

    def at(y):
        return lean * (y / height) ** 2

    parts = [f'<path d="M0 0Q0 {-height / 2:.0f} {lean:.0f} {-height:.0f}" stroke="{stem}" stroke-width="{thick:.1f}" fill="none"/>',
             f'<path d="M{-thick * .22:.1f} 0Q{-thick * .22:.1f} {-height / 2:.0f} {lean - thick * .22:.1f} {-height:.0f}" stroke="{shine}" '
             f'stroke-width="{thick * .22:.1f}" fill="none" opacity=".6"/>']
    y = joint * dice.uniform(0.3, 1)
    while y < height:
        parts.append(f'<path d="M{at(y) - thick * .62:.1f} {-y:.0f}h{thick * 1.24:.1f}" stroke="{leaves[0]}" stroke-width="{max(1, thick * .16):.1f}"/>')
        if y > height * 0.35 and dice.random() < 0.75:
            side = dice.choice((-1, 1))
            reach = thick * dice.uniform(3, 8)
            x2, y2 = at(y) + side * reach, -y - reach * 0.45
            parts.append(f'<path d="M{at(y):.0f} {-y:.0f}Q{at(y) + side * reach * .5:.0f} {-y - reach * .5:.0f} {x2:.0f} {y2:.0f}" stroke="{stem}" stroke-width="{max(1, thick * .14):.1f}" fill="none"/>')
            for _ in range(dice.randint(4, 7)):
                share = dice.uniform(0.4, 1)
                turn = dice.uniform(5, 70)
                parts.append(place(at(y) + side * reach * share, -y - reach * .45 * share,
                                   leaf(thick * dice.uniform(3, 5.5), dice.choice(leaves), turn if side > 0 else 180 - turn)))
        y += joint
    return "".join(parts)


def pine(height, wood, needles, seed):
    """An old one on a cliff: a bent trunk and flat cushions of needles."""
    dice = random.Random(seed)
    side = dice.choice((-1, 1))
    points = [(0, 0), (side * height * .12, -height * .35), (-side * height * .05, -height * .65), (side * height * .16, -height)]
    (_, _), (x1, y1), (x2, y2), (x3, y3) = points
    trunk = (f'<path d="M{-height * .05:.0f} 0C{x1:.0f} {y1:.0f} {x2:.0f} {y2:.0f} {x3:.0f} {y3:.0f}L{x3 + 3:.0f} {y3:.0f}'
             f'C{x2 + height * .07:.0f} {y2:.0f} {x1 + height * .09:.0f} {y1:.0f} {height * .06:.0f} 0z" fill="{wood}"/>')
    pads = []
    for n in range(7):
        up = 0.42 + n * 0.095
        reach = height * (0.42 - n * 0.035) * dice.uniform(0.75, 1.1)
        x = (1 if n % 2 else -1) * side * height * dice.uniform(0.1, 0.3) * (1.2 - up * 0.7) + x3 * up
        pads.append((up, x, reach))
    for up, x, reach in pads:
        y = -height * up
        trunk += f'<path d="M{x3 * up * .5:.0f} {y + height * .06:.0f}Q{x * .6:.0f} {y + 4:.0f} {x:.0f} {y:.0f}" stroke="{wood}" stroke-width="{height * .022:.1f}" fill="none"/>'
        bumps = "".join(f"q{reach / 5:.0f} {-reach * dice.uniform(.16, .3):.0f} {reach * 2 / 5:.0f} 0" for _ in range(5))
        trunk += (f'<path d="M{x - reach:.0f} {y:.0f}{bumps}q-{reach * .5:.0f} {reach * .17:.0f} -{reach:.0f} {reach * .1:.0f}t-{reach:.0f} -{reach * .1:.0f}z" fill="{needles[1]}"/>'
                  f'<path d="M{x - reach * .86:.0f} {y - 2:.0f}{bumps}" transform="translate({x * .14:.0f} {y * .14 + reach * .02:.0f}) scale(.86)" fill="{needles[0]}"/>')
    return trunk


def roof(width, height, colour, edge, ends=0.16):
    """Seen from the front, with the corners turned up."""
    half, out = width / 2, width * ends
    ridge_half = half * 0.62
    lines = "".join(f'<path d="M{-ridge_half + ridge_half * 2 * n / 10:.0f} {-height:.0f}Q{(-half * .85 + half * 1.7 * n / 10):.0f} {-height * .4:.0f} {-half + width * n / 10:.0f} 0" '
                    f'stroke="#000" stroke-opacity=".2" stroke-width="1.6" fill="none"/>' for n in range(1, 10))
    return (f'<path d="M{-ridge_half:.0f} {-height:.0f}H{ridge_half:.0f}Q{half * .82:.0f} {-height * .3:.0f} {half + out:.0f} {-height * .28:.0f}'
            f'Q{half + out * .4:.0f} {height * .08:.0f} {half * .8:.0f} {height * .1:.0f}H{-half * .8:.0f}Q{-half - out * .4:.0f} {height * .08:.0f} {-half - out:.0f} {-height * .28:.0f}'
            f'Q{-half * .82:.0f} {-height * .3:.0f} {-ridge_half:.0f} {-height:.0f}z" fill="{colour}"/>{lines}'
            f'<path d="M{-ridge_half - 6:.0f} {-height - 5:.0f}q6 5 12 3H{ridge_half - 6:.0f}q6 2 12 -3l-2 10H{-ridge_half - 4:.0f}z" fill="{edge}"/>'
            f'<path d="M{-half - out:.0f} {-height * .28:.0f}Q{-half - out * .4:.0f} {height * .08:.0f} {-half * .8:.0f} {height * .1:.0f}H{half * .8:.0f}'
            f'Q{half + out * .4:.0f} {height * .08:.0f} {half + out:.0f} {-height * .28:.0f}" fill="none" stroke="{edge}" stroke-width="3"/>')


def house(width, wall, beam, tiles, edge, light, seed, floors=1, height=None):
    """Posts, lattice windows with or without light, and a tiled roof for each floor."""
    dice = random.Random(seed)
    drawn, base = "", 0.0
    for floor in range(floors):
        w, h = width * (1 - 0.16 * floor), (height or width * 0.42) * (1 - 0.14 * floor)
        bays = max(2, round(w / 60))
        bay = w / bays
        part = f'<rect x="{-w / 2:.0f}" y="{base - h:.0f}" width="{w:.0f}" height="{h:.0f}" fill="{wall}"/><rect x="{-w / 2:.0f}" y="{base - h:.0f}" width="{w:.0f}" height="{h * .2:.0f}" fill="#000" opacity=".28"/>'
        for n in range(bays):
            x = -w / 2 + n * bay
            door = floor == 0 and n == bays // 2
            top, bottom = base - h * 0.74, base - (0 if door else h * 0.26)
            glow = light if dice.random() < 0.7 or door else beam
            part += f'<rect x="{x + bay * .18:.1f}" y="{top:.1f}" width="{bay * .64:.1f}" height="{bottom - top:.1f}" fill="{glow}"/>'
            for k in range(1, 4):
                part += f'<path d="M{x + bay * (.18 + .16 * k):.1f} {top:.1f}V{bottom:.1f}" stroke="{beam}" stroke-width="2"/>'
            for k in range(1, 3):
                part += f'<path d="M{x + bay * .18:.1f} {top + (bottom - top) * k / 3:.1f}h{bay * .64:.1f}" stroke="{beam}" stroke-width="2"/>'
        for n in range(bays + 1):
            part += f'<rect x="{-w / 2 + n * bay - 3:.1f}" y="{base - h:.0f}" width="6" height="{h:.0f}" fill="{beam}"/>'
        rise = w * (0.3 if floor == floors - 1 else 0.17)
        drawn += part + place(0, base - h, roof(w * 1.16, rise, tiles, edge))
        base -= h + rise * (0.55 if floor < floors - 1 else 0)
    return drawn


def pagoda(width, wall, tiles, edge, light, floors=5):
    """On a hill of its own, which the mist below it swallows."""
    drawn, base = f'<path d="M{-width * 2.4:.0f} {width * 3:.0f}Q{-width * .9:.0f} {-width * .1:.0f} 0 {-width * .03:.0f}T{width * 2.6:.0f} {width * 3:.0f}z" fill="{wall}"/>', 0.0
    for floor in range(floors):
        w = width * (1 - 0.13 * floor)
        h = w * 0.36
        drawn += (f'<rect x="{-w * .34:.1f}" y="{base - h:.1f}" width="{w * .68:.1f}" height="{h + 2:.1f}" fill="{wall}"/>'
                  f'<rect x="{-w * .1:.1f}" y="{base - h * .75:.1f}" width="{w * .2:.1f}" height="{h * .6:.1f}" fill="{light}"/>'
                  + place(0, base - h, roof(w * 0.86, w * 0.2, tiles, edge, 0.12)))
        base -= h + w * 0.12
    return drawn + f'<path d="M-2 {base - 4:.0f}l2 -{width * .42:.0f} 2 {width * .42:.0f}z" stroke="{edge}" stroke-width="3"/>'


def lantern(size, colour, light="#ffb35a"):
    return place(0, size * 1.3, glow(size * 4.5, light, 0.6)) + (
            f'<path d="M0 {-size:.1f}V{size * .4:.1f}" stroke="#1a0d08" stroke-width="2"/>'
            f'<ellipse cy="{size * 1.3:.1f}" rx="{size}" ry="{size * .86:.1f}" fill="{colour}"/><ellipse cy="{size * 1.3:.1f}" rx="{size * .45:.1f}" ry="{size * .86:.1f}" fill="{light}" opacity=".75"/>'
            f'<path d="M{-size * .5:.1f} {size * .48:.1f}h{size}M{-size * .5:.1f} {size * 2.12:.1f}h{size}M0 {size * 2.2:.1f}v{size * .9:.1f}" stroke="#3c1408" stroke-width="3"/>')


def boat(length, hull, sail, ribs):
    """A junk under its battened sail."""
    mast = length * 0.9
    battens = "".join(f'<path d="M{-length * .1 - n * 2:.0f} {-mast * (.2 + n * .14):.0f}L{length * (.34 - n * .02):.0f} {-mast * (.16 + n * .15):.0f}" stroke="{ribs}" stroke-width="2"/>' for n in range(6))
    return (f'<path d="M{length * .06:.0f} 0V{-mast:.0f}" stroke="{ribs}" stroke-width="{length * .025:.1f}"/>'
            f'<path d="M{-length * .1:.0f} {-mast * .17:.0f}Q{-length * .22:.0f} {-mast * .6:.0f} {length * .02:.0f} {-mast:.0f}Q{length * .3:.0f} {-mast * .8:.0f} {length * .35:.0f} {-mast * .14:.0f}z" fill="{sail}"/>{battens}'
            f'<path d="M{-length * .54:.0f} {-length * .17:.0f}Q{-length * .2:.0f} {-length * .02:.0f} {length * .3:.0f} {-length * .08:.0f}L{length * .52:.0f} {-length * .2:.0f}Q{length * .46:.0f} {length * .08:.0f} {length * .3:.0f} {length * .08:.0f}H{-length * .34:.0f}Q{-length * .48:.0f} {length * .04:.0f} {-length * .54:.0f} {-length * .17:.0f}z" fill="{hull}"/>'
            f'<path d="M{-length * .5:.0f} {-length * .12:.0f}Q{-length * .2:.0f} {length * .02:.0f} {length * .46:.0f} {-length * .08:.0f}" stroke="{sail}" stroke-width="2" fill="none" opacity=".6"/>')


def water(width, top, bottom, colours, seed, shine="#ffe0a8"):
    """Flat water with lines of light that grow towards the eye."""
    dice = random.Random(seed)
    key = f"w{colours[0].lstrip('#')}"
    lines = ""
    for _ in range(int(width / 9)):
        depth = dice.random() ** 1.5
        y, length = top + (bottom - top) * depth, 16 + 110 * depth * dice.random()
        x = dice.uniform(0, width - length)
        lines += f'<path d="M{x:.0f} {y:.0f}q{length / 2:.0f} {-2 - 2 * depth:.1f} {length:.0f} 0" stroke="{shine}" stroke-width="{1 + 1.6 * depth:.1f}" opacity="{dice.uniform(.1, .5):.2f}" fill="none"/>'
    return (f'<defs><linearGradient id="{key}" x2="0" y2="1"><stop offset="0" stop-color="{colours[0]}"/><stop offset="1" stop-color="{colours[1]}"/></linearGradient></defs>'
            f'<rect y="{top}" width="{width}" height="{bottom - top}" fill="url(#{key})"/>{lines}')


def spikes(width, y, reach, colour, shine, seed, down=True, count=24):
    """Stones that hang from a ceiling or stand on the floor of a cave."""
    dice = random.Random(seed)
    sign = 1 if down else -1
    drawn = ""
    for n in range(count):
        x, half = width * (n + dice.uniform(.1, .9)) / count, dice.uniform(14, 44)
        length = reach * dice.uniform(0.25, 1)
        shape = (f'<path d="M{-half:.0f} {-sign * 60}Q{-half * .35:.0f} {sign * length * .4:.0f} 0 {sign * length:.0f}Q{half * .3:.0f} {sign * length * .4:.0f} {half:.0f} {-sign * 60}z" fill="{colour}"/>'
                 f'<path d="M{-half * .5:.0f} 0Q{-half * .2:.0f} {sign * length * .4:.0f} {-1} {sign * length * .9:.0f}" stroke="{shine}" stroke-width="2.5" fill="none" opacity=".45"/>')
        drawn += around(width, x, y, shape, reach=60)
    return drawn


def crystals(size, colours, seed):
    dice = random.Random(seed)
    drawn = place(0, -size * 0.4, glow(size * 2.2, colours[0], 0.55))
    for turn in sorted((dice.uniform(-52, 52) for _ in range(6)), key=abs, reverse=True):
        length, half = size * dice.uniform(.6, 1.1) * (1 - abs(turn) / 110), size * dice.uniform(.09, .15)
        drawn += (f'<g transform="rotate({turn:.0f})"><path d="M{-half:.1f} 6L{-half:.1f} {-length * .8:.1f} 0 {-length:.1f}V6z" fill="{colours[0]}"/>'
                  f'<path d="M0 6V{-length:.1f}L{half:.1f} {-length * .78:.1f}V6z" fill="{colours[1]}"/></g>')
    return drawn


def pillar(height, thick, stone, shine, dark, seed, whole=False):
    """A temple's column of stone drums, broken off unless it is whole."""
    dice = random.Random(seed)
    half, upper = thick * 0.5, thick * 0.43
    if whole:
        top = f"L{-upper:.0f} {-height + thick * .5:.0f}H{upper:.0f}"
        cap = "".join(f'<path d="M{-wide:.0f} {-low:.0f}H{wide:.0f}l{thick * .08:.0f} {-thick * .17:.0f}H{-wide - thick * .08:.0f}z" fill="{colour}"/>'
                      for wide, low, colour in ((thick * .5, height - thick * .5, dark), (thick * .62, height - thick * .33, stone), (thick * .78, height - thick * .16, stone)))
        cap += f'<path d="M{-thick * .86:.0f} {-height - thick * .01:.0f}H{thick * .86:.0f}" stroke="{shine}" stroke-width="2" opacity=".55"/>'
    else:
        jags = [(x, -height * (1 - dice.uniform(0, .13)) - (thick * .3 if n == 1 else 0)) for n, x in enumerate((-upper, -upper * .45, upper * .1, upper * .55, upper))]
        top = "".join(f"L{x:.0f} {y:.0f}" for x, y in jags)
        cap = f'<path d="M{"L".join(f"{x:.0f} {y:.0f}" for x, y in jags[:3])}" stroke="{shine}" stroke-width="2" fill="none" opacity=".6"/>'
    body = f'M{-half:.0f} 0{top}L{half:.0f} 0z'
    shape = f"p{seed}-{thick:.0f}-{height:.0f}"
    drums = "".join(f'<path d="M{-thick} {-y:.0f}q{thick} {thick * .12:.0f} {thick * 2} 0" stroke="{dark}" stroke-width="2" fill="none" opacity=".6"/>'
                    for y in range(int(thick * 1.1), int(height), int(thick * 1.25)))
    worn = "".join(f'<path d="M{dice.uniform(-.4, .1) * thick:.0f} {-height * dice.uniform(.08, .85):.0f}l{thick * dice.uniform(.1, .2):.0f} {thick * dice.uniform(-.1, .02):.0f} {thick * .1:.0f} {thick * .12:.0f} {-thick * .22:.0f} {thick * .06:.0f}z" fill="{dark}" opacity=".5"/>' for _ in range(6))
    return (f'<defs><clipPath id="{shape}"><path d="{body}"/></clipPath></defs><path d="{body}" fill="{stone}"/><g clip-path="url(#{shape})">'
            f'<rect x="{-half:.0f}" y="{-height - thick:.0f}" width="{thick * .17:.0f}" height="{height + thick:.0f}" fill="{shine}" opacity=".32"/>'
            f'<rect x="{thick * .1:.0f}" y="{-height - thick:.0f}" width="{thick:.0f}" height="{height + thick:.0f}" fill="{dark}" opacity=".38"/>{drums}{worn}</g>{cap}'
            f'<path d="M{-thick * .72:.0f} 2h{thick * 1.44:.0f}l{-thick * .1:.0f} {-thick * .24:.0f}H{-thick * .62:.0f}z" fill="{dark}"/><path d="M{-thick * .62:.0f} {2 - thick * .24:.0f}h{thick * 1.24:.0f}" stroke="{shine}" stroke-width="2" opacity=".5"/>')


def lettering(text, size, colour):
    """Written across a board."""
    return f'<text font-family="LXGW WenKai" font-weight="bold" font-size="{size:.0f}" text-anchor="middle" fill="{colour}">{text}</text>'


def gate(width, wood, tiles, edge, dark, name=""):
    """Stands alone before a temple: four posts, beams and three roofs. One with a name has a larger board for it."""
    tall = width * 0.5
    posts = "".join(f'<rect x="{x * width - width * .022:.0f}" y="{-tall * high:.0f}" width="{width * .044:.0f}" height="{tall * high:.0f}" fill="{wood}"/>'
                    f'<rect x="{x * width + width * .004:.0f}" y="{-tall * high:.0f}" width="{width * .018:.0f}" height="{tall * high:.0f}" fill="{dark}" opacity=".5"/>'
                    for x, high in ((-.46, .74), (-.2, 1), (.2, 1), (.46, .74)))
    beams = "".join(f'<rect x="{x * width:.0f}" y="{-tall * y:.0f}" width="{w * width:.0f}" height="{tall * .07:.0f}" fill="{wood}"/>'
                    for x, y, w in ((-.5, .72, 1), (-.24, .98, .48), (-.24, .84, .48)))
    half, top, high = (.156, 1.04, .19) if name else (.1, .97, .15)
    board = (f'<rect x="{-width * half:.0f}" y="{-tall * top:.0f}" width="{width * half * 2:.0f}" height="{tall * high:.0f}" fill="{dark}" stroke="{edge}" stroke-width="2"/>'
             + place(0, -tall * .89, lettering(name, width * .078, "#e8c070")))
    roofs = "".join(place(x * width, -tall * y, roof(w * width, tall * .17, tiles, edge)) for x, y, w in ((-.36, .75, .3), (.36, .75, .3), (0, 1.02, .48)))
    return posts + beams + roofs + board


def grass(width, y, height, colours, seed, count=160):
    dice = random.Random(seed)
    drawn = ""
    for _ in range(count):
        x, tall, lean = dice.uniform(0, width), height * dice.uniform(.35, 1), dice.uniform(-.6, .6)
        blade = f'<path d="M-3 0Q{lean * tall * .3:.0f} {-tall * .6:.0f} {lean * tall:.0f} {-tall:.0f}Q{lean * tall * .5:.0f} {-tall * .5:.0f} 4 0z" fill="{dice.choice(colours)}"/>'
        drawn += around(width, x, y, blade, reach=40)
    return drawn


def shadows(width, top, bottom, colour, seed, count=24, opacity=0.16, lean=-0.9):
    """What stands between the light and the ground, lying towards the eye."""
    dice = random.Random(seed)
    drawn, deep = "", bottom - top
    for _ in range(count):
        thick, far = dice.uniform(5, 11), dice.uniform(0.55, 1) * deep
        drawn += around(width, dice.uniform(0, width), top, f'<path d="M0 0h{thick:.0f}l{lean * far + thick * .8:.0f} {far:.0f}h{-thick * 2.4:.0f}z"/>', reach=300)
    return f'<g fill="{colour}" opacity="{opacity}">{drawn}</g>'


def pool(reach, colour, strength=0.5):
    """Lamplight on the ground."""
    return f'<g transform="scale(1 .22)">{glow(reach, colour, strength)}</g>'


def layers(wanted, *drawings):
    """One layer of a landscape, or with `whole` all of them, for a picture that does not scroll."""
    return "".join(drawing() for name, drawing in drawings if wanted in (name, "whole"))


TOOLS = {tool.__name__: tool for tool in (place, around, ridge, vault, mist, sky, glow, sun, moon, cloud, leaf, bamboo, pine, house, pagoda, lantern, boat,
                                          water, spikes, crystals, pillar, lettering, gate, grass, shadows, pool, layers)}
