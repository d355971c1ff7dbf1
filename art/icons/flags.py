"""The countries' flags, cut to little notched cards, and a globe for players whose country is unknown."""
import functools
from pathlib import Path

from glyphs import outlines
from paper import TEXT, path, raster, svg
from pieces import notched, upright
from PIL import Image, ImageChops
from textures import Sprite, write_atlas
from vector import draw

SOURCES = Path("/usr/share/iso-flags-svg/country-4x3")
SCALE, WIDTH, HEIGHT = 2, 40, 30
NO_COUNTRIES = ("eo", "zz")


def files():
    return [file for file in sorted(SOURCES.glob("[a-z][a-z].svg")) if file.stem not in NO_COUNTRIES]


@functools.cache
def on_card(defs, body):
    return raster(svg((0, 0, WIDTH, HEIGHT), defs, body), SCALE)


def cut_out(picture):
    """The edge keeps dark flags apart from a dark row."""
    picture = picture.copy()
    card = on_card("", path(notched(0, 0, WIDTH, HEIGHT, 4), 'fill="#fff"'))
    picture.putalpha(ImageChops.multiply(picture.getchannel("A"), card.getchannel("A")))
    picture.alpha_composite(on_card("", path(notched(.75, .75, WIDTH - 1.5, HEIGHT - 1.5, 3.6), f'fill="none" stroke="{TEXT}" stroke-width="1.5" opacity=".55"')))
    return picture


def flag(file):
    return cut_out(draw(file.read_bytes(), size=(SCALE * WIDTH, SCALE * HEIGHT)))


def globe():
    glyph = "".join(path(outline) for outline in outlines("earth-africa-europe"))
    return cut_out(on_card(upright("sea", "#4a6fa8", "#2a3a6c", 0, HEIGHT),
                           path(f"M0 0H{WIDTH}V{HEIGHT}H0Z", 'fill="url(#sea)"') + f'<g transform="translate(8 3) scale({24 / 512})" fill="{TEXT}">{glyph}</g>'))


def make(folder):
    sprites = [Sprite("icon_" + file.stem.upper(), flag(file)) for file in files()]
    write_atlas(folder, "Atlases/Icon/iconCountry1", [*sprites, Sprite("icon_global", globe())], SCALE, 90, margin=6)
