"""Finds figures by their files, anywhere below this folder: NAME.rig.json, and where it has them NAME.svg, NAME.clips.json and NAME.wardrobe.json."""
import functools
import json
from pathlib import Path

HERE = Path(__file__).resolve().parent
NOT_INHERITED = ("id",)


@functools.cache
def files():
    found = {}
    for path in sorted([*HERE.rglob("*.json"), *HERE.rglob("*.svg")]):
        if found.setdefault(path.name, path) != path:
            raise SystemExit(f"two files of figures are called {path.name}")
    return found


def file(name):
    if name not in files():
        raise SystemExit(f"no file {name} below {HERE}")
    return files()[name]


def read(name):
    try:
        return json.loads(file(name).read_text())
    except json.JSONDecodeError as error:
        raise SystemExit(f"{file(name)}:{error.lineno}: {error.msg}") from None


def merged(base, own):
    """Tables are merged name by name, null takes a name away, all else is replaced."""
    if not (isinstance(base, dict) and isinstance(own, dict)):
        return own
    return {k: merged(base.get(k), own[k]) if k in own else base[k] for k in base | own if own.get(k, True) is not None}


def description(name):
    """A rig with all that it takes over from its base."""
    own = read(f"{name}.rig.json")
    base = description(own["base"]) if "base" in own else {}
    whole = merged({k: v for k, v in base.items() if k not in NOT_INHERITED}, own)
    whole["rigs"] = [*base.get("rigs", []), name]
    for kind, ending in ("clips", "clips.json"), ("drawings", "svg"):
        whole[kind] = [*base.get(kind, []), *own.get(kind, []), *[name] * (f"{name}.{ending}" in files())]
    return whole


def sources(name):
    rig = description(name)
    return [*(file(f"{r}.rig.json") for r in rig["rigs"]), *(file(f"{c}.clips.json") for c in rig["clips"]),
            *(file(f"{d}.svg") for d in rig["drawings"]), *(f for carried in rig.get("carries", {}).values() for f in sources(carried["figure"]))]


def figures():
    """The names of the rigs that have an id in the game."""
    return [name.removesuffix(".rig.json") for name in files() if name.endswith(".rig.json") and "id" in read(name)]
