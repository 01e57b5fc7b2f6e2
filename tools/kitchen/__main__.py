"""Makes everything under build/package/ from art/, res/ and data/.

    python3 tools/kitchen [--sheet FILE PATTERN...]

Only what changed is made again, and nothing is drawn twice on one machine: finished files are kept by
the hash of their recipe under $XDG_CACHE_HOME. With --sheet, the finished pictures whose paths match
are put together on one sheet, to be looked at.
"""
import fcntl
import importlib.util
import os
import pathlib
import sys

HERE = pathlib.Path(__file__).resolve().parent
ROOT = HERE.parent.parent
sys.path.insert(0, str(HERE))

import fonts  # noqa: E402
import pictures  # noqa: E402
import plain  # noqa: E402
import portraits  # noqa: E402
import sheet  # noqa: E402
import sounds  # noqa: E402
from package import Fault, Package, fingerprint  # noqa: E402

SOURCES = ("art", "res", "data", "src/tables/forms", "tools/kitchen")


def compile_text_sources(package):
    """Layouts, figures and tables have compilers of their own, each with one folder of sources."""
    for module, source, target in (("layouts", "res/ui", "res/ui"), ("figures", "res/figures", "res"),
                                   ("tables", "data", "data")):
        if importlib.util.find_spec(module) and (ROOT / source).is_dir():
            importlib.import_module(module).compile_folder(ROOT / source, package.folder / target)


def cook():
    package = Package(ROOT / "build" / "package", ROOT / "build" / "kitchen")
    package.state.mkdir(parents=True, exist_ok=True)
    with open(package.state / "lock", "w") as lock:
        fcntl.flock(lock, fcntl.LOCK_EX)
        now = fingerprint(ROOT, SOURCES)
        if package.is_fresh(now):
            return package
        package.open()
        for cooks in (fonts, portraits, pictures, plain, sounds):
            cooks.add_to(package, ROOT)
        package.finish()
        compile_text_sources(package)
        package.seal(now)
    return package


def main():
    os.environ["LC_ALL"] = "C.UTF-8"
    try:
        package = cook()
        if sys.argv[1:2] == ["--sheet"]:
            sheet.make(package, pathlib.Path(sys.argv[2]), sys.argv[3:])
    except (Fault, OSError) as fault:
        print(f"kitchen: {fault}", file=sys.stderr)
        return 1
    return 0


sys.exit(main())
