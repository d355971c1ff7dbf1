/*
 * Describes the rows of both seasons' sheets and the two configs that hold them. Rewards share one
 * base, which turns a row into an item, and LevelRewards chooses the list that fits a hero's
 * level. The configs fill those lists in OnMapValue; until then they are empty. Lookups hand out
 * pointers and references into the config's own lists, so a caller must not keep them past a new
 * load.
 */
#pragma once
#include "game/battle/terms/battle_mode.h"
#include "game/config/event_tables.h"
#include "game/config/reading/row_reader.h"
#include "game/records/event_data.h"
#include "game/records/scenario_difficulty.h"
#include <map>

// The tables of the two seasons: the winter event and the first anniversary.
namespace live {

// The `configId` is an amount, or the id of a card, a piece of equipment or a material.
struct SeasonReward {
    RECORD(SeasonReward)
    FIELD(std::string, rewardType);
    FIELD(int, configId) = 0;
    FIELD(int, quantity) = 0;

    // Makes the item from the row's three values at each call, so nothing is cached here.
    Ref<player_data::ItemInfo> ParseToItemInfo() const { return config::ParseItemInfo(rewardType, configId, quantity); }
    player_data::ItemType GetItemType() const { return ToEnum<player_data::ItemType>(rewardType); }
};

struct LoginRewardInfo : SeasonReward {
    RECORD(LoginRewardInfo, SeasonReward)
    FIELD(int, day) = 0;
    FIELD(bool, highlight) = false;
};

// Rewards that follow the hero's level: the sheet with a level in its name holds from that level on, and the first one
// serves those below all others too, as that of level 0.
template <class Row>
class LevelRewards {
public:
    // Starts over from `first` as level 0, then adds the numbered sheets. With sheets for 1 and 20
    // the levels are 0, 1 and 20. The sort is stable, so rows with an equal `order` keep their
    // order in the sheet.
    void Load(std::string_view content, std::string_view sheets, const OrderedMap<Row>& first, int Row::*order) {
        levels = {{0, config::SortedBy(order, first)}};
        config::ReadNumberedSheets<Row>(content, sheets, [&](int level, std::vector<Row> rows) {
            std::ranges::stable_sort(rows, {}, order);
            // `emplace` leaves an existing level alone and reports false, so a repeated number
            // raises an error instead of quietly losing a sheet. A sheet numbered 0 raises as
            // well, since `first` has that place.
            if (!levels.emplace(level, std::move(rows)).second)
                Raise(ErrorKind::BadData, "two sheets for level " + std::to_string(level));
        });
    }

    const std::vector<Row>& Get(int characterLv, int& rewardLv) const {
        // Finds the first level above the hero's and steps back one: with levels 0, 20 and 40,
        // level 25 finds 40 and gets 20. Level 0 is there from the start and negative levels count
        // as 0, so there is a list to step back to.
        auto above = levels.upper_bound(std::max(characterLv, 0));
        auto& [level, rows] = *std::prev(above);
        rewardLv = level;
        return rows;
    }
    // Looks in the one sheet that holds for this level. If that sheet lacks the day, the answer is
    // null, even where a lower level's sheet has it.
    const Row* Find(int Row::*order, int place, int characterLv) const {
        int level = 0;
        auto& rows = Get(characterLv, level);
        auto found = std::ranges::find(rows, place, order);
        return found == rows.end() ? nullptr : &*found;
    }

private:
    // The empty level 0 gives Get something to return before Load has run.
    std::map<int, std::vector<Row>> levels = {{0, {}}};
};

// ---- The winter event

struct OnlineRewardInfo : SeasonReward {
    RECORD(OnlineRewardInfo, SeasonReward)
    FIELD(int, order) = 0;          // its place among the day's gifts, from 1 on
    FIELD(int, timeInMinutes) = 0;  // the wait before it
};

struct XmasWarMilestone : SeasonReward {
    RECORD(XmasWarMilestone, SeasonReward)
    FIELD(int, id) = 0;
    FIELD(int, point) = 0;
};

struct XmasWarDesc {
    RECORD(XmasWarDesc)
    FIELD(int, id) = 0;
    FIELD(std::string, name);
    FIELD(std::string, pointDesc);  // a text with room for the points
    FIELD(int, point) = 0;
};

ENUM(XmasWarQuestType, KILL_MONSTER = 0, KILL_BOSS, WIN)

struct XmasWarQuest {
    RECORD(XmasWarQuest)
    FIELD(int, id) = 0;
    FIELD(std::string, actionType);
    FIELD(std::string, mode);
    FIELD(std::string, difficulty);
    FIELD(int, basePoint) = 0;
    FIELD(double, bonusFactor) = 0;

    void MapValue();  // reads the three texts; a wrong one is logged and becomes the first of its kind
    int GetPoints(int baseCount, int bonusCount) const;
    // These three are filled by MapValue and not by the reader. Until then they are zero, whatever
    // the texts say.
    XmasWarQuestType warQuestType{};
    battle::BattleMode battleMode{};
    config::ScenarioDifficulty scenarioDifficulty{};
};

class XmasEventConfig : public config::IConfig {
    RECORD(XmasEventConfig)
    FIELD(OrderedMap<config::EventTimeInfo>, time);
    FIELD(OrderedMap<XmasWarQuest>, warQuests);
    FIELD(OrderedMap<XmasWarDesc>, warDesc);
    FIELD(OrderedMap<XmasWarMilestone>, warMilestones);
    FIELD(OrderedMap<LoginRewardInfo>, loginRewards_Lv1);
    FIELD(OrderedMap<OnlineRewardInfo>, onlineRewards_Lv1);

    void OnMapValue(std::string_view content) override;
    // The part that the names of the login sheets and the online sheets have in common.
    std::string_view SheetPrefix() const override { return "Rewards_Lv"; }
    const config::EventTimeInfo* GetTimeInfo(std::string_view type) const { return time.Find(type); }

    // Counts the first sheet, whichever level the hero has.
    int GetLoginRewardCount() const { return int(loginRewards_Lv1.size()); }
    const std::vector<LoginRewardInfo>& GetLoginRewards(int characterLv, int& rewardLv) const {
        return loginRewards.Get(characterLv, rewardLv);
    }
    const LoginRewardInfo* GetLoginReward(int day, int characterLv) const {
        return loginRewards.Find(&LoginRewardInfo::day, day, characterLv);
    }
    int GetMaxOnlineRewardCount() const { return int(onlineRewards_Lv1.size()); }
    const std::vector<OnlineRewardInfo>& GetOnlineRewards(int characterLv, int& rewardLv) const {
        return onlineRewards.Get(characterLv, rewardLv);
    }
    const OnlineRewardInfo* GetOnlineReward(int order, int characterLv) const {
        return onlineRewards.Find(&OnlineRewardInfo::order, order, characterLv);
    }

    // The map's keys are texts, so the number is turned into one; this relies on the key of a row
    // being its id.
    const XmasWarQuest* GetWarQuestById(int id) const { return warQuests.Find(std::to_string(id)); }
    const XmasWarQuest* GetWarQuest(XmasWarQuestType type, battle::BattleMode mode,
                                    config::ScenarioDifficulty difficulty) const;
    int GetWarMilestoneCount() const { return int(warMilestones.size()); }
    const XmasWarMilestone* GetWarMilestone(int id) const { return warMilestones.Find(std::to_string(id)); }
    // A sorted copy, which the caller may keep or change.
    std::vector<XmasWarMilestone> GetListWarMilestones() const {
        return config::SortedBy(&XmasWarMilestone::id, warMilestones);
    }
    int GetWarDescCount() const { return int(warDesc.size()); }
    std::vector<XmasWarDesc> GetListWarDescs() const { return config::SortedBy(&XmasWarDesc::id, warDesc); }

private:
    LevelRewards<LoginRewardInfo> loginRewards;
    LevelRewards<OnlineRewardInfo> onlineRewards;
};

// ---- The anniversary

// What a quest is made from. Its amounts may grow with its number in the chain.
struct FirstAnniversaryQuestConstant {
    RECORD(FirstAnniversaryQuestConstant)
    FIELD(std::string, questType);
    // The amount asked, or its base if it grows: X * number / A. X 50 and A 5 ask 100 from the
    // tenth quest.
    FIELD(double, questRequireConstantX) = 0;
    // Counts only where the requirement grows, and must not be 0 there.
    FIELD(double, questRequireConstantA) = 0;
    FIELD(double, questRewardConstantX) = 0;
    // Divides the reward even where it doesn't grow, so it must not be 0 in any row.
    FIELD(double, questRewardConstantA) = 0;
    // Multiplies the reward after it was made whole and raised to at least 1.
    FIELD(double, questRewardConstantB) = 0;
    // Nothing is random here: true makes the reward grow with the quest's number in the chain.
    FIELD(bool, rewardRandomById) = false;
    // The same for the amount asked; the two can be set apart from each other.
    FIELD(bool, requireRandomById) = false;
    QuestType GetQuestType() const { return ToEnum(questType, QuestType::KILL_MONSTER); }
};

struct MilestoneInfo {
    RECORD(MilestoneInfo)
    FIELD(int, id) = 0;
    FIELD(int, questCount) = 0;  // the number of the quest that brings it
    FIELD(std::string, rewardType);
    FIELD(int, rewardValue) = 0;
    // The value takes the place of a `configId`, so it is an amount or an id depending on the
    // type, with a quantity of 1.
    Ref<player_data::ItemInfo> GetReward() const { return config::ParseItemInfo(rewardType, rewardValue, 1); }
};

struct QuestDescInfo {
    RECORD(QuestDescInfo)
    FIELD(std::string, questType);
    FIELD(std::string, descLocalize);  // a text with room for what was reached and what is asked
    // Read in the same way as in the quest table, so that a quest finds its description by kind.
    QuestType GetQuestType() const { return ToEnum(questType, QuestType::KILL_MONSTER); }
};

class FirstAnniversaryEventConfig : public config::IConfig {
    RECORD(FirstAnniversaryEventConfig)
    FIELD(OrderedMap<FirstAnniversaryQuestConstant>, questInfo);
    FIELD(OrderedMap<MilestoneInfo>, milestoneInfo);
    FIELD(OrderedMap<QuestDescInfo>, questDesc);
    FIELD(OrderedMap<LoginRewardInfo>, loginRewards_Lv1);
    FIELD(OrderedMap<config::EventTimeInfo>, time);

    void OnMapValue(std::string_view content) override;
    // OnMapValue reads the level sheets by this prefix, so it has to match their names.
    std::string_view SheetPrefix() const override { return "loginRewards_Lv"; }
    const config::EventTimeInfo* GetTimeInfo(std::string_view type) const { return time.Find(type); }

    std::vector<FirstAnniversaryQuestConstant> GetQuestInfos() const;
    const FirstAnniversaryQuestConstant* GetFirstAnniversaryQuestConstant(QuestType questType) const;
    // In order of their quests, since the popup gives the first marker to the first milestone and
    // hides the markers left over.
    std::vector<MilestoneInfo> GetMilestoneInfos() const {
        return config::SortedBy(&MilestoneInfo::questCount, milestoneInfo);
    }
    const MilestoneInfo* GetMilestoneInfo(int questCount) const;
    const QuestDescInfo* GetQuestDescInfo(QuestType questType) const;

    int GetLoginRewardCount() const { return int(loginRewards_Lv1.size()); }
    const std::vector<LoginRewardInfo>& GetLoginRewards(int characterLv, int& rewardLv) const {
        return cache.Get(characterLv, rewardLv);
    }
    // Null if the sheet for this level has no such day; the claim command then grants nothing.
    const LoginRewardInfo* GetLoginReward(int day, int characterLv) const {
        return cache.Find(&LoginRewardInfo::day, day, characterLv);
    }

private:
    LevelRewards<LoginRewardInfo> cache;
};

}
