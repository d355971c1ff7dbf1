#pragma once
#include "engine/core/ref.h"
#include "game/records/saturated.h"

namespace config {
class MemoryShardInfo;
}
namespace player_data {
class ItemInfo;
}

// What the rules of a won run hand to its presentation.
namespace dungeon {
using namespace engine;

class DungeonDataManager;

// ---- One star each

class IDungeonGetStarRule : public Object {
public:
    virtual bool IsComplete() const = 0;
    virtual std::string Description() const = 0;
    virtual int Priority() const = 0;  // the lower is listed first
};

class CompleteAllObjectiveStarRule : public IDungeonGetStarRule {
public:
    bool IsComplete() const override { return true; }
    std::string Description() const override;
    int Priority() const override { return 0; }
};

class ClearWithinTimeStarRule : public IDungeonGetStarRule {
public:
    ClearWithinTimeStarRule(float timeThreshold, float timeClear)
        : _timeThreshold(timeThreshold), _timeClear(timeClear) {}
    bool IsComplete() const override { return _timeClear < _timeThreshold; }
    std::string Description() const override;
    int Priority() const override { return 1; }

private:
    float _timeThreshold, _timeClear;
};

// Both are shares of the hero's health.
class DamageTakenStarRule : public IDungeonGetStarRule {
public:
    DamageTakenStarRule(float hpThreshold, float hpLostPercent)
        : _hpThreshold(hpThreshold), _hpLostPercent(hpLostPercent) {}
    bool IsComplete() const override { return _hpLostPercent <= _hpThreshold; }
    std::string Description() const override;
    int Priority() const override { return 3; }

private:
    float _hpThreshold, _hpLostPercent;
};

class NoHpPotionUsedStarRule : public IDungeonGetStarRule {
public:
    NoHpPotionUsedStarRule(int hpPositionUsed, int hpCanUsed)
        : _hpPositionUsed(hpPositionUsed), _hpCanUsed(hpCanUsed) {}
    bool IsComplete() const override { return _hpPositionUsed <= _hpCanUsed; }
    std::string Description() const override;
    int Priority() const override { return 2; }

private:
    int _hpPositionUsed, _hpCanUsed;
};

class NoUsedSkillStar : public IDungeonGetStarRule {
public:
    explicit NoUsedSkillStar(bool noneUsed) : usedSkill(noneUsed) {}
    bool IsComplete() const override { return usedSkill; }
    std::string Description() const override;
    int Priority() const override { return 1; }

private:
    bool usedSkill;  // true when the hero used none
};

using StarRuleList = std::vector<Ref<IDungeonGetStarRule>>;

// ---- The result

class DungeonWinParameter : public Object {
public:
    // Rules that are none are left out. The code that makes it sets the other members.
    explicit DungeonWinParameter(const StarRuleList& rules = {});
    static StarRuleList Sort(StarRuleList rules);
    static int Comparer(const Ref<IDungeonGetStarRule>& a, const Ref<IDungeonGetStarRule>& b);

    StarRuleList StarRules;  // the earned ones first
    int dungeonId = 0;       // the node, floor or room
    int star = 0;
    int battleTime = 0;
    std::string name;
    int expBefore = 0, expCollected = 0, expBonus = 0;
    int soulCollected = 0, soulBonus = 0;
    int TotalSoul() const { return player_data::Saturated(std::int64_t(soulCollected) + soulBonus); }
    int damageTaken = 0;
    std::vector<Ref<player_data::ItemInfo>> rewards;
    std::string whyNoRewards = "WIN_NO_LOOT";      // the key of what stands in their place
    Ref<config::MemoryShardInfo> memoryShardInfo;  // may be none
    bool isDoubleExpBuff = false;
};

class DungeonWinCinematicData : public Object {
public:
    DungeonWinCinematicData(const DungeonDataManager& dungeonDataManager, const DungeonWinParameter& winParameter);
    bool enableSlowMotion, enableShowWinPopup, enableShowWinAnimation;
    bool isVictory = true;  // a mode may end like this after a defeat too
};

enum class BonusItemType : int { Exp = 0, Soul, Item };

}
