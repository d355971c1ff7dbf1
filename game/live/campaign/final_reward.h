#pragma once
#include "engine/ui/lists.h"
#include "game/config/quests/campaign_config.h"
#include "game/records/items/pet.h"

namespace items {
class PetSkillView;
}

// The campaign's final reward: of the pets that its master quests offer, the hero takes one.
namespace live {
using namespace engine;

// The figure of an offered pet. All of them stand below one root behind the popup.
class OfferedPet {
public:
    // Rolls one. None unless the quest offers a pet.
    Ref<items::PetConfigId> Show(const config::CampaignQuestItem& quest, const Ref<GameObject>& place, float shift = 0);
    void Clear();

private:
    Ref<GameObject> model;
};

// One of them, with what it can do.
class CampaignMasterQuestRewardView : public Component {
    RECORD(CampaignMasterQuestRewardView, Component)
    FIELD(float, unitGap) = 1;  // from figure to figure, in the world
    FIELD(Ref<Label>, lbName);
    FIELD(std::vector<Ref<Label>>, lbSkillNames);
    FIELD(std::vector<Ref<items::PetSkillView>>, skillViews);
    FIELD(Ref<GameObject>, btnChoose);
    FIELD(Ref<ProgressBar>, progressBar);  // until one can be chosen
    FIELD(Ref<Label>, lbProgress);

    void Init(const Ref<GameObject>& place) { modelRoot = place; }
    void Show(const Ref<config::CampaignQuestItem>& quest, int index, float centerIndex);
    void Hide();

protected:
    void OnCreate() override;

private:
    void LoadSkills(const Ref<items::PetConfigId>& pet);
    void Choose();
    void Confirm();

    Ref<config::CampaignQuestItem> questItem;
    Ref<GameObject> modelRoot;
    OfferedPet pet;
};

class CampaignMasterRewardSelector : public Component {
    RECORD(CampaignMasterRewardSelector, Component)
    FIELD(Ref<Grid>, container);
    FIELD(Ref<GameObject>, modelRoot);

    void Init();
    void Show();
    void Hide();

private:
    std::vector<Ref<CampaignMasterQuestRewardView>> rewardViews;
};

// Shows one offer after another until the player goes to choose.
class CampaignMasterQuestPreview : public Component {
    RECORD(CampaignMasterQuestPreview, Component)
    FIELD(Ref<Label>, lbName);
    FIELD(Ref<Label>, lbProgress);
    FIELD(Ref<ProgressBar>, progressBar);
    FIELD(Ref<GameObject>, btnChoose);
    FIELD(Ref<GameObject>, notiObj);
    FIELD(Ref<GameObject>, receivedObj);
    FIELD(Ref<GameObject>, modelRoot);
    FIELD(Ref<CampaignMasterRewardSelector>, rewardSelector);
    FIELD(float, refreshInterval) = 4;  // seconds for each

    enum class Mode { Preview, Selector };
    Mode CurrentMode() const { return mode; }
    void Show();
    void Refresh();  // also leads back from the choice
    void BackToPreview();
    void Hide();

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override { pet.Clear(); }

private:
    void ShowQuest();
    void ChangeQuestIndex() { questIndex = (questIndex + 1) % questItems.size(); }
    void Choose();

    config::CampaignConfig::Quests questItems;
    std::size_t questIndex = 0;
    float interval = -1;
    Mode mode = Mode::Preview;
    OfferedPet pet;
};

}
