#pragma once
#include "game/config/config_manager.h"

namespace config {

ENUM(SoulLinkBonusType, INCREASE_ITEM_DROP_RATE = 0, INCREASE_AWAKEN_EXP, INCREASE_MASTERY_EXP,
     INCREASE_CHANCE_HIGHER_ESSENCE)

struct SoulLinkConstants {
    RECORD(SoulLinkConstants)
    FIELD(bool, enabled) = false;
    FIELD(std::vector<int>, characterOrder);  // hero groups, as the screen shows them
};

class SoulLinkBonusInfo : public Object {
    RECORD(SoulLinkBonusInfo)
    FIELD(int, characterId) = 0;  // the hero group whose power drives the bonus
    FIELD(std::string, type);
    FIELD(double, maxBonus) = 0;
    SoulLinkBonusType BonusType() const { return ToEnum<SoulLinkBonusType>(type); }
};

class SoulLinkMilestone : public Object {
    RECORD(SoulLinkMilestone)
    FIELD(int, characterId) = 0;
    FIELD(int, powerThreshold) = 0;
    FIELD(double, bonus) = 0;  // a fraction
};

// The heroes of an account help each other: the power of each gives all of them one bonus.
class SoulLinkConfig : public IConfig {
    RECORD(SoulLinkConfig)
    FIELD(OrderedMap<SoulLinkConstants>, constants);
    FIELD(OrderedMap<Ref<SoulLinkBonusInfo>>, bonusInfos);
    FIELD(OrderedMap<Ref<SoulLinkMilestone>>, milestones);

    void OnMapValue(std::string_view content) override;
    const SoulLinkConstants& GetConfigConstants() const { return constants.At("0"); }
    Ref<SoulLinkBonusInfo> FindBonusInfo(SoulLinkBonusType type) const;
    Ref<SoulLinkBonusInfo> FindBonusInfo(int characterId) const;
    Ref<SoulLinkMilestone> FindMilestone(int characterId, int power) const;  // the one reached
    Ref<SoulLinkMilestone> FindNextMilestone(int characterId, int power) const;
    Ref<SoulLinkMilestone> GetLowestMilestone(int characterId) const;

private:
    Dictionary<int, std::vector<Ref<SoulLinkMilestone>>> milestonesOf;  // ascending by power
};

}
