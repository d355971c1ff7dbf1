"""Sound effects and ambiences: one job for each line of the tables in this folder."""
import re
import tempfile
from pathlib import Path

from audio import floating, loudness, mix, peak, sox, write_ogg
from job import ROOT, Job
from voices import Voices

HERE = Path(__file__).parent


def layer(voices, text, side):
    """One layer of a recipe as (file, gain, start)."""
    gain = start = 0
    words = []
    for word in text.split():
        if word.endswith("dB"):
            gain += float(word[:-2])
        elif word[0] == "@":
            start = float(word[1:])
        elif word in ("left", "right"):
            gain -= 0 if word == side else 10
        else:
            words.append(word)
    file = getattr(voices, words[0])(*words[1:])
    return file, gain - 14 - peak(file), start


def cook(folder, layers, space, length, side="left"):
    voices = Voices(folder, 17 if side == "right" else 0)
    mixed, done = voices.file(), voices.file()
    mix(mixed, [layer(voices, text, side) for text in layers])
    room = ["pad", 0, .2 + space / 70, "reverb", space, 55, min(100, 15 + space), 0, 0, -4] if space else []
    end = [] if length else ["reverse", "silence", 1, 0, "-62d", "fade", "h", .03, "reverse"]
    sox(mixed, *floating(done), "highpass", 35, *room, *end)
    if length:                          # what rings on beyond the end is laid over the beginning
        tail, mixed, done = voices.file(), done, voices.file()
        sox(mixed, *floating(tail), "trim", length)
        sox("-m", "-v", 1, mixed, "-v", 1, tail, *floating(done), "trim", 0, length)
    return done


def make(folder, path, level, space, recipe):
    wide, length, layers = re.fullmatch(r"(wide )?(?:loop ([\d.]+): )?(.*)", recipe).groups()
    layers, length = layers.split(";"), float(length or 0)
    with tempfile.TemporaryDirectory() as work:
        work = Path(work)
        if wide:
            sides = []
            for side in ("left", "right"):
                (work / side).mkdir()
                sides.append(cook(work / side, layers, space, length, side))
            done = work / "wide.wav"
            sox("-M", *sides, *floating(done))
        else:
            done = cook(work, layers, space, length)
        write_ogg(done, folder / f"{path}.ogg", level - loudness(done, min(3, length) or .1), channels=2 if wide else 1, quality=1 if wide else 4)


def jobs():
    found = []
    for line in (line for table in sorted(HERE.glob("*.txt")) for line in table.read_text().splitlines()):
        if line and line[0] not in "# ":
            path, level, space, recipe = line.split(maxsplit=3)
            found.append(Job(f"sounds/{path}", [Path(__file__), HERE / "voices.py", ROOT / "tools/asset_builder/audio.py"], make,
                             (path, float(level), float(space), recipe)))
    return found
