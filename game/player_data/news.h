#pragma once
#include "game/app/of_hero.h"
#include "game/player_data/skill_data_utils.h"
#include "game/records/item_info.h"
#include <deque>

// What the selected hero has found and learnt, and the player has not seen yet (app::OfHero). None of it is saved.
namespace player_data {

// The kinds of items of which there are new ones, until their tab was seen. Pets are a category of equipment here.
class NewItemKinds : public Object {
public:
    void Add(auto kind) { Of(kind).insert(kind); }
    void SetSeen(auto kind) { Of(kind).erase(kind); }
    bool Has(auto kind) { return Of(kind).contains(kind); }

private:
    template <class Kind>
    std::set<Kind>& Of(Kind) {
        return std::get<std::set<Kind>>(kinds);
    }
    std::tuple<std::set<items::EquipmentCategory>, std::set<items::RuneType>, std::set<ItemType>> kinds;
};
inline const Ref<NewItemKinds>& NewItems() { return app::OfHero<NewItemKinds>(); }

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
    void SetHasSeenPassiveSkill() { unlocked.passive.clear(); }

private:
    items::UnlockedSkills unlocked;
};

}
