#!/usr/bin/python3
"""Records docs/art/listen.ogg and bosses.ogg anew, from the game as it sounds now. It needs build/playtest."""
import subprocess
import sys
import tempfile
from pathlib import Path

import numpy
import soundfile

ROOT = Path(__file__).parents[1]
RATE = 44100
IN_DUNGEON = "account level30\nenter\nears\ndungeon {}_NORMAL\nhero_undying\nauto_play on\n"
ROAD = IN_DUNGEON.format("1_4") + "until_monster_within 5 60\nhear fight 14\nuntil_result Completed 300\nhear victory 7\n"
BOSS = IN_DUNGEON + "until_boss 300\nhear boss 8\n"
EMPRESS = "account level30\nenter\nears\nraid Normal\nhero_undying\nuntil_boss 60\nhear boss 8\n"
TUNES = ("lantern_road", "evening_march", "hollow_hills", "gate_in_the_snow", "windfall_waltz", "unlit_city", "stair_by_stair", "ring_of_lanterns",
         "ten_rounds", "by_the_fire")
LORDS = ("eight_threads", "hollow_crown", "gate_comes_down", "long_shears", "last_candle")


def played(script, *names):
    """What a playtest has heard under these names."""
    with tempfile.TemporaryDirectory() as folder:
        file = Path(folder, "script.txt")
        file.write_text(script)
        subprocess.run([ROOT / "build/playtest", file, "--out", folder], check=True, stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)
        return [soundfile.read(f"{folder}/{name}.wav", always_2d=True)[0] for name in names]


def tune(name, seconds, at=9):
    """As loud as the main screen has it."""
    return .8 * soundfile.read(ROOT / f"build/resources/Music/{name}.ogg", always_2d=True, start=at * RATE, frames=round(seconds * RATE))[0]


def keep(name, parts, fade=.15):
    ramp = numpy.linspace(0, 1, round(fade * RATE))[:, None]
    for part in parts:
        part[:len(ramp)] *= ramp
        part[-len(ramp):] *= ramp[::-1]
    with tempfile.NamedTemporaryFile(suffix=".wav") as whole:
        soundfile.write(whole.name, numpy.concatenate(parts), RATE, subtype="FLOAT")
        subprocess.run(["sox", whole.name, "-c", "1", "-r", "24000", "-C", "0", ROOT / f"docs/art/{name}.ogg"], check=True)


def main():
    entrances = [played(BOSS.format(f"{number}_10"), "boss")[0] for number in range(1, 6)]
    fight, victory = played(ROAD, "fight", "victory")
    keep("listen", [fight, entrances[0].copy(), victory, *(tune(name, 3) for name in TUNES)])
    keep("bosses", [part for entrance, name in zip([*entrances, *played(EMPRESS, "boss")], (*LORDS, "vermilion_silk"))
                    for part in (entrance[:5 * RATE], tune(name, 5.5))])


if __name__ == "__main__":
    main() if len(sys.argv) == 1 else print(__doc__)
