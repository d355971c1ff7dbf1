/*
 * Redeems gift codes against a realtime database and gives out their rewards. The use command
 * starts one GiftCodeOperation, which reads the code's record, runs up to three checks side by
 * side and, once all have passed, writes the use in a single update. A claim opened before that
 * write lets a later attempt find out whether an unanswered write arrived. The result returns as a
 * signal, whose command grants the items and saves. Import and Write create the records that the
 * operation reads.
 */
#include "game/lobby/account/gift_codes.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/time.h"
#include "game/app/feature.h"
#include "game/app/time_utils.h"
#include "game/lobby/account/gift_code_popup.h"
#include "game/online/backend/character_id.h"
#include "game/online/backend/open_claims.h"
#include "game/online/request_notices.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/save_controller.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/waiting_response.h"

namespace lobby {

using namespace player_data;
using namespace ui_services;
using app::Service;

// Codes and user ids become parts of database paths. With a slash let through, the code "a/b"
// would be read one level deeper, at giftCodeConfig/a/b.
static constexpr std::string_view refusedInKeys = "/.#$[]";
static constexpr const char* unknownError = "Unknown error";

// Skips elements that are not maps. A missing itemId becomes -1, which ItemOf takes as a reward
// without an id.
static std::vector<Reward> RewardsOf(const Document& record) {
    std::vector<Reward> rewards;
    for (const Document& reward : record["rewards"].Elements())
        if (reward.IsMap())
            rewards.push_back({reward["itemType"].Text(), reward["itemId"].Whole(-1), reward["quantity"].Whole()});
    return rewards;
}

void GiftCodeOperation::Use(const std::string& user, const std::string& typed, Answer then) {
    // The flags, the code and the answer belong to one attempt, so a second Use on the same object
    // raises an error instead of mixing two.
    if (std::exchange(isUsed, true))
        Raise(ErrorKind::InvalidOperation, "This instance cannot be used to use code for more than 1 time");
    userId = user;
    code = typed;
    answer = std::move(then);
    start = Time::Now();
    if (code.empty()) return Fail("Code is null or empty");
    if (userId.empty()) return Fail("User id is null or empty");
    // A code with such a character cannot be a key and is answered like one that was not found,
    // without a read.
    if (code.find_first_of(refusedInKeys) != code.npos) return Fail("Code not existed");
    if (userId.find_first_of(refusedInKeys) != userId.npos) return Fail(unknownError);
    reference->Read("giftCodeConfig/" + code, {this, &GiftCodeOperation::OnConfig});
}

void GiftCodeOperation::OnConfig(const DatabaseAnswer& read) {
    if (!read) return Fail("Incompleted task");
    // The database answers "null" for a place that holds nothing.
    if (read.json == "null") return Fail("Code not existed");
    const Document record = Document::Parse(read.json);
    rewards = RewardsOf(record);
    // An open claim means that an earlier attempt got as far as writing but never reached Succeed.
    // The place of use then decides: empty means the write did not arrive and the checks run as
    // usual; filled means it did, and the rewards are given without the checks, which would refuse
    // the code as used.
    if (!online::claims::IsOpen(PlaceOfUse())) return CheckLimits(record);
    auto onUse = [=, this](const DatabaseAnswer& use) {
        if (!use) Fail(unknownError);
        else if (use.json == "null") CheckLimits(record);
        else Succeed();
    };
    reference->Read(PlaceOfUse(), {this, onUse});
}

void GiftCodeOperation::CheckLimits(const Document& record) {
    // A code still works in the very second it expires: with a limit of 1000 it passes at 1000 and
    // fails at 1001.
    if (record["expireTimeInSeconds"].Long() < app::TimeUtils::CurrentTimeInSecond()) return Fail("Expired code");
    group = record["group"].Long(-1);
    // The three checks do not wait for one another. Each one that passes raises its own flag, and
    // OnProcedure goes on when the last flag is up.
    CheckIfGiftCodeUsageDepleted(record["usageCount"].Long());
    CheckIfUserAlreadyUseGiftCode();
    CheckIfUserAlreadyUseGiftCodeOfSameGroup();
}

void GiftCodeOperation::CheckIfGiftCodeUsageDepleted(std::int64_t allowedUses) {
    auto check = [=, this](const DatabaseAnswer& read) {
        const Document usage = Document::Parse(read.json);
        if (!read || !usage.Has("count")) return Fail(unknownError);
        const std::int64_t count = usage["count"].Long();
        // With 100 uses allowed, a count of 99 passes and will be written as 100; a count of 100
        // is refused.
        if (count >= allowedUses) return Fail("Depleted code");
        OnGiftCodeNotDepleted(count);
    };
    reference->Read("giftCodeUsage/" + code, {this, check});
}

void GiftCodeOperation::CheckIfUserAlreadyUseGiftCode() {
    CheckIsUnused(PlaceOfUse(), "Already used this code", &GiftCodeOperation::OnGiftCodeNotUsed);
}

void GiftCodeOperation::CheckIfUserAlreadyUseGiftCodeOfSameGroup() {
    if (ShouldApplyGroupLogic()) {
        return CheckIsUnused(fmt::format("giftCodeUserGroup/{}/{}", userId, group), "Already used code of this group",
                             &GiftCodeOperation::OnGiftCodeNotSameGroup);
    }
    // Where groups do not apply, this check passes at once, so that OnProcedure is not left
    // waiting for its flag.
    OnGiftCodeNotSameGroup();
}

// Passes when nothing is stored at the path and fails with the given error when something is. A
// failed read gets its own words if the message says that the hero is another's.
void GiftCodeOperation::CheckIsUnused(const std::string& path, const char* error, void (GiftCodeOperation::*passed)()) {
    auto check = [=, this](const DatabaseAnswer& read) {
        if (!read) return Fail(online::IsOthersHero(read.message) ? online::WordsFor(read.message) : unknownError);
        if (read.json != "null") return Fail(error);
        (this->*passed)();
    };
    reference->Read(path, {this, check});
}

void GiftCodeOperation::OnGiftCodeNotDepleted(std::int64_t count) {
    Log("OnGiftCodeNotDepleted (1)");
    newUsageCount = count + 1;
    isGiftCodeNotDepleted = true;
    OnProcedure();
}
void GiftCodeOperation::OnGiftCodeNotUsed() {
    Log("OnGiftCodeNotUsed (2)");
    isGiftCodeNotUsed = true;
    OnProcedure();
}
void GiftCodeOperation::OnGiftCodeNotSameGroup() {
    Log("OnGiftCodeNotSameGroup (3)");
    isGiftCodeNotSameGroup = true;
    OnProcedure();
}

void GiftCodeOperation::OnProcedure() {
    // Called after every passed check, and returns until all three flags are up. A failed check
    // never raises its flag, so nothing is written after a failure.
    if (!isGiftCodeNotDepleted || !isGiftCodeNotUsed || !isGiftCodeNotSameGroup) return;
    // Lowered again so that the write starts once.
    isGiftCodeNotDepleted = isGiftCodeNotUsed = isGiftCodeNotSameGroup = false;
    SetValueOfGiftCodeUsage();
}

void GiftCodeOperation::SetValueOfGiftCodeUsage() {
    // The new count and the marks for this user go out in one update, together with the group's
    // mark where groups apply.
    RealtimeDatabase::Entries entries = {{fmt::format("giftCodeUsage/{}/count", code), std::to_string(newUsageCount)},
                                         {PlaceOfUse(), "true"},
                                         {fmt::format("giftCodeUser/{}/{}", userId, code), "true"}};
    if (ShouldApplyGroupLogic()) entries.emplace_back(fmt::format("giftCodeUserGroup/{}/{}", userId, group), "true");
    auto finish = [this](const DatabaseAnswer& written) {
        Log("Duration {}", Time::Now() - start);
        written ? Succeed() : Fail(unknownError);
    };
    // The claim has to be open before the update leaves; if it cannot be opened, nothing is
    // written. A failed write leaves it open on purpose for OnConfig to settle at the next
    // attempt.
    if (!online::claims::Open(PlaceOfUse())) return Fail(online::WordsFor(online::claims::cannotSave));
    reference->Update(entries, {this, finish});
}

// Serves both as the database path of the use and as the name of the claim, so the two must stay
// the same.
std::string GiftCodeOperation::PlaceOfUse() const { return fmt::format("giftCodeUsage/{}/{}", code, userId); }

void GiftCodeOperation::Succeed() {
    // The use is known to be recorded here, so the claim has done its work.
    online::claims::Close(PlaceOfUse());
    isAnswered = true;
    answer({true, code, rewards, ""});
}

void GiftCodeOperation::Fail(const std::string& error) {
    // Several checks may fail for one code; only the first failure is answered.
    if (!std::exchange(isAnswered, true)) answer({false, code, {}, error});
}

// ---- The operator's side

void GiftCodeOperation::Import(const Ref<GiftCodeFeed>& feed, Imported answer) {
    if (!feed) return answer(false, "", "giftCodeFeed is null");
    for (auto& [key, config] : feed->giftCodes) {
        // The reads answer after the loop has moved on, so each callback has its own copies of the
        // key and the config.
        auto write = [=, this, key = key, config = config](const DatabaseAnswer& read) {
            if (!read) return;
            // An existing code is reported and left untouched, so importing a feed again does not
            // reset its uses.
            if (read.json == "null") Write(key, config, answer);
            else answer(false, key, "Already existed");
        };
        reference->Read("giftCodeConfig/" + key, {this, write});
    }
}

void GiftCodeOperation::Write(const std::string& key, const GiftCode& config, const Imported& answer) {
    const std::string place = "giftCodeConfig/" + key + "/";
    RealtimeDatabase::Entries entries = {{place + "code", json::From(config.code)},
                                         {place + "group", json::From(config.group)},
                                         {place + "usageCount", json::From(config.usageCount)},
                                         {place + "expireTimeInSeconds", json::From(config.expireTimeInSeconds)}};
    for (std::size_t i = 0; i < config.rewards.size(); ++i) {
        // Rewards are stored by index: the second one's fields lie under rewards/1/ of the code's
        // place.
        const std::string reward = fmt::format("{}rewards/{}/", place, i);
        entries.emplace_back(reward + "itemType", json::From(config.rewards[i].itemType));
        entries.emplace_back(reward + "itemId", json::From(config.rewards[i].itemId));
        entries.emplace_back(reward + "quantity", json::From(config.rewards[i].quantity));
    }
    // Needed from the start, since the usage check fails a code that has no count.
    entries.emplace_back("giftCodeUsage/" + key + "/count", "0");
    reference->Update(entries, [=](const DatabaseAnswer& written) {
        if (written) answer(true, key, "");
    });
}

// ---- Commands

namespace {

Ref<ItemInfo> ItemOf(const Reward& reward) {
    Log("{}", reward.itemType);
    // A type name that is not known falls back to Soul.
    const ItemType type = ToEnum<ItemType>(reward.itemType, ItemType::Soul);
    // Without an id the quantity takes the second place and the last is 1: a quantity of 500 gives
    // (type, 500, 1), while id 7 with quantity 2 gives (type, 7, 2).
    if (reward.itemId == -1) return Make<ItemInfo>(type, reward.quantity, 1);
    return Make<ItemInfo>(type, reward.itemId, reward.quantity);
}

class UseGiftCodeCommand : public Command {
    Inject<std::string> code;
    Inject<UseGiftCodeResultSignal> result;

    void Execute() override {
        // The wait that starts here is ended by UseGiftCodeResultCommand, so every path of the
        // operation has to lead to an answer.
        Service::Get<WaitResponseManager>()->OnSendRequest(WaitResponseManager::GIFT_CODE);
        auto hero = CurrentHero();
        // A hero without a device id still gets a user id, made of the display name and the
        // underscore.
        const std::string userId = fmt::format("{}_{}", hero->displayName, hero->deviceId.value_or(""));
        Make<GiftCodeOperation>(RealtimeDatabase::At())
            ->Use(userId, code, [signal = result.Get()](const Result& answer) { signal->Dispatch(answer); });
    }
};

class UseGiftCodeResultCommand : public Command {
    Inject<Result> result;

    void Execute() override {
        Service::Get<WaitResponseManager>()->OnServerResponse(WaitResponseManager::GIFT_CODE);
        const Result answer = result;
        if (!answer.success) return ShowTooltip(answer.error);
        ItemList items;
        for (const Reward& reward : answer.rewards) items.push_back(ItemOf(reward));
        // The code already counts as used at this point; the player is told that it held nothing.
        if (items.empty()) return Refuse("GIFTCODE_NOT_CONTAIN_REWARD");
        GiveRewards(items, RewardReason::GiftCode);
        SaveNow();  // a code pays only once
    }
};

}

static void BindGiftCodes(Context& context) {
    context.commandBinder->Bind<UseGiftCodeSignal>().To<UseGiftCodeCommand>();
    context.commandBinder->Bind<UseGiftCodeResultSignal>().To<UseGiftCodeResultCommand>();
}
static const app::Feature feature("gift codes", BindGiftCodes);

}
