#pragma once
#include "game/heroes/skills/skill_cells.h"
#include "game/player_data/skill_data_utils.h"

// The tabs of signature moves and of passives: three rows of up to four skills, and what the selected one gives.
namespace lobby {

// The row of a tab that shows the skill, from 0 on; jumps stand in none of the three.
int RowOf(const config::CharacterSignatureSkillStat& skill);
int RowOf(const config::CharacterPassiveSkillStat& skill);

// What a move or a talent gives at a level, in the player's language.
std::string GainText(const Ref<config::ISkillStat>& skill, int level);

// How the two kinds differ.
struct SkillKind;

class AbsSkillView : public InvestmentView {
    RECORD(AbsSkillView, InvestmentView)
    FIELD(Ref<Label>, lb_unlockLevel);
    FIELD(Ref<GameObject>, wg_lock);
    FIELD(Ref<GameObject>, wg_level);
    CallbackList<int> OnSelect;

    void Show(const SkillKind& kind, const SkillsShown& shown, const Ref<config::ISkillStat>& skill);
    void Hide();

protected:
    void OnCreate() override;
    void Press() override { OnSelect(skillStat->skillId); }
    void Invest(int levels) override;
    void Divest() override;

private:
    const SkillKind* kind = nullptr;
};

class AbsSkillRowView : public Component {
    RECORD(AbsSkillRowView, Component)
    FIELD(std::vector<Ref<GameObject>>, table);  // the places of its views
    FIELD(Ref<Widget>, line);                    // joins them; may be none
    CallbackList<int> OnSelect;

    void Show(const SkillKind& kind, const SkillsShown& shown, const items::SkillRows& skills, int curSkillSelected);

protected:
    void OnCreate() override;

private:
    std::vector<Ref<AbsSkillView>> signatureSkillViews;
};

// It keeps its selection while it is shown again and again, and forgets it when hidden.
class AbsSkillContainer : public Component {
    RECORD(AbsSkillContainer, Component)
    FIELD(std::vector<Ref<AbsSkillRowView>>, rows);
    FIELD(Ref<Sprite>, sp_icon);  // of the chosen one, beside its name
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_current);
    FIELD(Ref<Label>, lb_next);

    void Show(const SkillsShown& shown);
    void Hide() { gameObject->SetActive(false); }
    void Select(int skillId);

protected:
    void OnCreate() override;
    void OnDisable() override { curSkillId = 0; }
    virtual const SkillKind& Kind() const = 0;

private:
    void ShowValue(const Ref<config::ISkillStat>& skill);

    SkillsShown shown;
    int curSkillId = 0;
};

class SignatureSkillContainer : public AbsSkillContainer {
    RECORD(SignatureSkillContainer, AbsSkillContainer)
    const SkillKind& Kind() const override;
};

class PassiveSkillContainer : public AbsSkillContainer {
    RECORD(PassiveSkillContainer, AbsSkillContainer)
    const SkillKind& Kind() const override;
};

}
