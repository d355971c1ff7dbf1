"""The daily challenge: the court of the great bell, late in a golden afternoon. Small bells hang in the frames round it."""
from random import Random

from battlefield import EARTH, Sheet, Terrain
from hours import DESERT
from paper import mix, num, path, wave
from scenery import pagoda

SUN = (944, 236)
BELL, BEAM = 690, 146                                   # where the great bell hangs; the fights are before it
TILES, BRONZE, STONE = "#4f9a8c", "#e8a850", "#a88494"
FRAMES = ((270, 210, 150), (960, 290, 122), (1690, 240, 140))      # x, half the width, the height of the beam


def eaves(x, y, half, high, ridge):
    """A roof with swung ends."""
    side = lambda to: f"Q{num(x + to * (half + ridge) * .45)} {num(y - high * .25)} {num(x + to * half)} {num(y - high * .3)}Q{num(x + to * half * .95)} {num(y)} {num(x + to * half * .8)} {num(y)}H{num(x)}V{num(y - high)}Z"   # noqa: E731
    return path(f"M{num(x - ridge)} {num(y - high)}{side(-1)}M{num(x + ridge)} {num(y - high)}{side(1)}")


def far(place):
    hill = wave(place.width, 12)
    towers = "".join(pagoda(x, 330 + 18 * hill(x), size, storeys) for x, size, storeys in ((230, .62, 5), (1500, .5, 4), (1840, .7, 6)))
    return (place.peaks(26, 372, 230, .34, gap=(500, 1250)) + place.sheet(place.colour(.44), place.land(lambda x: 326 + 18 * hill(x)) + towers, 7, 2, .22, .6)
            + place.mist(.34, .55, 300, 380))


def bell_house(place, x, y):
    """On its terrace: four posts and a roof, under which the great bell swings."""
    stone, wood, tiles = place.colour(.52), place.colour(.66), mix(TILES, place.colour(.5), .3)
    steps = "".join(path(f"M{x - 200 - 34 * n} {y + 12 * n}h{400 + 68 * n}v14h{-400 - 68 * n}z") for n in range(4))
    posts = "".join(path(f"M{x + dx} {y}V{BEAM}h17V{y}z") for dx in (-176, -146, 129, 159)) + path(f"M{x - 196} {BEAM}h392v16h-392z")
    return (place.warmth(x, y - 100, "#ffe0a0", .7, (260, 190)) + place.sheet(stone, steps, 6, 2, .3, .6) + place.sheet(wood, posts, 6, 2, .35, .6)
            + place.sheet(tiles, eaves(x, BEAM + 4, 280, 62, 110) + eaves(x, BEAM - 50, 170, 40, 40), 7, 3, .35, .7))


def middle(place):
    return place.sheet(place.fade(.54, .5, 330, 470), place.land(lambda x: 374), 7, 2, .25, .5) + bell_house(place, BELL, 364) + place.mist(.4, .4, 330, 420)


def wall(place):
    """The court's wall, under a ridge of tiles, with the maples behind it."""
    random, maples, x = Random(11), "", 20
    while x < place.width - 60:
        size = random.uniform(38, 78)
        for _ in range(5):
            maples += f'<ellipse cx="{num(x + random.uniform(-.8, .8) * size)}" cy="{num(404 - random.uniform(.1, .9) * size)}" rx="{num(size * random.uniform(.5, .8))}" ry="{num(size * .36)}"/>'
        x += size * random.uniform(1.8, 4.2)
    ridge = "".join(f"M{x} 404v10" for x in range(0, place.width, 22))
    return (place.sheet(mix("#c8503a", place.colour(.66), .5), maples, 6, 2, .3, .4) + place.sheet(place.fade(.6, .68, 410, 470), path(f"M0 412H{place.width}V520H0z"), 6, 2, .3, .4)
            + place.sheet(mix(TILES, place.colour(.74), .62), path(f"M0 396H{place.width}l0 8H{place.width}V416H0z"), 6, 3, .4, .6)
            + path(ridge, f'stroke="{place.colour(.8)}" stroke-width="2" opacity=".5"') + place.mist(.5, .3, 400, 470))


def frames(place):
    """Three gates without doors, from whose beams the small bells hang."""
    wood = tiles = courses = ""
    for x, half, top in FRAMES:
        for side in (-1, 1):
            foot = x + side * half
            wood += path(f"M{foot - 17} 480L{foot - 13} {top}h26l4 {480 - top}z") + path(f"M{foot - 30} 480v-26l8 -10h44l8 10v26z")
        wood += path(f"M{x - half - 46} {top + 34}h{2 * half + 92}v20h{-2 * half - 92}z") + path(f"M{x - half - 24} {top - 6}h{2 * half + 48}v14h{-2 * half - 48}z")
        tiles += eaves(x, top - 2, half + 84, 46, half + 8)
        courses += "".join(f"M{num(x + at * (half + 4))} {top - 44}L{num(x + at * (half + 30))} {top - 6}" for at in (n / 11 for n in range(-11, 12)))
    return (place.sheet(place.fade(.84, .76, 100, 480), wood, 9, 3, .45, .6) + place.sheet(mix(TILES, place.colour(.84), .6), tiles, 8, 3, .45, .6)
            + path(courses, f'fill="none" stroke="{place.colour(.88)}" stroke-width="2" opacity=".45"'))


def ground(place):
    """Swept flags, a kerb, and the terrace below."""
    random, flags, blocks = Random(8), "", ""
    for row, (y, high) in enumerate(((457, 16), (476, 22), (501, 30))):
        x = -30 * row
        while x < place.width:
            wide = random.choice((92, 128, 164))
            flags += path(f"M{x + 4} {y}h{wide - 7}l-5 {high}h{7 - wide}z", f'fill="{mix(STONE, place.colour(.62), random.uniform(.25, .5))}"')
            x += wide
    for row, y in enumerate(range(574, EARTH - 60, 60)):  # whole ones: in high windows the last row of pixels goes on
        for x in range(64 * (row % 2), place.width, 128):
            blocks += path(f"M{x + 3} {y}h122v54h-122z", f'fill="{mix(place.colour(.95), place.colour(.72), random.uniform(.04, .14))}"')
    return (place.sheet(place.fade(.64, .76, 450, 540), place.land(lambda x: 452), 8, -2, .4, .8, None, (0, 2.5)) + place.sheet("none", flags, 1, 1, .22, .35)
            + place.sheet(place.colour(.97), place.land(lambda x: 540), 0, 0, 0, 0) + place.sheet("none", blocks, 1, 1, .3, .08)
            + place.sheet(place.colour(.84), path(f"M0 534H{place.width}v20H0z"), 6, 4, .5, .5, None, (0, 2.5)))


HOOKS = tuple((x + dx * half, top + 54, size) for x, half, top in FRAMES for dx, size in (((-.78, .9), (.8, 1.1)) if x == 960 else ((-.5, .9), (.12, 1.1), (.62, .8))))
LEAVES = ("leaf loop rate 1.4 life 7-9 size 14-22 speed 60-110 angle 200 spread 20 from box 1800,400 at 200,240 flutter 50 fall 6 spin -60-60 tumble 120 "
          "alpha 0>1>1>0 colour d8503a-f0a04c behind")
DUST = "spark loop rate 5 life 5-8 size 8-18 speed 10-34 angle 20 spread 60 from box 1800,640 flutter 30 alpha 0>.8>.8>0 colour fff1cf-ffd28a glow .5 behind"
TERRAINS = [Terrain("Daily", "Court", DESERT, [
    Sheet("Sky", 0, lambda place: place.sky(*SUN, seed=9, sun=78), 720), Sheet("Far", .1, far), Sheet("Middle", .26, middle, hung=("great_bell", ((BELL, BEAM + 10, 1),)), wind=7), Sheet("Wall", .5, wall),
    Sheet("Near", .75, frames), Sheet("Ground", 1, ground, EARTH)], {"lit": "#ffe9b0", "shade": "#2a1840"}, (DUST, LEAVES), "bell", HOOKS)]
