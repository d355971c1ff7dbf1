#pragma once
#include "engine/scene/scene.h"

namespace tutorial {
using namespace engine;

class TutorialContainer;

// What a pointer can point at.
ENUM(TutAnchorObject, NONE = 0, BTN_ATTACK, BTN_JOYSTICK, BTN_OPEN_INVENTORY, WEAPON_EQUIPPED, BTN_UPGRADE_EQUIPMENT,
     BTN_BACK, BTN_ADVENTURE, BTN_NODE_1_1, BTN_NODE_START, BTN_ACHIEVEMENT, BTN_CLAIM_FRIST_ACHIEVEMENT,
     BTN_SHOW_SKILL, BTN_INVEST_POWER_RUNE, BTN_RESET_SKILL, BTN_DUNGEON_JUMP, BTN_DUNGEON_DASH, BTN_DUNGEON_SKILL,
     BTN_LOBBY, INVENTORY_HIGHEST_WEAPON, BTN_EQUIP, BTN_OPEN_MASTERY, BTN_TRAIN_MASTERY, BTN_CHALLENGEMAP,
     BTN_DUEL_ARENA, BTN_START_ARENA, BTN_OPEN_SEASONAL_REWARD, BTN_SELECT_MASTERY, INVENTORY_RUNE, BTN_SAVE_SKILL,
     BTN_BLOODY_TOWER, BTN_NEXT_DUNGEON, BTN_NODE_1_2, BTN_NODE_1_3, BTN_BLOODYTOWER_START, BTN_RAID_BOSS,
     BTN_DUNGEON_SKILL_ULTIMATE)

// Makes its object the anchor of a kind while it is shown, so several screens may each have one of that kind.
class TutAnchorView : public Component {
    RECORD(TutAnchorView, Component)
    FIELD(TutAnchorObject, type) = TutAnchorObject::NONE;

    static void Mark(const Ref<GameObject>& button, TutAnchorObject kind);  // the object that feels the finger

protected:
    void OnFrame() override;
};

struct TutorialTools {
    static void SetAnchorObj(TutAnchorObject kind, const Ref<GameObject>& object);
    static void SetFinder(TutAnchorObject kind, Ref<GameObject> (*find)());  // for what no button marks
    static Ref<GameObject> GetAnchorObj(TutAnchorObject kind);               // may be none

    static Ref<TutorialContainer> GetTutorialContainer();   // made anew in each scene
    static Ref<TutorialContainer> FindTutorialContainer();  // none until then
};

}
