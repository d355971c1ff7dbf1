"""Black glyphs of 512 units from game-icons.net (CC BY 3.0), fetched once into the builder's cache; what they lack is drawn here as SVG."""
import functools
import json
import os
import re
import subprocess
import tarfile
import tempfile
from pathlib import Path

PACKAGE = "@iconify-json/game-icons@1.2.4"
STORE = Path(os.environ.get("XDG_CACHE_HOME", Path.home() / ".cache")) / "lantern-road" / "glyphs-1.2.4.json"
OWN = Path(__file__).parent / "own"


def fetch():
    STORE.parent.mkdir(parents=True, exist_ok=True)
    with tempfile.TemporaryDirectory(dir=STORE.parent) as folder:
        made = subprocess.run(["npm", "pack", "--loglevel=error", PACKAGE], cwd=folder, capture_output=True, text=True)
        if made.returncode:
            raise RuntimeError(f"the glyphs cannot be fetched: {made.stderr.strip()}")
        with tarfile.open(next(Path(folder).glob("*.tgz"))) as archive:
            text = archive.extractfile("package/icons.json").read()
        glyphs = Path(folder) / "glyphs.json"
        glyphs.write_bytes(text)
        glyphs.rename(STORE)


@functools.cache
def package():
    if not STORE.exists():
        fetch()
    return json.loads(STORE.read_text())["icons"]


def outlines(name):
    """The path data of a glyph."""
    file = OWN / (name + ".svg")
    if not file.exists() and name not in package():
        raise KeyError(f"there is no glyph called {name}")
    return re.findall(r' d="([^"]+)"', file.read_text() if file.exists() else package()[name]["body"])
