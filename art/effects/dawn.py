"""The particles of Mara's light."""
from paper import path
from signs import EDGE, edged
from sparks import DRAWINGS, sprite, star, white
from weapons import strike

DRAWINGS["strike2"] = DRAWINGS["strike3"] = DRAWINGS[strike.__name__]       # each name draws its own way down


@sprite(256)
def sunrise(random):
    return "", white(star(16, 124, 78), .55) + white(star(8, 104, 62, .39)) + '<circle r="66" fill="#ffffff"/>'


@sprite(224, 288)
def great_hammer(random):
    """It falls head first."""
    shaft = edged("M-9 -112H9V32H-9Z", 5, "M1 -112H9V32H1Z") + edged("M0 -141L17 -122L9 -106H-9L-17 -122Z", 5, "M0 -141L17 -122L9 -106H0Z")
    wraps = path("M-9 -84L9 -92M-9 -64L9 -72M-9 -44L9 -52M-9 -24L9 -32", f'fill="none" stroke="{EDGE}" stroke-width="4"')
    block = edged("M-70 32L-56 22H56L70 32V112L56 122H-56L-70 112Z", 5, "M-70 82H70V112L56 122H-56L-70 112Z")
    faces = "".join(edged(f"M{a}66 22L{a}92 12L{a}105 26V118L{a}92 132L{a}66 122Z", 5, f"M{a}66 90H{a}105V118L{a}92 132L{a}66 122Z") for a in ("", "-"))
    sun = f'<g transform="translate(0 72)"><circle r="40" fill="{EDGE}"/>{white(star(12, 35, 22))}<circle r="13" fill="{EDGE}"/><circle r="9" fill="#ffffff"/></g>'
    return "", shaft + wraps + block + faces + sun
