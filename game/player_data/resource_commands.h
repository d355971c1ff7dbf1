#pragma once
#include "engine/core/signal.h"
#include "game/records/item_info.h"

namespace player_data {

struct CharacterLevelUpParameter {
    int levelBefore, levelAfter;
};
ItemList RewardsOfLevels(const CharacterLevelUpParameter& levels);  // the skill points come last

// The only ways in which the current hero's currencies and counters change: amount, source for analytics.
class AddCharacterExpSignal : public Signal<int> {};
class AddCharacterSoulSignal : public Signal<int, std::string> {};
class AddCharacterCrystalSignal : public Signal<int, std::string> {};
class AddCharacterStaminaSignal : public Signal<int> {};
class AddCharacterArenaKeySignal : public Signal<int> {};
class AddCharacterRaidEntrySignal : public Signal<int> {};
class AddCharacterVideoTicketSignal : public Signal<int> {};
class AddCharacterSkillPointSignal : public Signal<int, RewardReason> {};
class OnAddCharacterSkillPointSuccessSignal : public Signal<int> {};
class ConsumeCrystalSignal : public Signal<int, std::string> {};
class ConsumeSoulSignal : public Signal<int, std::string> {};

// Whole levels; one signal for all levels that a gain of experience brings.
class CharacterLevelUpSignal : public Signal<CharacterLevelUpParameter> {};
class LevelReachedSignal : public Signal<int> {};  // after its rewards, for features that wait for a level

// Grants a list of rewards, and shows them if asked to (bag/rewards).
class AddRewardFromItemInfoSignal : public Signal<Ref<AddRewardParameter>> {};

}
