#pragma once
#include "game/battle/input/input_log.h"
#include "game/config/dungeons/arena_config.h"
#include "game/records/character_data.h"
#include "game/records/raid_data.h"

// What is kept of a duel: who met whom, how it went, and all that plays it again.
namespace online {
using player_data::MainCharacterData;

class ArenaOpponentInfo : public Object {
    RECORD(ArenaOpponentInfo)
    FIELD(std::string, opponentId);
    FIELD(Ref<player_data::MainCharacterData>, MainCharacterData);
    FIELD(Ref<online::UserSeasonProgress>, UserSeasonProgress);
    FIELD(int, rank) = 0;  // among the champions
};

// How a raid battle ended that the server doesn't know of yet.
class UntoldRaid : public Object {
    RECORD(UntoldRaid)
    FIELD(RaidDifficulty, difficulty) = RaidDifficulty::Normal;
    FIELD(bool, isBossKilled) = false;
};

class SelectArenaRuneParameter : public Object {
    RECORD(SelectArenaRuneParameter)
    SelectArenaRuneParameter() = default;
    SelectArenaRuneParameter(Ref<config::ArenaRuneInfo> alliance, Ref<config::ArenaRuneInfo> enemy)
        : allianecRune(std::move(alliance)), enemyRune(std::move(enemy)) {}
    FIELD(Ref<config::ArenaRuneInfo>, allianecRune);  // or none
    FIELD(Ref<config::ArenaRuneInfo>, enemyRune);     // or none
};

class ArenaResultData : public Object {
    RECORD(ArenaResultData)
    FIELD(ArenaTier, TierBefore) = ArenaTier::BRONZE;
    FIELD(ArenaDivision, DivisionBefore) = ArenaDivision::FIVE;
    FIELD(int, starBefore) = 0;
    FIELD(int, starChanged) = 0;  // won or lost, never negative
    FIELD(ArenaTier, TierAfter) = ArenaTier::BRONZE;
    FIELD(ArenaDivision, DivisionAfter) = ArenaDivision::FIVE;
    FIELD(int, rankAfter) = 0;
    FIELD(int, battleTime) = 0;  // seconds
};

class ArenaReplayData : public Object {
    RECORD(ArenaReplayData)
    FIELD(battle::InputLog, inputs);
    FIELD(Ref<player_data::MainCharacterData>, mainCharacterData);
    FIELD(Ref<player_data::MainCharacterData>, opponentData);
    FIELD(Ref<ArenaResultData>, arenaResultData);
    FIELD(Ref<online::SelectArenaRuneParameter>, SelectArenaRuneParameter);
    FIELD(int, randomSeed) = 0;
    FIELD(std::string, rules);  // by which it was fought (duel_rules.h); older records don't know
};

// A duel that has begun and whose result the server doesn't know yet.
class LastArenaOpponentInfo : public Object {
    RECORD(LastArenaOpponentInfo)
    FIELD(Ref<online::ArenaOpponentInfo>, ArenaOpponentInfo);
    FIELD(std::string, duelId);
    FIELD(bool, isDecided) = false;               // it was fought to its end
    FIELD(bool, isWon) = false;                   // who leaves a duel has lost it
    FIELD(Ref<online::ArenaReplayData>, replay);  // of one fought to its end, with its time alone as the result
    FIELD(int, refusals) = 0;                     // in how many hours the server was told and couldn't store it
    FIELD(int, lastRefusal) = 0;
};

}
