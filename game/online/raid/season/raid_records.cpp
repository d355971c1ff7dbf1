/*
 * Keeps a season's claims and kill counts in the database tree, at paths built from season,
 * difficulty and user. Calls that name no season first ask the raid service for the current one,
 * then go on with its number. A milestone claim is opened under its own path before the hero's
 * whole list is written, and closed once the write is known to have succeeded or to have been
 * refused. Until then the milestone is left out of what callers are told, so an interrupted claim
 * can be taken up again. Results, failures included, come back through the callbacks.
 */
#include "game/online/raid/season/raid_records.h"
#include "engine/core/text.h"
#include "game/online/backend/character_storage.h"
#include <algorithm>

namespace online {

static constexpr const char* unknownError = "Unknown error";

// ---- Seasons

void SeasonRecord::WithCurrentSeason(OnSeason then, OnFailure fail) {
    // The season is read only on success; otherwise only the message goes on, and `then` is never
    // called.
    Make<raid::GetSeasonData>(endPoints)->Get(
        [=](bool success, StatusCode, const std::string& message, const Ref<raid::GetSeasonDataResult>& season) {
            if (success) then(season->seasonId);
            else fail(message);
        });
}

// ---- A past season's reward

void EndSeasonReward::ReadStatus(int seasonId, RaidDifficulty difficulty, const std::string& userId,
                                 OnStatus callback) {
    claims::ReadStatus(database, fmt::format(PATH, seasonId, int(difficulty), userId), callback);
}

void EndSeasonReward::Claim(int seasonId, RaidDifficulty difficulty, const std::string& userId, OnClaimed callback) {
    const std::string path = fmt::format(PATH, seasonId, int(difficulty), userId);
    // `database` is copied into the lambda by name. Plain [=] would capture `this` for it, and
    // nothing here keeps this object alive until the answer.
    claims::ReadStatus(database, path, [=, database = database](bool success, const std::string&, Status status) {
        if (!success) callback(false, "Cannot read status");
        else if (status == Status::AlreadyClaimed) callback(false, claims::alreadyClaimed);
        else claims::Claim(database, path, callback);
    });
}

// ---- The kills of all players

void GlobalProgress::ReadCurrentSeasonKill(RaidDifficulty difficulty, OnKills callback) {
    // `self` holds a reference to this object, so it outlives the wait for the season number.
    auto read = [=, self = Ref(this)](int season) { self->ReadKill(season, difficulty, callback); };
    WithCurrentSeason(read, [=](const std::string& message) { callback(false, message, 0); });
}

void GlobalProgress::ReadKill(int seasonId, RaidDifficulty difficulty, OnKills callback) {
    database->Read(fmt::format(PATH, seasonId, int(difficulty)), [=](const DatabaseAnswer& answer) {
        // No answer is a failure, but "null" means that nothing is stored at the path: that is a
        // success with 0 kills. Text without a number in it is a failure again, also with 0.
        if (!answer) return callback(false, unknownError, 0);
        if (answer.json == "null") return callback(true, "Not kill yet", 0);
        const auto kills = FindNumber<int>(answer.json);
        callback(kills.has_value(), kills ? "Success" : "Error data", kills.value_or(0));
    });
}

// ---- Milestones

std::vector<int> GlobalRewardStatus::ReadProgressData(const std::string& stored) {
    std::vector<int> ids;
    std::string piece;
    // The added comma ends the last piece, which would otherwise be lost. Stored as "3,12" with
    // its quotes, the quotes are skipped, 3 is taken at the first comma and 12 at the added one. A
    // piece in which no number is found is dropped.
    for (char letter : stored + ",") {
        if (letter == ' ' || letter == '"') continue;
        if (letter != ',') {
            piece += letter;
            continue;
        }
        if (const auto id = FindNumber<int>(piece)) ids.push_back(*id);
        piece.clear();
    }
    return ids;
}

// The reverse of ReadProgressData, without the quotes: 3 and 12 become 3,12, and no ids give an
// empty text.
std::string GlobalReward::ConvertToRawData(const std::vector<int>& rewardIds) {
    return fmt::format("{}", fmt::join(rewardIds, ","));
}

void GlobalReward::ReadStatus(RaidDifficulty difficulty, const std::string& userId, OnStatus callback) {
    auto read = [=, self = Ref(this)](int season) { self->ReadStatus(season, difficulty, userId, callback); };
    WithCurrentSeason(read, [=](const std::string& message) { callback(false, message, GlobalRewardStatus()); });
}

// Each milestone has a claim of its own below the hero's path, so one can be open while others are
// settled.
static std::string ClaimOf(const std::string& path, int rewardId) { return fmt::format("{}/{}", path, rewardId); }

// What is left of the marked milestones: those whose reward the hero has.
static GlobalRewardStatus Received(const std::string& path, GlobalRewardStatus marked) {
    // An id with an open claim is on the server's list though its reward is still due. Dropping it
    // here lets the player claim it again.
    std::erase_if(marked.progress, [&](int id) { return claims::IsOpen(ClaimOf(path, id)); });
    return marked;
}

void GlobalReward::ReadStatus(int seasonId, RaidDifficulty difficulty, const std::string& userId, OnStatus callback) {
    const std::string path = fmt::format(PATH, seasonId, int(difficulty), userId);
    ReadMarked(path, [=](bool success, const std::string& message, const GlobalRewardStatus& marked) {
        callback(success, message, Received(path, marked));
    });
}

// Gives the list as the server has it, open claims included. Claim needs it so: it writes the
// whole list back, and ids filtered out by Received would vanish from the server.
void GlobalReward::ReadMarked(const std::string& path, OnStatus callback) {
    database->Read(path, [=](const DatabaseAnswer& answer) {
        if (!answer) return callback(false, unknownError, GlobalRewardStatus());
        if (answer.json == "null") return callback(true, "Status yet to be touched", GlobalRewardStatus{true, {}});
        callback(true, "Status is yet to be claimed",
                 GlobalRewardStatus{true, GlobalRewardStatus::ReadProgressData(answer.json)});
    });
}

void GlobalReward::Claim(RaidDifficulty difficulty, const std::string& userId, int rewardId, OnStatus callback) {
    auto claim = [=, self = Ref(this)](int season) {
        const std::string path = fmt::format(PATH, season, int(difficulty), userId);
        const std::string thisClaim = ClaimOf(path, rewardId);
        auto onClaimed = [=](bool success, const std::string& message, const GlobalRewardStatus& marked) {
            // Closed before Received filters the list, or the milestone just claimed would be
            // missing from the answer. After a failure it stays open for the next try.
            if (success) claims::Close(thisClaim);
            callback(success, message, Received(path, marked));
        };
        auto onMarked = [=](bool success, const std::string&, GlobalRewardStatus marked) {
            if (!success) return callback(false, "Cannot read status", GlobalRewardStatus());
            const bool isMarked = std::ranges::count(marked.progress, rewardId) > 0;
            // The server has the mark but the claim is still open: an earlier write arrived and
            // its success was never seen here. With 3 and 12 marked and 12 open, claiming 12
            // succeeds now without another write.
            if (isMarked && claims::IsOpen(thisClaim)) return onClaimed(true, "Success", marked);
            if (isMarked) return callback(false, claims::alreadyClaimed, GlobalRewardStatus());
            // The new id must come last, since the writing overload takes the last one as the
            // claim to close when refused.
            marked.progress.push_back(rewardId);
            // Opened before the write, so that a lost answer leaves a trace to resume from. If it
            // can't be opened, nothing is sent.
            if (!claims::Open(thisClaim)) return callback(false, claims::cannotSave, GlobalRewardStatus());
            self->Claim(season, difficulty, userId, marked.progress, onClaimed);
        };
        self->ReadMarked(path, onMarked);
    };
    WithCurrentSeason(claim, [=](const std::string& message) { callback(false, message, GlobalRewardStatus()); });
}

// Replaces the stored list by `rewardIds`, so it must hold the earlier ids too and must not be
// empty. The quotes make the list one JSON string.
void GlobalReward::Claim(int seasonId, RaidDifficulty difficulty, const std::string& userId,
                         const std::vector<int>& rewardIds, OnStatus callback) {
    const std::string path = fmt::format(PATH, seasonId, int(difficulty), userId);
    const std::string list = '"' + ConvertToRawData(rewardIds) + '"';
    database->SetJson(path, list, [=](const DatabaseAnswer& answer) {
        const bool isRefused = IsOthersHero(answer.message);  // as when another device has just claimed it
        // A refusal proves that the write didn't happen, so the claim is dropped. Any other
        // failure leaves that uncertain, and the claim stays open.
        if (isRefused) claims::Close(ClaimOf(path, rewardIds.back()));
        if (answer) callback(true, "Success", GlobalRewardStatus{true, rewardIds});
        else callback(false, unknownError, GlobalRewardStatus());
    });
}

// ---- Bots

void RaidBotProgressStorage::Save(RaidDifficulty difficulty, const std::string& botId, const std::string& json,
                                  const std::string& charId, Callback<bool, std::string> callback) {
    const std::string path = fmt::format("/raid/config/bots/ranking/progresses/{}/{}", int(difficulty), botId);
    // `json` is stored as it is. On success the message is the file name made from `charId`, on
    // failure the text of the outcome.
    database->SetJson(path, json, [=](const DatabaseAnswer& answer) {
        callback(bool(answer), answer ? charId + ".json" : OutcomeText(answer));
    });
}

}
