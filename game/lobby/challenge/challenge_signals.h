#pragma once
#include "engine/core/signal.h"
#include "game/config/dungeons/challenge_config.h"

namespace dungeon {
class DungeonWinCinematicData;
class DungeonWinParameter;
}
namespace player_data {
class MainCharacterData;
}

// The way through a daily challenge.
namespace live {
using namespace engine;
using config::DailyChallengeConfig;

class ChallengeEndParameters;

// ---- Into it, from any scene

// Whether the hero may enter today, and his payment.
class CheckEnterDailyChallengeOfflineSignal : public Signal<Ref<DailyChallengeConfig::Dungeon>> {};

struct EnterDailyChallengeParameters {
    Ref<DailyChallengeConfig::Dungeon> dungeon;
    Ref<player_data::MainCharacterData> mainCharacterData;  // the hero who fights; he is never saved
    std::vector<int> roundIds;                              // a sample for each round
};
class EnterDailyChallengeSignal : public Signal<EnterDailyChallengeParameters> {};

// ---- Between two rounds

struct ChallengeSelectBuffPopupParameters {
    DailyChallengeConfig::Round round;
    std::vector<int> buffIds;
    Callback<int> onFinish;  // with the chosen one
};
class ShowChallengeSelectBuffPopupSignal : public Signal<ChallengeSelectBuffPopupParameters> {};

struct SelectChallengeBuffParameters {
    int buffId = 0;
};
class SelectChallengeBuffSignal : public Signal<SelectChallengeBuffParameters> {};

// ---- Its end, won or lost

class UpdateChallengeResultSignal : public Signal<Ref<ChallengeEndParameters>> {};
// These two belong to the run.
class ShowChallengeWinSignal : public Signal<Ref<dungeon::DungeonWinParameter>, Ref<dungeon::DungeonWinCinematicData>> {
};
class ShowChallengeWinPopupSignal : public Signal<Ref<ChallengeEndParameters>> {};

}
