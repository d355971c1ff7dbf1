"""The loading picture: a boat among floating lanterns at night. The lower quarter stays dark and calm for a tip and a bar."""
import math
from random import Random

from hours import NIGHT
from paper import glow, mix, num, path, wave
from place import Place
from scenery import reed
from textures import write_texture

WIDTH, SHORE, MOON = 1600, 404, (1010, 190)


def water(place, random):
    body = f'<rect x="-64" y="{SHORE}" width="{WIDTH + 128}" height="{place.bottom - SHORE}" fill="{place.fade(.40, .97, SHORE, 660, (.45, place.colour(.74)))}"/>'
    glints = ""
    for _ in range(190):                                # narrow far off, wide near by
        near = random.random() ** 1.4
        y, long = SHORE + 6 + near * 240, random.uniform(16, 50) * (.5 + 2.2 * near)
        x = random.uniform(0, WIDTH)
        glints += f'<ellipse cx="{x:.0f}" cy="{y:.0f}" rx="{long:.0f}" ry="{.7 + 1.5 * near:.1f}" fill="{place.colour(.3)}" opacity="{random.uniform(.05, .26) * (1 - near * .75):.2f}"/>'
    y = SHORE + 5
    while y < 600:                                      # the moon's road
        part = (y - SHORE) / 200
        glints += (f'<ellipse cx="{MOON[0] + random.uniform(-12, 12) * (1 + part):.0f}" cy="{y:.0f}" rx="{random.uniform(20, 58) * (.7 + part * .7):.0f}" ry="{1.4 + 2 * part:.1f}" '
                   f'fill="{place.colour(.03)}" opacity="{max(0, .8 - part * .72):.2f}"/>')
        y += random.uniform(4, 7) * (1 + part * 1.4)
    return body + glints


def floating(place, x, y, size):
    """A square paper lantern on the water, with its light below it."""
    lamp, dark = "#ffcf7e", place.colour(.92)
    reflection = "".join(f'<ellipse cx="{num(x + math.sin(i * 2.2) * 3 * size)}" cy="{num(y + (6 + i * 7) * size)}" rx="{num((17 - i * 2.1) * size)}" ry="{num(1.9 * size)}" '
                         f'fill="{lamp}" opacity="{.75 - i * .1:.2f}"/>' for i in range(7))
    spot = f'transform="translate({num(x)} {num(y)}) scale({num(size * 10)}) scale(.1)"'
    return (f'<circle cx="{num(x)}" cy="{num(y - 12 * size)}" r="{num(74 * size)}" fill="url(#lamp)"/>' + reflection + f"<g {spot}>"
            + path("M-14 -30L14 -30L11 0H-11Z", 'fill="#fff0c8"') + path("M3 -30H14L11 0H2Z", f'fill="{lamp}"') + path("M-16 -33H16V-29H-16ZM-19 -1H19L14 5H-14Z", f'fill="{dark}"') + "</g>")


def sitting(place):
    """A traveller wrapped in a cloak, who holds the hands out to the right."""
    dark, cloth = place.colour(.94), place.accent
    return [("M-74 8Q-78 -40 -52 -66Q-34 -80 -10 -66Q14 -34 26 8Z", dark), ("M-50 -64Q-54 -96 -32 -104Q-18 -109 -8 -106Q-15 -101 -14 -95Q-10 -80 -16 -63Z", dark),
            ("M-51 -68Q-34 -77 -14 -67Q-12 -58 -18 -54Q-32 -49 -46 -55Q-54 -60 -51 -68Z", cloth), ("M-46 -60Q-74 -66 -92 -50Q-112 -36 -132 -44Q-120 -28 -96 -34Q-72 -40 -46 -50Z", mix(cloth, place.shade, .2)),
            ("M-24 -52L16 -34L14 -26L-30 -38Z", dark)]


def boat(place, x, y, size):
    dark, wood = place.colour(.94), mix(place.colour(.94), "#a06a4a", .5)
    parts = [("M-150 -22Q-120 4 0 6Q104 6 150 -30Q136 16 92 24H-96Q-134 20 -150 -22Z", dark), ("M-146 -16Q-118 9 0 11Q106 11 145 -23L143 -17Q108 17 0 17Q-120 15 -146 -16Z", mix(dark, place.colour(.4), .35)),
             ("M132 -14L146 -122Q150 -134 164 -128L163 -123Q153 -127 151 -118L138 -14Z", wood),
             *sitting(place), ("M2 -60L7 -62L62 34L70 52L60 56L52 38Z", wood)]
    spot = f'transform="translate({x} {y}) scale({size})"'
    lamp = (path("M160 -127V-112", f'stroke="{dark}" stroke-width="2"') + path("M152 -112H168Q186 -90 168 -68H152Q134 -90 152 -112Z", 'fill="#fff0c8"')
            + path("M161 -112H168Q186 -90 168 -68H161Q174 -90 161 -112Z", 'fill="#ffc46b"') + path("M150 -115H170V-110H150ZM150 -70H170V-65H150Z", f'fill="{dark}"'))
    shadow = f'<ellipse cx="{x}" cy="{y + 26 * size}" rx="{120 * size}" ry="{7 * size}" fill="{place.colour(1)}" opacity=".5"/>'
    light = "".join(f'<ellipse cx="{x + (160 + (-1) ** i * 4) * size:.0f}" cy="{y + (30 + i * 10) * size:.0f}" rx="{(22 - i * 2.4) * size:.0f}" ry="{2.4 * size:.1f}" fill="#ffcf7e" opacity="{.6 - i * .08:.2f}"/>' for i in range(7))
    return (shadow + light + f'<g {spot}><circle cx="160" cy="-90" r="150" fill="url(#lamp)"/></g>'
            + place.sheet("none", f"<g {spot}>" + "".join(path(d, f'fill="{colour}"') for d, colour in parts) + "</g>", 5, 0, .3, .8, "#ffe2b0", (-1.5, 1.5)) + f"<g {spot}>{lamp}</g>")


def make(folder):
    place, random = Place(NIGHT, lit="#d8ecff", shade="#0a1230", width=WIDTH, tile=False), Random(11)
    place.defs += glow("lamp", "#ffb454", .75, .35)
    body = place.sky(*MOON, seed=5, sun=62, rings=((250, 150), (420, 230), (610, 320), (800, 420), (1000, 520)), tones=(.30, .40, .50, .59, .68, .76),
                     core=(.10, .18))
    body += place.peaks(21, SHORE + 20, 210, .50, gap=(780, 1230)) + place.peaks(27, SHORE + 20, 130, .60, gap=(760, 1250))
    shore = wave(WIDTH, 4)
    edge = lambda x: SHORE - 16 + 12 * shore(x)         # noqa: E731
    body += place.sheet(place.colour(.68), place.land(edge), 6, 2, .2, .4) + place.firs(44, edge, (26, 66), .70, (8, 22), -.2, .1)
    body += water(place, random)
    for x, y, size in ((240, 428, .34), (420, 440, .42), (610, 424, .3), (742, 446, .46), (1240, 430, .34), (1392, 452, .5), (1120, 470, .55), (890, 486, .6), (330, 500, .74),
                       (1290, 530, .86), (1500, 500, .7), (90, 476, .6)):
        body += floating(place, x, y, size)
    body += boat(place, 640, 520, 1)
    reeds = "".join(reed(x, 735, random.uniform(120, 250), random) for x in (*(random.uniform(-10, 190) for _ in range(16)), *(random.uniform(1400, 1610) for _ in range(18))))
    body += place.sheet(place.colour(.93), reeds, 6, 0, .4, .5, place.colour(.4), (1.2, 1))
    write_texture(folder, "Pictures/Loading", place.image(body + place.sparks(7, 46, (0, 250, WIDTH, 640), (*MOON, 150), halo="#ffc46b")).convert("RGB"))
