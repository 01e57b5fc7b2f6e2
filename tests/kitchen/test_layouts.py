"""Layouts: where widgets end up, what pieces make of their parameters, and how mistakes are answered."""
import json
import struct

from in_folder import InFolder

import layouts
from package import Fault

PIECES = """
color gold #eccf90
piece yes text=确定
    button "$text" picture=yes
piece frame title= w=400 h=300
    panel $wx$h center
        contents
        text "$title" center ?title
"""


def png(width, height):
    return b"\x89PNG\r\n\x1a\n" + struct.pack(">I4sII", 13, b"IHDR", width, height)


class Layouts(InFolder):
    def setUp(self):
        super().setUp()
        self.source = self.folder / "source"
        self.target = self.folder / "package" / "res" / "ui"
        pictures = self.target.parent / "pieces"
        pictures.mkdir(parents=True)
        self.source.mkdir()
        for name in ("yes_N", "yes_S", "slot"):
            (pictures / f"{name}.png").write_bytes(png(100, 40))
        (self.target.parent / "nine-slices.json").write_text('{"res/pieces/slot.png": [10, 10, 80, 20]}')
        (self.source / "pieces.layout").write_text(PIECES)

    def compiled(self, text, name="A"):
        (self.source / f"{name}.layout").write_text(text)
        layouts.compile_folder(self.source, self.target)
        return json.loads((self.target / f"{name}.json").read_text())

    def test_every_way_to_place(self):
        # What the line says, and the x, y, w and h that come out inside 1136 x 640.
        cases = {
            "panel 20x10 5,6": (5, 6, 20, 10),
            "panel 20x10 right 6 top 30": (1110, 600, 20, 10),
            "panel 20x10 center": (558, 315, 20, 10),
            "panel 20x10 center top 0": (558, 630, 20, 10),
            "panel fill 8": (8, 8, 1120, 624),
            "panel left 10 right 10 h=40": (10, 0, 1116, 40),
            "image picture=slot @300,100": (300, 100, None, None),
            "image picture=slot 200x60 0,0": (100, 30, 200, 60),
            'text "a" right 20 bottom 5': (1116, 5, None, None),
        }
        root = self.compiled("panel\n" + "".join(f"    {line}\n" for line in cases))
        for node, (line, wanted) in zip(root["children"], cases.items()):
            self.assertEqual(tuple(node.get(key) for key in "xywh"), wanted, line)
        self.assertEqual(root["children"][7]["slice"], [10, 10, 80, 20])
        self.assertEqual(root["children"][8]["anchor"], [1, 0])

    def test_side_by_side(self):
        row = self.compiled("panel 400x50 across 10\n    panel 30x20\n    panel 40x50\n    panel 5x5 1,2\n")
        self.assertEqual([(n["x"], n["y"]) for n in row["children"]], [(0, 15), (40, 0), (1, 2)])

    def test_pieces(self):
        root = self.compiled('panel\n    frame 500x200 title=行囊\n        yes btnBuy "购买" right 0\n    frame\n')
        full, bare = root["children"]
        self.assertEqual((full["w"], full["h"], bare["w"]), (500, 200, 400))
        button, title = full["children"]
        self.assertEqual((button["name"], button["text"], button["x"]), ("btnBuy", "购买", 450))
        self.assertEqual(button["pressed"], "res/pieces/yes_S.png")
        self.assertNotIn("disabled", button)
        self.assertEqual(title["text"], "行囊")
        self.assertNotIn("children", bare)

    def test_mistakes_name_file_and_line(self):
        for line, part in {"wheel": "wheel", "panel color=gold": "color", "text color=glod": "glod",
                           "image picture=none": "none.png", "panel lefd 3": "3", 'text "a': '"a',
                           "panel h=tall": "tall"}.items():
            with self.assertRaises(Fault) as caught:
                self.compiled(f"# a comment\npanel\n    {line}\n", "B")
            self.assertIn("B.layout:3", str(caught.exception))
            self.assertIn(part, str(caught.exception))

    def test_a_feature_has_pieces_of_its_own_under_names_of_their_own(self):
        own = self.source / "pieces" / "stall.layout"
        own.parent.mkdir()
        own.write_text("piece buy\n    yes 30x20\n")
        self.assertEqual(self.compiled("buy\n")["kind"], "button")
        own.write_text("piece yes\n    panel\n")
        with self.assertRaisesRegex(Fault, "pieces/stall.layout:1.*pieces.layout:3"):
            self.compiled("panel\n")

    def test_what_lost_its_source_goes(self):
        self.compiled("panel\n", "Old")
        (self.source / "Old.layout").unlink()
        self.compiled("panel\n", "New")
        self.assertFalse((self.target / "Old.json").exists())

    def test_what_a_broken_run_has_made_goes_with_its_source(self):
        (self.source / "New.layout").write_text("panel\n")
        with self.assertRaises(Fault):
            self.compiled("wheel\n", "Wrong")
        (self.source / "New.layout").unlink()
        self.compiled("panel\n", "Wrong")
        self.assertFalse((self.target / "New.json").exists())
