"""The package folder, and the shelf of finished files that all checkouts on a machine share."""
import concurrent.futures
import hashlib
import itertools
import json
import os
import pathlib
import shutil
import subprocess
import threading
import time

SHELF_DAYS = 60
FONT_RULES = pathlib.Path(__file__).with_name("fonts.conf")


class Fault(Exception):
    """Something a person has to mend: where it is and what is wrong."""

    def __init__(self, where, reason):
        super().__init__(where, reason)

    def __str__(self):
        return "{}: {}".format(*self.args)


def run(command, debian, where, **options):
    """Runs a program that the Debian package `debian` has; what it complains of is told with `where`."""
    try:
        done = subprocess.run([str(word) for word in command], capture_output=True, **options)
    except FileNotFoundError:
        raise Fault(where, f"{command[0]} is missing; the Debian package {debian} has it") from None
    if done.returncode:
        complaint = (done.stderr if isinstance(done.stderr, str) else done.stderr.decode()).strip()
        # Who is killed, as where memory runs out, says nothing himself.
        raise Fault(where, complaint or subprocess.CalledProcessError(done.returncode, command[0]))


def at_once():
    """How many things are made side by side."""
    return int(os.environ.get("JOBS") or os.cpu_count())


def tell(share):
    """How far the kitchen is, in the way of ninja. It makes pictures and sounds, and then figures for a quarter of its time."""
    print(f"[{int(100 * share)}/100]", flush=True)


def render(svg, path, where):
    """Draws an SVG text as a PNG file."""
    run(["rsvg-convert", "--unlimited", "-f", "png", "-o", path], "librsvg2-bin", where, input=svg.encode(),
        env={**os.environ, "FONTCONFIG_FILE": str(FONT_RULES)})


def is_lock(name):
    """Emacs puts a link that leads nowhere beside each file that it has open."""
    return name.startswith(".#")


def sources(folder, pattern):
    """Those that people have written, in a fixed order."""
    return sorted(path for path in folder.glob(pattern) if not is_lock(path.name))


def fingerprint(root, folders):
    """Changes whenever a source file is added, removed or written to."""
    marks = []
    for folder in folders:
        for path, _, names in os.walk(root / folder):
            if path.endswith("__pycache__"):
                continue
            for name in names:
                if is_lock(name):
                    continue
                info = os.stat(os.path.join(path, name))
                marks.append(f"{path}/{name} {info.st_size} {info.st_mtime_ns}")
    return hashlib.sha256("\n".join(sorted(marks)).encode()).hexdigest()


class Package:
    """Collects recipes with `add`, makes in parallel those whose result is not there yet, and removes
    what no recipe asks for any more."""

    def __init__(self, folder, state):
        self.folder = folder
        self.state = state
        cache = os.environ.get("XDG_CACHE_HOME") or pathlib.Path.home() / ".cache"
        self._shelf = pathlib.Path(cache) / "moya-kitchen"
        try:
            self._shelf.mkdir(parents=True, exist_ok=True)
        except OSError:
            self._shelf = state / "shelf"
        self._made = {}
        self._recipes = {}

    def is_fresh(self, mark):
        try:
            last = json.loads((self.state / "made.json").read_text())
        except (OSError, ValueError):
            return False
        return mark in last.get("marks", ()) and all((self.folder / name).exists() for name in last["files"])

    def open(self):
        try:
            self._made = json.loads((self.state / "made.json").read_text())["files"]
        except (OSError, ValueError, KeyError):
            self._made = {}

    def add(self, target, recipe, make):
        """`recipe` is the text that settles the result; `make(path)` writes the result to a path."""
        self._recipes[target] = (hashlib.sha256(recipe.encode()).hexdigest(), make)

    def has(self, target):
        return target in self._recipes

    def finish(self):
        wanted = [(target, key, make) for target, (key, make) in self._recipes.items()
                  if self._made.get(target) != key or not (self.folder / target).exists()]
        # By their keys: that spreads the music, which takes long, among the pictures.
        wanted.sort(key=lambda order: order[1])
        # Noted before they are there: whatever breaks this run off, a later one knows what to remove.
        self._made |= {target: "" for target, _, _ in wanted}
        self.seal()
        done = itertools.count(1)

        def serve(order):
            self._serve(*order)
            tell(0.75 * next(done) / len(wanted))

        with concurrent.futures.ThreadPoolExecutor(at_once()) as hands:
            for _ in hands.map(serve, wanted):
                pass
        for target in self._made.keys() - self._recipes.keys():
            (self.folder / target).unlink(missing_ok=True)
        # Halves of files that a killed run has left, and the program that draws SVG.
        for half in (*self.folder.rglob("*.new"), *self.folder.rglob(".goutputstream-*")):
            half.unlink()
        self._made = {target: key for target, (key, _) in self._recipes.items()}
        if wanted:
            self._tidy_shelf()

    def seal(self, *marks):
        """With its marks it is written last, so that a run that broke off is taken up again."""
        (self.state / "made.json").write_text(json.dumps({"marks": marks, "files": self._made}))

    def _serve(self, target, key, make):
        kept = self._shelf / key[:2] / key[2:]
        kept.parent.mkdir(parents=True, exist_ok=True)
        if kept.exists():
            os.utime(kept)
        else:
            self._replace(kept, make)
        path = self.folder / target
        path.parent.mkdir(parents=True, exist_ok=True)
        self._replace(path, lambda fresh: shutil.copyfile(kept, fresh))

    @staticmethod
    def _replace(path, write):
        """No reader ever sees half a file, and two that write the same one do not meet."""
        fresh = path.with_name(f"{path.name}.{os.getpid()}-{threading.get_ident()}.new")
        try:
            write(fresh)
            os.replace(fresh, path)
        finally:
            fresh.unlink(missing_ok=True)

    def _tidy_shelf(self):
        oldest = time.time() - SHELF_DAYS * 86400
        for kept in self._shelf.glob("*/*"):
            try:
                if kept.stat().st_mtime < oldest:
                    kept.unlink()
            except FileNotFoundError:
                pass
