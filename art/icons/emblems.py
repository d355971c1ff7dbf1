"""The arena's emblems: a shield for each tier, whose plate waits for the division and whose ribbon waits for the stars, and the signs of the seasons."""
import math

import icon_art
from paper import AMBER, INK, TEXT, glow, mix, path, polygon, raster, sheet, svg
from pieces import box, disc, gem, lifted, ring, upright
from seasons import SEASONS, glyph
from textures import Sprite, write_atlas

SCALE = 1.25
WIDTH, HEIGHT, SIGN, LAMPS = 264, 324, 300, 150
TIERS = ["#c98558", "#b9c6dc", "#ffc94f", "#7fdccb", "#86b4ff", "#ff7a54"]


def mirrored(shape, attributes):
    return path(shape, attributes) + f'<g transform="translate({WIDTH} 0) scale(-1 1)">{path(shape, attributes)}</g>'


def feathers(tier, colour):
    """Wings that grow with the tier."""
    body = ""
    for place in range(tier):
        top, reach = 62 + place * 26, 112 - place * 9
        wing = f"M128 {top + 70}C{128 - reach * .5:.0f} {top + 62} {132 - reach:.0f} {top + 30} {130 - reach:.0f} {top - 26}C{150 - reach:.0f} {top + 6} {128 - reach * .4:.0f} {top + 14} 128 {top + 20}Z"
        body = mirrored(wing, f'fill="{mix(colour, INK, .18 + .1 * place)}"') + body
    return lifted(body) if body else ""


def emblem(tier):
    colour, is_champion = TIERS[tier], tier == len(TIERS) - 1
    pale, dark = mix(colour, "#ffffff", .45), mix(colour, INK, .5)
    defs = (sheet("lift", (-20, -20, WIDTH + 20, HEIGHT + 20), 5, 4, dark=.5, lit="#fff0e0", shine=.85, edge=(1.4, 2.4)) + upright("metal", pale, mix(colour, INK, .28), 40, 260)
            + upright("plate", mix(colour, INK, .62), mix(colour, INK, .82), 90, 230) + glow("light", colour, .8, .5))
    shield = "M132 44L214 70V150C214 206 178 240 132 262C86 240 50 206 50 150V70Z"
    plate = "M132 62L198 83V150C198 196 170 223 132 243C94 223 66 196 66 150V83Z"
    body = disc(132, 150, 130, "url(#light)") + feathers(tier, colour) + lifted(path(shield, 'fill="url(#metal)"')) + path(plate, f'fill="url(#plate)" stroke="{dark}" stroke-width="2"')
    body += lifted(path("M132 6C146 24 152 34 152 48A20 20 0 0 1 112 48C112 34 118 24 132 6Z", f'fill="{AMBER}"') + disc(132, 48, 9, "#fff6dc"))
    if is_champion:
        crown = polygon([(76, 70), (70, 24), (98, 46), (132, 12), (166, 46), (194, 24), (188, 70)])
        body += lifted(path(crown, 'fill="url(#metal)"')) + "".join(gem(x, 56, 7, AMBER) for x in (100, 132, 164))
    else:
        body += lifted(path("M24 262H240L226 285L240 308H24L38 285Z", f'fill="{mix(colour, INK, .68)}"')) + path("M40 266H224M40 304H224", f'stroke="{colour}" stroke-width="2" opacity=".7"')
    return raster(svg((0, 0, WIDTH, HEIGHT), defs, body), SCALE)


def season_ground(colour, sign):
    middle = SIGN / 2
    defs = (sheet("lift", (-20, -20, SIGN + 20, SIGN + 20), 5, 4, dark=.5, lit="#fff0e0", shine=.8, edge=(1.4, 2.4)) + upright("cloth", mix(colour, "#ffffff", .12), mix(colour, INK, .55), 20, 280)
            + glow("light", mix(colour, "#ffffff", .4), .55, .5))
    rays = "".join(path(polygon([(middle, middle)] + [(middle + 126 * math.cos(a), middle + 126 * math.sin(a)) for a in (turn - .09, turn + .09)]), f'fill="{TEXT}" opacity=".09"')
                   for turn in (number * math.tau / 16 for number in range(16)))
    body = (lifted(disc(middle, middle, 140, mix(colour, "#ffffff", .3))) + disc(middle, middle, 130, "url(#cloth)") + rays + disc(middle, middle, 120, "url(#light)")
            + glyph(sign, middle, middle - 6, 208, mix(colour, INK, .62), 'opacity=".8"') + ring(middle, middle, 122, TEXT, 2, .45))
    return raster(svg((0, 0, SIGN, SIGN), defs, body), SCALE)


def season_lamps(count):
    """As many lit lanterns as the season is old in its name; an unlit one before the first."""
    defs = sheet("lift", (-20, -20, LAMPS + 20, LAMPS + 20), 4, 3, dark=.55, lit="#fff0e0", shine=.8) + glow("lamp", AMBER, .9, .5)
    places = {0: [(75, 75)], 1: [(75, 75)], 2: [(47, 78), (103, 78)], 3: [(75, 46), (42, 100), (108, 100)], 4: [(45, 45), (105, 45), (45, 106), (105, 106)]}[count]
    size = 104 if count < 2 else 66 if count < 3 else 58
    body = "".join((disc(x, y, size * .62, "url(#lamp)") if count else "") + lifted(glyph("war-lantern", x, y, size, TEXT if count else "#8b86a8")) for x, y in places)
    return raster(svg((0, 0, LAMPS, LAMPS), defs, body), SCALE)


# The raid's ranks (raid.toml): a lotus, before whose heart the number is written.
RAID_RANKS = {"rank_1": "#ffc94f", "rank_3": "#dfe8f6", "rank_10": "#e09a62", "rank_50": "#7fdccb", "rank_default": "#86a0d8", "unrank": "#6c6a88"}


def raid_rank(colour, is_ranked):
    """Eight petals round a dark plate."""
    middle = LAMPS / 2
    defs = (sheet("lift", (-20, -20, LAMPS + 20, LAMPS + 20), 4, 3, dark=.5, lit="#fff0e0", shine=.85, edge=(1.4, 2)) + upright("metal", mix(colour, "#ffffff", .4), mix(colour, INK, .35), 10, 140)
            + upright("plate", mix(colour, INK, .6), mix(colour, INK, .82), 20, 130) + glow("light", colour, .7, .5))
    petals = "".join(f'<g transform="rotate({turn} {middle} {middle})">' + path(f"M{middle} 4C{middle + 20} 18 {middle + 20} 36 {middle} 50C{middle - 20} 36 {middle - 20} 18 {middle} 4Z", 'fill="url(#metal)"') + "</g>"
                     for turn in range(0, 360, 45))
    body = (disc(middle, middle, 74, "url(#light)") if is_ranked else "") + lifted(petals) + lifted(disc(middle, middle, 47, "url(#plate)")) + ring(middle, middle, 43, colour, 2.5, .8)
    return raster(svg((0, 0, LAMPS, LAMPS), defs, body), SCALE)


def make(folder):
    """An atlas of its own, which follows those of the small icons."""
    number = 1 + sum(name.startswith("Atlases/Icon/IconAtlas") for name, _ in icon_art.atlases())
    sprites = [Sprite(f"arena_tier_{tier + 1}", emblem(tier)) for tier in range(len(TIERS))]
    sprites += [Sprite(f"icon_seasonBg_{place}", season_ground(*season)) for place, season in enumerate(SEASONS, 1)]
    sprites += [Sprite(f"icon_season_{count}", season_lamps(count)) for count in range(5)]
    sprites += [Sprite(f"raid_{name}", raid_rank(colour, name != "unrank")) for name, colour in RAID_RANKS.items()]
    sprites += [Sprite("icon_raid_seasonBg_1", season_ground("#c8402e", "lotus-flower"))]
    write_atlas(folder, f"Atlases/Icon/IconAtlas{number}", sprites, SCALE, 92)
