"""Icons made of the very drawings that the game shows.

A subject is HERO:PIECE of a wardrobe, HERO:Set_NAME for all of its pieces, HERO:Face, FIGURE: as a whole, or DRAWING:LIMB.
"""
import cmath
import functools
import math
from typing import NamedTuple

import numpy

import figure_files
import figure_wardrobe
from figure_art import Drawing
from figure_rig import Rig

SIDE = 512
LINE = 5.2                  # the weight of edges, in parts of SIDE
RIM = "#fff1d6"             # sets dark things off from their slots
WEAPON_WIDTH = 1.25         # at its true width a blade is lost in its square
BELOW_HAND = 80             # what reaches further down is a staff, of which
SHOWN, FADES = 130, 36      # only the upper part is seen
SHOULDER_OUT, SHOULDER_SIZE = 18, .64
WINGS_RAISED = math.radians(8)
SET = "Set_"
FACE, FACE_MIDDLE, FACE_SIDE = "Face", 5 - 180j, 108    # head and shoulders, as much as is seen of a hero


class Limb(NamedTuple):
    art: str
    at: complex = 0
    angle: float = 0
    dim: float = 0
    sx: float = 1
    sy: float = 1
    end: float = math.inf   # how far down it is drawn

    def placed(self, points):
        return self.at + (points.real * self.sx + 1j * points.imag * self.sy) * cmath.rect(1, self.angle)


def is_figure(name):
    return f"{name}.rig.json" in figure_files.files()


def sources(subject):
    name, part = subject.split(":")
    if not is_figure(name):
        return [figure_files.file(f"{name}.svg")]
    if part.startswith(SET):
        return figure_wardrobe.sources(name, part.replace(SET, "Armor_"))
    return figure_wardrobe.sources(name, part) if part not in ("", FACE) else figure_files.sources(name)


def drawn_bones(rig):
    return sorted((b for b in rig.bones.values() if "art" in b), key=lambda b: b.get("z", 0))


def standing(name):
    rig = Rig(name)
    return rig.drawing, [Limb(b["art"], *rig.place("Idle", b["name"], 0), b.get("dim", 0))
                         for b in drawn_bones(rig) if rig.look("Idle", b["name"], 0)[2] > .5]


def both_sides(limbs, axis):
    return [side for limb in limbs for side in (limb, limb._replace(at=2 * axis - limb.at.conjugate(), angle=-limb.angle, sx=-limb.sx))]


def from_the_front(rig, bones):
    """Armour without arms, legs and cape, and with its near shoulder on both sides."""
    trunk = rig.bones[rig.data["trunk"]]
    worn = [b for b in bones if b["z"] >= trunk["z"] and "under" not in b and b["name"] not in rig.reach]
    shoulders = [Limb(b["art"], complex(*b["at"]) - SHOULDER_OUT, sx=SHOULDER_SIZE, sy=SHOULDER_SIZE) for b in worn if b["parent"] in rig.reach]
    return [Limb(b["art"], complex(*b["at"])) for b in worn if b["parent"] not in rig.reach] + both_sides(shoulders, trunk["at"][0] + 2)


def without_arms(hero, outfit=None):
    rig = Rig(hero)
    held = {b["name"] for b in rig.bones.values() if b.get("surface") == "weapon" or b["name"].startswith(("hand", "shield"))}
    drawing = figure_wardrobe.drawing_of(rig, outfit) if outfit else rig.drawing
    return drawing, [Limb(b["art"], complex(*b["at"]), dim=b.get("dim", 0)) for b in drawn_bones(rig) if b["name"] not in held]


def end_of(drawing, limb):
    heights = drawing.outline(limb).imag
    return heights.min() + SHOWN if heights.max() > BELOW_HAND else math.inf


def laid_out(hero, piece):
    worn = figure_wardrobe.pieces(hero)[piece]
    if "figure" in worn:
        drawing, limbs = standing(worn["figure"])
        return drawing, both_sides([limb._replace(angle=WINGS_RAISED, sx=.8) for limb in limbs if not limb.dim], 0)
    rig, surface = Rig(hero), figure_wardrobe.surface_of(piece)
    drawing, bones = figure_wardrobe.drawing_of(rig, worn), [b for b in drawn_bones(rig) if b.get("surface", "body") == surface]
    if surface == "body":
        return drawing, from_the_front(rig, bones)
    angle, wide = (math.radians(45), WEAPON_WIDTH) if surface == "weapon" else (0, 1)
    return drawing, [Limb(b["art"], complex(*b["at"]) * cmath.rect(1, angle), angle, sx=wide, end=end_of(drawing, b["art"])) for b in bones]


@functools.cache
def limbs_of(subject):
    name, part = subject.split(":")
    if not is_figure(name):
        return Drawing([name], {}), [Limb(part)]
    if part == FACE:
        return without_arms(name)
    if part.startswith(SET):
        return without_arms(name, figure_wardrobe.pieces(name)[part.replace(SET, "Armor_")])
    return laid_out(name, part) if part else standing(name)


def extent(drawing, limbs):
    outlines = [(limb, drawing.outline(limb.art)) for limb in limbs]
    points = numpy.concatenate([limb.placed(outline.real + 1j * outline.imag.clip(max=limb.end)) for limb, outline in outlines if len(outline) > 1])
    low, high = complex(points.real.min(), points.imag.min()), complex(points.real.max(), points.imag.max())
    return (low + high) / 2, max((high - low).real, (high - low).imag) / .97


def faded(end, name):
    area = 'x="-999" y="-999" width="1998" height="1998"'
    return (f'<linearGradient id="{name}-light" gradientUnits="userSpaceOnUse" x1="0" x2="0" y1="{end - FADES}" y2="{end}"><stop stop-color="#fff"/><stop offset="1" stop-color="#000"/></linearGradient>'
            f'<mask id="{name}" maskUnits="userSpaceOnUse" {area}><rect {area} fill="url(#{name}-light)"/></mask>')


def portrait(subject, key, line=LINE):
    """SVG that fills a square of SIDE. key: sets its ids apart from those of others in one picture; line: thinner where it is shown large."""
    drawing, limbs = limbs_of(subject)
    middle, side = (FACE_MIDDLE, FACE_SIDE) if subject.endswith(":" + FACE) else extent(drawing, limbs)
    scale = SIDE / side
    rims, body = "", ""
    for number, limb in enumerate(limbs):
        x, y = drawing.pivot(limb.art)
        placed = f'<g transform="translate({limb.at.real:.1f} {limb.at.imag:.1f}) rotate({math.degrees(limb.angle):.1f}) scale({limb.sx} {limb.sy}) translate({-x} {-y})">'
        closed = "</g>"
        if limb.end < math.inf:
            closed += "</g>"
            placed += faded(y + limb.end, f"{key}-{number}-end") + f'<g mask="url(#{key}-{number}-end)">'
        rims += placed + "".join(f'<path d="{e.get("d")}"/>' for e in drawing.limbs[limb.art] if e.get("class")) + closed
        body += placed + drawing.svg(limb.art, limb.dim, f"{key}-{number}", line / scale) + closed
    return (f'<defs>{drawing.defs}</defs><g transform="translate({SIDE / 2} {SIDE / 2}) scale({scale:.3f}) translate({-middle.real:.1f} {-middle.imag:.1f})">'
            f'<g fill="none" stroke="{RIM}" stroke-width="{6.5 * line / scale:.1f}" stroke-linejoin="round" opacity=".4">{rims}</g>{body}</g>')
