#pragma once
#include "game/battle/skills/modifiers/stat_modifiers.h"
#include "game/battle/skills/modifiers/status_icons.h"
#include "game/config/dungeons/challenge_config.h"

// The buffs that are chosen between the rounds of a daily challenge. Each lasts until the run ends, and chosen twice it
// counts twice: nothing that it gives is ever taken back.
namespace live {
using namespace engine;
using battle::Entity;
using battle::ModifierType;
using config::DailyChallengeConfig;

template <class Base, ModifierType type>
class GivenForGood : public Base {
public:
    using Base::Base;
    ModifierType Type() const override { return type; }
    void OnDetach(const Ref<battle::Character>&) override {}
    void OnBeReplaced(const Ref<battle::Character>&) override {}
};

// A bonus to the base stat, not to what the hero has at the moment.
class ChallengeAttackModifier : public GivenForGood<battle::AttackModifier, ModifierType::ChallengeAttack> {
public:
    using GivenForGood::GivenForGood;
    void OnAttach(const Ref<battle::Character>&) override;
};

class ChallengeDefenseModifier : public GivenForGood<battle::DefModifier, ModifierType::ChallengeDefense> {
public:
    using GivenForGood::GivenForGood;
    void OnAttach(const Ref<battle::Character>&) override;
};

// What is given, and what is taken for it. All but the health for each hit are shares of the base stats.
struct ChallengeBargain {
    float atkBonus = 0, hpPerHitBonus = 0, dmgReceiveBonus = 0, maxHpReduction = 0;
    float duration = 0;
};

class ChallengeBargainModifier : public battle::TimedModifier {
public:
    ChallengeBargainModifier(const ChallengeBargain& info, const Ref<Entity>& target)
        : TimedModifier({ModifierType::ChallengeBerserk, info.duration, true}, target), info(info) {}
    void OnAttach(const Ref<battle::Character>&) override;
    const ChallengeBargain info;

private:
    void LowerMaxHealth();
};
using ChallengeBerserkModifier = GivenForGood<ChallengeBargainModifier, ModifierType::ChallengeBerserk>;
using ChallengeBloodlustModifier = GivenForGood<ChallengeBargainModifier, ModifierType::ChallengeBloodlust>;
using ChallengeSacrificeModifier = GivenForGood<ChallengeBargainModifier, ModifierType::ChallengeSacrifice>;

struct DailyChallengeBuffGenerator {
    static constexpr float DEFAULT_BUFF_DURATION = 2147483648.0f;  // longer than any run
    static Ref<battle::Modifier> Generator(const DailyChallengeConfig::Buff& buff, const Ref<Entity>& hero);
};

// The icon of one kind, with how often it was chosen.
class ChallengeModifierVisualInfo : public battle::IModifierVisualInfo {
public:
    ChallengeModifierVisualInfo(config::BuffType type, std::string icon)
        : type(TransferType(type)), icon(std::move(icon)) {}
    static battle::ModifierVisualType TransferType(config::BuffType type);
    void AddStack(int count) { stack += count; }

    float TimeRemaining() const override { return 0; }
    battle::ModifierVisualType Type() const override { return type; }
    bool IsPassive() const override { return true; }
    bool HasCustomIcon() const override { return true; }
    std::string Icon() const override { return icon; }
    bool HasCustomText() const override { return true; }
    std::string Text() const override { return stack < 2 ? "" : "x" + std::to_string(stack); }

private:
    battle::ModifierVisualType type;
    std::string icon;
    int stack = 1;
};

}
