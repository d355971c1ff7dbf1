#include "game/online/backend/open_claims.h"
#include "game/app/service.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/arena_data.h"
#include <algorithm>

namespace online::claims {

static std::vector<std::string>* OpenClaims() {  // or none
    auto hero = player_data::UserDataUtils::GetMainCharacterData();
    return hero && hero->duelArenaData ? &hero->duelArenaData->openClaims : nullptr;
}

bool IsOpen(const std::string& claim) {
    auto* open = OpenClaims();
    return open && std::ranges::count(*open, claim) > 0;
}

void Open(const std::string& claim) {
    auto* open = OpenClaims();
    if (!open || IsOpen(claim)) return;
    open->push_back(claim);
    if (auto saves = app::Service::Get<player_data::SaveAndLoadDataController>()) saves->ForceSave();
}

void Close(const std::string& claim) {
    if (auto* open = OpenClaims()) std::erase(*open, claim);
}

static void Mark(const Ref<RealtimeDatabase>& database, const std::string& path, const Callback<bool>& callback) {
    Open(path);
    database->SetJson(path, "true", [=](const DatabaseAnswer& answer) {
        if (answer) Close(path);
        callback(bool(answer));
    });
}

void Claim(const Ref<RealtimeDatabase>& database, const std::string& path, Callback<bool> callback) {
    if (!IsOpen(path)) return Mark(database, path, callback);
    database->Read(path, [=](const DatabaseAnswer& answer) {
        if (!answer) return callback(false);
        if (answer.json != "true") return Mark(database, path, callback);
        Close(path);
        callback(true);
    });
}

}
