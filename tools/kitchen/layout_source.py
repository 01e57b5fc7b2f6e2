"""Reads what is written in a layout: cuts its lines into words, and puts in the pieces."""
import re

from package import Fault

# Words without a value, and what they say.
FLAGS = {
    "hidden": ("hidden", True), "touch": ("touch", True), "notouch": ("touch", False),
    "dim": ("dim", True), "clip": ("clip", True), "selected": ("selected", True),
    "numbers": ("numbers", True), "stiff": ("bounce", False), "sideways": ("direction", "horizontal"),
    "nozoom": ("zoom", False), "multiline": ("multiline", True), "selecting": ("selecting", True),
}
SIDES = ("left", "right", "top", "bottom")

WORD = re.compile(r'''\s*(?:
    (?P<comment>\#(?![0-9a-fA-F]{6}).*$) |
    (?P<text>"(?:[^"\\]|\\.)*") |
    (?P<key>[A-Za-z]+)=(?P<value>"(?:[^"\\]|\\.)*"|[^\s"]*) |
    (?P<word>[^\s"]+)
)''', re.VERBOSE)
NUMBER = r"-?\d+(?:\.\d+)?"


class Line:
    """One line with its words, and the lines that stand below it, further in."""

    def __init__(self, where, depth, words):
        self.where, self.depth, self.words, self.below = where, depth, words, []


def unquoted(text):
    if text[:1] != '"':
        return text
    return re.sub(r"\\(.)", lambda m: "\n" if m[1] == "n" else m[1], text[1:-1])


def read_lines(path, shown):
    """The file as a tree of lines. A word is (key, value): texts have the key "text", the name behind the
    kind has "name", and other words without "=" have ""."""
    top = Line(shown, -1, [])
    open_lines = [top]
    for number, raw in enumerate(path.read_text("utf-8").splitlines(), 1):
        where = f"{shown}:{number}"
        words, at = [], 0
        while at < len(raw.rstrip()):
            match = WORD.match(raw, at)
            if not match:
                raise Fault(where, f"can't read {raw[at:].strip()!r}")
            at = match.end()
            if match["text"]:
                words.append(("text", unquoted(match["text"])))
            elif match["key"]:
                words.append((match["key"], unquoted(match["value"])))
            elif match["word"]:
                named = len(words) == 1 and is_name(match["word"])
                words.append(("name" if named else "", match["word"]))
        if not words:
            continue
        if "\t" in raw[:len(raw) - len(raw.lstrip())]:
            raise Fault(where, "lines are moved in with blanks, not with tabs")
        line = Line(where, len(raw) - len(raw.lstrip()), words)
        while open_lines[-1].depth >= line.depth:
            open_lines.pop()
        open_lines[-1].below.append(line)
        open_lines.append(line)
    return top.below


class Piece:
    """A named part with parameters, written once and used by many layouts."""

    def __init__(self, line):
        self.where = line.where
        self.defaults = dict(line.words[2:])
        if len(line.below) != 1:
            raise Fault(line.where, "a piece needs exactly one widget that holds the others")
        self.top = line.below[0]


class Book:
    """All pieces, colours and usual values, from pieces.layout and the folder of the features' own pieces."""

    def __init__(self, lines):
        self.pieces, self.colors, self.usual = {}, {}, {}
        for line in lines:
            what = line.words[0][1]
            if what == "piece" and len(line.words) > 1:
                name = line.words[1][1]
                if name in self.pieces:
                    raise Fault(line.where, f"there is a piece {name} already, at {self.pieces[name].where}")
                self.pieces[name] = Piece(line)
            elif what == "color" and len(line.words) == 3:
                self.colors[line.words[1][1]] = line.words[2][1]
            elif what == "usual" and len(line.words) > 2:
                self.usual[line.words[1][1]] = dict(line.words[2:])
            else:
                raise Fault(line.where, "expected: piece NAME..., color NAME #rrggbb or usual KIND key=value...")

    def color(self, value, where):
        value = self.colors.get(value, value)
        if not re.fullmatch(r"#[0-9a-fA-F]{6}", value):
            raise Fault(where, f"{value!r} is no colour; known are #rrggbb and {', '.join(self.colors)}")
        return value[1:].lower()

    def put_in(self, line):
        """The line with all pieces in it replaced by what they stand for."""
        piece = self.pieces.get(line.words[0][1]) if line.words[0][0] == "" else None
        below = [self.put_in(old) for old in line.below]
        if piece is None:
            done = Line(line.where, line.depth, line.words)
            done.below = below
            return done
        values, rest = dict(piece.defaults), []
        for key, value in line.words[1:]:
            size = re.fullmatch(rf"({NUMBER})x({NUMBER})", value) if key == "" else None
            if key in values:
                values[key] = value
            elif size and "w" in values and "h" in values:
                values["w"], values["h"] = size.groups()
            else:
                rest.append((key, value))
        top = self._fill(piece.top, values, line.where, below)
        top.below += below
        # What the layout says comes last and wins.
        top.words += rest
        return top

    def _fill(self, line, values, where, contents):
        """A line of a piece with the values put in. `contents` go where the piece has a place for them."""
        names = "|".join(sorted(values, key=len, reverse=True))

        def filled(text):
            return re.sub(rf"\$({names})", lambda m: values[m[1]], text) if names else text

        done = Line(where, line.depth, [(key, filled(value)) for key, value in line.words
                                        if not (key == "" and value.startswith("?"))])
        for old in line.below:
            conditions = [value[1:] for key, value in old.words if key == "" and value.startswith("?")]
            if any(values.get(name, "") == "" for name in conditions):
                continue
            if old.words[0] == ("", "contents"):
                done.below += contents
                contents[:] = []
            else:
                done.below.append(self._fill(old, values, where, contents))
        return done if done.words[0][1] not in self.pieces else self.put_in(done)


def is_name(word):
    return bool(re.match(r"[A-Za-z_][\w]*$", word)) and word not in FLAGS and word not in SIDES and \
        word not in ("center", "fill", "across", "down", "contents")
