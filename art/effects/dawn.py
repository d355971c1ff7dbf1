"""The particles of Mara's light."""
from signs import edged
from sparks import DRAWINGS, sprite, star, white
from weapons import strike

DRAWINGS["strike2"] = DRAWINGS["strike3"] = DRAWINGS[strike.__name__]       # each name draws its own way down


@sprite(256)
def sunrise(random):
    return "", white(star(16, 124, 78), .55) + white(star(8, 104, 62, .39)) + '<circle r="66" fill="#ffffff"/>'


@sprite(224, 288)
def great_hammer(random):
    """It falls head first."""
    head = "M-104 30L-92 18H-66V28H66V18H92L104 30V114L92 126H66V116H-66V126H-92L-104 114Z"
    return "", (edged("M0 -140L18 -120L10 -108V30H-10V-108L-18 -120Z", 5) + edged(head, 5, "M-104 98H104V114L92 126H66V116H-66V126H-92L-104 114Z")
                + f'<g transform="translate(0 68)">{edged(star(8, 32, 16), 4)}</g>')
