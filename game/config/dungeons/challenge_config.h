#pragma once
#include "game/config/dungeon_config.h"
#include "game/config/dungeons/entry_price.h"
#include "game/config/monster_config.h"
#include "game/records/item_info.h"

// The tables of the daily challenge: its rounds and buffs, its monsters, and what each round may pay.
namespace config {

ENUM(BuffType, ATTACK = 1, DEFENSE, BERSERK, BLOODLUST, SURVIVAL, SACRIFICE)

// Any map of the table holds a row under the text of its id.
class DailyChallengeConfig : public IConfig {
public:
    struct Constants {
        RECORD(Constants)
        FIELD(bool, enableResurrectionInDungeon) = false;
        FIELD(std::string, highestDifficulty);  // harder ones aren't offered
        FIELD(int, defaultStageId) = 0;         // for a drawn sample without a row
        FIELD(int, maxBuffOptions) = 0;
        FIELD(int, freeEntriesPerDay) = 0;
        ScenarioDifficulty GetHighestDifficulty() const;
    };

    // The field of one difficulty. Its stages are those of the samples that were drawn last.
    class Dungeon : public IDungeonInfo {
        RECORD(Dungeon, IDungeonInfo)
        FIELD(int, keyRequire) = 0;  // the stamina that a run counts as spent
        FIELD(int, powerSuggestion) = 0;
        void SetStageIds(std::vector<int> ids) { stageIds = std::move(ids); }
        std::string MimicId() const override { return ""; }
    };

    // One way in which a round can be played.
    struct Sample {
        RECORD(Sample)
        FIELD(int, id) = 0;
        FIELD(std::string, spawner);  // the resource path of a layout, whose first stage it is
        FIELD(int, stageId) = 0;
    };

    struct Round {
        RECORD(Round)
        FIELD(int, id) = 0;
        FIELD(bool, enabled) = false;
        FIELD(int, order) = 0;
        FIELD(std::vector<int>, samples);  // one of them is drawn
        FIELD(float, atkScale) = 0;
        FIELD(float, defScale) = 0;
        FIELD(float, hpScale) = 0;
        FIELD(float, delayChangeRound) = 0;  // seconds until the next round, or for the choice of a buff
        FIELD(std::vector<int>, buffIds);    // offered after it
        bool IsLevelUpRound() const { return !buffIds.empty(); }
    };

    struct Buff {
        RECORD(Buff)
        FIELD(int, id) = 0;
        FIELD(std::string, type);
        FIELD(std::vector<double>, power);  // the main bonus, then a second value for the kinds that need one
        FIELD(std::string, nameLocalize);
        FIELD(std::string, descLocalize);
        FIELD(std::string, icon);
        BuffType GetBuffType() const;
    };

    using Entry = EntryPrice;

    RECORD(DailyChallengeConfig)
    FIELD(OrderedMap<Constants>, constants);
    FIELD(OrderedMap<Ref<Dungeon>>, dungeons);
    FIELD(OrderedMap<Sample>, samples);
    FIELD(OrderedMap<Round>, rounds);
    FIELD(OrderedMap<Ref<Stage>>, stages);
    FIELD(OrderedMap<Buff>, buffs);
    FIELD(OrderedMap<Entry>, entries);
    void OnMapValue(std::string_view content) override;

    const Constants& GetConfigConstants() const { return constants.At("0"); }
    Ref<Dungeon> GetDungeonByDifficulty(ScenarioDifficulty difficulty) const;
    std::vector<Round> GetRounds() const;  // those that are played, in their order
    Entry GetEntry(int entryCount) const { return PriceOfEntry(entries, entryCount); }

    // These answer none for what the table lacks.
    Ref<Dungeon> FindDungeonById(int id) const;
    Ref<Stage> FindStageById(int id) const;
    const Sample* FindSampleById(int id) const { return samples.Find(std::to_string(id)); }
    const Round* FindRoundById(int id) const { return rounds.Find(std::to_string(id)); }
    const Buff* FindBuffById(int id) const { return buffs.Find(std::to_string(id)); }
};

// Sheets monsters_NORMAL, monsters_HARD and so on. A round multiplies what stands here.
class DailyChallengeMonsterConfig : public IConfig {
    RECORD(DailyChallengeMonsterConfig)
    void OnMapValue(std::string_view content) override { sheets.Read(content); }
    std::string_view SheetPrefix() const override { return MonsterSheets::prefix; }

    Ref<HeroLevelStats> FindMonsterStats(int groupId, int id, int level, ScenarioDifficulty difficulty) const {
        return sheets.Find(groupId, id, level, difficulty);
    }
    const MonsterSheet& GetDictMonsterStats(ScenarioDifficulty difficulty) const { return sheets.Of(difficulty); }
    std::vector<std::string> GetListBehaviour() const;        // the AI tags of all rows, each once
    std::vector<std::string> GetCategoriesBehaviour() const;  // the categories of those tags

private:
    MonsterSheets sheets;
};

class DailyChallengeRewardConfig : public IConfig {
public:
    class Reward : public Object {
        RECORD(Reward)
        FIELD(int, id) = 0;
        FIELD(std::string, difficulty);
        FIELD(int, roundOrder) = 0;
        FIELD(std::string, type);
        FIELD(double, rate) = 0;  // percent; those of a round make 100
        FIELD(int, value) = 0;
        FIELD(int, quantity) = 0;
        ScenarioDifficulty GetDifficulty() const;
        void Parse();
        player_data::ItemType ItemType() const;
        Ref<player_data::ItemInfo> RewardItem;
    };

    struct RewardRate {
        int Id = 0;
        double Rate = 0;
    };

    // What the round of one order may pay in one difficulty: one of its rewards.
    struct Pool {
        ScenarioDifficulty difficulty = ScenarioDifficulty::NORMAL;
        int roundOrder = 0;
        std::vector<RewardRate> rewardRates;
        void Validate() const;  // raises unless the rates make 100
    };

    RECORD(DailyChallengeRewardConfig)
    FIELD(OrderedMap<Ref<Reward>>, rewards);
    void OnMapValue(std::string_view content) override;

    const Pool* FindRewardPoolByRoundOrder(ScenarioDifficulty difficulty, int order) const;  // or none
    std::vector<Pool> GetPools(ScenarioDifficulty difficulty) const;                         // by their rounds
    Ref<Reward> FindRewardById(int id) const;                                                // or none
    // Those that can be drawn, by their kinds and amounts.
    std::vector<Ref<Reward>> GetRewards(const std::vector<RewardRate>& rewardRates) const;

private:
    OrderedMap<Pool> pools;
};

}
