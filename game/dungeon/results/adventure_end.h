#pragma once
#include "game/battle/board/battle_mode_logic.h"
#include "game/records/items/item_types.h"

// What a run in the campaign leaves behind.
namespace dungeon {
using namespace battle;

class DungeonWinParameter;

// Grants everything within one call and then writes the save once, so that a file holds all of a victory or none.
class OnAdventureWinLogic : public IOnBattleWinLogic {
public:
    explicit OnAdventureWinLogic(Ref<player_data::MainCharacterData> mainCharacterData);
    void OnExecute() override;
    const Ref<DungeonWinParameter>& GenerateDungeonWinParameter() const { return parameter; }
    // "RARE", of what the hero wears there, or "none".
    static std::string FindEquippingEquipmentRarity(const Ref<player_data::MainCharacterData>& mcd,
                                                    items::EquipmentType equipmentType);

private:
    void Prepare();
    void Win();
    void AddShard();

    Ref<player_data::MainCharacterData> _mainCharacterData;
    Ref<DungeonWinParameter> parameter;
};

class OnAdventureLoseLogic : public IOnBattleLoseLogic {
public:
    explicit OnAdventureLoseLogic(Ref<player_data::MainCharacterData> mainCharacterData);
    void OnExecute(DungeonLoseReason reason) override;

private:
    void SendCorpse(int dungeonId);

    Ref<player_data::MainCharacterData> _mainCharacterData;
};

}
