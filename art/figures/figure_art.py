"""Turns a figure's flat limb shapes into finished pictures: contour, shade below, light edge above."""
import io
import re
import subprocess
import xml.etree.ElementTree as ET

import numpy
from PIL import Image

from figure_rig import HERE

INK = "#141a2e"


def mix(a, b, k):
    parts = lambda c: [int(c[i:i + 2], 16) for i in (1, 3, 5)]  # noqa: E731
    return "#" + "".join("%02x" % round(x + (y - x) * k) for x, y in zip(parts(a), parts(b)))


class Drawing:
    """The limbs of one or several SVG files; a later file replaces limbs and materials of the earlier ones."""

    def __init__(self, *names):
        self.materials, self.limbs, self.defs = {}, {}, ""
        for name in names:
            root = ET.fromstring(re.sub(r' xmlns="[^"]*"', "", (HERE / f"{name}.svg").read_text(), count=1))
            style = root.find("style")
            for material, *colours in re.findall(r"\.(\w+)\{fill:(#\w+);stroke:(#\w+);color:(#\w+)\}", "" if style is None else style.text):
                self.materials[material] = colours
            self.limbs |= {g.get("id"): g for g in root.iter("g") if g.get("data-pivot")}
            self.defs += "".join(ET.tostring(e, "unicode") for e in root.findall("defs"))

    def pivot(self, limb):
        return tuple(float(v) for v in self.limbs[limb].get("data-pivot").split())

    def reach(self, limb):
        """A distance from the pivot beyond which nothing is drawn."""
        x, y = self.pivot(limb)
        far = 0
        for e in self.limbs[limb].iter():
            numbers = [float(v) for v in re.findall(r"-?[\d.]+", e.get("d", ""))]
            r = float(e.get("r", 0))
            numbers += [float(e.get("cx", 0)) + r, float(e.get("cy", 0)) + r, float(e.get("cx", 0)) - r, float(e.get("cy", 0)) - r] if r else []
            far = max([far, *(abs(v - x) for v in numbers[0::2]), *(abs(v - y) for v in numbers[1::2])])
        return far + 6

    def svg(self, limb, dim, key):
        contour, body = "", ""
        for n, e in enumerate(self.limbs[limb]):
            material, d = self.materials.get(e.get("class")), e.get("d")
            if not material:
                body += ET.tostring(e, "unicode")
                continue
            fill, shade, light = (mix(c, INK, dim) for c in material)
            numbers = [float(v) for v in re.findall(r"-?[\d.]+", d)]
            width, height = (max(v) - min(v) for v in (numbers[0::2], numbers[1::2]))
            deep = float(e.get("data-s") or 0) or min(12, max(2, .3 * min(width, height)))
            contour += f'<path d="{d}" fill="{INK}" stroke="{INK}" stroke-width="3.2" stroke-linejoin="round" transform="translate(0 .5)"/>'
            body += (f'<clipPath id="{key}-{n}"><path d="{d}"/></clipPath><g clip-path="url(#{key}-{n})"><path d="{d}" fill="{shade}"/>'
                     f'<path d="{d}" fill="{fill}" stroke="{fill}" transform="translate({-deep * .4:.1f} {-deep * .8:.1f})"/>'
                     f'<path d="{d}" fill="none" stroke="{light}" stroke-width="2" transform="translate(.4 1)"/></g>')
        return contour + body

    def pictures(self, wanted, scale):
        """For each (limb, dim): the picture without its empty border, and where the pivot lies in it."""
        cells, body, left, top, row, width = {}, "", 0, 0, 0, 0
        for i, (limb, dim) in enumerate(wanted):
            size = 2 * int(self.reach(limb) * scale + 1)
            if left + size > 4096:
                left, top, row = 0, top + row, 0
            cells[limb, dim] = left, top, size
            x, y = self.pivot(limb)
            body += (f'<svg x="{left}" y="{top}" width="{size}" height="{size}"><g transform="translate({size / 2} {size / 2}) scale({scale}) '
                     f'translate({-x} {-y})">{self.svg(limb, dim, f"c{i}")}</g></svg>')
            left, row = left + size, max(row, size)
            width = max(width, left)
        sheet = (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{top + row}"><defs>{self.defs}</defs>{body}</svg>').encode()
        done = subprocess.run(["rsvg-convert", "--unlimited"], input=sheet, capture_output=True)
        if done.returncode:
            raise ValueError(done.stderr.decode().strip())
        page = numpy.asarray(Image.open(io.BytesIO(done.stdout)).convert("RGBA"))
        found = {}
        for key, (left, top, size) in cells.items():
            cell = page[top:top + size, left:left + size]
            rows, columns = numpy.nonzero(cell[..., 3].max(1))[0], numpy.nonzero(cell[..., 3].max(0))[0]
            if not len(rows):
                raise ValueError(f"limb {key[0]} is empty")
            x0, x1, y0, y1 = columns[0], columns[-1] + 1, rows[0], rows[-1] + 1
            found[key] = cell[y0:y1, x0:x1], (size / 2 - x0, size / 2 - y0)
        return found
