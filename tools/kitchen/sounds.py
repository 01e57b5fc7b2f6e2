"""Sounds and music of the game. Music is written as numbered notes in art/music/*.txt; see docs/art.md.

Run as a program it makes one sound: python3 tools/kitchen/sounds.py NAME FILE.ogg
"""
import array
import inspect
import itertools
import pathlib
import re
import sys

import instruments as play
from instruments import band, bell, block, drum, dull, fade, mix, noise, pluck, shape, tone
from package import Fault, run, sources

HERE = pathlib.Path(__file__).resolve().parent
MUSIC = HERE.parent.parent / "art" / "music"


def swing(low, high, seconds, seed):
    half = seconds * 0.45
    return shape(mix((0, 1, band(noise(half, seed), low, high)), (half, 1, band(noise(seconds - half, seed + 1), high, low * 1.3))),
                 (0, 0), (half, 1), (seconds, 0))


def thud(pitch, seconds=0.3, edge=1400):
    return mix((0, 1, fade(tone(seconds, pitch * 2.6, pitch, 5), 0.05)), (0, 0.8, fade(dull(noise(0.1, 5), edge), 0.014)))


def step(seed, edge):
    return mix((0, 0.7, fade(dull(noise(0.09, seed), edge), 0.013)), (0, 0.5, fade(tone(0.08, 120, 70), 0.018)),
               (0.035, 0.25, fade(dull(noise(0.07, seed + 9), edge * 2), 0.012)))


def run_up(pitches, gap, seconds=1.4):
    return mix(*((n * gap, 0.6, pluck(pitch, seconds)) for n, pitch in enumerate(pitches)))


def scale(low, count):
    return [low * 2 ** ((n // 5 * 12 + (0, 2, 4, 7, 9)[n % 5]) / 12) for n in range(count)]


EFFECTS = {
    "button": lambda: mix((0, 0.8, block(1150)), (0, 0.2, pluck(880, 0.25))),
    "quest": lambda: mix((0, 0.7, run_up((440, 587, 880), 0.1, 1.4)), (0.2, 0.35, bell(1760, 1))),
    "swing_1": lambda: swing(500, 2600, 0.24, 11),
    "swing_2": lambda: swing(700, 3400, 0.2, 21),
    "swing_3": lambda: mix((0, 1, swing(320, 2100, 0.36, 31)), (0.1, 0.3, swing(1500, 5200, 0.2, 33))),
    "hit_1": lambda: mix((0, 1, thud(95)), (0, 0.4, fade(band(noise(0.12, 8), 2400, 900), 0.02))),
    "hit_2": lambda: mix((0, 1, thud(78, 0.35, 1900)), (0, 0.6, fade(band(noise(0.16, 9), 3000, 700), 0.03))),
    "hit_heavy": lambda: mix((0, 1, thud(58, 0.55, 2400)), (0.015, 0.7, thud(80, 0.3)), (0, 0.5, fade(band(noise(0.3, 10), 2200, 300), 0.05))),
    "hit_metal": lambda: mix((0, 0.6, thud(120, 0.15)), (0, 0.5, bell(1830, 0.7, (1, 1.34, 1.81, 2.63, 3.4), 0.07))),
    "block": lambda: mix((0, 0.5, bell(940, 0.5, (1, 1.41, 2.13, 2.9), 0.06)), (0, 0.7, thud(140, 0.2))),
    "run": lambda: mix((0, 1, step(41, 700)), (0.323, 0.9, step(51, 850)), (0.6456, 0, [0.0])),  # as long as the heroes' "run" at their speed
    "jump": lambda: mix((0, 0.6, swing(300, 1200, 0.2, 61)), (0, 0.3, step(62, 900))),
    "land": lambda: mix((0, 1, thud(70, 0.2, 700)), (0, 0.5, step(63, 600))),
    "fall": lambda: mix((0, 1, thud(55, 0.4, 600)), (0.12, 0.5, thud(65, 0.25, 500))),
    "explosion": lambda: mix((0, 1, fade(dull(noise(1.6, 71), 1100), 0.2)), (0, 1.2, thud(38, 0.9, 3000)), (0.05, 0.9, fade(dull(noise(1.5, 73), 240), 0.35))),
    "fire": lambda: shape(mix((0, 1, band(noise(0.7, 75), 300, 900, 0.9)), (0, 0.8, dull(noise(0.7, 76), 400))), (0, 0), (0.12, 1), (0.7, 0)),
    "thunder": lambda: mix((0, 1, fade(noise(0.25, 77), 0.03)), (0.04, 1.3, fade(dull(noise(1.8, 78), 300), 0.4))),
    "heal": lambda: mix((0, 0.6, run_up(scale(587, 8), 0.07, 1.2)), (0.1, 0.3, bell(2349, 1.2)), (0.3, 0.25, bell(3136, 1))),
    "growl": lambda: shape(mix((0, 1, band([a * b for a, b in zip(noise(0.6, 81), tone(0.6, 34, 26))], 420, 190, 0.4))), (0, 0), (0.1, 1), (0.6, 0)),
    "death": lambda: mix((0, 0.8, swing(900, 200, 0.5, 83)), (0.3, 1, thud(52, 0.5, 500))),
    "neigh": lambda: shape(mix((0, 1, band([a * (1 + b) for a, b in zip(noise(0.9, 91), tone(0.9, 17, 11))], 1500, 560, 0.12)), (0, 0.3, [a * (1 + b) for a, b in zip(tone(0.9, 1180, 520), tone(0.9, 17, 11))])), (0, 0), (0.08, 1), (0.5, 0.8), (0.9, 0)),
    "brush": lambda: mix((0, 0.9, shape(band(noise(0.8, 95), 900, 2600, 0.8), (0, 0), (0.15, 1), (0.55, 0.5), (0.8, 0))), (0.5, 0.35, bell(587, 1.2))),
}

# Between 0 and 1; what is not named here is 0.75.
LOUDNESS = {"run": 0.22, "jump": 0.35, "land": 0.4, "button": 0.4, "swing_1": 0.45, "swing_2": 0.45, "swing_3": 0.55,
            "explosion": 1, "thunder": 1, "hit_heavy": 0.95}

STEPS = {"1": 0, "2": 2, "3": 4, "4": 5, "5": 7, "6": 9, "7": 11}
NOTES = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}
NOTE = re.compile(r"([1-7])([',]*)")
BEAT = re.compile(r"[-.]|[1-7][1-7',]*(\+[1-7][1-7',]*)*")
SETTING = re.compile(r"tempo +[1-9]\d*(\.\d+)?|one +[A-G]\d|room +\d*\.?\d+|order .+")
# Loudness and place between the ears.
SEATS = {"zither": (0.34, 0.36), "pipa": (0.3, 0.66), "flute": (0.3, 0.55), "bass": (0.42, 0.5), "drum": (0.5, 0.47), "block": (0.16, 0.7)}


def note(voice, pitch, seconds, before):
    if voice == "flute":
        return play.blow(pitch, seconds, before)
    if voice == "drum":
        return drum(pitch / 4, 0.9)
    if voice == "block":
        return block(pitch * 2)
    return {"zither": lambda: pluck(pitch, 3.0, 0.32, 0.17), "pipa": lambda: pluck(pitch, 0.9, 0.25, 0.0, 0.997),
            "bass": lambda: pluck(pitch, 3.2, 0.7, 0.9, 0.999)}[voice]()


class Score:
    """Numbered notes: 1 to 7 with ' and , for octaves, one for each eighth; - holds, . rests, 1+5 is a chord,
    and 12 are two quick ones. [parts] are played in the order that the last line gives."""

    def __init__(self, path):
        self.settings, self.parts, part = {}, {}, None
        places = {}
        for number, line in enumerate(path.read_text().splitlines(), 1):
            where = f"{path}:{number}"
            line = line.split("#")[0].strip()
            if line.startswith("["):
                part = self.parts.setdefault(line.strip("[]"), {})
            elif "|" in line:
                voice, *bars = (piece.split() for piece in line.strip("|").split("|"))
                if part is None:
                    raise Fault(where, "a line such as [intro] is expected above the first voice")
                if "".join(voice) not in SEATS or any(len(bar) != 8 for bar in bars):
                    raise Fault(where, f"a voice of {', '.join(SEATS)} and eight notes a bar are expected")
                for beat in itertools.chain(*bars):
                    if not BEAT.fullmatch(beat):
                        raise Fault(where, f"{beat} is no note; expected is one such as 1, 5' or 6,, or 12 or 1+5 or - or .")
                part.setdefault(voice[0], []).extend(beat for bar in bars for beat in bar)
            elif line:
                name, _, text = line.partition(" ")
                if not SETTING.fullmatch(line):
                    raise Fault(where, f'"{line}" is none of: tempo 62, one D4, room .3, order intro first, [intro], or the like')
                self.settings[name], places[name] = text.strip(), where
        for name in ("tempo", "one", "order"):
            if name not in self.settings:
                raise Fault(path, f'there is no line "{name}"')
        for name in self.settings["order"].split():
            if not self.parts.get(name):
                raise Fault(places["order"], f'there is no part "{name}"; there are {", ".join(self.parts)}')
        self.beat = 30 / float(self.settings["tempo"])
        one = self.settings["one"]
        self.one = 440 * 2 ** ((NOTES[one[0]] + 12 * (int(one[1]) - 4) - 9) / 12)

    def pitch(self, sign):
        step, octaves = NOTE.fullmatch(sign).groups()
        return self.one * 2 ** (STEPS[step] / 12 + octaves.count("'") - octaves.count(","))

    def notes(self):
        """Yields (voice, seconds, pitch, length, accent)."""
        at = 0
        for name in self.settings["order"].split():
            part = self.parts[name]
            for voice, beats in part.items():
                for n, beat in enumerate(beats):
                    if beat in "-.":
                        continue
                    length = 1
                    while n + length < len(beats) and beats[n + length] == "-":
                        length += 1
                    accent = 1 if n % 8 == 0 else 0.9 if n % 4 == 0 else 0.78
                    for chord in beat.split("+"):
                        signs = [match[0] for match in NOTE.finditer(chord)]
                        for k, sign in enumerate(signs):
                            yield voice, (at + n + k / len(signs)) * self.beat, self.pitch(sign), length * self.beat / len(signs), accent
            at += max(map(len, part.values()))

    def perform(self):
        """It is played again and again, so it ends with its last bar, and what rings on sounds into its beginning."""
        beats = sum(max(map(len, self.parts[name].values())) for name in self.settings["order"].split())
        end = play.samples(beats * self.beat)
        length = end + play.samples(5)
        ears, before = ([0.0] * length, [0.0] * length), {}
        for voice, at, pitch, seconds, accent in self.notes():
            sound, first = note(voice, pitch, seconds, before.get(voice)), play.samples(at)
            before[voice] = pitch
            loudness, place = SEATS[voice]
            for ear, share in zip(ears, (1 - place, place)):
                gain = loudness * accent * share
                ear[first:first + len(sound)] = [a + gain * b for a, b in zip(ear[first:first + len(sound)], sound)]
        share = float(self.settings.get("room", 0.3))
        return [play.ring(play.room(ear, share, 1.25, side), end) for side, ear in enumerate(ears)]


def write(ears, path, loudness):
    peak = max(max(map(abs, ear)) for ear in ears) or 1
    data = array.array("h", bytes(2 * len(ears) * len(ears[0])))
    for side, ear in enumerate(ears):
        data[side::len(ears)] = array.array("h", [int(value * 30000 * loudness / peak) for value in ear])
    if sys.byteorder == "big":
        data.byteswap()
    run(["oggenc", "-Q", "-r", "-B", "16", "-C", str(len(ears)), "-R", str(play.RATE), "-s", "1",
         "-q", "3", "-o", path, "-"], "vorbis-tools", path, input=data.tobytes())


def add_to(package, root):
    """Each sound is made in a process of its own, and again only when its own lines change, or what all share."""
    code = "".join((HERE / name).read_text() for name in ("instruments.py", "sounds.py"))
    own = {name: inspect.getsource(effect) for name, effect in EFFECTS.items()}
    for lines in (*own.values(), *re.findall(r"^LOUDNESS = \{.*?\}", code, re.M | re.S)):
        code = code.replace(lines, "")

    def add(name, recipe):
        def make(fresh):
            run([sys.executable, HERE / "sounds.py", name, fresh], "python3", f"res/sound/{name}.ogg")
        package.add(f"res/sound/{name}.ogg", recipe + code, make)

    for path in sources(root / "art" / "music", "*.txt"):
        Score(path)  # Mistakes are told before anything is made.
        add(path.stem, path.read_text())
    for name, lines in own.items():
        add(name, f"{lines}{LOUDNESS.get(name)}")


def main(name, path):
    music = [file.stem for file in sources(MUSIC, "*.txt")]
    if name not in EFFECTS and name not in music:
        raise Fault(name, f'there is no such sound; there are {", ".join([*EFFECTS, *music])}')
    if name in EFFECTS:
        sound = EFFECTS[name]() + ([] if name == "run" else [0.0] * play.samples(0.25))
        write([sound if name == "run" else play.room(sound, 0.12, 0.7)], path,
              LOUDNESS.get(name, 0.75))
    else:
        write(Score(MUSIC / f"{name}.txt").perform(), path, 0.9)


if __name__ == "__main__":
    if len(sys.argv) != 3:
        sys.exit(__doc__)
    try:
        main(*sys.argv[1:])
    except Fault as fault:
        sys.exit(str(fault))
