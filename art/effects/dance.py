"""The particles of Sela's dance: her birds and her echoes."""
import math

from figure_rig import Rig
from paper import path
from signs import EDGE, edged
from sparks import sprite

PAPER = "#ffffff", "#c8bcd8", "#ffffff"         # as a material: fill, shade, light


def echo(clip, frame, ground):
    """Sela herself, cut from white paper; the ground lies so far below the middle."""
    rig = Rig("dancer")
    rig.drawing.materials = dict.fromkeys(rig.drawing.materials, PAPER)
    limbs = ""
    for bone in sorted((b for b in rig.bones.values() if "art" in b), key=lambda b: b.get("z", 0)):
        at, angle = rig.place(clip, bone["name"], frame)
        x, y = rig.drawing.pivot(bone["art"])
        limbs += (f'<g transform="translate({at.real:.1f} {at.imag:.1f}) rotate({math.degrees(angle):.1f}) translate({-x} {-y})">'
                  + rig.drawing.svg(bone["art"], bone.get("dim", 0) / 2, f"{clip}-{bone['name']}", 1.2) + "</g>")
    return rig.drawing.defs, f'<g transform="translate(0 {ground}) scale(1.16)">{limbs}</g>'


@sprite(352, 256)
def echo_lunge(random):
    return echo("Skill1", 6, 118)


@sprite(384, 320)
def echo_leap(random):
    return echo("Skill3", 12, 145)


def inked(d, width):
    return path(d, f'fill="none" stroke="{EDGE}" stroke-width="{width}" stroke-linecap="round"')


@sprite(176, 144)
def swift(random):
    return "", edged("M82 0L62 -9C48 -16 36 -14 28 -12C14 -42 -14 -60 -52 -66C-22 -46 -12 -28 -10 -8L-82 -24L-40 0L-82 24L-10 8C-12 28 -22 46 -52 66C-14 60 14 42 28 12C44 14 56 10 62 7Z", 5)


@sprite(320, 224)
def heron(random):
    return "", edged("M154 -8L112 -20C96 -26 84 -12 70 4C60 14 46 12 34 6C34 -40 4 -88 -58 -104L-46 -82L-72 -80L-52 -60L-74 -52L-48 -36L-62 -24C-40 -16 -30 -6 -30 8"
                     "L-74 22L-50 32L-152 48L-40 42C-34 66 -44 86 -58 102C-8 96 22 70 32 38C60 38 80 26 92 8C100 -4 110 -4 154 -8Z", 6,
                     "M-58 -104L-46 -82L-72 -80L-52 -60L-74 -52L-48 -36L-62 -24C-40 -16 -30 -6 -30 8L-4 10C0 -30 -18 -76 -58 -104ZM-40 42C-34 66 -44 86 -58 102C-32 97 -10 86 4 70C-10 62 -16 52 -16 40Z"
                     "M154 -8L112 -20L110 -7Z") + inked("M-46 -82L-22 -62M-52 -60L-18 -40M-48 -36L-10 -18", 3) + f'<circle cx="102" cy="-11" r="3.5" fill="{EDGE}"/>'


@sprite(384, 256)
def hawk(random):
    """It stoops."""
    half = "0 122L{a}14 96L{a}26 70C{a}80 60 {a}150 0 {a}184 -110L{a}152 -78L{a}146 -104L{a}118 -56L{a}108 -82L{a}84 -32L{a}72 -54L{a}34 -4L{a}20 -30L{a}36 -104L0 -88Z"
    feathers = "M{a}184 -110C{a}150 -34 {a}100 18 {a}30 34L{a}34 -4L{a}72 -54L{a}84 -32L{a}108 -82L{a}118 -56L{a}146 -104L{a}152 -78ZM{a}20 -30L{a}36 -104L0 -88V-46Z"
    cuts = "M{a}152 -78L{a}136 -46M{a}118 -56L{a}100 -16M{a}84 -32L{a}66 8M{a}34 -4L{a}26 26M{a}10 84L{a}19 76"
    return "", (edged("M" + half.format(a="") + "M" + half.format(a="-"), 5, feathers.format(a="") + feathers.format(a="-")) + inked(cuts.format(a="") + cuts.format(a="-"), 3.5)
                + path("M0 122L12 99H-12Z", f'fill="{EDGE}"'))
