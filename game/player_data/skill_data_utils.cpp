#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"

namespace items {

int SkillDataUtils::GetSkillPointTotal(const Hero& hero) {
    return GetSkillPointByPurchased(hero) + GetSkillPointByLevel(hero);
}

int SkillDataUtils::GetSkillPointRemaining(const Hero& hero, SkillPreset preset) {
    const int total = GetSkillPointTotal(hero);
    return std::max(0, std::min(total - GetSkillEquippedData(hero, preset)->GetPointInvested(), total));
}

Ref<SkillEquippedData> SkillDataUtils::GetSkillEquippedData(const Hero& hero, SkillPreset preset) {
    return hero.GetPreset(preset)->skillEquippedData;
}

std::vector<int> SkillDataUtils::GetListActiveSkillEquipped(const Hero& hero, SkillPreset preset) {
    auto heroes = config::GetConfig<config::HeroConfig>();
    int level = player_data::UserDataUtils::GetCharacterLevel(hero);
    std::vector<int> equipped = GetSkillEquippedData(hero, preset)->listActiveSkillEquipped;
    std::erase_if(equipped, [&](int skillId) {
        auto* row =
            heroes->characterActiveSkillStats.Find(SkillConfigId(hero.groupId, hero.subId, skillId).ParseConfigId());
        return !row || !(*row)->IsUnlock(level);
    });
    return equipped;
}

std::vector<Ref<config::CharacterPassiveSkillStat>> SkillDataUtils::GetListPassiveSkillAvailableWithLevel(int groupId,
                                                                                                          int subId,
                                                                                                          int level) {
    auto rows = config::GetConfig<config::HeroConfig>()->GetAllPassiveSkillStats(groupId, subId);
    std::erase_if(rows, [&](auto& row) { return !row->IsUnlock(level); });
    return rows;
}

Ref<config::CharacterActiveSkillStat> SkillDataUtils::GetCharacterActiveSkillStatDefaultInSlot(const Hero& hero,
                                                                                               int slot) {
    constexpr int ultimateSlot = 4, firstUltimate = 6;
    auto& all = config::GetConfig<config::HeroConfig>()->GetAllCharacterActiveSkillStats(hero.groupId, hero.subId);
    int index = slot == ultimateSlot ? firstUltimate : slot - 1;
    return index >= 0 && index < int(all.size()) ? all[index] : nullptr;
}

}
