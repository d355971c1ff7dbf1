"""The particles that tell what has come over a fighter. They have a dark edge, so that they read on any sky."""
import math

import glyphs
from paper import glow, path, polygon
from sparks import DRAWINGS, soft, sprite, star, white

EDGE, SHADE = "#38304e", "#c4bfd6"

# Where a state has an icon on the health bar, its sign is the same glyph.
GLYPHS = {"sword": "broadsword", "shield": "shield", "tower_shield": "templar-shield", "magic_shield": "magic-shield", "mirror": "shield-reflect",
          "broken_shield": "broken-shield", "skull": "death-skull", "curse": "cursed-star", "orb": "crystal-ball", "muscle": "biceps", "wings": "angel-wings",
          "paw": "paw-heart", "spade": "spades", "fury": "enrage", "wolf": "wolf-howl", "horn": "hunting-horn", "anchor": "anchor", "hands": "prayer",
          "snail": "snail", "feather": "feather", "mute": "silence", "chest": "mimic-chest", "armour": "heart-armor"}


def edged(d, width=7, shade=""):
    """White paper with a dark edge; `shade` is the part of it that lies away from the light."""
    return (path(d, f'fill="{EDGE}" stroke="{EDGE}" stroke-width="{width}" stroke-linejoin="round"') + white(d)
            + (path(shade, f'fill="{SHADE}"') if shade else ""))


def glyph_sign(name):
    def draw(random):
        d = " ".join("M0 0" + outline for outline in glyphs.outlines(name))
        return "", f'<g transform="scale(.21) translate(-256 -256)">{edged(d, 56)}</g>'
    return draw


for sign, glyph in GLYPHS.items():
    DRAWINGS[sign] = (124, 124, glyph_sign(glyph))


@sprite(64)
def up(random):
    return "", edged("M0 -26L25 2H11V26H-11V2H-25Z", shade="M0 -26L25 2H11V26H0Z")


@sprite(64)
def down(random):
    return "", edged("M0 26L25 -2H11V-26H-11V-2H-25Z", shade="M0 26L25 -2H11V-26H0Z")


@sprite(64, 40)
def chevron(random):
    return "", white("M0 -17L29 7V17L0 -3L-29 17V7Z")


@sprite(72)
def daze(random):
    return "", edged(star(5, 31, 14.5), 6)


@sprite(48)
def glint(random):
    return "", white("M0 -23Q2 -2 23 0Q2 2 0 23Q-2 2 -23 0Q-2 -2 0 -23Z")


@sprite(48, 64)
def drop(random):
    return "", edged("M0 -27C6 -10 18 -2 18 10A18 18 0 0 1 -18 10C-18 -2 -6 -10 0 -27Z", 4, "M0 -27C6 -10 18 -2 18 10A18 18 0 0 1 0 28Q12 8 0 -27Z")


@sprite(64)
def heart(random):
    return "", edged("M0 26C-44 -4 -18 -38 0 -13C18 -38 44 -4 0 26Z", 5, "M0 -13C18 -38 44 -4 0 26Z")


@sprite(64)
def frost(random):
    arm = "M-2.5 0V-12L-11 -19L-8 -22L-2.5 -18V-28H2.5V-18L8 -22L11 -19L2.5 -12V0Z"
    arms = lambda draw: "".join(f'<g transform="rotate({angle})">{draw}</g>' for angle in range(0, 360, 60))    # noqa: E731
    return "", arms(path(arm, 'stroke="#5878b8" stroke-width="4"')) + arms(white(arm))


@sprite(96)
def aim(random):
    def lines(colour, width):
        return f'<g fill="none" stroke="{colour}" stroke-width="{width}" stroke-linecap="round"><circle r="27"/><path d="M0 -40v22M0 40v-22M-40 0h22M40 0h-22M0 0h.1"/></g>'
    return "", lines(EDGE, 13) + lines("#ffffff", 8)


@sprite(440, 220)
def wing_pair(random):
    quills = "".join(f'<g transform="translate(34 44) rotate({angle}) scale({long} 1)">{edged("M0 0Q70 -30 200 -6Q120 30 0 0Z", 3, "M0 0L200 -6Q120 30 0 0Z")}</g>'
                     for angle, long in ((22, .55), (6, .7), (-11, .82), (-27, .94), (-43, 1.02)))
    return "", f'{quills}<g transform="scale(-1 1)">{quills}</g>'


@sprite(64)
def bubble(random):
    return "", (f'<circle r="27" fill="#ffffff" fill-opacity=".5" stroke="{EDGE}" stroke-width="7"/><circle r="25.5" fill="none" stroke="#ffffff" stroke-width="5"/>'
                + path("M-15 -4A16 16 0 0 1 -4 -15", 'fill="none" stroke="#ffffff" stroke-width="5" stroke-linecap="round"'))


@sprite(72, 144)
def bolt(random):
    return "", edged("M14 -66L-26 4H-4L-16 66L28 -14H5Z", 5)


@sprite(192, 64)
def crackle(random):
    line = "M-88 4L-58 -16L-44 14L-12 -20L2 18L34 -14L48 12L88 -6"
    return "", "".join(path(line, f'fill="none" stroke="{colour}" stroke-width="{width}" stroke-linejoin="miter"') for colour, width in ((EDGE, 11), ("#ffffff", 6)))


@sprite(72, 176)
def icicle(random):
    """It stands on its lower end."""
    return "", edged("M-20 84L-30 -18L2 -83L30 -10L20 84Z", 4, "M2 -83L30 -10L20 84H2L6 -14Z")


@sprite(72, 112)
def gem(random):
    return "", edged("M0 -51L30 -10L0 51L-30 -10Z", 5, "M0 -51L30 -10L0 51L5 -6Z")


@sprite(256, 48)
def chain(random):
    def links(colour, width):
        rings = "".join(f'<rect x="{x - 21}" y="-13" width="42" height="26" rx="13"/>' for x in range(-100, 101, 50))
        bars = "".join(f'<path d="M{x - 13} 0h26"/>' for x in range(-75, 76, 50))
        return f'<g fill="none" stroke="{colour}" stroke-width="{width}" stroke-linecap="round">{rings}{bars}</g>'
    return "", links(EDGE, 13) + links("#ffffff", 7)


@sprite(256)
def dome(random):
    """A ball of light round a fighter: clear in the middle."""
    stops = "".join(f'<stop offset="{at}" stop-color="#ffffff" stop-opacity="{alpha}"/>' for at, alpha in ((0, .04), (.7, .14), (1, .7)))
    return f'<radialGradient id="g">{stops}</radialGradient>', (
        '<circle r="122" fill="url(#g)" stroke="#ffffff" stroke-width="4"/>'
        + path("M-92 -40A100 100 0 0 1 -40 -92", 'fill="none" stroke="#ffffff" stroke-width="8" stroke-linecap="round"'))


@sprite(256)
def ward(random):
    """An upright circle of signs."""
    marks = "".join(white("M-6 -106L0 -115L6 -106L0 -97Z", more=f'transform="rotate({angle})"') for angle in range(0, 360, 30))
    corners = polygon([(92 * math.sin(a), 92 * math.cos(a)) for a in (math.tau * i / 6 for i in range(6))])
    return "", f'<g fill="none" stroke="#ffffff" stroke-width="4"><circle r="122"/><circle r="92" stroke-width="2.5"/>{path(corners)}</g>{marks}'


@sprite(384)
def rays(random):
    """Broad beams, for behind a prize."""
    beams = "".join(path(f"M0 0L-{wide} -190H{wide}Z", f'transform="rotate({i * 30})"') for i, wide in enumerate((30, 14) * 6))
    return glow("g", "#ffffff", 1, .55).replace("<radialGradient ", '<radialGradient gradientUnits="userSpaceOnUse" cx="0" cy="0" r="190" ', 1), f'<g fill="url(#g)">{beams}</g>'


@sprite(160)
def claws(random):
    return "", "".join(f'<g transform="translate({x} {x * .5})">{edged("M40 -58Q10 14 -40 58Q-10 -6 40 -58Z", 4)}</g>' for x in (-28, 0, 28))


@sprite(192, 96)
def hoop(random):
    """A thin ring seen flat."""
    return soft(3), "".join(f'<ellipse rx="86" ry="26" fill="none" stroke="#ffffff" {how}/>' for how in ('stroke-width="11" opacity=".5" filter="url(#soft)"', 'stroke-width="4.5"'))


@sprite(160, 200)
def tomb(random):
    """A stone with a niche for a lantern, already coloured."""
    return "", (
        path("M-52 88V-40Q-52 -92 0 -94Q52 -92 52 -40V88Z", f'fill="#9a94b8" stroke="{EDGE}" stroke-width="5"')
        + path("M14 -91Q50 -84 50 -40V86H26V-40Q26 -74 14 -91Z", 'fill="#6f6a98"') + path("M-24 10V-36Q0 -70 24 -36V10Z", 'fill="#2b2e56"')
        + path("M-30 34H22M-22 52H14", f'stroke="{EDGE}" stroke-width="5" stroke-linecap="round"')
        + path("M-74 96L-66 74H66L74 96Z", f'fill="#5f5a86" stroke="{EDGE}" stroke-width="4"'))


@sprite(96, 400)
def gate_post(random):
    """A gate seen from its side, already coloured."""
    edge = f'stroke="{EDGE}" stroke-width="3.5" stroke-linejoin="round"'
    posts = "".join(path(f"M{x - 5} -172H{x + 5}L{x + 6} 192H{x - 6}Z", f'fill="{red}" {edge}') for x, red in ((22, "#a82838"), (-22, "#e03c2c")))
    return "", (posts + path("M-36 -140H36V-131H-36Z", f'fill="#e03c2c" {edge}')
                + path("M-45 -194Q0 -182 45 -194L39 -174Q0 -166 -39 -174Z", f'fill="#2a2848" {edge}')
                + white("M-42 -195Q0 -192 42 -195Q0 -180 -42 -195Z"))
