/*
 * Keeps the modifiers at work on a character in one list, in order of arrival, and keeps the
 * character's state in step with them. An offered modifier goes one of two ways: a debuff that
 * changes state replaces the other state-changing debuffs and sets the state of its rank, while
 * the rest replace those of their own type and leave the state alone. The integer value of a
 * ModifierType serves as its rank. Detach ends a modifier with OnDetach, replacement ends it with
 * OnBeReplaced instead. UpdateModifiers and RemoveModifier bring the state back to Default.
 */
#include "game/app/service.h"
#include "game/battle/skills/core/character.h"
#include "game/battle/skills/core/walks.h"
#include "game/battle/skills/modifiers/modifier.h"

namespace battle {

namespace {

// Returns a separate list, so that callers can erase from the original while they walk the
// matches.
template <class Test>
std::vector<Ref<Modifier>> Those(const std::vector<Ref<Modifier>>& modifiers, Test test) {
    std::vector<Ref<Modifier>> found;
    std::ranges::copy_if(modifiers, std::back_inserter(found), test);
    return found;
}

bool RemoveFirst(std::vector<Ref<Modifier>>& modifiers, const Ref<Modifier>& modifier) {
    auto found = std::find(modifiers.begin(), modifiers.end(), modifier);
    if (found == modifiers.end()) return false;
    modifiers.erase(found);
    return true;
}

}

// The named types are settled by hand; for the others the sign of the value decides, negative
// meaning no state change.
bool Character::IsWithoutStateChange(ModifierType type) {
    switch (type) {
        case ModifierType::ReduceDamagePercentage:
        case ModifierType::DamageBlock:
        case ModifierType::DisableJump:
        case ModifierType::DarkArcane: return false;
        case ModifierType::Vanish:
        case ModifierType::HardCcImmune:
        case ModifierType::Immune:
        case ModifierType::Holy: return true;
        default: return int(type) < 0;
    }
}

// ---- Coming

bool Character::AddModifier(const Ref<Modifier>& offered) {
    Ref<Modifier> modifier = offered;
    if (!modifier->IsBuff()) {
        if (!IsWithoutStateChange(modifier->Type())) return AddControlState(modifier);
        if (HighestRankIs(ModifierType::Immune)) return false;
    }
    AddBuff(modifier);
    return true;
}

bool Character::HighestRankIs(ModifierType type) const {
    return !ongoingModifiers.empty() && FindModifierOfHighestRank()->Type() == type;
}

// A rank equal to the current state's is accepted, so a new stun-like modifier of the same rank
// replaces the old one; a lower rank is refused. An immunity stops ranks below its own, and counts
// only while it is the highest ranked modifier.
bool Character::AddControlState(const Ref<Modifier>& modifier) {
    int rank = int(modifier->Type());
    if (rank < CharacterStateMethods::Rank(State())) return false;
    for (ModifierType immunity : {ModifierType::Immune, ModifierType::HardCcImmune})
        if (rank < int(immunity) && HighestRankIs(immunity)) return false;

    auto others = Those(ongoingModifiers,
                        [](const auto& other) { return !IsWithoutStateChange(other->Type()) && !other->IsBuff(); });
    // All are told before the first is removed, so each OnBeReplaced still finds the full list.
    for (const Ref<Modifier>& other : others) other->OnBeReplaced(this);
    for (const Ref<Modifier>& other : others) RemoveFirst(ongoingModifiers, other);
    Attach(modifier, others);
    ChangeToState(CharacterStateMethods::From(rank));
    return true;
}

void Character::AddBuff(const Ref<Modifier>& modifier) {
    auto others = Those(ongoingModifiers, [&](const auto& other) { return other->Type() == modifier->Type(); });
    for (const Ref<Modifier>& other : others) {
        other->OnBeReplaced(this);
        RemoveFirst(ongoingModifiers, other);
    }
    Attach(modifier, others);
}

// The newcomer sees what it replaces before it joins the list, and is in the list by the time
// OnAttach runs.
void Character::Attach(const Ref<Modifier>& modifier, const std::vector<Ref<Modifier>>& replaced) {
    modifier->OnReplaceOtherModifiers(this, replaced);
    ongoingModifiers.push_back(modifier);
    modifier->OnAttach(this);
    OnAttachModifier(modifier);
}

// ---- Staying

Ref<Modifier> Character::FindModifier(ModifierType type) const {
    for (const Ref<Modifier>& modifier : ongoingModifiers)
        if (modifier->Type() == type) return modifier;
    return nullptr;
}

Ref<Modifier> Character::FindOngoingModifierOfType(ModifierType type) const {
    Ref<Modifier> found = FindModifier(type);
    if (!found) Raise(ErrorKind::InvalidOperation, "");
    return found;
}

// Among modifiers of equal rank the oldest is returned, since max_element keeps the first.
Ref<Modifier> Character::FindModifierOfHighestRank() const {
    if (ongoingModifiers.empty()) Raise(ErrorKind::InvalidOperation, "There is no ongoing modifier");
    return *std::ranges::max_element(ongoingModifiers, {}, [](const auto& modifier) { return int(modifier->Type()); });
}

// Modifiers without a state change run on the time in lasting, the others on dt. The state is
// checked once, after all the finished ones have gone.
void Character::UpdateModifiers(float dt, float lasting) {
    NewestFirst(ongoingModifiers, [&](const Ref<Modifier>& modifier) {
        modifier->Update(IsWithoutStateChange(modifier->Type()) ? lasting : dt);
        if (modifier->IsFinish()) Detach(modifier);
    });
    ResetStateIfFree();
}

void Character::OnCharacterDeath(const Ref<Character>& deadCharacter) {
    OldestFirst(ongoingModifiers, [&](Modifier& modifier) { modifier.OnCharacterDeath(deadCharacter); });
}

// Duplicates are kept, so a modifier added twice has to be removed twice.
void Character::AddJumpPreventionModifier(const Ref<Modifier>& modifier) {
    app::NotNullReference::Check(modifier, "modifier");
    jumpPreventionModifiers.push_back(modifier);
}

void Character::RemoveJumpPreventionModifier(const Ref<Modifier>& modifier) {
    if (modifier) RemoveFirst(jumpPreventionModifiers, modifier);
}

// ---- Going

void Character::RemoveModifier(const Ref<Modifier>& modifier) {
    Detach(modifier);
    ResetStateIfFree();
}

// Taken by value because the argument may refer to a slot of the list itself, which the erase
// overwrites or ends. A modifier no longer in the list gets no second OnDetach.
void Character::Detach(Ref<Modifier> modifier) {
    if (RemoveFirst(ongoingModifiers, modifier)) modifier->OnDetach(this);
}

void Character::ResetStateIfFree() {
    bool free = std::ranges::all_of(ongoingModifiers,
                                    [](const auto& modifier) { return IsWithoutStateChange(modifier->Type()); });
    if (free && State() != CharacterState::Default) ChangeToState(CharacterState::Default);
}

// Detaches without touching the state, which the next UpdateModifiers or RemoveModifier settles.
void Character::InterruptModifiers(FunctionRef<bool(Modifier&)> concerned) {
    NewestFirst(ongoingModifiers, [&](const Ref<Modifier>& modifier) {
        if (concerned(*modifier)) Detach(modifier);
    });
}

void Character::InterruptOngoingModifiers() {
    InterruptModifiers([](Modifier&) { return true; });
}

void Character::InterruptOngoingDebuffModifiers() {
    InterruptModifiers([](Modifier& modifier) { return !modifier.IsBuff(); });
}

void Character::InterruptOngoingModifiersOfType(ModifierType type) {
    InterruptModifiers([type](Modifier& modifier) { return modifier.Type() == type; });
}

}
