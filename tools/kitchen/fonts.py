"""The two fonts of the game, taken from the machine's packages."""
import pathlib
import shutil

from package import Fault

FOLDER = pathlib.Path("/usr/share/fonts/truetype")
# The first file that is there. The bold of LXGW WenKai is called medium since its version 1.5.
FONTS = {
    "res/font/text.ttc": ("fonts-wqy-microhei", ["wqy/wqy-microhei.ttc"]),
    "res/font/title.ttf": ("fonts-lxgw-wenkai",
                           ["lxgw-wenkai/LXGWWenKai-Bold.ttf", "lxgw-wenkai/LXGWWenKai-Medium.ttf"]),
}


def add_to(package, root):
    for target, (debian, names) in FONTS.items():
        source = next((FOLDER / name for name in names if (FOLDER / name).exists()), None)
        if source is None:
            raise Fault(FOLDER / names[0], f"the font is missing; the Debian package {debian} has it")
        package.add(target, f"{source} {source.stat().st_size}",
                    lambda fresh, source=source: shutil.copyfile(source, fresh))
