/*
 * Translates between a raid room and the two things a developer sees of it, the order of its lab
 * and its difficulty. One function writes the last room into the inputs, the other looks up the
 * typed room and dispatches the signal that enters it.
 */
#include "game/devtools/test_dungeon/raid_rooms.h"
#include "engine/core/text.h"
#include "game/app/signals.h"
#include "game/devtools/scene_pieces.h"
#include "game/devtools/test_dungeon/test_dungeon_tools.h"
#include "game/doors/last_places.h"
#include "game/online/raid/raid_state.h"
#include "game/online/raid/raid_utils.h"

namespace devtools {

using online::RaidUtils;

void ShowLastRaidRoom(TextInput& lab, PopupList& difficulty) {
    auto table = RaidUtils::GetConfig();
    // A negative id counts as 0. If no room has that id, the inputs show lab 1 and NORMAL.
    const int last = std::max(lobby::Places()->lastRaidDungeonId, 0);
    auto room = table->FindRoomById(last);
    lab.SetText(room ? std::to_string(table->GetLabById(room->mapId)->order) : "1");
    difficulty.SetValue(ToText(room ? room->GetDifficulty() : config::ScenarioDifficulty::NORMAL));
}

void EnterRaidRoom(const TextInput& lab, const std::string& difficulty, const Ref<online::RaidTeamData>& team) {
    auto table = RaidUtils::GetConfig();
    // The input holds the lab's order, not its id, so the lab is found first and its id then picks
    // the room.
    auto* chosen = table->GetLabByOrder(ToNumber<int>(lab.text));
    auto room = chosen ? table->GetRoomByLabAndDifficulty(chosen->id, DifficultyOf(difficulty)) : nullptr;
    if (room) app::SignalManager::Get<online::EnterRaidBossSignal>()->Dispatch(room, team);
}

}
