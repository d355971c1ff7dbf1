/*
 * Signals that connect the skill screens with the code that changes a hero's skills. Some open a
 * popup, some ask for a change, and some tell that one was made; the payload is given by position,
 * so the order of the types matters.
 */
#pragma once
#include "engine/core/signal.h"
#include "game/records/character_data.h"
#include "game/records/items/hero_skills.h"

namespace lobby {
using namespace engine;
using items::SkillPreset;
using items::SkillRuneType;
using player_data::MainCharacterData;

ENUM(SkillTabType, ActiveSkill = 0, SignatureSkill, PassiveSkill)

// ---- Screens

class ShowSkillTreePopupSignal : public Signal<> {};  // the selected hero's skills
class ShowSkillManagerPopupSignal : public Signal<Ref<MainCharacterData>, bool, SkillPreset> {};  // true: to edit
class ShowSwapSkillPopupSignal : public Signal<Ref<MainCharacterData>, SkillPreset> {};
class ShowPurchaseSkillPointPopupSignal : public Signal<> {};
class ShowPvpSkillGuidePopupSignal : public Signal<> {};
class ShowControlLayoutPopupSignal : public Signal<> {};

// ---- Changes to the selected hero

class PurchaseSkillPointSignal : public Signal<int> {};
// Follows a purchase, whereas PurchaseSkillPointSignal asks for one.
class OnPurchaseSkillPointSuccessSignal : public Signal<int> {};
class SaveCharacterSkillDataSignal : public Signal<Ref<items::SkillEquippedData>, SkillPreset> {};
class ChangeControllerLayoutSignal : public Signal<int> {};

// ---- From the views to the skill manager: the skill's id, and how many levels are wanted

class InvestSkillPointToRuneOfActiveSkillSignal : public Signal<int, SkillRuneType, int, SkillPreset> {};
// Carries no number of levels, unlike the signal for investing.
class DivestSkillPointFromRuneOfActiveSkillSignal : public Signal<int, SkillRuneType, SkillPreset> {};
// The id comes first and the levels second. Both are plain ints, so the compiler does not notice
// when they are swapped.
class InvestSkillPointToSignatureSkillSignal : public Signal<int, int, SkillPreset> {};
class DivestSkillPointFromSignatureSkillSignal : public Signal<int, SkillPreset> {};
class InvestSkillPointToPassiveSkillSignal : public Signal<int, int, SkillPreset> {};
class DivestSkillPointFromPassiveSkillSignal : public Signal<int, SkillPreset> {};
class OnSwapSkillSignal : public Signal<> {};

}
