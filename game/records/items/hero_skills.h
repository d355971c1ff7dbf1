#pragma once
#include "game/records/items/item_types.h"

namespace items {

// Points that a hero has put into his skills. The keys are skill ids in decimal: 1003.
struct ActiveSkillRuneData {
    RECORD(ActiveSkillRuneData)
    FIELD(int, arcaneRuneLevel) = 0;
    FIELD(int, tacticRuneLevel) = 0;
    FIELD(int, powerRuneLevel) = 0;
};
struct SignatureSkillLevelData {
    RECORD(SignatureSkillLevelData)
    FIELD(int, level) = 0;
};
struct PassiveSkillLevelData {
    RECORD(PassiveSkillLevelData)
    FIELD(int, level) = 0;
};

class SkillEquippedData : public Object {
    RECORD(SkillEquippedData)
    FIELD(std::vector<int>, listActiveSkillEquipped);  // slot 1 first; slot 4 is for an ultimate
    FIELD(OrderedMap<ActiveSkillRuneData>, activeSkillRuneData);
    FIELD(OrderedMap<SignatureSkillLevelData>, signatureSkillLevelDatas);
    FIELD(OrderedMap<PassiveSkillLevelData>, passiveSkillLevelDatas);
};

ENUM(SkillPreset, PVE = 0, PVP)

// The skills equipped for one way of playing.
class SkillAndEquipmentPresetData : public Object {
    RECORD(SkillAndEquipmentPresetData)
    FIELD(Ref<SkillEquippedData>, skillEquippedData) = Make<SkillEquippedData>();
    FIELD(bool, hasInited) = false;
    void Init() { hasInited = true; }
    bool HasInited() const { return hasInited; }
};

class CharacterSkillData : public Object {
    RECORD(CharacterSkillData)
    FIELD(std::vector<int>, listActiveSkillEquipped);  // these four are from before there were presets
    FIELD(OrderedMap<ActiveSkillRuneData>, activeSkillRuneData);
    FIELD(OrderedMap<SignatureSkillLevelData>, signatureSkillLevelDatas);
    FIELD(OrderedMap<PassiveSkillLevelData>, passiveSkillLevelDatas);
    FIELD(int, controllerLayoutId) = -1;
    FIELD(bool, isPvpSkillGuideNotified) = false;
    FIELD(int, pointBylevel) = 0;
    FIELD(int, pointBonus) = 0;

    void AddPointBonus(int points) { pointBonus += std::abs(points); }
    void AddSkillPointByLevel(int points) { pointBylevel += std::abs(points); }
    int GetPointNormal() const { return pointBylevel + pointBonus; }
};

class MasteryLevelData : public Object {
    RECORD(MasteryLevelData)
    FIELD(int, masteryId) = 0;
    FIELD(int, expObscuredInt) = 0;
    FIELD(int, levelObscuredInt) = 0;  // of older saves
};
class MasteryData : public Object {
    RECORD(MasteryData)
    FIELD(std::vector<Ref<MasteryLevelData>>, masteryLevelDatas);  // by id
};

}
