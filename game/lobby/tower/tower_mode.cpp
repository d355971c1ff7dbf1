/*
 * Runs one tower floor as a battle. The mode logic hands the floor's info to the parts that find
 * its assets, word its interface and settle its end, and lists the setup steps that build the
 * battlefield. A victory first works out rewards from the stars held so far, then clears the
 * floor, gives the rewards and saves; a defeat only reports and shows its popup. The floor last
 * entered and the one newly opened are left in Places, where the tower's screen picks them up.
 */
#include "game/lobby/tower/tower_mode.h"
#include "engine/scene/context.h"
#include "engine/ui/lists.h"
#include "game/analytics/run_events.h"
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/bag/runes/rune_utils.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/effects/gizmos.h"
#include "game/config/items/rune_tables.h"
#include "game/doors/campaign_signals.h"
#include "game/doors/deeds.h"
#include "game/doors/last_places.h"
#include "game/doors/tower_signals.h"
#include "game/doors/tower_utils.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/layout/mix_adapter.h"
#include "game/dungeon/results/adventure_end.h"
#include "game/dungeon/results/run_end.h"
#include "game/dungeon/setup/finish_setup.h"
#include "game/dungeon/setup/spawn_commands.h"
#include "game/dungeon/stages/stage_commands.h"
#include "game/items/display/place_texts.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/goals/achievement_logic.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/records/soul_change_sources.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace dungeon {
namespace {

using app::LocalizationText;
using app::SignalManager;
using config::BloodyTowerFloorInfo;
using lobby::BloodyTowerUtils;
using player_data::CurrentHero;
using player_data::ItemInfo;
using player_data::ItemType;
using player_data::RewardReason;
using player_data::SoulChangeSources;
using player_data::SourceText;

Ref<config::BloodyTowerConfig> Tower() { return BloodyTowerUtils::GetBloodyTowerConfig(); }
// The common way back to the tower's screen, from the win popup's button and from the exits of the
// pause and lose popups.
void ShowTower() { SignalManager::Get<lobby::ShowBloodyTowerPopupSignal>()->Dispatch(); }

// Victory and defeat both end here, so the monsters killed count whatever the outcome.
void CountForAnniversary() {
    SignalManager::Get<live::OnRunEndedSignal>()->Dispatch(
        live::QuestType::PLAY_TOWER, RunData()->GetDungeonMonsterKilledManager()->GetListMonsterKilled());
}

// ---- The interface

class BloodyTowerWinButtonContainer : public Component {
    RECORD(BloodyTowerWinButtonContainer, Component)
    FIELD(Ref<GameObject>, btn_next);
    FIELD(Ref<GameObject>, btn_tower);
    FIELD(Ref<Label>, lb_keys);
    FIELD(Ref<Table>, table);
    int nextFloor = 0;

    // Expects nextFloor to be set. The price is looked up only when the next button shows, so no
    // info is asked for about a floor that NextFloorIsValid has turned down. The table is laid out
    // last, when it is settled which buttons are visible.
    void SetActiveButton(bool active) {
        btn_tower->SetActive(active);
        btn_next->SetActive(active && NextFloorIsValid());
        if (btn_next->ActiveSelf())
            lb_keys->text = fmt::format("-{}", Tower()->GetBloodyTowerFloorInfo(nextFloor)->staminaRequire);
        table->Reposition();
    }

protected:
    void OnCreate() override {
        OnClick(btn_next).Add(this, &BloodyTowerWinButtonContainer::Next);
        OnClick(btn_tower).Add([] { ShowTower(); });
    }

private:
    // After a win on floor 7 this asks about floor 8: the hero must have a record of it, it must
    // not lie above the highest playable floor, the config must contain it, and the hero's level
    // must suffice. The config test is what stops the button on the last floor.
    bool NextFloorIsValid() const {
        return BloodyTowerUtils::Progress()->GetBloodyTowerFloorData(nextFloor) &&
               nextFloor <= BloodyTowerUtils::GetHighestFloorPlayable() && Tower()->HasFloor(nextFloor) &&
               BloodyTowerUtils::IsEnoughLevel(nextFloor);
    }

    // Takes the same signal as the start button on the tower's screen, so the key and the bag are
    // checked again before the next battle.
    void Next() { SignalManager::Get<lobby::CheckEnterBloodyTowerFloorSignal>()->Dispatch(nextFloor); }
};
const Registered<BloodyTowerWinButtonContainer> registered;

// What the battle's popups and labels show for this floor. The button container is empty until the
// win popup asks for it.
class BloodyTowerModeBattleInterfaceLogic : public IDungeonInterfaceLogic {
public:
    explicit BloodyTowerModeBattleInterfaceLogic(Ref<BloodyTowerFloorInfo> info) : info(std::move(info)) {}

    std::string GetDungeonName() const override { return items::Utils::GetBloodyTowerFloorName(*info); }
    std::string GetStageDesc() const override {
        auto run = RunData();
        // Stages count from 1 and the list from 0: stage 3 reads index 2. Before the first stage
        // has begun the count may still be 0, and the max makes that read index 0 too. A stage
        // beyond the list makes at() throw.
        const int stageId = info->stageIds.at(std::max(run->GetCurrentStage(), 1) - 1);
        const int waves = DungeonService::ConfigCache()->dungeonConfig->GetStageById(stageId)->WaveCount();
        return fmt::format("{} {}/{}", LocalizationText::GetString("WAVE"), run->GetCurrentWave(), waves);
    }
    bool EnableStartWarning() const override { return true; }
    std::string StartWarningMainText() const override {
        return LocalizationText::GetString("BLOODY_TOWER_POPUP_TITLE");
    }
    // The star rule, for a player who comes straight from the floor below and hasn't seen this floor's page.
    std::string StartWarningSubText() const override {
        return LocalizationText::Format("TOWER_FLOOR_STARS", GetDungeonName(), DungeonDataManager::towerStarSeconds);
    }

    void InstantiateButtonInWinPopup(const Ref<GameObject>& parent) override {
        buttonContainer = ui_services::Utils::InstantiatePrefab<BloodyTowerWinButtonContainer>(
            "GUIPrefabs/Dungeon/BloodyTowerWinButtonContainer", parent);
        // The container learns its floor here, before SetActiveButtonInWinPopup first uses it to
        // decide on the next button and its price.
        buttonContainer->nextFloor = info->floor + 1;
    }
    // Needs InstantiateButtonInWinPopup to have run, as the container is used without a test.
    void SetActiveButtonInWinPopup(bool active) override { buttonContainer->SetActiveButton(active); }
    bool IsEnableWatchAdsToDoubleReward() const override { return false; }
    bool WarningWhenClickExitInPopupPause() const override { return true; }
    void DungeonPausePopupExit() override { ShowTower(); }
    void DungeonLosePopupClickExit() override { ShowTower(); }

private:
    Ref<BloodyTowerFloorInfo> info;
    Ref<BloodyTowerWinButtonContainer> buttonContainer;
};

// Differs from the base step only in its music. It is the last step that MapBindingContext adds.
class BloodyTowerModeFinishSetupDungeonCmd : public BaseFinishSetupDungeonCmd {
    void PlayBgm() override {
        app::Service::Get<ui_services::SoundManager>()->playMusic(ui_services::MusicScene::BLOODYTOWER);
    }
};

// ---- Defeat: it costs only the key

class OnBloodyTowerLoseLogic : public IOnBattleLoseLogic {
public:
    OnBloodyTowerLoseLogic(Ref<BloodyTowerFloorInfo> floorInfo, Ref<player_data::MainCharacterData> hero)
        : floorInfo(std::move(floorInfo)), mainCharacterData(std::move(hero)) {}

    void OnExecute(DungeonLoseReason reason) override {
        // Analytics knows two causes: running out of time, and the hero's death, which stands for
        // every other reason.
        services::SendPlayerProgressionLoseTowerMode(
            {mainCharacterData, floorInfo->id},
            reason == DungeonLoseReason::OutOfTime ? "OutOfTime" : "MainCharacterDeath");
        CountForAnniversary();
        RunSignal<ShowDungeonLosePopupSignal>()->Dispatch({.Reason = reason, .enableVideo = false});
    }

private:
    Ref<BloodyTowerFloorInfo> floorInfo;
    Ref<player_data::MainCharacterData> mainCharacterData;
};

}

// ---- Victory

OnBloodyTowerWinLogic::OnBloodyTowerWinLogic(Ref<BloodyTowerFloorInfo> floorInfo,
                                             Ref<player_data::MainCharacterData> hero)
    : floorInfo(std::move(floorInfo)), mainCharacterData(std::move(hero)) {}

// Prepare must come before Win. It compares the stars of this run with those in the hero's record,
// and Win raises that record; the other way round, the new stars would already count as held and
// pay nothing.
void OnBloodyTowerWinLogic::OnExecute() {
    Prepare();
    Win();
    auto cinematic = Make<DungeonWinCinematicData>(*RunData(), *parameter);
    // The soul is added ahead of SaveNow, so that the save follows all the gains of the victory:
    // stars, rewards and soul.
    SignalManager::Get<player_data::AddCharacterSoulSignal>()->Dispatch(parameter->TotalSoul(),
                                                                        SourceText(SoulChangeSources::DungeonEnd));
    player_data::SaveNow();
    auto signals = DungeonService::Signals();
    signals->Get<SetEnableWarningMaskSignal>()->Dispatch(false);
    signals->Get<ShowDungeonWinEffectSignal>()->Dispatch(parameter, cinematic);
}

// Fills the parameter that Win and the win effect share. The rewards in it are rolled here once,
// so what is shown is also what is given.
void OnBloodyTowerWinLogic::Prepare() {
    auto run = RunData();
    parameter = run->GenerateBloodyWinParameter(*floorInfo, GenerateReward(run->GetBloodyTowerWinStar()));
    const auto floor = mainCharacterData->bloodyTowerProgressData->GetBloodyTowerFloorData(CurrentFloor());
    // Still the record from before this victory. With three star rewards, a hero who already held
    // three stars gets the "all claimed" text; one who held two and won two again gets "no new
    // star". The text is set even when there are rewards.
    const bool isAllClaimed = floor && floor->Stars() == int(floorInfo->StarRewards().size());
    parameter->whyNoRewards = isAllClaimed ? "TOWER_ALL_CLAIMED" : "TOWER_NO_NEW_STAR";
}

// Pays the stars between those held and those just won. A hero with 1 star who now wins 3 gets
// indices 1 and 2, the second and third rewards. Winning no more than he holds leaves the loop
// empty, and without a record of the floor nothing is paid. A star count above the number of
// rewards would make at() throw.
std::vector<Ref<ItemInfo>> OnBloodyTowerWinLogic::GenerateReward(int star) const {
    auto earned = mainCharacterData->bloodyTowerProgressData->GetBloodyTowerFloorData(CurrentFloor());
    if (!earned) return {};
    const auto all = floorInfo->StarRewards();
    std::vector<Ref<ItemInfo>> rewards;
    for (int index = earned->Stars(); index < star; ++index) rewards.push_back(ValidateItemInfo(all.at(index)));
    return rewards;
}

// Equipment is rolled for the current hero's group, a rune from the random rune config, both with
// the item's value as the generator's argument. Each call rolls anew, so a second call would give
// other items. An item of any other type is handed back as the same reference, not as a copy.
Ref<ItemInfo> OnBloodyTowerWinLogic::ValidateItemInfo(const Ref<ItemInfo>& item) {
    if (item->type == ItemType::RandomEquipment)
        return Make<ItemInfo>(
            items::EquipmentTools::GenerateEquipmentLogic(CurrentHero()->groupId)->Generate(item->value));
    if (item->type == ItemType::RandomRune)
        return Make<ItemInfo>(
            items::RuneUtils::GenerateRandomRune(item->value, config::GetConfig<config::RandomRuneConfig>()));
    return item;
}

void OnBloodyTowerWinLogic::Win() {
    // Raises the floor's record to this run's stars and returns the floor that this opened, or
    // nothing when none was.
    auto opened = mainCharacterData->bloodyTowerProgressData->ClearFloor(CurrentFloor(), parameter->star);
    player_data::GiveRewardsUnseen(parameter->rewards, RewardReason::DungeonEnd);
    services::SendPlayerProgressionWinTowerMode({mainCharacterData, floorInfo->id});
    // The achievement service may be absent, and the victory then counts without it.
    if (auto achievements = app::Service::Get<player_data::AchievementLogic>())
        achievements->UpdateMetric(player_data::Achievement::WIN_ANY_TOWER_FLOOR, 1, {std::to_string(CurrentFloor())});
    // Kept for the tower's screen, which selects this floor when it is next shown and then resets
    // the value to 0.
    if (opened) lobby::Places()->newFloorUnlock = opened->floor;
    live::ReportToCampaign(live::CampaignMetrics::PASS_A_TOWER_FLOOR, 1, {ToText(floorInfo->floor)});
    CountForAnniversary();
}

// ---- The battlefield and its monsters

std::string BloodyTowerEnvironmentAssetsPath::PrefabConfigMonsterSpawnPath() const {
    // A nodeSpawner of "A" gives "MapConfig/Tower/Floor/A".
    return MapConfigFolder() + "/Floor/" + info->nodeSpawner;
}

Ref<Configs::DungeonConfig> BloodyTowerEnvironmentAssetsPath::DungeonConfigAdapter(
    const Ref<DungeonConfigInspector>& inspector) const {
    // Two layers: the tower's config is first adapted to a raw dungeon config, and that is then
    // mixed with the inspector of the loaded map.
    return Make<MixDungeonConfigAdapter>(Make<BloodyTowerConfigToRawDungeonConfigAdapter>(Tower()), inspector);
}

Ref<config::HeroLevelStats> BloodyTowerModeFindMonsterLevelStats::HeroLevelStats() {
    return Tower()->FindHeroBasicStats(groupId, subId, level, floor);
}

// ---- The mode

BloodyTowerModeLogic::BloodyTowerModeLogic(const Ref<BloodyTowerFloorInfo>& info) : BasicModeLogic(info), info(info) {
    // The hero is fetched once, so the victory and the defeat of this run settle with the same
    // one. MainCharacterData below asks for the current hero at each call instead.
    auto hero = CurrentHero();
    assetsPath = Make<BloodyTowerEnvironmentAssetsPath>(info);
    interfaceLogic = Make<BloodyTowerModeBattleInterfaceLogic>(info);
    winLogic = Make<OnBloodyTowerWinLogic>(info, hero);
    loseLogic = Make<OnBloodyTowerLoseLogic>(info, hero);
}

Ref<player_data::MainCharacterData> BloodyTowerModeLogic::MainCharacterData() const { return CurrentHero(); }

// Takes the id of a floor's info, not its number in the tower; numbers go through
// GetBloodyTowerFloorInfo.
Ref<config::IDungeonInfo> BloodyTowerModeLogic::FindDungeonInfo(int id) const { return Tower()->FindFloorById(id); }
Ref<config::Stage> BloodyTowerModeLogic::GetStageInfo(int stageId) const { return Tower()->FindStageById(stageId); }

// Lists the setup steps of a floor. Their order matters: the main character is spawned before the
// camera gets its target, and the finishing step stands last. A new step belongs before that one.
void BloodyTowerModeLogic::MapBindingContext(Context& context) {
    // Remembered here and not only on the tower's screen, because the win popup's next button
    // reaches a floor without passing through that screen.
    lobby::Places()->lastBloodyDungeonId = info->id;
    auto& steps = BeginSetup(context);
    steps.To<InitBattleEnvironmentCmd>();
    AddWorldSteps(steps);
    steps.To<battle::InitBattleGizmoDrawCmd>();
    AddPoolAndInterfaceSteps(steps);
    steps.To<InitBoostItemCmd>();
    steps.To<InitBattleCameraCmd>();
    steps.To<SpawnMainCharacterCmd>();
    steps.To<InitPetButtonSkillCmd>();
    steps.To<SetMainCameraTargetCmd>();
    steps.To<InitDungeonSystemCmd>();
    steps.To<LastDeadMonsterPositionTrackingCommand>();
    steps.To<BloodyTowerModeFinishSetupDungeonCmd>();
}

// The floor's number enters only through the level stats, so a monster with the same group, sub id
// and level can be stronger on one floor than on another, while its basic stats don't depend on
// the floor.
Ref<config::MonsterData> BloodyTowerModeLogic::GenerateMonsterData(int groupId, int subId, int level) {
    return Make<config::MonsterData>(groupId, subId, level,
                                     Make<BloodyTowerModeFindMonsterLevelStats>(groupId, subId, level, info->floor),
                                     Make<BloodyTowerModeFindMonsterBasicStats>(groupId, subId));
}

bool BloodyTowerModeLogic::IsCanResurrection() const {
    // One switch in the tower's config decides this for all floors alike.
    return Tower()->GetConfigConstant()->enableResurrectionInDungeon;
}

}
