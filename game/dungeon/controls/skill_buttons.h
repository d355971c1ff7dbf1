#pragma once
#include "engine/scene/context.h"
#include "engine/ui/lists.h"

namespace battle {
class Cooldown;
class Entity;
class SkillCooldownManager;
}
namespace config {
class ISkillStat;
class SkillStats;
}

// The round buttons of a battle that cast or use something.
namespace dungeon {
using namespace engine;
using namespace battle;

// A pip for each cast in hand.
class SkillChargeView : public Component {
    RECORD(SkillChargeView, Component)
    FIELD(Ref<Grid>, grid);
    FIELD(std::vector<Ref<Sprite>>, charge);

    void InitCharge(int count);
    void UpdateCurrentCharge(int current, float remainingPercent);  // of the time until the next
};

class AncientSkillChargeView : public Component {
    RECORD(AncientSkillChargeView, Component)
    FIELD(Ref<GameObject>, container);
    FIELD(Ref<Label>, lbChargeCount);
};

// Shows a skill with its cooldown, and passes a touch on only when it is ready.
class ButtonSkillView : public View {
    RECORD(ButtonSkillView, View)
    FIELD(Ref<Sprite>, sp_bg);
    FIELD(Ref<Label>, lb_cooldown);
    FIELD(Ref<Sprite>, sp_sweep);  // shrinks with the cooldown
    FIELD(Ref<GameObject>, wg_cooldown);
    FIELD(Ref<Widget>, wg_cover);    // lifts at the end
    FIELD(Ref<Sprite>, sp_closing);  // closes on the button, and fits it as the skill is ready
    FIELD(Ref<GameObject>, wg_lock);
    FIELD(Ref<Label>, lb_level);                            // may be none
    FIELD(Ref<GameObject>, widgetSilent);                   // while the skill is forbidden; may be none
    FIELD(Ref<dungeon::SkillChargeView>, SkillChargeView);  // may be none

    void SetSlot(int to) { slot = to; }
    void Init(const Ref<config::ISkillStat>& stat, std::string id);
    virtual void Lock();
    void Lock(const Ref<config::ISkillStat>& stat);  // shows the level that opens it
    virtual void OnSpawnCharacter(const Ref<Entity>& hero);

    CallbackList<> OnClick;      // as the finger goes down
    CallbackList<bool> OnPress;  // for a hero who holds his skill
    int GetCharge() const;
    virtual float GetCooldown() const;

    // Another skill for a while.
    void ModifyCharacterActiveSkillStat(const Ref<config::ISkillStat>& stat);
    void RevertCharacterActiveSkillStat();
    void PlayFx();

    int slot = 0;
    bool isLock = false;
    bool isCovered = false;        // by a lock for a while; then it shows no cooldown
    bool takesEarlyTouch = false;  // in the last moment of the cooldown, for somebody who lets it wait until the end

protected:
    void OnCreate() override;
    void OnFrame() override;

    Ref<Entity> main;
    Ref<config::ISkillStat> characterActiveSkillStat;
    std::string skillId;

private:
    void Click(Ref<GameObject>, bool pressed);
    void Press(Ref<GameObject>, bool pressed);
    void Refuse();
    Ref<Cooldown> GetCooldownData() const;  // may be none
    bool IsSkillEnabled() const;
    void ShowCooldown(float seconds);
    void ShowThatItIsNear(float seconds);
    void ShowEmpty(bool isEmpty);

    Ref<config::ISkillStat> cached;
    Ref<GameObject> fx;
    float cooldown = 0, longestCooldown = 0;
    double cooldownForTextDisplay = -1;
};

// It locks itself when the ancient's charges are spent.
class ButtonAncientSkillView : public ButtonSkillView {
    RECORD(ButtonAncientSkillView, ButtonSkillView)
    FIELD(Ref<AncientSkillChargeView>, ancientSkillChargeView);

    void Lock() override;
    void OnSpawnCharacter(const Ref<Entity>& hero) override;

protected:
    void OnFrame() override;

private:
    void UpdateCharge(const Ref<Entity>& hero);
};

class HpPotionView : public ButtonSkillView {
    RECORD(HpPotionView, ButtonSkillView)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Sprite>, sp_icon_challenge);
    FIELD(Ref<Label>, lb_quantity);

    float GetCooldown() const override;
    void OnUsePotion();
    void Hide(bool hide) { gameObject->SetActive(!hide); }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnFrame() override;

private:
    void Drink();
    void Refresh();

    Ref<SkillCooldownManager> skillCooldownManager;
    int quantity = 0;
    bool isAsked = false;
};

// Casts a pet's second skill.
class PetButtonSkillView : public ButtonSkillView {
    RECORD(PetButtonSkillView, ButtonSkillView)
    FIELD(Ref<Sprite>, sp_icon);

    void Init(const Ref<Entity>& pet);  // hides itself when it has none
    float GetCooldown() const override;
    void Hide(bool hide) { gameObject->SetActive(!hide); }

protected:
    void OnCreate() override;

private:
    Routine CastSkill();

    Ref<Entity> entity;
    Ref<config::SkillStats> petSkillStats;
};

bool HoldsFirstSkill(const Ref<Entity>& hero);  // he casts it as long as the button is held

}
