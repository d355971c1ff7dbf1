#include "game/analytics/ancient_events.h"
#include "game/analytics/metric.h"
#include "game/config/items/ancient_formulas.h"
#include "game/player_data/gear/worn_ancients.h"
#include "game/records/character_data.h"

namespace services {
using Ancient = AncientEquipmentMetric;

Ancient Ancient::Of(int index, int skillId) {
    auto row = items::AncientUtils::GetActiveSkillStat(skillId, 1);
    return row ? Ancient{index, row->name, row->skillId} : Ancient{index, "", -1};
}

CustomEventData& Ancient::AddParam(CustomEventData& data) const {
    return data.AddVisualName(visualName, index).AddSkillId(skillId, index);
}

static CustomEventData ValuesOf(const BaseData& baseData, std::initializer_list<Ancient> ancients) {
    CustomEventData data = baseData.Identity();
    for (auto& ancient : ancients) ancient.AddParam(data);
    return data;
}

void SendAncientCraft(const BaseData& baseData, const Ancient& ancient) {
    Metric::Send(MetricName::AncientCraft, [&] { return ValuesOf(baseData, {ancient}); });
}

void SendAncientEnhance(const BaseData& baseData, const Ancient& ancient, int targetLevel) {
    Metric::Send(MetricName::AncientEnhance,
                 [&] { return ValuesOf(baseData, {ancient}).AddAncientEnhanceLevel(targetLevel); });
}

void SendAncientEnterPvE(const BaseData& baseData, const Ancient& ancient1, const Ancient& ancient2) {
    Metric::Send(MetricName::AncientEnterPve, [&] { return ValuesOf(baseData, {ancient1, ancient2}); });
}

std::pair<Ancient, Ancient> AncientsOf(const player_data::MainCharacterData& hero) {
    const auto skills = items::AncientUtils::GetListAncientSkillEquipped(hero);
    auto of = [&](int slot) { return Ancient::Of(slot, slot <= std::ssize(skills) ? skills[slot - 1].id : -1); };
    return {of(1), of(2)};
}

void SendAncientsEnterPvE(const Ref<player_data::MainCharacterData>& hero) {
    const auto [first, second] = AncientsOf(*hero);
    SendAncientEnterPvE(BaseData(hero), first, second);
}

void SendAncientsEnterRaid(const Ref<player_data::MainCharacterData>& hero) {
    const auto [first, second] = AncientsOf(*hero);
    SendAncientEnterRaid(BaseData(hero), first, second);
}

void SendAncientEnterPvP(const BaseData& baseData, const Ancient& ancient1, const Ancient& ancient2) {
    Metric::Send(MetricName::AncientEnterPvp, [&] { return ValuesOf(baseData, {ancient1, ancient2}); });
}

void SendAncientEnterRaid(const BaseData& baseData, const Ancient& ancient1, const Ancient& ancient2) {
    Metric::Send(MetricName::AncientEnterRaid, [&] { return ValuesOf(baseData, {ancient1, ancient2}); });
}

}
