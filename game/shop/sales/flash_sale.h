#pragma once
#include "engine/core/describe.h"
#include "game/config/shop/flash_sale_config.h"
#include "game/doors/popup_notify.h"
#include "game/items/equipment/card_attributor.h"

namespace player_data {
class MainCharacterData;
}

namespace shop {
using namespace engine;

// In which situation a hero is offered some items more often. MORE_THAN holds for the value itself too.
ENUM(FlashSaleRateUpConditionType, SOUL_LESS_THAN = 0, CRYSTAL_LESS_THAN, LEGENDARY_EQUIPMENT_LESS_THAN,
     LEVEL_LESS_THAN, MASTERY_LESS_THAN, LEGENDARY_EQUIPMENT_MORE_THAN, LEVEL_MORE_THAN, MASTERY_MORE_THAN)

struct FlashSaleItemRateUp {
    int itemId = 0;
    float bonusRate = 0;
    FlashSaleRateUpConditionType source{};
};

// A sale of six single goods, drawn when the hero first looks at it. Some days later its button offers the next sale;
// a player who opens the merchant's side of the shop after the end has the next one at once.
struct FlashSaleEventUtilities {
    using Hero = player_data::MainCharacterData;
    using RateUps = std::vector<FlashSaleItemRateUp>;
    static constexpr int itemCount = 6;

    static bool IsEnableEvent(const Hero& hero);  // it runs, or one can be drawn
    static bool IsRunning(const Hero& hero);
    static config::FlashSaleEventConfig::Items GetFlashSaleItemInfos(const Hero& hero);  // of the current sale

    static void Refresh(const Hero& hero);  // draws a new sale
    static bool IsMeetCondition(FlashSaleRateUpConditionType type, int value, const Hero& hero);
    static RateUps GenerateItemRateUp(const Hero& hero);  // of the first condition that holds
    static std::vector<int> GenerateRandomListIds(const RateUps& itemRateUps, const Hero& hero);
    static items::Card ConvertToCard(const config::FlashSaleItemInfo& item, const RateUps& itemRateUps);
    static Ref<config::FlashSaleEventConfig> GetConfig();
};

// Opens the next sale by itself. The game doesn't enter it among its announcements.
class FlashSaleEventNotify : public items::AbsPopupNotify {
public:
    std::vector<std::string> SceneActive() override { return {"Main"}; }
    bool IsNotify(const std::string& sceneName) override;
    void Process(Callback<> onContinue, Callback<> onBreak) override;
};

}
