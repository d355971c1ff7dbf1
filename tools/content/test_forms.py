#!/usr/bin/env python3
"""Mistakes in a form are told with their line. What a sound form makes is tested in C++, by those who read it."""
import re
import sys
import tempfile
import unittest.mock
from pathlib import Path

sys.path += [str(Path(__file__).resolve().parents[2] / folder) for folder in ("tools/balance", "art/figures")]
import figure_files
import gear
import layout_form
import quests
import tables
from campaign import monsters, on_difficulty
from layout_form import LayoutForm
from mind_form import MindForm, read_heroes, read_monsters, read_pets
from rig_slips import check as check_rig
from rows import check_lines
from skill_form import ROOT, SkillForm, SourceError, declarations

HEAD = "[1_1_1] NotedSkill Skill1\n"
MISTAKES = [
    ("0 Sfx", 1, "a [heading] must come first"),
    ("[1_1] NotedSkill", 1, "no skill id"),
    ("[1_1_1] NotedSkil", 1, 'did you mean "NotedSkill"?'),
    ("[1_1_1] SkillConfig", 1, "unknown as a skill class"),
    ("[1_1_1] NotedSkill Skill1 Skill2", 1, '"Skill2" means nothing here'),
    (HEAD + HEAD, 2, "stands twice"),
    (HEAD + "[passive] NotedSkill", 2, "stands alone"),
    (HEAD + "duration=1", 2, "must be indented"),
    (HEAD + "  duraton=1", 2, 'did you mean "duration"?'),
    (HEAD + "extras reach=1\nextras reach=2", 3, "given twice"),
    (HEAD + "extras loop.anim=a", 2, "a field of SkillAnimationConfig"),
    (HEAD + "extras looks.1.visualId=1", 2, "the next is 0"),
    (HEAD + "1.5 Sfx", 2, "is no frame"),
    (HEAD + "0 Sound", 2, "a type of event"),
    (HEAD + '0 Sfx sfxPath="a', 2, "does not end"),
    (HEAD + "0 Sfx moveDistance=1", 2, "unknown as a field of this line"),
    (HEAD + "0 Sfx\n  Stun", 3, "nothing can be indented"),
    (HEAD + "0 Move moveEndFrame=1.5", 2, "not a whole number"),
    (HEAD + "0 Move moveDistance=nan", 2, "not a number"),
    (HEAD + "0 Move\n  moveBackward=yes", 3, "not true or false"),
    (HEAD + "0 Vfx offset=1", 2, "is no Vector2"),
    (HEAD + "0 Vfx coordinateOrigin=worldPosition", 2, 'did you mean "WorldPosition"?'),
    (HEAD + "0 Teleport side=2", 2, "a member of TeleportSide"),
    (HEAD + "0 Buff Attack radius=2", 2, '"radius" is unknown'),
    (HEAD + "0 Damage box 1,1", 2, "meleeDimension is missing"),
    (HEAD + "0 Damage box 1,1 2,2 waveCount=2", 2, '"waveCount" is unknown'),
    (HEAD + "0 Damage box 1,1 2,2\n  Stun knockbackLevel=1", 3, '"knockbackLevel" is unknown'),
    (HEAD + "0 Damage box 1,1 2,2\n  trajectory Cannon jumpHeight=1", 3, '"jumpHeight" is unknown'),
    (HEAD + "Knockbak", 2, 'did you mean "Knockback"?'),
    (HEAD + "0 Sound\n[1_1_2] NotedSkill\n0 Noise", 4, '"Noise"'),
]


class Mistakes(unittest.TestCase):
    def test_are_told_with_their_place(self):
        form = SkillForm([*declarations(), ROOT / "tests/unit/battle/skills/factory/noted_skill.h"])
        with tempfile.TemporaryDirectory() as folder:
            file = Path(folder) / "wrong.txt"
            for text, line, reason in MISTAKES:
                with self.subTest(text):
                    file.write_text(text)
                    with self.assertRaises(SourceError) as raised:
                        form.templates(file)
                    last = str(raised.exception).splitlines()[-1]
                    self.assertTrue(last.startswith(f"{file}:{line}: "), last)
                    self.assertIn(reason, last)


MIND = "[calm] style=bite near=1,2\nstyle bite reach=2\nCASTSKILL_$n cast$n for bite hasTargetInRangeX=$reach*2\n"
MONSTER = '[[monster]]\ngroup = 7\nai = "calm"\nskills = [[1, 1.0], [4, 1.0]]\n'
MIND_MISTAKES = [
    ("FORWARDS", "", "minds.txt:4", 'did you mean "FORWARD"?'),
    ("FORWARD rang=1,2", "", "minds.txt:4", 'did you mean "range"?'),
    ("FORWARD range=1", "", "minds.txt:4", "is a range"),
    ("FORWARD range=$far", "", "minds.txt:4", '"far" is unknown'),
    ("FORWARD\n  trigger DURATION", "", "minds.txt:5", "a member of ActionTriggerType"),
    ("FORWARD\n  trigger AFTER_ACTION actionId=cast2", "", "minds.txt:5", "an action of this mind"),
    ("TURN\nTURN\n  buff RESET_POINT actionId=TURN", "", "minds.txt:6", "several actions"),
    ("FLIER_FORWARD\n  flight controlPoint=0,0;1,1", "", "minds.txt:5", "four points"),
    ("with calm", "", "minds.txt:4", "contain itself"),
    ("[wild]\nwith calm without ROTATE", "", "minds.txt:5", "an action or style of calm"),
    ("", "mind = { nearr = 1 }", "monsters.toml:5", 'did you mean "near"?'),
    ("FORWARD range=$near", 'mind = { near = "close" }', "monsters.toml:5", "not a number"),
    ("", "cast.2 = { reach = 1 }", "monsters.toml:5", "has no skill 2"),
    ("", 'cast.1 = {}\ncast.4 = { style = "kick" }', "monsters.toml:6", "a style of calm"),
    ("", "flys = true", "monsters.toml:5", 'did you mean "flies"?'),
    ("", 'kind = "figther"', "monsters.toml:5", 'did you mean "fighter"?'),
    ("", "map = 7", "monsters.toml:5", "the map of a monster; there are 0, 1"),
    ("", "speed = ?", "monsters.toml", "Invalid value (at line 5"),
    ("", MONSTER.replace("calm", "clam"), "monsters.toml:7", "a temperament"),
    ("", MONSTER + "cast.1 = { reach = 1 }", "monsters.toml:5", "called calm_7 too"),
]


class Minds(unittest.TestCase):
    def make(self, more_lines, more_values):
        with tempfile.TemporaryDirectory() as folder:
            minds, monsters = Path(folder) / "minds.txt", Path(folder) / "monsters.toml"
            minds.write_text(MIND + more_lines)
            monsters.write_text(MONSTER + more_values)
            return MindForm([minds]).settings(read_monsters(monsters), [])["dic"]

    def test_mistakes_are_told_with_their_place(self):
        for lines, values, place, reason in MIND_MISTAKES:
            with self.subTest(lines + values):
                with self.assertRaises(SourceError) as raised:
                    self.make(lines, values)
                self.assertIn(f"{place}: ", str(raised.exception))
                self.assertIn(reason, str(raised.exception))

    def test_a_monster_of_the_game_says_all_that_the_tables_need(self):
        newt = MONSTER + 'name = "Newt"\nmap = 1\nkind = "swarm"\n'
        with tempfile.TemporaryDirectory() as folder:
            file = Path(folder) / "monsters.toml"
            for text, reason in [(newt, ":1: Newt has no speed"), (2 * (newt + "speed = 1\n"), ":10: Newt has this group and sub already")]:
                file.write_text(text)
                with self.assertRaisesRegex(SourceError, "monsters.toml" + reason):
                    monsters(file)

    def test_so_do_pets_and_heroes(self):
        brann = '[[hero]]\ngroup = 1\nsub = 1\nname = "Brann"\n'
        with tempfile.TemporaryDirectory() as folder:
            file = Path(folder) / "rows.toml"
            for which, read, text, reason in [("PETS", read_pets, '[rarity.RARE]\n[[pet]]\nname = "Ember"\nlowest = "RARE"\nskills = []\n', ":2: Ember has no group"),
                                              ("HEROES", read_heroes, brann, ":1: Brann has no skill"),
                                              ("HEROES", read_heroes, brann + '[[hero.skill]]\nname = "Whirl"\n', ":5: Whirl has no id")]:
                file.write_text(text)
                with self.subTest(reason), unittest.mock.patch(f"mind_form.{which}", file), self.assertRaisesRegex(SourceError, "rows.toml" + reason):
                    read()

    def test_rows_of_one_line_know_their_words(self):
        with tempfile.TemporaryDirectory() as folder:
            file = Path(folder) / "gates.toml"
            file.write_text("[gates]\nArena = {icon = 1}\nRaid = {}\nTower = {icon = 1, aftr = 2}\n[gates.Vault]\nicn = 1\n")
            with self.assertRaises(SourceError) as raised:
                check_lines(file, {"Arena": {"icon": 1}, "Raid": {}, "Tower": {"icon": 1, "aftr": 2}, "Vault": {"icn": 1}}, "icon", "after")
            self.assertEqual(str(raised.exception), f'{file}:3: Raid has no icon\n{file}:4: "aftr" is unknown as a word of Tower; did you mean "after"?\n'
                             f'{file}:5: "icn" is unknown as a word of Vault; did you mean "icon"?')

    def test_a_rig_knows_its_words_clips_and_materials(self):
        with tempfile.TemporaryDirectory() as folder:
            file = Path(folder) / "newt.rig.json"
            with unittest.mock.patch("figure_files.files", lambda files=figure_files.files(): files | {file.name: file}):
                for slip, reason in [('"sise": 2', 'did you mean "size"?'), ('"also": {"Skill1": "Strik"}', 'did you mean "Strike"?'),
                                     ('"colours": {"furr": "#000000"}', 'did you mean "fur"?'), ('"bones": {"tail": {"drg": 1}}', 'did you mean "drag"?')]:
                    file.write_text('{"id": [7, 1], "base": "hare",\n ' + slip + "}")
                    with self.subTest(slip), self.assertRaises(SourceError) as raised:
                        check_rig("newt")
                    self.assertIn(f"{file}:2: ", str(raised.exception))
                    self.assertIn(reason, str(raised.exception))

    def test_a_drawing_is_of_known_materials_and_absolute_paths(self):
        with tempfile.TemporaryDirectory() as folder:
            drawing, rig = Path(folder) / "newt.svg", Path(folder) / "newt.rig.json"
            rig.write_text('{"id": [7, 1], "base": "hare"}')
            with unittest.mock.patch("figure_files.files", lambda files=figure_files.files(): files | {drawing.name: drawing, rig.name: rig}):
                for path, reason in [('<path class="furr" d="M0,0 L9,9Z"/>', 'did you mean "fur"?'), ('<path class="fur" d="m0,0 c1,1 2,2 3,3z"/>', "not of c, m, z"),
                                     ('<path class="fur" d="M0,0 L9,9Z">', "mismatched tag")]:
                    drawing.write_text(f'<svg><g id="head" data-pivot="0 0">\n{path}</g></svg>')
                    with self.subTest(path), self.assertRaises(SourceError) as raised:
                        check_rig("newt")
                    self.assertIn(f"{drawing}:2: ", str(raised.exception))
                    self.assertIn(reason, str(raised.exception))

    def test_each_skill_gets_its_cast_and_order_gives_the_score(self):
        second, first, walk = self.make("FORWARD range=$near\n  trigger AFTER_ACTION actionId=cast1",
                                        "mind = { near = [3, 4] }\ncast.4 = { reach = 5 }")
        self.assertEqual([(a["actionName"], a["hasTargetInRangeX"]) for a in (first, second)], [(9, 4), (10, 10)])
        self.assertTrue(second["score"] > first["score"] > walk["score"])
        self.assertEqual((walk["mobType"], walk["range"], walk["trigger"][0]["actionId"]), ("calm_7", [3, 4], first["id"]))

    def test_a_difficulty_has_minds_and_skills_of_its_own(self):
        minds = self.make("[calm_HELL]\nwith calm\n", 'cast.4 = { from = "HELL" }')
        self.assertEqual([(mind["mobType"], mind["actionName"]) for mind in minds], [("calm_7", 9), ("calm_HELL_7", 10), ("calm_HELL_7", 9)])


NODE = "[Map1/Dungeon/Node3]\n"
STAGE = NODE + "stage\n"
LAYOUT_MISTAKES = [
    (NODE + "near 5 1001@9", 1, '"stage" must come first'),
    ("[Tower/Floor/Floor1]\nstage\nnear 5 1001@9", 1, "needs the level"),
    (2 * (STAGE + "near 5 1001@9\n"), 4, "laid out twice"),
    (NODE + 4 * "stage\nnear 5 1001@9\n", 8, "room for 3 stages"),
    (STAGE, 2, "nobody comes"),
    (STAGE + "nearby 5 1001@9", 3, 'did you mean "near"?'),
    (STAGE + "after soon 1001@9", 3, "is not a number"),
    (STAGE + "near 5", 3, "who comes is missing"),
    (STAGE + "near 5 1001", 3, "is not MONSTER*COUNT@X"),
    (STAGE + "near 5 1001_9@9", 3, "no monster 1001_9"),
    (STAGE + "near 5 2001@9", 3, "no stats on map 1"),
    (STAGE + "near 5 1001*3@29.5", 3, "outside its stage"),
    (STAGE + "near 5 1001@9 spawnIntervall=1", 3, 'did you mean "spawnInterval"?'),
    (STAGE + "near 5 1001@9 xAxisDensity=0", 3, "xAxisDensity below 1"),
    (NODE + "stage hunt 1005\nnear 5 1005@9\nafter 1 1001@9", 2, "must come in the last wave"),
    (NODE + "stage hunt 1005\nnear 5 1005@9\naside after 9 1001@9", 2, "before those aside"),
    (NODE + "stage duels\nnear 5 1001*2@9", 2, "one monster in each wave"),
]


class Layouts(unittest.TestCase):
    def make(self, text):
        with tempfile.TemporaryDirectory() as folder:
            file = Path(folder) / "road.txt"
            file.write_text(text)
            return LayoutForm().read([file])

    def test_mistakes_are_told_with_their_place(self):
        for text, line, reason in LAYOUT_MISTAKES:
            with self.subTest(text):
                with self.assertRaises(SourceError) as raised:
                    self.make(text)
                self.assertIn(f"road.txt:{line}: ", str(raised.exception))
                self.assertIn(reason, str(raised.exception))

    def test_a_difficulty_takes_the_nearest_layout_below_it(self):
        known = ["Node3", "Node3_HARD", "Node3_INSANE"]
        self.assertEqual([on_difficulty("Node3", name, known) for name in ("NORMAL", "HARD", "HELL", "INSANE")], ["Node3", "Node3_HARD", "Node3_HARD", "Node3_INSANE"])

    def test_the_tower_grows_by_a_layout_alone(self):
        layouts = layout_form.layouts()
        top = len(tables.floors()) + 1
        with unittest.mock.patch("layout_form.layouts", lambda: layouts | {f"MapConfig/Tower/Floor/Floor{top}": layouts["MapConfig/Tower/Floor/Floor1"]}):
            table = tables.tower_table()
        self.assertEqual(table["constants"]["0"]["highestFloorPlayable"], top)
        self.assertTrue(table["floors"][str(top)] and table[f"monsterFloor{top}"])

    def test_goals_count_what_comes(self):
        layout, = self.make(STAGE + "aside after 3 1002*2@9\nnear 5 1001*3@9\n  after 2 1003@9\nnear 5 1001@20\n"
                            "stage hunt 1002_2\nnear 5 1002_2@9\nnear 5 1002_2*2@9 1002@9").values()
        self.assertEqual([stage.goals for stage in layout.stages], [["KillAllEnemy.7"], ["KillEnemyOfSpecificId.1002_2_2.3"]])
        self.assertEqual([spawner.wave for spawner in layout.stages[0].spawners], [-1, 0, 0, 1])

    def test_who_is_hunted_may_come_first_where_all_must_fall(self):
        layout, = self.make(STAGE.rstrip() + " clear hunt 1003\nnear 5 1003@9\nnear 5 1001@20").values()
        self.assertEqual(layout.stages[0].goals, ["KillAllEnemy2", "KillEnemyOfSpecificId.1003_1_2.1"])


class Looks(unittest.TestCase):
    def test_mistakes_are_told_with_their_place(self):
        for kind, row, reason in [("RING", ["ring_frost", "RARE"], "a look of RING is"), ("WEAPON", ["greatsword_road", "RAER", "RARE", "Weapon_1"], 'did you mean "RARE"?'),
                                  ("WEAPON", ["greatsword_road", "RARE", "RARE"], "a model")]:
            with self.subTest(row), self.assertRaisesRegex(SourceError, r"gear.toml:\d+: .*" + re.escape(reason)):
                gear.check_look(kind, row)


class Goals(unittest.TestCase):
    def test_mistakes_are_told_with_their_place(self):
        daily = quests.GOALS["daily"]
        for slip, reason in [({"counts": "WIN_ANY_DUNGEN"}, 'did you mean "WIN_ANY_DUNGEON"?'), ({"id": daily["HARVEST"]["id"]}, "ROAD has the id of HARVEST")]:
            with self.subTest(slip), self.assertRaisesRegex(SourceError, r"quests.toml:\d+: .*" + re.escape(reason)):
                quests.rows(daily | {"ROAD": daily["ROAD"] | slip}, "QUEST", quests.DAILY, lambda *_: {})


if __name__ == "__main__":
    unittest.main()
