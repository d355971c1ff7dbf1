import importlib
from pathlib import Path

import effect_table
import figure_files
import sparks
from job import Job

HERE = Path(__file__).parent


def jobs():
    drawings = sorted(set(HERE.glob("*.py")) - {Path(__file__), Path(effect_table.__file__)})
    for script in drawings:
        importlib.import_module(script.stem)
    return [Job("effect textures", drawings + figure_files.sources("dancer"), sparks.make), Job("effects", effect_table.tables(), effect_table.make, (tuple(sparks.DRAWINGS),))]
