// The commands that change a hero's skills.
#include "engine/core/guard.h"
#include "game/analytics/skill_events.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/config/game_constants.h"
#include "game/doors/payment.h"
#include "game/doors/skill_signals.h"
#include "game/dungeon/controls/input_layout.h"
#include "game/player_data/goals/achievement_listeners.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/player_data/save_controller.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"

namespace lobby {
namespace {

using app::SignalManager;
using items::SkillDataUtils;
using items::SkillEquippedData;
using player_data::CurrentHero;
using player_data::SaveSoon;
using player_data::UserDataUtils;

// This command only asks for the payment. The points are given in Grant, which the payment signal
// receives as its callback.
class PurchaseSkillPointCmd : public Command {
    Inject<int> skillPoint;

    void Execute() override {
        auto& constants = config::GetConfig<config::GameConfigConstant>()->config;
        const int left = constants.maxSkillPointCanPurchase - CurrentHero()->skillPointPurchased;
        // The order is cut down to what the cap still allows: with a cap of 10, 8 already bought
        // and 5 wanted, left is 2 and so is count. At the cap, or when 0 or less is wanted, count
        // stays below 1 and no payment is asked for.
        const int wanted = skillPoint, count = std::min(wanted, left);
        if (count >= 1)
            SignalManager::Get<shop::CheckAndConsumeResourcesToPurchaseSignal>()->Dispatch(
                shop::Currency::Crystal, constants.crystalPerSkillPoint * count,
                [count, wanted] { Grant(count, wanted); }, player_data::Reason::BuySkillPoint);
        SaveSoon();
    }

    // Static, with both numbers captured by value, so the callback doesn't depend on the command
    // object. The total is raised before the signal goes out, so a listener that reads the hero
    // finds the new sum.
    static void Grant(int count, int wanted) {
        auto hero = CurrentHero();
        hero->skillPointPurchased += count;
        SignalManager::Get<OnPurchaseSkillPointSuccessSignal>()->Dispatch(count);
        Guard(LogLevel::Error, [&] {
            services::SendCoreloopPurchaseSkillPoint(services::CoreloopData(hero),
                                                     SkillDataUtils::GetSkillPointByLevel(*hero),
                                                     hero->skillPointPurchased, wanted);
        });
    }
};

class SaveCharacterSkillDataCmd : public Command {
    Inject<SkillEquippedData> edited;
    Inject<SkillPreset> preset;
    Ref<MainCharacterData> hero = CurrentHero();

    void Execute() override {
        auto stored = SkillDataUtils::GetSkillEquippedData(*hero, preset);
        // The smallest int as the lower bound cuts nothing off at the low end, so the comparison
        // isn't limited to what the latest level opened.
        auto open = SkillDataUtils::GetNewSkillUnlocked(hero->groupId, hero->subId, std::numeric_limits<int>::min(),
                                                        UserDataUtils::GetCharacterLevel(*hero));
        // The reports need the old levels, so they run before UpdateData. After it they would
        // compare the new levels with themselves.
        for (auto& skill : open.active) ReportRunes(*skill, *stored);
        for (auto& skill : open.signature) ReportLevel(*skill, *stored, &SkillEquippedData::GetSignatureSkillLevel);
        for (auto& skill : open.passive) ReportLevel(*skill, *stored, &SkillEquippedData::GetPassiveSkillLevel);
        stored->UpdateData(**edited);
        SaveSoon();
    }

    void ReportRunes(const config::ISkillStat& skill, SkillEquippedData& stored) {
        constexpr std::array runes{SkillRuneType::Power, SkillRuneType::Arcane, SkillRuneType::Tactic};
        for (SkillRuneType rune : runes)
            player_data::RuneUpgradeListener().OnRuneUpgrade(skill.Id(), rune, stored.GetRuneLevel(skill.skillId, rune),
                                                             edited->GetRuneLevel(skill.skillId, rune));
        // Two passes, so that rises go out before falls: with Power going from 3 to 1 and Arcane
        // from 0 to 2, Arcane's +2 is reported first, then Power's -2. A change of 0 lands in the
        // second pass, where Report drops it.
        for (bool risen : {true, false})
            for (SkillRuneType rune : runes) {
                const int change = edited->GetRuneLevel(skill.skillId, rune) - stored.GetRuneLevel(skill.skillId, rune);
                if ((change > 0) == risen) Report(skill, ToText(rune), change);
            }
    }

    void ReportLevel(const config::ISkillStat& skill, SkillEquippedData& stored,
                     int (SkillEquippedData::*levelOf)(int)) {
        // These skills are compared by a single level, so "none" fills the rune's place in the
        // event.
        Report(skill, "none", ((**edited).*levelOf)(skill.skillId) - (stored.*levelOf)(skill.skillId));
    }

    void Report(const config::ISkillStat& skill, std::string rune, int change) {
        if (change == 0) return;
        Guard(LogLevel::Error, [&] {
            auto send = change > 0 ? services::SendCoreloopInvestSkillPoint : services::SendCoreloopUninvestSkillPoint;
            send(services::CoreloopData(hero), SkillDataUtils::GetSkillPointByLevel(*hero), hero->skillPointPurchased,
                 {skill.Id().ParseConfigId(), rune});
        });
        // A rise of 3 sends one event but reports 3 to the quest. Falls aren't subtracted: moving
        // 2 levels from one rune to another still reports 2.
        if (change > 0) player_data::DailyQuest::Report(player_data::DailyQuest::UPGRADE_ANY_SKILL, change);
    }
};

class ChangeControllerLayoutCmd : public Command {
    Inject<int> controllerId;

    void Execute() override {
        CurrentHero()->characterSkillData->SetControllerLayoutId(controllerId);
        // A battle can be started with a copy of the hero, as TrySkills does, so setting the
        // layout on the current hero alone might not reach it. Both are set before the signal, so
        // that listeners find the new id.
        if (auto mode = battle::RunningMode())
            mode->MainCharacterData()->characterSkillData->SetControllerLayoutId(controllerId);
        SignalManager::Get<dungeon::OnChangeControllerLayoutSignal>()->Dispatch();
        SaveSoon();
    }
};

void BindSkillCommands(Context& context) {
    context.injectionBinder->BindSingle<OnPurchaseSkillPointSuccessSignal>();
    context.commandBinder->Bind<PurchaseSkillPointSignal>().To<PurchaseSkillPointCmd>();
    context.commandBinder->Bind<SaveCharacterSkillDataSignal>().To<SaveCharacterSkillDataCmd>();
    context.commandBinder->Bind<ChangeControllerLayoutSignal>().To<ChangeControllerLayoutCmd>();
}
const app::Feature feature("skill commands", BindSkillCommands);

}
}
