"""What the forms and the tables agree on: the places of the campaign, their levels, and where the monsters are written."""
import re
from pathlib import Path

from rows import BALANCE, read_whole_rows

NODES = 10                              # dungeons of each map
LEVELS = 6                              # that each map spans
DIFFICULTIES = ("NORMAL", "HARD", "HELL", "INSANE")
DIFFICULTY_BLOCK = 100                  # dungeon ids of one difficulty: room for ten maps
MONSTERS = BALANCE / "monsters"
SKILLS = Path(__file__).resolve().parents[2] / "content" / "skills"
MINDS = SKILLS.parent / "minds"


def place_id(map_id, node):
    """From 0; it is the dungeon's id on Normal."""
    return (map_id - 1) * NODES + node - 1


def level_at(map_id, node):
    return -(-(place_id(map_id, node) + 1) * LEVELS // NODES)


def difficulty_of(name):
    """Of Node3_HELL, as a number; 0 for Node3."""
    return next((number for number, difficulty in enumerate(DIFFICULTIES) if name.endswith(f"_{difficulty}")), 0)


def on_difficulty(name, difficulty, known):
    """What takes the place of `name` there: of the names known, Node3_HELL serves Hell, and Insane too while that has none of its own."""
    own = (f"{name}_{lower}" for lower in reversed(DIFFICULTIES[1:DIFFICULTIES.index(difficulty) + 1]))
    return next((changed for changed in own if changed in known), name)


def monster_files():
    return sorted(MONSTERS.glob("*.toml"))


def monsters(*files):
    """By group and sub id: those of all files unless some are named."""
    rows = [row for file in files or monster_files() for row in read_whole_rows(file, "monster")]
    found = {}
    for row in rows:
        monster = {"sub": 1} | row.values
        first = found.setdefault((monster["group"], monster["sub"]), row)
        if first is not row:
            row.fail("group", f"{first.values['name']} has this group and sub already")
    return {ids: {"sub": 1} | row.values for ids, row in found.items()}


def skill_files():
    return sorted(SKILLS.glob("*.txt"))


def summoned():
    """Group, sub id and level of all whom a skill calls: a table with sheets of its own needs these very rows."""
    return {tuple(map(int, ids)) for file in skill_files() for ids in re.findall(r"[mM]onsterId=(\d+)_(\d+)_(\d+)", file.read_text())}
