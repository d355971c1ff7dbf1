"""Pictures of events, which a banner shows at 800 x 420."""

from hours import DUSK, FROST
from paper import AMBER, INK, glow, mix, path, wave
from place import Place
from scenery import lantern
from textures import write_texture

WIDTH, GROUND = 1600, 560


def parcel(place, x, y, size, colour):
    """A wrapped box with a bow; light comes from under its lid."""
    dark, pale, ribbon = mix(colour, INK, .4), mix(colour, "#ffffff", .25), "#ffe2a8"
    spot = f'transform="translate({x} {y}) scale({size})"'
    box = (path("M-92 -118H92V0H-92Z", f'fill="{colour}"') + path("M20 -118H92V0H20Z", f'fill="{dark}" opacity=".35"') + path("M-16 -118H16V0H-16Z", f'fill="{ribbon}"'))
    lid = (path("M-104 -166H104V-126H-104Z", f'fill="{pale}"') + path("M24 -166H104V-126H24Z", f'fill="{dark}" opacity=".3"') + path("M-18 -166H18V-126H-18Z", f'fill="{ribbon}"'))
    bow = (path("M0 -166C-20 -214 -78 -222 -84 -190C-88 -166 -40 -160 0 -166Z", f'fill="{ribbon}"') + path("M0 -166C20 -214 78 -222 84 -190C88 -166 40 -160 0 -166Z", f'fill="{mix(ribbon, "#a0703f", .25)}"')
           + path("M-14 -178H14V-158H-14Z", f'fill="{mix(ribbon, "#a0703f", .45)}"'))
    light = f'<ellipse cx="0" cy="-122" rx="150" ry="46" fill="url(#lamp)"/>' + path("M-92 -126H92V-118H-92Z", 'fill="#fff6dc"')
    return f"<g {spot}>" + light + "</g>" + "".join(place.sheet("none", f"<g {spot}>{part}</g>", 6, 4, .45, .8, "#ffffff", (-1.5, 2)) for part in (box, lid, bow))


def valley(ramp):
    """A road between firs and peaks under lanterns, with room for what is offered."""
    place = Place(ramp, width=WIDTH, tile=False)
    place.defs += glow("lamp", "#ffcf7e", .95, .45)
    body = place.sky(800, 330, seed=9, sun=120, rings=((300, 200), (480, 300), (680, 420), (900, 540)), tones=(.2, .3, .4, .5, .6), core=(.05, .12))
    body += place.peaks(12, GROUND, 210, .46, gap=(560, 1040)) + place.peaks(18, GROUND, 130, .58, gap=(500, 1100))
    land = wave(WIDTH, 3)
    edge = lambda x: GROUND - 8 + 12 * land(x)          # noqa: E731
    body += place.sheet(place.colour(.7), place.land(edge), 6, 2, .2, .5) + place.firs(31, edge, (50, 130), .74, (14, 40), -.2, .1)
    for x, y, size in ((250, 150, 1.5), (400, 96, 1.1), (1200, 96, 1.1), (1350, 150, 1.5)):
        body += lantern(x, y, size, y, INK, "#fff0c8", AMBER)
    return place, body


def write_banner(folder, name, place, body):
    picture = place.image(body + place.sparks(7, 60, (0, 200, WIDTH, 700), (800, 330, 260), halo="#ffc46b")).convert("RGB")
    side = (picture.width - picture.height * 800 // 420) // 2
    write_texture(folder, "GUITextures/Shop/banner_" + name, picture.crop((side, 0, picture.width - side, picture.height)))


def make_winter(folder):
    place, body = valley(FROST)
    for x, y, size, colour in ((640, 660, 1.3, "#4a78c8"), (980, 664, 1.2, "#3f9a78"), (810, 690, 1.7, "#c8485a")):
        body += parcel(place, x, y, size, colour)
    write_banner(folder, "xmasEvent", place, body)


def make_double_value(folder):
    place, body = valley(DUSK)
    body += parcel(place, 450, 650, 1.45, "#c8485a") + parcel(place, 1150, 650, 1.45, "#4a78c8")
    words = '<text x="800" y="430" text-anchor="middle" font-family="Vollkorn" font-weight="900" font-size="250">×2</text>'
    body += place.sheet("#d8503a", words, 8, 5, .45, .9, "#ffe2c0", (-2, 3))
    write_banner(folder, "doublePackageValue", place, body)
