"""Finds the pictures that the designers' tables name, each with the row that names it.

The forms say which fields are files; docs/tables.md shows how rows are written.
"""
import pathlib
import re
import sys

from package import sources

sys.path.append(str(pathlib.Path(__file__).resolve().parents[2] / "src" / "tables" / "forms"))
from generate import read_forms

# Between cells a bar has blanks around it; inside a value it has none.
BAR = re.compile(r" \|(?= |$)")


def lines_of(text):
    """Lines without remarks; those that are set in further than a field belong to it."""
    lines, depth = [], None
    for line in text.lstrip("\ufeff").splitlines():
        content = line.strip()
        if not content or content.startswith("#"):
            depth = None
            continue
        indent = len(line) - len(line.lstrip())
        if depth and indent > depth:
            lines[-1] += " " + content
        else:
            lines.append(line.rstrip())
            depth = indent
    return lines


def rows_of(text, key):
    """Every row as {field: text}, with what it has from the row that it is like; `key` names the first field."""
    rows, headings, row = {}, [], {}

    def begin(head):
        name, _, model = (part.strip() for part in head.partition(" like "))
        return rows.setdefault(name, {**rows.get(model, {}), key: name})

    for line in lines_of(text):
        cells = [cell.strip() for cell in BAR.split(line)]
        if line[0].isspace():
            name, _, value = line.partition(":")
            row[name.strip()] = value.strip()
        elif len(cells) == 1:
            row = begin(line)
        elif cells[0] == key:
            headings = cells
        else:
            row = begin(cells[0])
            row.update((name, cell) for name, cell in list(zip(headings, cells))[1:] if cell)
    return rows.values()


def forms(root):
    return read_forms(sources(root / "src" / "tables" / "forms", "*.form")).values()


def pictures(root):
    """Yields (path, row)."""
    for table in forms(root):
        source = root / "data" / f"{table.table}.txt"
        fields = [field for field in table.fields if field.files]
        if not fields or not source.exists():
            continue
        for row in rows_of(source.read_text(), table.fields[0].name):
            for field in fields:
                for value in re.split(r",\s*", row.get(field.name, "")):
                    for pattern in field.files if value.strip('"') else ():
                        path = pattern.replace("{}", value.strip('"'))
                        if path.startswith("res/") and path.endswith((".png", ".jpg")) and ".." not in path:
                            yield path, row
