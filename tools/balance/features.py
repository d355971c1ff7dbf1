"""When the game's features open."""
import tomllib

from tables import DUNGEONS, HERE

FEATURES = tomllib.loads((HERE / "features.toml").read_text())["features"]


def gate(name, after):
    """A gate in a map that isn't there stands at the end of the road, where it can be passed."""
    if not after:
        return "NULL"
    map_id, place = after
    if map_id < 1 or not 1 <= place <= 10:
        raise ValueError(f"features.toml: {name} opens after {after}, which is no dungeon")
    last_map = max(each["id"] for each in DUNGEONS["map"])
    return f"{map_id}_{place}_NORMAL" if map_id <= last_map else f"{last_map}_10_NORMAL"


def unlock_table():
    return {"features": {name: {
        "featureName": name, "enable": True, "levelRequire": row.get("level", 1), "highestLevelRequire": row.get("highest_level", 1),
        "dungeonRequire": gate(name, row.get("after")), "enableNotify": row.get("announce", False),
        "icon": row["icon"], "localizeFeatureName": f"FEATURE_{name}",
    } for name, row in FEATURES.items()}}


TABLES = {"FeatureUnlockConfig": unlock_table}
