/*
 * Announces gained levels and newly unlocked skills through the queue of popup notices. Each
 * notice looks into a record kept for the hero to see whether it is due, then dispatches a signal
 * that carries the queue's callbacks to the command that opens its popup. The level popup compares
 * the hero's stats at two levels and adds up the rewards between them. The skill command takes one
 * skill per run and dispatches its own signal again until none is left. Whoever receives the
 * callbacks has to call onContinueQueue in the end, or the queue stands still.
 */
#include "game/heroes/skills/level_up.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/rewards/reward_popup.h"
#include "game/config/stat_builders.h"
#include "game/heroes/skills/active_tab.h"
#include "game/heroes/skills/row_tabs.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/news.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/show_popup.h"

namespace lobby {
namespace {

using namespace player_data;
using namespace ui_services;
using items::NotifyRank;
using items::PopupNotifyManager;
using items::ShowPopupNotifyParameter;

// What the two notices share. Process opens nothing itself but hands both callbacks on with the
// signal; a subclass says when it is due.
template <class ShowSignal>
class LevelNotice : public items::AbsPopupNotify {
    std::vector<std::string> SceneActive() override { return {"Main", "Dungeon", "worldMap", "dungeonWin"}; }
    bool IsByPassCheckTutorial() override { return true; }
    void Process(Callback<> onContinue, Callback<> onBreak) override {
        app::SignalManager::Get<ShowSignal>()->Dispatch({onContinue, onBreak});
    }
};

class CharacterLevelNotify : public LevelNotice<ShowCharacterLevelUpPopupSignal> {
    bool IsNotify(const std::string&) override { return app::OfHero<CharacterLevelUpCacheData>()->IsLevelUp(); }
    // Clearing the record keeps the same gain from being announced twice. The popup reads lvBefore
    // and lvAfter from it, so they must stay readable until its Show has run.
    void OnShow() override { app::OfHero<CharacterLevelUpCacheData>()->Clear(); }
};

// Needs no OnShow, because the command empties the queue skill by skill.
class NewSkillUnlockNotify : public LevelNotice<ShowNewSkillUnlockNotifyPopupSignal> {
    bool IsNotify(const std::string&) override { return !app::OfHero<NewSkillUnlockNotifyData>()->queue.empty(); }
};

using ShowCharacterLevelUpPopupCmd = ShowPopupCmd<CharacterLevelUPopup, "GUIPrefabs/Popups/CharacterLevelUpPopup",
                                                  PopupCamera::UI_2, ShowPopupNotifyParameter>;

// Shows one skill per run, and closing its popup starts the next run. With two skills queued there
// are two popups, and the third run finds the queue empty and lets the other notices go on.
class ShowNewSkillUnlockNotifyPopupCmd : public BaseShowPopupCmd {
    Inject<ShowPopupNotifyParameter> Parameter;
    void Execute() override {
        auto& queue = app::OfHero<NewSkillUnlockNotifyData>()->queue;
        if (queue.empty()) return Parameter->onContinueQueue();
        // The copy is taken before pop_front, which would leave a reference dangling. The skill
        // leaves the queue before its popup opens, so the next run can't show it again.
        auto skill = queue.front();
        queue.pop_front();
        // The callback runs when this command is long done, so it carries its own copy of the
        // parameter.
        GetInstance<items::RewardReceivePopup>("GUIPrefabs/Popups/RewardReceivePopup", PopupCamera::UI_3)
            ->ShowUnlockSkill(skill, WhatItDoes(skill), [parameter = *Parameter] {
                app::SignalManager::Get<ShowNewSkillUnlockNotifyPopupSignal>()->Dispatch(parameter);
            });
    }
};

// Gives one entry per type, in the order in which the types first appear: 100 gold, 5 gems and 50
// gold become 150 gold and 5 gems.
ItemList SummedByType(const ItemList& rewards) {
    ItemList sums;
    for (auto& item : rewards) {
        auto sum = std::ranges::find_if(sums, [&](auto& entry) { return entry->type == item->type; });
        // A new ItemInfo is made because the line below adds to it; with the shared item itself,
        // the sum would be written into the caller's reward.
        if (sum == sums.end()) sums.push_back(Make<ItemInfo>(item->type, item->value, 1));
        else (*sum)->value += item->value;
    }
    return sums;
}

const Registered<CharacterLevelUpSkillView, CharacterLevelUpStatView, CharacterLevelUPopup> registered;
const app::Feature feature("level-up notices", [](Context& context) {
    context.commandBinder->Bind<ShowCharacterLevelUpPopupSignal>().To<ShowCharacterLevelUpPopupCmd>();
    context.commandBinder->Bind<ShowNewSkillUnlockNotifyPopupSignal>().To<ShowNewSkillUnlockNotifyPopupCmd>();
});
const items::Notices level(NotifyRank::CharacterLevel,
                           [](PopupNotifyManager& manager) { manager.AddAbsNotify(Make<CharacterLevelNotify>()); });
const items::Notices skills(NotifyRank::NewSkill,
                            [](PopupNotifyManager& manager) { manager.AddAbsNotify(Make<NewSkillUnlockNotify>()); });

}

// Chooses among three texts: the gain of one point for a signature move or a passive, the plain
// description for an active skill that is equipped, and a hint to swap it in for one that isn't.
std::string WhatItDoes(const Ref<config::ISkillStat>& skill) {
    auto active = Cast<config::CharacterActiveSkillStat>(skill);
    if (!active) return LocalizationText::Format("SKILL_POINT_BRINGS", GainText(skill, 1));
    // Only the PVE preset is asked, so a skill equipped in another preset alone still gets the
    // hint.
    const auto equipped = items::SkillDataUtils::GetListActiveSkillEquipped(*CurrentHero(), items::SkillPreset::PVE);
    const bool hasButton = std::ranges::count(equipped, active->skillId) > 0;
    return hasButton ? DescriptionOf(active, {})
                     : LocalizationText::Format("SKILL_TO_SWAP_IN", DescriptionOf(active, {}));
}

void CharacterLevelUpSkillView::Show(const Ref<config::ISkillStat>& skill) {
    gameObject->SetActive(true);
    items::Utils::GetSkillIcon(skill, sp_icon);
}

// Both figures are formatted by the same stat type, so they can be compared at a glance.
void CharacterLevelUpStatView::Show(items::StatType type, double before, double after) {
    lb_title->text = items::Utils::GetStatTypeLocalize(type);
    lb_before->text = items::Utils::SubstatValueFormat(type, before);
    lb_after->text = items::Utils::SubstatValueFormat(type, after);
}

void CharacterLevelUPopup::OnCreate() {
    BasePopup::OnCreate();
    // Until the opening animation ends, Click does nothing.
    TweenScale->onFinished.Add(this, [this] { finishFx = true; });
    OnClick(btn_mask).Add(this, &CharacterLevelUPopup::Click);
}

void CharacterLevelUPopup::Show(const ShowPopupNotifyParameter& ofQueue) {
    SetActive(true);
    parameter = ofQueue;
    auto levels = app::OfHero<CharacterLevelUpCacheData>();
    lb_level->text = std::to_string(levels->lvAfter);
    ShowStats(levels->lvBefore, levels->lvAfter);
    // The scaled object is set to full size before the table of rewards is laid out, and the tween
    // restarts last, so the layout isn't done at a scale from the middle of an animation.
    TweenScale->gameObject->SetLocalScale({1, 1, 1});
    ShowRewards(levels->lvBefore, levels->lvAfter);
    // Drops the true left from an earlier showing, which would let a click close the popup too
    // soon. It must precede Restart, or it could wipe out the signal that the tween has finished.
    finishFx = false;
    TweenScale->Restart();
}

// Builds the hero twice from the same data and equipment, at the old and the new level, so the
// differences come from the level alone.
void CharacterLevelUPopup::ShowStats(int lvBefore, int lvAfter) {
    auto hero = CurrentHero();
    auto before = UserDataUtils::GenerateHeroDataWithEquipment(*hero, lvBefore)->GetTotalStats();
    auto after = UserDataUtils::GenerateHeroDataWithEquipment(*hero, lvAfter)->GetTotalStats();
    attack->Show(items::StatType::BONUS_ATK, before->FinalAttack(), after->FinalAttack());
    def->Show(items::StatType::BONUS_DEF, before->FinalDef(), after->FinalDef());
    hp->Show(items::StatType::BONUS_HP, before->FinalHp(), after->FinalHp());
}

void CharacterLevelUPopup::ShowRewards(int lvBefore, int lvAfter) {
    const ItemList rewards = SummedByType(RewardsOfLevels({lvBefore, lvAfter}));
    // The place moves on only when a reward is shown. With three rewards and five views, places 0
    // to 2 are filled and the last two views are hidden.
    for (std::size_t place = 0; auto& view : RewardViews) {
        if (place < rewards.size()) view->Show(*rewards[place++]);
        else view->Hide();
    }
    // Comes after the loop, which decides which views the table has to arrange.
    table_reward->Reposition();
}

// Also serves the back key.
void CharacterLevelUPopup::Click() {
    if (!finishFx) return;
    Hide();
    // Hides first, as the next notice may open this same popup. The callback is called through a
    // copy, because Show would then overwrite parameter while the call is still running.
    Callback<>(parameter.onContinueQueue)();
}

}
