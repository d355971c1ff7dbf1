#pragma once
#include "game/config/config_manager.h"

namespace config {

// What a new hero starts with. The six gear members are random-equipment ids.
class CharacterInitData : public Object {
    RECORD(CharacterInitData)
    FIELD(int, groupId) = 0;
    FIELD(int, id) = 0;
    FIELD(int, soul) = 0;
    FIELD(int, crystal) = 0;
    FIELD(int, level) = 0;
    FIELD(int, weapon) = 0;
    FIELD(int, helmet) = 0;
    FIELD(int, chestArmor) = 0;
    FIELD(int, pant) = 0;
    FIELD(int, amulet) = 0;
    FIELD(int, ring) = 0;
    FIELD(int, skillPointBonus) = 0;
    FIELD(int, cosmeticWeapon) = 0;
    FIELD(int, cosmeticHelmet) = 0;
    FIELD(int, cosmeticChestArmor) = 0;
    FIELD(int, cosmeticWing) = 0;
    FIELD(std::vector<int>, productIdsFromShopBundle);  // one of them is drawn, and its gear and pet granted
};

// A hero as the selection screen offers him.
class CharacterSelectionElementInfo : public Object {
    RECORD(CharacterSelectionElementInfo)
    FIELD(int, groupId) = 0;
    FIELD(int, order) = 0;
    FIELD(bool, isNew) = false;
    FIELD(bool, isHot) = false;
    FIELD(double, sellPrice) = 0;
    FIELD(std::string, sku);
    FIELD(bool, enableSell) = false;
    FIELD(bool, enableCreateCharacterByLevel) = false;  // from levelRequire, reached by any hero of the account
    FIELD(int, levelRequire) = 0;

    std::string SkuFinal() const;  // with the store's prefix
};

class CharacterSelectionConfig : public IConfig {
    RECORD(CharacterSelectionConfig)
    FIELD(OrderedMap<Ref<CharacterInitData>>, characterInit);
    FIELD(OrderedMap<Ref<CharacterInitData>>, characterInitDemo);
    FIELD(OrderedMap<Ref<CharacterInitData>>, characterInitPaid);
    FIELD(OrderedMap<Ref<CharacterSelectionElementInfo>>, info);

    void OnMapValue(std::string_view content) override;

    // Starting rows; the second form of a hero starts like the first.
    Ref<CharacterInitData> GetCharacterInitData(int groupId, int subId) const;
    Ref<CharacterInitData> GetCharacterInitDemoData(int groupId, int subId) const;
    Ref<CharacterInitData> GetCharacterInitPaidData(int groupId, int subId) const;

    // The heroes of the selection screen, in its order.
    const std::vector<Ref<CharacterSelectionElementInfo>>& GetCharacterSelectionElementInfos() const {
        return elements;
    }
    // Raises when there is none.
    Ref<CharacterSelectionElementInfo> GetCharacterSelectionElementInfo(int groupId) const;
    Ref<CharacterSelectionElementInfo> FindCharacterElementInfoBySku(std::string_view sku) const;
    std::vector<std::string> GetAllSkus() const;
    int GetCharacterNewest() const;  // the code of the newest hero: his group less one; 0 when none is new
private:
    std::vector<Ref<CharacterSelectionElementInfo>> elements;
};

}
