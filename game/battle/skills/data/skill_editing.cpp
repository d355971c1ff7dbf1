/*
 * Carries out the edits a tool makes on a holder's skills: copying, pasting, reordering, and
 * rewriting the buffs of events. Copying keeps a handle in a clipboard shared by the whole
 * program, and pasting puts a fresh clone in place of an entry. Buff edits go from text to object
 * and back to text, so the parsed objects of the event are left alone. Lists are indexed through
 * At, which raises on a bad index, while a move past either end does nothing.
 */
#include "game/battle/skills/data/skill_editing.h"
#include "game/battle/skills/modifiers/modifier_table.h"

namespace battle {
namespace {

// These hold the copied object itself, not a snapshot: edits made to it between copy and paste are
// pasted too. Each is none until its first copy, and a paste dereferences it, so a copy has to
// come first.
Ref<SkillConfig> skillConfigClipboard;
Ref<EventFrameConfig> eventFrameConfigClipboard;
Ref<ModifierConfig> modifierConfigClipboard;

// What a buff begins with, beyond its record's defaults, when another is changed into it.
struct Conversion {
    ModifierType kind;
    const char* values = "{}";
    // Whether the old buff's isLifeCycleDependOnParentSkill carries over. If not, the conversion
    // clears it.
    bool keepsLifeCycle = false;
};
// Kinds without a row are still allowed; they get the plain defaults of their record.
constexpr Conversion conversions[] = {
    {ModifierType::Immune,
     R"({"physical": true, "magical": true, "pure": true, "playLoopVfx": true, "playFlashVfx": true})"},
    {ModifierType::InstantHp, R"({"isShowDamage": true, "playVfx": true})"},
    {ModifierType::ReduceDamagePercentage, R"({"successRate": 0})"},
    {ModifierType::WarcryFx, R"({"scale": {"x": 1, "y": 1, "z": 1}})"},
    {ModifierType::Bleed, R"({"damageType": "Magical"})"},
    {ModifierType::MaxHpOverride, R"({"percentage": 1})"},
    {ModifierType::DefOverride, R"({"percentage": 1})"},
    {ModifierType::MagicResistOverride, R"({"percentage": 1})"},
    {ModifierType::Cooldown, R"({"playVfx": true})"},
    {ModifierType::Silent, R"({"playVfx": true})", true},
    {ModifierType::DisableJump, "{}", true},
    {ModifierType::DarkArcane, "{}", true},
    {ModifierType::CcImmune, "{}", true},
    {ModifierType::HardCcImmune, "{}", true},
    {ModifierType::DamageImmune, "{}", true},
    {ModifierType::BloodBond, "{}", true},
};
constexpr ModifierType withoutConversion[] = {ModifierType::Cursed, ModifierType::Freeze, ModifierType::Frost,
                                              ModifierType::Scream, ModifierType::Shock,  ModifierType::Bubble};

// Builds a new buff of the wanted kind and leaves the old one unchanged. The target settings are
// handed over as a handle, so both buffs share them afterwards.
Payload<Buff> Converted(const Buff& old, ModifierType kind) {
    if (std::ranges::count(withoutConversion, kind))
        Raise(ErrorKind::NotSupported, "no buff can be changed into " + ToText(kind));
    const ModifierRow& row = ModifierRow::Of(kind);
    Payload<Buff> buff = row.make();
    buff->buffTargetModeInfo = old.buffTargetModeInfo;
    buff->duration = old.duration;
    buff->successRate = old.successRate;
    auto* conversion = std::ranges::find(conversions, kind, &Conversion::kind);
    // Leaves before the life cycle line, so a kind without a row keeps the flag its record starts
    // with.
    if (conversion == std::end(conversions)) return buff;
    // Changing a dependent buff into Silent keeps it dependent, changing it into Bleed does not.
    buff->isLifeCycleDependOnParentSkill = conversion->keepsLifeCycle && old.isLifeCycleDependOnParentSkill;
    json::Reader values(conversion->values);
    // Must come after the copied fields, since a row may override them: a buff with a successRate
    // of 0.5 turned into ReduceDamagePercentage ends with 0.
    row.read(*buff, values);
    return buff;
}

template <class T>
bool Holds(const std::vector<T>& list, int index) {
    // The size is cast to int so that a negative index compares as negative and is not turned into
    // a huge unsigned number.
    return index >= 0 && index < int(list.size());
}

template <class T>
T& At(std::vector<T>& list, int index) {
    if (!Holds(list, index)) Raise(ErrorKind::Index, fmt::format("index {} is outside of {}", index, list.size()));
    return list[std::size_t(index)];
}

template <class T>
void SwapWithOther(std::vector<T>& list, int index, int other) {
    // Moving the first entry up gives other = -1, moving the last one down gives the size. Both
    // end here and leave the list as it is.
    if (!Holds(list, other)) return;
    Log("otherIndex {}", other);
    std::swap(At(list, index), At(list, other));
}

}

void SkillEditor::SwapSkillConfig(int i, int j) { std::swap(At(holder->skillConfigs, i), At(holder->skillConfigs, j)); }

void SkillEditor::CopySkillEventFrameConfig(int skill) { skillConfigClipboard = At(holder->skillConfigs, skill); }

void SkillEditor::PasteSkillEventFrameConfig(int skill) {
    At(holder->skillConfigs, skill) = DeepClone(*skillConfigClipboard);
}

void SkillEditor::CopyEventFrameConfig(int skill, int frame) {
    Log("{} CopyEventFrameConfig {} {}", Type::Of(*holder)->name, skill, frame);
    eventFrameConfigClipboard = &FrameAt(skill, frame);
}

void SkillEditor::PasteEventFrameConfig(int skill, int frame) {
    At(At(holder->skillConfigs, skill)->eventFrameConfigs, frame) = DeepClone(*eventFrameConfigClipboard);
}

void SkillEditor::GoUpEventFrameConfig(int skill, int index) { MoveFrame("GoUpEventFrameConfig", skill, index, -1); }
void SkillEditor::GoDownEventFrameConfig(int skill, int index) { MoveFrame("GoDownEventFrameConfig", skill, index, 1); }

// Entries of other types are stepped over and keep their places. With Damage, Vfx, Damage, moving
// index 2 up skips index 1 and swaps 2 with 0.
void SkillEditor::MoveFrame(const char* operation, int skill, int index, int step) {
    Log("{} {}", operation, index);
    auto& frames = At(holder->skillConfigs, skill)->eventFrameConfigs;
    EventType type = At(frames, index)->eventType;
    int other = index + step;
    while (Holds(frames, other) && At(frames, other)->eventType != type) other += step;
    // If no event of the same type was found, other has run off the list and nothing is swapped.
    SwapWithOther(frames, index, other);
}

void SkillEditor::CopyModifierConfig(int skill, int entry) {
    Log("{}CopyModifierConfig {} {}", Type::Of(*holder)->name, skill, entry);
    modifierConfigClipboard = At(At(holder->skillConfigs, skill)->modifierConfigs, entry);
}

void SkillEditor::PasteModifierConfig(int skill, int entry) {
    At(At(holder->skillConfigs, skill)->modifierConfigs, entry) = DeepClone(*modifierConfigClipboard);
}

void SkillEditor::GoUpModifierConfig(int skill, int index) { MoveModifier("GoUpModifierConfig", skill, index, -1); }
void SkillEditor::GoDownModifierConfig(int skill, int index) { MoveModifier("GoDownModifierConfig", skill, index, 1); }

void SkillEditor::MoveModifier(const char* operation, int skill, int index, int step) {
    Log("{} {}", operation, index);
    // Takes the direct neighbour whatever its type, unlike MoveFrame.
    SwapWithOther(At(holder->skillConfigs, skill)->modifierConfigs, index, index + step);
}

void SkillEditor::AddNewEventFrameOfImmuneBuff(int skill) {
    // Only lends its targets, duration and successRate; the Immune row of the table supplies the
    // rest.
    ImmuneBuff blank;
    blank.buffTargetModeInfo = MakeTargetModeConfig<SelfBuffTargetModeInfoConfig>();
    auto frame = Make<EventFrameConfig>();
    frame->eventType = EventType::Buff;
    frame->buffString = WriteBuff(*Converted(blank, ModifierType::Immune));
    // The event goes to the end of the list with frame 0, and its buffObject stays none until the
    // next parse.
    At(holder->skillConfigs, skill)->eventFrameConfigs.push_back(frame);
}

void SkillEditor::ChangeBuffTargetModeToSelf(int skill, int frame) {
    ChangeTargetMode(skill, frame, MakeTargetModeConfig<SelfBuffTargetModeInfoConfig>());
}

void SkillEditor::ChangeBuffTargetModeToAoe(int skill, int frame) {
    ChangeTargetMode(skill, frame, MakeTargetModeConfig<AoeBuffTargetModeInfoConfig>());
}

void SkillEditor::ChangeTargetMode(int skill, int frame, Ref<BuffTargetModeInfoConfig> mode) {
    // A reference, so the assignment at the end writes into the event itself.
    std::string& text = FrameAt(skill, frame).buffString;
    Payload<Buff> buff = ReadBuff(text);
    buff->buffTargetModeInfo = std::move(mode);
    text = WriteBuff(*buff);
}

Payload<Buff> SkillEditor::ChangeBuffConfigTo(ModifierType kind, int skill, int frame) const {
    // The buff read here is a temporary, but the result keeps its own handle to the target
    // settings, so they outlive it.
    return Converted(*ReadBuff(FrameAt(skill, frame).buffString), kind);
}

EventFrameConfig& SkillEditor::FrameAt(int skill, int frame) const {
    // Checks the skill first, then the frame. The reference is good only while something still
    // holds the event, so don't keep it across a paste.
    return *At(At(holder->skillConfigs, skill)->eventFrameConfigs, frame);
}

}
