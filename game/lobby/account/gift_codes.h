#pragma once
#include "engine/core/document.h"
#include "engine/core/signal.h"
#include "engine/io/realtime_database.h"

// A code that the player types for rewards. UseGiftCodeSignal (gift_code_popup.h) redeems it; the answer comes as a
// notice or as the rewards. The service begins with the codes of content/gift_codes.json, and a server takes more by
// its option --import.
namespace lobby {
using namespace engine;

struct Reward {
    RECORD(Reward)
    FIELD(std::string, itemType);
    FIELD(int, itemId) = -1;  // none: the type's amount is the quantity
    FIELD(int, quantity) = 0;
};

// What the operator writes, by the codes.
struct GiftCode {
    RECORD(GiftCode)
    FIELD(std::string, code);
    FIELD(int, group) = -1;      // a player may use one code of a group; below 0 there is none
    FIELD(int, usageCount) = 0;  // by all players together
    FIELD(std::int64_t, expireTimeInSeconds) = 0;
    FIELD(std::vector<Reward>, rewards);
};
class GiftCodeFeed : public Object {
    RECORD(GiftCodeFeed)
    FIELD(OrderedMap<GiftCode>, giftCodes);
};

struct Result {
    bool success = false;
    std::string code;
    std::vector<Reward> rewards;
    std::string error;
};
class UseGiftCodeResultSignal : public Signal<Result> {};

// One redemption. Three checks run side by side; once all have passed, the use is recorded, and answered.
class GiftCodeOperation : public Object {
public:
    using Answer = Callback<Result>;

    explicit GiftCodeOperation(Ref<RealtimeDatabase> reference) : reference(std::move(reference)) {}
    void Use(const std::string& userId, const std::string& code, Answer answer);  // once; raises the second time

    // For tools with the operator's rights. Each code answers for itself; one whose calls fail doesn't answer.
    using Imported = Callback<bool, std::string, std::string>;  // success, code, error
    void Import(const Ref<GiftCodeFeed>& feed, Imported answer);

private:
    void OnConfig(const DatabaseAnswer& record);
    void CheckLimits(const Document& record);
    void CheckIfGiftCodeUsageDepleted(std::int64_t allowedUses);
    void CheckIfUserAlreadyUseGiftCode();
    void CheckIfUserAlreadyUseGiftCodeOfSameGroup();
    void CheckIsUnused(const std::string& path, const char* error, void (GiftCodeOperation::*passed)());
    void Write(const std::string& code, const GiftCode& config, const Imported& answer);
    void OnGiftCodeNotDepleted(std::int64_t count);
    void OnGiftCodeNotUsed();
    void OnGiftCodeNotSameGroup();
    void OnProcedure();
    void SetValueOfGiftCodeUsage();
    std::string PlaceOfUse() const;  // in the database
    void Succeed();
    void Fail(const std::string& error);
    bool ShouldApplyGroupLogic() const { return group >= 0; }

    Ref<RealtimeDatabase> reference;
    Answer answer;
    std::string userId, code;
    std::int64_t group = -1, newUsageCount = 0;
    std::vector<Reward> rewards;
    double start = 0;
    bool isUsed = false, isAnswered = false;
    bool isGiftCodeNotDepleted = false, isGiftCodeNotUsed = false, isGiftCodeNotSameGroup = false;
};

}
