"""What heroes and ancients send flying. All that has a point has it on the right."""
import math

from paper import glow, gradient, path, polygon, smooth
from signs import EDGE, edged, glyph_sign
from sparks import DRAWINGS, soft, sprite, white

for sign, glyph in {"hammer": "thor-hammer", "crane": "paper-crane", "bell": "ringing-bell", "hourglass": "sands-of-time", "drum": "drum", "gong": "gong",
                    "fan": "handheld-fan", "cup": "teapot"}.items():
    DRAWINGS[sign] = (124, 124, glyph_sign(glyph))


@sprite(320, 96)
def blade(random):
    return "", (edged("M-150 -7H-104V7H-150Z", 6) + edged("M-96 -21H106L154 0L106 21H-96Z", 6, "M-96 0H154L106 21H-96Z") + edged("M-108 -42L-90 -34V34L-108 42Z", 6))


@sprite(128, 40)
def knife(random):
    return "", (f'<circle cx="-54" r="6" fill="none" stroke="{EDGE}" stroke-width="8"/><circle cx="-54" r="6" fill="none" stroke="#ffffff" stroke-width="3"/>'
                + edged("M-47 -4H-16V4H-47Z", 5, "M-47 0H-16V4H-47Z") + edged("M-10 -11Q24 -17 61 0Q24 12 -10 9Z", 5, "M-10 0H61Q24 12 -10 9Z")
                + edged("M-17 -15L-10 -13V13L-17 15Z", 4))


@sprite(512, 32)
def slash(random):
    return soft(3), white("M-250 0Q0 -22 250 0Q0 22 -250 0Z", .6, 'filter="url(#soft)"') + white("M-254 0Q0 -9 254 0Q0 9 -254 0Z")


@sprite(384, 72)
def spear(random):
    return "", edged("M-186 -4H90V4H-186Z", 5) + edged("M70 0L104 -28L188 0L104 28Z", 6, "M70 0H188L104 28Z")


@sprite(224)
def moon(random):
    return "", edged("M-20 -102A104 104 0 1 1 -20 102A118 118 0 0 0 -20 -102Z", 6, "M104 0A104 104 0 0 1 -20 102A118 118 0 0 0 40 0Z")


@sprite(128)
def ball(random):
    """Tongues of fire that all lean one way, since it turns."""
    def rim(turn, reach):
        return reach * math.cos(turn), reach * math.sin(turn)

    tongues, count = [], 9
    for i in range(count):
        turn = i * math.tau / count
        tongues += [rim(turn, 42), rim(turn + .34, random.uniform(54, 61)), rim(turn + .4, 47)]
    return "", white(smooth(tongues, True, .7), .7) + '<circle r="38" fill="#ffffff"/>'


def streak(points, wide):
    """A jagged line that thins out."""
    sides, last = ([], []), len(points) - 1
    for i, (x, y) in enumerate(points):
        (ax, ay), (bx, by) = points[max(0, i - 1)], points[min(last, i + 1)]
        half = wide * (1 - .75 * i / last) / 2 / math.hypot(bx - ax, by - ay)
        sides[0].append((x - (by - ay) * half, y + (bx - ax) * half))
        sides[1].append((x + (by - ay) * half, y - (bx - ax) * half))
    return polygon(sides[0] + sides[1][::-1])


def lightning(random, start, end, reach, forks, wide=13):
    """From start to end, never farther than reach from the straight way, with forks that die away beside it."""
    (ax, ay), (bx, by) = start, end
    long = math.dist(start, end)
    along, across = ((bx - ax) / long, (by - ay) / long), ((ay - by) / long, (bx - ax) / long)

    def place(way, aside):
        return ax + along[0] * way + across[0] * aside, ay + along[1] * way + across[1] * aside

    ways, way, side = [(0, 0)], 0, random.choice((-1, 1))
    while (way := way + long * random.uniform(.07, .19)) < long * .94:
        ways.append((way, side * reach * random.uniform(.15, .8)))
        side = -side if random.random() < .8 else side
    shapes = streak([place(*at) for at in ways + [(long, 0)]], wide)
    for way, aside in random.sample(ways[1:-1], min(forks, len(ways) - 2)):
        out = math.copysign(1, aside)
        fork = [(way, aside), (way + long * .05, aside + out * reach * .3), (way + long * .1, aside + out * reach * .2), (way + long * .17, out * reach)]
        shapes += streak([place(*at) for at in fork], wide * .55)
    return soft(6), white(shapes, .6, 'stroke="#ffffff" stroke-width="11" filter="url(#soft)"') + white(shapes)


@sprite(128, 448)
def strike(random):
    return lightning(random, (0, -210), (0, 210), 50, 3)


@sprite(448, 96)
def current(random):
    return lightning(random, (-210, 0), (210, 0), 34, 2, 11)


@sprite(160, 320)
def gate(random):
    rim = '<ellipse rx="62" ry="144" fill="none" stroke="{}" stroke-width="{}"/>'
    return glow("g", "#ffffff", .8, .6), '<ellipse rx="66" ry="148" fill="url(#g)"/>' + rim.format(EDGE, 17) + rim.format("#ffffff", 10)


@sprite(320, 96)
def veil(random):
    return gradient("g", [(0, "#ffffff", 0), (1, "#ffffff", 1)], 0, 0, -156, 60), path("M-156 20Q-80 -60 0 -8Q70 36 156 -26Q90 66 -6 20Q-80 -20 -156 20Z", 'fill="url(#g)"')


@sprite(176, 80)
def carp(random):
    return "", (edged("M-84 -26L-50 -6Q0 -40 60 -22Q84 -12 84 0Q84 12 60 22Q0 40 -50 6L-84 26L-72 0Z", 6, "M-50 6Q0 18 84 0Q84 12 60 22Q0 40 -50 6Z")
                + f'<circle cx="56" cy="-6" r="6" fill="{EDGE}"/>' + path("M30 -22Q20 0 30 22M4 -22Q-6 0 4 22", f'fill="none" stroke="{EDGE}" stroke-width="3"'))


@sprite(128, 256)
def crag(random):
    """A piece of the road, already coloured: it is still hot where it broke off."""
    def face(d, fill):
        return path(d, f'fill="{fill}"')

    outline = "M-44 126L-56 58L-34 18L-30 -40L-6 -118L16 -66L24 -12L46 34L54 84L46 126Z"
    heat = "M-26 126L-18 84L-32 52L-12 20L-16 -14M14 126L20 92L6 62L24 30"
    return gradient("hot", [(0, "#ff7a2a", 0), (1, "#ff7a2a", .85)], 20, 126), (
        path(outline, f'fill="{EDGE}" stroke="{EDGE}" stroke-width="7" stroke-linejoin="round"') + face(outline, "#8271a6")
        + face("M-6 -118L16 -66L24 -12L46 34L54 84L46 126H10L18 70L-4 24L4 -30Z", "#5b4c80") + face("M-6 -118L-30 -40L-34 18L-56 58L-50 92L-38 62L-22 26L-18 -34Z", "#c3b2dc")
        + path(outline, 'fill="url(#hot)"') + path(heat, 'fill="none" stroke="#ff8a2c" stroke-width="8" stroke-linejoin="round"')
        + path(heat, 'fill="none" stroke="#fff0b0" stroke-width="3" stroke-linejoin="round"'))


@sprite(144, 56)
def rocket(random):
    return "", edged("M-68 -2H-20V2H-68Z", 4) + edged("M-30 -14H30V14H-30Z", 6, "M-30 3H30V14H-30Z") + edged("M30 -23L68 0L30 23Z", 6)
