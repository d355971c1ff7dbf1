"""Fighters: one job for each rig that has an id, and one for each piece of a hero's wardrobe."""
import figure_files
import figure_templates
import figure_wardrobe
import rig_slips
from job import Job


def jobs():
    names = figure_files.figures()
    rig_slips.check_all()
    return [Job(f"figures/{name}", figure_files.sources(name), figure_templates.bake, (name,)) for name in names] + [
        Job(f"figures/{name}/{piece}", figure_wardrobe.sources(name, piece), figure_wardrobe.bake, (name, piece))
        for name in names for piece in figure_wardrobe.pieces(name)]
