"""Draws the icons of icons.txt as cut paper and packs them into numbered atlases."""
import functools
import re
import shutil
from pathlib import Path

import figure_files
import figure_portraits
from forms import unknown
from glyphs import outlines
from job import ROOT, SourceError
from paper import AMBER, INK, TEXT, mix, path, raster, sheet, svg
from PIL import Image
from textures import Sprite, write_atlas, write_texture
from pieces import RARITY, box, disc, gem, lift, notched, slot, upright

TABLE = Path(__file__).parent / "icons.txt"
SCALE, SIZE = 2, 64                                     # an icon's side in interface units
PER_ATLAS = 225
OUTSIDE = 20                                            # pixels by which a "large" icon leaves its place on each side

COLOURS = {"cream": TEXT, "steel": "#dfe6f2", "iron": "#a9b1c6", "gold": "#ffd76a", "wood": "#d79a6a", "leather": "#e0a878", "red": "#ff8a7a", "ember": "#ff9a5c",
           "blue": "#8fc8ff", "ice": "#b4ecff", "cyan": "#7fe0f0", "green": "#9be58a", "mint": "#8af0b0", "violet": "#c9a6ff", "pink": "#ffb0dc", "ink": "#4a2238",
           "grey": "#c3c0d2", "slate": "#6f6ba0", "amber": AMBER}
ELEMENTS = {"fire": "#e8603c", "frost": "#3f9fd8", "storm": "#7a6af0", "venom": "#5fae4a", "light": "#e6b23f", "shadow": "#8f4fc0", "wind": "#2f9c88", "steel": "#7c88a8", "stone": "#b5763f"}
# What a name's pattern stands for: words and the colour of their rank.
PATTERNS = {"{gear}": {"common": "grey", "uncommon": "white", "magic": "blue", "rare": "purple", "legendary": "orange", "ultimate": "red"},
            "{rank}": {"damaged": "grey", "common": "white", "magic": "blue", "rare": "purple", "legendary": "orange", "ultimate": "red"},
            "{slot}": {"": "grey", "magic": "blue", "rare": "purple", "legendary": "orange", "ultimate": "red"}}
RANKS = PATTERNS["{rank}"]
FRAMES = {"-": [""], "large": [""], "card": [*RANKS, "paper"], "stone": RANKS, "ore": RANKS,     # and their tints
          **dict.fromkeys(("disc", "face", "tile", "ticket", "tickets", "node"), ELEMENTS)}
CUTS = {"rising": "M0 512L512 0V512Z", "falling": "M0 0L512 512H0Z", "upright": "M256 0H512V512H256Z"}


def is_portrait(glyph):
    return ":" in glyph


@functools.cache
def limbs_of(drawing):
    return re.findall(r'<g id="(\w+)"', figure_files.file(f"{drawing}.svg").read_text())


def check_glyph(glyph):
    if not is_portrait(glyph):
        return outlines(glyph)
    subject, limb = glyph.split(":")
    if not figure_portraits.is_figure(subject) and limb not in limbs_of(subject):
        raise KeyError(unknown(limb, limbs_of(subject), f"a limb of {subject}.svg"))


def rows():
    """(family, (name, glyph, colour, frame, cut)) for every icon."""
    family = None
    for number, line in enumerate(TABLE.read_text().splitlines(), 1):
        words = line.split("#")[0].split()
        if words and words[0].startswith("["):
            family = words[0].strip("[]")
            continue
        if not words:
            continue
        if len(words) == 2 and is_portrait(words[1]):
            words.append("cream")
        place = f"{TABLE.relative_to(ROOT)}:{number}"
        if len(words) < 3:
            raise SourceError(f"{place}: an icon needs a name, a glyph and a colour")
        name, glyph, colour, frame, cut = words + ["-", "rising"][len(words) - 3:]
        kind, _, tint = frame.replace(":rank", ":common").partition(":")
        for word, known, what in (colour, COLOURS, "the colour of an icon"), (kind, FRAMES, "a frame"), (tint, FRAMES.get(kind), f"the tint of a {kind}"), (cut, CUTS, "a cut"):
            if word not in known:
                raise SourceError(f"{place}: {unknown(word, known, what)}")
        try:
            check_glyph(glyph)
        except KeyError as error:
            raise SourceError(f"{place}: {error.args[0]}") from error
        pattern = next((p for p in PATTERNS if p in name), None)
        for word, rank in PATTERNS.get(pattern, {"": None}).items():
            tint = mix(COLOURS[colour], RARITY[rank], .42) if rank and frame == "-" else COLOURS[colour]
            yield family, (name.replace(pattern or " ", word), glyph, tint, frame.replace(":rank", f":{word}"), cut)


def atlases():
    """(path, icons) for every atlas."""
    families = {}
    for family, icon in rows():
        families.setdefault(family, []).append(icon)
    for family, icons in families.items():
        if not family.startswith("Icon/"):
            yield "Atlases/" + family, tuple(icons)
            continue
        for start in range(0, len(icons), PER_ATLAS):
            yield f"Atlases/{family}{start // PER_ATLAS + 1}", tuple(icons[start:start + PER_ATLAS])


# ---- what lies behind a glyph: (drawing, share of the cell that the glyph takes)

def framed(frame, number):
    kind, _, tint = frame.partition(":")
    fill = f"fill{number}"
    if kind == "disc":                                  # an active skill
        colour = ELEMENTS[tint]
        light = (f'<radialGradient id="{fill}" cx=".38" cy=".3" r=".8"><stop offset="0" stop-color="{mix(colour, "#ffffff", .2)}"/>'
                 f'<stop offset="1" stop-color="{mix(colour, "#171033", .5)}"/></radialGradient>')
        body = disc(32, 32, 30, INK) + disc(32, 32, 28, f"url(#{fill})") + disc(32, 32, 29, "none", f'stroke="{mix(colour, "#ffffff", .55)}" stroke-width="2"')
        return light, body, .62
    if kind == "face":                                  # a hero, within the rim of a disc
        light, body, _ = framed("disc:" + tint, number)
        return light, body, 28 / 32
    if kind == "tile":                                  # a passive skill or a state of the fighter
        colour = ELEMENTS[tint]
        body = (path(notched(2, 2, 60, 60, 8), f'fill="{mix(colour, "#ffffff", .35)}"') + path(notched(4.5, 4.5, 55, 55, 7), f'fill="url(#{fill})"'))
        return upright(fill, mix(colour, INK, .25), mix(colour, INK, .62), 0, 64), body, .74
    if kind == "card":                                  # something yet unknown is won
        colour = RARITY[RANKS[tint]] if tint != "paper" else "#a0703f"
        body = (box(9, 3, 46, 58, 6, mix(colour, "#ffffff", .25)) + box(12, 6, 40, 52, 4, f"url(#{fill})")
                + gem(32, 6, 3.4, mix(colour, "#ffffff", .45)) + gem(32, 58, 3.4, mix(colour, "#ffffff", .45)))
        return upright(fill, "#fbf1dc", mix("#e9d7b4", colour, .25), 0, 64), body, .56
    if kind == "ticket":
        colour = ELEMENTS[tint]
        body = path("M3 14H61V26A6 6 0 0 0 61 38V50H3V38A6 6 0 0 0 3 26Z", f'fill="url(#{fill})"') + path("M8 18H56M8 46H56", f'stroke="{TEXT}" stroke-width="1.5" opacity=".7"')
        return upright(fill, mix(colour, "#ffffff", .2), mix(colour, INK, .2), 14, 50), body, .44
    if kind == "tickets":                               # a bundle of them
        light, one, share = framed("ticket:" + tint, number)
        edged = f'<g stroke="{INK}" stroke-width="1">{one}</g>'
        return light, "".join(f'<g transform="translate(32 32) rotate({turn}) scale(.88) translate(-32 -32)">{edged}</g>' for turn in (-32, -16, 0)), share * .88
    if kind == "node":
        colour = ELEMENTS[tint]
        return (upright(fill, mix(colour, "#ffffff", .1), mix(colour, INK, .45), 0, 64),
                path("M32 2L62 32L32 62L2 32Z", f'fill="{TEXT}"') + path("M32 6L58 32L32 58L6 32Z", f'fill="url(#{fill})"'), .52)
    if kind == "stone":                                 # a rune: a cut stone that glows in its rank; the better ones have rays and gems
        colour, rank = RARITY[RANKS[tint]], list(RANKS).index(tint)
        body = path("M20 2H44L60 18V46L44 62H20L4 46V18Z", f'fill="{mix(colour, "#ffffff", .3)}"') + path("M21.5 5.5H42.5L56.5 19.5V44.5L42.5 58.5H21.5L7.5 44.5V19.5Z", f'fill="url(#{fill})"')
        if rank >= 3:
            body += path("M32 32L21.5 5.5H42.5ZM32 32L56.5 19.5V44.5ZM32 32L42.5 58.5H21.5ZM32 32L7.5 44.5V19.5Z", f'fill="{mix(colour, "#ffffff", .35)}" opacity=".38"')
        gems = [(32, 4), (32, 60), (6, 32), (58, 32)][:2 * max(0, rank - 3)]
        body += "".join(gem(x, y, 4.4, mix(colour, "#ffffff", .7)) for x, y in gems)
        return upright(fill, mix(colour, INK, .66), mix(colour, INK, .42), 4, 60), body, .66
    if kind == "ore":                                   # a raw lump that changes equipment
        colour = RARITY[RANKS[tint]]
        body = (path("M14 12L30 3L49 9L61 29L54 52L33 61L12 54L3 33Z", f'fill="url(#{fill})"') + path("M14 12L30 3L49 9L38 16L22 17ZM3 33L14 12L22 17L13 36Z", 'fill="#ffffff" opacity=".2"')
                + path("M61 29L54 52L33 61L44 46L52 30Z", f'fill="{INK}" opacity=".25"'))
        return upright(fill, mix(colour, "#6a6488", .45), mix(colour, INK, .6), 3, 61), body, .56
    return "", "", .92


def cut_glyph(glyph, colour, cut):
    shape = "".join(path(d) for d in outlines(glyph))
    return f'<g filter="url(#cut)"><g fill="{colour}">{shape}</g><g fill="{mix(colour, "#2a1a44", .32)}" clip-path="url(#{cut})">{shape}</g></g>'


def filters():
    return (sheet("cut", (-40, -40, 552, 552), 14, 12, dark=.55, lit="#ffffff", shine=.75, edge=(7, 10)) + lift("lift", SIZE, SIZE, .8, 1.6, 1.4, .45, "#ffffff", (.8, 1.2))
            + "".join(f'<clipPath id="{name}"><path d="{d}"/></clipPath>' for name, d in CUTS.items())
            + '<clipPath id="round"><circle cx="256" cy="256" r="256"/></clipPath>')


def cell(icon, number):
    """(definitions, drawing) of one icon in a square of SIZE; the number keeps those of one picture apart."""
    _, glyph, colour, frame, cut = icon
    fill, behind, share = framed(frame, number)
    shape = figure_portraits.portrait(glyph, f"icon{number}") if is_portrait(glyph) else cut_glyph(glyph, colour, cut)
    if frame.startswith("face"):
        shape = f'<g clip-path="url(#round)">{shape}</g>'
    size = SIZE * share
    return fill, ((f'<g filter="url(#lift)">{behind}</g>' if behind else "")
                  + f'<g transform="translate({(SIZE - size) / 2:.2f} {(SIZE - size) / 2:.2f}) scale({size / 512:.5f})">{shape}</g>')


def drawn(icons, at_once=8):
    """A picture for each icon; some share one drawing, which is quicker."""
    step = SIZE + 8
    for start in range(0, len(icons), at_once):
        some = icons[start:start + at_once]
        cells = [cell(icon, number) for number, icon in enumerate(some)]
        body = "".join(f'<g transform="translate({number * step} 0)">{drawing}</g>' for number, (_, drawing) in enumerate(cells))
        picture = raster(svg((0, 0, len(some) * step, SIZE), filters() + "".join(fill for fill, _ in cells), body), SCALE)
        for number in range(len(some)):
            yield picture.crop((number * step * SCALE, 0, (number * step + SIZE) * SCALE, SIZE * SCALE))


def portrait_sources(icons):
    return [file for glyph in sorted({icon[1] for icon in icons}) if is_portrait(glyph) for file in figure_portraits.sources(glyph)]


def make(folder, path, icons):
    write_atlas(folder, path, [Sprite(icon[0], picture, padding=(OUTSIDE * (icon[3] == "large"),) * 4) for icon, picture in zip(icons, drawn(icons))], SCALE, 92)


# ---- what goes with icons

def make_frames(folder):
    """Slots behind an item, by the number of its rank; pets ask by its name."""
    sprites = [Sprite("empty", Image.new("RGBA", (4, 4)))]
    for number, (word, rank) in enumerate(RANKS.items()):
        body, defs = slot(list(RARITY).index(rank), RARITY[rank])
        picture = raster(svg((-12, -12, 96, 96), defs, body), SCALE)
        sprites += [Sprite(name, picture, padding=(24,) * 4) for name in (f"quality_{number}", "rarity_" + word)]
    sprites.append(Sprite("bg_7", raster(svg((0, 0, 84, 84), "", box(2, 2, 80, 80, 14, INK)), SCALE)))
    grand = upright("grand", "#8a4a6a", "#3a2a5a", 2, 82)   # a day that is worth waiting for
    sprites.append(Sprite("bg-event", raster(svg((0, 0, 84, 84), grand, box(2, 2, 80, 80, 14, "url(#grand)")), SCALE)))
    empty_disc = '<circle cx="44" cy="44" r="40" fill="#171a36" fill-opacity=".72" stroke="#5d5a93" stroke-width="2"/>'
    sprites.append(Sprite("btn_circle_noneSelect", raster(svg((0, 0, 88, 88), "", empty_disc), SCALE)))
    light = '<radialGradient id="light"><stop offset=".3" stop-color="#d9b8ff" stop-opacity=".7"/><stop offset="1" stop-color="#b76cff" stop-opacity="0"/></radialGradient>'
    sprites.append(Sprite("bg_light", raster(svg((0, 0, 64, 64), light, box(0, 0, 64, 64, 0, "url(#light)")), SCALE)))
    sprites += [Sprite("icon_random", picture) for picture in drawn([("", "perspective-dice-six-faces-random", COLOURS["cream"], "-", "upright")])]
    write_atlas(folder, "Atlases/Icon/AtlasElement1", sprites, SCALE)
    shutil.copy(folder / "Atlases/Icon/AtlasElement1.atlas.json", folder / "Atlases/AtlasElement.atlas.json")


DROPS = {"weapon": ("greatsword", "steel", "rising"), "armor": ("breastplate", "steel", "upright"), "helmet": ("visored-helm", "steel", "upright"),
         "pant": ("leg-armor", "steel", "upright"), "ring": ("diamond-ring", "gold", "upright"), "amulet": ("gem-pendant", "gold", "upright"),
         "ancient": ("orb-wand", "gold", "upright")}


def make_drops(folder):
    """What floats over equipment that lies on the road: a glyph on a dark disc, which reads before any beam."""
    icons = [(name, glyph, COLOURS[colour], "-", cut) for name, (glyph, colour, cut) in DROPS.items()]
    for name, glyph in zip(DROPS, drawn(icons)):
        picture = raster(svg((0, 0, 88, 88), "", disc(44, 44, 42, INK, f'stroke="{TEXT}" stroke-width="3"')), SCALE).convert("RGBA")
        picture.alpha_composite(glyph.convert("RGBA"), (12 * SCALE, 12 * SCALE))
        write_texture(folder, "GUITextures/IconDrop/" + name, picture)
