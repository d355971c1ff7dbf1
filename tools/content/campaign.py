"""What the forms and the tables agree on: the places of the campaign, their levels, and where the monsters are written."""
import re
import tomllib
from pathlib import Path

NODES = 10                              # dungeons of each map
LEVELS = 6                              # that each map spans
MONSTERS = Path(__file__).resolve().parents[1] / "balance" / "monsters"
SKILLS = Path(__file__).resolve().parents[2] / "content" / "skills"


def place_id(map_id, node):
    """From 0; it is the dungeon's id on Normal."""
    return (map_id - 1) * NODES + node - 1


def level_at(map_id, node):
    return -(-(place_id(map_id, node) + 1) * LEVELS // NODES)


def monster_files():
    return sorted(MONSTERS.glob("*.toml"))


def monsters():
    """By group and sub id."""
    rows = ({"sub": 1} | row for file in monster_files() for row in tomllib.loads(file.read_text())["monster"])
    return {(row["group"], row["sub"]): row for row in rows}


def skill_files():
    return sorted(SKILLS.glob("*.txt"))


def summoned():
    """Group, sub id and level of all whom a skill calls: a table with sheets of its own needs these very rows."""
    return {tuple(map(int, ids)) for file in skill_files() for ids in re.findall(r"[mM]onsterId=(\d+)_(\d+)_(\d+)", file.read_text())}
