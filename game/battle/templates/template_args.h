#pragma once
#include "engine/scene/scene.h"
#include "game/battle/hud/hud_mediator.h"
#include <any>

namespace config {
class AbsHeroData;
class EntityAbilities;
}
namespace items {
class EquipmentConfigId;
}
namespace player_data {
class MainCharacterData;
}

// What a template is told by the code that spawns something from it.
namespace battle {

class SkillEventFrameConfig;

ENUM(SpawnSource, Dungeon_System = 0, Skill, MimicSystem)

// For every fighter. The model is made first, by the CreateModelFromTemplate of his template.
class BaseHeroTemplateArgs : public RegionObject {
public:
    BaseHeroTemplateArgs(Ref<config::AbsHeroData> heroData, Ref<config::EntityAbilities> abilities, Vector3 position,
                         Ref<GameObject> model, battle::HpBarType hpBarType, int spawnedTicketId = 0,
                         battle::SpawnSource spawnSource = battle::SpawnSource::Dungeon_System,
                         std::vector<Ref<SkillEventFrameConfig>> comboVfx = {})
        : heroData(std::move(heroData)),
          abilities(std::move(abilities)),
          pos(position),
          instance(std::move(model)),
          HpBarType(hpBarType),
          spawnedTicketId(spawnedTicketId),
          SpawnSource(spawnSource),
          comboVfxToReplace(std::move(comboVfx)) {}

    Ref<config::AbsHeroData> heroData;
    Ref<config::EntityAbilities> abilities;
    Vector3 pos;
    Ref<GameObject> instance;  // the model
    battle::HpBarType HpBarType;
    int spawnedTicketId;
    battle::SpawnSource SpawnSource;
    std::vector<Ref<SkillEventFrameConfig>> comboVfxToReplace;  // the effects of a cosmetic weapon
    std::vector<Ref<GameObject>> weaponPassiveSkillTemplates, ancientSkillTemplates;
    bool shouldAddAiComponent = true;  // heroes always get one
    std::string name;                  // shown over corpses, opponents and companions
    std::string groupOverride;         // a pet's side
};

// For heroes: with the saved record whose skills and equipment they bring.
class MainCharacterTemplateArgs : public BaseHeroTemplateArgs {
public:
    using BaseHeroTemplateArgs::BaseHeroTemplateArgs;
    MainCharacterTemplateArgs(Ref<config::AbsHeroData> heroData, Ref<config::EntityAbilities> abilities,
                              Vector3 position, Ref<GameObject> model,
                              Ref<player_data::MainCharacterData> mainCharacterData, battle::HpBarType hpBarType)
        : BaseHeroTemplateArgs(std::move(heroData), std::move(abilities), position, std::move(model), hpBarType),
          MainCharacterData(std::move(mainCharacterData)) {}

    Ref<player_data::MainCharacterData> MainCharacterData;
    bool playsByHimself = false;  // by an auto-play ticket
};

// What a fighter was built from.
class CacheTemplateArgsComponent : public IComponent {
public:
    explicit CacheTemplateArgsComponent(Ref<BaseHeroTemplateArgs> args) : args(std::move(args)) {}
    const Ref<BaseHeroTemplateArgs> args;
};

struct DropItemTemplateArgs {
    Ref<GameObject> modelTemplate;  // may be none
    Vector3 position;
    Ref<items::EquipmentConfigId> configId;
};

template <class T>
const T& ArgumentOf(const std::vector<std::any>& argumentList, std::size_t index) {
    const T* argument = index < argumentList.size() ? std::any_cast<T>(&argumentList[index]) : nullptr;
    if (!argument) Raise(ErrorKind::InvalidCast, "The template's argument is no " + TypeName(typeid(T)));
    return *argument;
}

}
