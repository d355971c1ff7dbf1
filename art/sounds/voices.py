"""The voices that recipes are made of. Each writes one layer; all pitches can be notes ("F#5") or hertz."""
import re

import numpy as np
from audio import RATE, floating, mix, render_midi, sox, times, write

NOTES = {"C": 0, "D": 2, "E": 4, "F": 5, "G": 7, "A": 9, "B": 11}


def key(note):
    letter, sharp, octave = re.fullmatch(r"([A-G])(#?)(\d)", note).groups()
    return NOTES[letter] + len(sharp) + 12 * (int(octave) + 1)


def hertz(pitch):
    return 440 * 2 ** ((key(pitch) - 69) / 12) if pitch[0].isalpha() else float(pitch)


class Voices:
    def __init__(self, folder, start=0):
        self.folder, self.count = folder, start

    def file(self):
        self.count += 1
        return self.folder / f"{self.count}.wav"

    def synth(self, *effects):
        file = self.file()
        sox("-n", "-r", 44100, "-c", 1, *floating(file), *effects)
        return file

    def sine(self, pitch, seconds, shape):
        """A pure tone; shape gives its strength at each moment from 0 to 1."""
        file, moment = self.file(), np.arange(round(seconds * RATE))
        write(file, times(-3) * np.sin(2 * np.pi * pitch / RATE * moment) * shape(moment / len(moment)))
        return file

    def noise(self, seconds, *effects, colour="whitenoise"):
        """Every call hears another stretch of the same noise, so that layers never beat against each other."""
        skip = 0.13 * (self.count % 29)
        return self.synth("synth", seconds + skip, colour, "trim", skip, "gain", -12, *effects)

    def multiply(self, a, b, *effects):
        file = self.file()
        sox("--combine", "multiply", a, b, *floating(file), *effects)
        return file

    def together(self, *layers):
        file = self.file()
        mix(file, [(f, gain - 12, start) for f, gain, start in layers])
        return file

    def struck(self, pitch, ring, partials, knock=None):
        """A struck body: partials as (ratio, level in dB, share of the ring time), each dying away by itself."""
        layers = []
        for ratio, level, share in partials:
            f, length = hertz(pitch) * ratio, max(0.02, ring * share / 0.6)
            if f < 16000:
                layers.append((self.sine(f, length, lambda moment: times(-100 * moment)), level, 0))
        if knock:
            centre, width, level = knock
            layers.append((self.noise(0.03, "bandpass", centre, f"{width}q", "norm", -3, "fade", "l", 0, 0.03, 0.03), level, 0))
        return self.together(*layers)

    # Bodies that are struck ------------------------------------------------------------------------------------

    def wood(self, pitch, ring=".12"):
        """A wooden bar: clear and short."""
        f = hertz(pitch)
        return self.struck(pitch, float(ring), [(1, 0, 1), (2.01, -22, .5), (2.76, -9, .4), (5.4, -17, .2)], (min(f * 4, 5000), .8, -9))

    def box(self, pitch, ring=".14"):
        """A hollow wooden box: a drawer, a chest, a door."""
        f = hertz(pitch)
        return self.struck(pitch, float(ring), [(1, 0, 1), (1.58, -4, .6), (2.24, -8, .5), (2.92, -11, .3), (4.3, -16, .2)], (f * 5, .6, -5))

    def bell(self, pitch, ring="1.2"):
        """A small bronze bell; the doubled partials make it shimmer."""
        return self.struck(pitch, float(ring), [(.5, -13, 1.1), (1, 0, 1), (1.002, -13, .95), (1.19, -17, .6), (2, -9, .55), (2.003, -18, .5),
                                                (2.74, -14, .3), (3.01, -17, .25), (4.1, -20, .16), (5.43, -24, .1)], (6000, 1, -24))

    def chime(self, pitch, ring="1.6"):
        """A hanging metal tube, as below a lantern in the wind."""
        return self.struck(pitch, float(ring), [(1, 0, 1), (1.002, -12, 1), (2.76, -11, .5), (2.765, -19, .45), (5.4, -20, .22), (8.93, -28, .1)], (5000, 1, -26))

    def steel(self, pitch, ring=".5"):
        """A blade that rings."""
        return self.struck(pitch, float(ring), [(1, 0, 1), (1.013, -3, .9), (1.47, -3, .8), (2.09, -2, .7), (2.11, -6, .7), (2.56, -5, .6), (3.39, -6, .45),
                                                (4.08, -8, .35), (4.11, -10, .35), (5.3, -11, .25), (6.7, -14, .18), (8.2, -17, .12)], (4500, .5, -2))

    def thud(self, pitch="90", ring=".2"):
        """Something heavy and soft meets the ground."""
        f, length = hertz(pitch), float(ring)
        body = self.synth("synth", length, "sine", f"{f * 2.1:.1f}/{f * .7:.1f}", "gain", -3, "fade", "l", .002, length, length - .002)
        dust = self.noise(length * .5, "lowpass", f * 6, "norm", -3, "fade", "l", .002, length * .5, length * .5 - .002)
        high, low, level = (f * 6, f * 2.6, -8) if f > 80 else (520, 230, -3)     # small loudspeakers play only the knock
        knock = self.synth("synth", length * .4, "sine", f"{high:.1f}/{low:.1f}", "gain", -3, "fade", "l", .002, length * .4, length * .4 - .002)
        return self.together((body, 0, 0), (dust, -9, 0), (knock, level, 0))

    # Air, paper, cloth -----------------------------------------------------------------------------------------

    def air(self, start, end, seconds, rise=".4", width=".14"):
        """Moving air: noise whose centre glides from one pitch to the other; rise is where it is loudest."""
        a, b, length, top = hertz(start), hertz(end), float(seconds), float(rise)
        grain = self.noise(length, "lowpass", max(a, b) * float(width), "lowpass", max(a, b) * float(width), "highpass", 15, "norm", -3)
        tone = self.synth("synth", length, "sine", f"{a:.1f}/{b:.1f}")
        return self.multiply(grain, tone, "norm", -3, "fade", "h", length * top, length, length * (1 - top))

    def paper(self, seconds, tone="3800"):
        """Crumpled or turned paper: a crackle of many small snaps."""
        length = float(seconds)
        snaps = self.noise(length, "lowpass", 420, "norm", -3, "compand", "0.0005,0.004", "-90,-90,-22,-90,-3,-3")
        grain = self.noise(length, "highpass", 900, "bandpass", tone, "0.5q", "norm", -3)
        return self.multiply(snaps, grain, "norm", -3, "fade", "h", min(.01, length / 6), length, length * .6)

    def cloth(self, seconds, tone="1100", flutter="14"):
        """A cape, a bag, a wing: soft noise with folds in it."""
        length = float(seconds)
        return self.noise(length, "bandpass", tone, "0.7q", "lowpass", 5000, "tremolo", flutter, 60, "norm", -3, "fade", "h", length * .25, length, length * .65,
                          colour="pinknoise")

    def gravel(self, seconds=".09", tone="1500"):
        """Small stones and dry leaves under a boot."""
        length = float(seconds)
        stones = self.noise(length, "lowpass", 260, "norm", -3, "compand", "0.0005,0.006", "-90,-90,-16,-70,-3,-3")
        grain = self.noise(length, "bandpass", tone, "0.6q", "norm", -3)
        return self.multiply(stones, grain, "norm", -3, "fade", "l", .004, length, length - .004)

    def wind(self, seconds, tone="420", gusts=".13"):
        """Evening wind. It fades over 4 seconds at both ends, so that a loop 4 seconds shorter has no seam."""
        length = float(seconds)
        return self.noise(length, "bandpass", tone, "0.9q", "lowpass", 1400, "tremolo", gusts, 55, "tremolo", float(gusts) * 2.7, 35, "norm", -3,
                          "fade", "q", 4, length, 4, colour="pinknoise")

    def cricket(self, seconds, tone="4300", chirps="2.3"):
        """One cricket, with the same fades as the wind."""
        length = float(seconds)
        return self.synth("synth", length, "sine", tone, "gain", -3, "tremolo", 31, 100, "tremolo", chirps, 100, "tremolo", .17, 70, "fade", "q", 4, length, 4)

    # Light and breath ------------------------------------------------------------------------------------------

    def glow(self, pitch, seconds, rise=".5"):
        """A light that swells: soft tones, slightly apart, with breath in them."""
        f, length, top = hertz(pitch), float(seconds), float(rise)
        swell = ["fade", "h", length * top, length, length * (1 - top)]

        def swelling(moment):
            return (1 - np.cos(np.pi * np.interp(moment, [0, top, 1], [0, 1, 0]))) / 2

        tones = [(self.sine(f * r, length, swelling), level, 0) for r, level in ((1, 0), (1.006, -3), (2.003, -12), (3.01, -19), (.5, -9))]
        breath = self.noise(length, "bandpass", f, f"{f * .05}h", "bandpass", f, f"{f * .08}h", "norm", -3, *swell)
        return self.together(*tones, (breath, -5, 0))

    def rise(self, start, end, seconds, flutter="0"):
        """A warm tone that glides, with breath in it; flutter makes it the call of something with wings."""
        length = float(seconds)
        trill = ["tremolo", flutter, 75] if float(flutter) else []
        shape = [*trill, "fade", "h", .012, length, length * .5]
        layers = [(self.synth("synth", length, "sine", f"{hertz(start) * r:.2f}/{hertz(end) * r:.2f}", "gain", -3, *shape), level, 0)
                  for r, level in ((1, 0), (1.007, -3), (2, -13), (3, -20))]
        return self.together(*layers, (self.air(start, end, seconds, ".1", ".05"), -7, 0))

    def throat(self, start, end, seconds, size="1", breath="-14"):
        """A short voice without words. Size 1 is a grown man, 1.6 a giant; breath is the level of the air in it."""
        length, size = float(seconds), float(size)
        low, high = sorted((hertz(start), hertz(end)))
        turned = ["reverse"] if hertz(start) == high else []            # sox glides this wave upwards only
        cords = self.synth("synth", length, "sawtooth", f"{low}/{high}", "gain", -6, *turned, "lowpass", "-1", 1800)
        rough = self.noise(length, "lowpass", 24, "norm", -15, "dcshift", .7)
        cords = self.multiply(cords, rough, "norm", -3)
        air = self.noise(length, "norm", -3, "lowpass", "-1", 2500)
        source = self.together((cords, 0, 0), (air, float(breath), 0))
        layers = []
        for f, width, level in ((620, 110, 0), (1080, 140, -5), (2450, 260, -15), (3300, 400, -23)):
            file = self.file()
            sox(source, *floating(file), "bandpass", f / size, f"{width / size}h", "norm", -3)
            layers.append((file, level, 0))
        mixed, file = self.together(*layers), self.file()
        sox(mixed, *floating(file), "norm", -3, "fade", "h", length * .12, length, length * .6)
        return file

    # Instruments of the sound font -----------------------------------------------------------------------------

    def play(self, program, step, *notes):
        """Notes one step apart that ring on; "D5,F#5" sound together, "-" is a rest."""
        programs = {"celesta": 8, "glocken": 9, "musicbox": 10, "vibes": 11, "marimba": 12, "tubular": 14, "dulcimer": 15, "guitar": 24, "harp": 46,
                    "strings": 48, "pizzicato": 45, "choir": 52, "brass": 61, "horn": 60, "flute": 73, "kalimba": 108, "koto": 107, "taiko": 116, "timpani": 47,
                    "tinkle": 112, "woodblock": 115, "cymbal": 119}
        held = program in ("strings", "choir", "brass", "horn", "flute")
        events, step = [], int(float(step) * 1000)
        for i, chord in enumerate(notes):
            for k in [] if chord == "-" else map(key, chord.split(",")):
                events.append((i * step, bytes((0x90, k, 96 + i * 13 % 17))))
                events.append((i * step + (int(step * .95) if held else 2500), bytes((0x80, k, 0))))
        track, now = bytes((0, 0xC0, programs[program])), 0
        for time, event in sorted(events):
            wait, now = time - now, time
            track += bytes([0x80 | wait >> 14, 0x80 | wait >> 7 & 127] if wait >> 14 else [0x80 | wait >> 7] if wait >> 7 else []) + bytes([wait & 127]) + event
        track += b"\0\xff\x2f\0"
        midi, file = self.folder / f"{self.count}.mid", self.file()
        midi.write_bytes(b"MThd\0\0\0\6\0\0\0\1" + (500).to_bytes(2, "big") + b"MTrk" + len(track).to_bytes(4, "big") + track)
        render_midi(midi, file, channels=1)
        return file
