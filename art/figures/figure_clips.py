"""Clips as they are written: keys on the channels of bones, 30 frames a second."""
import math

import numpy

from figure_files import merged, read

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


def retimed(clip, pairs):
    """The same movement with its frames moved: pairs are [old, new], the last one its end."""
    old, new = zip([0, 0], *pairs)

    def moved(frame):
        return float(numpy.interp(frame, old, new))

    def keys(value):
        if isinstance(value, dict):
            return {k: moved(v) if k == "shift" else keys(v) for k, v in value.items()}
        return [[moved(key[0]), *key[1:]] for key in value] if isinstance(value, list) else value

    made = clip | {k: keys(clip[k]) for k in ("bones", "moving", "fade", "grow") if k in clip}
    made |= {k: round(moved(clip[k])) for k in ("frames", "hit") if k in clip}
    made |= {k: [round(moved(frame)) for frame in clip[k]] for k in ("trail", "turns") if k in clip}
    return made | {"events": [[round(moved(frame)), name] for frame, name in clip.get("events", [])]}


def lengthened(clip):
    """Spells out a clip's cycle [from, to, times] in its length and in the frames at which the body turns round."""
    turns = clip.get("turns", [])
    if "cycle" not in clip:
        return clip | {"turns": turns}
    a, b, times = clip["cycle"]
    more = (b - a) * (times - 1)
    return clip | {"frames": clip["frames"] + more, "turns": (
        [f for f in turns if f <= a] + [f + (b - a) * k for k in range(times) for f in turns if a < f <= b] + [f + more for f in turns if f > b])}


def opened(clip, stance):
    """A blow from the middle of a combo, begun from the stance."""
    def first(bone, channel, keys):
        return [[0, stance.get(bone, {}).get(channel, 0)], *keys[1:]] if channel in ("x", "y", "r") and keys[0][0] == 0 else keys

    return clip | {"bones": {bone: {c: first(bone, c, keys) for c, keys in channels.items()} for bone, channels in clip["bones"].items()}}


def step(clip, phase, t):
    """A foot's share of a gait. On the ground it goes back exactly as fast as the body goes on."""
    gait = clip["gait"]
    down, roll = gait["down"], gait.get("roll", 0)
    stride = clip["speed"] * clip["frames"] / 30 * down
    u = (t / clip["frames"] - phase) % 1
    if u < down:
        return {"x": stride * (.5 - u / down), "y": 0, "r": roll * max(0, 2 * u / down - 1) ** 2}
    u = (u - down) / (1 - down)
    ahead = EASINGS["io"](u) - .12 * math.sin(math.tau * u)
    return {"x": stride * (ahead - .5), "y": -gait["lift"] * math.sin(math.pi * u), "r": roll * (1 - u) ** 2 * (1 + 3 * u)}


def clips_of(rig):
    """(stance, clips) of a rig's description; later files add to earlier ones."""
    stance, clips = {}, {}
    for part in (read(f"{name}.clips.json") for name in rig["clips"]):
        stance = merged(stance, part.pop("stance", {}))
        for name, clip in part.items():
            like = clips[clip["like"]] if "like" in clip else {}
            clips[name] = merged(retimed(like, clip["retime"]) if "retime" in clip else like, clip)
    clips |= {name: clips[of] for name, of in rig.get("also", {}).items()}
    if "stride" in rig:
        clips["Run"] = retimed(clips["Run"], [[clips["Run"]["frames"], rig["stride"]]])
    walks = {name: clip for name, clip in clips.items() if name == "Run" or "gait" in clip}
    clips |= {name: clip | {"speed": rig.get("speed", 0) * 100 / rig.get("size", 1)} for name, clip in walks.items()}
    clips |= {name: opened(clip, stance) for name, clip in clips.items() if clip.get("opens")}
    return stance, {name: lengthened(clip) for name, clip in clips.items()}
