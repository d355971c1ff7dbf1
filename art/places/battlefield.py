"""A battlefield is a stack of sheets that pass at their own speeds: the sky stands, the ground moves with the fighters."""
import importlib
from dataclasses import dataclass
from typing import Callable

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


def draw(land, sheet):
    """(picture, the height of its upper edge on the screen)"""
    place = Place(land.ramp, above=ROOM, below=EARTH - 720, **land.colours)
    picture = place.image(sheet.draw(place), bottom=sheet.bottom)
    top = picture.getchannel("A").getbbox()[1]
    return picture.crop((0, top, picture.width, picture.height)), top - ROOM


def make(folder, module, name):
    land = importlib.import_module(module).MAP
    picture, _ = draw(land, next(sheet for sheet in land.sheets if sheet.name == name))
    write_texture(folder, f"MapConfig/{land.name}/{name}", picture)
