"""Sound tools shared by art/sounds and art/music: sox, the sound font, loudness and the final files."""
import subprocess
from pathlib import Path

import numpy as np
import soundfile

RATE = 44100
SOUND_FONT = Path("/usr/share/sounds/sf2/TimGM6mb.sf2")


def run(*command):
    done = subprocess.run([str(part) for part in command], capture_output=True, text=True)
    if done.returncode:
        raise RuntimeError(f"{' '.join(map(str, command))}\n{done.stderr.strip()}")
    return done.stdout + done.stderr


def sox(*arguments):
    return run("sox", "-R", "-V1", *arguments)


def floating(file):
    """The format of all files on the way: 32-bit float."""
    return ["-e", "floating-point", "-b", "32", file]


def read(file):
    return soundfile.read(file, always_2d=True)[0]


def write(file, samples):
    soundfile.write(file, samples, RATE, "FLOAT")


def times(decibels):
    return 10 ** (decibels / 20)


def mix(result, layers):
    """Adds (file, gain in dB, start in seconds) together."""
    sounds = [(read(file) * times(gain), round(start * RATE)) for file, gain, start in layers]
    mixed = np.zeros((max(start + len(sound) for sound, start in sounds), sounds[0][0].shape[1]))
    for sound, start in sounds:
        mixed[start:start + len(sound)] += sound
    write(result, mixed)


def render_midi(midi, result, gain=0.5, channels=2):
    """Plays a MIDI file with the sound font, without the synthesizer's own room."""
    plain = result.with_suffix(".raw.wav")
    run("fluidsynth", "-q", "-n", "-i", "-R", "0", "-C", "0", "-r", RATE, "-g", gain, "-O", "float", "-T", "wav", "-F", plain, SOUND_FONT, midi)
    sox(plain, "-c", channels, *floating(result))


def loudness(file, window=0.1):
    """The loudest moment in dB, weighted roughly as ears do. What is shorter than the window counts for less."""
    weighted = file.with_suffix(".weighted.wav")
    sox(file, *floating(weighted), "remix", "-", "highpass", 90, "treble", "+4", 1800)
    length = round(window * RATE)
    energy = np.cumsum(np.pad(read(weighted)[:, 0] ** 2, (length, 0)))
    return 10 * np.log10((energy[length:] - energy[:-length]).max() / length)


def peak(file):
    return 20 * np.log10(abs(read(file)).max())


def write_ogg(file, result, gain, quality=4, channels=1):
    """Writes the game's file, with peaks held below -1 dB."""
    result.parent.mkdir(parents=True, exist_ok=True)
    over = peak(file) + gain + 1.5
    limited = ["gain", gain - over, "gain", "-l", over] if over > 0 else ["gain", gain]
    sox(file, "-c", channels, "-r", RATE, "-C", quality, result, *limited)
