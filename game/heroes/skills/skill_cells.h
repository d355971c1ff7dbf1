#pragma once
#include "engine/ui/lists.h"
#include "game/app/localization.h"
#include "game/config/skill_stats.h"
#include "game/doors/skill_signals.h"
#include "game/ui_services/highlights.h"

namespace battle {
enum class EffectPathIndex : int;
}

// What the screens of skills are made of.
namespace lobby {

// Whose skills a view shows. The hero is the screen's working copy; views never change him.
struct SkillsShown {
    Ref<MainCharacterData> hero;
    SkillPreset preset = SkillPreset::PVE;
    bool allowEdit = false;

    items::SkillEquippedData& Loadout() const { return *hero->GetPreset(preset)->skillEquippedData; }
    bool IsUnlocked(const config::ISkillStat& skill) const;
};

// An active skill with the points in its runes, or a slot that isn't open yet.
class SkillItemView : public Component {
    RECORD(SkillItemView, Component)
    FIELD(Ref<Label>, lb_shortName);
    FIELD(Ref<Label>, lb_point);
    FIELD(Ref<Label>, lb_unLocklevel);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<GameObject>, widget_point);
    FIELD(Ref<GameObject>, widget_lock);
    FIELD(Ref<GameObject>, widget_select);
    FIELD(Ref<engine::TweenScale>, TweenScale);
    FIELD(Ref<GameObject>, wgBlock);

    void Show(const SkillsShown& shown, const Ref<config::CharacterActiveSkillStat>& skill);
    void LockAndDisableIcon(int level);
    void Hide();
    void Select();
    void UnSelect() { widget_select->SetActive(false); }
    void SetActiveWgBlock(bool on) { wgBlock->SetActive(on); }
    void SetActiveWgCanSelect(bool on) { ParticelRunCircle->gameObject->SetActive(on); }

    Ref<config::CharacterActiveSkillStat> characterActiveSkillStat;  // none while it is a locked slot, or hidden

protected:
    void OnCreate() override;

private:
    void ShowLock(int level, bool isLocked);
    Ref<ui_services::ParticelRunCircle> ParticelRunCircle;
};

// Something that points are put into. Once selected it offers minus, which takes one level, and plus, which asks for
// all that are missing.
class InvestmentView : public Component {
    RECORD(InvestmentView, Component)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_level);
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<GameObject>, btn_plus);
    FIELD(Ref<Label>, lb_plus);  // how many points it takes
    FIELD(Ref<GameObject>, btn_minus);
    FIELD(Ref<GameObject>, wg_click);
    FIELD(Ref<GameObject>, wg_select);
    FIELD(Ref<GameObject>, wg_orbit);  // lights run round it, clear of the level
    FIELD(Ref<engine::TweenScale>, TweenScale);

    void SetSelected(bool selected);

protected:
    void Init(battle::EffectPathIndex effect);
    void OnDisable() override;
    void ShowLevels(const SkillsShown& shown, const Ref<config::ISkillStat>& skill, int level, int maxLevel);
    virtual void Press() = 0;
    virtual void Invest(int levels) = 0;
    virtual void Divest() = 0;

    SkillsShown shown;
    Ref<config::ISkillStat> skillStat;
    bool hasSelect = false;

private:
    void Plus();
    void Minus();

    int level = 0, maxLevel = 0;
    Ref<GameObject> fx;
    Ref<ui_services::ParticleRunAroundFx> particleRunAroundFx;
};

std::string UnlockLevelText(int level);

}
