#pragma once
#include "game/ui_services/popup.h"

// After some victories the player is asked to rate the game in the store.
namespace services {
using namespace engine;

// Which of the campaign's dungeons may ask, and how many requests a player sees at most.
class RatingDataManager : public Object {
public:
    // The dungeons of the preference "rating_dungeons", which may ask once each, or the usual ones.
    const std::vector<int>& GetDungeonIDtoShowRatingPopUpList();
    int NumberOfShowingRatingPopUpMax() const { return numberOfShowingRatingPopUpMax; }

private:
    std::vector<int> dungeonIdsToShowRating;
    const std::vector<int> defaultDungeonIdsToShowRating = {0, 1, 2, 3, 4};
    int numberOfShowingRatingPopUpMax = 3;
};

class ShowAskForRatePopupSignal : public Signal<Callback<>> {};  // with what to do when it closes

// One star is answered with a promise; five lead to the store, and the player is never asked again.
class AskForRatePopup : public ui_services::BasePopup {
    RECORD(AskForRatePopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, button_1);
    FIELD(Ref<GameObject>, button_5);
    FIELD(Ref<Sprite>, avatar);

    void Show(Callback<> onClose);
    void Rate1Star();
    void Rate5Stars();
    void Close();
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Close(); }

protected:
    void OnCreate() override;

private:
    static void SendMetric();
    Callback<> onClose;
};

// The same question as part of another screen, after every tenth dungeon. It keeps its own count of the answers.
class RatingPopUpView : public Component {
    RECORD(RatingPopUpView, Component)
    FIELD(Ref<GameObject>, button_1);
    FIELD(Ref<GameObject>, button_5);
    FIELD(Ref<GameObject>, button_Close);
    FIELD(Ref<GameObject>, button_Ok);
    FIELD(Ref<GameObject>, BG);  // the question
    FIELD(Ref<GameObject>, ThankYouPopUp);
    FIELD(Ref<Sprite>, avatar_Sprite);

    void Show(int nodeID, int characterSubID);
    void RespondTo5StarsVote();
    void RespondTo1StarVote();
    void ClosePopUp();

protected:
    void OnCreate() override;
};

}
