#pragma once
#include "engine/scene/context.h"
#include "game/battle/input/joy_stick.h"

namespace battle {
class Entity;
}

namespace items {
enum class SkillPreset : int;
}
namespace player_data {
class MainCharacterData;
}

namespace dungeon {
using namespace engine;
using namespace battle;

class ButtonSkillView;
class HeroInput;

enum class ButtonSkillType : int { Skill1 = 0, Skill2, Skill3, Ultimate, Ancient1, Ancient2 };

// The application's: the player has chosen another arrangement.
class OnChangeControllerLayoutSignal : public Signal<> {};

// One arrangement of the buttons. Its objects only mark places and scales, from the lower right corner.
class SkillInputLayoutTemplate : public Component {
    RECORD(SkillInputLayoutTemplate, Component)
    FIELD(Ref<GameObject>, btn_jump);
    FIELD(Ref<GameObject>, btn_dash);
    FIELD(Ref<GameObject>, btn_attack);
    FIELD(std::vector<Ref<GameObject>>, skillContainers);  // by ButtonSkillType
};

using SkillButtons = std::vector<Ref<ButtonSkillView>>;  // by ButtonSkillType
SkillButtons MakeSkillButtons(const std::vector<Ref<GameObject>>& containers);
void ShowActiveSkills(const SkillButtons& buttons, const player_data::MainCharacterData& hero,
                      items::SkillPreset preset);
void ShowAncientSkills(const SkillButtons& buttons, const player_data::MainCharacterData& hero);
// Moves it to a place of a template. Its touch area keeps its size on the screen.
void MoveLike(const Ref<GameObject>& container, const Ref<GameObject>& mark);

// The stick and the buttons with which the player leads his hero.
class UserButtonInputLayout : public View {
    RECORD(UserButtonInputLayout, View)
    FIELD(Ref<battle::JoyStick>, JoyStick);
    FIELD(Ref<GameObject>, btn_jump);
    FIELD(Ref<GameObject>, btn_dash);
    FIELD(Ref<GameObject>, btn_attack);
    FIELD(Ref<GameObject>, container_jump);
    FIELD(Ref<GameObject>, container_dash);
    FIELD(Ref<GameObject>, container_attack);
    FIELD(std::vector<Ref<GameObject>>, skillContainers);  // by ButtonSkillType
    FIELD(std::vector<std::string>, skillKeys);            // by ButtonSkillType

    // ---- From the hero's loadout and choice
    void Init();
    void InitActiveSkills();
    void InitAncientSkills();
    void LoadButtonTemplate();
    void OnSpawnMainCharacter(Ref<Entity> entity);

    Ref<HeroInput> hero;
    SkillButtons skillButtons;

    // ---- For lessons
    void HideAllButton(bool hide);
    void ShowJoyStick();
    void StopMoveJoyStick();
    void ShowButtonAttack() { btn_attack->SetActive(true); }
    void ShowButtonJump() { btn_jump->SetActive(true); }
    void ShowButtonDash() { btn_dash->SetActive(true); }
    void ShowButtonSkill(std::vector<ButtonSkillType> types);  // and hides the others

    // ---- In the arcane form the hero has two skills of its own, and can't jump
    void ChangeToArcaneForm(Ref<Entity> entity);
    void BackToNormalForm(Ref<Entity> entity);

protected:
    void OnCreate() override;

private:
    struct CacheSpriteInfo {
        Ref<Sprite> sprite;
        int width, height;
        std::string icon;
        Ref<Atlas> atlas;
    };
    void MappingButtonsFromTemplate(const SkillInputLayoutTemplate& layout);
    void WireButtons();
    bool IsHero(const Ref<Entity>& entity) const;
    void CacheSprite(const Ref<Sprite>& sprite);
    std::vector<Ref<GameObject>> ButtonsLockedInArcaneForm() const;
    void PlayAttackFx();

    std::vector<CacheSpriteInfo> cacheSpriteInfos;
    Ref<GameObject> fxBtnAttack;
};

// Controls that shrink while the player fights by keys: the buttons towards their corner of the screen, the stick and
// the potion each in its place. Once he moves the mouse, and for good once a finger touches any of them, they are to be
// large again. The stick is so at once. But a hand must find each button where the eye has seen it, so the others wait
// until it clicks a button elsewhere, such as one of a pause, or until the next fight.
class ControlsCorner : public Component {
    RECORD(ControlsCorner, Component)
    FIELD(std::vector<Ref<Widget>>, hidden);  // of no use beside keys
    bool IsShrunk() const { return shrunk > 0; }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Touched(const Ref<GameObject>& object, bool isClick);
    bool isSmall = false;    // or is about to be
    bool isTouched = false;  // any corner
    float shrunk = 0;
};

// Names the key that presses the touch area above it, once the player has used any such key; until he uses fingers
// alone.
class KeyHint : public Component {
    RECORD(KeyHint, Component)
    FIELD(Ref<Label>, label);
    FIELD(std::vector<std::string>, keys);                   // for the stick; the first is named
    static bool IsFoughtByKeys() { return isFoughtByKeys; }  // not only run; since the mouse was last moved

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    static inline bool isKeyboardUsed = false, isFoughtByKeys = false;
    static inline double lastPress = 0;
};

}
