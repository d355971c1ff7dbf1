/*
 * Plays out fights in a scene from commands given as lists of words. The command "battlefield" has
 * to come first: it loads an empty scene and puts in the map and a camera that carries Battle.
 * Other commands then place fighters by name and set their speeds, clips and effects. The commands
 * themselves don't move a fighter along: Battle does so in the steps of its simulated time, by
 * calling Move on each Mover and then advancing the camera.
 */
#include "tests/battlefield.h"
#include "engine/render/battle_camera.h"
#include "engine/render/clips.h"
#include "engine/scene/loop.h"
#include "engine/scene/physics.h"
#include "game/app/time_engines.h"

using namespace engine;

namespace {

// The radius is that of the ball with which Move feels for walls and ground. Its centre is 1 above
// the fighter's feet, so it ends half a unit above them.
constexpr float gravity = 32, radius = 0.5f;
const LayerMask walkable = Mask(Layer::HardBlock, Layer::SoftBlock, Layer::Gate);

// Moves its fighter as a player sees it in the game: along the ground, through the air, against a wall.
class Mover : public Component {
    RECORD(Mover, Component)
    Vector2 speed;
    // Set by playing "Die" and cleared by playing anything else. It keeps OnFrame from going back
    // to "Idle" when the clip ends.
    bool dead = false;
    void Move() {
        Vector3 way{speed.x * Time::step, 0, 0}, heart = gameObject->Position() + Vector3{0, 1, 0};
        // At a wall this step's way is dropped whole, and the speed stays 0 until the next "speed"
        // command.
        if (Physics::SphereCast(heart, radius, way, way.Length(), walkable)) speed.x = way.x = 0;
        gameObject->SetPosition(gameObject->Position() + way);
        // Before the search for ground, so that a standing fighter has a small downward speed and
        // finds the ground again in each step.
        speed.y -= gravity * Time::step;
        way = {0, speed.y * Time::step, 0};
        // Looked for only while falling, so a leap isn't caught by the ground it starts from. The
        // cast reaches just as far as this step falls.
        auto ground = speed.y < 0 ? Physics::SphereCast(heart, radius, way, 1 - radius - way.y, walkable) : RayHit();
        // Puts the feet exactly on the ground. If they are 0.1 above it, the ball travels 0.6 and
        // way.y becomes 1 - 0.5 - 0.6 = -0.1; if they are 0.1 below, it travels 0.4 and they are
        // lifted by 0.1.
        if (ground) way.y = 1 - radius - ground.distance;
        gameObject->SetPosition(gameObject->Position() + way);
        if (ground) speed.y = 0;
    }

protected:
    void OnFrame() override {
        if (auto player = Get<ClipPlayer>(); !dead && !player->Playing()) player->CrossFade("Idle", 0.15f);
    }
};
Registered<Mover> mover;

// Moves them all as the game does, in its steps.
class Battle : public Component, public app::SimTimeObserver {
    RECORD(Battle, Component)
    void OnSimTime(std::uint32_t) override {
        for (auto& fighter : Scenes::All<Mover>()) fighter->Move();
        // After the fighters, so that the camera works with their positions of this step.
        Scenes::First<BattleCamera>()->Advance(Time::step);
    }

protected:
    void OnStart() override { time.observers.Add(Ref<app::SimTimeObserver>(this, GetLife())); }
    void OnStep() override { time.OnUpdate(); }

private:
    app::SimTimeEngine time{20};
};
Registered<Battle> battle;

Ref<GameObject> Fighter(const std::string& name) {
    auto fighter = Scenes::Find(name);
    if (!fighter) Raise(ErrorKind::MissingKey, "there is no fighter " + name);
    return fighter;
}

Ref<GameObject> Place(const std::string& path) {
    auto stored = Assets::Load<GameObject>(path);
    if (!stored) Raise(ErrorKind::MissingKey, "there is no " + path);
    // A copy, so that the names, layers and components given to it later don't change the loaded
    // asset.
    return Copy(stored);
}

void Paint(const Ref<GameObject>& fighter, const char* property, float value) {
    for (auto& surface : fighter->AllBelow<Renderer>()) surface->OwnMaterial()->SetFloat(property, value);
}
// Holds its own reference to the fighter, as the coroutine goes on after the caller's is gone. Of
// two flashes that overlap, the end of the first also ends the second.
Routine Flash(Ref<GameObject> fighter) {
    Paint(fighter, "_flashValue", 0.8f);
    co_yield Seconds{0.07f};
    Paint(fighter, "_flashValue", 0);
}
Routine Fade(Ref<GameObject> fighter, float seconds) {
    // Takes the given seconds whatever the frame rate: over 0.5 seconds, a frame of 0.1 lowers
    // alpha by 0.2. With 0 seconds the loop ends after one frame, and the fighter is destroyed.
    for (float alpha = 1; alpha > 0; alpha -= Time::Delta() / seconds) {
        Paint(fighter, "_Alpha", alpha);
        co_yield NextFrame{};
    }
    fighter->Destroy();
}

}

bool RunOnBattlefield(const std::vector<std::string>& words) {
    auto& command = words[0];
    // A missing number counts as 0, while a missing name or path makes words.at throw. The list
    // must hold at least the command.
    auto number = [&](std::size_t i) { return i < words.size() ? std::stof(words[i]) : 0; };
    if (command == "battlefield") {
        Assets::Put("Scenes/Battlefield", ".template.json", R"({"children": []})");
        Scenes::Load("Battlefield");
        Loop::Frame();
        Place("MapConfig/" + words.at(1) + "/Terrain/" + words.at(2));
        Place("MapConfig/" + words.at(1) + "/TerrainCollider/Stages1");
        Place("MapConfig/Camera/Default")->Add<Battle>();
    } else if (command == "fighter") {
        auto fighter = Place(words.at(2));
        fighter->name = words[1];
        fighter->SetLayer(Layer::NormalEntity);
        fighter->SetPosition({number(3), 0, 0});
        // A fifth word, whatever it says, turns the fighter round.
        if (words.size() > 4) fighter->SetLocalEulerAngles({0, 180, 0});
        fighter->Add<Mover>();
    } else if (command == "follow") {
        auto camera = Scenes::First<BattleCamera>();
        camera->Follow(Fighter(words.at(1)));
        camera->MoveToTargets();
    } else if (command == "play") {
        auto player = Fighter(words.at(1))->Get<ClipPlayer>();
        player->Stop(words.at(2));
        player->CrossFade(words[2], 0.08f);
        Fighter(words[1])->Get<Mover>()->dead = words[2] == "Die";
    } else if (command == "speed") Fighter(words.at(1))->Get<Mover>()->speed.x = number(2);
    else if (command == "leap") Fighter(words.at(1))->Get<Mover>()->speed.y = number(2);
    else if (command == "effect") {
        auto fighter = Fighter(words.at(2));
        auto effect = Place(words[1]);
        effect->SetLayer(Layer::NormalEntity);
        effect->SetLocalEulerAngles(fighter->LocalEulerAngles());
        // The height comes before the distance along x, and both are measured from the fighter as
        // he is turned. For one at x = 3, height 1 and distance 2 give x = 5, or x = 1 if he is
        // turned round.
        effect->SetPosition(fighter->World().Point({number(4), number(3), 0}));
    } else if (command == "flash") Fighter(words.at(1))->Get<Mover>()->StartTask(Flash(Fighter(words[1])));
    else if (command == "fade") Fighter(words.at(1))->Get<Mover>()->StartTask(Fade(Fighter(words[1]), number(2)));
    else if (command == "shake") Scenes::First<BattleCamera>()->Shake({{number(1), number(1)}, number(2)});
    else return false;
    return true;
}
