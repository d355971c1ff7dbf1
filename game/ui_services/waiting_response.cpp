/*
 * Keeps the player waiting behind a popup while registered requests are unanswered. OnSendRequest
 * queues the id and dispatches a signal, whose command shows the popup; OnServerResponse takes the
 * id out and tells the popup once the queue is empty. The popup counts two times frame by frame:
 * the delay before its effect appears, and how long the effect has been seen.
 */
#include "game/ui_services/waiting_response.h"
#include "engine/core/time.h"
#include "engine/render/afterimage.h"
#include "game/app/feature.h"

namespace ui_services {

static Registered<WaitingResponsePopup> waitingResponsePopup;
static constexpr const char* loadingFx = "Effects/Screen/LoadingFx";

WaitResponseManager::WaitResponseManager() {
    AddCmdID(GIFT_CODE, {false, 0.2f});
    AddCmdID(LOAD_CLOUD_DATA, {true, 0.02f});
    AddCmdID(ARENA_API, {false, 0.02f});
}
void WaitResponseManager::AddCmdID(const std::string& id, WaitResponseParameter parameter) {
    extensionResponseSignals[id] = parameter;
}

static Ref<WaitingResponsePopup> Shown() {
    auto popups = app::Service::Get<PopupManager>();
    auto popup = popups ? popups->Cached<WaitingResponsePopup>() : nullptr;
    return popup && popup->gameObject->Active() ? popup : nullptr;
}

void WaitResponseManager::OnSendRequest(const std::string& id) {
    if (!Shown()) queue.clear();  // a change of scene has ended those waits
    auto kind = extensionResponseSignals.find(id);
    // An id stands in the queue at most once, and asking again doesn't restart the popup's times.
    // Ids that were never added are passed over.
    if (kind == extensionResponseSignals.end() || std::find(queue.begin(), queue.end(), id) != queue.end()) return;
    queue.push_back(id);
    show->Dispatch(kind->second.instance, kind->second.minTimeToShow);
}

void WaitResponseManager::OnServerResponse(const std::string& id) {
    if (!extensionResponseSignals.contains(id)) return;
    std::erase(queue, id);
    if (auto popup = queue.empty() ? Shown() : nullptr) popup->OnReceiveResponse();
}

void WaitingResponsePopup::OnCreate() {
    BasePopup::OnCreate();
    Utils::InstantiateUIFx(loadingFx, fxContainer, 3, true);
}

void WaitingResponsePopup::Show(bool instance, float least) {
    minTimeToShow = least;
    // With instance the first frame already brings the effect; otherwise 0.5 seconds pass first.
    // An answer within them closes the popup without any effect.
    time = instance ? 0 : DELAY_TO_SHOW;
    time2 = 0;
    severResponse = isShowFx = enoughTimeShow = false;
    container->gameObject->SetActive(false);
    SetActive(true);
}

void WaitingResponsePopup::OnFrame() {
    if (!severResponse && !isShowFx) {
        time -= Time::Delta();
        if (time <= 0) {
            container->gameObject->SetActive(true);
            isShowFx = true;
        }
    }
    if (isShowFx && !enoughTimeShow) {
        time2 += Time::Delta();
        if (time2 >= minTimeToShow) {
            enoughTimeShow = true;
            CheckHide();
        }
    }
}

// An answer that comes before the effect is seen, or after it was seen long enough, ends the waiting.
void WaitingResponsePopup::CheckHide() {
    // Called on the answer and again when the least time is over; the later of the two hides. With
    // a least time of 0.2, an answer 0.05 seconds after the effect appeared waits for another
    // 0.15.
    if (isShowFx && !(severResponse && enoughTimeShow)) return;
    if (isShowFx) Afterimage::Hold(0.05f);  // the screen that was waited for comes a few pictures later
    container->gameObject->SetActive(false);
    Hide();
}

class ShowWaitingResponsePopupCmd : public BaseShowPopupCmd {
    Inject<bool> instance;
    Inject<float> minTimeToShow;
    void Execute() override {
        GetInstance<WaitingResponsePopup>("GUIPrefabsLocal/Popups/WaitingResponsePopup", PopupCamera::UI_4)
            ->Show(instance, minTimeToShow);
    }
};

static void BindWaitingResponse(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ShowWaitingResponsePopupSignal>().To<ShowWaitingResponsePopupCmd>();
}
static const app::Feature feature("waiting", BindWaitingResponse);

}
