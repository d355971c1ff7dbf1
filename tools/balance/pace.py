#!/usr/bin/env python3
"""Plays the campaign by the tables and prints how fast a hero grows: look here after a change to balance.toml."""
from tables import DIFFICULTIES, dungeon_table, hero_table, level_at

SHARE = 0.95            # of a run's experience and soul: two stars
curve = list(hero_table()["level_1_1"].values())
experience = soul = runs = seconds = stamina = 0
print("dungeon            made for  level   runs  hours  stamina      soul")
for node in dungeon_table()["dungeons"].values():
    wanted = level_at(node["mapId"], node["nodeOrder"]) + next(d["levels_above"] for d in DIFFICULTIES if d["name"] == node["difficulty"])
    level = 0
    while level < max(wanted - 1, 1):
        runs, seconds, stamina = runs + 1, seconds + node["averageTime"] * 1.2, stamina + node["staminaRequire"]
        experience, soul = experience + node["maxExp"] * SHARE, soul + node["maxSoul"] * SHARE
        level = max(row["level"] for row in curve if row["expNeededToReachLevel"] <= experience)
    if node["nodeOrder"] in (5, 10):
        print(f"{node['difficulty']:<7} {node['mapId']}_{node['nodeOrder']:<10} {wanted:>6} {level:>6} {runs:>6} {seconds / 3600:>6.1f} {stamina:>8} {soul:>9.0f}")
