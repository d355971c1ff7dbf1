"""Fighters: one job each."""
import figure_bake
from figure_rig import HERE, sources
from job import Job

# name: (folder, template, {piece of equipment: (its drawings, later ones over earlier ones, and the surface that it brings)})
FIGURES = {
    "guardian": ("Characters/Group_1/1", "1_1_Prefab", {
        "Armor_1": (["guardian"], "body"), "Helmet_1": (["guardian"], "head"), "Weapon_1": (["guardian"], "weapon"),
        "Armor_2": (["guardian", "guardian_dawn"], "body"), "Helmet_2": (["guardian", "guardian_dawn"], "head"),
        "Weapon_2": (["guardian", "guardian_dawn"], "weapon")}),
    "mire": ("Characters/Group_1001/1", "1001_1_Prefab", {}),
    "moth": ("Characters/Group_1002/1", "1002_1_Prefab", {}),
}


def jobs():
    tools = [HERE / f"figure_{part}.py" for part in ("rig", "art", "bake")]
    made = []
    for name, (home, prefab, wardrobe) in FIGURES.items():
        drawings = {name, *(d for names, _ in wardrobe.values() for d in names)}
        files = [*tools, *sources(name), *(HERE / f"{d}.svg" for d in sorted(drawings))]
        made.append(Job(f"figures/{name}", files, figure_bake.bake, (name, home, prefab, wardrobe)))
    return made
