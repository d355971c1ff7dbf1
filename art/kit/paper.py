"""Cut paper as SVG: colours, lines, and the light that makes every sheet look cut. Only raster() makes pixels."""
import math
from random import Random

from vector import draw

# The colours of the interface, and of everything that must fit beside it.
INK, WELL, PANEL, RAISED = "#12162b", "#1a1e3c", "#262a50", "#3a3c6b"
TEXT, MUTED, BRASS, AMBER, PAPER, POISON = "#fff1d6", "#bdb6d6", "#c9a45c", "#ffc46b", "#efe3c8", "#8ed65b"
WARM_EDGE, SHADOW = "#ffdcae", "#0c0a1c"


def mix(a, b, part):
    """The colour that lies between a (part 0) and b (part 1)."""
    return "#" + "".join("%02x" % round(int(a[i:i + 2], 16) * (1 - part) + int(b[i:i + 2], 16) * part) for i in (1, 3, 5))


def num(value):
    return ("%.1f" % value).rstrip("0").rstrip(".")


# ---- lines

def path(d, attributes=""):
    return f'<path d="{d}" {attributes}/>'


def polygon(points):
    return "M" + "L".join(num(x) + " " + num(y) for x, y in points) + "Z"


def smooth(points, closed=False, roundness=.5):
    """A soft curve through the points."""
    n, k = len(points), roundness / 3
    at = (lambda i: points[i % n]) if closed else (lambda i: points[max(0, min(n - 1, i))])
    d = "M%s %s" % (num(points[0][0]), num(points[0][1]))
    for i in range(n if closed else n - 1):
        (ax, ay), (bx, by), (cx, cy), (dx, dy) = (at(i + j) for j in (-1, 0, 1, 2))
        d += "C%s %s %s %s %s %s" % tuple(map(num, (bx + (cx - ax) * k, by + (cy - ay) * k, cx - (dx - bx) * k, cy - (dy - by) * k, cx, cy)))
    return d + ("Z" if closed else "")


def jagged(a, b, random, rough=.18, depth=5):
    """The points of a broken line from a to b, both included."""
    points, reach = [a, b], math.dist(a, b) * rough
    for _ in range(depth):
        finer = []
        for p, q in zip(points, points[1:]):
            t, dx, dy = random.uniform(.38, .62), q[0] - p[0], q[1] - p[1]
            off = random.uniform(-1, 1) * reach / (math.hypot(dx, dy) or 1)
            finer += [p, (p[0] + dx * t - dy * off, p[1] + dy * t + dx * off)]
        points, reach = finer + [points[-1]], reach * .5
    return points


def wave(width, seed, octaves=((1, 1.), (2, .6), (3, .5), (5, .3), (9, .15))):
    """A function of x: soft noise from -1 to 1 that repeats after the width."""
    random = Random(seed)
    parts = [(n, high, random.uniform(0, math.tau)) for n, high in octaves]
    scale = 1.4 / sum(high for _, high in octaves)
    return lambda x: scale * sum(high * math.sin(math.tau * n * x / width + start) for n, high, start in parts)


def limb(points, widths, random=None, rough=0):
    """A trunk, branch, root or rope of changing width."""
    left, right = [], []
    for i, (x, y) in enumerate(points):
        (ax, ay), (bx, by) = points[max(0, i - 1)], points[min(len(points) - 1, i + 1)]
        half = widths[i] / 2 / (math.hypot(bx - ax, by - ay) or 1)
        l, r = (half * (1 + (random.uniform(-rough, rough) if random else 0)) for _ in (0, 1))
        left.append((x - (by - ay) * l, y + (bx - ax) * l))
        right.append((x + (by - ay) * r, y - (bx - ax) * r))
    return smooth(left, False, 1) + smooth(right[::-1], False, 1).replace("M", "L", 1) + "Z"


# ---- light

def sheet(name, area, blur=7, drop=3, shadow=SHADOW, dark=.5, lit=WARM_EDGE, shine=.8, edge=(1, 1.6), shade=None):
    """The house filter, for a group of shapes within the area (left, top, right, bottom). The group's common outline throws a soft shadow (blur, drop, shadow, dark) and
    has a thin light edge (lit, shine, edge to the right and down) and, if wanted, a flat shade = (right, down, strength) on the far side."""
    r, g, b = (int(shadow[i:i + 2], 16) / 255 for i in (1, 3, 5))
    text = (f'<filter id="{name}" filterUnits="userSpaceOnUse" x="{area[0]}" y="{area[1]}" '
            f'width="{area[2] - area[0]}" height="{area[3] - area[1]}" color-interpolation-filters="sRGB">'
            f'<feGaussianBlur in="SourceAlpha" stdDeviation="{blur}"/><feOffset dy="{drop}"/>'
            f'<feColorMatrix values="0 0 0 0 {r:.3f} 0 0 0 0 {g:.3f} 0 0 0 0 {b:.3f} 0 0 0 {dark} 0" result="shadow"/>'
            f'<feOffset in="SourceAlpha" dx="{edge[0]}" dy="{edge[1]}" result="moved"/><feComposite in="SourceAlpha" in2="moved" operator="out" result="rim"/>'
            f'<feFlood flood-color="{lit}" flood-opacity="{shine}"/><feComposite in2="rim" operator="in" result="edge"/>')
    if shade:
        text += (f'<feOffset in="SourceAlpha" dx="{-shade[0]}" dy="{-shade[1]}" result="back"/><feComposite in="SourceAlpha" in2="back" operator="out" '
                 f'result="far"/><feFlood flood-color="{shadow}" flood-opacity="{shade[2]}"/><feComposite in2="far" operator="in" result="shade"/>')
    return text + ('<feMerge><feMergeNode in="shadow"/><feMergeNode in="SourceGraphic"/>' + ('<feMergeNode in="shade"/>' if shade else "")
                   + '<feMergeNode in="edge"/></feMerge></filter>')


def gradient(name, stops, y1=0, y2=720, x1=0, x2=0):
    """stops: (offset, colour) or (offset, colour, opacity)."""
    return (f'<linearGradient id="{name}" gradientUnits="userSpaceOnUse" x1="{num(x1)}" y1="{num(y1)}" x2="{num(x2)}" y2="{num(y2)}">'
            + "".join(f'<stop offset="{at}" stop-color="{colour}"' + (f' stop-opacity="{alpha[0]}"' if alpha else "") + "/>" for at, colour, *alpha in stops)
            + "</linearGradient>")


def glow(name, colour, strength=1, middle=.35):
    """Light that fades to nothing at the rim of the circle it fills."""
    return (f'<radialGradient id="{name}"><stop offset="0" stop-color="{colour}" stop-opacity="{strength}"/><stop offset="{middle}" '
            f'stop-color="{colour}" stop-opacity="{strength * .38:.3f}"/><stop offset="1" stop-color="{colour}" stop-opacity="0"/></radialGradient>')


# ---- output

def svg(area, defs, body):
    left, top, right, bottom = area
    return (f'<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="{right - left}" height="{bottom - top}" '
            f'viewBox="{left} {top} {right - left} {bottom - top}"><defs>{defs}</defs>{body}</svg>')


def raster(text, scale=1):
    return draw(text.encode(), scale)
