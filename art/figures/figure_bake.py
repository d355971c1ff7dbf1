"""Writes a figure for the game: a page of limb pictures, and a model of bones, surfaces and clips.

The model (JSON, format 1), x right, y up, angles in degrees to the left:
  page, size     texture path, and its width and height in texels
  unit           how many of the whole numbers below make one unit of the world; angles and scales count hundredths
  bones          [name, parent or -1, x, y, angle, opacity, order] in a resting pose, parents first
  surfaces       name: [[bone, light, [x, y, u, v, ..]], ..], convex outlines in the bone's own space; light adds to what lies behind
  clips          name, frames (30 a second), loop, speed on the ground, trail [from, to], events [[frame, name], ..]
                 tracks [bone, channel, frame, value, ..]: channels x y angle scale-x scale-y opacity are drawn straight between
                 their frames, order holds; two values at one frame are a jump; a channel without a track rests
  trail          bone, from and to of the light that a swung weapon leaves, and its colours
"""
import cmath
import json
import math

import numpy
from PIL import Image

from figure_art import Drawing
from figure_rig import Rig

UNIT = 1000                 # whole numbers to a unit of the world
PIXELS = 100                # drawing units to a unit of the world
SHARPNESS = 1.5             # texels to a drawing unit
TOLERANCE = (2, 2, 20, 1, 1, 2)


def outline(alpha):
    """The tight eight-sided hull of a picture, which saves drawing its empty corners."""
    y, x = numpy.nonzero(alpha > 4)
    x0, x1, y0, y1 = x.min(), x.max() + 1, y.min(), y.max() + 1
    s0, s1, d0, d1 = (x + y).min(), (x + y).max() + 2, (x - y).min() - 1, (x - y).max() + 1
    corners = [(s0 - y0, y0), (d1 + y0, y0), (x1, x1 - d1), (x1, s1 - x1), (s1 - y1, y1), (d0 + y1, y1), (x0, x0 - d0), (x0, s0 - x0)]
    corners = [(int(max(x0, min(x1, x))), int(max(y0, min(y1, y)))) for x, y in corners]
    return [p for i, p in enumerate(corners) if p != corners[i - 1]]


def packed(pictures, gap=2):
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
    def __init__(self, name):
        self.rig = Rig(name)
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
            p, a = placed[b["name"]] = self.rig.place(clip, b["name"], t)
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
        made = {"name": name, "frames": c["frames"], "tracks": tracks}
        made |= {k: c[k] for k in ("loop", "trail") if c.get(k)}
        if "speed" in c:
            made["speed"] = round(c["speed"] * self.scale)
        events = [[c["hit"], "hit"]] if "hit" in c else []
        if events := sorted(events + c.get("events", [])):
            made["events"] = events
        return made

    def surfaces(self, drawing):
        """(page, {surface: parts}) of a look."""
        worn = [b for b in self.bones if b.get("art") in drawing.limbs]
        sharp = SHARPNESS * self.rig.size
        pictures = drawing.pictures(dict.fromkeys((b["art"], b.get("dim", 0)) for b in worn), sharp)
        page, places = packed(pictures)
        surfaces = {}
        for b in worn:
            key = b["art"], b.get("dim", 0)
            picture, (px, py) = pictures[key]
            left, top = places[key]
            corners = [n for x, y in outline(picture[..., 3])
                       for n in (round((x - px) / SHARPNESS * UNIT / PIXELS), round((py - y) / SHARPNESS * UNIT / PIXELS), left + x, top + y)]
            surfaces.setdefault(b.get("surface", "body"), []).append([self.index[b["name"]], int(b.get("add", 0)), corners])
        return page, surfaces

    def model(self):
        rest = self.rest
        bones = [[self.called(b), self.index[self.under(b)] if self.under(b) else -1, *(round(rest[i][k]) for k in (0, 1, 2, 5, 6))]
                 for i, b in enumerate(self.bones)]
        made = {"bones": bones, "clips": [self.clip(c) for c in self.rig.clips]}
        if trail := self.rig.data.get("trail"):
            ends = {k: [round(trail[k][0] * self.scale), round(-trail[k][1] * self.scale)] for k in ("from", "to")}
            made["trail"] = {"bone": self.index[trail["bone"]], **ends, "colors": trail["colors"]}
        return made


def write(folder, path, model):
    file = folder / f"{path}.model"
    file.parent.mkdir(parents=True, exist_ok=True)
    file.write_text(json.dumps(model, separators=(",", ":")))


def bake(folder, name, path, wardrobe):
    """The model at path with its page beside it; wardrobe: {piece: (drawings, page, surfaces)} are looks that other models wear."""
    baker = Baker(name)
    home = path.rsplit("/", 1)[0]
    pages = {}
    for piece, (drawings, wanted) in {"": ([name], None), **wardrobe}.items():
        texture = f"{home}/{drawings[-1]}"
        if texture not in pages:
            pages[texture] = baker.surfaces(Drawing(*drawings))
            target = folder / f"{texture}.webp"
            target.parent.mkdir(parents=True, exist_ok=True)
            Image.fromarray(pages[texture][0]).save(target, quality=90, alpha_quality=95, method=6, exact=False)
        page, surfaces = pages[texture]
        look = {"format": 1, "unit": UNIT, "page": texture, "size": [page.shape[1], page.shape[0]]}
        if wanted is None:
            write(folder, path, look | baker.model() | {"surfaces": surfaces})
        else:
            parts = {s: surfaces[s] for s in wanted}
            used = sorted({p[0] for s in parts.values() for p in s})
            bones = [[baker.called(baker.bones[i]), -1, 0, 0, 0, 100, 0] for i in used]
            parts = {s: [[used.index(b), *rest] for b, *rest in p] for s, p in parts.items()}
            write(folder, f"{home}/{piece}", look | {"bones": bones, "surfaces": parts})
