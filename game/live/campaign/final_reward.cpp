/*
 * Shows the master quests' pets and lets the player claim one. CampaignMasterQuestPreview turns
 * through the offers on a timer until its button opens CampaignMasterRewardSelector, which sets
 * them all side by side, one view for each quest. A view asks for confirmation and then dispatches
 * the claim signal; the reward itself is not granted here. Each view and the preview own one
 * OfferedPet, whose figure has to be cleared before another takes the place.
 */
#include "game/live/campaign/final_reward.h"
#include "engine/core/time.h"
#include "engine/scene/physics.h"
#include "game/app/signals.h"
#include "game/bag/pets/pet_preview.h"
#include "game/bag/pets/pet_views.h"
#include "game/battle/models/model_loading.h"
#include "game/config/items/pet_tables.h"
#include "game/doors/campaign_signals.h"
#include "game/items/pets/pet_utilities.h"
#include "game/live/campaign/campaign_utils.h"
#include "game/live/quest_row.h"
#include "game/player_data/gear/pet_generation.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/utils.h"

namespace live {

using app::LocalizationText;
namespace Utils = ui_services::Utils;

static const Registered<CampaignMasterQuestRewardView, CampaignMasterRewardSelector, CampaignMasterQuestPreview>
    registered;

static void ShowProgress(const CampaignQuestItem& quest, ProgressBar& bar, Label& count) {
    ShowProgress(CampaignUtils::GetQuestProgress(quest), CampaignUtils::GetQuestRequirement(quest), bar, count);
}

// ---- Figures

Ref<items::PetConfigId> OfferedPet::Show(const CampaignQuestItem& quest, const Ref<GameObject>& place, float shift) {
    // The old figure goes first, even if the new quest offers no pet. The rolled pet is returned
    // also when its model can't be loaded, so the caller can still list its skills.
    Clear();
    auto& rewards = quest.RewardItems;
    if (rewards.empty() || rewards.front()->type != player_data::ItemType::RandomPet) return {};
    // This roll is for show: the claim sends the quest, not the pet seen here.
    auto rolled =
        items::GeneratePetLogic().Generate(rewards.front()->value, *config::GetConfig<config::RandomPetConfig>(), -1);
    auto loader = Make<battle::UiLoadModelLogic>(place);
    model = items::PetUtilities::LoadPetPreview(rolled, loader, {}, {});
    if (!model) return rolled;
    loader->ModifyInfoAfterInstantiate(model);
    // Offset and scale come on top of the prefab's own values, and quest.offset needs at least two
    // entries.
    model->SetLocalPosition(model->LocalPosition() + Vector3(quest.offset.at(0) + shift, quest.offset.at(1), 0));
    model->SetLocalScale(model->LocalScale() * quest.scale);
    for (auto& body : model->AllBelow<Collider>(true)) body->SetEnabled(false);
    return rolled;
}

void OfferedPet::Clear() {
    if (model) model->Destroy();
    model = nullptr;
}

// ---- One offer

void CampaignMasterQuestRewardView::OnCreate() { OnClick(btnChoose).Add(this, &CampaignMasterQuestRewardView::Choose); }

// The figures spread evenly around the middle: three offers have centerIndex 1 and shifts of -1, 0
// and 1 times unitGap, two have 0.5 and shifts of -0.5 and 0.5.
void CampaignMasterQuestRewardView::Show(const Ref<CampaignQuestItem>& quest, int index, float centerIndex) {
    questItem = quest;
    gameObject->SetActive(true);
    // Button and bar exclude each other. A claimed quest isn't waiting either, so it shows the
    // bar.
    const bool isDue = CampaignUtils::IsWaiting(*quest);
    btnChoose->SetActive(isDue);
    progressBar->gameObject->SetActive(!isDue);
    ShowProgress(*quest, *progressBar, *lbProgress);
    lbName->text = LocalizationText::GetString(quest->localizationDesc);
    LoadSkills(pet.Show(*quest, modelRoot, (float(index) - centerIndex) * unitGap));
}

void CampaignMasterQuestRewardView::Hide() {
    pet.Clear();
    gameObject->SetActive(false);
}

// The first skill of each group.
static std::vector<Ref<config::PetSkillStats>> SkillsOf(const Ref<items::PetConfigId>& pet) {
    if (!pet) return {};
    auto& look = config::GetConfig<config::PetVisualConfig>()->GetPetVisualAvailableInfo(pet->visualId);
    std::vector<Ref<config::PetSkillStats>> skills;
    for (auto& skill : config::GetConfig<config::PetConfig>()->GetAllSkillStats(look.groupId, look.subId))
        if (std::ranges::none_of(skills, [&](auto& known) { return known->skillGroup == skill->skillGroup; }))
            skills.push_back(skill);
    return skills;
}

void CampaignMasterQuestRewardView::LoadSkills(const Ref<items::PetConfigId>& offered) {
    // Skills beyond the views are dropped, and views beyond the skills are emptied, so nothing
    // stays from an earlier pet. Names and views are separate lists that may differ in length,
    // hence two loops.
    const auto skills = SkillsOf(offered);
    for (std::size_t i = 0; i < skillViews.size(); ++i)
        i < skills.size() ? skillViews[i]->Show(skills[i]) : skillViews[i]->Hide();
    for (std::size_t i = 0; i < lbSkillNames.size(); ++i)
        lbSkillNames[i]->text =
            i < skills.size() ? LocalizationText::GetString(skills[i]->skillNameLocalize) : std::string();
}

void CampaignMasterQuestRewardView::Choose() {
    app::SignalManager::Get<ui_services::ShowConfirmPopupSignal>()->Dispatch(
        {.content = LocalizationText::GetString("CAMPAIGN_CONFIRM_FINAL_REWARD"),
         .btnLeftText = LocalizationText::GetString("CAMPAIGN_CHOOSE_AGAIN"),
         .btnRightText = LocalizationText::BTN_YES,
         .BtnRightAction = {this, &CampaignMasterQuestRewardView::Confirm}});
}

void CampaignMasterQuestRewardView::Confirm() {
    app::SignalManager::Get<ClaimCampaignQuestSignal>()->Dispatch(questItem);
}

// ---- All of them

void CampaignMasterRewardSelector::Init() {
    // The views are made once, and Show later takes quests.at(i) for each, so GetMasterQuests must
    // not return fewer than are counted here.
    for (std::size_t i = 0; i < CampaignUtils::GetConfig()->masterQuests.size(); ++i) {
        auto view = Utils::InstantiatePrefab<CampaignMasterQuestRewardView>(
            "GUIPrefabs/Campaign/CampaignMasterQuestRewardView", container->gameObject);
        view->gameObject->name = fmt::format("Offer{}", i + 1);
        view->Init(modelRoot);
        rewardViews.push_back(view);
    }
    container->Reposition();
}

void CampaignMasterRewardSelector::Show() {
    gameObject->SetActive(true);
    const auto quests = CampaignUtils::GetConfig()->GetMasterQuests();
    for (std::size_t i = 0; i < rewardViews.size(); ++i)
        rewardViews[i]->Show(quests.at(i), int(i), float(quests.size() - 1) * 0.5f);
}

void CampaignMasterRewardSelector::Hide() {
    for (auto& view : rewardViews) view->Hide();
    gameObject->SetActive(false);
}

// ---- One after another

void CampaignMasterQuestPreview::OnCreate() {
    OnClick(btnChoose).Add(this, &CampaignMasterQuestPreview::Choose);
    rewardSelector->Init();
}

void CampaignMasterQuestPreview::Show() {
    // The first offer stands as long as the others. The index is not set back, so reopening goes
    // on with the next offer.
    interval = refreshInterval;
    mode = Mode::Preview;
    questItems = CampaignUtils::GetConfig()->GetMasterQuests();
    Refresh();
    rewardSelector->Hide();
}

void CampaignMasterQuestPreview::OnFrame() {
    // The initial interval of -1 keeps the timer still until Show has run, and the mode keeps
    // offers from changing during the choice.
    if (mode != Mode::Preview || interval <= 0) return;
    interval -= Time::Delta();
    if (interval > 0) return;
    interval = refreshInterval;
    Refresh();
}

void CampaignMasterQuestPreview::Refresh() {
    if (mode == Mode::Selector) return BackToPreview();
    // Without quests, the modulo in ChangeQuestIndex would divide by zero.
    if (questItems.empty()) return;
    ShowQuest();
    ChangeQuestIndex();
}

void CampaignMasterQuestPreview::BackToPreview() {
    rewardSelector->Hide();
    // Must come before Refresh, which in Selector mode calls this method again: the two would
    // otherwise call each other without end.
    mode = Mode::Preview;
    Refresh();
}

void CampaignMasterQuestPreview::ShowQuest() {
    auto& quest = *questItems[questIndex];
    const bool isClaimed = CampaignUtils::IsQuestClaimed(quest);
    notiObj->SetActive(CampaignUtils::IsWaiting(quest));
    // Stays on while the goal is still open, because it leads to the list; there each offer has
    // its own button, which appears when the reward is due.
    btnChoose->SetActive(!isClaimed);
    receivedObj->SetActive(isClaimed);
    progressBar->gameObject->SetActive(!isClaimed);
    ShowProgress(quest, *progressBar, *lbProgress);
    lbName->text = LocalizationText::GetString(quest.localizationDesc);
    pet.Show(quest, modelRoot);
}

void CampaignMasterQuestPreview::Choose() {
    // The preview's figure would stand among those of the selector. The timer can't bring it back,
    // as it rests in Selector mode.
    pet.Clear();
    mode = Mode::Selector;
    rewardSelector->Show();
}

void CampaignMasterQuestPreview::Hide() {
    pet.Clear();
    rewardSelector->Hide();
}

}
