"""Makes the figures that the engine plays out of their sources, see docs/figures.md.

`compile_folder` turns every X.figure below a folder into X.export and X.png.
"""
import concurrent.futures
import hashlib
import json
import math
import pathlib
import re
import xml.etree.ElementTree as ET

from colours import mixed
from drawings import referred
from figure_geometry import applied, grown
from figure_motion import RATE, Movement, Rig
from figure_parts import SHADES, box_of, outline_of
from figure_source import Source
from package import Fault, at_once, render, sources, tell

# Pixels of a design unit: figures stay sharp on fine displays, and light without edges needs less.
PIXELS = 2
SOFT_PIXELS = 1
SWEEP_PIXELS = 0.8  # of a unit before `size`: the crescent of a large figure has a broad edge


class Figure:
    def __init__(self, path, only=None):
        """`only` is a movement when no other is wanted."""
        self.source = source = Source(path)
        self.rig = Rig(source)
        self.pictures = []  # {svg, box, scale}
        self.numbers = {}  # of the pictures, by what is seen on them
        self.displays = [[] for _ in self.rig.names]
        self.variants = [{} for _ in self.rig.names]
        for i, name in enumerate(self.rig.names):
            self.add_displays(i, name)
        self.order = self.drawing_order()
        self.movements, done = {}, {}
        for name, move in source.moves.items():
            if only not in (None, name):
                continue
            if id(move) not in done:
                done[id(move)] = Movement(self.rig, name, move)
            self.movements[name] = done[id(move)]
        self.strikes = {}
        for movement in done.values():
            self.add_sweeps(movement)

    def drawn(self, text, far, part):
        def colour(match):
            slot, shade = match.group(1), match.group(2) or ""
            if slot not in self.source.colours or shade not in SHADES:
                raise Fault(Source.short(self.source.path), f"part {part} wants the colour {match.group(0)[1:]}")
            return SHADES[shade](self.source.colours[slot])

        text = re.sub(r"\$([a-z0-9]+)(-[a-z]+)?", colour, text)
        if far:
            text = re.sub("#[0-9a-f]{6}", lambda m: mixed(m.group(0), "#241a38", 0.26), text)
        return text

    def add_picture(self, element, far, part, scale=PIXELS):
        try:
            box = box_of(element)
            if box is None:
                raise ValueError("nothing is drawn there")
        except ValueError as error:
            raise Fault(Source.short(self.source.path), f"part {part}: {error}") from error
        text = ET.tostring(element, encoding="unicode")
        text = self.drawn(referred(text, self.source.shared.get(part, {})) + text, far, part)
        number = self.numbers.setdefault((text, scale), len(self.pictures))
        if number < len(self.pictures):
            return number
        text = re.sub(r'(id="|url\(#|href="#)([\w-]+[")])', rf"\1p{number}-\2", text)
        self.pictures.append({"svg": text, "box": box, "scale": scale})
        return number

    def add_displays(self, i, name):
        shown = self.source.shown.get(name, [name] if name in self.source.parts else [])
        # The first word is a part, even if it is called like one of the others.
        manner = {"far", "glow"} & set(shown[1:])
        far = "far" in manner
        glow = "glow" in manner
        for part in shown[:1] + [p for p in shown[1:] if p not in manner]:
            if part == "-":
                continue
            if part not in self.source.parts:
                raise Fault(self.source.shown_at[name], f"no part {part} for the bone {name}")
            for variant, element in self.source.parts.items():
                if variant != part and not variant.startswith(part + "."):
                    continue
                self.variants[i][variant[len(part) + 1:]] = len(self.displays[i])
                outline = None if glow else outline_of(element)
                is_soft = glow and all(shape.get("fill", "").startswith("url") for shape in element.iter() if shape.tag != "g")
                display = {"picture": self.add_picture(element, far, variant, SOFT_PIXELS if is_soft else PIXELS)}
                if outline is not None:
                    display["outline"] = self.add_picture(outline, False, variant)
                if glow:
                    display["glow"] = True
                self.displays[i].append(display)

    def drawing_order(self):
        """Groups from back to front, in each all outlines before all fills. A bone that no layer
        names is drawn right after its parent."""
        layers = [list(bones) for bones in self.source.layers.values()] or [["body"]]
        named = {b for layer in layers for b in layer}
        for name in self.rig.names:
            if name in named:
                continue
            parent = self.source.bones[name][0]
            layer = next((l for l in layers if parent in l), layers[-1])
            layer.insert(layer.index(parent) + 1 if parent in layer else len(layer), name)
            named.add(name)
        order = []
        for layer in layers:
            bones = [self.rig.index[b] for b in layer]
            order += [[b, 0] for b in bones if any("outline" in d for d in self.displays[b])]
            order += [[b, 1] for b in bones]
        return order

    def add_sweeps(self, movement):
        """The light behind a blade: a crescent between where it was and where it is."""
        sweep = self.rig.index["sweep"]
        for frame in movement.frames:
            frame[sweep].update(o=0.0)
        strikes = self.strikes.setdefault(id(movement), {})
        for first, last, bone in movement.thrusts:
            i = self.rig.index[bone]
            if not self.displays[i]:
                raise Fault(movement.where, f"the bone {bone} strikes and shows nothing")
            for f in range(first, min(last + 1, movement.length)):
                l, t, r, b = self.pictures[self.displays[i][0]["picture"]]["box"]
                m = self.rig.matrices(movement.frames[f])[i]
                strikes.setdefault(f, []).extend(applied(m, x, -y) for x in (l, r) for y in (t, b))
        for first, last, bone in movement.sweeps:
            i = self.rig.index[bone]
            display = self.displays[i]
            if not display:
                continue
            top = self.pictures[display[0]["picture"]]["box"][3]
            for f in range(first + 1, min(last + 3, movement.length)):
                end = min(f, last)
                start = max(first, f - 3)
                if end - start < 0.2:
                    continue
                edge = []
                for k in range(49):
                    time = start + (end - start) * k / 48
                    m = self.rig.matrices(self.rig.locals(movement.values(time)))[i]
                    inner = 0.3 + 0.68 * (1 - k / 48) ** 1.5
                    edge.append((applied(m, 0, -top * 1.02), applied(m, 0, -top * inner)))
                if f <= last + 1:
                    strikes.setdefault(f, []).extend(p for pair in edge for p in pair)
                group = ET.Element("g")
                for k in range(0, 48, 2):
                    points = [p[0] for p in edge[k:]] + [p[1] for p in reversed(edge[k:])]
                    ET.SubElement(group, "path", fill="$sweep", opacity="0.09",
                                  d="M" + "L".join(f"{x:.1f} {-y:.1f}" for x, y in points) + "Z")
                # Brightest where the edge has just been.
                for k in range(12, 48, 3):
                    share = 0.6 * (k / 48)
                    points = [p[0] for p in edge[k:]] + [(p[0][0] + (p[1][0] - p[0][0]) * share, p[0][1] + (p[1][1] - p[0][1]) * share)
                                                         for p in reversed(edge[k:])]
                    ET.SubElement(group, "path", fill="#ffffff", opacity="0.16",
                                  d="M" + "L".join(f"{x:.1f} {-y:.1f}" for x, y in points) + "Z")
                ET.SubElement(group, "path", fill="none", stroke="#ffffff", opacity="0.85",
                              **{"stroke-width": "1.6", "stroke-linecap": "round"},
                              d="M" + "L".join(f"{p[0][0]:.1f} {-p[0][1]:.1f}" for p in edge[15:]))
                self.displays[sweep].append({"picture": self.add_picture(group, False, "sweep", SWEEP_PIXELS / self.source.size)})
                movement.frames[f][sweep].update(a=0.0, x=0.0, y=0.0, sx=1.0, sy=1.0, v=len(self.displays[sweep]) - 1,
                                                 o=1.0 if f <= last else 0.55 if f == last + 1 else 0.25)
                if f == first + 1:
                    # It fades in from the frame before, whose picture is seen meanwhile.
                    movement.frames[first][sweep].update(v=len(self.displays[sweep]) - 1, o=0.0)

    def variant(self, i, value):
        if isinstance(value, int):
            return value
        return self.variants[i].get(value, 0)

    # Boxes

    def boxes(self, movement):
        """What the body covers in each frame: x, y, width, height in design units."""
        loose = set(self.source.trails) | set(self.source.loose) | {"sweep"}
        out = []
        for frame in movement.frames:
            matrices = self.rig.matrices(frame)
            box = None
            for i, name in enumerate(self.rig.names):
                if name in loose or self.source.bones[name][0] in loose or not self.displays[i] or frame[i]["o"] < 0.3:
                    continue
                l, t, r, b = self.pictures[self.displays[i][self.variant(i, frame[i]["v"])]["picture"]]["box"]
                m = matrices[i]
                cx, cy = applied(m, (l + r) / 2, -(t + b) / 2)
                # The part as an oval: its corners are hardly ever filled.
                ex = math.hypot(m[0] * (r - l) / 2, m[2] * (b - t) / 2)
                ey = math.hypot(m[1] * (r - l) / 2, m[3] * (b - t) / 2)
                box = grown(box, (cx - ex, cy - ey, cx + ex, cy + ey))
            out.append(self.measured(box))
        return out

    def measured(self, box):
        if box is None:
            return None
        s = self.source.size
        return [round(v * s) for v in (box[0], box[1], box[2] - box[0], box[3] - box[1])]

    def strike_boxes(self, movement):
        return {frame: self.measured((min(p[0] for p in points), min(p[1] for p in points),
                                      max(p[0] for p in points), max(p[1] for p in points)))
                for frame, points in sorted(self.strikes[id(movement)].items())}

    def blow(self, name):
        """What a movement's blows are like; "types" says from which frame on each `sweep` and `strike` counts."""
        move = self.source.moves[name]
        blow = {"type": "normal", **self.source.blow, **move["blow"]}
        return {**blow, "types": sorted([first, kind or blow["type"]] for first, kind in move["types"])}

    # Output

    def pack(self):
        """Places all pictures on one sheet, the width that wastes least."""
        s = self.source.size
        for p in self.pictures:
            l, t, r, b = p["box"]
            k = p["scale"] * s
            p["w"], p["h"] = math.ceil((r - l) * k) + 2, math.ceil((b - t) * k) + 2
        side = math.sqrt(sum((p["w"] + 2) * (p["h"] + 2) for p in self.pictures))
        narrowest = max(p["w"] + 4 for p in self.pictures)
        widths = {max(narrowest, math.ceil(side * share / 20)) for share in range(16, 29)}
        width = min(sorted(widths), key=lambda width: width * self.pack_rows(width))
        return width, self.pack_rows(width)

    def pack_rows(self, width):
        """Tall ones first, each in the first row that has room. Gives the height."""
        rows = []  # [y, where the next one goes]
        height = 2
        for p in sorted(self.pictures, key=lambda p: -p["h"]):
            row = next((r for r in rows if r[1] + p["w"] + 2 <= width), None)
            if row is None:
                row = [height, 2]
                rows.append(row)
                height += p["h"] + 2
            p["at"] = (row[1], row[0])
            row[1] += p["w"] + 2
        return height

    def sheet(self, width, height):
        lines = [f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}">']
        for p in self.pictures:
            k = p["scale"] * self.source.size
            x, y = p["at"][0] + 1 - p["box"][0] * k, p["at"][1] + 1 - p["box"][1] * k
            lines.append(f'<g transform="translate({x:.3f} {y:.3f}) scale({k:g})">{p["svg"]}</g>')
        return "\n".join(lines + ["</svg>"])

    def export(self, made):
        """The data that engine/armature/ArmatureData reads."""
        width, height = self.pack()
        s = self.source.size
        movements = []
        for name, movement in self.movements.items():
            tracks = []
            for i in range(len(self.rig.names)):
                track = {}
                for channel, standard in (("x", 0), ("y", 0), ("a", 0), ("sx", 1), ("sy", 1), ("o", 1), ("v", 0)):
                    column = [self.variant(i, f[i]["v"]) if channel == "v" else f[i][channel] for f in movement.frames]
                    if channel in "xy":
                        column = [c * s for c in column]
                    digits = 1 if channel in "axy" else 2
                    column = [f"{round(c, digits) + 0:g}" for c in column]
                    if any(c != f"{standard}" for c in column):
                        track[channel] = column[0] if len(set(column)) == 1 else " ".join(column)
                tracks.append(track)
            movements.append({"name": name, "frames": movement.length, "loop": movement.loop,
                              "blend": round(movement.blend, 3), "events": [{"frame": f, "text": t} for f, t, _ in movement.events], "bones": tracks})
        x, y, w, h = next(b for b in self.boxes(next(iter(self.movements.values()))) + [[0, 0, 0, 0]] if b)
        # Symmetrical about the place where the figure stands.
        size = [2 * max(-x, x + w), 2 * max(-y, y + h) if self.source.centred else y + h]
        return {"figures": [{
            "name": self.source.name, "rate": RATE, "picture": self.source.path.stem + ".png",
            "size": size, "anchor": [0.5, 0.5 if self.source.centred else 0],
            "pictures": [{"part": [*p["at"], p["w"], p["h"]], "scale": p["scale"],
                          "at": [round(p["box"][0] * s - 1 / p["scale"], 2), round(-p["box"][1] * s + 1 / p["scale"], 2)]}
                         for p in self.pictures],
            "bones": [{"name": n, "parent": p, "displays": d}
                      for n, p, d in zip(self.rig.names, self.rig.parent, self.displays)],
            "order": self.order, "movements": movements}], "made": made}, (width, height)

    def summary(self, file, made):
        return {"id": self.source.name, "file": file, "made": made, "depth": self.source.depth, "movements": {
            name: {"frames": m.length, "loop": m.loop, "events": [list(e) for e in m.events],
                   "body": self.boxes(m), "strike": self.strike_boxes(m), "blow": self.blow(name)}
            for name, m in self.movements.items()}}

    def definitions(self):
        """What a `drawing` uses, for the <defs> of an SVG."""
        return [f'<g id="picture{i}">{p["svg"]}</g>' for i, p in enumerate(self.pictures)]

    def drawing(self, frame):
        """One frame as SVG, in design units round the place where the figure stands."""
        matrices = self.rig.matrices(frame)
        for bone, layer in self.order:
            if not self.displays[bone] or frame[bone]["o"] <= 0:
                continue
            display = self.displays[bone][self.variant(bone, frame[bone]["v"])]
            picture = display.get(("outline", "picture")[layer])
            a, b, c, d, x, y = matrices[bone]
            if picture is not None and abs(a * d - b * c) >= 1e-4:
                yield (f'<use href="#picture{picture}" opacity="{frame[bone]["o"]:.2f}" '
                       f'transform="matrix({a:.4f} {-b:.4f} {-c:.4f} {d:.4f} {x:.2f} {-y:.2f})"/>')


def made_of(files):
    """What a figure was made of, as a short text that changes with any of it."""
    digest = hashlib.sha256()
    here = pathlib.Path(__file__).parent
    for file in [here / "colours.py", here / "drawings.py", *sorted(here.glob("figure*.py")), *files]:
        digest.update(file.read_bytes())
    return digest.hexdigest()[:24]


def is_whole(export, made):
    """Whether it was made of that, and written to its end. A run that was stopped may have left another one."""
    return export.exists() and export.read_text("utf-8").endswith(f'"made":"{made}"}}')


def compile_figure(path, target, name, former):
    """Makes one figure unless `former`, its last entry in the list, still fits."""
    export, picture = target / name, (target / name).with_suffix(".png")
    made = made_of(Source(path).files)
    if former and former.get("made") == made and picture.exists() and is_whole(export, made):
        return former
    figure = Figure(path)
    data, (width, height) = figure.export(made)
    export.parent.mkdir(parents=True, exist_ok=True)
    # It comes last, so whoever finds it finds the picture that belongs to it.
    export.unlink(missing_ok=True)
    render(figure.sheet(width, height), picture, Source.short(path))
    export.write_text(json.dumps(data, separators=(",", ":"), ensure_ascii=False), "utf-8")
    return figure.summary(name, made)


def compile_folder(source_folder, target_folder):
    """Makes all figures below `source_folder`; unchanged ones cost nothing. Lists them with their
    movements and boxes in armatures.json, which the tables' hit boxes come from. Raises a
    `Fault` with every mistake found."""
    source, target = pathlib.Path(source_folder).resolve(), pathlib.Path(target_folder).resolve()
    listing = target / "armatures.json"
    try:
        former = {e["file"]: e for e in json.loads(listing.read_text("utf-8"))}
    except (OSError, ValueError):
        former = {}
    names = {p: str(p.relative_to(source).with_suffix(".export")) for p in sources(source, "**/*.figure")}

    def write(entries):
        target.mkdir(parents=True, exist_ok=True)
        listing.write_text(json.dumps(entries, separators=(",", ":"), ensure_ascii=False), "utf-8")

    new = [{"file": name} for name in names.values() if name not in former]
    if new:
        # Noted before they are there: whatever breaks this run off, a later one knows what to remove.
        write([*former.values(), *new])
    entries, mistakes = [], []
    with concurrent.futures.ProcessPoolExecutor(at_once()) as pool:
        jobs = [pool.submit(compile_figure, p, target, n, former.get(n)) for p, n in names.items()]
        for done, (name, job) in enumerate(zip(names.values(), jobs)):
            tell(0.75 + 0.25 * done / len(jobs))
            try:
                entries.append(job.result())
            except Fault as error:
                mistakes.append(str(error))
                # What was made of it before is still there.
                entries += [former[name]] if name in former else []
    for gone in former.keys() - names.values():
        (target / gone).unlink(missing_ok=True)
        (target / gone).with_suffix(".png").unlink(missing_ok=True)
    if new or entries != list(former.values()):
        write(entries)
    if mistakes:
        raise Fault("figures", "\n".join(dict.fromkeys(mistakes)))
    return entries
