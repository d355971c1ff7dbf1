"""The field of the daily challenge as a still picture, behind its screen."""
import bell_court
from place import Place
from textures import write_texture


def make(folder):
    court, = bell_court.TERRAINS
    place = Place(court.ramp, **court.colours)
    body = "".join(sheet.draw(place) for sheet in court.sheets)
    write_texture(folder, "GUITextures/BG/bell_court", place.image(body).crop((220, 0, 1820, 720)))
