import banks
import cards
import fonts
import theme
from job import Job


def jobs():
    return [Job("theme", [], theme.make), Job("cards", [], cards.make), Job("piggy banks", [], banks.make), Job("fonts", list(fonts.FILES.values()), fonts.make)]
