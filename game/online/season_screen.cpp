/*
 * Holds what the season screens share: the hero's summary, leaderboard rows and their waiting
 * state, the season's clock, and the screen with its refresh button. Both clocks count frame time
 * down and work their texts out anew only when it runs out. Screen and list meet in the
 * leaderboard's cache: the list tells it when it is shown, and the screen leaves a refund and a
 * notice there before it asks for a new list. Derived classes supply the season, the cache and the
 * words.
 */
#include "game/online/season_screen.h"
#include "engine/core/time.h"
#include "engine/ui/touch.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/battle/effects/effect_table.h"
#include "game/doors/payment.h"
#include "game/doors/resource_bar.h"
#include "game/items/display/item_icons.h"
#include "game/online/backend/server_season.h"
#include "game/online/request_notices.h"
#include "game/outside/country_flags.h"
#include "game/player_data/heroes/hero_classes.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/utils.h"

namespace online {

using namespace ui_services;
using app::SignalManager;
using app::TimeUtils;

// Goes from the group to its character code and from there to the avatar. The size is set after
// the icon, so that it is worked out for the new picture.
static void ShowAvatar(const Ref<Sprite>& sprite, int groupId, int height) {
    using Roster = lobby::CharacterSelectionUtils;
    items::Utils::UpdateIcon(sprite, Roster::GetAvatar(Roster::GetCharacterCode(groupId)),
                             items::AtlasName::ICON_ATLAS);
    items::Utils::ResizeBaseOn(sprite, Aspect::HeightLeads, height);
}

void PersonalInfoView::ShowHero(const player_data::MainCharacterData& hero) {
    using player_data::UserDataUtils;
    lb_lvText->text = std::string(LocalizationText::LV) + ".";
    lb_lv->text = ToText(UserDataUtils::GetCharacterLevel(hero));
    lb_name->text = hero.displayName;
    lb_attackpower->text = Utils::NumberQuantityFormat(UserDataUtils::GetCharacterTotalPower(hero));
    ShowAvatar(sp_avatar, hero.groupId, 133);
}

// ---- Leaderboards

void PlayerRowView::ShowPlayer(int index, const std::string& name, int level, std::int64_t power, int groupId,
                               const std::string& countryCode) {
    // `index` counts from 0, so the first row reads "1.".
    lb_index->text = fmt::format("{}.", index + 1);
    lb_lv->text = ToText(level);
    lb_textLv->text = std::string(LocalizationText::LV) + ".";
    lb_userName->text = name;
    lb_attack->text = Utils::NumberQuantityFormat(int(power));
    ShowAvatar(sp_avatar, groupId, 88);
    services::CountryUtilities::GetCountryFlag(countryCode, sp_country);
    // Row 0 is gold, 1 clear, 2 dark, 3 clear, and so on in turn.
    sp_bg->color = index == 0 ? Gold() : index % 2 == 0 ? Dark() : Color{0, 0, 0, 0};
}

void LeaderboardView::OnCreate() {
    // The effect is placed below `loadingFx`, so switching that object shows and hides it.
    battle::InstantiateUIFx(battle::EffectPathIndex::LoadingFx, loadingFx, 3, true);
    // Earlier downloads are forgotten before Init sets the list to waiting, so a new view doesn't
    // start from old results.
    Cache()->ForgetDownloads();
    Init();
}

void LeaderboardView::OnEnable() {
    View::OnEnable();
    // Paired with the call in OnDisable, so the cache knows whether the list is on screen.
    Cache()->SetShown(true);
}
void LeaderboardView::OnDisable() {
    View::OnDisable();
    Cache()->SetShown(false);
}

// Back to the state before any answer: loading effect on, no message, no rows and no tab counted
// as shown.
void LeaderboardView::Init() {
    loadingFx->SetActive(true);
    text_notAvailable->SetActive(false);
    list->Show(0, {});
    shownTab = {};
}

// ---- How long the season lasts

void SeasonTimeLeftView::OnCreate() {
    engine::OnClick(btn_reward).Add([this] { ClickReward(); });
    // Writes to the same label as the time left, so OnFrame runs it only while `wait` is set.
    textLoading = {lb_progress, LocalizationText::GetString("ARENA_WAITING")};
    rewardButton = RewardButton(btn_reward);
}

void SeasonTimeLeftView::OnEnable() {
    View::OnEnable();
    // Whether a reward waits is looked up each time the view appears, not on every tick of the
    // clock.
    UpdateData();
    UpdateSeasonTimeProgress();
}

void SeasonTimeLeftView::UpdateData() { rewardButton.Beckon(CanClaim()); }

void SeasonTimeLeftView::UpdateSeasonTimeProgress() {
    const auto season = ShownSeason();
    // Set before the early return, so that a missing server time is looked for again after DELAY
    // and not on every frame.
    time = DELAY;
    wait = !season->HasLoadServerTime();
    if (wait) {
        // Until the server's time is known the bar stands full, and the label is left to the
        // waiting text.
        ProgressBar->SetValue(1);
        return;
    }
    const std::int64_t now = season->GetCurrentTime(), start = season->GetServerStartTime(),
                       end = season->GetSeasonEndTime();
    // With start 1000, end 5000 and now 2000 the bar stands at 0.25. A season whose end isn't
    // after its start gives a full bar instead of a division by zero.
    ProgressBar->SetValue(end > start ? float(double(now - start) / double(end - start)) : 1);
    // The times are in milliseconds: 90500 left become 90 seconds. After the end it stays at 0
    // rather than going negative.
    lb_progress->text =
        TimeUtils::InWords(TimeUtils::TimeToDayFormat2(int(std::max<std::int64_t>(end - now, 0) / 1000)));
}

void SeasonTimeLeftView::OnFrame() {
    if (wait) textLoading.Update(Time::Delta());
    time -= Time::Delta();
    if (time <= 0) UpdateSeasonTimeProgress();
}

// An empty list shows the loading effect while its download is awaited, then the reason: the
// service can't be reached, or the tab has no entries. A list with rows shows neither.
void LeaderboardView::TellWhyEmpty(bool isEmpty, int tab, Download download) {
    loadingFx->SetActive(isEmpty && download == Download::Awaited);
    text_notAvailable->SetActive(false);  // it reads its key when it appears
    const bool isMissing = download == Download::Missing;
    text_notAvailable->Get<app::LocalizedLabel>()->key = isMissing ? "SERVICE_UNREACHABLE" : WordsForNone(tab);
    text_notAvailable->SetActive(isEmpty && download != Download::Awaited);
}

// ---- The screen

void SeasonScreenPopup::OnCreate() {
    BasePopup::OnCreate();
    auto bar = lobby::InstantiateUserResourcesParameter(resources_container, lobby::UserResourcesLeftCornerType::Back,
                                                        {this, &SeasonScreenPopup::BackPopup},
                                                        LocalizationText::GetString(TitleKey()));
    using enum lobby::ResourceType;
    lobby::InstantiateUserResourcesView(bar.SetResourcesType({Crystal, Soul, Stamina, ArenaKey, Vod}));
    OnClick(btn_refresh).Add(this, &SeasonScreenPopup::PayForRefresh);
}

void SeasonScreenPopup::onEnable() {
    BasePopup::onEnable();
    app::Service::Get<SoundManager>()->playMusic(MusicScene::CHALLENGE_MAP);
}

void SeasonScreenPopup::Open(const std::string& seasonName, int season) {
    SetActive(true);
    lb_seasonName->text = seasonName;
    if (Utils::IsTester()) lb_seasonName->text += fmt::format("({})", season);
    lb_refreshLeaderboard->text = "";
    // The clock was just blanked and stays so for one `delay`, until OnFrame first fills it.
    time = delay;
    WarnOfListeners();
}

void SeasonScreenPopup::OnFrame() {
    // Checked on every frame, so the button changes as soon as a list arrives; only the clock
    // waits for the delay. A refresh costs something only if there is a list already.
    const bool isPaid = HasLeaderboard();
    paidRefresh->SetActive(isPaid);
    freeRefresh->SetActive(!isPaid);
    time -= Time::Delta();
    if (time > 0) return;
    time = delay;
    ShowClocks();
}

void SeasonScreenPopup::ShowClocks() {
    // A time that has run out is shown as 0, not as a negative one.
    const int left = std::max(Cache()->GetTimeToRefreshLeaderboard(), 0);
    lb_refreshLeaderboard->text = HasLeaderboard() ? TimeUtils::TimeToString(left) : "";
}

void SeasonScreenPopup::PayForRefresh() {
    // Without this a second press during a paid renewal would take another point.
    if (Cache()->IsPaid()) return;  // it is on its way
    // With no list to replace, the refresh is free and there is nothing to pay back.
    if (!HasLeaderboard()) return Refresh({});
    SignalManager::Get<shop::CheckAndConsumeResourcesToPurchaseSignal>()->Dispatch(
        shop::Currency::VideoPoint, 1, {this, &SeasonScreenPopup::RefreshForPoint},
        player_data::Reason::RefreshLeaderboard);
}

// A list that doesn't come costs nothing.
void SeasonScreenPopup::RefreshForPoint() {
    // The hero is captured now, so the point returns to the one who paid even if another is
    // current when the download fails.
    Refresh([hero = player_data::CurrentHero()] { hero->videoPoint.AddKey(1); });
}
void SeasonScreenPopup::Refresh(Callback<> payBack) {
    // The refund and the notice must be in the cache before the renewal starts, so that they are
    // there for its outcome. A free refresh leaves an empty refund.
    Cache()->SetPaid(std::move(payBack), {this, &SeasonScreenPopup::TellItIsRenewed});
    RenewLeaderboard();
}

// The new list may look like the old one.
void SeasonScreenPopup::TellItIsRenewed() {
    // The answer may come after the screen was closed; then nothing is said.
    if (ActiveAndEnabled()) ui_services::ShowTooltip(LocalizationText::GetString("LEADERBOARD_RENEWED"));
}

}
