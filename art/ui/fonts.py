"""The fonts of the interface, and those that lend it the letters of other scripts."""
import shutil
import subprocess
from pathlib import Path

FONTS = {"Title": "vollkorn/Vollkorn-Black.ttf", "Text": "lato/Lato-Heavy.ttf", "Number": "lato/Lato-Black.ttf",
         "Fallback/Letters": "noto/NotoSans-Bold.ttf", "Fallback/Signs": "noto/NotoSansCJK-Bold.ttc",
         "Fallback/Thai": "noto/NotoSansThai-Bold.ttf"}
FILES = {name: Path("/usr/share/fonts") / ("opentype" if file.endswith(".ttc") else "truetype") / file for name, file in FONTS.items()}


def make(folder):
    (folder / "Fonts/Fallback").mkdir(parents=True)
    for name, file in FILES.items():
        if file.suffix == ".ttc":
            keep_one_face(file, folder / "Fonts" / (name + ".otf"))
        else:
            shutil.copyfile(file, folder / "Fonts" / (name + file.suffix))


def keep_one_face(file, result):
    """All its characters as simplified Chinese writes them. A language that writes them in its own way needs its face too."""
    chinese = 2
    subprocess.run(["hb-subset", f"--face-index={chinese}", "--unicodes=*", "--layout-features-=locl,vert,vrt2,valt,vkrn",
                    "--drop-tables+=vhea,vmtx,VORG,BASE", f"--output-file={result}", file], check=True)
