// Components for trying weapons, skills and effects in a running scene. No screen of the game uses them.
#include "game/battle/board/dungeon_service.h"
#include "game/battle/models/dressing.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/fighter/equipped_skills.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/config/items/equipment_visuals.h"
#include "game/fighters/templates/hero_assembly.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/worn_equipment.h"

namespace devtools {
namespace {

using namespace engine;
using battle::DungeonService;
using items::EquipmentType;
using items::Rarity;

// Forces what is typed into its fields upon the hero, twice a second.
class Override : public Component {
    RECORD(Override, Component)
    FIELD(int, counter) = 0;

protected:
    virtual void Force() {}
    void OnFrame() override {
        // The counter runs from 0 to 29 and Force is called when it is back at 0, which is each
        // 30th frame. That makes twice a second at 60 frames a second, and once at 30.
        counter = (counter + 1) % 30;
        if (counter != 0) return;
        try {
            Force();
        } catch (const std::exception&) {  // a half-typed value is no error
        }
    }
};

// His first active skill.
class SkillIdOverride : public Override {
    RECORD(SkillIdOverride, Override)
    FIELD(std::string, skillId);

protected:
    void Force() override {
        // The component may sit in a scene without a battle, or run before the hero is there.
        if (!DungeonService::World() || !DungeonService::MainCharacter()) return;
        auto hero = DungeonService::MainCharacter();
        auto equipped = hero->GetComponent<battle::SkillComponent>()->equippedSkills;
        // A skill is taken only from the configs on the hero's own model. With an id that none of
        // them holds, his present skill stays.
        for (auto& authored : ModelOf(hero)->All<battle::SkillEventFrameConfig>())
            if (std::ranges::count(authored->skillConfigs, skillId, [](auto& skill) { return skill->skillStatsId; }))
                equipped->ChangeActiveSkill(battle::CreateEquipSkill(skillId, *authored), 0);
    }
};

// The look and rarity of the weapon that he wears. The change is saved with it.
class WeaponIdOverride : public Override {
    RECORD(WeaponIdOverride, Override)
    FIELD(int, weaponId) = 0;
    FIELD(Rarity, rarity) = Rarity::DAMAGED;
    FIELD(int, previousWeaponId) = 0;
    FIELD(int, weaponCosmeticId) = 0;
    FIELD(Rarity, previousRarity) = Rarity::DAMAGED;
    FIELD(Rarity, cosmeticWeaponRarity) = Rarity::DAMAGED;

protected:
    void Force() override {
        auto hero = player_data::CurrentHero();
        if (!hero) return;
        const bool changed =
            Change(*items::EquipmentTools::GetEquipmentEquippedInSlot(*hero, EquipmentType::WEAPON)->configId);
        // The cosmetic fields are filled from what he wears, so typing into them has no effect
        // while he has a cosmetic weapon on.
        if (auto cosmetic = items::EquipmentTools::GetEquipmentEquippedInSlot(*hero, EquipmentType::COSMETIC_WEAPON)) {
            weaponCosmeticId = cosmetic->configId->visualId;
            cosmeticWeaponRarity = cosmetic->Rarity();
        }
        // The model is rebuilt only after a real change and only when the hero stands in a battle.
        // Otherwise the weapon would be replaced on each pass.
        if (!changed || !DungeonService::MainCharacter()) return;
        battle::ReplaceCharacterWeapon({hero->groupId, hero->subId, ModelOf(DungeonService::MainCharacter()), true},
                                       {weaponId, rarity, true}, {weaponCosmeticId, cosmeticWeaponRarity, true},
                                       *config::GetConfig<config::EquipmentVisualConfig>());
    }

private:
    // Compares the fields with those of the last pass. With 12 typed over 0, exchange returns 0,
    // which differs, so the look is set; on the next pass it returns 12 and nothing happens. As
    // the fields and their previous values start out equal, the weapon stays untouched until
    // something is typed.
    bool Change(items::EquipmentConfigId& weapon) {
        const bool otherLook = std::exchange(previousWeaponId, weaponId) != weaponId;
        // Done in a statement of its own, so that the previous rarity is brought up to date even
        // when the look has changed as well.
        const bool otherRarity = std::exchange(previousRarity, rarity) != rarity;
        if (otherLook) weapon.SetVisualId(weaponId);
        if (otherRarity) weapon.Rarity = rarity;
        return otherLook || otherRarity;
    }
};

// On an item's model: each rarity adds an effect to those of the lower ones.
class EquipmentEffectEditor : public Component {
    RECORD(EquipmentEffectEditor, Component)
    FIELD(Ref<GameObject>, common);
    FIELD(Ref<GameObject>, uncommon);
    FIELD(Ref<GameObject>, magic);
    FIELD(Ref<GameObject>, rare);
    FIELD(Ref<GameObject>, legendary);

    void ShowFx(Rarity rarity) {
        int rank = 0;
        // The order must follow the numbers of Rarity, since the place in this list is compared
        // with them. For a rarity numbered 2 the first three effects are on and the last two off.
        for (auto& effect : {common, uncommon, magic, rare, legendary}) {
            if (effect) effect->SetActive(rank <= int(rarity));
            // Also counted for an effect that isn't set, so that those after it keep their rank.
            ++rank;
        }
    }
};

// What a test scene wants to be given.
class EquipmentTest : public Component {
    RECORD(EquipmentTest, Component)
    FIELD(items::EquipmentType, EquipmentType) = items::EquipmentType::WEAPON;
    FIELD(items::Rarity, Rarity) = items::Rarity::DAMAGED;
    FIELD(int, visualId) = 0;
};

class RuneSlotTest : public Component {
    RECORD(RuneSlotTest, Component)
    FIELD(items::RuneType, runeType) = items::RuneType::OFFENSE;
    FIELD(items::RuneRarity, runeRarity) = items::RuneRarity::DAMAGED;
    FIELD(int, equipmentCollectId) = 0;
    FIELD(int, slotIndex) = 0;
};

// Override is left out: it is merely a base, and its own Force does nothing.
Registered<SkillIdOverride, WeaponIdOverride, EquipmentEffectEditor, EquipmentTest, RuneSlotTest> aids;

}
}
