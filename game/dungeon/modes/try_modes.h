#pragma once
#include "game/doors/try_signals.h"
#include "game/dungeon/modes/adventure_mode.h"

// Trying before choosing: the first dungeon's field with one dummy after another, which the player leaves through the
// pause. A try costs nothing and brings nothing.
//     SignalManager::Get<LoadDungeonSignal>()->Dispatch(Make<TestSkillModeLogic>(copy, preset, onReturn));
namespace dungeon {

class DungeonWinParameter;

// Every end of a try leads back to where it was begun.
class TryBattleInterfaceLogic : public AdventureBattleInterfaceLogic {
public:
    TryBattleInterfaceLogic(Ref<config::Dungeon> dungeon, Callback<> onLeave)
        : AdventureBattleInterfaceLogic(std::move(dungeon)), Back(std::move(onLeave)) {}

    std::string GetDungeonName() const override { return {}; }
    std::string GetStageDesc() const override { return {}; }
    bool EnableStartWarning() const override { return false; }
    std::string StartWarningMainText() const override { return {}; }
    std::string StartWarningSubText() const override { return {}; }
    bool IsEnableWatchAdsToDoubleReward() const override { return false; }
    bool WarningWhenClickExitInPopupPause() const override { return false; }
    void DungeonPausePopupExit() override { Back(); }
    void DungeonLosePopupClickExit() override { Back(); }
    void InstantiateButtonInWinPopup(const Ref<GameObject>& parent) override;
    void SetActiveButtonInWinPopup(bool active) override;

private:
    Callback<> Back;
    Ref<GameObject> button;  // of the win popup
};

// Its results are shown, and grant nothing.
class OnCharacterTestWinLogic : public IOnBattleWinLogic {
public:
    void OnExecute() override;

protected:
    virtual Ref<DungeonWinParameter> GenerateDungeonWinParameter();
};

class OnCharacterTestLoseLogic : public IOnBattleLoseLogic {
public:
    void OnExecute(DungeonLoseReason reason) override;
};

// The whole set-up of a try but its last step, which the mode adds.
CommandBinding& BeginTrySetup(Context& context);

class TryModeLogic : public AdventureModeLogic {
public:
    battle::BattleMode BattleMode() const override { return battle::BattleMode::CostumeTest; }
    std::vector<std::string> MonstersBesideTheLayout() const override;
    Ref<config::MonsterData> GenerateMonsterData(int groupId, int subId, int level) override;
    void SendUseHpPotionMetric(const Ref<player_data::MainCharacterData>&, const HealthComponent&) override {}

    bool CountsForGoals() const override { return false; }
    bool IsCanResurrection() const override { return false; }
    int KeyRequire() const override { return 0; }

    static Ref<config::Dungeon> FirstDungeon();

protected:
    TryModeLogic(const Ref<config::Dungeon>& dungeon, Ref<player_data::MainCharacterData> hero, Callback<> onLeave);
    void ProtectMapBindingContext(Context& context) override;
    bool IsPlaceOnMap() const override { return false; }
    void AddLastStep(CommandBinding& steps) const override;
};

// A try with a hero who is no part of the account.
class CharacterTestModeLogic : public TryModeLogic {
public:
    CharacterTestModeLogic(Ref<player_data::MainCharacterData> hero, Callback<> onLeave)
        : TryModeLogic(FirstDungeon(), std::move(hero), std::move(onLeave)) {}

private:
    void AddLastStep(CommandBinding& steps) const override;  // which reports the try
};

// A try with the selected hero in other looks. It leads back to the gallery or to the main screen.
class CosmeticTestModeLogic : public TryModeLogic {
public:
    CosmeticTestModeLogic(const Ref<config::Dungeon>& dungeon, const CosmeticTestData& looks, bool isGalleryScene);
    Ref<player_data::MainCharacterData> MainCharacterData() const override;
};

// A try with a working copy of the hero. `onReturn` opens what shows on the return to the main scene.
class TestSkillModeLogic : public TryModeLogic {
public:
    TestSkillModeLogic(const Ref<player_data::MainCharacterData>& copy, items::SkillPreset preset, Callback<> onReturn);
    items::SkillPreset GetPreset() const override { return preset; }

private:
    items::SkillPreset preset;
};

}
