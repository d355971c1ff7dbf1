/*
 * Asks the arena's backend and turns each answer into a typed record or a failure. Most requests
 * build a URL and give ArenaHttpRequest a pair of handlers: Handing reads the answer, and Failing
 * passes on an error with no result. Readers raise an Error for data that makes no sense, which
 * reaches the caller as ERROR_INTERNAL instead of an exception. The joint request for progresses
 * and reward works in two steps, so it keeps its callback and result in members between them.
 * Reward claims don't use these endpoints: they read and write a mark in the realtime database
 * through the claims functions.
 */
#include "game/online/arena/arena_functions.h"
#include "engine/core/text.h"
#include "engine/io/web.h"
#include "game/online/arena/arena_state.h"
#include "game/online/backend/character_id.h"
#include <algorithm>

namespace online {

constexpr char scrambleKey = 21;

// XOR with the same key undoes itself, so one function serves both the opponent's answer and the
// duel's form. For example, 'A' (65) becomes 'T' (84), and 84 becomes 65 again.
std::string Scramble(std::string text) {
    for (char& c : text) c ^= scrambleKey;  // the texts are ASCII
    return text;
}

template <class E>
static std::string NamesOfAll(const std::vector<E>& values) {
    // The enumerators' names go into the URL, so {current, previous} is sent as "current,previous"
    // and renaming one changes the request. An empty list gives an empty text.
    std::vector<std::string> names;
    for (E value : values) names.push_back(ToText(value));
    return Join(names, ",");
}

// Hands on an answer whose "result" `read` turns into a record.
template <class Result, class Read>
static ArenaHttpRequest::Success Handing(ArenaAnswer<Result> callback, Read read) {
    // Captures by copy, because the answer can arrive after the function that asked has returned.
    return [=](StatusCode status, const std::string& message, const Ref<ResponseFromServer>& response) {
        Ref<Result> result;
        try {
            // Only the reading stands inside the try. The callback runs after it, so an Error
            // raised by the callback isn't taken for bad data and can't cause a second call.
            result = read(response->Result());
        } catch (const Error& error) {  // data of others isn't trusted
            return callback(false, StatusCode::ERROR_INTERNAL, ErrorText(error), nullptr);
        }
        callback(true, status, message, result);
    };
}
template <class Result>
static ArenaHttpRequest::Failure Failing(ArenaAnswer<Result> callback) {
    return [=](StatusCode status, const std::string& message) { callback(false, status, message, nullptr); };
}
static void CheckIsRecord(const Document& result) {
    if (!result.IsMap()) Raise(ErrorKind::BadData, "an answer holds no record");
}
template <class Result>
static Ref<Result> RecordOf(const Document& result) {
    CheckIsRecord(result);
    return result.To<Ref<Result>>();
}

template <class Result>
static void Ask(const std::string& url, ArenaAnswer<Result> callback) {
    ArenaHttpRequest().Act(url, Handing(callback, RecordOf<Result>), Failing(callback));
}

// ---- Seasons

void ServerCurrentTimeInMillis::Request(Callback<bool, StatusCode, std::string, std::int64_t> callback) {
    AskServerTime(endPoints->CurrentTimeInMillis(), std::move(callback));
}

void GetCurrentSeasonInfo::Get(ArenaAnswer<GetCurrentSeasonInfoResult> callback) {
    auto read = [](const Document& result) {
        auto season = RecordOf<GetCurrentSeasonInfoResult>(result);
        // Equal times are refused too, so a record left at its defaults of 0 and 0 doesn't pass as
        // a season.
        if (season->currentSeasonEndTime <= season->currentSeasonStartTime)
            Raise(ErrorKind::BadData, "a season ends before it begins");
        return season;
    };
    ArenaHttpRequest().Act(endPoints->GetCurrentSeasonInfo() + "?includeSeasonEndTime=true", Handing(callback, read),
                           Failing(callback));
}

void GetPreviousSeasonId::Get(ArenaAnswer<GetPreviousSeasonIdResult> callback) {
    Ask(endPoints->GetPreviousSeasonId(), callback);
}

void GetUserSeasonProgress::Get(ArenaAnswer<GetUserSeasonProgressResult> callback) {
    Ask(Query(endPoints->GetUserSeasonProgress(), {{"seasonId", seasonId}, {"userId", userId}}), callback);
}

void JoinSeason::Join(ArenaAnswer<JoinSeasonResult> callback) {
    std::string url = Query(endPoints->JoinSeason(),
                            {{"userId", userId}, {"clientVersion", clientVersion}, {"l", level}, {"p", power}});
    auto read = [](const Document& result) {
        auto joined = RecordOf<JoinSeasonResult>(result);
        // The record may be well formed and still lack the progress; raising here spares callers a
        // check for null after a success.
        if (!joined->newSeasonProgress) Raise(ErrorKind::BadData, "a season was joined without progress");
        return joined;
    };
    // Joining uses the short timeout, so it goes through HttpRequest and gives the text to Receive
    // with the usual handlers. The URL is complete by now and the lambda uses no member, so it
    // doesn't depend on this object.
    HttpRequest(HttpRequest::shortTimeout).GetAsText(url, [=](bool isAnswered, const std::string& text) {
        ArenaHttpRequest::Receive(isAnswered, text, Handing(callback, read), Failing(callback));
    });
}

// ---- Progresses and reward

void GetUserSeasonProgressesAndRewardStatus::Get(ArenaAnswer<Result> newCallback) {
    // Kept in a member because the answer may come only after the second step, ReadClaim. Each
    // path ends in Finish or Fail, which call it.
    callback = std::move(newCallback);
    const std::string url =
        endPoints->GetUserSeasonProgressesAndRewardStatus() + "?seasonsAndReward=" + NamesOfAll(seasonsAndRewards);
    auto success = [this](StatusCode, const std::string&, const Ref<ResponseFromServer>& response) {
        try {
            ReadProgresses(response->Result());
        } catch (const Error& error) {
            return Fail(StatusCode::ERROR_INTERNAL, error.what());
        }
        // Only a hero's owner may see whether his reward was claimed.
        if (std::ranges::count(seasonsAndRewards, SeasonsAndReward::reward) == 0) Finish(false);
        else if (result->previousSeason->season > 0) ReadClaim();
        else Finish(true);
    };
    ArenaHttpRequest().Act(Query(url, {{"userId", userId}, {"claimsBegun", claims::SeasonsOfOpen("arena", userId)}}),
                           {this, success}, {this, &GetUserSeasonProgressesAndRewardStatus::Fail});
}

// The answer is a list read by position: 0 and 1 hold the current and previous progress, 3 and 4
// the matching ranks. A change of order on the server must be followed here.
void GetUserSeasonProgressesAndRewardStatus::ReadProgresses(const Document& answer) {
    result->currentSeason = RecordOf<GetUserSeasonProgressResult>(answer[0]);
    result->previousSeason = RecordOf<GetUserSeasonProgressResult>(answer[1]);
    // When the answer names no season, it is taken as the one before the current. Left at 0, it
    // would make Get report the reward as claimed without looking.
    if (!answer[1].Has("season")) result->previousSeason->season = ArenaUtilities::CurrentSeason() - 1;
    // Progress may be missing only for a season the hero hasn't joined.
    for (auto& season : {result->currentSeason, result->previousSeason}) {
        if (season->joined && !season->data) Raise(ErrorKind::BadData, "a joined season has no progress");
    }
    // Ranks are optional: for anything but a record the default stays, with existed false.
    if (answer[3].IsMap()) result->mmrRankOfCurrentSeason = answer[3].To<MmrRank>();
    if (answer[4].IsMap()) result->mmrRankOfPreviousSeason = answer[4].To<MmrRank>();
}

void GetUserSeasonProgressesAndRewardStatus::ReadClaim() {
    using Status = EndSeasonRewardStatus::Status;
    // A successful read finishes the request whatever the status is; only AlreadyClaimed counts as
    // claimed. A failed read fails the whole request, though the progresses were already read.
    auto onStatus = [this](bool success, const std::string& message, Status status) {
        if (success) return Finish(status == Status::AlreadyClaimed);
        Fail(IsOthersHero(message) ? StatusCode::ERROR_INVALID_OR_MISSING_PARAM : StatusCode(0), message);
    };
    Make<EndSeasonRewardStatus>()->Read(result->previousSeason->season, userId, {this, onStatus});
}

// The only way to success, for both the one-step and the two-step path. ReadProgresses must have
// filled the result before.
void GetUserSeasonProgressesAndRewardStatus::Finish(bool isClaimed) {
    result->rewardClaimStatus = isClaimed;
    callback(true, StatusCode::SUCCESS, "", result);
}

// ---- Duels

void FindOpponent::Find(ArenaAnswer<FindOpponentResult> callback) {
    auto read = [](const Document& result) {
        // The opponent comes as a scrambled text inside the answer, so it is unscrambled and
        // parsed as a document of its own. The duel's id stands beside the opponent's record, not
        // in it, and is copied over for the later report of the result.
        Document found = Document::Parse(Scramble(result["v"].Text()));
        auto opponent = RecordOf<FindOpponentResult>(found["o"]);  // raises when it is none
        opponent->duelId = found["di"].Text();
        return opponent;
    };
    std::string url = Query(endPoints->FindOpponent(), {{"userId", userId}, {"clientVersion", clientVersion}});
    ArenaHttpRequest().Act(url, Handing(callback, read), Failing(callback));
}

void UpdateDuelResult::Update(ArenaAnswer<UpdateDuelResultData> callback) {
    // Query serves here to build a form: with an empty address its text starts with the separator,
    // which substr(1) removes. The result is sent as a number, 1 for a win and -1 for a loss.
    std::string form = Query("", {{"userId", userId},
                                  {"opponentId", opponentId},
                                  {"result", int(result)},
                                  {"duelId", duelId},
                                  {"l", level},
                                  {"p", power}})
                           .substr(1);
    // The form is scrambled as a whole, after its values were put together, so the receiver must
    // unscramble before it splits the fields.
    ArenaHttpRequest().ActPost(endPoints->UpdateDuelResult(), Scramble(form),
                               Handing(callback, RecordOf<UpdateDuelResultData>), Failing(callback));
}

void GetUserMmrRank::Get(ArenaAnswer<GetUserMmrRankResult> callback) {
    Ask(Query(endPoints->GetUserMmrRank(), {{"userId", userId}}), callback);
}

// ---- Leaderboards

Ref<Leaderboard> GetLeaderboardResult::Of(online::Seasons season) const {
    // Boards are matched to seasons by position, so both lists must have the same order. If only
    // previous was asked for, Previous() finds place 0, while Current() gets place 1, past the
    // single board, and so an empty one.
    auto place = std::ranges::find(seasons, season) - seasons.begin();
    return place < std::ptrdiff_t(leaderboards.size()) ? leaderboards[std::size_t(place)] : Make<Leaderboard>();
}

static Ref<Leaderboard> LeaderboardOf(const Document& answer) {
    CheckIsRecord(answer);
    auto board = Make<Leaderboard>();
    board->existed = answer["existed"].Bool();
    // The user's id is the key of each entry and isn't repeated inside it.
    for (const auto& [userId, entry] : answer["data"].Members()) {
        const Document& details = entry["d"];
        auto user = Make<UserAndRank>();
        user->userId = userId;
        user->rank = entry["r"].Whole();
        user->displayName = details["dn"].Text();
        user->level = details["l"].Whole();
        user->power = details["p"].Long();
        user->stars = details["s"].Whole();
        user->groupId = details["gi"].Whole();
        user->countryCode = details["cc"].Text();
        board->userAndRankList.push_back(user);
    }
    // Sorts by rising rank, so rank 1 comes first; users of equal rank keep the order of the
    // answer.
    std::ranges::stable_sort(board->userAndRankList, {}, [](const Ref<UserAndRank>& user) { return user->rank; });
    return board;
}

void GetLeaderboard::Get(ArenaAnswer<GetLeaderboardResult> callback) {
    // The list is copied into the lambda, so reading the answer needs nothing from this object.
    auto read = [seasons = seasons](const Document& result) {
        CheckIsRecord(result);
        auto boards = Make<GetLeaderboardResult>();
        boards->seasons = seasons;
        for (const auto& [season, board] : result.Members()) boards->leaderboards.push_back(LeaderboardOf(board));
        return boards;
    };
    ArenaHttpRequest().Act(endPoints->GetLeaderboard() + "?seasons=" + NamesOfAll(seasons), Handing(callback, read),
                           Failing(callback));
}

void GetDivisionLeaderboard::Get(ArenaAnswer<GetDivisionLeaderboardResult> callback) {
    auto read = [](const Document& result) {
        auto division = Make<GetDivisionLeaderboardResult>();
        division->leaderboard = LeaderboardOf(result);
        return division;
    };
    std::string url = Query(endPoints->GetDivisionLeaderboard(), {{"tier", ToText(tier)}, {"division", division}});
    ArenaHttpRequest().Act(url, Handing(callback, read), Failing(callback));
}

// ---- A past season's reward

static std::string ClaimPath(int seasonId, const std::string& userId) {
    return fmt::format("arena/seasonal/seasons/{}/usersWhoClaimRewardStatus/{}", seasonId, userId);
}

void EndSeasonRewardStatus::Read(int seasonId, const std::string& userId,
                                 Callback<bool, std::string, Status> callback) {
    claims::ReadStatus(RealtimeDatabase::At(), ClaimPath(seasonId, userId), callback);
}

void EndSeasonRewardStatus::Claim(int seasonId, const std::string& userId, Callback<bool, std::string> callback) {
    claims::Claim(RealtimeDatabase::At(), ClaimPath(seasonId, userId), callback);
}

// Reads the mark first and claims only when it is yet to be claimed. A success carries an empty
// ClaimRewardResult, so its result isn't null.
void ClaimReward::Claim(ArenaAnswer<ClaimRewardResult> callback) {
    using Status = EndSeasonRewardStatus::Status;
    auto onClaimed = [=](bool success, const std::string& message) {
        callback(success, success ? StatusCode::SUCCESS : StatusCode::ERROR, message,
                 success ? Make<ClaimRewardResult>() : nullptr);
    };
    // The season and the user are copied because the claim starts only once the status has
    // arrived, when this object may be gone.
    auto onStatus = [=, seasonId = seasonId, userId = userId](bool, const std::string&, Status status) {
        if (status == Status::YetToBeClaimed) return Make<EndSeasonRewardStatus>()->Claim(seasonId, userId, onClaimed);
        // A status other than these two is a plain error, so callers can tell a reward already
        // taken from one whose state is unclear.
        const bool isClaimed = status == Status::AlreadyClaimed;
        callback(false, isClaimed ? StatusCode::ERROR_ALREADY_CLAIM_REWARD : StatusCode::ERROR,
                 isClaimed ? claims::alreadyClaimed : "Unknown", nullptr);
    };
    Make<EndSeasonRewardStatus>()->Read(seasonId, userId, onStatus);
}

}
