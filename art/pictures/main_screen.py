"""The main screen's background: an evening village by the road. The hero stands left of the middle, before the sun."""
import math

import hours
from paper import glow, path
from place import Place
from scenery import house, lantern
from textures import write_texture

WIDTH, SUN, FLOOR = 1600, (630, 330), 520
TREES = [(60, 1.1, [(0, 0, 66), (-18, -90, 46), (-6, -210, 40), (30, -330, 30), (30, -560, 18)],
          [(120, -340, 210, 60, 1), (-60, -440, 290, 80, 1), (130, -470, 250, 74, 0)]),
         (1500, 1.12, [(0, 0, 64), (20, -110, 44), (0, -230, 36), (-24, -340, 26), (10, -560, 16)],
          [(-150, -372, 220, 60, 1), (60, -440, 280, 80, 1), (-130, -480, 240, 70, 0)])]


def village(place, houses, at):
    """Houses on one sheet, their windows alight."""
    drawn = [house(*one) for one in houses]
    place.defs += glow("window", "#ffb95e", .55, .4)
    light = "".join(f'<ellipse cx="{x}" cy="{y - height * .5}" rx="{width * 1.1}" ry="{height * 1.1}" fill="url(#window)"/>' for x, y, width, height, *_ in houses)
    return place.sheet(place.colour(at), "".join(shape for shape, _ in drawn), 7, 2, .3, .55, None, (1.4, 2)) + light + path("".join(panes for _, panes in drawn), 'fill="#ffdf9e"')


def string_of_lanterns(place, x1, y1, x2, y2, sag, count, size):
    """Lanterns on a line between two trees."""
    at = lambda t: (x1 + (x2 - x1) * t, y1 + (y2 - y1) * t + sag * 4 * t * (1 - t))     # noqa: E731
    middle = (at(.5)[0], 2 * at(.5)[1] - (y1 + y2) / 2)
    body = path(f"M{x1} {y1}Q{middle[0]:.0f} {middle[1]:.0f} {x2} {y2}", f'fill="none" stroke="{place.colour(.9)}" stroke-width="2.4"')
    for i in range(count):
        x, y = at((i + .5) / count)
        body += lantern(x, y + 12, size * (1 + .12 * math.sin(i * 2.1)), 12, place.colour(.92), place.lamp, place.accent)
    return body


def make(folder, name, hour):
    place = Place(getattr(hours, hour), width=WIDTH, tile=False)
    body = place.sky(*SUN, seed=13, sun=120, rings=((310, 190), (470, 265), (650, 345), (840, 430), (1040, 520)))
    body += place.peaks(61, 470, 230, .34, gap=(380, 900)) + place.peaks(66, 480, 140, .42, gap=(340, 940))
    far, edge = place.hills(35, 400, 14, .5)
    body += far + place.firs(50, edge, (28, 54), .55) + place.mist(.45, .55, 380, 450)
    near, edge = place.hills(38, 446, 10, .6)
    body += village(place, [(905, 444, 62, 50, 34), (1010, 448, 92, 74, 46), (1150, 448, 70, 104, 44), (1262, 450, 112, 70, 52)], .58) + near
    body += place.firs(92, edge, (50, 96), .66, (16, 40), .1) + place.mist(.48, .5, 420, 520) + place.warmth(*SUN)
    body += place.trees(TREES, 5, FLOOR + 4)
    body += string_of_lanterns(place, 92, 150, 830, -40, 60, 5, 1.05) + string_of_lanterns(place, 770, -40, 1496, 140, 60, 5, 1.05)
    body += place.road(7, FLOOR - 6, FLOOR + 84, earth=(.84, .91, .97))
    write_texture(folder, name, place.image(body + place.sparks(9, 54, (0, 200, WIDTH, 640), (*SUN, 190))).convert("RGB"))
