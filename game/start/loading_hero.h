#pragma once
#include "engine/core/random.h"
#include "engine/ui/widgets.h"
#include "game/records/items/item_types.h"

namespace battle {
struct DisplayCharacterInfo;
}

// The hero who poses on the loading screen.
namespace start {
using namespace engine;

// What the loading screen shows is drawn from these, so that the game's own draws stay as they are.
Random& LoadingSceneDraws();

// A camera of his own sees the hero, so he doesn't fade with the picture behind him.
void FadeHero(const Ref<GameObject>& hero, float from, float to, float seconds, Callback<> end = {});

// One frame of a clip.
struct LoadingSceneCharacterAnimation {
    RECORD(LoadingSceneCharacterAnimation)
    FIELD(std::string, animationName) = "Idle";
    FIELD(int, frame) = 0;
    FIELD(Vector3, rotate);
    FIELD(bool, enable) = true;
};

struct LoadingSceneCharacterConfig {
    RECORD(LoadingSceneCharacterConfig)
    FIELD(int, groupId) = 0;
    FIELD(float, relativePosY) = 0.5f;  // across the screen, despite its name
    FIELD(float, absolutePosY) = 0;
    FIELD(float, relativePosX) = 0;  // from below
    FIELD(float, absolutePosX) = 0;
    FIELD(float, scale) = 200;    // units of the interface for one of the world
    FIELD(Vector2, outlineSize);  // of his title, as the colours
    FIELD(Color, outlineColor);
    FIELD(Color, mainColor);
    FIELD(std::vector<LoadingSceneCharacterAnimation>, Animations);
};

struct LoadingSceneCharacterEquipment {
    RECORD(LoadingSceneCharacterEquipment)
    FIELD(items::EquipmentType, EquipmentType) = items::EquipmentType::WEAPON;
    FIELD(int, visualId) = 0;
};

struct LoadingSceneCharacterSetEquipment {
    RECORD(LoadingSceneCharacterSetEquipment)
    FIELD(std::string, name);
    FIELD(std::vector<LoadingSceneCharacterEquipment>, list);
};

// Settings/LoadingSceneHeroes
class LoadingSceneHeroes : public Object {
    RECORD(LoadingSceneHeroes)
    FIELD(std::vector<LoadingSceneCharacterConfig>, CharacterConfigs);
    FIELD(std::vector<LoadingSceneCharacterSetEquipment>, sets);
    const LoadingSceneCharacterConfig* GetCharacterConfig(int groupId) const;  // or none
};

// Shows a hero in one of the sets and one of his poses, with his title.
class LoadingSceneCharacterControl : public Component {
    RECORD(LoadingSceneCharacterControl, Component)
    FIELD(Ref<Widget>, modelRoot);  // where his feet are
    FIELD(Ref<Label>, lbTitle);
    FIELD(Ref<GameObject>, root3D);

    void Active(int groupId);
    static std::string GetTitle(int groupId);
    static battle::DisplayCharacterInfo GetDisplayCharacterInfo();

private:
    Routine Display(LoadingSceneCharacterConfig hero);
    void Pose(const Ref<GameObject>& figure, const LoadingSceneCharacterConfig& hero);
    Ref<GameObject> model;
};

}
