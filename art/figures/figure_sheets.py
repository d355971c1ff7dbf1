#!/usr/bin/env python3
"""Pictures and measurements to judge a figure by, drawn from what the game gets.

    figure_sheets.py sheet NAME[+PIECE..] FOLDER [CLIP ..]    FOLDER/NAME-CLIP.png; a red number is the strike
    figure_sheets.py check NAME                     sliding feet, limbs pulled long, joints that snap round
"""
import cmath
import json
import math
import sys
import tempfile
from pathlib import Path

import cairo
import numpy
from PIL import Image

import figure_bake
from figure_rig import Rig, turned

CELL = 360, 330


class Model:
    """Poses and draws a baked model with cairo."""

    def __init__(self, folder, path):
        self.data = json.loads((folder / f"{path}.model").read_text())
        picture = numpy.asarray(Image.open(folder / f"{self.data['page']}.webp").convert("RGBA")).astype(int)
        picture[..., :3] = picture[..., :3] * picture[..., 3:] // 255
        self.pixels = numpy.ascontiguousarray(picture[..., [2, 1, 0, 3]].astype(numpy.uint8))
        self.page = cairo.ImageSurface.create_for_data(self.pixels, cairo.FORMAT_ARGB32, self.pixels.shape[1], self.pixels.shape[0])
        self.clips = {c["name"]: c for c in self.data.get("clips", [])}
        self.surfaces = {name: (self, parts) for name, parts in self.data["surfaces"].items()}

    def wear(self, piece):
        """Another model's surfaces in place of the own ones, bound by the names of their bones."""
        index = {name: i for i, (name, *_) in enumerate(self.data["bones"])}
        for surface, parts in piece.data["surfaces"].items():
            self.surfaces[surface] = piece, [[index[piece.data["bones"][bone][0]], *rest] for bone, *rest in parts]

    def pose(self, clip, frame):
        c = self.clips[clip]
        values = [[x, y, a, 100, 100, o, z] for _, _, x, y, a, o, z in self.data["bones"]]
        for bone, channel, *keys in c["tracks"]:
            frames, found = keys[0::2], keys[1::2]
            if channel == 6:
                values[bone][channel] = [v for f, v in zip(frames, found) if f <= frame][-1]
            else:
                after = next((i for i, f in enumerate(frames) if f > frame), len(frames))
                a, b = max(0, after - 1), min(after, len(frames) - 1)
                k = (frame - frames[a]) / (frames[b] - frames[a]) if frames[b] > frames[a] else 0
                values[bone][channel] = found[a] + (found[b] - found[a]) * k
        placed = []
        for (_, up, *_), (x, y, a, *_) in zip(self.data["bones"], values):
            p, turn = complex(x, y), math.radians(a / 100)
            if up >= 0:
                p, turn = placed[up][0] + p * cmath.rect(1, placed[up][1]), placed[up][1] + turn
            placed.append((p, turn))
        return values, placed

    def draw(self, to, clip, frame):
        values, placed = self.pose(clip, frame)
        k = self.data["unit"] / figure_bake.PIXELS
        parts = [(*p, owner.page) for owner, s in self.surfaces.values() for p in s]
        for bone, light, corners, page in sorted(parts, key=lambda p: (values[p[0]][6], p[0])):
            (p, turn), (*_, sx, sy, opacity, _) = placed[bone], values[bone]
            if opacity <= 0 or not sx or not sy:
                continue
            x, y, u, v = corners[:4]
            to.save()
            to.translate(p.real / k, -p.imag / k)
            to.rotate(-turn)
            to.scale(sx / 100, sy / 100)
            to.move_to(corners[0] / k, -corners[1] / k)
            for i in range(4, len(corners), 4):
                to.line_to(corners[i] / k, -corners[i + 1] / k)
            to.clip()
            sharp = figure_bake.SHARPNESS
            to.scale(1 / sharp, 1 / sharp)
            to.set_source_surface(page, x / k * sharp - u, -y / k * sharp - v)
            to.get_source().set_filter(cairo.FILTER_GOOD)
            to.set_operator(cairo.OPERATOR_SCREEN if light else cairo.OPERATOR_OVER)
            to.paint_with_alpha(opacity / 100)
            to.restore()


def sheet(name, folder, wanted):
    import jobs
    name, *pieces = name.split("+")
    path, wardrobe = jobs.FIGURES[name]
    with tempfile.TemporaryDirectory() as made:
        figure_bake.bake(Path(made), name, path, wardrobe)
        model = Model(Path(made), path)
        for piece in pieces:
            model.wear(Model(Path(made), f"{path.rsplit('/', 1)[0]}/{piece}"))
    w, h = CELL
    for clip in wanted or model.clips:
        c = model.clips[clip]
        step = max(1, round(c["frames"] / 20))
        frames = list(range(0, c["frames"] + (not c.get("loop")), step))
        strike = {f for f, event in c.get("events", []) if event == "hit"}
        frames = sorted({*frames, *strike})
        columns = min(8, len(frames))
        image = cairo.ImageSurface(cairo.FORMAT_RGB24, columns * w, -(-len(frames) // columns) * h)
        to = cairo.Context(image)
        for i, f in enumerate(frames):
            to.save()
            to.translate(i % columns * w, i // columns * h)
            to.rectangle(0, 0, w - 2, h - 2)
            to.clip()
            to.set_source_rgb(.62, .58, .72)
            to.paint()
            to.rectangle(0, h - 40, w, 40)
            to.set_source_rgb(.25, .23, .38)
            to.fill()
            walked = c.get("speed", 0) / 30 * f / model.data["unit"] * figure_bake.PIXELS
            for x in range(-12, 12):                                  # stones pass at the clip's speed: a planted foot stays on its own
                to.rectangle((x * 60 - walked) % (w + 60) - 60, h - 36, 28, 4)
            to.set_source_rgb(.4, .36, .52)
            to.fill()
            to.set_source_rgb(*((.85, .2, .1) if f in strike else (.1, .1, .2)))
            to.move_to(8, 18)
            to.set_font_size(14)
            to.show_text(str(f))
            to.translate(w * .42, h - 28)
            model.draw(to, clip, f)
            to.restore()
        image.write_to_png(str(Path(folder) / f"{name}-{clip}.png"))


def check(name):
    rig = Rig(name)
    for clip, c in rig.clips.items():
        frames = range(c["frames"] + 1)
        for b in rig.bones.values():
            if b["name"].startswith("foot"):
                path = [rig.place(clip, b["name"], f)[0] for f in frames]
                slides = [(f, round(abs(v.real - u.real + c.get("speed", 0) / 30), 1)) for f, (u, v) in enumerate(zip(path, path[1:]))
                          if min(u.imag, v.imag) > b["at"][1] - 1.5]
                if slides := [s for s in slides if s[1] > 3]:
                    print(f"{clip}: {b['name']} slides (frame, distance) {slides}")
            if "reach" not in b:
                continue
            lower, end = rig.bones[b["reach"]["lower"]], rig.bones[b["reach"]["to"]]
            grip = complex(*end.get("joint", (0, 0)))
            length = abs(complex(*lower["at"]) - complex(*b["at"])) + abs(complex(*end["at"]) + grip - complex(*lower["at"]))
            pulled = {}
            for f in frames:
                p, a = rig.place(clip, end["name"], f)
                k = abs(p + grip * cmath.rect(1, a) - rig.place(clip, b["name"], f)[0]) / length
                if k > 1.15:
                    pulled[f] = round(k, 2)
            if pulled:
                print(f"{clip}: {b['name']} is pulled long {pulled}")
            whip = c.get("trail", (1, 0))                                # a strike may
            for limb in b["name"], lower["name"]:
                angles = [rig.place(clip, limb, f)[1] for f in frames]
                snaps = {f + 1: round(math.degrees(abs(turned(v - u)))) for f, (u, v) in enumerate(zip(angles, angles[1:]))}
                if snaps := {f: d for f, d in snaps.items() if d > 90 and not whip[0] <= f <= whip[1]}:
                    print(f"{clip}: {limb} snaps round (degrees) {snaps}")


if __name__ == "__main__":
    sys.path.append(str(Path(__file__).resolve().parents[2] / "tools/asset_builder"))
    what, name, *rest = sys.argv[1:]
    if what == "sheet":
        sheet(name, rest[0], rest[1:])
    else:
        check(name)
