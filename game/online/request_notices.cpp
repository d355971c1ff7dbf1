/*
 * Turns failed requests into words for the player, and shows them as a popup, a tooltip or a
 * question. Where several reasons are possible, a full disk on this device is named before a
 * refusal by the server, and that before the bare status. A failure that may come from a changed
 * server first leads to a question, and a yes repeats the request.
 */
#include "game/online/request_notices.h"
#include "engine/io/backend.h"
#include "engine/io/known_server.h"
#include "game/app/signals.h"
#include "game/doors/tower_signals.h"
#include "game/online/backend/character_id.h"
#include "game/online/backend/open_claims.h"
#include "game/player_data/cloud/cloud_save.h"
#include "game/player_data/save_controller.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/waiting_response.h"

namespace online {

using namespace ui_services;
using app::Service;
using app::SignalManager;

void WaitForServer() { Service::Get<WaitResponseManager>()->OnSendRequest(WaitResponseManager::ARENA_API); }
void EndWaitForServer() { Service::Get<WaitResponseManager>()->OnServerResponse(WaitResponseManager::ARENA_API); }

void WarnOfListeners() {
    if (backend::WarnsOfListeners()) ShowTooltip(LocalizationText::GetString("SERVER_OVERHEARD"));
}

void ReturnToMap() {
    if (!lobby::isChallengeMapShown) SignalManager::Get<lobby::ShowChallengeMapPopupSignal>()->Dispatch();
}

// True means that a question is on screen and the outcome will come through one of the callbacks,
// so the caller must show nothing more. False means that nothing was asked and neither will run.
bool AskWhetherServerChanged(Callback<> ifSo, Callback<> ifNot) {
    // A no doesn't run `ifNot` at once: it is handed to the error popup, which comes in between.
    auto refuse = [=] {
        SignalManager::Get<ShowErrorPopupSignal>()->Dispatch(
            {LocalizationText::GetString("SERVER_NOT_CHANGED"), LocalizationText::BTN_OK, ifNot});
    };
    if (backend::WhyRefused() == backend::Refusal::Unproven) {
        auto believe = [=] {
            // The new belief is recorded before `ifSo`, as that repeats the request and would meet
            // the same refusal.
            backend::BelieveServer();
            ifSo();
        };
        AskYesOrNo(LocalizationText::GetString("SERVER_RENEWED"), believe, refuse);
        return true;
    }
    const std::string former = backend::FormerAddress();
    if (former.empty()) return false;
    auto believe = [=] {
        backend::BelieveMove(former);
        ifSo();
    };
    AskYesOrNo(LocalizationText::Format("SERVER_MOVED", WithoutWord(former)), believe, refuse);
    return true;
}

void ShowRequestError(StatusCode status, Callback<> askAgain, Callback<> afterwards) {
    // `askAgain` runs only after a yes to the question; the plain error popup leads only to
    // `afterwards`.
    if (status == StatusCode::ERROR && AskWhetherServerChanged(askAgain, afterwards)) return;
    SignalManager::Get<ShowErrorPopupSignal>()->Dispatch(
        {GetArenaErrorMessage(status), LocalizationText::BTN_OK, afterwards});
}
void ShowRequestTooltip(StatusCode status) { ShowTooltip(GetArenaErrorMessage(status)); }

std::string GetArenaErrorMessage(StatusCode status) { return RequestErrorText("ARENA_REQUEST_", status); }

// Also where it couldn't keep a hero who wants to join.
static bool IsServiceFailing(StatusCode status) {
    return status == StatusCode::ERROR || status == StatusCode::ERROR_INTERNAL ||
           status == StatusCode::ERROR_MAIN_CHARACTER_DATA_NOT_EXISTED;
}

// The service inside the game keeps its file on the same disk, of which only another try to save tells.
static bool IsOwnDiskFull() {
    auto& saves = Service::Get<player_data::SaveAndLoadDataController>();
    // With a service elsewhere this disk can't be the reason, so no save is tried. Otherwise the
    // check really saves, which makes it more than a cheap query.
    if (!saves || !backend::IsInside()) return false;
    return !saves->TrySaving();
}

static std::string TextOf(backend::Refusal refusal) {
    using enum backend::Refusal;
    // There is no default: a refusal without a case would run off the end of the function, so a
    // new one needs its text here.
    switch (refusal) {
        case Uninvited: return LocalizationText::GetString("ONLINE_UNINVITED");
        case Full: return LocalizationText::GetString("ONLINE_SERVER_FULL");
        case Unproven: return LocalizationText::GetString("ONLINE_SERVER_UNPROVEN");
        case OtherKey: return LocalizationText::Format("ONLINE_DEVICE_REFUSED", backend::RefusedKey());
    }
}

std::string RequestErrorText(const std::string& keysBegin, StatusCode status) {
    if (IsServiceFailing(status)) {
        if (IsOwnDiskFull()) return LocalizationText::GetString(claims::cannotSave);
        if (auto refusal = backend::WhyRefused()) return TextOf(*refusal);
    }
    std::string key = keysBegin + ToText(status);
    // A status without a text of its own borrows that of ERROR, but the number in brackets remains
    // its own.
    if (!app::Localization::HasTerm(key)) key = keysBegin + ToText(StatusCode::ERROR);  // no code of the service's
    return fmt::format("{} ({})", LocalizationText::GetString(key), int(status));
}

// The message is tried as a text key only after the known causes are ruled out. One without a text
// becomes "Unknown error".
std::string WordsFor(const std::string& message) {
    if (player_data::IsUnanswered(message) || backend::WhyRefused()) return GetArenaErrorMessage(StatusCode::ERROR);
    if (IsOwnDiskFull()) return LocalizationText::GetString(claims::cannotSave);
    if (IsOthersHero(message)) return GetArenaErrorMessage(StatusCode::ERROR_INVALID_OR_MISSING_PARAM);
    return LocalizationText::GetString(app::Localization::HasTerm(message) ? message : "Unknown error");
}

// With a full disk the result can't be kept, so the promise in `key` would be untrue.
std::string WordsForKept(std::string_view key) {
    return LocalizationText::GetString(IsOwnDiskFull() ? claims::cannotSave : key);
}

}
