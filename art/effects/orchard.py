"""Fruit, seeds and clods that are thrown, and what grows in the orchard, already coloured."""
from sparks import sprite


def piece(outline, colour):
    return f'<path d="{outline}" fill="{colour}" stroke="#1a1428" stroke-width="3" stroke-linejoin="round"/>'


@sprite(96)
def plum(random):
    return "", (piece("M0 -26C20 -38 36 -18 34 4C32 26 14 36 0 36C-14 36 -32 26 -34 4C-36 -18 -20 -38 0 -26Z", "#e040a8") + piece("M0 -26C2 -42 18 -46 30 -42C26 -30 14 -24 0 -26Z", "#48d898")
                + '<path d="M2 -22C12 -8 12 16 4 31" fill="none" stroke="#701c70" stroke-width="3"/><ellipse cx="-16" cy="-8" rx="6" ry="9" fill="#ffd8f4"/>')


@sprite(96)
def must(random):
    """A lump of juice, wobbling."""
    return "", (piece("M2 -38C20 -40 26 -24 35 -8C44 12 28 34 8 36C-8 44 -34 32 -38 8C-40 -14 -20 -18 -12 -30C-8 -36 -4 -38 2 -38Z", "#8ccc28")
                + '<path d="M2 -33C16 -34 21 -20 29 -6C32 8 16 16 0 18C-18 20 -34 18 -33 4C-33 -10 -16 -14 -8 -26C-5 -31 -2 -33 2 -33Z" fill="#d8ff50"/>'
                + '<ellipse cx="-14" cy="-4" rx="6" ry="9" transform="rotate(24 -14 -4)" fill="#fbffe0"/><circle cx="12" cy="24" r="5" fill="#e040a8"/><circle cx="-8" cy="27" r="3" fill="#e040a8"/>')


@sprite(96)
def seed(random):
    """The spitter's."""
    thorns = "M-8 -28L0 -46L8 -28ZM20 -20L38 -26L28 -6ZM26 12L40 28L14 26ZM-8 28L0 46L8 28ZM-26 12L-40 28L-14 26ZM-20 -20L-38 -26L-28 -6Z"
    return "", (piece(thorns, "#fff6c8") + piece("M0 -32C20 -32 32 -16 32 0C32 18 18 32 0 32C-18 32 -32 18 -32 0C-32 -16 -20 -32 0 -32Z", "#6cb83c")
                + '<path d="M0 -28C17 -28 28 -14 28 -2C16 12 -14 14 -28 4C-30 -14 -17 -28 0 -28Z" fill="#c8f060"/><ellipse cx="-12" cy="-12" rx="8" ry="5" transform="rotate(-30 -12 -12)" fill="#fbffe0"/>')


@sprite(96)
def clod(random):
    """A mud pie."""
    return "", (piece("M-6 -34C10 -40 20 -28 32 -20C42 -8 34 8 32 20C22 34 6 32 -8 36C-24 34 -30 22 -38 10C-40 -8 -28 -14 -24 -26C-18 -32 -14 -32 -6 -34Z", "#8a5640")
                + '<path d="M-5 -30C9 -36 17 -25 28 -18C36 -8 26 4 14 8C-2 14 -20 16 -34 8C-36 -6 -25 -12 -20 -23C-16 -28 -12 -28 -5 -30Z" fill="#c9906a"/>'
                + '<ellipse cx="-10" cy="-14" rx="8" ry="5" transform="rotate(-30 -10 -14)" fill="#f0d6a8"/><circle cx="12" cy="20" r="4" fill="#5c3428"/><circle cx="-12" cy="24" r="3" fill="#5c3428"/>')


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
