/*
 * Lets the levels, runes and order of a hero's skills be typed in, and writes them straight into
 * his PvP preset. The container spreads the skills of his class over a fixed set of views and
 * hides those left over. A view that has changed something calls UpdateData, the container passes
 * it on as onEdit, and the owner is expected to call Show again so that the inputs show what was
 * really kept. A view has to be shown before it is edited, since its handlers use the hero and
 * skill stored by Show.
 */
#include "game/devtools/hero_editor/preset_skills.h"
#include "engine/core/text.h"
#include "game/config/hero_config.h"
#include "game/items/display/item_icons.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"

namespace devtools {

using config::CharacterPassiveSkillStat;
using config::CharacterSignatureSkillStat;
using config::ISkillStat;
using items::SkillPreset;
using items::SkillRuneType;

static const Registered<PvpTestActiveSkill, PvpTestSignatureSkill, PvpTestPassiveSkill, PvpTestSkillContainer>
    registered;

// Returns the loadout inside the hero, not a copy, so setting a level through it changes him at
// once. The PvP preset is meant unless another is named.
static items::SkillEquippedData& Loadout(const Hero& hero, SkillPreset preset = SkillPreset::PVP) {
    return *hero->GetPreset(preset)->GetSkillEquippedData();
}

// ---- Active skills

void PvpTestActiveSkill::OnCreate() {
    powerLevel->onSubmit.Add([this] { UpdateRune(*powerLevel, SkillRuneType::Power); });
    arcaneLevel->onSubmit.Add([this] { UpdateRune(*arcaneLevel, SkillRuneType::Arcane); });
    tacticLevel->onSubmit.Add([this] { UpdateRune(*tacticLevel, SkillRuneType::Tactic); });
    order->onSubmit.Add([this] { UpdateOrder(); });
}

void PvpTestActiveSkill::Show(const Hero& hero, const Ref<config::CharacterActiveSkillStat>& skill,
                              int characterLevel) {
    constexpr int notEquipped = 99;
    mainCharacterData = hero;
    activeSkillStat = skill;
    ShowSkill(*skill, characterLevel);
    items::Utils::GetActiveSkillIcon(skill, sp_icon);

    auto& loadout = Loadout(hero);
    powerLevel->SetText(std::to_string(loadout.GetRuneLevel(skill->skillId, SkillRuneType::Power)));
    arcaneLevel->SetText(std::to_string(loadout.GetRuneLevel(skill->skillId, SkillRuneType::Arcane)));
    tacticLevel->SetText(std::to_string(loadout.GetRuneLevel(skill->skillId, SkillRuneType::Tactic)));
    auto& equipped = loadout.listActiveSkillEquipped;
    const auto place = std::ranges::find(equipped, skill->skillId);
    // Places are counted from 1 on screen and from 0 in the list: a skill at index 2 shows 3. One
    // that isn't equipped shows 99.
    order->SetText(std::to_string(place == equipped.end() ? notEquipped : int(place - equipped.begin()) + 1));
}

void PvpTestActiveSkill::UpdateAllRune() {
    UpdateRune(*powerLevel, SkillRuneType::Power);
    UpdateRune(*arcaneLevel, SkillRuneType::Arcane);
    UpdateRune(*tacticLevel, SkillRuneType::Tactic);
}

void PvpTestActiveSkill::UpdateRune(TextInput& input, SkillRuneType rune) {
    // With a highest level of 5, a typed 9 becomes 5 and a typed -3 becomes 0. The result is
    // written back, so the input never shows a level that wasn't kept.
    const int level = std::clamp(ToNumber<int>(input.text), 0, activeSkillStat->GetRuneMaxLevel(rune));
    input.SetText(std::to_string(level));
    Loadout(mainCharacterData).SetRuneLevel(activeSkillStat->skillId, rune, level);
    UpdateData();
}

void PvpTestActiveSkill::UpdateOrder() {
    const int place = ToNumber<int>(order->text);
    const int id = activeSkillStat->skillId;
    // The two sides of the second == are both yes or no, and they have to agree: an ultimate skill
    // goes only into the ultimate slot, and no other skill may go there. The typed place is turned
    // back into an index from 0.
    if (place >= 1 && (place == items::SkillDataUtils::ultimateSlot) == items::IsUltimateSkill(id))
        Loadout(mainCharacterData).EquipSkill(id, place - 1);
    // Called even when the place was refused, so that showing the skills again puts the true order
    // back into the input.
    UpdateData();
}

// ---- Moves and passives

void PvpTestSignatureSkill::OnCreate() {
    level->onSubmit.Add([this] { UpdateLevel(); });
}

void PvpTestSignatureSkill::Show(const Hero& hero, const Ref<ISkillStat>& skill, int characterLevel) {
    // Stored before GetLevel is called, which looks the level up in this hero's loadout.
    mainCharacterData = hero;
    skillStat = skill;
    level->SetText(std::to_string(GetLevel(*skill)));
    ShowSkill(*skill, characterLevel);
    items::Utils::GetSkillIcon(skill, sp_icon);
}

void PvpTestSignatureSkill::UpdateLevel() {
    // Text that gives no valid level changes nothing. PvpTestPassiveSkill has its own GetMaxLevel
    // and ChangeLevel, so the limit and the place of storage fit the kind of skill.
    if (auto typed = LevelIn(*level, GetMaxLevel(*skillStat))) ChangeLevel(*skillStat, *typed);
}

int PvpTestSignatureSkill::GetLevel(const ISkillStat& skill) const {
    return Loadout(mainCharacterData).GetSignatureSkillLevel(skill.skillId);
}
int PvpTestSignatureSkill::GetMaxLevel(const ISkillStat& skill) const {
    // The cast isn't checked at run time. It holds because the container gives these views nothing
    // but signature skills.
    return static_cast<const CharacterSignatureSkillStat&>(skill).MaxLevel();
}
void PvpTestSignatureSkill::ChangeLevel(const ISkillStat& skill, int to) {
    Loadout(mainCharacterData).SetSignatureSkillLevel(skill.skillId, to);
    // The dungeon preset is only read, to log its level beside the new one. The edit leaves it as
    // it was.
    const int inDungeons = Loadout(mainCharacterData, SkillPreset::PVE).GetSignatureSkillLevel(skill.skillId);
    Log("{} {} {}", skill.skillId, to, inDungeons);
    UpdateData();
}

int PvpTestPassiveSkill::GetLevel(const ISkillStat& skill) const {
    return Loadout(mainCharacterData).GetPassiveSkillLevel(skill.skillId);
}
int PvpTestPassiveSkill::GetMaxLevel(const ISkillStat& skill) const {
    // As with signature skills, this relies on the container filling the passive table with
    // passive skills only.
    return static_cast<const CharacterPassiveSkillStat&>(skill).MaxLevel();
}
void PvpTestPassiveSkill::ChangeLevel(const ISkillStat& skill, int to) {
    Loadout(mainCharacterData).SetPassiveSkillLevel(skill.skillId, to);
    UpdateData();
}

// ---- All of them

static void ShowInRows(const std::vector<Ref<PvpTestSignatureSkill>>& views, const SeparateData& skills,
                       const Hero& hero, int characterLevel) {
    // Goes by the views, not the skills: a view that SeparateData has no skill for is hidden, so
    // nothing remains from a class with more skills.
    for (std::size_t i = 0; i < views.size(); ++i) {
        if (auto skill = skills.OfView(i)) views[i]->Show(hero, skill, characterLevel);
        else views[i]->Hide();
    }
}

void PvpTestSkillContainer::OnCreate() {
    OnClick(btn_more).Add([this] { wg_more->SetActive(true); });
    OnClick(btn_closeMore).Add([this] { wg_more->SetActive(false); });
    activeSkills = table_active->AllBelow<PvpTestActiveSkill>(true);
    signatureSkillViews = table_signature->AllBelow<PvpTestSignatureSkill>(true);
    // Gathered under the type of the signature views, so that ShowInRows and the loop below can
    // serve both tables.
    passiveSkills = table_passive->AllBelow<PvpTestSignatureSkill>(true);
    auto tell = [this] { onEdit(); };
    for (auto& view : activeSkills) view->UpdateData.Add(tell);
    for (auto* views : {&signatureSkillViews, &passiveSkills})
        for (auto& view : *views) view->UpdateData.Add(tell);
}

void PvpTestSkillContainer::Show(const Hero& hero) {
    auto stats = config::GetConfig<config::HeroConfig>();
    const int level = player_data::UserDataUtils::GetCharacterLevel(*hero);
    const auto& active = stats->GetAllCharacterActiveSkillStats(hero->groupId, hero->subId);
    // Skills are matched to views by index. With 8 views and 6 skills, the last two views are
    // hidden; skills beyond the last view aren't shown.
    for (std::size_t i = 0; i < activeSkills.size(); ++i) {
        if (i < active.size()) activeSkills[i]->Show(hero, active[i], level);
        else activeSkills[i]->Hide();
    }
    ShowInRows(signatureSkillViews, SeparateData(stats->GetAllSignatureSkillStats(hero->groupId, hero->subId)), hero,
               level);
    ShowInRows(passiveSkills, SeparateData(stats->GetAllPassiveSkillStats(hero->groupId, hero->subId)), hero, level);
}

}
