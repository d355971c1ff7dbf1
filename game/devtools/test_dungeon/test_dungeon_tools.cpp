/*
 * Keeps what a developer types in for test battles in settings objects that Assets hands out. The
 * skill getters and setters go through one lookup that finds an entry by the skill's id text or
 * appends one, so even a read can lengthen the list. Rune levels take a second step, from the rune
 * type to the matching field.
 */
#include "game/devtools/test_dungeon/test_dungeon_tools.h"
#include "engine/scene/assets.h"

namespace devtools {

static const Registered<TestDungeonTools, TestRaidTool> registered;

Ref<TestDungeonTools> TestDungeonTools::Get() { return Assets::Settings<TestDungeonTools>(); }
Ref<TestRaidTool> TestRaidTool::Get() { return Assets::Settings<TestRaidTool>(); }

config::ScenarioDifficulty DifficultyOf(const std::string& name) try {
    return ToEnum<config::ScenarioDifficulty>(name);
} catch (const std::exception&) {
    LogError("Parse difficulty error");
    return config::ScenarioDifficulty::NORMAL;
}

template <class Entry>
static Entry& EntryOf(std::vector<Entry>& entries, const items::SkillConfigId& id) {
    // Ids that parse to the same text share one entry.
    const std::string key = id.ParseConfigId();
    auto found = std::ranges::find(entries, key, &Entry::skillId);
    if (found != entries.end()) return *found;
    Entry& added = entries.emplace_back();
    added.skillId = key;
    return added;
}

TestDungeonToolsActiveSkillData& TestDungeonTools::GetTestDungeonToolsActiveSkillData(const SkillId& id) {
    return EntryOf(ActiveSkillDatas, id);
}
TestDungeonToolSignatureSkillData& TestDungeonTools::GetTestDungeonToolsSignatureSkillData(const SkillId& id) {
    return EntryOf(SignatureSkillDatas, id);
}
TestDungeonToolPassiveSkillData& TestDungeonTools::GetTestDungeonToolPassiveSkillData(const SkillId& id) {
    return EntryOf(PassiveSkillDatas, id);
}

// Lets the getter and the setter share one choice of field. Null, for any other rune type, makes
// the first return 0 and the second write nothing.
static int* RuneLevel(TestDungeonToolsActiveSkillData& skill, SkillRuneType rune) {
    switch (rune) {
        case SkillRuneType::Power: return &skill.powerRuneLevel;
        case SkillRuneType::Arcane: return &skill.arcaneRuneLevel;
        case SkillRuneType::Tactic: return &skill.tacticRuneLevel;
    }
    return nullptr;
}
int TestDungeonTools::GetActiveSkillRuneLevel(const SkillId& id, SkillRuneType rune) {
    const int* level = RuneLevel(GetTestDungeonToolsActiveSkillData(id), rune);
    return level ? *level : 0;
}
void TestDungeonTools::SetActiveSkillRuneLevel(const SkillId& id, SkillRuneType rune, int to) {
    if (int* held = RuneLevel(GetTestDungeonToolsActiveSkillData(id), rune)) *held = to;
}

void TestRaidTool::Init() {
    // A list that is too short is replaced whole: with three companions, {0} becomes {1, 1, 1}.
    // One as long or longer keeps its choices.
    if (enableCompanion.size() < companionData.size()) enableCompanion.assign(companionData.size(), 1);
}

}
