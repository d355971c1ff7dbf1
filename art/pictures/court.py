"""The fields of the daily challenge and of the raid as still pictures, behind their screens; and who waits in the raid."""
import bell_court
import figure_portraits
import silk_court
from hours import LAKE
from place import Place
from textures import write_texture

WIDTH, HEIGHT = 1400, 306                               # of the raid's list, in the widest window


def make(folder):
    for module in (bell_court, silk_court):
        court = module.TERRAINS[0]
        place = Place(court.ramp, **court.colours)
        body = "".join(sheet.draw(place) for sheet in court.sheets)
        write_texture(folder, f"GUITextures/BG/{module.__name__}", place.image(body).crop((220, 0, 1820, 720)))


def make_empress(folder):
    """Before her sun, on the lake at night. Narrow windows show the middle."""
    place, x, side = Place(LAKE, width=WIDTH, height=HEIGHT, tile=False, lit="#ffe0c8", shade="#0c1630"), WIDTH // 2, 470
    body = place.sheet(place.fade(.80, .62, 0, 250), place.land(lambda x: -40), 0, 0, 0, 0) + place.peaks(31, 250, 150, .70, gap=(420, 980)) + silk_court.silk_sun(place, x, 136, 190)
    body += place.sheet(place.fade(.66, .84, 236, HEIGHT), place.land(lambda x: 238), 6, 2, .3, .5) + place.sparks(5, 60, (0, 20, WIDTH, HEIGHT), (x, 130, 210), "#ffe0d0", "#ff7a50")
    figure = figure_portraits.portrait("empress:", "empress", 2.4)
    body += f'<g transform="translate({x - side / 2 - 20} -8) scale({side / figure_portraits.SIDE:.3f})">{figure}</g>' + place.mist(.9, .9, 210, HEIGHT)
    write_texture(folder, "Pictures/Empress", place.image(body, scale=1.4).convert("RGB"))
