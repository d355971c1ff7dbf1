#include "game/battle/battle_utils.h"
#include "game/app/game_static_data.h"
#include "game/app/service.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/soul_view.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/movement/character_controller.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/status/character_status.h"
#include "game/battle/world/entity_world.h"
#include "game/config/dungeon_config.h"
#include "game/config/stat_block.h"
#include "game/records/character_data.h"
#include "game/records/items/inventory.h"

namespace battle {

namespace {

// Keeps the effects of healing from piling up: each may start three times in a second and a half.
class EffectRestriction {
public:
    EffectRestriction() {
        using enum EffectPathIndex;
        for (EffectPathIndex effect : {HpLoop, HpPerHit, HpPerKill, LifeSteal})
            spawnTimesByPath[HackToolsForEffector::Get()->GetEffectPath(effect)] = {};
    }

    bool TryUse(const std::string& path) {
        auto limited = spawnTimesByPath.find(path);
        if (limited == spawnTimesByPath.end()) return true;
        for (float& spawnTime : limited->second) {
            if (spawnTime + cooldown >= Time::Now()) continue;
            spawnTime = Time::Now();
            return true;
        }
        return false;
    }

private:
    static constexpr int max = 3;
    static constexpr float cooldown = 1.5f;
    std::map<std::string, std::array<float, max>> spawnTimesByPath;
};

std::optional<EffectRestriction> effectRestriction;

Ref<CharacterMediatorComponent> MediatorOf(const Ref<Entity>& entity) {
    return entity ? entity->GetComponent<CharacterMediatorComponent>() : nullptr;
}

Ref<EffectPool> Effects() { return DungeonService::GetEntry<EffectPool>(DungeonBlackBoardName::VFX_POOL); }

Ref<GameObject> ObtainEffect(const std::string& path, const Ref<GameObject>& asset) {
    if (asset->Get<EffectGameObjectItem>()) return Effects()->Obtain(path, asset);
    LogError("Effect '{}' is not configured to be pooled", path);
    return Copy(asset);
}

void AttachEffect(const Ref<GameObject>& proxy, const std::string& path, const Ref<GameObject>& asset,
                  const Callback<bool, Ref<GameObject>>& callback) {
    try {
        Ref<GameObject> effect = ObtainEffect(path, asset);
        effect->SetParent(proxy, false);
        effect->SetLocalPosition({});
        effect->SetLocalEulerAngles(asset->LocalEulerAngles());  // its last proxy may have turned and scaled it
        effect->SetLocalScale(asset->LocalScale());
        proxy->name = effect->name + "-proxy";
        callback(true, effect);
    } catch (const std::exception& error) {
        LogError("{}", ErrorText(error));
        callback(false, nullptr);
    }
}

// How many souls fall. Each then draws from the battle, so their number must repeat with it.
Random soulCounts;

void DropSouls(const char* path, const Vector3& dropPosition, const Vector3& offset, const Ref<GameObject>& target,
               int souls) {
    if (souls == 0) souls = soulCounts.Range(2, 5);
    const std::string& glow = HackToolsForEffector::Get()->GetEffectPath(EffectPathIndex::SoulDrop);
    for (int i = 0; i < souls; ++i) {
        auto soul = BattleUtils::Spawn(path)->Get<SoulView>();
        soul->gameObject->SetPosition(dropPosition);
        soul->target = target;
        float delay = BattleUtils::RandomRange(0.0f, 0.1f);
        soul->StartEffect(ObtainEffect(glow, Assets::Load<GameObject>(glow)), offset, delay);
    }
}

void DropSoulsToMainCharacter(const char* path, const Vector3& dropPosition, int souls) {
    Ref<Entity> hero = DungeonService::MainCharacter();
    auto mediator = MediatorOf(hero);
    Vector3 offset = hero->GetComponent<CachingComponent>()->GetBodyPosition() - mediator->Position();
    DropSouls(path, dropPosition, offset, mediator->GetGameObject(), souls);
}

constexpr const char* soulPath = "GUIPrefabs/Dungeon/Soul";
constexpr const char* soul2Path = "GUIPrefabs/Dungeon/Soul2";

}

void BattleUtils::BeginBattle() {
    time = 0;
    frame = 0;
    count = 0;
    soulCounts.Seed(1);
    effectRestriction.reset();
}

bool BattleUtils::IsHelper(const Ref<Entity>& entity) {
    return entity && entity->Group() == ALLIANCE_GROUP && entity->Tag() != MAIN_CHARACTER_TAG;
}

float BattleUtils::SquareDistance(const Vector3& a, const Vector3& b) {
    float dx = a.x - b.x;
    float dy = a.y - b.y;
    return dx * dx + dy * dy;
}

bool BattleUtils::IsInRange(const Vector3& a, const Vector3& b, float squareRange) {
    return squareRange >= SquareDistance(a, b);
}

bool BattleUtils::IsInRange(const Ref<Entity>& entity, const Ref<Entity>& target, float squareRange) {
    auto from = MediatorOf(entity), to = MediatorOf(target);
    return from && to && IsInRange(from->Position(), to->Position(), squareRange);
}

bool BattleUtils::IsInRange(int sourceId, int targetId, float squareRange) {
    auto world = DungeonService::World();
    return IsInRange(world->GetEntity(sourceId), world->GetEntity(targetId), squareRange);
}

bool BattleUtils::IsInRangeX(const Ref<Entity>& entity, const Ref<Entity>& target, float squareRange) {
    auto from = MediatorOf(entity), to = MediatorOf(target);
    if (!from || !to) return false;
    float dx = from->Position().x - to->Position().x;
    return squareRange >= dx * dx;
}

bool BattleUtils::IsInRangeX(int sourceId, int targetId, float squareRange) {
    auto world = DungeonService::World();
    return IsInRangeX(world->GetEntity(sourceId), world->GetEntity(targetId), squareRange);
}

Ref<Entity> BattleUtils::GetTarget(const Ref<Entity>& self, const EntityBag& bag, float squareRange) {
    for (const auto& entity : bag)
        if (IsInRange(self, entity, squareRange)) return entity;
    return {};
}

bool BattleUtils::IsTargetInFrontOf(const Ref<Entity>& source, const Ref<Entity>& target) {
    auto from = MediatorOf(source), to = MediatorOf(target);
    return from && to && GetDirectionToTarget(source, target) == from->GetDirection();
}

bool BattleUtils::IsTargetInRange(const Ref<Entity>& self, const Ref<Entity>& target, Vector2 posOffset,
                                  Vector2 hitBoxSize, bool checkTargetInFrontOf) {
    auto from = MediatorOf(self), to = MediatorOf(target);
    if (!to) return false;
    Vector3 own = from->Position(), other = to->Position();
    auto inBox = [&](float facing) {
        return std::abs(other.x - (own.x + facing * posOffset.x)) <= hitBoxSize.x / 2 &&
               std::abs(other.y - (own.y + posOffset.y)) <= hitBoxSize.y / 2;
    };
    auto facing = float(from->GetDirection());
    if (checkTargetInFrontOf) return inBox(facing) && facing * (other.x - own.x) > 0;
    return inBox(facing) || inBox(-facing);
}

Direction BattleUtils::GetDirectionToTarget(const Ref<Entity>& self, const Ref<Entity>& target) {
    auto from = MediatorOf(self), to = MediatorOf(target);
    if (!to || to->Position().x == from->Position().x) return from->GetDirection();
    return to->Position().x > from->Position().x ? Direction::Right : Direction::Left;
}

bool BattleUtils::IsTheFrontOfIsMapBoundary(const Ref<Entity>& entity, const Ref<Entity>& camera) {
    constexpr float margin = 2;
    if (!entity || !camera) return false;
    auto mediator = MediatorOf(entity);
    CameraBoundariesData boundaries = camera->GetComponent<CameraComponent>()->GetBoundaries();
    float x = mediator->Position().x;
    if (mediator->GetDirection() == Direction::Right) return x >= boundaries.right.position - margin;
    return x <= boundaries.left.position + margin;
}

bool BattleUtils::IsAvailableInputMove(const Ref<Entity>& entity) {
    auto status = entity->GetComponent<CharacterStatusComponent>();
    auto skill = entity->GetComponent<SkillComponent>();
    return status && skill && status->Is(Status::Default) &&
           !CharacterStateMethods::IsInputBlocked(skill->character->State());
}

Vector3 BattleUtils::ClampPositionToGround(const Vector3& position) {
    return DungeonService::ConfigCache()->GetDungeonTerrainCollider()->ClampPositionToGround(position);
}

Vector3 BattleUtils::SpherePosition(const Vector3& centerPoint, const CollisionSphere& sphere, const Vector3& rotate) {
    return centerPoint + Vector3(rotate.y == 0 ? sphere.offset.x : -sphere.offset.x, sphere.offset.y);
}

Vector3 BattleUtils::SpherePosition(const Ref<GameObject>& object, const CollisionSphere& sphere) {
    return SpherePosition(object->Position(), sphere, object->LocalEulerAngles());
}

Vector3 BattleUtils::GetPositionAtTime(const Vector3& startPos, const Vector3& velocityStart, float gravity,
                                       float time) {
    return {startPos.x + velocityStart.x * time, startPos.y + velocityStart.y * time + 0.5f * gravity * time * time};
}

float BattleUtils::GetJumpVelocityVertical(float gravity, float durationReachMaxHeight) {
    return -gravity * durationReachMaxHeight;
}

float BattleUtils::GetJumpGravity(float maxHeight, float durationReachMaxHeight) {
    return -2 * maxHeight / (durationReachMaxHeight * durationReachMaxHeight);
}

float BattleUtils::GetJumpTotalDistance(float distanceUntilFall, float durationReachMaxHeight,
                                        float durationLandGround) {
    if (durationReachMaxHeight == 0 && durationLandGround == 0) return 1e9f;
    return distanceUntilFall / durationReachMaxHeight * (durationReachMaxHeight + durationLandGround);
}

float BattleUtils::CalculateJumpDistanceFromStartUntilFall(float totalDistance, float durationReachMaxHeight,
                                                           float durationLandGround) {
    return totalDistance * durationReachMaxHeight / (durationReachMaxHeight + durationLandGround);
}

static Ref<GameObject> LoadTemplate(std::string_view path) {
    auto asset = Assets::Load<GameObject>(path);
    if (!asset) Raise(ErrorKind::NullArgument, fmt::format("There is no template '{}'", path));
    return asset;
}

Ref<GameObject> BattleUtils::Spawn(std::string_view path) { return Spawn(LoadTemplate(path)); }

Ref<GameObject> BattleUtils::Spawn(const Ref<GameObject>& asset, const Ref<GameObject>& parent) {
    return Copy(asset, parent);
}

Ref<GameObject> BattleUtils::SpawnEffect(const std::string& path, const Vector3& position,
                                         Callback<bool, Ref<GameObject>> callback) {
    if (!effectRestriction) effectRestriction.emplace();
    auto proxy = GameObject::New("Proxy-" + path);
    if (!effectRestriction->TryUse(path)) return proxy;
    proxy->SetPosition(position);
    if (path.empty()) return proxy;

    Assets::LoadInBackground<GameObject>(
        path,
        [=](const Ref<GameObject>& asset) {
            if (proxy) AttachEffect(proxy, path, asset, callback);
        },
        [=](const std::string& error) {
            LogError("Error spawn effect for path {} Error msg: {}", path, error);
            callback(false, nullptr);
        });
    return proxy;
}

void BattleUtils::Recycle(const Ref<GameObject>& object) {
    if (!object) return;
    auto pooled = object->Get<EffectGameObjectItem>();
    if (!pooled) return object->Destroy();
    object->SetParent(nullptr, false);  // or it would be destroyed with its proxy
    Effects()->Return(pooled);
}

Ref<GameObject> BattleUtils::InstantiateBattlePetView(const Ref<GameObject>& parent) {
    auto view = Spawn("GUIPrefabs/Dungeon/BattlePetView");
    parent->AddChild(view);
    return view;
}

void BattleUtils::DropSoulToMainCharacter(const Vector3& dropPosition, int souls) {
    DropSoulsToMainCharacter(soulPath, dropPosition, souls);
}

void BattleUtils::DropSoul2ToMainCharacter(const Vector3& dropPosition, int souls) {
    DropSoulsToMainCharacter(soul2Path, dropPosition, souls);
}

void BattleUtils::DropSoul(const Vector3& dropPosition, const Vector3& offset, const Ref<GameObject>& target,
                           int souls) {
    DropSouls(soulPath, dropPosition, offset, target, souls);
}

void BattleUtils::DropSoul2(const Vector3& dropPosition, const Vector3& offset, const Ref<GameObject>& target,
                            int souls) {
    DropSouls(soul2Path, dropPosition, offset, target, souls);
}

static const Ref<IBattleModeLogic>& Mode() { return app::Service::Get<app::GameStaticData>()->GetBattleModeLogic(); }

int BattleUtils::GetMaxHpPotionQuantity() { return Mode()->CurrentlyEnterDungeonInfo()->maxPotion; }

int BattleUtils::GetHpPotionQuantity() {
    int owned = Mode()->MainCharacterData()->inventoryData->GetQuantityOfBoostItem(items::BoostItemType::HpPotion);
    int maxPotion = GetMaxHpPotionQuantity();
    return maxPotion >= 1 ? std::min(owned, maxPotion) : owned;
}

void BattleUtils::TestModifyStat(config::EntityAbilities& abilities) {
    const HackToolsForEffector& tuning = *HackToolsForEffector::Get();
    if (tuning.overrideHp) abilities.HP = tuning.maxHp;
    if (tuning.overrideDmgAgainstBoss) abilities.BonusDamageAgainstBoss = tuning.dmgAgainstBoss;
    if (tuning.overrideDodgeChance) abilities.DodgeChance = tuning.dodgeChance;
    if (tuning.overrideLifeOnHit) abilities.BonusHpPerHit = tuning.lifeOnHit;
    if (tuning.overrideBlockChance) abilities.BlockChance = tuning.blockChance;
    if (tuning.overrideBossDamageReduction) abilities.BossDamageReduction = tuning.bossDamageReduction;
    if (tuning.overrideLifePerSecond) abilities.HpRecoveryPerSecond = tuning.lifePerSecond;
    if (tuning.overrideLifeSteal) abilities.LifeSteal = tuning.lifeSteal;
    if (tuning.overrideMissChance) abilities.MissChance = tuning.missChance;
    if (tuning.overrideAttackSpd) abilities.BonusAttackSpeed = tuning.bonusAttackSpd;
    if (tuning.overrideBonusMovSpd) abilities.BonusMovSpd = tuning.bonusMovSpd;
    if (tuning.overrideSkillCritDmg) abilities.SkillCritDamage = tuning.skillCritDMg;
    if (tuning.overrideSkillCritRate) abilities.SkillCritChance = tuning.skillCritRate;
    if (tuning.overrideCritRate) abilities.CritChance = tuning.critRate;
}

}
