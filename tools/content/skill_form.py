#!/usr/bin/env python3
"""Makes a template with the verbose skill records from each file of content/skills (docs/fighters.md).

    skill_form.py FILE [SOURCE ..]     prints the template of one file; SOURCEs declare further skill classes
"""
import json
import re
import sys
from pathlib import Path

from cpp_records import Catalogue, Class
from forms import Filler, Line, compact, each_of, hinted, read_blocks, unknown
from job import ROOT, SourceError

HOME = ROOT / "content" / "skills"

# The two shapes of a melee blow: its type, and the fields that the two words after the shape's name stand for.
SHAPES = {
    "box": ("CastMeleeProjectile", "meleeRelativePositionToCharacter", "meleeDimension"),
    "sphere": ("CastMeleeSphereProjectile", "meleeRelativePositionToCharacter", "hitboxRadius"),
}
MELEE = [action for action, *_ in SHAPES.values()]
# Left at the record's 0, these would make their frame do nothing.
COUNTS = {"Jump": "jumpCount", "SpawnMonster": "spawnMonsterCount"}


def declarations():
    """The sources that declare skill data and skill classes."""
    engine = [ROOT / "engine" / name for name in ("core/math.h", "scene/tween.h", "render/battle_camera.h")]
    skills = [file for room in ("battle/skills", "fighters") for file in ROOT.glob(f"game/{room}/**/*.[hc]*")]
    return sorted([*engine, *skills, *ROOT.glob("game/battle/terms/*.h")])


class Entry:
    """The record of one line while it is put together: its own fields, and those of the records packed into it."""

    def __init__(self, fields, made):
        self.made = made
        self.targets = [(fields, made)]
        self.texts = []

    def add(self, fields, made):
        self.targets.append((fields, made))
        return made

    def pack(self, name, value):
        self.texts.append((name, value))

    def fill(self, filler, line):
        filler.share_out(line, self.targets)
        return self.made | {name: compact(value) for name, value in self.texts}


def holding(active=(), passive=()):
    lists = {"ActiveSkillEventFrameConfig": active, "PassiveSkillEventFrameConfig": passive}
    return {"components": {holder: {"skillConfigs": listed} for holder, listed in lists.items() if listed}}


class SkillForm:
    def __init__(self, sources):
        self.catalogue = Catalogue(sources)
        self.filler = Filler(self.catalogue)
        self.events, self.actions, self.triggers, self.modifiers = (
            self.named(name).members
            for name in ("EventType", "authored::ActionType", "authored::TriggerType", "authored::ModifierType"))
        self.buffs, self.target_modes, self.camera_effects, self.trajectories = (
            self.catalogue.kinds(self.named(name))
            for name in ("Buff", "BuffTargetModeInfoConfig", "CameraFx", "ITrajectoryConfig"))
        self.classes = {described.name: described for described in self.catalogue.family(self.named("Skill"))}

    def named(self, name):
        return self.catalogue.find(f"battle::{name}")

    def own_fields(self, record, *but, of_type=None):
        """Those that a line may set: no packed texts, nor what belongs to another type of frame or modifier."""
        return {name: f for name, f in self.catalogue.fields(record).items()
                if name not in but and not f.marked_with("Packs") and (not of_type or of_type in f.marked_members)}

    # ---- Files and skills

    def templates(self, file):
        """What a file becomes, by the paths below its own."""
        blocks = read_blocks(file)
        headings = [block.heading for block in blocks]
        for at, block in enumerate(blocks):
            if block.heading in headings[:at]:
                block.fail(f"[{block.heading}] stands twice in this file")
        if headings[:1] == ["heroes"]:
            return self.weapon_passives(blocks[0].words, blocks[1:])
        if headings[:1] == ["tiers"]:
            return self.ancients(blocks[0].words, blocks[1:])
        return {"": self.template(blocks)}

    def ancients(self, tiers, blocks):
        """Each skill becomes a template of its own for every tier."""
        numbered = {skill["skillStatsId"].split("_")[-1]: skill for skill in each_of(blocks, self.skill)}
        return {f"{number}/{number}_{tier}": holding(active=[skill]) for number, skill in numbered.items() for tier in tiers}

    def weapon_passives(self, heroes, blocks):
        """Each `[Name] NUMBER Class` becomes a template of its own for every hero."""
        def for_every_hero(head):
            name, number = head.heading, head.take("a skill's number")
            head.heading = f"0_0_{number}"
            skill = self.skill(head)
            return {f"{hero}/{name}": holding(passive=[skill | {"skillStatsId": f"{hero}_{number}"}]) for hero in heroes}
        return {path: template for made in each_of(blocks, for_every_hero) for path, template in made.items()}

    def template(self, blocks):
        headings = [block.heading for block in blocks]
        divide = headings.index("passive") if "passive" in headings else len(blocks)
        for divider in blocks[divide:divide + 1]:
            if divider.words or divider.values or divider.lines:
                divider.fail("[passive] stands alone, above the passive skills")
        skills = each_of(blocks[:divide] + blocks[divide + 1:], self.skill)
        return holding(active=skills[:divide], passive=skills[divide:])

    def skill(self, head):
        if not re.fullmatch(r"\d+_\d+_\d+", head.heading):
            head.fail(f'"{head.heading}" is no skill id such as 1001_1_1')
        skill_class = head.take_one_of(self.classes, "a skill class")
        made = {"skillStatsId": head.heading, "skillClassName": skill_class}
        made["animationName"] = head.take("a clip") if head.words else ""
        head.end(with_lines=True)
        fields = self.own_fields(self.named("SkillConfig"), *made, "eventFrameConfigs", "modifierConfigs", "extras")
        self.filler.share_out(head, [(fields, made)])
        made.setdefault("channelingDuration", made.get("duration", 0))

        extras = [line for line in head.lines if line.take_if(["extras"])]
        frames = [line for line in head.lines if line not in extras and re.match(r"[-.\d]", line.words[0])]
        modifiers = [line for line in head.lines if line not in extras + frames]
        made["eventFrameConfigs"] = [self.frame(line) for line in frames]
        made["modifierConfigs"] = [self.modifier(line) for line in modifiers]
        if extras:
            made["extras"] = compact(self.extras(extras, self.classes[skill_class]))
        return made

    def extras(self, lines, skill_class):
        together = Line(lines[0].place)
        for line in lines:
            line.end()
            together.absorb(line)
        records = [self.catalogue.nested(described, "Extras") for described in self.catalogue.ancestry(skill_class)]
        made = {}
        targets = [(self.catalogue.fields(record), made) for record in records if isinstance(record, Class)]
        if not targets:
            together.fail(f"{skill_class.name} reads no extras (it would say `using Extras = Record;`)")
        self.filler.share_out(together, targets)
        return made

    # ---- Frames

    def frame(self, line):
        number = line.take("a frame")
        if not number.isdigit():
            line.fail(f'"{number}" is no frame: frames are whole and count from 0')
        event = line.take_one_of(self.events, "a type of event")
        made = {"eventType": self.events[event], "frame": int(number)}
        if event == "Damage":
            return made | {"actionFrameConfig": self.action(line)}
        if event in COUNTS:
            line.suggest(COUNTS[event], "1")
        record = self.named("EventFrameConfig")
        entry = Entry(self.own_fields(record, of_type=event), made)
        for text in self.texts_of(record, event):
            self.pack(entry, text, line)
        line.end()
        return entry.fill(self.filler, line)

    def action(self, line):
        action = line.take_one_of([*SHAPES, *self.actions], "a shape or type of action")
        if action in SHAPES:
            action, *names = SHAPES[action]
            for name in names:
                line.set(name, line.take(name))
        line.end(with_lines=True)
        record = self.named("ActionFrameConfig")
        fields = self.own_fields(record, "actionType", "trajectoryConfigString", "hitboxModifiersConfig")
        entry = Entry(fields, {"actionType": self.actions[action]})
        texts = self.catalogue.fields(record)
        self.pack(entry, texts["hitboxConfigString"], line)
        if action not in MELEE:
            self.pack(entry, texts["rangerProjectileConfigString"], line)
            line.suggest("waveCount", "1")

        flights = [below for below in line.lines if below.take_if(["trajectory"])]
        if flights:
            entry.pack("trajectoryConfigString", [self.trajectory(below) for below in flights])
        if modifiers := [self.modifier(below) for below in line.lines if below not in flights]:
            entry.made["hitboxModifiersConfig"] = {"modifierConfigs": modifiers}
            line.suggest("shouldTriggerOnHitTarget", "true")
        return entry.fill(self.filler, line)

    def trajectory(self, line):
        types = self.named("ProjectileTrajectoryType").members
        kind = line.take_one_of(types, "a trajectory")
        line.end()
        settings = self.filler.record(line, self.trajectories.get(kind, self.named("ITrajectoryConfig")))
        return {"type": types[kind], "configString": compact(settings)}

    # ---- Modifiers

    def modifier(self, line):
        trigger = line.take_if(self.triggers, "OnHitTarget")
        if line.words and line.words[0] not in self.modifiers:
            line.fail(unknown(line.words[0], [*self.modifiers, *self.triggers, "extras", "trajectory"], "a modifier"))
        kind = line.take("a modifier")
        record = self.named("ModifierConfig")
        made = {"triggerType": self.triggers[trigger], "modifierType": self.modifiers[kind]}
        entry = Entry(self.own_fields(record, of_type=kind), made)
        fields = self.catalogue.fields(record)
        buff = next((name for name in self.buffs if name.lower() == kind.lower()), None)
        if buff:
            self.pack(entry, fields["configString"], line, buff)
        elif texts := self.texts_of(record, kind):
            self.pack(entry, texts[0], line, kind.removeprefix("CameraFx"))
        elif not self.own_fields(record, of_type=kind):
            self.pack(entry, fields["weaponPassiveSkillConfigString"], line)
        line.end()
        return entry.fill(self.filler, line)

    # ---- Packed records

    def texts_of(self, record, type_):
        return [f for f in self.catalogue.fields(record).values() if f.marked_with("Packs") and type_ in f.marked_members]

    def pack(self, entry, text, line, kind=None):
        """Lets the line set the fields of the record that `text` packs. Of a family, `kind` or its next word chooses."""
        record = self.catalogue.find(text.marked_with("Packs"), text.owner)
        if record.name == "Buff":
            value = {"buffConfig": self.buff(entry, line, kind or line.take_one_of(self.buffs, "a buff"))}
        elif record.name == "CameraFx":
            effect = self.camera_effects[kind or line.take_one_of(self.camera_effects, "a camera effect")]
            value = {"cameraFxConfig": hinted(effect, entry.add(self.own_fields(effect), {}), "Config")}
        else:
            value = entry.add(self.own_fields(record), {})
        entry.pack(text.name, value)

    def buff(self, entry, line, kind):
        mode = self.target_modes[line.take_if(self.target_modes, "Self")]
        targets = entry.add(self.own_fields(mode, "targetMode"), {"targetMode": mode.kind})
        made = {"type": kind, "buffTargetModeInfo": hinted(mode, targets)}
        return hinted(self.buffs[kind], entry.add(self.own_fields(self.buffs[kind], *made), made), "Config")


def write(folder):
    form = SkillForm(declarations())
    files = sorted(HOME.rglob("*.txt"))
    for file, templates in zip(files, each_of(files, form.templates)):
        for below, template in templates.items():
            to = (folder / "Skills" / file.relative_to(HOME).with_suffix("") / below).with_suffix(".template.json")
            to.parent.mkdir(parents=True, exist_ok=True)
            to.write_text(json.dumps(template, indent=1))


if __name__ == "__main__":
    if len(sys.argv) < 2:
        sys.exit(__doc__)
    form_file, *more = (Path(name).resolve() for name in sys.argv[1:])
    try:
        printed = SkillForm(declarations() + more).templates(form_file)
        print(json.dumps(printed.get("", printed), indent=1))
    except SourceError as error:
        sys.exit(str(error))
