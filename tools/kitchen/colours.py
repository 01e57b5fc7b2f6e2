"""Arithmetic of colours, which are written "#rrggbb"."""
import re

# What is painted with something else than #rgb, #rrggbb, either with an opacity behind it, a word such as none, or
# url(...).
HEX = "[0-9a-fA-F]"
UNREADABLE = re.compile(rf"""(?:fill|stroke|color)=["'](?!#(?:{HEX}{{3,4}}|(?:{HEX}{HEX}){{3,4}})["']|[a-zA-Z]+["'(])([^"']*)""")


def channels(colour):
    if not re.fullmatch("#[0-9a-fA-F]{6}", colour):
        raise ValueError(f'"{colour}" is no colour such as #8a6425')
    return [int(colour[at:at + 2], 16) for at in (1, 3, 5)]


def mixed(colour, other, share):
    """So far on the way from one to the other."""
    return "#" + "".join(f"{round(a + (b - a) * share):02x}" for a, b in zip(channels(colour), channels(other)))


def check_painted(drawing):
    """What SVG can't read as a colour would be black, without a word."""
    if wrong := UNREADABLE.search(drawing):
        raise ValueError(f'"{wrong[1]}" is no colour such as #8a6425')
