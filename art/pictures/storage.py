"""What stands in a room: a quiet shelf at the foot of its screen, so that a few belongings don't lie in an empty panel."""
from glyphs import outlines
from hours import NIGHT
from paper import PANEL, RAISED, glow, mix, path
from PIL import Image, ImageChops
from place import Place
from scenery import lantern
from textures import write_texture

WIDTH, HEIGHT, BOARD = 1600, 240, 206
ROOMS = {       # narrow windows show the middle
    "Storage": ["wooden-crate", "tied-scroll", "locked-chest", "swap-bag", "secret-book", "knapsack", "anvil", "wooden-crate", "lamp", "open-treasure-chest", "lamp", "swap-bag", "helmet",
                "locked-chest", "candles", "knapsack", "wooden-crate", "secret-book", "tied-scroll"],
    "Smithy": ["wooden-crate", "shield", "barrel", "visored-helm", "ore", "barrel", "thor-hammer", "anvil", "hearth", "anvil-impact", "barrel", "breastplate", "ore", "wooden-crate", "shield", "barrel"],
    "Nook": ["flowers", "tree-roots", "barrel", "mushroom", "flowers", "wooden-crate", "yarn", "lamp", "gap", "lamp", "drum", "knapsack", "flowers", "mushroom", "barrel", "tree-roots"],
    "Wardrobe": ["wooden-crate", "breastplate", "locked-chest", "robe", "visored-helm", "cape-armor", "lamp", "mirror-mirror", "lamp", "robe", "crested-helmet", "breastplate", "locked-chest", "cape-armor",
                 "wooden-crate"]}
SIZES = {"wooden-crate": 132, "open-treasure-chest": 168, "locked-chest": 124, "knapsack": 112, "swap-bag": 118, "barrel": 118, "anvil": 116, "anvil-impact": 128, "breastplate": 112, "robe": 150,
         "cape-armor": 138, "mirror-mirror": 176, "hearth": 250, "gap": 300, "tree-roots": 120, "mushroom": 96}
FLAMES = (("#d8503a", 1), ("#ff9a3c", .72), ("#ffe9bd", .42))
AWNING, STRIPE = 52, 64
CLOTH = ("#c8473e", "#f2dfc0")


def hearth(x, stone, ink):
    """A forge of cut stones with its fire, its middle at x."""
    arch = path(f"M{x - 118} {BOARD}V{BOARD - 120}Q{x - 112} {BOARD - 168} {x - 62} {BOARD - 176}V{BOARD - 204}H{x + 62}V{BOARD - 176}Q{x + 112} {BOARD - 168} {x + 118} {BOARD - 120}V{BOARD}Z", f'fill="{stone}"')
    mouth = path(f"M{x - 76} {BOARD}V{BOARD - 66}Q{x - 70} {BOARD - 124} {x} {BOARD - 128}Q{x + 70} {BOARD - 124} {x + 76} {BOARD - 66}V{BOARD}Z", f'fill="{ink}"')
    fire = "".join(path("M-60 0Q-66 -38 -40 -62Q-38 -44 -26 -40Q-28 -82 4 -108Q4 -74 22 -56Q32 -62 34 -78Q66 -42 58 0Z", f'fill="{colour}" transform="translate({x} {BOARD}) scale({size})"')
                   for colour, size in FLAMES)
    return arch, mouth + f'<ellipse cx="{x}" cy="{BOARD - 80}" rx="250" ry="118" fill="url(#fire)"/>' + fire


def without_edge(image):
    """The light of the lamps ends softly below the board."""
    fade = Image.new("L", image.size, 255)
    depth = HEIGHT - BOARD - 14
    for row in range(depth):
        fade.paste(255 * (depth - row - 1) // depth, (0, HEIGHT - depth + row, WIDTH, HEIGHT - depth + row + 1))
    image.putalpha(ImageChops.multiply(image.getchannel("A"), fade))
    return image


def make(folder, room):
    place, thing, board = Place(NIGHT, width=WIDTH, height=HEIGHT, tile=False), mix(PANEL, RAISED, .85), mix(PANEL, RAISED, 1)
    place.defs += glow("lamp", "#ffc46b", .4, .35) + glow("fire", "#ff9a3c", .5, .4)
    widths = [SIZES.get(name, 84) + 6 for name in ROOMS[room]]
    middle = widths.index(max(widths))
    x, body, lights = WIDTH / 2 - sum(widths[:middle]) - widths[middle] / 2, "", ""
    for name, wide in zip(ROOMS[room], widths):
        if name == "lamp":
            lights += lantern(x + wide / 2, BOARD - 49, 1.25, 0, board, "#e0a860", board)
        elif name == "hearth":
            stones, fire = hearth(round(x + wide / 2), thing, mix(PANEL, "#12162b", .7))
            body += stones
            lights += fire
        elif name != "gap":
            size = wide - 6
            body += f'<g transform="translate({x:.0f} {BOARD - size * .95:.0f}) scale({size / 512:.3f})">' + "".join(path(d) for d in outlines(name)) + "</g>"
        x += wide
    shelf = path(f"M-64 {BOARD}H{WIDTH + 64}v12H-64z")
    write_texture(folder, f"Pictures/{room}", without_edge(place.image(place.sheet(thing, body, 5, 2, .3, .25) + place.sheet(board, shelf, 5, 3, .4, .5) + lights)))


def make_awning(folder):
    """The roof of the vendor's stall."""
    place = Place(NIGHT, width=WIDTH, height=AWNING, tile=False)
    stripes = [path(f"M{x} -70H{x + STRIPE}V{AWNING - 34}Q{x + STRIPE} {AWNING - 9} {x + STRIPE / 2} {AWNING - 9}Q{x} {AWNING - 9} {x} {AWNING - 34}Z") for x in range(-STRIPE, WIDTH + STRIPE, STRIPE)]
    shade = path(f"M-64 -70H{WIDTH + 64}V12H-64Z", 'fill="#2a1a44" opacity=".28"')
    write_texture(folder, "Pictures/Awning", place.image("".join(place.sheet(CLOTH[i], "".join(stripes[i::2]), 5, 4, .5, .4) for i in (0, 1)) + shade))
