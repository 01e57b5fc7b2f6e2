"""Finds the pictures that the designers' tables name, each with the row that names it.

The forms of the tables say which fields are files; rows are written in the two ways that docs/tables.md
shows, with fields below their id or with cells between bars.
"""
import re

FIELD = re.compile(r"^\s+(\w+)\s.*->\s*(file .*?)(?:\s#.*)?$")
FILE = re.compile(r"file (\S+?)(?:,|$)")


def file_fields(forms):
    """{table: {field: ["res/icon/role/{}", ...]}}"""
    found, fields = {}, {}
    for path in sorted(forms.glob("*.form")):
        for line in path.read_text().splitlines():
            kind, _, rest = line.partition(" ")
            if kind in ("table", "record"):
                fields = found.setdefault(rest.split()[0], {})
            elif match := FIELD.match(line):
                fields[match[1]] = FILE.findall(match[2])
    return found


def rows_of(text):
    """Yields {field: text} for each row."""
    row, headings = {}, []
    for line in text.lstrip("\ufeff").splitlines():
        if not line.strip() or line.startswith("#"):
            continue
        if line[0].isspace():
            name, colon, value = line.strip().partition(":")
            if colon:
                row[name] = value.strip()
        elif " | " in line:
            cells = [cell.strip() for cell in line.split(" | ")]
            if headings:
                yield dict(zip(headings, cells))
            else:
                headings = cells
        else:
            if row:
                yield row
            row = {"id": line.strip()}
    if row:
        yield row


def pictures(root):
    """Yields (path, row)."""
    forms = file_fields(root / "src" / "tables" / "forms")
    for table in sorted((root / "data").glob("*")):
        fields = forms.get(table.stem, {})
        if not fields:
            continue
        for row in rows_of(table.read_text()):
            for field, patterns in fields.items():
                for value in re.split(r",\s*", row.get(field, "")):
                    for pattern in patterns if value.strip('"') else ():
                        path = pattern.replace("{}", value.strip('"'))
                        if path.startswith("res/") and path.endswith((".png", ".jpg")) and ".." not in path:
                            yield path, row
