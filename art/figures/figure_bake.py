"""Bakes a figure for the game: pages of limb pictures, meshes, clips, and the tree of its joints.

Whole numbers keep the files small: lengths count thousandths of a unit of the world, angles, stretches and opacity hundredths.
x points right, y up, angles turn to the left. A clip's tracks are [bone, channel, frame, value, frame, value ..] with the channels
x y angle stretch-x stretch-y opacity order, drawn straight between their frames (order holds); two values at one frame are a jump,
and a channel without a track rests.
"""
import cmath
import math

import numpy

from figure_rig import Rig

UNIT = 1000                 # whole numbers to a unit of the world
PIXELS = 100                # drawing units to a unit of the world
SHARPNESS = 2               # texels to a drawing unit
TOLERANCE = (2, 2, 20, 1, 1, 2)
SKELETAL_NAMES = {"BeHit": "Behit", "Attack1": "ComboAttack1"}


def outline(alpha, sides=7):
    """The tight hull of a picture, which saves drawing its empty corners."""
    points = set()
    for y in numpy.nonzero((alpha > 4).any(axis=1))[0]:
        x = numpy.nonzero(alpha[y] > 4)[0]
        points |= {(int(x[0]), int(y)), (int(x[0]), int(y) + 1), (int(x[-1]) + 1, int(y)), (int(x[-1]) + 1, int(y) + 1)}

    def side(points):
        half = []
        for p in points:
            while len(half) > 1 and cross(half[-1], half[-2], p) >= 0:
                half.pop()
            half.append(p)
        return half[:-1]

    def cross(o, a, b):
        return (a[0] - o[0]) * (b[1] - o[1]) - (a[1] - o[1]) * (b[0] - o[0])

    def without(i):
        """(area that it adds, corner) when the edge behind corner i goes and its neighbours meet."""
        a, b, c, d = (hull[(i + k) % len(hull)] for k in range(-1, 3))
        turn = (b[0] - a[0]) * (c[1] - d[1]) - (b[1] - a[1]) * (c[0] - d[0])
        if turn >= 0:
            return math.inf, None
        t = ((d[0] - a[0]) * (c[1] - d[1]) - (d[1] - a[1]) * (c[0] - d[0])) / turn
        meet = a[0] + t * (b[0] - a[0]), a[1] + t * (b[1] - a[1])
        inside = -2 <= meet[0] <= alpha.shape[1] + 2 and -2 <= meet[1] <= alpha.shape[0] + 2      # beyond lie other pictures
        return (abs(cross(b, meet, c)) if inside else math.inf), meet

    points = sorted(points)
    hull = side(points) + side(points[::-1])
    while len(hull) > sides:
        area, i, meet = min((without(i)[0], i, without(i)[1]) for i in range(len(hull)))
        if area == math.inf:
            break
        hull[i] = meet
        del hull[(i + 1) % len(hull)]
    return [(round(x), round(y)) for x, y in hull]


def packed(pictures, gap=4):
    """Places pictures on shelves of one page: (page, {key: corner})."""
    area = sum((p.shape[0] + gap) * (p.shape[1] + gap) for p, _ in pictures.values())
    best = None
    for width in range(128, 2049, 64):
        if width * width * 4 < area or width < max(p.shape[1] for p, _ in pictures.values()) + 2 * gap:
            continue
        places, sky = {}, [gap] * width
        for key, (p, _) in sorted(pictures.items(), key=lambda e: (-e[1][0].shape[0], str(e[0]))):
            h, w = p.shape[:2]
            top, left = min((max(sky[x:x + w + gap]), x) for x in range(gap, width - w - gap + 1))
            places[key] = left, top
            sky[left:left + w + gap] = [top + h + gap] * len(sky[left:left + w + gap])
        height = -(-max(sky) // 4) * 4
        if best is None or width * height * (1 + abs(width - height) / 4096) < best[0]:
            best = width * height * (1 + abs(width - height) / 4096), width, height, places
    _, width, height, places = best
    page = numpy.zeros((height, width, 4), numpy.uint8)
    for key, (x, y) in places.items():
        p = pictures[key][0]
        page[y:y + p.shape[0], x:x + p.shape[1]] = p
    return page, places


def reduced(values, tolerance):
    """Frames that are needed to draw a channel in straight lines."""
    keep, spans = {0, len(values) - 1}, [(0, len(values) - 1)]
    while spans:
        a, b = spans.pop()
        off = [abs(values[i] - values[a] - (values[b] - values[a]) * (i - a) / (b - a)) for i in range(a + 1, b)]
        if off and max(off) > tolerance:
            worst = a + 1 + off.index(max(off))
            keep.add(worst)
            spans += [(a, worst), (worst, b)]
    return sorted(keep)


class Baker:
    def __init__(self, name, clips=()):
        self.rig = Rig(name)
        self.wanted = clips or self.rig.shipped()
        bones, order = dict(self.rig.bones), []
        while bones:
            for b in list(bones.values()):
                if self.under(b) not in bones:
                    order.append(bones.pop(b["name"]))
        self.bones = order
        self.index = {b["name"]: i for i, b in enumerate(order)}
        self.scale = self.rig.size * UNIT / PIXELS
        self.rest = self.locals("Idle", 0)

    @staticmethod
    def under(b):
        """What carries a bone in the game, so that hands stay on hilts while clips fade."""
        return b.get("under", b.get("parent"))

    @staticmethod
    def called(b):
        """Joints never share a surface's name."""
        return b.get("called", b["name"] + "_joint")

    def locals(self, clip, t, mirrored=False):
        """Every channel of every bone, relative to what carries it."""
        side = -1 if mirrored else 1
        placed, found = {}, []
        for b in self.bones:
            p, a = self.rig.place(clip, b["name"], t)
            p *= self.rig.whole(clip, "grow", t)
            placed[b["name"]] = p, a
            if up := self.under(b):
                q, turn = placed[up]
                p, a = (p - q) * cmath.rect(1, -turn), a - turn
            sx, sy, opacity, order = self.rig.look(clip, b["name"], t)
            found.append([side * p.real * self.scale, -p.imag * self.scale, -side * math.degrees(a) * 100,
                          side * sx * 100, sy * 100, opacity * 100, order])
        return found

    def clip(self, name):
        c = self.rig.clips[name]
        cuts = [0, *c["turns"], c["frames"]]                  # a channel jumps where the body turns round
        spans = [(a, [self.locals(name, t, i % 2) for t in range(a, b + 1)]) for i, (a, b) in enumerate(zip(cuts, cuts[1:]))]
        tracks = []
        for bone in range(len(self.bones)):
            for channel in range(7):
                track, last = [], self.rest[bone][channel]
                for start, frames in spans:
                    values = [f[bone][channel] for f in frames]
                    if channel == 2:                          # never the long way round
                        for i, v in enumerate(values):
                            values[i] = last = v - round((v - last) / 36000) * 36000
                    if channel == 6:
                        keys = [i for i, v in enumerate(values) if i == 0 or v != values[i - 1]]
                    elif max(values) - min(values) <= TOLERANCE[channel]:
                        keys = [0]
                    else:
                        keys = reduced(values, TOLERANCE[channel])
                    if start + len(values) <= c["frames"] and keys[-1] != len(values) - 1:
                        keys = [*keys, len(values) - 1]
                    track += [n for k in keys for n in (start + k, round(values[k]))]
                if any(v != round(self.rest[bone][channel]) for v in track[1::2]):
                    tracks.append([bone, channel, *track])
        made = {"name": SKELETAL_NAMES.get(name, name) if self.rig.data.get("skeletal") else name, "frames": c["frames"], "tracks": tracks}
        made |= {k: c[k] for k in ("loop", "trail") if c.get(k)}
        events = [[c["hit"], "hit"]] if "hit" in c else []
        if events := sorted(events + c.get("events", [])):
            made["events"] = [{"frame": frame, "name": event} for frame, event in events]
        return made

    def surfaces(self, drawing, texture, only=None):
        """(page, {surface: mesh}) of a look, or only of one surface. Outlines are convex, in their bone's own space."""
        worn = [b for b in self.bones if b.get("art") in drawing.limbs and only in (None, b.get("surface", "body"))]
        pictures = drawing.pictures(dict.fromkeys((b["art"], b.get("dim", 0)) for b in worn), SHARPNESS * self.rig.size, self.rig.size ** -.7)
        page, places = packed(pictures)
        meshes = {}
        for b in worn:
            surface = b.get("surface", "body")
            mesh = meshes.setdefault(surface, {"surface": surface, "unit": UNIT, "page": texture, "bones": [], "parts": []})
            key = b["art"], b.get("dim", 0)
            picture, (px, py) = pictures[key]
            left, top = places[key]
            corners = [int(n) for x, y in outline(picture[..., 3])
                       for n in (round((x - px) / SHARPNESS * UNIT / PIXELS), round((py - y) / SHARPNESS * UNIT / PIXELS), left + x, top + y)]
            place, angle = self.rig.place("Idle", b["name"], 0)
            rest = [round(place.real * self.scale), round(-place.imag * self.scale), round(-math.degrees(angle) * 100)]
            mesh["parts"].append({"bone": len(mesh["bones"]), "rest": rest, "corners": corners} | ({"light": True} if b.get("add") else {}))
            mesh["bones"].append(self.called(b))
        return page, meshes

    def clips(self):
        rest = [[round(v) for v in row] for row in self.rest]
        hinges = [[i, -100 * b["hinge"]] for i, b in enumerate(self.bones) if "hinge" in b]
        return {"unit": UNIT, "targets": [self.called(b) for b in self.bones], "rest": rest, "hinges": hinges,
                "clips": [self.clip(c) for c in self.wanted]}

    def path(self, b):
        return f"{self.path(self.rig.bones[self.under(b)])}/{self.called(b)}" if self.under(b) else self.called(b)

    def joint(self, b, x, y, angle):
        opacity, order = self.rest[self.index[b["name"]]][5:]
        parts = {"Bone": {"order": round(order)} | ({"opacity": opacity / 100} if opacity < 100 else {})}
        trail = self.rig.data.get("trail", {})
        if trail.get("bone") == b["name"]:
            ends = {k: [round(v * self.rig.size / PIXELS * side, 3) for v, side in zip(trail[k], (1, -1))] for k in ("from", "to")}
            parts["Trail"] = ends | {"across": trail["colors"], "time": 0.12, "emitting": False}
        return {"name": self.called(b), "position": [round(x / UNIT, 3), round(y / UNIT, 3), 0], "rotation": round(angle / 100, 2), "components": parts}

    def skeleton(self, up=None):
        """The joints as objects on which others can hang."""
        return [self.joint(b, *rest[:3]) | ({"children": below} if (below := self.skeleton(b["name"])) else {})
                for b, rest in zip(self.bones, self.rest) if self.under(b) == up]
