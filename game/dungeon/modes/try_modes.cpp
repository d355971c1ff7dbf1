/*
 * Sets up fights for trying out a hero, his looks or his skills on a field where fallen dummies
 * are replaced. A mode object holds the dungeon, the hero and the way back, and binds the set-up
 * steps through BeginTrySetup. Its AddLastStep then appends the finishing command, which changes
 * an adventure set-up into a try: it narrows the camera, listens for deaths and places the first
 * dummy. That command relies on the world, camera and main character made by the steps before it.
 * Leaving runs the callback which the mode gave to its interface logic.
 */
#include "game/dungeon/modes/try_modes.h"
#include "engine/core/guard.h"
#include "game/analytics/shop_events.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/gizmos.h"
#include "game/battle/effects/spawning.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/world/entity_world.h"
#include "game/config/hero_config.h"
#include "game/doors/main_scene_entry.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/hud/dungeon_interface.h"
#include "game/dungeon/modes/adventure_monsters.h"
#include "game/dungeon/popups/popup_helpers.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/dungeon/setup/finish_setup.h"
#include "game/dungeon/setup/spawn_commands.h"
#include "game/dungeon/stages/dungeon_systems.h"
#include "game/dungeon/stages/stage_commands.h"
#include "game/player_data/current_hero.h"
#include "game/shop/gallery/gallery_signals.h"
#include "game/ui_services/common_popups.h"

namespace dungeon {
namespace {

using app::SignalManager;
using player_data::CurrentHero;

constexpr float leftEdge = -3, gateAt = 20;
// Both places lie between leftEdge and gateAt, so a dummy stands within the camera's boundaries.
constexpr float dummyPlaces[] = {14, 2};
// SpawnDummy and MonstersBesideTheLayout both use these three numbers, so the monster announced
// and the monster spawned stay the same.
constexpr int dummyGroup = 1003, dummySubId = 1, dummyLevel = 2;
constexpr float attackOfAllies = 100;

// ---- The field

void SpawnDummy(int number) {
    // The places alternate: number 0 stands at x = 14, 1 at x = 2, 2 at x = 14 again.
    const Vector3 place{dummyPlaces[number % std::size(dummyPlaces)], 0, 0};
    RunSignal<SpawnMonsterSignal>()->Dispatch(
        {.position = place, .groupId = dummyGroup, .subId = dummySubId, .level = dummyLevel}, [](Ref<Entity> dummy) {
            // The spawn may hand over no entity, hence the test. With its skill component not
            // updating, the dummy stays a mere target.
            if (dummy) dummy->GetComponent<SkillComponent>()->enableUpdate = false;
        });
}

class CosmeticTestFinishSetupDungeonCmd : public AdventureModeFinishSetupDungeonCmd {
protected:
    bool EnableDungeonUpdate() override { return false; }

    void OnExecute() override {
        // The adventure steps run first, so that the changes below have the last word over the
        // interface and the systems.
        AdventureModeFinishSetupDungeonCmd::OnExecute();
        auto interface = DungeonService::Binder()->Get<DungeonInterfaceView>();
        interface->DisableTopRightContainer();
        interface->HideObjective(true);
        auto& systems = *DungeonService::World()->systemManager;
        systems.GetSystem<DungeonSystem>()->enableUpdate = false;
        InitGate();
        HoldCamera();
        // The listener is in place before the first dummy is spawned, so the death of that one is
        // already answered.
        ReplaceFallenDummies();
        systems.GetSystem<NewMonsterAISystem>()->enable = false;
        SpawnDummy(0);
        ModifyMainStat();
        // The hint waits for the start signal and is not shown during the set-up itself.
        RunSignal<OnDungeonStartSignal>()->Add(TellWhatThisIs);
    }

private:
    // It has no goal and no end.
    static void TellWhatThisIs() { ui_services::ShowFact(app::LocalizationText::GetString("TRY_FIELD_HINT")); }

    static void InitGate() {
        // Both effects stand at the same point, which is also the camera's right boundary, so the
        // view ends at the gate.
        for (auto effect : {EffectPathIndex::GateCollider, EffectPathIndex::GateIdle})
            SpawnEffect(HackToolsForEffector::Get()->GetEffectPath(effect), {gateAt, 0, 0});
    }

    static void HoldCamera() {
        auto camera = DungeonService::CameraEntity()->GetComponent<CameraComponent>();
        // Starts from the camera's present boundaries and replaces the two side points, which
        // gives a view from x = -3 to x = 20.
        camera->SetBoundaries(camera->GetBoundaries().SetRightPoint(true, gateAt).SetLeftPoint(true, leftEdge));
    }

    static void ReplaceFallenDummies() {
        // The count starts at 0 for the dummy already placed and is raised before use: the first
        // death spawns number 1 at x = 2, the second number 2 at x = 14. It lies behind a shared
        // pointer so that copies of the listener go on with one count.
        DamageCalculationSystem::ListenToEntityDeath([fallen = std::make_shared<int>()](Ref<Entity> entity) {
            entity->GetComponent<HealthComponent>()->ChangeToDeath(DeathReason::InstantKill);
            SpawnDummy(++*fallen);
        });
    }

    static void ModifyMainStat() {
        // This runs once, so it reaches the allies present at the end of the set-up and not those
        // who join later.
        for (Ref<Entity> ally : DungeonService::World()->groupManager->GetEntities(BattleUtils::ALLIANCE_GROUP)) {
            auto attack = ally->GetComponent<AttackComponent>();
            // The original and the current value are set together; otherwise the two would
            // disagree about the same ally's attack.
            attack->originalAttackDamage = attackOfAllies;
            attack->SetCurAttackDamage(attackOfAllies);
        }
    }
};

class CharacterTestFinishSetupDungeonCmd : public CosmeticTestFinishSetupDungeonCmd {
    Inject<IBattleModeLogic> battleModeLogic;

    void OnExecute() override {
        // The field is complete before anything is reported, so the early return below costs the
        // report and not the try.
        CosmeticTestFinishSetupDungeonCmd::OnExecute();
        auto selected = CurrentHero();
        if (!selected) return LogWarning("the try is not reported: no hero is selected");
        // The name is that of the hero being tried, taken from the mode, while the shop data below
        // describe the hero selected in the account.
        const auto name = config::CharacterName(battleModeLogic->MainCharacterData()->groupId);
        Guard(LogLevel::Error,
              [&] { services::SendShopAndIapTestHero(services::ShopAndIapData(selected), ToText(name)); });
    }
};

// ---- Its ends

Callback<> ToMainScene(Callback<> onArrival) {
    // Nothing is loaded until the returned callback is called. It keeps its own copy of onArrival,
    // so the caller's may be gone by then.
    return [onArrival] { SignalManager::Get<lobby::CheckAndLoadMainSceneSignal>()->Dispatch(true, onArrival, 0); };
}

Callback<> ToScreenOfCosmetics(bool isGalleryScene) {
    return ToMainScene([isGalleryScene] {
        LiftLoadingScreen();
        if (isGalleryScene) SignalManager::Get<items::ShowCosmeticGalleryPopupSignal>()->Dispatch();
        else ShowMainScreen();
    });
}

// Answers what to draw from the looks being tried and ignores the hero passed in, so his own
// equipment does not show through.
class CosmeticTestItemVisualInfo : public IEquippedEquipmentVisualInfo {
public:
    explicit CosmeticTestItemVisualInfo(CosmeticTestData looks) : looks(std::move(looks)) {}

    void GetWeaponInfo(Hero&, Visual& weapon, Visual& cosmetic) const override {
        weapon = looks.weapon;
        cosmetic = looks.cosmeticWeapon;
    }
    void GetHelmetInfo(Hero&, Visual& helmet, Visual& cosmetic) const override {
        helmet = looks.helmet;
        cosmetic = looks.cosmeticHelmet;
    }
    void GetChestArmorInfo(Hero&, Visual& chestArmor, Visual& cosmetic) const override {
        chestArmor = looks.chestArmor;
        cosmetic = looks.cosmeticChestArmor;
    }
    // Wings are optional in the looks: without them an empty Visual is returned.
    void GetWingInfo(Hero&, Visual& wing) const override { wing = looks.cosmeticWing.value_or(Visual()); }
    Ref<items::PetCollectData> GetPetCollectData(Hero&) const override { return looks.pet; }

private:
    CosmeticTestData looks;
};

}

// ---- What all tries answer

void TryBattleInterfaceLogic::InstantiateButtonInWinPopup(const Ref<GameObject>& parent) {
    // Must run before SetActiveButtonInWinPopup, which uses the button kept here.
    button = ui_services::Utils::AddChild("Theme/AmberButton", parent);
    button->name = "Leave";
    // Half the width as a float, so an odd width is not cut: 201 gives x = -100.5.
    button->SetLocalPosition({-float(button->Get<Sprite>()->Width()) / 2, 0});
    button->GetBelow<Label>()->text = app::LocalizationText::BTN_CLOSE;
    // The click holds a copy of the way back and not a pointer to this object.
    OnClick(button).Add([leave = Back] { leave(); });
}
void TryBattleInterfaceLogic::SetActiveButtonInWinPopup(bool active) { button->SetActive(active); }

void OnCharacterTestWinLogic::OnExecute() {
    auto parameter = GenerateDungeonWinParameter();
    // The cinematic data are built from the win parameter, so that has to be generated first.
    auto cinematic = Make<DungeonWinCinematicData>(*RunData(), *parameter);
    RunSignal<SetEnableWarningMaskSignal>()->Dispatch(false);
    RunSignal<ShowDungeonWinEffectSignal>()->Dispatch(parameter, cinematic);
}
Ref<DungeonWinParameter> OnCharacterTestWinLogic::GenerateDungeonWinParameter() {
    return RunData()->GenerateWinParameter();
}

void OnCharacterTestLoseLogic::OnExecute(DungeonLoseReason reason) {
    // Only the reason is passed; the other parameters, such as enableVideo, keep their defaults.
    RunSignal<ShowDungeonLosePopupSignal>()->Dispatch({reason});
}

// ---- The modes

TryModeLogic::TryModeLogic(const Ref<config::Dungeon>& dungeon, Ref<player_data::MainCharacterData> hero,
                           Callback<> onLeave)
    : AdventureModeLogic(dungeon, std::move(hero)) {
    // The three logics are set once the adventure base is built, so they stand in place of what it
    // may have chosen. The way back goes to the interface logic alone.
    interfaceLogic = Make<TryBattleInterfaceLogic>(dungeon, std::move(onLeave));
    winLogic = Make<OnCharacterTestWinLogic>();
    loseLogic = Make<OnCharacterTestLoseLogic>();
}

Ref<config::Dungeon> TryModeLogic::FirstDungeon() { return config::Dungeons()->GetDungeonInfo(1); }

std::vector<std::string> TryModeLogic::MonstersBesideTheLayout() const {
    // Gives "1003_1_2", the group, sub id and level that SpawnDummy asks for.
    return {fmt::format("{}_{}_{}", dummyGroup, dummySubId, dummyLevel)};
}

Ref<config::MonsterData> TryModeLogic::GenerateMonsterData(int groupId, int subId, int level) {
    return CampaignMonsterData(groupId, subId, level, CurrentlyEnterDungeonInfo()->GetDifficulty());
}

// Returns the same binding it has filled, so that the caller can append the closing step to the
// sequence.
CommandBinding& BeginTrySetup(Context& context) {
    auto& steps = BeginSetup(context);
    steps.To<InitBattleEnvironmentCmd>();
    AddWorldSteps(steps);
    steps.To<InitBattleGizmoDrawCmd>();
    AddPoolAndInterfaceSteps(steps);
    steps.To<InitBattleCameraCmd>();
    steps.To<SpawnMainCharacterCmd>();
    steps.To<InitDungeonSystemCmd>();
    steps.To<SetMainCameraTargetCmd>();
    return steps;
}

void TryModeLogic::ProtectMapBindingContext(Context& context) { AddLastStep(BeginTrySetup(context)); }
void TryModeLogic::AddLastStep(CommandBinding& steps) const { steps.To<CosmeticTestFinishSetupDungeonCmd>(); }

// Replaces the base's last step instead of adding a second one: this command derives from the
// cosmetic one and runs it first.
void CharacterTestModeLogic::AddLastStep(CommandBinding& steps) const {
    steps.To<CharacterTestFinishSetupDungeonCmd>();
}

// No hero is handed to the base, because MainCharacterData below looks up the selected one at each
// call.
CosmeticTestModeLogic::CosmeticTestModeLogic(const Ref<config::Dungeon>& dungeon, const CosmeticTestData& looks,
                                             bool isGalleryScene)
    : TryModeLogic(dungeon, {}, ToScreenOfCosmetics(isGalleryScene)) {
    visualInfo = Make<CosmeticTestItemVisualInfo>(looks);
}

Ref<player_data::MainCharacterData> CosmeticTestModeLogic::MainCharacterData() const { return CurrentHero(); }

// The base and the caller share `copy`, so the name and layout written here reach the mode too. A
// hero must be selected, as his data are read without a test.
TestSkillModeLogic::TestSkillModeLogic(const Ref<player_data::MainCharacterData>& copy, items::SkillPreset preset,
                                       Callback<> onReturn)
    : TryModeLogic(FirstDungeon(), copy, ToMainScene(std::move(onReturn))), preset(preset) {
    auto selected = CurrentHero();  // a working copy has neither his name nor his buttons
    copy->displayName = selected->displayName;
    copy->characterSkillData->SetControllerLayoutId(selected->characterSkillData->controllerLayoutId);
}

namespace {
// Turns the signal's two values into a mode for the first dungeon and asks for that dungeon to be
// loaded.
class TryLooksCmd : public Command {
    Inject<CosmeticTestData> looks;
    Inject<bool> fromGallery;
    void Execute() override {
        SignalManager::Get<LoadDungeonSignal>()->Dispatch(
            Make<CosmeticTestModeLogic>(TryModeLogic::FirstDungeon(), looks, fromGallery));
    }
};
const app::Feature feature("try looks",
                           [](Context& context) { context.commandBinder->Bind<TryLooksSignal>().To<TryLooksCmd>(); });
}

}
