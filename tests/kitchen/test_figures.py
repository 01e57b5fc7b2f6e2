"""The compiler of figures: what it promises to those who write them."""
import unittest.mock
import xml.etree.ElementTree as ET

from in_folder import InFolder

import drawings
import figures
import tables
from figure_geometry import applied
from figure_parts import box_of, svg_transform
from package import Fault

STEP = """use human
pose low: pelvis 0 0 -20, foot1 0 -30 0
move stand{options}
  0 rest
  6 low
  7 event land
  12 {last}
"""


class Drawings(InFolder):
    """What people do in Inkscape, as it writes it."""

    def things(self, drawn, page='width="41"'):
        return drawings.read(self.write("saved.svg", f"""<svg {page} xmlns="http://www.w3.org/2000/svg"
            xmlns:xlink="http://www.w3.org/1999/xlink" xmlns:inkscape="http://www.inkscape.org/namespaces/inkscape">
            {drawn}</svg>"""))[0]

    def boxes(self, *drawn):
        return {name: tuple(round(side, 3) for side in box_of(thing)) for name, thing in self.things(*drawn).items()}

    def test_joints_stay_when_the_page_is_fitted_to_the_drawing(self):
        """It moves a path by its points, and a clone with what it shows. The hat was moved by hand before."""
        fitted, shape = 'transform="translate(-36.15,-20)"', '<path d="M0 0h4v4z" fill="red"/>'
        layer = f'inkscape:groupmode="layer" {fitted}'
        self.assertEqual(self.boxes(f'''<g id="head" {fitted}>{shape}</g><g id="hand" {fitted}>{shape}</g>
            <g id="foot" {fitted}>{shape}</g><g id="hat" transform="translate(-33.15,-20)">{shape}</g>
            <path id="nose" d="M-36.15-20h4v4z" fill="red"/>'''),
            {"head": (0, 0, 4, 4), "hand": (0, 0, 4, 4), "foot": (0, 0, 4, 4), "hat": (3, 0, 7, 4), "nose": (0, 0, 4, 4)})
        self.assertEqual(self.boxes(f'<g id="layer1" {layer}><g id="hat" transform="translate(3)">{shape}</g></g>'),
                         {"hat": (3, 0, 7, 4)})
        clones = self.things(f'''<g id="hat" {fitted}/><g id="head" {fitted}>
            <use xlink:href="#hat" transform="translate(39.15,20)"/></g>
            <use id="wig" xlink:href="#hat" transform="matrix(-1,0,0,1,-72.3,0)"/>''')
        for clone, expected in ((clones["head"][0], (1, 0, 0, 1, 3, 0)), (clones["wig"], (-1, 0, 0, 1, 0, 0))):
            self.assertEqual(tuple(round(number, 3) for number in svg_transform(clone.get("transform"))), expected)
        hat = f'<g id="hat" transform="translate(3)">{shape}</g>'
        self.assertEqual(self.boxes(hat), {"hat": (3, 0, 7, 4)})
        self.assertEqual(self.boxes(hat + hat.replace("hat", "wig"), ""), {"hat": (3, 0, 7, 4), "wig": (3, 0, 7, 4)})

    def test_what_nobody_would_see_is_refused_unless_it_is_hidden(self):
        sketch = '<path id="path9999" d="M0 0h4" stroke="red"/>'
        layer = '<g inkscape:groupmode="layer" id="layer{}" style="display:{}">{}</g>'.format
        for drawn in (sketch, layer(1, "inline", sketch)):
            with self.subTest(drawn=drawn), self.assertRaisesRegex(Fault, "saved.svg: path9999 belongs to nothing"):
                self.boxes(drawn)
        head = f'<g id="head" style="display:none">{sketch}</g>'
        self.assertEqual(list(self.boxes(layer(1, "inline", head) + layer(2, "none", sketch))), ["head"])

    def test_a_shape_that_has_lost_its_colour_is_refused(self):
        """Inkscape drops $cloth when it makes a new path."""
        for drawn in ('<path id="path1" d="M0 0h4"/>', '<g><path id="path1" style="fill:none" d="M0 0h4"/></g>'):
            with self.subTest(drawn=drawn), self.assertRaisesRegex(Fault, "saved.svg: path1 in head has no colour"):
                self.boxes(f'<g id="head">{drawn}</g>')
        kept = self.things('''<g id="head" fill="$cloth"><path d="M0 0h4"/></g><g id="sign"><image/>
            <clipPath><path/></clipPath><mask><path/></mask><text><tspan style="fill:red">开</tspan></text></g>''')
        self.assertEqual(list(kept), ["head", "sign"])


class Figures(InFolder):
    def setUp(self):
        super().setUp()
        self.source, self.target = self.folder / "from", self.folder / "to"

    def write(self, text, name="hero"):
        super().write(f"from/role/{name}.figure", text)

    def boxes(self):
        return tables.hit_boxes(figures.compile_folder(self.source, self.target)).splitlines()

    def fault(self, text):
        self.write(text)
        with self.assertRaises(Fault) as caught:
            figures.compile_folder(self.source, self.target)
        return str(caught.exception)

    def test_feet_stay_where_the_pose_puts_them(self):
        self.write(STEP.format(options="", last="low"))
        figure = figures.Figure(self.source / "role" / "hero.figure")
        foot, rest = figure.rig.index["foot1"], figure.rig.rest[figure.rig.index["foot1"]]
        for frame in figure.movements["stand"].frames[6:]:
            x, y = figure.rig.matrices(frame)[foot][4:]
            self.assertAlmostEqual(x, rest[0] - 30, places=3)
            self.assertAlmostEqual(y, rest[1], places=3)

    def test_a_pose_written_again_changes_what_uses_it(self):
        self.write("use human\npose up: arm1 90\npose higher from up: fore1 90\nmove stand\n  0 higher\n  4 higher\npose up from up: arm1 120\n")
        figure = figures.Figure(self.source / "role" / "hero.figure")
        self.assertAlmostEqual(figure.movements["stand"].frames[0][figure.rig.index["arm1"]]["a"], 120)

    def test_hair_and_cloth_meet_themselves_in_a_loop(self):
        self.write(STEP.format(options=" loop wind 900", last="rest"))
        figure = figures.Figure(self.source / "role" / "hero.figure")
        frames, hair = figure.movements["stand"].frames, figure.rig.index["pony1"]
        steps = [abs(b[hair]["a"] - a[hair]["a"]) for a, b in zip(frames, frames[1:])]
        self.assertGreater(max(steps), 0.5)
        self.assertLess(abs(frames[0][hair]["a"] - frames[-1][hair]["a"]), 1.5 * max(steps))

    def test_what_hangs_on_a_back_stays_behind_it_and_hangs_in_a_spin_too(self):
        self.write("use human\npose bow: chest -60\npose round: body 0 0 0 sx-1\n"
                   "move nod\n  0 bow\n  4 rest\n  30 rest\nmove spin\n  0 rest\n  2 round\n  30 round\n")
        figure = figures.Figure(self.source / "role" / "hero.figure")
        for move, side in (("nod", 1), ("spin", -1)):
            for frame in figure.movements[move].frames[5:]:
                matrices = figure.rig.matrices(frame)
                for first, last in (("pony1", "pony2"), ("scarf1", "scarf3"), ("tail1", "tail2")):
                    root, tip = matrices[figure.rig.index[first]], matrices[figure.rig.index[last]]
                    x, y = applied(tip, 0, -20)
                    with self.subTest(move=move, bone=last):
                        self.assertGreater(side * (x - root[4]), -5)
                        self.assertLess(y, root[5])

    def test_unchanged_figures_are_left_alone_and_lost_ones_removed(self):
        self.write(STEP.format(options="", last="rest"))
        self.write(STEP.format(options="", last="low"), "other")
        listed = figures.compile_folder(self.source, self.target)
        (frame, event, place), = listed[0]["movements"]["stand"]["events"]
        self.assertEqual((frame, event, place.rpartition("/")[2]), (7, "land", "hero.figure:6"))
        self.assertEqual(len(listed[0]["movements"]["stand"]["body"]), 13)
        picture = self.target / "role" / "hero.png"
        before = picture.stat().st_mtime_ns
        (self.source / "role" / "other.figure").unlink()
        self.assertEqual(len(figures.compile_folder(self.source, self.target)), 1)
        self.assertEqual(picture.stat().st_mtime_ns, before)
        self.assertFalse((self.target / "role" / "other.export").exists())

    def test_what_was_made_of_a_figure_before_its_mistake_goes_with_it(self):
        self.write(STEP.format(options="", last="rest"))
        self.boxes()
        self.fault("use nobody\n")
        (self.source / "role" / "hero.figure").unlink()
        self.assertEqual(figures.compile_folder(self.source, self.target), [])
        self.assertFalse((self.target / "role" / "hero.export").exists())

    def test_a_run_that_was_stopped_leaves_nothing_of_its_own(self):
        def stop():
            with unittest.mock.patch("figures.tell", side_effect=KeyboardInterrupt), self.assertRaises(KeyboardInterrupt):
                figures.compile_folder(self.source, self.target)

        export = self.target / "role" / "hero.export"
        self.write(STEP.format(options="", last="rest"))
        stop()
        self.assertTrue(export.exists())
        (self.source / "role" / "hero.figure").unlink()
        self.boxes()
        self.assertFalse(export.exists())

        self.write(STEP.format(options="", last="rest"))
        self.boxes()
        made = export.read_text()
        self.write(STEP.format(options="", last="low"))
        stop()
        self.assertNotEqual(export.read_text(), made)
        self.write(STEP.format(options="", last="rest"))
        self.boxes()
        self.assertEqual(export.read_text(), made)

    def test_blows_give_their_boxes_a_spark_and_an_attack_type(self):
        self.write("use human\nblow spark 13030201 tilt 20 fell\nmove hit\n  blow float up\n  0 rest\n"
                   "  1-1 strike hand1\n  3-3 strike hand1 fly\n  5-5 strike hand1\n  6 rest\n"
                   "move kick\n  0 rest\n  1-1 strike foot1\n  2 rest\n")
        hit, kick = (line.partition("abox")[2] for line in self.boxes()[-2:])
        self.assertRegex(hit, r"2: \([^)]*float\), 4: \([^)]*fly\), 6: \([^)]*float\)")
        self.assertIn("attr: (l1id: 13030201, pos: up, rot: 20)", hit)
        self.assertIn("fell)), attr: (l1id: 13030201, pos: straight, rot: 20)", kick)

    def test_a_projectile_strikes_with_its_body_and_can_be_struck(self):
        super().write("from/effect/dart.figure", "use light\nblow fly\nshow body star\nmove action\n  0 rest\n  1 rest\n")
        self.assertRegex(self.boxes()[-1], r"bbox: \(frames: \(1: .*abox: \(frames: \(1: \([^)]*fly\)")

    def test_a_figure_has_hit_boxes_once_it_has_its_row(self):
        """They would be blamed for the row that is missing, and nobody has written them."""
        self.write(STEP.format(options="", last="rest"))
        figures.compile_folder(self.source, self.folder / "res")
        for rows, expected in (("other\n", 0), ("other\n\nhero like other\n", 1)):
            super().write("data/TB_armature.txt", rows)
            tables.compile_folder(self.folder / "data", self.folder / "made", [])
            self.assertEqual((self.folder / "made" / tables.HIT_BOXES).read_text().count("\nhero\n"), expected)

    def test_two_figures_of_one_name_are_refused(self):
        """One would have the other's blows."""
        self.write("use human\nmove stand\n  0 rest\n")
        self.write("use human\nmove stand\n  0 rest\n", "old/hero")
        with self.assertRaisesRegex(Fault, "^res/figures/role/old/hero.figure: res/figures/role/hero.figure "):
            self.boxes()

    def test_parts_may_be_saved_from_inkscape(self):
        parts = super().write("saved.svg", """<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink"
            xmlns:inkscape="http://www.inkscape.org/namespaces/inkscape"><defs id="defs1">
            <linearGradient id="red"><stop stop-color="#ff0000" id="stop1"/></linearGradient>
            <linearGradient id="g2" xlink:href="#red" gradientTransform="scale(2)"/></defs>
            <g id="cheek" style="display:none" transform="rotate(90,10,0)" inkscape:label="Cheek"><g transform="matrix(2,0,0,2,4,0)">
            <path id="path1" fill="#00ff00" d="m 3,0 a 3,3 0 0 1 -6,0 3,3 0 0 1 6,0 z"
            style="fill:url(#g2);fill-opacity:0.5;stroke:none;stroke-width:9px;-inkscape-stroke:none"/></g></g></svg>""")
        self.write(f"parts {parts.with_suffix('')}\nshow body cheek\nmove stand\n  0 rest\n  1 rest\n")
        drawn, outline = figures.Figure(self.source / "role" / "hero.figure").pictures
        for side, expected in zip(drawn["box"], (4, -12, 16, 0)):
            self.assertAlmostEqual(side, expected)
        self.assertRegex(drawn["svg"], '(?s)id="p0-g2" href="#p0-red".*id="p0-red".* fill="url\\(#p0-g2\\)"')
        self.assertNotRegex(drawn["svg"], "display|inkscape|style")
        # Its line is as thick as that of all others, though it is drawn twice as large.
        self.assertIn('stroke-width="1.5"', outline["svg"])
        self.assertNotIn("opacity", outline["svg"])

    def test_what_cannot_be_drawn_whole_is_refused(self):
        for drawing, mistake in (('<text text-anchor="middle" font-size="9">开始</text>', "one centred sign"),
                                 ('<text font-size="9">开</text>', "one centred sign"),
                                 ('<g filter="url(#blur)"><circle r="3"/></g>', "a blur")):
            with self.subTest(drawing=drawing), self.assertRaisesRegex(ValueError, mistake):
                box_of(ET.fromstring(drawing))

    def test_a_turned_circle_is_seen_to_its_edge(self):
        for side, expected in zip(box_of(ET.fromstring('<circle r="95" transform="rotate(33)"/>')), (-95, -95, 95, 95)):
            self.assertAlmostEqual(side, expected, delta=0.2)

    def test_a_part_that_was_emptied_is_named(self):
        parts = super().write("emptied.svg", '<svg><g id="cheek"/></svg>')
        self.assertIn("hero.figure: part cheek: nothing is drawn there", self.fault(
            f"parts {parts.with_suffix('')}\nshow body cheek\nmove stand\n  0 rest\n  1 rest\n"))

    def test_files_of_parts_may_share_a_gradients_name(self):
        """Inkscape counts them anew in each."""
        files = [super(Figures, self).write(f"{part}.svg", f"""<svg><defs><linearGradient id="g"><stop stop-color="{colour}"/>
            </linearGradient></defs><g id="{part}" plain="1"><circle r="3" fill="url(#g)"/></g></svg>""").with_suffix("")
            for part, colour in (("cheek", "red"), ("brow", "blue"))]
        self.write(f"parts {files[0]} {files[1]}\nshow body cheek brow\nmove stand\n  0 rest\n  1 rest\n")
        cheek, brow = figures.Figure(self.source / "role" / "hero.figure").pictures
        self.assertIn("red", cheek["svg"])
        self.assertIn("blue", brow["svg"])

    def test_a_part_may_be_called_like_a_word_of_its_line(self):
        self.write("use light\nmove action\n  0 flash\n  1 gone\n")
        figure = figures.Figure(self.source / "role" / "hero.figure")
        self.assertEqual([shown.get("glow") for shown in figure.displays[figure.rig.index["glow"]]], [True])

    def test_a_rig_settles_colours_of_parts_that_others_have_but_no_misspelt_ones(self):
        rig = super().write("coat.rig", "colour cloth #2f4f66 fur #2f4f66\n")
        self.write(f"use human {rig.with_suffix('')}\nmove stand\n  0 rest\n")
        self.boxes()
        rig.write_text("colour clth #2f4f66\n")
        self.assertIn("coat.rig:1: no part has the colour clth", self.fault(f"use human {rig.with_suffix('')}\n"))

    def test_mistakes_name_their_line(self):
        for text, place in (("use human\nbone hat hed 0 0\n", "hero.figure:2: no bone hed"),
                            ("use human\nmove stand\n  0 rest\n  4 nowhere\n", "hero.figure:4: no pose nowhere"),
                            ("use human\nblow spark\n", "hero.figure:2: can't read this"),
                            ("use human\nmove hit\n  1-2 strike hand1 far\n", "hero.figure:3: unknown word far"),
                            ("use human\npose a: arm1 x\n", "hero.figure:2: can't read this"),
                            ("use human\npose a from b:\npose b from a:\n", "begins with itself"),
                            ("use nobody\n", "hero.figure:1: no file"),
                            ("use human\nshow hair wgi\nmove stand\n  0 rest\n", "hero.figure:2: no part wgi"),
                            ("use human\ncolour clth #2f4f66\n", "hero.figure:2: no part has the colour clth"),
                            ("use human\ncolour cloth\n", 'hero.figure:2: "" is no colour'),
                            ("use human\nmove stand\n  0 rest\n  5 event late\n", "hero.figure:2: an event after"),
                            ("use human\nshow hand1 -\nmove hit\n  0 rest\n  1-1 strike hand1\n  2 rest\n", "hero.figure:3: the bone hand1"),
                            ("use human\nonly fly\n", "hero.figure: no movement fly")):
            with self.subTest(text=text):
                self.assertIn(place, self.fault(text))
