/*
 * Fills the community popup and starts the deeds it offers. A button calls FacebookSocial, and the
 * box does not wait for that call's result: its mediator listens for the matching success signal
 * and then runs UpdateData. UpdateData reads the reward from FacebookRewardConfig and what was
 * already paid from PaidDeeds(), so the boxes keep no copy of either. Showing the popup runs the
 * same four updates, which also picks up changes made while it was closed.
 */
#include "game/outside/social/community_popup.h"
#include "engine/scene/mediator_of.h"
#include "engine/ui/touch.h"
#include "game/app/feature.h"
#include "game/app/time_utils.h"
#include "game/items/display/item_icons.h"
#include "game/records/social_data.h"
#include "game/ui_services/common_popups.h"

namespace services {

using player_data::ItemInfo;
using ui_services::LocalizationText;
using ui_services::Utils::NumberQuantityFormat;

static constexpr int iconSize = 54, shareIconSize = 40;

static Ref<FacebookRewardConfig> Rewards() { return config::GetConfig<FacebookRewardConfig>(); }

// ---- The boxes

void SocialRewardBox::ShowReward(const Ref<ItemInfo>& reward, bool isReceived) {
    // The icon is chosen first, since the resizing below works on the sprite that now holds it.
    items::Utils::GetIconResources(reward->type, sp_icon, reward->value);
    items::Utils::ResizeIconResources(reward->type, iconSize, sp_icon);
    lb_quantiy->text = "[b]" + NumberQuantityFormat(reward->value);
    // The mark and the reward table exclude each other: exactly one of them is switched on.
    wg_received->SetActive(isReceived);
    table->SetActive(!isReceived);
}

void FacebookLikeContainer::OnCreate() {
    OnClick(btn_like).Add([] { FacebookSocial::InitSocial()->Like({}, {}); });
}
void FacebookLikeContainer::UpdateData() {
    ShowReward(Rewards()->GetFacebookLikeRewardInfo()->GetItemInfo(), PaidDeeds()->hasLike);
}

// A text containing "Cancel" is taken as the player's own choice and shows nothing. The search
// minds upper and lower case, so "cancel" would be shown.
static void TellFailure(std::string text) {
    if (text.find("Cancel") == text.npos) ui_services::ShowTooltip(text);
}
void FacebookLoginContainer::OnCreate() {
    OnClick(btn_login).Add([] { FacebookSocial::InitSocial()->JoinGroup({}, &TellFailure); });
}
void FacebookLoginContainer::UpdateData() {
    ShowReward(Rewards()->GetFacebookJoinUsRewardInfo()->GetItemInfo(), PaidDeeds()->hasJoinGroup);
}

void FacebookInviteContainer::OnCreate() {
    OnClick(btn_invite).Add([] { FacebookSocial::InitSocial()->Invite({}, {}); });
}
void FacebookInviteContainer::UpdateData() {
    const auto& row = *Rewards()->GetFacebookInviteRewardInfo();
    const auto reward = row.GetItemInfo();
    // The box counts as received only when the invited friends reach the limit; until then it
    // shows the reward for one friend.
    ShowReward(reward, int(PaidDeeds()->facebookIdInvited.size()) >= row.maxInvite);
    items::Utils::GetIconResources(reward->type, sp_maxicon, reward->value);
    // With a value of 10 and a limit of 50 the text names 500, the sum over all invitations.
    lb_desc->text = LocalizationText::Format("FB_INVITE_MAX_FORMAT", NumberQuantityFormat(row.value * row.maxInvite));
}

void FacebookShareContainer::OnCreate() {
    // The rows are collected once, and UpdateData matches them to the sorted rewards by position,
    // so their order below this object decides which reward each one shows.
    rewardRows = gameObject->AllBelow<FacebookShareRewardRow>();
    OnClick(btn_share).Add([] { FacebookSocial::InitSocial()->Share({}, {}); });
}
void FacebookShareContainer::UpdateData() {
    const auto& shares = Rewards()->GetListFacebookShareRewardInfos();
    // The shorter list sets the count: surplus rows keep their old content, and surplus rewards
    // are not shown.
    const std::size_t count = std::min(rewardRows.size(), shares.size());
    for (std::size_t i = 0; i < count; ++i) {
        const bool isLast = i + 1 == count;
        // A row reaches up to the share before the next reward begins. Rewards from shares 1, 2
        // and 5 on three rows give 1 to 1, 2 to 4 and 5 to 5. Testing isLast first also keeps
        // shares[i + 1] inside the list.
        const int upper = isLast ? shares[i].times : shares[i + 1].times - 1;
        rewardRows[i]->Show(shares[i].times, upper, PaidDeeds()->todayShareCount, shares[i].GetItemInfo());
    }
}

void FacebookShareRewardRow::Show(int lower, int upper, int current, const Ref<ItemInfo>& reward) {
    items::Utils::GetIconResources(reward->type, sp_icon, reward->value);
    items::Utils::ResizeBaseOn(sp_icon, Aspect::HeightLeads, shareIconSize);
    lb_quantity->text = "[b]" + NumberQuantityFormat(reward->value);
    lb_title->text = GetLbTitle(lower, upper);
    // The mark appears once the last share of the row is made: a row for 2 to 4 is still open at 3
    // and done at 4.
    wg_received->SetActive(current >= upper);
}

std::string FacebookShareRewardRow::GetLbTitle(int lower, int upper) {
    auto ordinal = [](int number) { return ToText(number) + app::TimeUtils::Day(number); };
    if (lower + 1 >= upper) return LocalizationText::Format("SOCIAL_SHARE_ONE", ordinal(lower));
    // When a row of number MAX follows, UpdateData passes MAX - 1 as the upper end, and the title
    // then says "from this one on" instead of naming that number.
    if (upper == FacebookShareRewardInfo::MAX - 1) return LocalizationText::Format("SOCIAL_SHARE_OVER", ordinal(lower));
    // Only the upper number goes through ordinal; the lower one is passed plain.
    return LocalizationText::Format("SOCIAL_SHARE_RANGE", lower, ordinal(upper));
}

// ---- The popup

void FacebookCommunityPopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_close).Add(this, &FacebookCommunityPopup::Hide);
}

// The share box needs the rows found in its OnCreate; before that its count is 0 and UpdateData
// would fill nothing.
void FacebookCommunityPopup::Show() {
    SetActive(true);
    FacebookLikeContainer->UpdateData();
    FacebookInviteContainer->UpdateData();
    FacebookShareContainer->UpdateData();
    FacebookLoginContainer->UpdateData();
}

// A box shows its reward anew once that was paid.
template <class Container, class Paid>
class SocialBoxMediator : public MediatorOf<Container> {
    RECORD(SocialBoxMediator, Mediator)
    void OnRegister() override { this->template Listen<Paid>(&Container::UpdateData); }
};
using FacebookLikeContainerMediator = SocialBoxMediator<FacebookLikeContainer, OnLikedFacebookSuccessSignal>;
using FacebookInviteContainerMediator = SocialBoxMediator<FacebookInviteContainer, OnInviteFacebookSuccessSignal>;
using FacebookLoginContainerMediator = SocialBoxMediator<FacebookLoginContainer, OnJoinFacebookSuccessSignal>;
using FacebookShareContainerMediator = SocialBoxMediator<FacebookShareContainer, OnShareFacebookSuccessSignal>;

// Pairs each box with the mediator for its own success signal. Without its pair, a box would keep
// its old look after a payment until the popup is shown again.
static void BindCommunity(Context& context) {
    auto& mediators = *context.mediationBinder;
    mediators.Bind<FacebookLikeContainer>().To<FacebookLikeContainerMediator>();
    mediators.Bind<FacebookInviteContainer>().To<FacebookInviteContainerMediator>();
    mediators.Bind<FacebookLoginContainer>().To<FacebookLoginContainerMediator>();
    mediators.Bind<FacebookShareContainer>().To<FacebookShareContainerMediator>();
}
static const app::Feature feature("community", BindCommunity);

static const Registered<FacebookLikeContainer, FacebookInviteContainer, FacebookLoginContainer, FacebookShareContainer,
                        FacebookShareRewardRow, FacebookCommunityPopup>
    registered;

}
