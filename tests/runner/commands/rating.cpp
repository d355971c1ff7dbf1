// What leads out of the game: the request for a rating, and the social network.
#include "game/doors/deeds.h"
#include "game/doors/last_places.h"
#include "game/outside/social/community_popup.h"
#include "game/ui_services/utils.h"
#include "tests/runner/command.h"

namespace runner {
namespace {

const ScriptCommand won("won_dungeon ID", "as if the campaign's dungeon had just been won", [](const Words& words) {
    lobby::Places()->lastAdventureDungeonId = words.Whole(0);
    live::Adventures()->enableNoticeAskForRate = true;
});

// No button leads there.
const ScriptCommand community("community", "shows the social network's rewards", [](const Words&) {
    using namespace ui_services;
    auto popup = Utils::AddChild("GUIPrefabs/Popups/FacebookCommunityPopup",
                                 Utils::PopupsRoot(Utils::GetCamera(PopupCamera::UI_2)));
    popup->Get<services::FacebookCommunityPopup>()->Show();
});

}
}
