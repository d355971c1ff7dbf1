"""What slipped in a rig or its drawing is told with its line, before anything is drawn."""
import functools
import re
import xml.etree.ElementTree as ET

import figure_files
from forms import each_of, unknown
from job import SourceError
from rows import place_of, shown

WORDS = ("id base size speed stride body shadow colours clips also only pose limit bones shifts trunk trail sounds components"
         " skeletal gone lurks jumps carries").split()
BONE_WORDS = ("parent at end shift art under z surface called solid thick o dim add apart inherit follows as pulse drag tip"
              " reach joint give hold hinge floor").split()


@functools.cache
def clips_in(name):
    return figure_files.read(f"{name}.clips.json").keys() - {"stance"}


@functools.cache
def materials_in(name):
    return re.findall(r"\.(\w+)\{fill:", figure_files.file(f"{name}.svg").read_text())


def check_drawing(file, materials):
    text = file.read_text()
    try:
        ET.fromstring(text)
    except ET.ParseError as error:
        raise SourceError(f"{shown(file)}:{error.position[0]}: {str(error).partition(':')[0]}") from error

    def check_path(path):
        material, way = (re.search(rf'\b{word}="([^"]*)"', path) for word in ("class", "d"))
        if material and material[1] not in materials:
            raise SourceError(place_of(file, path) + ": " + unknown(material[1], sorted(materials), "a material of the drawing"))
        if material and not way:
            raise SourceError(f'{place_of(file, path)}: a limb\'s path needs d="..."')
        if material and (others := set(re.findall("[A-Za-z]", way[1])) - set("MLCQZ")):
            raise SourceError(f"{place_of(file, path)}: a limb's paths are made of M, L, C, Q and Z, all absolute, not of {', '.join(sorted(others))}")
    each_of(re.findall("<path[^>]*>", text), check_path)


def check(name):
    file, rig = figure_files.file(f"{name}.rig.json"), figure_files.description(name)
    own = figure_files.read(file.name)

    def expect(word, known, what):
        if word and word not in known:
            raise SourceError(place_of(file, f'"{word}"') + ": " + unknown(word, sorted(known), what))
    clips = {clip for part in rig["clips"] for clip in clips_in(part)}
    materials = {material for part in rig["drawings"] for material in materials_in(part)}
    if f"{name}.svg" in figure_files.files():
        check_drawing(figure_files.file(f"{name}.svg"), materials)
    each_of(own, lambda word: expect(word, WORDS, "a word of a rig"))
    each_of({word for bone in (own.get("bones") or {}).values() for word in bone or ()}, lambda word: expect(word, BONE_WORDS, "a word of a bone"))
    each_of((own.get("also") or {}).values(), lambda clip: expect(clip, clips, "one of its clips"))
    each_of(own.get("colours") or {}, lambda colour: colour[0] == "#" or expect(colour, materials, "a material of its drawing"))


def check_all():
    each_of([name.removesuffix(".rig.json") for name in figure_files.files() if name.endswith(".rig.json")], check)
