"""Turns the forms of the tables into C++: a struct for every record and its description.

    generate.py OUTPUT FORM...

A form is read line by line:

    table TB_sound                                  starts a table; its first field is the key
    table TB_faq steps id from 1                    its rows are numbered without a gap
    table TB_x steps lv from 1 to 9 each hero       so are those of each value of another field; `from` and `to` may be
                                                    left out
    table TB_barrage may be empty                   the game does without its rows
    table TB_drop for servers                       the client reads none of it, see below
    record MoveData                                 starts a record that other forms can hold
        seconds   decimal = 1.5                     a field, its type and what it is when left out
        mode      whole (stand=1 walk=2)            words that may be written for the numbers, and no others
        kind      whole (everybody=5 ...)           words for some of them
        price     whole from 1 to 999               what ./check lets a designer write; a value whose default lies
                                                    outside has to be written in every row
        name      text needed shown to 8            has to be written; is read by players, so in their language and
                                                    no longer than so many letters
        desc      text own                          no two rows say the same
        gifts     [ItemCount] max 6                 how many there may be, or with `exactly` have to be
        up_exp    whole rises                       from step to step it never gets less
        preQuestId whole for servers -> TB_quest    the client never reads it, so no update is refused for where it leads
        button    whole if tap                      this part is left out where the record's first one has another word:
                                                    `tap, 3` gives the button, `walk, 3` the part behind it
    number percent whole from 0 to 100              a type of number that fields can have: `chance percent`
        owner     text -> TB_npc, file icon/{}.png  what it refers to: a row, a file
        action    text -> movement                  a movement of the armature named before it
        source    text -> tables                    a table
        * others  {text: decimal}                   takes every field that is not named
        like TB_other                               takes over all fields of another one

Types are whole, long, decimal, text, flag, point, size, area, the records, the ones of Encodings.h,
[type] for a list, {key: type} for a map and type? for what may be missing.
"""

import pathlib
import re
import sys
from dataclasses import dataclass, field

PLAIN = {"whole": "int", "long": "std::int64_t", "decimal": "double", "text": "std::string", "flag": "bool",
         "point": "engine::Point", "size": "engine::Size", "area": "engine::Rect"}
NUMBERS = ("int", "std::int64_t", "double")
KEYWORDS = set("""and auto bool break case catch char class const continue default delete do double else enum explicit
    export extern false float for friend goto if inline int long namespace new not operator or private protected public
    register return short signed sizeof static struct switch template this throw true try typename union unsigned using
    virtual void volatile while xor""".split())


# The member of `Field` in C++ that a word sets: to the number behind it, or to true.
LIMITS = {"from": "least", "to": "most", "max": "mostItems"}
FLAGS = {"needed": "isNeeded", "shown": "isShown", "own": "isOwn", "rises": "isRising"}

# The types that forms name with `number`, by their names.
numbers = {}


@dataclass
class Field:
    name: str
    type: str
    is_others: bool = False
    words: list = field(default_factory=list)
    default: str = ""
    comment: str = ""
    # Read by the kitchen, which draws the pictures among them.
    files: list = field(default_factory=list)
    # All that is said of it, as members of `Field` in C++; a list is one there, too.
    members: dict = field(default_factory=dict)


@dataclass
class Record:
    name: str
    comment: str
    form: str
    table: str = ""
    fields: list = field(default_factory=list)
    steps: str = ""
    may_be_empty: bool = False
    is_for_servers: bool = False


def row_name(table):
    parts = table.removeprefix("TB_").split("_")
    return "".join(part[0].upper() + part[1:] for part in parts) + "Row"


def identifier(name):
    return name + "_" if name in KEYWORDS else name


def cpp_type(text):
    """The C++ type of a type as forms write it."""
    if text.endswith("?"):
        return f"std::optional<{cpp_type(text[:-1])}>"
    if text.startswith("["):
        return f"std::vector<{cpp_type(text[1:-1])}>"
    if text.startswith("{"):
        key, value = text[1:-1].split(":", 1)
        return f"std::map<{cpp_type(key.strip())}, {cpp_type(value.strip())}>"
    return numbers[text].type if text in numbers else PLAIN.get(text, text)


def read_marks(marks, where, choices=()):
    """`from 0 to 5 needed shown`, behind a field's type or a number's, as members of `Field` in C++. `choices` are the
    words of the record's first field."""
    members = {}
    words = iter(marks.split())
    for word in words:
        if word in LIMITS:
            members[LIMITS[word]] = next(words)
        elif word in FLAGS:
            members[FLAGS[word]] = "true"
        elif word == "exactly":
            members["leastItems"] = members["mostItems"] = next(words)
        elif word == "if":
            # Numbers are compared with numbers.
            choice = next(words)
            members["onlyIf"] = f'"{dict(choices).get(choice, choice)}"'
        elif word == "for" and next(words) == "servers":
            members["isForServers"] = "true"
        else:
            sys.exit(f"{where}: expected from, to, max, exactly, needed, shown, own, rises, if or for servers, but found {word}")
    return members


def read_field(line, where, choices):
    line, _, comment = line.partition("#")
    line, _, targets = line.partition("->")
    match = re.fullmatch(r"(\* )?\s*(\w+)\s+([\[{][^=(]*[\]}]\??|\S+)(.*)", line.strip())
    if not match:
        sys.exit(f"{where}: expected a field and its type")
    others, name, type_, rest = match.groups()
    marks, default, words = re.fullmatch(r"([^=(]*)(?:=\s*(.*?))?\s*(?:\((\w+=-?\d[^()]*)\))?", rest).groups("")
    result = Field(name, cpp_type(type_), bool(others), re.findall(r"(\w+)=(-?\d+)", words), default, comment.strip())
    members = result.members
    for number in (numbers[word] for word in re.findall(r"\w+", type_) if word in numbers):
        members |= number.members
    members |= read_marks(marks, where, choices)
    if result.words:
        members["words"] = [f'{{"{word}", {number}}}' for word, number in result.words]
        if words.endswith("..."):
            members["hasOtherNumbers"] = "true"
    elif result.type in NUMBERS:
        # A row may leave out only what is right without it.
        if not float(members.get("least", "-inf")) <= float(default or 0) <= float(members.get("most", "inf")):
            members["isNeeded"] = "true"
    for target in filter(None, (part.strip() for part in targets.split(","))):
        if target == "movement":
            members["isMovement"] = "true"
        elif target.startswith("file "):
            result.files.append(target.removeprefix("file "))
            members["files"] = [f'"{file}"' for file in result.files]
        else:
            members.setdefault("tables", []).append(f'"{target}"')
    # What has a least value is a number, and an id that was pasted into it has eight digits.
    if result.type == "int" and "least" in members and "tables" not in members:
        members.setdefault("most", "10000000")
    return result


def read_steps(words, where):
    """The numbering of a table's rows as a `Steps` of C++."""
    match = re.fullmatch(r"steps (\w+)(?: from (\d+))?(?: to (\d+))?(?: each (\w+))?", " ".join(words))
    if words and not match:
        sys.exit(f"{where}: expected steps FIELD from N, but found {' '.join(words)}")
    return '{{"{}", {}, {}, "{}"}}'.format(*(group or default for group, default in zip(match.groups(), ("", "-1", "0", "")))) if match else ""


def read_forms(files):
    records = {}
    for file in files:
        current = None
        for number, line in enumerate(file.read_text().splitlines(), 1):
            where = f"{file}:{number}"
            if not line.strip() or line.startswith("#"):
                continue
            if line[0] != " ":
                head, _, comment = line.partition("#")
                is_for_servers = " for servers" in head
                may_be_empty = " may be empty" in head
                head = head.replace(" for servers", "").replace(" may be empty", "")
                if head.startswith("number "):
                    _, name, type_, *limits = head.split()
                    members = {"unit": f'"{name}"'} | read_marks(" ".join(limits), where)
                    numbers[name] = Field(name, cpp_type(type_), members=members)
                    continue
                kind, name, *steps = head.split()
                is_table = kind == "table"
                current = Record(row_name(name) if is_table else name, comment.strip(), file.stem,
                                 name if is_table else "")
                if current.name in records:
                    sys.exit(f"{where}: {name} stands twice")
                current.steps = read_steps(steps, where)
                current.may_be_empty = may_be_empty
                current.is_for_servers = is_for_servers
                records[current.name] = current
            elif line.split()[0] == "like":
                other = line.split()[1]
                current.fields += records[row_name(other)].fields
            else:
                field = read_field(line, where, current.fields[0].words if current.fields else ())
                item = re.fullmatch(r"std::vector<(\w+)>", field.type)
                if item and item[1] in records and records[item[1]].fields[0].type in records:
                    field.members["itemsBeginWithGroup"] = "true"
                current.fields.append(field)
    return records


def in_order(records):
    """Every record behind those that it holds."""
    done = {}

    def place(record):
        for used in record.fields:
            for name in re.findall(r"\w+", used.type):
                if name in records and name not in done and name != record.name:
                    place(records[name])
        done[record.name] = record

    for record in records.values():
        if record.name not in done:
            place(record)
    return done.values()


def member(field):
    default = field.default or ("0" if field.type in NUMBERS else "false" if field.type == "bool" else "")
    lines = [f"    /// {field.comment}"] if field.comment else []
    if field.words:
        # Numbers that compare with plain ones, under names of their own.
        type_name = field.name[0].upper() + field.name[1:] + "Is"
        words = ", ".join(f"{identifier(word)} = {number}" for word, number in field.words)
        lines.append(f"    struct {type_name} {{ enum : int {{ {words} }}; }};")
    lines.append(f"    {field.type} {identifier(field.name)}" + (f" = {default};" if default else ";"))
    return lines


def rows_header(records):
    lines = ["// Made from the forms in src/tables/forms.", "#pragma once", "",
             "#include <map>", "#include <optional>", "", '#include "engine/base/Geometry.h"',
             '#include "src/tables/DropName.h"', '#include "src/tables/Encodings.h"', '#include "src/tables/Table.h"', "",
             "namespace game {", ""]
    for record in in_order(records):
        if record.comment:
            lines.append(f"/// {record.comment[0].upper() + record.comment[1:]}.")
        lines.append(f"struct {record.name} {{")
        for field in record.fields:
            lines += member(field)
        lines += ["};", "template <>", f"const Form& formOf<{record.name}>();", ""]
    tables = [record for record in records.values() if record.table]
    lines += ["/// All tables under their names.", "class AllTables {", "public:", "    AllTables();", "    ~AllTables();", ""]
    for record in tables:
        key = "std::string_view" if record.fields[0].type == "std::string" else "int"
        lines.append(f'    Table<{record.name}, {key}> {record.table}{{"{record.table}"}};')
    names = ", ".join("&" + record.table for record in tables)
    lines += ["", f"    std::vector<AnyTable*> all() {{ return {{{names}}}; }}",
              f"    std::vector<const AnyTable*> all() const {{ return {{{names}}}; }}", "};", "", "}  // namespace game"]
    return lines


def form_source(records):
    lines = ["// Made from the forms in src/tables/forms.", '#include "src/tables/Form.h"', '#include "tables/Rows.h"', "",
             "namespace game {", ""]
    for record in records:
        lines += ["template <>", f"const Form& formOf<{record.name}>() {{", "    static const Form form = [] {",
                  "        std::vector<Field> fields;"]
        for field in record.fields:
            maker = "otherFields" if field.is_others else "field"
            lines.append(f'        fields.push_back({maker}<&{record.name}::{identifier(field.name)}>("{field.name}"));')
            members = field.members | ({"isForServers": "true"} if record.is_for_servers else {})
            for name, value in members.items():
                written = "{" + ", ".join(value) + "}" if isinstance(value, list) else value
                lines.append(f"        fields.back().{name} = {written};")
        ending = f", Steps{record.steps or '{}'}, {str(record.may_be_empty).lower()}" if record.table else ""
        lines += [f'        return Form("{record.table or record.name}", makeRecord<{record.name}>, std::move(fields)'
                  f'{ending});', "    }();", "    return form;", "}", ""]
    return lines + ["}  // namespace game"]


def write(file, lines):
    """Leaves an unchanged file alone, so that nothing is built again without need."""
    text = "\n".join(lines) + "\n"
    if not file.exists() or file.read_text() != text:
        file.write_text(text)


def main():
    output, *names = sys.argv[1:]
    output = pathlib.Path(output)
    output.mkdir(parents=True, exist_ok=True)
    forms = [pathlib.Path(name) for name in names]
    records = read_forms(forms)
    write(output / "Rows.h", rows_header(records))
    for form in forms:
        write(output / f"{form.stem}.cpp", form_source([r for r in records.values() if r.form == form.stem]))


if __name__ == "__main__":
    main()
