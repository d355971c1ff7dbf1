/*
 * Works out the bonus that a hero's power brings to the account. The manager keeps the last noted
 * power by group id; a bonus type leads through the config to the hero who bears it, and his noted
 * power to the milestone reached. The static helpers fetch the manager through GetDataManager,
 * which first refreshes one hero's numbers. A bonus borne by another hero therefore rests on the
 * power noted when he was last passed in or selected.
 */
#include "game/player_data/heroes/soul_link.h"
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/player_data/user_data_utils.h"

namespace lobby {

using app::Service;
using player_data::CurrentHero;
using player_data::UserDataUtils;

void SoulLinkDataManager::UpdateCharacterStatus(const Ref<player_data::MainCharacterData>& hero) {
    // While the feature is off nothing is noted, so powers from before the switch stay as they
    // were.
    if (!hero || !SoulLinkUtils::IsFeatureEnabled()) return;
    characterStatuses[hero->groupId] = {.power = UserDataUtils::GetCharacterTotalPower(*hero),
                                        .level = UserDataUtils::GetCharacterLevel(*hero)};
}

SoulLinkDataManager::CharacterStatus SoulLinkDataManager::GetCharacterStatus(int groupId) const {
    auto found = characterStatuses.find(groupId);
    // A hero not yet noted has power and level -1, which sets him apart from one with power 0.
    return found == characterStatuses.end() ? CharacterStatus() : found->second;
}

static Ref<config::SoulLinkBonusInfo> LinkOf(BonusType type) {
    return SoulLinkUtils::IsFeatureEnabled() ? SoulLinkUtils::GetBonusInfo(type) : nullptr;
}

float SoulLinkDataManager::GetBonus(BonusType type) const {
    auto link = LinkOf(type);
    if (!link) return 0;
    // GetMilestone makes an empty milestone when none is reached, so its result can be read
    // without a test.
    return float(SoulLinkUtils::GetMilestone(link->characterId, GetCharacterStatus(link->characterId).power)->bonus);
}

Ref<config::SoulLinkMilestone> SoulLinkDataManager::GetNextMilestone(BonusType type) const {
    auto link = LinkOf(type);
    if (!link) return {};
    return SoulLinkUtils::Config()->FindNextMilestone(link->characterId, GetCharacterStatus(link->characterId).power);
}

Ref<config::SoulLinkConfig> SoulLinkUtils::Config() { return config::GetConfig<config::SoulLinkConfig>(); }

Ref<config::SoulLinkMilestone> SoulLinkUtils::GetMilestone(int groupId, int power) {
    auto reached = Config()->FindMilestone(groupId, power);
    return reached ? reached : Make<config::SoulLinkMilestone>();
}

Ref<SoulLinkDataManager> SoulLinkUtils::GetDataManager() { return GetDataManager({}); }

Ref<SoulLinkDataManager> SoulLinkUtils::GetDataManager(const Hero& hero) {
    // The manager is made on first use, so callers needn't set the service up beforehand.
    if (!Service::IsSet<SoulLinkDataManager>()) Service::Set<SoulLinkDataManager>(Make<SoulLinkDataManager>());
    auto manager = Service::Get<SoulLinkDataManager>();
    manager->UpdateCharacterStatus(hero ? hero : CurrentHero());
    return manager;
}

float SoulLinkUtils::GetDropRateBonus(const Hero& hero) {
    return GetDataManager(hero)->GetBonus(BonusType::INCREASE_ITEM_DROP_RATE);
}

int SoulLinkUtils::GetAwakenBonusExp(int bonusExp, items::EnhanceItemType kind) {
    if (kind != items::EnhanceItemType::EQUIPMENT) return 0;
    // The bonus is a fraction of the given experience: 0.25 on 200 adds 50.
    return ToWhole(GetDataManager()->GetBonus(BonusType::INCREASE_AWAKEN_EXP) * float(bonusExp));
}

float SoulLinkUtils::GetEssenceBonus() { return GetDataManager()->GetBonus(BonusType::INCREASE_CHANCE_HIGHER_ESSENCE); }

double SoulLinkUtils::GetBonusInPercentage(BonusType type, const Hero& hero) {
    // A fraction of 0.125 becomes 12.5 percent.
    return RoundAway(GetDataManager(hero)->GetBonus(type) * 100, 2);
}

Ref<config::SoulLinkMilestone> SoulLinkUtils::GetNextMilestone(BonusType type, const Hero& hero) {
    return GetDataManager(hero)->GetNextMilestone(type);
}

std::string SoulLinkUtils::Describe(std::string_view textKey, BonusType type) {
    auto link = LinkOf(type);
    if (!link) return "";
    // Passing no hero refreshes the selected one, so the text follows his present power if he
    // bears this bonus.
    const double percent = GetBonusInPercentage(type, {});
    if (percent > 0) return app::LocalizationText::Format(textKey, percent);
    const auto bearer = CharacterSelectionUtils::GetCharacterCode(link->characterId);
    // With no bonus yet, the text depends on whether the account has the bearer. Char5 counts as
    // not met, since FindCharacter finds none for him.
    const bool isMet(CharacterSelectionUtils::FindCharacter(*Service::Get<player_data::UserData>(), bearer));
    return app::LocalizationText::Format(isMet ? "SOUL_LINK_NOT_YET" : "SOUL_LINK_NOT_MET",
                                         CharacterSelectionUtils::GetCharacterFirstName(bearer));
}

}
