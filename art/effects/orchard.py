"""What the monsters of the orchard throw and grow, already coloured."""
from sparks import sprite


def piece(outline, colour):
    return f'<path d="{outline}" fill="{colour}" stroke="#1a1428" stroke-width="3" stroke-linejoin="round"/>'


@sprite(96)
def plum(random):
    return "", (piece("M0 -26C20 -38 36 -18 34 4C32 26 14 36 0 36C-14 36 -32 26 -34 4C-36 -18 -20 -38 0 -26Z", "#e040a8") + piece("M0 -26C2 -42 18 -46 30 -42C26 -30 14 -24 0 -26Z", "#48d898")
                + '<path d="M2 -22C12 -8 12 16 4 31" fill="none" stroke="#701c70" stroke-width="3"/><ellipse cx="-16" cy="-8" rx="6" ry="9" fill="#ffd8f4"/>')


@sprite(128)
def bramble(random):
    return "", (piece("M-16 30L-36 18L-14 14ZM8 6L30 0L10 -10ZM-6 -16L-26 -28L-4 -30ZM6 44L28 32L4 28Z", "#fffaf0")
                + piece("M-18 62C-26 30 -4 6 -8 -20C-8 -40 2 -54 18 -62C8 -46 10 -32 12 -18C16 10 -2 30 16 62Z", "#c8743c")
                + '<path d="M-9 56C-14 30 4 6 -1 -22" fill="none" stroke="#ffd098" stroke-width="3" stroke-linecap="round"/>')


@sprite(128)
def stake(random):
    return "", (piece("M-58 -9H26L62 0L26 9H-58Z", "#f0c880") + piece("M-40 -11H-24V11H-40Z", "#e84434") + piece("M-32 -11C-36 -26 -48 -32 -60 -30C-56 -18 -46 -11 -32 -11Z", "#48d898"))


@sprite(192)
def puddle(random):
    return "", (piece("M-90 0C-88 -12 -56 -14 -34 -13C-10 -20 30 -18 48 -12C72 -13 92 -8 90 2C84 14 52 12 34 14C8 20 -30 18 -46 13C-70 14 -90 10 -90 0Z", "#9cdc30")
                + '<ellipse cx="-6" cy="-2" rx="60" ry="8" fill="#d8ff60"/><ellipse cx="-34" cy="-5" rx="14" ry="2.5" fill="#fbffe0"/>')
