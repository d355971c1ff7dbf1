#pragma once
#include "engine/core/signal.h"
#include "engine/scene/scene.h"
#include "game/items/equipment/equipment_tools.h"

// The ways into the bag and its popups.
namespace items {

enum class InventoryType : int;
class IAutoEquipEquipmentParameter;

class ShowEquipmentPopupSignal : public Signal<> {};
class ChangeEquipmentInventoryTabSignal : public Signal<InventoryType> {};
class ShowCharacterStatDetailSignal : public Signal<> {};
class HideCharacterStatDetailSignal : public Signal<> {};

class ShowItemComparerPopupSignal : public Signal<ShowItemComparerParameter> {};
class HideEquipmentComparerPopupSignal : public Signal<> {};

class ShowSellAllEquipmentPopupSignal : public Signal<EquipmentCombinedType> {};  // the kind that is ticked at first
class ShowInventoryExpandPopupSignal : public Signal<> {};
class ShowAutoEquipEquipmentPopupSignal : public Signal<Ref<IAutoEquipEquipmentParameter>> {};

// One item to look at, and perhaps an offer of it. A missing hero is the current one.
struct ShowEquipmentPreviewParameter {
    using Self = ShowEquipmentPreviewParameter;
    using Hero = Ref<player_data::MainCharacterData>;
    ShowEquipmentPreviewParameter() = default;
    ShowEquipmentPreviewParameter(Ref<IItem> item, Callback<> onClickOk, Callback<> onClickClose, Hero hero = {});
    // These two show what nobody owns yet.
    ShowEquipmentPreviewParameter(const Ref<EquipmentConfigId>& equipment, int enhanceLv, int awakenExp,
                                  Callback<> onClickOk, Callback<> onClickClose, Hero hero = {});
    ShowEquipmentPreviewParameter(const Ref<PetConfigId>& pet, int enhanceLv, int awakenExp, Callback<> onClickOk,
                                  Callback<> onClickClose, Hero hero = {});

    Self& SetRune(std::vector<RuneSlot> runeSlots);       // does nothing to a pet
    Self& SetReforgeCount(int count);                     // does nothing to a pet
    Self& SetOwnerName(std::optional<std::string> name);  // does nothing to a pet
    Self& SetCompareWith(Ref<IItem> targetItem);
    Self& Offer(const char* textKey);  // of what onClickOk does; the back key then only closes

    Ref<IItem> item;
    Callback<> onClickOk, onClickClose;
    Hero MainCharacterData;
    Ref<IItem> targetCompare;
    const char* deed = nullptr;  // a text's key
};
class ShowEquipmentPreviewPopupSignal : public Signal<ShowEquipmentPreviewParameter> {};
class ShowPreviewPopupInShopSignal : public Signal<ShowEquipmentPreviewParameter> {};  // a second one, above all

// A note beside what was tapped: of an item's skill, with the offset and the hero's group, or with any words.
class ShowEquipmentSkillInfoPopupSignal : public Signal<EquipmentSkillInfo, Ref<GameObject>, Vector2, int> {};
struct ShowSkillInfoParameter {
    std::string LbName, LbLv, Desc;
    Ref<GameObject> ObjectClicked;
    Vector2 Offset;
};
class ShowSkillInfoPopupSignal : public Signal<ShowSkillInfoParameter> {};

}
