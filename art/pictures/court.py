"""The fields of the daily challenge and of the raid as still pictures, behind their screens."""
import bell_court
import silk_court
from place import Place
from textures import write_texture


def make(folder):
    for module in (bell_court, silk_court):
        court, = module.TERRAINS
        place = Place(court.ramp, **court.colours)
        body = "".join(sheet.draw(place) for sheet in court.sheets)
        write_texture(folder, f"GUITextures/BG/{module.__name__}", place.image(body).crop((220, 0, 1820, 720)))
