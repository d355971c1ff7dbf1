"""A rest by the fire, deep in the wood at night. The upper third stays dark for words."""
import math
from random import Random

from hours import EMBERS
from loading import sitting
from paper import glow, mix, path
from place import Place
from scenery import fir, tuft
from textures import write_texture

WIDTH, FIRE = 1600, (800, 612)


def fire(place, x, y, size):
    """Three sheets of flame over crossed logs, within a ring of stones."""
    bark, cut = mix(place.colour(.9), "#a06a4a", .35), "#e0a878"
    flames = [("M-46 0C-74 -40 -40 -66 -44 -104C-18 -92 -14 -76 -12 -62C-8 -100 -2 -128 14 -150C16 -116 34 -100 38 -72C46 -80 48 -90 48 -100C68 -66 70 -30 46 0Z", "#f0703a"),
              ("M-34 0C-50 -30 -28 -48 -28 -74C-12 -62 -8 -50 -6 -40C-2 -70 4 -90 14 -106C16 -78 26 -66 28 -46C34 -52 36 -58 36 -66C50 -40 48 -18 34 0Z", "#ffb454"),
              ("M-20 0C-30 -20 -14 -30 -12 -48C-4 -38 -2 -30 0 -24C4 -40 8 -52 12 -62C16 -40 30 -24 20 0Z", "#fff0c8")]
    logs = [(path(f"M{-side * 84} 14L{side * 60} -18L{side * 66} -2L{-side * 78} 30Z", f'fill="{bark}"')
             + f'<ellipse cx="{-side * 81}" cy="22" rx="6" ry="9" fill="{cut}"/>') for side in (-1, 1)]
    stones = "".join(f'<ellipse cx="{104 * math.cos(a):.0f}" cy="{26 + 14 * math.sin(a):.0f}" rx="{18 - 3 * math.cos(3 * a):.0f}" ry="12"/>' for a in (math.pi * i / 7 for i in range(8)))
    spot = f'transform="translate({x} {y}) scale({size})"'
    body = "".join(place.sheet(colour, f"<g {spot}>{path(d)}</g>", 5, 0, .25, .7, "#fff6dc", (-1.5, 2)) for d, colour in flames)
    return (f'<circle cx="{x}" cy="{y - 50 * size}" r="{330 * size}" fill="url(#fire)"/>' + body
            + place.sheet("none", f"<g {spot}>{''.join(logs)}</g>", 5, 2, .4, .9, "#ffcf8e", (0, 2.5))
            + place.sheet(place.colour(.8), f"<g {spot}>{stones}</g>", 5, 2, .5, .9, "#ffb472", (0, 2.5)))


def make(folder):
    place, random = Place(EMBERS, shade="#140c24", width=WIDTH, tile=False), Random(5)
    place.defs += glow("fire", "#ff9a4c", .75, .4)
    body = place.sky(FIRE[0], 540, seed=6, sun=0, rings=((250, 130), (400, 205), (560, 285), (740, 370), (930, 460)), tones=(.42, .54, .64, .73, .81, .87), core=(.22, .32))
    for near, (at, size, sides) in enumerate(((.74, (150, 230), (250, 620)), (.83, (240, 360), (120, 480)), (.9, (380, 560), (-40, 300)))):
        shapes = ""
        for _ in range(9 - 2 * near):
            x = random.uniform(*sides)
            shapes += fir(x, 640 + 14 * near, random.uniform(*size), random) + fir(WIDTH - random.uniform(*sides), 640 + 14 * near, random.uniform(*size), random)
        body += place.sheet(place.colour(at), shapes, 8, 2, .35, .6, "#ffb47a", (1, 1))
    ground = lambda x: 610 + 6 * math.sin(x / 120) - 8 * math.exp(-((x - 800) / 500) ** 2)      # noqa: E731
    blades = "".join(tuft(x, ground(x) + 2, random.uniform(10, 26), random) for x in (random.uniform(0, WIDTH) for _ in range(80)))
    body += place.sheet(place.fade(.74, .97, 600, 700), place.land(ground) + blades, 10, -3, .5, .8, "#ffb47a", (0, 2.5)) + place.warmth(FIRE[0], 640, "#ff8a4c", .45, (520, 90))
    seat = path("M-98 2H34Q44 13 34 24H-98Q-108 13 -98 2Z", f'fill="{mix(place.colour(.9), "#a06a4a", .18)}"')
    who = "".join(path(d, f'fill="{colour}"') for d, colour in sitting(place))
    body += place.sheet("none", f'<g transform="translate(610 628) scale(1.25)">{who}{seat}</g>', 6, 2, .4, .95, "#ffc88a", (-2, 1.5))
    body += fire(place, *FIRE, 1.05)
    write_texture(folder, "Pictures/Campfire", place.image(body + place.sparks(9, 60, (560, 300, 1040, 600), halo="#ff9a4c")).convert("RGB"))
