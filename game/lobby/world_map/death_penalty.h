#pragma once
#include "game/doors/world_map_signals.h"
#include "game/lobby/world_map/node_views.h"
#include "game/ui_services/popup.h"

// What the player is told of the death penalty. Its rules are dungeon::HellModeLogic.
namespace lobby {

// A node of the world map as a picture.
class DeathPenaltyNodeView : public Component {
    RECORD(DeathPenaltyNodeView, Component)
    FIELD(Ref<WorldmapNodeView>, nodeView);

    void ShowDefault();
    void ShowDungeon(int dungeonId);
    void ShowCurrentDungeon();
    void ShowFirstToCrumble();
    void ShowLastRemovedLocation();

protected:
    void OnCreate() override;

private:
    void Show(const Ref<config::Dungeon>& dungeon, bool forceDeathLocation);
};

// What both popups are made of. The back key doesn't close them.
class DeathPenaltyDialog : public ui_services::BasePopup {
    RECORD(DeathPenaltyDialog, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_headline);
    FIELD(Ref<Label>, lb_content);
    FIELD(Ref<DeathPenaltyNodeView>, nodeView);
    FIELD(Ref<GameObject>, btn_ok);
    bool EnableBack() override { return false; }

protected:
    void OnCreate() override;
    void Open(Callback<> onConfirm, std::string_view headlineKey, std::string_view contentKey);
    void Confirm();

private:
    Callback<> confirmCallBack;
};

// ---- Before: when such a difficulty is first chosen, and when no further tombstone fits

ENUM(DeathPenaltyWarningType, ConfirmWarning = 0, FullWarning)
struct DeathPenaltyWarningParameter {
    Callback<> confirmCallBack;
    DeathPenaltyWarningType type = DeathPenaltyWarningType::ConfirmWarning;
};
class ShowDeathPenaltyWarningPopupSignal : public Signal<DeathPenaltyWarningParameter> {};

class DeathPenaltyWarningPopup : public DeathPenaltyDialog {
    RECORD(DeathPenaltyWarningPopup, DeathPenaltyDialog)
    FIELD(Ref<GameObject>, btn_confirm);
    FIELD(Ref<GameObject>, btn_cancel);
    void Show(const DeathPenaltyWarningParameter& parameter);

protected:
    void OnCreate() override;
};

// Goes on once the player has accepted the death penalty of a difficulty. He is asked only once after each start of
// play, and not where there is none.
void AcceptDeathPenalty(config::ScenarioDifficulty difficulty, Callback<> goOn);
class HellWarning : public Object {
public:
    bool isAccepted = false;
};

// Whether the warning of a full store is still to be given; kept on the device.
struct DeathPenaltyUtils {
    static bool GetWarningEnabled();
    static void SetWarningEnable(bool on);
};

// ---- After a defeat

class DungeonDeathPenaltyPopup : public DeathPenaltyDialog {
    RECORD(DungeonDeathPenaltyPopup, DeathPenaltyDialog)
    FIELD(Ref<Label>, lb_title);
    void Show(const DungeonDeathPenaltyPopupParameter& parameter);  // LostForever is only a tooltip
};

}
