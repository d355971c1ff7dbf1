/*
 * Draws the cells from which the skill screens are built: one for an active skill or locked slot,
 * and a base for skills that take points. The latter keeps what ShowLevels gave it, and
 * SetSelected then decides from that which buttons to offer. Plus and minus check the conditions,
 * play the effect and leave the change itself to Invest and Divest of the derived class. Init has
 * to run before a selection, since it creates the effects.
 */
#include "game/heroes/skills/skill_cells.h"
#include "game/app/service.h"
#include "game/battle/effects/effect_table.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/sound_manager.h"

namespace lobby {
using namespace ui_services;

static const Registered<SkillItemView> registered;

bool SkillsShown::IsUnlocked(const config::ISkillStat& skill) const {
    return skill.IsUnlock(player_data::UserDataUtils::GetCharacterLevel(*hero));
}

std::string UnlockLevelText(int level) {
    return fmt::format("[b]{}. {}[/b]", LocalizationText::GetString("LV"), level);
}

// ---- An active skill

static constexpr int iconSize = 82, lockSize = 48;

void SkillItemView::OnCreate() {
    ParticelRunCircle = Utils::SpawnParticleRunCircleFx(sp_icon->gameObject);
    // Half the icon is 41, so the circle has a radius of 45 and runs just outside it.
    ParticelRunCircle->radius = iconSize / 2 + 4;
    SetActiveWgCanSelect(false);
}

void SkillItemView::Show(const SkillsShown& shown, const Ref<config::CharacterActiveSkillStat>& skill) {
    gameObject->SetActive(true);
    characterActiveSkillStat = skill;
    auto& runes = shown.Loadout().GetActiveSkillRuneData(skill->skillId);
    lb_shortName->text = items::Utils::GetActiveSkillName(skill);
    lb_point->text = fmt::format("[b]{}[/b]", runes.powerRuneLevel + runes.arcaneRuneLevel + runes.tacticRuneLevel);
    items::Utils::GetActiveSkillIcon(skill, sp_icon);
    // The same sprite may have been shrunk to 48 for a locked slot, so the size is set again.
    sp_icon->SetSize(iconSize, iconSize);
    ShowLock(skill->unlockLevel, !shown.IsUnlocked(*skill));
}

// Leaves the cell without a skill, by which a slot that isn't open can be told from a locked
// skill.
void SkillItemView::LockAndDisableIcon(int level) {
    characterActiveSkillStat = nullptr;
    lb_shortName->text = "";
    items::Utils::UpdateIcon(sp_icon, "icon_lock", items::AtlasName::ICON_ATLAS);
    sp_icon->SetSize(lockSize, lockSize);
    ShowLock(level, true);
}

void SkillItemView::ShowLock(int level, bool isLocked) {
    lb_unLocklevel->text = UnlockLevelText(level);
    // The empty material takes off the grey that an earlier lock may have left.
    sp_icon->material = isLocked ? Assets::Load<Material>("Materials/UI/GrayScale") : Ref<Material>();
    widget_lock->SetActive(isLocked);
    widget_point->SetActive(!isLocked);
    // Showing a cell drops its selection and its block, so both must be set after Show.
    UnSelect();
    SetActiveWgBlock(false);
}

void SkillItemView::Hide() {
    gameObject->SetActive(false);
    characterActiveSkillStat = nullptr;
}

void SkillItemView::Select() {
    widget_select->SetActive(true);
    TweenScale->Restart();
}

// ---- Points

void InvestmentView::Init(battle::EffectPathIndex effect) {
    OnClick(wg_click).Add(this, &InvestmentView::Press);
    OnClick(btn_plus).Add(this, &InvestmentView::Plus);
    OnClick(btn_minus).Add(this, &InvestmentView::Minus);
    fx = battle::InstantiateUIFx(effect, sp_icon->gameObject, 1, true);
    // The effect is made once and kept inactive until points are put in or taken out.
    fx->SetActive(false);
    particleRunAroundFx = Utils::SpawnParticleRunAroundFx(wg_orbit);
    particleRunAroundFx->Setup(wg_orbit, 0.6f, 2, true);
}

// When the screen is reopened, the effect must not play again, but the lights must, for they have stopped.
void InvestmentView::OnDisable() {
    fx->SetActive(false);
    hasSelect = false;
}

void InvestmentView::ShowLevels(const SkillsShown& whose, const Ref<config::ISkillStat>& skill, int now, int most) {
    shown = whose;
    skillStat = skill;
    level = now;
    maxLevel = most;
    lb_level->text = fmt::format("[b]{}/{}[/b]", level, maxLevel);
    const int left = items::SkillDataUtils::GetSkillPointRemaining(*shown.hero, shown.preset);
    // The label names what can be afforded of the missing levels: 3 points at level 2 of 10 give
    // +3, and no points still give +1. The inner max keeps the upper bound at 1 when the level is
    // at its maximum, since clamp needs bounds in order.
    lb_plus->text = fmt::format("+{}", std::clamp(left, 1, std::max(1, maxLevel - level)));
}

void InvestmentView::SetSelected(bool selected) {
    // Asks for selected first, so skillStat may be null when a view is deselected.
    const bool canChange = selected && shown.allowEdit && shown.IsUnlocked(*skillStat);
    btn_minus->SetActive(canChange && level > 0);
    btn_plus->SetActive(canChange && level < maxLevel);
    wg_select->SetActive(selected);
    if (!selected) particleRunAroundFx->Stop();
    // Starts the animation only when the selection is new, so a redraw after investing doesn't
    // replay it.
    if (selected && !hasSelect) {
        TweenScale->Restart();
        particleRunAroundFx->Play();
    }
    hasSelect = selected;
}

void InvestmentView::Plus() {
    if (!shown.allowEdit) return;
    if (items::SkillDataUtils::GetSkillPointRemaining(*shown.hero, shown.preset) < 1)
        return Refuse("NOT_ENOUGH_SKILL_POINT");
    Utils::PlayEffect(fx);
    app::Service::Get<SoundManager>()->PlaySfx(UISfx::INVEST_SKILL);
    // Asks for the levels still missing, such as 8 at level 2 of 10, and not for the points left.
    Invest(maxLevel - level);
}

void InvestmentView::Minus() {
    // With nothing invested it returns silently. The level isn't lowered here but read anew at the
    // next ShowLevels.
    if (!shown.allowEdit || level < 1) return;
    Utils::PlayEffect(fx);
    Divest();
}

}
