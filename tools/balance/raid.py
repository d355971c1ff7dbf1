"""The raid's table, from raid.toml."""
import layout_form
from challenge import power_of
from rows import read_toml
from tables import HERE, MONSTERS, neat, on_difficulty, row_key, run_soul, stage_rows, temperaments

RAID = read_toml(HERE / "raid.toml")
DIFFICULTIES, MILESTONE = RAID["difficulty"], RAID["milestone"]
COURT = "MapConfig/Raid/Room/SilkCourt"
TERRAINS = {"HELL": "SilkCourt_HELL", "INSANE": "SilkCourt_INSANE"}
COSMETICS = {"NORMAL": 340, "HARD": 340, "HELL": 342, "INSANE": 341}


def room_row(number, name):
    row = DIFFICULTIES[name]
    return {
        "id": number, "difficulty": name, "mapId": 1, "nodeOrder": number, "maxPotion": 5, "staminaRequire": row["stamina"], "limitTryPerDay": 10, "baseGlobalKill": 0,
        "cameraId": "Default", "movementInfluenceId": "Default", "terrainId": TERRAINS.get(name, "SilkCourt"), "terrainColliderId": "Arena", "stageCameraId": "Arena",
        "nodeSpawner": "SilkCourt", "stageIds": [1], "powerSuggestion": neat(power_of(row["suits"]))}


def monster_row(group, name):
    """The game takes hits * power / (step + power) to fell the hero, and blows * step / (step + power) to fell her."""
    difficulty, row, monster = DIFFICULTIES[name], RAID["monster"][str(group)], MONSTERS[group, 1]
    power, mind = power_of(difficulty["suits"]), on_difficulty(monster["ai"], name, temperaments())
    steep, armour = RAID["steepness"], RAID["armour"]
    return {
        "level": row["level"], "id": 1, "groupId": group, "type": "boss" if monster["kind"] == "boss" else "mob", "aiTag": f"{mind}_{group}",
        "hitCountToKillHero": round((1 + steep) * difficulty["stands"] * row["stands"]), "step_kill_hero": round(power * steep),
        "hitCountUntilDie": round((1 + steep) * difficulty["blows"] * row["blows"] * (1 - row["shrugs"]) / armour), "step_until_die": round(power / steep),
        "DamageReduction": row["shrugs"], "physicalDmgReduction": row["blocks"] / armour, "magicDmgReduction": row["blocks"], "scale": armour, "MoveSpeed": monster["speed"],
        "KnockbackWeight": row["knockback"], "KnockdownWeight": row["knockback"]}


def battle_rewards(difficulty):
    """Amounts reach their full height only for a hero far beyond `suits`; a piece stays a piece."""
    step = round(power_of(difficulty["suits"]))
    rows = [("Soul", 0, neat(2 * difficulty["soul"] * run_soul(difficulty["suits"])), step, 1), ("CraftingMaterial", difficulty["material"], 10, step, 0),
            ("RandomRune", difficulty["rune"], 2, 0, 0), ("Crystal", 0, difficulty["crystal"], 0, 0), ("RandomEquipment", difficulty["gear"], 1, 0, 1),
            ("RandomRune", difficulty["ore"], 1, 0, 0), ("RandomPet", difficulty["pet"], 1, 0, 0)]
    return {str(number): {"rank": 1, "id": number, "rewardType": kind, "configId": config, "quantity": quantity, "step": step, "guarantee": always}
            for number, (kind, config, quantity, step, always) in enumerate(rows, 1)}


def milestones():
    for name in DIFFICULTIES:
        for number, (kills, own, scale) in enumerate(zip(MILESTONE[name], MILESTONE["own"], MILESTONE["scales"])):
            yield {"rewardId": number, "difficulty": name, "killThreshold": kills, "minRequireKill": own, "rewardScale": scale,
                   "checkpointRewardScale": scale, "checkpointRewardQuantity": number + 1 if number else 0}


def seasonal(make):
    rows = [{"difficulty": name, "lowestRank": int(rank)} | make(number, DIFFICULTIES[name], gifts, COSMETICS[name])
            for number, name in enumerate(DIFFICULTIES) for rank, gifts in RAID["rank"].items()]
    return {str(number): row for number, row in enumerate(rows, 1)}


def gift_amounts(number, difficulty, gifts, _):
    return {"cosmeticCard": gifts["cosmetic"], "equipmentCard": gifts["gear"], "runeCard": gifts["rune"], "petCard": gifts["pet"], "craftingMaterial": gifts["material"],
            "crystal": round(gifts["crystal"] * (1 + 0.4 * number) / 5) * 5, "soul": neat(gifts["soul"] * run_soul(difficulty["suits"]))}


def gift_ids(_, difficulty, __, cosmetic):
    return {"cosmeticCard": cosmetic, "equipmentCard": difficulty["gear"], "runeCard": difficulty["rune"], "petCard": difficulty["pet"], "craftingMaterial": difficulty["material"]}


def raid_table():
    return {
        "constants": {"0": RAID["constant"]},
        "entries": {"1": {"entry": 1, "cost": 0}},
        "labs": {"1": {"id": 1, "name": "RAID_LAB_1", "order": 1}},
        "rooms": {str(number): room_row(number, name) for number, name in enumerate(DIFFICULTIES, 1)},
        "stages": stage_rows(layout_form.layouts()[COURT].stages, 1),
        "globalKillRewards": {str(number): row for number, row in enumerate(milestones(), 1)},
        **{f"monsters_{name}": {row_key(group, 1, row["level"]): monster_row(int(group), name) for group, row in RAID["monster"].items()} for name in DIFFICULTIES},
        **{f"rewards_{name}": battle_rewards(difficulty) for name, difficulty in DIFFICULTIES.items()},
        "seasonalRewardsId_1": seasonal(gift_ids),
        "seasonalRewardsValue_1": seasonal(gift_amounts),
    }


TABLES = {"RaidBossConfig": raid_table}
