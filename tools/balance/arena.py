"""The arena's table, from arena.toml."""
from features import FEATURES
from rows import read_toml
from tables import HERE, level_at, neat, run_soul

ARENA = read_toml(HERE / "arena.toml")
TIERS = ARENA["tier"]
CHAMPION_RANKS = [1, 2, 3, 10, 50, 51]                  # the last rank of each group; the last row is for all others
PROMOTED_CHAMPIONS = [3, 2, 1]
DAILY_LEVEL = 25


def daily_row(duels, gifts):
    row = {"participate": int(duels)}
    for slot, (kind, amount) in enumerate(gifts, 1):
        row |= {f"itemType{slot}": kind, f"itemValue{slot}": neat(amount * run_soul(DAILY_LEVEL)) if kind == "Soul" else amount}
    return row


def scale_row(tier, factors):
    names = ("hpMultiplier", "attackMultiplier", "defMultiplier")
    return {"tier": tier} | dict(zip(names, factors["own"])) | {
        f"opponent{name[0].upper()}{name[1:]}": factor for name, factor in zip(names, factors["opponent"])}


def rune_row(kind, rune):
    power, seconds, icon = rune
    return {"runeType": kind, "runePower": power, "runeDuration": seconds, "nameLocalize": f"ARENA_RUNE_{kind}",
            "descLocalize": f"ARENA_RUNE_{kind}_DESC", "icon": f"icon_rune_arena_{icon}"}


def places():
    """(tier, rank as the rows name it, how high it stands in its tier: 0 to 1)"""
    for tier in TIERS:
        ranks = CHAMPION_RANKS if tier == "CHAMPION" else range(1, 6)
        for place, rank in enumerate(ranks):
            yield tier, rank, 1 - place / (len(ranks) - 1)


def crystals(tier, height):
    low, high = TIERS[tier]["crystal"]
    return round((low + (high - low) * height) / 5) * 5


def season_values(tier, rank, height):
    grand = list(TIERS).index(tier) >= 3
    return {"tier": tier, "rank": rank, "equipmentCard": 2 if height >= 0.5 else 1, "cosmeticCard": int(grand and height >= 0.75), "runeCard": 1 + round(2 * height),
            "petCard": int(height == 1), "craftingMaterial": 5 + round(10 * height), "crystal": crystals(tier, height)}


def season_ids(tier, rank, _):
    row = TIERS[tier]
    return {"tier": tier, "rank": rank, "equipmentCard": row["gear"], "cosmeticCard": row["cosmetic"], "runeCard": row["rune"], "petCard": row["pet"],
            "craftingMaterial": row["material"]}


def promotion_rows():
    for number, tier in enumerate(TIERS):
        ranks = PROMOTED_CHAMPIONS if tier == "CHAMPION" else range(5, 0, -1)
        for place, rank in enumerate(ranks, 1):
            row, is_last = TIERS[tier], place == len(ranks)
            yield {"tier": tier, "rank": rank, "RankID": 49 - rank if tier == "CHAMPION" else 10 * number + place,
                   "equipmentID": row["gear"], "equipmentQ": int(is_last), "cosmeticID": row["cosmetic"], "cosmeticQ": int(is_last and number >= 2),
                   "runeID": row["rune"], "runeQ": 1, "petID": row["pet"], "petQ": int(is_last and number % 2), "MaterialID": row["material"], "MaterialQ": 3 + place,
                   "crystalID": crystals(tier, place / len(ranks)) // 2}


def numbered(rows):
    return {str(number): row for number, row in enumerate(rows, 1)}


def arena_table():
    return {
        "constant": {"1": ARENA["constant"] | {"levelUnlock": level_at(*FEATURES["Arena"]["after"])}},
        "dailyRewards": {duels: daily_row(duels, gifts) for duels, gifts in ARENA["daily"].items()},
        "scalePowerByTier": {tier: scale_row(tier, factors) for tier, factors in ARENA["scale"].items()},
        "runes": {kind: rune_row(kind, rune) for kind, rune in ARENA["runes"].items()},
        "PromotionArenaRankReward": numbered(promotion_rows()),
        "seasonalRewardsId_1": numbered(season_ids(*place) for place in places()),
        "seasonalRewardsValue_1": numbered(season_values(*place) for place in places()),
    }


TABLES = {"ArenaConfig": arena_table}
