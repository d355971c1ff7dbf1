"""What a hero can wear: each line of HERO.wardrobe.json becomes a template of that name beside his model.

    Weapon_…, Helmet_…, Armor_…     one surface of the hero, with the limbs and materials of "drawing" laid over his own
    Wing_…                          the "figure" of that name, hung "at" a place seen from his chest joint, in a "size"
    "fx", "showOff"                 [effect, bone, x, y] from that bone's pivot: always, or only on screens
    "afterimage"                    the colour that an armour gives to his dash
"""
import figure_files
from figure_art import Drawing
from figure_bake import PIXELS, Baker
from figure_templates import Writer, home_of

SURFACES = {"Weapon": "weapon", "Helmet": "head", "Armor": "body"}
BACKS = "Chest_M", "spine02_joint"      # the game hangs wings on one of these
BEHIND = -1                             # the draw order of wings


def pieces(hero):
    name = f"{hero}.wardrobe.json"
    return figure_files.read(name) if name in figure_files.files() else {}


def sources(hero, piece):
    if piece not in pieces(hero):
        raise SystemExit(f"the wardrobe of {hero} has no {piece}")
    worn = pieces(hero)[piece]
    found = [figure_files.file(f"{hero}.wardrobe.json"), *figure_files.sources(hero)]
    found += figure_files.sources(worn["figure"]) if "figure" in worn else []
    return found + ([figure_files.file(worn["drawing"] + ".svg")] if "drawing" in worn else [])


def surface_of(piece):
    return SURFACES[piece.partition("_")[0]]


def drawing_of(rig, worn):
    return Drawing(rig.data["drawings"] + ([worn["drawing"]] if "drawing" in worn else []), rig.data.get("colours", {}))


def position(x, y, size):
    return [round(x * size / PIXELS, 3), round(-y * size / PIXELS, 3), 0]


def add_effects(template, worn, baker, path_of):
    """Hangs the effects on the template's joints, from where the game moves them to those of the model."""
    lists = {}
    for key, field in ("fx", "fx"), ("showOff", "fxShowOff"):
        for effect, bone, x, y in worn.get(key, []):
            path, joint = path_of(baker.rig.bones[bone]), template
            for step in path.split("/"):
                joint = next(child for child in joint["children"] if child["name"] == step)
            joint.setdefault("children", []).append({"use": f"Effects/Worn/{effect}", "name": effect, "position": position(x, y, baker.rig.size),
                                                     "components": {"EffectGameObjectItem": None}})
            lists.setdefault(field, []).append(f"{path}/{effect}")
    if lists:
        template["components"]["ModelEffectEditor"] = lists


def garment(writer, piece, worn):
    baker, surface = writer.baker, surface_of(piece)
    mesh = writer.look(piece, drawing_of(baker.rig, worn), surface)[surface]
    bones = {baker.called(b): b for b in baker.bones}
    joints = [baker.joint(bones[name], *part["rest"]) for part, name in zip(mesh["parts"], mesh["bones"])]
    template = {"components": {"ColorConfig": {"color": worn["afterimage"]}} if "afterimage" in worn else {},
                "children": [writer.surface(piece, surface, mesh["bones"]), {"name": baker.called(baker.bones[0])}, *joints]}
    add_effects(template, worn, baker, baker.called)
    return template


def wings(writer, worn, hero):
    components, children = writer.model("Back/")
    for child in children:
        if "Surface" in child["components"]:
            child["components"]["Surface"]["drawOrder"] = BEHIND
    size = worn.get("size", 1) * hero.size
    back = {"name": "Back", "position": position(*worn["at"], hero.size), "scale": [size, size, 1], "children": children}
    template = {"components": components | {"WingFolding": {}}, "children": [back]}
    add_effects(template, worn, writer.baker, lambda bone: "Back/" + writer.baker.path(bone))
    return template


def bake(folder, hero, piece):
    worn, baker = pieces(hero)[piece], Baker(hero)
    if "figure" in worn:
        writer = Writer(folder, Baker(worn["figure"]), home_of(baker.rig))
        writer.write(f"{piece}.template", wings(writer, worn, baker.rig))
    else:
        writer = Writer(folder, baker)
        writer.write(f"{piece}.template", garment(writer, piece, worn))
