#pragma once
#include "game/config/skill_stats.h"
#include "game/devtools/test_dungeon/skill_editors.h"
#include "game/records/character_data.h"

// The skills of the hero editor. What is typed in goes straight into the hero's loadout for duels.
namespace devtools {

using Hero = Ref<player_data::MainCharacterData>;

class PvpTestActiveSkill : public SkillEditor {
    RECORD(PvpTestActiveSkill, SkillEditor)
    FIELD(Ref<TextInput>, powerLevel);
    FIELD(Ref<TextInput>, arcaneLevel);
    FIELD(Ref<TextInput>, tacticLevel);
    FIELD(Ref<TextInput>, order);  // in the loadout, from 1 on

    void Show(const Hero& hero, const Ref<config::CharacterActiveSkillStat>& skill, int characterLevel);
    void UpdateAllRune();
    void UpdateOrder();  // slot 4 is for an ultimate, and for nothing else

protected:
    void OnCreate() override;

private:
    void UpdateRune(TextInput& input, items::SkillRuneType rune);
    Hero mainCharacterData;
    Ref<config::CharacterActiveSkillStat> activeSkillStat;
};

class PvpTestSignatureSkill : public SkillEditor {
    RECORD(PvpTestSignatureSkill, SkillEditor)
    FIELD(Ref<TextInput>, level);

    void Show(const Hero& hero, const Ref<config::ISkillStat>& skill, int characterLevel);

protected:
    void OnCreate() override;
    virtual int GetLevel(const config::ISkillStat& skill) const;
    virtual int GetMaxLevel(const config::ISkillStat& skill) const;
    virtual void ChangeLevel(const config::ISkillStat& skill, int to);
    Hero mainCharacterData;

private:
    void UpdateLevel();
    Ref<config::ISkillStat> skillStat;
};

class PvpTestPassiveSkill : public PvpTestSignatureSkill {
    RECORD(PvpTestPassiveSkill, PvpTestSignatureSkill)
protected:
    int GetLevel(const config::ISkillStat& skill) const override;
    int GetMaxLevel(const config::ISkillStat& skill) const override;
    void ChangeLevel(const config::ISkillStat& skill, int to) override;
};

// All skills of a hero, in a window over the editor.
class PvpTestSkillContainer : public Component {
    RECORD(PvpTestSkillContainer, Component)
    FIELD(Ref<GameObject>, wg_more);
    FIELD(Ref<GameObject>, btn_more);
    FIELD(Ref<GameObject>, btn_closeMore);
    FIELD(Ref<GameObject>, table_active);
    FIELD(Ref<GameObject>, table_signature);  // three rows: 4 views, 4, and the rest
    FIELD(Ref<GameObject>, table_passive);    // three rows: 4 views, 4, and the rest
    CallbackList<> onEdit;

    void Show(const Hero& hero);

protected:
    void OnCreate() override;

private:
    std::vector<Ref<PvpTestActiveSkill>> activeSkills;
    std::vector<Ref<PvpTestSignatureSkill>> signatureSkillViews, passiveSkills;
};

}
