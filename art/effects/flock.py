"""What the swallow, the squid and the fawn send out. All that has a point has it above; the ink keeps its own colours."""
from signs import edged
from sparks import soft, sprite, white

INK, SHEEN, BONE, GULLET = "#241c44", "#d890ff", "#fff4f0", "#e858c8"


def inked(d, fill=INK, edge=SHEEN, width=4):
    return f'<path d="{d}" fill="{fill}" stroke="{edge}" stroke-width="{width}" stroke-linejoin="round"/>'


@sprite(40, 128)
def quill(random):
    return "", edged("M0 -60L7 -38L3 -30C16 -10 17 20 10 40L6 34L0 60L-6 38L-12 42C-17 18 -15 -10 -3 -30L-7 -38Z", 4, "M0 -60L7 -38L3 -30C16 -10 17 20 10 40L6 34L0 60Z")


@sprite(128, 128)
def swallow(random):
    half = "L8 -42L9 -30C34 -34 54 -8 60 26C44 4 28 -6 10 -4L6 14L20 60L0 28"
    return "", "".join(f'<g transform="scale({side} 1)">{edged("M0 -58" + half + "Z", width)}</g>' for width in (6, 0) for side in (1, -1))


@sprite(112, 224)
def tentacle(random):
    """It stands on its lower end and curls to the right."""
    arm = "M-34 108C-22 60 -50 10 -42 -44C-36 -92 6 -116 36 -98C58 -82 50 -50 28 -50C38 -60 38 -76 24 -80C4 -84 -10 -62 -8 -36C-6 10 24 56 22 108Z"
    suckers = "".join(f'<circle cx="{x}" cy="{y}" r="{r}" fill="{GULLET}" stroke="{BONE}" stroke-width="2"/>'
                      for x, y, r in ((6, 84, 8), (-1, 54, 7.5), (-11, 24, 7), (-18, -6, 6), (-20, -34, 5), (-16, -60, 4.5), (-2, -82, 4)))
    return "", inked(arm) + suckers


@sprite(224, 224)
def maw(random):
    """Two jaws that stand on their hinge."""
    jaw = inked("M0 108H74C112 50 112 -40 44 -106C56 -40 44 40 0 84Z")
    teeth = "".join(inked(f"M{x} {y - 15}L{x - 34} {y - 8}L{x - 2} {y + 15}Z", BONE, INK, 3) for x, y in ((50, -70), (52, -34), (46, 2), (33, 38)))
    eye = f'<circle cx="76" cy="14" r="10" fill="#ffd84c"/><path d="M70 11h12v6h-12Z" fill="{INK}"/>'
    return "", inked("M-48 -30Q0 20 48 -30L30 96H-30Z", GULLET, GULLET) + "".join(f'<g transform="scale({side} 1)">{teeth}{jaw}{eye}</g>' for side in (1, -1))


@sprite(192, 48)
def stain(random):
    return "", inked("M-90 2C-84 -14 -52 -12 -36 -17C-6 -22 20 -14 44 -17C76 -18 94 -6 88 4C78 18 44 14 24 19C-10 23 -30 14 -54 16C-76 17 -92 12 -90 2Z")


@sprite(384, 48)
def sunray(random):
    """It widens to the right."""
    return soft(4), white("M-184 -5L150 -15L186 0L150 15L-184 5Z", .6, 'filter="url(#soft)"') + white("M-188 -2L154 -8L188 0L154 8L-188 2Z")
