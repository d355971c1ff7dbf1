/*
 * Puts a pet on the field beside its owner. Execute ends quietly when there is no pet or its look
 * has no prefab path; otherwise Summon loads the prefab, has the template manager build the
 * entity, enters it in the owner's pet list, sends the signal and turns the pet the owner's way.
 * The owner must already carry the mediator, caching and pet list components, since facing,
 * position and listing go through them.
 */
#include "game/fighters/templates/summon_pet.h"
#include "engine/core/log.h"
#include "engine/render/clips.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/status/pet_list.h"
#include "game/config/items/pet_tables.h"
#include "game/config/stat_builders.h"
#include "game/fighters/templates/model_setup.h"
#include "game/fighters/templates/monster_templates.h"
#include "game/fighters/templates/template_manager.h"
#include "game/items/pets/pet_utilities.h"

namespace battle {

static constexpr float distanceAhead = 1.5f, spawnHeight = 2.3f;

static Direction FacingOf(const Ref<Entity>& entity) {
    return entity->GetComponent<CharacterMediatorComponent>()->GetDirection();
}

SummonPet::SummonPet(Ref<items::PetCollectData> petData, Ref<player_data::MainCharacterData> mainCharacterData,
                     std::string group, Ref<Entity> main)
    : petData(std::move(petData)),
      mainCharacterData(std::move(mainCharacterData)),
      group(std::move(group)),
      main(std::move(main)) {}

SummonPet::~SummonPet() = default;

void SummonPet::Execute() {
    if (auto* info = GetPetInfo()) Summon(*info);
}

const config::PetVisualAvailableInfo* SummonPet::GetPetInfo() const {
    if (!petData) return nullptr;
    auto& look = items::PetUtilities::GetVisual(*petData->PetConfigId);
    return look.prefabPath.empty() ? nullptr : &look;
}

void SummonPet::Summon(const config::PetVisualAvailableInfo& petInfo) {
    auto modelTemplate = Assets::Load<GameObject>(petInfo.GetPath());
    if (!modelTemplate) return LogError("Cant summon pet because not find prefab: {}", petInfo.GetPath());
    auto pet = CreateEntity(modelTemplate);

    auto pets = main->GetComponent<PetListComponent>();
    // Data and entity are entered together and before the signal, so its listeners find both. The
    // passive that borrows a pet's stats also needs both lists filled.
    pets->AddPetData(petData);
    pets->AddPetEntity(pet);
    RunSignal<OnSpawnPetOfEntitySignal>()->Dispatch(main);
    Face(pet, FacingOf(main));
    // The main character's own pet is finished here; the steps below are for the pets of other
    // owners.
    if (main->Tag() == BattleUtils::MAIN_CHARACTER_TAG) return;
    StandBehindHero(pet);
    if (group == BattleUtils::ALLIANCE_GROUP) DyeAsHelper(pet);
}

Ref<Entity> SummonPet::CreateEntity(const Ref<GameObject>& modelTemplate) const {
    auto model = BaseMonsterTemplate::CreateModelFromTemplate(modelTemplate);
    if (auto skeletal = model->GetBelow<SkeletalPlayer>()) skeletal->flip = true;
    auto data = items::PetUtilities::GeneratePetData(*mainCharacterData, petData);
    auto args = Make<BaseHeroTemplateArgs>(data, data->GetTotalStats(), Pos(*data), model, HpBarType::NONE);
    args->groupOverride = group;
    return DungeonService::GetEntry<EntityTemplateManager>(DungeonBlackBoardName::ENTITY_TEMPLATE)->CreatePet(args);
}

Vector3 SummonPet::Pos(config::AbsHeroData& pet) const {
    Vector3 position = main->GetComponent<CachingComponent>()->GetHeadPivot()->Position();
    // The facing's number scales the shift: from a head at x 4, a value of 1 gives 5.5 and -1
    // gives 2.5. The height is replaced next, so only x and z of the pivot count.
    position.x += float(FacingOf(main)) * distanceAhead;
    position.y = spawnHeight;
    return pet.GetHeroBasicStats()->clampPositionToGround ? BattleUtils::ClampPositionToGround(position) : position;
}

}
