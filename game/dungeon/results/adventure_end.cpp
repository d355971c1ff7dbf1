/*
 * Settles a campaign run once it is won or lost. A victory first completes its result in Prepare,
 * then grants it in Win, saves, and only then signals the display, handing over the same result. A
 * defeat notes the loss in hell mode, offers and the world map, may leave a corpse record, saves,
 * and then asks for the popup. In both cases the save comes before anything is shown.
 */
#include "game/dungeon/results/adventure_end.h"
#include "engine/core/random.h"
#include "game/analytics/run_events.h"
#include "game/app/of_hero.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/world/entity_world.h"
#include "game/config/dungeons/dungeon_tables.h"
#include "game/config/heroes/memory_shard_config.h"
#include "game/doors/deeds.h"
#include "game/dungeon/corpses/corpse_records.h"
#include "game/dungeon/drops/item_drops.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/dungeon/hell_mode.h"
#include "game/dungeon/results/road_progress.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/goals/achievement_listeners.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/world_map_utils.h"
#include "game/records/items/inventory.h"
#include "game/records/saturated.h"
#include "game/records/soul_change_sources.h"
#include "game/shop/packages/bundle_offers.h"
#include "game/shop/sales/piggy_bank.h"

namespace dungeon {
using namespace player_data;
using app::Service;
using app::SignalManager;
using lobby::RoadProgress;

// ---- Victory

OnAdventureWinLogic::OnAdventureWinLogic(Ref<MainCharacterData> mainCharacterData)
    : _mainCharacterData(std::move(mainCharacterData)) {}

void OnAdventureWinLogic::OnExecute() {
    auto data = RunData();
    auto signals = DungeonService::Signals();
    // Win reads the stars, souls and rewards that Prepare puts into parameter, so the two cannot
    // change places.
    Prepare();
    Win();
    // Saving before the effect starts means that a game closed during the celebration has already
    // kept the gains.
    SaveNow();
    auto cinematic = Make<DungeonWinCinematicData>(*data, *parameter);
    signals->Get<SetEnableWarningMaskSignal>()->Dispatch(false);
    signals->Get<ShowDungeonWinEffectSignal>()->Dispatch(parameter, cinematic);
}

void OnAdventureWinLogic::Prepare() {
    auto data = RunData();
    parameter = data->GenerateWinParameter();
    // Only a run in hell mode adds to the bonus. The sum is formed in 64 bits because two large
    // amounts, such as 2,000,000,000 and 500,000,000, would overflow an int before Saturated could
    // deal with them.
    if (auto hellMode = HellModeLogic::OfRun())
        parameter->soulBonus =
            Saturated(std::int64_t(parameter->soulBonus) + hellMode->OnDungeonWin(parameter->dungeonId));
    // Equipment still lying in the last stage is picked up first, since the rewards are read from
    // the run data right after.
    DungeonService::World()->systemManager->GetSystem<DungeonItemDropSystem>()->AutoPickAllEquipmentOfCurrentStage();
    parameter->rewards = data->GetRewards();
}

// Called after a defeat as well as a victory, so the monsters killed count either way.
static void CountForAnniversary() {
    SignalManager::Get<live::OnRunEndedSignal>()->Dispatch(
        live::QuestType::PLAY_ADVENTURE, RunData()->GetDungeonMonsterKilledManager()->GetListMonsterKilled());
}

// Works from the finished parameter, so the souls and rewards granted here are the ones the
// display receives later. The order of calls also decides what listeners see: the map is already
// updated when the victory is announced to achievements and quests.
void OnAdventureWinLogic::Win() {
    RoadProgress::ClearDungeonAndUnLockNextDungeon(parameter->dungeonId, parameter->star,
                                                   *_mainCharacterData->worldMapData, *RunData()->GetDungeonConfig());
    SignalManager::Get<AddCharacterSoulSignal>()->Dispatch(parameter->TotalSoul(),
                                                           SourceText(SoulChangeSources::DungeonEnd));
    SignalManager::Get<AddCharacterExpSignal>()->Dispatch(parameter->expCollected + parameter->expBonus);
    GiveRewardsUnseen(parameter->rewards, RewardReason::DungeonEnd);
    AddShard();
    CountForAnniversary();
    live::Adventures()->enableNoticeAskForRate = true;
    live::Adventures()->enableNoticeAskForSave = true;
    // The piggy bank is given the same total that was just credited to the hero, not a share
    // worked out here.
    shop::PiggyBanks::SaveSoul(*_mainCharacterData, parameter->TotalSoul());
    DungeonWinListener().OnDungeonWon(parameter->dungeonId);
    SignalManager::Get<live::OnAdventureWonSignal>()->Dispatch(parameter->dungeonId);
    DailyQuest::Report(DailyQuest::WIN_ANY_DUNGEON, 1);
}

void OnAdventureWinLogic::AddShard() {
    auto& shard = parameter->memoryShardInfo;
    // A run without a shard is an ordinary case and leaves the inventory as it is.
    if (!shard) return;
    _mainCharacterData->inventoryData->AddMemoryShard(shard->mirror, shard->shard);
    Log("Drop shard, mirror: {}|shard: {}", shard->mirror, shard->shard);
}

std::string OnAdventureWinLogic::FindEquippingEquipmentRarity(const Ref<MainCharacterData>& mcd,
                                                              items::EquipmentType equipmentType) {
    return services::PlayerProgressionData(mcd, 0).Rarity(equipmentType);
}

// ---- Defeat

OnAdventureLoseLogic::OnAdventureLoseLogic(Ref<MainCharacterData> mainCharacterData)
    : _mainCharacterData(std::move(mainCharacterData)) {}

void OnAdventureLoseLogic::OnExecute(DungeonLoseReason reason) {
    live::Adventures()->hasLoseInDungeon = true;
    auto data = RunData();
    int dungeonId = data->GetNode();
    if (auto hellMode = HellModeLogic::OfRun()) hellMode->OnDungeonLose(dungeonId);
    app::OfHero<shop::BundlePackageOneProductNotifyManager>()->LoseOnDungeon(dungeonId);
    RoadProgress::UpdateLoseProgress(dungeonId, *_mainCharacterData->worldMapData, *data->GetDungeonConfig());
    // Every reason other than OutOfTime is reported as the hero's death, so a new value of
    // DungeonLoseReason would need its own text here.
    services::SendPlayerProgressionLoseDungeonMode(
        {_mainCharacterData, dungeonId}, reason == DungeonLoseReason::OutOfTime ? "OutOfTime" : "MainCharacterDeath");
    SendCorpse(dungeonId);
    CountForAnniversary();
    SaveNow();  // the player is told what it has cost
    RunSignal<ShowDungeonLosePopupSignal>()->Dispatch({reason});
}

// Leaves a record of where the hero fell, by chance. With a rate of 0.3, a draw of 0.25 would send
// it and one of 0.4 would not.
void OnAdventureLoseLogic::SendCorpse(int dungeonId) {
    float draw = gameRandom.Value();
    Log("Corpse Rate: {}", ToText(draw));
    auto hero = DungeonService::MainCharacter();
    auto body = hero ? hero->GetComponent<CharacterMediatorComponent>() : nullptr;
    // The hero's entity or its body may be missing by now, and then no corpse is recorded. Only
    // the horizontal position is kept, as a whole number.
    if (!body || draw > CorpseUtils::GetCorpseInfo()->coprseSendRate) return;
    Service::Get<CorpseDataManager>()->Recognize(CurrentHero(), dungeonId, ToWhole(body->Position().x));
}

}
