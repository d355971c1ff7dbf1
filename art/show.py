#!/usr/bin/python3
"""Pictures of what the build has made, to look at while drawing.

    show.py atlas Atlases/Theme OUT.png        its sprites with their names
    show.py place Map1/Road OUT.png [X]        a battlefield seen from X, and whether fighters stand out on it
"""
import json
import sys
from pathlib import Path

import numpy
from PIL import Image, ImageDraw, ImageFont

ROOT = Path(__file__).parents[1]
MADE = ROOT / "build" / "resources"
BACK = "#4a4374"


def load(path):
    return Image.open(MADE / (path + ".webp")).convert("RGBA")


def atlas(path, width=1280):
    record = json.loads((MADE / (path + ".atlas.json")).read_text())
    page, font = load(record["page"]), ImageFont.truetype("/usr/share/fonts/truetype/lato/Lato-Bold.ttf", 15)
    picture = Image.new("RGBA", (width, 8000), BACK)
    draw, x, y, row = ImageDraw.Draw(picture), 12, 12, 0
    for name, sprite in sorted(record["sprites"].items(), key=lambda one: (-one[1]["rect"][3] // 24, one[0])):
        left, top, w, h = sprite["rect"]
        image = page.crop((left, top, left + w, top + h)).resize((max(1, round(w / record["scale"])), max(1, round(h / record["scale"]))), Image.LANCZOS)
        step = max(image.width, round(font.getlength(name))) + 14
        if x + step > width:
            x, y, row = 12, y + row + 12, 0
        picture.alpha_composite(image, (x, y))
        draw.text((x, y + image.height + 2), name, "#fff1d6", font)
        x, row = x + step, max(row, image.height + 22)
    return picture.crop((0, 0, width, y + row + 12))


def place(name, x, width=1280):
    """The sheets at their speeds, as the game draws them."""
    map_name, terrain = name.split("/")
    template, picture = json.loads((MADE / f"MapConfig/{map_name}/Terrain/{terrain}.template.json").read_text()), Image.new("RGBA", (width, 720))
    for sheet in (child["components"]["Backdrop"] for child in template["children"] if "Backdrop" in child["components"]):
        image = load(sheet["sheet"] + "Page")
        if not sheet["speed"]:
            size = max(720 / image.height, width / image.width)     # the sky fills also a wider picture
            image = image.resize((round(image.width * size), round(image.height * size)), Image.BICUBIC)
        top, at = round(500 - sheet["bottom"] * 100) - image.height, -int(x * sheet["speed"]) % image.width - image.width if sheet["speed"] else (width - image.width) // 2
        while at < width:
            picture.alpha_composite(image.crop((max(0, -at), max(0, -top), min(image.width, width - at), min(image.height, 720 - top))), (max(0, at), max(0, top)))
            at += image.width
    return picture


def brightness(colour):
    part = numpy.asarray(colour, float) / 255
    return numpy.where(part <= .04045, part / 12.92, ((part + .055) / 1.055) ** 2.4) @ [.2126, .7152, .0722]


def contrast(name):
    """How much of the lane, where fighters stand, swallows a dark or a pale one."""
    lane = numpy.concatenate([brightness(place(name, x).convert("RGB").crop((0, 310, 1280, 492))).ravel() for x in range(0, 2561, 320)])
    for fighter, colour in (("dark", (35, 43, 71)), ("pale", (239, 227, 200))):
        ratio = (numpy.maximum(lane, brightness(colour)) + .05) / (numpy.minimum(lane, brightness(colour)) + .05)
        lost = (ratio < 1.35).mean()
        print(f"a {fighter} fighter: contrast {numpy.median(ratio):.1f}, lost on {lost:.0%} of the lane" + ("" if numpy.median(ratio) > 2 and lost < .12 else ": TOO CLOSE"))


def main():
    if len(sys.argv) < 4 or sys.argv[1] not in ("atlas", "place"):
        raise SystemExit(__doc__)
    kind, name, out = sys.argv[1:4]
    if kind == "atlas":
        atlas(name).convert("RGB").save(out)
        return
    place(name, int((sys.argv + ["0"])[4])).convert("RGB").save(out)
    contrast(name)


if __name__ == "__main__":
    main()
