// The shops, and what brings a player back.
#include "game/live/event_utilities.h"
#include "game/player_data/current_hero.h"
#include "game/records/progress_data.h"
#include "tests/soak/player/first_time.h"

namespace soak {
namespace {

using app::FeatureName;
using player_data::CurrentHero;

// The node is a template argument because a Question is a plain function pointer and can't carry a
// captured number. HasCleared<5> is thus a function of its own that asks for node 5.
template <int node>
bool HasCleared() {
    return CurrentHero()->worldMapData->HasCleared(node);
}

const FirstTime store(FeatureName::Store, R"(
    tap Town/Shop
    until ShopPopup
    tap ShopPopup/Tabs/Stamina
    tap Staminas/List/Cells/Cell3
    tap ShopPurchaseConfirmPopup/Buttons/Right
    until VideoPanel)");

// The daily quests must not be on the board yet, so this has to be played before their feature
// opens.
const FirstTime login(FeatureName::DailyLogin, R"(
    tap Board/Quests
    gone Entries/DailyQuest
    tap Entries/DailyLogin
    until DailyLoginPopup
    tap Day1/Claim)");

const FirstTime campaign(FeatureName::SevenDaysCampaign, R"(
    tap Offers/Campaign
    until SevenDayCampaignPopup
    tap SevenDayCampaignPopup/Quests/Cells/Cell0)");

// The same holds one step later: the quests are open, while the achievements must still be missing
// from the board.
const FirstTime quests(FeatureName::Mission, R"(
    tap Board/Quests
    gone Entries/Achievement
    tap Entries/DailyQuest
    until DailyQuestPopup)");

// The list must have something to claim in its first cell, since the steps end with a reward.
const FirstTime achievements(FeatureName::Achivement, R"(
    tap Board/Quests
    tap Entries/Achievement
    until AchievementPopup
    tap AchievementPopup/List/Cells/Cell0/Claim
    until RewardReceivePopup)");

// The confirmation has to be open before Buttons/Right is tapped, for that path names no popup and
// would fit others.
const FirstTime cards(FeatureName::CardShop, R"(
    tap Town/Treasure
    until ShopTreasurePopup
    tap Tabs/Weapons
    tap Cell0/Buy
    until ShopPurchaseConfirmPopup
    tap Buttons/Right
    until DrawShopBoughtPopup)");

const FirstTime vendor(FeatureName::Vendor, R"(
    tap Town/Vendor
    until ShopVendorPopup
    tap Cell0
    until ShopPurchaseConfirmPopup
    tap Buttons/Right)");

// As on the quest board, the entry that opens later must still be missing, so this has to come
// before the event war.
const FirstTime eventLogin(FeatureName::EventLogin, R"(
    tap Board/Events
    gone Entries/EventWar
    tap Entries/EventLogin
    until EventLoginPopup
    tap EventLoginPopup/Days/Cells/Cell0/CanClaim
    until RewardReceivePopup)");

// The steps end once the popup is open; no battle is begun.
const FirstTime eventWar(FeatureName::EventWar, R"(
    tap Board/Events
    tap Entries/EventWar
    until EventWarPopup)");

const FirstTime eventShop(FeatureName::EventShop, R"(
    tap Town/Shop
    tap ShopPopup/Tabs/EventToken
    until ShopPopup/Tokens)");

// From Friday to Sunday.
const FirstTime doubleValue(
    "Double value", [] { return live::EventUtilities::DoublePackageValueEvent(); }, R"(
    tap Board/Events
    tap Entries/DoubleValue
    until BannerPopup)");

// Stars of the whole map are added up, so the ten may come from different dungeons.
bool HasStarsForChest() { return CurrentHero()->worldMapData->GetTotalStarCollected() >= 10; }

const FirstTime starChest("A star chest", HasStarsForChest, R"(
    tap Adventure
    until WorldmapPopup
    tap Chest1
    until RewardReceivePopup)");

// Afterwards he fights himself again.
const FirstTime autoPlay("Auto play", HasCleared<5>, R"(
    minimise 18000
    tap Adventure
    until WorldmapPopup
    tap QuickPlay
    until NodeInfoPopup
    tap AutoTicket/Select
    tap NodeInfoPopup/Enter
    until DungeonInterfaceView 20
    wait 30
    hero_mind on
    clear_way MainScenePopup
    tap Adventure
    until WorldmapPopup
    tap QuickPlay
    until NodeInfoPopup
    tap AutoTicket/Chosen)");

// Clearing the way after the short wait lets whatever the map brings up be answered before the
// difficulty is tapped.
const FirstTime nextRoad("The next road", HasCleared<49>, R"(
    tap Adventure
    until WorldmapPopup
    wait 1
    clear_way WorldmapPopup
    tap Difficulties/Hard
    tap Node1
    until NodeInfoPopup)");

// The input must be tapped before the code is typed, for the type command names no target.
const FirstTime giftCode("A gift code", HasCleared<3>, R"(
    tap Setting
    tap SettingPopup/Buttons/GiftCode
    tap GiftCodePopup/Input
    type LANTERN
    tap GiftCodePopup/Buttons/Right
    until RewardReceivePopup)");

// Each text goes to the field tapped just before it, so the pairs of tap and type have to stay
// together.
const FirstTime cloud("A save online", HasCleared<12>, R"(
    tap Setting
    tap SettingPopup/Buttons/Save
    tap LinkAccountPopup/Buttons/Right
    tap PlayerSignInPopup/Name
    type willow
    tap PlayerSignInPopup/Password
    type deep-river
    tap PlayerSignInPopup/Buttons/Left
    until TooltipPopup)");

}
}
