/*
 * Offers a random selection of runes and hands the chosen one to the caller's callback. Show draws
 * the runes, fills the cards and starts a countdown that OnFrame runs down while the choice is
 * open. A click and the end of the time both go through the card choice, which reports a place to
 * SelectRune. That place is an index into runeInfos, so cards and list must keep the same order.
 */
#include "game/online/duel/rune_popup.h"
#include "engine/core/text.h"
#include "engine/io/input.h"
#include "game/app/build_config.h"
#include "game/app/localization.h"
#include "game/app/time_utils.h"
#include "game/items/display/item_icons.h"
#include "game/online/arena/arena_state.h"

namespace online {

using app::LocalizationText;

static const Registered<ArenaRuneView, SelectArenaRunePopup> registered;

Random RandomByClock() { return Random(app::TimeUtils::CurrentTimeInMilliseconds()); }

// ---- A card

void ArenaRuneView::Show(const config::ArenaRuneInfo& rune) {
    items::Utils::UpdateIcon(sp_icon, rune.icon, items::AtlasName::ICON_ATLAS);
    lb_name->text = LocalizationText::GetString(rune.nameLocalize);
    // The power is stored as a fraction and shown as a percentage: 0.25 becomes 25.
    lb_desc->text = LocalizationText::Format(rune.descLocalize, ToWhole(rune.runePower * 100), rune.runeDuration);
}

// ---- The offer

void SelectArenaRunePopup::OnCreate() {
    choice->AddCards("GUIPrefabs/Dungeon/ArenaRuneView", {this, &SelectArenaRunePopup::SelectRune});
}

void SelectArenaRunePopup::Show(Callback<Rune> callback) {
    onFinish = std::move(callback);
    runeInfos = ArenaUtilities::GetArenaConfig()->GetArenaRuneInfos();
    RandomByClock().Shuffle(runeInfos);
    // Cutting the list after the shuffle draws without repeating an entry, and never more than
    // there are cards.
    runeInfos.resize(std::min(runeInfos.size(), choice->Cards().size()));
    time = Time::Delta() + float(ArenaUtilities::GetArenaConfig()->GetArenaConstantConfig().timeToAutoSelectRune);
    for (std::size_t i = 0; i < runeInfos.size(); ++i) Cast<ArenaRuneView>(choice->Cards()[i])->Show(*runeInfos[i]);
    choice->Open(int(runeInfos.size()));
}

void SelectArenaRunePopup::OnFrame() {
    if (Input::Pressed("A") && app::BuildConfig::IsDevelopment()) Show(onFinish);
    if (time <= 0 || !choice->IsOpen()) return;
    time -= Time::Delta();
    lb_time->text = ToText(std::max(int(time), 0));
    // The label drops fractions, so it reads 0 from just below 1, and the choice ends at that
    // moment. Setting time to zero keeps later frames from ending it again.
    if (time >= 1) return;
    time = 0;
    AutoSelectRune();
}

void SelectArenaRunePopup::AutoSelectRune() { choice->EndInTime(RandomByClock().Range(0, int(runeInfos.size()))); }

void SelectArenaRunePopup::SelectRune(int place) {
    gameObject->SetActive(false);
    onFinish(runeInfos.at(std::size_t(place)));
}

}
