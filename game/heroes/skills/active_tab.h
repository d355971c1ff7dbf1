/*
 * Declares the components of the tab, which pass data down and clicks up. ActiveSkillContainer
 * gives one SkillsShown to its parts; cells and rune views announce a click through OnSelect, and
 * the container that listens marks the chosen one with SetSelected. What is selected is remembered
 * by the containers, not by the cells or runes, and is reset when they are disabled.
 */
#pragma once
#include "game/heroes/skills/skill_cells.h"

// The tab of active skills: eight cells, and the selected one's description and runes.
namespace lobby {

// What it does with the points and the weapon of the hero; without one, by itself.
std::string DescriptionOf(const Ref<config::CharacterActiveSkillStat>& skill, const SkillsShown& shown);

class ActiveSkillItemView : public Component {
    RECORD(ActiveSkillItemView, Component)
    FIELD(Ref<lobby::SkillItemView>, SkillItemView);
    FIELD(Ref<GameObject>, wg_active);
    FIELD(Ref<Sprite>, sp_bg);
    FIELD(Ref<GameObject>, wgEquipped);
    FIELD(Ref<GameObject>, wgInfo);
    FIELD(Ref<GameObject>, wgCommingSoon);  // in its place for a skill that is not enabled
    CallbackList<int> OnSelect;

    void Show(const SkillsShown& shown, const Ref<config::CharacterActiveSkillStat>& skill, bool enable = true);
    void Hide();
    // Changes only the mark and does not call OnSelect, so a container can mark its cells while it
    // handles a selection.
    void SetSelected(bool selected) { wg_active->SetActive(selected); }
    int SkillId() const;  // 0 while it is hidden

protected:
    void OnCreate() override;

private:
    // Set by each Show and read when the cell is clicked: if false, the click is refused and the
    // selection stays.
    bool enableInfo = true;
};

class ActiveSkillDescriptionContainer : public Component {
    RECORD(ActiveSkillDescriptionContainer, Component)
    FIELD(Ref<Label>, lb_skillDesc);
    // Keeps nothing, so it has to be called again whenever skill, points or weapon change. It
    // needs a hero.
    void Show(const SkillsShown& shown, const Ref<config::CharacterActiveSkillStat>& skill);
};

class ActiveSkillRuneView : public InvestmentView {
    RECORD(ActiveSkillRuneView, InvestmentView)
    FIELD(SkillRuneType, type) = SkillRuneType::Power;
    CallbackList<SkillRuneType> OnSelect;

    void Show(const SkillsShown& shown, const Ref<config::CharacterActiveSkillStat>& skill);

protected:
    void OnCreate() override;
    void Press() override { OnSelect(type); }
    void Invest(int levels) override;
    void Divest() override;
};

class ActiveSkillRuneContainer : public Component {
    RECORD(ActiveSkillRuneContainer, Component)
    FIELD(std::vector<Ref<ActiveSkillRuneView>>, runes);
    FIELD(Ref<Label>, lb_currentLevelDesc);
    FIELD(Ref<Label>, lb_nextLevelDesc);

    void Show(const SkillsShown& shown, const Ref<config::CharacterActiveSkillStat>& skill);
    void ClickRun(SkillRuneType runeType);

protected:
    void OnCreate() override;
    // A tab opened again starts with the power rune, while repeated calls of Show leave the choice
    // alone.
    void OnDisable() override { currentRuneSelect = SkillRuneType::Power; }

private:
    void UpdateDescription();
    // The gain over level 0, as text, for the rune now selected.
    std::string GainAt(int level) const;

    // This and the skill below are kept from the last Show, because a click on a rune brings only
    // its type.
    SkillsShown shown;
    Ref<config::CharacterActiveSkillStat> characterActiveSkillStat;
    SkillRuneType currentRuneSelect = SkillRuneType::Power;
};

// It keeps its selection while it is shown again and again, and forgets it when hidden.
class ActiveSkillContainer : public Component {
    RECORD(ActiveSkillContainer, Component)
    FIELD(Ref<lobby::ActiveSkillDescriptionContainer>, ActiveSkillDescriptionContainer);
    // The field hides the type of the same name inside the class, so the type needs its namespace.
    FIELD(Ref<lobby::ActiveSkillRuneContainer>, ActiveSkillRuneContainer);
    FIELD(Ref<Table>, table_skill);
    FIELD(Ref<GameObject>, wg_WeaponSkill);
    FIELD(Ref<Label>, lb_weaponSkill);

    void Show(const SkillsShown& shown);
    void Hide() { gameObject->SetActive(false); }
    void SelectSkill(int skillId);

protected:
    void OnCreate() override;
    void OnDisable() override { skillIdSelected = 0; }

private:
    void UpdateWeaponSkillStats(const Ref<config::CharacterActiveSkillStat>& skill);

    // Created once in OnCreate and filled anew by each Show; cells without a skill are hidden, not
    // removed.
    std::vector<Ref<ActiveSkillItemView>> activeSkillItemViews;
    SkillsShown shown;
    // 0 means that nothing is chosen, and Show then takes the hero's first skill.
    int skillIdSelected = 0;
};

}
