"""A battlefield is a stack of sheets that pass at their own speeds: the sky stands, the ground moves with the fighters."""
import importlib
import json
from dataclasses import dataclass
from typing import Callable

from effect_table import UNIT, system
from place import Place
from textures import write_texture

FLOOR, EARTH = 500, 880                                 # where feet stand, and how far down the ground is drawn
ROOM = 160                                              # what is drawn above the screen, for high jumps and shakes


@dataclass
class Sheet:
    name: str
    speed: float
    draw: Callable[[Place], str]
    bottom: int = 470                                   # what lies lower is behind the ground


@dataclass
class Map:
    name: str
    ramp: str
    sheets: list[Sheet]
    colours: dict
    air: tuple = ()                                     # what drifts through it, as effects.txt would say it
    lanterns: tuple = ()                                # (x, y, size) of those that hang on the sheet "Near"


def make(folder, module, name):
    land = importlib.import_module(module).MAP
    sheet = next(sheet for sheet in land.sheets if sheet.name == name)
    place = Place(land.ramp, above=ROOM, below=EARTH - 720, **land.colours)
    picture = place.image(sheet.draw(place), None if sheet.speed else 0, sheet.bottom)
    picture = picture.crop((0, picture.getchannel("A").getbbox()[1], picture.width, picture.height))
    write_texture(folder, f"MapConfig/{land.name}/{name}", picture)


def make_terrain(folder, module):
    """The template that shows the sheets, behind the fighters."""
    land, children = importlib.import_module(module).MAP, []
    for order, sheet in enumerate(land.sheets):
        fields = {"sheet": f"MapConfig/{land.name}/{sheet.name}", "speed": sheet.speed, "bottom": (FLOOR - sheet.bottom) / UNIT, "drawOrder": order - 100}
        if sheet.name == "Near" and land.lanterns:
            fields |= {"atlas": "Atlases/Props", "sprite": "lantern", "hangings": [
                {"place": {"x": round(x / UNIT, 3), "y": round((sheet.bottom - y) / UNIT, 3)}, "scale": size} for x, y, size in land.lanterns]}
        children.append({"name": sheet.name, "components": {"Backdrop": fields}})
    for number, words in enumerate(land.air):
        children.append({"name": f"Air {number + 1}", "components": {"ViewFollower": {}, "ParticleSystem": system(words.split(), UNIT) | {"drawOrder": 100 + number, "prewarm": True}}})
    file = folder / f"MapConfig/{land.name}/Terrain/1.template.json"
    file.parent.mkdir(parents=True)
    file.write_text(json.dumps({"children": children}))
