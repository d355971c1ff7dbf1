"""The challenge map with the places of its four modes, and the tower from outside: its floors, and the sky behind it."""
import math
from random import Random

from hours import EMBERS, NIGHT
from paper import glow, limb, mix, path
from place import Place
from scenery import house, lantern, mountain, rock
from textures import Sprite, write_atlas, write_texture

STONE, DARK, TILES, BRASS, LIGHT, INK = "#6f6594", "#4a4172", "#b8344a", "#c9a45c", "#ffd489", "#1d1a36"
SPOTS = ((-110, 40), (-350, -70), (350, 20), (122, -150))      # of the modes' buttons, from the screen's middle


def fill(d, colour, more=""):
    return path(d, f'fill="{colour}" {more}')


def piece(name, width, height, draw):
    place = Place(EMBERS, width=width, height=height, tile=False)
    place.defs += glow("lamp", "#ffc46b", .8, .3)
    return Sprite(name, place.image(draw(place), scale=2))


def cut(place, body):
    return place.sheet("none", body, 3, 2, .4, .7)


def eaves(x, y, half, high, ridge, colour=TILES):
    """A roof with swung ends, its right side in shade."""
    side = lambda to: f"Q{x + to * (half + ridge) * .45} {y - high * .25} {x + to * half} {y - high * .3}Q{x + to * half * .95} {y} {x + to * half * .8} {y}H{x}V{y - high}Z"   # noqa: E731
    return fill(f"M{x - ridge} {y - high}{side(-1)}", colour) + fill(f"M{x + ridge} {y - high}{side(1)}", mix(colour, INK, .25))


def window(x, y, wide, high, colour):
    return fill(f"M{x - wide / 2} {y}v{-high + wide / 2}a{wide / 2} {wide / 2} 0 0 1 {wide} 0V{y}z", colour)


def clock(x, y, radius):
    marks = "".join(f"M{x + math.sin(a) * radius * .66:.1f} {y + math.cos(a) * radius * .66:.1f}L{x + math.sin(a) * radius * .84:.1f} {y + math.cos(a) * radius * .84:.1f}"
                    for a in (math.tau * hour / 12 for hour in range(12)))
    return (f'<circle cx="{x}" cy="{y}" r="{radius}" fill="#fff0c4" stroke="{BRASS}" stroke-width="{radius * .16}"/>'
            + path(f"{marks}M{x} {y - radius * .6}V{y}l{-radius * .24} {-radius * .34}", f'fill="none" stroke="{INK}" stroke-width="{radius * .08}"'))


# ---- The tower's screen

def wall(top, bottom, stone, seed=1):
    random, body = Random(seed), fill(f"M30 {top}H350V{bottom}H30z", stone)
    for row, y in enumerate(range(top, bottom, 20)):
        for x in range(30 + 20 * (row % 2), 320, 40):
            body += fill(f"M{x + 1} {y + 1}h38v18h-38z", mix(stone, random.choice((INK, "#ffffff")), random.uniform(0, .09)))
    return body + fill(f"M312 {top}H350V{bottom}H312z", INK, 'opacity=".25"') + fill(f"M30 {top}h3V{bottom}h-3z", LIGHT, 'opacity=".5"')


def storey(stone, pane, tiles, locked=False, lanterns=False):
    def draw(place):
        body = wall(0, 120, stone) + cut(place, fill("M92 50H288l8 8V98l-8 8H92l-8 -8V58z", INK))
        for x in (57, 323):
            body += cut(place, window(x, 104, 26, 50, pane)) + path(f"M{x} 54V104M{x - 13} 78h26", f'stroke="{INK}" stroke-width="3"')
        body += cut(place, eaves(190, 36, 189, 36, 160, tiles))
        if locked:
            body += cut(place, path("M182 22v-6a8 8 0 0 1 16 0v6", f'fill="none" stroke="{BRASS}" stroke-width="4"') + fill("M177 21h26v22h-26z", BRASS) + fill("M188 27h4v10h-4z", INK))
        if lanterns:
            body += "".join(lantern(x, 44, .62, 10, INK, "#ffc46b", TILES) for x in (17, 363)).replace('r="49.6"', 'r="17"')
        return body
    return draw


def roof(place):
    return (wall(210, 330, STONE) + cut(place, clock(190, 276, 44))
            + cut(place, fill("M187 104h6v40h-6z", BRASS) + f'<circle cx="190" cy="108" r="8" fill="{BRASS}"/>' + eaves(190, 226, 189, 92, 14)))


def foot(place):
    steps = "".join(fill(f"M{130 - 16 * n} {128 + 14 * n}h{120 + 32 * n}v14h{-120 - 32 * n}z", mix(STONE, INK, .12 * n)) for n in range(3))
    return (wall(0, 170, DARK) + cut(place, fill("M30 110L4 170H376L350 110z", mix(DARK, INK, .35)) + eaves(190, 30, 189, 30, 160))
            + cut(place, window(190, 128, 84, 90, BRASS) + window(190, 128, 70, 83, LIGHT)) + cut(place, steps)
            + "".join(lantern(x, 56, .9, 26, INK, "#ffc46b", TILES) for x in (100, 280)))


def chosen(place):
    return path("M15 5H211l9 9V54l-9 9H15l-9 -9V14z", 'fill="#ffb454" fill-opacity=".14" stroke="#ffb454" stroke-width="4"')


# ---- The places on the map

def place_tower(place):
    body = ""
    for n in range(4):
        y, half = 290 - 52 * n, 52 - 6 * n
        body += cut(place, fill(f"M{120 - half} {y}v-54h{2 * half}v54z", STONE) + fill(f"M{120 + half * .5} {y}v-54h{half * .5}v54z", DARK)
                    + (clock(120, y - 19, 15) if n == 3 else "".join(window(120 + dx, y - 8, 11, 24, LIGHT) for dx in (-half * .5, 0, half * .5))))
    for n in range(4):
        body += cut(place, eaves(120, 250 - 52 * n - 4 * (n == 3), 80 - 7 * n, 52 if n == 3 else 18, 3 if n == 3 else 46 - 6 * n))
    return body + cut(place, fill("M118 12h4v30h-4z", BRASS) + fill("M122 13l30 7l-30 8z", TILES))


def place_arena(place):
    flags = "".join(fill(f"M{x - 1.5} {y}v-58h3v58z", BRASS) + fill(f"M{x} {y - 58}l28 9l-28 10z", colour)
                    for x, y, colour in ((28, 142, "#5aa7ff"), (86, 124, "#5aa7ff"), (150, 124, TILES), (206, 142, TILES)))
    arches = "".join(window(120 + 96 * math.sin(a), y + 24 * math.cos(a), 17 * math.cos(a) + 2, 26, colour)
                     for y, colour in ((178, INK), (216, LIGHT)) for a in (n * .3 for n in range(-4, 5)))
    return (cut(place, flags) + cut(place, f'<ellipse cx="120" cy="142" rx="106" ry="28" fill="#8a5a5c"/><ellipse cx="120" cy="152" rx="80" ry="17" fill="{LIGHT}"/>')
            + cut(place, fill("M14 142a106 28 0 0 0 212 0v80a106 28 0 0 1 -212 0z", "#c08a70") + fill("M190 163q36 -10 36 -21v80q0 11 -36 21z", "#9a6662") + arches))


def place_raid(place):
    crag, shade = mountain(120, 246, 200, 112, 112, Random(4))
    gate = fill("M70 246l6 -104h13l-3 104zM154 246l-3 -104h13l6 104zM58 160h124v10H58zM42 124q78 18 156 0l-8 20q-70 10 -140 0z", "#e8452c")
    return (cut(place, f'<g fill="{DARK}">{crag}</g>' + fill(shade, INK, 'opacity=".35"')) + window(120, 246, 62, 84, "#ff8a5c")
            + '<circle cx="120" cy="206" r="54" fill="url(#lamp)"/>' + cut(place, gate + fill("M40 118q80 18 160 0l-2 8q-78 17 -156 0z", INK)))


def place_daily(place):
    bell = fill("M117 140h6v14q22 2 22 34l6 20H89l6 -20q0 -32 22 -34z", "#f0b35a") + fill("M123 154q22 2 22 34l6 20h-22q4 -34 -6 -54z", "#c9843c")
    return ('<circle cx="120" cy="180" r="72" fill="url(#lamp)"/>' + cut(place, fill("M58 130h13v106H58zM169 130h13v106h-13z", "#8a5a4a") + fill("M40 232h160v16H40z", STONE))
            + cut(place, bell) + cut(place, eaves(120, 142, 102, 62, 26, "#4f9a8c")))


def make_tower(folder):
    storeys = {"lock": storey(mix(DARK, INK, .25), INK, mix(TILES, DARK, .7), locked=True), "play": storey(mix(STONE, LIGHT, .22), "#ff8a5c", "#d8503a"),
               "empty": storey(STONE, LIGHT, TILES, lanterns=True)}
    write_atlas(folder, "Atlases/Tower", [
        *(piece(name, 380, 120, draw) for name, draw in storeys.items()), piece("roof", 380, 330, roof), piece("foot", 380, 170, foot), piece("chosen", 226, 68, chosen),
        piece("place_tower", 240, 300, place_tower), *(piece(draw.__name__, 240, 260, draw) for draw in (place_arena, place_raid, place_daily))])


def make_sky(folder):
    """Twice as high as the screen: the hills at the tower's foot, the moon at its top."""
    place, random = Place(NIGHT, lit="#dcecff", shade="#0a1230", width=1600, height=1440, tile=False), Random(2)
    body = path(place.frame(), f'fill="{place.fade(.94, .3, 0, 1300, (.55, place.colour(.66)))}"') + place.sparks(3, 130, (0, 0, 1600, 900), (360, 260, 90), "#f4fbff", "#a3c6e6")
    body += place.warmth(360, 260, "#a3c6e6", .5, (260, 260)) + place.sheet(place.colour(.04), '<circle cx="360" cy="260" r="64"/>')
    for y in range(380, 1100, 110):
        banks = "".join(f'<ellipse cx="{x + random.uniform(-90, 90):.0f}" cy="{y + random.uniform(-22, 22):.0f}" rx="{random.uniform(80, 170):.0f}" ry="{random.uniform(12, 24):.0f}"/>'
                        for x in random.sample(range(0, 1700, 200), 3) for _ in range(4))
        body += place.sheet(place.colour(.72 - (y - 380) / 2100), banks, 8, 3, .25, .5)
    body += place.peaks(61, 1300, 260, .5)
    for seed, y, at in ((33, 1290, .64), (38, 1360, .78), (40, 1424, .9)):
        hills, edge = place.hills(seed, y, 12, at, at)
        body += hills + place.firs(seed, edge, (50, 110), at + .04)
    write_texture(folder, "GUITextures/BG/tower", place.image(body))


def make_map(folder):
    """Roads part at a crossing, and each ends on the knoll of a mode."""
    place, random = Place(EMBERS, width=2048, height=960, tile=False), Random(7)
    place.defs += glow("lamp", place.lamp, .85, .3)
    body = place.sky(1090, 330, seed=5, sun=84) + place.peaks(12, 500, 230, .4, gap=(860, 1260))
    for seed, y, at in ((21, 470, .52), (24, 560, .62), (27, 680, .72)):
        hills, edge = place.hills(seed, y, 16, at, at + .1)
        body += hills + place.firs(seed, edge, (26 + (y - 440) * .12, 50 + (y - 440) * .2), at + .08, where=.1)
    feet = [(1024 + x, 480 - y + 110) for x, y in SPOTS]
    body += place.sheet(place.colour(.68), "".join(path(f"M{x - 210} {y + 70}Q{x - 130} {y - 34} {x} {y - 34}T{x + 210} {y + 70}Q{x} {y + 110} {x - 210} {y + 70}z") for x, y in feet), 9, -2, .3, .6)
    roads = "".join(path(limb([(960, 1000), (930, 850), ((930 + x) / 2 + random.uniform(-30, 30), (850 + y) / 2 + 30), (x, y), (x, y - 44)], [110, 64, 36, 22, 16])) for x, y in feet)
    body += place.sheet(place.colour(.4), roads, 3, 1, .3, .4)
    for x, y in ((820, 780), (1010, 640), (1330, 740), (420, 640), (1640, 680)):
        body += path(f"M{x - 14} {y + 64}V{y - 12}h16", f'fill="none" stroke="{place.colour(.92)}" stroke-width="4"') + lantern(x, y - 4, .6, 8, place.colour(.92), place.lamp, place.accent)
    for x, y in ((330, 690), (1730, 720)):
        walls, panes = house(x, y, 80, 46, 38, .7)
        body += place.sheet(place.colour(.86), walls) + fill(panes, LIGHT)
    edge = lambda x: 930 - 150 * min(1, abs(x - 950) / 800) ** 1.2     # noqa: E731
    body += place.sheet(place.colour(.9), place.land(edge) + "".join(rock(x, edge(x) + 8, 70, 22, random) for x in range(40, 2048, 190)), 9, -3, .5, .5)
    body += place.firs(9, edge, (70, 150), .95, (30, 70), .2) + place.sparks(7, 60, (0, 300, 2048, 860), (1090, 330, 150))
    write_texture(folder, "GUITextures/Map/challenges", place.image(body))
