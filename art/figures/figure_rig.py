"""Moves a figure's joints: a rig and its clips give every bone's place at any time.

Lengths are drawing units with y downwards, the ground at 0; angles turn clockwise, as in the drawings.
"""
import cmath
import functools
import json
import math
from pathlib import Path

HERE = Path(__file__).resolve().parent
EASINGS = {
    "lin": lambda u: u, "in": lambda u: u * u, "out": lambda u: 1 - (1 - u) ** 2, "io": lambda u: u * u * (3 - 2 * u),
    "back": lambda u: 1 + 2.7 * (u - 1) ** 3 + 1.7 * (u - 1) ** 2, "hold": lambda u: float(u >= 1),
}


def sample(keys, t, loop=0):
    """keys are [frame, value, easing?]; without an easing the curve is smooth and rests only where the value turns."""
    if loop:
        keys = [k for k in keys if k[0] < loop]
        keys = [[k[0] + n * loop, *k[1:]] for n in (-2, -1, 0, 1, 2) for k in keys]
    if t <= keys[0][0]:
        return keys[0][1]
    for i, (a, b) in enumerate(zip(keys, keys[1:])):
        if t >= b[0]:
            continue
        h = b[0] - a[0]
        u = (t - a[0]) / h
        if len(b) > 2:
            return a[1] + (b[1] - a[1]) * EASINGS[b[2]](u)

        def slope(j):
            return (keys[j + 1][1] - keys[j][1]) / (keys[j + 1][0] - keys[j][0]) if 0 <= j < len(keys) - 1 else 0

        def tangent(p, q):
            return 2 * p * q / (p + q) * h if p * q > 0 else 0

        return (a[1] * (1 + 2 * u) * (1 - u) ** 2 + b[1] * u * u * (3 - 2 * u)
                + tangent(slope(i - 1), slope(i)) * u * (1 - u) ** 2 - tangent(slope(i), slope(i + 1)) * u * u * (1 - u))
    return keys[-1][1]


def turned(a):
    return math.remainder(a, math.tau)


def sources(name):
    """The files that describe a figure's movement."""
    rig = HERE / f"{name}.rig.json"
    return [rig, *(HERE / f"{c}.clips.json" for c in json.loads(rig.read_text())["clips"])]


class Rig:
    def __init__(self, name):
        rig, *clips = (json.loads(path.read_text()) for path in sources(name))
        self.name, self.data = name, rig
        self.size = rig.get("size", 1)
        self.bones = {b["name"]: b for b in rig["bones"]}
        self.stance, self.clips = {}, {}
        for part in clips:
            self.stance |= part.pop("stance", {})
            self.clips |= part
        for clip, of in rig.get("also", {}).items():
            self.clips[clip] = self.clips[of]
        if "only" in rig:
            self.clips = {c: self.clips[c] for c in rig["only"]}
        for c in {id(c): c for c in self.clips.values()}.values():
            self.lengthen(c)
        self.place = functools.cache(self._place)
        self.reach = {}                     # bone: the limb of two bones that reaches for something, itself or its lower half
        for b in rig["bones"]:
            if "reach" in b:
                self.reach[b["name"]] = self.reach[b["reach"]["lower"]] = b

    @staticmethod
    def lengthen(c):
        """Spells out a clip's cycle [from, to, times] in its length and in the frames at which the body turns round."""
        turns = c.setdefault("turns", [])
        if "cycle" in c:
            a, b, times = c["cycle"]
            more = (b - a) * (times - 1)
            c["frames"] += more
            c["turns"] = ([f for f in turns if f <= a] + [f + (b - a) * k for k in range(times) for f in turns if a < f <= b]
                          + [f + more for f in turns if f > b])

    def value(self, clip, bone, channel, t, rest=0.0):
        """A channel of a clip, within what this body can do and with its own stance added."""
        c = self.clips[clip]
        if "cycle" in c:
            a, b, times = c["cycle"]
            t = t if t < a else a + (t - a) % (b - a) if t < a + (b - a) * times else t - (b - a) * (times - 1)
        keys = c["bones"].get(bone, {})
        if "as" in keys:                    # the other leg, half a step later
            t, keys = (t + keys["shift"]) % c["frames"], c["bones"][keys["as"]]
        keys = keys.get(channel)
        found = sample(keys, t, c["frames"] if c.get("loop") else 0) if keys else self.stance.get(bone, {}).get(channel, rest)
        low, high = self.data.get("limit", {}).get(bone, {}).get(channel, (-math.inf, math.inf))
        return max(low, min(high, found)) + self.data.get("pose", {}).get(bone, {}).get(channel, 0)

    def joint(self, clip, b, t):
        """Where a bone starts, and its parent's angle."""
        offset = complex(self.value(clip, b["name"], "x", t), self.value(clip, b["name"], "y", t))
        if not b.get("parent"):
            return complex(*b["at"]) + offset, 0.0
        place, angle = self.place(clip, b["parent"], t)
        return place + (complex(*b["at"]) - complex(*self.bones[b["parent"]]["at"]) + offset) * cmath.rect(1, angle), angle

    def _place(self, clip, bone, t):
        """(joint, angle) of a bone."""
        c = self.clips[clip]
        t = t % c["frames"] if c.get("loop") else max(0, t)
        if bone in self.reach:
            return self.reaching(clip, self.reach[bone], t, bone)
        b = self.bones[bone]
        place, angle = self.joint(clip, b, t)
        angle = angle * b.get("inherit", 1) + math.radians(self.value(clip, bone, "r", t))
        if "drag" in b:
            angle += self.trailing(clip, b, t)
        if "floor" in b and self.value(clip, bone, "floor", t, 1):
            length, gap = b["floor"]
            lowest = math.acos(max(-1, min(1, (place.imag + gap) / length)))
            if abs(turned(angle)) > lowest:
                angle += math.copysign(lowest, turned(angle)) - turned(angle)
        if "hold" in b:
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
        return (self.value(clip, bone, "sx", t, 1), self.value(clip, bone, "sy", t, 1),
                self.value(clip, bone, "o", t, b.get("o", 1)), b.get("z", 0) + self.value(clip, bone, "z", t))
