#include "game/battle/skills/core/skill_utils.h"
#include "engine/core/sort.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/battle_mode_logic.h"
#include "game/battle/models/caching_component.h"
#include "game/battle/skills/core/default_skill.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/battle/skills/modifiers/modifier_effects.h"
#include "game/battle/skills/projectiles/trajectories.h"

namespace battle {

static Characters Shuffled(Characters left) {
    Characters drawn;
    while (!left.empty()) {
        auto next = left.begin() + BattleUtils::RandomRangeInteger(0, int(left.size()));
        drawn.push_back(*next);
        left.erase(next);
    }
    return drawn;
}

Characters SkillUtils::FindTargetsPosition(const Ref<Environment>& environment, const Ref<Character>& caster,
                                           float radius, AutoFindTargetMode mode, int count) {
    return FindTargetsPosition(environment, caster, caster->Position(), radius, mode, count);
}

Characters SkillUtils::FindTargetsPosition(const Ref<Environment>& environment, const Ref<Character>& caster,
                                           Vector3 center, float radius, AutoFindTargetMode mode, int count) {
    using enum FindingFilter;
    Characters found = environment->FindCharactersWithIn(caster, center, {4 * radius, 4 * radius},
                                                         {ExcludeAllies, ExcludeMe, ExcludeDead});
    if (found.empty()) return {caster};
    Order(found, mode, center);
    if (count > 0 && count < std::ssize(found)) found.resize(std::size_t(count));
    return found;
}

Ref<Character> SkillUtils::FindTarget(const Ref<Environment>& environment, const Ref<Character>& caster, float radius,
                                      AutoFindTargetMode mode) {
    return FindTarget(environment, caster, caster->Position(), radius, mode);
}

Ref<Character> SkillUtils::FindTarget(const Ref<Environment>& environment, const Ref<Character>& caster, Vector3 center,
                                      float radius, AutoFindTargetMode mode) {
    constexpr int all = -1;
    return FindTargetsPosition(environment, caster, center, radius, mode, all).front();
}

void SkillUtils::Order(Characters& found, AutoFindTargetMode mode, Vector3 center) {
    if (mode == AutoFindTargetMode::Random) found = Shuffled(std::move(found));
    if (mode == AutoFindTargetMode::Nearest)
        Sort(found, [&](const Ref<Character>& a, const Ref<Character>& b) {
            return Distance(a->Position(), center) < Distance(b->Position(), center);
        });
}

float SkillUtils::RandomAmplitude(float base, float amplitude, int density) {
    if (density < 1) return base;
    int k = BattleUtils::RandomRangeInteger(0, density);
    return density == 1 ? base : base - amplitude / 2 + float(k) * amplitude / float(density - 1);
}

float SkillUtils::RandomAmplitudeScale(float base, float amplitudeScale, int density) {
    return RandomAmplitude(base, base * amplitudeScale * 2, density);
}

bool SkillUtils::IsCharacterDamageImmune(const Ref<Character>& character) {
    return character->HasModifier(ModifierType::DamageImmune);
}

bool SkillUtils::IsTargetHasCC(const Ref<Character>& character, ModifierType type) {
    return character->HasModifier(type);
}

Ref<Modifier> SkillUtils::GetCharacterModifier(const Ref<Character>& character, ModifierType type) {
    return character->FindModifier(type);
}

Ref<ShackleModifier> SkillUtils::GetCharacterShackle(const Ref<Character>& character) {
    return Cast<ShackleModifier>(character->FindModifier(ModifierType::Shackle));
}

bool SkillUtils::IsCharacterChannelingActiveSkill(const Ref<Character>& character) {
    if (!character->IsChanneling()) return false;
    auto skill = Cast<DefaultSkill>(character->GetChannelingSkill());
    return skill && skill->GetDamageSource() == DamageSource::Skill;
}

bool SkillUtils::IsBattleOf(BattleMode mode) {
    const auto running = RunningMode();
    return running && running->BattleMode() == mode;
}

Vector3 SkillUtils::GetPos(const Ref<Entity>& entity, StatusEffectLayer layer) {
    return PivotOfLayer(*entity->GetComponent<CachingComponent>(), layer);
}

Vector2 SkillUtils::GetMapCenterPosition(const Ref<Environment>& environment) {
    return BattleUtils::ClampPositionToGround({(environment->MostRightOfMap() + environment->MostLeftOfMap()) / 2, 0});
}

float SkillUtils::ClampXByMap(float x, float padding, Environment& environment) {
    return std::max(environment.MostLeftOfMap() + padding, std::min(x, environment.MostRightOfMap() - padding));
}

Direction SkillUtils::FacingOf(const Ref<Character>& character) {
    return character->FacesLeft() ? Direction::Left : Direction::Right;
}

Ref<EventFrame> SkillUtils::GetEventFrameOfProjectile(const Ref<Projectile>& projectile) {
    auto frame = Cast<EventFrame>(projectile->GetExtras(ProjectileExtrasKeys::EVENT_FRAME));
    if (!frame) Raise(ErrorKind::InvalidCast, "What the projectile keeps as its event frame is none");
    return frame;
}

Ref<Projectile::Trajectory> SkillUtils::GetTrajectory(const Ref<Skill>& skill, const ProjectileTrajectoryParams& params,
                                                      Direction direction) {
    using enum ProjectileTrajectoryType;
    if (auto jump = Cast<JumpTrajectoryConfig>(params.config); jump && params.type == Jump)
        return Make<JumpTrajectory>(*jump, direction);
    if (auto cannon = Cast<CannonTrajectoryConfig>(params.config); cannon && params.type == Cannon)
        return Make<CannonTrajectory>(*cannon, direction);
    if (auto ball = Cast<BallTrajectoryConfig>(params.config); ball && params.type == Ball)
        return Make<BallTrajectory>(*ball, direction,
                                    BattleUtils::ClampPositionToGround(skill->Caster()->SpawnPosition()).y);
    return {};
}

}
