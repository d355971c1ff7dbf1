#include "engine/io/files.h"
#include "game/player_data/save_controller.h"
#include "game/records/progress_data.h"
#include "game/records/user_data.h"
#include "game/records/items/inventory.h"
#include <benchmark/benchmark.h>
#include <boost/json.hpp>
#include <filesystem>

using namespace player_data;
using Saves = SaveAndLoadDataController;

namespace {

// Four heroes who have played for long: some 3,000 items.
Ref<UserData> GrownAccount() {
    auto account = Make<UserData>()->InitData();
    for (int group = 1; group <= 4; ++group) {
        auto hero = Make<MainCharacterData>();
        hero->groupId = group;
        hero->inventoryData = Make<items::InventoryData>();
        hero->worldMapData = Make<lobby::WorldMapData>();
        for (int node = 0; node < 120; ++node)
            hero->worldMapData->AddNode(node)->status = lobby::NodeStatus::THREE_STAR;
        for (int i = 1; i <= 700; ++i) {
            auto item = Make<items::EquipmentConfigId>();
            item->Stats = {{0.05f, items::StatType::BONUS_ATK_PERCENT},
                           {12, items::StatType::BONUS_DEF},
                           {0.031f, items::StatType::BONUS_CRIT_CHANCE}};
            item->runeSlotCount = 2;
            if (i % 4 == 0) {
                item->skillId = "1_1_1003";
                item->skillLevel = 3;
                item->passiveSkills = {{"BonusAttack", 2}};
            }
            hero->inventoryData->equipmentCollectDatas[std::to_string(i)] = Make<items::EquipmentCollectData>(item, i);
        }
        for (int i = 1; i <= 50; ++i) {
            auto pet = Make<items::PetConfigId>();
            pet->mainStat = {{40, items::StatType::BONUS_ATK}, {30, items::StatType::BONUS_HP}};
            hero->inventoryData->petCollectDatas[std::to_string(i)] = Make<items::PetCollectData>(pet, i);
        }
        for (int i = 0; i < 200; ++i) hero->achievementData->AddProgress(Make<Progress>(i, i));
        account->AddCharacter(hero);
    }
    return account;
}
const Ref<UserData>& Account() {
    static const auto account = GrownAccount();
    return account;
}
const std::string& Text() {
    static const std::string text = Saves::ToText(Account()).substr(files::mark.size());
    return text;
}

// The text lies in a text, so the plain parse has to parse twice too.
void PlainParse(benchmark::State& state) {
    for (auto _ : state) {
        auto outer = boost::json::parse(Text());
        auto value = boost::json::parse(outer.as_string());
        benchmark::DoNotOptimize(value);
    }
}
void Read(benchmark::State& state) {
    for (auto _ : state) {
        auto account = Saves::FromText(Text());
        benchmark::DoNotOptimize(account);
    }
}
void Write(benchmark::State& state) {
    const auto path = std::filesystem::temp_directory_path() / "lantern-road-save-benchmark";
    for (auto _ : state) files::Write(path, Saves::ToText(Account()));
    std::filesystem::remove(path);
}
void ToText(benchmark::State& state) {
    for (auto _ : state) {
        auto text = Saves::ToText(Account());
        benchmark::DoNotOptimize(text);
    }
}
BENCHMARK(Read)->Name("save_read/ours")->Unit(benchmark::kMillisecond);
BENCHMARK(PlainParse)->Name("save_read/peer")->Unit(benchmark::kMillisecond);
BENCHMARK(Write)->Name("save_write/ours")->Unit(benchmark::kMillisecond);
BENCHMARK(PlainParse)->Name("save_write/peer")->Unit(benchmark::kMillisecond);
BENCHMARK(ToText)->Name("save_text")->Unit(benchmark::kMillisecond);

}
