import banners
import campfire
import challenges
import court
import figure_portraits
import loading
import main_screen
import memories
import storage
import title
import world_map
from job import Job


MAIN_SCREENS = {1: "DUSK", 2: "NIGHT", 3: "FOREST", 4: "DESERT"}       # each hero group comes home at its own hour


def jobs():
    return [
        Job("picture title", [], title.make),
        Job("picture title figure", [], title.make_figure),
        Job("picture sign", [], title.make_sign),
        Job("picture icon", [], title.make_icon),
        Job("picture double value", [], banners.make_double_value),
        Job("picture winter", [], banners.make_winter),
        Job("picture loading", [], loading.make),
        Job("picture campfire", [], campfire.make),
        Job("picture map lanterns", [], world_map.make_lanterns),
        *(Job(f"picture map {number} {difficulty}", [world_map.SCREEN], world_map.make, (number, difficulty)) for number in world_map.LANDS for difficulty in range(4)),
        Job("picture challenges", [], challenges.make_map),
        Job("picture tower sky", [], challenges.make_sky),
        Job("picture tower", [], challenges.make_tower),
        Job("picture court", [], court.make),
        *(Job(f"picture {room.lower()}", [], storage.make, (room,)) for room in storage.ROOMS),
        Job("picture awning", [], storage.make_awning),
        Job("picture empress", figure_portraits.sources("empress:"), court.make_empress),
        Job("picture mirror frame", [], memories.make_frame),
        *(Job(f"picture mirror {number}", [], memories.make_mirror, (number,)) for number in memories.SCENES),
        *(Job(f"picture clip {name}", [], memories.make_clip, (name,)) for name in memories.CLIPS),
        *(Job(f"picture loading {hero}", [], main_screen.make, (f"GUITextures/Loading/bg_loading_{hero}", hour)) for hero, hour in MAIN_SCREENS.items()),
        *(Job(f"picture main {hero}", [], main_screen.make, (f"GUITextures/BG/mainscreen_character{hero}", hour)) for hero, hour in MAIN_SCREENS.items())]
