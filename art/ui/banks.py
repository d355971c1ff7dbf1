"""The piggy banks: paper pigs with a lit window in their bellies, through which one sees what they hold."""
from paper import AMBER, INK, TEXT, glow, mix, path, raster, sheet, svg
from pieces import box, disc, gem, lifted, ring, upright
from textures import Sprite, write_atlas

SCALE, WIDTH, HEIGHT = 2, 300, 250
BANKS = {"PiggySoul": ("#e8788c", "#58d3e6"), "PiggyCrystal": ("#a878d8", "#e0a0ff")}


def wisp(x, y, size, colour):
    """A soul: a drop of light with a tail."""
    return (path(f"M{x} {y - size * 1.5}C{x + size * .3} {y - size * .6} {x + size} {y - size * .4} {x + size} {y + size * .2}A{size} {size} 0 0 1 {x - size} {y + size * .2}"
                 f"C{x - size} {y - size * .5} {x - size * .2} {y - size * .5} {x} {y - size * 1.5}Z", f'fill="{colour}"') + disc(x - size * .2, y + size * .25, size * .45, "#ffffff", 'opacity=".75"'))


def inside(name, light):
    if name == "PiggySoul":
        return "".join(wisp(x, y, size, mix(light, "#ffffff", part)) for x, y, size, part in ((112, 160, 15, .15), (146, 150, 19, .35), (172, 168, 12, .1), (132, 180, 11, .5)))
    return "".join(gem(x, y, size, mix(light, "#7a3fd0", part)) for x, y, size, part in ((110, 170, 17, .5), (140, 152, 21, .1), (170, 168, 17, .35), (140, 182, 14, .6)))


def pig(name, skin, light):
    dark, pale = mix(skin, "#3a1a50", .42), mix(skin, "#ffffff", .28)
    around = (-30, -30, WIDTH + 30, HEIGHT + 30)
    defs = (sheet("lift", around, 6, 5, dark=.5, lit="#fff0e0", shine=.85, edge=(1.4, 2.4)) + upright("skin", pale, mix(skin, "#5a2a70", .25), 60, 230)
            + upright("far", mix(skin, "#3a1a50", .3), dark, 150, 240) + glow("light", light, .95, .55)
            + '<clipPath id="window"><circle cx="141" cy="160" r="43"/></clipPath>')
    far = "".join(box(x, 186, 30, 44, 12, "url(#far)") for x in (88, 186))
    tail = path("M54 128C30 128 26 104 44 102C58 101 56 120 42 118", f'fill="none" stroke="{dark}" stroke-width="8" stroke-linecap="round"')
    body = path("M141 66C205 66 236 104 236 146C236 190 200 216 141 216C84 216 48 190 48 146C48 104 82 66 141 66Z", 'fill="url(#skin)"')
    near = "".join(box(x, 192, 34, 46, 13, "url(#skin)") for x in (66, 208 - 34)) + "".join(box(x, 226, 34, 12, 6, dark) for x in (66, 174))
    head = (path("M200 88L206 48L236 74Z", f'fill="{dark}"') + path("M222 82L250 54L258 92Z", 'fill="url(#skin)"')
            + path("M228 74C260 74 276 96 276 122C276 150 254 166 228 166C202 166 186 146 186 120C186 94 204 74 228 74Z", 'fill="url(#skin)"'))
    face = (lifted(f'<ellipse cx="272" cy="128" rx="15" ry="22" fill="{pale}"/>') + disc(274, 121, 4, dark) + disc(274, 136, 4, dark)
            + disc(234, 108, 7, INK) + disc(236.5, 105.5, 2.6, "#fff") + path("M236 146Q246 154 256 148", f'fill="none" stroke="{dark}" stroke-width="4" stroke-linecap="round"')
            + disc(222, 130, 9, "#ff9aa8", 'opacity=".55"'))
    window = (disc(141, 160, 47, dark) + disc(141, 160, 43, mix(light, INK, .72)) + f'<g clip-path="url(#window)">{disc(141, 168, 60, "url(#light)")}{inside(name, light)}</g>'
              + ring(141, 160, 45, AMBER, 4) + path("M112 140Q120 124 138 121", f'fill="none" stroke="{TEXT}" stroke-width="5" stroke-linecap="round" opacity=".7"'))
    slot = box(112, 72, 58, 11, 5.5, INK) + box(114, 80, 54, 3, 1.5, pale, 'opacity=".7"')
    picture = (lifted(far) + tail + lifted(body) + lifted(near) + slot + window + lifted(head) + face)
    return raster(svg((0, 0, WIDTH, HEIGHT), defs, picture), SCALE)


def make(folder):
    write_atlas(folder, "Atlases/Icon/ShopIcon7", [Sprite(name, pig(name, *colours)) for name, colours in BANKS.items()], SCALE, 92)
