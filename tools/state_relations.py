"""Writes data/TB_role_state_relation.txt: whether one state of a role may follow another.

The rules below say for each state which may follow by themselves and by force ("both"), only by themselves
("ordinary") or only by force ("forced"). Every other change is refused. HIT stands for the six states of a
struck role.
"""

import pathlib

STATES = """stand die bounce lay climbup run runstop hitstop wakeup behit behitfell behitfly behitfloat skill fun victory
    show behitfall behitrecline""".split()
HIT = "behit behitfell behitfly behitfloat behitfall behitrecline"

RULES = {
    "stand": {"both": f"stand die run wakeup skill fun victory show {HIT}", "forced": "lay"},
    "run": {"both": f"stand run runstop die skill fun wakeup show victory {HIT}"},
    "runstop hitstop": {"both": f"stand run die skill fun wakeup {HIT}"},
    "fun": {"both": f"stand run die skill fun wakeup {HIT}"},
    # Letting go of the stick asks for "stand" by force: that must not cut a skill short.
    "skill": {"both": f"skill die {HIT}", "ordinary": "hitstop stand"},
    "behit": {"both": f"die {HIT}", "ordinary": "stand"},
    "behitfell behitfly behitfloat": {"both": f"die {HIT}", "ordinary": "bounce"},
    "behitfall behitrecline": {"both": f"die {HIT}", "ordinary": "lay"},
    "bounce": {"both": f"die {HIT}", "ordinary": "lay"},
    "lay": {"both": f"die {HIT}", "ordinary": "climbup"},
    "climbup": {"both": f"die {HIT}", "ordinary": "stand"},
    "wakeup show": {"both": f"die {HIT}", "ordinary": "stand"},
    "victory die": {},
}
FIRST_ID = 24010001


def main():
    lines = ["# Which state of a role may follow which. Made by tools/state_relations.py: change the rules there.",
             "id       | state        | aim_state    | change_valid | force_change_valid"]
    row_id = FIRST_ID
    for state in STATES:
        rules = next(rules for names, rules in RULES.items() if state in names.split())
        kinds = {kind: names.split() for kind, names in rules.items()}
        for aim in STATES:
            ordinary = aim in kinds.get("both", []) + kinds.get("ordinary", [])
            forced = aim in kinds.get("both", []) + kinds.get("forced", [])
            lines.append(f"{row_id} | {state:12} | {aim:12} | {int(ordinary)}            | {int(forced)}")
            row_id += 1
    file = pathlib.Path(__file__).parent.parent / "data" / "TB_role_state_relation.txt"
    file.write_text("\n".join(lines) + "\n")


main()
