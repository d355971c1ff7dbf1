"""The particles of all effects: white, so that an effect's colours tint them. Paper has crisp edges, light has soft ones."""
import json
import math
from random import Random

import numpy
from PIL import ImageFilter

from figure_bake import outline
from job import SourceError
from paper import glow, gradient, path, polygon, raster, smooth, svg
from textures import Sprite, write_atlas

DRAWINGS = {}


def sprite(width, height=None):
    """Registers a drawing by its name. It gets a random source of its own and draws round the middle."""
    def register(draw):
        if draw.__name__ in DRAWINGS:
            raise SourceError(f"there are two drawings of the name {draw.__name__}; the second is in {draw.__module__}.py")
        DRAWINGS[draw.__name__] = (width, height or width, draw)
        return draw
    return register


def white(d, opacity=1, more=""):
    return path(d, f'fill="#ffffff" opacity="{opacity}" {more}')


def soft(deviation):
    return f'<filter id="soft" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="{deviation}"/></filter>'


# ---- light

@sprite(64)
def spark(random):
    return glow("g", "#ffffff", .9, .3), '<circle r="31" fill="url(#g)"/><circle r="7" fill="#ffffff"/>'


@sprite(160)
def halo(random):
    return glow("g", "#ffffff", 1, .42), '<circle r="79" fill="url(#g)"/>'


def star(points, outer, inner, turn=0):
    return polygon([((outer if i % 2 == 0 else inner) * math.sin(math.pi * i / points + turn), -(outer if i % 2 == 0 else inner) * math.cos(math.pi * i / points + turn))
                    for i in range(points * 2)])


@sprite(192)
def flare(random):
    """Four long rays, four short ones and a hot heart."""
    return glow("g", "#ffffff", .9, .3), '<circle r="60" fill="url(#g)"/>' + white(star(4, 94, 6)) + white(star(4, 46, 8, math.pi / 4), .85) + '<circle r="12" fill="#ffffff"/>'


@sprite(256)
def burst(random):
    """Uneven paper rays: the moment of a hit."""
    rays = ""
    angle = 0
    while angle < 345:
        long, wide = random.uniform(62, 124), random.uniform(3.5, 9)
        rays += white(f"M-{wide:.1f} -26L0 -{long:.0f}L{wide:.1f} -26L0 -8Z", more=f'transform="rotate({angle:.0f})"')
        angle += random.uniform(17, 34)
    return glow("g", "#ffffff", .8, .35), '<circle r="70" fill="url(#g)"/>' + rays + '<circle r="24" fill="#ffffff"/>'


@sprite(192, 24)
def streak(random):
    """A flying spark: its head is on the right."""
    return gradient("g", [(0, "#ffffff", 0), (.75, "#ffffff", .8), (1, "#ffffff", 1)], 0, 0, -94, 94), path("M-94 0L70 -7Q94 0 70 7Z", 'fill="url(#g)"')


@sprite(96, 256)
def beam(random):
    """A pillar of light, brightest near its foot, which is round."""
    return (gradient("g", [(0, "#ffffff", 0), (.8, "#ffffff", .95), (1, "#ffffff", .5)], -126, 122) + soft(3),
            "".join(path(f"M-{foot} 108Q0 {112 + foot * .4:.0f} {foot} 108L{top} -126H-{top}Z", f'fill="url(#g)" opacity="{alpha}" filter="url(#soft)"')
                    for foot, top, alpha in ((30, 42, .3), (19, 27, .4), (8, 11, .8))))


@sprite(256)
def ring(random):
    return soft(5), '<circle r="108" fill="none" stroke="#ffffff" stroke-width="15" opacity=".55" filter="url(#soft)"/><circle r="108" fill="none" stroke="#ffffff" stroke-width="5"/>'


@sprite(256, 64)
def shadow(random):
    """Below a fighter: dark where the soles touch, a little before them, and soft around."""
    return (glow("g", "#ffffff", .7, .5) + soft(3),
            '<ellipse rx="127" ry="31" fill="url(#g)"/><ellipse cy="5" rx="84" ry="10" fill="#ffffff" opacity=".8" filter="url(#soft)"/>')


@sprite(192)
def disc(random):
    return "", '<circle r="90" fill="#ffffff"/>'


@sprite(256, 96)
def shockwave(random):
    """A ring along the ground, torn from paper."""
    outer, inner = [], []
    for i in range(40):
        angle, out = math.tau * i / 40, random.uniform(.92, 1.02)
        outer.append((122 * out * math.cos(angle), 42 * out * math.sin(angle)))
        inner.append((104 * random.uniform(.94, 1) * math.cos(angle), 31 * random.uniform(.9, 1) * math.sin(angle)))
    return "", white(polygon(outer) + polygon(inner[::-1]))


# ---- the way of a blade: the edge is hot, the body follows; the blade moves from the upper left over the right to the lower left

def crescent(start, end, radius, thick, squeeze=1):
    """A sickle between two angles (degrees, 0 up, clockwise), thickest near its end."""
    steps = 32
    outer, inner = [], []
    for i in range(steps + 1):
        part = i / steps
        angle = math.radians(start + (end - start) * part)
        depth = thick * math.sin(math.pi * part ** 1.6) ** .8 if 0 < part < 1 else 0
        outer.append((radius * math.sin(angle), -radius * math.cos(angle) * squeeze))
        inner.append(((radius - depth) * math.sin(angle), -(radius - depth) * math.cos(angle) * squeeze))
    return smooth(outer, False, 1) + smooth(inner[::-1], False, 1).replace("M", "L", 1) + "Z"


@sprite(384)
def arc(random):
    """The whole blow as one shape, for tinting."""
    fade = gradient("g", [(0, "#ffffff", .1), (.45, "#ffffff", .75), (1, "#ffffff", 1)], -180, 150)
    return fade, path(crescent(-70, 168, 184, 74), 'fill="url(#g)" opacity=".55"') + path(crescent(-30, 162, 184, 42), 'fill="url(#g)"')


@sprite(384)
def arc_edge(random):
    return gradient("g", [(0, "#ffffff", 0), (.5, "#ffffff", .9), (1, "#ffffff", 1)], -180, 120), path(crescent(-50, 160, 186, 15), 'fill="url(#g)"')


@sprite(384, 160)
def sweep(random):
    """A level blow, seen flat."""
    fade = gradient("g", [(0, "#ffffff", 0), (.5, "#ffffff", .8), (1, "#ffffff", 1)], 0, 0, -180, 170)
    return fade, (path(crescent(-85, 150, 184, 70, .38), 'fill="url(#g)" opacity=".55"') + path(crescent(-40, 146, 184, 34, .38), 'fill="url(#g)"'))


@sprite(320, 72)
def thrust(random):
    return gradient("g", [(0, "#ffffff", 0), (1, "#ffffff", 1)], 0, 0, -156, 100), path("M-156 0L90 -32L158 0L90 32Z", 'fill="url(#g)" opacity=".5"') + path("M-120 0L100 -14L150 0L100 14Z", 'fill="url(#g)"')


# ---- paper

def faces(outline, shade):
    """A scrap with a light and a shaded half."""
    return white(outline) + path(shade, 'fill="#a7a0bd" opacity=".8"')


@sprite(48)
def shard(random):
    return "", faces("M-20 6L-4 -21L18 -8L10 18Z", "M-4 -21L18 -8L10 18L2 0Z")


@sprite(48)
def splinter(random):
    return "", faces("M-22 14L14 -20L22 -14L-10 20Z", "M22 -14L-10 20L-4 8Z")


@sprite(48)
def scrap(random):
    return "", faces("M-18 -12L8 -18L19 9L-9 17Z", "M8 -18L19 9L-9 17L4 2Z")


@sprite(48)
def leaf(random):
    return "", faces("M-22 10Q-16 -16 21 -15Q16 16 -22 10Z", "M-22 10Q2 2 21 -15Q16 16 -22 10Z")


@sprite(40)
def petal(random):
    return "", faces("M-16 12Q-20 -14 4 -17Q10 -12 16 -12Q16 14 -16 12Z", "M-16 12Q0 0 16 -12Q16 14 -16 12Z")


@sprite(40)
def ember(random):
    return glow("g", "#ffffff", .7, .35), '<circle r="19" fill="url(#g)"/>' + white("M-6 1L-1 -8L7 -2L3 7Z")


def puff(random, size, lobes):
    """A cloud cut from paper: its underside lies in shade."""
    circles = [(size * .52 * math.cos(a) * random.uniform(.8, 1.1), size * .42 * math.sin(a) * random.uniform(.8, 1.1), size * random.uniform(.32, .46))
               for a in (math.tau * i / lobes for i in range(lobes))]
    draw = lambda dx, dy: "".join(f'<circle cx="{x + dx:.1f}" cy="{y + dy:.1f}" r="{r:.1f}"/>' for x, y, r in circles) + f'<circle cx="{dx}" cy="{dy}" r="{size * .5:.1f}"/>'    # noqa: E731
    clip = f'<clipPath id="c">{draw(0, 0)}</clipPath>'
    return clip, f'<g fill="#b9b4cc">{draw(0, 0)}</g><g fill="#ffffff" clip-path="url(#c)">{draw(-size * .07, -size * .17)}</g>'


@sprite(144)
def smoke(random):
    return puff(random, 70, 6)


@sprite(112)
def dust(random):
    return puff(random, 52, 5)


@sprite(96, 128)
def flame(random):
    return "", (white("M0 -62C10 -28 42 -14 42 20C42 46 22 62 0 62C-22 62 -42 46 -42 20C-42 2 -30 -10 -24 -28C-20 -16 -14 -10 -8 -8C-12 -30 -8 -46 0 -62Z", .8)
                + white("M2 -14C8 4 24 10 24 30C24 46 14 56 0 56C-14 56 -24 46 -24 30C-24 14 -6 8 2 -14Z"))


@sprite(72, 104)
def lantern(random):
    """The road's own paper lantern, already coloured."""
    return glow("g", "#ffc46b", .8, .35), (
        '<ellipse rx="35" ry="48" fill="url(#g)"/>' + path("M-11 -26H11Q30 0 11 26H-11Q-30 0 -11 -26Z", 'fill="#ffe9bd"') + path("M2 -26H11Q30 0 11 26H2Q15 0 2 -26Z", 'fill="#ffc46b"')
        + path("M-14 -31H14V-24H-14ZM-14 24H14V31H-14Z", 'fill="#2b2e56"') + path("M-2 31H2V48H-2Z", 'fill="#d8503a"'))


# ---- signs

@sprite(48)
def plus(random):
    return "", white("M-7 -21H7V-7H21V7H7V21H-7V7H-21V-7H-7Z")


@sprite(64)
def rise(random):
    """Points up: gains and levels."""
    return "", white("M0 -28L26 0H12V12H-12V0H-26Z") + white("M-12 17H12V27H-12Z", .6)


@sprite(48)
def point(random):
    return "", white(star(5, 22, 9.5))


@sprite(56, 72)
def wisp(random):
    """What leaves the dead."""
    return glow("g", "#ffffff", .6, .4), ('<ellipse cy="6" rx="27" ry="29" fill="url(#g)"/>'
                                         + white("M3 -33C8 -16 21 -8 21 11C21 23 12 32 0 32C-12 32 -21 23 -21 11C-21 0 -14 -6 -10 -16C-8 -8 -5 -6 -1 -5C-4 -16 -2 -25 3 -33Z", .9))


@sprite(320, 112)
def seal(random):
    """A circle of signs on the ground."""
    marks = "".join(white("M-5 -3L0 -9L5 -3L0 9Z", more=f'transform="translate({124 * math.cos(a):.1f} {42 * math.sin(a):.1f})"') for a in (math.tau * i / 12 for i in range(12)))
    lines = "".join(f'<ellipse rx="{rx}" ry="{rx * .34:.1f}" fill="none" stroke="#ffffff" stroke-width="{w}"/>' for rx, w in ((156, 4), (142, 2), (104, 3)))
    square = "".join(path(polygon([(104 * math.cos(a + t), 35.4 * math.sin(a + t)) for a in (0, math.tau / 3, 2 * math.tau / 3)]), 'fill="none" stroke="#ffffff" stroke-width="2.4"') for t in (.4, .4 + math.pi / 3))
    return glow("g", "#ffffff", .35, .6), '<ellipse rx="158" ry="54" fill="url(#g)"/>' + lines + square + marks


@sprite(192, 64)
def crack(random):
    """The ground breaks."""
    body = ""
    for angle in (0, 34, 158, 190, 214, 322):
        x = y = 0
        left, right, width, a = [], [], 9, math.radians(angle)
        while width > .5:
            left.append((x - width * math.sin(a), (y + width * math.cos(a)) * .4))
            right.append((x + width * math.sin(a), (y - width * math.cos(a)) * .4))
            step, a = random.uniform(14, 24), math.radians(angle) + random.uniform(-.6, .6)
            x, y, width = x + step * math.cos(a), y + step * math.sin(a), width * .68 - .4
        body += white(polygon(left + [(x * 1.02, y * .4)] + right[::-1]))
    return "", body


def make(folder):
    sprites = []
    for name, (width, height, draw) in DRAWINGS.items():
        defs, body = draw(Random(name))
        sprites.append(Sprite(name, raster(svg((-width / 2, -height / 2, width / 2, height / 2), defs, body))))
    write_atlas(folder, "Atlases/Effects", sprites, 1)
    outlines = {sprite.name: [n for corner in outline_of(sprite.image) for n in corner] for sprite in sprites}
    (folder / "Atlases/EffectsOutlines.outlines.json").write_text(json.dumps({"sprites": outlines}))


def outline_of(image):
    """What is clear costs as much to draw as what shows. A filter also sees what lies a little beside a pixel, and more than one beyond the edge lie other pictures."""
    beside = 2
    shows = numpy.asarray(image.getchannel("A").filter(ImageFilter.MaxFilter(2 * beside + 1))) > 0
    for sides in range(8, 100):
        corners = outline(shows * 255, sides)
        if all(-1 <= x <= image.width + 1 and -1 <= y <= image.height + 1 for x, y in corners):
            return corners
    raise ValueError("a picture has no outline")
