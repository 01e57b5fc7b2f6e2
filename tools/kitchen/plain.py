"""What the game uses as it is written: particles, tile maps and shaders."""
import json
import re
import shutil

from package import Fault, sources

ENDINGS = (".plist", ".tmx", ".vsh", ".fsh")
# What people expect to be used as it is, and is not.
DRAWN = (".png", ".jpg", ".jpeg", ".webp", ".gif")
PLAYED = (".ogg", ".wav", ".mp3", ".flac")
NUMBER = r"-?[\d.]+"
# The words of particles, what is expected behind them, and how that looks in JSON.
PARTICLES = {
    "texture": ("a picture", '".+"'),
    **dict.fromkeys(("rate", "most", "seconds", "opacity", "endOpacity"), ("a number", NUMBER)),
    **dict.fromkeys(("life", "area", "angle", "speed", "gravity", "size", "endSize", "spin"),
                    ("a number or two such as [4, 9]", rf"{NUMBER}|\[{NUMBER}, {NUMBER}\]")),
    **dict.fromkeys(("color", "endColor"), ('a colour such as "f2f6ff"', '"[0-9a-fA-F]{6}"')),
    "blend": ('"normal" or "additive"', '"(normal|additive)"'),
    "position": ('"free" or "grouped"', '"(free|grouped)"'),
}


def check_particles(source, package):
    """The game does without what it can't read, so mistakes are told here."""
    text = source.read_text(encoding="utf-8")
    try:
        style = json.loads(text)
    except json.JSONDecodeError as error:
        raise Fault(f"{source}:{error.lineno}", f"this is no JSON: {error.msg}") from None
    for word, value in style.items():
        line = text[:text.find(f'"{word}"')].count("\n") + 1
        where = f"{source}:{line}"
        if word not in PARTICLES:
            raise Fault(where, f'"{word}" is none of {", ".join(PARTICLES)}')
        expected, pattern = PARTICLES[word]
        if not re.fullmatch(pattern, json.dumps(value)):
            raise Fault(where, f'behind "{word}" {expected} is expected')
        if word == "texture" and not package.has(value):
            raise Fault(where, f"there is no picture {value}")


def add_to(package, root):
    for source in sources(root / "res", "**/*"):
        if source.suffix.lower() in DRAWN:
            raise Fault(source, "pictures are drawn from the rows in art/pictures and art/icons, see docs/art.md")
        if source.suffix.lower() in PLAYED:
            raise Fault(source, "sounds are made in tools/kitchen/sounds.py and music from art/music, see docs/art.md")
        if source.suffix == ".plist":
            check_particles(source, package)
        if source.suffix in ENDINGS:
            package.add(source.relative_to(root).as_posix(), source.read_text(encoding="utf-8"),
                        lambda fresh, source=source: shutil.copyfile(source, fresh))
