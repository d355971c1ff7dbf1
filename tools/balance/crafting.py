"""The table of crafting, from crafting.toml."""
from gear import BASIC, TYPE_NUMBERS, numbered, rates
from rows import read_toml
from tables import HERE

RULES = read_toml(HERE / "crafting.toml")
POWDER_IDS = RULES["powder"]["ids"]


def recipe(number, kind, sub_type, rarity, row):
    return {"id": number, "type": kind, "subType": sub_type, "rarity": rarity, "requiredMaterials": rates(row["powder"]),
            "soulCost": round(1 / row["worths"], 4), "craftTime": row["minutes"] * 60}


def recipes():
    for kind in [*BASIC, "ANCIENT"]:
        for rarity, row in RULES["ancient" if kind == "ANCIENT" else "gear"].items():
            yield recipe(100 * (TYPE_NUMBERS[kind] + 1) + POWDER_IDS[rarity], "Equipment", kind, rarity, row)
    for ore, row in RULES["ore"].items():
        yield recipe(row["id"], "Rune", ore, "LEGENDARY", row)


def craft_table():
    divisor = RULES["powder"]["sell_divisor"]
    return {
        "materials": {str(number): {"id": number, "type": "POWDER", "rarity": rarity, "sellPriceConstant": divisor}
                      for rarity, number in POWDER_IDS.items()},
        "extractFormulas": {rarity: {"type": "Equipment", "rarity": rarity, "materialRarity": rates(row["powder"]),
                                     "materialQuantity": row["units"]} for rarity, row in RULES["salvage"].items()},
        "craftRecipes": {str(row["id"]): row for row in recipes()},
        "initRewards": numbered({"feature": feature, "rewardType": kind, "configId": number, "quantity": quantity}
                                for feature, gifts in RULES["gift"].items() for kind, number, quantity in gifts),
    }


TABLES = {"CraftConfig": craft_table}
