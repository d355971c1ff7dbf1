"""The tables of runes, ores and awakening, from runes.toml."""
import math
from pathlib import Path

from rows import read_toml

RULES = read_toml(Path(__file__).with_suffix(".toml"))
RUNE, ORES, AWAKEN = RULES["rune"], RULES["ore"], RULES["awaken"]
RARITIES = ["DAMAGED", "COMMON", "MAGIC", "RARE", "LEGENDARY"]
SOCKETS = [["WEAPON"], ["CHEST_ARMOR", "HELMET", "PANT"], ["RING", "AMULET"]]
FIRST_CERTAIN_ROW = 20                                  # five rarities of each kind
PRICING_SOCKET = {"OFFENSE": 0, "TACTIC": 0, "DEFENSE": 1, "SURVIVAL": 1}


def numbered(rows, with_id=True):
    return {str(n): ({"id": n} if with_id else {}) | row for n, row in enumerate(rows, 1)}


def kind(name, rarity, has_lower):
    return {"runeType": name, "runeRarity": rarity, "stackCount": RUNE["stack"],
            "lowerRuneCombinationRequirement": RUNE["combine"] if has_lower else 0,
            "lowerRuneDisassemblingRate": RUNE["disassemble"] if has_lower else 0}


def price_bases():
    """An ore has a price in every rarity, whichever a reward may name."""
    bases = {}
    for place, share in enumerate(RUNE["share"], 1):
        worth = RUNE["first_worth"] * RUNE["worth_growth"] ** (place - 1)
        bases |= {f"{name}_{place}": math.ceil(worth - priced_stat(name) * share * soul_per_stat(name)) for name in RULES["socket"]}
        bases |= {f"{name}_{place}": ore["worth"] for name, ore in ORES.items()}
    return {key: {"priceBase": base} for key, base in sorted(bases.items())}


def priced_stat(name):
    return RULES["legendary"][RULES["socket"][name][PRICING_SOCKET[name]]]


def soul_per_stat(name):
    return 0 if name in ORES else math.ceil(RUNE["stat_worth"] / priced_stat(name))


def rune_table():
    types = [*RULES["socket"], *ORES]
    kinds = [kind(name, rarity, rarity != RARITIES[0]) for name in RULES["socket"] for rarity in RARITIES]
    return {
        "runes": numbered(kinds + [kind(name, RARITIES[-1], False) for name in ORES], with_id=False),
        "runeStatsBySlots": numbered(
            {"runeType": name, "equipmentType": piece, "statsType": stat}
            for name, stats in RULES["socket"].items() for stat, pieces in zip(stats, SOCKETS) for piece in pieces),
        "statsValues": numbered(
            {"statsType": stat, "rarity": rarity, "statsValue": round(most * share, 4)}
            for stat, most in RULES["legendary"].items() for rarity, share in zip(RARITIES, RUNE["share"])),
        "priceConstants": {name: {"sellPriceConstant": RUNE["sell_divisor"],
                                  "reforgePriceConstant": ORES.get(name, {}).get("reforge_divisor", 0)} for name in types},
        "priceBases": price_bases(),
        "mainStatToSoulConstants": {name: {"perStatToSoulConstant": soul_per_stat(name)} for name in types},
        "unequipRunePriceConstants": {name: {"unequipPriceConstant": RUNE["unequip_divisor"]} for name in types},
    }


def percentages(weights):
    """Whole numbers that add up to exactly 100; the first takes what rounding leaves."""
    weights = {name: weight for name, weight in weights.items() if weight}
    shares = {name: weight * 100 // sum(weights.values()) for name, weight in weights.items()}
    shares[next(iter(shares))] += 100 - sum(shares.values())
    return [f"{name}={share}" for name, share in shares.items()]


def certain_row(kind, rarity):
    """A row that leaves nothing to chance."""
    return FIRST_CERTAIN_ROW + list(RULES["socket"]).index(kind) * len(RARITIES) + RARITIES.index(rarity)


def random_rune_table():
    def row(number, types, rarities):
        return {"id": int(number), "types": percentages(types), "rarities": percentages(rarities)}

    rows = {n: row(n, dict.fromkeys(RULES["socket"], 1), dict(zip(RARITIES, rates))) for n, rates in RULES["random_rune"].items()}
    rows |= {n: row(n, {name: ORES[name]["chance"] for name in names or ORES}, {RARITIES[-1]: 1}) for n, names in RULES["random_ore"].items()}
    rows |= {str(n): row(n, {kind: 1}, {rarity: 1}) for kind in RULES["socket"] for rarity in RARITIES for n in [certain_row(kind, rarity)]}
    return {"runes": rows}


def awaken_table():
    return {
        "equipmentInfos": {str(rarity * 3 + tier): {
            "tier": tier, "materialExp": round(exp * factor), "expRequire": round(exp * factor) * AWAKEN["equals_per_level"],
            "awakenPriceConstant": AWAKEN["price_per_material"],
        } for rarity, exp in enumerate(AWAKEN["material_exp"]) for tier, factor in enumerate(AWAKEN["tier"], 1)},
        "constant": {"0": {"awakenMaxLevel": AWAKEN["levels"], "bonusMainStat": AWAKEN["main_stat"], "bonusSubStat": AWAKEN["bonus_stats"],
                           "awakenExpConst": AWAKEN["handed_on"], "sellPriceConstant": AWAKEN["sell_divisor"]}},
    }


TABLES = {"RuneConfig": rune_table, "RandomRuneConfig": random_rune_table, "AwakenEquipmentConfig": awaken_table}
