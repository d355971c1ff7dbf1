#!/usr/bin/python3
"""Whether a player can tell by ear who comes and who dies.

    alike.py [RESOURCES]    the voices that are most alike of any two who meet in a stage; it fails if they could be mistaken
"""
import itertools
import json
import re
import sys
from functools import cache
from pathlib import Path

import hear
import numpy
import soundfile

EVENTS = {"Spawn": "coming", "Die": "dying"}
SECONDS = .6
LEAST = .45                     # two variants of one sound are about .4 apart


def stages(made):
    """The monsters of each stage, as "group_sub"."""
    for file in made.glob("MapConfig/*/Dungeon/*.json"):
        for stage in json.loads(file.read_text())["components"]["DungeonConfigInspector"]["stages"]:
            yield {match[1] for match in re.finditer(r'"monsterId": "(\d+_\d+)_\d+"', json.dumps(stage))}


@cache
def sounds(made, monster, event):
    group, sub = monster.split("_")
    file = made / f"Characters/Group_{group}/{sub}/{monster}_Prefab.template.json"
    configs = json.loads(file.read_text())["components"]["SoundEffectFollowCharacterState"]["soundEffectConfigs"]
    found = {config["soundClipPath"] for config in configs if config["stateName"] == event}
    return frozenset(path for name in found for path in variants(name))


def variants(name):
    many = re.fullmatch(r"(.*)\*(\d+)", name)
    return [f"{many[1]}{i + 1}" for i in range(int(many[2]))] if many else [name]


@cache
def shape(made, path):
    """How loud each pitch is at each moment, as if all sounds were equally loud."""
    samples, rate = soundfile.read(made / f"{path}.ogg", always_2d=True)
    begin = numpy.argmax(abs(samples).max(1) > .05 * abs(samples).max())
    samples = samples[begin:begin + round(SECONDS * rate)]
    samples = numpy.pad(samples, ((0, round(SECONDS * rate) - len(samples)), (0, 0)))
    loudness = hear.bands(samples) ** .23
    return loudness / numpy.linalg.norm(loudness)


def apart(made, some, others):
    return numpy.mean([numpy.linalg.norm(shape(made, a) - shape(made, b)) for a in some for b in others])


def main(made):
    pairs = {pair for stage in stages(made) for pair in itertools.combinations(sorted(stage), 2)}
    found = set()
    for (one, other), event in itertools.product(pairs, EVENTS):
        voices = sounds(made, one, event), sounds(made, other, event)
        if all(voices) and voices[0] != voices[1]:
            found.add((apart(made, *voices), EVENTS[event], *(min(voice).split("/")[-1] for voice in voices)))
    for distance, event, one, other in sorted(found)[:10]:
        print(f"{distance:5.2f}  {event:7} {one:22} {other}")
    return bool(min(found)[0] < LEAST)


if __name__ == "__main__":
    sys.exit(main(Path(sys.argv[1]) if len(sys.argv) > 1 else hear.MADE))
