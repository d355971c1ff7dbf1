#!/usr/bin/python3
"""What a listener gets of each sound, from a recording that a playtest has made with "hear".

    hear.py DIR/fight               how loud each group is, and how much of each sound is left beside all else
    hear.py DIR/fight OUT.png       its groups one above the other, from 60 to 16000 Hz
    hear.py DIR/fight OUT.ogg       a small copy to listen to
"""
import re
import sys
from collections import defaultdict
from pathlib import Path

import numpy
import soundfile
from PIL import Image, ImageDraw, ImageFont

MADE = Path(__file__).parents[1] / "build" / "resources"
RATE, HOP = 44100, 1024
VOICES = re.compile(r"_(hurt|die|cry|call|growl|spawn|howl|jump|snicker|croak|snort)(?![a-z])")
GROUPS = {"effects": "#ff9a4c", "voices": "#ffd36b", "interface": "#7fd08a", "music": "#7fa8ff", "ambience": "#b79cf0"}
GAINS = {1: 1.13, 2: 1.9}       # of the mixer, for sounds of one and two channels
DELAY = 44                      # samples by which its limiter looks ahead


def group_of(path):
    if "Music/" in path:
        return "music"
    if "/Ambience/" in path:
        return "ambience"
    return "interface" if path.startswith("SoundLocal/") else "voices" if VOICES.search(path) else "effects"


class Sound:
    """A sound from its beginning to its end, as the mixer laid it into the recording."""

    def __init__(self, path, start, into, changes, end):
        self.path, self.start = path, round(start * RATE) + DELAY
        clip = soundfile.read(MADE / f"{path}.ogg", always_2d=True)[0]
        loops, moments = group_of(path) in ("music", "ambience") or "text_run" in path, numpy.arange(round((end - start) * RATE)) / RATE
        times, volumes, speeds = (numpy.array(column) for column in zip(*changes))
        at = (into + moments * speeds[0]) * RATE
        if loops:
            at %= len(clip)
        at = at[at < len(clip) - 1]
        volume = numpy.interp(moments[:len(at)], times - start, volumes) * GAINS[clip.shape[1]]
        whole, part = at.astype(int), (at % 1)[:, None]
        after = (whole + 1) % len(clip)
        self.samples = (clip[whole] * (1 - part) + clip[after] * part) * volume[:, None] * numpy.ones((1, 2))


def sounds_of(notes, length):
    """The sounds of a recording's notes. Equal ones that begin together are heard once."""
    playing, found, begun = {}, [], {}

    def finish(number, end):
        path, start, into, changes = playing.pop(number)
        if end > start and begun.get(path, -1) + .06 <= start or group_of(path) == "music":
            begun[path] = start
            found.append(Sound(path, start, into, changes, end))

    for line in notes.splitlines():
        moment, number, into, path, *values = line.split()
        moment, into = float(moment), float(into)
        if number in playing and playing[number][0] != path:
            finish(number, moment)
        if path != "-":
            playing.setdefault(number, (path, moment, into, []))[3].append((moment, *map(float, values)))
    for number in list(playing):
        finish(number, length)
    return found


def weighted(samples):
    """As ears weigh low and high pitches (ITU-R BS.1770)."""
    bent = numpy.fft.rfft(samples, axis=0)
    z = numpy.exp(-2j * numpy.pi * numpy.arange(len(bent)) / len(samples))
    for b, a in (((1.5308, -2.6510, 1.1691), (1, -1.6636, .7125)), ((1, -2, 1), (1, -1.9892, .98919))):
        bent *= (numpy.polyval(b[::-1], z) / numpy.polyval(a[::-1], z))[:, None]
    return numpy.fft.irfft(bent, len(samples), axis=0)


def level(samples, window=.1):
    """dB for each stretch."""
    step = round(window * RATE)
    power = (weighted(samples) ** 2).sum(1)
    power = power[:len(power) // step * step].reshape(-1, step).mean(1) if len(power) > step else numpy.array([power.sum() / step])
    return -.7 + 10 * numpy.log10(power + 1e-9)


def mean(levels):
    return 10 * numpy.log10((10 ** (levels / 10)).mean())


def spectrum(samples):
    """Power at each moment and pitch."""
    padded = numpy.pad(samples.mean(1), (0, 2 * HOP + -len(samples) % HOP))
    frames = numpy.lib.stride_tricks.sliding_window_view(padded, 2 * HOP)[::HOP]
    return abs(numpy.fft.rfft(frames * numpy.hanning(2 * HOP), axis=1)) ** 2


EDGES = 229 * (10 ** (numpy.linspace(2, 38, 37) / 21.4) - 1)     # of the bands that the ear hears by


def bands(samples):
    power = spectrum(samples)
    edges = (EDGES / RATE * 2 * HOP).astype(int)
    edges[1:] = numpy.maximum(edges[1:], edges[:-1] + 1)
    return numpy.add.reduceat(power, edges, axis=1)[:, :-1] + 1e-4


def left(sound, everything):
    """How much of a sound's loudest moment stands out from the rest: 0 nothing, .5 as loud as all else together, 1 all."""
    alone = bands(sound.samples)
    rest = bands(everything[sound.start:sound.start + len(sound.samples)] - sound.samples)
    loudness = alone ** .23
    moment = loudness.sum(1).argmax()
    return numpy.average(alone[moment] / (alone[moment] + rest[moment]), weights=loudness[moment])


def fight(sounds, count, pause=2):
    """Which tenths of a second lie between blows that follow each other soon. The hero's way to the next foes is none of it."""
    found, blows = numpy.zeros(count, bool), sorted(10 * sound.start / RATE for sound in sounds if group_of(sound.path) in ("effects", "voices") and "_step" not in sound.path)
    for blow, following in zip(blows, blows[1:]):
        if following - blow < 10 * pause:
            found[int(blow):int(following) + 1] = True
    return found


def main(name, out=None):
    heard, rate = soundfile.read(f"{name}.wav", always_2d=True)
    if out and out.endswith(".ogg"):
        return soundfile.write(out, heard, rate, format="OGG", subtype="VORBIS")
    sounds = sounds_of(Path(f"{name}.txt").read_text(), len(heard) / rate)
    groups = {group: numpy.zeros_like(heard) for group in GROUPS}
    for sound in sounds:
        sound.samples = sound.samples[:len(heard) - sound.start]
        groups[group_of(sound.path)][sound.start:sound.start + len(sound.samples)] += sound.samples
    if out:
        return picture(groups).save(out)

    everything = sum(groups.values())
    print(f"{Path(name).name}: {mean(level(heard)):.1f} LUFS, {len(heard) / rate:.0f} s")
    levels = {group: level(samples) for group, samples in groups.items()}
    for group, values in levels.items():
        if values.max() > -70:
            print(f"  {group:10}{mean(values):6.1f} LUFS   loudest {values.max():6.1f}")
    front, back = (numpy.logaddexp.reduce([levels[group] * .2303 for group in names]) for names in (("effects", "voices", "interface"), ("music", "ambience")))
    fought = fight(sounds, len(front))
    print(f"  effects louder than music and ambience {100 * (front > back).mean():.0f} % of the time"
          + (f", {100 * (front > back)[fought].mean():.0f} % of the {fought.mean() * len(heard) / rate:.0f} s in which blows fall" if fought.any() else ""))

    found = defaultdict(list)
    for sound in sounds:
        if len(sound.samples) > HOP and group_of(sound.path) not in ("music", "ambience"):
            found[re.sub(r"[-_]\d+$", "", sound.path)].append(sound)
    print(f"\n  {'sound':36}{'a minute':>9}{'kinds':>7}{'LUFS':>8}{'left':>7}")
    for path, same in sorted(found.items(), key=lambda one: -len(one[1])):
        loudest = numpy.mean([level(sound.samples).max() for sound in same])
        print(f"  {path.split('/')[-1]:36}{60 * len(same) * rate / len(heard):9.0f}{len({sound.path for sound in same}):7}"
              f"{loudest:8.1f}{numpy.mean([left(sound, everything) for sound in same]):7.2f}")


def picture(groups, width=1280, height=150):
    """A spectrogram for each group in its colour."""
    shown, font = Image.new("RGB", (width, height * len(groups)), "#14121f"), ImageFont.truetype("/usr/share/fonts/truetype/lato/Lato-Bold.ttf", 15)
    for row, (group, samples) in enumerate(groups.items()):
        power = spectrum(samples)
        pitches = (60 * (16000 / 60) ** numpy.linspace(1, 0, height - 4) / RATE * 2 * HOP).astype(int)
        loud = numpy.clip(10 * numpy.log10(power[:, pitches].T + 1e-6) / 60 + .35, 0, 1)
        colour = numpy.array([int(GROUPS[group][i:i + 2], 16) for i in (1, 3, 5)])
        strip = Image.fromarray((loud[:, :, None] * colour).astype("uint8")).resize((width, height - 4))
        shown.paste(strip, (0, row * height))
        ImageDraw.Draw(shown).text((8, row * height + 4), group, "#fff1d6", font)
    return shown


if __name__ == "__main__":
    main(*sys.argv[1:]) if len(sys.argv) in (2, 3) else print(__doc__)
