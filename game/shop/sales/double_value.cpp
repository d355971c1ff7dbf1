/*
 * Works out when real-money packages are doubled, doubles the items in them, and announces the
 * event with a banner. The times come from the event tables for the mode that is set: a weekly
 * mode gives two days of the week, which are laid around the given moment, while other modes give
 * fixed dates. WindowAt is the one place that turns the tables into a start and an end, and it
 * raises when there is no event, so a caller that may meet that case asks IsEnableEvent first. The
 * banner notice at the end does so through IsAnnounced before it reads any times.
 */
#include "game/shop/sales/double_value.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/config/event_tables.h"
#include "game/doors/feature_unlock.h"
#include "game/doors/popup_notify.h"
#include "game/player_data/last_shown.h"
#include "game/records/saturated.h"

namespace shop {

using app::LocalizationText;
using app::TimeUtils;
using config::DoublePackageValueMode;
using player_data::ItemType;
using player_data::Saturated;

// ---- When

namespace {
// Both ends count as inside, as IsEnableEvent compares with <= on either side.
struct Window {
    Date start, end;
};
}

// A window over the end of a week belongs to the week in which it began.
static Window WeeklyWindow(DayOfWeek first, DayOfWeek last, Date now) {
    // Both days are first placed by the same moment, so with last before first the end lies ahead
    // of the start and one of them has to move by a week.
    Window window{TimeUtils::DayOfWeekToDateTime(now, first), TimeUtils::DayOfWeekToDateTime(now, last)};
    if (last >= first) return window;
    // Say first has the value 5 and last the value 1. On day 0 the run is still that of the week
    // before, so the start goes back 7 days; on day 3 or day 6 the end goes forward 7 days, which
    // gives the coming run or the one that has begun.
    if (now <= window.end) window.start = window.start.AddDays(-7);
    else window.end = window.end.AddDays(7);
    return window;
}

// Null when the tables hold nothing for the current mode; both callers test for it.
static const config::DoublePackageValueEventInfo* FindEvent() {
    auto table = config::GetConfig<config::DoublePackageValueEventConfig>();
    return table->GetInfo(table->GetMode());
}

static Window WindowAt(Date now) {
    auto* event = FindEvent();
    if (!event) Raise(ErrorKind::NullReference, "packages are never doubled");
    if (config::GetConfig<config::DoublePackageValueEventConfig>()->GetMode() != DoublePackageValueMode::Weekly)
        return {event->GetStartTime(), event->GetEndTime()};
    // In weekly mode the raw fields hold days of the week, so they are read directly and not
    // through GetStartTime and GetEndTime.
    return WeeklyWindow(TimeUtils::ToDayOfWeek(event->startTime), TimeUtils::ToDayOfWeek(event->endTime), now);
}

Date DoublePackageValueEventUtilities::GetStartTime() { return WindowAt(TimeUtils::CurrentTime()).start; }
Date DoublePackageValueEventUtilities::GetEndTime() { return WindowAt(TimeUtils::CurrentTime()).end; }

bool DoublePackageValueEventUtilities::IsEnableEvent() { return IsEnableEvent(TimeUtils::CurrentTime()); }
bool DoublePackageValueEventUtilities::IsEnableEvent(Date when) {
    // Has to come before WindowAt, which would raise here instead of answering no.
    if (!FindEvent()) return false;
    const auto [start, end] = WindowAt(when);
    return start <= when && when <= end;
}

bool DoublePackageValueEventUtilities::IsAnnounced() {
    return IsEnableEvent() && lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::Store);
}

// ---- What

static int Twice(int amount) { return Saturated(std::int64_t(amount) * 2); }

// Doubles the one number that says how much of the item there is: value, quantity or the rune's
// own count, depending on the type. Other types stay as they are. The change is made in place, so
// a second call on the same item doubles again: 100, 200, 400.
Ref<player_data::ItemInfo> DoublePackageValueEventUtilities::ApplyDoubleValue(const Ref<player_data::ItemInfo>& item) {
    switch (item->type) {
        case ItemType::Crystal:
        case ItemType::Stamina:
        case ItemType::Soul:
        case ItemType::CommonHpPotion:
        case ItemType::ExpTicket:
        case ItemType::SoulTicket:
        case ItemType::AutoTicket: item->value = Twice(item->value); break;
        case ItemType::Equipment:
        case ItemType::RandomEquipment:
        case ItemType::RandomRune:
        case ItemType::Pet:
        case ItemType::RandomPet: item->quantity = Twice(item->quantity); break;
        case ItemType::Rune:
            if (item->Rune) item->Rune->SetCount(Twice(item->Rune->count()));
            break;
        default: break;
    }
    return item;
}

player_data::ItemList DoublePackageValueEventUtilities::ApplyDoubleValue(const player_data::ItemList& items) {
    // The list is const, but its elements refer to items that are changed here; the returned list
    // refers to those same items.
    for (auto& item : items) ApplyDoubleValue(item);
    return items;
}

// ---- How the player hears of it

std::string DoublePackageValueEventUtilities::ConvertToText(Date date) {
    return date.Text(LocalizationText::GetString("SHORT_DATE_PATTERN"));
}

ui_services::ShowBannerParameter DoublePackageValueEventUtilities::ShowBannerParameter() {
    const auto [start, end] = WindowAt(TimeUtils::CurrentTime());
    return ui_services::ShowBannerParameter(LocalizationText::GetString("DOUBLE_PACKAGE_VALUE_EVENT"),
                                            Assets::Load<Texture>("GUITextures/Shop/banner_doublePackageValue"))
        .SetTextTime(ConvertToText(start) + " ~ " + ConvertToText(end.AddSeconds(-1)));  // midnight ends the day before
}

namespace {

class DoublePackageValueEventBannerNotify : public items::AbsPopupNotify {
    std::vector<std::string> SceneActive() override { return {"Main"}; }

    // OnShow records the showing, so the banner comes at most once a day while the event is
    // announced.
    bool IsNotify(const std::string&) override {
        return DoublePackageValueEventUtilities::IsAnnounced() && !bannerShown.WasToday();
    }

    void Process(Callback<> onContinue, Callback<>) override {
        auto banner = DoublePackageValueEventUtilities::ShowBannerParameter();
        // A click and a close both carry on with the notices that follow; the second callback
        // isn't used.
        banner.ListenOnClickBanner(onContinue).ListenOnClose(onContinue);
        app::SignalManager::Get<ui_services::ShowBannerPopupSignal>()->Dispatch(banner);
    }

    void OnShow() override { bannerShown.Save(); }
    static constexpr live::LastShown bannerShown{
        player_data::PreferenceStore::LAST_TIME_SHOW_DOUBLE_PACKAGE_VALUE_EVENT_BANNER};
};

const items::Notices banner(items::NotifyRank::DoublePackageValue, [](items::PopupNotifyManager& manager) {
    manager.AddAbsNotify(Make<DoublePackageValueEventBannerNotify>());
});

}
}
