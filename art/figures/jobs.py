"""Fighters: one job for each rig that has an id."""
import figure_files
import figure_templates
from job import Job


def jobs():
    return [Job(f"figures/{name}", figure_files.sources(name), figure_templates.bake, (name,)) for name in figure_files.figures()]
