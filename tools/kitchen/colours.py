"""Arithmetic of colours, which are written "#rrggbb"."""


def channels(colour):
    return [int(colour[at:at + 2], 16) for at in (1, 3, 5)]


def mixed(colour, other, share):
    """So far on the way from one to the other."""
    return "#" + "".join(f"{round(a + (b - a) * share):02x}" for a, b in zip(channels(colour), channels(other)))
