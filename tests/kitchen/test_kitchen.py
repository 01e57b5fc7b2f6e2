"""The kitchen: what is made again and what is not, and how tables, rules and icons are read."""
import importlib.util
import os
import pathlib
import shutil
import subprocess
import sys
import tempfile
import threading
import unittest.mock

from in_folder import InFolder

import painting
import pictures
import places
import plain
import shapes
import sounds
import wanted
from package import Fault, Package, fingerprint, run, sources


class Making(InFolder):
    def cook(self, recipes, checkout="one"):
        """Makes one file a recipe and returns the names of those that were really made."""
        made = []

        def maker(name, recipe):
            def make(path):
                made.append(name)
                path.write_text(recipe)
            return make

        os.environ["XDG_CACHE_HOME"] = str(self.folder / "cache")
        package = Package(self.folder / checkout / "package", self.folder / checkout / "state")
        package.state.mkdir(parents=True, exist_ok=True)
        package.open()
        for name, recipe in recipes.items():
            package.add(name, recipe, maker(name, recipe))
        package.finish()
        package.seal("mark")
        return sorted(made), {name: (package.folder / name).read_text() for name in recipes}

    def test_only_what_changed_is_made_and_what_nobody_wants_goes(self):
        self.assertEqual(self.cook({"a.png": "1", "b/c.png": "2"}), (["a.png", "b/c.png"], {"a.png": "1", "b/c.png": "2"}))
        self.assertEqual(self.cook({"a.png": "1", "b/c.png": "3"}), (["b/c.png"], {"a.png": "1", "b/c.png": "3"}))
        self.assertEqual(self.cook({"a.png": "1"}), ([], {"a.png": "1"}))
        self.assertFalse((self.folder / "one/package/b/c.png").exists())
        (self.folder / "one/package/a.png").unlink()
        self.assertEqual(self.cook({"a.png": "1"}), ([], {"a.png": "1"}))
        self.assertEqual(self.cook({"a.png": "1"}, checkout="two"), ([], {"a.png": "1"}))

    def test_pictures_that_are_the_same_can_be_made_at_once(self):
        os.environ["XDG_CACHE_HOME"] = str(self.folder / "cache")
        package = Package(self.folder / "package", self.folder)
        written = threading.Barrier(2)

        def make(path):
            path.write_text("same")
            written.wait(10)

        for name in "ab":
            package.add(name, "same", make)
        with unittest.mock.patch.dict("os.environ", JOBS="2"):
            package.finish()
        self.assertEqual([(self.folder / "package" / name).read_text() for name in "ab"], ["same", "same"])

    def test_a_failure_leaves_nothing_behind_that_looks_finished(self):
        package = Package(self.folder / "package", self.folder)
        os.environ["XDG_CACHE_HOME"] = str(self.folder / "cache")

        def half(path):
            path.write_text("half")
            raise Fault("art/a.txt:1", "no such colour")

        package.add("a.png", "broken", half)
        with self.assertRaisesRegex(Fault, "art/a.txt:1: no such colour"):
            package.finish()
        self.assertFalse((self.folder / "package/a.png").exists())

    def test_a_program_that_fails_gives_a_reason_even_when_it_was_killed(self):
        for command, reason in (("echo no ink >&2; false", "a.png: no ink"), ("kill -9 $$", "a.png: .*SIGKILL")):
            with self.subTest(command), self.assertRaisesRegex(Fault, reason):
                run(["sh", "-c", command], "dash", "a.png")

    def test_what_a_broken_run_has_made_goes_with_its_row(self):
        self.cook({"a.png": "1"})
        package = Package(self.folder / "one/package", self.folder / "one/state")
        package.open()
        package.add("a.png", "1", None)
        package.add("b.png", "2", lambda path: path.write_text("2"))
        package.finish()
        (self.folder / "one/package/c.png.1-1.new").write_text("half")
        # Here a layout has a mistake, and its picture is taken out again.
        self.assertTrue((self.folder / "one/package/b.png").exists())
        self.assertEqual(self.cook({"a.png": "1"}), ([], {"a.png": "1"}))
        self.assertEqual([file.name for file in (self.folder / "one/package").iterdir()], ["a.png"])

    def test_a_file_in_another_encoding_is_named(self):
        for folder in ("tools/kitchen", "src/tables/forms"):
            shutil.copytree(shapes.ROOT / folder, self.folder / folder, symlinks=True)
        for name in ("data/TB_npc.txt", "res/ui/UIBag.layout"):
            (self.folder / name).parent.mkdir(parents=True)
            (self.folder / name).write_text("# 石伯", "gb18030")
            done = subprocess.run([sys.executable, self.folder / "tools/kitchen"], capture_output=True, text=True)
            self.assertEqual(done.stderr, f"kitchen: {name}: this is not saved as UTF-8\n")
            (self.folder / name).unlink()


class Reading(InFolder):
    def test_rows_of_pictures(self):
        path = self.write("t.txt", "[res/ui button w=90]\nok_{N,S}  tone=jade  # yes\ncom_\\ x.png w=7 text=a_b\n{08..09}\n")
        self.assertEqual([(target, given) for target, _, given, _ in pictures.rows(path)], [
            ("res/ui/ok_N.png", {"w": 90, "state": "N", "tone": "jade"}),
            ("res/ui/ok_S.png", {"w": 90, "state": "S", "tone": "jade"}),
            ("res/ui/com_ x.png", {"w": 7, "text": "a b"}),
            ("res/ui/08.png", {"w": 90, "state": 8}),
            ("res/ui/09.png", {"w": 90, "state": 9})])

    def test_pictures_that_the_tables_name(self):
        self.write("src/tables/forms/a.form", "table TB_a   # things\n    id     whole\n    icon   text -> file {}\n"
                   "    head   text -> file res/role/{}_N.png, file res/role/{}_S.png\n")

        def named(text):
            self.write("data/TB_a.txt", text)
            return [(path, row["id"], row.get("name")) for path, row in wanted.pictures(self.folder)]

        self.assertEqual(named("7\n    name: 剑\n    icon: res/i/7.png\n8\n    icon: ../secret.png\n    head: x\n"),
                         [("res/i/7.png", "7", "剑"), ("res/role/x_N.png", "8", None), ("res/role/x_S.png", "8", None)])
        self.assertEqual(named("id | icon\n7 | res/i/7.png\n9 |\n\nid | name | icon\n8 | 弓 | res/i/8.png\n"
                               "6 like 8 | | res/i/6.png\n\n5 like 8\n    icon:\n        # Two lines.\n"),
                         [("res/i/7.png", "7", None), ("res/i/8.png", "8", "弓"), ("res/i/6.png", "6", "弓")])
        self.assertEqual(named("7\n    name: 刀\n\nid | name\n8 | 枪\n    icon: res/i/8.png\n"), [("res/i/8.png", "8", "枪")])

    def test_the_name_decides_before_the_rest_of_the_row(self):
        rules = pictures.Rules(self.write("rules.txt", "[res/i/* item tone=red|blue]\n药 icon=potion\n剑 icon=sword text=@name\n. icon=bag\n"))
        self.assertEqual(rules.find("res/i/1_2.png", {"name": "青锋剑", "about": "不是药"})[1]["icon"], "sword")
        self.assertEqual(rules.find("res/i/1.png", {"name": "青锋剑"})[1]["text"], "青锋剑")
        self.assertEqual(rules.find("res/i/1.png", {"name": "杂物"})[1]["icon"], "bag")
        one, two = (rules.find(f"res/i/1_{state}.png", {"name": "药"})[1] for state in (1, 2))
        self.assertEqual((one["tone"], one["state"], two["state"]), (two["tone"], 1, 2))
        self.assertIsNone(rules.find("res/other.png", {"name": "药"}))

    def test_the_table_decides_whether_a_buff_looks_harmful(self):
        rules = pictures.Rules(shapes.ROOT / "art" / "rules.txt")
        looks = {(row.get("buff_type") == "harmful", rules.find(path, row)[1]["kind"] == "harmful")
                 for path, row in wanted.pictures(shapes.ROOT) if path.startswith("res/icon/buff/")}
        self.assertEqual(looks, {(True, True), (False, False)})

    def test_a_row_for_an_icon_that_no_table_names_is_told_and_passed_over(self):
        """It is misspelt or left over, and the icon that was meant follows the rules."""
        self.assertEqual(pictures.left_over(shapes.ROOT), [])
        target, _, _, where = next(pictures.rows(shapes.ROOT / "art" / "icons" / "things.txt"))
        others = [(path, row) for path, row in wanted.pictures(shapes.ROOT) if path != target]
        package = Package(self.folder, self.folder)
        with unittest.mock.patch("wanted.pictures", return_value=others):
            line = where.rpartition(":")[2]
            self.assertEqual(pictures.left_over(shapes.ROOT), [
                f"art/icons/things.txt, line {line}: expected an icon that a table names, but none names {target}"])
            pictures.add_to(package, shapes.ROOT)
        self.assertFalse(package.has(target))

    def test_a_layout_that_only_the_program_names_is_missed(self):
        self.write("src/ui/UILoading.h", 'UIBase("res/ui/UILoading.json"), mIcons("res/icon/"), mTip("res/ui/{}.json")')
        self.assertEqual(pictures.missed(self.folder), ["res/ui/UILoading.json: src/ui/UILoading.h needs it, but there is none"])
        self.write("build/package/res/ui/UILoading.json", "{}")
        self.assertEqual(pictures.missed(self.folder), [])

    def test_a_misspelt_icon_is_answered_with_names_like_it(self):
        for name, near in (("peech", "peach"), ("sword-smit", "sword-smithing")):
            with self.assertRaisesRegex(Fault, f'no icon "{name}".*{near}'):
                shapes.outlines(name)

    def test_an_icon_falls_apart_into_shapes_that_stand_alone(self):
        parts = shapes.subpaths("M10 10h20v20zm5 5l2 2.5.5.5a3 3 0 01-6 0z")
        self.assertEqual([text for text, _ in parts], ["M10 10h20v20z", "M15 15l2 2.5l0.5 0.5a3 3 0 0 1 -6 0z"])
        self.assertEqual(parts[1][1][-1], (11.5, 18))

    def test_notes_have_their_pitch_place_and_length(self):
        path = self.write("song.txt", "tempo 60\none A4\norder a\n[a]\npipa | 1 - 3' . 1+5 - 12 . |\n")
        notes = [(round(at, 2), round(pitch), round(length, 2)) for _, at, pitch, length, _ in sounds.Score(path).notes()]
        self.assertEqual(notes, [(0, 440, 1), (1, 1109, .5), (2, 440, 1), (2, 659, 1), (3, 440, .25), (3.25, 494, .25)])

    def test_mistakes_in_a_score_name_their_line(self):
        right = "tempo 60\none A4\norder a\n[a]\npipa | 1 2 3 4 5 6 7 1 |\n"
        sounds.Score(self.write("song.txt", right))
        for old, new, place in (("7 1 |", "7 |", "song.txt:5: a voice"), ("pipa", "pippa", "song.txt:5: a voice"),
                                ("7 1 |", "7 8 |", "song.txt:5: 8 is no note"), ("order a", "order b", 'song.txt:3: there is no part "b"'),
                                ("A4", "H4", 'song.txt:2: "one H4"'), ("tempo", "temppo", "song.txt:1"), ("[a]", "", "song.txt:5")):
            with self.subTest(new=new), self.assertRaisesRegex(Fault, place):
                sounds.Score(self.write("song.txt", right.replace(old, new)))

    def test_mistakes_in_particles_name_their_line(self):
        package = Package(self.folder / "package", self.folder)
        package.add("res/mote.png", "", None)
        right = '{"texture": "res/mote.png",\n "life": [1, 2.5], "speed": 3, "blend": "additive",\n "color": "f2f6ff"}'
        plain.check_particles(self.write("snow.plist", right), package)
        for old, new, place in (("life", "lief", 'snow.plist:2: "lief" is none of'), ("3,", '"fast",', 'snow.plist:2: behind "speed" a number'),
                                ("additive", "added", "snow.plist:2"), ("ff", "fg", "snow.plist:3"), ("}", "", "snow.plist:3: this is no JSON"),
                                ("mote", "mtoe", "snow.plist:1: there is no picture res/mtoe.png")):
            with self.subTest(new=new), self.assertRaisesRegex(Fault, place):
                plain.check_particles(self.write("snow.plist", right.replace(old, new)), package)

    def test_who_puts_a_picture_or_a_sound_there_is_told_where_they_are_made(self):
        for name, place in (("res/icon/item/1.PNG", "art/icons"), ("res/sound/gong.ogg", "sounds.py")):
            with self.subTest(name), self.assertRaisesRegex(Fault, f"{name}: .*{place}"):
                self.write(name, "")
                plain.add_to(None, self.folder)
            (self.folder / name).unlink()

    def test_a_file_that_emacs_has_open_is_in_nobodys_way(self):
        path = self.write("res/snow.plist", "{}")
        before = fingerprint(self.folder, ["res"])
        path.with_name(".#snow.plist").symlink_to("somebody@here.1:2")
        self.assertEqual(fingerprint(self.folder, ["res"]), before)
        self.assertEqual(sources(self.folder, "**/*.plist"), [path])

    def test_a_colour_that_is_none_is_refused(self):
        self.write("palette.txt", "jade #559a81 #2a5848\n")
        self.write("pieces/dot.svg", "<!-- w=9 h=9 tone=jade --><circle fill='url(#${tone})'/>")
        with self.assertRaisesRegex(Fault, 'palette.txt: there is no colour "jaed"'):
            pictures.Kitchen(self.folder).svg("dot", {"tone": "jaed"})
        with self.assertRaisesRegex(Fault, 'palette.txt:2: "#559a8g" is no colour'):
            shapes.Palette(self.write("palette.txt", "# Greens.\njade #559a8g #2a5848\n"))
        with self.assertRaisesRegex(Fault, "palette.txt:1: jade needs two colours"):
            shapes.Palette(self.write("palette.txt", "jade #559a81\n"))

    def test_a_piece_paints_with_colours_words_and_gradients_of_its_own(self):
        self.write("palette.txt", "jade #559a81 #2a5848\n")
        self.write("pieces/dot.svg", "<!-- w=9 h=9 tone=#123456 --><radialGradient id='dusk'/>"
                   "<g fill='url(#dusk)' stroke='white'><path fill='none' stroke='${tone}'/></g>")
        kitchen = pictures.Kitchen(self.folder)
        for tone in ("#123", "#1238", "#12345680", "url(#jade)"):
            self.assertIn(tone, kitchen.svg("dot", {"tone": tone})[0])
        for tone in ("#12345", "#1234567", "123456"):
            with self.assertRaisesRegex(Fault, f'dot.svg: "{tone}" is no colour'):
                kitchen.svg("dot", {"tone": tone})

    def test_every_piece_can_be_drawn_as_its_first_line_says(self):
        kitchen = pictures.Kitchen(shapes.ROOT / "art")
        for path in sources(kitchen.art / "pieces", "**/*.svg"):
            with self.subTest(piece=path):
                kitchen.palette.definitions(kitchen.piece(path.relative_to(kitchen.art / "pieces").with_suffix("")))

    def test_a_rule_offers_each_of_its_values(self):
        rules = pictures.Rules(self.write("rules.txt", "[res/i/* item tone=red]\n剑 icon=sword|sabre|jian second=wood|brass\n. text=@name\n"))
        self.assertEqual([(piece, given.get("icon"), given.get("second")) for piece, given, _ in rules.offers()],
                         [("item", "sword", "wood"), ("item", "sabre", "brass"), ("item", "jian", "wood"), ("item", None, None)])

    def test_a_value_that_a_piece_does_not_know_is_refused(self):
        self.write("palette.txt", "jade #559a81 #2a5848\n")
        self.write("pieces/dot.svg", "<!-- w=9 h=9 tone=jade --><circle fill='${light(tone)}'/>")
        self.write("pieces/eye.svg", "<!-- w=9 h=9 -->${piece('dot', **given)}")
        kitchen = pictures.Kitchen(self.folder)
        for piece in ("dot", "eye"):
            self.assertIn("#123456", kitchen.svg(piece, {"tone": "#123456", "state": "N"})[0])
            with self.assertRaisesRegex(Fault, 'dot.svg: there is no value "tnoe"; there are w, h, tone'):
                kitchen.svg(piece, {"tnoe": "#123456"})

    def test_a_misspelt_sound_is_answered_with_all_there_are(self):
        with self.assertRaisesRegex(Fault, "bursh: there is no such sound; there are .*brush"):
            sounds.main("bursh", self.folder / "a.ogg")

    def test_music_goes_round_without_a_silence(self):
        path = self.write("song.txt", "tempo 120\none A4\norder a\n[a]\npipa | . . . . . . . 1 |\n")
        for ear in sounds.Score(path).perform():
            self.assertEqual(len(ear), 2 * sounds.play.RATE)
            # The only note rings on over the beginning.
            self.assertGreater(max(map(abs, ear[:100])), 0.01)


class Sounds(InFolder):
    def recipes(self, **changed):
        """{target: recipe} when the kitchen's own files read otherwise."""
        folder = pathlib.Path(tempfile.mkdtemp(dir=self.folder))
        for name in ("sounds.py", "instruments.py"):
            text = (sounds.HERE / name).read_text()
            for old, new in changed.items():
                text = text.replace(f"\n{old} = {{", f"\n{old} = {{{new}", 1)
            (folder / name).write_text(text)
        spec = importlib.util.spec_from_file_location("changed_sounds", folder / "sounds.py")
        module = importlib.util.module_from_spec(spec)
        spec.loader.exec_module(module)
        found = {}
        package = unittest.mock.Mock(add=lambda target, recipe, _: found.update({target: recipe}))
        self.write("art/music/song.txt", "tempo 60\none A4\norder a\n[a]\npipa | 1 2 3 4 5 6 7 1 |\n")
        module.add_to(package, self.folder)
        return found

    def test_a_sound_is_made_again_for_its_own_line_and_for_what_all_share(self):
        def changed(one, other):
            return {target for target in one if one[target] != other[target]}

        gong = '\n    "gong": lambda: bell({}),\n'
        before = self.recipes(EFFECTS=gong.format(90))
        self.assertEqual(changed(before, self.recipes(EFFECTS=gong.format(80))), {"res/sound/gong.ogg"})
        self.assertEqual(changed(before, self.recipes(EFFECTS=gong.format(90), LOUDNESS='"gong": 1, ')), {"res/sound/gong.ogg"})
        self.assertEqual(changed(before, self.recipes(EFFECTS=gong.format(90), NOTES='"X": 1, ')), set(before))


class Places(InFolder):
    def test_mistakes_name_their_line(self):
        for line, place in (("  stand(9, 9, 'crte')", 'no prop "crte"; there are .*crate'), ("layer sky pce=1", 'a layer has no "pce"; it has pace'),
                            ("layer sky light=5c4860", '"5c4860" is no colour'),
                            ("layer sky haze=#5c486g,.1,.5", '"#5c486g" is no colour'), ("  lti('#5c4860')", "lti"),
                            ("  hills(w, 520, 150, 'b07858')", '"b07858" is no colour'),
                            ("  sky(w, 620, ('#fff', '#5c486'))", '"#5c486" is no colour'), ("map 17 西 400", "behind map"),
                            ("  show res/particle/snwo.plist 1 1", "there is no res/particle/snwo.plist"),
                            ("  show res/effect/1/1.export 1 1", "there is no res/figures/effect/1/1.figure")):
            with self.subTest(line=line), self.assertRaisesRegex(Fault, f"a.place:2: .*{place}"):
                places.Place(self.write("a.place", f"layer ground\n{line}\n"))

    def test_props_may_be_saved_from_inkscape(self):
        self.write("art/places/props.svg", """<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink">
            <defs><linearGradient id="wood"/></defs><path
            id="crate" style="fill:url(#wood)"/><g
            id="cargo2"><use xlink:href="#crate"/><image xlink:href="data:image/png;base64,iVBO3pxRw0="/></g></svg>""")
        with unittest.mock.patch.object(shapes, "ROOT", self.folder):
            props = painting.props.__wrapped__()
        self.assertEqual(list(props[0]), ["crate", "cargo2"])
        self.assertEqual(props[0]["cargo2"][1].get("href"), "data:image/png;base64,iVBO3pxRw0=")
        with unittest.mock.patch.object(places, "props", return_value=props):
            self.assertRegex(places.with_props('<use href="#cargo2"/>'), '(?s)id="cargo2".*id="crate".*id="wood".*</defs>')

    def test_a_map_shows_the_pictures_of_its_stretch_and_land_beyond_both_ends(self):
        path = self.write("long.place", "width 3400\nmap 1 西 0 2600\nmap 2 东 2200 3400\nend prop('crate')\nlayer ground\n  land(w, '#102030', '#102030', '#102030')\npeople\n")
        place = places.Place(path)
        self.assertEqual(len([name for name in place.pictures() if "ground" in name]), 3)
        west, east = (place.map_file(*stretch) for _, *stretch in place.maps)
        self.assertIn("beginPoint = {x = -420, y = -75}, endPoint = {x = 3020}", west)
        self.assertIn('ground.png", position = {x = -450', west)
        self.assertNotIn("ground3.png", west)
        self.assertNotIn("ground.png", east)
        self.assertIn('ground3.png", position = {x = 1445.8', east)
        self.assertEqual(west.count("end1.png"), east.count("end1.png"))

    def test_two_places_cannot_show_one_map(self):
        self.write("east.place", "width 1400\nmap 17 东\nlayer ground\npeople\n")
        self.write("west.place", "width 1400\n\nmap 17 西\nlayer ground\npeople\n")
        with unittest.mock.patch.object(places, "FOLDER", self.folder), self.assertRaisesRegex(Fault, "west.place:3: map 17 .*east.place:2"):
            places.add_to(unittest.mock.Mock(), None)

    def test_a_place_by_night_has_all_that_it_has_by_day_but_for_what_is_painted_anew(self):
        self.write("quay.place", "width 1400\ntown 1 埠\nlayer sky pace=0\n  box(0, 0, w, 9, '#ff0000')\nlayer ground\n  box(0, 0, w, 9, '#00ff00')\npeople\nlayer front\n")
        path = self.write("late.place", "night quay\nmap 2 夜\nlayer sky pace=0\n  box(0, 0, w, 9, '#0000ff')\n")
        with unittest.mock.patch.object(places, "FOLDER", self.folder):
            place = places.Place(path)
        self.assertEqual([layer.name for layer in place.layers], ["sky", "ground", "people", "front"])
        self.assertEqual([stretch for _, *stretch in place.maps], [["夜", 75, 0, 1400]])
        sky, ground = (layer.drawing() for layer in place.layers[:2])
        self.assertTrue("#0000ff" in sky and "#ff0000" not in sky and "afterDark" not in sky)
        self.assertTrue("#00ff00" in ground and "afterDark" in ground)
