#pragma once
#include "engine/core/math.h"
#include "engine/core/routine.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/dungeon/setup/setup_steps.h"

namespace battle {
class Entity;
class MainCharacterTemplateArgs;
}

namespace dungeon {

// Brings a hero into the battle, dressed, with his passives cast and his pet. A subclass says who, where and as what.
class AbsSpawnCharacterCmd : public LoadingStep {
protected:
    virtual void BeforeSpawn() {}
    virtual Ref<player_data::MainCharacterData> MainCharacterData() = 0;
    virtual Vector3 PositionSpawn() = 0;
    virtual Ref<Entity> CreateEntityFromTemplate(const Ref<MainCharacterTemplateArgs>& args) = 0;
    virtual void CreateEntityFinish(const Ref<Entity>& entity) = 0;  // when his model is shown
    virtual bool EnableSummonPest() { return true; }

    Inject<IBattleModeLogic> battleModeLogic;
    Inject<InjectionBinder> injectionBinder;

private:
    void Begin() final;
    void OnLoaded() final;
    void Spawn(const Ref<GameObject>& cosmeticWeaponPrefab);
    std::vector<Ref<GameObject>> TakePreloaded(const char* name);
    Routine ReEnable(Ref<Entity> entity);
    void SummonPetOf(const Ref<Entity>& entity);

    Ref<GameObject> mainCharPrefab;
};

// The player's hero, at the dungeon's starting point.
class SpawnMainCharacterCmd : public AbsSpawnCharacterCmd {
protected:
    Ref<player_data::MainCharacterData> MainCharacterData() override;
    Vector3 PositionSpawn() override;
    Ref<Entity> CreateEntityFromTemplate(const Ref<MainCharacterTemplateArgs>& args) override;
    void CreateEntityFinish(const Ref<Entity>& entity) override;
};

}
