// What the interface, the stages and the skills ask of a run while it is played.
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "game/analytics/run_events.h"
#include "game/app/coroutiner.h"
#include "game/app/service.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/board/item_cooldowns.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/hud/hud_mediator.h"
#include "game/battle/input/input_system.h"
#include "game/battle/movement/character_input.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/modifiers/blessings.h"
#include "game/battle/skills/modifiers/status_icons.h"
#include "game/battle/terms/modifier_visual_type.h"
#include "game/battle/world/entity_world.h"
#include "game/config/game_constants.h"
#include "game/doors/boost_items.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/player_data/gear/worn_ancients.h"
#include "game/records/character_data.h"
#include "game/records/items/inventory.h"
#include "game/ui_services/sound_manager.h"

namespace dungeon {
namespace {

// ---- The potion

class UseHpPotionCmd : public Command {
    static constexpr auto potion = items::BoostItemType::HpPotion;
    Inject<int> count;
    Inject<IBattleModeLogic> mode;
    Inject<OnUseHpPotionSuccessSignal> onUsed;
    Inject<UpdateMainCharacterHealthSignal> updateHealth;

    // A refused potion leaves the run's count, the cooldown and the inventory untouched, because
    // the check comes first. Once it passes, all three are brought up to date before onUsed goes
    // out, so that its listeners read settled figures.
    void Execute() override {
        if (!MayDrink()) return;
        RunData()->UseHpPotion();
        Cooldowns()->ResetCooldown(SkillCooldownManager::HP_POTION);
        Inventory().ConsumeBoostItem(potion);
        onUsed->Dispatch();

        auto hero = DungeonService::MainCharacter();
        auto health = hero->GetComponent<HealthComponent>();
        // The metric is sent ahead of Heal, so the health it is given is still that from before
        // the potion.
        Guard(LogLevel::Error, [&] { mode->SendUseHpPotionMetric(mode->MainCharacterData(), *health); });
        // Both factors become floats before they are multiplied: a configured value of 30 and a
        // count of 2 add a modifier of 60.
        Heal(hero, float(config::GetConfig<config::GameConfigConstant>()->config.hpPotionValue) * float(*count));
        // Sent as a share of the displayed maximum, not in points, and read only after the
        // modifier has been added.
        updateHealth->Dispatch(health->CurHealth() / health->MaxHpForDisplay());
        app::Service::Get<ui_services::SoundManager>()->PlaySfx(ui_services::UISfx::HP_POTION);
        services::UseHpPotionOfPlayerProgressionDieInDungeonMode();
    }

    bool MayDrink() {
        if (Cooldowns()->GetCooldown(SkillCooldownManager::HP_POTION) > 0) return false;
        if (Inventory().GetQuantityOfBoostItem(potion) < 1) return false;
        if (!IsUsedBoostItem(potion, mode->BattleMode())) return false;
        // A limit below 1 means that there is none. With a limit of 3, the third potion passes
        // because 2 used is less than 3, and the fourth is refused.
        int most = BattleUtils::GetMaxHpPotionQuantity();
        return most < 1 || RunData()->GetNumOfHpPotionUsed() < most;
    }

    // The potion heals through a modifier on the character and doesn't write to HealthComponent
    // itself, so the target needs a SkillComponent.
    static void Heal(const Ref<Entity>& hero, float percentage) {
        InstantHpInfo info{percentage, 0, HackToolsForEffector::Get()->GetEffectPath(EffectPathIndex::HpLoop)};
        hero->GetComponent<SkillComponent>()->character->AddModifier(Make<InstantHpModifier>(info, hero));
    }

    // Returned by reference, so that ConsumeBoostItem changes the character's own record and not a
    // copy.
    items::InventoryData& Inventory() { return *mode->MainCharacterData()->inventoryData; }
    static Ref<SkillCooldownManager> Cooldowns() {
        return DungeonService::GetEntry<SkillCooldownManager>(DungeonBlackBoardName::SKILL_COOLDOWN_MANAGER);
    }
};

// ---- Input and minds

class DisableInputAndAICmd : public Command {
    Inject<bool> disable;
    Inject<StopAllAISignal> stopAllAI;
    // The flag works both ways: true stops the input system and the monsters' minds, false sets
    // them going again.
    void Execute() override {
        stopAllAI->Dispatch(disable);
        DungeonService::World()->systemManager->GetSystem<UniversalInputSystem>()->enable = !disable;
        // Inputs are released on switching off as well as on switching on, so that nothing held
        // before the change carries over into what follows.
        ReleaseInputsOf(BattleUtils::ALLIANCE_GROUP);
        ReleaseInputsOf(BattleUtils::ENEMY_GROUP);
    }

    static void ReleaseInputsOf(std::string_view group) {
        for (Ref<Entity> fighter : DungeonService::World()->groupManager->GetEntities(group)) {
            // A group can hold entities without an input component, and these are passed over.
            if (!BattleUtils::IsValidEntity<CharacterInputComponent>(fighter)) continue;
            auto& input = fighter->GetComponent<CharacterInputComponent>()->characterInput;
            input->ReleaseAllInput();
            input->ForgetNextBlow();
        }
    }
};

class StopAllAICmd : public Command {
    Inject<bool> stop;
    // The flag is turned round here: stopping with true sets enable to false. It switches the
    // whole system, where SetEnableAICmd touches only the main character's component.
    void Execute() override { DungeonService::World()->systemManager->GetSystem<NewMonsterAISystem>()->enable = !stop; }
};

class SetEnableAICmd : public Command {
    Inject<bool> enable;
    void Execute() override {
        auto hero = DungeonService::MainCharacter();
        // With no main character there is nothing to switch, and the signal is dropped.
        if (!hero) return;
        auto mind = hero->GetComponent<NewMonsterAIComponent>();
        if (enable) mind->SetEnable(true);
        else mind->Stop();
    }
};

// ---- Counting

class ClickButtonSkillCmd : public Command {
    // Only the run's data is told of the use; the skill isn't cast here.
    void Execute() override { RunData()->DungeonSkillUsed(); }
};

class OnUsedAncientSkillCmd : public Command {
    Inject<OnUsedAncientSkillParams> params;
    Inject<IBattleModeLogic> mode;
    void Execute() override {
        // The signal carries a config id. The skills below are compared by the plain skillId
        // within it, so it has to be taken apart first.
        int skillId = items::AncientSkillConfigId(params->skillId).skillId;
        for (auto& ancient : items::AncientUtils::GetEquippedAncients(*mode->MainCharacterData()))
            for (auto& skill : ancient->GetAncientSkillsWithCharge())
                if (skill.id == skillId) return ancient->AddUsedCharge();
        LogError("Ancient doesn't exist");
    }
};

// ---- The arcane form's icon and texts

class ArcaneFormModifierVisualInfo : public IModifierVisualInfo {
public:
    // The icon has no clock of its own. It starts at 0 and keeps the last time it was given until
    // the next UpdateArcaneFormRemainingDurationSignal.
    void UpdateReamingTime(float newRemainingTime) { remaining = newRemainingTime; }
    float TimeRemaining() const override { return remaining; }
    ModifierVisualType Type() const override { return ModifierVisualType::ArcaneForm; }
    bool IsPassive() const override { return false; }

private:
    float remaining = 0;
};

// The shared part of the arcane form's commands. None of them keeps the icon: it lives in the
// entity's ModifierCacheComponent and is looked up anew for each signal.
class ArcaneFormCmd : public Command {
protected:
    Inject<Entity> entity;
    Ref<ModifierCacheComponent> Icons() const { return entity->GetComponent<ModifierCacheComponent>(); }
    // Comes back empty when the entity shows no arcane icon, so callers test it before use.
    Ref<ArcaneFormModifierVisualInfo> Icon() const {
        return Cast<ArcaneFormModifierVisualInfo>(Icons()->GetSpecialModifier(ModifierVisualType::ArcaneForm));
    }
};

class ChangeToArcaneFormCmd : public ArcaneFormCmd {
    // This has to come before the updates of the remaining time, which do nothing while there is
    // no icon.
    void Execute() override { Icons()->AddSpecialModifierVisualInfo(Make<ArcaneFormModifierVisualInfo>()); }
};

class UpdateArcaneFormRemainingDurationCmd : public ArcaneFormCmd {
    Inject<float> remainingTime;
    void Execute() override {
        if (auto icon = Icon()) icon->UpdateReamingTime(remainingTime);
    }
};

class BackToNormalFormCmd : public ArcaneFormCmd {
    void Execute() override {
        // A second return to normal form, or one without a change before it, finds no icon and
        // leaves the others alone.
        if (auto icon = Icon()) Icons()->RemoveSpecialModifier(icon);
    }
};

class ArcaneFormReduceDurationByTakingDamageCmd : public ArcaneFormCmd {
    Inject<float> duration;
    void Execute() override {
        app::VORNCoroutiner::StartCoroutine(Show(entity->GetComponent<HUDMediatorComponent>(), duration));
    }

    // Both arguments are taken by value, because the coroutine goes on after Execute has returned.
    // A duration of 1.5 is shown as "-1.5s".
    static Routine Show(Ref<HUDMediatorComponent> hud, float seconds) {
        co_yield NextFrame{};
        co_yield NextFrame{};
        // Tested after the two frames and not before them, since the HUD may have gone in the
        // meantime.
        if (hud) hud->ShowEffectText(fmt::format("-{}s", seconds), HUDTextType::ARCANE_FORM_DURATION_DEDUCT);
    }
};

// What a signal is dispatched with reaches its command through the Inject fields, matched by type:
// the bool of StopAllAISignal becomes stop. A new command needs its line here to be run by its
// signal.
void BindPlay(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<UseHpPotionSignal>().To<UseHpPotionCmd>();
    commands.Bind<DisableInputAndAISignal>().To<DisableInputAndAICmd>();
    commands.Bind<StopAllAISignal>().To<StopAllAICmd>();
    commands.Bind<SetEnableAISignal>().To<SetEnableAICmd>();
    commands.Bind<ClickButtonSkillSignal>().To<ClickButtonSkillCmd>();
    commands.Bind<OnUsedAncientSkillSignal>().To<OnUsedAncientSkillCmd>();
    commands.Bind<ChangeToArcaneFormSignal>().To<ChangeToArcaneFormCmd>();
    commands.Bind<UpdateArcaneFormRemainingDurationSignal>().To<UpdateArcaneFormRemainingDurationCmd>();
    commands.Bind<BackToNormalFormSignal>().To<BackToNormalFormCmd>();
    commands.Bind<ArcaneFormReduceDurationByTakingDamageSignal>().To<ArcaneFormReduceDurationByTakingDamageCmd>();
}
// A constant at namespace scope, so BindPlay is handed over while statics are initialised and
// nothing in the code above has to call it.
const Bindings bindings("play", BindPlay);

}
}
