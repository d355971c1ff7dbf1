#pragma once
#include "engine/core/signal.h"
#include "game/records/arena_data.h"

namespace battle {
class Entity;
}
namespace player_data {
class MainCharacterData;
}

namespace online {
using player_data::MainCharacterData;

class ArenaModeParameter;
class ArenaResultData;
class SelectArenaRuneParameter;

// ---- The application's

// An opponent was found; the duel is paid for and begins.
struct EnterDuelArenaParameter {
    Ref<MainCharacterData> OpponentData;
    ArenaTier Tier = ArenaTier::BRONZE;
    ArenaDivision Division = ArenaDivision::FIVE;
    int rank = 0;  // among the champions
    std::string OpponentId, duelId;
};
class EnterDuelArenaSignal : public Signal<EnterDuelArenaParameter> {};

class ArenaLesson : public Object {
public:
    bool isInTutorialArena = false;  // the next duel is the lesson's
};

class OnSpawnLeftArenaCharacterSignal : public Signal<Ref<MainCharacterData>, Ref<battle::Entity>> {};
class OnSpawnRightArenaCharacterSignal : public Signal<Ref<MainCharacterData>, Ref<battle::Entity>> {};

// ---- The run's, from its opening to its end

class InitArenaInterfaceSignal : public Signal<> {};

struct ShowArenaOpponentInfoPopupParameter {
    std::string UserName;
    int Level = 0;
    int Power = 0;
    ArenaTier Tier = ArenaTier::BRONZE;
    ArenaDivision Division = ArenaDivision::FIVE;
    int Mmr = 0;  // his rank among the champions
};
class ShowArenaOpponentInfoPopupSignal : public Signal<ShowArenaOpponentInfoPopupParameter> {};
class HideArenaOpponentInfoPopupSignal : public Signal<> {};

class SelectArenaRuneSignal : public Signal<Ref<SelectArenaRuneParameter>> {};  // both fighters get theirs
class OnArenaStartBattleSignal : public Signal<> {};

class OnWinArenaSignal : public Signal<Ref<ArenaModeParameter>> {};
class OnLoseArenaSignal : public Signal<Ref<ArenaModeParameter>> {};
class OnWinArenaInReplayModeSignal : public Signal<Ref<ArenaModeParameter>> {};
class OnLoseArenaInReplayModeSignal : public Signal<Ref<ArenaModeParameter>> {};
class PlayArenaWinEffectSignal : public Signal<Callback<>> {};  // what follows it
class ShowDuelArenaWinPopupSignal : public Signal<Ref<ArenaResultData>> {};
class ShowArenaLosePopupSignal : public Signal<Ref<ArenaResultData>> {};

}
