import fonts
import theme
from job import Job


def jobs():
    return [Job("theme", [], theme.make), Job("fonts", list(fonts.FILES.values()), fonts.make)]
