/*
 * Carries a claim through a lost answer or a restart. Claim notes the path in the current hero's
 * data and saves it before the database is marked, and the note goes once the outcome is known. A
 * path that is marked but still noted therefore counts as not yet claimed, and claiming it again
 * ends it without a second write.
 */
#include "game/online/backend/open_claims.h"
#include "engine/core/lists.h"
#include "engine/core/text.h"
#include "game/app/service.h"
#include "game/online/backend/character_id.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/save_controller.h"
#include "game/records/arena_data.h"
#include "game/records/user_data.h"
#include <algorithm>

namespace online::claims {

using Claims = std::vector<std::string>;

constexpr std::size_t mostOpen = 100;  // some are never heard of again, as when their server is gone

// Points into the hero's own data, so changes through it are part of his next save.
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

std::string SeasonsOfOpen(std::string_view mode, const std::string& userId) {
    const std::string folder = "/seasons/", end = "/usersWhoClaimRewardStatus/" + userId;
    std::vector<int> seasons;
    for (Claims* open : ClaimsOfAllHeroes())
        for (const std::string& claim : *open)
            if (const auto place = claim.find(folder);
                place != claim.npos && claim.starts_with(mode) && claim.ends_with(end))
                AddOnce(seasons, std::atoi(claim.c_str() + place + folder.size()));
    return seasons.empty() ? "none" : fmt::format("{}", fmt::join(seasons, ","));
}

bool Open(const std::string& claim) {
    auto* open = ClaimsOf(player_data::CurrentHero());
    // Without a hero there is nowhere to note the claim, and it goes ahead all the same.
    if (!open || IsOpen(claim)) return true;
    // New claims are added at the end, so the first is the oldest.
    if (open->size() >= mostOpen) open->erase(open->begin());
    open->push_back(claim);
    // A failed save stops the claim only where there is a controller that could have saved. The
    // note is then taken back, so that IsOpen doesn't report a claim that never began.
    if (player_data::SaveNow() || !app::Service::Get<player_data::SaveAndLoadDataController>()) return true;
    open->pop_back();
    return false;
}

void Close(const std::string& claim) {
    // Looks through all heroes, as another than the current one may have noted it.
    for (auto* open : ClaimsOfAllHeroes()) std::erase(*open, claim);
}

static constexpr const char* unknownError = "Unknown error";

void ReadStatus(const Ref<RealtimeDatabase>& database, const std::string& path,
                Callback<bool, std::string, Status> callback) {
    database->Read(path, [=](const DatabaseAnswer& answer) {
        // A failed read gives Unknown rather than a guess, and passes on only the message about
        // another's hero.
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
        const bool isRefused = IsOthersHero(answer.message);  // as when another device has just claimed it
        // After any other failure the note stays, because the write may have arrived although its
        // answer didn't.
        if (answer || isRefused) Close(path);
        callback(bool(answer), answer ? "Success" : unknownError);
    });
}

void Claim(const Ref<RealtimeDatabase>& database, const std::string& path, Callback<bool, std::string> callback) {
    if (!IsOpen(path)) return Mark(database, path, callback);
    database->Read(path, [=](const DatabaseAnswer& answer) {
        if (!answer) return callback(false, unknownError);
        // The earlier write never arrived, so it is made now; Open finds the path noted and
        // doesn't add it twice.
        if (answer.json != "true") return Mark(database, path, callback);
        Close(path);
        callback(true, "Success");
    });
}

}
