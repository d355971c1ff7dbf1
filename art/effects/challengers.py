"""The Empress's ink and the Night Watch's works. What has colours of its own stays white in the tables."""
import math

from sparks import sprite, white


def piece(outline, colour, rim="#241630"):
    return f'<path d="{outline}" fill="{colour}" stroke="{rim}" stroke-width="3" stroke-linejoin="round"/>'


@sprite(64, 128)
def brush_stroke(random):
    return "", (piece("M-18 -52C-6 -62 16 -60 22 -44C22 -10 12 26 0 60C-6 24 -10 -14 -12 -38Z", "#ff2438")
                + '<path d="M4 -46C8 -24 6 0 2 20" fill="none" stroke="#ffd0b0" stroke-width="4" stroke-linecap="round"/>')


@sprite(256, 64)
def ink_pool(random):
    edge = "M-122 2C-126 -12 -92 -12 -78 -16C-60 -28 -24 -18 0 -22C34 -28 60 -16 84 -16C124 -16 132 4 104 10C92 24 52 16 30 24C0 30 -30 18 -56 22C-92 24 -96 10 -122 2Z"
    return "", (piece(edge, "#b00c2c", "#2a0818") + f'<path d="{edge}" fill="#ff2438" transform="translate(0 -1) scale(.84 .66)"/>'
                + '<path d="M-70 -4Q-48 -12 -26 -8M34 6Q54 6 68 0" fill="none" stroke="#ffc0a0" stroke-width="4" stroke-linecap="round"/>')


@sprite(128, 256)
def ink_spout(random):
    edge = ("M-58 124C-30 100 -44 60 -52 24C-36 36 -32 44 -26 56C-24 0 -34 -30 -30 -66C-18 -52 -16 -40 -12 -30C-12 -70 -4 -96 4 -124"
            "C14 -90 18 -56 18 -14C24 -26 30 -34 40 -42C38 0 26 30 28 72C34 60 42 52 54 48C46 80 36 104 58 124Z")
    return "", piece(edge, "#e01834", "#2a0818") + '<path d="M-16 120C-4 60 -6 0 3 -70C10 0 6 60 18 120Z" fill="#ff8a6c"/>'


@sprite(96)
def imprint(random):
    return "", (piece("M-40 -40H40V40H-40Z", "#ff2438")
                + '<path d="M-26 26V-26H26V26H-8V-8H10V10" fill="none" stroke="#fff6e4" stroke-width="7"/>')


@sprite(144, 56)
def fan_rib(random):
    return "", piece("M-68 0L34 -23L68 0L34 23Z", "#ffc638") + '<path d="M-20 0L32 -12L52 0L32 12Z" fill="#ff2438"/>'


@sprite(64, 128)
def rolled_scroll(random):
    return "", (piece("M-9 -60H9V60H-9Z", "#ffc638") + piece("M-23 -44Q0 -52 23 -44V44Q0 52 -23 44Z", "#fff6e4")
                + '<path d="M10 -45L21 -43V43L10 45Z" fill="#d8c0b4"/>' + piece("M-23 -9Q0 -4 23 -9V9Q0 14 -23 9Z", "#ff2438"))


@sprite(32, 80)
def scroll_paper(random):
    sign = f"M-6 -18H6M0 -24V{random.randint(-6, 0)}M-6 8L6 14M4 6L-4 24"
    return "", (white("M-15 -38H15V38H-15Z") + '<path d="M-15 -35H15M-15 35H15" stroke="#ff2438" stroke-width="6"/>'
                f'<path d="{sign}" fill="none" stroke="#241630" stroke-width="3"/>')


@sprite(128)
def cog(random):
    corners = [(radius, math.tau * (tooth + share) / 9) for tooth in range(9) for radius, share in ((44, 0), (60, .14), (60, .42), (44, .56))]
    outline = "M" + "L".join(f"{r * math.cos(a):.1f} {r * math.sin(a):.1f}" for r, a in corners) + "Z"
    return "", piece(outline, "#f6bc3c") + '<circle r="28" fill="#a8642c"/><circle r="12" fill="#241630"/>'


def light_column(half):
    """Light with crisp sides, as wide as what it hurts."""
    return "", "".join(white(f"M-{w} -222H{w}V212Q0 230 -{w} 212Z", alpha) for w, alpha in ((half, .55), (half * .6, 1)))


@sprite(56, 448)
def shaft(random):
    return light_column(24)


@sprite(104, 448)
def great_shaft(random):
    return light_column(48)
