"""The tables of the daily challenge, from challenge.toml, and the heroes who fight it."""
import math
import re
from functools import partial

import campaign
import gear
import layout_form
from rows import read_toml
from tables import BALANCE, HERE, HEROES, MONSTERS, REFERENCE, hero_table, monster_row, neat, power, row_key, run_soul, stage_rows, strength

RULES = read_toml(HERE / "challenge.toml")
HERO, DIFFICULTIES, ROUNDS = RULES["hero"], RULES["difficulty"], RULES["round"]
SOUL_LEVEL, RUNE_ROW = RULES["soul_level"], RULES["rune_row"]
WAY = re.compile(r"MapConfig/Daily/Round/(\d+)_(\d+)")
COURT = "MapConfig/Daily/Dungeon/Court"
RUNE_IDS = ("powerRuneLevel", "arcaneRuneLevel", "tacticRuneLevel")


# ---- Rounds

def ways():
    """The layouts of the rounds, by the ids of their samples: 302 is the third round's second way."""
    found = {path: WAY.fullmatch(path) for path in layout_form.layouts()}
    return {int(match[1]) * 100 + int(match[2]): path for path, match in found.items() if match}


def sample_rows(samples):
    return {str(sample): {"id": sample, "spawner": path, "stageId": sample} for sample, path in samples.items()}


def round_row(order, row, samples):
    buffs = row.get("buffs", [])
    return {
        "id": order, "enabled": True, "order": order, "samples": [sample for sample in samples if sample // 100 == order],
        **dict.fromkeys(("atkScale", "defScale", "hpScale"), row["strength"]),
        "delayChangeRound": RULES["seconds_to_choose" if buffs else "seconds_to_next"], "buffIds": buffs}


def dungeon_row(number, difficulty):
    return {
        "id": number, "difficulty": difficulty, "mapId": 1, "nodeOrder": number, "maxPotion": HERO["potions"], "keyRequire": 0,
        "cameraId": "Default", "movementInfluenceId": "Default", "terrainId": "Court", "terrainColliderId": "Arena", "stageCameraId": "Arena",
        "nodeSpawner": "Court", "stageIds": [], "powerSuggestion": neat(power_of(DIFFICULTIES[difficulty]["suits"]))}


def power_of(level):
    """What the game shows as the power of a usual hero of this level."""
    return math.sqrt(REFERENCE["attack"] * REFERENCE["health"]) * strength(level)


def buff_row(number, buff):
    amounts = list(buff["power"])
    if buff["type"] == "BLOODLUST":
        amounts[0] = neat(amounts[0] / 1000 * REFERENCE["health"] * power(HERO["level"]))
    return {"id": number, "type": buff["type"], "power": amounts, "icon": f"icon_challenge_{buff['name'].lower()}",
            "nameLocalize": f"CHALLENGE_BUFF_{buff['name']}", "descLocalize": f"CHALLENGE_BUFF_{buff['type']}_DESC"}


def challenge_table():
    samples, layouts = ways(), layout_form.layouts()
    stages = stage_rows(layouts[COURT].stages, 0)
    for sample, path in samples.items():
        stages |= stage_rows(layouts[path].stages, sample)
    limit = ["HeroDead", f"CountdownTimer_{RULES['seconds_to_lose']}"]
    return {
        "constants": {"0": {"enableResurrectionInDungeon": False, "highestDifficulty": list(DIFFICULTIES)[-1], "defaultStageId": 0,
                            "maxBuffOptions": RULES["buff_options"], "freeEntriesPerDay": RULES["free_entries"]}},
        "dungeons": {str(number): dungeon_row(number, difficulty) for number, difficulty in enumerate(DIFFICULTIES, 1)},
        "samples": sample_rows(samples),
        "rounds": {str(order): round_row(order, row, samples) for order, row in enumerate(ROUNDS, 1)},
        "stages": {key: row | {"losingConditions": limit} for key, row in stages.items()},
        "buffs": {str(number): buff_row(number, buff) for number, buff in enumerate(RULES["buff"], 1)},
        "entries": {entry: {"entry": int(entry), "cost": cost} for entry, cost in RULES["prices"].items()},
    }


def monster_table():
    spawned = {tuple(map(int, spawner.id.split("_"))) for path in [COURT, *ways().values()]
               for stage in layout_form.layouts()[path].stages for spawner in stage.spawners}
    rows = [ids for ids in sorted(spawned | campaign.summoned()) if ids[:2] in MONSTERS]
    return {f"monsters_{name}": {row_key(*ids): monster_row(MONSTERS[ids[:2]], ids[2], difficulty["match"], 1.0) for ids in rows}
            for name, difficulty in DIFFICULTIES.items()}


# ---- What a round pays: one of several amounts, or kinds, of one thing

def around(amount):
    """(percent, amount) of a small, a usual and a lucky draw, which make the amount on average."""
    return [(30, round(amount * .75)), (50, round(amount)), (20, round(amount * 1.375))]


def choices(row, difficulty):
    """(type, percent, value, quantity) of each."""
    if row.get("pays") == "gear":
        return [("RandomEquipment", percent, 100 + list(gear.RARITIES).index(rarity), 1) for rarity, percent in difficulty["gear"].items()] + \
            [("RandomRune", percent, int(kind), 1) for kind, percent in difficulty["runes"].items()]
    if "soul_runs" in row:
        return [("Soul", percent, round(soul, -1), 1) for percent, soul in around(row["soul_runs"] * run_soul(SOUL_LEVEL))]
    if "runes" in row:
        return [("RandomRune", 70, RUNE_ROW, row["runes"]), ("RandomRune", 30, RUNE_ROW, row["runes"] + 1)]
    return [("WarToken", percent, tokens, 1) for percent, tokens in around(row.get("tokens", difficulty["tokens"]))]


def reward_table():
    rewards = {}
    for place, (name, difficulty) in enumerate(DIFFICULTIES.items(), 1):
        for order, row in enumerate(ROUNDS, 1):
            for choice, (kind, rate, value, quantity) in enumerate(choices(row, difficulty)):
                number = place * 1000 + order * 10 + choice
                rewards[str(number)] = {"id": number, "difficulty": name, "roundOrder": order, "type": kind, "rate": rate, "value": value, "quantity": quantity}
    return {"rewards": rewards}


# ---- Who fights

def piece(kind, collect_id):
    rarity, tier = HERO["rarity"], HERO["tier"]
    definition = {
        "collectId": collect_id, "EquipmentType": gear.TYPE_NUMBERS[kind], "Tier": tier, "Rarity": list(gear.RARITIES).index(rarity),
        "MainStat": {"value": round(gear.main_stat(kind, rarity, tier)), "type": {"attack": 0, "defence": 1, "health": 2}[gear.TYPES[kind]["stat"]]},
        "visualId": next(number for number, look in enumerate(gear.GEAR["looks"][kind], 1) if rarity in look), "visualCategory": "equipment"}
    return {"collectID": collect_id, "configId": definition, "enhanceLevelSaved": HERO["enhanced"]}


def stored(rows):
    """A map as the cloud keeps it."""
    return {f"{key}_": row for key, row in rows.items()}


def levels(rows, name, value):
    return stored({row["skillId"]: {name: value} for row in rows.values()})


def preset(group):
    """A hero as the cloud would keep him."""
    heroes = hero_table()
    own = {sheet: {key: row for key, row in heroes[sheet].items() if key.startswith(f"{group}_1_")}
           for sheet in ("characterActiveSkillStats", "signatureSkillStats", "passiveSkillStats")}
    worn = {kind: number for number, kind in enumerate(gear.BASIC, 1)}
    return {
        "groupId": group, "subId": 1, "isUseNewExpFormula": True,
        "exp": heroes[f"level_{group}_1"][row_key(group, 1, HERO["level"])]["expNeededToReachLevel"],
        "inventoryData": {
            "equipmentCollectDatas": stored({number: piece(kind, number) for kind, number in worn.items()}),
            "boostItemCollectDatas": stored({"HpPotion": {"BoostItemType": 0, "quantity": HERO["potions"]}})},
        "_characterEquippedEquipmentData": {"equippedEquipmentData": stored(worn)},
        "characterSkillData": {}, "worldMapData": {},
        "pvePresetData": {"hasInited": True, "skillEquippedData": {
            "activeSkillRuneData": stored({row["skillId"]: dict.fromkeys(RUNE_IDS, HERO["rune_level"]) for row in own["characterActiveSkillStats"].values()}),
            "signatureSkillLevelDatas": levels(own["signatureSkillStats"], "level", HERO["move_level"]),
            "passiveSkillLevelDatas": levels(own["passiveSkillStats"], "level", HERO["passive_level"])}},
    }


TABLES = {
    "DailyChallengeConfig": challenge_table, "DailyChallengeMonsterConfig": monster_table, "DailyChallengeRewardConfig": reward_table,
    **{f"Presets/Challenge/Character{hero['group']}": partial(preset, hero["group"]) for hero in HEROES["hero"] if hero["sub"] == 1},
}
