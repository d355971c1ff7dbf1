/*
 * Opens the popups that tell of a new level or a new skill, each by a signal that carries the
 * callbacks of the notice queue. The level popup keeps these callbacks from Show until it is
 * closed, and then lets the queue go on.
 */
#pragma once
#include "engine/ui/lists.h"
#include "game/config/skill_stats.h"
#include "game/doors/popup_notify.h"
#include "game/items/display/amount_view.h"
#include "game/records/item_info.h"
#include "game/ui_services/popup.h"

namespace lobby {
using namespace engine;

class ShowCharacterLevelUpPopupSignal : public Signal<items::ShowPopupNotifyParameter> {};
class ShowNewSkillUnlockNotifyPopupSignal : public Signal<items::ShowPopupNotifyParameter> {};

// Tells it in a sentence, with the figures of its first level.
std::string WhatItDoes(const Ref<config::ISkillStat>& skill);

class CharacterLevelUpSkillView : public Component {
    RECORD(CharacterLevelUpSkillView, Component)
    FIELD(Ref<Sprite>, sp_icon);

    void Show(const Ref<config::ISkillStat>& skill);
    void Hide() { gameObject->SetActive(false); }
};

// One stat before and after.
class CharacterLevelUpStatView : public Component {
    RECORD(CharacterLevelUpStatView, Component)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_before);
    FIELD(Ref<Label>, lb_after);
    void Show(items::StatType type, double before, double after);
};

// Tells what the levels just gained have brought; it has all been granted already.
class CharacterLevelUPopup : public ui_services::BasePopup {
    RECORD(CharacterLevelUPopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_level);
    FIELD(Ref<CharacterLevelUpStatView>, attack);
    FIELD(Ref<CharacterLevelUpStatView>, def);
    FIELD(Ref<CharacterLevelUpStatView>, hp);
    FIELD(std::vector<Ref<CharacterLevelUpRewardView>>, RewardViews);
    FIELD(Ref<Table>, table_reward);
    FIELD(Ref<engine::TweenScale>, TweenScale);
    FIELD(Ref<GameObject>, btn_mask);

    void Show(const items::ShowPopupNotifyParameter& parameter);
    bool EnableBack() override { return true; }
    // Takes the same way as a click, so it too waits for the animation and continues the queue; a
    // bare Hide would leave the queue waiting.
    void ExecuteBack() override { Click(); }

protected:
    void OnCreate() override;

private:
    void ShowStats(int lvBefore, int lvAfter);
    void ShowRewards(int lvBefore, int lvAfter);
    void Click();

    // A copy of what Show received, needed when Click ends the popup.
    items::ShowPopupNotifyParameter parameter;
    // False from Show until the tween has finished; Click is ignored meanwhile.
    bool finishFx = false;
};

}
