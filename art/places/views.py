"""A strip of each dungeon's place with its landmark, as the page that leads there shows it."""
import numpy
from PIL import Image

import battlefield
from place import Place
from textures import write_texture

SCALE, TOP, HEIGHT, WIDTH = .65, 70, 336, 1974          # of the place; the page shows it at two thirds of this size
WHERE = .70                                             # where in it the landmark stands, right of the words,
SHADE = (18, 22, 43)                                    # which lie on this


def make(folder, module):
    drawn = {}
    for terrain in battlefield.terrains(module):
        if terrain.name.startswith("Node"):
            write_texture(folder, f"Pictures/Places/{terrain.map}/{terrain.name}", view(terrain, drawn), 80)


def view(terrain, drawn):
    """Sheets that places share are drawn once."""
    strips = {}
    for sheet in terrain.sheets:
        page, place = terrain.page(sheet), Place(terrain.ramp, **terrain.colours)
        if page not in drawn:
            drawn[page] = place.image(sheet.draw(place), TOP, TOP + HEIGHT, SCALE)
        strips[sheet.name] = drawn[page]
    picture = Image.new("RGBA", (round(WIDTH * SCALE), round(HEIGHT * SCALE)))
    shift = round(picture.width * WHERE - middle(strips["Landmark"]))
    for sheet in terrain.sheets:
        strip = numpy.roll(numpy.asarray(strips[sheet.name]), shift if sheet.speed else 0, axis=1)
        picture.alpha_composite(Image.fromarray(strip).crop((0, 0, *picture.size)))
    dark = numpy.interp(numpy.linspace(0, 1, picture.width), (0, .3, .75), (200, 165, 0)).astype("uint8")
    picture.paste(SHADE, mask=Image.fromarray(numpy.tile(dark, (picture.height, 1))))
    return picture.convert("RGB")


def middle(strip):
    """Of what it shows, which may reach over the seam."""
    weight = numpy.asarray(strip)[..., 3].sum(axis=0, dtype=float)
    turn = numpy.angle((weight * numpy.exp(2j * numpy.pi * numpy.arange(strip.width) / strip.width)).sum())
    return turn / (2 * numpy.pi) % 1 * strip.width
