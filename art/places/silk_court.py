"""The raid: the Vermilion Empress's court on a still lake. She and the sun behind her throne wear the only red, so all round them is moonlight, jade and gold."""
import math
from dataclasses import replace
from random import Random

from battlefield import EARTH, Sheet, Terrain
from doom import HELL, INSANE, doomed
from hours import LAKE
from paper import mix, num, path
from scenery import pagoda

MOON, SUN = (944, 232), (960, 228)
JADE, GOLD, SILK, VERMILION = "#5fb8a4", "#e2b868", "#e8dcf0", "#e04a34"
PILLARS = (150, 640, 1230, 1720)


def far(place):
    """Islands in the mist, and their towers."""
    islands = "".join(f'<ellipse cx="{x}" cy="352" rx="{wide}" ry="{high}"/>' + pagoda(x + wide * .15, 346 - high * .6, size, storeys)
                      for x, wide, high, size, storeys in ((300, 190, 26, .5, 5), (1330, 150, 20, .4, 4), (1780, 230, 30, .56, 6)))
    return place.peaks(31, 356, 200, .33, gap=(620, 1260)) + place.sheet(place.colour(.43), islands, 7, 2, .22, .6) + place.mist(.32, .55, 310, 372)


def lake(place):
    """Water with the moon's road on it, and lotus leaves."""
    random, glints, leaves, flowers = Random(4), "", "", ""
    for _ in range(90):
        y = random.uniform(366, 452)
        spread = 20 + (y - 360) * 1.5
        x, wide = MOON[0] + random.gauss(0, spread), random.uniform(14, 20 + (y - 360) * .5)
        glints += f'<ellipse cx="{num(x)}" cy="{num(y)}" rx="{num(wide)}" ry="1.6"/>'
    for _ in range(46):
        x, y = random.uniform(40, place.width - 40), random.uniform(396, 452)
        wide = (y - 350) * random.uniform(.3, .5)
        leaves += f'<ellipse cx="{num(x)}" cy="{num(y)}" rx="{num(wide)}" ry="{num(wide * .22)}"/>'
        if random.random() < .35:
            flowers += path(f"M{num(x)} {num(y)}q-13 -9 -9 -21q6 2 9 8q3 -6 9 -8q4 12 -9 21z")
    return (place.sheet(place.fade(.4, .6, 358, 460), place.land(lambda x: 360), 6, 2, .2, .5) + f'<g fill="{place.colour(.04)}" opacity=".5">{glints}</g>'
            + place.sheet(mix(JADE, place.colour(.6), .55), leaves, 3, 2, .25, .5) + place.sheet(mix("#f6c8d8", place.colour(.3), .3), flowers, 2, 1, .2, .6))


def silk_sun(place, x, y, radius=206, pleats=36):
    """Red silk, pleated from its middle and sewn to a golden hoop."""
    light, dark, gold = mix(VERMILION, place.colour(.3), .12), mix(VERMILION, place.colour(.6), .34), mix(GOLD, place.colour(.4), .2)
    rim = lambda turn, reach: f"{num(x + reach * math.cos(turn))} {num(y + reach * math.sin(turn))}"     # noqa: E731
    folds = "".join(path(f"M{x} {y}L{rim(math.tau * n / pleats, radius)}A{radius} {radius} 0 0 1 {rim(math.tau * (n + .5) / pleats, radius)}z") for n in range(pleats))
    tassels = "".join(path(f"M{num(x + dx)} {num(y + math.sqrt(radius ** 2 - dx ** 2))}v{34 + abs(dx) // 6}l4 10h-10l4 -10v-{34 + abs(dx) // 6}z") for dx in (-168, -120, 120, 168))
    return (place.warmth(x, y, "#ff7a50", .55, (360, 330)) + place.sheet(gold, f'<circle cx="{x}" cy="{y}" r="{radius + 9}"/>' + tassels, 9, 4, .35, .9)
            + place.sheet(light, f'<circle cx="{x}" cy="{y}" r="{radius}"/>', 5, 1, .3, .3) + f'<g fill="{dark}" opacity=".5">{folds}</g>'
            + f'<circle cx="{x}" cy="{y}" r="{radius - 16}" fill="none" stroke="{gold}" stroke-width="3" opacity=".8"/>')


def poster(place):
    """Behind her while she shows herself."""
    return silk_sun(place, *SUN)


def dark_sun(place):
    """And while she fights: cool, with a thin rim, so that she alone is red."""
    x, y = SUN
    rim = mix(GOLD, place.colour(.4), .35)
    return (place.sheet(place.fade(.60, .50, y - 206, y + 206), f'<circle cx="{x}" cy="{y}" r="206"/>', 6, 2, .2, .4)
            + f'<circle cx="{x}" cy="{y}" r="204" fill="none" stroke="{rim}" stroke-width="3" opacity=".75"/>')


def throne(place):
    """A round gate of carved wood behind an empty seat, with silk spun from its rim."""
    x, y, wood = 960, 262, place.colour(.64)
    ring = f'<path fill-rule="evenodd" d="M{x - 172} {y}a172 172 0 1 0 344 0a172 172 0 1 0 -344 0zM{x - 138} {y}a138 138 0 1 1 276 0a138 138 0 1 1 -276 0z"/>'
    rim = f'<circle cx="{x}" cy="{y}" r="155" fill="none" stroke="{mix(GOLD, place.colour(.5), .3)}" stroke-width="5" stroke-dasharray="3 13"/>'
    wings, lattice = "", ""
    for side in (-1, 1):
        near, end = x + side * 176, x + side * 372
        wings += path(f"M{near} 470V330h{side * 196}V470z") + path(f"M{near - side * 14} 334q{side * 90} -8 {side * 112} -42q{side * 22} 34 {side * 118} 30l{side * 8} 12z")
        for column in range(4):
            left = min(near, end) + 12 + column * 45
            lattice += f"M{left} 350h36v62h-36zM{left} 381l18 -31l18 31l-18 31z"
    steps = "".join(path(f"M{x - 150 - 40 * n} {412 + 14 * n}h{300 + 80 * n}v18h{-300 - 80 * n}z") for n in range(4))
    seat = path(f"M{x - 44} 414v-62q-22 -8 -20 -30l18 8q0 -40 46 -66q46 26 46 66l18 -8q2 22 -20 30v62z")
    threads = "".join(path(f"M{num(x + dx)} {num(y - 150)}Q{num(x + dx * 2.6)} {num(y + 60)} {num(x + dx * 5.2)} 470") for dx in range(-88, 89, 16) if dx)
    return (place.sheet(place.fade(.6, .66, 280, 470), wings, 7, 2, .3, .6) + path(lattice, f'fill="{place.colour(.42)}" stroke="{mix(GOLD, place.colour(.6), .5)}" stroke-width="2.5" opacity=".8"') + place.sheet(wood, ring, 8, 3, .35, .7) + rim
            + f'<g fill="none" stroke="{SILK}" stroke-width="1.6" opacity=".34">{threads}</g>'
            + place.sheet(place.colour(.58), steps, 6, 2, .3, .6) + place.sheet(mix(GOLD, place.colour(.6), .5), seat, 6, 2, .35, .7) + place.mist(.42, .35, 400, 472))


def pillars(place):
    """The open front of the hall: lacquered pillars, one beam, and long bands of silk."""
    wood = gold = silk = folds = ""
    for number, x in enumerate(PILLARS):
        wood += path(f"M{x - 24} 480V-230h48V480z") + path(f"M{x - 40} 480v-30l10 -12h60l10 12v30z") + path(f"M{x - 70} 44q46 8 46 62h48q0 -54 46 -62v-22h-140z")
        gold += path(f"M{x - 24} 150h48v7h-48zM{x - 24} 424h48v7h-48zM{x - 24} 166h48v3h-48z")
        span = (PILLARS[(number + 1) % 4] - x) % place.width
        for start in (x, x - place.width):                     # the last one hangs over the seam
            silk += path(f"M{start + 20} 20Q{start + span / 2} {60 + span * .2} {start + span - 20} 20V52Q{start + span / 2} {130 + span * .26} {start + 20} 52z")
            folds += "".join(f"M{start + 22} {28 + 6 * n}Q{start + span / 2} {66 + span * .2 + 15 * n} {start + span - 22} {28 + 6 * n}" for n in range(1, 4))
        silk += path(f"M{x + 22} 34q16 40 10 96q10 46 -2 92q-12 -20 -8 -60zM{x - 22} 34q-16 40 -10 96q-10 46 2 92q12 -20 8 -60z")
    beam = path(f"M0 -10H{place.width}V26H0z") + path(f"M0 -60H{place.width}V-30H0z")
    return (place.sheet(mix(SILK, place.colour(.5), .35), silk, 7, 3, .35, .6) + path(folds, f'fill="none" stroke="{mix(SILK, place.colour(.72), .7)}" stroke-width="3" opacity=".6"')
            + place.sheet(place.fade(.9, .8, 0, 480), wood + beam, 9, 3, .45, .55) + place.sheet(mix(GOLD, place.colour(.7), .4), gold, 2, 1, .3, .6))


def ground(place):
    """Polished boards, which give the moon back, and the carved edge of the terrace."""
    random, boards, carving = Random(12), "", ""
    for row, (y, high) in enumerate(((456, 13), (471, 18), (491, 24), (517, 20))):
        x = -70 * row
        while x < place.width:
            wide = random.choice((180, 236, 300))
            boards += path(f"M{x + 3} {y}h{wide - 5}v{high}h{5 - wide}z", f'fill="{mix(place.colour(.66), place.colour(.34), random.uniform(.04, .26))}"')
            x += wide
    for x in range(0, place.width, 128):
        carving += path(f"M{x + 12} 600q26 -34 52 0q26 34 52 0", f'fill="none" stroke="{place.colour(.8)}" stroke-width="5"')
        carving += path(f"M{x + 4} 640h120v34h-120z", f'fill="{mix(place.colour(.95), place.colour(.72), random.uniform(.05, .14))}"')
    return (place.sheet(place.fade(.64, .77, 450, 540), place.land(lambda x: 452), 8, -2, .4, .8, None, (0, 2.5)) + place.sheet("none", boards, 1, 1, .22, .35)
            + place.sheet(place.colour(.97), place.land(lambda x: 540), 0, 0, 0, 0) + place.sheet("none", carving, 1, 1, .3, .08)
            + place.sheet(place.colour(.84), path(f"M0 536H{place.width}v18H0z"), 6, 4, .5, .5, None, (0, 2.5)))


HOOKS = tuple((x + side * 62, 40, 1) for x in PILLARS for side in (-1, 1))
PETALS = ("leaf loop rate 2 life 8-10 size 9-16 speed 40-80 angle 200 spread 24 from box 1800,400 at 200,240 flutter 60 fall 5 spin -40-40 tumble 90 "
          "alpha 0>1>1>0 colour f6c8d8-fff1f4 behind")
FIREFLIES = "spark loop rate 5 life 5-8 size 8-16 speed 8-30 angle 60 spread 80 from box 1800,520 flutter 60 alpha 0>.9>.2>.9>0 colour d8fff0-fff1cf glow .5 behind"
COURT = Terrain("Raid", "SilkCourt", LAKE, [
    Sheet("Sky", 0, lambda place: place.sky(*MOON, seed=21, sun=84), 720), Sheet("Far", .08, far), Sheet("Lake", .2, lake),
    Sheet("DarkSun", .34, dark_sun), Sheet("Poster", .34, poster), Sheet("Middle", .34, throne),
    Sheet("Near", .78, pillars), Sheet("Ground", 1, ground, EARTH)], {"lit": "#e4fff6", "shade": "#0c1630"}, (FIREFLIES, PETALS), hooks=HOOKS)
TERRAINS = [COURT, *(replace(doomed(doom, COURT), name=f"SilkCourt_{doom.name.upper()}") for doom in (HELL[3], INSANE[4]))]
