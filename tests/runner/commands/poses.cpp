// Poses figures and effects on a place, for pictures of them. Battles are in fight.cpp.
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "engine/render/model.h"
#include "game/battle/effects/particle_rotation.h"
#include "engine/render/battle_camera.h"
#include "engine/render/clips.h"
#include "engine/scene/scenes.h"

namespace runner {
namespace {

using namespace engine;

// Figures are found by the name that the fighter command gave them, so that command has to come
// first in a script.
Ref<GameObject> Fighter(const std::string& name) {
    auto fighter = Scenes::Find(name);
    if (!fighter) Fail("there is no fighter " + name);
    return fighter;
}

// Puts a copy into the scene, so what the callers rename, move or turn is not the stored asset.
Ref<GameObject> Place(const std::string& path) {
    auto stored = Assets::Load<GameObject>(path);
    if (!stored) Fail("there is no " + path);
    return Copy(stored);
}

const ScriptCommand battlefield("battlefield MAP TERRAIN", "its road, edges and camera", [](const Words& words) {
    // Stores a scene without children under this name, so that loading it leaves an empty place.
    // The road, edges and camera are added only after the load and a frame.
    Assets::Put("Scenes/Battlefield", ".template.json", R"({"children": []})");
    Scenes::Load("Battlefield");
    Frame();
    Place("MapConfig/" + words[0] + "/Terrain/" + words[1]);
    Place("MapConfig/" + words[0] + "/TerrainCollider/Stages1");
    Place("MapConfig/Camera/Default");
});

const ScriptCommand fighter("fighter NAME MODEL X [left]", "later ones stand in front", [](const Words& words) {
    auto made = Place(words[1]);
    made->name = words[0];
    made->SetLayer(Layer::NormalEntity);
    // All stand at height and depth 0, so X alone sets them apart. Any fourth word turns the
    // figure about its upright axis, not just "left".
    made->SetPosition({words.Number(2), 0, 0});
    if (words.Has(3)) made->SetLocalEulerAngles({0, 180, 0});
});

const ScriptCommand follow("follow FIGHTER", "with the camera", [](const Words& words) {
    auto camera = Scenes::First<BattleCamera>();
    camera->Follow(Fighter(words[0]));
    camera->MoveToTargets();
});

const ScriptCommand play("play FIGHTER CLIP", "from its beginning", [](const Words& words) {
    // Figures are of two kinds. One with a skeletal player takes the clip once and goes back to
    // idling, except after "Die", so that he stays down. The others go on below with their clip
    // player.
    if (auto boss = Fighter(words[0])->Get<SkeletalPlayer>()) {
        boss->Set(words[1], false);
        if (words[1] != "Die") boss->Add("Idle", true);
        return;
    }
    auto player = Fighter(words[0])->Get<ClipPlayer>();
    // Stopped first, so that a clip already running starts anew instead of being faded into
    // itself.
    player->Stop(words[1]);
    player->CrossFade(words[1], 0.08f);
});

const ScriptCommand effect("effect PATH FIGHTER [UP [ALONG]]", "where he stands", [](const Words& words) {
    auto at = Fighter(words[1]);
    auto made = Place(words[0]);
    made->SetLayer(Layer::NormalEntity);
    if (auto facing = made->Get<battle::ParticleRotation>()) facing->Flip();
    made->SetLocalEulerAngles(at->LocalEulerAngles());
    // The offset is counted in the fighter's own space, so it turns with him: for one at X 5
    // turned to the left, ALONG 2 comes out at 3. UP is given before ALONG, and both are 0 if left
    // out.
    made->SetPosition(at->World().Point({words.Number(3, 0), words.Number(2, 0), 0}));
});

const ScriptCommand wear("material FIGHTER PATH", "draws him in it", [](const Words& words) {
    for (auto& surface : Fighter(words[0])->AllBelow<Surface>()) surface->SetMaterial(Assets::Load<Material>(words[1]));
});

}
}
