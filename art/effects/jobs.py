import effect_table
import sparks
from job import Job


def jobs():
    return [Job("effect textures", [], sparks.make), Job("effects", [effect_table.TABLE], effect_table.make)]
