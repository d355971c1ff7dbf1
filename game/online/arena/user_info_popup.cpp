// Another player's hero: what he wears, his stats, and how he fares in the arena.
#include "game/app/feature.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/app/time_utils.h"
#include "game/battle/models/dressed_models.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/items/bag/bag_signals.h"
#include "game/items/bag/hero_view.h"
#include "game/items/pets/pet_preview.h"
#include "game/items/pets/pet_utilities.h"
#include "game/items/pets/pet_views.h"
#include "game/lobby/masteries/mastery_popup.h"
#include "game/lobby/skills/skill_manager.h"
#include "game/lobby/skills/skill_signals.h"
#include "game/online/arena/arena_heroes.h"
#include "game/online/arena/arena_signals.h"
#include "game/online/arena/season_check.h"
#include "game/online/backend/character_storage.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/records/items/hero_skills.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/screens.h"

namespace online {
namespace {

using namespace ui_services;
using app::Service;
using app::SignalManager;
using items::EquipmentCollectData;
using items::EquipmentType;
using items::SlotType;

constexpr EquipmentType slotTypes[] = {EquipmentType::HELMET,
                                       EquipmentType::WEAPON,
                                       EquipmentType::CHEST_ARMOR,
                                       EquipmentType::AMULET,
                                       EquipmentType::PANT,
                                       EquipmentType::RING,
                                       EquipmentType::COSMETIC_HELMET,
                                       EquipmentType::COSMETIC_WEAPON,
                                       EquipmentType::COSMETIC_CHEST_ARMOR,
                                       EquipmentType::COSMETIC_WING};

class UserInfoPopup : public BasePopup {
    RECORD(UserInfoPopup, BasePopup)
    FIELD(Ref<items::CharacterSimpleStatView>, CharacterSimpleStatView);
    FIELD(Ref<items::CharacterStatDetail>, CharacterStatDetail);
    FIELD(Ref<GameObject>, modelRoot);
    FIELD(std::vector<Ref<GameObject>>, slot);  // left, right, left …
    FIELD(Ref<GameObject>, petSlot);
    FIELD(std::vector<Ref<GameObject>>, ancientSlots);
    FIELD(Ref<GameObject>, btn_back);
    FIELD(Ref<GameObject>, btn_skill);
    FIELD(Ref<GameObject>, btn_mastery);
    FIELD(Ref<Label>, lb_seasonParticipation);
    FIELD(Ref<Label>, lb_seasonWinning);
    FIELD(Ref<Label>, lb_seasonPLayedTime);

    void Show(const Ref<player_data::MainCharacterData>& hero, const Ref<UserSeasonProgress>& progress) {
        mainCharacterData = hero;
        SetActive(true);
        ShowWorn();
        CharacterSimpleStatView->UpdateData(*hero);
        CharacterStatDetail->UpdateData(hero);
        auto text = [](const char* key, std::int64_t value) { return LocalizationText::Format(key, value); };
        lb_seasonParticipation->text = text("ARENA_SEASON_PARTICIPATION_FORMAT", progress->w + progress->l);
        lb_seasonWinning->text = text("ARENA_SEASON_WIN_FORMAT", progress->w);
        lb_seasonPLayedTime->text = app::TimeUtils::TimeToHoursFormat(hero->duelArenaData->playTimeOfCurrentSeason);
    }
    void Reshow() { SetActive(true); }
    bool EnableBack() override { return true; }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        AddSlots();
        OnClick(btn_back).Add(this, &UserInfoPopup::BackPopup);
        OnClick(btn_skill).Add([this] {
            SignalManager::Get<lobby::ShowSkillManagerPopupSignal>()->Dispatch(mainCharacterData, false,
                                                                               items::SkillPreset::PVP);
        });
        OnClick(btn_mastery).Add([this] {
            SignalManager::Get<ShowUserMasteryInfoPopupSignal>()->Dispatch(mainCharacterData, false);
        });
    }

    void onEnable() override {
        BasePopup::onEnable();
        battle::LoadModelReview(*mainCharacterData, {this, &UserInfoPopup::OnModelLoaded},
                                Make<battle::DefaultLoadModelLogic>(modelRoot));
    }
    void OnDisable() override {
        BasePopup::OnDisable();
        battle::ClearModel();
    }

private:
    void AddSlots() {
        for (std::size_t i = 0; i < slot.size() && i < std::size(slotTypes); ++i) {
            auto view =
                Utils::InstantiatePrefab<items::EquipmentSlotView>("GUIPrefabs/Equipment/EquipmentSlotView", slot[i]);
            view->Init(slotTypes[i], i % 2 == 0);
            view->ListenOnClick({this, &UserInfoPopup::Preview});
            slotViews.push_back(view);
        }
        for (auto& place : ancientSlots) {
            auto view = Utils::InstantiatePrefab<items::AncientSlotView>("GUIPrefabs/Equipment/AncientSlotView", place);
            view->Init(EquipmentType::ANCIENT, true, SlotType(ancientSlotViews.size()));
            view->ListenOnClick({this, &UserInfoPopup::Preview});
            ancientSlotViews.push_back(view);
        }
        petSlotView = Utils::InstantiatePrefab<items::PetSlotView>("GUIPrefabs/Pet/PetSlotView", petSlot);
        petSlotView->Init();
        petSlotView->ListenOnClick([this](Ref<items::PetCollectData> pet) { PreviewItem(pet); });
        petSlotView->DisableChangeVisual();
    }

    void ShowWorn() {
        auto fill = [this](items::EquipmentSlotView& view, SlotType place) {
            auto worn = items::EquipmentTools::GetEquipmentEquippedInSlot(*mainCharacterData, view.type, place);
            if (worn) view.Equip(worn, mainCharacterData);
            else view.UnEquip();
        };
        for (auto& view : slotViews) fill(*view, SlotType::DEFAULT);
        for (auto& view : ancientSlotViews) fill(*view, view->slotType);
        auto pet = items::PetUtilities::GetCurrentPetEquipped(*mainCharacterData);
        if (pet) petSlotView->Equip(pet, mainCharacterData);
        else petSlotView->UnEquip();
    }

    void OnModelLoaded(Ref<GameObject> model) {
        if (!ActiveAndEnabled()) return model->Destroy();  // he came too late
        items::PetUtilities::LoadPetPreview(*mainCharacterData, Make<battle::DefaultLoadModelLogic>(modelRoot),
                                            model->LocalPosition(), model->LocalEulerAngles());
    }

    void Preview(Ref<EquipmentCollectData> item, EquipmentType) { PreviewItem(item); }
    void PreviewItem(const Ref<items::IItem>& item) {
        if (item)
            SignalManager::Get<items::ShowEquipmentPreviewPopupSignal>()->Dispatch({item, {}, {}, mainCharacterData});
    }

    Ref<player_data::MainCharacterData> mainCharacterData;
    std::vector<Ref<items::EquipmentSlotView>> slotViews;
    std::vector<Ref<items::AncientSlotView>> ancientSlotViews;
    Ref<items::PetSlotView> petSlotView;
};

class UserInfoPopupMediator : public Mediator {
    RECORD(UserInfoPopupMediator, Mediator)
    Inject<UserInfoPopup> view;
    Inject<ReshowArenaUserInfoSignal> reshow;
    void OnRegister() override { reshow->Add(view, &UserInfoPopup::Reshow); }
};

class ViewArenaUserInfoCmd : public Command {
    Inject<std::string> userId;

    void Execute() override {
        if (auto known = Cache()->GetMainCharacterData(userId)) return Show(*known);
        WaitForArena();
        Make<MainCharacterDataStorage>(RealtimeDatabase::At())->Read(userId, {this, &ViewArenaUserInfoCmd::OnHero});
    }

    void OnHero(bool success, const std::string& message, const Ref<player_data::MainCharacterData>& hero) {
        if (!success) {
            EndWaitForArena();
            return ShowTooltip(message);
        }
        auto preset = hero->GetPreset(items::SkillPreset::PVE);
        if (!preset->HasInited()) preset->TransferData(*hero->characterSkillData);
        Log("User info: {} {} {}", hero->displayName, hero->deviceId.value_or(""), hero->timeCreateCharacter);
        auto onProgress = [this, hero](bool isKnown, StatusCode status, const std::string&,
                                       const Ref<GetUserSeasonProgressesAndRewardStatusResult>& result) {
            EndWaitForArena();
            if (!isKnown) return ShowArenaTooltip(status);
            if (!result->currentSeason->joined) return ShowArenaTooltip(StatusCode::ERROR_NOT_JOIN_CURRENT_SEASON);
            auto info = Make<ArenaUserInfo>();
            info->MainCharacterData = hero;
            info->UserSeasonProgress = result->currentSeason->data;
            Cache()->CacheMaincharacterData(userId, info);
            Show(*info);
        };
        Make<GetUserSeasonProgressesAndRewardStatus>(ConstantConfigHttpEndPoints(),
                                                     std::vector{SeasonsAndReward::current}, userId)
            ->Get({this, onProgress});
    }

    static Ref<CacheMainCharacterDataManager> Cache() { return Service::Get<CacheMainCharacterDataManager>(); }
    static void Show(const ArenaUserInfo& info) {
        SignalManager::Get<ShowUserInfoPopupSignal>()->Dispatch(info.MainCharacterData, info.UserSeasonProgress);
    }
};

class ShowUserInfoPopupCmd : public BaseShowPopupCmd {
    Inject<player_data::MainCharacterData> MainCharacterData;
    Inject<online::UserSeasonProgress> UserSeasonProgress;

    void Execute() override {
        Ref<player_data::MainCharacterData> hero = MainCharacterData;
        items::EquipmentTools::ValidateEquipmentStat(*hero);
        items::AncientUtils::ValidateAncientSkills(*hero);
        items::AncientUtils::ValidateAncientSlot(hero);
        GetInstance<UserInfoPopup>("GUIPrefabs/Popups/UserInfoPopup", PopupCamera::UI_1)
            ->Show(hero, UserSeasonProgress);
        SignalManager::Get<ShowBackgroundPopupSignal>()->Dispatch("GUITextures/BG/BGinventory");
    }
};

class ShowUserMasteryInfoPopupCmd : public BaseShowPopupCmd {
    Inject<player_data::MainCharacterData> MainCharacterData;
    Inject<bool> allowEdit;
    void Execute() override {
        GetInstance<lobby::MasteryPopup>("GUIPrefabs/Mastery/MasteryPopup", PopupCamera::UI_2)
            ->Show(MainCharacterData, allowEdit);
    }
};

void BindUserInfo(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ViewArenaUserInfoSignal>().To<ViewArenaUserInfoCmd>();
    commands.Bind<ShowUserInfoPopupSignal>().To<ShowUserInfoPopupCmd>();
    commands.Bind<ShowUserMasteryInfoPopupSignal>().To<ShowUserMasteryInfoPopupCmd>();
    context.mediationBinder->Bind<UserInfoPopup>().To<UserInfoPopupMediator>();
}

const Registered<UserInfoPopup> registered;
const app::Feature feature("arena player info", BindUserInfo);
const Screens screens([](PopupManager& popups) {
    popups.AddFullScreen<UserInfoPopup>();
    popups.SetAutoBack<UserInfoPopup>(Screens::By<CheckShowArenaPopupSignal>());
    popups.AddToBackPrePopupSystem<lobby::MasteryPopup, UserInfoPopup>(Screens::By<ReshowArenaUserInfoSignal>());
    popups.AddToBackPrePopupSystem<lobby::SkillManagerPopup, UserInfoPopup>(Screens::By<ReshowArenaUserInfoSignal>());
});

}
}
