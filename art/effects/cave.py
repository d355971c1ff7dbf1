"""What the monsters of the hollow hills throw."""
from sparks import sprite


@sprite(128)
def sickle(random):
    """The lamp thief's, already coloured."""
    def piece(outline, colour):
        return f'<path d="{outline}" fill="{colour}" stroke="#241630" stroke-width="3" stroke-linejoin="round"/>'
    return "", (piece("M-22 14C-44 -10 -38 -48 -5 -55C19 -58 37 -42 39 -19C28 -35 13 -42 -1 -37C-19 -30 -21 -7 -12 12Z", "#f0f6ff")
                + piece("M-22 14H-11V56H-22Z", "#7a3cb0") + piece("M-26 8H-8V21H-26Z", "#ff5a3c"))
