#pragma once
#include "game/battle/skills/modifiers/timed_modifier.h"

// Heals, blessings and battle cries. All are buffs. The shares of a blessing or cry are multiplied by the scale power
// of the skill that gave it.

namespace battle {

// Heals a share of the maximum health at an interval.
class HpModifier : public TimedModifier {
public:
    using Info = HpBuff;
    HpModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    void Update(float dt) override;
    const Info info;

private:
    float elapsedSinceLastAddHp = 0;
};

struct InstantHpInfo {
    float percentage = 0;  // of the maximum health
    float point = 0;
    std::string effectPath = {};
};

// The health is there as soon as it is attached; no number shows.
class InstantHpModifier : public TimedModifier {
public:
    using Info = InstantHpInfo;
    InstantHpModifier(Info info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;

private:
    void AddHealth(float amount);
};

// Heals through the damage system, in its next pass.
class InstantHpModifierWithText : public TimedModifier {
public:
    using Info = InstantHpInfo;
    InstantHpModifierWithText(Info info, const Ref<Entity>& target, bool playFx = true, bool enableHud = true);
    InstantHpModifierWithText(const InstantHpBuff& buff, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;

private:
    bool playFx, enableHud;
};

class BlessModifier : public TimedModifier {
public:
    using Info = BlessBuff;
    BlessModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

// Ends every debuff first, and outranks all other modifiers.
class HolyModifier : public TimedModifier {
public:
    using Info = HolyBuff;
    HolyModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

// The gift of a prayer at a corpse. It counts as an attack buff: each replaces the other.
class PrayModifier : public TimedModifier {
public:
    using Info = DefaultPrayInfo;
    PrayModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

class WarcryModifier : public TimedModifier {
public:
    using Info = WarcryBuff;
    WarcryModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;

protected:
    virtual void Show();
};

// A war cry with effects of its own at the feet.
class WarcryFxModifier : public WarcryModifier {
public:
    WarcryFxModifier(const WarcryFxBuff& buff, const Ref<Entity>& target);
    void Update(float dt) override;

private:
    void Show() override;
    void End(const Ref<Character>& character) override;
    const WarcryFxBuff look;
    HeldEffect startupVfx, activeVfx;
};

class WildHowlModifier : public TimedModifier {
public:
    using Info = WildHowlBuff;
    WildHowlModifier(const Info& info, const Ref<Entity>& target);
    void OnAttach(const Ref<Character>& character) override;
    const Info info;
};

}
