#pragma once
#include "engine/ui/web_view.h"

// A page of other games, each of which earns a reward once it has been installed from there. The page lies on a web
// host, which also lists the games; what was claimed is kept on this device.
namespace crosspromotion {
using namespace engine;

ENUM(Error, NoInternet = 0, LoadConfig)
ENUM(Interact, InstallApp = 0, ClaimReward)

class CrossPromotionItemConfig : public Object {
    RECORD(CrossPromotionItemConfig)
    FIELD(int, id) = 0;
    FIELD(std::string, name);
    FIELD(std::string, desctiption);
    FIELD(std::string, icon);
    FIELD(int, reward) = 0;
    FIELD(std::string, rewardType);
    FIELD(int, require) = 0;
    FIELD(std::string, androidLink);  // to the store; its value "id" is the game's package
    FIELD(std::string, iosLink);
    FIELD(bool, enable) = false;
    const std::string& GetLink() const { return androidLink; }
};

class CrossPromotionConfig : public Object {
    RECORD(CrossPromotionConfig)
    FIELD(OrderedMap<Ref<CrossPromotionItemConfig>>, items);
    Ref<CrossPromotionItemConfig> GetCrossPromotionItemConfig(int id) const;  // or none
    std::string GetAppId(int id) const;                                       // its link, or "invalid"
};

struct CrossPromotionItemData {
    RECORD(CrossPromotionItemData)
    FIELD(int, id) = 0;
    FIELD(bool, isClaimed) = false;
    FIELD(bool, isComplete) = false;  // it was installed from the page
    FIELD(bool, isValid) = true;      // it was not there before
};

class CrossPromotionData : public Object {
    RECORD(CrossPromotionData)
    FIELD(std::vector<CrossPromotionItemData>, items);
    CrossPromotionItemData& GetItem(int id);  // made when there is none
};

class CrossPromotion {
public:
    static inline CallbackList<Error, std::string> errorAction;
    static inline CallbackList<std::string, int> rewardAction;  // "Soul" or "Crystal", and how much
    static inline CallbackList<> onOpen, onClose;
    static inline CallbackList<Interact, Ref<CrossPromotionItemConfig>> interact;  // none: the list lacks the game

    static void Show(const std::string& domain);  // the host's address, with which all others begin
    static void OnReceivedMessage(const WebMessage& message);

private:
    static Routine LoadConfig(std::string domain);
    static void OpenWebview(const std::string& domain);
    static void CheckCrosspromotionStatus(CrossPromotionData& data, bool isInit);
    static Ref<CrossPromotionData> LoadUserData();
    static void Save();
    static void Close();
    static void ClaimReward(const WebMessage& message);
    static void OpenApp(const WebMessage& message);
    static Routine DelayOpenApp(Ref<CrossPromotionItemConfig> game);

    static inline Ref<WebView> _webView;
    static inline Ref<CrossPromotionConfig> crossPromotionConfig;
    static inline Ref<CrossPromotionData> data;
    static inline std::string host;
};

}
