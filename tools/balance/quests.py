"""The tables of daily quests and achievements, from quests.toml."""
from pathlib import Path

from tables import DUNGEONS, row_key
from campaign import NODES, level_at
from cpp_records import Catalogue
from forms import unknown
from job import ROOT, SourceError
from rows import check_lines, place_of_row, read_toml

FILE = Path(__file__).with_suffix(".toml")
GOALS = read_toml(FILE)
for sheet, more in {"daily": "boss feature drawn", "achievement": "boss with"}.items():
    check_lines(FILE, GOALS[sheet], "id counts goal reward icon", more)
BOSSES = {place["id"]: row_key(place["boss"], 1, level_at(place["id"], NODES)) for place in DUNGEONS["map"]}


def sources():
    """The headers whose MetricsList says what the game counts."""
    return [ROOT / "game" / "player_data" / "goals" / name for name in ("daily_quest_logic.h", "achievement_logic.h")]


COUNTED = Catalogue(sources())
DAILY, LIFETIME = (COUNTED.find(f"{space}::MetricsList").members for space in ("DailyQuest", "Achievement"))


def metrics(counted):
    return {str(number): {"id": number, "propertyGroup": number} for number in counted.values()}


def condition(name, row, counted):
    if row["counts"] not in counted:
        raise SourceError(f"{place_of_row(FILE, name)}: {unknown(row['counts'], counted, f'what {name} counts')}")
    cookies = ([BOSSES[row["boss"]]] if "boss" in row else []) + row.get("with", [])
    return f"group={counted[row['counts']]} cookies={';'.join(cookies)} gt={row['goal']} init=0 tags="


def rows(sheet, text, counted, more):
    for what in ("id", "icon"):
        owners = {}
        for name, row in sheet.items():
            owner = owners.setdefault(row[what], name)
            if owner != name:
                raise SourceError(f"{place_of_row(FILE, name)}: {name} has the {what} of {owner}")
    return {str(row["id"]): {
        "id": row["id"], "localizationName": f"{text}_{name}", "localizationDescription": f"{text}_{name}_DESC", "properties": [condition(name, row, counted)],
        "rewardType": row["reward"][0], "rewardValue": row["reward"][1], "order": order, **more(name, row),
    } for order, (name, row) in enumerate(sheet.items(), 1)}


def daily_table():
    return {
        "quests": rows(GOALS["daily"], "QUEST", DAILY, lambda _, row: {"enable": row.get("drawn", True), "feature": row.get("feature", ""), "deed": f"achievement_{row['icon']}"}),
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
