"""Makes everything under build/package/ from art/, res/ and data/.

    python3 tools/kitchen

Only what changed is made again, and nothing is drawn twice on one machine: finished files are kept by
the hash of their recipe under $XDG_CACHE_HOME.
"""
import fcntl
import os
import pathlib
import sys

import figures
import fonts
import layouts
import pictures
import places
import plain
import portraits
import sounds
import tables
import wanted
from package import Fault, Package, fingerprint, sources

ROOT = pathlib.Path(__file__).resolve().parents[2]
MATERIALS = ("art", "res", "src/tables/forms", "tools/kitchen")
TEXTS = (".txt", ".svg", ".place", ".layout", ".figure", ".rig", *plain.ENDINGS)


def check_encoding():
    """Whoever reads a text later could not say which file it was."""
    for folder in ("data", "art", "res"):
        for path in sources(ROOT / folder, "**/*"):
            if path.suffix in TEXTS:
                try:
                    path.read_text("utf-8")
                except UnicodeDecodeError:
                    raise Fault(path.relative_to(ROOT), "this is not saved as UTF-8") from None


def cook():
    package = Package(ROOT / "build" / "package", ROOT / "build" / "kitchen")
    package.state.mkdir(parents=True, exist_ok=True)
    with open(package.state / "lock", "w") as lock:
        fcntl.flock(lock, fcntl.LOCK_EX)
        now = fingerprint(ROOT, (*MATERIALS, "data"))
        if package.is_fresh(now):
            return
        check_encoding()
        package.open()
        # Designers wait for this: rows that ask for no other pictures are only copied, and other pictures make
        # neither layouts nor figures anew.
        made = fingerprint(ROOT, MATERIALS)
        drawn = made + pictures.asked_for(ROOT)
        is_made, is_drawn = package.is_fresh(made), package.is_fresh(drawn)
        if not is_drawn:
            for cooks in (fonts, portraits, pictures, places, plain, sounds):
                cooks.add_to(package, ROOT)
            package.finish()
        if not is_made:
            # These have compilers of their own. Layouts ask how large the pictures are, tables where figures strike.
            layouts.compile_folder(ROOT / "res" / "ui", package.folder / "res" / "ui")
            figures.compile_folder(ROOT / "res" / "figures", package.folder / "res")
        tables.compile_folder(ROOT / "data", package.folder / "data", wanted.forms(ROOT))
        package.seal(now, made, drawn)


def main():
    os.environ["LC_ALL"] = "C.UTF-8"
    try:
        cook()
    except (Fault, OSError) as fault:
        print(f"kitchen: {fault}", file=sys.stderr)
        return 1
    return 0


sys.exit(main())
