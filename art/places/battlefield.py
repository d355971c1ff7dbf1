"""A battlefield is a stack of sheets that pass at their own speeds: the sky stands, the ground moves with the fighters."""
import importlib
import json
from dataclasses import dataclass, field
from typing import Callable

from effect_table import UNIT, system
from place import Place
from textures import write_sheet

FLOOR, EARTH = 500, 880                                 # where feet stand, and how far down the ground is drawn
ROOM = 160                                              # what is drawn above the screen, for high jumps and shakes


@dataclass
class Sheet:
    name: str
    speed: float
    draw: Callable[[Place], str]
    bottom: int = 470                                   # what lies lower is behind the ground


@dataclass
class Terrain:
    """One look of a map's fighting ground."""
    map: str
    name: str
    ramp: str
    sheets: list[Sheet]
    colours: dict = field(default_factory=dict)
    air: tuple = ()                                     # what drifts through it, as effects.txt would say it
    hanging: str = "lantern"                            # which of the props hangs on the sheet "Near",
    hooks: tuple = ()                                   # and where: (x, y, size)

    @property
    def path(self):
        return f"MapConfig/{self.map}/{self.name}"


def terrains(*modules):
    return [terrain for module in modules for terrain in importlib.import_module(module).TERRAINS]


def make(folder, module, path, name):
    terrain = next(terrain for terrain in terrains(module) if terrain.path == path)
    sheet = next(sheet for sheet in terrain.sheets if sheet.name == name)
    place = Place(terrain.ramp, above=ROOM, below=EARTH - 720, **terrain.colours)
    picture = place.image(sheet.draw(place), None if sheet.speed else 0, sheet.bottom)
    picture = picture.crop((0, picture.getchannel("A").getbbox()[1], picture.width, picture.height))
    write_sheet(folder, f"{path}/{name}", picture)


def make_templates(folder, module):
    """They show the sheets behind the fighters, and the air before them."""
    for terrain in terrains(module):
        children = []
        for order, sheet in enumerate(terrain.sheets):
            fields = {"sheet": f"{terrain.path}/{sheet.name}", "speed": sheet.speed, "bottom": (FLOOR - sheet.bottom) / UNIT, "drawOrder": order - 100}
            if sheet.name == "Near" and terrain.hooks:
                fields |= {"atlas": "Atlases/Props", "sprite": terrain.hanging, "hangings": [
                    {"place": {"x": round(x / UNIT, 3), "y": round((sheet.bottom - y) / UNIT, 3)}, "scale": size} for x, y, size in terrain.hooks]}
            children.append({"name": sheet.name, "components": {"Backdrop": fields}})
        for number, words in enumerate(terrain.air):
            children.append({"name": f"Air {number + 1}", "components": {
                "ViewFollower": {}, "ParticleSystem": system(words.split(), UNIT) | {"drawOrder": 100 + number, "prewarm": True}}})
        file = folder / f"MapConfig/{terrain.map}/Terrain/{terrain.name}.template.json"
        file.parent.mkdir(parents=True, exist_ok=True)
        file.write_text(json.dumps({"children": children}))
