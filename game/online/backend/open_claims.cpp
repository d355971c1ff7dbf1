#include "game/online/backend/open_claims.h"
#include "engine/core/lists.h"
#include "engine/core/text.h"
#include "game/app/service.h"
#include "game/online/backend/character_id.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/arena_data.h"
#include <algorithm>

namespace online::claims {

using Claims = std::vector<std::string>;

static Claims* ClaimsOf(const Ref<player_data::MainCharacterData>& hero) {  // or none
    return hero && hero->duelArenaData ? &hero->duelArenaData->openClaims : nullptr;
}

// Heroes of one name share the use of a gift code, so what one has begun another may end.
static std::vector<Claims*> ClaimsOfAllHeroes() {
    std::vector<Claims*> all;
    if (auto account = app::Service::Get<player_data::UserData>())
        for (auto& hero : account->MainCharacterCollectDatas)
            if (auto* open = ClaimsOf(hero)) all.push_back(open);
    return all;
}

bool IsOpen(const std::string& claim) {
    return std::ranges::any_of(ClaimsOfAllHeroes(), [&](Claims* open) { return Holds(*open, claim); });
}

namespace {

struct Season {
    std::string_view mode;  // what stands before its number
    int number = 0;
};

std::optional<Season> SeasonOf(std::string_view claim) {  // a gift code has none
    constexpr std::string_view folder = "/seasons/";
    const auto place = claim.find(folder);
    if (place == claim.npos) return {};
    const std::string_view number = claim.substr(place + folder.size());
    return Season{claim.substr(0, place), FindNumber<int>(number.substr(0, number.find('/'))).value_or(0)};
}

// A season pays until the end of the next one.
bool IsLongOver(const std::string& claim, const std::string& newClaim) {
    const auto season = SeasonOf(claim), newSeason = SeasonOf(newClaim);
    return season && newSeason && season->mode == newSeason->mode && season->number < newSeason->number - 1;
}

}

bool Open(const std::string& claim) {
    auto* open = ClaimsOf(player_data::CurrentHero());
    if (!open || IsOpen(claim)) return true;
    std::erase_if(*open, [&](const std::string& other) { return IsLongOver(other, claim); });
    open->push_back(claim);
    if (player_data::SaveNow() || !app::Service::Get<player_data::SaveAndLoadDataController>()) return true;
    open->pop_back();
    return false;
}

void Close(const std::string& claim) {
    for (auto* open : ClaimsOfAllHeroes()) std::erase(*open, claim);
}

static constexpr const char* unknownError = "Unknown error";

void ReadStatus(const Ref<RealtimeDatabase>& database, const std::string& path,
                Callback<bool, std::string, Status> callback) {
    database->Read(path, [=](const DatabaseAnswer& answer) {
        if (!answer) callback(false, IsOthersHero(answer.message) ? answer.message : unknownError, Status::Unknown);
        else if (answer.json == "null") callback(true, "Status yet to be touched", Status::YetToBeClaimed);
        else if (answer.json == "true" && !IsOpen(path)) callback(true, "Status is claimed", Status::AlreadyClaimed);
        else callback(true, "Status is yet to be claimed", Status::YetToBeClaimed);
    });
}

static void Mark(const Ref<RealtimeDatabase>& database, const std::string& path,
                 const Callback<bool, std::string>& callback) {
    if (!Open(path)) return callback(false, cannotSave);
    database->SetJson(path, "true", [=](const DatabaseAnswer& answer) {
        if (!answer) return callback(false, unknownError);
        Close(path);
        callback(true, "Success");
    });
}

void Claim(const Ref<RealtimeDatabase>& database, const std::string& path, Callback<bool, std::string> callback) {
    if (!IsOpen(path)) return Mark(database, path, callback);
    database->Read(path, [=](const DatabaseAnswer& answer) {
        if (!answer) return callback(false, unknownError);
        if (answer.json != "true") return Mark(database, path, callback);
        Close(path);
        callback(true, "Success");
    });
}

}
