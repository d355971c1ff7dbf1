"""When the game's features open."""

from job import SourceError
from rows import check_lines, place_of_row, read_toml
from tables import HERE, MAPS

FILE = HERE / "features.toml"
FEATURES = read_toml(FILE)["features"]
check_lines(FILE, FEATURES, "icon", "after level highest_level closed announce")


def gate(name, after):
    if not after:
        return "NULL"
    map_id, place = after
    if map_id not in MAPS or not 1 <= place <= 10:
        raise SourceError(f"{place_of_row(FILE, name)}: {name} opens after {after}, which is no dungeon")
    return f"{map_id}_{place}_NORMAL"


def unlock_table():
    return {"features": {name: {
        "featureName": name, "enable": not row.get("closed", False), "levelRequire": row.get("level", 1), "highestLevelRequire": row.get("highest_level", 1),
        "dungeonRequire": gate(name, row.get("after")), "enableNotify": row.get("announce", False),
        "icon": row["icon"], "localizeFeatureName": f"FEATURE_{name}",
    } for name, row in FEATURES.items()}}


TABLES = {"FeatureUnlockConfig": unlock_table}
