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

    def __init__(self, folder, home, name):
        self.folder, self.home = folder, home
        self.moves = json.loads((folder / home / f"{name}_moves.clips.json").read_text())
        self.clips = {c["name"]: c for c in self.moves["clips"]}
        self.up, self.meshes, self.pages = {}, {}, {}
        tree = self.read(f"{name}.template")
        self.find(tree["children"], None)
        self.wear(tree)

    def read(self, file):
        return json.loads((self.folder / self.home / f"{file}.json").read_text())

    def find(self, children, up):
        for child in children:
            if "Bone" in child["components"]:
                self.up[child["name"]] = up
                self.find(child.get("children", []), child["name"])

    def wear(self, piece):
        for child in piece["children"]:
            if "Surface" in child.get("components", {}):
                mesh = self.read(child["components"]["Surface"]["mesh"].rsplit("/")[-1] + ".mesh")
                self.meshes[child["name"]] = mesh
                self.pages[mesh["page"]] = self.page(mesh["page"])

    def page(self, path):
        picture = numpy.asarray(Image.open(self.folder / f"{path}.webp").convert("RGBA")).astype(int)
        picture[..., :3] = picture[..., :3] * picture[..., 3:] // 255
        pixels = numpy.ascontiguousarray(picture[..., [2, 1, 0, 3]].astype(numpy.uint8))
        return cairo.ImageSurface.create_for_data(pixels, cairo.FORMAT_ARGB32, pixels.shape[1], pixels.shape[0])

    def pose(self, clip, frame):
        values = [list(rest) for rest in self.moves["rest"]]
        for bone, channel, *keys in self.clips[clip]["tracks"]:
            frames, found = keys[0::2], keys[1::2]
            after = next((i for i, f in enumerate(frames) if f > frame), len(frames))
            a, b = max(0, after - 1), min(after, len(frames) - 1)
            k = (frame - frames[a]) / (frames[b] - frames[a]) if frames[b] > frames[a] and channel != 6 else 0
            values[bone][channel] = found[a] + (found[b] - found[a]) * k
        placed = {}
        for name, (x, y, a, *_) in zip(self.moves["targets"], values):
            p, turn = complex(x, y), math.radians(a / 100)
            if up := self.up[name]:
                p, turn = placed[up][0] + p * cmath.rect(1, placed[up][1]), placed[up][1] + turn
            placed[name] = p, turn
        return dict(zip(self.moves["targets"], values)), placed

    def draw(self, to, clip, frame):
        values, placed = self.pose(clip, frame)
        k = self.moves["unit"] / figure_bake.PIXELS
        parts = [(m["bones"][p["bone"]], p.get("light"), p["corners"], self.pages[m["page"]]) for m in self.meshes.values() for p in m["parts"]]
        for bone, light, corners, page in sorted(parts, key=lambda p: values[p[0]][6]):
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
    home, prefab, wardrobe = jobs.FIGURES[name]
    with tempfile.TemporaryDirectory() as made:
        figure_bake.bake(Path(made), name, home, prefab, wardrobe)
        model = Model(Path(made), home, name)
        for piece in pieces:
            model.wear(model.read(f"{piece}.template"))
    w, h = CELL
    rig = Rig(name)
    speeds = {clip: c.get("speed", 0) * rig.size for clip, c in rig.clips.items()}
    for clip in wanted or model.clips:
        c = model.clips[clip]
        step = max(1, round(c["frames"] / 20))
        frames = list(range(0, c["frames"] + (not c.get("loop")), step))
        strike = {e["frame"] for e in c.get("events", []) if e["name"] == "hit"}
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
            walked = speeds[clip] / 30 * f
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
