/*
 * Implements the rows in which skill levels are typed, from the input to TestDungeonTools. A
 * submitted number is checked against the skill's range, stored under the skill's id and then
 * announced through UpdateData. Active skills take a detour: their row only raises updateRune or
 * updateOrder, and whoever listens calls the storing methods. Show has to come before any of
 * these, since it sets the skill they work on.
 */
#include "game/devtools/test_dungeon/skill_editors.h"
#include "game/app/localization.h"
#include "engine/core/text.h"
#include "game/items/display/item_icons.h"

namespace devtools {

static const Registered<TestDungeonActiveSkill, TestDungeonSignatureSkillView, TestDungeonPassiveSkill> registered;

Ref<config::ISkillStat> SeparateData::OfView(std::size_t index) const {
    constexpr std::size_t viewsInRow = 4;
    const std::size_t row = std::min(index / viewsInRow, rows.size() - 1);
    // Four views make a row, and the last row takes all further views. View 5 gives row 1, place
    // 1; view 13 would be row 3, is held at row 2 and so gets place 5. A place beyond the row's
    // skills gives none.
    const std::size_t place = index - row * viewsInRow;
    return place < rows[row].size() ? rows[row][place] : nullptr;
}

void SkillEditor::ShowSkill(const config::ISkillStat& skill, int characterLevel) {
    gameObject->SetActive(true);
    lb_name->text = app::LocalizationText::GetString(skill.localizeName);
    lb_lock->text = fmt::format("Lv.{}", skill.unlockLevel);
    wg_lock->SetActive(!skill.IsUnlock(characterLevel));
    wg_rune->SetActive(skill.IsUnlock(characterLevel));
}

std::optional<int> SkillEditor::LevelIn(TextInput& input, int most) {
    const int typed = ToNumber<int>(input.text);
    // With a `most` of 5, a typed 9 turns the input into 5 and returns nothing, so the caller
    // stores nothing until 5 is submitted. A typed 3 is returned as it is. `most` must not be
    // negative, as std::clamp needs ordered bounds.
    const int allowed = std::clamp(typed, 0, most);
    if (typed == allowed) return typed;
    input.SetText(std::to_string(allowed));
    return {};
}

// ---- Active skills

void TestDungeonActiveSkill::OnCreate() {
    for (auto& input : {powerLevel, arcaneLevel, tacticLevel})
        input->onSubmit.Add([this] {
            // This calls the callback list, not the method UpdateRune. Storing happens in its
            // listeners, so it comes before UpdateData tells them that something changed.
            updateRune();
            UpdateData();
        });
    order->onSubmit.Add([this] {
        updateOrder();
        UpdateData();
    });
}

void TestDungeonActiveSkill::FillInputs(const config::CharacterActiveSkillStat& skill) {
    // Reads by the given skill rather than activeSkillStat, so it can run before Show.
    const auto& typed = TestDungeonTools::Get()->GetTestDungeonToolsActiveSkillData(skill.Id());
    powerLevel->SetText(std::to_string(typed.powerRuneLevel));
    arcaneLevel->SetText(std::to_string(typed.arcaneRuneLevel));
    tacticLevel->SetText(std::to_string(typed.tacticRuneLevel));
    order->SetText(std::to_string(typed.skillOrder));
}

void TestDungeonActiveSkill::Show(Ref<config::CharacterActiveSkillStat> skill, int characterLevel) {
    activeSkillStat = std::move(skill);
    ShowSkill(*activeSkillStat, characterLevel);
    items::Utils::GetActiveSkillIcon(activeSkillStat, sp_icon);
}

void TestDungeonActiveSkill::UpdateAllRune() {
    UpdateRune(*powerLevel, SkillRuneType::Power);
    UpdateRune(*arcaneLevel, SkillRuneType::Arcane);
    UpdateRune(*tacticLevel, SkillRuneType::Tactic);
}

void TestDungeonActiveSkill::UpdateRune(TextInput& input, SkillRuneType rune) {
    auto level = LevelIn(input, activeSkillStat->GetRuneMaxLevel(rune));
    if (!level) return;
    TestDungeonTools::Get()->SetActiveSkillRuneLevel(activeSkillStat->Id(), rune, *level);
    UpdateData();
}

void TestDungeonActiveSkill::UpdateOrder() {
    // Unlike the levels, the order is stored without a range check.
    TestDungeonTools::Get()->SetActiveSkillOrder(activeSkillStat->Id(), ToNumber<int>(order->text));
}

// ---- Moves and passives

void TestDungeonSignatureSkillView::OnCreate() {
    level->onSubmit.Add([this] { UpdateRune(); });
}

void TestDungeonSignatureSkillView::FillInputs(const config::ISkillStat& skill) {
    level->SetText(std::to_string(GetLevel(skill)));
}

void TestDungeonSignatureSkillView::Show(Ref<config::ISkillStat> skill, int characterLevel) {
    skillStat = std::move(skill);
    ShowSkill(*skillStat, characterLevel);
    items::Utils::GetSkillIcon(skillStat, sp_icon);
}

void TestDungeonSignatureSkillView::UpdateRune() {
    // GetMaxLevel and ChangeLevel are virtual, so this one path also serves the passive skills.
    if (auto typed = LevelIn(*level, GetMaxLevel(*skillStat))) ChangeLevel(*skillStat, *typed);
}

int TestDungeonSignatureSkillView::GetLevel(const config::ISkillStat& skill) const {
    return TestDungeonTools::Get()->GetSignatureSkillLevel(skill.Id());
}
int TestDungeonSignatureSkillView::GetMaxLevel(const config::ISkillStat& skill) const {
    // The cast is unchecked: Show must have been given a signature skill here, and a passive one
    // in TestDungeonPassiveSkill.
    return static_cast<const config::CharacterSignatureSkillStat&>(skill).MaxLevel();
}
void TestDungeonSignatureSkillView::ChangeLevel(const config::ISkillStat& skill, int to) {
    // Stores before announcing, so a listener that reads the level gets the new one.
    TestDungeonTools::Get()->SetSignatureSkillLevel(skill.Id(), to);
    UpdateData();
}

int TestDungeonPassiveSkill::GetLevel(const config::ISkillStat& skill) const {
    return TestDungeonTools::Get()->GetPassiveSkillLevel(skill.Id());
}
int TestDungeonPassiveSkill::GetMaxLevel(const config::ISkillStat& skill) const {
    return static_cast<const config::CharacterPassiveSkillStat&>(skill).MaxLevel();
}
void TestDungeonPassiveSkill::ChangeLevel(const config::ISkillStat& skill, int to) {
    TestDungeonTools::Get()->SetPassiveSkillLevel(skill.Id(), to);
    UpdateData();
}

}
