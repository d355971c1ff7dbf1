/*
 * Shows a web page of promoted games and acts on the messages it sends back. Opening runs in
 * steps: the connection is checked, the list of games is fetched, the claims are read from the
 * device and compared with the installed packages, and only then is the page made, with the claims
 * in its address. The static members carry all this between the steps. The message handlers use
 * the list and the claims without checking them, so both must be loaded before a page can speak.
 */
#include "game/outside/cross_promotion.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/io/web.h"
#include "game/app/coroutiner.h"
#include "game/config/game_constants.h"
#include "game/doors/home_button.h"
#include "game/ui_services/utils.h"

namespace crosspromotion {

using app::VORNCoroutiner;

static std::string FilePath() { return files::Persistent() + "/crossPromotion.data"; }

// "market://details?id=com.example.game" has the value "com.example.game" by the name "id".
static std::string GetValueFromUrl(std::string_view address, std::string_view name) {
    const std::vector<std::string> pieces = Split(address, "?");
    // The first piece is what stands before the "?", so the search begins with the second.
    for (std::size_t i = 1; i < pieces.size(); ++i) {
        for (const std::string& part : Split(pieces[i], "&")) {
            const std::vector<std::string> halves = Split(part, "=");
            // Only a part with exactly one "=" counts; "id=a=b" falls into three and is passed
            // over.
            if (halves.size() == 2 && halves[0] == name) return halves[1];
        }
    }
    return {};
}

// "https://host:1234" of "https://host:1234/page?id=3"
static std::string_view HostOf(std::string_view address) {
    const std::size_t slashes = address.find("//");
    return address.substr(0, address.find_first_of("/?#", slashes == address.npos ? 0 : slashes + 2));
}

// ---- The games and what was claimed

Ref<CrossPromotionItemConfig> CrossPromotionConfig::GetCrossPromotionItemConfig(int id) const {
    // Compares the id inside each item, not the key it is listed under.
    for (auto& [key, item] : items) {
        if (item->id == id) return item;
    }
    return {};
}

std::string CrossPromotionConfig::GetAppId(int id) const {
    const auto item = GetCrossPromotionItemConfig(id);
    return item ? item->androidLink : "invalid";
}

// The reference points into a vector, so it holds only until another call adds an item.
CrossPromotionItemData& CrossPromotionData::GetItem(int id) {
    const auto found = std::ranges::find(items, id, &CrossPromotionItemData::id);
    if (found != items.end()) return *found;
    items.push_back({.id = id});
    return items.back();
}

// Runs in two ways. The first time on a device, games that are already installed lose isValid, so
// they can't become complete later. After that, an installed game that is still valid becomes
// complete. If game 7 was there from the start and game 8 came afterwards, only 8 is completed.
void CrossPromotion::CheckCrosspromotionStatus(CrossPromotionData& claims, bool isInit) {
    for (auto& [key, item] : crossPromotionConfig->items) {
        // The first look includes disabled games; otherwise one that is enabled later would pass
        // as newly installed.
        if (!item->enable && !isInit) continue;
        if (!ui_services::Utils::checkPackageAppIsPresent(GetValueFromUrl(item->androidLink, "id"))) continue;
        auto& claim = claims.GetItem(item->id);
        if (isInit) claim.isValid = false;
        else if (claim.isValid) claim.isComplete = true;
    }
}

Ref<CrossPromotionData> CrossPromotion::LoadUserData() {
    const std::string path = FilePath();
    if (!files::IsMissing(path)) {
        try {
            if (auto claims = json::To<Ref<CrossPromotionData>>(files::Unframe(files::Read(path)), path)) return claims;
        } catch (const std::exception& error) {
            // The unreadable file is moved away first, because the save below writes to the same
            // path.
            LogError("the claimed promotions are kept in {}: {}", files::MoveAside(path), error.what());
        }
    }
    // The member is set before saving, since Save writes the member and takes no argument.
    data = Make<CrossPromotionData>();
    CheckCrosspromotionStatus(*data, true);
    Save();
    return data;
}

void CrossPromotion::Save() { files::Write(FilePath(), files::Frame(json::From(data, false))); }

// ---- Opening the page

void CrossPromotion::Show(const std::string& domain) {
    auto goOn = [domain](bool isReached) {
        if (isReached) VORNCoroutiner::StartCoroutine(LoadConfig(domain));
        else errorAction(Error::NoInternet, "");
    };
    ui_services::Utils::CheckInternetConnection(goOn, domain);
}

static const lobby::HomeButton homeButton(
    {.place = "Side/OtherGames",
     .open = [] { CrossPromotion::Show(config::GetConfig<config::GameConfigConstant>()->config.crossPromotionUrl); },
     .feature = app::FeatureName::CrossPromotion});

// The address is taken by value, as the routine goes on after its caller's string may be gone.
Routine CrossPromotion::LoadConfig(std::string domain) {
    auto request = WebRequest::Get(domain + "/config/CrossPromotionConfig.txt");
    co_yield Until([request] { return request->Done(); });
    if (!request->Error().empty()) co_return errorAction(Error::LoadConfig, request->Error());
    try {
        // The list must be in place before the claims are loaded: without a claims file, loading
        // walks through the list to mark what is installed.
        crossPromotionConfig = json::To<Ref<CrossPromotionConfig>>(request->Text(), "the promoted games");
        data = LoadUserData();
        CheckCrosspromotionStatus(*data, false);
    } catch (const std::exception& error) {
        co_return errorAction(Error::LoadConfig, error.what());
    }
    OpenWebview(domain);
}

void CrossPromotion::OpenWebview(const std::string& domain) {
    // A second request that finishes while a page is open leaves that page as it is.
    if (_webView) return;
    host = domain;
    _webView = WebView::Create();
    // The handler is added before loading starts, so that no early message is missed.
    _webView->onMessage.Add(&CrossPromotion::OnReceivedMessage);
    _webView->Load(domain + "/?data=" + json::From(data, false));
    onOpen();
}

void CrossPromotion::Close() {
    if (_webView) _webView->gameObject->Destroy();
    // Letting go of the view is what allows the next page to open.
    _webView = {};
    onClose();
}

// ---- What the page says

void CrossPromotion::OnReceivedMessage(const WebMessage& message) {
    // The page may move on to another address, and a message can pay out, so only the host that
    // was opened is heeded. Scheme and port belong to the comparison.
    if (HostOf(message.page) != HostOf(host)) return Log("a message of {} is ignored", message.page);
    if (message.path == "close") Close();
    if (message.path == "reward") ClaimReward(message);
    if (message.path == "OpenApp") OpenApp(message);
}

static std::optional<int> NumberIn(const WebMessage& message, std::string_view name) {
    const std::string* text = message.arguments.Find(name);
    return text ? FindNumber<int>(*text) : std::nullopt;
}

// A game pays once.
void CrossPromotion::ClaimReward(const WebMessage& message) {
    const std::string* type = message.arguments.Find("type");
    const auto value = NumberIn(message, "value"), id = NumberIn(message, "id");
    // The tests run from left to right, so an incomplete message never marks a game as claimed.
    // The exchange sets the mark and tells the former one in a single step: the first message for
    // game 3 gets false and goes on, the second gets true and ends here.
    if (!type || !value || !id || std::exchange(data->GetItem(*id).isClaimed, true)) return;
    // Saved before the reward is given; if the game ended in between, the other order could pay
    // twice.
    Save();
    rewardAction(*type, *value);
    interact(Interact::ClaimReward, crossPromotionConfig->GetCrossPromotionItemConfig(*id));
}

void CrossPromotion::OpenApp(const WebMessage& message) {
    Close();
    const auto id = NumberIn(message, "id");
    if (!id) return errorAction(Error::LoadConfig, "the page names no game");
    VORNCoroutiner::StartCoroutine(DelayOpenApp(crossPromotionConfig->GetCrossPromotionItemConfig(*id)));
}

Routine CrossPromotion::DelayOpenApp(Ref<CrossPromotionItemConfig> game) {
    co_yield NextFrame{};
    co_yield NextFrame{};
    // A game that the list lacks is still told, as none, but opens no store.
    interact(Interact::InstallApp, game);
    if (game) device::Open(game->androidLink);
}

}
