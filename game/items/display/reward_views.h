#pragma once
#include "engine/scene/context.h"
#include "game/records/item_info.h"
#include "game/ui_services/utils.h"

namespace player_data {
class UserData;
}

// Rewards and goods, as cards that other screens place in their own layouts.
namespace items {
using player_data::ItemInfo;
using player_data::ItemType;

// Any kind, with name and amount (GUIPrefabs/SimpleRewardView).
class SimpleRewardView : public View {
    RECORD(SimpleRewardView, View)
    FIELD(Ref<Sprite>, sp_rarity);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_name);
    // A template may lack these:
    FIELD(Ref<Label>, lb_quantity);
    FIELD(Ref<Label>, lb_tier);
    FIELD(std::vector<Ref<Sprite>>, skillIcon);
    FIELD(Ref<GameObject>, wg_tier);

    Ref<player_data::ItemInfo> ItemInfo;

    void Show(const Ref<player_data::ItemInfo>& item);
    void Hide() { gameObject->SetActive(false); }
};

// Souls or a piece of equipment (GUIPrefabs/RewardItemView).
class RewardItemView : public View {
    RECORD(RewardItemView, View)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_leftTop);
    FIELD(Ref<Label>, lb_rightTop);
    FIELD(Ref<Label>, lb_tier);
    FIELD(Ref<Label>, lb_quantity);
    FIELD(Ref<Sprite>, sp_rarity);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<GameObject>, wg_tier);
    FIELD(Ref<GameObject>, icon_lock);

    void Show(const Ref<ItemInfo>& item);
    void Hide() { gameObject->SetActive(false); }

private:
    void ShowSoul(int amount);
    void ShowEquipment(const Ref<EquipmentConfigId>& equipment);
};

// What is still to be claimed, ticked once it is (GUIPrefabs/RewardReceivedView).
class RewardReceiveView : public View {
    RECORD(RewardReceiveView, View)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_leftTop);
    FIELD(Ref<Label>, lb_rightTop);
    FIELD(Ref<Label>, lb_tier);
    FIELD(Ref<Sprite>, sp_rarity);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<GameObject>, wg_tier);
    FIELD(Ref<GameObject>, bg2);
    FIELD(Ref<GameObject>, wgTick);
    FIELD(bool, disableBgAndQuality) = false;

    void EnableBg2();  // in place of background and frame
    void Show(const Ref<ItemInfo>& item);
    void EnableBgAndQuality(bool on);
    void EnableWgTick(bool on);
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;

private:
    Ref<Sprite> sp_bg;
};

namespace Utils {
using namespace ui_services::Utils;

struct RewardCard {
    Ref<Sprite> icon, frame;
    Ref<Label> name;
    Ref<Label> quantity, tier;  // may be none, as all that follows
    Ref<GameObject> tierBadge;
    std::vector<Ref<Sprite>> skillIcons;
};
void ShowReward(const Ref<ItemInfo>& item, const RewardCard& card);
Ref<SimpleRewardView> InstantiateRewardView(const Ref<GameObject>& parent);
Ref<RewardReceiveView> InstantiateRewardReceiveView(const Ref<GameObject>& parent);
Ref<ItemInfo> ParseItemInfo2(ItemType type, int value, int quantity);
Ref<ItemInfo> ParseItemInfo2(std::string_view type, int value, int quantity);  // an unknown kind is logged: Invalid

}

// The cell of something just received, with a line that tells of it.
struct InterfaceUtils {
    struct DisplayItemElements {
        Ref<Label> lbDesc, lbTier, lbRarity, lbEnhance;  // only the tier's must be there
        Ref<Sprite> spIcon, spRarity, spBackground;
        Ref<GameObject> wgTier;
    };
    struct DisplayItemParameters {
        Callback<> callback;  // once the cell is filled
        bool autoResize = false;
        int iconSize = -1;  // below 1: as high as the kind asks
    };
    static void ShowReceivedItem(const Ref<ItemInfo>& item, const DisplayItemElements& elements,
                                 const DisplayItemParameters& parameters);
};

// An account at a glance: its selected hero, and the levels of all others (GUIPrefabs/UserDataPreview).
class UserDataPreview : public View {
    RECORD(UserDataPreview, View)
    FIELD(Ref<Label>, lb_lv);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_soul);
    FIELD(Ref<Label>, lb_crystal);
    FIELD(Ref<Label>, lb_others);
    FIELD(Ref<Label>, lb_lastPlayed);
    FIELD(Ref<Label>, lb_timePlayed);  // by all heroes: of two copies that have parted, the higher one knows more
    FIELD(Ref<Sprite>, sp_avatar);

    void Show(const Ref<player_data::UserData>& account);
    void Hide() { gameObject->SetActive(false); }
};

}
