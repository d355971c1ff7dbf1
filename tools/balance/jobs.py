"""Every module here that has `TABLES = {name: function}` gives the game those tables."""
from importlib import import_module

import campaign
import layout_form
import quests
from job import Job
from tables import HERE, text_of


def write(folder):
    for path in sorted(HERE.glob("*.py")):
        if "\nTABLES = " in path.read_text():
            for name, make in import_module(path.stem).TABLES.items():
                file = folder / "Config" / f"{name}.json"
                file.parent.mkdir(parents=True, exist_ok=True)
                file.write_text(text_of(make()))


def jobs():
    return [Job("tables", sorted([*HERE.glob("*.toml"), *HERE.glob("*.py"), *layout_form.sources(), *quests.sources(), *campaign.skill_files(), *campaign.MINDS.glob("*.txt"), *campaign.SKILLS.glob("*.part")]), write)]
