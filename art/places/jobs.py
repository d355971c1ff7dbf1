from pathlib import Path

import battlefield
import crystal_cave
import lantern_road
import props
from job import Job


MAPS = (lantern_road, crystal_cave)


def jobs():
    sheets = [Job(f"{module.MAP.name} {sheet.name}", [Path(module.__file__)], battlefield.make, (module.__name__, sheet.name))
              for module in MAPS for sheet in module.MAP.sheets]
    terrains = [Job(f"{module.MAP.name} terrain", [Path(module.__file__)], battlefield.make_terrain, (module.__name__,)) for module in MAPS]
    return sheets + terrains + [Job("props", [], props.make)]
