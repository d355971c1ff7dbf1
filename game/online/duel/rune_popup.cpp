#include "game/online/duel/rune_popup.h"
#include "game/app/coroutiner.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/items/display/item_icons.h"
#include "game/online/arena/arena_state.h"
#include "game/ui_services/common_popups.h"

namespace online {

using app::LocalizationText;
using app::SignalManager;

static const Registered<ArenaRuneView, SelectArenaRunePopup> registered;

Random RandomByClock() { return Random(app::TimeUtils::CurrentTimeInMilisecond()); }

// ---- A card

void ArenaRuneView::Show(const Rune& rune, int playAtFrame, int duration) {
    runeInfo = rune;
    PlayShow(playAtFrame, duration);
    items::Utils::UpdateIcon(sp_icon, rune->icon, items::AtlasName::ICON_ATLAS);
    lb_name->text = LocalizationText::GetString(rune->nameLocalize);
    lb_desc->text = LocalizationText::Format(rune->descLocalize, ToWhole(rune->runePower * 100), rune->runeDuration);
}

void ArenaRuneView::Select() {
    select(runeInfo);
    PlayChosen();
}

// ---- The offer

void SelectArenaRunePopup::OnCreate() {
    for (auto& place : runeContainer) {
        auto card = ui_services::Utils::InstantiatePrefab<ArenaRuneView>("GUIPrefabs/Dungeon/ArenaRuneView", place);
        card->select = {this, &SelectArenaRunePopup::SelectRune};
        arenaRuneViews.push_back(card);
    }
}

void SelectArenaRunePopup::Show(Callback<Rune> callback) {
    onFinish = std::move(callback);
    runeInfos = ArenaUtilities::GetArenaConfig()->GetArenaRuneInfos();
    RandomByClock().Shuffle(runeInfos);
    runeInfos.resize(std::min(runeInfos.size(), arenaRuneViews.size()));
    time = Time::Delta() + float(ArenaUtilities::GetArenaConfig()->GetArenaConstantConfig().timeToAutoSelectRune);
    ArenaRuneView::Begin(*blackMask, playAtFrame, tweenBlackMaskDuration);
    ArenaRuneView::Begin(*tweenText, playAtFrame, tweenTextDuration);

    const int starts[] = {tweenRune1AtFrame, tweenRune2AtFrame, tweenRune3AtFrame};
    for (std::size_t i = 0; i < runeContainer.size(); ++i) {
        runeContainer[i]->SetActive(i < runeInfos.size());
        if (i >= runeInfos.size()) continue;
        arenaRuneViews[i]->Show(runeInfos[i], playAtFrame + starts[std::min(i, std::size(starts) - 1)],
                                tweenRuneDuration);
    }
    grid->Reposition();
}

void SelectArenaRunePopup::OnFrame() {
    if (time <= 0 || hasSelect) return;
    time -= Time::Delta();
    lb_time->text = ToText(std::max(int(time), 0));
    if (time >= 1) return;
    time = 0;
    AutoSelectRune();
}

void SelectArenaRunePopup::AutoSelectRune() {
    arenaRuneViews.at(std::size_t(RandomByClock().Range(0, int(runeInfos.size()))))->Select();
}

void SelectArenaRunePopup::SelectRune(const Rune& rune) {
    if (!std::exchange(hasSelect, true)) app::VORNCoroutiner::StartCoroutine(Finish(this, rune));
}

Routine SelectArenaRunePopup::Finish(Ref<SelectArenaRunePopup> self, Rune rune) {
    for (auto& view : self->arenaRuneViews)
        if (view->RuneInfo() != rune) view->Hide();
    SignalManager::Get<ui_services::ShowBlockInputPopupSignal>()->Dispatch();
    co_yield Seconds{float(self->delayHide) / ArenaRuneView::framesPerSecond};
    SignalManager::Get<ui_services::HideBlockInputPopupSignal>()->Dispatch();
    self->gameObject->SetActive(false);
    self->onFinish(rune);
}

}
