from pathlib import Path

import battlefield
import lantern_road
from job import Job


def jobs():
    return [Job(f"{module.MAP.name} {sheet.name}", [Path(module.__file__)], battlefield.make, (module.__name__, sheet.name))
            for module in (lantern_road,) for sheet in module.MAP.sheets]
