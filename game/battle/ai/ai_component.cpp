/*
 * Turns settings records into actions, keeps the list from which the next one is chosen, ranks
 * possible targets and runs the clocks that gate both. The constructor builds the actions of all
 * phases; the current phase then picks the candidates among them, and a change of phase lists them
 * anew. A search for a target fills `scores` in order of merit, copies the entities into
 * `targets`, and the best one in view is taken. The global cooldown and the time of an announced
 * blow are points on the `lifeTime` clock, while the other waits are countdowns.
 */
#include "game/battle/ai/ai_component.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/sort.h"
#include "engine/core/text.h"
#include "game/battle/ai/action.h"
#include "game/battle/ai/ai_body.h"
#include "game/battle/ai/ai_log.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/world/entity_world.h"

namespace battle {

NewMonsterAIComponent::NewMonsterAIComponent(Ref<Entity> self, const ActionConfigs& actionConfigs,
                                             Ref<NewAIAdvanceConfig> advanceConfig, std::string mobType,
                                             std::vector<int> skillEquipped)
    : self(std::move(self)),
      mobType(std::move(mobType)),
      skillEquipped(std::move(skillEquipped)),
      newAiAdvanceConfig(std::move(advanceConfig)) {
    // ListCandidates reads what BuildActions has filled, so it has to come second.
    BuildActions(actionConfigs);
    ListCandidates();
    // Enable() stays false until UpdateByPassCondition has counted this down: with a range of 1 to
    // 3 and a draw of 2, the mind wakes after two seconds.
    timeEnable = BattleUtils::RandomRange(newAiAdvanceConfig->delayEnable.x, newAiAdvanceConfig->delayEnable.y);
}

void NewMonsterAIComponent::BuildActions(const ActionConfigs& actionConfigs) {
    for (const Ref<ActionConfig>& config : actionConfigs) {
        if (!config->enableAction) continue;
        // Each record has a guard of its own, so one that raises doesn't keep the later ones from
        // being built.
        Guard(LogLevel::Error, "generate awakeCondition error", [&] {
            Ref<AbsAction> action = AbsAction::Create(this, config);
            actions.push_back(action);
            // The sort comes later, so of two records with the same class the earlier one in the
            // settings stands here, not the one with the higher score.
            if (!firstByClass.Find(action->ToString())) firstByClass[action->ToString()] = action;
        });
    }
    Sort(actions, [](const Ref<AbsAction>& a, const Ref<AbsAction>& b) { return a->score > b->score; });
}

bool NewMonsterAIComponent::HasItsFighter() const { return self->GetComponent<NewMonsterAIComponent>().Raw() == this; }

void NewMonsterAIComponent::Stop() {
    // Enable() reads `enable`, so the exit has to be asked for before the flag is cleared.
    if (Enable()) ManualExitAction();
    enable = false;
}

void NewMonsterAIComponent::ManualExitAction() {
    if (currentAction) currentAction->SetExitState();
}

void NewMonsterAIComponent::Remove() {
    ManualExitAction();
    // Goes through `actions` rather than `candidates`, so that the triggers of actions from other
    // phases go too.
    for (const Ref<AbsAction>& action : actions) action->RemoveAllTriggers();
}

// ---- Actions and phases

NewMonsterAIComponent::Actions NewMonsterAIComponent::GetActionsWithType(ActionName name) const {
    Actions found;
    for (const Ref<AbsAction>& action : actions)
        if (action->GetConfigName() == name) found.push_back(action);
    return found;
}

Ref<AbsAction> NewMonsterAIComponent::GetAction(int actionId) const {
    // The list is sorted by score, so of several with the same id the highest scored is found.
    for (const Ref<AbsAction>& action : actions)
        if (action->id == actionId) return action;
    return {};
}

// Takes class names without their namespace. When the fighter has no action of either class,
// nothing is entered, and ChangeToInterrupt will raise for that class.
void NewMonsterAIComponent::SetupInterrupt(std::string_view className, std::string_view replacementClassName) {
    auto first = [&](std::string_view name) {
        return firstByClass.Find(std::string(AbsAction::classSpace).append(name));
    };
    auto *replaced = first(className), *replacement = first(replacementClassName);
    if (replaced && replacement) interruptTransition[(*replaced)->ToString()] = *replacement;
}

void NewMonsterAIComponent::ChangeToInterrupt() {
    auto* replacement = interruptTransition.Find(currentAction->ToString());
    if (!replacement) Raise(ErrorKind::MissingKey, "Nothing replaces " + currentAction->ToString());
    currentAction = *replacement;
    // The replacement needn't wait for its triggers: its point is put at 0 and it is marked awake
    // at once.
    currentAction->point = 0;
    currentAction->SetAwakeState(true);
}

void NewMonsterAIComponent::AddFlag(AIFlag flag) {
    if (flag == phase) return;
    phase = flag;
    ListCandidates();
}

void NewMonsterAIComponent::ListCandidates() {
    candidates.clear();
    // The phase goes before the score: in phase NORMAL, two NORMAL actions scored 5 and 3 and an
    // ALL action scored 9 are listed as 5, 3, 9.
    for (AIFlag flag : {phase, AIFlag::ALL})
        for (const Ref<AbsAction>& action : actions)
            if (action->flagEnable == flag) candidates.push_back(action);
}

// ---- Targets

static bool IsAlive(const Ref<Entity>& entity) {
    auto health = entity ? entity->GetComponent<HealthComponent>() : nullptr;
    return health && health->IsAlive();
}

Ref<Entity> NewMonsterAIComponent::GetDefaultTarget(bool bypassDelay) {
    return GetTarget(newAiAdvanceConfig->group, newAiAdvanceConfig->tag, bypassDelay);
}

Ref<Entity> NewMonsterAIComponent::GetTarget(const TargetScores& group, const TargetScores& tag, bool bypassDelay) {
    // Until the two seconds since the last search are over, a living target is kept even if it has
    // left the view or the caller passes other lists.
    if (!bypassDelay && timeUpdateTarget > 0 && IsAlive(currentTarget)) return currentTarget;
    return FindTarget(group, tag);
}

Ref<Entity> NewMonsterAIComponent::FindTarget(const TargetScores& group, const TargetScores& tag) {
    const AIBody own(self);
    for (const Ref<Entity>& target : GetTargetList(group, tag))
        if (own.IsWithin(target, newAiAdvanceConfig->viewRange)) return target;
    return {};
}

const EntityBag& NewMonsterAIComponent::GetTargetList() {
    return GetTargetList(newAiAdvanceConfig->group, newAiAdvanceConfig->tag);
}

const EntityBag& NewMonsterAIComponent::GetTargetList(const TargetScores& group, const TargetScores& tag) {
    // Searches made directly through GetTargetList restart this clock as well, and so put off the
    // next one in GetTarget.
    timeUpdateTarget = GetDelayUpdateTarget();
    const EntityWorld& world = *self->entityWorld;
    scores.clear();
    for (const TargetScore& entry : group)
        for (const Ref<Entity>& member : world.groupManager->GetEntities(AITools::GetGroupTarget(self, entry.group)))
            Consider(member, group, true);
    for (const TargetScore& entry : tag) {
        std::string_view name = AITools::GetTagName(entry.tag);
        Ref<Entity> bearer = name.empty() ? nullptr : world.tagManager->GetEntity(name);
        // A bearer whom a group has already brought in keeps the score from there. A tag without a
        // name yields no bearer, which Consider turns away.
        if (std::ranges::count(scores, bearer, &EntityScore::entity) == 0) Consider(bearer, tag, false);
    }
    targets.Clear();
    for (const EntityScore& scored : scores) targets.Add(scored.entity);
    return targets;
}

// Puts him in his place among the scores, unless he is no target.
void NewMonsterAIComponent::Consider(const Ref<Entity>& entity, const TargetScores& list, bool isGroup) {
    // IsAlive also covers a null entity and one without health, so it has to stand before the
    // health component is used.
    if (entity == self || !IsAlive(entity) || !entity->GetComponent<HealthComponent>()->IsBeatable()) return;
    auto own = self->GetComponent<CharacterMediatorComponent>();
    auto theirs = entity->GetComponent<CharacterMediatorComponent>();
    if (!own || !theirs) return;

    float distance = BattleUtils::SquareDistance(own->Position(), theirs->Position());
    const TargetScore* byGroup = AITools::GetTargetScoreConfigByGroup(self, list, entity->Group());
    const TargetScore* byTag = AITools::GetTargetScoreConfigByTag(list, entity->Tag());
    const TargetScore* governing = isGroup ? byGroup : byTag;
    float range = governing ? governing->applyScoreRange : 0;
    // `distance` is squared, so the range is too: with a range of 10, a squared distance of 144
    // exceeds 100 and rules the entity out.
    if (range > 0 && distance > range * range) return;

    int score = WrappedSum(byGroup ? byGroup->value : 0, byTag ? byTag->value : 0);
    // Keeps the list sorted by falling score, then by rising distance. Into (score 4, distance
    // 25), (2, 9) a new (2, 4) goes between the two.
    auto firstWorse = std::ranges::find_if(scores, [&](const EntityScore& other) {
        return other.score != score ? other.score < score : other.distance > distance;
    });
    scores.insert(firstWorse, {score, entity, distance});
}

// ---- Clocks

void NewMonsterAIComponent::UpdateByPassCondition(float deltaTime) {
    // Both run while the mind is off; Enable() could otherwise never become true, as it waits for
    // `timeEnable`.
    lifeTime += deltaTime;
    timeEnable -= deltaTime;
}

void NewMonsterAIComponent::Update(float deltaTime) {
    timeUpdateTarget -= deltaTime;
    timeToUpdateAction -= deltaTime;
    cooldownUseSkill -= deltaTime;
    LogCooldowns();
}

void NewMonsterAIComponent::UpdateActionSuccess() {
    timeToUpdateAction = GetDelayUpdateAction();
    lastUpdateTime = lifeTime;
}

void NewMonsterAIComponent::AnnounceBlow(const AbsAction& strike) {
    announced = &strike;
    // The strike is held as a bare pointer, so it must outlive its announcement.
    timeOfBlow = lifeTime + strike.SecondsToBlow();
}

bool NewMonsterAIComponent::StrikesNear(float seconds, float shortTime) const {
    // At life time 11 with a blow due at 11.5, a caller whose own is 0.7 away differs by 0.2,
    // which is near for a `shortTime` of 0.3.
    return announced && std::abs(timeOfBlow - lifeTime - seconds) < shortTime && IsAlive(self) &&
           announced->MayStillStrike();
}

void NewMonsterAIComponent::LogCooldowns() const {
    if (GameAILog::Tools().AI_logCooldown && !IsFinishCooldown())
        GameAILog::LogAIGlobalCooldown("GLOBALCOOLDOWN: " + ToText(GetTimeToResetCooldown()));
    if (!GameAILog::Tools().AI_logRecoveryTime) return;
    std::string text = "RECOVERY: ";
    for (const Ref<AbsAction>& action : candidates) {
        std::string left = action->IsFinishLocalCooldown() ? "Finish" : ToText(action->GetTimeToFinishRecovery()) + "s";
        text += fmt::format(" ( Action {} {}) ", action->ToString(), left);
    }
    GameAILog::LogRecovery(text);
}

}
