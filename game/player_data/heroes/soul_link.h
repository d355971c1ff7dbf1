#pragma once
#include "game/config/heroes/soul_link_config.h"
#include "game/player_data/heroes/hero_classes.h"
#include "game/records/items/item_types.h"

// The power of each hero gives all heroes of the account one bonus.
namespace lobby {

using BonusType = config::SoulLinkBonusType;

// How strong each hero was when he was last looked at. A service.
class SoulLinkDataManager : public Object {
public:
    struct CharacterStatus {
        int power = -1;
        int level = -1;
    };
    void UpdateCharacterStatus(const Ref<player_data::MainCharacterData>& hero);  // none: nothing happens
    CharacterStatus GetCharacterStatus(int groupId) const;

    float GetBonus(BonusType type) const;                                   // a fraction
    Ref<config::SoulLinkMilestone> GetNextMilestone(BonusType type) const;  // or none

    // The class on which the hero selection opens next; none: that of the selected hero.
    void SetCurrentCharacter(CharacterCode code) { curCharacterCode = code; }
    std::optional<CharacterCode> GetCurrentCharacter() const { return curCharacterCode; }
    void ResetCurrentCharacter() { curCharacterCode.reset(); }

private:
    std::unordered_map<int, CharacterStatus> characterStatuses;
    std::optional<CharacterCode> curCharacterCode;
};

// What takes a hero first notes his power; without one, that of the selected hero. Switched off, every bonus is 0.
struct SoulLinkUtils {
    using Hero = Ref<player_data::MainCharacterData>;

    static Ref<config::SoulLinkConfig> Config();
    static const config::SoulLinkConstants& GetConstants() { return Config()->GetConfigConstants(); }
    static bool IsFeatureEnabled() { return GetConstants().enabled; }
    static Ref<config::SoulLinkBonusInfo> GetBonusInfo(BonusType type) { return Config()->FindBonusInfo(type); }
    static Ref<config::SoulLinkBonusInfo> GetBonusInfo(int groupId) { return Config()->FindBonusInfo(groupId); }
    static Ref<config::SoulLinkMilestone> GetMilestone(int groupId, int power);  // the one reached, or an empty one

    static Ref<SoulLinkDataManager> GetDataManager();
    static Ref<SoulLinkDataManager> GetDataManager(const Hero& hero);
    static float GetDropRateBonus(const Hero& hero);
    static int GetAwakenBonusExp(int bonusExp, items::EnhanceItemType kind);  // pets get none
    static float GetEssenceBonus();
    static double GetBonusInPercentage(BonusType type, const Hero& hero);
    static Ref<config::SoulLinkMilestone> GetNextMilestone(BonusType type, const Hero& hero);
    static std::string Describe(std::string_view textKey,
                                BonusType type);  // or names the hero who would bring the bonus; empty when off
};

class ShowSoulLinkPopupSignal : public Signal<> {};

}
