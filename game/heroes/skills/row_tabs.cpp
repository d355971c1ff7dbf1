/*
 * Fills the tabs of signature moves and passives with one set of views, while a SkillKind supplies
 * what differs: the list of skills, their levels and the signals for points. Data runs down from
 * the tab through its rows to the skills. A press runs back up as a skill id, and the tab then
 * draws itself anew with the new selection. The views change no levels themselves; they dispatch
 * signals, and new figures appear when the tab is shown again.
 */
#include "game/heroes/skills/row_tabs.h"
#include "game/app/signals.h"
#include "game/battle/terms/effect_path_index.h"
#include "game/config/hero_config.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/ui_services/utils_screens.h"

namespace lobby {
using app::LocalizationText;
using config::ISkillStat;

// Holds no state, so one constant object per kind serves all views. Invest and Divest merely
// dispatch a signal.
struct SkillKind {
    virtual ~SkillKind() = default;
    virtual items::SkillRows SkillsInRow(const MainCharacterData& hero, int row) const = 0;
    virtual int GetCurrentLevel(const SkillsShown& shown, const ISkillStat& skill) const = 0;
    virtual int GetMaxLevel(const ISkillStat& skill) const = 0;
    virtual float GetValueInVisual(const ISkillStat& skill, int level) const = 0;  // what the level adds
    virtual void Invest(int skillId, int levels, SkillPreset preset) const = 0;
    virtual void Divest(int skillId, SkillPreset preset) const = 0;
};

// The category's number is the row, so reordering that enum would move skills to other rows.
int RowOf(const config::CharacterSignatureSkillStat& skill) { return int(skill.GetSkillCategory()); }

// Offence stands in row 0, defence in row 1 and the rest in row 2. IncreaseDef gives 1, and a code
// added later lands in row 2 unless it is listed here.
int RowOf(const config::CharacterPassiveSkillStat& skill) {
    switch (skill.GetPassiveSkillCode()) {
        using enum config::PassiveSkillCode;
        case IncreaseAttack:
        case IncreaseCritRate:
        case IncreaseCritDmg:
        case TriggerOnDealDamage: return 0;
        case IncreaseHp:
        case IncreaseDef:
        case IncreaseMagicResist:
        case IncreaseDmgReduction: return 1;
        default: return 2;
    }
}

namespace {

using Signature = config::CharacterSignatureSkillStat;
using Passive = config::CharacterPassiveSkillStat;

// The two member pointers name the methods that list the skills and look up a level. Row must
// offer MaxLevel, GetValue and multiplierOnVisual, and needs an overload of RowOf.
template <class Row, auto allOf, auto levelOf, class InvestSignal, class DivestSignal>
struct KindOf : SkillKind {
    items::SkillRows SkillsInRow(const MainCharacterData& hero, int row) const override {
        items::SkillRows skills;
        for (auto& skill : ((*config::GetConfig<config::HeroConfig>()).*allOf)(hero.groupId, hero.subId))
            if (RowOf(*skill) == row) skills.push_back(skill);
        return skills;
    }
    int GetCurrentLevel(const SkillsShown& shown, const ISkillStat& skill) const override {
        // Reads from the preset being shown, so the same skill may have different levels in two
        // presets.
        return (shown.Loadout().*levelOf)(skill.skillId);
    }
    // The cast isn't checked: the skill must be of this object's own kind. The tabs ensure it by
    // passing what SkillsInRow gave them.
    int GetMaxLevel(const ISkillStat& skill) const override { return static_cast<const Row&>(skill).MaxLevel(); }
    float GetValueInVisual(const ISkillStat& skill, int level) const override {
        auto& row = static_cast<const Row&>(skill);
        // Level 0 is the base that is subtracted. With a multiplier of 100, 0.05 at level 0 and
        // 0.20 at level 3, the gain shown is 15.
        return float(row.multiplierOnVisual * (row.GetValue(level) - row.GetValue(0)));
    }
    void Invest(int skillId, int levels, SkillPreset preset) const override {
        app::SignalManager::Get<InvestSignal>()->Dispatch(skillId, levels, preset);
    }
    void Divest(int skillId, SkillPreset preset) const override {
        app::SignalManager::Get<DivestSignal>()->Dispatch(skillId, preset);
    }
};

const KindOf<Signature, &config::HeroConfig::GetAllSignatureSkillStats,
             &items::SkillEquippedData::GetSignatureSkillLevel, InvestSkillPointToSignatureSkillSignal,
             DivestSkillPointFromSignatureSkillSignal>
    signatures;
const KindOf<Passive, &config::HeroConfig::GetAllPassiveSkillStats, &items::SkillEquippedData::GetPassiveSkillLevel,
             InvestSkillPointToPassiveSkillSignal, DivestSkillPointFromPassiveSkillSignal>
    passives;

// The width is picked by the number of skills, so three give 329. None and one share 36, and a
// count above four falls back to the first entry.
int LineWidth(std::size_t skills) {
    constexpr int widths[] = {36, 36, 182, 329, 478};
    return widths[skills < std::size(widths) ? skills : 0];
}

const Registered<AbsSkillView, AbsSkillRowView, SignatureSkillContainer, PassiveSkillContainer> registered;

}

const SkillKind& SignatureSkillContainer::Kind() const { return signatures; }
const SkillKind& PassiveSkillContainer::Kind() const { return passives; }

std::string GainText(const Ref<ISkillStat>& skill, int level) {
    // What isn't a signature move is taken for a passive, so an active skill must not come here;
    // WhatItDoes sorts those out beforehand. The cast gives both branches a common type, as the
    // two objects are of different classes.
    const SkillKind& kind = Cast<Signature>(skill) ? static_cast<const SkillKind&>(signatures) : passives;
    return Format(items::Utils::GetSkillDescription(skill), kind.GetValueInVisual(*skill, level));
}

// ---- A skill

void AbsSkillView::OnCreate() { Init(battle::EffectPathIndex::PassiveSkillLevelUp); }

void AbsSkillView::Show(const SkillKind& ofKind, const SkillsShown& whose, const Ref<ISkillStat>& skill) {
    gameObject->SetActive(true);
    gameObject->name = skill->name;
    // Kept for the later presses of plus and minus; the object it points to lives as long as the
    // program.
    kind = &ofKind;
    // Has to precede the lock lines below, since it sets the member shown that they ask.
    ShowLevels(whose, skill, kind->GetCurrentLevel(whose, *skill), kind->GetMaxLevel(*skill));
    lb_name->text = items::Utils::GetSkillName(skill);
    lb_unlockLevel->text = UnlockLevelText(skill->unlockLevel);
    items::Utils::GetSkillIcon(skill, sp_icon);
    wg_level->SetActive(shown.IsUnlocked(*skill));
    wg_lock->SetActive(!shown.IsUnlocked(*skill));
}

// Deselecting doesn't touch skillStat, so a view that is already hidden may be hidden again.
void AbsSkillView::Hide() {
    SetSelected(false);
    gameObject->SetActive(false);
    skillStat = nullptr;
}

void AbsSkillView::Invest(int levels) { kind->Invest(skillStat->skillId, levels, shown.preset); }
void AbsSkillView::Divest() { kind->Divest(skillStat->skillId, shown.preset); }

// ---- A row

void AbsSkillRowView::OnCreate() {
    for (auto& place : table) {
        auto view = items::Utils::InstantiatePrefab<AbsSkillView>("GUIPrefabs/Skill/SignatureSkillView", place);
        // Passes the id up to the tab, for the selection is kept there and not in the row.
        view->OnSelect.Add(this, [this](int skillId) { OnSelect(skillId); });
        signatureSkillViews.push_back(view);
    }
}

void AbsSkillRowView::Show(const SkillKind& kind, const SkillsShown& shown, const items::SkillRows& skills,
                           int curSkillSelected) {
    for (std::size_t place = 0; auto& view : signatureSkillViews) {
        // The place stops at the number of skills, so the remaining views are hidden too: with two
        // skills and four views, the last two go.
        if (place == skills.size()) {
            view->Hide();
            continue;
        }
        view->Show(kind, shown, skills[place]);
        // Follows Show, because the buttons depend on the skill and level it has just set. The
        // place moves on here, after its last use.
        view->SetSelected(skills[place++]->skillId == curSkillSelected);
    }
    if (line) line->SetSize(LineWidth(skills.size()), line->Height());
}

// ---- A tab

void AbsSkillContainer::OnCreate() {
    for (auto& row : rows) row->OnSelect.Add(this, &AbsSkillContainer::Select);
}

// Redraws the three rows and the details of the selected skill. It can be called repeatedly, as
// the selection survives.
void AbsSkillContainer::Show(const SkillsShown& whose) {
    gameObject->SetActive(true);
    shown = whose;
    for (int number = 0; auto& row : rows) {
        const items::SkillRows skills = Kind().SkillsInRow(*shown.hero, number++);
        // Zero means that nothing is selected yet, so it can't be a skill's id. The first skill of
        // the first row that has one is then chosen.
        if (curSkillId == 0 && !skills.empty()) curSkillId = skills.front()->skillId;
        row->Show(Kind(), shown, skills, curSkillId);
        for (auto& skill : skills)
            if (skill->skillId == curSkillId) ShowValue(skill);
    }
}

void AbsSkillContainer::Select(int skillId) {
    curSkillId = skillId;
    // Everything is redrawn so that the former selection loses its mark. Show assigns its argument
    // to shown, and the copy keeps the two from being the same object.
    Show(SkillsShown(shown));
}

// At level 4 of 5 it shows the gains of levels 4 and 5; at level 5 the second text says that the
// maximum is reached. At level 0 the first text says that nothing is invested.
void AbsSkillContainer::ShowValue(const Ref<ISkillStat>& skill) {
    const int level = Kind().GetCurrentLevel(shown, *skill);
    const bool isHighest = level >= Kind().GetMaxLevel(*skill);
    lb_name->text = items::Utils::GetSkillName(skill);
    items::Utils::GetSkillIcon(skill, sp_icon);
    lb_current->text = level == 0 ? LocalizationText::GetString("UNINVESTED_SKILL") : GainText(skill, level);
    lb_next->text = isHighest ? LocalizationText::GetString("SKILL_MAX_LEVEL") : GainText(skill, level + 1);
}

}
