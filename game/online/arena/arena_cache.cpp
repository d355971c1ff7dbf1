/*
 * Keeps what the arena screens show between downloads: three leaderboards in memory, and per hero
 * the recent duels, the duel under way and a raid still to be told. Only the hero records go to
 * disk, in one file for the built-in service and one for each server. Loading settles the path,
 * and each change to a duel or raid then writes the whole file again. Entries are keyed by the
 * current hero's character id, so a hero must be chosen before the duel and raid methods are
 * called.
 */
#include "game/online/arena/arena_cache.h"
#include "engine/core/guard.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/io/backend.h"
#include "engine/io/device_key.h"
#include "engine/io/files.h"
#include "engine/io/known_server.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/config/reading/rows.h"
#include "game/online/arena/arena_functions.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/backend/character_id.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/social_data.h"
#include <filesystem>

namespace online {
using player_data::CurrentHero;
using player_data::UserDataUtils;

static constexpr int secondsBetweenRefusals = 3600;  // a player who taps often meets one fault of the server often

// ---- Rows

ArenaLeaderboardRowData::ArenaLeaderboardRowData(const UserAndRank& user)
    : userId(user.userId),
      rank(user.rank),
      displayName(user.displayName),
      level(user.level),
      power(user.power),
      stars(user.stars),
      characterId(KnownClass(user.groupId)),
      countryCode(user.countryCode) {}

// The opponent's hero data must be present. Season progress and country are optional; without them
// stars stays 0 and the country code empty.
ArenaLeaderboardRowData::ArenaLeaderboardRowData(const ArenaOpponentInfo& opponent)
    : userId(opponent.opponentId), rank(opponent.rank) {
    const auto& hero = *opponent.MainCharacterData;
    displayName = hero.displayName;
    level = UserDataUtils::GetCharacterLevel(hero);
    power = UserDataUtils::GetCharacterTotalPower(hero);
    characterId = hero.groupId;
    if (opponent.UserSeasonProgress) stars = int(opponent.UserSeasonProgress->s);
    if (hero.CountryInfo) countryCode = hero.CountryInfo->CountryCode;
}

static ArenaRows RowsOf(const std::vector<Ref<UserAndRank>>& users) {
    ArenaRows rows;
    for (auto& user : users) rows.push_back(Make<ArenaLeaderboardRowData>(*user));
    return rows;
}

// ---- Records

void RecordCacheData::AddRecord(const std::string& userId, const Ref<ArenaLeaderboardRowData>& row) {
    // A fifth hero empties the whole dictionary instead of pushing out one entry, so only the
    // newcomer has records afterwards. A hero already listed never triggers this.
    if (!recordDict.Contains(userId) && int(recordDict.size()) >= mostHeroes) recordDict = {};
    ArenaRows& rows = recordDict[userId];
    rows.insert(rows.begin(), row);
    // New rows enter at the front, so cutting the tail drops the oldest: a sixth duel pushes out
    // the first.
    if (int(rows.size()) > mostRecords) rows.resize(mostRecords);
}

void RecordCacheData::ResetRecord(const std::string& userId) {
    // The list is emptied but its key stays, so this hero still counts towards mostHeroes.
    if (auto* rows = recordDict.Find(userId)) rows->clear();
    RemoveOpponentInfo(userId);
}

ArenaRows RecordCacheData::GetRecord(const std::string& userId) const { return config::RowOf(recordDict, userId); }

void RecordCacheData::AddOpponentInfo(const std::string& userId, const Ref<LastArenaOpponentInfo>& info) {
    lastOpponentInfos[userId] = info;
}

void RecordCacheData::RemoveOpponentInfo(const std::string& userId) {
    // The entry is set to null, not erased, so a key may be present without a duel and readers
    // must test the Ref.
    if (auto* info = lastOpponentInfos.Find(userId)) *info = nullptr;
}

Ref<LastArenaOpponentInfo> RecordCacheData::GetLastArenaOpponentInfo(const std::string& userId) const {
    return config::RowOf(lastOpponentInfos, userId);
}

// ---- The file

// "http://lan.example:8480/" has "arena-lan.example_8480.data".
static std::string FileOfServer(std::string_view address) {
    if (const auto scheme = address.find("://"); scheme != address.npos) address.remove_prefix(scheme + 3);
    while (address.ends_with('/')) address.remove_suffix(1);
    std::string name(address);
    for (char& c : name)
        if (!std::isalnum(static_cast<unsigned char>(c)) && c != '.' && c != '-') c = '_';
    return fmt::format("{}/arena-{}.data", files::Persistent(), name);
}

std::string ArenaLeaderBoardCacheData::FilePath() { return files::Persistent() + "/arena.data"; }
std::string ArenaLeaderBoardCacheData::UserId() { return GetCharacterId(*CurrentHero()).Obtain(); }

static std::string FileHere() {
    // The word is taken off the address, so the same server keeps its file when only the word
    // differs.
    return backend::IsInside() ? ArenaLeaderBoardCacheData::FilePath() : FileOfServer(WithoutWord(backend::Address()));
}

// Games of former versions named the file by the whole address, as it was typed when the server was met. A server that
// has none of either name begins with a copy of what was played at home.
static std::string FormerFile() {
    // Compares places, not the typed text, then builds the file name from the address exactly as
    // it was met, because the old name came from that spelling.
    const std::string here = device_key::PlaceOf(backend::Address());
    for (const std::string& met : device_key::MetServers())
        if (device_key::PlaceOf(met) == here && files::Exists(FileOfServer(met))) return FileOfServer(met);
    return ArenaLeaderBoardCacheData::FilePath();
}

void ArenaLeaderBoardCacheData::LoadCacheData() {
    recordCacheData = Make<RecordCacheData>();
    // Save writes to this path even when the records were read from a former file. That file is
    // left as it is, and the copy appears under the new name with the first save.
    path = FileHere();
    Guard(LogLevel::Exception, "The arena's records can't be read", [&] {
        // The fallback applies only to a server whose own file doesn't exist yet; the built-in
        // service reads its own path or nothing.
        const std::string source = backend::IsInside() || files::Exists(path) ? path : FormerFile();
        if (files::Exists(source))
            recordCacheData = json::To<Ref<RecordCacheData>>(files::Unframe(files::Read(source)));
    });
    // A failed read leaves the empty records made above; this covers a file that parses to null,
    // since the other methods use the Ref without a test.
    if (!recordCacheData) recordCacheData = Make<RecordCacheData>();
}

// The backend must already be at its new address, because FileHere names the target from it. Both
// old spellings are tried, and if both files exist the second replaces the first. The cache is
// then read again, or its next save would overwrite the moved file with what it held before.
void ArenaLeaderBoardCacheData::BringFrom(const std::string& address) {
    for (const std::string& old : {FileOfServer(address), FileOfServer(WithoutWord(address))})
        if (files::Exists(old)) std::filesystem::rename(old, FileHere());
    if (ArenaCache()) ArenaCache()->LoadCacheData();
}

// The records in memory hold, whatever becomes of the file.
void ArenaLeaderBoardCacheData::Save() const {
    // The frame added here is what LoadCacheData takes off, so the two must change together.
    Guard(LogLevel::Exception, "The arena's records can't be written",
          [&] { files::Write(path, files::Frame(json::From(*recordCacheData, false))); });
}

// ---- Leaderboards

ArenaRows ArenaLeaderBoardCacheData::GetRowDatas(ArenaPreparationTabType tab) const {
    switch (tab) {
        case ArenaPreparationTabType::LEAGUE: return currentLeague;
        case ArenaPreparationTabType::LEADER: return currentLeaderboard;
        case ArenaPreparationTabType::PREVIOUS: return previousLeaderboard;
        case ArenaPreparationTabType::RECORD: return recordCacheData->GetRecord(UserId());
        default: return {};
    }
}

bool ArenaLeaderBoardCacheData::IsMissing(ArenaPreparationTabType tab) const {
    const bool isDownloaded = tab != ArenaPreparationTabType::RECORD;
    // Once a download has been marked as received, an empty leaderboard counts as an answer;
    // without that flag an arena with no players would be asked for again and again.
    return isDownloaded && !hasGetData && GetRowDatas(tab).empty();
}

void ArenaLeaderBoardCacheData::UpdateCurrentLeague(const std::vector<Ref<UserAndRank>>& users) {
    currentLeague = RowsOf(users);
    // Of the three updates only this one restarts the cooldown, so a download that fills just the
    // other leaderboards doesn't delay the next.
    RestartCooldown();
}
void ArenaLeaderBoardCacheData::UpdateCurrentSeasonLeaderBoard(const std::vector<Ref<UserAndRank>>& users) {
    currentLeaderboard = RowsOf(users);
}
void ArenaLeaderBoardCacheData::UpdatePreviousSeasonLeaderboard(const std::vector<Ref<UserAndRank>>& users) {
    previousLeaderboard = RowsOf(users);
}

void ArenaLeaderBoardCacheData::ClearLeaderBoard() {
    currentLeague.clear();
    ResetLeaderBoard();
}
void ArenaLeaderBoardCacheData::ResetLeaderBoard() {
    currentLeaderboard.clear();
    previousLeaderboard.clear();
    // With the flag down, the emptied tabs count as missing again, while a league that still has
    // rows doesn't.
    hasGetData = isAwaited = false;
}

void ArenaLeaderBoardCacheData::Download() { app::SignalManager::Get<GetArenaLeaderBoardDataSignal>()->Dispatch(); }

// ---- Duels

void ArenaLeaderBoardCacheData::AddRecord(bool isWin, const Ref<ArenaOpponentInfo>& opponent,
                                          const Ref<ArenaReplayData>& replay) {
    // Without an opponent there is nothing to build a row from, so the duel leaves no record.
    if (!opponent) return;
    auto row = Make<ArenaLeaderboardRowData>(*opponent);
    row->isWin = isWin;
    row->ArenaReplayData = replay;
    recordCacheData->AddRecord(UserId(), row);
    Save();
}

void ArenaLeaderBoardCacheData::ResetRecord(const std::string& userId) {
    recordCacheData->ResetRecord(userId);
    Save();
}

void ArenaLeaderBoardCacheData::SetOpponentInfo(const Ref<ArenaOpponentInfo>& opponent, const std::string& duelId) {
    // A fresh object, so the result, replay and refusal count of the previous duel don't carry
    // over.
    auto info = Make<LastArenaOpponentInfo>();
    info->ArenaOpponentInfo = opponent;
    info->duelId = duelId;
    recordCacheData->AddOpponentInfo(UserId(), info);
    Save();
}

Ref<LastArenaOpponentInfo> ArenaLeaderBoardCacheData::GetLastOpponentInfo() const {
    return recordCacheData->GetLastArenaOpponentInfo(UserId());
}

void ArenaLeaderBoardCacheData::KeepLastResult(bool isWin) {
    auto duel = GetLastOpponentInfo();
    // Repeating the same result costs no write, but a different one replaces what was kept.
    if (!duel || (duel->isDecided && duel->isWon == isWin)) return;
    duel->isDecided = true;
    duel->isWon = isWin;
    Save();
}

void ArenaLeaderBoardCacheData::KeepReplay(const Ref<ArenaReplayData>& replay) {
    auto duel = GetLastOpponentInfo();
    if (!duel) return;
    duel->replay = replay;
    Save();
}

int ArenaLeaderBoardCacheData::CountRefusal() {
    auto duel = GetLastOpponentInfo();
    if (!duel) return 0;
    const int now = app::TimeUtils::CurrentTimeInSecond();
    // Counts at most one refusal per hour. With the last at 7200, one at 7500 is 300 seconds away
    // and ignored, while one at 10800 is 3600 away and counts. The absolute value lets counting go
    // on after the clock is set far back, and the 64-bit subtraction can't overflow.
    if (std::abs(std::int64_t(now) - duel->lastRefusal) >= secondsBetweenRefusals) {
        ++duel->refusals;
        duel->lastRefusal = now;
        Save();
    }
    return duel->refusals;
}

void ArenaLeaderBoardCacheData::RemoveLastOpponent() {
    recordCacheData->RemoveOpponentInfo(UserId());
    Save();
}

// ---- Raids

void ArenaLeaderBoardCacheData::KeepRaid(const Ref<UntoldRaid>& raid) {
    // A null raid is stored like any other and clears the debt; GetUntoldRaid then returns none.
    recordCacheData->untoldRaids[UserId()] = raid;
    Save();
}

Ref<UntoldRaid> ArenaLeaderBoardCacheData::GetUntoldRaid() const {
    return config::RowOf(recordCacheData->untoldRaids, UserId());
}

}
