"""The designers' tables: copied as they stand, with the hit boxes that the figures' own drawing gives."""
import json
import pathlib

HIT_BOXES = "ActionBoxData.txt"
# How far bodies and blows reach towards and away from the viewer, in points on the ground.
BODY_DEPTH = 14
BLOW_DEPTH = 40


def frames(boxes, depth):
    """Boxes by frame, counted from 0, as a part of a row."""
    cells = (f"{int(frame) + 1}: ({', '.join(f'{side:g}' for side in box)}, 1, {-depth}, {depth})"
             for frame, box in boxes if box)
    return f"(frames: ({', '.join(cells)}))"


def hit_boxes(figures):
    """Only roles have bodies that can be struck. An effect that flies strikes with all that is seen of it."""
    lines = ["# Made from the figures."]
    for figure in figures:
        movements = []
        for name, movement in figure["movements"].items():
            parts, blow = [], movement["strike"].items()
            if figure["file"].startswith("role/"):
                if any(movement["body"]):
                    parts.append("bbox: " + frames(enumerate(movement["body"]), BODY_DEPTH))
            elif figure["file"].startswith("effect/"):
                blow = blow or enumerate(movement["body"])
            if blow:
                parts.append("abox: " + frames(blow, BLOW_DEPTH))
            if parts:
                movements.append(f"    {name}: {', '.join(parts)}")
        if movements:
            lines += ["", figure["id"], *movements]
    return "\n".join(lines) + "\n"


def write(file, text):
    if not file.exists() or file.read_text("utf-8") != text:
        file.write_text(text, "utf-8")


def compile_folder(source, target):
    target.mkdir(parents=True, exist_ok=True)
    tables = {path.name: path.read_text("utf-8") for path in source.glob("*.txt")}
    figures = target.parent / "res" / "armatures.json"
    if figures.exists():
        tables[HIT_BOXES] = hit_boxes(json.loads(figures.read_text("utf-8")))
    for name, text in tables.items():
        write(target / name, text)
    for path in pathlib.Path(target).glob("*.txt"):
        if path.name not in tables:
            path.unlink()
