#pragma once
#include "game/battle/skills/core/buffs.h"
#include "game/battle/skills/data/buff_targets.h"
#include "game/battle/skills/data/skill_config.h"

namespace battle {

// What a tool that edits skills does to them. Numbers are places in the holder's list and in that skill's lists.
// The clipboards serve all holders. What is pasted or rewritten is parsed at the holder's next OnAfterDeserialize.
class SkillEditor {
public:
    explicit SkillEditor(Ref<SkillEventFrameConfig> holder) : holder(std::move(holder)) {}

    void SwapSkillConfig(int i, int j);
    void CopySkillEventFrameConfig(int skill);
    void PasteSkillEventFrameConfig(int skill);

    void CopyEventFrameConfig(int skill, int frame);
    void PasteEventFrameConfig(int skill, int frame);
    void GoUpEventFrameConfig(int skill, int index);  // past the nearest frame of its own type
    void GoDownEventFrameConfig(int skill, int index);

    void CopyModifierConfig(int skill, int entry);
    void PasteModifierConfig(int skill, int entry);
    void GoUpModifierConfig(int skill, int index);
    void GoDownModifierConfig(int skill, int index);

    void AddNewEventFrameOfImmuneBuff(int skill);
    void ChangeBuffTargetModeToSelf(int skill, int frame);
    void ChangeBuffTargetModeToAoe(int skill, int frame);
    // A buff of another kind with the targets, duration and chance of the frame's; the caller stores it.
    // Raises for Cursed, Freeze, Frost, Scream, Shock and Bubble.
    Payload<Buff> ChangeBuffConfigTo(ModifierType kind, int skill, int frame) const;

private:
    EventFrameConfig& FrameAt(int skill, int frame) const;
    void MoveFrame(const char* operation, int skill, int index, int step);
    void MoveModifier(const char* operation, int skill, int index, int step);
    void ChangeTargetMode(int skill, int frame, Ref<BuffTargetModeInfoConfig> mode);

    Ref<SkillEventFrameConfig> holder;
};

}
