#pragma once
#include "game/player_data/skill_data_utils.h"
#include <deque>

// What level-ups have brought and the player has not seen yet. None of it is saved.
namespace player_data {

// Level-ups in a row are shown as one.
class CharacterLevelUpCacheData : public Object {
public:
    void SetLevelUp(int before, int after) {
        if (!isLevelUp) lvBefore = before;
        lvAfter = after;
        isLevelUp = true;
    }
    bool IsLevelUp() const { return isLevelUp; }
    void Clear() { isLevelUp = false; }

    int lvBefore = 0, lvAfter = 0;

private:
    bool isLevelUp = false;
};

// The skills that are still to be announced.
class NewSkillUnlockNotifyData : public Object {
public:
    void AddToQueue(const items::SkillRows& skills) { queue.insert(queue.end(), skills.begin(), skills.end()); }
    std::deque<Ref<config::ISkillStat>> queue;
};

// The skills of the last level-up, until their tab has been opened.
class NewSkillUnlockDataManager : public Object {
public:
    void LevelUp(items::UnlockedSkills skills) { unlocked = std::move(skills); }
    const items::SkillRows& GetListActiveSkillUnlocked() const { return unlocked.active; }
    const items::SkillRows& GetListSignatureSkillUnlocked() const { return unlocked.signature; }
    const items::SkillRows& GetListPassiveSkillUnlocked() const { return unlocked.passive; }
    void SetHasSeenActiveSkill() { unlocked.active.clear(); }
    void SetHasSeenSignatureSkill() { unlocked.signature.clear(); }
    void SetHasSeenPassiveSKill() { unlocked.passive.clear(); }

private:
    items::UnlockedSkills unlocked;
};

// What one hero has found and learnt is no news to the next, nor to another account's.
void ForgetNews();

}
