#include "engine/core/json.h"
#include "engine/core/time.h"
#include "game/records/user_data.h"
#include <cstdlib>

using namespace player_data;

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    Time::Drive(std::int64_t(63'900'000'000) * 10'000'000);  // new records are stamped
    return 0;
}

// What the game asks of every hero soon after a start.
static void Use(MainCharacterData& hero) {
    hero.GetDailyLoginData();
    hero.GetNewSubscriptionPackageBoughtData();
    hero.GetOldSubscriptionPackageBoughtData();
    UserResourcesUtils::ConsumeVideoPoint(hero, UserResourcesUtils::GetCurrentVideoPoint(hero));
    for (auto* counter : {&hero.stamina, &hero.videoPoint}) {
        counter->GetTimeToRecoveryFull();
        counter->GetTimeToRecoveryNewKey();
    }
    hero.AddSoul(INT32_MIN, "");
    hero.ConsumeCrystal(INT32_MAX, "");
}

// An account that can be read is saved as one that reads back as the same, and can be played on.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    std::string_view text(reinterpret_cast<const char*>(data), size);
    Ref<UserData> account;
    try {
        account = json::To<Ref<UserData>>(text);
    } catch (const Error&) {
        return 0;
    }
    if (!account) return 0;
    const std::string first = json::From(account, false);
    if (json::From(json::To<Ref<UserData>>(first), false) != first) std::abort();
    try {
        account->FindFlaw();
        for (auto& hero : account->MainCharacterCollectDatas) Use(*hero);
    } catch (const Error&) {  // a record is missing: the start refuses such an account
    }
    return 0;
}
