"""Reads what is written about a figure, see docs/figures.md."""
import functools
import os
import pathlib
import re

import drawings
from package import Fault, sources

ROOT = pathlib.Path(__file__).resolve().parents[2]
ART = ROOT / "art" / "figure"
# What a blow may do to whom it meets, and which way its spark may point.
ATTACK_TYPES = ("normal", "fell", "float", "fly", "fall", "recline")
SPARK_AIMS = ("up", "straight", "down")
# How far a body reaches towards and away from the viewer, in points on the ground.
BODY_DEPTH = 14


def slots_of(parts):
    return set(re.findall(r"\$([a-z0-9]+)", parts))


@functools.cache
def all_slots():
    return set().union(*(slots_of(path.read_text("utf-8")) for path in sources(ART, "*.svg")))


class Source:
    """What the text of a figure and the files it uses say."""

    def __init__(self, path):
        self.path = path
        self.name = path.stem
        self.size = 1.0
        self.centred = False
        self.colours = {}
        # Where each colour was settled, and those that its parts have.
        self.coloured = {}
        self.slots = {"sweep"}
        # The light of a blade stays where the blade was, whatever the body does.
        self.bones = {"body": (None, 0.0, 0.0), "sweep": (None, 0.0, 0.0)}
        self.hung = {}
        self.layers = {}
        # What each bone shows, and where that was written.
        self.shown = {}
        self.shown_at = {}
        self.reaches = {}
        self.grips = {}
        self.trails = {}
        self.behind = set()
        self.late = {}
        self.pivot = (0.0, 0.0)
        self.loose = []
        self.depth = BODY_DEPTH
        self.hidden = set()
        # Settled when everything has been read, so that a later line also changes what uses it.
        self.poses = {"rest": (None, "", "")}
        self.moves = {}
        self.blow = {}
        self.only = None
        self.parts = {}
        # What each part's file shares, by the part.
        self.shared = {}
        self.files = []
        self.where = ""
        self.read(path)
        for pose in self.poses.values():
            self.settled(pose)
        for move in {id(m): m for m in self.moves.values()}.values():
            move["keys"] = [(key[0], self.settled(key)) for key in move["keys"]]
        for slot, where in self.coloured.items():
            # A rig's may be for parts that only some figures have.
            slots = self.slots if where.startswith(self.short(path)) else self.slots | all_slots()
            if slot not in slots:
                raise Fault(where, f"no part has the colour {slot}; they have {', '.join(sorted(slots))}")
        if self.only is not None:
            missing = [m for m in self.only if m not in self.moves]
            if missing:
                raise Fault(self.short(path), f"no movement {missing[0]}")
            self.moves = {m: self.moves[m] for m in self.only}
        if not self.moves:
            raise Fault(self.short(path), "no movements")

    @staticmethod
    def short(path):
        return os.path.relpath(path, ROOT)

    def fail(self, text):
        raise Fault(self.where, text)

    def read(self, path):
        if path in self.files:
            return
        if not path.exists():
            self.fail(f"no file {self.short(path)}")
        self.files.append(path)
        move = None
        for number, raw in enumerate(path.read_text("utf-8").splitlines(), 1):
            self.where = f"{self.short(path)}:{number}"
            text = re.sub(r"(^|\s)#(\s.*|$)", "", raw).rstrip()
            if not text:
                continue
            try:
                if text[0] in " \t":
                    if move is None:
                        self.fail("an indented line belongs under a move")
                    self.key(move, text.strip())
                    continue
                word, _, rest = text.partition(" ")
                operation = getattr(self, "do_" + word, None)
                if operation is None:
                    self.fail(f"unknown word {word}")
                move = operation(rest.strip())
            except (ValueError, IndexError, KeyError) as error:
                self.fail(f"can't read this: {error}")

    def bone(self, name):
        if name not in self.bones:
            self.fail(f"no bone {name}")
        return name

    def do_use(self, rest):
        here = self.where
        for name in rest.split():
            self.read(ART / f"{name}.rig")
            self.where = here

    def do_parts(self, rest):
        for name in rest.split():
            path = ART / f"{name}.svg"
            if not path.exists():
                self.fail(f"no file {self.short(path)}")
            self.files.append(path)
            self.slots |= slots_of(path.read_text("utf-8"))
            parts, shared = drawings.read(path)
            self.parts |= parts
            self.shared |= dict.fromkeys(parts, shared)

    def do_name(self, rest):
        self.name = rest

    def do_size(self, rest):
        self.size = float(rest)

    def do_centred(self, _):
        """The figure floats about its middle instead of standing on the ground."""
        self.centred = True

    def do_colour(self, rest):
        words = rest.split()
        for slot, value in zip(words[::2], words[1::2] + [""]):
            if not re.fullmatch("#[0-9a-fA-F]{6}", value):
                self.fail(f'"{value}" is no colour such as #c8693a')
            self.colours[slot] = value.lower()
            self.coloured[slot] = self.where

    def do_bone(self, rest):
        name, parent, x, y, *angle = rest.split()
        self.bones[name] = (self.bone(parent), float(x), float(y))
        self.hung[name] = float(angle[0]) if angle else 0.0

    def do_layer(self, rest):
        name, *bones = rest.split()
        self.layers[name] = [self.bone(b) for b in bones]

    def do_show(self, rest):
        bone, *parts = rest.split()
        self.shown[self.bone(bone)] = parts
        self.shown_at[bone] = self.where

    def do_reach(self, rest):
        foot, upper, lower, way = rest.split()
        self.reaches[self.bone(foot)] = (self.bone(upper), self.bone(lower), {"forward": 1, "back": -1}[way])

    def do_grip(self, rest):
        """An arm whose hand holds on to a point of another bone."""
        words = rest.split()
        if words[1] == "off":
            self.grips.pop(words[0], None)
            return
        hand, upper, lower, way, held, x, y = words
        self.grips[self.bone(hand)] = (self.bone(upper), self.bone(lower), {"forward": 1, "back": -1}[way],
                                       self.bone(held), float(x), float(y))

    def do_trail(self, rest):
        bone, *values = rest.split()
        length, stiffness, damping, *weight = (float(v) for v in values)
        self.trails[self.bone(bone)] = (length, stiffness, damping, weight[0] if weight else 1.0)

    def do_behind(self, rest):
        """Where hair and cloth begin that hang on a back and stay behind it."""
        for bone in rest.split():
            if bone not in self.trails:
                self.fail(f"no trail {bone}")
            self.behind.add(bone)

    def do_pivot(self, rest):
        """What the whole body turns about."""
        self.pivot = tuple(float(v) for v in rest.split())

    def do_late(self, rest):
        words = rest.split()
        for bone, frames in zip(words[::2], words[1::2]):
            self.late[self.bone(bone)] = float(frames)

    def do_loose(self, rest):
        """What does not count as the body when a blow looks for it."""
        self.loose = [self.bone(b) for b in rest.split()]

    def do_depth(self, rest):
        """How far its body reaches into the ground's depth."""
        self.depth = int(rest)

    def do_hidden(self, rest):
        """Not seen unless a pose gives it an opacity."""
        self.hidden.update(self.bone(b) for b in rest.split())

    def do_blow(self, rest):
        """What all its blows are like, as far as a movement does not say so itself."""
        self.blow.update(self.blow_of(rest))

    def blow_of(self, text):
        blow, words = {}, iter(text.split())
        for word in words:
            if word in ATTACK_TYPES:
                blow["type"] = word
            elif word in SPARK_AIMS:
                blow["aim"] = word
            elif word in ("spark", "tilt", "depth"):
                blow[word] = int(next(words, ""))
            else:
                self.fail(f"unknown word {word}")
        return blow

    def do_only(self, rest):
        self.only = rest.split()

    def do_pose(self, rest):
        head, _, items = rest.partition(":")
        name, *of = head.split()
        base = of[1] if len(of) == 2 and of[0] == "from" else "rest"
        # A pose changed by itself begins with what it was so far.
        self.poses[name] = (self.poses[name] if base == name else base, items, self.where)

    def settled(self, entry, through=()):
        """What a pose or a key, each (pose it begins with, changes, where written), comes to."""
        base, items, where = entry[-3:]
        if base is None:
            return {}
        self.where = where
        if base in through:
            self.fail(f"pose {base} begins with itself")
        if isinstance(base, str) and base not in self.poses:
            self.fail(f"no pose {base}")
        before = self.settled(self.poses[base], (*through, base)) if isinstance(base, str) else self.settled(base, through)
        self.where = where
        try:
            return self.changed(before, items)
        except (ValueError, IndexError) as error:
            self.fail(f"can't read this: {error}")

    def do_move(self, rest):
        """`move NAME = OTHER` is the same movement under another name."""
        words = rest.split()
        name = words[0]
        if len(words) == 3 and words[1] == "=":
            self.moves[name] = self.moves[words[2]]
            return None
        move = {"loop": False, "wind": 0.0, "blend": 3.0, "keys": [], "events": [], "sweep": [], "strike": [],
                "blow": {}, "types": [], "where": self.where}
        options = iter(words[1:])
        for option in options:
            if option == "loop":
                move["loop"] = True
            elif option in ("wind", "blend"):
                move[option] = float(next(options))
            else:
                self.fail(f"unknown word {option}")
        self.moves[name] = move
        return move

    def key(self, move, text):
        when, _, rest = text.partition(" ")
        rest = rest.strip()
        if when == "blow":
            move["blow"].update(self.blow_of(rest))
            return
        if "-" in when:
            first, last = when.split("-")
            word, bone, *kind = rest.split()
            if word not in ("sweep", "strike"):
                self.fail(f"unknown word {word}")
            move[word].append((int(first), int(last), self.bone(bone)))
            if kind and " ".join(kind) not in ATTACK_TYPES:
                self.fail(f"unknown word {' '.join(kind)}")
            move["types"].append((int(first), kind[0] if kind else None))
            return
        frame = int(when)
        if rest.startswith("event "):
            move["events"].append((frame, rest[6:].strip(), self.where))
            return
        name, _, items = rest.partition(",")
        if move["keys"] and frame <= move["keys"][-1][0]:
            self.fail("frames must rise")
        if not move["keys"] and frame != 0:
            self.fail("a movement begins at frame 0")
        move["keys"].append((frame, name.strip(), items, self.where))

    def changed(self, base, items):
        """A pose with some bones set anew: `bone angle x y s1.1 sx1 sy1 o50 =variant`."""
        pose = {bone: dict(value) for bone, value in base.items()}
        for item in filter(None, (i.strip() for i in items.split(","))):
            bone, *words = item.split()
            value = pose.setdefault(self.bone(bone), {})
            place = iter("axy")
            for word in words:
                if word[0] == "=":
                    value["v"] = word[1:]
                elif word[0] == "o":
                    value["o"] = float(word[1:]) / 100
                elif word[:2] in ("sx", "sy"):
                    value[word[:2]] = float(word[2:])
                elif word[0] == "s":
                    value["sx"] = value["sy"] = float(word[1:])
                else:
                    value[next(place, "?")] = float(word)
            if "?" in value:
                self.fail(f"too many numbers for {bone}")
        return pose
