#!/usr/bin/python3
"""Pictures and measurements to judge a figure by, drawn from what the game gets.

    figure_sheets.py sheet NAME[+PIECE..] OUT.png [CLIP ..]   a row for each clip, also of those it doesn't ship; a red number is a blow
    figure_sheets.py place Map1/Road OUT.png NAME[+PIECE..] ..  figures side by side on a built terrain
    figure_sheets.py check NAME ..      sliding feet, limbs pulled long, joints that snap round, weapons in the road, short tells
    figure_sheets.py facts NAME ..      for its skills: each clip's length, blows and reach
"""
import cmath
import itertools
import json
import math
import sys
import tempfile
from pathlib import Path

import cairo
import numpy
from PIL import Image

sys.path.append(str(Path(__file__).resolve().parents[2] / "tools" / "asset_builder"))
import figure_bake  # noqa: E402
import figure_templates  # noqa: E402
import figure_wardrobe  # noqa: E402
from figure_rig import Rig, turned  # noqa: E402

COLUMNS = 10
SHORTEST_TELL = 12
FADES = [("Run", "Idle_Jump"), ("Run", "Idle"), ("Run", "Fall_Loop"), ("Run", "Dash"), ("Run", "Attack1"), ("Run", "Jump_Fall"),
         ("Run", "BeHit"), ("Run", "Skill1"), ("Idle", "Idle_Jump"), ("Idle", "Dash"), ("Dash", "Idle_Jump"), ("Fall_Idle", "Run"),
         ("Fall_Loop", "Run"), ("Dash", "DashAttack"), ("Attack1", "Run"), ("Attack3", "Run"), ("Attack3", "Attack4")]


class Model:
    """Poses and draws a baked model with cairo."""

    def __init__(self, folder, home, name, tree=None):
        self.folder, self.home = folder, home
        self.moves = json.loads((folder / home / f"{name}_moves.clips.json").read_text())
        self.clips = {c["name"]: c for c in self.moves["clips"]}
        self.up, self.meshes, self.pages, self.wings = {}, {}, {}, None
        tree = tree or self.read(f"{name}.template")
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

    def hang(self, figure, piece):
        back = piece["children"][0]
        self.wings = Model(self.folder, self.home, figure, back), back

    def draw_wings(self, to, placed):
        wings, back = self.wings
        p, turn = next(placed[joint] for joint in figure_wardrobe.BACKS if joint in placed)
        p = (p / self.moves["unit"] + complex(*back["position"][:2]) * cmath.rect(1, turn)) * figure_bake.PIXELS
        to.save()
        to.translate(p.real, -p.imag)
        to.rotate(-turn)
        to.scale(*back["scale"][:2])
        wings.draw(to, "Idle", 0)
        to.restore()

    def page(self, path):
        picture = numpy.asarray(Image.open(self.folder / f"{path}.webp").convert("RGBA")).astype(int)
        picture[..., :3] = picture[..., :3] * picture[..., 3:] // 255
        pixels = numpy.ascontiguousarray(picture[..., [2, 1, 0, 3]].astype(numpy.uint8))
        return cairo.ImageSurface.create_for_data(pixels, cairo.FORMAT_ARGB32, pixels.shape[1], pixels.shape[0])

    def values(self, clip, frame):
        values = [list(rest) for rest in self.moves["rest"]]
        for bone, channel, *keys in self.clips[clip]["tracks"]:
            frames, found = keys[0::2], keys[1::2]
            after = next((i for i, f in enumerate(frames) if f > frame), len(frames))
            a, b = max(0, after - 1), min(after, len(frames) - 1)
            k = (frame - frames[a]) / (frames[b] - frames[a]) if frames[b] > frames[a] and channel != 6 else 0
            values[bone][channel] = found[a] + (found[b] - found[a]) * k
        return values

    def faded(self, a, b, part):
        """Between two poses, as the game mixes them."""
        mixed = [[u + (v - u) * part for u, v in zip(*rows)] for rows in zip(a, b)]
        middles = dict(self.moves["hinges"])
        for bone, row in enumerate(mixed):
            start, middle = a[bone][2], middles.get(bone, a[bone][2])
            row[2] = start + (math.remainder(b[bone][2] - middle, 36000) - math.remainder(start - middle, 36000)) * part
        return mixed

    def pose(self, values):
        placed = {}
        for name, (x, y, a, *_) in zip(self.moves["targets"], values):
            p, turn = complex(x, y), math.radians(a / 100)
            if up := self.up[name]:
                p, turn = placed[up][0] + p * cmath.rect(1, placed[up][1]), placed[up][1] + turn
            placed[name] = p, turn
        return dict(zip(self.moves["targets"], values)), placed

    def draw(self, to, clip, frame):
        values, placed = self.pose(self.values(clip, frame))
        if self.wings:
            self.draw_wings(to, placed)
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


def baked(name, clips=()):
    name, *pieces = name.split("+")
    rig = Rig(name)
    with tempfile.TemporaryDirectory() as made:
        figure_templates.bake(Path(made), name, clips)
        model = Model(Path(made), figure_templates.home_of(rig), name)
        for piece in pieces:
            figure_wardrobe.bake(Path(made), name, piece)
            if figure := figure_wardrobe.pieces(name)[piece].get("figure"):
                model.hang(figure, model.read(f"{piece}.template"))
            else:
                model.wear(model.read(f"{piece}.template"))
    model.clips = dict(zip(clips or rig.shipped(), model.clips.values()))
    return rig, model


def blows(clip):
    return sorted(([clip["hit"]] if "hit" in clip else []) + [frame for frame, name in clip.get("events", []) if name == "hit"])


def cell(to, size, label, red, walked):
    """Stones pass at the clip's speed: a planted foot stays on its own."""
    w, h = size
    to.rectangle(0, 0, w - 2, h - 2)
    to.clip()
    to.set_source_rgb(.55, .43, .63)
    to.paint()
    to.rectangle(0, h - 28, w, 28)
    to.set_source_rgb(.33, .28, .49)
    to.fill()
    for x in range(-1, w // 60 + 2):
        to.rectangle(x * 60 - walked % 60, h - 24, 28, 4)
    to.set_source_rgb(.55, .45, .58)
    to.fill()
    to.set_source_rgb(*((1, .25, .1) if red else (1, 1, 1)))
    to.move_to(8, 24)
    to.set_font_size(w / 14)
    to.show_text(label)


def sheet(name, out, *wanted):
    rig, model = baked(name, wanted)
    width, _, top = (v * rig.size for v in rig.data["body"])
    w, h = int(width + 290), int(top + 130)
    zoom = min(1, 2000 / COLUMNS / w)
    image = cairo.ImageSurface(cairo.FORMAT_RGB24, int(COLUMNS * w * zoom), int(len(model.clips) * h * zoom))
    to = cairo.Context(image)
    to.scale(zoom, zoom)
    for row, clip in enumerate(model.clips):
        c = rig.clips[clip]
        frames = [round(c["frames"] * i / (COLUMNS - (not c.get("loop")))) for i in range(COLUMNS)]
        for blow in blows(c):
            frames[min(range(COLUMNS), key=lambda i: abs(frames[i] - blow))] = blow
        for column, f in enumerate(frames):
            to.save()
            to.translate(column * w, row * h)
            cell(to, (w, h), str(f) if column else clip, f in blows(c), c.get("speed", 0) * rig.size / 30 * f)
            to.translate(w * .44, h - 28)
            model.draw(to, clip, f)
            to.restore()
    image.write_to_png(out)


def place(terrain, out, *names):
    sys.path.append(str(Path(__file__).resolve().parents[1]))
    import show
    figures = [baked(name, ["Idle"]) for name in names]
    room = [rig.data["body"][0] * rig.size + 150 for rig, _ in figures]
    show.place(terrain, 700, max(1280, int(sum(room)) + 60)).convert("RGB").save(out)
    image = cairo.ImageSurface.create_from_png(out)
    to = cairo.Context(image)
    for (rig, model), right, own in zip(figures, itertools.accumulate(room), room):
        to.save()
        to.translate(right - own / 2 + 20, 500)
        to.scale(1 if rig.data.get("jumps") else -1, 1)
        model.draw(to, "Idle", 0)
        to.restore()
    image.write_to_png(out)


def slides(rig, clip, b):
    c = rig.clips[clip]
    path = [rig.place(clip, b["name"], f)[0] for f in range(c["frames"] + 1)]
    found = {f: round(abs(v.real - u.real + c.get("speed", 0) / 30)) for f, (u, v) in enumerate(zip(path, path[1:]))
             if min(u.imag, v.imag) > b["at"][1] - 1.5}
    return {f: far for f, far in found.items() if far > 3}


def pulls(rig, clip, b):
    lower, end = rig.bones[b["reach"]["lower"]], rig.bones[b["reach"]["to"]]
    grip = complex(*end.get("joint", (0, 0)))
    length = abs(complex(*lower["at"]) - complex(*b["at"])) + abs(complex(*end["at"]) + grip - complex(*lower["at"]))
    found = {}
    for f in range(rig.clips[clip]["frames"] + 1):
        p, a = rig.place(clip, end["name"], f)
        found[f] = round(abs(p + grip * cmath.rect(1, a) - rig.place(clip, b["name"], f)[0]) / length, 2)
    return {f: k for f, k in found.items() if k > 1.15}


def snaps(rig, clip, limb):
    c = rig.clips[clip]
    whip = c.get("trail", (1, 0))                                        # a strike may
    angles = [rig.place(clip, limb, f)[1] for f in range(c["frames"] + 1)]
    found = {f + 1: round(math.degrees(abs(turned(v - u)))) for f, (u, v) in enumerate(zip(angles, angles[1:]))}
    return {f: d for f, d in found.items() if d > 90 and not whip[0] <= f <= whip[1]}


def dip(rig, model, first, second):
    """How deep a weapon's tip goes into the road while one clip fades into another."""
    weapon = rig.bones["weapon"]
    deepest = 0
    for frame, part in itertools.product(range(0, rig.clips[first]["frames"], 2), (.25, .5, .75)):
        mixed = model.faded(model.values(first, frame), model.values(second, 3 * part), part)
        p, turn = model.pose(mixed)[1][figure_bake.Baker.called(weapon)]
        deepest = max(deepest, -p.imag * figure_bake.PIXELS / figure_bake.UNIT - weapon["floor"][0] * rig.size * math.cos(turn))
    return round(deepest)


def faults(name):
    rig, model = baked(name)
    for clip in rig.shipped():
        c = rig.clips[clip]
        stands = "moving" not in c and rig.carrier(clip) != "root"
        if not rig.data.get("jumps") and blows(c) and blows(c)[0] < SHORTEST_TELL:
            yield f"{clip}: its tell is too short"
        for b in rig.bones.values():
            if b.get("parent") == "root" and "under" in b and stands and (found := slides(rig, clip, b)):
                yield f"{clip}: {b['name']} slides (frame: distance) {found}"
            if "reach" in b and (found := pulls(rig, clip, b)):
                yield f"{clip}: {b['name']} is pulled long {found}"
            if b["name"] in rig.reach and (found := snaps(rig, clip, b["name"])):
                yield f"{clip}: {b['name']} snaps round (frame: degrees) {found}"
    for first, second in FADES:
        if "weapon" in rig.bones and {first, second} <= set(model.clips) and (deep := dip(rig, model, first, second)) > 15:
            yield f"{first} to {second}: the weapon dips {deep} into the road"


def check(*names):
    for name in names:
        for fault in faults(name):
            print(name, fault)


def reach(rig, clip, frame):
    """The foremost point of the figure, in units of the world."""
    points = []
    for b in rig.bones.values():
        if "art" in b and not b.get("apart") and rig.look(clip, b["name"], frame)[2] > .5:
            p, a = rig.place(clip, b["name"], frame)
            points += list(p + rig.drawing.outline(b["art"]) * cmath.rect(1, a))
    return max(points, key=lambda p: p.real).conjugate() * rig.size / figure_bake.PIXELS


def facts(*names):
    for rig in map(Rig, names):
        width, bottom, top = (round(v * rig.size / figure_bake.PIXELS, 2) for v in rig.data["body"])
        print(f"{rig.name}: speed {rig.data.get('speed', 0)}, body {width} wide from {bottom} to {top}")
        for clip in rig.shipped():
            c = rig.clips[clip]
            told = [f"blow at {f} reaches {(p := reach(rig, clip, f)).real:.1f},{p.imag:.1f}" for f in blows(c)]
            told += [f"{event} at {f}" for f, event in c.get("events", []) if event != "hit"]
            print(f"  {clip} {c['frames']} frames ({c['frames'] / 30:.2f} s)", *told, sep="; ")


if __name__ == "__main__":
    commands = {command.__name__: command for command in (sheet, place, check, facts)}
    if len(sys.argv) < 3 or sys.argv[1] not in commands:
        raise SystemExit(__doc__)
    commands[sys.argv[1]](*sys.argv[2:])
