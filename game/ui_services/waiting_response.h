#pragma once
#include "game/ui_services/popup.h"

namespace ui_services {

// How the player is kept waiting for an answer.
struct WaitResponseParameter {
    bool instance = false;       // the effect shows at once, else after a moment
    float minTimeToShow = 0.2f;  // the effect stays at least so long
};
class ShowWaitingResponsePopupSignal : public Signal<bool, float> {};

// Covers the interface while an answer of the backend is awaited: OnSendRequest(ARENA_API) before,
// OnServerResponse(ARENA_API) after.
class WaitResponseManager : public Object {
public:
    static constexpr const char* GIFT_CODE = "giftCode";
    static constexpr const char* LOAD_CLOUD_DATA = "loadCLoudData";
    static constexpr const char* ARENA_API = "arenaAPI";

    WaitResponseManager();
    void AddCmdID(const std::string& id, WaitResponseParameter parameter = {});
    void OnSendRequest(const std::string& id);     // other ids show nothing
    void OnServerResponse(const std::string& id);  // an answer or a failure
private:
    std::map<std::string, WaitResponseParameter> extensionResponseSignals;
    std::vector<std::string> queue;
    Inject<ShowWaitingResponsePopupSignal> show;
};

class WaitingResponsePopup : public BasePopup {
    RECORD(WaitingResponsePopup, BasePopup)
    static constexpr float DELAY_TO_SHOW = 0.5f;
    FIELD(Ref<Widget>, container);  // hidden until the effect shows
    FIELD(Ref<GameObject>, fxContainer);
    void Show(bool instance, float minTimeToShow);
    void OnReceiveResponse() {
        severResponse = true;
        CheckHide();
    }
    bool EnableBack() override { return false; }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void CheckHide();
    float time = 0, time2 = 0, minTimeToShow = 0.2f;
    bool isShowFx = false, enoughTimeShow = false, severResponse = false;
};

}
