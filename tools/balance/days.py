"""The login calendar, the star chests and the seven-day campaign, from days.toml."""
import gear
import runes
from campaign import NODES, level_at
from forms import unknown
from job import SourceError
from rows import check_lines, place_of_row, read_toml
from tables import DIFFICULTIES, DIFFICULTY_BLOCK, HERE, MAPS, neat, run_soul

FILE = HERE / "days.toml"
DAYS = read_toml(FILE)
for quests in DAYS["quests"].values():
    check_lines(FILE, quests, "counts gifts", "goal start")
CALENDAR, CAMPAIGN, METRICS = DAYS["calendar"], DAYS["campaign"], list(DAYS["metrics"])
FINAL_DAY = 9                                           # ids of the master quests: 91, 92 ..


def rank(level, better):
    """The number of the rarity that gear of this level has, legendary at most."""
    suits = [number for number, row in enumerate(gear.RARITIES.values()) if row["levels"][0] <= level]
    return min(suits[-1] + better, 4)


def reward(level, kind, amount, count=1):
    """(kind, value, quantity) as the tables write it."""
    if amount in ("level", "better"):
        return kind, rank(level, amount == "better") + (100 if kind == "RandomEquipment" else 0), count
    return kind, neat(amount * run_soul(level)) if kind == "Soul" else amount, count


# ---- The calendar

def login_table():
    def gift(day, first, last):
        kind, value, count = reward(first + (last - first) * (day - 1) / 27, *CALENDAR["gifts"][day - 1])
        return {"day": day, "rewardType": kind, "configId": value, "quantity": count}

    return {f"lv{first}": {str(day): gift(day, int(first), last) for day in range(1, 29)} for first, last in CALENDAR["brackets"].items()}


# ---- The star chests

def star_rune(difficulty, map_id):
    """The row of runes.toml that holds this one alone."""
    rules, maps_before = DAYS["star_runes"], difficulty * len(MAPS) + map_id - 1
    return runes.certain_row(rules["kinds"][maps_before % len(rules["kinds"])], rules["rarities"][difficulty][map_id - 1])


def star_chest_table():
    def chest(difficulty, map_id, place, stars, kind, amount, *count):
        if (difficulty, map_id) == (0, MAPS[0]):
            stars = DAYS["first_stars"].get(kind, stars)
        amount = star_rune(difficulty, map_id) if amount == "certain" else amount[difficulty] if isinstance(amount, list) else amount
        kind, value, quantity = reward(level_at(map_id, NODES) + DIFFICULTIES[difficulty]["levels_above"], kind, amount, *count)
        return {"id": difficulty * DIFFICULTY_BLOCK + (map_id - 1) * NODES + place, "mapId": map_id, "difficulty": DIFFICULTIES[difficulty]["name"],
                "requireStar": int(stars), "rewardType": kind, "value": value, "quantity": quantity}

    chests = [chest(difficulty, map_id, place, stars, *gift) for difficulty in range(len(DIFFICULTIES)) for map_id in MAPS
              for place, (stars, gift) in enumerate(DAYS["stars"].items())]
    return {"chests": {str(row["id"]): row for row in chests}}


# ---- The campaign

def quest(number, name, day, place, counts, goal, start, rewards, text, **figure):
    metric, *cookies = counts
    if metric not in METRICS:
        raise SourceError(f"{place_of_row(FILE, name)}: {unknown(metric, METRICS, f'what {name} counts')}")
    kinds, values, counts_of = zip(*rewards)
    return {
        "id": number, "day": day, "order": place, "enable": True, "name": name, "icon": f"icon_campaign_{DAYS['metrics'][metric]}",
        "localizationName": text, "localizationDesc": text, "rewardType": kinds, "rewardValue": values, "rewardQuantity": counts_of,
        "properties": [f"group={METRICS.index(metric)} cookies={';'.join(cookies)} gt={goal} init={start} tags="], **figure}


def day_quests():
    for day, quests in DAYS["quests"].items():
        level = CAMPAIGN["levels"][int(day) - 1]
        for place, (name, row) in enumerate(quests.items(), 1):
            yield quest(int(day) * 10 + place, name, int(day), place, row["counts"], row.get("goal", 1), row.get("start", 0),
                        [reward(level, *gift) for gift in row["gifts"]], f"CAMPAIGN_QUEST_{name}")


def master_quests():
    for place, (name, row) in enumerate(DAYS["final"].items(), 1):
        final = quest(FINAL_DAY * 10 + place, name, 0, place, ["CLAIM_ANY_QUEST"], CAMPAIGN["final_claims"], 0, [("RandomPet", row["card"], 1)],
                      "CAMPAIGN_FINAL_REWARD", offset=row["offset"], scale=row["scale"])
        yield final | {"localizationDesc": f"PET_{name}"}


def campaign_table():
    return {
        "constants": {"0": {"durationByDay": CAMPAIGN["duration"]}},
        "quests": {str(row["id"]): row for row in day_quests()},
        "masterQuests": {str(row["id"]): row for row in master_quests()},
        "metrics": {str(number): {"id": number, "propertyGroup": number, "lifetime": "EventTime"} for number in range(len(METRICS))},
    }


TABLES = {"DailyLoginConfig": login_table, "ScenarioStarChestConfig": star_chest_table, "CampaignConfig": campaign_table}
