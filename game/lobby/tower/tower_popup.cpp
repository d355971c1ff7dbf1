// The tower's screen: its floors as a column, and beside them what the chosen one gives and asks.
#include "game/app/feature.h"
#include "game/app/signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/config/dungeons/tower_config.h"
#include "game/doors/arrival.h"
#include "game/doors/last_places.h"
#include "game/doors/main_scene_entry.h"
#include "game/doors/resource_bar.h"
#include "game/doors/tower_signals.h"
#include "game/doors/tower_utils.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/items/display/reward_views.h"
#include "game/lobby/tower/challenge_screen.h"
#include "game/online/arena/arena_state.h"
#include "game/records/preference_store.h"
#include "game/tutorial/anchors.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/highlights.h"

namespace lobby {
namespace {

using namespace ui_services;
using player_data::PreferenceStore;

// Looks a floor up by its number, while Places remembers ids. The callers use the result without a
// test, so the number must be one that the config contains.
Ref<config::BloodyTowerFloorInfo> InfoOf(int floor) {
    return BloodyTowerUtils::GetBloodyTowerConfig()->GetBloodyTowerFloorInfo(floor);
}

// A floor of which the hero has no record counts as having no stars, so none of its rewards show
// as claimed.
int StarsOf(int floor) {
    auto data = BloodyTowerUtils::Progress()->GetBloodyTowerFloorData(floor);
    return data ? data->Stars() : 0;
}

// One floor in the column. Init gives it its number and the callback for a choice, and must come
// before Show, which uses the number for the name. Show can then be repeated whenever the status
// or the choice changes.
class BloodyTowerFloorView : public View {
    RECORD(BloodyTowerFloorView, View)
    FIELD(Ref<Sprite>, sp_overlay);
    FIELD(Ref<Label>, lb_floor);
    FIELD(Ref<GameObject>, wgCommingSoon);
    FIELD(std::vector<Ref<Sprite>>, sp_star);
    FIELD(Ref<Table>, table_name);
    FIELD(Ref<GameObject>, wgSelect);
    int floor = 0;

    void Init(int number, Callback<int> select) {
        floor = number;
        onSelect = std::move(select);
    }

    void Show(FloorStatus status, bool isSelected) {
        // Kept for Click, which decides by the status last shown.
        floorStatus = status;
        const Visual visual = GetFloorVisual(status);
        sp_overlay->sprite = visual.overlay;
        lb_floor->text = visual.name;
        // Sets every star both ways, since the same view is shown again later: with 2 stars,
        // indices 0 and 1 light up and index 2 goes dark.
        for (int star = 0; star < std::ssize(sp_star); ++star)
            sp_star[star]->gameObject->SetActive(star < visual.stars);
        table_name->Reposition();
        wgCommingSoon->SetActive(status == FloorStatus::UnAvailable);
        wgSelect->SetActive(isSelected);
        // Marks a floor that is open but has no star yet. The effect may be missing, hence the
        // test.
        if (fx) fx->SetActive(status == FloorStatus::Unlocked);
    }

protected:
    void OnCreate() override {
        View::OnCreate();
        fx = battle::InstantiateUIFx(battle::EffectPathIndex::BloodyTowerCurrentFloor, gameObject, 4, true);
        OnClick(gameObject).Add(this, &BloodyTowerFloorView::Click);
    }

private:
    struct Visual {
        std::string overlay, name;
        int stars = 0;
    };

    Visual GetFloorVisual(FloorStatus status) const {
        const std::string name = LocalizationText::Format("BLOODYTOWER_START_CONTAINER_FLOOR_NAME_FORMAT", floor);
        switch (status) {
            case FloorStatus::UnAvailable: return {"lock", ""};
            case FloorStatus::Locked: return {"lock", "[A0937FFF]" + name};
            case FloorStatus::Unlocked: return {"play", "[b][FFC300FF]" + name};
            // The statuses after Unlocked stand for the stars won, so the distance is their
            // number: a status two past Unlocked gives 2 stars. This holds only while the enum
            // keeps them directly after Unlocked and in rising order.
            default: return {"empty", "[A0937FFF]" + name, int(status) - int(FloorStatus::Unlocked)};
        }
    }

    // Only an open floor reaches the callback; the other two statuses answer with their own
    // message and leave the choice as it was.
    void Click() {
        if (floorStatus == FloorStatus::UnAvailable) Refuse("COMING_SOON");
        else if (floorStatus == FloorStatus::Locked) Refuse("CLICK_FLOOR_LOCK");
        else onSelect(floor);
    }

    FloorStatus floorStatus = FloorStatus::UnAvailable;
    Ref<GameObject> fx;
    Callback<int> onSelect;
};

// On the price of a floor, also after a victory: it is red while no key is left.
class KeyPrice : public Component {
    RECORD(KeyPrice, Component)

protected:
    // The label's own colour is read before any frame can turn it red; read later, the red could
    // be taken for the usual one.
    void OnCreate() override { usual = Get<Label>()->color; }
    // Asked anew each frame, so the price follows the keys without anyone having to report a
    // change.
    void OnFrame() override {
        Get<Label>()->color = online::ArenaUtilities::IsValidArenaKey() ? usual : Color::Hex(0xff6a6a);
    }

private:
    Color usual;
};

class BloodyTowerStarRewardRow : public Component {
    RECORD(BloodyTowerStarRewardRow, Component)
    FIELD(Ref<GameObject>, wgReceived);
    FIELD(Ref<items::RewardReceiveView>, ReceiveView);

    void Show(int floor, int star) {
        wgReceived->SetActive(IsClaimed(floor, star));
        // Stars count from 1 and rewards from 0: star 3 shows index 2. A row for a star without a
        // reward would make at() throw.
        ReceiveView->Show(InfoOf(floor)->StarRewards().at(star - 1));
    }

    // Stars are claimed from the first upwards: with 2 stars held, stars 1 and 2 are claimed and 3
    // is not.
    static bool IsClaimed(int floor, int star) { return star >= 1 && star <= StarsOf(floor); }
};

// The panel beside the column: rewards, rules, price and start button of the chosen floor.
class BloodyTowerStartContainer : public Component {
    RECORD(BloodyTowerStartContainer, Component)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_rules);
    FIELD(Ref<Label>, lb_stamina);
    FIELD(Ref<GameObject>, wgReceived);
    FIELD(std::vector<Ref<BloodyTowerStarRewardRow>>, StarRewardRows);
    FIELD(Ref<GameObject>, btn_start);
    FIELD(Ref<GameObject>, btn_startLock);
    FIELD(Ref<Label>, lb_lock);

    void Show(int number) {
        gameObject->SetActive(true);
        // Set before the rest, because the checks for claimed rewards and the required level read
        // it, as do the buttons later.
        floor = number;
        for (int star = 1; star <= std::ssize(StarRewardRows); ++star) StarRewardRows[star - 1]->Show(floor, star);
        lb_name->text = LocalizationText::Format("BLOODYTOWER_START_CONTAINER_FLOOR_NAME_FORMAT", floor);
        lb_rules->text = LocalizationText::Format("TOWER_STAR_RULES", dungeon::DungeonDataManager::towerStarSeconds);
        lb_stamina->text = fmt::format("-{}", InfoOf(floor)->staminaRequire);
        const bool isEnoughLevel = BloodyTowerUtils::IsEnoughLevel(floor);
        // Exactly one of the two buttons shows: start, or the lock that tells which level is
        // required.
        btn_start->SetActive(isEnoughLevel);
        btn_startLock->SetActive(!isEnoughLevel);
        wgReceived->SetActive(IsClaimedAllReward());
        lb_lock->text = RequiredLevel();
    }

protected:
    void OnCreate() override {
        OnClick(btn_start).Add(this, &BloodyTowerStartContainer::Enter);
        OnClick(btn_startLock).Add(this, &BloodyTowerStartContainer::Lock);
        tutorial::TutAnchorView::Mark(btn_start, tutorial::TutAnchorObject::BTN_BLOODYTOWER_START);
    }

private:
    // The floor can be chosen without a click on its row, when the screen opens, so whether it is
    // open is checked here as well. Level is settled by which button shows; the key and the bag
    // are left to the command behind the signal.
    void Enter() {
        auto data = BloodyTowerUtils::Progress()->GetBloodyTowerFloorData(floor);
        if (!data || !data->IsOpen()) return Refuse("CLICK_FLOOR_LOCK");
        app::SignalManager::Get<CheckEnterBloodyTowerFloorSignal>()->Dispatch(floor);
    }

    void Lock() { ShowTooltip(RequiredLevel()); }
    bool IsClaimedAllReward() const { return StarsOf(floor) == 3; }
    std::string RequiredLevel() const {
        return LocalizationText::Format("REQUIRED_LEVEL_FORMAT", InfoOf(floor)->levelRequire);
    }

    int floor = 0;
};

// Ties the column to the panel. The rows are built once at creation; after that each choice goes
// through SelectFloor, which stores it and redraws both sides.
class BloodyTowerPopup : public ChallengeScreen {
    RECORD(BloodyTowerPopup, ChallengeScreen)
    FIELD(Ref<Table>, table);  // comes with the roof and the foot; the floors go between them
    FIELD(Ref<engine::ScrollBar>, ScrollBar);
    FIELD(Ref<engine::ScrollBar>, bgScrollBar);
    FIELD(Ref<GameObject>, resourceContainer);
    FIELD(Ref<GameObject>, wg_start);

    void Show() {
        SetActive(true);
        // CurrentFloor uses up the newly opened floor, and SelectFloor stores the result as the
        // last place. That is why the scroll routine, which asks CurrentFloor again later, still
        // arrives at the same floor.
        SelectFloor(CurrentFloor());
        StartTask(MoveFloorToCurrent());
    }

protected:
    void OnCreate() override {
        ChallengeScreen::OnCreate();
        // The background bar follows the main one; nothing leads back from it.
        ScrollBar->onChange.Add(bgScrollBar, &engine::ScrollBar::SetValue);
        BuildFloors();
        bloodyTowerStartContainer = Utils::InstantiatePrefab<BloodyTowerStartContainer>(
            "GUIPrefabs/BloodyTower/BloodyTowerStartContainer", wg_start);
        particleRunAroundFx = Utils::SpawnParticleRunAroundFx(wg_start);
        using enum ResourceType;
        InstantiateUserResourcesView(
            InstantiateUserResourcesParameter(resourceContainer, UserResourcesLeftCornerType::Back,
                                              {this, &BloodyTowerPopup::BackPopup},
                                              LocalizationText::GetString("BLOODY_TOWER_POPUP_TITLE"))
                .SetEnableBorder()
                .SetResourcesType({Crystal, Soul, ArenaKey, Vod}));
    }

    void onEnable() override {
        ChallengeScreen::onEnable();
        TellTutorial(tutorial::TutorialKey::SHOW_BLOODY_TOWER);
    }

private:
    // One row more than can be played, for the "coming soon" floor: with 20 playable floors there
    // are 21 rows.
    static int FloorsShown() { return BloodyTowerUtils::GetHighestFloorPlayable() + 1; }

    void BuildFloors() {
        for (int floor = 1; floor <= FloorsShown(); ++floor) {
            auto view = Utils::InstantiatePrefab<BloodyTowerFloorView>("GUIPrefabs/BloodyTower/BloodyTowerFloorView",
                                                                       table->gameObject);
            view->gameObject->name = fmt::format("Floor{}", floor);
            // Index 0 is the roof, so each new floor goes directly beneath it and pushes the
            // earlier ones down. After three floors the order is roof, 3, 2, 1, foot.
            view->gameObject->SetSiblingIndex(1);
            view->Init(floor, {this, &BloodyTowerPopup::SelectFloor});
            bloodyTowerFloorViews.push_back(view);
        }
        table->Reposition();
    }

    // The one that a victory has just opened, else the one last chosen, else the highest open one.
    static int CurrentFloor() {
        int id = Places()->lastBloodyDungeonId;
        // Reads the new floor and resets it to 0 in one go, so a victory steers the choice only
        // once.
        if (const int opened = std::exchange(Places()->newFloorUnlock, 0)) id = InfoOf(opened)->id;
        const int highest = BloodyTowerUtils::Progress()->GetHighestFloorUnlocked();
        // The highest unlocked floor can lie above the playable ones; the id then stays as it is,
        // and no info is asked for.
        if (!IsOpen(id) && highest <= BloodyTowerUtils::GetHighestFloorPlayable()) id = InfoOf(highest)->id;
        auto info = BloodyTowerUtils::GetBloodyTowerConfig()->FindFloorById(id);
        // An id that the config doesn't know leads to the first floor.
        return info ? info->floor : 1;
    }
    // An unknown id and a floor without a record both count as closed.
    static bool IsOpen(int id) {
        auto info = BloodyTowerUtils::GetBloodyTowerConfig()->FindFloorById(id);
        auto data = info ? BloodyTowerUtils::Progress()->GetBloodyTowerFloorData(info->floor) : nullptr;
        return data && data->IsOpen();
    }

    Routine MoveFloorToCurrent() {
        // Waits until the frame is over, so that the bar is set after the screen has been
        // activated and its rows filled.
        co_yield EndOfFrame{};
        // The column has its highest floor on top, where the value is 0. Of 21 rows, floor 21
        // gives 0 and floor 1 about 0.95, near the foot. Without the casts the integer division
        // would give 0 for every floor but the last.
        ScrollBar->SetValue(1 - float(CurrentFloor()) / float(FloorsShown()));
    }

    void SelectFloor(int floor) {
        floorSelected = floor;
        // Outlives the popup, so the next visit returns to this floor.
        Places()->lastBloodyDungeonId = InfoOf(floor)->id;
        UpdateData();
    }

    void UpdateData() {
        auto progress = BloodyTowerUtils::Progress();
        // All rows are redrawn, since the one chosen before must lose its mark.
        for (auto& view : bloodyTowerFloorViews) {
            // The topmost row gets no data even if the hero has a record of that floor, which
            // keeps it at "coming soon".
            auto data = view->floor < FloorsShown() ? progress->GetBloodyTowerFloorData(view->floor) : nullptr;
            const bool isChosen = view->floor == floorSelected;
            view->Show(data ? data->floorStatus : FloorStatus::UnAvailable, isChosen && data && data->IsOpen());
            if (isChosen) Highlight(*view);
        }
        bloodyTowerStartContainer->Show(floorSelected);
    }

    // A single running effect serves all rows: it is stopped, hung under the chosen row, fitted to
    // its selection frame and started again. UpdateData calls this after the row's Show, which has
    // switched that frame on or off.
    void Highlight(const BloodyTowerFloorView& view) {
        particleRunAroundFx->Stop();
        view.gameObject->AddChild(particleRunAroundFx->gameObject);
        particleRunAroundFx->Setup(view.wgSelect, 1.5f, 2, true);
        particleRunAroundFx->Play();
    }

    Ref<BloodyTowerStartContainer> bloodyTowerStartContainer;
    std::vector<Ref<BloodyTowerFloorView>> bloodyTowerFloorViews;
    Ref<ParticleRunAroundFx> particleRunAroundFx;
    int floorSelected = 1;
};

class ShowBloodyTowerPopupCmd : public BaseShowPopupCmd {
    // The popup is opened through a callback, so the notify mark on the challenge map is cleared
    // when Show runs and not already at the request.
    void Execute() override { ShowInMainScene({this, &ShowBloodyTowerPopupCmd::Show}); }
    void Show() {
        PreferenceStore::SetBool(PreferenceStore::CHALLENGE_MAP_BUTTON_BLOODYTOWER_NOTIFY, false);
        GetInstance<BloodyTowerPopup>("GUIPrefabs/BloodyTower/BloodyTowerPopup", PopupCamera::UI_2)->Show();
    }
};

void BindTower(Context& context) {
    context.commandBinder->Bind<ShowBloodyTowerPopupSignal>().To<ShowBloodyTowerPopupCmd>();
}

const Registered<BloodyTowerPopup, BloodyTowerFloorView, KeyPrice, BloodyTowerStarRewardRow, BloodyTowerStartContainer>
    registered;
const app::Feature feature("tower", BindTower);
// The first signal is where the equipment, chest, mastery and skill screens return to; the second,
// the challenge map, is where the tower's own back button leads.
const Screens screens(
    ChallengeScreen::Enter<BloodyTowerPopup, ShowBloodyTowerPopupSignal, ShowChallengeMapPopupSignal>);

}
}
