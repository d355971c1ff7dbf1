from pathlib import Path

import battlefield
import crystal_cave
import lantern_road
import props
from job import Job


def jobs():
    return [Job("props", [], props.make)] + [
        Job(f"{module.MAP.name} {sheet.name}", [Path(module.__file__)], battlefield.make, (module.__name__, sheet.name))
        for module in (lantern_road, crystal_cave) for sheet in module.MAP.sheets]
