// The hero who lies in a tomb, and the two things that can be done there. The run stands still meanwhile.
#include "game/battle/models/dressed_models.h"
#include "game/app/level_text.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/bag/equipment/equipment_cells.h"
#include "game/bag/equipment/hero_view.h"
#include "game/battle/models/model_loading.h"
#include "game/config/hero_config.h"
#include "game/dungeon/corpses/corpses.h"
#include "game/dungeon/popups/popup_helpers.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/items/display/item_icons.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/show_popup.h"

namespace dungeon {
using app::LocalizationText;
using items::CharacterEquipmentView;
using items::EquipmentSlotView;
using items::EquipmentType;

// One object serves for showing after showing. Show sets the corpse before the update methods run,
// as they read it through Hero(), and OnDisable undoes what Show began: it destroys the model and
// lets time run on. Both choices end in Choose, which hands the corpse on to the command behind
// the chosen signal.
class PlayerCorpsePopup : public ui_services::BasePopup {
    RECORD(PlayerCorpsePopup, ui_services::BasePopup)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_level);
    FIELD(Ref<Label>, btn_pray_desc);
    FIELD(Ref<Label>, btn_corpse_desc);
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_masteryLv);
    FIELD(Ref<GameObject>, btn_pray);
    FIELD(Ref<GameObject>, btn_curse);
    FIELD(Ref<GameObject>, btn_close);
    FIELD(std::vector<Ref<GameObject>>, slot);  // left, right, left …
    FIELD(std::vector<Ref<GameObject>>, cosmeticSlot);
    FIELD(Ref<GameObject>, wgEquipmentEquipped);
    FIELD(Ref<GameObject>, wgCosmeticEquipped);
    FIELD(Ref<GameObject>, modelRoot);
    FIELD(std::vector<Ref<Sprite>>, SkillViews);
    FIELD(float, unequippedAlpha) = 0.35f;

    // The popup is made active first, because OnModelLoaded throws away a model that arrives while
    // it is inactive. The pause begun here is ended in OnDisable rather than by the buttons, so
    // they need not think of it.
    void Show(const Ref<PlayerCorpseData>& data) {
        SetActive(true);
        Stop(true);
        playerCorpseData = data;
        UpdateInfo();
        ShowEquipment(true);
        UpdateSlots();
        ShowModelPreview();
    }
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Hide(); }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(btn_close).Add(this, &PlayerCorpsePopup::Hide);
        OnClick(btn_curse).Add(this, &PlayerCorpsePopup::Choose<CursePlayerCorpseSignal>);
        OnClick(btn_pray).Add(this, &PlayerCorpsePopup::Choose<PrayPlayerCorpseSignal>);
        // Gear is added before cosmetics, which fixes their order in slotViews. AddSlots also
        // returns the views it made, so that changing visuals is enabled for the cosmetic ones
        // alone.
        AddSlots("GUIPrefabs/Equipment/EquipmentSlotView", slot, CharacterEquipmentView::equipmentTypes);
        for (auto& view :
             AddSlots("GUIPrefabs/Equipment/CosmeticSlotView", cosmeticSlot, CharacterEquipmentView::cosmeticTypes))
            view->EnableChangeVisual();
    }

    void OnDisable() override {
        BasePopup::OnDisable();
        // The model arrives some time after it was asked for, so the popup can close while there
        // is none yet. OnModelLoaded then deals with the late one.
        if (model) model->Destroy();
        Stop(false);
    }

private:
    using SlotViews = std::vector<Ref<EquipmentSlotView>>;
    // Reads through the corpse, so it may be called only once Show has set one.
    const Ref<player_data::MainCharacterData>& Hero() const { return playerCorpseData->MainCharacterData; }

    static void Stop(bool stop) {
        // Where the dungeon has no signals, nothing is dispatched and the call does nothing.
        if (DungeonService::Signals()) RunSignal<PauseDungeonTimeSignal>()->Dispatch(stop);
    }

    // Serves both buttons, with the signal as template argument. The corpse stays in its field
    // after Hide, so it can still be dispatched.
    template <class Choice>
    void Choose() {
        Hide();
        RunSignal<Choice>()->Dispatch(playerCorpseData);
    }

    // ---- What he wore

    SlotViews AddSlots(const char* path, const std::vector<Ref<GameObject>>& places,
                       std::span<const EquipmentType> types) {
        SlotViews added;
        // The shorter list decides: with 6 places and 5 types the last place stays empty, and
        // types beyond the places get no view.
        for (std::size_t i = 0; i < std::min(places.size(), types.size()); ++i) {
            auto view = ui_services::Utils::InstantiatePrefab<EquipmentSlotView>(path, places[i]);
            // Places alternate between the sides, so Init gets true for 0, 2 and 4, on the left,
            // and false for 1, 3 and 5.
            view->Init(types[i], i % 2 == 0);
            view->ListenOnClick({this, &PlayerCorpsePopup::Preview});
            added.push_back(view);
            // Gear and cosmetics gather in one list, so that UpdateSlots can refresh both in one
            // pass.
            slotViews.push_back(view);
        }
        return added;
    }

    void Preview(Ref<items::EquipmentCollectData> item, EquipmentType) {
        // Without an item there is nothing to preview, and the click is ignored.
        if (!item) return;
        app::SignalManager::Get<items::ShowEquipmentPreviewPopupSignal>()->Dispatch(
            {item->configId, item->enhanceLevel(), item->awakenExp(), {}, {}, Hero()});
    }

    void ShowEquipment(bool equipment) {
        // The two groups exclude each other: true shows gear and hides cosmetics, false does the
        // reverse.
        wgEquipmentEquipped->SetActive(equipment);
        wgCosmeticEquipped->SetActive(!equipment);
    }

    void UpdateSlots() {
        for (auto& view : slotViews) view->ShowWorn(Hero());
    }

    void ShowModelPreview() {
        // The result comes through the callback, so code after this call can't count on the model
        // being there.
        LoadModelReview(*Hero(), {this, &PlayerCorpsePopup::OnModelLoaded}, Make<DefaultLoadModelLogic>(modelRoot));
    }

    void OnModelLoaded(Ref<GameObject> loaded) {
        // OnDisable has already run for a popup closed during the load, so a model that comes too
        // late must be destroyed here or it would stay in the scene.
        if (!ActiveAndEnabled()) return loaded->Destroy();
        model = loaded;
        // The model is centred and its rotation cleared, but its depth stays as loading left it.
        model->SetLocalPosition({0, 0, model->LocalPosition().z});
        model->SetLocalEulerAngles({});
    }

    // ---- The fallen hero

    void UpdateInfo() {
        // The prayer itself applies the result of the same GetBlessing, so text and effect come
        // from one calculation. Only the text turns the amounts into whole numbers with ToWhole.
        auto gift = playerCorpseData->GetBlessing();
        int level = player_data::UserDataUtils::GetCharacterLevel(*Hero());
        lb_name->text = Hero()->displayName;
        lb_title->text = LocalizationText::Format("CORPSE_NAME_FORMAT", Hero()->displayName);
        lb_level->text = app::LevelText(level);
        btn_corpse_desc->text = LocalizationText::GetString("BTN_CURSE_DESC");
        btn_pray_desc->text = LocalizationText::Format("BTN_PRAY_DESC", gift.duration, ToWhole(gift.attack),
                                                       ToWhole(gift.defence), ToWhole(gift.hp));
        lb_masteryLv->text = lobby::MasteryUtils::GetTotalLevelText(*Hero());
        UpdateSkill();
    }

    // Those he had equipped, then the others of his class, faded.
    void UpdateSkill() {
        // Asked with 99 instead of the hero's own level, IsUnlock also lets through skills he
        // hadn't reached yet.
        constexpr int everySkillLevel = 99;
        auto heroes = config::GetConfig<config::HeroConfig>();
        auto equipped = items::SkillDataUtils::GetListActiveSkillEquipped(*Hero(), items::SkillPreset::PVE);
        // Equipped skills come first and the others are added without repeating them. The fading
        // below relies on this order: a position under equipped.size() means an equipped skill.
        std::vector<int> skillIds = equipped;
        for (auto& skill : heroes->GetAllCharacterActiveSkillStats(Hero()->groupId, Hero()->subId))
            if (skill->IsUnlock(everySkillLevel) && std::ranges::count(equipped, skill->skillId) == 0)
                skillIds.push_back(skill->skillId);

        // With 2 equipped skills, 3 others and 4 views, views 0 and 1 are opaque, 2 and 3 get
        // unequippedAlpha, and the fifth skill isn't shown. With 6 views the last one is hidden.
        for (std::size_t i = 0; i < SkillViews.size(); ++i) {
            // The views are used again for the next hero, who may have more skills, so each is
            // switched on as well as off.
            SkillViews[i]->gameObject->SetActive(i < skillIds.size());
            if (i >= skillIds.size()) continue;
            auto skill = heroes->GetCharacterActiveSkillStat({Hero()->groupId, Hero()->subId, skillIds[i]});
            items::Utils::GetActiveSkillIcon(skill, SkillViews[i]);
            SkillViews[i]->alpha = i < equipped.size() ? 1 : unequippedAlpha;
        }
    }

    Ref<PlayerCorpseData> playerCorpseData;
    SlotViews slotViews;  // of equipment, then of cosmetics
    Ref<GameObject> model;
};
static Registered<PlayerCorpsePopup> corpsePopup;

namespace {

using ShowPlayerCorpsePopupCmd =
    ui_services::ShowPopupCmd<PlayerCorpsePopup, "GUIPrefabsLocal/Popups/PlayerCorpsePopup",
                              ui_services::PopupCamera::UI_1, PlayerCorpseData>;

// The signal is dispatched by a press on the tomb and carries the corpse to show.
const Bindings bindings("corpse popup", [](Context& context) {
    context.commandBinder->Bind<ShowPlayerCorpsePopupSignal>().To<ShowPlayerCorpsePopupCmd>();
});

}
}
