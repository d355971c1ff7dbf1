/*
 * Gives the current hero memory shards, checks that he has them and raises the rate of one, always
 * by the pair MIRROR and SHARD; one more command shows a video popup with a progress. Hero and
 * config are fetched anew by each command, so nothing is kept between them.
 */
#include "game/app/signals.h"
#include "game/config/heroes/memory_shard_config.h"
#include "game/player_data/current_hero.h"
#include "game/records/items/inventory.h"
#include "game/records/user_data.h"
#include "game/ui_services/video.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"

namespace runner {
namespace {

using app::SignalManager;

items::InventoryData& Bag() { return *player_data::CurrentHero()->inventoryData; }

void Give(const Words& words) { Bag().AddMemoryShard(words.Whole(0), words.Whole(1)); }

void Expect(const Words& words) {
    if (!Bag().HasCollectedShard(words.Whole(0), words.Whole(1))) Fail("he hasn't");
}

// Writes into the loaded entry itself, so the rate stays at 100 after the next victory too, for as
// long as this config is in use.
void MakeSure(const Words& words) {
    config::GetConfig<config::MemoryShardConfig>()->GetShardInfo(words.Whole(0), words.Whole(1))->rate = 100;
}

void ShowVideo(const Words& words) {
    SignalManager::Get<ui_services::ShowStreamVideoPopupSignal>()->Dispatch({words[0], {}, true});
    // Gives the popup a frame to open before the progress is sent to it.
    Frame();
    SignalManager::Get<ui_services::ShowStreamVideoProgressTextSignal>()->Dispatch(words.Number(1));
}

const ScriptCommand give("give_shard MIRROR SHARD", "the hero has found it", Give);
const ScriptCommand has("has_shard MIRROR SHARD", "the hero owns it", Expect);
const ScriptCommand sure("sure_shard MIRROR SHARD", "the next victory in its dungeon brings it", MakeSure);
const ScriptCommand video("video PATH PROGRESS", "over the whole screen, with a download's bar", ShowVideo);

}
}
