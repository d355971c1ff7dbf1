import loading
import main_screen
import title
from job import Job


def jobs():
    return [Job("picture title", [], title.make), Job("picture sign", [], title.make_sign),
            Job("picture loading", [], loading.make), Job("picture main", [], main_screen.make)]
