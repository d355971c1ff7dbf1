#pragma once
#include "game/config/skill_stats.h"
#include "game/records/scenario_difficulty.h"

namespace devtools {
using namespace engine;
using items::SkillRuneType;

// The chosen one; NORMAL, with a word in the log, for what is none.
config::ScenarioDifficulty DifficultyOf(const std::string& name);

// What was typed for one skill. The id names the hero too: 1_1_1003.
struct TestDungeonToolsActiveSkillData {
    RECORD(TestDungeonToolsActiveSkillData)
    FIELD(std::string, skillId);
    FIELD(int, powerRuneLevel) = 0;
    FIELD(int, tacticRuneLevel) = 0;
    FIELD(int, arcaneRuneLevel) = 0;
    FIELD(int, skillOrder) = 0;
};
struct TestDungeonToolSignatureSkillData {
    RECORD(TestDungeonToolSignatureSkillData)
    FIELD(std::string, skillId);
    FIELD(int, level) = 0;
};
struct TestDungeonToolPassiveSkillData : TestDungeonToolSignatureSkillData {
    RECORD(TestDungeonToolPassiveSkillData, TestDungeonToolSignatureSkillData)
};

// The hero of the test dungeon, as he was last typed in. It holds until the game ends.
class TestDungeonTools : public Object {
    RECORD(TestDungeonTools)
    FIELD(int, groupdId) = 1;
    FIELD(int, subId) = 1;
    FIELD(int, level) = 1;
    FIELD(int, helmetStat) = 0;  // the main stat of what the hero wears; below 1 the slot is empty
    FIELD(int, armorStat) = 0;
    FIELD(int, pantStat) = 0;
    FIELD(int, weaponStat) = 0;
    FIELD(int, amuletStat) = 0;
    FIELD(int, ringStat) = 0;
    FIELD(int, petGroupId) = 1001;
    FIELD(int, petSubId) = 2;
    FIELD(int, ancientId1) = -1;
    FIELD(int, ancientLv1) = 1;
    FIELD(int, ancientId2) = -1;
    FIELD(int, ancientLv2) = 1;
    FIELD(std::vector<TestDungeonToolsActiveSkillData>, ActiveSkillDatas);
    FIELD(std::vector<TestDungeonToolSignatureSkillData>, SignatureSkillDatas);
    FIELD(std::vector<TestDungeonToolPassiveSkillData>, PassiveSkillDatas);
    FIELD(int, dungeonId) = 0;  // entered last

    static Ref<TestDungeonTools> Get();

    // A skill that nothing was typed for gets an entry of zeros. The references hold until the next one does.
    using SkillId = items::SkillConfigId;
    TestDungeonToolsActiveSkillData& GetTestDungeonToolsActiveSkillData(const SkillId& id);
    TestDungeonToolSignatureSkillData& GetTestDungeonToolsSignatureSkillData(const SkillId& id);
    TestDungeonToolPassiveSkillData& GetTestDungeonToolPassiveSkillData(const SkillId& id);

    int GetActiveSkillOrder(const SkillId& id) { return GetTestDungeonToolsActiveSkillData(id).skillOrder; }
    int GetActiveSkillRuneLevel(const SkillId& id, SkillRuneType rune);
    int GetSignatureSkillLevel(const SkillId& id) { return GetTestDungeonToolsSignatureSkillData(id).level; }
    int GetPassiveSkillLevel(const SkillId& id) { return GetTestDungeonToolPassiveSkillData(id).level; }
    void SetActiveSkillOrder(const SkillId& id, int order) {
        GetTestDungeonToolsActiveSkillData(id).skillOrder = order;
    }
    void SetActiveSkillRuneLevel(const SkillId& id, SkillRuneType rune, int level);
    void SetSignatureSkillLevel(const SkillId& id, int level) {
        GetTestDungeonToolsSignatureSkillData(id).level = level;
    }
    void SetPassiveSkillLevel(const SkillId& id, int level) { GetTestDungeonToolPassiveSkillData(id).level = level; }
};

// The party of the raid's test scenes.
class TestRaidTool : public Object {
    RECORD(TestRaidTool)
    FIELD(bool, testMode) = false;
    FIELD(int, seasonId) = 0;
    FIELD(std::string, mainCharacterData);           // the hero, as JSON
    FIELD(std::vector<std::string>, companionData);  // one for each companion's place
    FIELD(std::vector<int>, enableCompanion);        // 1: the companion takes part

    static Ref<TestRaidTool> Get();
    void Init();  // all companions take part, where that isn't said for each
};

}
