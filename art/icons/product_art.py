"""Draws the products of products.txt: icons heaped before a chest or a sack, on a spot of light."""
from pathlib import Path

import icon_art
from icon_art import COLOURS, SCALE, SIZE
from forms import unknown
from glyphs import outlines
from job import ROOT, SourceError
from paper import INK, glow, path, raster, svg
from textures import Sprite, write_atlas

TABLE = Path(__file__).parent / "products.txt"
WIDTH, HEIGHT = 168, 128
PER_ATLAS = 40
HOLDERS = {"chest": ("open-treasure-chest", "wood"), "sack": ("swap-bag", "leather"), "crate": ("wooden-crate", "wood"), "gift": ("present", "red"), "calendar": ("calendar", "cream")}
ROWS = {1: (1,), 2: (2,), 3: (1, 2), 4: (1, 3), 5: (2, 3), 6: (1, 2, 3), 7: (3, 4), 8: (1, 3, 4), 9: (2, 3, 4)}     # the rearmost first
SIZES = {1: 100, 2: 78, 3: 62, 4: 52}                   # of an icon, by the longest row


def rows():
    """(name, holder, colour, icons) for every product."""
    known = {icon[0]: icon for _, icon in icon_art.rows()}
    for number, line in enumerate(TABLE.read_text().splitlines(), 1):
        words = line.split("#")[0].split()
        if not words:
            continue
        name, holder, colour, *heap = words
        names = [word.partition("*")[0] for word in heap for _ in range(int(word.partition("*")[2] or 1))]
        for word, all_words, what in [(holder, [*HOLDERS, "-"], "what a heap lies before"), (colour, COLOURS, "a colour"), *((name, known, "an icon") for name in names)]:
            if word not in all_words:
                raise SourceError(f"{TABLE.relative_to(ROOT)}:{number}: {unknown(word, all_words, what)}")
        if len(names) not in ROWS:
            raise SourceError(f"{TABLE.relative_to(ROOT)}:{number}: a heap has 1 to {max(ROWS)} icons")
        yield name, holder, colour, tuple(known[name] for name in names)


def atlases():
    products = tuple(rows())
    for start in range(0, len(products), PER_ATLAS):
        yield f"Atlases/Icon/ShopIcon{start // PER_ATLAS + 1}", products[start:start + PER_ATLAS]


def placed(drawing, x, y, size, turn=0):
    """With its middle at x, y."""
    return f'<g transform="translate({x:.1f} {y:.1f}) rotate({turn}) scale({size / SIZE:.3f}) translate({-SIZE / 2} {-SIZE / 2})">{drawing}</g>'


def contour(icon):
    """Keeps a glyph apart from what lies behind it."""
    _, glyph, _, frame, _ = icon
    if frame != "-" or icon_art.is_portrait(glyph):
        return ""
    size = SIZE * .92
    shape = "".join(path(d) for d in outlines(glyph))
    return (f'<g transform="translate({(SIZE - size) / 2} {(SIZE - size) / 2}) scale({size / 512})" '
            f'fill="{INK}" stroke="{INK}" stroke-width="34" stroke-linejoin="round">{shape}</g>')


def heap(icons, has_holder):
    """Where each icon lies: x, y, size, turn."""
    lengths = ROWS[len(icons)]
    size = SIZES[max(lengths)] * (.82 if has_holder else 1)
    floor = HEIGHT - 4 - size / 2
    for back, length in enumerate(lengths):
        up = (len(lengths) - 1 - back) * size * (.42 if has_holder else .58)
        for i in range(length):
            side = i - (length - 1) / 2
            yield WIDTH / 2 + side * size * .8, floor - up + abs(side) * 2, size, round(side * 7)


def draw(product):
    _, holder, colour, icons = product
    cells = [icon_art.cell(icon, number) for number, icon in enumerate(icons)]
    defs = icon_art.filters() + glow("light", COLOURS[colour], .55, .5) + "".join(fill for fill, _ in cells)
    body = f'<ellipse cx="{WIDTH / 2}" cy="{HEIGHT * .56}" rx="{WIDTH * .5}" ry="{HEIGHT * .46}" fill="url(#light)"/>'
    if holder != "-":
        glyph, tint = HOLDERS[holder]
        icon = ("", glyph, COLOURS[tint], "-", "upright")
        body += placed(contour(icon) + icon_art.cell(icon, len(icons))[1], WIDTH / 2, HEIGHT * .42, 108)
    for icon, (_, drawing), place in zip(icons, cells, heap(icons, holder != "-")):
        body += placed(contour(icon) + drawing, *place)
    return raster(svg((0, 0, WIDTH, HEIGHT), defs, body), SCALE)


def make(folder, path, products):
    write_atlas(folder, path, [Sprite(product[0], draw(product)) for product in products], SCALE, 92)
