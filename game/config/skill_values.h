#pragma once
#include "game/config/stat_builders.h"

// What a hero's skills are worth at the levels he has given them. A skill that the table lacks is logged and worth 0.
namespace config {

class SkillRuneValue {
public:
    SkillRuneValue(int skillId, const Ref<HeroConfig>& heroConfig, const Ref<items::SkillEquippedData>& loadout,
                   const Ref<AbsHeroData>& heroData);
    double Power() const { return power; }
    double Arcane() const { return arcane; }
    double Tactic() const { return tactic; }

private:
    double power = 0, arcane = 0, tactic = 0;
};

float SignatureSkillValue(const items::SkillConfigId& id, const Ref<HeroConfig>& heroConfig,
                          const Ref<items::SkillEquippedData>& loadout);
float PassiveSkillValue(const items::SkillConfigId& id, const Ref<HeroConfig>& heroConfig,
                        const Ref<items::SkillEquippedData>& loadout);

}
