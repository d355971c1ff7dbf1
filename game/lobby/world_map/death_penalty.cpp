/*
 * Tells the player about the death penalty: a warning before he enters such a difficulty, a
 * warning when no further tombstone fits, and a popup or tooltip after a defeat. The popups are
 * opened by signals bound to commands here, and both hand their callback and texts to
 * DeathPenaltyDialog, which runs the callback on confirmation. What they show comes from the
 * current hero's hellModeData. Two flags limit how often the warnings come: one in the preference
 * store for full tombstones, and one in HellWarning for the first choice of a difficulty.
 */
#include "game/lobby/world_map/death_penalty.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/config/game_constants.h"
#include "game/config/remote/remote_settings.h"
#include "game/doors/last_places.h"
#include "game/doors/popup_notify.h"
#include "game/player_data/current_hero.h"
#include "game/records/feature_records.h"
#include "game/records/preference_store.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_popup.h"
#include "game/ui_services/utils.h"

namespace lobby {
namespace {

using namespace ui_services;
using player_data::PreferenceStore;

Ref<player_data::HellModeData> Tombstones() { return player_data::CurrentHero()->hellModeData; }

// Needs no popup of its own: the general text is used when no removed location is recorded,
// otherwise the text names the number of souls it held.
std::string LostSoulText() {
    auto removed = Tombstones()->lastestRemovedLocation;
    if (!removed) return LocalizationText::GetString("HELL_MODE_LOST_SOUL_CONTENT");
    return LocalizationText::Format("HELL_MODE_LOST_SOUL_TOOLTIP_FORMAT", Utils::NumberQuantityFormat(removed->soul));
}

// Puts the full-tombstone warning in the world map's queue of notices. The stored flag makes it
// appear once for each time the hero gets into that state, not on every visit.
class DeathPenaltyWarningNotify : public items::AbsPopupNotify {
    std::vector<std::string> SceneActive() override { return {"worldMap"}; }

    // Besides answering, this arms the warning again whenever the next death would cost nothing.
    // With a capacity of 3, a third tombstone and 50 souls on the first to crumble, it asks the
    // stored flag; with only 2 tombstones it sets the flag to true and returns false, so the next
    // full state warns anew.
    bool IsNotify(const std::string&) override {
        const int capacity = config::GetConfig<config::GameConfigConstant>()->config.hellModeMaxTombstone;
        const auto first = Tombstones()->FirstToCrumble();
        // All three parts are needed: a full store whose first tombstone holds 0 souls loses
        // nothing, so it gives no warning.
        const bool costsSoul = first && first->soul > 0 && std::ssize(Tombstones()->deathLocations) >= capacity;
        if (costsSoul) return DeathPenaltyUtils::GetWarningEnabled();
        DeathPenaltyUtils::SetWarningEnable(true);
        return false;
    }

    void OnShow() override { DeathPenaltyUtils::SetWarningEnable(false); }

    // The queue's onContinue travels as the popup's confirm callback, so the queue goes on when
    // the player presses OK.
    void Process(Callback<> onContinue, Callback<>) override {
        app::SignalManager::Get<ShowDeathPenaltyWarningPopupSignal>()->Dispatch(
            {onContinue, DeathPenaltyWarningType::FullWarning});
    }
};

using ShowDeathPenaltyWarningPopupCmd =
    ShowPopupCmd<DeathPenaltyWarningPopup, "GUIPrefabs/WorldMap/DeathPenaltyWarningPopup", PopupCamera::UI_2,
                 DeathPenaltyWarningParameter>;
using ShowDungeonDeathPenaltyPopupCmd =
    ShowPopupCmd<DungeonDeathPenaltyPopup, "GUIPrefabs/WorldMap/DungeonDeathPenaltyPopup", PopupCamera::UI_2,
                 DungeonDeathPenaltyPopupParameter>;

void BindDeathPenalty(Context& context) {
    context.commandBinder->Bind<ShowDeathPenaltyWarningPopupSignal>().To<ShowDeathPenaltyWarningPopupCmd>();
    context.commandBinder->Bind<ShowDungeonDeathPenaltyPopupSignal>().To<ShowDungeonDeathPenaltyPopupCmd>();
}

const Registered<DeathPenaltyNodeView, DeathPenaltyWarningPopup, DungeonDeathPenaltyPopup> views;
const app::Feature feature("death penalty", BindDeathPenalty);
const items::Notices notices(items::NotifyRank::DeathPenalty, [](items::PopupNotifyManager& manager) {
    manager.AddAbsNotify(Make<DeathPenaltyWarningNotify>());
});

}

// The default of true means that a device with no stored value still gets the warning.
bool DeathPenaltyUtils::GetWarningEnabled() {
    return PreferenceStore::GetBool(PreferenceStore::DEATH_PENALTY_FULL_WARNING_ENABLE, true);
}
void DeathPenaltyUtils::SetWarningEnable(bool on) {
    PreferenceStore::SetBool(PreferenceStore::DEATH_PENALTY_FULL_WARNING_ENABLE, on);
}

// ---- The picture

void DeathPenaltyNodeView::OnCreate() { TouchArea::Of(nodeView->objectClick)->SetEnabled(false); }

// The flag is set before the inner Show, since that call is given only the dungeon.
void DeathPenaltyNodeView::Show(const Ref<config::Dungeon>& dungeon, bool forceDeathLocation) {
    nodeView->isForceDeathLocation = forceDeathLocation;
    nodeView->Show(dungeon);
}

// A fixed HELL dungeon serves as the picture when there is no tombstone or removed location to
// show.
void DeathPenaltyNodeView::ShowDefault() {
    Show(config::Dungeons()->GetDungeonInfo(1, 10, config::ScenarioDifficulty::HELL), true);
}

void DeathPenaltyNodeView::ShowDungeon(int dungeonId) { Show(config::Dungeons()->GetDungeonInfo(dungeonId), false); }

void DeathPenaltyNodeView::ShowCurrentDungeon() { ShowDungeon(Places()->lastAdventureDungeonId); }

void DeathPenaltyNodeView::ShowFirstToCrumble() {
    auto first = Tombstones()->FirstToCrumble();
    first ? ShowDungeon(first->dungeonId) : ShowDefault();
}

void DeathPenaltyNodeView::ShowLastRemovedLocation() {
    auto removed = Tombstones()->lastestRemovedLocation;
    if (!removed) return ShowDefault();
    // Doesn't go through ShowDungeon, because that passes false for forceDeathLocation and a
    // removed location needs true.
    Show(config::Dungeons()->GetDungeonInfo(removed->dungeonId), true);
    // Comes after Show so that the souls of the removed record are what the picture ends up with.
    nodeView->nodeLostSoulView->Show(removed->soul);
}

// ---- The popups

void AcceptDeathPenalty(config::ScenarioDifficulty difficulty, Callback<> goOn) {
    // Checked from left to right: a difficulty below HELL goes on at once, without a look at the
    // flag or the remote setting. The flag is not kept for each difficulty, so accepting one of
    // them covers the others too.
    const bool asks = difficulty >= config::ScenarioDifficulty::HELL && !app::OfPlay<HellWarning>()->isAccepted &&
                      config::FirebaseRemoteConfigUtils::IsDeathPenaltyEnabled(difficulty);
    if (!asks) return goOn();
    auto accept = [goOn] {
        // Set only on confirmation, so a player who cancels is asked again next time. It is set
        // before goOn so that a further AcceptDeathPenalty reached from there passes straight
        // through.
        app::OfPlay<HellWarning>()->isAccepted = true;
        goOn();
    };
    app::SignalManager::Get<ShowDeathPenaltyWarningPopupSignal>()->Dispatch(
        {accept, DeathPenaltyWarningType::ConfirmWarning});
}

void DeathPenaltyDialog::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_ok).Add(this, &DeathPenaltyDialog::Confirm);
}

void DeathPenaltyDialog::Open(Callback<> onConfirm, std::string_view headlineKey, std::string_view contentKey) {
    confirmCallBack = std::move(onConfirm);
    SetActive(true);
    lb_headline->text = LocalizationText::GetString(headlineKey);
    lb_content->text = LocalizationText::GetString(contentKey);
}

void DeathPenaltyDialog::Confirm() {
    // The local copy keeps the callback alive while it runs, even if it leads to another Open,
    // which assigns the member.
    const Callback<> confirm = confirmCallBack;
    confirm();
    Hide();
}

// The base class has already bound btn_ok to Confirm. btn_confirm does the same, while btn_cancel
// only hides the popup and leaves the callback unrun.
void DeathPenaltyWarningPopup::OnCreate() {
    DeathPenaltyDialog::OnCreate();
    OnClick(btn_confirm).Add(this, &DeathPenaltyWarningPopup::Confirm);
    OnClick(btn_cancel).Add(this, &DeathPenaltyWarningPopup::Hide);
}

void DeathPenaltyWarningPopup::Show(const DeathPenaltyWarningParameter& parameter) {
    // ConfirmWarning is a question with two buttons; FullWarning is a notice with btn_ok alone.
    // The buttons are set on every Show, so nothing remains from an earlier use of the other type.
    const bool asks = parameter.type == DeathPenaltyWarningType::ConfirmWarning;
    btn_confirm->SetActive(asks);
    btn_cancel->SetActive(asks);
    btn_ok->SetActive(!asks);
    lb_content->align = asks ? LabelAlign::Left : LabelAlign::Center;
    if (asks) {
        Open(parameter.confirmCallBack, "HELL_MODE_FIRST_WARNING_HEADLINE", "HELL_MODE_FIRST_WARNING_CONTENT");
        nodeView->ShowDefault();
    } else {
        Open(parameter.confirmCallBack, "HELL_MODE_MAX_WARNING_HEADLINE", "HELL_MODE_MAX_WARNING_CONTENT");
        nodeView->ShowFirstToCrumble();
    }
}

void DungeonDeathPenaltyPopup::Show(const DungeonDeathPenaltyPopupParameter& parameter) {
    // Returns before Open, so the dialog's texts and callback stay untouched when only the tooltip
    // is wanted.
    if (parameter.type == DungeonDeathPenaltyType::LostForever) {
        ShowFact(LostSoulText());
        return Hide();
    }
    Open(parameter.confirmCallBack, "HELL_MODE_FIRST_DEATH_HEADLINE", "HELL_MODE_FIRST_DEATH_CONTENT");
    lb_title->text = LocalizationText::GetString("HELL_MODE_FIRST_DEATH_TITLE");
    nodeView->ShowCurrentDungeon();
}

}
