/*
 * Spends the skill points of a top-level account evenly over the skills open to the hero. The
 * spending is done on a clone of his record, and the finished loadout is handed over in one signal
 * at the end.
 */
#include "game/app/signals.h"
#include "game/doors/skill_signals.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "tests/runner/account.h"

namespace runner {
using namespace items;
using player_data::CurrentHero;
using player_data::UserDataUtils;

void SpendSkillPoints() {
    auto hero = SkillDataUtils::CloneMainCharacterData(*CurrentHero());
    auto loadout = SkillDataUtils::GetSkillEquippedData(*hero, SkillPreset::PVE);
    const int group = hero->groupId, sub = hero->subId, heroLevel = UserDataUtils::GetCharacterLevel(*hero);
    auto hasPoint = [&] { return SkillDataUtils::GetSkillPointRemaining(*hero, SkillPreset::PVE) > 0; };
    constexpr int mostLevels = 20;
    loadout->Reset();
    // A pass gives a skill one level at most, so no skill takes all the points before the others
    // have had a turn. While points last, the pass number stands for the levels invested so far,
    // which is why it is what the maximum checks receive.
    for (int level = 0; level < mostLevels; ++level) {
        // Active skills count only if they are equipped, and their points go to the Power rune;
        // passive and signature skills need no such choice.
        for (auto& skill : SkillDataUtils::GetListActiveSkillAvailableWithLevel(group, sub, heroLevel))
            if (hasPoint() && std::ranges::count(loadout->listActiveSkillEquipped, skill->skillId) &&
                !skill->IsMaxRuneLevel(SkillRuneType::Power, level))
                loadout->InvestToRuneOfSkill(skill->skillId, SkillRuneType::Power, 1);
        for (auto& skill : SkillDataUtils::GetListPassiveSkillAvailableWithLevel(group, sub, heroLevel))
            if (hasPoint() && !skill->IsMaxLevel(level)) loadout->InvestPassiveSkill(skill->skillId, 1);
        for (auto& skill : SkillDataUtils::GetListSignatureSkillStatsAvailableWithLevel(group, sub, heroLevel))
            if (hasPoint() && !skill->IsMaxLevel(level)) loadout->InvestSignatureSkill(skill->skillId, 1);
    }
    app::SignalManager::Get<lobby::SaveCharacterSkillDataSignal>()->Dispatch(loadout, SkillPreset::PVE);
}

static const AccountStep skills("skills", AccountStep::Loadout, [](const AccountPlan& plan) {
    if (plan.IsTop()) SpendSkillPoints();
});

}
