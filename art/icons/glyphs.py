#!/usr/bin/env python3
"""Black glyphs of 512 units from game-icons.net (CC BY 3.0); what they lack is drawn here as SVG.

Those in use are kept in glyphs.json, so that a build needs no network. After naming new ones run this file, which fetches the whole collection with npm.
"""
import functools
import json
import re
import subprocess
import sys
import tarfile
import tempfile
from pathlib import Path

PACKAGE = "@iconify-json/game-icons@1.2.4"
HERE = Path(__file__).parent
OWN, KEPT = HERE / "own", HERE / "glyphs.json"


def collection():
    with tempfile.TemporaryDirectory() as folder:
        subprocess.run(["npm", "pack", "--loglevel=error", PACKAGE], cwd=folder, check=True)
        with tarfile.open(next(Path(folder).glob("*.tgz"))) as archive:
            return json.load(archive.extractfile("package/icons.json"))["icons"]


@functools.cache
def kept():
    return json.loads(KEPT.read_text())


def outlines(name):
    """The path data of a glyph."""
    file = OWN / (name + ".svg")
    if file.exists():
        return re.findall(r' d="([^"]+)"', file.read_text())
    if name not in kept():
        raise KeyError(f"there is no glyph called {name}; if game-icons.net has it, run art/icons/glyphs.py")
    return kept()[name]


def keep():
    art = [*HERE.parent.glob("*/*.txt"), *HERE.parent.glob("*/*.py")]
    words = {word for file in art for word in re.findall(r"[a-z0-9]+(?:-[a-z0-9]+)*", file.read_text())}
    found = {name: re.findall(r' d="([^"]+)"', glyph["body"]) for name, glyph in sorted(collection().items()) if name in words}
    KEPT.write_text("{\n" + ",\n".join(f"{json.dumps(name)}: {json.dumps(paths)}" for name, paths in found.items()) + "\n}\n")


if __name__ == "__main__":
    keep() if len(sys.argv) == 1 else print(__doc__)
