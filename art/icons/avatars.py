"""Figures that speak to the player in a popup: the lamplighter, the four heroes, and an arrow for whoever has no face."""
import figure_portraits
from glyphs import outlines
from paper import AMBER, path, raster, svg
from textures import Sprite, write_atlas

SCALE, SIZE = 2, 176
FIGURES = {"Avatar_Max": "lamplighter:", "quality_1": "guardian:", "quality_2": "dancer:", "quality_3": "stormcaller:", "quality_4": "knight:"}


def sources():
    return sorted({file for figure in FIGURES.values() for file in figure_portraits.sources(figure)})


def picture(body):
    side = figure_portraits.SIDE
    return raster(svg((0, 0, side, side), "", body), SCALE * SIZE / side)


def make(folder):
    arrow = f'<g fill="{AMBER}">' + "".join(path(outline) for outline in outlines("plain-arrow")) + "</g>"
    sprites = [Sprite(name, picture(figure_portraits.portrait(figure, name))) for name, figure in FIGURES.items()]
    write_atlas(folder, "Atlases/Avatars", [*sprites, Sprite("arrow", picture(arrow))], SCALE, 92)
