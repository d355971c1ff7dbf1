"""The pieces of the interface. Rule of shapes: notched corners hold things, round corners can be tapped."""
import math
from dataclasses import dataclass

from paper import AMBER, BRASS, INK, MUTED, PANEL, PAPER, POISON, RAISED, TEXT, WELL, glow, gradient, mix, path, raster, sheet, svg
from pieces import RARITY, box, disc, gem, lift, lifted, notched, ring, slot, upright
from textures import Sprite, write_atlas

SCALE = 2


@dataclass
class Piece:
    """In interface units. slices: the nine-slice margins (left, bottom, right, top); a piece without them scales as a whole."""
    name: str
    width: int
    height: int
    body: str
    defs: str = ""
    shadow: int = 16
    slices: tuple = None

    def sprite(self):
        room = self.shadow
        image = raster(svg((-room, -room, self.width + room, self.height + room), self.defs, self.body), SCALE)
        room *= SCALE                                   # what the shadow leaves empty is cut off
        left, top, right, bottom = image.getchannel("A").point(lambda a: a if a > 2 else 0).getbbox()
        left, top, right, bottom = min(left, room), min(top, room), max(right, image.width - room), max(bottom, image.height - room)
        padding = (room - left, bottom - image.height + room, right - image.width + room, room - top)
        border = tuple(margin * SCALE + outside for margin, outside in zip(self.slices, padding)) if self.slices else (0, 0, 0, 0)
        return Sprite(self.name, image.crop((left, top, right, bottom)), border, padding)


# ---- what holds things

def frames():
    for name, top, bottom, line, lit, strength in (("panel", "#2e3260", PANEL, BRASS, "#ffdcae", .75), ("paper", "#fbf1dc", "#e9d7b4", "#a0703f", "#ffffff", .55)):
        body = (lifted(path(notched(0, 0, 160, 160, 20), 'fill="url(#fill)"'))
                + path(notched(8, 8, 144, 144, 18), f'fill="none" stroke="{line}" stroke-width="1.6" opacity="{strength}"')
                + "".join(gem(x, y, 5, line) for x in (6, 154) for y in (6, 154)))
        yield Piece(name, 160, 160, body, lift("lift", 160, 160, .75, lit=lit) + upright("fill", top, bottom, 0, 160), 24, (44,) * 4)
    yield Piece("panel_plain", 96, 96, lifted(box(0, 0, 96, 96, 14, "url(#fill)")) + box(.75, .75, 94.5, 94.5, 13.5, "none", 'stroke="#7a75b0" stroke-width="1.2" opacity=".5"'),
                lift("lift", 96, 96, .5, 5, 3, .4) + upright("fill", RAISED, "#30325c", 0, 96), 16, (28,) * 4)
    yield Piece("well", 80, 80, box(0, 0, 80, 80, 14, WELL) + box(.75, .75, 78.5, 78.5, 13.5, "none", 'stroke="#0e1124" stroke-width="1.5"')
                + path("M.75 66A13.5 13.5 0 0 0 14.25 79.25H65.75A13.5 13.5 0 0 0 79.25 66", 'fill="none" stroke="url(#rim)" stroke-width="1.4"'), upright("rim", "#0e1124", "#504d7a", 66, 79), 4, (24,) * 4)
    for name, fill, edge in (("bg_4", WELL, "#0e1124"), ("bg_skill_enhanced", "#4a3246", BRASS)):
        yield Piece(name, 80, 80, box(1, 1, 78, 78, 14, fill, f'stroke="{edge}" stroke-width="2"'), shadow=4, slices=(24,) * 4)
    yield Piece("ribbon", 260, 72,
                lifted(path("M0 16H44V68H0L16 42Z", 'fill="#8c2c33"') + path("M260 16H216V68H260L244 42Z", 'fill="#8c2c33"'))
                + path("M28 60L44 68V60ZM232 60L216 68V60Z", 'fill="#5b1b2a"') + lifted(path("M28 4H232V60H28Z", 'fill="url(#fill)"'))
                + path("M28 10H232M28 54H232", 'stroke="#ffd9a0" stroke-width="1.4" opacity=".55"'),
                lift("lift", 260, 72, .7, 5, 3, .45) + upright("fill", "#e2664c", "#bb3f36", 8, 64), 16, (76, 30, 76, 30))
    yield Piece("chip", 120, 52, lifted(box(0, 0, 120, 52, 26, WELL)), lift("lift", 120, 52, .5, 4, 2, .4), 12, (26, 25, 26, 25))
    yield Piece("bubble", 96, 60, lifted(box(0, 0, 96, 60, 18, INK)), lift("lift", 96, 60, .5, 4, 2, .4), 12, (26, 26, 26, 26))
    yield Piece("notice", 96, 60, lifted(box(0, 0, 96, 60, 18, INK)) + box(1.5, 1.5, 93, 57, 16.5, "none", f'stroke="{AMBER}" stroke-width="3"'),
                lift("lift", 96, 60, 0, 4, 2, .4), 12, (26, 26, 26, 26))
    yield Piece("rule", 120, 14, path("M0 6.2H50V7.8H0ZM70 6.2H120V7.8H70Z", f'fill="{BRASS}"') + gem(60, 7, 6, BRASS), shadow=2, slices=None)
    yield Piece("line", 24, 2, box(0, 0, 24, 2, 0, BRASS), shadow=0, slices=(8, 0, 8, 0))
    yield Piece("white", 8, 8, box(-1, -1, 10, 10, 0, "#ffffff"), shadow=0, slices=(2,) * 4)
    yield Piece("tile", 60, 60, box(0, 0, 60, 60, 14, "#ffffff"), shadow=0, slices=(18,) * 4)
    yield Piece("soft", 64, 64, disc(32, 32, 32, "url(#light)"), glow("light", "#ffffff", 1, .4), 0)
    yield Piece("rays", 200, 200, "".join(path(f"M100 100L{100 - wide} 0H{100 + wide}Z", f'fill="url(#light)" transform="rotate({i * 22.5} 100 100)"')
                                          for i, wide in enumerate((13, 6) * 8)),
                '<radialGradient id="light" gradientUnits="userSpaceOnUse" cx="100" cy="100" r="100"><stop offset=".15" stop-color="#ffffff"/>'
                '<stop offset=".55" stop-color="#ffffff" stop-opacity=".4"/><stop offset="1" stop-color="#ffffff" stop-opacity="0"/></radialGradient>', 0)
    yield Piece("veil", 16, 96, box(0, 0, 16, 96, 0, "url(#fill)"), gradient("fill", [(0, "#ffffff", 1), (.5, "#ffffff", .42), (1, "#ffffff", 0)], 0, 96), 0)


# ---- what can be tapped

def buttons():
    width, height = 120, 76
    for name, top, bottom, side in (("amber", "#ffd27e", "#f3a64a", "#a85a2e"), ("slate", "#6c67a0", "#514d82", "#2f2c55"),
                                    ("ember", "#ee6c50", "#cf4836", "#7d2530"), ("disabled", "#57547a", "#4c4a6e", "#35335a")):
        for pressed in (False, True) if name != "disabled" else (False,):
            down, thick = (5, 2) if pressed else (0, 7)
            face = (mix(bottom, side, .25), mix(bottom, side, .1)) if pressed else (top, bottom)
            yield Piece("button_" + name + ("_pressed" if pressed else ""), width, height,
                        lifted(box(0, down, width, height - down, 18, side)) + lifted(box(0, down, width, height - down - thick, 18, "url(#fill)"), "face"),
                        lift("lift", width, height, 0, 5, 3, .45) + upright("fill", *face, down, height - 7 + down)
                        + sheet("face", (0, 0, width, height), .01, 0, dark=0, lit="#fff3d8", shine=0 if pressed or name == "disabled" else .85, edge=(0, 2)),
                        slices=(28, 34, 28, 30))
    for name, top, bottom, shine in (("tab", "#454475", "#34355f", .4), ("tab_active", "#ffd27e", "#f3a64a", .9)):
        yield Piece(name, 120, 60, lifted(box(0, 0, 120, 60, 16, "url(#fill)")),
                    lift("lift", 120, 60, shine, 4, 2, .35, "#fff3d8", (0, 1.6)) + upright("fill", top, bottom, 0, 60), 12, (24,) * 4)
    yield from toggles()
    for pressed in (False, True):
        shine, fill = (.3, WELL) if pressed else (.85, RAISED)
        end = "_pressed" if pressed else ""
        yield Piece("close" + end, 72, 72, lifted(disc(36, 36, 34, "url(#fill)")) + ring(36, 36, 28.5, BRASS, 2)
                    + path("M26 26L46 46M46 26L26 46", f'stroke="{AMBER if pressed else TEXT}" stroke-width="6" stroke-linecap="round"'),
                    lift("lift", 72, 72, shine, 5, 3) + upright("fill", fill, PANEL, 0, 72))
        yield Piece("round" + end, 88, 88, lifted(disc(44, 44, 42, "url(#fill)")) + ring(44, 44, 36.5, BRASS, 2, .8),
                    lift("lift", 88, 88, shine, 5, 3) + upright("fill", fill, PANEL, 0, 88))
    yield Piece("level", 44, 36, lifted(box(0, 0, 44, 36, 18, INK)) + box(2, 2, 40, 32, 16, "none", f'stroke="{BRASS}" stroke-width="2"'),
                lift("lift", 44, 36, 0, 3, 2), 8, (20, 17, 20, 17))
    yield Piece("badge", 36, 36, lifted(box(0, 0, 36, 36, 18, "#ff4d5e")), lift("lift", 36, 36, .9, 3, 2, .5, "#ffd9c8"), 8, (17,) * 4)
    yield Piece("news", 24, 24, lifted(disc(12, 12, 11, INK)) + disc(12, 12, 7.5, TEXT), lift("lift", 24, 24, 0, 3, 2, .5), 8)
    yield Piece("focus", 80, 80, box(2, 2, 76, 76, 22, "none", f'stroke="{INK}" stroke-width="10" opacity=".85"')
                + box(2, 2, 76, 76, 22, "none", f'stroke="{TEXT}" stroke-width="4"'), shadow=8, slices=(30,) * 4)


def toggles():
    """A moon that becomes a sun, and a box for a check mark."""
    for on in (False, True):
        x = 70 if on else 26
        knob = (disc(x, 26, 21, "#fff3d8") + disc(x, 26, 13, "#ffd27e") if on
                else disc(x, 26, 21, "#8f8bb0") + path(f"M{x + 6} 13A15 15 0 1 0 {x + 6} 39A19 19 0 0 1 {x + 6} 13Z", 'fill="#cfcbe2"'))
        yield Piece("toggle_on" if on else "toggle_off", 96, 52, lifted(box(0, 0, 96, 52, 26, "url(#fill)")) + lifted(knob, "knob"),
                    lift("lift", 96, 52, .3, 3, 2, .4) + lift("knob", 96, 52, .9, 4, 2, lit="#ffffff")
                    + upright("fill", *(("#ffb95e", "#e98a45") if on else (WELL, "#232748")), 0, 52), 12)
    for on in (False, True):
        mark = path("M13 25L21 33L36 15", 'fill="none" stroke="#4a2238" stroke-width="6.5" stroke-linecap="round" stroke-linejoin="round"') if on else ""
        yield Piece("check_on" if on else "check_off", 48, 48,
                    lifted(box(0, 0, 48, 48, 13, "url(#fill)")) + ("" if on else box(1, 1, 46, 46, 12, "none", f'stroke="{MUTED}" stroke-width="2" opacity=".6"')) + mark,
                    lift("lift", 48, 48, .9 if on else 0, 3, 2, .35, "#fff3d8", (0, 1.6))
                    + upright("fill", *(("#ffd27e", "#f3a64a") if on else (WELL, "#232748")), 0, 48), 8)


# ---- values

def bars():
    outline = f'stroke="{MUTED}" stroke-width="1.6" opacity=".55"'
    yield Piece("bar", 60, 30, box(0, 0, 60, 30, 15, "#0e1124") + box(1, 1, 58, 28, 14, "none", outline), shadow=4, slices=(17, 14, 17, 14))
    yield Piece("bar_small", 40, 16, box(0, 0, 40, 16, 8, "#0e1124") + box(.7, .7, 38.6, 14.6, 7.3, "none", f'stroke="{MUTED}" stroke-width="1.4" opacity=".55"'),
                shadow=4, slices=(10, 7, 10, 7))
    for name, colour in {"health": "#58d08a", "energy": "#4fb9e8", "foe": "#f0543f", "xp": AMBER, "poison": POISON, "lost": "#e6d9cb"}.items():
        light, dark = mix(colour, "#ffffff", .22), mix(colour, "#1a1440", .18)
        yield Piece("fill_" + name, 44, 22, box(0, 0, 44, 22, 11, "url(#fill)") + box(7, 3.4, 30, 4.4, 2.2, "#fff", 'opacity=".5"'),
                    upright("fill", light, dark, 0, 22), 0, (13, 10, 13, 10))
        yield Piece("fill_small_" + name, 24, 10, box(0, 0, 24, 10, 5, "url(#fill)") + box(4, 1.6, 16, 2.2, 1.1, "#fff", 'opacity=".5"'),
                    upright("fill", light, dark, 0, 10), 0, (7, 4, 7, 4))
    yield Piece("small_hp_bar_fg", 24, 10, box(0, 0, 24, 10, 5, "url(#fill)"), upright("fill", "#ffffff", "#b8b4c8", 0, 10), 0, (7, 4, 7, 4))
    yield Piece("slider_track", 60, 20, box(0, 0, 60, 20, 10, "#0e1124") + box(1, 1, 58, 18, 9, "none", outline), shadow=4, slices=(12, 9, 12, 9))
    yield Piece("slider_fill", 44, 12, box(0, 0, 44, 12, 6, "url(#fill)"), upright("fill", "#ffd27e", "#f3a64a", 0, 12), 0, (8, 5, 8, 5))
    yield Piece("slider_knob", 52, 52, lifted(disc(26, 26, 25, "url(#fill)")) + disc(26, 26, 11, "#f3a64a") + ring(26, 26, 11, "#a0703f", 2, .5),
                lift("lift", 52, 52, .95, 4, 3) + upright("fill", "#fff3d8", "#e6c394", 0, 52), 12)
    yield Piece("scroll_track", 12, 40, box(0, 0, 12, 40, 6, "#0e1124", 'opacity=".6"'), shadow=0, slices=(5, 8, 5, 8))
    yield Piece("scroll_thumb", 12, 40, box(1, 1, 10, 38, 5, BRASS), shadow=0, slices=(5, 8, 5, 8))
    for name, line, width in (("input", "#6a659a", 1.6), ("input_active", AMBER, 3)):
        yield Piece(name, 100, 64, box(0, 0, 100, 64, 14, WELL) + box(1.5, 1.5, 97, 61, 12.5, "none", f'stroke="{line}" stroke-width="{width}"'), shadow=4, slices=(24,) * 4)


# ---- item slots: the ranks are told apart by colour and by shape

def slots():
    size = 84
    yield Piece("slot_empty", size, size, box(2, 2, 80, 80, 13, WELL) + box(2.8, 2.8, 78.4, 78.4, 12.4, "none", 'stroke="#45436f" stroke-width="1.6"'), shadow=12)
    yield Piece("socket", 32, 32, f'<circle cx="16" cy="16" r="13" fill="{WELL}" stroke="{MUTED}" stroke-width="3"/>', shadow=2)
    for rank, (name, colour) in enumerate(RARITY.items()):
        yield Piece("slot_" + name, size, size, *slot(rank, colour, size))
    yield Piece("slot_chosen", size, size, box(-4, -4, 92, 92, 19, "none", f'stroke="{TEXT}" stroke-width="4"'), shadow=12)


# ---- battle: stick and discs

def controls():
    yield Piece("stick", 200, 200, disc(100, 100, 97, "url(#fill)", 'opacity=".5"') + ring(100, 100, 96, PAPER, 3, .75)
                + "".join(path("M100 14L112 28H88Z", f'transform="rotate({angle} 100 100)" fill="{PAPER}" opacity=".85"') for angle in (0, 90, 180, 270)),
                upright("fill", "#2a2e57", WELL, 0, 200), 4)
    yield Piece("stick_knob", 92, 92, lifted(disc(46, 46, 44, "url(#fill)")) + ring(46, 46, 30, "#a0703f", 2.5, .6),
                lift("lift", 92, 92, .95, 6) + upright("fill", "#ffe9c4", "#e0b981", 0, 92))
    for name, size, top, bottom in (("disc_attack", 136, "#f07a55", "#b93a3a"), ("disc_move", 92, "#5d5a93", "#3a3a6b")):
        yield Piece(name, size, size, coin(size, "#ffe0b0"), lift("lift", size, size, .9, 6, 4, .55) + upright("fill", top, bottom, 0, size))
    for name, colour in {"fire": "#e8603c", "frost": "#3f9fd8"}.items():
        yield Piece("disc_" + name, 88, 88, coin(88, mix(colour, "#ffffff", .55)), lift("lift", 88, 88, .9, 5, 3, .55)
                    + f'<radialGradient id="fill" cx=".38" cy=".3" r=".8"><stop offset="0" stop-color="{mix(colour, "#ffffff", .2)}"/>'
                      f'<stop offset="1" stop-color="{mix(colour, "#171033", .5)}"/></radialGradient>')
    yield Piece("disc_cooldown", 88, 88, disc(44, 44, 40, "#ffffff"), shadow=0)
    yield Piece("ring", 100, 100, ring(50, 50, 45, "#ffffff", 7), shadow=0)
    yield Piece("key_cap", 28, 28, box(0, 0, 28, 28, 7, "#a8875a") + box(0, 0, 28, 24, 7, "#fff1d6"), shadow=0)
    yield Piece("edge_arrow", 44, 56, path("M8 6L38 28L8 50L15 28Z", f'fill="url(#fill)" stroke="{INK}" stroke-width="6" stroke-linejoin="round" paint-order="stroke"'),
                upright("fill", "#ffe2a0", "#f3944a", 0, 56), 0)
    yield Piece("band", 128, 8, box(0, 0, 128, 8, 0, "url(#fill)"), '<linearGradient id="fill">' + stops((0, 0), (.28, 1), (.72, 1), (1, 0)) + "</linearGradient>", 0)
    yield Piece("vignette", 96, 96, box(0, 0, 96, 96, 0, "url(#fill)"), '<radialGradient id="fill" r=".72">' + stops((.5, 0), (.72, .35), (1, 1)) + "</radialGradient>", 0)
    yield Piece("night", 128, 128, box(0, 0, 128, 128, 0, "url(#fill)"), '<radialGradient id="fill" r=".195">' + stops((.1, 0), (.25, .2), (.5, .74), (.8, .96), (1, 1)) + "</radialGradient>", 0)


def stops(*strengths):
    """White that comes and goes: pairs of place and opacity."""
    return "".join(f'<stop offset="{place}" stop-color="#ffffff" stop-opacity="{opacity}"/>' for place, opacity in strengths)


def coin(size, rim):
    half = size / 2
    return lifted(disc(half, half, half - 1, INK)) + disc(half, half, half - 5, "url(#fill)") + ring(half, half, half - 3, rim, 3)


# ---- glyphs: white, so that a widget's colour can tint them

def glyphs():
    stroke = 'fill="none" stroke="#ffffff" stroke-width="7" stroke-linecap="round" stroke-linejoin="round"'
    fill = 'fill="#ffffff"'
    star = "M" + "L".join(f"{26 + r * math.sin(a):.1f} {27 - r * math.cos(a):.1f}" for a, r in ((math.tau * i / 10, 10.5 if i % 2 else 24) for i in range(10))) + "Z"
    drawings = {
        "arrow_left": path("M33 9L16 26L33 43", stroke), "arrow_right": path("M19 9L36 26L19 43", stroke),
        "arrow_up": path("M9 34L26 17L43 34", stroke), "arrow_down": path("M9 18L26 35L43 18", stroke),
        "check": path("M8 28L20 40L44 13", stroke.replace('"7"', '"8"')), "cross": path("M11 11L41 41M41 11L11 41", stroke),
        "plus": path("M26 8V44M8 26H44", stroke), "minus": path("M8 26H44", stroke),
        "pause": box(11, 8, 11, 36, 3.5, "#ffffff") + box(30, 8, 11, 36, 3.5, "#ffffff"), "play": path("M15 8L43 26L15 44Z", fill + ' stroke="#ffffff" stroke-width="4" stroke-linejoin="round"'),
        "gear": path(gear(26, 26, 8), fill + ' fill-rule="evenodd"'),
        "star": path(star, f'{fill} stroke="#ffffff" stroke-width="3" stroke-linejoin="round"'),
        "lock": path("M15 24V17A11 11 0 0 1 37 17V24", stroke.replace('"7"', '"6"')) + path("M13 23H39Q43 23 43 27V42Q43 46 39 46H13Q9 46 9 42V27Q9 23 13 23ZM26 29.5A4 4 0 0 0 24 37L23 41H29L28 37A4 4 0 0 0 26 29.5Z", fill + ' fill-rule="evenodd"'),
        "refresh": path("M42 26A16 16 0 1 1 36 13.5", stroke.replace('"7"', '"6"')) + path("M32 3L47 12L33 22Z", fill),
        "home": path("M26 7L5 25H11V43Q11 45 13 45H21V33H31V45H39Q41 45 41 43V25H47Z", fill + ' stroke="#ffffff" stroke-width="2" stroke-linejoin="round"'),
        "info": disc(26, 11, 5.5, "#ffffff") + path("M20 23H27V42M18 43H34", stroke.replace('"7"', '"6.5"')),
        "warning": box(22, 6, 8, 25, 4, "#ffffff") + disc(26, 41, 5, "#ffffff"),
    }
    for name, body in drawings.items():
        yield Piece(name, 52, 52, lifted(body), lift("lift", 52, 52, 0, 2.5, 2.5, .55), 8)
    yield Piece("spinner", 96, 96, "".join(
        path("M48 4Q54 12 51 22Q48 26 45 22Q42 12 48 4Z", f'fill="{AMBER}" opacity="{.12 + .88 * (i / 11) ** 1.5:.2f}" transform="rotate({i * 30} 48 48)"') for i in range(12)), shadow=4)


def gear(x, y, teeth):
    points = []
    for i in range(teeth):
        for turn, radius in ((-.3, 15.5), (-.2, 22), (.2, 22), (.3, 15.5)):
            angle = math.tau * (i + turn) / teeth
            points.append(f"{x + radius * math.sin(angle):.1f} {y - radius * math.cos(angle):.1f}")
    return "M" + "L".join(points) + f"ZM{x - 7} {y}A7 7 0 1 0 {x + 7} {y}A7 7 0 1 0 {x - 7} {y}Z"


def make(folder):
    sprites = [piece.sprite() for group in (frames, buttons, bars, slots, controls, glyphs) for piece in group()]
    write_atlas(folder, "Atlases/Theme", sprites, SCALE, margin=6)
    write_atlas(folder, "Atlases/Title", [sprite for sprite in sprites if sprite.name in ("round", "round_pressed", "gear")], SCALE)  # a start needs no more
