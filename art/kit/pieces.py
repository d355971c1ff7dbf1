"""Shapes and colours that the interface and the icons share."""
from paper import WELL, glow, gradient, mix, path, sheet

# The ranks of items, lowest first.
RARITY = {"grey": "#8b8f9a", "white": "#d9dce3", "blue": "#5aa7ff", "yellow": "#ffd34d", "purple": "#b76cff", "orange": "#ff8b3d", "red": "#ff4d5e"}


def lift(name, width, height, shine=.8, blur=7, drop=4, dark=.5, lit="#ffdcae", edge=(1, 1.6)):
    return sheet(name, (-40, -40, width + 40, height + 40), blur, drop, dark=dark, lit=lit, shine=shine, edge=edge)


def upright(name, top, bottom, y1, y2):
    return gradient(name, [(0, top), (1, bottom)], y1, y2)


def lifted(body, name="lift"):
    return f'<g filter="url(#{name})">{body}</g>'


def box(x, y, width, height, radius, fill, more=""):
    return f'<rect x="{x}" y="{y}" width="{width}" height="{height}" rx="{radius}" fill="{fill}" {more}/>'


def disc(x, y, radius, fill, more=""):
    return f'<circle cx="{x}" cy="{y}" r="{radius}" fill="{fill}" {more}/>'


def ring(x, y, radius, colour, width, opacity=1):
    return disc(x, y, radius, "none", f'stroke="{colour}" stroke-width="{width}" opacity="{opacity}"')


def notched(x, y, w, h, r):
    return (f"M{x + r} {y}H{x + w - r}A{r} {r} 0 0 0 {x + w} {y + r}V{y + h - r}A{r} {r} 0 0 0 {x + w - r} {y + h}"
            f"H{x + r}A{r} {r} 0 0 0 {x} {y + h - r}V{y + r}A{r} {r} 0 0 0 {x + r} {y}Z")


def gem(x, y, size, colour):
    return (path(f"M{x - size} {y}L{x} {y - size}L{x + size} {y}L{x} {y + size}Z", f'fill="{colour}"')
            + path(f"M{x - size} {y}L{x} {y - size}L{x} {y}Z", 'fill="#fff" opacity=".45"'))


def slot(rank, colour, size=84):
    defs = (lift("lift", size, size, .9, 4, 2, .4, "#ffffff") + upright("fill", mix(colour, WELL, .88), mix(colour, WELL, .5 if rank > 1 else .68), 20, 82)
            + upright("frame", mix(colour, "#ffffff", .25), mix(colour, "#1a1440", .22), 0, size))
    body, stone = "", mix(colour, "#ffffff", .3)
    if rank == 6:
        defs += glow("halo", colour, .8, .6)
        body = disc(42, 42, 58, "url(#halo)")
    body += lifted(box(0, 0, size, size, 15, "url(#frame)")) + box(5, 5, 74, 74, 10.5, "url(#fill)")
    for x, side in ((4, 1), (80, -1)):
        if rank >= 2:
            body += path(f"M{x} 80V58Q{x + side * 3} 76 {x + side * 22} 80Z", 'fill="url(#frame)"')
        if rank >= 4:
            body += path(f"M{x} 4V26Q{x + side * 3} 8 {x + side * 22} 4Z", 'fill="url(#frame)"')
    if rank in (3, 5, 6):
        body += gem(42, 82, 7, stone)
    if rank >= 5:
        body += gem(42, 2, 7, stone)
    if rank == 6:
        body += gem(2, 42, 6, stone) + gem(82, 42, 6, stone)
    return body, defs
