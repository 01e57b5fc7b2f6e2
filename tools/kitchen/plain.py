"""What the game uses as it is written: particles, tile maps and shaders."""
import shutil

ENDINGS = (".plist", ".tmx", ".vsh", ".fsh")


def add_to(package, root):
    for source in sorted((root / "res").rglob("*")):
        if source.suffix in ENDINGS:
            package.add(source.relative_to(root).as_posix(), source.read_text(encoding="utf-8"),
                        lambda fresh, source=source: shutil.copyfile(source, fresh))
