#pragma once
#include "game/records/items/item_types.h"
#include "game/records/items/skill_config_id.h"

namespace items {

// Points that a hero has put into his skills. The keys are skill ids in decimal: 1003.
struct ActiveSkillRuneData {
    RECORD(ActiveSkillRuneData)
    FIELD(int, arcaneRuneLevel) = 0;
    FIELD(int, tacticRuneLevel) = 0;
    FIELD(int, powerRuneLevel) = 0;
    int GetRuneLevel(SkillRuneType rune) const;
    void SetRunLevel(SkillRuneType rune, int level);
};
struct SignatureSkillLevelData {
    RECORD(SignatureSkillLevelData)
    FIELD(int, level) = 0;
};
struct PassiveSkillLevelData {
    RECORD(PassiveSkillLevelData)
    FIELD(int, level) = 0;
};

bool IsUltimateSkill(int skillId);

// One loadout. Asking for a level adds an entry of 0 where there is none; investing checks no budget.
class SkillEquippedData : public Object {
    RECORD(SkillEquippedData)
    FIELD(std::vector<int>, listActiveSkillEquipped);  // slot 1 first; slot 4 is for an ultimate
    FIELD(OrderedMap<ActiveSkillRuneData>, activeSkillRuneData);
    FIELD(OrderedMap<SignatureSkillLevelData>, signatureSkillLevelDatas);
    FIELD(OrderedMap<PassiveSkillLevelData>, passiveSkillLevelDatas);

    void EquipSkill(int skillId, int index);  // an ultimate goes to slot 4 whatever the index, once three are filled
    void ResetListSkillEquipped() { listActiveSkillEquipped.clear(); }

    ActiveSkillRuneData& GetActiveSkillRuneData(int skillId) { return activeSkillRuneData[std::to_string(skillId)]; }
    int GetRuneLevel(int skillId, SkillRuneType rune) { return GetActiveSkillRuneData(skillId).GetRuneLevel(rune); }
    void SetRuneLevel(int skillId, SkillRuneType rune, int level);
    void InvestToRuneOfSkill(int skillId, SkillRuneType rune, int value);
    void DivestRuneOfSkill(int skillId, SkillRuneType rune);

    SignatureSkillLevelData& GetSignatureSkillLevelData(int skillId);
    int GetSignatureSkillLevel(int skillId) { return GetSignatureSkillLevelData(skillId).level; }
    void SetSignatureSkillLevel(int skillId, int level) { GetSignatureSkillLevelData(skillId).level = level; }
    void InvestSignatureSkill(int skillId, int value) { GetSignatureSkillLevelData(skillId).level += value; }
    void DivestSignatureSkill(int skillId);

    PassiveSkillLevelData& GetPassiveSkillLevelData(int skillId);
    int GetPassiveSkillLevel(int skillId) { return GetPassiveSkillLevelData(skillId).level; }
    void SetPassiveSkillLevel(int skillId, int level) { GetPassiveSkillLevelData(skillId).level = level; }
    bool IsPassiveSkillLearnt(int skillId) { return GetPassiveSkillLevel(skillId) > 0; }
    void InvestPassiveSkill(int skillId, int value) { GetPassiveSkillLevelData(skillId).level += value; }
    void DivestPassiveSkill(int skillId);

    int GetPointInvested() const;
    void Reset();  // all levels to 0; what is equipped stays

    Ref<SkillEquippedData> Clone() const;
    void UpdateData(const SkillEquippedData& other);
    // Whether the two differ in their slots or in a level of one of the named skills.
    bool HasModifyData(SkillEquippedData& other, const std::vector<int>& activeSkills,
                       const std::vector<int>& signatureSkills, const std::vector<int>& passiveSkills);
};

class CharacterSkillData;

ENUM(SkillPreset, PVE = 0, PVP)

// The skills equipped for one way of playing.
class SkillAndEquipmentPresetData : public Object {
    RECORD(SkillAndEquipmentPresetData)
    FIELD(Ref<SkillEquippedData>, skillEquippedData) = Make<SkillEquippedData>();
    FIELD(bool, hasInited) = false;
    void Init() { hasInited = true; }
    bool HasInited() const { return hasInited; }
    const Ref<SkillEquippedData>& GetSkillEquippedData() const { return skillEquippedData; }

    // Each fills it, and so initialises it: from a hero's loadout of before the presets, or from another preset.
    void TransferData(const CharacterSkillData& old);
    void TransferData(const SkillAndEquipmentPresetData& other);
};

class CharacterSkillData : public Object {
    RECORD(CharacterSkillData)
    FIELD(std::vector<int>, listActiveSkillEquipped);                      // from before there were presets
    FIELD(OrderedMap<ActiveSkillRuneData>, activeSkillRuneData);           // from before there were presets
    FIELD(OrderedMap<SignatureSkillLevelData>, signatureSkillLevelDatas);  // from before there were presets
    FIELD(OrderedMap<PassiveSkillLevelData>, passiveSkillLevelDatas);      // from before there were presets
    FIELD(int, controllerLayoutId) = -1;
    FIELD(bool, isPvpSkillGuideNotified) = false;
    FIELD(int, pointBylevel) = 0;
    FIELD(int, pointBonus) = 0;

    void AddPointBonus(int points) { pointBonus += std::abs(points); }
    void AddSkillPointByLevel(int points) { pointBylevel += std::abs(points); }
    int GetPointNormal() const { return pointBylevel + pointBonus; }
    void ResetListSkillEquipped() { listActiveSkillEquipped.clear(); }
    Ref<CharacterSkillData> Clone() const;  // of the points alone

    void SetControllerLayoutId(int id) { controllerLayoutId = id; }
    int GetControllerLayoutId() const;  // the device's default until the player has chosen
    void NotifyPvpSkillGuide() { isPvpSkillGuideNotified = true; }
    bool IsPvpSkillGuideNotified() const { return isPvpSkillGuideNotified; }
};

class MasteryLevelData : public Object {
    RECORD(MasteryLevelData)
    FIELD(int, masteryId) = 0;
    FIELD(int, expObscuredInt) = 0;
    FIELD(int, levelObscuredInt) = 0;  // of older saves

    void AddExp(int exp);
    void ResetExp() { expObscuredInt = 0; }
};
class MasteryData : public Object {
    RECORD(MasteryData)
    FIELD(std::vector<Ref<MasteryLevelData>>, masteryLevelDatas);  // by id
    Ref<MasteryLevelData> GetMasteryLevelData(int masteryId);      // made when it is missing
};

}
