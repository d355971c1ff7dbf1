"""Where the stages of a dungeon begin and end, in world units: what the camera may show, and what fighters stand on.

A gate closes each stage but the last. When it opens, the camera may go 45 further, which is the next stage."""
import json

FIRST, LENGTH, NEXT = -2, 34, 45
FOLDERS = ("Map1", "Map2", "Map3", "Map4", "Map5", "Tutorial", "Tower")
ARENAS, ARENA = ("Daily", "Raid"), (FIRST, 24)          # fields where all stages are fought; their gates lie out of sight
RING = (FIRST, 18)                                      # where duels are fought
BESIDE_RING = 1.8                                       # how far the camera sees past its ropes: nobody is cornered at the picture's edge
BEHIND_GATE = 1.5                                       # how far the camera sees past one, from either side
MOST = 3                                                # stages in one dungeon
WALL, CEILING = 4, 15                                   # how thick the edges are, and how high the air
LEAST_IN_VIEW = 5.8                                     # to each side of the hero, also in narrow windows: shooters keep nearer
IN_VIEW = 0.7                                           # fighters stop where the camera still shows all of them


def bounds(stage):
    """(left, right) of what the camera shows, for stages from 1."""
    right = FIRST + LENGTH + NEXT * (stage - 1)
    return (FIRST if stage == 1 else gate(stage - 1) - BEHIND_GATE), right


def gate(stage):
    """The x of the gate at a stage's end."""
    return FIRST + LENGTH + NEXT * (stage - 1) - BEHIND_GATE


def stage_camera(*bounds):
    return {"children": [{"name": f"Stage{stage}", "children": [{"name": side, "position": [x, 0]} for side, x in zip(("Left", "Right"), sides)]}
                         for stage, sides in enumerate(bounds, 1)]}


def edges(left, right):
    """What nobody passes; each lies where its object stands. Fighters ask for the floor by its name, "bottom"."""
    left, right = left + IN_VIEW, right - IN_VIEW
    middle, width = (left + right) / 2, right - left + 2 * WALL
    wall, height = [WALL, CEILING + WALL], (CEILING - WALL) / 2  # into the ground, too: a dash may lead aslant into it

    def edge(name, x, y, center, size):
        return {"name": name, "layer": "HardBlock", "position": [x, y], "components": {"BoxCollider": {"center": center, "size": [*size, 4]}}}

    return {"components": {"MapColliderBoundariesConfig": {side: side for side in ("left", "right", "top", "bottom")}},
            "children": [edge("bottom", middle, 0, [0, -WALL / 2], [width, WALL]), edge("top", middle, CEILING, [0, WALL / 2], [width, WALL]),
                         edge("left", left, 0, [-WALL / 2, height], wall), edge("right", right, 0, [WALL / 2, height], wall)]}


def make(folder):
    templates = {"MapConfig/Camera/Default": {"tag": "MainCamera", "position": [6.4 + FIRST, 1.4, -10],
                                              "components": {"Camera": {"size": 3.6, "leastWidth": LEAST_IN_VIEW, "clear": "Color", "background": "#171b33"},
                                                             "BattleCamera": {"followY": False, "smoothness": [0.05, 0], "lead": 1.3, "rise": 1.6,
                                                                              "left": [True, FIRST], "right": [True, FIRST + LENGTH]},
                                                             "SmoothMotion": {}}},
                 "MapConfig/Tutorial/Terrain/Road": {"use": "MapConfig/Map1/Terrain/Unlit"}}
    for place in FOLDERS:
        for stages in range(1, MOST + 1):
            templates[f"MapConfig/{place}/StageCamera/Stages{stages}"] = stage_camera(*(bounds(stage) for stage in range(1, stages + 1)))
            templates[f"MapConfig/{place}/TerrainCollider/Stages{stages}"] = edges(FIRST, bounds(stages)[1])
    for place in ARENAS:
        templates[f"MapConfig/{place}/StageCamera/Arena"] = stage_camera(ARENA)
        templates[f"MapConfig/{place}/TerrainCollider/Arena"] = edges(*ARENA)
    templates["MapConfig/Arena/StageCamera/stageCamera_1"] = stage_camera((RING[0] - BESIDE_RING, RING[1] + BESIDE_RING))
    templates["MapConfig/Arena/TerrainCollider/arena_collider_1"] = edges(*RING)
    for path, template in templates.items():
        file = folder / (path + ".template.json")
        file.parent.mkdir(parents=True, exist_ok=True)
        file.write_text(json.dumps(template))
