#pragma once
#include "game/analytics/base_data.h"

// Which ancients are crafted, enhanced and taken into battle.
namespace services {

struct AncientEquipmentMetric {
    static AncientEquipmentMetric Of(int index, int skillId);  // named as in the table; -1 is an empty slot
    CustomEventData& AddParam(CustomEventData& data) const;

    int index = 1;  // of its slot
    std::string visualName;
    int skillId = -1;
};

std::pair<AncientEquipmentMetric, AncientEquipmentMetric> AncientsOf(const player_data::MainCharacterData& hero);

void SendAncientCraft(const BaseData& baseData, const AncientEquipmentMetric& ancient);
void SendAncientEnhance(const BaseData& baseData, const AncientEquipmentMetric& ancient, int targetLevel);

void SendAncientEnterPvE(const BaseData& baseData, const AncientEquipmentMetric& ancient1,
                         const AncientEquipmentMetric& ancient2);
void SendAncientsEnterPvE(const Ref<player_data::MainCharacterData>& hero);  // with those that he bears
void SendAncientsEnterRaid(const Ref<player_data::MainCharacterData>& hero);
void SendAncientEnterPvP(const BaseData& baseData, const AncientEquipmentMetric& ancient1,
                         const AncientEquipmentMetric& ancient2);
void SendAncientEnterRaid(const BaseData& baseData, const AncientEquipmentMetric& ancient1,
                          const AncientEquipmentMetric& ancient2);

}
