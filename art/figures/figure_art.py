"""Turns a figure's flat limb shapes into finished pictures: contour, shade below, light edge above."""
import copy
import functools
import re
import xml.etree.ElementTree as ET

import numpy
from vector import draw

from figure_files import file

INK = "#141a2e"


def mix(a, b, k):
    parts = lambda c: [int(c[i:i + 2], 16) for i in (1, 3, 5)]  # noqa: E731
    return "#" + "".join("%02x" % round(x + (y - x) * k) for x, y in zip(parts(a), parts(b)))


def mirrored(limb):
    """A limb drawn the other way round, about x = 0."""
    limb = copy.deepcopy(limb)
    for e in limb.iter():
        for key in {"d", "data-pivot", "data-end", "data-joint"} & set(e.keys()):
            e.set(key, re.sub(r"(-?[\d.]+)([ ,]-?[\d.]+)", lambda pair: f"{-float(pair[1]):g}{pair[2]}", e.get(key)))
        if "cx" in e.keys():
            e.set("cx", f"{-float(e.get('cx')):g}")
    return limb


def along(path):
    """Points on a path of straight and curved lines, as complex numbers."""
    points = []
    for command, numbers in re.findall(r"([MLCQ])([^A-Za-z]*)", path):
        given = [complex(float(x), float(y)) for x, y in re.findall(r"(-?[\d.]+)[ ,](-?[\d.]+)", numbers)]
        if command == "C":
            a, (b, c, d) = points[-1], given
            given = [a * (1 - u) ** 3 + 3 * u * (1 - u) * (b * (1 - u) + c * u) + d * u ** 3 for u in (.25, .5, .75, 1)]
        points += given
    return points


class Drawing:
    """The limbs of one or several SVG files; a later file replaces limbs and materials of the earlier ones.

    colours: {material: "fill shade light"} and {"#colour": "#other"} for what has no material.
    """

    def __init__(self, names, colours):
        self.materials, self.limbs, self.defs = {}, {}, ""
        for name in names:
            text = re.sub(r"#\w{6}\b", lambda colour: colours.get(colour[0], colour[0]), file(f"{name}.svg").read_text())
            root = ET.fromstring(re.sub(r' xmlns="[^"]*"', "", text, count=1))
            for material, *three in re.findall(r"\.(\w+)\{fill:(#\w+);stroke:(#\w+);color:(#\w+)\}", root.findtext("style", "")):
                self.materials[material] = three
            self.limbs |= {g.get("id"): g for g in root.iter("g") if g.get("data-pivot")}
            self.limbs |= {g.get("id"): mirrored(self.limbs[g.get("data-mirror")]) for g in root.iter("g") if g.get("data-mirror")}
            self.defs += "".join(ET.tostring(e, "unicode") for e in root.findall("defs"))
        for material, three in colours.items():
            if material[0] != "#":
                if material not in self.materials:
                    raise ValueError(f"the drawing has no material {material}")
                self.materials[material] = three.split()
        self.outline = functools.cache(self._outline)

    def point(self, limb, kind):
        return tuple(float(v) for v in self.limbs[limb].get(f"data-{kind}", "").split())

    def pivot(self, limb):
        return self.point(limb, "pivot")

    def _outline(self, limb):
        """Points on the edges of a limb's paper, from its pivot."""
        pivot = complex(*self.pivot(limb))
        return numpy.array([p for e in self.limbs[limb] if e.get("class") for p in along(e.get("d"))] or [pivot]) - pivot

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

    def svg(self, limb, dim, key, line):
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
            contour += f'<path d="{d}" fill="{INK}" stroke="{INK}" stroke-width="{3.2 * line:.2f}" stroke-linejoin="round" transform="translate(0 .5)"/>'
            body += (f'<clipPath id="{key}-{n}"><path d="{d}"/></clipPath><g clip-path="url(#{key}-{n})"><path d="{d}" fill="{shade}"/>'
                     f'<path d="{d}" fill="{fill}" stroke="{fill}" transform="translate({-deep * .4:.1f} {-deep * .8:.1f})"/>'
                     f'<path d="{d}" fill="none" stroke="{light}" stroke-width="{2 * line:.2f}" transform="translate({.4 * line:.2f} {line:.2f})"/></g>')
        return contour + body

    def pictures(self, wanted, scale, line):
        """For each (limb, dim): the picture without its empty border, and where the pivot lies in it. line: the weight of its edges."""
        cells, body, left, top, row, width = {}, "", 0, 0, 0, 0
        for i, (limb, dim) in enumerate(wanted):
            size = 2 * int(self.reach(limb) * scale + 1)
            if left + size > 4096:
                left, top, row = 0, top + row, 0
            cells[limb, dim] = left, top, size
            x, y = self.pivot(limb)
            body += (f'<svg x="{left}" y="{top}" width="{size}" height="{size}"><g transform="translate({size / 2} {size / 2}) scale({scale}) '
                     f'translate({-x} {-y})">{self.svg(limb, dim, f"c{i}", line)}</g></svg>')
            left, row = left + size, max(row, size)
            width = max(width, left)
        sheet = (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{top + row}"><defs>{self.defs}</defs>{body}</svg>').encode()
        page = numpy.asarray(draw(sheet))
        found = {}
        for key, (left, top, size) in cells.items():
            cell = page[top:top + size, left:left + size]
            rows, columns = numpy.nonzero(cell[..., 3].max(1))[0], numpy.nonzero(cell[..., 3].max(0))[0]
            if not len(rows):
                raise ValueError(f"limb {key[0]} is empty")
            x0, x1, y0, y1 = columns[0], columns[-1] + 1, rows[0], rows[-1] + 1
            found[key] = cell[y0:y1, x0:x1], (size / 2 - x0, size / 2 - y0)
        return found
