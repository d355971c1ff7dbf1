"""The tables of equipment, from gear.toml.

Ids of random equipment, with R the rarity's number (0 to 5):
    1-6, 11-16, 21-26      what heroes start with
    100 + R, 110 + R, 120 + R      any gear, any armour, any accessory
    130, 131                       the raid's surest piece on Hard and on Insane
    130 + 10 * kind + 3 * G + tier what the vendor sells for crystals: a weapon (1), armour (2) or accessory (3) of one
                                   make, with G from 0, rare, to 2
    300 + 10 * kind + card         what the card shop sells: TREASURES in their order; a plain card, a pack's extra one, a fine one
    10000 + 100 * type + R         one type: 10004 is a legendary weapon, 15003 a rare ancient
    20000 + 10 * set + piece       a cosmetic set's weapon (0), armour (1), helmet (2) or wings (3)
    7777771 to 7777773             the tiers of what is reforged, of crafted gear and of crafted ancients
"""
import math
from bisect import bisect_left
from functools import partial

import ancients
from forms import each_of, unknown
from job import SourceError
from rows import place_of, read_toml
from tables import (DIFFICULTIES, DUNGEONS, HERE, HEROES, NODES, REFERENCE, between, fraction, neat, node_stages, power,
                    row_key, run_soul)
from campaign import DIFFICULTY_BLOCK, level_at, place_id

FILE = HERE / "gear.toml"
GEAR = read_toml(FILE)
TYPES, RARITIES = GEAR["type"], GEAR["rarity"]
BONUSES = {name: row for name, row in GEAR["bonus"].items() if name.isupper()}
TIERS = (1, 2, 3)
GROUPS = range(1, 6)
TYPE_NUMBERS = {name: 50 if name == "ANCIENT" else number for number, name in enumerate(TYPES)}
BASIC = list(TYPES)[:6]
MODELLED = BASIC[:3]                     # they are seen on the hero
SET_PIECES = {"COSMETIC_WEAPON": "Weapon", "COSMETIC_CHEST_ARMOR": "Armor", "COSMETIC_HELMET": "Helmet", "COSMETIC_WING": "Wing"}
GRAND = list(RARITIES)[list(RARITIES).index(GEAR["extras"]["from_rarity"]):]
ANCIENTS = [ancient["id"] for ancient in ancients.ANCIENTS]


def numbered(rows):
    return {str(number): {"id": number} | row for number, row in enumerate(rows, 1)}


def rates(weights, first=1):
    """["RARE=30", …] of a dict, ["1=70", …] of a list. What can't happen is left out."""
    pairs = weights.items() if isinstance(weights, dict) else enumerate(weights, first)
    return [f"{key}={percent}" for key, percent in pairs if percent]


def evenly(keys):
    """Whole percentages that make 100."""
    each, rest = divmod(100, len(keys))
    return {key: each + (place < rest) for place, key in enumerate(keys)}


# ---- Stats

def main_stat(kind, rarity, tier):
    """The middle of what a piece may be rolled with."""
    rules, level = GEAR["main_stat"], RARITIES[rarity]["levels"][tier - 1]
    share = between(rules["share_first"], rules["share_top"], level) * RARITIES[rarity].get("worth", 1)
    return REFERENCE[TYPES[kind]["stat"]] * power(level) * share * TYPES[kind]["part"]


def main_stats(kind):
    def row(rarity, tier):
        middle, spread = main_stat(kind, rarity, tier), GEAR["main_stat"]["spread"]
        least = max(1, round(middle * (1 - spread)))
        return {"grade": tier, "rarity": rarity, "min": least, "max": max(least + 1, round(middle * (1 + spread)))}
    return numbered(row(rarity, tier) for rarity in RARITIES for tier in TIERS)


def bonus_range(name, rarity, strength, reference=REFERENCE, share="most"):
    bonus, rules = BONUSES[name], RARITIES[rarity]
    best = bonus.get(share, bonus["most"])
    if "of" in bonus:
        most = max(2, round(strength * best * reference[bonus["of"]] * power(rules["levels"][1])))
        return [max(1, round(most * GEAR["bonus"]["worst_roll"])), most]
    most = strength * best * rules["bonus_strength"]
    return [fraction(most * GEAR["bonus"]["worst_roll"]), fraction(most)]


def bonus_sheets(kinds, quantities, strength=1.0):
    offered = [name for name in BONUSES if any(name in TYPES[kind]["bonus"] for kind in kinds)]
    once = REFERENCE | {"defence": REFERENCE["defence_once"]}
    ranges = ((rarity, name, bonus_range(name, rarity, strength), bonus_range(name, rarity, strength, once, "most_once")) for rarity in RARITIES for name in offered)
    return {
        "bonusStatsTypes": numbered({"equipmentType": kind, "statsType": "BONUS_" + name, "availability": True}
                                    for kind in kinds for name in TYPES[kind]["bonus"]),
        "bonusStatsQuantities": numbered({"rarity": rarity, "quantity": quantities.get(rarity, [0, 0])} for rarity in RARITIES),
        "bonusStatsValues": numbered({"rarity": rarity, "statsType": "BONUS_" + name, "value": span, "oldValue": old_span}
                                     for rarity, name, span, old_span in ranges),
    }


def extra_bonus_sheets(kinds):
    return bonus_sheets(kinds, GEAR["extras"]["bonus_stats"], GEAR["extras"]["bonus_strength"])


# ---- The skills of weapons

def skills_of(group):
    """A class that has no hero yet borrows the numbers of the first."""
    return next((hero for hero in HEROES["hero"] if hero["group"] == group), HEROES["hero"][0])["skill"]


def active_skill_sheets(group):
    rules, hero, skills = GEAR["weapon_skill"], row_key(group, 1), skills_of(group)
    chances = rates({skill["id"]: chance for skill, chance in zip(skills, rules["chances"])})

    def gift(skill, level):
        strikes = skill["power"] > 1
        return {"characterId": hero, "skillId": skill["id"], "skillLevel": level,
                "power": round(skill["power"] * rules["power_per_level"] * level, 2) if strikes else 0,
                "cooldownReduction": round(skill["cooldown"] * rules["cooldown_per_level"] * level, 1)}

    return {
        "weaponActiveSkills": numbered({
            "characterId": hero, "grade": tier, "rarity": rarity, "skillCounts": rates(row["skill_counts"], 0),
            "skillIds": chances, "skillLevels": rates(row["skill_levels"])} for rarity, row in RARITIES.items() for tier in TIERS),
        "weaponActiveSkillsStats": numbered(gift(skill, level) for skill in skills for level in range(1, rules["levels"] + 1)),
    }


def passive_skill_sheets(group):
    hero, passives, last = row_key(group, 1), GEAR["passive"], GEAR["weapon_skill"]["levels"]

    def at(level, value):
        return fraction(value[0] + (value[1] - value[0]) * (level - 1) / (last - 1)) if isinstance(value, list) else value

    return {
        "weaponPassiveSkillsStats": {row_key(number, level): {
            "characterId": hero, "name": name, "skillId": number, "skillLevel": level,
            "value": [f"{key}={at(level, value)}" for key, value in values.items() if key != "chance"],
        } for number, (name, values) in enumerate(passives.items(), 500) for level in range(1, last + 1)},
        "weaponPassiveSkills": numbered({
            "characterId": hero, "grade": tier, "rarity": rarity,
            "skillNames": rates({name: values.get("chance", 5) for name, values in passives.items()}),
            "skillLevelsBySkillNames": [f"{name}:{';'.join(rates(row['passive_levels']))}" for name in passives],
        } for rarity, row in RARITIES.items() for tier in TIERS),
        "weaponPassivSkillAvailability": numbered({"rarity": rarity, "rate": row["passive_chance"]} for rarity, row in RARITIES.items()),
    }


# ---- What a roll may give

def hero_table(group):
    def sockets(kind, rarity):
        tries, chance = RARITIES[rarity]["sockets"] if kind in BASIC else (0, 0)
        return {"equipmentType": kind, "rarity": rarity, "rateEachTryTime": chance, "tryCount": tries}

    return {
        "weaponMainStats": main_stats("WEAPON"), "helmetArmorMainStats": main_stats("HELMET"), "chestArmorMainStats": main_stats("CHEST_ARMOR"),
        "pantArmorMainStats": main_stats("PANT"), "accessoryMainStats": main_stats("RING"),
        "runeSlotAvailability": numbered(sockets(kind, rarity) for kind in [*BASIC, "ANCIENT"] for rarity in RARITIES),
    } | bonus_sheets(BASIC, {rarity: row["bonus_stats"] for rarity, row in RARITIES.items()}) | active_skill_sheets(group) | passive_skill_sheets(group)


def cosmetic_table():
    return {
        "weaponMainStats": main_stats("COSMETIC_WEAPON"), "helmetArmorMainStats": main_stats("COSMETIC_HELMET"),
        "chestArmorMainStats": main_stats("COSMETIC_CHEST_ARMOR"), "wingsMainStats": main_stats("COSMETIC_WING"),
    } | extra_bonus_sheets(SET_PIECES)


def ancient_table():
    # Sixteenths add up exactly; the three that are left over go to the first ancients.
    sixteenths = {number: 12.5 if place < 16 - len(ANCIENTS) else 6.25 for place, number in enumerate(ANCIENTS)}
    return {
        "ancientMainStats": main_stats("ANCIENT"),
        "activeSkills": numbered({"grade": tier, "rarity": rarity, "skillCounts": ["1=100"], "skillIds": rates(sixteenths), "skillLevels": [f"{tier}=100"]}
                                 for rarity in GRAND for tier in TIERS),
    } | extra_bonus_sheets(["ANCIENT"]) | ancients.skill_sheets()


# ---- Prices

def constants_table():
    price = GEAR["price"]
    pieces = [(f"{kind}_{3 * number + tier}", row, tier) for kind in TYPES for number, row in enumerate(RARITIES.values()) for tier in TIERS]

    def price_base(row, tier):
        steps = row["enhance_levels"]
        return neat(row["enhance_runs"] * run_soul(row["levels"][tier - 1]) / (steps * (steps + 1) / 2))

    def soul_per_point(kind):
        return fraction(price["soul_per_attack"] * main_stat("WEAPON", "COMMON", 1) / main_stat(kind, "COMMON", 1))

    return {
        "statEnhanceConstants": {key: {"constantA": 0, "enhancedScale": 2, "maxLevel": row["enhance_levels"]} for key, row, _ in pieces},
        "mainStatToSoulConstants": {kind: {"perStatToSoulConstant": soul_per_point(kind)} for kind in TYPES},
        "priceBases": {key: {"priceBase": price_base(row, tier)} for key, row, tier in pieces},
        "sellPriceConstants": {kind: {"sellPriceConstant": price["sell_divisor"]} for kind in TYPES},
        "propertyNames": {"BONUS_" + name: {"propertyName": bonus["member"]} for name, bonus in BONUSES.items()},
        "reforge": {rarity: {"maxReforge": row["reforges"]} for rarity, row in RARITIES.items()},
    }


# ---- Where it comes from

TREASURES = [("WEAPON", BASIC[:1], "equipment"), ("ARMOR", BASIC[1:4], "equipment"), ("ACCESSORY", BASIC[4:], "equipment"), ("ANCIENT", ["ANCIENT"], "ancient"),
             ("COSMETIC", list(SET_PIECES), "cosmetic"), ("COSMETIC_WEAPON", ["COSMETIC_WEAPON"], "cosmetic"), ("COSMETIC_WING", ["COSMETIC_WING"], "cosmetic")]


def card(kinds, rarity, name, category="equipment", tiers=GEAR["cards"]["tiers"]):
    """`rarity` may be a dict of percentages."""
    rarities = rarity if isinstance(rarity, dict) else {rarity: 100}
    return {"grades": rates(tiers), "rarities": rates(rarities), "types": rates(evenly(kinds)), "visualCategory": category, "localizeName": name}


def one_make(kind, rarity, tier):
    return 130 + 10 * kind + len(TIERS) * GRAND.index(rarity) + tier


def random_equipment_table():
    rules, rows = GEAR["cards"], {}
    for sheet, rarity in rules["starting"].items():
        for number, kind in zip(HEROES["start"][sheet]["gear"], ("WEAPON", "HELMET", "CHEST_ARMOR", "PANT", "AMULET", "RING")):
            if number:
                rows[number] = card([kind], rarity, f"GEAR_CARD_{kind}", tiers=[100])
    for first, name, kinds in ((100, "ANY", BASIC), (110, "ARMOR", BASIC[1:4]), (120, "ACCESSORY", BASIC[4:])):
        rows |= {first + number: card(kinds, rarity, f"GEAR_CARD_{name}") for number, rarity in enumerate(RARITIES)}
    rows |= {130 + number: card(BASIC, rarities, "GEAR_CARD_ANY") for number, rarities in enumerate(rules["spoils"])}
    for kind in TYPES:
        category = "equipment" if kind in BASIC else "ancient" if kind == "ANCIENT" else "cosmetic"
        rows |= {10000 + 100 * TYPE_NUMBERS[kind] + number: card([kind], rarity, f"GEAR_CARD_{kind}", category)
                 for number, rarity in enumerate(RARITIES) if kind in BASIC or rarity in GRAND}
    for kind, (name, kinds, _) in enumerate(TREASURES[:3], 1):
        rows |= {one_make(kind, rarity, tier): card(kinds, rarity, f"GEAR_CARD_{name}", tiers=[100 * (tier == each) for each in TIERS])
                 for rarity in GRAND for tier in TIERS}
    for outfit in GEAR["set"]:
        for piece, kind in enumerate(SET_PIECES):
            rows[20000 + 10 * outfit["id"] + piece] = card([kind], outfit["rarity"], text_key(piece_name(outfit, kind)), f"set{outfit['id']}", [0, 0, 100])
    for place, (name, kinds, category) in enumerate(TREASURES):
        luck, tiers = ("gear", GEAR["treasure"]["gear_tiers"]) if category == "equipment" else ("grand", rules["tiers"])
        for quality, rarities in enumerate(GEAR["treasure"][luck]):
            rows[300 + 10 * place + quality] = card(kinds, rarities, f"GEAR_CARD_{name}", category, tiers)
    rows[7777771] = card(BASIC, "LEGENDARY", "GEAR_CARD_ANY", tiers=rules["crafted_tiers"])
    rows[7777772] = card(BASIC, "LEGENDARY", "GEAR_CARD_ANY", tiers=rules["crafted_tiers"])
    rows[7777773] = card(["ANCIENT"], "LEGENDARY", "GEAR_CARD_ANCIENT", "ancient", rules["crafted_tiers"])
    first_come_last = sorted(rows, key=lambda number: number < 100)   # a search by type and rarity must not end at starting gear
    return {"equipments": {str(number): {"id": number} | rows[number] for number in first_come_last}}


def may_drop(stage):
    """How many of its monsters may leave a piece: those whom its goals ask for."""
    asked = 0
    for goal in stage.goals:
        name, *cookies = goal.split(".")
        if name == "KillAllEnemy":
            return stage.monsters
        if name == "KillEnemyOfSpecificId":
            asked += int(cookies[-1])
    return asked


def likely_pieces(monsters, chance, most):
    """Of one run, in which each monster draws until `most` pieces have dropped."""
    return sum(min(count, most) * math.comb(monsters, count) * chance ** count * (1 - chance) ** (monsters - count)
               for count in range(1, monsters + 1))


def drop_percentage(monsters, pieces, most):
    """The least with which so many pieces are likely."""
    return bisect_left(range(1000), pieces, key=lambda chance: likely_pieces(monsters, chance / 1000, most)) / 10


def dungeon_drop(dungeon_id, level, monsters, plenty, hoard=None):
    rules = GEAR["drops"]
    band = next(band for band in rules["bands"] if level <= band["until"])
    drop = {"rarities": band["rarities"], "tiers": band["tiers"], "types": rules["types"], "pieces": rules["pieces_a_run"] * plenty,
            "most": round(rules["most_a_run"] * plenty)}
    if dungeon_id < len(rules["first_map"]):
        drop |= rules["first_map"][dungeon_id]
    if hoard:
        drop |= {"pieces": monsters, "most": monsters} | hoard
    return {"dungeonId": dungeon_id, "maxDropCount": drop["most"], "grades": rates(drop["tiers"]),
            "rarities": rates(drop["rarities"]), "types": rates(drop["types"]),
            "dropPercentage": drop_percentage(monsters, drop["pieces"], drop["most"])}


def dungeon_drop_table():
    table = {}
    for number, difficulty in enumerate(DIFFICULTIES):
        sheet = table["dungeon_1_3_" + difficulty["name"]] = {}
        for place in DUNGEONS["map"]:
            for node, bonus in enumerate(place["bonus"], 1):
                level = level_at(place["id"], node)
                dungeon_id = number * DIFFICULTY_BLOCK + place_id(place["id"], node)
                monsters = sum(may_drop(stage) for stage in node_stages(place, node, difficulty))
                plenty = 1.5 if bonus == "Equipment" else 1
                hoard = GEAR["drops"]["hoards"][difficulty["name"]][place["id"] - 1] if node == NODES else None
                sheet[str(dungeon_id)] = dungeon_drop(dungeon_id, level + difficulty["levels_above"], monsters, plenty, hoard)
    tutorial = DUNGEONS["tutorial"]["id"]
    table["dungeon_1_3_NORMAL"][str(tutorial)] = dungeon_drop(tutorial, 1, 1, 0)
    return table


# ---- Looks

def each_hero(pattern):
    return {f"character{group}1": pattern.format(group=group) for group in GROUPS}


MODELS = each_hero("Characters/Group_{group}/1")
MODEL_KEYS = [f"visual{rank}Path" for rank in ("Common", "UnCommon", "Magic", "Rare", "Legendary", "Ultimate")]


def text_key(name):
    return "GEAR_" + name.upper()


def piece_name(outfit, kind):
    return f"{outfit['name']}_{SET_PIECES[kind]}".lower()


def names_of(name, model):
    """What each hero calls a look. Wings, and what has no model, are the same for all."""
    own = GEAR["wardrobes"] if model and not model.startswith("Wing") else {}
    return each_hero(name) | {f"character{group}1": f"{figure}_{model}".lower() for group, figure in own.items()}


def look(kind, number, name, lowest, highest, model=None, categories=()):
    names = names_of(name, model)
    row = {"equipmentType": kind, "visualId": number, "visualCategory": list(categories), "minRarity": lowest, "maxRarity": highest,
           "localizeName": {hero: text_key(own) for hero, own in names.items()}, "icon": names}
    return row | ({"visualFolderParent": MODELS} | dict.fromkeys(MODEL_KEYS, model) if model else {})


def check_look(kind, row):
    place = place_of(FILE, f'"{row[0]}"')
    words = ["a name", "its lowest rarity", "its highest"] + ["a model"] * (kind in MODELLED)
    if len(row) != len(words):
        raise SourceError(f"{place}: a look of {kind} is {', '.join(words)}")
    for rarity in row[1:3]:
        if rarity not in RARITIES:
            raise SourceError(f"{place}: {unknown(rarity, RARITIES, 'a rarity')}")


def looks_of(kind):
    if kind in BASIC:
        each_of(GEAR["looks"][kind], partial(check_look, kind))
        return [look(kind, number, *row) for number, row in enumerate(GEAR["looks"][kind], 1)]
    if kind == "ANCIENT":
        return [look(kind, number, f"ancient_{number}", GRAND[0], GRAND[-1], categories=[f"ancient_{number}"]) for number in ANCIENTS]
    return [look(kind, outfit["id"], piece_name(outfit, kind), outfit["rarity"], outfit["rarity"], f"{SET_PIECES[kind]}_{outfit['name']}",
                 ["cosmetic", f"set{outfit['id']}"]) for outfit in GEAR["set"]]


def visual_table():
    def sheet_name(kind):
        first, *rest = kind.lower().split("_")
        return first + "".join(word.title() for word in rest) + "Availables"

    table = {"defaults": {kind: {"visualFolderParent": MODELS, "path": GEAR["looks"][kind][0][3]} for kind in MODELLED}}
    table |= {sheet_name(kind): {str(row["visualId"]): row for row in looks_of(kind)} for kind in TYPES}
    table["sets"] = {str(outfit["id"]): {
        "id": outfit["id"], **dict.fromkeys(("weaponVisualId", "helmetVisualId", "chestArmorVisualId", "wingVisualId"), outfit["id"]),
        "localizeName": text_key("set_" + outfit["name"]), "rarity": outfit["rarity"], "icon": names_of(f"{outfit['name']}_set".lower(), f"Set_{outfit['name']}"),
    } for outfit in GEAR["set"]}
    return table


TABLES = {
    "JsonEquipmentDropConfig": partial(hero_table, 1), **{f"EquipmentGenerationConfigChar{group}": partial(hero_table, group) for group in GROUPS[1:]},
    "JsonCosmeticEquipmentDropConfig": cosmetic_table, "AncientEquipmentConfig": ancient_table, "EquipmentConfig": constants_table,
    "JsonRandomEquipmentConfig": random_equipment_table, "JsonDungeonDropConfig": dungeon_drop_table, "EquipmentVisualConfig": visual_table,
}
