import sparks
from job import Job


def jobs():
    return [Job("effect textures", [], sparks.make)]
