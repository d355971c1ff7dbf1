/*
 * Describes the reward tables for deeds on the social network and gives typed access to them. The
 * row types share a reward type and a value, which GetItemInfo turns into an item that can be
 * given. Invitations add a limit and shares a starting number. FacebookRewardConfig holds the
 * tables as read, and OnMapValue derives from them the sorted list that both share getters use, so
 * these find nothing before it has run.
 */
#pragma once
#include "game/config/config_manager.h"
#include "game/records/item_info.h"

namespace services {
using namespace engine;

struct AbsFacebookRewardInfo {
    RECORD(AbsFacebookRewardInfo)
    FIELD(std::string, rewardType);
    FIELD(int, value) = 0;
    // A name that matches no item type becomes Invalid instead of failing here.
    player_data::ItemType GetItemType() const { return ToEnum(rewardType, player_data::ItemType::Invalid); }
    // Makes a new item at each call, so a caller may change its value, as the payment for several
    // invitations does, without touching the table.
    Ref<player_data::ItemInfo> GetItemInfo() const { return Make<player_data::ItemInfo>(GetItemType(), value, 1); }
};

struct FacebookLikeRewardInfo : AbsFacebookRewardInfo {
    RECORD(FacebookLikeRewardInfo, AbsFacebookRewardInfo)
};
struct FacebookJoinUsRewardInfo : AbsFacebookRewardInfo {
    RECORD(FacebookJoinUsRewardInfo, AbsFacebookRewardInfo)
};
struct FacebookLoginRewardInfo : AbsFacebookRewardInfo {
    RECORD(FacebookLoginRewardInfo, AbsFacebookRewardInfo)
};
struct FacebookInviteRewardInfo : AbsFacebookRewardInfo {  // for each friend
    RECORD(FacebookInviteRewardInfo, AbsFacebookRewardInfo)
    FIELD(int, maxInvite) = 0;
};
struct FacebookShareRewardInfo : AbsFacebookRewardInfo {  // from the share of this number on
    RECORD(FacebookShareRewardInfo, AbsFacebookRewardInfo)
    static constexpr int MAX = 9999999;  // a row of this number only says that the one before has no end
    FIELD(int, times) = 0;
};

// What the social network's deeds earn. Of all but the shares the first row counts.
class FacebookRewardConfig : public config::IConfig {
    RECORD(FacebookRewardConfig)
    FIELD(OrderedMap<FacebookLikeRewardInfo>, like);
    FIELD(OrderedMap<FacebookInviteRewardInfo>, invite);
    FIELD(OrderedMap<FacebookShareRewardInfo>, share);
    FIELD(OrderedMap<FacebookJoinUsRewardInfo>, joinUs);
    FIELD(OrderedMap<FacebookLoginRewardInfo>, login);
    void OnMapValue(std::string_view content) override;

    const FacebookLikeRewardInfo* GetFacebookLikeRewardInfo() const { return First(like); }
    const FacebookInviteRewardInfo* GetFacebookInviteRewardInfo() const { return First(invite); }
    const FacebookJoinUsRewardInfo* GetFacebookJoinUsRewardInfo() const { return First(joinUs); }
    const FacebookLoginRewardInfo* GetFacebookLoginRewardInfo() const { return First(login); }
    const std::vector<FacebookShareRewardInfo>& GetListFacebookShareRewardInfos() const { return shares; }  // by number
    const FacebookShareRewardInfo* GetShareRewardInfo(int shareCount) const;  // none beyond the last row

private:
    // An empty table gives null, so a caller either checks the result or depends on the table
    // having a row.
    template <class Row>
    static const Row* First(const OrderedMap<Row>& rows) {
        return rows.begin() == rows.end() ? nullptr : &rows.begin()->second;
    }
    // A copy of share in rising order of times, which the binary search in GetShareRewardInfo
    // requires. Pointers into it last until OnMapValue fills it again.
    std::vector<FacebookShareRewardInfo> shares;
};

}
