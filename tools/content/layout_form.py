#!/usr/bin/env python3
"""Makes the layouts of content/dungeons into templates, and tells the tables what their stages hold (docs/fighters.md).

    layout_form.py [PATH ..]     checks everything and prints a line for each layout, or the templates of these
"""
import functools
import json
import re
import sys
from collections import defaultdict
from dataclasses import dataclass, field
from pathlib import Path

sys.path.append(str(Path(__file__).resolve().parents[2] / "art" / "places"))
import campaign  # noqa: E402
import stages as road  # noqa: E402
from cpp_records import Catalogue  # noqa: E402
from forms import Filler, Line, Value, each_of, plain, read_blocks, unknown  # noqa: E402
from job import ROOT, SourceError  # noqa: E402

HOME = ROOT / "content" / "dungeons"
RECORDS = ROOT / "game" / "dungeon" / "layout" / "inspectors.h"

CAMPAIGN = re.compile(r"Map(\d+)/Dungeon/Node(\d+)(?:_(HARD|HELL|INSANE))?")
FLOOR = re.compile(r"Tower/Floor/Floor(\d+)")
GROUP = re.compile(r"(\d+)(?:_(\d+))?(?:\*(\d+))?@([^,]+)(?:,(.+))?")
STARTS = {"near": ("WaitForDistance", "radius"), "after": ("WaitForSeconds", "waitTime")}
START_FIELDS = ("waitTimeAmplitude", "waitTimeDensity")
WAVE_DEFAULTS = {"spawnInterval": ".6", "xAxisAmplitude": "2.4", "xAxisDensity": "6"}
BESIDE_THE_WAVES = -1
HERO_X, FLYING_HEIGHT = 3, 1.5
PAST_THE_GATE = 2                       # where the next stage begins
MARGIN = 1                              # between a spawn and a gate or the road's end


@dataclass
class Spawner:
    """Some monsters of one kind at one place."""
    monster: dict
    id: str
    count: int
    position: list[float]
    wave: int
    start: dict
    main: dict
    watched: float                      # the x that `near` measures from


@dataclass
class Stage:
    spawners: list[Spawner] = field(default_factory=list)
    goals: list[str] = field(default_factory=list)
    seconds: int | None = None          # to lose; None: the usual limit

    @property
    def waves(self):
        return len({spawner.wave for spawner in self.spawners} - {BESIDE_THE_WAVES})

    @property
    def monsters(self):
        return sum(spawner.count for spawner in self.spawners)

    @property
    def kinds(self):
        """The kind of each monster."""
        return [spawner.monster["kind"] for spawner in self.spawners for _ in range(spawner.count)]


@dataclass
class Layout:
    line: Line
    dungeon_id: int
    level: int                          # of its monsters
    home: int | None                    # the map whose monsters may come; None: all
    hero_x: float
    gates: int                          # at least so many, for a field whose stages come from other layouts
    companions: list[float]             # where others begin who fight beside the hero
    stages: list[Stage] = field(default_factory=list)

    @property
    def path(self):
        return "MapConfig/" + self.line.heading


def number(line, name, type_, otherwise=None):
    value = line.values.get(name)
    return plain(type_, value) if value else otherwise


def number_list(line, name):
    value = line.values.get(name)
    return [Value(text, value.place) for text in value.text.split(",")] if value else []


def only_values(line, known):
    for name, value in line.values.items():
        if name not in known:
            value.fail(unknown(name, known, "a value of this line"))


def extent(heading, order, stages):
    """Where the x of a stage is 0 (at the gate behind the hero), and how far it goes."""
    if heading.startswith(road.ARENAS):
        return 0, road.ARENA[1] - road.IN_VIEW
    origin = road.gate(order - 1) if order > 1 else 0
    return origin, (road.gate(order) if order < stages else road.bounds(order)[1] - road.IN_VIEW) - origin


class LayoutForm:
    def __init__(self):
        catalogue = Catalogue([RECORDS])
        self.filler = Filler(catalogue)
        self.trigger_record = catalogue.find("TriggerInspector")
        self.monsters = campaign.monsters()

    def read(self, files):
        """The layouts by their resource paths."""
        layouts = {}
        for layout in each_of([block for file in files for block in read_blocks(file)], self.layout):
            if layouts.setdefault(layout.path, layout) is not layout:
                layout.line.fail(f"{layout.line.heading} is laid out twice")
        return layouts

    def layout(self, block):
        block.end(with_lines=True)
        node = CAMPAIGN.fullmatch(block.heading)
        place = node and (int(node[1]), int(node[2]))
        floor = FLOOR.fullmatch(block.heading)
        own_id = int(floor[1]) if floor else place and campaign.difficulty_of(block.heading) * campaign.DIFFICULTY_BLOCK + campaign.place_id(*place)
        layout = Layout(block, number(block, "dungeonId", "int", own_id),
                        number(block, "level", "int", place and campaign.level_at(*place)), int(node[1]) if node and not node[3] else None,
                        number(block, "heroPosition", "float", HERO_X), number(block, "gates", "int", 0),
                        [plain("float", value) for value in number_list(block, "companions")])
        only_values(block, ["dungeonId", "level", "heroPosition", "gates", "companions"])
        if layout.dungeon_id is None:
            block.fail("outside the campaign a layout needs its dungeonId")
        if layout.level is None:
            block.fail("outside the campaign a layout needs the level of its monsters")
        heads = [at for at, line in enumerate(block.lines) if line.words[0] == "stage"]
        if not heads or heads[0] != 0:
            block.fail('"stage" must come first')
        if len(heads) > road.MOST:
            block.lines[heads[road.MOST]].fail(f"a road has room for {road.MOST} stages")
        for order, (first, last) in enumerate(zip(heads, [*heads[1:], None]), 1):
            layout.stages.append(self.stage(layout, block.lines[first:last], extent(block.heading, order, len(heads))))
        return layout

    def stage(self, layout, lines, room):
        head, *waves = lines
        head.take("stage")
        stage = Stage(seconds=number(head, "seconds", "int"))
        only_values(head, ["seconds"])
        if stage.seconds is not None and stage.seconds <= 0:
            head.fail("a stage needs more than 0 seconds")
        for line in waves:
            wave = BESIDE_THE_WAVES if line.take_if(["aside"]) else stage.waves
            stage.spawners += self.spawners(layout, line, wave, room)
            for more in line.lines:
                stage.spawners += self.spawners(layout, more, wave, room)
                more.end()
        if not stage.spawners:
            head.fail("nobody comes in this stage")
        head.words = head.words or ["all"]
        while head.words:
            stage.goals.append(self.goal(layout, stage, head))
        head.end()
        return stage

    # ---- Waves

    def spawners(self, layout, line, wave, room):
        trigger, amount = STARTS[line.take_one_of(STARTS, "the start of a wave")]
        start = Line(line.place, values={name: line.values.pop(name) for name in START_FIELDS if name in line.values})
        start.set(amount, line.take("its number"))
        for name, text in WAVE_DEFAULTS.items():
            line.suggest(name, text)
        only_values(line, [*WAVE_DEFAULTS, *START_FIELDS])
        start, main = self.trigger(start, trigger), self.trigger(line, "SpawnOverTime")
        if min(start[amount], main["spawnInterval"], main["xAxisAmplitude"]) < 0 or main["xAxisDensity"] < 1:
            line.fail("no number of a wave is below 0, nor xAxisDensity below 1")
        made = []
        while line.words or not made:
            monster, id_, count, position = self.group(layout, line, main["xAxisAmplitude"] / 2, room)
            own = main | {"monsterId": id_, "spawnCount": count} | ({"xAxisAmplitude": 0} if count == 1 else {})
            made.append(Spawner(monster, id_, count, position, wave, start, own, made[0].watched if made else position[0]))
        return made

    def trigger(self, line, name):
        return self.filler.record(line, self.trigger_record) | {"triggerName": name}

    def group(self, layout, line, spread, room):
        word = line.take("who comes")
        found = GROUP.fullmatch(word) or line.fail(f'"{word}" is not MONSTER*COUNT@X or MONSTER*COUNT@X,Y')
        monster, id_ = self.monster(layout, line, int(found[1]), int(found[2] or 1))
        count, x = int(found[3] or 1), plain("float", Value(found[4], line.place))
        y = plain("float", Value(found[5], line.place)) if found[5] else FLYING_HEIGHT if monster.get("flies") else 0
        origin, length = room
        margin = MARGIN + (spread if count > 1 else 0)
        if count < 1:
            line.fail(f'"{word}" brings nobody')
        if not margin <= x <= length - margin:
            line.fail(f'"{word}" lies outside its stage: x goes from {margin:g} to {length - margin:g} here')
        return monster, id_, count, [origin + x, y]

    def monster(self, layout, line, group, sub):
        monster = self.monsters.get((group, sub)) or line.fail(f"there is no monster {group}_{sub}")
        if layout.home and monster["map"] not in (0, layout.home):
            line.fail(f"{monster['name']} has no stats on map {layout.home}")
        return monster, f"{group}_{sub}_{layout.level}"

    # ---- Goals: each ends its stage only when all of its monsters have come

    def goal(self, layout, stage, head):
        word = head.take_one_of(["all", "clear", "hunt", "duels"], "a goal")
        if word == "all":
            return f"KillAllEnemy.{stage.monsters}"
        if word == "clear":
            return "KillAllEnemy2"
        waits_for_all = "KillAllEnemy2" in stage.goals
        if not waits_for_all and any(spawner.wave == BESIDE_THE_WAVES for spawner in stage.spawners):
            head.fail(f"{word} could end the stage before those aside have come")
        return self.hunt(layout, stage, head, waits_for_all) if word == "hunt" else self.duels(layout, stage, head)

    def hunt(self, layout, stage, head, waits_for_all):
        word = head.take("whom to hunt")
        found = re.fullmatch(r"(\d+)(?:_(\d+))?", word) or head.fail(f'"{word}" is no monster')
        _, id_ = self.monster(layout, head, int(found[1]), int(found[2] or 1))
        hunted = [spawner for spawner in stage.spawners if spawner.id == id_]
        if not any(waits_for_all or spawner.wave == stage.waves - 1 for spawner in hunted):
            head.fail(f"{word} must come in the last wave, or the stage would end before it")
        return f"KillEnemyOfSpecificId.{id_}.{sum(spawner.count for spawner in hunted)}"

    @staticmethod
    def duels(layout, stage, head):
        """This goal counts kills of one moment as one, and those of earlier stages as one more."""
        if layout.stages or stage.monsters != stage.waves:
            head.fail("duels are for a first stage with one monster in each wave")
        return f"KillSpecificTypeOfEnemy.Normal.{stage.monsters}"


# ---- Templates

def stage_node(index, stage):
    """The node with its spawners, and the record that the game reads of them."""
    nodes, challenges = [], []
    for count, spawner in enumerate(stage.spawners):
        name = f"Spawner{count}"
        path = f"SpawnPos/stage{index}/{name}"
        start, main = spawner.start | {"spawnLocation": path + "/Watched"}, spawner.main | {"spawnLocation": path}
        nodes.append({"name": name, "position": spawner.position,
                      "components": {"TriggerComponent": {"wave": spawner.wave, "startTriggerInspector": start, "mainTriggerInspector": main}},
                      "children": [{"name": "Watched", "position": [spawner.watched - spawner.position[0], 0]}]})
        challenges.append({"wave": spawner.wave, "startTrigger": start, "mainTrigger": main})
    return {"name": f"stage{index}", "children": nodes}, {"challenges": challenges}


def template(layout):
    nodes, stages = zip(*(stage_node(index, stage) for index, stage in enumerate(layout.stages)))
    gates = range(1, max(len(stages), layout.gates + 1))
    party = [f"Companion{n}" for n, _ in enumerate(layout.companions, 1)]
    record, more = ("RaidConfigInspector", {"CompanionSpawnPositions": party}) if party else ("DungeonConfigInspector", {})
    return {
        "components": {record: more | {
            "dungeonId": layout.dungeon_id, "heroPosition": "Hero", "stages": stages,
            "gates": [{"gateId": n, "location": f"Gate{n}"} for n in gates],
            "stageActivators": [{"stageActivatorId": n, "location": f"Activator{n}"} for n in gates]}},
        "children": [{"name": "Hero", "position": [layout.hero_x, 0]},
                     *({"name": name, "position": [x, 0]} for name, x in zip(party, layout.companions)),
                     {"name": "SpawnPos", "children": nodes},
                     *({"name": f"Gate{n}", "position": [road.gate(n), 0]} for n in gates),
                     *({"name": f"Activator{n}", "position": [road.gate(n) + PAST_THE_GATE, 0]} for n in gates)],
    }


def sources():
    return [*sorted(HOME.rglob("*.txt")), *campaign.monster_files(), RECORDS]


def visitors():
    """The levels at which a monster comes to other maps than its own, by group and sub id."""
    levels = defaultdict(set)
    for layout in layouts().values():
        if CAMPAIGN.fullmatch(layout.line.heading):
            for spawner in (spawner for stage in layout.stages for spawner in stage.spawners):
                levels[spawner.monster["group"], spawner.monster.get("sub", 1)].add(layout.level)
    return levels


@functools.cache
def layouts():
    return LayoutForm().read(sorted(HOME.rglob("*.txt")))


def write(folder):
    for path, layout in layouts().items():
        file = folder / f"{path}.template.json"
        file.parent.mkdir(parents=True, exist_ok=True)
        file.write_text(json.dumps(template(layout), indent=1))


def main(wanted):
    for layout in layouts().values():
        if layout.line.heading in wanted:
            print(json.dumps(template(layout), indent=1))
        elif not wanted:
            print(layout.line.heading, *(f"| {stage.monsters} in {stage.waves} waves: {' '.join(stage.goals)}" for stage in layout.stages))


if __name__ == "__main__":
    try:
        main(sys.argv[1:])
    except SourceError as error:
        sys.exit(str(error))
