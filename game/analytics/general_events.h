#pragma once
#include "engine/core/signal.h"
#include "game/analytics/base_data.h"
#include "game/analytics/metric.h"

// The start of play and the first steps through the screens.
namespace services {

ENUM(StartGameSources, Icon = 0, Notification)

void SendGeneralInitData(const Version& version);  // a new account was made
void SendStartGameMetric(const GeneralData& generalData, StartGameSources source, config::CharacterName characterName);
void SendGeneralSetCharacterName(const GeneralData& generalData, const std::string& name);

// Loading times. The screen ends one with Metric::Get()->Finish(MetricName::GeneralEnterMainScene, Time::Now()).
void StartTrackEnterMainScene(const BaseData& generalData, float currentTime);
void StartTrackEnterWorldMap(const BaseData& generalData, float currentTime);
void StartTrackEnterDungeonMode(const BaseData& generalData, float currentTime);

// Tells, of a new account, where its hero begins; then follows the current hero's soul and crystals.
constexpr const char* USER_DATA_JUST_INITED = "userDataJustInited";
class InitMetricCommand : public Command {
    Inject<bool> isUserDataJustInited{USER_DATA_JUST_INITED};
    void Execute() override;
};

class OnGameStartMetricCommand : public Command {
    void Execute() override;
};

}
