/*
 * Decides whether a full-screen ad may be shown, and shows it. A caller first calls Prepare, which
 * lets the requirements make ready, then Show, which asks them in turn and goes to the network
 * only if all agree; the result returns through the source to the caller. The player's country is
 * looked up in the background and kept in the account, where its requirement reads it. The factory
 * builds all this once the ad controller has its network.
 */
#include "game/shop/ads/interstitials.h"
#include "engine/core/guard.h"
#include "engine/core/document.h"
#include "engine/core/text.h"
#include "engine/io/web.h"
#include "engine/scene/assets.h"
#include "game/app/build_config.h"
#include "game/app/coroutiner.h"
#include "game/app/service.h"
#include "game/app/time_utils.h"
#include "game/app/battle_random.h"
#include "game/player_data/user_data_utils.h"
#include "game/shop/ads/ad_controller.h"

namespace shop {

using app::TimeUtils;
using player_data::UserData;
using player_data::UserDataUtils;

// ---- The network

MediationInterstitialSource::MediationInterstitialSource(const std::string& mediationAppKey, Ref<AdNetwork> adNetwork)
    : network(std::move(adNetwork)) {
    network->InitInterstitial(mediationAppKey);
    auto& events = network->interstitial;
    events.onReady.Add([] { Log("InterstitialAdReadyEvent"); });
    events.onLoadFailed.Add(
        [](AdNetwork::Failure failure) { Log("InterstitialAdLoadFailedEvent, error: {}", failure.description); });
    events.onShowSucceeded.Add([] { Log("InterstitialAdShowSucceededEvent"); });
    events.onClicked.Add([] { Log("InterstitialAdClickedEvent"); });
    events.onOpened.Add([] { Log("InterstitialAdOpenedEvent"); });
    // These two listeners are bound to this source and carry the result; the others only log.
    events.onShowFailed.Add(this, &MediationInterstitialSource::OnShowFailed);
    events.onClosed.Add(this, &MediationInterstitialSource::OnClosed);
}

// Unbinds exactly the listeners that refer to this source, so the network no longer calls it.
// Other listeners of the same events stay.
void MediationInterstitialSource::Leave() {
    network->interstitial.onShowFailed.Remove(this, &MediationInterstitialSource::OnShowFailed);
    network->interstitial.onClosed.Remove(this, &MediationInterstitialSource::OnClosed);
}

void MediationInterstitialSource::OnShowFailed(AdNetwork::Failure failure) {
    Log("InterstitialAdShowFailedEvent, error: {}", failure.description);
    Answer(false);
}

// A closed ad counts as shown. The caller is answered first, then the next ad is requested to
// replace the one just used.
void MediationInterstitialSource::OnClosed() {
    Log("InterstitialAdClosedEvent");
    Answer(true);
    RequestNewAds();
}

// The callback is stored before either branch, since Answer and the network's later events rely on
// it.
void MediationInterstitialSource::Show(Callback<bool> answer) {
    callback = std::move(answer);
    if (IsReady()) network->ShowInterstitial();
    else Answer(false);
}

// ---- The decision

InterstitialAds::InterstitialAds(const std::string& mediationAppKey, Ref<AdNetwork> network)
    : mediationSource(Make<MediationInterstitialSource>(mediationAppKey, std::move(network))) {
    // Added in the constructor, so it is the first to be asked: with no ad loaded, the rest aren't
    // consulted.
    AddRequirement(Make<MediationReadyRequirement>(mediationSource));
}

// An empty reference is dropped here, so the loops can use each entry without a test.
void InterstitialAds::AddRequirement(const Ref<Requirement>& requirement) {
    if (requirement) requirements.push_back(requirement);
}

// Whatever must be settled once for an attempt, such as the roll of the rate, happens in Touch and
// not while the requirements are asked.
void InterstitialAds::Prepare() {
    for (auto& requirement : requirements) requirement->Touch();
    prepared = true;
}

// Stops at the first requirement that isn't met, so the log names one reason even if several
// apply.
bool InterstitialAds::IsAvailable() {
    for (auto& requirement : requirements) {
        if (requirement->IsMet()) continue;
        Log("InterstitialAds is unavailable because of reason: {}", requirement->Reason());
        return false;
    }
    return true;
}

void InterstitialAds::Show(Callback<bool> callback) {
    if (!prepared) {
        Log("InterstitialAds: Prepare() must be called before each time calling Show() to get requirements prepared");
        return callback(false);
    }
    if (!IsAvailable()) return callback(false);
    // Used up only here, when the ad goes to the network. After a refusal by a requirement the
    // preparation still stands, with the same roll.
    prepared = false;
    mediationSource->Show([this, callback](bool shown) { Shown(callback, shown); });
}

void InterstitialAds::Shown(const Callback<bool>& callback, bool shown) {
    for (auto& requirement : requirements) requirement->OnAdsShown();
    // The parameter is const, so a copy is made to be called.
    Callback<bool>{callback}(shown);
}

// ---- What is required

bool CooldownRequirement::IsMet() { return TimeUtils::CurrentTimeInSecond() - lastTimeShow > cooldownInSeconds; }
// Restarts the wait. With a cooldown of 60 and an ad at second 1000, second 1060 is still refused
// and 1061 passes, because the comparison is strict.
void CooldownRequirement::OnAdsShown() { lastTimeShow = TimeUtils::CurrentTimeInSecond(); }

// The result is kept in a member, so asking again doesn't roll again. A rate of 0 or less fails
// without drawing a random number.
void RateRequirement::Touch() { hit = rate > 0 && app::BattleRandom::RandomHit(rate); }

int UserLevelRequirement::Level() const { return UserDataUtils::GetCharacterLevel(*mcd); }
// Both ends belong to the range: with 5 and 20, levels 5 and 20 pass and 21 doesn't. The list
// needs two entries, the lower first.
bool UserLevelRequirement::IsMet() { return levelRange.at(0) <= Level() && Level() <= levelRange.at(1); }
std::string UserLevelRequirement::Reason() {
    return fmt::format("Character level is {} not in range of [{},{}]", Level(), levelRange.at(0), levelRange.at(1));
}

static void ReadCountry(const WebRequest& answer, InterstitialData& data) {
    if (!answer.Error().empty()) return Log("{}", answer.Error());
    Log("{}", answer.Text());
    // Both values are read into a local record first. If the answer can't be parsed or lacks a
    // value, an exception leaves the account's data as it was.
    Guard(LogLevel::Error, [&] {
        const auto found = Document::Parse(answer.Text());
        InterstitialData country;
        country.country = Trim(found.At("country").Text());
        country.countryCode = Trim(found.At("countryCode").Text());
        data = country;
    });
}

// The address and the account are taken by value because the routine lives on after the call that
// started it; references could dangle at the first wait.
static Routine LookUpCountry(std::string address, Ref<UserData> account) {
    auto request = WebRequest::Get(address);
    co_yield Until([request] { return request->Done(); });
    ReadCountry(*request, account->interstitialData);
}

// Asks again every 3 seconds until the account has a code. It doesn't wait for the answer itself,
// so a slow lookup may overlap the next one. An account that already has a code makes no request
// at all.
static Routine FindCountry(std::string address, Ref<UserData> account, CountryRequirement::Lists lists) {
    constexpr float betweenTries = 3;
    while (account->interstitialData.countryCode.empty()) {
        Log("Havent got countryCode, call API again");
        app::VORNCoroutiner::StartCoroutine(LookUpCountry(address, account));
        co_yield Seconds{betweenTries};
    }
    Log("Got countryCode, break the loop. IsMet: {}", ToText(lists.Allow(account->interstitialData.countryCode)));
}

CountryRequirement::CountryRequirement(Ref<UserData> ofAccount, Lists ofCodes)
    : account(std::move(ofAccount)), lists(std::move(ofCodes)) {
    const auto& service = Assets::Settings<app::BuildConfig>()->countryServiceAddress;
    // With no service set up, no lookup starts, and the requirement depends on a code already in
    // the account.
    if (service.empty()) return;
    app::VORNCoroutiner::StartCoroutine(
        FindCountry(Query(service + "/json", {{"fields", "country,countryCode"}}), account, lists));
}

// A white list, if there is one, decides alone and the black list is ignored. With white {AA} and
// black {BB}, AA passes while BB and CC don't; with white empty, CC passes too. An unknown country
// is refused under either list.
bool CountryRequirement::Lists::Allow(const std::string& code) const {
    if (code.empty()) return false;
    return white.empty() ? std::ranges::count(black, code) == 0 : std::ranges::count(white, code) > 0;
}

std::string CountryRequirement::Reason() {
    return fmt::format("Country requirement not met. Detected countryCode is: '{}'",
                       account->interstitialData.countryCode);
}

// ---- The set-up

void InterstitialAdsFactory::Produce() const {
    auto ads = Make<InterstitialAds>(mediationAppKey, network);
    InterstitialAds::SetInstance(ads);
    // Requested during the set-up, so that loading can begin well before the first Show.
    ads->RequestNewAds();
    // The order of these calls is the order of asking, after the network's own requirement:
    // cooldown, country, purchases, rate, level.
    ads->AddRequirement(Make<CooldownRequirement>(config.cooldown));
    ads->AddRequirement(Make<CountryRequirement>(
        userData, CountryRequirement::Lists{config.countryBlackList, config.countryWhiteList}));
    ads->AddRequirement(Make<IapRequirement>(userData));
    ads->AddRequirement(Make<RateRequirement>(float(config.rate)));
    // The level is that of the hero who is selected when the set-up runs, so one must exist by
    // then.
    ads->AddRequirement(Make<UserLevelRequirement>(config.levelRange, userData->GetCurrentCharacterData()));
}

void InitInterstitialAdsCommand::Execute() {
    auto controller = AdController::Instantiate();
    InterstitialAdsFactory{controller->mediationAppKey, controller->network,
                           config::GetConfig<config::InterstitialAdsConfig>()->config, app::Service::Get<UserData>()}
        .Produce();
}

}
