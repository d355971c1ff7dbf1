#pragma once
#include "game/app/of_hero.h"
#include "game/config/heroes/mastery_config.h"

namespace items {
class MasteryData;
}
namespace player_data {
class MainCharacterData;
}

namespace lobby {
using namespace engine;
using config::MasteryInfo;
using config::MasteryLevelUpInfo;

// A mastery is fed with runes, whose experience fills its steps. A progress of 1.25 is level 1 and a quarter of the
// way to 2.
struct MasteryUtils {
    using Hero = player_data::MainCharacterData;
    using Steps = std::vector<Ref<MasteryLevelUpInfo>>;

    // ---- The table
    static const std::vector<Ref<MasteryInfo>>& GetMasteryInfos();
    static const Steps& GetMasteryLevelUpInfos(const MasteryInfo& mastery);
    static Ref<MasteryLevelUpInfo> GetMasteryLevelUpInfo(int level, const MasteryInfo& mastery);  // or none
    static int GetMasteryMaxLevel(const MasteryInfo& mastery);
    static bool IsMaxLevel(int level, const MasteryInfo& mastery) { return level >= GetMasteryMaxLevel(mastery); }
    static double GetStat(int level, const MasteryInfo& mastery);  // all that it gives there; 0 without such a step

    // ---- Experience and levels
    static int ConvertToExp(items::RuneRarity rarity) { return MasteryLevelUpInfo::ConvertToExp(rarity); }
    static std::int64_t GetExpRequire(const MasteryLevelUpInfo& step) { return step.GetExpRequire(); }
    static float GetMasteryLvProgress(std::int64_t exp, const MasteryInfo& mastery);
    static int GetMasteryLevel(const MasteryInfo& mastery, items::MasteryData& trained);
    static int GetMasteryLevel(const MasteryInfo& mastery, const Hero& hero);
    static int GetTotalMasteryLevel(const Hero& hero);
    static bool IsFullyTrained(const Hero& hero);
    static void SetTotalMasteryLevel(int totalLevel, Hero& hero);  // spread evenly, rounded down
    static void ValidateMasteryData(Hero& hero);                   // the levels of older saves become experience

    // ---- Words
    struct StatDesc {
        std::string statType, value;
    };
    static StatDesc GetMasteryStatDesc(int level, const MasteryInfo& mastery);
    static std::string GetMasteryStatDescWithCharacterLevel(int masteryLevel, const MasteryInfo& mastery);
    static std::string GetTotalLevelText(const Hero& hero);
};

struct MaterialData {
    items::RuneRarity RuneRarity{};
    int Count = 0;
};

// The runes that are put aside for the hero's next training (app::OfHero). All that reckons needs a mastery.
class TrainMasteryDataManager : public Object {
public:
    void SelectMastery(Ref<MasteryInfo> mastery);  // with no runes
    void Reset() { SelectMastery({}); }
    const Ref<MasteryInfo>& GetMasteryInfo() const { return masterySelected; }

    // Runes of another type than the mastery's are passed over, and so are more than the hero owns.
    void AddMaterial(items::RuneType type, items::RuneRarity rarity);
    void RemoveMaterial(items::RuneType type, items::RuneRarity rarity);
    void AddMaterialData(const MaterialData& entry);
    void ClearMaterial() { materialDatas.clear(); }

    MaterialData* GetMaterialData(items::RuneRarity rarity);  // or none
    int MaterialCountOfRarity(items::RuneType type, items::RuneRarity rarity);
    std::vector<MaterialData> GetMaterialDatas() const;  // without empty ones, in the order of their choice
    int RuneCount() const;

    int GetRawMaterialsExp() const;
    int GetMaterialsExpWithSoulLink() const;
    float GetLevelProgress(int bonusExp) const;
    float GetLevelProgressWithMaterial() const { return GetLevelProgress(GetRawMaterialsExp()); }
    float GetLevelProgressWithMaterialAndSoulLink() const { return GetLevelProgress(GetMaterialsExpWithSoulLink()); }
    int GetSoulRequire() const;  // each rune at the price of the next step, however far they lead

private:
    bool Takes(items::RuneType type) const { return masterySelected && masterySelected->GetRuneType() == type; }
    Ref<MasteryInfo> masterySelected;
    std::vector<MaterialData> materialDatas;
};

inline const Ref<TrainMasteryDataManager>& MasteryChoice() { return app::OfHero<TrainMasteryDataManager>(); }

}
