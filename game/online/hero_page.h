#pragma once
#include "game/bag/equipment/hero_view.h"
#include "game/records/items/hero_skills.h"
#include "game/ui_services/popup.h"

// Other players' heroes, as arena and raid show them.
namespace online {
using namespace engine;
using player_data::MainCharacterData;

// The cells of what a hero wears.
class WornGear {
public:
    using Places = std::vector<Ref<GameObject>>;
    using Touch = Callback<Ref<items::IItem>>;

    // Gear stands left, right, left …, ten places in all.
    void AddCells(const Places& gear, const Ref<GameObject>& pet, const Places& ancients = {});
    void ListenOnTouch(const Touch& touch);  // with an item; cells that nobody listens to can't be touched
    void Show(const Ref<MainCharacterData>& hero);

private:
    std::vector<Ref<items::EquipmentSlotView>> slotViews;
    std::vector<Ref<items::AncientSlotView>> ancientSlotViews;
    Ref<items::PetSlotView> petSlotView;
};

// A page about one hero. The feature adds how he fares there.
class HeroPagePopup : public ui_services::BasePopup {
    RECORD(HeroPagePopup, BasePopup)
    FIELD(Ref<items::CharacterSimpleStatView>, CharacterSimpleStatView);
    FIELD(Ref<items::CharacterStatDetail>, CharacterStatDetail);
    FIELD(Ref<GameObject>, modelRoot);
    FIELD(std::vector<Ref<GameObject>>, slot);
    FIELD(Ref<GameObject>, petSlot);
    FIELD(std::vector<Ref<GameObject>>, ancientSlots);
    FIELD(Ref<GameObject>, btn_back);
    FIELD(Ref<GameObject>, btn_skill);
    FIELD(Ref<GameObject>, btn_mastery);

    void Reshow() { SetActive(true); }
    bool EnableBack() override { return true; }

protected:
    explicit HeroPagePopup(items::SkillPreset shownSkills = items::SkillPreset::PVE) : shownSkills(shownSkills) {}
    void ShowHero(const Ref<MainCharacterData>& hero);
    void OnCreate() override;
    void onEnable() override;
    void OnDisable() override;

private:
    void OnModelLoaded(Ref<GameObject> model);
    void Preview(Ref<items::IItem> item);

    items::SkillPreset shownSkills;
    Ref<MainCharacterData> mainCharacterData;
    WornGear worn;
};

}
