/*
 * Fills widgets that several online screens share: avatars, rows of rewards and players, a
 * season's progress bar and the pages that greet a new season. Data comes in as arguments or
 * through virtual methods, so derived screens decide which season, name or rank is shown.
 * SeasonTimeLeftView counts down in OnFrame and reads its season anew whenever the countdown runs
 * out. SeasonPagesPopup has Begin build a list of page methods, and each Next runs one of them
 * until the list is used up.
 */
#include "game/online/online_views.h"
#include "engine/core/time.h"
#include "engine/scene/tween.h"
#include "game/app/service.h"
#include "game/app/time_utils.h"
#include "game/battle/effects/effect_table.h"
#include "game/items/display/item_icons.h"
#include "game/live/gift_view.h"
#include "game/lobby/heroes/roster.h"
#include "game/online/backend/server_season.h"
#include "game/services/country_flags.h"
#include "game/ui_services/sound_manager.h"

namespace online {

using namespace ui_services;
using battle::EffectPathIndex;

static const Registered<RewardListItemView> registered;

void ShowAvatar(const Ref<Sprite>& sprite, int groupId, int height) {
    using Roster = lobby::CharacterSelectionUtils;
    items::Utils::UpdateIcon(sprite, Roster::GetAvatar(Roster::GetCharacterCode(groupId)),
                             items::AtlasName::ICON_ATLAS);
    items::Utils::ResizeBaseOn(sprite, Aspect::HeightLeads, height);
}

// ---- Rewards

RewardButton::RewardButton(Ref<GameObject> shown)
    : button(std::move(shown)), fx(battle::InstantiateUIFx(EffectPathIndex::Spark, button, 3, true)) {
    // The effect can be null, so it is tested here and again in Beckon.
    if (fx) fx->SetLocalPosition({0, 0, -10});
}

// Needs the button given to the constructor, since a default RewardButton has no object to search
// for tweens.
void RewardButton::Beckon(bool on) {
    for (auto& tween : button->All<Tweener>()) {
        // Rewound before it is switched, so a stopped button rests in its first pose and not
        // halfway through a swing.
        tween->ResetToBeginning();
        tween->SetEnabled(on);
    }
    if (fx) fx->SetActive(on);
}

void RewardListItemView::Show(const player_data::ItemInfo& item) {
    gameObject->SetActive(true);
    const bool isAmount = live::ShowGift({item.type, item.value, 1}, sp_icon, lb_name, box);
    // Goes in front of the name ShowGift has just written, so it has to come after that call.
    if (isAmount) lb_name->text = beforeAmount + lb_name->text;
    // A single item shows no number; three of them show "x3".
    lb_number->text = item.quantity > 1 ? fmt::format("x{}", item.quantity) : "";
}

// Uses the item views that already stand below the row and makes no new ones. With 3 rewards and 5
// views, the first three are filled and the last two hidden; rewards beyond the last view are not
// shown.
void ShowRewards(const player_data::ItemList& rewards, const Ref<Table>& row) {
    std::size_t shown = 0;
    for (auto& view : row->gameObject->AllBelow<RewardListItemView>(true)) {
        if (shown < rewards.size()) view->Show(*rewards[shown]);
        else view->gameObject->SetActive(false);
        ++shown;
    }
    // Comes last, because the layout depends on which views are now visible.
    row->Reposition();
}

// Places 0, 1 and 2 have colours of their own, and place 3 and all later ones share the fourth. A
// place must not be negative, since only the upper end is limited.
Color ColourOfPlace(int place) {
    static const Color colours[] = {Color::Hex(0xffc46b), Color::Hex(0xd9dce3), Color::Hex(0xe0a070),
                                    Color::Hex(0xbdb6d6)};
    return colours[std::min(place, 3)];
}

// ---- Leaderboards

void PlayerRowView::ShowPlayer(int index, const std::string& name, int level, std::int64_t power, int groupId,
                               const std::string& countryCode) {
    // The index counts from 0 but is shown from 1, so index 0 reads "1.".
    lb_index->text = fmt::format("{}.", index + 1);
    lb_lv->text = ToText(level);
    lb_textLv->text = std::string(LocalizationText::LV) + ".";
    lb_userName->text = name;
    lb_attack->text = Utils::NumberQuantityFormat(int(power));
    ShowAvatar(sp_avatar, groupId, 88);
    services::CountryUtilities::GetCountryFlag(countryCode, sp_country);
    // The first row is gold, rows 2, 4 and so on are dark, and odd rows stay transparent, which
    // makes stripes.
    sp_bg->color = index == 0 ? Gold() : index % 2 == 0 ? Dark() : Color{0, 0, 0, 0};
}

// ---- How long the season lasts

void SeasonTimeLeftView::OnCreate() {
    engine::OnClick(btn_reward).Add([this] { ClickReward(); });
    textLoading = {lb_progress, LocalizationText::GetString("ARENA_WAITING")};
    // UpdateData works through this button, so it has to be made before OnEnable first asks for
    // it.
    rewardButton = RewardButton(btn_reward);
}

void SeasonTimeLeftView::OnEnable() {
    View::OnEnable();
    UpdateData();
    UpdateSeasonTimeProgress();
}

void SeasonTimeLeftView::UpdateData() { rewardButton.Beckon(CanClaim()); }

void SeasonTimeLeftView::UpdateSeasonTimeProgress() {
    const auto season = ShownSeason();
    // Restarted before the early return below, so that while the server's time is missing it is
    // asked for again after each delay.
    time = DELAY;
    wait = !season->HasLoadServerTime();
    if (wait) {
        // The bar stands full meanwhile, and the label is left to textLoading, which OnFrame keeps
        // moving.
        ProgressBar->SetValue(1);
        return;
    }
    const std::int64_t now = season->GetCurrentTime(), start = season->GetServerStartTime(),
                       end = season->GetSeasonEndTime();
    // The share of the season that has passed: start 1000, end 5000 and now 2000 give 0.25. A
    // season without length shows a full bar instead of dividing by zero.
    ProgressBar->SetValue(end > start ? float(double(now - start) / double(end - start)) : 1);
    // Divided before it is narrowed: 60 days are 5,184,000,000 milliseconds, too many for an int,
    // but 5,184,000 seconds fit. After the end it stays at 0.
    lb_progress->text = app::TimeUtils::TimeToDayFromat2(int(std::max<std::int64_t>(end - now, 0) / 1000));
}

void SeasonTimeLeftView::OnFrame() {
    if (wait) textLoading.Update(Time::Delta());
    time -= Time::Delta();
    if (time <= 0) UpdateSeasonTimeProgress();
}

// ---- A new season

void SeasonPagesPopup::OnCreate() {
    BasePopup::OnCreate();
    // Both buttons turn the page, so closing doesn't skip the pages that remain.
    for (auto& button : {btn_close, btn_start}) OnClick(button).Add(this, &SeasonPagesPopup::Next);
    fxRankUp = battle::InstantiateUIFx(EffectPathIndex::ArenaWinRankupFx, fxContainer, 3, true);
    if (fxRankUp) fxRankUp->SetActive(false);
}

void SeasonPagesPopup::Begin(bool hasPreviousRank) {
    hasPrevious = hasPreviousRank;
    SetActive(true);
    // The pages of the old season don't set this label themselves; the new season's pages replace
    // it.
    lb_seasonname->text = SeasonName(Which::Previous);
    SetButton("BTN_NEXT");
    actionList = {&SeasonPagesPopup::ShowNewSeason, &SeasonPagesPopup::ShowNewRank};
    // Two pages without an old rank, four with one, the old ones in front.
    if (hasPrevious)
        actionList.insert(actionList.begin(), {&SeasonPagesPopup::ShowOldSeason, &SeasonPagesPopup::ShowOldRank});
    index = 0;
    Next();
}

void SeasonPagesPopup::Next() {
    // With two pages, the third call hides the popup. Before Begin the list is empty, so a call
    // would hide it at once.
    if (index >= actionList.size()) return Hide();
    (this->*actionList[index++])();
}

void SeasonPagesPopup::ShowOldSeason() { ShowSeasonPage("END_SEASON_TIP_1_FORMAT", Which::Previous); }
void SeasonPagesPopup::ShowOldRank() {
    ShowRankPage("START_NEW_SEASON_RANK_FROM_LAST_SEASON", Which::Previous);
    SetButton("BTN_NEXT");
}
void SeasonPagesPopup::ShowNewSeason() {
    lb_seasonname->text = LocalizationText::GetString("ARENA_START_NEW_SEASON_WELCOME");
    ShowSeasonPage("START_NEW_SEASON_TIP_1_FORMAT", Which::Current);
    SetButton("BTN_NEXT");
    // Rank pages celebrate by themselves; this season page does so only when it follows the old
    // season's pages.
    if (hasPrevious) Celebrate();
}
void SeasonPagesPopup::ShowNewRank() {
    lb_seasonname->text = SeasonName(Which::Current);
    ShowRankPage("START_NEW_SEASON_NEWRANK", Which::Current);
    SetButton("BTN_DONE");
}

// Season and rank pages share one popup, so each kind must switch the other's widgets off as well
// as its own on.
void SeasonPagesPopup::ShowSeasonPage(const char* words, Which season) {
    wgSeason->SetActive(true);
    wgTier->SetActive(false);
    lb_welcome->text = LocalizationText::Format(words, SeasonName(season));
    ShowSeason(season);
}
void SeasonPagesPopup::ShowRankPage(const char* words, Which season) {
    wgSeason->SetActive(false);
    wgTier->SetActive(true);
    lb_welcome->text = LocalizationText::GetString(words);
    ShowRank(season);
    Celebrate();
}

void SeasonPagesPopup::SetButton(const char* key) { lb_button->text = LocalizationText::GetString(key); }
void SeasonPagesPopup::Celebrate() {
    // Without the effect, the sound still plays.
    if (fxRankUp) Utils::PlayEffect(fxRankUp);
    app::Service::Get<SoundManager>()->PlaySfx(UISfx::ARENA_WIN_NEW_STAR_APPEAR);
}

}
