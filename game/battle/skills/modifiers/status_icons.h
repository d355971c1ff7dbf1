/*
 * Defines what a status icon can tell about itself, two kinds of icon, and the per-fighter
 * component that holds them. One kind reads its time from a modifier, the other keeps a time that
 * its owner must push in. The component stores the two kinds in separate lists, and readers get at
 * them through the common interface.
 */
#pragma once
#include "game/battle/world/entity.h"

namespace config {
// Declared with its underlying type so it can be passed by value without its header; the
// definition must name int too.
enum class PassiveSkillCode : int;
}

namespace battle {

class Modifier;
enum class ModifierType : int;
enum class ModifierVisualType : int;

// What a status icon shows.
class IModifierVisualInfo : public RegionObject {
public:
    virtual float TimeRemaining() const = 0;
    virtual ModifierVisualType Type() const = 0;
    virtual bool IsPassive() const = 0;  // it shows no time
    // A class with its own icon or text overrides the flag along with the getter; neither class
    // below does.
    virtual bool HasCustomIcon() const { return false; }
    virtual std::string Icon() const { return ""; }
    virtual bool HasCustomText() const { return false; }
    virtual std::string Text() const { return ""; }
};

// The icon of a modifier.
class DefaultModifierVisualInfo : public IModifierVisualInfo {
public:
    DefaultModifierVisualInfo(const Ref<Modifier>& modifier, bool isPassive);
    static ModifierVisualType TransferType(ModifierType type);  // Invalid: it has no icon

    const Ref<Modifier> modifier;
    float TimeRemaining() const override;
    ModifierVisualType Type() const override { return visualType; }
    bool IsPassive() const override { return isPassive; }
    void ChangeToPassive() { isPassive = true; }

private:
    bool isPassive;
    // Worked out once in the constructor from the modifier's type and not refreshed.
    ModifierVisualType visualType;
};

// One that no modifier stands behind: a boost item, a weapon's passive.
class SpecialModifierVisualInfo : public IModifierVisualInfo {
public:
    explicit SpecialModifierVisualInfo(ModifierVisualType type) : type(type) {}
    explicit SpecialModifierVisualInfo(config::PassiveSkillCode code) : type(Transfer(code)) {}
    static ModifierVisualType Transfer(config::PassiveSkillCode code);

    // Nothing here counts down, so the owner calls this whenever the time changes. A time of -0.2
    // is stored as 0.
    void UpdateRemainingTime(float time) { remainingTime = time > 0 ? time : 0; }
    float TimeRemaining() const override { return remainingTime; }
    ModifierVisualType Type() const override { return type; }
    // A new entry counts as passive until it is given a time above 0, and becomes passive again
    // when the time reaches 0.
    bool IsPassive() const override { return remainingTime <= 0; }

private:
    ModifierVisualType type;
    float remainingTime = 0;
};

// The status icons of one fighter.
class ModifierCacheComponent : public IComponent {
public:
    Ref<DefaultModifierVisualInfo> GetModifierVisualInfo(const Ref<Modifier>& modifier);  // made when asked for
    void AddPassive(const Ref<Modifier>& modifier) { GetModifierVisualInfo(modifier)->ChangeToPassive(); }
    void ForceRemoveModifier(const Ref<Modifier>& modifier);

    void AddSpecialModifierVisualInfo(const Ref<IModifierVisualInfo>& info);  // one of each type
    Ref<IModifierVisualInfo> GetSpecialModifier(ModifierVisualType type) const;
    void RemoveSpecialModifier(const Ref<IModifierVisualInfo>& info);
    // This is the live list, so don't add or remove specials while looping over it.
    const std::vector<Ref<IModifierVisualInfo>>& GetListSpecialModifierVisualInfos() const { return specials; }

private:
    std::vector<Ref<DefaultModifierVisualInfo>> ofModifiers;
    // Holds at most one entry per Type(), which AddSpecialModifierVisualInfo ensures.
    std::vector<Ref<IModifierVisualInfo>> specials;
};

}
