/*
 * Sends the raid's requests to the backend and turns the answers into typed records. Functions
 * that read a record go through Ask, which checks the answer's shape, lets the function's own
 * reader fill a new record and hands that to the callback; a reader refuses an answer by raising
 * an Error. JoinSeason needs only the outcome and uses ArenaHttpRequest directly, and the server's
 * clock is left to AskServerTime. The lambdas here hold copies, so the function object may be gone
 * when an answer comes.
 */
#include "game/online/raid/raid_functions.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/web.h"
#include "game/online/backend/open_claims.h"
#include <algorithm>

namespace online::raid {

// ---- Addresses

Ref<HttpEndPoints> ConstantConfigHttpEndPoints() { return Make<HttpEndPoints>(); }
Ref<HttpEndPoints> LocalHttpEndpoints(std::string serverIp) {
    return Make<HttpEndPoints>(serverIp + "/lantern-road/local/");
}

// An unknown name leaves endPoints as it was, so look at the returned value before using it.
bool HttpEndPointSelector::Select(Name name, Ref<HttpEndPoints>& endPoints) const {
    auto found = all.find(name);
    if (found == all.end()) return false;
    endPoints = found->second;
    return true;
}

// ---- Asking

static std::string NameIn(const std::string& url) { return url.substr(0, url.find('?')); }

static ArenaHttpRequest::Success Logged(const std::string& url, ArenaHttpRequest::Success then) {
    return [=](StatusCode status, const std::string& message, const Ref<ResponseFromServer>& response) {
        // The query is cut off for the log, so "rank?uid=7" is written as "rank". This stands
        // before `then`, so an answer that a reader refuses has been logged too.
        Log("{}: {}", NameIn(url), response->ToString());
        then(status, message, response);
    };
}
static ArenaHttpRequest::Failure LoggedFailure(const std::string& url, ArenaHttpRequest::Failure then) {
    return [=](StatusCode status, const std::string& message) {
        Log("{}: {} {}", NameIn(url), int(status), message);
        then(status, message);
    };
}

// Hands on the record that `read` fills from an answer's "result", which has members unless it is said to be a list.
template <class Result, class Read>
static void Ask(const std::string& url, Answer<Result> callback, Read read, bool isList = false) {
    auto success = [=](StatusCode status, const std::string& message, const Ref<ResponseFromServer>& response) {
        auto result = Make<Result>();
        try {
            const bool isExpected = isList ? response->Result().IsList() : response->Result().IsMap();
            if (!isExpected) Raise(ErrorKind::BadData, "an answer has another shape");
            read(response->Result(), *result);
        } catch (const Error& error) {  // data of others isn't trusted
            // The request itself went well, so its status is replaced by an error, and the
            // half-filled record is dropped. The return keeps the success below from being
            // reported as well.
            return callback(false, StatusCode::ERROR_INTERNAL, ErrorText(error), nullptr);
        }
        // Outside the try, so an Error thrown by the callback isn't taken for a bad answer, which
        // would call it a second time.
        callback(true, status, message, result);
    };
    auto failed = [=](StatusCode status, const std::string& message) { callback(false, status, message, nullptr); };
    ArenaHttpRequest().Act(url, Logged(url, success), LoggedFailure(url, failed));
}

// Goes by the enum and not by the answer's keys, so keys of other names are ignored. A member
// whose text is "Hard" would be looked up as "hard".
template <class See>
static void ForEachDifficulty(const Document& answer, See see) {
    for (RaidDifficulty difficulty : EnumMembers<RaidDifficulty>())
        see(difficulty, answer[ToLower(ToText(difficulty))]);
}

// ---- Seasons

void ServerCurrentTimeInMillis::Request(Callback<bool, StatusCode, std::string, std::int64_t> callback) {
    AskServerTime(endPoints->CurrentTimeInMillis(), std::move(callback));
}

void GetSeasonData::Get(Answer<GetSeasonDataResult> callback) {
    Ask(endPoints->GetSeasonData(), callback, [](const Document& answer, GetSeasonDataResult& season) {
        season.seasonId = answer["int_currentSeasonId"].Whole();
        // Below zero when there was no previous season; 0 is a season like any other.
        season.previousSeasonId = answer["int_previousSeasonId"].Whole();
        season.currentSeasonStartTime = answer["int_currentSeasonStartTime"].Long();
        season.currentSeasonEndTime = answer["int_currentSeasonEndTime"].Long();
        season.isCurrentSeasonUnderTransition = answer["isCurrentSeasonUnderTransition"].Bool();
        season.seasonCount = answer["int_seasonCount"].Whole();
        season.isFirstSeason = answer["isFirstSeason"].Bool();
        // Equal times are refused too: 5000 to 5000 raises, 5000 to 5001 passes. Ask catches the
        // Error and reports a failure without a record.
        if (season.currentSeasonEndTime <= season.currentSeasonStartTime)
            Raise(ErrorKind::BadData, "a season ends before it begins");
    });
}

GetUserProgress::GetUserProgress(Ref<HttpEndPoints> endPoints, const std::vector<Season>& wanted, std::string userId)
    : Function(std::move(endPoints)), userId(std::move(userId)) {
    // Walking the enum instead of `wanted` drops duplicates and fixes the order: {Previous,
    // Current, Previous} becomes {Current, Previous}.
    for (Season season : EnumMembers<Season>())
        if (std::ranges::count(wanted, season) > 0) seasons.push_back(season);
}

static SeasonProgress ProgressOf(const Document& answer) {
    SeasonProgress season;
    season.joined = answer["joined"].Bool();
    ForEachDifficulty(answer, [&](RaidDifficulty difficulty, const Document& counts) {
        auto& progress = season.progressByDifficulty[difficulty];
        progress.battleCount = counts["bc"].Whole();
        progress.bossKill = counts["bk"].Whole();
        progress.totalPlayTime = counts["tpt"].Long();
    });
    return season;
}

void GetUserProgress::Get(Answer<GetUserProgressResult> callback) {
    std::vector<std::string> names;
    for (Season season : seasons) names.push_back(ToText(season));
    auto read = [seasons = seasons](const Document& answer, GetUserProgressResult& progress) {
        // The answer's parts are told apart by place alone: with both seasons asked for, answer[0]
        // is Current and answer[1] Previous. The names in `ss` and this reader must therefore
        // follow the same vector.
        for (int i = 0; i < int(seasons.size()); ++i)
            progress.seasonProgressBySeason[seasons[std::size_t(i)]] = ProgressOf(answer[i]);
    };
    Ask(Query(endPoints->GetUserProgress() + "?ss=" + engine::Join(names, ","), {{"uid", userId}}), callback, read,
        true);
}

void JoinSeason::Join(Callback<bool, StatusCode, std::string> callback) {
    const std::string url = Query(endPoints->JoinSeason(), {{"uid", userId}, {"cv", clientVersion}});
    // The response is logged but its content isn't looked at, so its shape can't turn a successful
    // request into a failure.
    auto success = [=](StatusCode status, const std::string& message, const Ref<ResponseFromServer>&) {
        callback(true, status, message);
    };
    auto failed = [=](StatusCode status, const std::string& message) { callback(false, status, message); };
    ArenaHttpRequest().Act(url, Logged(url, success), LoggedFailure(url, failed));
}

// ---- Battles

void FindParty::Find(Answer<FindPartyResult> callback) {
    const std::string url = Query(endPoints->FindParty(), {{"di", int(difficulty)},
                                                           {"gi", groupId},
                                                           {"p", power},
                                                           {"uid", userId},
                                                           {"sm", isSingleMode},
                                                           {"cv", clientVersion}});
    Ask(url, callback, [](const Document& answer, FindPartyResult& party) {
        party.power = answer["p"].Whole();
        party.userId = answer["userId"].Text();
    });
}

void UpdateBattleResult::Update(Answer<UpdateBattleResultResponse> callback) {
    const std::string url =
        Query(endPoints->GetUpdateBattleResult(), {{"di", int(difficulty)}, {"uid", userId}, {"ibd", isBossDead}});
    Ask(url, callback, [](const Document& answer, UpdateBattleResultResponse& progress) {
        progress.bossKill = answer["bossKill"].Whole();
        progress.battleCount = answer["battleCount"].Whole();
        progress.totalPlayTime = answer["totalPlayTime"].Long();
        progress.rank = answer["rank"]["r"].Whole();
    });
}

// ---- Ranks

void GetLeaderboard::Get(Answer<GetLeaderboardResponse> callback) {
    Ask(Query(endPoints->GetLeaderboard(), {{"di", difficulty}}), callback,
        [](const Document& answer, GetLeaderboardResponse& board) {
            board.existed = answer["existed"].Bool();
            // The entries are keyed by user id, and their order needn't be that of the ranks,
            // hence the sort below.
            for (auto& [userId, entry] : answer["data"].Members()) {
                auto user = Make<UserInfo>();
                user->userId = userId;
                user->battleCount = entry["bc"].Whole();
                user->bossKill = entry["bk"].Whole();
                user->totalPlayTime = entry["tpt"].Long();
                user->displayName = entry["dn"].Text();
                user->groupId = entry["gi"].Whole();
                user->level = entry["l"].Whole();
                user->power = entry["p"].Long();
                user->rank = entry["r"].Whole();
                user->countryCode = entry["cc"].Text();
                board.leaderboard.push_back(user);
            }
            // The ranks are the server's and aren't computed anew. The sort is ascending and
            // stable: 2, 1, 2 becomes 1, 2, 2, with the two equal ones still in the answer's
            // order.
            std::ranges::stable_sort(board.leaderboard, {}, [](const Ref<UserInfo>& user) { return user->rank; });
        });
}

void GetRanking::Get(Answer<GetRankingResponse> callback) {
    // The seasons of this user's open raid claims are collected anew for each request and sent
    // whichever season is asked for.
    Ask(Query(endPoints->GetRank(),
              {{"uid", userId}, {"s", ToText(season)}, {"claimsBegun", claims::SeasonsOfOpen("raid", userId)}}),
        callback, [](const Document& answer, GetRankingResponse& ranks) {
            ranks.season = answer["season"].Whole();
            ForEachDifficulty(answer, [&](RaidDifficulty difficulty, const Document& rank) {
                // Filled by position, so the fields of Rank must keep their order: rank and kills
                // are both int, and swapping them would go unnoticed.
                ranks.rankByDifficulty[difficulty] = {rank["isRankExisted"].Bool(), rank["int_rank"].Whole(),
                                                      rank["int_kills"].Whole()};
            });
        });
}

}
