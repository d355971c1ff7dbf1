#pragma once
#include "engine/core/signal.h"
#include "game/live/seasons/season_tables.h"
#include "game/records/character_data.h"

// The first anniversary: a week of gifts, and each day a new chain of quests that pay crystals. It is switched off.
namespace live {

struct FirstAnniversaryEventUtilities {
    static bool IsEnableLoginEvent() { return false; }
    static bool IsEnableQuestEvent() { return false; }
    static bool IsLoginClaimable() { return false; }

    static Ref<FirstAnniversaryEventConfig> Config() { return config::GetConfig<FirstAnniversaryEventConfig>(); }
    static Ref<FirstAnniversaryLoginData> GetLoginData();
    static Ref<FirstAnniversaryQuestData> GetQuestData();
    static Date GetLoginEndTime() { return GetEndTime("login"); }
    static Date GetQuestEndTime() { return GetEndTime("quest"); }
    static int MaxQuestCount() { return int(Config()->questInfo.size()); }
    static std::string GetQuestDesc(const QuestInfo& quest);  // with room for what was reached and what is asked

    // Both ask the chain of quests in that record.
    static bool CanClaim(const FirstAnniversaryQuestData& quests, const FirstAnniversaryQuestProgress& progress);
    static bool HasFinishedAllQuest(FirstAnniversaryQuestData& quests);

    static std::vector<QuestInfo> GenerateQuestInfos();  // one for each row of the table, in random order
    static int GenerateQuestRequire(const FirstAnniversaryQuestConstant* row, int number);
    static int GenerateQuestReward(const FirstAnniversaryQuestConstant* row, int number);
    static void StartNewChain(player_data::MainCharacterData& hero);

private:
    static Date GetEndTime(std::string_view window);
};

// Whether the current quest's reward waits.
class AnniversaryQuestNotify : public Object {
public:
    bool IsNotify();
};

class ShowFirstAnniversaryLoginPopupSignal : public Signal<> {};
class ClaimFirstAnniversaryLoginRewardSignal : public Signal<int> {};  // by its day
class OnClaimFirstAnniversaryLoginRewardSuccessSignal : public Signal<> {};
class ShowFirstAnniversaryQuestPopupSignal : public Signal<> {};
class ClaimFirstAnniversaryQuestRewardSignal : public Signal<QuestInfo> {};
class UpdateFirstAnniversaryQuestPopupSignal : public Signal<> {};

}
