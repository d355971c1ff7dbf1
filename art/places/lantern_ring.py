"""The arena: a ring among tiers of seats, in the blue hour. Everybody who came to watch has brought a lantern."""
from random import Random

from battlefield import EARTH, Sheet, Terrain
from hours import STORM
from paper import mix, num, path, wave
from scenery import pagoda
from seasons import SEASONS, glyph

MOON = (1010, 214)
CLOTH, ROPE, PLANKS = "#c8384e", "#e8c07a", "#a8806c"
POSTS = (300, 980, 1610)                                # never evenly
TIERS = ((262, .57), (294, .61), (328, .65), (364, .69))


def far(place):
    hill = wave(place.width, 5)
    towers = "".join(pagoda(x, 300 + 14 * hill(x), size, storeys) for x, size, storeys in ((180, .5, 4), (560, .34, 3), (1390, .42, 4), (1800, .58, 5)))
    return place.peaks(19, 350, 190, .46, gap=(620, 1400)) + place.sheet(place.colour(.53), place.land(lambda x: 300 + 14 * hill(x)) + towers, 7, 2, .22, .6) + place.mist(.42, .4, 270, 350)


def crowd(place, random, y, at):
    """One row: heads and shoulders, and here and there a lantern held up."""
    people = lights = glows = ""
    x = 0
    while x < place.width:
        size = random.uniform(8, 11)
        people += f'<circle cx="{num(x)}" cy="{num(y - size * 2.1)}" r="{num(size * .72)}"/><ellipse cx="{num(x)}" cy="{num(y)}" rx="{num(size * 1.25)}" ry="{num(size * 1.5)}"/>'
        if random.random() < .42 and y < 310:
            lx, ly = x + random.uniform(8, 14), y - size * random.uniform(2.6, 3.8)
            glows += f'<circle cx="{num(lx)}" cy="{num(ly)}" r="15"/>'
            lights += f'<ellipse cx="{num(lx)}" cy="{num(ly)}" rx="4" ry="5"/>'
        x += size * random.uniform(2.2, 3.4)
    return (place.sheet(place.colour(at + .1), people, 4, 1, .3, .35) + f'<g fill="{place.lamp}" opacity=".34">{glows}</g>'
            + f'<g fill="#ffe9bd">{lights}</g>')


def stands(place):
    """The tiers rise to a gallery under striped awnings."""
    random, body = Random(7), ""
    posts = "".join(path(f"M{x} 250V170h7v80z") for x in range(20, place.width, 128))
    awnings = stripes = ""
    for n, x in enumerate(range(0, place.width, 128)):
        awnings += path(f"M{x} 176q20 -34 64 -38q44 4 64 38q-8 12 -16 0q-8 12 -16 0q-8 12 -16 0q-8 12 -16 0q-8 12 -16 0q-8 12 -16 0q-8 12 -16 0q-8 12 -16 0z")
        if n % 2:
            stripes += path(f"M{x + 48} 140q16 -3 32 0l16 36q-8 12 -16 0q-8 12 -16 0q-8 12 -16 0q-8 12 -16 0z")
    body += place.sheet(place.colour(.64), posts, 5, 2, .3, .5) + place.sheet(place.colour(.57), awnings, 6, 3, .35, .6)
    body += f'<g fill="{mix(CLOTH, place.colour(.6), .4)}">{stripes}</g>'
    for y, at in TIERS:
        body += crowd(place, random, y - 2, at) + place.sheet(place.fade(at, at + .08, y, y + 44), path(f"M0 {y}H{place.width}V520H0z"), 6, 2, .3, .5)
    return body + place.mist(.62, .5, 330, 420)


def banner(place, colour, sign, x=688):
    """The season's, over the middle of the stands, and its pennants along the gallery."""
    cloth, dark, pale = mix(colour, place.colour(.5), .12), mix(colour, place.colour(.85), .45), mix(colour, "#fff1d6", .8)
    pole = path(f"M{x - 150} 92h300v9h-300zM{x - 158} 88h9v17h-9zM{x + 149} 88h9v17h-9zM{x - 104} 101v80h5v-80zM{x + 99} 101v80h5v-80z")
    long = path(f"M{x - 128} 100h256v176l-32 -16l-32 26l-32 -20l-32 30l-32 -30l-32 20l-32 -26l-32 16z")
    hem = path(f"M{x - 114} 112h228v136l-18 -8l-32 25l-32 -20l-32 30l-32 -30l-32 20l-32 -25l-18 8z", f'fill="none" stroke="{pale}" stroke-width="3" opacity=".7"')
    pennants = "".join(path(f"M{at - 15} 178h30v50l-15 -12l-15 12z") for at in range(64, place.width, 128) if abs(at - x) > 160)
    return (place.sheet(mix(cloth, place.colour(.6), .3), pennants, 4, 2, .3, .5) + place.sheet(cloth, long, 7, 4, .4, .8) + f'<circle cx="{x}" cy="182" r="64" fill="{dark}"/>' + hem
            + glyph(sign, x, 182, 104, pale) + place.sheet(mix(ROPE, place.colour(.7), .3), pole, 3, 2, .35, .7))


def barrier(place):
    """The ring's wall, hung with cloth."""
    boards = "".join(f"M{x} 404v76" for x in range(0, place.width, 26))
    drapes = shade = ""
    for x in range(0, place.width, 256):
        drapes += path(f"M{x + 26} 402h204q-10 34 -102 36q-92 -2 -102 -36z")
        shade += path(f"M{x + 58} 402q6 24 70 30q64 -6 70 -30h-12q-14 16 -58 18q-44 -2 -58 -18z")
    return (place.sheet(place.fade(.77, .82, 396, 480), path(f"M0 398H{place.width}V520H0z"), 7, 3, .35, .5) + path(boards, f'stroke="{place.colour(.84)}" stroke-width="2" opacity=".45"')
            + place.sheet(mix(CLOTH, place.colour(.82), .45), drapes, 5, 3, .4, .5) + f'<g fill="{place.shade}" opacity=".25">{shade}</g>'
            + place.sheet(mix(ROPE, place.colour(.74), .55), path(f"M0 392H{place.width}v10H0z"), 4, 2, .35, .6) + place.mist(.62, .3, 420, 474))


def posts(place):
    """Three great posts with war drums, and the ropes from which the lanterns hang."""
    wood = drums = skins = ropes = flags = ""
    for n, x in enumerate(POSTS):
        wood += path(f"M{x - 16} 482L{x - 11} 20h22l5 462z") + path(f"M{x - 40} 484v-24l12 -12h56l12 12v24z") + path(f"M{x - 26} 40h52v14h-52z")
        side = 1 if n % 2 else -1
        flags += path(f"M{x + 11 * side} 62q{46 * side} -14 {92 * side} 4q{-14 * side} 44 {2 * side} 92q{-48 * side} -16 {-94 * side} 2z")
        drums += f'<ellipse cx="{x}" cy="386" rx="66" ry="64"/>'
        skins += f'<ellipse cx="{x}" cy="386" rx="50" ry="49"/>'
        after = POSTS[(n + 1) % len(POSTS)] + (place.width if n == len(POSTS) - 1 else 0)
        middle = (x + after) / 2
        ropes += "".join(f"M{x - wrap} 40Q{num(middle - wrap)} 168 {after - wrap} 40" for wrap in (0, place.width))
    tomoe = "".join(path(f"M{x} 362q20 4 18 24q-2 16 -18 16q14 -10 6 -20q-10 -6 -6 -20z", f'fill="{mix(CLOTH, place.colour(.8), .35)}"') for x in POSTS)
    rope = f'<g fill="none" stroke="{place.colour(.82)}" stroke-width="4">{path(ropes)}</g>'
    return (rope + place.sheet(mix(CLOTH, place.colour(.78), .38), flags, 6, 3, .45, .55) + place.sheet(place.fade(.86, .78, 40, 480), wood, 9, 3, .45, .6)
            + place.sheet(mix("#8a3a3a", place.colour(.82), .5), drums, 8, 3, .45, .6) + place.sheet(mix(ROPE, place.colour(.74), .62), skins, 4, 1, .3, .5) + tomoe)


def ground(place):
    """A floor of planks, and the ring's foot with its pegs."""
    random, planks, pegs = Random(4), "", ""
    for row, (y, high) in enumerate(((456, 13), (471, 16), (489, 20), (511, 24))):
        x = -40 * row
        while x < place.width:
            wide = random.choice((170, 230, 290))
            planks += path(f"M{x + 3} {y}h{wide - 5}l-3 {high}h{5 - wide}z", f'fill="{mix(PLANKS, place.colour(.74), random.uniform(.4, .66))}"')
            x += wide
    for x in range(32, place.width, 128):
        pegs += f'<circle cx="{x}" cy="566" r="9"/>'
    beams = "".join(path(f"M0 {y}H{place.width}v4H0z", f'fill="{place.colour(.9)}" opacity=".5"') for y in range(610, EARTH, 62))
    return (place.sheet(place.fade(.72, .82, 450, 540), place.land(lambda x: 452), 8, -2, .4, .8, None, (0, 2.5)) + place.sheet("none", planks, 1, 1, .22, .35)
            + place.sheet(place.colour(.97), place.land(lambda x: 540), 0, 0, 0, 0) + beams
            + place.sheet(place.colour(.85), path(f"M0 534H{place.width}v22H0z"), 6, 4, .5, .5, None, (0, 2.5)) + place.sheet(mix(ROPE, place.colour(.8), .6), pegs, 3, 2, .4, .5))


def hooks():
    """Along the ropes, lowest in their middle."""
    places = []
    for x, after in zip(POSTS, (*POSTS[1:], POSTS[0] + 2048)):
        for part in (.22, .4, .6, .78):
            sag = 2 * part * (1 - part) * 128
            places.append(((x + (after - x) * part) % 2048, 40 + sag, .8 if part in (.22, .78) else .95))
    return tuple(places)


LIGHTS = ("spark loop rate 5 life 5-8 size 10-20 speed 14-44 angle 90 spread 60 from box 1800,560 flutter 30 alpha 0>.9>.9>0 colour fff1cf-ffc46b glow .5 behind")
SCRAPS = ("scrap loop rate 1.6 life 7-9 size 9-14 speed 40-80 angle 262 spread 30 from box 1800,300 at 0,260 flutter 40 fall 4 spin -90-90 tumble 200 "
          "alpha 0>1>1>0 colour ff7a8a-ffd28a behind")
SKY = Sheet("Sky", 0, lambda place: place.sky(*MOON, seed=6, rings=((120, 84), (250, 150), (440, 220), (680, 320), (960, 450)), tones=(.26, .36, .44, .52, .59, .66),
                                              sun=52, core=(.04, .14)), 720)


def ring(season, colour, sign):
    """All seasons share the ring; each brings its banner."""
    hung = Sheet("Banner", .3, lambda place: banner(place, colour, sign), file=f"Banner{season}")
    return Terrain("Arena", f"arena_terrain_{season}", STORM, [SKY, Sheet("Far", .1, far), Sheet("Stands", .3, stands), hung, Sheet("Barrier", .72, barrier), Sheet("Near", .85, posts),
                                                             Sheet("Ground", 1, ground, EARTH)], {"lit": "#ffe6c0", "shade": "#141638"}, (LIGHTS, SCRAPS), "lantern", hooks(), "Ring")


TERRAINS = [ring(number, *season) for number, season in enumerate(SEASONS, 1)]
