"""Turns the tables of this folder into templates of particle systems; the head of effects.txt explains their words."""
import json
import math
import re
from pathlib import Path

from job import SourceError

UNIT = 100                                              # pixels to a unit of the world
LENGTHS = {"size": "startSize", "speed": "startSpeed"}
RANGES = {"life": "startLifetime", "turn": "startRotation", "spin": "spin", "tumble": "tumble"}
STARTS = {"spin": "startRotation", "tumble": "startRotationY"}
NUMBERS = {"rate": "rate", "for": "duration", "after": "startDelay", "angle": "angle", "spread": "spread", "out": "outward", "drag": "drag", "swirl": "swirl", "glow": "glow"}
CURVES = {"grow": "sizeOverLife", "alpha": "alphaOverLife"}
MARKS = {"loop": {"loop": True}, "stretched": {"kind": "Stretched"}, "mirrored": {"kind": "Mesh"}, "behind": {"inWorld": True}, "warm": {"prewarm": True},
         "held": {"bursts": [{"count": {"min": 1, "max": 1}}], "startLifetime": {"min": 99999, "max": 99999}}, "standing": {"pivot": {"x": 0, "y": -.5}},
         "flipped": {"startRotationX": {"min": 180, "max": 180}}}
SHAPES = {"ring": "Ring", "circle": "Circle", "box": "Box"}


def tables():
    return sorted(Path(__file__).parent.glob("*.txt"))


def blocks():
    """{name of an effect or form: (marks of its heading, [(place in the file, words)])}"""
    found, lines = {}, None
    for table in tables():
        for number, text in enumerate(table.read_text().splitlines(), 1):
            place, words = f"{table.name}, line {number}", re.sub(r"(^|\s)#.*", "", text).split()
            if words and words[0].startswith("["):
                name, _, marks = " ".join(words)[1:].partition("]")
                lines = []
                if name in found or set(marks.split()) - {"facing", "stays"}:
                    raise SourceError(f"{place}: {name} is there twice, or has an unknown mark")
                found[name] = (marks.split(), lines)
            elif words:
                lines.append((place, words))
    return found


def filled(lines, forms):
    """The lines, with those of a form in place of each "as"."""
    for place, words in lines:
        if words[0] != "as":
            yield place, words
            continue
        try:
            own = [(place, [re.sub(r"\$(\d)", lambda m: words[1 + int(m[1])], word) for word in line]) for _, line in forms[words[1]][1]]
        except (KeyError, IndexError) as error:
            raise SourceError(f"{place}: there is no such form, or it wants more values") from error
        yield from filled(own, forms)


def short(text, scale=1.0):
    return round(float(text) * scale, 4)


def between(text, scale=1.0):
    """5 or 5-8 or -200-200"""
    low, high = re.fullmatch(r"(-?[\d.]+)(?:-(-?[\d.]+))?", text).groups()
    return {"min": short(low, scale), "max": short(high or low, scale)}


def curve(text):
    """Straight lines through values at even distances."""
    values = [float(value) for value in text.split(">")]
    values = values * 2 if len(values) == 1 else values
    steps = len(values) - 1
    slopes = [0] + [(b - a) * steps for a, b in zip(values, values[1:])] + [0]
    return {"keys": [{"time": round(i / steps, 4), "value": value, "inTangent": round(slopes[i], 4), "outTangent": round(slopes[i + 1], 4)} for i, value in enumerate(values)]}


def colours(text):
    if ">" in text:
        parts = text.split(">")
        return {"colorOverLife": {"keys": [{"time": round(i / (len(parts) - 1), 4), "color": "#" + part} for i, part in enumerate(parts)]}}
    first, _, second = text.partition("-")
    return {"startColor": "#" + first, "startColorTo": "#" + (second or first)}


def system(words, unit):
    """The fields of a particle system."""
    fields, words = {"atlas": "Atlases/Effects", "sprites": words[0].split(",")}, list(words[1:])
    while words:
        word = words.pop(0)
        if word in MARKS:
            fields |= MARKS[word]
            continue
        value = words.pop(0)
        if word in LENGTHS:
            fields[LENGTHS[word]] = between(value, 1 / unit)
        elif word in RANGES:
            fields[RANGES[word]] = between(value)
            if word in STARTS:                          # what turns begins anywhere
                fields.setdefault(STARTS[word], {"min": 0, "max": 360})
        elif word in NUMBERS:
            fields[NUMBERS[word]] = short(value)
        elif word in CURVES:
            fields[CURVES[word]] = curve(value)
        elif word == "count":
            fields["bursts"] = [{"count": between(value)}]
        elif word == "colour":
            fields |= colours(value)
        elif word == "every":
            fields["ratePerUnit"] = round(unit / float(value), 4)
        elif word == "fall":
            fields["gravity"] = {"x": 0, "y": -short(value, 1 / unit)}
        elif word in ("flutter", "pull"):
            fields[word] = short(value, 1 / unit)
        elif word == "at":
            fields["offset"] = dict(zip("xy", (short(part, 1 / unit) for part in value.split(","))))
        elif word == "from":
            size = [short(part, 1 / unit) for part in words.pop(0).split(",")]
            fields |= {"emitter": SHAPES[value]} | ({"box": dict(zip("xy", size))} if value == "box" else {"radius": size[0]})
        else:
            raise ValueError(f"there is no word {word}")
    return fields


def taken(words, word, count=0):
    """Takes a word out of a line: its values, or None."""
    if word not in words[1:]:
        return None
    at = words.index(word, 1)
    values = words[at + 1:at + 1 + count]
    del words[at:at + 1 + count]
    return values


def emitters(words, order, unit, facing):
    """The objects of one line."""
    words, made, parts = list(words), {"name": f"{order + 1} {words[0]}"}, {}
    draw_order = order + (unit == UNIT)
    if taken(words, "back") is not None:
        draw_order = min(order - 9, -5)
    if taken(words, "warns") is not None:
        draw_order = min(order - 4, -1)
    if taken(words, "upright") is not None:
        parts["KeepUpright"] = {}
    if place := taken(words, "place", 1):
        made["position"] = [short(part, 1 / unit) for part in place[0].split(",")]
    if wide := taken(words, "wide", 1):
        made["scale"] = [float(wide[0]), 1, 1]
    around = taken(words, "around", 1)
    fields = ({"kind": "Mesh"} if facing else {}) | system(words, unit) | {"drawOrder": draw_order}
    if not around:
        return [made | {"components": parts | {"ParticleSystem": fields}}]
    count, radius = map(int, around[0].split(","))
    offsets = [{"x": short(radius * math.cos(a), 1 / unit), "y": short(radius * math.sin(a), 1 / unit)} for a in (math.tau * i / count for i in range(count))]
    return [made | {"name": f"{made['name']} {i + 1}", "components": parts | {"ParticleSystem": fields | {"offset": offset}}} for i, offset in enumerate(offsets)]


def template(path, marks, lines, sprites):
    among_widgets, facing = "/Screen/" in path, "facing" in marks
    parts, children = {"EffectGameObjectItem": {}}, []
    if not among_widgets and "stays" not in marks:
        parts["ParticleAutoReturnToPool"] = {}
    if facing:
        parts["ParticleRotation"] = {}
    for order, (place, words) in enumerate(lines):
        try:
            if words[0] == "use":
                children.append({"use": words[1], "name": words[1].split("/")[-1]})
            elif words[0] == "with":
                parts[words[1]] = json.loads(" ".join(words[2:]) or "{}")
            elif unknown := set(words[0].split(",")) - set(sprites):
                raise ValueError(f"there is no picture {unknown.pop()}")
            else:
                children += emitters(words, order, 1 if among_widgets else UNIT, facing)
        except (ValueError, KeyError, IndexError, AttributeError) as error:
            raise SourceError(f"{place}: {error}") from error
    # Skills expect an effect to face left until they flip it.
    return {"components": parts, "children": [{"name": "Content", "scale": [-1 if facing else 1, 1, 1], "children": children}]}


def make(folder, sprites):
    found = blocks()
    for path, (marks, lines) in found.items():
        if "/" in path:
            file = folder / (path + ".template.json")
            file.parent.mkdir(parents=True, exist_ok=True)
            file.write_text(json.dumps(template(path, marks, filled(lines, found), sprites)))
