"""The skills of ancients and the steps of their enhancement, from ancients.toml."""
from rows import read_toml, read_whole_rows
from tables import HERE, fraction, neat, row_key, run_soul

RULES = read_toml(HERE / "ancients.toml")
RARITIES = read_toml(HERE / "gear.toml")["rarity"]
SKILL, ENHANCE = RULES["skill"], RULES["enhance"]
ANCIENTS = [row.values for row in read_whole_rows(HERE / "ancients.toml", "ancient")]
DURATIONS = ["cooldown", "duration"]       # the same in all tiers
SECONDS = [*DURATIONS, "cdReduction"]
PERCENTAGES = ["scalePower", "hpThreshold", "attackBonus", "defBonus", "dmgReceiveBonus", "skillDmgBonus", "hpRecover", "dodgeBonus",
               "additionalDmg"]
SHOWN_AS_GAIN = ["dmgReceiveBonus"]        # the tables hold it below 0


def skill_row(ancient, tier):
    number, strength = ancient["id"], SKILL["tiers"][tier - 1]
    first, last = (fraction(scale * strength) for scale in ancient.get("power", [0, 0]))

    def extras(end):
        return [f"{name}={span[end] if name in DURATIONS else fraction(span[end] * strength)}" for name, span in ancient.get("extra", {}).items()]

    return {"skillId": number, "name": ancient["name"], "level": tier, "icon": f"icon_ancientSkill_{number}",
            "localizeName": f"GEAR_ANCIENT_{number}", "localizeDescription": f"ANCIENT_{number}_DESC",
            "damageType": int(ancient.get("magic", False)), "maxCharge": ancient["charges"], "maxEnhancedLevel": SKILL["levels"],
            "cooldown": ancient["cooldown"], "minCooldown": ancient["cooldown"], "maxCooldown": round(ancient["cooldown"] * SKILL["cooldown_at_top"]),
            "scalePower": first, "minScalePower": first, "maxScalePower": last, "minExtraStats": extras(0), "maxExtraStats": extras(1)}


def skill_sheets():
    """Their part of AncientEquipmentConfig."""
    def form(name):
        multiply, unit = (1, "s") if name in SECONDS else (-100 if name in SHOWN_AS_GAIN else 100, "%")
        return {"key": name, "localizeName": "ANCIENT_STAT_" + name.upper(), "multiply": multiply, "roundDigits": 1, "extra": unit}

    return {"activeSkillStats": {row_key(0, 0, ancient["id"], tier): skill_row(ancient, tier) for ancient in ANCIENTS for tier in (1, 2, 3)},
            "statConfig": {name: form(name) for name in SECONDS + PERCENTAGES}}


def enhancement_table():
    def steps(rarity):
        """Level 1 takes nothing; its row holds the price of materials that complete no level."""
        first, last = ENHANCE["soul_runs"]
        soul = run_soul(RARITIES[rarity]["levels"][0])
        return {str(level): {"level": level, "materialRequire": count * ENHANCE["times"][rarity], "materialRarity": ENHANCE["material"][rarity],
                             "soulRequire": neat(soul * (first + (last - first) * (level - 1) / (SKILL["levels"] - 1)))}
                for level, count in enumerate([0, *ENHANCE["materials"]], 1)}

    materials = {rarity: {"rarity": rarity, "exp": exp} for rarity, exp in ENHANCE["material_exp"].items()}
    return {"materials": materials} | {rarity.lower() + "Exp": steps(rarity) for rarity in materials}


TABLES = {"AncientEnhancementConfig": enhancement_table}
