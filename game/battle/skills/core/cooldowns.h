#pragma once
#include "engine/core/dictionary.h"
#include "engine/core/ref.h"
#include <optional>

namespace battle {
using namespace engine;

struct AncientCharge;
class Entity;
class Skill;

// Decides when a skill may be cast again. Times are seconds.
class Cooldown : public RegionObject {
public:
    virtual void Start() = 0;
    virtual void Update(float dt) = 0;
    virtual bool IsComplete() const = 0;
    virtual float Remaining() const = 0;
    virtual float RemainingPercentage() const = 0;  // 1 to 0
    virtual float Duration() const = 0;
    virtual void Reset() = 0;
    virtual void ConsumeAllCharges() {}
};

// One that modifiers can shorten and lengthen.
class AdjustableCooldown : public Cooldown {
public:
    virtual void AdjustRemainingWithRatio(float value) = 0;
    virtual void AdjustRemainingWithRawValue(float value) = 0;
    virtual void AdjustDurationWithRatio(float value) = 0;
};

class TimeCooldown : public AdjustableCooldown {
public:
    explicit TimeCooldown(float duration) : duration(duration) {}

    void Start() override { remaining = duration; }
    void Update(float dt) override;
    bool IsComplete() const override { return remaining <= 0; }
    float Remaining() const override { return remaining; }
    float RemainingPercentage() const override { return duration == 0 ? 0 : remaining / duration; }
    float Duration() const override { return duration; }
    void Reset() override { remaining = 0; }

    void AdjustRemainingWithRatio(float value) override;
    void AdjustRemainingWithRawValue(float value) override;
    void AdjustDurationWithRatio(float value) override;
    void SetDuration(float seconds) { duration = seconds; }  // undoes a ratio of 0

private:
    float duration;
    float remaining = 0;
};

// Several casts in hand, which come back one after another.
class ChargeCooldown : public AdjustableCooldown {
public:
    ChargeCooldown(float duration, int max_charge)
        : max_charge(max_charge), duration(duration), currentCharge(max_charge) {}

    int CurrentCharge() const { return currentCharge; }
    void Start() override;
    void Update(float dt) override;
    bool IsComplete() const override { return currentCharge > 0; }
    float Remaining() const override { return timeCooldown ? timeCooldown->Remaining() : 0; }
    float RemainingPercentage() const override { return timeCooldown ? timeCooldown->RemainingPercentage() : 0; }
    float Duration() const override { return duration; }
    void Reset() override;  // a recharge in progress goes on
    void ConsumeAllCharges() override;

    // In the next step. With no recharge to apply to, a ratio waits for one and a raw value is lost.
    void AdjustRemainingWithRatio(float value) override { ratio = value; }
    void AdjustRemainingWithRawValue(float value) override { rawValue = value; }
    void AdjustDurationWithRatio(float value) override;  // of the waiting recharges alone

private:
    int max_charge;
    float duration;
    int currentCharge;
    Ref<TimeCooldown> timeCooldown;
    std::vector<Ref<TimeCooldown>> timeCooldowns;
    std::optional<float> ratio;
    std::optional<float> rawValue;
};

// The charges of the fighter's ancient with this skill, or none.
AncientCharge* FindAncientCharge(const Ref<Entity>& entity, const std::string& skillId);

// The timer of an ancient's skill; each start also spends one of the ancient's charges.
class AncientChargeCooldown : public TimeCooldown {
public:
    AncientChargeCooldown(std::string skillId, Ref<Entity> entity, float cdDuration)
        : TimeCooldown(cdDuration), skillId(std::move(skillId)), entity(std::move(entity)) {}
    void Start() override;

private:
    std::string skillId;
    Ref<Entity> entity;
};

// Three casts of a hero's first skill, then one wait that brings all three back.
class Character2Skill1Cooldown : public Cooldown {
public:
    explicit Character2Skill1Cooldown(float duration);

    void OnCastSkillListener(int entityId, const std::string& skillId);
    void OnSkillFinishListener(const Ref<Skill>& skill, const std::string& skillId);
    void Start() override;
    void Update(float dt) override;
    bool IsComplete() const override { return currentCharge >= 1 || timeCooldown->IsComplete(); }
    float Remaining() const override { return timeCooldown->Remaining(); }
    float RemainingPercentage() const override { return timeCooldown->RemainingPercentage(); }
    float Duration() const override { return timeCooldown->Duration(); }
    void Reset() override;
    void ConsumeAllCharges() override { currentCharge = 0; }

private:
    static constexpr int max_charge = 3;
    int currentCharge = max_charge;
    int finishCounter = 0;
    Ref<TimeCooldown> timeCooldown;
    bool timeCooldownStarted = false;
};

// A fighter's cooldowns by skill id, for buttons and minds to read.
class CooldownsCollection : public RegionObject {
public:
    void AddCooldown(std::string_view skillId, const Ref<Cooldown>& cd);
    Ref<Cooldown> TryGetCooldown(std::string_view skillId) const;  // none for an unknown id

private:
    OrderedMap<Ref<Cooldown>> cooldownBySkillId;
};

}
