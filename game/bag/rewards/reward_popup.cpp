/*
 * Tells the player of a new item, skill or feature in one popup, and binds the signals that ask
 * for it. A command fetches the popup and has it filled; each way of filling it starts with Begin,
 * which resets the shared widgets and keeps the caller's callback. A tap or the back key leads to
 * HidePopup, which hides the popup and then runs that callback. Lists and the queue are built on
 * this: the next item is dispatched from the callback of the one before, so the announcements
 * never overlap.
 */
#include "game/bag/rewards/reward_popup.h"
#include "engine/ui/touch.h"
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/bag/runes/rune_utils.h"
#include "game/config/skill_stats.h"
#include "game/doors/feature_unlock.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/items/display/reward_views.h"
#include "game/ui_services/sound_manager.h"

namespace items {

using app::LocalizationText;
using app::SignalManager;
using player_data::ItemList;
using ui_services::CustomSound;
using ui_services::PopupCamera;
using ui_services::UISfx;

static const Registered<RewardReceivePopup> popups;

static constexpr float leastIconHeight = 68;  // a smaller one is lost in the frame

std::string TellWhereToFind(const ItemInfo& item) {
    if (item.type == ItemType::Pet && !lobby::FeatureUtils::IsUnlockFeature(app::FeatureName::Pet))
        return LocalizationText::GetString("PETS_WAIT");
    // Only runes have a gate here, so a pet whose feature is unlocked, like any other type, ends
    // with an empty text.
    const std::string gate = item.type == ItemType::Rune ? GetRuneGate() : "";
    return gate.empty() ? "" : LocalizationText::Format("RUNES_WAIT", gate);
}

void RewardReceivePopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_mask).Add(this, &RewardReceivePopup::HidePopup);
}

// Has to come first in each way of filling the popup: it sets the common title and clears
// lb_about, and the callers then overwrite what they need. A feature shares the wgSkillUnlock
// widgets with a skill but gets the fanfare of an item.
void RewardReceivePopup::Begin(News news, Callback<> whenHidden) {
    const bool withFanfare = news != News::Skill;
    Get<CustomSound>()->sfx = withFanfare ? UISfx::NOTIFY_REWARD : UISfx::SHOW_POPUP;
    for (auto& part : fanfare) part->SetActive(withFanfare);
    SetActive(true);
    wgItemReward->SetActive(news == News::Item);
    wgSkillUnlock->SetActive(news != News::Item);
    lb_title->text = LocalizationText::GetString("REWARD_TITLE");
    lb_about->text.clear();
    onHide = std::move(whenHidden);
}

void RewardReceivePopup::Show(const Ref<ItemInfo>& item, Callback<> whenHidden) {
    Begin(News::Item, std::move(whenHidden));
    sp_bg->sprite = "bg_7";
    lb_about->text = TellWhereToFind(*item);
    InterfaceUtils::ShowReceivedItem(item, {lb_desc, lb_tier, {}, {}, sp_icon, sp_quality, sp_bg, wg_tier},
                                     {.autoResize = true});
    // Read after ShowReceivedItem, which may have resized the icon. An icon 34 high is scaled by
    // 68 / 34 = 2; one 136 high would give 0.5 and stays at 1. Setting the scale each time also
    // undoes the zoom left by an earlier item.
    const float zoom = std::max(1.0f, leastIconHeight / float(sp_icon->height));
    sp_icon->gameObject->SetLocalScale({zoom, zoom, 1});
    PlayTween->Play();
}

// The signature cast is tried first and wins if a skill passes both; what passes neither gets the
// last colour.
static const char* ColourOfKind(const Ref<config::ISkillStat>& skill) {
    if (Cast<config::CharacterSignatureSkillStat>(skill)) return "7EE8A4";
    return Cast<config::CharacterPassiveSkillStat>(skill) ? "B7A8FF" : "FFC46B";
}

void RewardReceivePopup::ShowUnlockSkill(const Ref<config::ISkillStat>& skill, const std::string& whatItDoes,
                                         Callback<> whenHidden) {
    Begin(News::Skill, std::move(whenHidden));
    // A feature shown earlier in the same popup leaves its own background on this sprite, so it is
    // cleared here.
    Utils::UpdateIcon(bg_iconSkill, "empty", AtlasName::ATLAS_ELEMENT);
    Utils::GetSkillIcon(skill, sp_iconSkill);
    Utils::ResizeBaseOn(sp_iconSkill, Aspect::WidthLeads, 100);
    // A passive skill gives "[B7A8FF][category][-] name": the colour covers the category in its
    // brackets, and [-] ends it before the name.
    const std::string name = fmt::format("[{}][{}][-] {}", ColourOfKind(skill), Utils::GetSkillCategoryName(skill),
                                         Utils::GetSkillName(skill));
    lb_title->text = LocalizationText::GetString("NEW");
    lb_desc->text = LocalizationText::Format("REWARD_NOTIFY_UNLOCK_SKILL", name);
    lb_about->text = whatItDoes;
    PlayTween->Play();
}

void RewardReceivePopup::NotifyUnlockBloodyTower(const ShowNotifyUnlockNewFeatureParameter& parameter) {
    Begin(News::Feature, parameter.OnHide);
    sp_iconSkill->atlas = Utils::GetAtlas("Atlases/Icons");  // where the menus keep theirs
    Utils::UpdateIcon(sp_iconSkill, parameter.IconName, AtlasName::ICON_ATLAS);
    Utils::ResizeBaseOn(sp_iconSkill, Aspect::Free, 0);
    Utils::UpdateIcon(bg_iconSkill, "icon_mode", AtlasName::ICON_ATLAS);
    Utils::ResizeBaseOn(bg_iconSkill, Aspect::HeightLeads, 80);
    lb_desc->text = LocalizationText::Format("NOTIFY_UNLOCK_GAME_MODE", parameter.FeatureName);
    lb_about->text = parameter.WhereToFindIt;
    PlayTween->Play();
}

void RewardReceivePopup::HidePopup() {
    Hide();
    // The member is emptied before the call, because the callback may announce the next item in
    // this same popup and so store a new callback through Begin. Clearing it afterwards would lose
    // that one, and hiding afterwards would close the new announcement.
    std::exchange(onHide, {})();
}

void ShowRewardReceiveQueueManager::AddToQueue(const Ref<ItemInfo>& item) {
    queue.push_back(item);
    // While an announcement is up the flag stays true and the item only waits; its turn comes when
    // Next runs as the callback.
    if (!isStartQueue) Next();
}

void ShowRewardReceiveQueueManager::Next() {
    // With A and B added in a row, A is shown and B waits; hiding A shows B, and hiding B finds
    // the queue empty and lowers the flag, so that a later item starts it again.
    isStartQueue = !queue.empty();
    if (!isStartQueue) return;
    auto item = queue.front();
    queue.pop_front();
    SignalManager::Get<ShowRewardReceivePopupSignal>()->Dispatch(item, {this, &ShowRewardReceiveQueueManager::Next});
}

namespace {

class ShowRewardReceivePopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<ItemInfo> item;
    Inject<Callback<>> onHide;
    void Execute() override {
        GetInstance<RewardReceivePopup>(RewardReceivePopup::assetPath, PopupCamera::UI_4)
            ->Show(item.Get(), onHide.Get());
    }
};

class ShowNotifyUnlockNewFeatureCmd : public ui_services::BaseShowPopupCmd {
    Inject<ShowNotifyUnlockNewFeatureParameter> parameter;
    void Execute() override {
        GetInstance<RewardReceivePopup>(RewardReceivePopup::assetPath, PopupCamera::UI_3)
            ->NotifyUnlockBloodyTower(parameter);
    }
};

void AnnounceFrom(std::size_t index, const ItemList& items, const Callback<>& onFinish) {
    // Items 0, 1 and 2 of three are shown in turn, and index 3 ends the chain. An empty list
    // finishes at once, without a popup. The lambda copies the list and the callback, since it
    // runs long after this call has returned.
    if (index == items.size()) return onFinish();
    SignalManager::Get<ShowRewardReceivePopupSignal>()->Dispatch(items[index],
                                                                 [=] { AnnounceFrom(index + 1, items, onFinish); });
}

class ShowMultiRewardReceivePopupCmd : public Command {
    Inject<ItemList> items;
    Inject<Callback<>> onFinish;
    void Execute() override { AnnounceFrom(0, items.Get(), onFinish.Get()); }
};

}

static void BindRewardPopups(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ShowRewardReceivePopupSignal>().To<ShowRewardReceivePopupCmd>();
    commands.Bind<ShowMultiRewardReceivePopupSignal>().To<ShowMultiRewardReceivePopupCmd>();
    commands.Bind<ShowNotifyUnlockNewFeatureSignal>().To<ShowNotifyUnlockNewFeatureCmd>();
}
static const app::Feature feature("reward popups", BindRewardPopups);

}
