"""Pictures: rows in the tables under art/ name a piece and its values; pieces are SVG with expressions.

docs/art.md tells designers how to write both.

    python3 tools/kitchen/pictures.py       tells of rows for icons that no table names, and of files that the program
                                            misses; ./check does it last
"""
import fnmatch
import functools
import hashlib
import itertools
import json
import pathlib
import re
import sys

import places
import shapes
import wanted
from colours import check_painted
from package import Fault, render, sources
from svg import picture

EXPRESSION = re.compile(r"\$\{((?:[^{}]|\{[^{}]*\})*)\}")
HEADER = re.compile(r"<!--(.*?)-->", re.S)
CHOICE = re.compile(r"\{([^{}]*)\}")
SLICES = "res/nine-slices.json"
# Written out in the program.
NAMED = re.compile(r'"(res/[^"{]+\.[a-z]+)"')


def value(text):
    for kind in (int, float):
        try:
            return kind(text)
        except ValueError:
            pass
    return text


def values(words, where):
    found = {}
    for word in words:
        name, equals, text = word.partition("=")
        if not equals:
            raise Fault(where, f'"{word}" should read name=value')
        found[name] = text.replace("_", " ") if name == "text" else value(text)
    return found


class Kitchen:
    """The palette and the pieces, and how a piece becomes SVG."""

    def __init__(self, art):
        self.art = art
        self.palette = shapes.Palette(art / "palette.txt")
        self._tools = {**shapes.TOOLS, **self.palette.tools(), "piece": self.piece, "view": places.view}

    @functools.cache
    def source(self, name):
        path = self.art / "pieces" / f"{name}.svg"
        if not path.exists():
            raise Fault(path, "there is no such piece")
        text = path.read_text()
        header = HEADER.match(text)
        if not header:
            raise Fault(path, "a piece begins with a comment that names its values")
        parts = EXPRESSION.split(text[header.end():].strip())
        try:
            code = [compile(part.strip(), str(path), "eval") if index % 2 else part
                    for index, part in enumerate(parts)]
        except SyntaxError as error:
            raise Fault(path, f"{error.msg} in {error.text}") from error
        return values(header[1].split(), path), code

    def piece(self, name, **given):
        defaults, code = self.source(name)
        unknown = given.keys() - defaults.keys() - {"state"}
        # Some pieces hand on what they are given to others.
        if unknown and not any("given" in part.co_names for part in code[1::2]):
            raise Fault(self.art / "pieces" / f"{name}.svg",
                        f'there is no value "{min(unknown)}"; there are {", ".join(defaults)}')
        scope = {**self._tools, **defaults, **given}
        scope["given"] = {**defaults, **given}
        try:
            drawn = "".join(part if isinstance(part, str) else str(eval(part, scope)) for part in code)
            check_painted(drawn)
            return drawn
        except Fault:
            raise
        except Exception as error:
            kind = "" if isinstance(error, ValueError) else f"{type(error).__name__}: "
            raise Fault(self.art / "pieces" / f"{name}.svg", f"{kind}{error}") from error

    def svg(self, name, given):
        settled = {**self.source(name)[0], **given}
        if not {"w", "h"} <= settled.keys():
            raise Fault(self.art / "pieces" / f"{name}.svg", "a piece without w and h is only for other pieces")
        body = self.piece(name, **given)
        return picture(settled["w"], settled["h"], f"<defs>{self.palette.definitions(body)}</defs>{body}"), settled


def alternatives(name):
    """`bar_{red,blue}` is two rows; the piece sees which one it is as `state`."""
    choice = CHOICE.search(name)
    if not choice:
        return [(name, {})]
    first, dots, last = choice[1].partition("..")
    words = [str(n).zfill(len(first)) for n in range(int(first), int(last) + 1)] if dots else choice[1].split(",")
    return [(name[:choice.start()] + word + name[choice.end():], {"state": value(word)}) for word in words]


def heading(line, where):
    """A folder or a pattern, the piece, and common values."""
    words = line.strip("[]").split()
    if len(words) < 2:
        raise Fault(where, "a line in brackets names where its pictures lie and then their piece")
    return words[0], words[1], values(words[2:], where)


def rows(path):
    """Yields (target, piece, values, line) of a table. A line in brackets settles folder, piece and values
    for the rows below it."""
    folder, piece, common = "", None, {}
    for number, line in enumerate(path.read_text().splitlines(), 1):
        line = line.split(" #")[0].strip()
        if not line or line.startswith("#"):
            continue
        where = f"{path}:{number}"
        if line.startswith("["):
            folder, piece, common = heading(line, where)
            continue
        name, *rest = line.replace("\\ ", "\0").split()
        for target, state in alternatives(name.replace("\0", " ")):
            target = f"{folder}/{target}" if "." in target.rsplit("/", 1)[-1] else f"{folder}/{target}.png"
            yield target, piece, {**common, **state, **values(rest, where)}, where


class Rules:
    """What a picture shows that the tables name and no row of art/ makes; art/rules.txt explains them."""

    def __init__(self, path):
        self._groups = []
        for number, line in enumerate(path.read_text().splitlines(), 1):
            line = line.strip()
            where = f"{path}:{number}"
            if line.startswith("["):
                pattern, piece, common = heading(line, where)
                self._groups.append((pattern, {"piece": piece, **common}, []))
            elif line and not line.startswith("#"):
                if not self._groups:
                    raise Fault(where, "a line in brackets is expected above the first rule")
                words, *rest = line.split()
                try:
                    self._groups[-1][2].append((re.compile(words), values(rest, where), where))
                except re.error as error:
                    raise Fault(where, f"can't read {words}: {error}") from error

    def find(self, path, row):
        """Piece, values and place of the rule, or nothing."""
        name = " ".join(text for field, text in row.items() if "name" in field.lower())
        for pattern, common, rules in self._groups:
            if any(fnmatch.fnmatchcase(path, one) for one in pattern.split("|")):
                for text, is_whole_row in ((name, False), (" ".join(row.values()), True)):
                    for words, given, where in rules:
                        if words.search(text) and (words.pattern != "." or is_whole_row):
                            given = self._settle(path, row, {**common, **given})
                            return given.pop("piece"), given, where
        return None

    def offers(self):
        """Yields (piece, values, place) until all that the rules offer has come, whether a table asks for it or not."""
        for _, common, rules in self._groups:
            for _, given, where in rules:
                offered = {key: str(text).split("|") for key, text in {**common, **given}.items()
                           if not str(text).startswith("@")}
                for turn in range(max(map(len, offered.values()))):
                    chosen = {key: value(texts[turn % len(texts)]) for key, texts in offered.items()}
                    yield chosen.pop("piece"), chosen, where

    @staticmethod
    def _settle(path, row, given):
        # Pictures that differ only in their state show the same thing.
        stem, state = re.fullmatch(r"(.*?)(?:_([NSD\d]))?\.\w+", path).groups()
        settled = {"state": value(state)} if state else {}
        for key, offered in given.items():
            offers = str(offered).split("|")
            chosen = offers[shapes.hash_of(stem, key) % len(offers)]
            settled[key] = row.get(chosen[1:], "") if chosen.startswith("@") else value(chosen)
        return settled


def middle(settled):
    """The part of a picture that stretches, as x, y, width, height from its top left corner."""
    if "slice" not in settled:
        return None
    edges = [int(edge) for edge in str(settled["slice"]).split(",")]
    left, top, right, bottom = edges * 4 if len(edges) == 1 else edges * 2 if len(edges) == 2 else edges
    return [left, top, settled["w"] - left - right, settled["h"] - top - bottom]


def asked_for(root):
    """Changes whenever the tables name other pictures, or rows whose words ask for other ones."""
    rules = Rules(root / "art" / "rules.txt")
    asked = sorted(f"{target} {rules.find(target, row)}" for target, row in wanted.pictures(root))
    return hashlib.sha256("\n".join(asked).encode()).hexdigest()


def is_for_rows(table):
    """Whether its pictures are those that the designers' tables name. The program names those in fixed.txt itself."""
    return table.parent.name == "icons" and table.name != "fixed.txt"


def left_over(root):
    """What is wrong with the rows for icons that no table names, a line each. They are misspelt, or their item has
    gone; the game does without them."""
    named = {target for target, _ in wanted.pictures(root)}
    lost = {}
    for table in filter(is_for_rows, sources(root / "art" / "icons", "*.txt")):
        for target, _, _, where in rows(table):
            if target not in named:
                lost.setdefault(str(pathlib.Path(where).relative_to(root)).replace(":", ", line "), target)
    return [f"{place}: expected an icon that a table names, but none names {target}" for place, target in lost.items()]


def missed(root):
    """What the program names and nothing makes, a line each. Whoever removes a layout finds its name nowhere else."""
    lost = {}
    for code in sources(root / "src", "**/*.[ch]*"):
        for target in NAMED.findall(code.read_text("utf-8")):
            if not (root / "build" / "package" / target).exists():
                lost.setdefault(target, code.relative_to(root))
    return [f"{target}: {code} needs it, but there is none" for target, code in lost.items()]


def add_to(package, root):
    kitchen = Kitchen(root / "art")
    slices = {}

    def drawn(piece, given, where):
        try:
            return kitchen.svg(piece, given)
        except Fault as fault:
            raise Fault(where, fault) from fault

    def add(target, piece, given, where):
        where = f"{where}: {target}"
        svg, settled = drawn(piece, given, where)
        package.add(target, svg, lambda fresh: render(svg, fresh, where))
        if middle(settled):
            slices[target] = middle(settled)

    asked = list(wanted.pictures(root))
    named = {target for target, _ in asked}
    tables = sorted(itertools.chain(*(sources(root / "art" / folder, "*.txt") for folder in ("pictures", "icons"))))
    for table in tables:
        for target, piece, given, where in rows(table):
            if package.has(target):
                raise Fault(where, f"{target} is made twice")
            if target in named or not is_for_rows(table):
                add(target, piece, given, where)
    rules = Rules(root / "art" / "rules.txt")
    # Whoever writes a rule is told of a slip, not whoever first needs it.
    for offer in rules.offers():
        drawn(*offer)
    for target, row in asked:
        found = None if package.has(target) else rules.find(target, row)
        if found:
            add(target, *found)
    text = json.dumps(slices, indent=0, sort_keys=True)
    package.add(SLICES, text, lambda fresh: fresh.write_text(text))


if __name__ == "__main__":
    mistakes = left_over(shapes.ROOT) + missed(shapes.ROOT)
    for mistake in mistakes:
        print(mistake)
    sys.exit(bool(mistakes))
