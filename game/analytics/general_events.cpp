/*
 * Reports the game's start, a newly set name and loading times, and sets up reporting for a hero.
 * Simple events go straight to Metric::Send; loading ones are handed over as a TimedEvent with a
 * start time and the setter for the seconds. Of the two commands, one tells of a fresh account's
 * level and nodes and hooks up the currencies, the other reports the start and begins two loading
 * tracks.
 */
#include "game/analytics/general_events.h"
#include "engine/core/time.h"
#include "game/analytics/currency_events.h"
#include "game/analytics/hero_events.h"
#include "game/player_data/user_data_utils.h"

namespace services {

void SendGeneralInitData(const Version& version) {
    Metric::Send(MetricName::GeneralInitData, [&] { return CustomEventData().AddVersion(version.Value()); });
}

void SendStartGameMetric(const GeneralData& generalData, StartGameSources source, config::CharacterName characterName) {
    // Common has already set heroName; AddHeroName replaces the value at its place.
    Metric::Send(MetricName::GeneralStartGame,
                 [&] { return generalData.Common().AddSource(ToText(source)).AddHeroName(ToText(characterName)); });
}

void SendGeneralSetCharacterName(const GeneralData& generalData, const std::string& name) {
    Metric::Send(MetricName::GeneralSetCharacterName, [&] { return generalData.Common().Add("name", name); });
}

static void StartLoading(MetricName name, const BaseData& hero, TimedEvent::AddSeconds addSeconds, float currentTime) {
    // The lambda copies the hero, so it doesn't depend on the caller's object.
    Metric::Get()->StartTrack(Make<TimedEvent>(
                                  name, [hero] { return hero.Common(); }, addSeconds),
                              currentTime);
}

void StartTrackEnterMainScene(const BaseData& generalData, float currentTime) {
    StartLoading(MetricName::GeneralEnterMainScene, generalData, &CustomEventData::AddEnterMainSceneLoadingTime,
                 currentTime);
}
void StartTrackEnterWorldMap(const BaseData& generalData, float currentTime) {
    StartLoading(MetricName::GeneralEnterWorldMap, generalData, &CustomEventData::AddEnterWorldMapLoadingTime,
                 currentTime);
}
void StartTrackEnterDungeonMode(const BaseData& generalData, float currentTime) {
    StartLoading(MetricName::GeneralEnterDungeonMode, generalData, &CustomEventData::AddEnterDungeonModeLoadingTime,
                 currentTime);
}

void InitMetricCommand::Execute() {
    auto hero = player_data::CurrentHero();
    if (isUserDataJustInited) {
        const int start = player_data::UserDataUtils::GetNodeStart();
        SendPlayerProgressionLevelUp({hero, start});
        // The start node is included: a start of 2 sends nodes 0, 1 and 2.
        for (int node = 0; node <= start; ++node) SendPlayerProgressionUnlockDungeonNode({hero, node});
    }
    // Wanted for old accounts too, so it stands outside the condition. Run the command once per
    // hero, or each change is told twice.
    ReportCurrenciesOf(*hero);
}

void OnGameStartMetricCommand::Execute() {
    const BaseData hero;
    Metric::Try([&] { SendStartGameMetric(hero, StartGameSources::Icon, hero.CharacterName()); });
    Metric::Try([&] { StartTrackEnterMainScene(hero, Time::Now()); });
    Metric::Try([&] { StartTrackEnterWorldMap(hero, Time::Now()); });
}

}
