"""What stands in the storeroom: a quiet shelf at the foot of its screen, so that a few belongings don't lie in an empty panel."""
from glyphs import outlines
from hours import NIGHT
from paper import PANEL, RAISED, glow, mix, path
from place import Place
from scenery import lantern
from textures import write_texture

WIDTH, HEIGHT, BOARD = 1600, 240, 206
THINGS = ["wooden-crate", "tied-scroll", "locked-chest", "swap-bag", "secret-book", "knapsack", "anvil", "wooden-crate", "lamp", "open-treasure-chest", "lamp", "swap-bag", "helmet",
          "locked-chest", "candles", "knapsack", "wooden-crate", "secret-book", "tied-scroll"]       # narrow windows show the middle
SIZES = {"wooden-crate": 132, "open-treasure-chest": 168, "locked-chest": 124, "knapsack": 112, "swap-bag": 118}


def make(folder):
    place, thing, board = Place(NIGHT, width=WIDTH, height=HEIGHT, tile=False), mix(PANEL, RAISED, .85), mix(PANEL, RAISED, 1)
    place.defs += glow("lamp", "#ffc46b", .4, .35)
    widths = [SIZES.get(name, 84) + 6 for name in THINGS]
    x, body, lamps = (WIDTH - sum(widths)) / 2, "", ""
    for name, wide in zip(THINGS, widths):
        if name == "lamp":
            lamps += lantern(x + wide / 2, BOARD - 49, 1.25, 0, board, "#e0a860", board)
        else:
            size = wide - 6
            body += f'<g transform="translate({x:.0f} {BOARD - size * .95:.0f}) scale({size / 512:.3f})">' + "".join(path(d) for d in outlines(name)) + "</g>"
        x += wide
    shelf = path(f"M-64 {BOARD}H{WIDTH + 64}v12H-64z")
    write_texture(folder, "Pictures/Storage", place.image(place.sheet(thing, body, 5, 2, .3, .25) + place.sheet(board, shelf, 5, 3, .4, .5) + lamps))
