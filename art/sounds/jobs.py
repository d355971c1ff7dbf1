"""Sound effects: one job for each line of sounds.txt."""
import tempfile
from pathlib import Path

from audio import floating, loudness, mix, sox, write_ogg
from job import ROOT, Job
from voices import Voices

HERE = Path(__file__).parent


def loop(file, result, seconds):
    """Cuts a sound to its length and lays what rings on beyond it over its beginning."""
    tail = file.with_name("tail.wav")
    sox(file, *floating(tail), "trim", seconds)
    sox("-m", "-v", 1, file, "-v", 1, tail, *floating(result), "trim", 0, seconds)


def make(folder, path, level, space, recipe):
    length, recipe = recipe[5:].split(":") if recipe.startswith("loop ") else (0, recipe)
    with tempfile.TemporaryDirectory() as work:
        voices, layers = Voices(Path(work)), []
        for text in recipe.split(";"):
            gain = start = 0
            words = []
            for word in text.split():
                if word.endswith("dB"):
                    gain = float(word[:-2])
                elif word[0] == "@":
                    start = float(word[1:])
                else:
                    words.append(word)
            raw, even = getattr(voices, words[0])(*words[1:]), voices.file()
            sox(raw, *floating(even), "norm", -14)
            layers.append((even, gain, start))
        mixed, done = voices.file(), voices.file()
        mix(mixed, layers)
        room = ["pad", 0, .2 + space / 70, "reverb", space, 55, min(100, 15 + space), 0, 0, -4] if space else []
        end = [] if length else ["reverse", "silence", 1, 0, "-62d", "fade", "h", .03, "reverse"]
        sox(mixed, *floating(done), "highpass", 35, *room, *end, "norm", -6)
        if length:
            mixed, done = done, voices.file()
            loop(mixed, done, float(length))
        write_ogg(done, folder / f"{path}.ogg", level - loudness(done))


def jobs():
    found = []
    for line in (HERE / "sounds.txt").read_text().splitlines():
        if line and line[0] not in "# ":
            path, level, space, recipe = line.split(maxsplit=3)
            found.append(Job(f"sounds/{path}", [Path(__file__), HERE / "voices.py", ROOT / "tools/asset_builder/audio.py"], make,
                             (path, float(level), float(space), recipe)))
    return found
