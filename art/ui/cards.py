"""The backs of treasure cards and the packs that they come out of, for each kind of thing that may lie in them, and the cards' faces for each rank.

A sprite is called card_texture_PART_KIND, and the game exchanges the last word.
"""
import math

from glyphs import outlines
from paper import AMBER, INK, PAPER, TEXT, glow, mix, path, polygon, raster, sheet, svg
from pieces import RARITY, box, disc, gem, lift, lifted, ring, upright
from textures import Sprite, write_atlas

SCALE = 2
SHADE = 8                                               # room for the shadow around a drawing
WIDTH, HEIGHT = 150, 206                                # of a card
ITEM, NAME = 79, (130, 60)                              # the item's middle; top and height of the field for its name
RANKS = ("grey", "white", "blue", "purple", "orange", "red")
PACK = (170, 244, 38)                                   # width, height, and the part that is torn off
KINDS = {"weapon": ("greatsword", "#d8503a"), "armor": ("breastplate", "#3f74c8"), "accessory": ("gems", "#d99a2e"), "cosmeticWeapon": ("winged-sword", "#c8508c"),
         "cosmeticArmor": ("cape-armor", "#a85ac8"), "cosmeticWing": ("feathered-wing", "#3fa0c8"), "rune": ("rune-stone", "#6a5ad0"), "pet": ("paw-print", "#4a9a52"),
         "oreRune": ("ore", "#b0683c"), "ancient": ("orb-wand", "#2f8f8a")}


def emblem(glyph, x, y, size, colour):
    """A glyph cut from paper, its right half in the shade."""
    shape = "".join(path(d) for d in outlines(glyph))
    return (f'<g transform="translate({x - size / 2} {y - size / 2}) scale({size / 512:.4f})"><g filter="url(#cut)"><g fill="{colour}">{shape}</g>'
            f'<g fill="{mix(colour, "#2a1a44", .3)}" clip-path="url(#half)">{shape}</g></g></g>')


EMBLEM_DEFS = sheet("cut", (-40, -40, 552, 552), 14, 12, dark=.5, lit="#ffffff", shine=.75, edge=(7, 10)) + '<clipPath id="half"><path d="M256 0H512V512H256Z"/></clipPath>'


def rays(x, y, reach, colour, strength):
    """A sun of paper strips behind the emblem."""
    strips = ""
    for number in range(16):
        middle, wide = math.tau * number / 16, .11 if number % 2 else .06
        edges = [(x + reach * math.cos(middle + side * wide), y + reach * math.sin(middle + side * wide)) for side in (-1, 1)]
        strips += path(polygon([(x, y), *edges]))
    return f'<g fill="{colour}" opacity="{strength}">{strips}</g>'


def card(glyph, colour, is_fine=False):
    """A fine one is framed in gold, darker, and wears a crown."""
    dark, middle = mix(colour, INK, .82 if is_fine else .62), (WIDTH / 2, HEIGHT / 2)
    defs = (EMBLEM_DEFS + lift("lift", WIDTH, HEIGHT, .8, 4, 3, .45, "#ffffff") + upright("paper", *(("#ffe08a", "#c8862a") if is_fine else ("#fff6e0", "#e0c79c")), 0, HEIGHT)
            + upright("fill", mix(colour, INK, .3) if is_fine else mix(colour, "#ffffff", .08), dark, 0, HEIGHT) + glow("sun", AMBER, .95 if is_fine else .75, .45)
            + f'<clipPath id="field">{box(10, 10, WIDTH - 20, HEIGHT - 20, 9, "#fff")}</clipPath>')
    body = (lifted(box(0, 0, WIDTH, HEIGHT, 15, "url(#paper)")) + box(9, 9, WIDTH - 18, HEIGHT - 18, 10, mix(colour, INK, .45)) + box(10.5, 10.5, WIDTH - 21, HEIGHT - 21, 9, "url(#fill)")
            + f'<g clip-path="url(#field)">{rays(*middle, 150, TEXT, .13)}{disc(*middle, 78, "url(#sun)")}</g>'
            + box(16, 16, WIDTH - 32, HEIGHT - 32, 7, "none", f'stroke="{AMBER}" stroke-width="1.4" opacity=".6"')
            + disc(*middle, 42, mix(colour, INK, .72)) + ring(*middle, 42, AMBER, 2.6) + ring(*middle, 36.5, AMBER, 1, .5) + emblem(glyph, *middle, 56, TEXT)
            + "".join(gem(x, y, 5, AMBER) for x in (16, WIDTH - 16) for y in (16, HEIGHT - 16)) + gem(middle[0], HEIGHT - 34, 6.5, AMBER) + (emblem("crown", middle[0], 38, 46, "#ffd76a") if is_fine else gem(middle[0], 34, 6.5, AMBER)))
    return raster(svg((-SHADE, -SHADE, WIDTH + SHADE, HEIGHT + SHADE), defs, body), SCALE)


def face(colour):
    middle, dusk = WIDTH / 2, mix(colour, "#3a0f2e", .62)
    defs = (lift("lift", WIDTH, HEIGHT, .8, 4, 3, .45, "#ffffff") + upright("paper", "#fff6e0", "#e0c79c", 0, HEIGHT)
            + upright("fill", mix(colour, dusk, .4), dusk, 0, HEIGHT) + glow("sun", mix(colour, "#ffffff", .35), .8, .4)
            + f'<clipPath id="field">{box(10, 10, WIDTH - 20, HEIGHT - 20, 9, "#fff")}</clipPath>')
    top, height = NAME
    body = (lifted(box(0, 0, WIDTH, HEIGHT, 15, "url(#paper)")) + box(9, 9, WIDTH - 18, HEIGHT - 18, 10, mix(colour, INK, .3)) + box(10.5, 10.5, WIDTH - 21, HEIGHT - 21, 9, "url(#fill)")
            + f'<g clip-path="url(#field)">{rays(middle, ITEM, 150, mix(colour, "#ffffff", .5), .16)}{disc(middle, ITEM, 74, "url(#sun)")}'
            + "".join(box(10, y, WIDTH - 20, high, 0, INK, 'opacity=".8"') for y, high in ((10, 25), (top, height + 10))) + box(10, top, WIDTH - 20, 1.4, 0, AMBER) + "</g>"
            + box(10.5, 10.5, WIDTH - 21, HEIGHT - 21, 9, "none", f'stroke="{AMBER}" stroke-width="1.2" opacity=".55"') + gem(middle, top + .7, 5, AMBER))
    return raster(svg((-SHADE, -SHADE, WIDTH + SHADE, HEIGHT + SHADE), defs, body), SCALE)


def teeth(y, out, width):
    """The cut edge of a paper wrapper."""
    return [(x, y + (out if number % 2 else 0)) for number, x in enumerate(range(0, width + 1, 10))]


def pack(glyph, colour):
    """The whole wrapper; it is cut in two afterwards, where the seam runs."""
    width, height, seam = PACK
    defs = (EMBLEM_DEFS + lift("lift", width, height, .85, 6, 4, .5, "#ffffff") + upright("fill", mix(colour, "#ffffff", .22), mix(colour, INK, .4), 0, height) + glow("sun", AMBER, .8, .45)
            + f'<clipPath id="wrapper"><path d="{polygon(teeth(0, 6, width) + teeth(height, -6, width)[::-1])}"/></clipPath>')
    middle = (width / 2, 134)
    ridges = "".join(box(0, y, width, 1.6, 0, "#ffffff", 'opacity=".22"') for y in (*range(12, seam - 4, 6), *range(height - 30, height - 8, 6)))
    body = (lifted(path(polygon(teeth(0, 6, width) + teeth(height, -6, width)[::-1]), 'fill="url(#fill)"'))
            + f'<g clip-path="url(#wrapper)">{rays(*middle, 180, TEXT, .16)}{disc(*middle, 100, "url(#sun)")}{ridges}'
            + box(0, seam, width, 2, 0, INK, 'opacity=".35"') + path(f"M{width * .68} 0L{width} 0L{width * .42} {height}L{width * .2} {height}Z", 'fill="#ffffff" opacity=".09"')
            + box(0, 196, width, 20, 0, mix(colour, INK, .6)) + box(0, 196, width, 1.6, 0, AMBER) + box(0, 214.4, width, 1.6, 0, AMBER) + "</g>"
            + disc(*middle, 49, mix(colour, INK, .7)) + ring(*middle, 49, AMBER, 3) + ring(*middle, 43, AMBER, 1.2, .5) + emblem(glyph, *middle, 68, PAPER)
            + gem(width / 2, 206, 8, AMBER))
    return raster(svg((-SHADE, -SHADE, width + SHADE, height + SHADE), defs, body), SCALE)


def make(folder):
    cards, packs, room, cut = [], [], SHADE * SCALE, (PACK[2] + SHADE) * SCALE
    for kind, look in KINDS.items():
        whole = pack(*look)
        cards += [Sprite("card_texture_back_" + kind, card(*look), padding=(room,) * 4), Sprite("card_texture_fine_" + kind, card(*look, True), padding=(room,) * 4)]
        packs += [Sprite("card_texture_strip_" + kind, whole.crop((0, 0, whole.width, cut)), padding=(room, 0, room, room)),
                  Sprite("card_texture_pack_" + kind, whole.crop((0, cut, whole.width, whole.height)), padding=(room, room, room, 0))]
    write_atlas(folder, "Atlases/Cards", cards, SCALE, 92)
    write_atlas(folder, "Atlases/CardPacks", packs, SCALE, 92)
    write_atlas(folder, "Atlases/CardFaces", [Sprite(f"rank_{number}", face(RARITY[rank]), padding=(room,) * 4) for number, rank in enumerate(RANKS)], SCALE, 92)
