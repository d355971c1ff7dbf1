"""What the haunts of the unlit city throw, already coloured."""
from sparks import sprite


def piece(outline, colour, edge="#161428"):
    return f'<path d="{outline}" fill="{colour}" stroke="{edge}" stroke-width="3.5" stroke-linejoin="round"/>'


@sprite(160, 192)
def temple_bell(random):
    studs = "".join(f'<circle cx="{x}" cy="{y}" r="4" fill="#c8ffe4"/>' for x in (-32, -16, 16, 32) for y in (-36, -20))
    return "", (piece("M-16 -64C-24 -98 24 -98 16 -64H7C11 -84 -11 -84 -7 -64Z", "#f8c63c")
                + piece("M-72 86C-54 64 -54 20 -52 -20C-50 -58 -26 -68 0 -68C26 -68 50 -58 52 -20C54 20 54 64 72 86Z", "#38b498")
                + '<path d="M22 -62C40 -54 48 -42 50 -20C52 20 52 62 66 82H36C34 30 38 -30 22 -62Z" fill="#1c6470" opacity=".55"/>'
                + '<path d="M-52 -6H52M0 -66V66" stroke="#1c6470" stroke-width="3.5"/>' + studs
                + piece("M-75 90L-62 68H62L75 90Z", "#f8c63c") + '<circle cy="30" r="14" fill="#f8c63c" stroke="#b06c2c" stroke-width="3"/>')


@sprite(128)
def soot_wave(random):
    """A tongue of black fire that fills its picture, with a burning rim."""
    return "", (piece("M-54 60C-66 20 -52 -6 -44 -38C-38 -26 -32 -22 -26 -20C-26 -38 -14 -52 2 -61C0 -42 10 -34 18 -22C26 -28 34 -36 38 -48C54 -16 68 20 54 60Z", "#221a34", "#ff8a3c")
                + '<path d="M-30 58C-38 34 -26 18 -20 4C-14 14 -8 14 -6 12C-6 0 -2 -10 4 -18C10 4 40 24 30 58Z" fill="#8c2c94"/>'
                + '<path d="M-12 58C-16 44 -4 38 2 26C8 38 18 46 12 58Z" fill="#ffc46b"/>')


@sprite(192, 64)
def wick(random):
    """A twisted cord with a brass hook at its right end."""
    twists = "".join(f'<path d="M{x} 7l9 -14" stroke="#8c80b8" stroke-width="2.5"/>' for x in range(-70, 40, 14))
    return "", (piece("M-94 0L-70 -7H48V7H-70Z", "#282440") + twists + piece("M44 -9H58L46 -28C68 -26 82 -14 93 0C82 14 68 26 46 28L58 9H44Z", "#f0b43c"))
