/*
 * Fills the tab of a hero's active skills and keeps its parts in step with the selected skill.
 * ActiveSkillContainer::Show hands one SkillsShown to the cells and ends in SelectSkill, which a
 * click on a cell reaches too; from there the description, the weapon line and the runes are all
 * refreshed for the same skill. The figures join three sources: the skill's own stats, the rune
 * levels in the loadout and the weapon worn, and the helpers at the top turn them into percents
 * and coloured text. Investing and divesting only send signals, and rune levels are read from the
 * loadout again whenever something is shown.
 */
#include "game/heroes/skills/active_tab.h"
#include "game/app/level_text.h"
#include "game/app/signals.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/skills/core/buffs.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/terms/effect_path_index.h"
#include "game/config/hero_config.h"
#include "game/config/items/generation_tables.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/tutorial/anchors.h"
#include "game/ui_services/common_popups.h"

namespace lobby {
namespace {

using app::LocalizationText;
using app::SignalManager;
using Skill = config::CharacterActiveSkillStat;
namespace EquipmentTools = items::EquipmentTools;

constexpr int cellCount = 8;

const Registered<ActiveSkillItemView, ActiveSkillDescriptionContainer, ActiveSkillRuneView, ActiveSkillRuneContainer,
                 ActiveSkillContainer>
    registered;

Ref<config::HeroConfig> Heroes() { return config::GetConfig<config::HeroConfig>(); }
std::string Text(std::string_view key) { return LocalizationText::GetString(key); }

// Tables are written in decimals, which doubles fall just short of.
int Percent(double share) { return ToWhole(share * 100 + 1e-6); }

bool IsBlessing(const Skill& skill) { return skill.Id().ParseConfigId() == config::blessingOfDawn; }
bool IsArcaneForm(const Skill& skill) { return skill.Id().ParseConfigId() == config::arcaneFormSkillId; }

// The power is a share, 0.1 for 10 percent, while the cooldown reduction is in the unit of the
// skill's cooldown and is added to other reductions as it is.
struct WeaponBonus {
    int level = 0;  // 0: his weapon adds nothing to the skill
    double power = 0;
    float cooldownReduction = 0;
};

WeaponBonus WeaponBonusOf(const MainCharacterData& hero, const Ref<Skill>& skill) {
    auto entry = EquipmentTools::GetEquipmentSkillInfoWithSkill(hero, skill);
    // All zeros, so callers can add the bonus without asking whether there is one.
    if (!entry) return {};
    auto* stats = EquipmentTools::GetJsonEquipmentDropConfig(hero.groupId)->FindWeaponActiveSkillStats(*entry);
    return {entry->lv, stats->power, float(stats->cooldownReduction)};
}

// What points and weapon add.
int BonusPower(const Ref<Skill>& skill, const SkillsShown& shown) {
    // Without a hero there are neither points nor a weapon, and the description shows the skill's
    // own power.
    if (!shown.hero) return 0;
    const int level = shown.Loadout().GetRuneLevel(skill->skillId, SkillRuneType::Power);
    // GetValue gives the whole power at a level, so the skill's own is taken off: 1.5 at that
    // level less a scalePower of 1.2 leaves 0.3.
    const double byPoints = skill->GetValue(SkillRuneType::Power, level) - skill->scalePower;
    // Both parts are added before they are cut to a whole percent. 0.105 by points and 0.105 by
    // the weapon make 21, where cutting each alone would make 10 + 10 = 20.
    return Percent(byPoints + WeaponBonusOf(*shown.hero, skill).power);
}

// What the blessing heals at once.
float GetCharacter4Skill7ConfigValue() {
    // The amount is not among the skill's stats but in the figure's prefab, inside the buff that
    // its skill frames carry. The first HolyBuff met ends the search; without a figure or such a
    // buff the result is 0. Nothing is kept, so each call walks the prefab again.
    auto figure = Assets::Load<GameObject>(battle::GetCharacterPrefabPath(4, 1));
    if (!figure) return 0;
    for (auto& holder : figure->AllBelow<battle::ActiveSkillEventFrameConfig>(true))
        for (auto& skill : holder->skillConfigs)
            for (auto& frame : skill->FindAllEventFrameConfigsOf(battle::EventType::Buff))
                if (frame->buffObject->Is<battle::HolyBuff>())
                    return frame->buffObject->As<battle::HolyBuff>().instantHp;
    return 0;
}

std::string DamageTypeText(int damageType) {
    constexpr const char* kinds[] = {"PHYSICAL", "MAGICAL", "PURE"};
    // std::ssize is signed, so a negative type is compared as it is. Type 1 gives the key ending
    // in MAGICAL, while -1 or 3 gives an empty text. The order of the kinds has to match the
    // numbers used in the stats.
    if (damageType < 0 || damageType >= std::ssize(kinds)) return {};
    return Text(fmt::format("ACTIVE_SKILL_DESC_DAMAGE_{}", kinds[damageType]));
}

// A base of 120 and a bonus of 25 read as 120(+25)%, the two sharing one percent sign. With a
// bonus below 1 only 120% is left.
std::string PowerLine(int base, int bonus) {
    const std::string added = bonus >= 1 ? Format("[57B02CFF](+{0})[-]", bonus) : "";
    return Format(Text("SKILL_POWER") + " [F1AD4DFF]{0}{1}%", base, added);
}

// The base is shown unshortened, with what is taken off beside it: 12.5 and 2.5 read as
// 12.5(-2.5). A reduction of zero or less leaves the brackets out.
std::string CooldownLine(float base, float reduction) {
    const std::string taken = reduction > 0 ? Format("[57B02CFF](-{0})[-]", reduction) : "";
    return Format(Text("SKILL_COOLDOWN") + " [F1AD4DFF]{0}{1}" + ToLower(Text("SECOND_SHORT")) + "[-]", base, taken);
}

std::string WeaponName(const MainCharacterData& hero, int skillLevel) {
    // Counts on a weapon in the slot. UpdateWeaponSkillStats calls this only after the weapon has
    // given a bonus level above 0.
    auto weapon = EquipmentTools::GetEquipmentEquippedInSlot(hero, items::EquipmentType::WEAPON)->configId;
    const Color color = items::Utils::GetRarityColor(weapon->Rarity);
    // Turns a colour part from 0 to 1 into 0 to 255, so 0.5 becomes 128 and is written as 80. A
    // part above 1 could need three hex digits and spoil the tag.
    auto byte = [](float part) { return std::lround(part * 255); };
    return fmt::format("[{:02X}{:02X}{:02X}{:02X}]{} [FFFFFFFF][{}][-] {}[-]", byte(color.r), byte(color.g),
                       byte(color.b), byte(color.a), items::Utils::GetEquipmentName(weapon, hero.groupId),
                       Text("ENHANCED"), app::LevelText(skillLevel));
}

// The labels are used again for other levels, so the alignment is set both ways each time: fixed
// messages in the centre, gains at the left.
void ShowGain(Label& label, bool isFixedText, std::string text) {
    label.text = std::move(text);
    label.align = isFixedText ? LabelAlign::Center : LabelAlign::Left;
}

// For a power in percent.
std::string FillInPower(const std::string& description, const Skill& skill, float power) {
    // The heal comes first and the power second: an instantHp of 0.5 at a power of 120 fills in 60
    // and 120.
    if (IsBlessing(skill)) return Format(description, GetCharacter4Skill7ConfigValue() * power, power);
    // The power is given twice, so a description may use either placeholder, or both.
    if (!IsArcaneForm(skill)) return Format(description, power, power);
    // The form's description speaks of two other skills, whose own power is scaled by that of the
    // form: a scalePower of 0.8 at a power of 150 gives 120.
    auto powerOf = [&](const char* id) {
        return float(Heroes()->GetCharacterActiveSkillStat(items::SkillConfigId(id))->scalePower * power);
    };
    return Format(description, powerOf(config::arcaneRay), powerOf(config::arcaneBlast));
}

}

std::string DescriptionOf(const Ref<Skill>& skill, const SkillsShown& shown) {
    // Both parts are whole percents before they are added, so the description agrees with the
    // power line: 120(+25) there is 145 here.
    const int power = Percent(skill->scalePower) + BonusPower(skill, shown);
    return FillInPower(items::Utils::GetSkillDescription(skill), *skill, float(power));
}

// ---- Cells

void ActiveSkillItemView::OnCreate() {
    // Wired once. The handler reads enableInfo and the skill at the moment of the click, so it
    // stays right when the cell is filled with another skill.
    OnClick(gameObject).Add(this, [this] {
        if (enableInfo) OnSelect(SkillId());
        else ui_services::Refuse("COMING_SOON");
    });
}

void ActiveSkillItemView::Show(const SkillsShown& shown, const Ref<Skill>& skill, bool enable) {
    gameObject->SetActive(true);
    SkillItemView->Show(shown, skill);
    // Needs a hero, unlike DescriptionOf, which can do without.
    const bool isEnhanced = EquipmentTools::IsEnhancedSkill(skill, *shown.hero);
    sp_bg->sprite = isEnhanced ? "bg_skill_enhanced" : "bg_4";
    // A reference, so the assignment below changes the label itself. It puts the prefix before
    // whatever stands there, so SkillItemView->Show has to write the plain name first.
    auto& name = SkillItemView->lb_shortName->text;
    if (isEnhanced) name = fmt::format("[b][{}][/b] {}", Text("ENHANCED"), name);
    wgEquipped->SetActive(std::ranges::count(shown.Loadout().listActiveSkillEquipped, skill->skillId) > 0);
    enableInfo = enable;
    wgInfo->SetActive(enable);
    wgCommingSoon->SetActive(!enable);
}

void ActiveSkillItemView::Hide() {
    // SkillId looks for the skill in the inner view, so that view is hidden as well and not only
    // the object around it.
    SkillItemView->Hide();
    gameObject->SetActive(false);
}

int ActiveSkillItemView::SkillId() const {
    auto& skill = SkillItemView->characterActiveSkillStat;
    return skill ? skill->skillId : 0;
}

// ---- The description

void ActiveSkillDescriptionContainer::Show(const SkillsShown& shown, const Ref<Skill>& skill) {
    // The whole cooldown at the invested level, not the part saved. With 12 in the stats, 10.5
    // here and 1 from the weapon, the reduction below is 1.5 + 1 = 2.5.
    const double hastened =
        skill->GetValue(SkillRuneType::Arcane, shown.Loadout().GetRuneLevel(skill->skillId, SkillRuneType::Arcane));
    const float reduction = float(skill->cooldown - hastened) + WeaponBonusOf(*shown.hero, skill).cooldownReduction;
    // The line break belongs to the kind, so a blessing leaves no empty line behind.
    const std::string kind = IsBlessing(*skill) ? "" : DamageTypeText(skill->damageType) + "\n";  // it only heals
    // Each part sets white anew, since the text before it may have left another colour open.
    lb_skillDesc->text = fmt::format("{}\n\n[FFFFFFFF]{}[FFFFFFFF]{}\n[FFFFFFFF]{}", DescriptionOf(skill, shown), kind,
                                     PowerLine(Percent(skill->scalePower), BonusPower(skill, shown)),
                                     CooldownLine(float(skill->cooldown), reduction));
}

// ---- Runes

void ActiveSkillRuneView::OnCreate() {
    // Power gives the key POWER_RUNE and the icon power_rune. Both are set only here, so the type
    // has to be right before the view is created.
    lb_name->text = Text(ToUpper(ToText(type)) + "_RUNE");
    items::Utils::UpdateIcon(sp_icon, ToLower(ToText(type)) + "_rune", items::AtlasName::ICON_ATLAS);
    Init(battle::EffectPathIndex::InvestSkill);
    // Only the power rune is marked, so the anchor stands for a single button though every rune
    // view runs this code.
    if (type == SkillRuneType::Power)
        tutorial::TutAnchorView::Mark(btn_plus, tutorial::TutAnchorObject::BTN_INVEST_POWER_RUNE);
}

void ActiveSkillRuneView::Show(const SkillsShown& whose, const Ref<Skill>& skill) {
    hasSelect = false;
    ShowLevels(whose, skill, whose.Loadout().GetRuneLevel(skill->skillId, type), skill->GetRuneMaxLevel(type));
}

void ActiveSkillRuneView::Invest(int levels) {
    // No level is changed here. The signal carries the preset on view, so the points go to that
    // one.
    SignalManager::Get<InvestSkillPointToRuneOfActiveSkillSignal>()->Dispatch(skillStat->skillId, type, levels,
                                                                              shown.preset);
}

void ActiveSkillRuneView::Divest() {
    // Carries no number of levels, unlike the signal above; how much is taken back is up to the
    // receiver.
    SignalManager::Get<DivestSkillPointFromRuneOfActiveSkillSignal>()->Dispatch(skillStat->skillId, type, shown.preset);
}

void ActiveSkillRuneContainer::OnCreate() {
    for (auto& rune : runes) rune->OnSelect.Add(this, &ActiveSkillRuneContainer::ClickRun);
}

void ActiveSkillRuneContainer::Show(const SkillsShown& whose, const Ref<Skill>& skill) {
    shown = whose;
    characterActiveSkillStat = skill;
    for (auto& rune : runes) rune->Show(shown, skill);
    // Chooses the same rune again, so a refresh after investing does not throw the player back to
    // the first. It has to come last, because UpdateDescription reads the two fields set above.
    ClickRun(currentRuneSelect);
}

void ActiveSkillRuneContainer::ClickRun(SkillRuneType runeType) {
    currentRuneSelect = runeType;
    for (auto& rune : runes) rune->SetSelected(rune->type == runeType);
    UpdateDescription();
}

void ActiveSkillRuneContainer::UpdateDescription() {
    const int level = shown.Loadout().GetRuneLevel(characterActiveSkillStat->skillId, currentRuneSelect);
    // At level 0 the left text says that nothing is invested and the right one shows the gain at
    // 1. At the highest level the right one says so, and GainAt is not asked for a level beyond
    // it.
    const bool isHighest = characterActiveSkillStat->IsMaxRuneLevel(currentRuneSelect, level);
    ShowGain(*lb_currentLevelDesc, level == 0, level == 0 ? Text("UNINVESTED_SKILL") : GainAt(level));
    ShowGain(*lb_nextLevelDesc, isHighest, isHighest ? Text("RUNE_MAX_LEVEL") : GainAt(level + 1));
}

std::string ActiveSkillRuneContainer::GainAt(int level) const {
    const Skill& skill = *characterActiveSkillStat;
    // Measured from level 0, not from the level before. The absolute value serves cooldowns too,
    // which fall as levels rise: 10.5 against 12 is a gain of 1.5.
    const double gain = std::abs(skill.GetValue(currentRuneSelect, level) - skill.GetValue(currentRuneSelect, 0));
    const std::string format = skill.GetRunDescription(currentRuneSelect);
    // These gains go into the text as they are; those of other runes are shares, and 0.15 is
    // written as 15.
    if (currentRuneSelect == SkillRuneType::Arcane || IsArcaneForm(skill)) return Format(format, float(gain));
    return Format(format, Percent(gain));
}

// ---- The tab

void ActiveSkillContainer::OnCreate() {
    for (int number = 1; number <= cellCount; ++number) {
        auto cell = items::Utils::InstantiatePrefab<ActiveSkillItemView>("GUIPrefabs/Skill/ActiveSkillItemView",
                                                                         table_skill->gameObject);
        cell->gameObject->name = fmt::format("Skill{}", number);
        cell->OnSelect.Add(this, &ActiveSkillContainer::SelectSkill);
        activeSkillItemViews.push_back(cell);
    }
    // Once, after the last cell is in, so that the layout counts them all.
    table_skill->Reposition();
}

void ActiveSkillContainer::Show(const SkillsShown& whose) {
    gameObject->SetActive(true);
    shown = whose;
    auto& skills = Heroes()->GetAllCharacterActiveSkillStats(shown.hero->groupId, shown.hero->subId);
    // The cells set the pace. With five skills the place stops at 5 and the last three cells are
    // hidden; skills beyond the eighth would get no cell.
    for (std::size_t place = 0; auto& cell : activeSkillItemViews) {
        if (place < skills.size()) cell->Show(shown, skills[place++]);
        else cell->Hide();
    }
    // Comes after the cells are filled, since the selection is marked by their SkillId. With
    // nothing selected yet the first skill is taken, so the hero needs at least one.
    SelectSkill(skillIdSelected ? skillIdSelected : skills.at(0)->skillId);
}

void ActiveSkillContainer::SelectSkill(int skillId) {
    skillIdSelected = skillId;
    // A hidden cell answers 0 and so is not marked for a real skill.
    for (auto& cell : activeSkillItemViews) cell->SetSelected(cell->SkillId() == skillId);
    // The lookup takes the hero from shown, so Show must have run before any selection.
    auto skill = Heroes()->GetCharacterActiveSkillStat({shown.hero->groupId, shown.hero->subId, skillId});
    ActiveSkillDescriptionContainer->Show(shown, skill);
    UpdateWeaponSkillStats(skill);
    ActiveSkillRuneContainer->Show(shown, skill);
}

void ActiveSkillContainer::UpdateWeaponSkillStats(const Ref<Skill>& skill) {
    const WeaponBonus bonus = WeaponBonusOf(*shown.hero, skill);
    wg_WeaponSkill->SetActive(bonus.level > 0);
    if (bonus.level == 0) return;
    const std::string name = WeaponName(*shown.hero, bonus.level);
    // The weapon's name fills the first placeholder in each form, and the values follow in the
    // order given.
    auto show = [&](std::string_view form, const auto&... values) {
        lb_weaponSkill->text =
            Format(Text(fmt::format("WEAPON_SKILL_DESC_IN_SKILL_MANAGER_{}", form)), name, values...);
    };
    // The key depends on what the weapon adds: a power of 0.1 alone takes 1_POWER with 10, and
    // with a cooldown reduction of 2 it takes form 2 with 10 and 2.
    if (bonus.power <= 0) show("1_COOLDOWN", bonus.cooldownReduction);
    else if (bonus.cooldownReduction > 0) show("2", Percent(bonus.power), bonus.cooldownReduction);
    else show("1_POWER", Percent(bonus.power));
}

}
