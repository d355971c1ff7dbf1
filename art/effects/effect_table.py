"""Turns effects.txt into templates of particle systems."""
import json
import re
from pathlib import Path

TABLE = Path(__file__).parent / "effects.txt"
UNIT = 100                                              # pixels to a unit of the world
LENGTHS = {"size": "startSize", "speed": "startSpeed"}
RANGES = {"life": "startLifetime", "turn": "startRotation", "spin": "spin", "tumble": "tumble"}
STARTS = {"spin": "startRotation", "tumble": "startRotationY"}
NUMBERS = {"rate": "rate", "for": "duration", "after": "startDelay", "angle": "angle", "spread": "spread", "out": "outward", "drag": "drag", "swirl": "swirl", "glow": "glow"}
CURVES = {"grow": "sizeOverLife", "alpha": "alphaOverLife"}
MARKS = {"loop": {"loop": True}, "stretched": {"kind": "Stretched"}, "mirrored": {"kind": "Mesh"}, "behind": {"inWorld": True},
         "flipped": {"startRotationX": {"min": 180, "max": 180}}}
SHAPES = {"ring": "Ring", "circle": "Circle", "box": "Box"}


def effects():
    """{path: its lines of words}, with the number of each line."""
    found, lines = {}, None
    for number, text in enumerate(TABLE.read_text().splitlines(), 1):
        words = text.split("#")[0].split()
        if words and words[0].startswith("["):
            lines = found[words[0].strip("[]")] = []
        elif words:
            lines.append((number, words))
    return found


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


def make(folder):
    for path, lines in effects().items():
        children = []
        for order, (number, words) in enumerate(lines):
            if words[0] == "use":
                children.append({"use": words[1], "name": words[1].split("/")[-1]})
                continue
            try:
                fields = system(words, 1 if "/Screen/" in path else UNIT)
            except (ValueError, KeyError, IndexError, AttributeError) as error:
                raise ValueError(f"{TABLE.name}, line {number}: {error}") from error
            children.append({"name": f"{order + 1} {words[0]}", "components": {"ParticleSystem": fields | {"drawOrder": order}}})
        file = folder / (path + ".template.json")
        file.parent.mkdir(parents=True, exist_ok=True)
        file.write_text(json.dumps({"children": [{"name": "Content", "children": children}]}))
