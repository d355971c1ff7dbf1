// Shows figures on a battlefield, moved by the script instead of a fight.
#include "tests/runner/command.h"
#include "engine/render/model.h"
#include "game/battle/effects/gizmos.h"
#include "game/battle/effects/particle_rotation.h"
#include "engine/render/battle_camera.h"
#include "engine/render/clips.h"
#include "engine/scene/loop.h"
#include "engine/scene/physics.h"
#include "game/app/time_engines.h"

namespace runner {
namespace {

using namespace engine;

// The sphere is cast from a heart one unit above the feet. With this radius its lower side starts
// half a unit above them, which lets it pass over low unevenness of the ground.
constexpr float gravity = 32, radius = 0.5f;
// The same layers serve as wall and as ground. Fighters are on another layer, so they don't block
// each other.
const LayerMask walkable = Mask(Layer::HardBlock, Layer::SoftBlock, Layer::Gate);

// Moves its fighter as a player sees it in the game: along the ground, through the air, against a wall.
class Mover : public Component {
    RECORD(Mover, Component)
    Vector2 speed;
    // Keeps OnFrame from raising a fallen fighter into the idle clip once the dying one is over.
    bool dead = false;
    // One step: first sideways, then up or down. A wall thus ends only the sideways speed, and a
    // fighter who meets one in the air goes on rising or falling.
    void Move() {
        Vector3 way{speed.x * Time::step, 0, 0}, heart = gameObject->Position() + Vector3{0, 1, 0};
        // The speed is cleared along with the way, so he stays at the wall until the script gives
        // him a new speed.
        if (Physics::SphereCast(heart, radius, way, way.Length(), walkable)) speed.x = way.x = 0;
        gameObject->SetPosition(gameObject->Position() + way);
        // Gravity also pulls at a standing fighter. His speed is therefore below zero at each
        // step, which makes the search for ground below run again and lets him fall once there is
        // none.
        speed.y -= gravity * Time::step;
        way = {0, speed.y * Time::step, 0};
        // The sphere has to travel 1 - 0.5 to touch the ground at his feet, and the fall of this
        // step on top: for way.y = -0.1 the cast is 0.6 long. While he rises there is no cast, or
        // the ground he leaves would hold him back.
        auto ground = speed.y < 0 ? Physics::SphereCast(heart, radius, way, 1 - radius - way.y, walkable) : RayHit();
        // Sets the feet exactly on the ground. A hit at distance 0.55 gives -0.05, the rest of the
        // fall; 0.5 gives 0, as he stands already; 0.4 gives 0.1 and lifts him onto higher ground.
        if (ground) way.y = 1 - radius - ground.distance;
        gameObject->SetPosition(gameObject->Position() + way);
        // Otherwise the speed of falling would grow while he stands, and he would drop at full
        // speed from the next edge.
        if (ground) speed.y = 0;
    }

protected:
    void OnFrame() override {
        // Figures without a ClipPlayer are passed over here; the play command queues the idle
        // animation for those with a SkeletalPlayer.
        if (auto player = Get<ClipPlayer>(); player && !dead && !player->Playing()) player->CrossFade("Idle", 0.15f);
    }
};
Registered<Mover> mover;

// Moves them all as the game does, in its steps.
class Battle : public Component, public app::SimTimeObserver {
    RECORD(Battle, Component)
    void OnSimTime(std::uint32_t) override {
        // The fighters move before the camera, so that it follows them to where they stand after
        // this step and not before it.
        for (auto& fighter : Scenes::All<Mover>()) fighter->Move();
        Scenes::First<BattleCamera>()->Advance(Time::step);
    }

protected:
    void OnStart() override { time.observers.Add(Ref<app::SimTimeObserver>(this, GetLife())); }
    // The frame loop drives the clock, and the clock calls OnSimTime on its observers, of which
    // this component became one in OnStart.
    void OnStep() override { time.OnUpdate(); }

private:
    app::SimTimeEngine time{20};
};
Registered<Battle> battleType;

// Raises an error for an unknown name instead of returning null, so the commands can ask the
// result for its components at once.
Ref<GameObject> Fighter(const std::string& name) {
    auto fighter = Scenes::Find(name);
    if (!fighter) Raise(ErrorKind::MissingKey, "there is no fighter " + name);
    return fighter;
}

// A copy goes into the scene, so that renaming or moving a figure leaves the loaded asset as it
// was for the next one.
Ref<GameObject> Place(const std::string& path) {
    auto stored = Assets::Load<GameObject>(path);
    if (!stored) Raise(ErrorKind::MissingKey, "there is no " + path);
    return Copy(stored);
}

void Paint(const Ref<GameObject>& fighter, const char* property, float value) {
    for (auto& surface : fighter->AllBelow<Renderer>()) surface->OwnMaterial()->SetFloat(property, value);
}
// The fighter is taken by value: the routine goes on after its caller has returned, and a
// reference to the caller's variable would by then lead nowhere.
Routine Flash(Ref<GameObject> fighter) {
    Paint(fighter, "_flashValue", 0.8f);
    co_yield Seconds{0.07f};
    Paint(fighter, "_flashValue", 0);
}
Routine Fade(Ref<GameObject> fighter, float seconds) {
    // Alpha falls by the frame's share of the whole time. For 2 seconds and frames of 0.1 that is
    // 0.05 a frame, about 20 frames. Zero is never painted, as the fighter is destroyed instead.
    for (float alpha = 1; alpha > 0; alpha -= Time::Delta() / seconds) {
        Paint(fighter, "_Alpha", alpha);
        co_yield NextFrame{};
    }
    fighter->Destroy();
}

const ScriptCommand battlefield("battlefield MAP TERRAIN", "its road, edges and camera", [](const Words& words) {
    // The scene is made up here: a template without children is stored under the name that the
    // next line loads, and the pieces are placed into it afterwards.
    Assets::Put("Scenes/Battlefield", ".template.json", R"({"children": []})");
    Scenes::Load("Battlefield");
    Loop::Frame();
    Place("MapConfig/" + words[0] + "/Terrain/" + words[1]);
    Place("MapConfig/" + words[0] + "/TerrainCollider/Stages1");
    // The stepping component sits on the camera's object, so the Movers stand still unless this
    // command has run.
    Place("MapConfig/Camera/Default")->Add<Battle>();
});

const ScriptCommand fighter("fighter NAME MODEL X [left]", "later ones stand in front", [](const Words& words) {
    auto made = Place(words[1]);
    made->name = words[0];
    made->SetLayer(Layer::NormalEntity);
    made->SetPosition({words.Number(2), 0, 0});
    // Any fourth word turns him round, whatever it says.
    if (words.Has(3)) made->SetLocalEulerAngles({0, 180, 0});
    // The commands for speed, leaps, flashes and fading all reach the fighter through this
    // component.
    made->Add<Mover>();
});

const ScriptCommand follow("follow FIGHTER", "with the camera", [](const Words& words) {
    auto camera = Scenes::First<BattleCamera>();
    camera->Follow(Fighter(words[0]));
    camera->MoveToTargets();
});

const ScriptCommand play("play FIGHTER CLIP", "once over, he stands idle", [](const Words& words) {
    // There are two kinds of figure. A skeletal one queues its idle animation right here, except
    // after "Die"; the others get theirs from Mover::OnFrame once the clip is over.
    if (auto boss = Fighter(words[0])->Get<SkeletalPlayer>()) {
        boss->Set(words[1], false);
        if (words[1] != "Die") boss->Add("Idle", true);
        return;
    }
    auto player = Fighter(words[0])->Get<ClipPlayer>();
    // Stopped first, so that a clip that is still running starts over when it is asked for again.
    player->Stop(words[1]);
    player->CrossFade(words[1], 0.08f);
    // Set anew with each clip, so playing anything other than "Die" brings a fallen fighter back
    // to idling.
    player->Get<Mover>()->dead = words[1] == "Die";
});

const ScriptCommand speed("speed FIGHTER X", "along the ground; a wall ends it",
                          [](const Words& words) { Fighter(words[0])->Get<Mover>()->speed.x = words.Number(1); });

const ScriptCommand leap("leap FIGHTER SPEED", "upwards",
                         [](const Words& words) { Fighter(words[0])->Get<Mover>()->speed.y = words.Number(1); });

const ScriptCommand effect("effect PATH FIGHTER [UP [ALONG]]", "where he stands", [](const Words& words) {
    auto at = Fighter(words[1]);
    auto made = Place(words[0]);
    made->SetLayer(Layer::NormalEntity);
    if (auto facing = made->Get<battle::ParticleRotation>()) facing->Flip();
    made->SetLocalEulerAngles(at->LocalEulerAngles());
    // The offset is given in the fighter's own space and thus turns with him. For one who stands
    // at 5 and faces left, ALONG 2 puts the effect at 3. UP comes first among the words but is the
    // second coordinate.
    made->SetPosition(at->World().Point({words.Number(3, 0), words.Number(2, 0), 0}));
});

const ScriptCommand wear("material FIGHTER PATH", "draws him in it", [](const Words& words) {
    for (auto& surface : Fighter(words[0])->AllBelow<Surface>()) surface->SetMaterial(Assets::Load<Material>(words[1]));
});

const ScriptCommand gizmos("gizmos on|off", "draws the hit boxes and ranges of a battle",
                           [](const Words& words) { battle::SceneGizmoRendererComponent::visible = words[0] == "on"; });

const ScriptCommand flash("flash FIGHTER", "white for a moment", [](const Words& words) {
    auto who = Fighter(words[0]);
    // The routine runs on the fighter's Mover while the script goes on, so time has to pass before
    // the white is gone again.
    who->Get<Mover>()->StartTask(Flash(who));
});

const ScriptCommand fade("fade FIGHTER SECONDS", "and is gone", [](const Words& words) {
    // At its end the routine destroys the fighter, and commands that name him afterwards raise an
    // error.
    auto who = Fighter(words[0]);
    who->Get<Mover>()->StartTask(Fade(who, words.Number(1)));
});

const ScriptCommand shake("shake STRENGTH SECONDS", "the battlefield's camera", [](const Words& words) {
    Scenes::First<BattleCamera>()->Shake({{words.Number(0), words.Number(0)}, words.Number(1)});
});

}
}
