#!/usr/bin/env python3
"""Makes the minds of all fighters from the temperaments in content/minds and their own values (docs/fighters.md).

    mind_form.py [KEY ..]     checks everything, and prints the records of these minds
    mind_form.py --of TEMPERAMENTS MONSTERS     prints the settings that two files of a test make
"""
import json
import re
import sys
from dataclasses import dataclass, field
from pathlib import Path

from campaign import DIFFICULTIES, difficulty_of, monster_files
from cpp_records import Catalogue
from forms import Filler, Line, Value, each_of, read_blocks, unknown
from job import ROOT, SourceError
from rows import BALANCE, DUNGEONS, read_rows, read_whole_rows

HOME = ROOT / "content" / "minds"
HEROES = BALANCE / "heroes.toml"
PETS = BALANCE / "pets.toml"
PET_SUB = 9

VARIABLE = re.compile(r"\$([a-z]+)(?:\*(-?[\d.]+))?")
ACTION_DEFAULTS = {"flagEnable": "ALL", "basicPoint": "100,100", "originalStartupTime": "0,0"}
# The lines below an action: the list that each joins, its record, and the field and enumeration of its second word.
PARTS = {
    "trigger": ("trigger", "ActionTriggerConfig", "type", "ActionTriggerType"),
    "awake": ("awakeConditions", "ConditionConfig", "type", "ConditionType"),
    "exit": ("exitConditionConfigs", "ConditionConfig", "type", "ConditionType"),
    "buff": ("buff", "AIBuffConfig", "buffName", "AIBuffName"),
    "flight": ("movement", "MovementInfo", None, None),
}
NO_CAST = "none"


def declarations():
    engine = [ROOT / "engine" / name for name in ("core/math.h", "scene/tween.h")]
    battle = ["ai/ai_terms.h", "ai/ai_config.h", "status/character_events.h", "terms/action_type.h", "terms/modifier_type.h"]
    return [*engine, *(ROOT / "game" / "battle" / name for name in battle)]


def sources():
    return [*sorted(HOME.rglob("*.*")), *monster_files(), HEROES, PETS, DUNGEONS, *declarations()]


# ---- Fighters

@dataclass
class Fighter:
    """One who gets a mind, with the `$` values of his own and of each of his skills."""
    place: str
    group: int
    sub: int = 1
    temperament: Value | None = None
    values: dict[str, Value] = field(default_factory=dict)
    skills: dict[int, dict[str, Value]] = field(default_factory=dict)       # by number, in the order of his slots


def written(value):
    if isinstance(value, list):
        return ",".join(map(written, value))
    return str(value).lower() if isinstance(value, bool) else str(value)


def fighters_of(rows, numbers_of):
    def values(given, where):
        if not isinstance(given, dict):
            raise SourceError(f"{where}: this must be a table such as {{ reach = 2 }}")
        return {key: Value(written(value), where) for key, value in given.items()}

    def fighter(row):
        entry = row.values
        made = Fighter(row.place(), entry["group"], entry.get("sub", 1), skills={n: {} for n in numbers_of(entry)})
        made.temperament = Value(entry["ai"], row.place("ai")) if "ai" in entry else None
        made.values = values(entry.get("mind", {}), row.place("mind"))
        for number, given in entry.get("cast", {}).items():
            where = row.place(f"cast.{number}")
            if not number.isdigit() or int(number) not in made.skills:
                raise SourceError(f"{where}: {made.group} has no skill {number}")
            made.skills[int(number)] = values(given, where)
        return made

    return each_of(rows, fighter)


def read_monsters(*files):
    return [monster for file in files for monster in fighters_of(read_rows(file, "monster"), lambda row: [skill[0] for skill in row["skills"]])]


def read_pets():
    pets = fighters_of(read_whole_rows(PETS, "pet"), lambda pet: range(1, len(pet["skills"]) + 1))
    for pet in pets:
        pet.sub = PET_SUB
        pet.temperament = pet.temperament or Value("pet", pet.place)
    return pets


def read_heroes():
    read_whole_rows(HEROES, "hero.skill")
    heroes = fighters_of(read_whole_rows(HEROES, "hero"), lambda hero: [skill["id"] for skill in hero["skill"]])
    return [hero for hero in heroes if hero.sub == 1]


# ---- Temperaments

def label_of(line):
    return line.words[1] if len(line.words) > 1 and line.words[1] != "for" else line.words[0]


def style_of(line):
    return line.words[-1] if line.words[-2:-1] == ["for"] else None


class Temperament:
    """A block with all that it takes over from others."""

    def __init__(self, block, blocks, within=()):
        self.name, self.place, self.head = block.heading, block.place, block.words
        self.values, self.styles, self.senses, self.actions = {}, {}, {}, []
        for line in block.lines:
            if line.words[0] == "with":
                self._take_over(line, blocks, (*within, self.name))
            elif line.words[0] not in ("style", "senses"):
                self.actions.append(line)
        self.values |= block.values
        for line in block.lines:
            if line.words == ["senses"]:
                self.senses |= line.values
            elif line.words[0] == "style" and len(line.words) == 2:
                self.styles[line.words[1]] = self.styles.get(line.words[1], {}) | line.values
            elif line.words[0] in ("style", "senses"):
                line.fail("write `style NAME name=value` or `senses name=value`")
        self.cast_styles = list(dict.fromkeys(filter(None, map(style_of, self.actions))))

    def _take_over(self, line, blocks, within):
        line = Line(line.place, words=line.words[1:], values=line.values, lines=line.lines)
        name = line.take_one_of(blocks, "a temperament")
        if name in within:
            line.fail(f"{name} would contain itself")
        if line.values:
            line.fail("values stand in the heading")
        base = Temperament(blocks[name], blocks, within)
        dropped = []
        if line.take_if(["without"]):
            known = [word for action in base.actions for word in (label_of(action), style_of(action)) if word]
            dropped = [line.take_one_of(known, f"an action or style of {name}") for _ in list(line.words)]
        line.end()
        self.actions += [action for action in base.actions if not {label_of(action), style_of(action)} & set(dropped)]
        self.values = base.values | self.values
        self.senses = base.senses | self.senses
        for style, values in base.styles.items():
            self.styles[style] = values | self.styles.get(style, {})

    def keys(self, fighter):
        patterns = [word for word in self.head if word not in ("heroes", "once", "part")] or [f"{self.name}_$group"]
        return [pattern.replace("$group", str(fighter.group)) for pattern in patterns]

    def sample(self):
        """A fighter with a skill of each style."""
        skills = {n: {"style": Value(style, self.place)} for n, style in enumerate(self.cast_styles, 1)}
        return Fighter(self.place, 1, skills=skills)


def filled_in(line, values):
    """A copy of the line with its `$` values put in. A value that is the fighter's as a whole keeps his place."""
    def put_in(text, place):
        def replace(found):
            if found[1] not in values:
                raise SourceError(f"{place}: {unknown(found[1], values, 'a $ value')}")
            value = values[found[1]]
            try:
                return f"{float(value.text) * float(found[2]):g}" if found[2] else value.text
            except ValueError:
                return value.fail(f'"{value.text}" is not a number')
        whole = VARIABLE.fullmatch(text)
        text = VARIABLE.sub(replace, text)
        return Value(text, values[whole[1]].place if whole else place)

    return Line(line.place, None, [put_in(word, line.place).text for word in line.words],
                {name: put_in(value.text, value.place) for name, value in line.values.items()},
                [filled_in(below, values) for below in line.lines])


def knows(temperament, skill):
    """Some skills are learnt only `from` a difficulty on."""
    first = skill.get("from")
    if first and first.text not in DIFFICULTIES:
        first.fail(unknown(first.text, DIFFICULTIES, "a difficulty"))
    return not first or difficulty_of(temperament.name) >= DIFFICULTIES.index(first.text)


def check_known(given, known):
    for name, value in given.items():
        if name not in known:
            value.fail(unknown(name, known, "a value of this mind"))


def action_lines(temperament, fighter):
    """The temperament's actions for this fighter: those `for` a style once for each such skill, the last skill first."""
    def fixed(**numbers):
        return {name: Value(str(number), fighter.place) for name, number in numbers.items()}

    common = temperament.values | fighter.values | fixed(group=fighter.group, sub=fighter.sub)
    casts = []
    for n, (number, own) in enumerate(fighter.skills.items(), 1):
        if not knows(temperament, own):
            continue
        style = own.get("style") or common.get("style") or Value(NO_CAST, fighter.place)
        if style.text not in (*temperament.cast_styles, NO_CAST):
            style.fail(unknown(style.text, [*temperament.cast_styles, NO_CAST], f"a style of {temperament.name}"))
        defaults = temperament.styles.get(style.text, {})
        check_known(own, ["style", "from", *defaults, *temperament.values])
        skill = fixed(n=n, skill=number, id=f"{fighter.group}_{fighter.sub}_{number}")
        casts.insert(0, (style.text, common | defaults | own | skill))

    lines = []
    for line in temperament.actions:
        if wanted := style_of(line):
            plain = Line(line.place, None, line.words[:-2], line.values, line.lines)
            lines += [filled_in(plain, values) for style, values in casts if style == wanted]
        else:
            lines.append(filled_in(line, common))
    return lines, filled_in(Line(temperament.place, values=temperament.senses), common)


class MindForm:
    def __init__(self, files):
        self.catalogue = Catalogue(declarations())
        self.filler = Filler(self.catalogue)
        blocks = {}
        for block in (block for file in files for block in read_blocks(file)):
            if blocks.setdefault(block.heading, block) is not block:
                block.fail(f"[{block.heading}] stands twice")
        self.temperaments = dict(zip(blocks, each_of(blocks.values(), lambda block: Temperament(block, blocks))))

    def named(self, name):
        return self.catalogue.find(f"battle::{name}")

    def settings(self, monsters, heroes):
        """All minds. A temperament that nobody has yet is checked too."""
        whole = [temperament for temperament in self.temperaments.values() if "part" not in temperament.head]
        each_of(whole, lambda temperament: self.mind(temperament, temperament.sample(), ""))
        minds = {}
        for made in each_of(self.pairs(monsters, heroes), lambda pair: (pair[1], self.keyed_minds(*pair))):
            for key, mind in made[1].items():
                if minds.setdefault(key, mind) != mind:
                    raise SourceError(f"{made[0].place}: another fighter's mind is called {key} too")
        return {"dic": [action for actions, _ in minds.values() for action in actions],
                "AdvanceConfigs": [senses for _, senses in minds.values()]}

    def pairs(self, monsters, heroes):
        def with_temperaments(monster):
            if not monster.temperament:
                raise SourceError(f"{monster.place}: ai is missing")
            if monster.temperament.text not in self.temperaments:
                monster.temperament.fail(unknown(monster.temperament.text, self.temperaments, "a temperament"))
            name = monster.temperament.text
            learnt = [self.temperaments[key] for key in (name, *(f"{name}_{difficulty}" for difficulty in DIFFICULTIES)) if key in self.temperaments]
            check_known(monster.values, learnt[0].values)
            return [(temperament, monster) for temperament in learnt]

        of_heroes = [t for t in self.temperaments.values() if "heroes" in t.head]
        each_of(heroes, lambda hero: check_known(hero.values, [name for t in of_heroes for name in t.values]))
        return [*(pair for pairs in each_of(monsters, with_temperaments) for pair in pairs), *((t, hero) for t in of_heroes for hero in heroes),
                *((t, t.sample()) for t in self.temperaments.values() if "once" in t.head)]

    def keyed_minds(self, temperament, fighter):
        return {key: self.mind(temperament, fighter, key) for key in temperament.keys(fighter)}

    def mind(self, temperament, fighter, key):
        lines, senses = action_lines(temperament, fighter)
        ids = {}
        for number, line in enumerate(lines, 1):
            ids.setdefault(label_of(line), []).append(number)
        actions = [self.action(line, number, len(lines), ids, key) for number, line in enumerate(lines, 1)]
        return actions, self.record(senses, "NewAIAdvanceConfig", {"mobType": key})

    def action(self, line, number, count, ids, key):
        kinds = self.named("ActionName").members
        kind = line.take_one_of([name for name in kinds if name != "FOLLOW_TARGET"], "a kind of action")
        line.words[:1] = []     # its label
        line.end(with_lines=True)
        for name, text in (ACTION_DEFAULTS | {"score": str(count - number + 1)}).items():
            line.suggest(name, text)
        made = self.record(line, "ActionConfig", {"actionName": kinds[kind], "mobType": key, "id": number})
        for below in line.lines:
            list_name, part = self.part(below, ids)
            made.setdefault(list_name, []).append(part)
        return made

    def part(self, line, ids):
        list_name, record, kind_field, enumeration = PARTS[line.take_one_of(PARTS, "a part of an action")]
        made = {}
        if kind_field:
            kinds = self.named(enumeration).members
            made[kind_field] = kinds[line.take_one_of(kinds, f"a member of {enumeration}")]
        line.end()
        if other := line.values.get("actionId"):
            line.values["actionId"] = other.part(str(self.id_of(other, ids)))
        made = self.record(line, record, made)
        if "controlPoint" in made and (not made["controlPoint"] or len(made["controlPoint"]) % 4):
            line.fail("a flight has four points for each of its curves")
        return list_name, made

    @staticmethod
    def id_of(label, ids):
        if label.text not in ids:
            label.fail(unknown(label.text, ids, "an action of this mind"))
        if len(ids[label.text]) > 1:
            label.fail(f'several actions are called "{label.text}": give them labels')
        return ids[label.text][0]

    def record(self, line, name, made):
        """`made` with the line's values, which can't be those that it has."""
        fields = {n: f for n, f in self.catalogue.fields(self.named(name)).items() if n not in made}
        self.filler.share_out(line, [(fields, made)])
        for given, value in line.values.items():
            if given in fields and fields[given].type == "std::vector<float>" and len(made[given]) != 2:
                value.fail(f'{given} is a range such as 1,2, not "{value.text}"')
        return made


def shipped():
    return MindForm(sorted(HOME.rglob("*.txt"))).settings(read_monsters(*monster_files()) + read_pets(), read_heroes())


def write(folder):
    (folder / "Settings").mkdir(parents=True)
    (folder / "Settings" / "AIEditorTools.json").write_text(json.dumps(shipped(), separators=(",", ":")))


def main(arguments):
    if arguments[:1] == ["--of"]:
        temperaments, monsters = (Path(name).resolve() for name in arguments[1:])
        print(json.dumps(MindForm([temperaments]).settings(read_monsters(monsters), [])))
        return
    records = [record for records in shipped().values() for record in records]
    keys = {record["mobType"] for record in records}
    for key in arguments:
        if key not in keys:
            raise SourceError(unknown(key, keys, "a mind"))
        print(*(json.dumps(record) for record in records if record["mobType"] == key), sep="\n")


if __name__ == "__main__":
    try:
        main(sys.argv[1:])
    except SourceError as error:
        sys.exit(str(error))
