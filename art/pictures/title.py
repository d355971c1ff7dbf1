"""The title: a traveller with a lantern before the evening sun, and the sign with the game's name. Scarf and lanterns move, so they are pieces of their own."""
import math
from random import Random

from hours import DUSK
from paper import glow, mix, path, raster, sheet, svg
from PIL import Image, ImageDraw, ImageFont
from place import Place
from scenery import aqueduct, lantern, tower, tuft
from textures import Sprite, write_atlas, write_texture

WIDTH, SUN = 1600, (800, 372)
SIZE, NECK = 1.14, (8, -146)                            # of the traveller, who stands at (800, 586)
REACH = {"light": 140, "scarf_far": 130, "scarf_near": 180, "traveller": 236, "lamp": 100, "lantern": 190}     # half of each piece's square
TREES = [(215, 1.12, [(0, 0, 66), (-22, -90, 46), (-30, -210, 40), (6, -330, 30), (-30, -540, 18)],
          [(-170, -330, 250, 70, 0), (120, -318, 200, 58, 1), (-150, -430, 290, 80, 1), (20, -500, 280, 84, 1)]),
         (1392, 1.06, [(0, 0, 60), (16, -110, 42), (0, -230, 36), (-20, -340, 26), (20, -540, 16)],
          [(-135, -352, 210, 60, 1), (170, -300, 220, 62, 0), (160, -420, 260, 74, 1), (10, -508, 280, 84, 1)])]


def figure(place):
    """[(name, where it turns, its shapes)] of the traveller, seen from behind, from back to front: cloak and hood, a sword across the back, a lantern on a rod,
    one strong colour in the scarf. The feet stand at 0."""
    dark, cloth, brass = place.colour(.9), place.accent, "#c9a45c"
    deep, wood = mix(cloth, place.shade, .35), "#8a5a4a"
    far, near, *body = [("M8 -146Q36 -150 56 -132Q76 -114 104 -122Q88 -110 70 -112Q48 -116 34 -130Q22 -138 8 -137Z", deep),
             ("M8 -150Q40 -166 66 -152Q92 -138 122 -156Q134 -164 150 -160Q130 -152 120 -142Q92 -122 62 -138Q38 -150 10 -140Z", cloth),
             ("M-19 -66L-1 -64L-7 -34L-14 -4L-13 3H-37Q-36 -3 -27 -6L-24 -34ZM-2 -62L19 -66L23 -34L29 -6Q39 -3 41 3H17L16 -4L9 -34Z", dark),
             ("M-48 -101L-100 -112L-99 -107L-49 -95Z", wood),
             ("M-22 -140Q-40 -130 -52 -106Q-60 -101 -57 -94Q-51 -88 -45 -94L-30 -104L-18 -116Z", dark),     # arm
             ("M-27 -138Q-16 -150 0 -151Q18 -150 27 -139Q34 -112 44 -88Q56 -64 80 -50Q64 -49 54 -43Q45 -47 37 -38Q28 -45 20 -37Q12 -44 4 -39Q-6 -46 -14 -42"
              "Q-20 -50 -27 -50Q-33 -104 -27 -138Z", dark),
             ("M33 -160L38 -157L-12 -64L-18 -67Z", mix(dark, brass, .55)), ("M22 -155L40 -145L38 -141L20 -151Z", brass),       # sheath and hilt
             ("M32 -158L39 -171L44 -168L37 -155Z", wood), ("M37 -173L44 -178L49 -171L43 -167Z", brass),
             ("M-17 -150Q-22 -186 1 -195Q13 -200 27 -196Q18 -192 19 -186Q23 -168 17 -150Z", dark),
             ("M-17 -153Q0 -162 17 -153Q20 -142 12 -138Q0 -133 -13 -138Q-21 -144 -17 -153Z", cloth)]
    lamp = (path("M-98 -110V-92", f'stroke="{dark}" stroke-width="1.6"') + path("M-106 -92H-90Q-72 -70 -90 -48H-106Q-124 -70 -106 -92Z", 'fill="#fff0c4"')
            + path("M-97 -92H-90Q-72 -70 -90 -48H-97Q-84 -70 -97 -92Z", 'fill="#ffc46b"') + path("M-108 -95H-88V-90H-108ZM-108 -50H-88V-45H-108Z", f'fill="{dark}"')
            + path("M-99.5 -45H-96.5V-30H-99.5Z", f'fill="{cloth}"'))
    cut = lambda *parts: '<g filter="url(#cut)">' + "".join(path(d, f'fill="{colour}"') for d, colour in parts) + "</g>"     # noqa: E731
    return [("light", (-98, -70), '<circle cx="-98" cy="-70" r="120" fill="url(#hand)"/>'), ("scarf_far", NECK, cut(far)), ("scarf_near", NECK, cut(near)),
            ("traveller", (0, 0), cut(*body)), ("lamp", (-98, -110), lamp)]


def make_figure(folder):
    """What moves on the title, each piece round its own place, and the lanterns of the trees."""
    place, sprites = Place(DUSK), []
    defs = glow("hand", "#ffc46b", 1, .42) + glow("lamp", place.lamp, .85, .3) + sheet("cut", (-250, -250, 250, 250), 5, 0, place.shade, .3, "#fff0cf", .95, (2, 1.5))
    pieces = figure(place) + [("lantern", (0, 0), lantern(0, 70, 1, 70, place.colour(.92), place.lamp, place.accent))]
    for name, (x, y), body in pieces:
        half = REACH[name]
        sprites.append(Sprite(name, raster(svg((-half, -half, half, half), defs, f'<g transform="scale({SIZE}) translate({-x} {-y})">{body}</g>'), 2)))
    write_atlas(folder, "Atlases/TitleFigure", sprites)


def make(folder):
    place = Place(DUSK, width=WIDTH, tile=False)
    body = place.sky(*SUN, seed=8, sun=128, rings=((300, 196), (450, 270), (620, 345), (800, 430), (980, 520)))
    body += place.peaks(61, 560, 250, .34, gap=(560, 1010)) + place.peaks(64, 580, 170, .42, gap=(500, 1060))
    far, edge = place.hills(33, 500, 14, .5, extra=tower(1150, 508, .95) + aqueduct(290, 512))
    body += far + place.firs(50, edge, (30, 60), .56) + place.mist(.45, .6, 470, 560)
    near, edge = place.hills(38, 556, 12, .62)
    body += near + place.firs(92, edge, (60, 120), .66, (14, 36), -.3) + place.mist(.48, .6, 520, 640)
    body += place.warmth(SUN[0], SUN[1] + 30) + place.trees(TREES, 5, 640)
    random = Random(4)
    hill = lambda x: 640 - 58 * math.exp(-((x - 800) / 170) ** 2) + 4 * math.sin(x / 130)       # noqa: E731
    ground = place.land(hill)
    for _ in range(70):
        x = random.uniform(0, WIDTH)
        ground += tuft(x, hill(x) + 2, random.uniform(12, 30), random)
    body += place.sheet(place.fade(.84, .97, 580, 720), ground, 10, -3, .5, .75, None, (1, 3))
    body += place.sheet(place.colour(1), place.land(lambda x: 684 + 5 * math.sin(x / 90) - 10 * math.exp(-((x - 800) / 400) ** 2)), 9, -3, .5, .12, None, (0, 2))
    write_texture(folder, "Pictures/Title", place.image(body + place.sparks(7, 60, (0, 240, WIDTH, 680), (*SUN, 190))).convert("RGB"))


def make_sign(folder):
    """The o of the second word is a lantern."""
    size, width, height, base = 132, 1000, 250, 150
    font = ImageFont.truetype("/usr/share/fonts/truetype/vollkorn/Vollkorn-Black.ttf", size)
    before, after, round_letter = "Lantern R", "ad", font.getlength("o") + 4
    left = (width - font.getlength(before) - round_letter - font.getlength(after)) / 2
    x = left + font.getlength(before) + round_letter / 2 + 1
    text = lambda at, words: f'<text x="{at:.1f}" y="{base}" font-family="Vollkorn" font-weight="900" font-size="{size}">{words}</text>'   # noqa: E731
    letters = text(left, before) + text(x + round_letter / 2 + 1, after)
    place = Place(DUSK)
    dark, middle, wide, high = place.colour(.9), base - 31, 36, 34
    defs = sheet("cut", (-40, -40, width + 40, height + 40), 8, 5, place.shade, .5, "#ffedcc", 1, (2, 3)) + glow("light", "#ffc46b", 1, .5)
    ribs = "".join(path(f"M{x} {middle - high}Q{x + bend} {middle} {x} {middle + high}", 'fill="none" stroke="#d98a3a" stroke-width="2" opacity=".55"') for bend in (-42, 0, 42))
    lamp = (f'<ellipse cx="{x}" cy="{middle}" rx="{wide}" ry="{high}" fill="#ffe9b4"/>'
            + path(f"M{x + 6} {middle - high}A{wide} {high} 0 0 1 {x + 6} {middle + high}Q{x + 30} {middle} {x + 6} {middle - high}Z", 'fill="#ffb95e"') + ribs
            + path(f"M{x - 17} {middle - high - 5}H{x + 17}V{middle - high + 4}H{x - 17}ZM{x - 17} {middle + high - 4}H{x + 17}V{middle + high + 5}H{x - 17}Z", f'fill="{dark}"')
            + path(f"M{x - 2} {middle + high + 5}H{x + 2}V{middle + high + 22}L{x + 5} {middle + high + 40}H{x - 5}L{x - 2} {middle + high + 22}Z", f'fill="{place.accent}"'))
    body = f'<circle cx="{x}" cy="{middle}" r="110" fill="url(#light)"/><g filter="url(#cut)" fill="{dark}">{letters}</g><g filter="url(#cut)">{lamp}</g>'
    write_texture(folder, "Pictures/TitleSign", raster(svg((0, 0, width, height), defs, body)), None)


def make_icon(folder):
    """The window's: a lantern at nightfall."""
    size = 256
    place = Place(DUSK, width=size, height=size, tile=False)
    body = place.sky(128, 118, seed=8, rings=((104, 104), (150, 150)), tones=(.62, .76, .9), sun=0, core=(.34, .48))
    body += place.sheet(place.colour(.9), place.land(lambda x: 222 - 14 * math.exp(-((x - 128) / 70) ** 2)), 8, -3, .5, .75, None, (1, 3))
    place.defs += glow("lamp", "#ff9a5c", .7, .12)
    picture = place.image(body + lantern(128, 42, 3.1, 60, place.colour(.9), "#ffb95e", place.accent)).convert("RGBA")
    mask = Image.new("L", (4 * size, 4 * size))
    ImageDraw.Draw(mask).rounded_rectangle((0, 0, 4 * size - 1, 4 * size - 1), 4 * 52, 255)
    picture.putalpha(mask.resize((size, size), Image.LANCZOS))
    write_texture(folder, "Pictures/Icon", picture.resize((128, 128), Image.LANCZOS), None)
