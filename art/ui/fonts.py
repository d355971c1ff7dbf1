"""The fonts of the interface; the engine finds other scripts' letters by itself."""
import shutil
from pathlib import Path

FONTS = {"Title": "vollkorn/Vollkorn-Black.ttf", "Text": "lato/Lato-Heavy.ttf", "Number": "lato/Lato-Black.ttf"}
FILES = {name: Path("/usr/share/fonts/truetype") / file for name, file in FONTS.items()}


def make(folder):
    (folder / "Fonts").mkdir()
    for name, file in FILES.items():
        shutil.copyfile(file, folder / "Fonts" / (name + ".ttf"))
