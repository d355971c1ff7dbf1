#pragma once
#include "engine/core/describe.h"

namespace player_data {
using namespace engine;

class MainCharacterData;

// A counter that refills with time up to a cap, brought up to date whenever it is read. More than the cap can be added.
struct BaseKeyData {
    RECORD(BaseKeyData)
    void SetupConfig(int maxKey, int intervalInSeconds);
    void SetCurrentKey(int value);
    void AddKey(int value);
    void ConsumeKey(int value);  // read the count first, so that the refill up to now is in it
    void SetKeyToMax() { curKey = float(maxKey); }

    float CurrentKeyNow();  // 2.5: two, and half of the third
    float CurrentKey(std::int64_t utcNow, std::int64_t keyCapacity, std::int64_t intervalInSeconds);
    int GetTimeToRecoveryNewKey();  // seconds, 0 when full
    int GetTimeToRecoveryFull();

    FIELD(int, interval) = 99999;
    FIELD(int, maxKey) = 0;
    FIELD(float, curKey) = -1;
    FIELD(std::string, lastTimeRecovery) = "0";  // the second from which the next one counts

private:
    std::int64_t AutoRecoverKey(std::int64_t now, int maxKey, int interval);
};

// Video points and the daily video tickets pay the same prices, tickets first.
struct UserResourcesUtils {
    static int GetCurrentVideoTicket(MainCharacterData& hero);
    static int GetCurrentVideoPoint(MainCharacterData& hero);  // with the tickets
    static int GetMaxVideoTicket(const MainCharacterData& hero);
    static int GetMaxVideoPoint(const MainCharacterData& hero);
    static int GetVideoPointRecoveryNewKeyTime(MainCharacterData& hero);
    static int GetVideoPointRecoveryFullTime(MainCharacterData& hero);
    static bool IsVideoTicketAvailable(MainCharacterData& hero);
    static void ConsumeVideoPoint(MainCharacterData& hero, int value);
    static void ResetVideoPoint(MainCharacterData& hero);
    static void ResetVideoTicket(MainCharacterData& hero);  // from those to come, which no clock can take
};

}
