"""What the mirrors remember: four scenes, each broken into shards, and two moments between them as clips."""
import math
from random import Random

from PIL import Image, ImageChops, ImageDraw, ImageFilter

import hours
from paper import glow, jagged, path, raster
from place import Place
from scenery import aqueduct, house, lantern, tower
from textures import write_texture

WIDTH, HEIGHT = 1280, 720
MIRROR = (860, 560)
FOLDER = "GUITextures/MemoryShard"
# For each kind of hero, by shard: its middle in the game's mirror (right, up), and its side: left, below, above, right.
LAYOUTS = {1: [((-266, 0), 0), ((100, -211), 1), ((60, 126), 2), ((305, 0), 3)],
           2: [((19, -95), 1), ((-265, 0), 0), ((93, 0), 3), ((-14, 179), 2)],
           3: [((-330, 0), 0), ((317, -2), 3), ((-32, 115), 2), ((4, -178), 1)]}


# ---- The scenes. Each is drawn with its lamps lit or out.

def new_place(hour, **more):
    place = Place(hour, width=WIDTH, tile=False, **more)
    place.defs += glow("lamp", "#ffb454", .8, .35)
    return place


def placed(x, y, size, body, facing=1):
    return f'<g transform="translate({x} {y}) scale({size * facing} {size})">{body}</g>'


def cut_out(place, x, y, size, parts, facing=1):
    return place.sheet("none", placed(x, y, size, "".join(path(d, f'fill="{colour}"') for d, colour in parts), facing), 5, 1, .3, .8, None, (1.5, 1.5))


def lamp(place, x, y, size, lit, string=10):
    dark = place.colour(.93)
    if lit:
        return lantern(x, y, size, string, dark, place.lamp, place.accent)
    cold = place.colour(.72)
    return placed(x, y, size, path(f"M-1 {-string}H1V2H-1Z", f'fill="{dark}"') + path("M-8 2H8Q27 24 8 46H-8Q-27 24 -8 2Z", f'fill="{cold}"')
                  + path("M-10 -1H10V4H-10ZM-10 44H10V49H-10Z", f'fill="{dark}"'))


def keeper(place, x, y, size, lit, hat=False, facing=1):
    """A walker in a cloak, a lantern on the pole before him."""
    dark = place.colour(.95)
    head = "M-44 -150Q0 -196 46 -150Q0 -142 -44 -150ZM-15 -152H17Q18 -124 0 -122Q-16 -126 -15 -152Z" if hat else "M-22 -122Q-32 -166 -4 -176Q14 -180 26 -170Q16 -164 18 -152Q22 -134 14 -120Z"
    parts = [("M-22 -24L-34 0H-12L-6 -24ZM6 -24L16 0H40L24 -8L22 -24Z", dark), ("M-48 -18Q-44 -92 -20 -126Q0 -136 18 -122Q36 -84 38 -20Q-4 -8 -48 -18Z", dark), (head, dark),
             ("M-22 -128Q0 -136 18 -124Q18 -114 12 -110Q-6 -106 -20 -114Q-46 -104 -72 -112Q-50 -118 -22 -128Z", place.accent),
             ("M6 -104L52 -92L50 -80L2 -84Z", dark), ("M30 -30L84 -212Q90 -224 108 -218L107 -213Q93 -217 89 -208L35 -28Z", dark)]
    return cut_out(place, x, y, size, parts, facing) + lamp(place, x + 106 * size * facing, y - 206 * size, size, lit)


def road(lit):
    place = new_place(hours.DUSK if lit else hours.STORM)
    body = place.sky(640, 300, seed=4, sun=96) + place.peaks(8, 450, 220, .35, gap=(430, 860)) + place.peaks(9, 466, 130, .44, gap=(400, 880))
    far, edge = place.hills(12, 430, 18, .55)
    body += far + place.firs(13, edge, (30, 60), .6) + "".join(lamp(place, x, edge(x) - 40, .34, lit, 0) for x in range(150, 1200, 130)) + place.mist(.48, .5, 430, 540)
    trees = [(90, 1.15, [(0, 0, 64), (-14, -110, 44), (6, -240, 36), (40, -360, 28), (40, -560, 16)], [(150, -380, 230, 62, 1), (-40, -450, 290, 80, 1), (180, -480, 260, 74, 0)]),
             (1200, 1.15, [(0, 0, 62), (18, -120, 42), (-4, -250, 34), (-30, -360, 26), (0, -560, 16)], [(-160, -390, 230, 62, 1), (50, -450, 280, 80, 1), (-150, -490, 250, 72, 0)])]
    body += place.trees(trees, 5, 580) + place.road(7, 566, 650)
    return place, body + keeper(place, 300, 618, 1.05, lit, True) + keeper(place, 560, 624, 1.32, lit) + keeper(place, 820, 616, .8, lit) + keeper(place, 975, 620, 1.08, False, True)


def crown(lit):
    place = new_place(hours.CAVE, lit="#d8fff0", shade="#0a1c30")
    dark, stone, gold = place.colour(.94), place.colour(.74), "#ffc46b"
    body = place.hollow(640, 320, 6) + place.teeth(3, lambda x: 520, (70, 210), .58) + place.teeth(4, lambda x: -10, (90, 260), .8, hanging=True) + place.mist(.4, .5, 440, 580)
    body += place.road(3, 572, 660, grass=False)
    throne = [("M-230 0V-26H-180V-54H180V-26H230V0Z", place.colour(.82)), ("M-112 -54V-300L-84 -372L-52 -320L0 -420L52 -320L84 -372L112 -300V-54Z", stone),
              ("M-140 -54V-170H-92V-54ZM92 -54V-170H140V-54Z", place.colour(.84))]
    robe = [("M-96 -46Q-92 -150 -66 -214Q-50 -238 -34 -244Q-42 -310 0 -316Q42 -310 34 -244Q50 -238 66 -214Q92 -150 96 -46Q40 -30 0 -44Q-40 -30 -96 -46Z", dark),
            ("M-20 -254Q-24 -294 0 -298Q24 -294 20 -254Q0 -240 -20 -254Z", "#05070f"), ("M-12 -232H12L22 -44H-22Z", "#6a3a8c"),
            ("M-38 -312L-46 -362L-22 -338L0 -374L22 -338L46 -362L38 -312Q0 -324 -38 -312Z", gold)]
    body += cut_out(place, 640, 600, 1.08, throne) + f'<circle cx="640" cy="235" r="130" fill="url(#lamp)"/>' + cut_out(place, 640, 600, 1.08, robe)
    body += place.glowing(5, [(190, 600, 150), (330, 590, 70), (980, 596, 90), (1110, 604, 170)], "#8fe6f2")
    return place, body + keeper(place, 280, 664, .8, False) + keeper(place, 1010, 668, .74, False, True, -1)


def gate(lit):
    place = new_place(hours.FROST, lit="#fff4e6")
    dark, red, snow = place.colour(.92), "#a8403c", place.colour(.04)
    body = place.sky(700, 330, seed=9, sun=70) + place.peaks(31, 500, 380, .4, gap=(560, 840)) + place.peaks(33, 530, 240, .54, gap=(520, 880))
    body += place.firs(7, lambda x: 556, (70, 140), .68, (18, 46), .1) + place.mist(.3, .55, 470, 590) + place.road(5, 566, 660, at=(.2, .42), earth=(.6, .75, .88), grass=False, snow=True)
    parts = [("M-170 0V-330H-132V0ZM132 0V-330H170V0ZM-200 -270V-296H200V-270Z", red), ("M-132 0V-270H-8V0ZM8 0V-270H132V0Z", place.colour(.8)),
             ("M-60 -140V-156H60V-140Z", dark), ("M-270 -376Q-220 -346 -160 -376L-120 -412H120L160 -376Q220 -346 270 -376Q246 -322 180 -326H-180Q-246 -322 -270 -376Z", dark),
             ("M-256 -376Q-214 -354 -164 -382L-124 -424Q0 -436 124 -424L164 -382Q214 -354 256 -376Q210 -338 152 -368L116 -404H-116L-152 -368Q-210 -338 -256 -376Z", snow)]
    walls, panes = house(290, 590, 170, 130, 70)
    body += cut_out(place, 700, 596, 1.05, parts) + '<circle cx="290" cy="500" r="210" fill="url(#lamp)"/>' + place.sheet(dark, walls, 7, 2, .3, .7) + path(panes, 'fill="#ffdf9e"')
    return place, body + keeper(place, 1030, 626, .95, lit, True, -1) + place.sparks(4, 150, (0, 0, WIDTH, HEIGHT), colour="#ffffff", halo="#dfe6f5")


def homecoming(lit):
    place = new_place(hours.NIGHT, lit="#ffe0b0" if lit else "#d8ecff", shade="#0a1230")
    random, dark = Random(3), place.colour(.95)
    body = place.sky(880, 210, seed=5, sun=60, tones=(.30, .40, .50, .59, .68, .76), core=(.10, .18)) + place.peaks(41, 450, 170, .52)
    for y, at, size in ((470, .62, .7), (530, .72, 1), (590, .8, 1.3)):
        roofs = [house(x + random.uniform(-20, 20), y, random.uniform(64, 104) * size, random.uniform(46, 100) * size, 42 * size) for x in range(30, WIDTH, int(125 * size))]
        body += place.sheet(place.colour(at), "".join(walls for walls, _ in roofs) + place.land(lambda x: y - 4), 7, 2, .3, .5)
        body += path("".join(panes for _, panes in roofs), f'fill="{"#ffdf9e" if lit else place.colour(at + .1)}"') + place.mist(.5, .3, y - 40, y + 30)
    if lit:
        body += place.warmth(690, 380, strength=.6)
    post = [("M-10 0V-330H10V0ZM-30 0V-22H30V0Z", dark), ("M0 -312Q-60 -356 -112 -318L-108 -310Q-60 -338 0 -292Z", dark), ("M-22 -330L0 -362L22 -330Z", dark)]
    return place, body + place.road(9, 610, 690) + cut_out(place, 830, 660, 1, post) + keeper(place, 548, 662, 1.56, lit)


SCENES = {1: road, 2: crown, 3: gate, 4: homecoming}


def picture(scene, lit=True):
    place, body = scene(lit)
    return place.image(body).convert("RGB")


# ---- Mirrors

def glass_outline(grow=0):
    w, h, corner = MIRROR[0] / 2 + grow, MIRROR[1] / 2 + grow, 46 + grow * .6
    return [(-w + corner, -h), (w - corner, -h), (w, -h + corner), (w, h - corner), (w - corner, h), (-w + corner, h), (-w, h - corner), (-w, -h + corner)]


def sides(seed):
    """The outlines of the left, lower, upper and right shard, seen from the middle with y down."""
    random = Random(seed)
    left, right = (-150 + random.uniform(-24, 24), 30), (150 + random.uniform(-24, 24), 64)
    crack = lambda a, b: jagged(a, b, random, .1, 2)         # noqa: E731
    up_left, down_left, up_right, down_right = crack(left, (-270, -300)), crack(left, (-250, 300)), crack(right, (250, -300)), crack(right, (300, 300))
    middle = crack(left, right)
    return [[*up_left[::-1], *down_left, (-500, 300), (-500, -300)], [*down_left[::-1], *middle, *down_right],
            [*up_left[::-1], *middle, *up_right], [*up_right[::-1], *down_right, (500, 300), (500, -300)]]


def mask_of(points, size=MIRROR, fine=3):
    mask = Image.new("L", (size[0] * fine, size[1] * fine))
    ImageDraw.Draw(mask).polygon([((x + size[0] / 2) * fine, (y + size[1] / 2) * fine) for x, y in points], 255)
    return mask.resize(size, Image.BOX)


def shard_of(scene, outline, middle):
    """With a bright edge, and so much nothing around it that the given point is its middle."""
    whole = ImageChops.multiply(mask_of(outline), mask_of(glass_outline())).filter(ImageFilter.MinFilter(3))
    edge = ImageChops.subtract(whole, whole.filter(ImageFilter.MinFilter(5))).point(lambda value: value * .7)
    piece = Image.composite(Image.new("RGB", MIRROR, "#e0fbff"), scene, edge)
    piece.putalpha(whole)
    x, y = MIRROR[0] // 2 + middle[0], MIRROR[1] // 2 - middle[1]
    left, top, right, bottom = whole.getbbox()
    across, up = max(x - left, right - x) + 2, max(y - top, bottom - y) + 2
    return piece.crop((x - across, y - up, x + across, y + up))


def make_mirror(folder, number):
    margin = (WIDTH - HEIGHT * MIRROR[0] / MIRROR[1]) / 2
    scene = picture(SCENES[number]).resize(MIRROR, Image.LANCZOS, (margin, 0, WIDTH - margin, HEIGHT))
    for kind, shards in LAYOUTS.items():
        outlines = sides(kind * 10 + number)
        for shard, (middle, side) in enumerate(shards, 1):
            write_texture(folder, f"{FOLDER}/mirror_{number}_{kind}_{shard}", shard_of(scene, outlines[side], middle))


def make_frame(folder):
    width, height = MIRROR[0] + 140, MIRROR[1] + 140
    outline = lambda grow: "M" + "L".join(f"{x} {y}" for x, y in glass_outline(grow)) + "Z"      # noqa: E731
    studs = "".join(placed(x, y, 1, path("M0 -26L20 0L0 26L-20 0Z", 'fill="#c9a45c" stroke="#5a3a2c" stroke-width="3"') + path("M0 -14L10 0L0 14L-10 0Z", 'fill="#8fe6f2"'))
                    for x, y in ((0, -MIRROR[1] / 2 - 26), (0, MIRROR[1] / 2 + 26), (-MIRROR[0] / 2 - 24, 0), (MIRROR[0] / 2 + 24, 0)))
    body = (path(outline(36), 'fill="#0c0f22" opacity=".6" filter="url(#soft)" transform="translate(0 8)"') + path(outline(32), 'fill="#8a6238" stroke="#3a2430" stroke-width="4"')
            + path(outline(24), 'fill="none" stroke="#f0d08a" stroke-width="5"') + path(outline(10), 'fill="#171b33" stroke="#c9a45c" stroke-width="4"') + studs)
    write_texture(folder, f"{FOLDER}/frame", raster(f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" viewBox="{-width / 2} {-height / 2} {width} {height}">'
                                                    f'<filter id="soft"><feGaussianBlur stdDeviation="9"/></filter>{body}</svg>'))


# ---- Clips: the camera drifts over a scene, while light leaves it or comes back from one point

def watch(lit):
    """The tower above the road, whose lamp is the last to go out."""
    place = new_place(hours.HARVEST if lit else hours.STORM)
    body = place.sky(380, 280, seed=6, sun=80) + place.peaks(15, 470, 210, .36, gap=(200, 600))
    far, edge = place.hills(21, 470, 24, .52, extra=aqueduct(150, 486, 56, 130) + tower(900, 452, 1.7))
    body += far + "".join(lamp(place, x, edge(x) - 30, .3, lit, 0) for x in range(120, 1260, 95)) + lamp(place, 900, 226, .62, lit, 0)
    body += place.firs(17, lambda x: 560, (60, 130), .66, (16, 44), .1) + place.mist(.5, .5, 470, 600) + place.road(8, 580, 664)
    return place, body + keeper(place, 430, 636, 1.2, lit, True)


def rekindled(lit):
    """One lantern under great trees, and the others that take their light from it."""
    place = new_place(hours.FOREST if lit else hours.GLOOM)
    body = place.sky(640, 330, seed=8, sun=70) + place.firs(23, lambda x: 500, (90, 190), .46, (20, 60), 0) + place.mist(.4, .5, 420, 560)
    trees = [(150, 1.2, [(0, 0, 66), (14, -120, 46), (-6, -250, 36), (24, -380, 26), (20, -560, 16)], [(170, -360, 240, 62, 1), (-50, -440, 290, 80, 1), (190, -490, 250, 72, 0)]),
             (1130, 1.2, [(0, 0, 66), (-16, -120, 46), (8, -250, 36), (-22, -380, 26), (-10, -560, 16)], [(-170, -370, 240, 62, 1), (60, -450, 290, 80, 1), (-180, -500, 250, 72, 0)])]
    body += place.trees(trees, 9, 590, lanterns=(0, 1) if lit else ()) + place.road(12, 574, 656)
    return place, body + keeper(place, 600, 632, 1.3, lit)


CLIP, FRAME_RATE, SECONDS = (768, 432), 15, 9
CLIPS = {"Story1": (watch, (900, 240), False), "Story2": (rekindled, (738, 374), True)}


def spread(origin, progress):
    mask = Image.new("L", (WIDTH // 8, HEIGHT // 8))
    x, y, radius = origin[0] / 8, origin[1] / 8, max(0, progress * 1.35 - .15) ** 1.6 * WIDTH / 8
    if radius:
        ImageDraw.Draw(mask).ellipse((x - radius, y - radius, x + radius, y + radius), 255)
    return mask.filter(ImageFilter.GaussianBlur(7)).resize((WIDTH, HEIGHT), Image.BILINEAR)


def with_embers(frame, time):
    random, draw = Random(1), ImageDraw.Draw(frame, "RGBA")
    for _ in range(46):
        x, y, rise, phase = random.uniform(0, WIDTH), random.uniform(0, HEIGHT), random.uniform(14, 44), random.uniform(0, 7)
        x, y, size = x + 22 * math.sin(time * .9 + phase), (y - rise * time) % HEIGHT, random.uniform(1.6, 3.4)
        draw.ellipse((x - size, y - size, x + size, y + size), (255, 226, 168, int(130 + 100 * math.sin(time * 2 + phase))))
    return frame


def make_clip(folder, name):
    scene, origin, ends_lit = CLIPS[name]
    before, after = picture(scene, not ends_lit), picture(scene, ends_lit)
    if ends_lit:
        before = before.point(lambda value: value * .6)
    else:
        after = after.point(lambda value: value * .45)
    frames, count = [], FRAME_RATE * SECONDS
    for number in range(count):
        progress = number / (count - 1)
        out = .22 * (1 + math.cos(progress * math.pi)) / 2
        view = (origin[0] * out, origin[1] * out, WIDTH - (WIDTH - origin[0]) * out, HEIGHT - (HEIGHT - origin[1]) * out)
        frames.append(with_embers(Image.composite(after, before, spread(origin, progress)), number / FRAME_RATE).resize(CLIP, Image.BICUBIC, view))
    write_texture(folder, f"VideoClip/{name}_poster", frames[0])
    frames[0].save(folder / f"VideoClip/{name}.video.webp", save_all=True, append_images=frames[1:], duration=round(1000 / FRAME_RATE), quality=72, method=2, kmin=0, kmax=1)
