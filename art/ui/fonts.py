"""The fonts of the interface, and those that lend it the letters of other scripts."""
import shutil
from pathlib import Path

FONTS = {"Title": "vollkorn/Vollkorn-Black.ttf", "Text": "lato/Lato-Heavy.ttf", "Number": "lato/Lato-Black.ttf",
         "Fallback/Letters": "noto/NotoSans-Bold.ttf", "Fallback/Signs": "noto/NotoSansCJK-Bold.ttc", "Fallback/Thai": "noto/NotoSansThai-Bold.ttf"}
FILES = {name: Path("/usr/share/fonts") / ("opentype" if file.endswith(".ttc") else "truetype") / file for name, file in FONTS.items()}


def make(folder):
    (folder / "Fonts/Fallback").mkdir(parents=True)
    for name, file in FILES.items():
        shutil.copyfile(file, folder / "Fonts" / (name + file.suffix))
