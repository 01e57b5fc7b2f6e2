"""The designers' tables: copied with marks at their end, and with the hit boxes that the figures' own drawing gives."""
import json
import pathlib

from package import Fault, sources
from wanted import rows_of

HIT_BOXES = "ActionBoxData.txt"
# By these an older client knows which fields are new to it, and not slips.
FIELDS_MARK = "\n# fields: "
# By this a client knows that a table which came with an update is whole.
END_MARK = "\n# end\n"
# How far a blow reaches towards and away from the viewer, in points on the ground.
BLOW_DEPTH = 40


def frames(boxes, depth, attack_type=lambda frame: "normal"):
    """Boxes by frame, counted from 0, as a part of a row."""
    cells = (f"{int(frame) + 1}: ({', '.join(f'{side:g}' for side in box)}, 1, {-depth}, {depth}, {attack_type(int(frame))})"
             for frame, box in boxes if box)
    return f"frames: ({', '.join(cells)})"


def attack_track(boxes, blow):
    def attack_type(frame):
        return next((kind for first, kind in reversed(blow["types"]) if first <= frame), blow["type"])

    track = frames(boxes, blow.get("depth", BLOW_DEPTH), attack_type)
    if "spark" in blow:
        track += f", attr: (l1id: {blow['spark']}, pos: {blow.get('aim', 'straight')}, rot: {blow.get('tilt', 0)})"
    return f"({track})"


def hit_boxes(figures):
    """Roles and effects have bodies. An effect without a `sweep` or a `strike` strikes with all that is seen of it."""
    lines, places = ["# Made from the figures."], {}
    for figure in figures:
        kind = figure["file"].partition("/")[0]
        movements = []
        for name, movement in figure["movements"].items():
            parts, blow = [], list(movement["strike"].items())
            body = [(frame, box) for frame, box in enumerate(movement["body"]) if box]
            if body and kind in ("role", "effect"):
                parts.append(f"bbox: ({frames(body, figure['depth'])})")
            if kind == "effect":
                blow = blow or body
            if blow:
                parts.append("abox: " + attack_track(blow, movement["blow"]))
            if parts:
                movements.append(f"    {name}: {', '.join(parts)}")
        if movements:
            place = f"res/figures/{figure['file'].removesuffix('export')}figure"
            if (other := places.setdefault(figure["id"], place)) != place:
                raise Fault(place, f"{other} is called {figure['id']}, too; a copy needs a name of its own, "
                                   "and a row in TB_armature")
            lines += ["", figure["id"], *movements]
    return "\n".join(lines) + "\n"


def write(file, text):
    if not file.exists() or file.read_text("utf-8") != text:
        file.write_text(text, "utf-8")


def compile_folder(source, target, forms):
    """`forms` are the tables' forms, as `read_forms` gives them."""
    target.mkdir(parents=True, exist_ok=True)
    fields = {f"{form.table}.txt": " ".join(field.name for field in form.fields) for form in forms}
    tables = {path.name: path.read_text("utf-8") for path in sources(source, "*.txt")}
    figures = target.parent / "res" / "armatures.json"
    if figures.exists():
        # Whoever draws a figure may write its row later.
        named = {row["id"] for row in rows_of(tables["TB_armature.txt"], "id")}
        tables[HIT_BOXES] = hit_boxes([figure for figure in json.loads(figures.read_text("utf-8")) if figure["id"] in named])
    for name, text in tables.items():
        write(target / name, text + FIELDS_MARK + fields.get(name, "") + END_MARK)
    for path in pathlib.Path(target).glob("*.txt"):
        if path.name not in tables:
            path.unlink()
