#pragma once
#include "game/bag/equipment/item_info_container.h"
#include "game/records/items/pet.h"

namespace config {
class PetData;
class PetSkillStats;
}

namespace items {
class CharacterStatDetailRowView;
class EquipmentCollectData;
class EquipmentSlotView;
class EquipmentView;
class ItemCell;

// The square of the pet that is out with a hero (GUIPrefabs/Pet/PetSlotView).
class PetSlotView : public View {
    RECORD(PetSlotView, View)
    FIELD(Ref<Sprite>, sp_changeVisualEnableRight);
    FIELD(bool, isLock) = false;  // it answers a tap with "coming soon"

    void Init() { UnEquip(); }
    void ListenOnClick(Callback<Ref<PetCollectData>> action) { onClick.Add(std::move(action)); }  // the pet may be none
    void ListenOnClickEnableVisual(Callback<> action) { onClickEnableVisual.Add(std::move(action)); }
    void DisableRarityTitle();
    void EnableChangeVisual() { sp_changeVisualEnableRight->gameObject->SetActive(true); }
    void DisableChangeVisual() { sp_changeVisualEnableRight->gameObject->SetActive(false); }
    void Disable() { gameObject->SetActive(false); }

    // Shows him as that hero's pet, or as the current one's when there is none.
    void Equip(const Ref<PetCollectData>& pet, const Ref<player_data::MainCharacterData>& hero);
    void UnEquip();
    void EnableVisual();
    void DisableVisual();

protected:
    void OnCreate() override;
    virtual void OnClickObject();

private:
    Ref<PetCollectData> petCollectData;
    bool enableRarityTitle = true;
    CallbackList<Ref<PetCollectData>> onClick;
    CallbackList<> onClickEnableVisual;
};

// The icon of what a pet shares with its hero, with the percentage. A tap tells more.
class PetShareStatView : public Component {
    RECORD(PetShareStatView, Component)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Ref<Label>, lb_percent);

    void Show(const PetShareStat& share, const Ref<PetCollectData>& pet,
              const Ref<player_data::MainCharacterData>& hero);
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;

private:
    void Click(Ref<GameObject> tapped);

    PetShareStat petShareStat;
    Ref<PetCollectData> petCollectData;
    Ref<player_data::MainCharacterData> mainCharacterData;
};

// The icon of one of its skills. A tap tells more.
class PetSkillView : public Component {
    RECORD(PetSkillView, Component)
    FIELD(Ref<Sprite>, sp_icon);
    FIELD(Vector2, offset) = {40, 40};  // of the note

    void Show(const Ref<config::PetSkillStats>& skill);
    void Hide() { gameObject->SetActive(false); }

protected:
    void OnCreate() override;

private:
    void Click(Ref<GameObject> tapped);

    Ref<config::PetSkillStats> petSkillStats;
};

// Its stats, with what it wears.
class PetStatDetailContainer : public Component {
    RECORD(PetStatDetailContainer, Component)
    FIELD(Ref<Table>, table_offense);
    FIELD(Ref<Table>, table_defense);
    FIELD(Ref<GameObject>, rowPrefab);

    void Show(const Ref<PetCollectData>& pet, const player_data::MainCharacterData& hero);

private:
    void AddRows();

    std::vector<Ref<CharacterStatDetailRowView>> subStats;
};

// All about one pet, and what can be done with it (GUIPrefabs/Pet/PetInfoContainer).
class PetInfoContainer : public AbsItemInfoContainer {
    RECORD(PetInfoContainer, AbsItemInfoContainer)
    FIELD(Ref<EquipmentView>, equipmentView);
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_rarityTitle);
    FIELD(Ref<Table>, tableEquipment);
    FIELD(Ref<GameObject>, slotPrefab);
    FIELD(Ref<PetStatDetailContainer>, petStatDetailContainer);
    FIELD(std::vector<Ref<PetShareStatView>>, PetShareStatViews);
    FIELD(std::vector<Ref<PetSkillView>>, PetSkillViews);

    void SetActiveWgInUse(bool active);

protected:
    void OnInit() override;
    void OnShow(const Ref<IItem>& item, const StatLines& mainStats, const StatLines& subStats, const Hero& hero,
                bool isPreview) override;
    battle::EffectPathIndex UpgradeEffectPathIndex() override;

private:
    void ShowShareStats();
    void ShowSkills();
    void ShowSlots();
    void OnClickSlot(Ref<EquipmentCollectData> item, EquipmentType type);
    void PreviewWorn(const Ref<EquipmentCollectData>& item);

    std::vector<Ref<EquipmentSlotView>> slotViews;
    Ref<PetCollectData> pet;
    Hero mainCharacterData;
    bool isPreview = false;
};

namespace PetUtilities {

struct NameAndDescription {
    std::string name, desc;
};
NameAndDescription GetShareStatInfo(const PetShareStat& share, config::PetData& petData);
std::string GetSkillDescription(const config::PetSkillStats& skill);

void GetShareStatSkillIcon(ShareStatType type, const Ref<Sprite>& icon);
void GetPetSkillIcon(const config::PetSkillStats& skill, const Ref<Sprite>& icon);

}

}
