"""The suns of the upper difficulties, one for each map: black, and with one colour about them. And the outlines of what is torn round them."""
import math
from random import Random

from paper import glow, gradient, limb, mix, num, path, polygon, smooth


def torn(outline, x, y, rx, ry, sheet=0, random=None):
    """A hole whose reach is told by outline(angle, number of the sheet, random)."""
    turns = [(a, outline(a, sheet, random)) for a in (math.tau * j / 48 for j in range(48))]
    return smooth([(x + math.cos(a) * rx * reach, y + math.sin(a) * ry * reach) for a, reach in turns], True, .9)


def smoke(a, sheet, random):
    return 1 + random.uniform(-.16, .16)


def circle(a, sheet, random):
    return 1


def lids(a, sheet, random):
    return 1 / (abs(math.cos(a)) ** 1.25 + abs(math.sin(a)) ** 1.25) ** .8


def flame(a, sheet, random):
    up = max(0, -math.sin(a))
    return .86 + .9 * up ** 7 - .18 * up * (1 - up)


def whirl(a, sheet, random):
    return 1 + .24 * math.sin(2 * a - 1.2 * sheet)


# ---- what all are made of

def halo(place, x, y, r, colour, strength=1):
    name = place.name()
    place.defs += glow(name, colour, strength, .5)
    return f'<circle cx="{x}" cy="{y}" r="{r}" fill="url(#{name})"/>'


def disc(place, x, y, r, rim=5):
    return f'<circle cx="{x}" cy="{y}" r="{r}" fill="{place.colour(.05)}"/><circle cx="{num(x + rim * .5)}" cy="{num(y + rim * .7)}" r="{r - rim}" fill="{place.colour(1)}"/>'


def black(place, shapes, edge=(3, 3)):
    return place.sheet(place.colour(1), shapes, 0, 0, 0, 1, place.colour(.05), edge)


# ---- Hell

def risen(place, x, y, accent):
    """It has come up too near."""
    return halo(place, x, y, 277, accent) + disc(place, x, y, 132)


def eye(place, x, y, accent):
    slit = path(f"M{x} {y - 78}Q{x + 30} {y} {x} {y + 78}Q{x - 30} {y} {x} {y - 78}Z", f'fill="{place.colour(.1)}"')
    return halo(place, x, y, 210, accent, .8) + disc(place, x, y, 92) + halo(place, x, y, 70, accent, .7) + slit


def mock_suns(place, x, y, accent):
    """One stands in its ring, with two that aren't there."""
    rings = "".join(f'<circle cx="{x}" cy="{y}" r="{r}" fill="none" stroke="{accent}" stroke-width="{wide}" opacity="{strength}"/>' for r, wide, strength in ((168, 5, .8), (178, 16, .16)))
    beside = "".join(halo(place, x + side, y, 70, accent, .9) + disc(place, x + side, y, 20, 4) for side in (-168, 168))
    return halo(place, x, y, 170, accent, .8) + rings + beside + disc(place, x, y, 58)


def rotten(place, x, y, accent):
    """It hangs there like the last fruit, and drips."""
    drops = "".join(path(limb([(x + dx, y), (x + dx, y + long)], [2 * wide, 2 * wide])) + f'<circle cx="{x + dx}" cy="{y + long}" r="{num(wide * 1.15)}"/>'
                    for dx, wide, long in ((-46, 6, 70), (-24, 8, 112), (0, 6, 88), (22, 10, 158), (44, 6, 78)))
    stalk = path(limb([(x, y - 50), (x + 6, y - 92), (x + 36, y - 118)], [15, 10, 13]))
    return halo(place, x, y + 20, 200, accent) + black(place, f'<circle cx="{x}" cy="{y}" r="68"/>{drops}{stalk}')


def candle(place, x, y, accent):
    """It burns, but gives no light."""
    shape = path("M0 -170C16 -90 74 -40 74 26A74 74 0 0 1 -74 26C-74 -30 -10 -80 0 -170Z", f'transform="translate({x} {y})"')
    return halo(place, x, y, 240, accent) + black(place, shape, (5, 4))


# ---- Insane

def rent(place, x, y, accent):
    """None is left: the sky has torn from above."""
    random, left, right, top, low = Random(3), [], [], -place.above - 40, y + 190
    for part in (i / 20 for i in range(21)):
        at, height, wide = x - 60 + 230 * part - 30 * math.sin(11 * part), top + (low - top) * part, 84 * (1 - part) ** .7 + 2
        left.append((at - wide * random.uniform(.6, 1.2), height))
        right.append((at + wide * random.uniform(.6, 1.2), height + random.uniform(-8, 8)))
    name = place.name()
    place.defs += gradient(name, [(0, place.colour(1)), (.35, mix(accent, place.colour(1), .55)), (1, accent)], -20, low)
    return halo(place, x + 60, y, 300, accent, .7) + place.sheet(f"url(#{name})", path(polygon(left + right[::-1])), 0, 0, 0, 1, place.colour(.1), (5, 2))


def halves(place, x, y, accent):
    """It has broken in two, and crumbles."""
    random, r, body = Random(12), 100, ""
    crack = [(x + dx, y + dy) for dx, dy in ((-16, -r), (14, -62), (-20, -28), (18, 8), (-12, 44), (12, r))]
    for side, move in ((-1, "-20 12"), (1, "24 -14")):
        rim = [(x + side * r * math.sin(a), y + r * math.cos(a)) for a in (math.pi * i / 20 for i in range(1, 20))]
        body += f'<g transform="translate({move}) rotate({8 * side} {x} {y})">{path(polygon(crack + rim))}</g>'
    for dx, dy, size in ((8, 126, 15), (-26, 146, 9), (34, 158, 11), (4, 182, 7), (-4, -132, 8)):
        body += path(polygon([(x + dx + size * random.uniform(.7, 1.2) * math.cos(a), y + dy + size * math.sin(a)) for a in (0, 1.4, 2.9, 4.4)]))
    return halo(place, x, y, 230, accent) + black(place, body)


def vortex(place, x, y, accent):
    """It drinks the sky."""
    arms = ""
    for start in (.4, .4 + math.tau / 3, .4 + 2 * math.tau / 3):
        turns = [(start + .19 * i, 34 + 8.5 * i) for i in range(18)]
        arms += path(limb([(x + far * math.cos(a), y + far * .78 * math.sin(a)) for a, far in turns], [62 - 3.6 * i for i in range(18)]))
    return halo(place, x, y, 250, accent, .9) + black(place, f'<ellipse cx="{x}" cy="{y}" rx="66" ry="56"/>' + arms, (2, 3))


def phases(place, x, y, accent):
    """Five moments of one that dies: what is left of it smoulders."""
    ember, rim, air, body = place.name(), mix(accent, place.colour(.6), .45), "", ""
    place.defs += gradient(ember, [(0, mix(accent, place.colour(.3), .25)), (1, mix(accent, place.colour(1), .6))], y - 90, y + 110)
    for i, r, shadow in ((-2, 36, 3), (-1, 50, 1.2), (0, 68, 0), (1, 50, 1.2), (2, 36, 3)):
        at, up, side = x + i * 150, y + 22 * i * i - 30, int(i < 0)
        air += halo(place, at, up, r * 2.3, accent, .7)
        body += f'<circle cx="{at}" cy="{up}" r="{r}" fill="{place.colour(1)}" stroke="{rim}" stroke-width="2.5"/>'
        if shadow:
            body += path(f"M{at} {up - r}A{r} {r} 0 0 {side} {at} {up + r}A{num(r * shadow)} {num(r * shadow)} 0 0 {1 - side} {at} {up - r}Z", f'fill="url(#{ember})"')
    return air + body


def whole(place, x, y, accent):
    """So near that it fills the sky."""
    return halo(place, x, y, 330, accent) + f'<circle cx="{x}" cy="{y}" r="216" fill="{accent}"/><circle cx="{x + 2}" cy="{y + 3}" r="212" fill="{place.colour(1)}"/>'
