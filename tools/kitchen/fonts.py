"""The two fonts of the game, taken from the machine's packages."""
import pathlib
import shutil

from package import Fault

FONTS = {
    "res/font/text.ttc": ("/usr/share/fonts/truetype/wqy/wqy-microhei.ttc", "fonts-wqy-microhei"),
    "res/font/title.ttf": ("/usr/share/fonts/truetype/lxgw-wenkai/LXGWWenKai-Bold.ttf", "fonts-lxgw-wenkai"),
}


def add_to(package, root):
    for target, (path, debian) in FONTS.items():
        source = pathlib.Path(path)
        if not source.exists():
            raise Fault(path, f"the font is missing; the Debian package {debian} has it")
        package.add(target, f"{path} {source.stat().st_size}",
                    lambda fresh, source=source: shutil.copyfile(source, fresh))
