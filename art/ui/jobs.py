"""The interface's theme and its fonts."""
import shutil
from pathlib import Path

import theme
from job import Job
from textures import write_atlas

FONTS = {"Title": "/usr/share/fonts/truetype/vollkorn/Vollkorn-Black.ttf", "Text": "/usr/share/fonts/truetype/lato/Lato-Heavy.ttf",
         "Number": "/usr/share/fonts/truetype/lato/Lato-Black.ttf"}


def make_theme(folder):
    write_atlas(folder, "Atlases/Theme", [piece.sprite() for piece in theme.pieces()], theme.SCALE)


def copy_fonts(folder):
    (folder / "Fonts").mkdir()
    for name, file in FONTS.items():
        shutil.copyfile(file, folder / "Fonts" / (name + ".ttf"))


def jobs():
    return [Job("theme", [], make_theme), Job("fonts", [Path(file) for file in FONTS.values()], copy_fonts)]
