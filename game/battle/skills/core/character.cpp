/*
 * Carries a fighter's casts from the first check to the finish. CastSkill asks the requirement,
 * creates the skill and enters it in two lists: one for the skills that are stepped and sent news,
 * one that ties each cast to its id. The latest cast is also the channeling skill, and while
 * isUnderChanneling is set it decides on moving and jumping. EndSkill takes a skill out of both
 * lists, whether it ran out or was interrupted.
 */
#include "game/battle/skills/core/character.h"
#include "engine/core/guard.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/skills/core/casting.h"
#include "game/battle/skills/core/skill.h"
#include "game/battle/skills/core/walks.h"
#include "game/battle/skills/modifiers/modifier.h"
#include "game/battle/status/character_events.h"

namespace battle {

void Character::Update(float dt) {
    // The first step replaces the placeholder with the real position, which the subclass may not
    // know yet at construction.
    if (spawnPosition == noSpawnPosition) spawnPosition = Position();
    // While the fighter waits, requirements are still stepped but no time passes for them: a dt of
    // 0.02 reaches them as 0.
    const float lasting = isWaiting ? 0 : dt;
    for (auto& [id, requirement] : skillCastingRequirements) requirement->Update(lasting);
    UpdateSkills(dt, lasting);
    UpdateModifiers(dt, lasting);
}

void Character::UpdateSkills(float dt, float lasting) {
    NewestFirst(ongoingSkills, [&](const Ref<Skill>& skill) {
        // The channeled skill and those at work get the full dt even while the fighter waits, so
        // that they can come to their end; the others stand still.
        const bool isChanneled = isUnderChanneling && skill == channelingSkill;
        skill->Update(isChanneled || skill->IsAtWork() ? dt : lasting);
    });
    // Only the flag is dropped. channelingSkill keeps pointing to the last cast, so ask
    // IsChanneling before relying on it.
    if (isUnderChanneling && channelingSkill->IsChannelingFinish()) isUnderChanneling = false;
    // A pass of its own, so that skills have been stepped and the channeling flag is settled
    // before Finish runs on one of them.
    NewestFirst(ongoingSkills, [this](const Ref<Skill>& skill) {
        if (skill->IsFinish()) EndSkill(skill, false);
    });
}

void Character::FixedUpdate(float dt) {
    // Unlike Update, this walks from the oldest and passes dt on even while the fighter waits.
    OldestFirst(ongoingSkills, [dt](Skill& skill) { skill.FixedUpdate(dt); });
}

// ---- Requirements

void Character::AddSkillCastingRequirement(const std::string& skillId,
                                           const Ref<SkillCastingRequirement>& requirement) {
    // A second requirement under the same id replaces the first, along with its running cooldown.
    skillCastingRequirements[skillId] = requirement;
}

Ref<SkillCastingRequirement> Character::GetSkillCastingRequirement(std::string_view skillId) const {
    const auto* stored = skillCastingRequirements.Find(skillId);
    // The substitute has a cooldown of 0 and no conditions. It is made anew for each call and not
    // stored, so changes to it are lost.
    return stored ? *stored : Make<SkillCastingRequirement>(Make<TimeCooldown>(0.0f));
}

// The strict lookup behind casting: an unknown id raises instead of passing as castable.
const Ref<SkillCastingRequirement>& Character::RequirementOf(std::string_view skillId) const {
    const auto* stored = skillCastingRequirements.Find(skillId);
    if (!stored)
        Raise(ErrorKind::MissingKey, fmt::format("No skill casting requirement found for skill of id '{}'", skillId));
    return *stored;
}

bool Character::IsSkillCastable(std::string_view skillId) const { return RequirementOf(skillId)->IsCastable(); }

void Character::AdjustRemainingOfTimeCooldownByRatio(float value) {
    for (auto& [id, requirement] : skillCastingRequirements) requirement->AdjustRemainingOfTimeCooldownByRatio(value);
}

void Character::AdjustCooldownDurationOfActiveSkills(float value) {
    for (auto& [id, requirement] : skillCastingRequirements) requirement->AdjustDurationOfTimeCooldownByRatio(value);
}

void Character::CoolAllSkillDown() {
    for (auto& [id, requirement] : skillCastingRequirements) requirement->StartCooldown();
}

void Character::ConsumeAllSkillCharges() {
    for (auto& [id, requirement] : skillCastingRequirements) requirement->ConsumeAllCharges();
}

void Character::StartToCoolSkillDown(const std::string& channelingSkillId) {
    RequirementOf(channelingSkillId)->StartCooldown();
    if (auto observers = DungeonService::Observer()) observers->NotifySkillChannelingFinish(Id(), channelingSkillId);
}

// ---- Casting

Ref<Skill> Character::CastSkill(const std::string& skillId) {
    Ref<SkillCastingRequirement> requirement = RequirementOf(skillId);
    // Raises before anything has changed, so a refused cast starts no cooldown and creates no
    // skill.
    if (!requirement->IsCastable())
        throw SkillCastingRequirementException("Skill of id '" + skillId +
                                               "' is not castable, reason: " + requirement->Reasons());
    requirement->StartCooldown();
    Ref<Skill> skill = skillFactory->Create(skillId);
    // Entered before OnCast, so news that arrives during OnCast reaches the new skill too. Its id
    // is recorded only afterwards; until then SkillId doesn't find it.
    ongoingSkills.push_back(skill);
    skill->OnCast(this);
    channelingSkill = skill;
    // A skill whose channeling is already over after OnCast does not raise the flag.
    if (!skill->IsChannelingFinish()) isUnderChanneling = true;
    ongoingSkillIdsByOnGoingSkills.push_back({skill, skillId});
    AnnounceCast(skillId, skill);
    return skill;
}

// Called last, when the skill stands in the id list, so observers can already look it up. Without
// observers nothing happens.
void Character::AnnounceCast(const std::string& skillId, const Ref<Skill>& skill) {
    Guard(LogLevel::Error, [&] {
        auto observers = DungeonService::Observer();
        if (!observers) return;
        observers->NotifyCastSkill(Id(), skillId, skill);
        observers->NotifyCastSkill(Id(), skillId);
    });
}

// Oldest first. A skill cast again before its earlier cast has ended is listed twice.
std::vector<std::string> Character::OngoingSkills() const {
    std::vector<std::string> ids;
    for (const CastId& cast : ongoingSkillIdsByOnGoingSkills) ids.push_back(cast.skillId);
    return ids;
}

// A cast that death has stopped stays in the list, but goes on no longer.
bool Character::IsSkillOngoing(std::string_view skillId) const {
    return std::ranges::any_of(ongoingSkillIdsByOnGoingSkills, [&](const CastId& cast) {
        return cast.skillId == skillId && !cast.skill->IsInterrupted();
    });
}

std::optional<std::string> Character::SkillId(const Ref<Skill>& skill) const {
    for (const CastId& cast : ongoingSkillIdsByOnGoingSkills)
        if (cast.skill == skill) return cast.skillId;
    return std::nullopt;
}

// Searches from the back, so only the latest cast of that id ends: with casts a, b, a it is the
// third. An id that is not ongoing is merely logged.
void Character::InterruptSkill(const std::string& skillId) {
    const auto& casts = ongoingSkillIdsByOnGoingSkills;
    auto latest =
        std::find_if(casts.rbegin(), casts.rend(), [&](const CastId& cast) { return cast.skillId == skillId; });
    if (latest == casts.rend()) return Log("Skill id {} is not ongoing", skillId);
    EndSkill(latest->skill, true);
}

// Nothing is erased here: the skills keep their place and id, so that EndInterruptedSkills can
// still finish them.
void Character::InterruptOngoingSkills() {
    OldestFirst(ongoingSkills, [](Skill& skill) {
        skill.Interrupt();
        skill.RemoveBoundBuffs();
    });
}

void Character::EndInterruptedSkills() {
    // Walks a copy, because EndSkill erases from ongoingSkills. It passes false since these skills
    // have been interrupted already.
    for (const Ref<Skill>& skill : std::vector(ongoingSkills))
        if (skill->IsInterrupted()) EndSkill(skill, false);
}

// Takes the skill by value, because callers hand in references held by the very lists it erases
// from, or by channelingSkill.
void Character::EndSkill(Ref<Skill> skill, bool interrupted) {
    // Leaving the list comes first and acts as the guard: a second call for the same skill, even
    // from within Finish, returns here, so Finish isn't run twice.
    if (std::erase(ongoingSkills, skill) == 0) return;
    if (interrupted) skill->Interrupt();
    // The id goes only after Finish, so SkillId still answers for the skill while it finishes.
    skill->Finish(this);
    std::erase_if(ongoingSkillIdsByOnGoingSkills, [&](const CastId& cast) { return cast.skill == skill; });
}

// ---- Channeling

std::string Character::ShowChannelingSkillId() const {
    // Empty when nothing is channeled, and also when the channeling skill has no recorded id, as
    // during its own OnCast.
    return isUnderChanneling ? SkillId(channelingSkill).value_or("") : "";
}

// The flag has to be tested first, since channelingSkill is null until the first cast.
bool Character::IsChannelingSkillMoveable() const { return isUnderChanneling && channelingSkill->IsMoveable(); }

bool Character::IsChannelingSkillJumpable() const { return isUnderChanneling && channelingSkill->IsJumpable(); }

bool Character::IsChannelingSkillInterruptible() const {
    return isUnderChanneling && channelingSkill->IsInterruptibleWhileChanneling();
}

void Character::InterruptChannelingSkill() {
    if (!isUnderChanneling) return;
    EndSkill(channelingSkill, true);
    // Frees the caster at once instead of at the next UpdateSkills.
    isUnderChanneling = false;
}

bool Character::IsJumpable() const {
    // While channeling, the skill alone decides and the prevention modifiers are not asked.
    // Otherwise a single one of them blocks the jump.
    return isUnderChanneling ? channelingSkill->IsJumpable() : jumpPreventionModifiers.empty();
}

void Character::NotifyJumpBegin() {
    // The extra Ref keeps the skill alive through the call, even if the callback leads to a new
    // cast that replaces channelingSkill.
    if (isUnderChanneling) Ref(channelingSkill)->OnJumpBegin();
}

void Character::NotifyJumpEnd() {
    if (isUnderChanneling) Ref(channelingSkill)->OnJumpEnd();
}

// ---- News

void Character::OnBeHit(const Ref<Character>& caster, bool byWindbox) {
    OldestFirst(ongoingSkills, [&](Skill& skill) { skill.OnBeHit(caster, byWindbox); });
}

void Character::OnHitTarget(const Ref<Character>& target, DamageSource damageSource) {
    OldestFirst(ongoingSkills, [&](Skill& skill) { skill.OnHitTarget(target, damageSource); });
}

void Character::OnProjectileLaunched(const Ref<Skill>& launcher) {
    // The launcher is not left out: if it is one of this character's ongoing skills, it hears of
    // its own projectile.
    OldestFirst(ongoingSkills, [&](Skill& skill) { skill.OnProjectileLaunched(launcher); });
}

void Character::OnTakingDamage(float damage) {
    // Modifiers hear of the damage before the skills do.
    OldestFirst(ongoingModifiers, [&](Modifier& modifier) { modifier.OnTargetTakingDamage(damage); });
    OldestFirst(ongoingSkills, [&](Skill& skill) { skill.OnCasterTakingDamage(damage); });
}

void Character::OnSkillCast(const Ref<Skill>& cast) {
    OldestFirst(ongoingSkills, [&](Skill& skill) { skill.OnSkillCast(cast); });
}

}
