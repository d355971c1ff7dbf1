"""The tables of pets, from pets.toml.

Ids of random pets: 1 is any pet, 6 a fine one; 2 to 5 give one of the rarity with that number; pets.toml has those of
certain pets.
A look's id is ten times the pet's place in pets.toml, plus the number of its rarity: 12 is the magic Mudling.
"""
import gear
import runes
from gear import TIERS, numbered, rates
from rows import read_toml, read_whole_rows
from tables import HERE, REFERENCE, fraction, neat, power, row_key

RULES = read_toml(HERE / "pets.toml")
PETS = [row.values for row in read_whole_rows(HERE / "pets.toml", "pet")]
RARITIES = RULES["rarity"]
NUMBERS = {rarity: number for number, rarity in enumerate(gear.RARITIES)}
SUB = 9
MAIN_STATS = {"ATK": ("attack", "WEAPON"), "DEF": ("defence", "HELMET"), "HP": ("health", "RING")}
SHARES = ["ATK", "DEF", "HP", "EXP_BONUS", "SOUL_BONUS", "ITEM_BONUS", "BOSS_DMG", "PVP_DMG"]
OWN_BONUSES = ["DAMAGE_AGAINST_BOSS", "DAMAGE_PVP"]       # what helps the pet itself; the others do nothing unless they are shared


def basic_row(pet):
    return {"id": SUB, "groupId": pet["group"], "name": pet["name"], "skillCritDamage": 1.5, "clampPositionToGround": not pet.get("flies", False)}


def skill_rows(pet):
    return {row_key(pet["group"], SUB, number): {
        "groupId": pet["group"], "subId": SUB, "skillId": number, "scalePower": scale, "damageType": int("magic" in kind), "isActiveSkill": True,
        "cooldown": cooldown, "icon": f"icon_petSkill_{name}", "skillNameLocalize": f"PET_SKILL_{name.upper()}",
        "skillDescLocalize": f"PET_SKILL_{name.upper()}_DESC", "priority": number, "skillGroup": number,
    } for number, (name, scale, cooldown, *kind) in enumerate(pet["skills"], 1)}


def pet_table():
    of_gear, awakening = gear.constants_table(), runes.awaken_table()
    ranks = [str(3 * NUMBERS[rarity] + tier) for rarity in RARITIES for tier in TIERS]
    part = RULES["main_stat"]["prices"] / len(MAIN_STATS)       # the base price is paid once for each main stat
    per_point = of_gear["mainStatToSoulConstants"]
    return {
        "basic": {row_key(pet["group"], SUB): basic_row(pet) for pet in PETS},
        "skillStats": {key: row for pet in PETS for key, row in skill_rows(pet).items()},
        "statEnhanceConstants": {rank: of_gear["statEnhanceConstants"]["WEAPON_" + rank] for rank in ranks},
        "mainStatToSoulConstants": {"BONUS_" + stat: {
            "perStatToSoulConstant": fraction(per_point[kind]["perStatToSoulConstant"] * gear.TYPES[kind]["part"] * part)
        } for stat, (_, kind) in MAIN_STATS.items()},
        "priceBases": {rank: {"priceBase": neat(of_gear["priceBases"]["WEAPON_" + rank]["priceBase"] * part)} for rank in ranks},
        "sellPriceConstants": {"1": of_gear["sellPriceConstants"]["WEAPON"]},
        "awakenInfos": {rank: awakening["equipmentInfos"][rank] for rank in ranks},
        "awakenConstant": awakening["constant"],
    }


def visual_table():
    looks = [{
        "visualId": 10 * place + NUMBERS[rarity], "groupId": pet["group"], "subId": SUB, "rarity": rarity,
        "icon": "icon_pet_" + pet["name"].lower(), "localizeName": "PET_" + pet["name"].upper(),
        "visualFolderParent": f"Characters/Group_{pet['group']}/{SUB}/",
        "prefabPath": f"{pet['group']}_{SUB}_Prefab" if pet.get("figure") else "",
        "visualCategory": ["pet", pet["name"].lower()],
    } for place, pet in enumerate(PETS, 1) for rarity in RARITIES if NUMBERS[rarity] >= NUMBERS[pet["lowest"]]]
    return {"pets": {str(look["visualId"]): look for look in looks}}


def generation_table():
    def main_range(rarity, tier, stat):
        rules = RULES["main_stat"]
        middle = REFERENCE[MAIN_STATS[stat][0]] * power(gear.RARITIES[rarity]["levels"][tier - 1]) * rules["share"][rarity]
        return [round(middle * (1 - rules["spread"])), round(middle * (1 + rules["spread"])) + 1]

    def bonus_range(rarity, most):
        most *= gear.RARITIES[rarity]["bonus_strength"]
        return [fraction(most * gear.GEAR["bonus"]["worst_roll"]), fraction(most)]

    def shares_bonuses(row):
        """Only a pet that has every bonus stat may share them: a share of nothing would be a blank."""
        return row["bonus_stats"][0] == len(RULES["bonus"])

    return {
        "mainStatValues": numbered({"grade": tier, "rarity": rarity, "statType": "BONUS_" + stat, "value": main_range(rarity, tier, stat)}
                                   for rarity in RARITIES for tier in TIERS for stat in MAIN_STATS),
        "bonusStatsQuantities": numbered({"rarity": rarity, "quantity": row["bonus_stats"]} for rarity, row in RARITIES.items()),
        "bonusStatsValues": numbered({"rarity": rarity, "statsType": "BONUS_" + stat, "value": bonus_range(rarity, most)}
                                     for rarity, row in RARITIES.items() for stat, most in RULES["bonus"].items()
                                     if shares_bonuses(row) or stat in OWN_BONUSES),
        "shareStatsInfos": numbered({"shareStatType": "SHARE_" + share, "alwayHas": share == "ATK",
                                     "nameLocalize": f"PET_SHARE_{share}", "descLocalize": f"PET_SHARE_{share}_DESC"} for share in SHARES),
        "shareStatsQuantities": numbered({"rarity": rarity, "quantity": row["shares"]} for rarity, row in RARITIES.items()),
        "shareStatsValues": numbered({"rarity": rarity, "shareStatsType": "SHARE_" + share, "value": row["share" if share in MAIN_STATS else "bonus_share"]}
                                     for rarity, row in RARITIES.items() for share in (SHARES if shares_bonuses(row) else MAIN_STATS)),
    }


def random_pet_table():
    def card(rarities, category="pet", name="PET_CARD"):
        return {"grades": rates(RULES["cards"]["tiers"]), "rarities": rates(rarities), "localizeName": name, "visualCategory": category}

    cards = {1: card(RULES["cards"]["any"]), 6: card(RULES["cards"]["fine"])}
    cards |= {NUMBERS[rarity]: card({rarity: 100}) for rarity in RARITIES}
    cards |= {int(number): card({rarity: 100}, pet.lower(), f"PET_{pet.upper()}") for number, (rarity, pet) in RULES["cards"]["certain"].items()}
    return {"pets": {str(number): {"id": number} | row for number, row in cards.items()}}


TABLES = {"PetConfig": pet_table, "PetVisualConfig": visual_table, "PetGenerationConfig": generation_table, "RandomPetConfig": random_pet_table}
