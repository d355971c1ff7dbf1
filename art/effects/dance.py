"""The particles of Sela's dance: her birds and her echoes."""
from signs import edged
from sparks import sprite, white


def limb(points, width):
    return f'<path d="M{points}" fill="none" stroke="#ffffff" stroke-width="{width}" stroke-linecap="round" stroke-linejoin="round"/>'


def sabre(x, y, turn):
    return f'<g transform="translate({x} {y}) rotate({turn})">{white("M-4 8C4 -24 0 -56 -16 -86C14 -68 22 -32 6 8Z")}</g>'


def dancer(x, y, lean):
    """Head, hair, trunk and sashes, from her hips."""
    return (f'<g transform="translate({x} {y}) rotate({lean})">' + white("M-17 6C-8 -14 -20 -38 -12 -48H16C24 -36 10 -14 17 6Z") + '<circle cx="6" cy="-70" r="19" fill="#ffffff"/>'
            + white("M-2 -84C-14 -114 -46 -108 -58 -88C-68 -72 -84 -70 -104 -76C-84 -52 -50 -56 -38 -74C-30 -86 -20 -86 -10 -74Z")
            + white("M-10 -6C-40 -16 -60 12 -104 -4C-70 30 -40 0 -12 6ZM-10 0C-36 8 -44 40 -84 44C-44 54 -26 24 -6 10Z", .7) + "</g>")


@sprite(352, 256)
def echo_lunge(random):
    return "", (dancer(-10, 62, 28) + limb("-8 66L40 76L44 120", 20) + limb("-14 66L-48 104L-98 120", 18) + limb("14 26L48 32L78 24", 11) + sabre(80, 24, 92)
                + limb("4 24L-26 4L-50 -14", 11) + sabre(-52, -16, -46))


@sprite(352, 288)
def echo_leap(random):
    return "", (dancer(0, 46, 6) + limb("4 50L52 58L100 80", 18) + limb("-4 50L-46 76L-96 62", 18) + limb("12 4L44 -8L66 -32", 11) + sabre(68, -34, 48)
                + limb("-4 4L-34 16L-62 8", 11) + sabre(-64, 8, -100))


@sprite(176, 144)
def swift(random):
    return "", edged("M82 0L62 -9C48 -16 36 -14 28 -12C14 -42 -14 -60 -52 -66C-22 -46 -12 -28 -10 -8L-82 -24L-40 0L-82 24L-10 8C-12 28 -22 46 -52 66C-14 60 14 42 28 12C44 14 56 10 62 7Z", 5)


@sprite(320, 224)
def heron(random):
    return "", edged("M154 -8L112 -20C96 -26 84 -12 70 4C60 14 46 12 34 6C34 -40 4 -88 -58 -104L-46 -82L-72 -80L-52 -60L-74 -52L-48 -36L-62 -24C-40 -16 -30 -6 -30 8"
                     "L-74 22L-50 32L-152 48L-40 42C-34 66 -44 86 -58 102C-8 96 22 70 32 38C60 38 80 26 92 8C100 -4 110 -4 154 -8Z", 6)


@sprite(384, 256)
def hawk(random):
    """It stoops."""
    half = "0 122L{a}14 96L{a}26 70C{a}80 60 {a}150 0 {a}184 -110L{a}152 -78L{a}146 -104L{a}118 -56L{a}108 -82L{a}84 -32L{a}72 -54L{a}34 -4L{a}20 -30L{a}36 -104L0 -88Z"
    return "", edged("M" + half.format(a="") + "M" + half.format(a="-"), 5)
