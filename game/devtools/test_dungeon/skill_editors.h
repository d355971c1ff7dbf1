#pragma once
#include "engine/ui/touch.h"
#include "game/devtools/test_dungeon/test_dungeon_tools.h"
#include "game/heroes/skills/row_tabs.h"

namespace devtools {

// The skills of a table in their three rows, as a group of views shows them: four, four, and the rest.
class SeparateData {
public:
    template <class Skill>
    explicit SeparateData(const std::vector<Ref<Skill>>& skills) {
        for (auto& skill : skills)
            if (const int row = lobby::RowOf(*skill); row < int(rows.size())) rows[std::size_t(row)].push_back(skill);
    }
    Ref<config::ISkillStat> OfView(std::size_t index) const;  // or none

private:
    std::array<std::vector<Ref<config::ISkillStat>>, 3> rows;
};

// A row with one skill of the edited hero and what was typed for it in TestDungeonTools. It knows nothing of its scene,
// which follows its events. What is out of range is corrected, and counts once it is entered again.
class SkillEditor : public Component {
    RECORD(SkillEditor, Component)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_lock);
    FIELD(Ref<GameObject>, wg_lock);  // shown until his level opens the skill
    FIELD(Ref<GameObject>, wg_rune);  // the inputs, shown from then on
    FIELD(Ref<Sprite>, sp_icon);
    CallbackList<> UpdateData;  // something was stored or entered
    void Hide() { gameObject->SetActive(false); }
    bool IsShown() const { return gameObject->ActiveSelf(); }

protected:
    void ShowSkill(const config::ISkillStat& skill, int characterLevel);
    // The typed level, if it lies within 0 and `most`; else the input is corrected.
    static std::optional<int> LevelIn(TextInput& input, int most);
};

class TestDungeonActiveSkill : public SkillEditor {
    RECORD(TestDungeonActiveSkill, SkillEditor)
    FIELD(Ref<TextInput>, powerLevel);
    FIELD(Ref<TextInput>, arcaneLevel);
    FIELD(Ref<TextInput>, tacticLevel);
    FIELD(Ref<TextInput>, order);
    CallbackList<> updateRune;
    CallbackList<> updateOrder;

    void FillInputs(const config::CharacterActiveSkillStat& skill);  // with what was stored
    void Show(Ref<config::CharacterActiveSkillStat> skill, int characterLevel);
    void UpdateAllRune();
    void UpdateRune(TextInput& input, SkillRuneType rune);
    void UpdateOrder();

protected:
    void OnCreate() override;

private:
    Ref<config::CharacterActiveSkillStat> activeSkillStat;
};

class TestDungeonSignatureSkillView : public SkillEditor {
    RECORD(TestDungeonSignatureSkillView, SkillEditor)
    FIELD(Ref<TextInput>, level);

    void FillInputs(const config::ISkillStat& skill);
    void Show(Ref<config::ISkillStat> skill, int characterLevel);
    void UpdateRune();

protected:
    void OnCreate() override;
    virtual int GetLevel(const config::ISkillStat& skill) const;
    virtual int GetMaxLevel(const config::ISkillStat& skill) const;
    virtual void ChangeLevel(const config::ISkillStat& skill, int to);

private:
    Ref<config::ISkillStat> skillStat;
};

class TestDungeonPassiveSkill : public TestDungeonSignatureSkillView {
    RECORD(TestDungeonPassiveSkill, TestDungeonSignatureSkillView)
protected:
    int GetLevel(const config::ISkillStat& skill) const override;
    int GetMaxLevel(const config::ISkillStat& skill) const override;
    void ChangeLevel(const config::ISkillStat& skill, int to) override;
};

}
