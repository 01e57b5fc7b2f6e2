"""Instruments and a room, as lists of samples between -1 and 1. Plain sums, no samples of others.

Loops work on whole blocks where a delay allows it: that makes a minute of music in a few seconds.
"""
import functools
import math
import random

RATE = 32000
TURN = 2 * math.pi / RATE


def samples(seconds):
    return int(seconds * RATE)


def noise(seconds, seed=1):
    dice = random.Random(seed)
    return [dice.uniform(-1, 1) for _ in range(samples(seconds))]


def shape(sound, *points):
    """Loudness along (seconds, loudness) points, joined by lines."""
    shaped = []
    for (start, low), (end, high) in zip(points, points[1:]):
        first, last = samples(start), min(samples(end), len(sound))
        step = (high - low) / max(1, samples(end) - first)
        shaped += [value * (low + step * n) for n, value in enumerate(sound[first:last])]
    return shaped


def fade(sound, half_life):
    factor, loudness, faded = 0.5 ** (1 / (half_life * RATE)), 1.0, []
    for value in sound:
        faded.append(value * loudness)
        loudness *= factor
    return faded


def tone(seconds, start, end=None, bend=1.0):
    """A pure tone that slides from one pitch to another; `bend` above 1 slides early."""
    end, count, phase, made = end or start, samples(seconds), 0.0, []
    for n in range(count):
        phase += TURN * (start + (end - start) * (n / count) ** (1 / bend))
        made.append(math.sin(phase))
    return made


def band(sound, start, end, width=0.5):
    """What of a sound lies around a pitch that slides from start to end."""
    low = middle = 0.0
    count, made = len(sound), []
    for n, value in enumerate(sound):
        f = 2 * math.sin(math.pi * (start + (end - start) * n / count) / RATE)
        low += f * middle
        middle += f * (value - low - width * middle)
        made.append(middle * width)
    return made


def dull(sound, pitch):
    """Takes away what lies above a pitch."""
    share, last, made = 1 - math.exp(-TURN * pitch), 0.0, []
    for value in sound:
        last += share * (value - last)
        made.append(last)
    return made


def mix(*parts):
    """Parts are (seconds, loudness, sound)."""
    whole = [0.0] * max(samples(at) + len(sound) for at, _, sound in parts)
    for at, loudness, sound in parts:
        first = samples(at)
        whole[first:first + len(sound)] = [a + loudness * b for a, b in zip(whole[first:], sound)]
    return whole


@functools.cache
def pluck(pitch, seconds=2.6, dark=0.5, soft=0.45, hold=0.9985):
    """A plucked string: a burst of noise that runs round a loop and loses its edge on the way."""
    blur = dark * min(1.0, 330 / pitch)
    loop = RATE / pitch - blur
    length = int(loop)
    rest = loop - length
    start = noise(length / RATE, int(pitch * 10))
    for _ in range(int(soft * 6)):
        start = [(a + b) / 2 for a, b in zip(start, start[1:] + start[:1])]
    peak = max(map(abs, start))
    # The finger stands at a fifth of the string.
    touch = max(1, length // 5)
    start = [(a - b) / (1.6 * peak) for a, b in zip(start, start[-touch:] + start[:-touch])]
    keep = hold ** (440 / pitch)
    near, mid, far = (1 - blur) * (1 - rest) * keep, (blur * (1 - rest) + (1 - blur) * rest) * keep, blur * rest * keep
    made = [0.0, 0.0] + start
    while len(made) < samples(seconds):
        made += [near * a + mid * b + far * c for a, b, c in zip(made[-length:], made[-length - 1:-1], made[-length - 2:-2])]
    return shape(made[2:], (0, 1), (seconds - 0.25, 1), (seconds, 0))


REED = [0.62 * math.sin(math.tau * n / 4096) + 0.2 * math.sin(math.tau * n / 2048) + 0.09 * math.sin(math.tau * n * 3 / 4096)
        + 0.03 * math.sin(math.tau * n / 1024) for n in range(4096)]


def blow(pitch, seconds, before=None):
    """A bamboo flute: breath, a late vibrato, and a slide from the note before."""
    before, whole = before or pitch * 0.97, seconds + 0.12
    at, made = 0.0, []
    for first in range(0, samples(whole), 64):
        time = first / RATE
        swing = min(1.0, max(0.0, time - 0.25) * 2.2) * math.sin(33 * time)
        step = 4096 / RATE * (pitch * (1 + 0.0065 * swing) + (before - pitch) * math.exp(-time * 42))
        loud = 0.9 + 0.08 * swing
        made += [loud * REED[int(at + n * step) & 4095] for n in range(64)]
        at += 64 * step
    breath = band(noise(min(whole, 0.5), int(pitch)), pitch * 2, pitch * 2, 0.35)
    breath = shape(breath, (0, 0.9), (0.08, 0.5), (min(whole, 0.5), 0))
    made[:len(breath)] = [a + b for a, b in zip(made, breath)]
    return shape(made, (0, 0), (0.06, 1), (seconds, 0.85), (whole, 0))


@functools.cache
def bell(pitch, seconds=2.0, partials=(1, 2.76, 5.4, 8.93), half_life=0.35):
    return mix(*((0, 0.6 / (n + 1), fade(tone(seconds / (n + 1), pitch * part), half_life / (n + 1)))
                 for n, part in enumerate(partials) if pitch * part < RATE / 2.2))


@functools.cache
def drum(pitch=72, seconds=0.8):
    skin = fade(tone(seconds, pitch * 1.7, pitch, 4), 0.13)
    return mix((0, 0.9, skin), (0, 0.5, fade(dull(noise(0.12, 3), 900), 0.018)))


@functools.cache
def block(pitch=900):
    return mix((0, 0.6, fade(tone(0.12, pitch), 0.014)), (0, 0.35, fade(tone(0.1, pitch * 1.51), 0.009)))


def echo(sound, delay, back, dark):
    """One path through a room that comes round again and again."""
    count = samples(delay)
    made, last = [0.0] * count, 0.0
    for first in range(0, len(sound), count):
        returned = made[-count:]
        returned = [(1 - dark) * a + dark * b for a, b in zip(returned, [last] + returned[:-1])]
        last = returned[-1]
        made += [a + back * b for a, b in zip(sound[first:first + count], returned)]
    return made[:len(sound)]


def room(sound, share, size=1.0, side=0):
    """`side` 0 and 1 are the two ears. What comes back is dark, so half the samples carry it."""
    half = [(a + b) / 2 for a, b in zip(sound[::2], sound[1::2])]
    delays = ((0.0297, 0.0371, 0.0437), (0.0307, 0.0359, 0.0449))[side]
    paths = [echo(half, delay * size / 2, 0.8, 0.25) for delay in delays]
    back = [share * (a + b + c) / 3 for a, b, c in zip(*paths)]
    wet = [0.0] * (2 * len(back))
    wet[::2] = back
    wet[1::2] = [(a + b) / 2 for a, b in zip(back, back[1:] + [0.0])]
    return [a + b for a, b in zip(sound, wet)]


def ring(sound, end):
    """Cuts a sound off there and puts the rest below its beginning."""
    rest = sound[end:2 * end]
    return [a + b for a, b in zip(sound, rest)] + sound[len(rest):end]
