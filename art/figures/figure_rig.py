"""Moves a figure's joints: a rig and its clips give every bone's place at any time.

Lengths are drawing units with y downwards, the ground at 0; angles turn clockwise, as in the drawings.
"""
import cmath
import functools
import math

from figure_art import Drawing
from figure_clips import clips_of, sample, step
from figure_files import description

SINK = 3                    # how far a body may lie in the road


def turned(a):
    return math.remainder(a, math.tau)


class Rig:
    def __init__(self, name):
        self.name, self.data = name, description(name)
        self.size = self.data.get("size", 1)
        self.drawing = Drawing(self.data["drawings"], self.data.get("colours", {}))
        self.bones = self.drawn_bones()
        self.stance, self.clips = clips_of(self.data)
        self.place, self.settling = functools.cache(self._place), functools.cache(self._settling)
        self.reach = {}                     # bone: the limb of two bones that reaches for something, itself or its lower half
        for b in self.bones.values():
            if "reach" in b:
                self.reach[b["name"]] = self.reach[b["reach"]["lower"]] = b

    def shipped(self):
        """The names of the clips that the game gets."""
        return list(dict.fromkeys([*self.data.get("only", self.clips), *self.data.get("also", {})]))

    def drawn_bones(self):
        """A bone stands where its limb is drawn, unless the rig says where. One whose limb isn't drawn is left out, with all on it."""
        bones = {}
        for name, b in self.data["bones"].items():
            limb = b.get("art", b.get("end"))
            if (limb and limb not in self.drawing.limbs) or ("parent" in b and b["parent"] not in bones):
                continue
            b = bones[name] = b | {"name": name}
            if "at" not in b:
                at = complex(*self.drawing.point(limb, "pivot" if "art" in b else "end"))
                at += complex(*self.data["shifts"][b["shift"]]) if "shift" in b else 0
                b["at"] = at.real, at.imag
            if "art" in b and (ankle := self.drawing.point(limb, "joint")):
                b["joint"] = tuple(a - p for a, p in zip(ankle, self.drawing.pivot(limb)))
        return {name: b for name, b in bones.items() if "under" not in b or b["under"] in bones}

    def value(self, clip, bone, channel, t, rest=0.0):
        """A channel of a clip, within what this body can do and with its own stance added."""
        c = self.clips[clip]
        if "cycle" in c:
            a, b, times = c["cycle"]
            t = t if t < a else a + (t - a) % (b - a) if t < a + (b - a) * times else t - (b - a) * (times - 1)
        keys = c["bones"].get(bone, c["bones"].get(self.bones[bone].get("as"), {}))
        if "as" in keys:                    # the other leg, half a step later
            t, keys = (t + keys["shift"]) % c["frames"], c["bones"][keys["as"]]
        found = sample(keys[channel], t, c["frames"] if c.get("loop") else 0) if channel in keys else self.stance.get(bone, {}).get(channel, rest)
        if "step" in keys:
            found += step(c, keys["step"], t).get(channel, 0)
        low, high = self.data.get("limit", {}).get(bone, {}).get(channel, (-math.inf, math.inf))
        return max(low, min(high, found)) + self.data.get("pose", {}).get(bone, {}).get(channel, 0) + self.pulse(c, bone, channel, t)

    def pulse(self, clip, bone, channel, t):
        """What flickers or sways by itself does so a whole number of times in every clip."""
        size, frames = self.bones[bone].get("pulse", {}).get(channel, (0, 1))
        return size * math.sin(math.tau * t / clip["frames"] * max(1, round(clip["frames"] / frames)))

    def whole(self, clip, channel, t):
        """The "fade" or "grow" of the whole figure."""
        return sample(self.clips[clip].get(channel, [[0, 1]]), t)

    def joint(self, clip, b, t, settled=True):
        """Where a bone starts, and its parent's angle."""
        offset = complex(self.value(clip, b["name"], "x", t), self.value(clip, b["name"], "y", t))
        lowered = 1j * self.settling(clip, t) if settled and b["name"] == self.carrier(clip) else 0
        if "parent" not in b:
            roll = math.radians(self.value(clip, b["name"], "roll", t))
            middle = complex(*self.bones[self.data["trunk"]]["at"]) if roll else 0
            return complex(*b["at"]) + offset + lowered + middle * (1 - cmath.rect(1, roll)), roll
        place, angle = self.place(clip, b["parent"], t) if settled else self.unsettled(clip, self.bones[b["parent"]], t)
        return place + lowered + (complex(*b["at"]) - complex(*self.bones[b["parent"]]["at"]) + offset) * cmath.rect(1, angle), angle

    def own_angle(self, clip, b, t, parent):
        roll = math.radians(self.value(clip, "root", "roll", t))
        return roll + (parent - roll) * b.get("inherit", 1) + math.radians(self.value(clip, b["name"], "r", t))

    def unsettled(self, clip, b, t):
        place, angle = self.joint(clip, b, t, settled=False)
        return place, self.own_angle(clip, b, t, angle)

    def carrier(self, clip):
        """What goes down to the ground: the trunk between its legs, or the whole figure when it tumbles."""
        return "root" if "drop" in self.clips[clip]["bones"].get("root", {}) else self.data.get("trunk")

    def lowest(self, clip, b, t, place, angle):
        points = self.drawing.outline(b["art"])
        sx, sy = (self.value(clip, b["name"], channel, t, 1) for channel in ("sx", "sy"))
        return place.imag + (points.real * sx * math.sin(angle) + points.imag * sy * math.cos(angle)).max()

    def _settling(self, clip, t):
        """Solid parts stay out of the ground, and the channel "drop" lays them on it, whatever their shape."""
        gaps = [SINK - self.lowest(clip, b, t, *self.unsettled(clip, b, t)) for b in self.bones.values() if b.get("solid")]
        gap = min(gaps, default=0)
        return gap if gap < 0 else gap * self.value(clip, self.carrier(clip), "drop", t)

    def lifted(self, clip, b, t, place, angle):
        """A loose part is bent aside by the ground."""
        side = math.copysign(math.radians(2), -(self.drawing.outline(b["art"]).mean() * cmath.rect(1, angle)).real)
        tries = (angle + side * i for i in range(50))
        return min(tries, key=lambda a: max(SINK * 2, self.lowest(clip, b, t, place, a)))

    def _place(self, clip, bone, t):
        """(joint, angle) of a bone."""
        c = self.clips[clip]
        t = t % c["frames"] if c.get("loop") else max(0, t)
        if bone in self.reach:
            return self.reaching(clip, self.reach[bone], t, bone)
        b = self.bones[bone]
        place, angle = self.joint(clip, b, t)
        angle = self.own_angle(clip, b, t, angle)
        if "drag" in b:
            angle += self.trailing(clip, b, t)
            if self.lowest(clip, b, t, place, angle) > SINK * 2:
                angle = self.lifted(clip, b, t, place, angle)
        if "floor" in b and self.value(clip, bone, "floor", t, 1):
            length, gap = b["floor"]
            lowest = math.acos(max(-1, min(1, (place.imag + gap) / length)))
            if abs(turned(angle)) > lowest:
                angle += math.copysign(lowest, turned(angle)) - turned(angle)
        if "under" in b and "floor" not in b:           # feet and hands stay out of the ground
            lowest = self.lowest(clip, b, t, place, angle) if "art" in b else place.imag + b.get("thick", 0)
            place -= 1j * max(0, lowest - SINK)
        if "hold" in b and b["hold"][0] in self.bones:
            k = self.value(clip, bone, "hold", t, 1)
            held, by = self.place(clip, b["hold"][0], t)
            place += (held + complex(*b["hold"][1]) * cmath.rect(1, by) - place) * k
            angle += (by - angle) * k
        return place, angle

    def reaching(self, clip, upper, t, bone):
        """Two bones that bend so that the lower one meets a foot or hand."""
        lower, end = self.bones[upper["reach"]["lower"]], self.bones[upper["reach"]["to"]]
        grip = complex(*end.get("joint", (0, 0)))
        start, _ = self.joint(clip, upper, t)
        goal, turn = self.place(clip, end["name"], t)
        goal += grip * cmath.rect(1, turn)
        first, second = complex(*lower["at"]) - complex(*upper["at"]), complex(*end["at"]) + grip - complex(*lower["at"])
        a, b, far = abs(first), abs(second), abs(goal - start) or 1e-6
        give = max(0, min(upper.get("give", 0), far - (a + b) * .94))     # a shoulder goes with its hand before the arm is pulled straight
        start += (goal - start) / far * give
        far -= give
        stretch = max(1, far / (a + b) / .998)
        a, b = a * stretch, b * stretch
        bend = upper["reach"]["bend"] * math.acos(max(-1, min(1, (a * a + far * far - b * b) / (2 * a * far))))
        along = (goal - start) / far * cmath.rect(1, bend)
        if bone == upper["name"]:
            turn = cmath.phase(along / first)
            return start, turn - math.tau * (turn > 2.1)
        knee = start + along * a
        return knee, cmath.phase((goal - knee) / second)

    def trailing(self, clip, b, t):
        """Loose things hang behind the way their joint went, swing past and settle."""
        tip, swing, c = complex(*b["tip"]), 0, self.clips[clip]
        flight = c.get("moving", {"x": c.get("speed", 0)})
        for j in range(18):
            x, y = (sample(keys, t - j) if isinstance(keys, list) else keys for keys in (flight.get("x", 0), flight.get("y", 0)))
            moved = self.joint(clip, b, t - j)[0] - self.joint(clip, b, t - j - 1)[0] + complex(x, y) / 30
            swing -= (tip.conjugate() * moved).imag / abs(tip) * math.exp(-j / 5) * math.sin(j * .45 + .25) * .75
        return math.radians(max(-70, min(70, swing * b["drag"])))

    def look(self, clip, bone, t):
        """Scales, opacity and order of a bone."""
        b = self.bones[bone]
        if "follows" in b:                  # lies on another bone, and shares its stretch and order
            sx, sy, seen, _ = self.look(clip, b["follows"], t)
            return (sx * self.value(clip, bone, "sx", t, 1), sy * self.value(clip, bone, "sy", t, 1),
                    seen * self.value(clip, bone, "o", t, b.get("o", 1)), b["z"] + self.value(clip, b["follows"], "z", t))
        grown, seen = (1, 1) if b.get("apart") else (self.whole(clip, "grow", t), self.whole(clip, "fade", t))
        return (self.value(clip, bone, "sx", t, 1) * grown, self.value(clip, bone, "sy", t, 1) * grown,
                max(0, min(1, self.value(clip, bone, "o", t, b.get("o", 1)))) * seen, b.get("z", 0) + self.value(clip, bone, "z", t))
