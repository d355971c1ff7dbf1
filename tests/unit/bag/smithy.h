/*
 * Builds the services that reforging needs, registers them in order and takes them down after each
 * test. The tables come first, then the context and the features bound to it, and last the user
 * data from which the hero is taken. Tests then use Add, SetSoul and Dispatch on that hero.
 */
#pragma once
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/signals.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/items/inventory.h"
#include "game/ui_services/common_popups.h"
#include "tests/unit/stage.h"
#include "tests/unit/temporary_folder.h"

// A new hero under the shipped tables, with the commands of reforging and awakening but no screens.
struct Smithy : Stage {
    Smithy() {
        using namespace engine;
        using app::Service;
        // Loaded once and shared by the tests of this process, so a test must not alter the
        // tables.
        static const auto tables = [] {
            auto subSystem = Make<config::ConfigSubSystem>();
            subSystem->StartUp();
            return subSystem;
        }();
        Service::Set<app::DefaultSystem>(Make<app::DefaultSystem>());
        Service::Get<app::DefaultSystem>()->AddSubSystem(tables);
        Service::Set<app::GameStaticData>(Make<app::GameStaticData>());
        Service::Set<ui_services::SoundManager>(root->Add<ui_services::SoundManager>());
        BeginContext();
        for (auto* feature : {"resources", "payment", "reforge", "awakening"})
            app::Feature::Bind(feature, *Context::Root());
        app::SignalManager::Get<ui_services::ShowTooltipPopupSignal>()->Add([this] { ++tooltips; });

        Service::Set<player_data::UserData>(player_data::UserDataUtils::InitDataTest(1, 1));
        hero = player_data::CurrentHero();
        generator = items::EquipmentTools::GenerateEquipmentLogic(1);
        // Seeded last, so random draws during the setup do not shift the rolls of a test.
        gameRandom.Seed(1);
    }
    ~Smithy() override {
        engine::tasks.Clear();  // a notice that waits would come in the next test
        app::Service::ResetAll();
    }

    // Each list has a single entry, which makes type, rarity and tier certain while the generator
    // settles the rest.
    engine::Ref<items::EquipmentCollectData> Add(items::EquipmentType type, items::Rarity rarity) {
        return hero->inventoryData->AddNewEquipment(
            generator->Generate({{type, 100}}, {{rarity, 100}}, {{items::EquipmentTier::ONE, 100}}, ""));
    }
    void SetSoul(int amount) {
        // Spends whatever the hero has first, because AddSoul adds to the balance.
        hero->ConsumeSoul(hero->GetSoul(), "");
        hero->AddSoul(amount, "");
    }
    template <class S, class... A>
    void Dispatch(const A&... values) {
        app::SignalManager::Get<S>()->Dispatch(values...);
    }

    TemporaryFolder folder;
    engine::Ref<player_data::MainCharacterData> hero;
    engine::Ref<items::AbsCharacterGenerateEquipmentLogic> generator;
    int tooltips = 0;
};
