#pragma once
#include "engine/ui/lists.h"
#include "game/dungeon/popups/win_bonus.h"
#include "game/dungeon/popups/win_user_info.h"
#include "game/ui_services/popup.h"

namespace items {
class EquipmentConfigId;
}

// The popup of a victory, in any mode: first the stars one by one, then all the rest.
namespace dungeon {

class DungeonGetStarConditionView : public Component {
    RECORD(DungeonGetStarConditionView, Component)
    FIELD(Ref<Sprite>, sp_star);
    FIELD(Ref<Label>, lb_desc);
    FIELD(Color, colorComplete);
    FIELD(Color, colorUnComplete);
    void Show(const IDungeonGetStarRule& rule, bool complete);
};

class DungeonWinStarContainer : public Component {
    RECORD(DungeonWinStarContainer, Component)
    FIELD(std::vector<Ref<PlayTween>>, stars);
    FIELD(float, DELAY) = 0.3f;  // from one to the next
    FIELD(std::vector<Ref<DungeonGetStarConditionView>>, dungeonGetStarConditionViews);
    void Show(const Ref<DungeonWinParameter>& parameter, Callback<> onFinish);

private:
    Routine LightStars(Ref<DungeonWinParameter> parameter, Callback<> onFinish);
};

// Beside an ItemCell. Equipment that beats what the hero wears has an arrow.
class DungeonRewardView : public Component {
    RECORD(DungeonRewardView, Component)
    void Show(const Ref<player_data::ItemInfo>& item);
    void EnableStatDiff(bool on);
    void Hide() { gameObject->SetActive(false); }
};

// Rewards beyond its slots are not shown.
class DungeonWinRewardContainer : public Component {
    RECORD(DungeonWinRewardContainer, Component)
    FIELD(Ref<Table>, table);
    FIELD(std::vector<Ref<DungeonRewardView>>, rewardItemViews);
    FIELD(Ref<GameObject>, wg_nothing);
    void Show(const DungeonWinParameter& parameter, bool bonusItem);  // a bonus item makes the last slot sparkle
    void Hide() { gameObject->SetActive(false); }
};

// The ways on from a node of the campaign.
class AdventureWinButtonContainer : public Component {
    RECORD(AdventureWinButtonContainer, Component)
    FIELD(Ref<GameObject>, btn_retry);
    FIELD(Ref<GameObject>, btn_next);
    FIELD(Ref<GameObject>, btn_worldMap);
    FIELD(Ref<Table>, table);
    void SetActiveButton(bool active);

protected:
    void OnCreate() override;

private:
    bool NextNodeIsValid() const;
    void Retry();
    void Next();
    void WorldMap();
    Ref<player_data::MainCharacterData> mainCharacterData;
};

// What a run has brought, with the ways on from there. Each mode adds what it tells of itself.
class ResultPopup : public ui_services::BasePopup {
    RECORD(ResultPopup, ui_services::BasePopup)
    FIELD(Ref<dungeon::DungeonWinRewardContainer>, DungeonWinRewardContainer);
    FIELD(Ref<GameObject>, btn_lobby);
    FIELD(Ref<GameObject>, btn_skill);
    FIELD(Ref<GameObject>, btn_inventory);
    FIELD(Ref<GameObject>, btn_mastery);
    FIELD(Ref<GameObject>, rightBottomButtonContainer);  // takes the buttons of the mode
    FIELD(float, entrance) = 0.55f;                      // seconds until all results stand there

    virtual void SetActiveButton(bool active);  // they answer once the player can see what the run has brought
    bool IsTold() const;                        // and they stand there
    bool EnableBack() override { return IsTold(); }
    void ExecuteBack() override { BackLobby(); }

protected:
    void OnCreate() override;
    void BackLobby();
    bool isClickBtnLobby = false;

private:
    void FadeInAfterResults(const Ref<GameObject>& buttons) const;
};

class DungeonWinPopup : public ResultPopup {
    RECORD(DungeonWinPopup, ResultPopup)
    FIELD(Ref<DungeonWinStarContainer>, StarContainer);
    FIELD(Ref<DungeonWinUserInfoContainer>, UserInfoContainer);
    FIELD(Ref<dungeon::DungeonWinBonusRewardContainer>, DungeonWinBonusRewardContainer);

    void Show(const Ref<DungeonWinParameter>& parameter);
    void SetActiveButton(bool active) override;
    bool EnableBack() override;  // the player needn't wait for the stars

    // For the mediator
    void AddBonusExpFromWatchVod(int exp);
    void AddBonusSoulFromWatchVod(int soul);
    void AddEquipmentFromWatchVod(Ref<items::EquipmentConfigId> equipment);
    void HideAllButtonAndOnlyShowLobby() { btn_lobby->SetActive(true); }
    void ClickBtnLobby();

protected:
    void OnCreate() override;

private:
    void DisableAnotherView();
    void OnStarsLit();
    void CheckAndShowBonus();
    Ref<DungeonWinParameter> winParameter;
    float shownAt = 0;
};

}
