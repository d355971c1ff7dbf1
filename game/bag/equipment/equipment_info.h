#pragma once
#include "game/bag/equipment/item_info_container.h"
#include "game/bag/runes/rune_views.h"

namespace items {

class AncientSkillView;
class EquipmentCollectData;
class EquipmentSkillView;
class EquipmentSlotView;

// One bonus stat, and how it differs from that of another item (GUIPrefabs/Equipment/EquipmentSubstatView).
class EquipmentSubstatView : public Component {
    RECORD(EquipmentSubstatView, Component)
    FIELD(Ref<Label>, lb_title);
    FIELD(Ref<Label>, lb_value);
    FIELD(Ref<Label>, lb_diff);  // its parent also holds a pale chip behind it
    FIELD(Ref<Sprite>, sp_arrow);
    FIELD(Ref<Table>, rightContainer);

    // The mark of a difference. Without one it has no arrow.
    struct ComparerResult {
        explicit ComparerResult(float difference);
        std::string arrowName, colorBBcode;
    };

    void Init(const Ref<Widget>& anchor);  // it becomes as wide as this
    void Show(const ShowSubStatParameter& line);
    void ShowMainStat(const ShowSubStatParameter& line);  // never as a percentage
    void Hide() { gameObject->SetActive(false); }

private:
    void ShowDifference(float difference, const std::string& amount, const std::string& unit);
};

// All about one piece of equipment, and what can be done with it (GUIPrefabs/Equipment/EquipmentInfoContainer).
class EquipmentInfoContainer : public AbsItemInfoContainer {
    RECORD(EquipmentInfoContainer, AbsItemInfoContainer)
    FIELD(Ref<Label>, lb_name);
    FIELD(Ref<Label>, lb_rarityTitle);
    FIELD(Ref<EquipmentSubstatView>, mainStatView);
    FIELD(Ref<EquipmentSubstatView>, enhancedStatView);  // shown where it turns the verdict round

    // What scrolls below them
    FIELD(Ref<ScrollView>, scrollView);
    FIELD(Ref<Table>, table_details);
    FIELD(Ref<Widget>, subStatWidget);
    FIELD(Ref<Table>, table_substat);
    FIELD(Ref<Table>, table_runeSlot);
    FIELD(std::vector<Ref<EquipmentRuneSlotView>>, RuneSlotViews);
    FIELD(Ref<Widget>, wgSkill);
    FIELD(Ref<Table>, tableSkill);
    FIELD(Ref<Widget>, widgetAncient);
    FIELD(Ref<AncientSkillView>, ancientSkillView);
    FIELD(Ref<Label>, lb_chargeCount);
    FIELD(Ref<Label>, lb_reforgeCount);
    FIELD(Ref<Label>, lb_craftName);
    FIELD(Ref<Widget>, room);        // what scrolls may fill this;
    FIELD(Ref<Sprite>, sp_picture);  // the piece itself stands in what is left of it

    const std::vector<Ref<EquipmentSkillView>>& GetEquipmentSkillViews() const { return equipmentSkillView; }

protected:
    void OnInit() override;
    void OnShow(const Ref<IItem>& item, const StatLines& mainStats, const StatLines& subStats, const Hero& hero,
                bool isPreview) override;
    battle::EffectPathIndex UpgradeEffectPathIndex() override;

private:
    using Equipment = Ref<EquipmentCollectData>;
    void UpdateMainInfo(const Equipment& item, const ShowSubStatParameter& mainStat, const Hero& hero);
    void ShowEnhancedStat(const StatLines& mainStats);
    void ShowSubStat(const StatLines& lines);
    void ShowSkill(const Equipment& item, int groupId);
    void ShowAncientSkill(const Equipment& item);
    void CheckShowRuneSlot(const Equipment& item);
    void ShowReforge(const Equipment& item);
    void ShowOwnerName(const Equipment& item);
    void ShowPicture(const Equipment& item, const Hero& hero);

    Ref<EquipmentSlotView> equipmentSlotView;
    std::vector<Ref<EquipmentSubstatView>> substatViews;
    std::vector<Ref<EquipmentSkillView>> equipmentSkillView;
};

}
