"""The tables of daily quests and achievements, from quests.toml."""
import tomllib
from pathlib import Path

from tables import DUNGEONS, row_key
from campaign import NODES, level_at

GOALS = tomllib.loads(Path(__file__).with_suffix(".toml").read_text())
BOSSES = {place["id"]: row_key(place["boss"], 1, level_at(place["id"], NODES)) for place in DUNGEONS["map"]}

# What the game counts, by the numbers under which it reports it.
DAILY = ["GAIN_GOLD", "WIN_ANY_DUNGEON", "UPGRADE_ANY_SKILL", "ENHANCE_ANY_EQUIPMENT", "KILL_ANY_MONSTER", "USE_SPECIFIC_SKILL", "KILL_ANY_BOSS", "DIE",
         "OBTAIN_ANY_EQUIPMENT", "WATCH_ANY_VIDEO", "SPEND_SOUL", "SPEND_CRYSTAL", "KILL_SPECIFIC_MONSTER", "SAVE_GAME", "ENTER_ARENA", "ENTER_RAID",
         "ENHANCE_ANY_PET", "SALVAGE_ANY_EQUIPMENT", "ENHANCE_ANY_MASTERY"]
LIFETIME = ["DEFEAT_BOSS", "UPGRADE_ANY_RUNE_OF_ANY_ACTIVE_SKILL_TO_HIGHEST_LEVEL", "DIE", "DISCOVER_A_MAP", "KILL_A_MIMIC",
            "UPGRADE_AN_EQUIPMENT_TO_HIGHEST_LEVEL", "KILL_A_MONSTER", "COMPLETE_A_MAP_WITH_ALL_3_STAR", "REACH_AN_ATTACK_POWER_LEVEL",
            "REACH_AN_ARMOR_LEVEL", "REACH_A_HP_LEVEL", "REACH_A_NUMBER_OF_SOUL", "WIN_ANY_TOWER_FLOOR", "REACH_A_MASTERY_LEVEL", "REFORGE_AN_EQUIPMENT",
            "CRAFT_AN_EQUIPMENT", "OBTAIN_AN_ITEM"]


def metrics(counted):
    return {str(number): {"id": number, "propertyGroup": number} for number, _ in enumerate(counted)}


def condition(row, counted):
    cookies = ([BOSSES[row["boss"]]] if "boss" in row else []) + row.get("with", [])
    return f"group={counted.index(row['counts'])} cookies={';'.join(cookies)} gt={row['goal']} init=0 tags="


def rows(sheet, text, counted, more):
    for what in ("id", "icon"):
        found = [row[what] for row in sheet.values()]
        if len(found) != len(set(found)):
            raise ValueError(f"quests.toml: two goals have one {what}")
    return {str(row["id"]): {
        "id": row["id"], "localizationName": f"{text}_{name}", "localizationDescription": f"{text}_{name}_DESC", "properties": [condition(row, counted)],
        "rewardType": row["reward"][0], "rewardValue": row["reward"][1], "order": order, **more(name, row),
    } for order, (name, row) in enumerate(sheet.items(), 1)}


def daily_table():
    return {
        "quests": rows(GOALS["daily"], "QUEST", DAILY, lambda _, row: {"enable": True, "feature": row.get("feature", ""), "deed": f"achievement_{row['icon']}"}),
        "masterQuests": {str(row["id"]): {
            "id": row["id"], "questCount": row["quests"], "rewardType": row["reward"][0], "rewardValue": row["reward"][1], "from": "", "to": "",
        } for row in GOALS["master"]},
        "metrics": metrics(DAILY),
    }


def achievement_table():
    return {
        "achievements": rows(GOALS["achievement"], "ACHIEVEMENT", LIFETIME, lambda name, row: {"name": name, "icon": f"achievement_{row['icon']}"}),
        "metrics": metrics(LIFETIME),
    }


TABLES = {"DailyQuestConfig": daily_table, "JsonAchievementConfig": achievement_table}
