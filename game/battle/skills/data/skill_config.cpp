#include "game/battle/skills/data/skill_config.h"
#include "engine/render/clips.h"
#include "engine/render/model.h"
#include "game/app/battle_random.h"
#include "game/battle/skills/core/skill_terms.h"
#include "game/battle/skills/modifiers/modifier_table.h"

template const engine::Type* engine::TypeOf<battle::ModifierConfig>();
template const engine::Type* engine::TypeOf<battle::EventFrameConfig>();
template const engine::Type* engine::TypeOf<battle::SkillConfig>();
template const engine::Type* engine::TypeOf<battle::SkillEventFrameConfig>();

namespace battle {
namespace {

Registered<SkillEventFrameConfig, ActiveSkillEventFrameConfig, PassiveSkillEventFrameConfig> holders;

template <class Record>
void Parse(const std::string& text, Ref<Record>& parsed) {
    if (!text.empty()) parsed = json::To<Ref<Record>>(text, Record::recordName);
}

template <class Record>
void Parse(const std::string& text, Payload<Record>& parsed) {
    if (!text.empty()) parsed = json::To<Record>(text, Record::recordName);
}

void Parse(const std::string& text, Payload<Buff>& parsed) {
    if (!text.empty()) parsed = ReadBuff(text);
}

struct CameraFxText {
    RECORD(CameraFxText)
    FIELD(Ref<CameraFx>, cameraFxConfig);
};

void Parse(const std::string& text, Ref<CameraFx>& parsed) {
    if (!text.empty()) parsed = json::To<CameraFxText>(text, CameraFx::recordName).cameraFxConfig;
}

template <class Record>
void Parse(const std::string& text, Record& parsed) {
    parsed = text.empty() ? Record() : json::To<Record>(text, Record::recordName);
}

void AddNames(const Ref<GameObject>& object, std::vector<std::string>& names) {
    names.push_back(object->name);
    for (auto& child : object->Children()) AddNames(child, names);
}

}

void ModifierConfig::OnAfterDeserialize() {
    Parse(cameraFxConfigString, cameraFxConfig);
    Parse(soundFxConfigString, soundFxConfig);
    Parse(castSkillConfigString, castSkillConfig);
    Parse(castProjectileConfigString, castProjectileConfig);
    Parse(castSpawnMonsterConfigString, castSpawnMonsterConfig);
    Parse(adjustTimeFrameConfigString, adjustTimeFrameConfig);
    Parse(playVfxConfigString, playVfxConfig);
    Parse(hpDropAttackBuffConfigString, hpDropAttackBuffConfig);
    Parse(beHitBlastWaveConfigString, beHitBlastWaveConfig);
    Parse(hpDropUsePotionConfigString, hpDropUsePotionConfig);
    Parse(comboDamageFrameShockwaveConfigString, comboDamageFrameShockwaveConfig);
    Parse(soundFxRandomlyConfigString, soundFxRandomlyConfig);
    Parse(weaponPassiveSkillConfigString, weaponPassiveSkillConfig);
    Parse(configString, buffConfig);
}

const Payload<Buff>& ModifierConfig::GetConfigObject() const {
    if (!buffConfig) Parse(configString, buffConfig);
    return buffConfig;
}

Ref<WeaponPassiveSkillConfig> ModifierConfig::GetPassiveSkillConfig() const {
    switch (modifierType) {
        case Of::HpDropAttackBuff: return hpDropAttackBuffConfig;
        case Of::CastBlastWave: return beHitBlastWaveConfig;
        case Of::HpDropUsePotion: return hpDropUsePotionConfig;
        case Of::CastShockwave: return comboDamageFrameShockwaveConfig;
        default: return weaponPassiveSkillConfig;
    }
}

void ActionFrameConfig::OnAfterDeserialize() {
    Parse(rangerProjectileConfigString, rangerProjectileConfig);
    Parse(hitboxConfigString, hitboxConfig);
    trajectoryConfigs.clear();
    if (!trajectoryConfigString.empty()) json::Into(trajectoryConfigs, trajectoryConfigString, "trajectories");
    for (auto& trajectory : trajectoryConfigs)
        trajectory.config = DeserializeTrajectoryConfig(trajectory.type, trajectory.configString);
    for (auto& modifier : hitboxModifiersConfig.modifierConfigs) modifier->OnAfterDeserialize();
}

void EventFrameConfig::OnAfterDeserialize() {
    Parse(spawnMonsterConfigString, spawnMonsterConfig);
    Parse(buffString, buffObject);
    Parse(cornerJumpString, cornerJumpObject);
    Parse(moveUsingSpeedString, moveUsingSpeedObject);
    Parse(cameraFxConfigString, cameraFxConfig);
    Parse(flyUpwardString, flyUpwardConfig);
    Parse(teleportString, teleportConfig);
    Parse(dragString, dragConfig);
    Parse(vfxFollowBoneString, vfxFollowBoneConfig);
    Parse(sfxRandomlyString, sfxRandomlyConfig);
    Parse(forceStopMoveConfigString, forceStopMoveConfig);
    Parse(playAnimConfigString, playAnimationConfig);
    Parse(suicideConfigString, suicideConfig);
    Parse(moveConfigString, moveConfig);
    Parse(vfxConfigString, vfxConfig);
    if (actionFrameConfig) actionFrameConfig->OnAfterDeserialize();
    Assets::Load(materialPath);  // now, so that no cast has to
}

std::string EventFrameConfig::CreateVfxPrefabPathString(const std::vector<std::string>& paths) {
    return Join(paths, delimiter);
}

std::string EventFrameConfig::RandomVfxPrefabPath() const {
    auto paths = VfxPrefabPaths();
    return paths[std::size_t(app::BattleRandom::RandomRangeInteger(0, int(paths.size())))];
}

void EventFrameConfig::ClearPrefabPaths() {
    teleportNotificationPrefabPath.clear();
    vfxPrefabPath.clear();
}

void SkillConfig::OnAfterDeserialize() {
    try {
        for (auto& frame : eventFrameConfigs) frame->OnAfterDeserialize();
        for (auto& modifier : modifierConfigs) modifier->OnAfterDeserialize();
    } catch (const Error& error) {
        Raise(error.Kind(), "skill " + skillStatsId + ": " + error.Message());
    }
}

Ref<SkillConfig> SkillConfig::Clone() const {
    auto copy = DeepClone(*this);
    copy->OnAfterDeserialize();
    return copy;
}

// What is thrown strikes where it comes down, or on its way there.
static float SecondsInAir(const ITrajectoryConfig& arc, float height, float distance) {
    if (auto* jump = dynamic_cast<const JumpTrajectoryConfig*>(&arc))
        return jump->jumpDurationReachMaxHeight + jump->floatingDuration + jump->jumpDurationLandGround;
    auto* thrown = dynamic_cast<const CannonTrajectoryConfig*>(&arc);
    if (!thrown || thrown->gravity <= 0) return 0;
    const Vector2 speed = thrown->direction.Normalized() * thrown->initialSpeed;
    const float fall = (speed.y + std::sqrt(speed.y * speed.y + 2 * thrown->gravity * height)) / thrown->gravity;
    return speed.x > 0 ? std::min(fall, distance / speed.x) : fall;
}

// The speed of the shot or the charge that carries the blow.
static float SpeedOf(const EventFrameConfig& blow, const SkillConfig& skill, float distance) {
    if (const auto& shot = blow.actionFrameConfig->rangerProjectileConfig)
        return std::max(shot->rangerProjectileVelocity.x, shot->speed);
    for (auto& frame : skill.eventFrameConfigs) {
        if (frame->frame > blow.frame) continue;
        if (frame->eventType == EventType::MoveUsingSpeed) return frame->moveUsingSpeedObject->startSpeed;
        if (frame->eventType == EventType::MoveTowardTarget && frame->moveTowardDirectionDuration > 0)
            return distance / frame->moveTowardDirectionDuration;
        if (frame->eventType != EventType::Move || frame->moveEndFrame <= blow.frame) continue;
        return frame->moveDistance * authoredFramesPerSecond / float(frame->moveEndFrame - frame->frame);
    }
    return 0;
}

static float SecondsOnItsWay(const EventFrameConfig& blow, const SkillConfig& skill, float distance) {
    constexpr float touching = 1;
    const float way = std::max(distance - touching, 0.F);
    const auto& action = *blow.actionFrameConfig;
    if (const auto& shot = action.rangerProjectileConfig; shot && !action.trajectoryConfigs.empty()) {
        const auto& arc = action.trajectoryConfigs.front().config;
        return arc ? SecondsInAir(*arc, shot->rangerProjectileSpawnPositionRelativeToCharacter.y, way) : 0;
    }
    const float speed = SpeedOf(blow, skill, distance);
    return std::max(action.delayHandleObjectCollision, speed > 0 ? way / speed : 0);
}

float SkillConfig::SecondsToBlow(float distance) const {
    if (landingFrame > 0) return ScaledSeconds(float(landingFrame) / authoredFramesPerSecond, scaleTime);
    const auto blows = FindAllEventFrameConfigsOf(EventType::Damage);
    if (blows.empty()) return 0;
    const EventFrameConfig& first = **std::ranges::min_element(blows, {}, &EventFrameConfig::frame);
    return ScaledSeconds(float(first.frame) / authoredFramesPerSecond + SecondsOnItsWay(first, *this, distance),
                         scaleTime);
}

// Where its class times a blow, its frames only tell when something is thrown.
float SkillConfig::WindUp() const {
    int strikes = 0;
    for (auto& frame : eventFrameConfigs) {
        if (frame->eventType != EventType::Damage || frame->frame <= 0) continue;
        if (landingFrame > 0 && !frame->actionFrameConfig->rangerProjectileConfig) continue;
        strikes = strikes > 0 ? std::min(strikes, frame->frame) : frame->frame;
    }
    return ScaledSeconds(float(strikes > 0 ? strikes : landingFrame) / authoredFramesPerSecond, scaleTime);
}

bool SkillConfig::DealsDamage() const {
    return std::ranges::any_of(FindAllEventFrameConfigsOf(EventType::Damage), [](auto& frame) {
        auto& action = *frame->actionFrameConfig;
        return !action.isWindbox && action.damageMultiplier > 0 && action.hitboxConfig.hitEnemy;
    });
}

std::vector<Ref<EventFrameConfig>> SkillConfig::FindAllEventFrameConfigsOf(EventType type) const {
    std::vector<Ref<EventFrameConfig>> found;
    for (auto& frame : eventFrameConfigs)
        if (frame->eventType == type) found.push_back(frame);
    return found;
}

std::vector<Ref<ModifierConfig>> SkillConfig::FindAllModifierConfigOf(authored::TriggerType triggerType,
                                                                      authored::ModifierType modifierType) const {
    std::vector<Ref<ModifierConfig>> found;
    for (auto& modifier : modifierConfigs)
        if (modifier->triggerType == triggerType && modifier->modifierType == modifierType) found.push_back(modifier);
    return found;
}

void SkillEventFrameConfig::OnLoaded() {
    if (!source) return OnAfterDeserialize();
    for (auto& listed : source->All<SkillEventFrameConfig>()) {
        if (typeid(*listed) != typeid(*this)) continue;
        skillConfigs = listed->skillConfigs;
        return;
    }
    LogError("{}: {} has no {}", gameObject->name, source->name, Type::Of(*this)->name);
}

void SkillEventFrameConfig::OnAfterDeserialize() {
    for (auto& skill : skillConfigs) skill->OnAfterDeserialize();
}

Ref<SkillConfig> SkillEventFrameConfig::FindSkillConfigBySkillStatsId(std::string_view skillStatsId) const {
    if (auto skill = SkillOrNone(skillStatsId)) return skill;
    Raise(ErrorKind::MissingKey, "Cannot find skill config for skill stats id of '" + std::string(skillStatsId) + "'");
}

Ref<SkillConfig> SkillEventFrameConfig::SkillOrNone(std::string_view skillStatsId) const {
    auto skill = std::ranges::find(skillConfigs, skillStatsId, &SkillConfig::skillStatsId);
    return skill == skillConfigs.end() ? nullptr : *skill;
}

std::vector<std::string> SkillEventFrameConfig::BoneNames() const {
    std::vector<std::string> names;
    auto first = gameObject->Child(0);
    if (first && first->name == "All_joint") AddNames(first, names);
    else if (GetBelow<SkeletalPlayer>(true))
        for (auto& bone : gameObject->AllBelow<Bone>(true)) names.push_back(bone->gameObject->name);
    return names;
}

void SkillEventFrameConfig::VerifyBoneNames(const std::vector<std::string>& names) const {
    auto bones = BoneNames();
    for (auto& bone : names)
        if (!std::ranges::count(bones, bone)) LogError("Bone name '{}' is not existed", bone);
}

}
