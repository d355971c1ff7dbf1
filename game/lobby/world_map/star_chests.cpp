#include "game/lobby/world_map/star_chests.h"
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/battle/effects/effect_table.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/place_texts.h"
#include "game/items/display/reward_views.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/give_rewards.h"
#include "game/player_data/world_map_utils.h"
#include "game/ui_services/popup.h"

namespace lobby {
namespace {

using app::LocalizationText;
using app::SignalManager;
using config::MapInfo;
using config::ScenarioDifficulty;
using config::ScenarioStarChestRewardInfo;
using player_data::CurrentHero;
namespace Utils = items::Utils;

constexpr float starsOfMap = 30;

Ref<WorldMapData> Map() { return CurrentHero()->worldMapData; }
StarChestStatus StatusOf(const ScenarioStarChestRewardInfo& chest) {
    return WorldMapUtils::GetStarChestStatus(*Map(), *config::Dungeons(), chest);
}
const auto& ChestsOf(const MapInfo& map, ScenarioDifficulty difficulty) {
    return config::GetConfig<config::ScenarioStarChestConfig>()->GetChestRewardInfos(map.id, difficulty);
}

std::string PictureOf(int place, StarChestStatus status) {
    constexpr const char* pictures[] = {"close", "available", "open"};
    return fmt::format("chest_{}_{}", place, pictures[int(status)]);
}

class OpenStarChestCmd : public Command {
    Inject<ScenarioStarChestRewardInfo> RewardInfo;
    Inject<OnOpenStarChestSuccessSignal> onOpened;

    void Execute() override {
        if (StatusOf(**RewardInfo) != StarChestStatus::Available) return;
        Map()->OpenStarChest(RewardInfo->id);
        player_data::GiveRewards({RewardInfo->GetItemInfo()}, player_data::RewardReason::StarChest);
        onOpened->Dispatch();
    }
};

class StarChestProgressContainerMediator : public MediatorOf<StarChestProgressContainer> {
    RECORD(StarChestProgressContainerMediator, Mediator)
    void OnRegister() override { Listen<OnOpenStarChestSuccessSignal>(&StarChestProgressContainer::UpdateData); }
};

// ---- What is seen when one opens

class OpeningChest : public Component {
    RECORD(OpeningChest, Component)
    FIELD(Ref<Sprite>, closed);
    FIELD(Ref<Sprite>, open);

    void Show(int place) {
        for (auto& [picture, state] : {std::pair(closed, "available"), std::pair(open, "open")}) {
            Utils::UpdateIcon(picture, fmt::format("chest_{}_{}", place, state), items::AtlasName::ICON_ATLAS);
            picture->width = picture->height = 220;
        }
        StartTask(Play());
    }

private:
    Routine Play() {
        co_yield Seconds{0.35f};
        closed->gameObject->SetActive(false);
        open->gameObject->SetActive(true);
        co_yield Seconds{0.5f};
        gameObject->Destroy();
    }
};

// ---- The list of what is in a map's chests

class StarChestRewardPopupRow : public Component {
    RECORD(StarChestRewardPopupRow, Component)
    FIELD(Ref<Sprite>, sp_chest);
    FIELD(Ref<Label>, lb_star);
    FIELD(Ref<Label>, lb_desc);
    FIELD(Ref<GameObject>, rewardContainer);
    FIELD(Ref<GameObject>, wgReceived);

    void Show(const Ref<ScenarioStarChestRewardInfo>& chest, int place) {
        if (!ReceiveView) ReceiveView = Utils::InstantiateRewardReceiveView(rewardContainer);
        lb_star->text = fmt::format("[b]{}", chest->requireStar);
        lb_desc->text = LocalizationText::Format("STAR_CHEST_ROW", chest->requireStar);
        ReceiveView->Show(chest->GetItemInfo());
        wgReceived->SetActive(StatusOf(*chest) == StarChestStatus::Opened);
        Utils::UpdateIcon(sp_chest, PictureOf(place, StatusOf(*chest)), items::AtlasName::ICON_ATLAS);
    }

private:
    Ref<items::RewardReceiveView> ReceiveView;
};

class StarChestRewardPopup : public ui_services::BasePopup {
    RECORD(StarChestRewardPopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Table>, table);
    FIELD(Ref<GameObject>, btn_close);

    void Show(const Ref<MapInfo>& map, ScenarioDifficulty difficulty) {
        SetActive(true);
        lb_title->text = LocalizationText::Format("COLLECTION_REWARD_FORMAT", Utils::GetMapName(*map));
        auto& chests = ChestsOf(*map, difficulty);
        for (std::size_t row = 0; row < rows.size(); ++row) {
            const int place = int(chests.size()) - 1 - int(row);
            rows[row]->gameObject->SetActive(place >= 0);
            if (place >= 0) rows[row]->Show(chests[std::size_t(place)], place);
        }
    }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        constexpr int rowCount = 3;
        BasePopup::OnCreate();
        for (int i = 0; i < rowCount; ++i)
            rows.push_back(Utils::InstantiatePrefab<StarChestRewardPopupRow>(
                "GUIPrefabs/WorldMap/StarChestRewardPopupRow", table->gameObject));
        table->Reposition();
        OnClick(btn_close).Add(this, &StarChestRewardPopup::Hide);
    }

private:
    std::vector<Ref<StarChestRewardPopupRow>> rows;
};

class ShowStartChestRewardPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<MapInfo> map;
    Inject<ScenarioDifficulty> difficulty;
    void Execute() override {
        GetInstance<StarChestRewardPopup>("GUIPrefabs/WorldMap/StarChestRewardPopup", ui_services::PopupCamera::UI_2)
            ->Show(map, difficulty);
    }
};

void BindStarChests(Context& context) {
    context.commandBinder->Bind<OpenStarChestSignal>().To<OpenStarChestCmd>();
    context.commandBinder->Bind<ShowStarChestRewardPopupSignal>().To<ShowStartChestRewardPopupCmd>();
    context.mediationBinder->Bind<StarChestProgressContainer>().To<StarChestProgressContainerMediator>();
}

const Registered<StarChestProgressContainer, StarChestProgressChestView, StarChestRewardPopup, StarChestRewardPopupRow,
                 OpeningChest>
    registered;
const app::Feature feature("star chests", BindStarChests);

}

bool HasStarChestToOpen(const std::function<bool(const ScenarioStarChestRewardInfo&)>& counts) {
    for (auto& [id, chest] : config::GetConfig<config::ScenarioStarChestConfig>()->chests)
        if (counts(*chest) && StatusOf(*chest) == StarChestStatus::Available) return true;
    return false;
}

// ---- One chest

void StarChestProgressChestView::OnCreate() {
    Shake(false);
    fx = battle::InstantiateUIFx(battle::EffectPathIndex::Spark, sp_chest->gameObject, 8, true);
    OnClick(btn_click).Add(this, &StarChestProgressChestView::Open);
}

void StarChestProgressChestView::Show(int number, const Ref<ScenarioStarChestRewardInfo>& chest,
                                      const Ref<MapInfo>& map) {
    gameObject->SetActive(true);
    place = number;
    rewardInfo = chest;
    mapInfo = map;
    const auto status = StatusOf(*chest);
    canOpen = status == StarChestStatus::Available;
    lb_starRequire->text = fmt::format("[b]{}", chest->requireStar);
    Utils::UpdateIcon(sp_chest, PictureOf(place, status), items::AtlasName::ICON_ATLAS);
    sp_chest->MakeNative();
    if (fx) fx->SetActive(canOpen);
    Shake(canOpen);
}

void StarChestProgressChestView::Shake(bool on) {
    for (auto& tween : sp_chest->gameObject->All<Tweener>()) {
        tween->ResetToBeginning();
        on ? tween->Play() : tween->SetEnabled(false);
    }
}

void StarChestProgressChestView::Open() {
    if (!canOpen)
        return SignalManager::Get<ShowStarChestRewardPopupSignal>()->Dispatch(mapInfo, rewardInfo->GetDifficulty());
    auto front = Utils::PopupsRoot(Utils::GetCamera(ui_services::PopupCamera::UI_4));
    Utils::InstantiatePrefab<OpeningChest>("GUIPrefabs/WorldMap/OpeningChest", front)->Show(place);
    SignalManager::Get<OpenStarChestSignal>()->Dispatch(rewardInfo);
}

// ---- The bar

void StarChestProgressContainer::Show(const Ref<MapInfo>& map, ScenarioDifficulty of) {
    mapInfo = map;
    difficulty = of;
    UpdateData();
}

void StarChestProgressContainer::UpdateData() {
    const int stars = WorldMapUtils::GetStarCollectedOfMap(*Map(), *config::Dungeons(), mapInfo->id, difficulty);
    lb_star->text = fmt::format("[b]{}", stars);
    Progress->SetValue(float(stars) / starsOfMap);
    UpdateChest();
}

void StarChestProgressContainer::UpdateChest() {
    auto& chests = ChestsOf(*mapInfo, difficulty);
    for (std::size_t i = 0; i < chest.size(); ++i)
        i < chests.size() ? chest[i]->Show(int(i), chests[i], mapInfo) : chest[i]->Hide();
}

}
