/*
 * Links the caster to an enemy and shifts fighting strength between them for as long as the link
 * holds. A projectile's first hit leads to Activate, which releases any earlier pair, queues the
 * line effect that was held back, and ties a Knot to each fighter. From then on OnUpdate checks
 * life, time and distance, and either pulls or ends the line. A broken link stops further pulls,
 * but the bonuses gained so far stay until OnEnd calls Untie.
 */
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/link_line.h"
#include "game/fighters/generic/skill_parts.h"

namespace battle {

// maxRange both breaks the link and scales how stretched the line is drawn.
struct RedThreadInfo {
    RECORD(RedThreadInfo)
    FIELD(float, maxRange) = 0;
    FIELD(float, interval) = 0;  // from one pull to the next
};

// Ties the caster to the first enemy hit. Each pull moves more attack and defence from one to the other; all goes back
// when the skill ends.
class Ancient7005Skill : public SkillWith<DefaultRangerSkill, RedThreadInfo> {
public:
    using SkillWith::SkillWith;

    // The first frame whose prefabs include the thread is kept aside instead of queued, since
    // there is nothing to link before a hit. Activate queues it later.
    void AddEventFrame(const Ref<EventFrame>& ef) override {
        auto isThread = [](auto& prefab) { return bool(prefab->template Get<VfxAncient7005Controller>()); };
        if (!vfxEventFrame && ef->vfx && std::ranges::any_of(ef->vfx->vfxPrefabs, isThread)) vfxEventFrame = ef;
        else DefaultSkill::AddEventFrame(ef);
    }

    void OnProjectileHitTargetsForFirstTime(const Ref<Projectile>& projectile, const Characters& hitTargets) override {
        DefaultRangerSkill::OnProjectileHitTargetsForFirstTime(projectile, hitTargets);
        if (!hitTargets.empty()) Activate(hitTargets.front());
    }

protected:
    // PlayedVfx is valid only inside this hook, so the line is picked up here for later updates.
    void OnAfterVfxPlayed(const Ref<EventFrame>& ef, const Ref<GameObject>&) override {
        if (ef == vfxEventFrame) linkVfxObj = PlayedVfx();
    }

    void OnUpdate(float dt) override {
        DefaultRangerSkill::OnUpdate(dt);
        if (!target) return;
        // Testing target alone is enough for both ends, because Activate and Untie set and clear
        // the two knots together.
        const bool areAlive = IsValidTarget();
        if (!areAlive) EndEffect(target->sign);
        // Time counts from the hit, not from the cast: tied at 1.2 with a duration of 5, the link
        // ends once the clock passes 6.2.
        const bool isOver = Elapsed() > activeTime + skillData.GetExtraStat(Stat::duration);
        // Once broken it stays broken, so an enemy who steps back into range is not pulled again.
        isLinkBroken = isLinkBroken || !areAlive || isOver || !IsValidRange();
        if (isLinkBroken) EndEffect(linkVfxObj);
        else Pull(dt);
        caster->FollowHead();
        target->FollowHead();
    }

    void OnEnd() override { Untie(); }

private:
    using Stat = config::SkillExtraStatType;

    // One end of the thread.
    struct Knot {
        Ref<Character> character;
        Ref<Entity> entity;
        Ref<LentEffect> sign;
        // These initialisers read entity, so it must stay declared above them.
        Ref<AttackComponent> attack = entity->GetComponent<AttackComponent>();
        Ref<HealthComponent> health = entity->GetComponent<HealthComponent>();
        float attackBonus = 0, defBonus = 0;

        // As shares of his own values, in place of what he had.
        void SetBonus(float ofAttack, float ofDefence) {
            // Takes off exactly what this knot added before, then adds the new bonus, so changes
            // made by others survive. With an original attack of 100 and a current 130 that
            // includes 10 from the thread, a share of 0.2 gives 130 - 10 + 20 = 140.
            attack->SetCurAttackDamage(attack->CurAttackDamage() - attackBonus);
            health->SetCurDef(health->CurDef() - defBonus);
            attackBonus = ofAttack * attack->originalAttackDamage;
            defBonus = ofDefence * health->originalDef;
            attack->SetCurAttackDamage(attack->CurAttackDamage() + attackBonus);
            health->SetCurDef(health->CurDef() + defBonus);
        }
        Vector3 Torso() const {
            return character->TorsoPosition() + Vector3(Vector2(SeenAside(character->SceneObject())));
        }
        void FollowHead() const {
            if (sign && sign->IsShowing())
                sign->object->SetPosition(SkillUtils::GetPos(entity, StatusEffectLayer::Head));
        }
    };

    // An empty path leaves the fighter without a sign, yet the knot still carries his bonuses.
    Knot Tie(const Ref<Character>& fighter, EffectPathIndex sign) const {
        auto& path = HackToolsForEffector::Get()->GetEffectPath(sign);
        Knot knot{fighter, EntityOf(fighter), path.empty() ? nullptr : LentEffect::Of(*environment, path)};
        if (knot.sign) knot.sign->PutOn(fighter->SceneObject());
        knot.FollowHead();
        return knot;
    }

    void Activate(const Ref<Character>& enemy) {
        Untie();
        activeTime = Elapsed();
        if (vfxEventFrame) DefaultSkill::AddEventFrame(vfxEventFrame);
        caster = Tie(character, EffectPathIndex::AttackUpLoop);
        target = Tie(enemy, EffectPathIndex::AttackDownLoop);
    }

    // The bonuses must be returned before reset, which discards the record of how much was added.
    // Empty knots are skipped, so this may run before any hit and again at the end.
    void Untie() {
        EndEffect(linkVfxObj);
        for (auto* knot : {&caster, &target}) {
            if (!*knot) continue;
            (*knot)->SetBonus(0, 0);
            EndEffect((*knot)->sign);
            knot->reset();
        }
    }

    bool IsValidTarget() const { return caster->health->CurHealth() > 0 && target->health->CurHealth() > 0; }
    float Stretch() const { return Distance(character->Position(), target->character->Position()); }
    bool IsValidRange() const { return Stretch() <= info.maxRange; }

    // The countdown starts at zero, so the first pull comes with the first update after the tie.
    void Pull(float dt) {
        if ((interval -= dt) <= 0) {
            interval = info.interval;
            UpdateStats();
        }
        if (linkVfxObj && linkVfxObj->IsShowing()) UpdateLink();
    }

    void UpdateLink() const {
        auto line = linkVfxObj->object->GetBelow<VfxAncient7005Controller>();
        line->SetPath({caster->Torso(), target->Torso()});
        // A distance of 3 with a maxRange of 4 gives 0.75.
        line->SetRange(Stretch() / info.maxRange);
    }

    // SetBonus replaces the old share, so the total grows by one step with each pull. With an
    // attackBonus of 0.05, the third pull gives the caster 15% of his own original attack and
    // takes from the enemy 15% of the enemy's.
    void UpdateStats() {
        const auto stacks = float(++stackCount);
        const float ofAttack = skillData.GetExtraStat(Stat::attackBonus) * stacks;
        const float ofDefence = skillData.GetExtraStat(Stat::defBonus) * stacks;
        caster->SetBonus(ofAttack, ofDefence);
        target->SetBonus(-ofAttack, -ofDefence);
    }

    Ref<EventFrame> vfxEventFrame;
    Ref<LentEffect> linkVfxObj;
    std::optional<Knot> caster, target;
    int stackCount = 0;
    float interval = 0, activeTime = 0;
    bool isLinkBroken = false;
};

static const SkillClasses<Ancient7005Skill> classes;

}
