"""Things that stand in a place, as bare SVG shapes: the sheet they lie on gives them colour, shadow and light."""
import math

from paper import jagged, limb, mix, num, path, polygon, smooth


# ---- plants

def fir(x, y, height, random, slim=.21):
    """Drooping tiers, never the same on both sides."""
    tiers = max(4, int(height / 13))

    def side(sign):
        points = []
        for i in range(tiers):
            part = (i + 1) / tiers
            wide, low = height * slim * (.12 + .88 * part ** .85) * random.uniform(.78, 1.12), y - height + height * .94 * part
            points += [(x + sign * wide, low + height * .025 * random.uniform(.4, 1.2)), (x + sign * wide * .42, low - height / tiers * .12)]
        return points

    top = (x + random.uniform(-1, 1) * height * .01, y - height)
    right, left = side(1), side(-1)
    foot = [(x + height * .018, y - height * .05), (x + height * .022, y + 4), (x - height * .022, y + 4), (x - height * .018, y - height * .05)]
    return path(polygon([top] + right + foot + left[::-1]))


def cushion(x, y, width, height, random):
    """Foliage: flat below, humps above; the wide ones carry a second storey."""
    if width <= 190:
        return humps(x, y, width, height, random)
    return humps(x, y, width, height * .92, random) + humps(
        x + random.choice((-1, 1)) * random.uniform(.08, .2) * width, y - height * .44, width * random.uniform(.42, .58), height * .7, random)


def humps(x, y, width, height, random):
    count = max(3, round(width / height * 1.45))
    shapes = f'<ellipse cx="{num(x)}" cy="{num(y - height * .16)}" rx="{num(width * .47)}" ry="{num(height * .2)}"/>'
    for i in range(count):
        at = x - width / 2 + width * (i + .5) / count
        rise = math.sqrt(max(0, 1 - ((at - x) / (width / 2)) ** 2 * .85))
        shapes += (f'<ellipse cx="{num(at)}" cy="{num(y - height * .24 - height * .32 * rise * random.uniform(.6, 1.1))}" '
                   f'rx="{num(width / count * .74 * random.uniform(.85, 1.2))}" ry="{num(height * .34 * (.6 + .4 * rise))}"/>')
    return shapes


def tree(x, y, size, trunk, pads, random):
    """trunk: [(dx, dy, width)], pads of leaves: [(dx, dy, width, height, in_front)], all from the root; branches find their own way.
    Returns four groups, back to front: branches and leaves behind, trunk, leaves in front."""
    stem = [(x + dx * size, y + dy * size) for dx, dy, _ in trunk]
    wood = path(limb(stem, [width * size for *_, width in trunk], random, .05))
    (kx, ky), half = stem[1], (stem[1][0] + x) / 2
    for side in (-1, 1, -.5, .55):                      # roots leave the trunk along its own line
        wood += path(limb([(kx + side * 3 * size, ky - 10 * size), (half + side * 11 * size, (ky + y) / 2), (x + side * 40 * size, y - 14 * size),
                           (x + side * 94 * size, y + 6)], [6 * size, 26 * size, 22 * size, 5 * size], random, .03))
    branches = behind = front = ""
    for dx, dy, width, height, in_front in pads:
        ex, ey = x + dx * size, y + dy * size
        bx, by = min(stem[1:], key=lambda joint: abs(joint[1] - (ey + abs(ex - joint[0]) * .55 + 20)))
        branch = path(limb([(bx, by + 8), (bx + (ex - bx) * .55, by + (ey - by) * .3), (ex - (ex - bx) * .1, ey + (by - ey) * .16),
                            (ex - (ex - bx) * .02, ey - height * size * .2)], [20 * size, 14 * size, 9 * size, 5 * size], random, .06))
        leaves = cushion(ex, ey, width * size, height * size, random)
        if in_front:
            wood, front = wood + branch, front + leaves
        else:
            branches, behind = branches + branch, behind + leaves
    return branches, behind, wood, front


def tuft(x, y, height, random, blades=7, spread=.9):
    """Grass from one root."""
    d = ""
    for i in range(blades):
        lean = (i / (blades - 1) - .5) * spread * 2 + random.uniform(-.12, .12)
        long, thick = height * random.uniform(.6, 1) * (1 - .35 * abs(lean)), height * .05 + 1
        tx, ty, root = x + math.sin(lean) * long, y - math.cos(lean) * long, x + (i / (blades - 1) - .5) * height * .35
        d += "M%s %sQ%s %s %s %sQ%s %s %s %sZ" % tuple(map(num, (
            root - thick, y + 2, root + (tx - root) * .25 - thick * .5, y - long * .6, tx, ty, root + (tx - root) * .25 + thick, y - long * .55, root + thick, y + 2)))
    return path(d)


def reed(x, y, height, random):
    """A bent stalk with a thick head."""
    lean = random.uniform(-.1, .2) * height
    tip, head = (x + lean, y - height), (x + lean * .84, y - height * .84)
    angle = math.degrees(math.atan2(lean * .3, height * .3))
    return (path(limb([(x, y + 4), (x + lean * .4, y - height * .5), tip], [height * .03 + 1, height * .02 + 1, .8]))
            + f'<ellipse cx="{num(head[0])}" cy="{num(head[1])}" rx="{num(height * .018 + 2)}" ry="{num(height * .085)}" transform="rotate({num(angle)} {num(head[0])} {num(head[1])})"/>')


def cobweb(x, y, reach, random, start=0):
    """A quarter of a wheel of threads, as strokes; start: the direction of its first thread in degrees, 0 right, clockwise."""
    angles = [math.radians(start + i * 15 + random.uniform(-3, 3)) for i in range(7)]
    tips = [(reach * random.uniform(.75, 1.05) * math.cos(a), reach * random.uniform(.75, 1.05) * math.sin(a)) for a in angles]
    d = "".join(f"M{num(x)} {num(y)}L{num(x + dx)} {num(y + dy)}" for dx, dy in tips)
    for ring in range(1, 7):
        part = ring / 6.6
        for (ax, ay), (bx, by) in zip(tips, tips[1:]):
            ax, ay, bx, by = ax * part, ay * part, bx * part, by * part
            d += f"M{num(x + ax)} {num(y + ay)}Q{num(x + (ax + bx) * .44)} {num(y + (ay + by) * .44)} {num(x + bx)} {num(y + by)}"
    return path(d)


# ---- stone

def rock(x, y, width, height, random):
    return path(smooth([(x - width / 2, y), (x - width * .42, y - height * .7), (x - width * .12, y - height * 1.15 * random.uniform(.8, 1.1)),
                        (x + width * .22, y - height), (x + width * .46, y - height * .5), (x + width * .52, y), (x, y + 12)], True, .6))


def mountain(x, base, height, left, right, random, rough=.08):
    """(outline, its shaded faces) of one peak lit from the left."""
    peak = (x, base - height)
    rise, fall = jagged((x - left, base), peak, random, rough), jagged(peak, (x + right, base), random, rough)
    spine = jagged(peak, (x + right * random.uniform(-.08, .2), base), random, .14, 4)
    faces = polygon(spine + fall[::-1][:-1])
    for part in (random.uniform(.12, .3), random.uniform(.4, .6)):      # lesser ridges run down the lit face
        start, reach = spine[int(part * len(spine))], random.uniform(.3, .62)
        low, foot = (x - left * reach, start[1] + (base - start[1]) * .86), (x - left * (reach - .2), base)
        faces += polygon(jagged(start, low, random, .1, 3) + jagged(low, foot, random, .1, 2)[1:] + jagged(foot, start, random, .1, 3)[1:-1])
    return path(polygon(rise + fall[1:])), faces


def tooth(x, y, width, height, random, hanging=False):
    """A stone tooth, growing from the ground or from the roof."""
    way = 1 if hanging else -1
    left = jagged((x - width / 2, y), (x + random.uniform(-.1, .1) * width, y + way * height), random, .07, 3)
    right = jagged(left[-1], (x + width / 2, y), random, .07, 3)
    return path(polygon([(x - width * .75, y - way * 26)] + left + right[1:] + [(x + width * .75, y - way * 26)]))


def crystals(x, y, height, colour, random, count=5):
    """A cluster of prisms, each with a light and a dark face."""
    shapes, middle = "", (count - 1) / 2
    for i in sorted(range(count), key=lambda i: -abs(i - middle)):
        lean = (i - middle) * .30 + random.uniform(-.08, .08)
        long = height * (1 - .2 * abs(i - middle)) * random.uniform(.8, 1.05)
        w, top, left, right = (num(v) for v in (long * .16, -long, -long * .8, -long * .76))
        ridge, high = num(long * .016), num(-long * .74)
        shapes += (f'<g transform="translate({num(x + lean * height * .35)} {num(y)}) rotate({num(math.degrees(lean))})">'
                   + path(f"M-{w} 6L-{w} {left}L0 {top}L{w} {right}L{w} 6Z", f'fill="{colour}"')
                   + path(f"M{ridge} 6L{ridge} {high}L0 {top}L{w} {right}L{w} 6Z", f'fill="{mix(colour, "#171b33", .45)}"')
                   + path(f"M-{w} {left}L0 {top}L{ridge} {high}Z", f'fill="{mix(colour, "#ffffff", .55)}"') + "</g>")
    return shapes


# ---- what people built

def aqueduct(x, y, step=46, height=104):
    """Eight broken arches."""
    top, shapes = y - height, ""
    for i in (0, 1, 2, 3, 6, 7):
        left, right, bend = x + i * step, x + (i + 1) * step, step / 2 - 7
        shapes += path(f"M{left - 1} {y + 40}V{top}H{right + 1}V{y + 40}H{right - 7}V{top + 40}A{bend} {bend} 0 0 0 {left + 7} {top + 40}V{y + 40}Z")
    stump = x + 4 * step
    shapes += path(f"M{stump - 1} {y + 40}V{top}H{stump + 30}L{stump + 25} {top + 10}L{stump + 33} {top + 17}Q{stump + 10} {top + 18} {stump + 8} {top + 44}V{y + 40}Z")
    return (shapes + path(f"M{x - 8} {top - 8}H{x + step * 4 + 22}L{x + step * 4 + 14} {top + 3}H{x - 8}Z")
            + path(f"M{x + step * 6 - 4} {top - 8}H{x + step * 8 + 8}V{top + 3}H{x + step * 6 + 4}Z"))


def outline(x, y, size, *points):
    return path(polygon([(x + dx * size, y + dy * size) for dx, dy in points]))


def tower(x, y, size=1):
    """A watch-tower with a wing and a pennant."""
    return (outline(x, y, size, (-24, 30), (-18, -112), (-25, -112), (-25, -128), (-17, -128), (-17, -121), (-9, -121), (-9, -128), (-1, -128), (-1, -121), (7, -121),
                    (7, -128), (16, -128), (16, -121), (23, -121), (23, -112), (18, -112), (24, 30))
            + outline(x, y, size, (-16, -120), (0, -172), (14, -120)) + outline(x, y, size, (-1, -196), (1, -196), (1, -160), (-1, -160))
            + outline(x, y, size, (0, -196), (22, -189), (0, -182)) + outline(x, y, size, (18, 30), (18, -54), (58, -54), (58, -64), (66, -64), (66, 30)))


def house(x, y, width, height, roof, wing=0):
    """(walls and roof with swung eaves, its windows); wing: a lower house leans on the right."""
    half, eave, ridge = width / 2, width * .16 + 4, width * .2
    top = y - height
    shape = (path(f"M{num(x - half)} {num(y + 30)}V{num(top - 2)}H{num(x + half)}V{num(y + 30)}Z")
             + path(f"M{num(x - half - eave)} {num(top + 5)}Q{num(x - half * .6)} {num(top - roof * .3)} {num(x - ridge)} {num(top - roof)}"
                    f"H{num(x + ridge)}Q{num(x + half * .6)} {num(top - roof * .3)} {num(x + half + eave)} {num(top + 5)}Q{num(x)} {num(top - 3)} {num(x - half - eave)} {num(top + 5)}Z"))
    count, panes = max(1, round(width / 30)), ""
    for i in range(count):
        at = x - half + width * (i + .5) / count
        panes += f"M{num(at - 4.5)} {num(top + 13)}h9v{num(min(16, height * .4))}h-9z"
    if wing:
        more, lit = house(x + half + width * .3, y, width * wing, height * .62, roof * .7)
        shape, panes = shape + more, panes + lit
    return shape, panes


def pagoda(x, y, size, storeys):
    """Each storey is narrower than the one below; a spire ends it."""
    shapes = ""
    for i in range(storeys):
        half, top = (36 - 3.2 * i) * size, y - (i + 1) * 32 * size
        eave = half + 22 * size
        shapes += (path(f"M{num(x - half)} {num(top + 40 * size)}V{num(top)}H{num(x + half)}V{num(top + 40 * size)}Z")
                   + path(f"M{num(x - eave)} {num(top - 6 * size)}Q{num(x - half)} {num(top)} {num(x)} {num(top - 20 * size)}Q{num(x + half)} {num(top)} {num(x + eave)} {num(top - 6 * size)}"
                          f"L{num(x + eave - 9 * size)} {num(top + 5 * size)}H{num(x - eave + 9 * size)}Z"))
    return shapes + outline(x, y - storeys * 32 * size, size, (-4, -12), (0, -66), (4, -12))


def lantern(x, y, size, string, dark, lamp, tassel):
    """A paper lantern on its string; wants a glow called "lamp"."""
    def part(d, colour):
        return path(d, f'fill="{colour}" transform="translate({num(x)} {num(y)}) scale({size})"')
    return (path(f"M{num(x)} {num(y - string)}V{num(y)}", f'stroke="{dark}" stroke-width="2"')
            + f'<circle cx="{num(x)}" cy="{num(y + 18 * size)}" r="{num(80 * size)}" fill="url(#lamp)"/>'
            + part("M-7 0H7Q21 18 7 36H-7Q-21 18 -7 0Z", "#ffe9bd") + part("M1 0H7Q21 18 7 36H1Q10 18 1 0Z", lamp)
            + part("M-9 -3H9V2H-9ZM-9 34H9V39H-9Z", dark) + part("M-1.5 39H1.5V54H-1.5Z", tassel))
