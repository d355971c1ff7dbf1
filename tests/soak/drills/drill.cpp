/*
 * Tries one skill or passive of one fighter against one foe, in a battle made for that trial.
 * Begin places the two, and TakePlaces waits until they stand idle before it starts to listen for
 * casts and hits. A trial method then presses the buttons that ButtonsFor finds; OnCast catches
 * the running skill in cast, and OnHit counts what reaches the foe. Most of the waiting and
 * interrupting goes by that cast, so it has to be set first. Several trials take a reading of the
 * state before and after, and fail where the two differ.
 */
#include "tests/soak/drills/drill.h"
#include "engine/scene/physics.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/skills/core/skill.h"
#include "game/battle/skills/data/skill_config.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/battle/skills/modifiers/debuffs.h"
#include "game/battle/status/character_events.h"
#include "game/battle/world/entity_world.h"
#include "game/config/hero_config.h"
#include "game/fighters/generic/melee_variants.h"
#include "game/fighters/generic/ramming_skills.h"
#include "game/fighters/templates/model_setup.h"
#include "game/records/character_data.h"
#include "game/records/items/skill_config_id.h"
#include "tests/runner/battle.h"
#include "tests/runner/game.h"
#include "tests/soak/drills/traces.h"

namespace soak {
namespace {

using namespace battle;
using namespace runner;

constexpr float middleOfTheRoad = 15;
constexpr double patience = 90;  // seconds, for the longest skill or buff
constexpr double passiveTime = 8;

bool Has(const SkillConfig& skill, EventType type) { return !skill.FindAllEventFrameConfigsOf(type).empty(); }

// The buttons that lead to a skill. Each but the last is let go as soon as it has cast something.
std::vector<ActionType> ButtonsFor(const EquippedSkills& equipped, const std::string& id) {
    using enum ActionType;
    // The actions for active skills lie two apart in the enum, so the third slot is CAST_SKILL1 +
    // 4.
    for (int order = 1; order <= equipped.GetActiveCount(); ++order)
        if (equipped.GetActive(order).skillId == id) return {ActionType(int(CAST_SKILL1) + 2 * (order - 1))};
    if (id.starts_with("0_0_")) return {CAST_SKILL_ANCIENT_1};
    for (int order = 1; order <= equipped.ComboCount(); ++order)
        if (equipped.GetCombo(order).skillId == id) return {ATTACK};
    for (int order = 1; order <= equipped.JumpAtkCount(); ++order)
        if (equipped.GetJumpAtk(order).skillId == id) return {JUMP, ATTACK};
    if (equipped.HasDash() && equipped.GetDash().skillId == id) return {DASH};
    if (equipped.HasDashAtk() && equipped.GetDashAtk().skillId == id) return {DASH, ATTACK};
    if (equipped.HasJump() && equipped.GetJump().skillId == id) return {JUMP};
    if (equipped.Has2ndJump() && equipped.Get2ndJump().skillId == id) return {JUMP, JUMP};
    // With no buttons, UseButtons casts the skill by its id.
    return {};
}

std::string Describe(const Trial& trial) {
    // The binding takes the fields of Trial by position, so a field added or moved there has to be
    // followed here.
    const auto& [fighter, skill, weaponPassive, facing, interrupted, stand, lot] = trial;
    return fmt::format("{}_{} casts {} to the {}, {:g} from his foe at a height of {:g}{}", fighter.groupId,
                       fighter.subId, skill ? skill->skillStatsId : weaponPassive,
                       facing == Direction::Left ? "left" : "right", stand.x, stand.y,
                       interrupted ? ", and is interrupted" : "");
}

// Serves for one trial only: cast, casts and firstHit are never set back.
class Drill : public RegionObject {
public:
    // A monster's foe is the first hero. That of a hero or a pet is the first monster; a pet's hero stands behind it.
    static Ref<Drill> Begin(const Trial& trial) {
        SetPlace(Describe(trial));
        static const ShippedFighter firstMonster = ShippedMonsters().front();
        const bool isMonster = trial.fighter.kind == ShippedFighter::Monster,
                   isPet = trial.fighter.kind == ShippedFighter::Pet;
        const std::string monsterId = (isMonster ? trial.fighter : firstMonster).MonsterIdNear(1);
        const Vector2 casterPlace{middleOfTheRoad, trial.stand.y};
        // The facing serves as a sign. With a stand.x of 2, the foe is at 17 for a facing of 1 and
        // at 13 for -1.
        const Vector2 foePlace{middleOfTheRoad + float(trial.facing) * trial.stand.x, 0};
        // A monster's foe is the hero himself, so he goes to the foe's place. For a pet facing 1
        // he stands at 14, one behind its 15.
        const float heroX = isMonster ? foePlace.x : casterPlace.x - (isPet ? float(trial.facing) : 0);

        auto battle = Battle::Begin({.terrain = "",
                                     .seed = options.seed + 1000 * trial.lot,  // near seeds begin alike
                                     .hero = HeroFor(trial),
                                     .heroX = heroX,
                                     .monsters = {monsterId},
                                     .repeatable = true});
        // The pet has to be picked before Spawn adds the monster, which could then be the last in
        // the list.
        Ref<Entity> own = isPet ? battle->Fighters().back() : battle->hero;
        if (isPet) ModelOf(own)->SetPosition(casterPlace);
        auto monster = battle->Spawn(monsterId, isMonster ? casterPlace : foePlace);
        auto drill = Make<Drill>(trial, battle);
        drill->TakePlaces(isMonster ? monster : own, isMonster ? own : monster);
        return drill;
    }

    Drill(const Trial& trial, Ref<Battle> battle) : trial(trial), battle(std::move(battle)) {}

    // Tells whether the skill has hit the foe. Unless it may rightly leave something behind, all
    // must also return to the reading taken before the cast.
    bool CastActive() {
        const Reading before = Read();
        Cast();
        if (trial.interrupted) Interrupt(trial.skill->skillStatsId);
        WaitForItsEnd();
        if (trial.fighter.kind == ShippedFighter::Monster) DemandThatItsBlowWasSeenComing();
        const bool hasHit = hits > 0;
        if (MayLeaveSomething()) Pass(2);
        else WaitUntilAllIsAs(before);
        // Hits are looked at again, as some may land only after the skill has ended.
        return hasHit || hits > 0;
    }

    // Tells whether the skill gets a hit in although its caster takes a heavy blow every 0.1
    // seconds. No blow falls while his collider is off, and the loop ends with the first hit or
    // with the skill.
    bool StrikesUnderBlows() {
        constexpr double betweenBlows = 0.1;
        Cast();
        while (hits == 0 && !cast->HasEnded()) {
            if (CanBeHit()) SufferHeavyBlow();
            Pass(betweenBlows);
        }
        return hits > 0;
    }

    // Kills a monster in the middle of its skill, cursed and frozen, and demands that the next one
    // on the same pooled model reads as the first did before. Bosses are left out.
    void FallForTheNext() {
        constexpr float longer = 60;
        if (caster->Tag() == BattleUtils::BOSS_TAG) return;
        Reading before;
        ReadFighter(caster, "its", before);
        // A minute outlasts the short time until the kill, so the curse and the ice are still on
        // the monster when it dies.
        CharacterOf(caster)->AddModifier(Make<CurseModifier>(CursedBuff{{longer}, 0.5f, 0.5f}, caster));
        Cast();
        // A skill that kills its own caster is left to do so; with others the kill comes at a
        // moment drawn from the seed.
        if (IsSuicide()) WaitForItsEnd();
        else WaitForMoment(trial.skill->skillStatsId);
        if (IsCasterThere()) CharacterOf(caster)->AddModifier(Make<FreezeModifier>(FreezeBuff{{longer}}, caster));
        Pass(0.1);
        if (IsCasterThere()) caster->GetComponent<HealthComponent>()->ChangeToDeath(DeathReason::InstantKill);
        // The model has to be inactive before the next spawn, or that one couldn't take it over.
        if (!WaitUntil([&] { return !model->Active(); }, patience)) Fail("it never goes");

        auto next = battle->Spawn(trial.fighter.MonsterIdNear(1), {middleOfTheRoad, trial.stand.y});
        // On another model the comparison below would say nothing about what the first one left
        // behind.
        if (ModelOf(next) != model) Fail("its model doesn't go back to the pool");
        caster = next;
        // The same treatment as the first got in TakePlaces, so that the two readings can be
        // compared.
        Battle::SetMind(next, false);
        Battle::MakeUndying(next);
        if (!WaitUntil([&] { return Battle::StateOf(next) == "Idle"; }, 10)) Fail("the next never stands ready");
        Pass(1);
        Reading after;
        ReadFighter(next, "its", after);
        if (after != before) Fail("the next isn't as it was" + Differences(before, after));
    }

    // Breaks off the form while a skill cast in it is under way, then takes the form again. The
    // second reading has to equal the first, so neither the skill, the curse nor the ice may leave
    // a trace.
    void LeaveFormMeanwhile() {
        constexpr float longer = 60;
        const std::string formSkill = config::arcaneFormSkillId;
        auto character = CharacterOf(caster);
        // Calls TakeForm and UseButtons separately instead of Cast, because the reading belongs
        // between them.
        TakeForm();
        Reading before;
        ReadFighter(caster, "its", before);
        auto curse = Make<CurseModifier>(CursedBuff{{longer}, 0.5f, 0.5f}, caster);
        auto ice = Make<FreezeModifier>(FreezeBuff{{longer}}, caster);
        character->AddModifier(curse);
        UseButtons();
        WaitForMoment(trial.skill->skillStatsId);
        // The facing picks the case: to the right the ice comes before the form is broken off, to
        // the left the form goes without it.
        if (trial.facing == Direction::Right) character->AddModifier(ice);  // which ends the skill first
        character->InterruptSkill(formSkill);
        Pass(1);
        character->RemoveModifier(ice);
        character->RemoveModifier(curse);
        Pass(1);

        // The form has to be cast a second time right away, so it gets the requirement found under
        // "none".
        character->AddSkillCastingRequirement(formSkill, character->GetSkillCastingRequirement("none"));
        TakeForm();
        Reading after;
        ReadFighter(caster, "its", after);
        if (after != before) Fail("the form isn't as it was" + Differences(before, after));
    }

    // Compares nothing; it gives a passive occasions to act. Both minds are on for 4 seconds, then
    // the caster drops to 15% of his health for 2 more, and after a possible interruption 2
    // remain.
    void BearPassive() {
        if (trial.skill && !CharacterOf(caster)->IsSkillOngoing(trial.skill->skillStatsId)) Cast();
        for (auto& fighter : {caster, foe}) Battle::SetMind(fighter, true);
        Pass(passiveTime / 2);
        if (IsCasterThere()) Wound(0.15f);
        Pass(passiveTime / 4);
        if (trial.interrupted && IsCasterThere())
            for (auto& id : CharacterOf(caster)->OngoingSkills()) Interrupt(id);
        Pass(passiveTime / 4);
    }

private:
    static Ref<player_data::MainCharacterData> HeroFor(const Trial& trial) {
        static const ShippedFighter firstHero = ShippedHeroes().front();
        const bool isCaster = trial.fighter.kind == ShippedFighter::Hero;
        const ShippedFighter& hero = isCaster ? trial.fighter : firstHero;
        const int tried = isCaster && trial.skill ? items::SkillConfigId(trial.skill->skillStatsId).skillId : 0;
        std::vector<int> equipped;
        // The first number is equipped until the tried one turns up. With 3, 5 and 8 to choose
        // from, trying 5 gives {3}, then {5}; trying 0 stays with {3}.
        for (int number : hero.EquippableSkills())
            if (hero.subId == 1 && (number == tried || equipped.empty())) equipped = {number};
        // A form is reached by the first skill button, so the form skill has to be the one
        // equipped.
        if (hero.subId != 1) equipped = {config::arcaneFormSkill};
        auto record = Battle::NewHero(hero.groupId, hero.levels.back(), equipped);
        if (trial.skill && trial.skill->skillStatsId.starts_with("0_0_")) GiveAncient(*record, tried);
        if (!trial.weaponPassive.empty()) GiveWeaponWithPassive(*record, trial.weaponPassive);
        if (trial.fighter.kind == ShippedFighter::Pet) GivePetToTakeAlong(*record, trial.fighter);
        return record;
    }

    void TakePlaces(const Ref<Entity>& who, const Ref<Entity>& against) {
        caster = who;
        foe = against;
        casterId = caster->UniqueId;
        model = ModelOf(caster);
        // Readings cover just these fighters; a larger number later on means that something was
        // summoned.
        present = battle->Fighters();
        for (auto& fighter : present) {
            // Without a mind they do only what the trial makes them do, and undying they outlast
            // its hits.
            Battle::SetMind(fighter, false);
            Battle::MakeUndying(fighter);
        }
        auto haveArrived = [&] { return Battle::StateOf(caster) == "Idle" && Battle::StateOf(foe) == "Idle"; };
        if (!WaitUntil(haveArrived, 10)) Fail("they never stand ready");
        Face(caster, trial.facing);
        EndOtherHarmfulPassives();
        Pass(1);
        // Listening starts only now, so nothing cast or hit during the arrival is counted. A
        // passive that began earlier therefore leaves cast null.
        DungeonService::Observer()->ListenOnCastSkillObject({this, &Drill::OnCast});
        battle->world->systemManager->GetSystem<DamageCalculationSystem>()->ListenOnEntityTakeHpChange(
            {this, &Drill::OnHit});
    }

    // Their hits would count as those of the skill on trial, and never let things come to rest.
    void EndOtherHarmfulPassives() {
        if (trial.fighter.kind != ShippedFighter::Monster) return;
        for (auto& passive : trial.fighter.passiveSkills)
            if (passive != trial.skill && Has(*passive, EventType::Damage))
                CharacterOf(caster)->InterruptSkill(passive->skillStatsId);
    }

    void OnCast(int entityId, std::string skillId, Ref<Skill> skill) {
        if (entityId != caster->Id) return;
        ++casts;
        // Keeps the first cast of the skill on trial; later ones only raise the count.
        if (!cast && trial.skill && skillId == trial.skill->skillStatsId) cast = skill;
    }

    void OnHit(Ref<DamageInfo> hit) {
        if (!cast || hit->caster != caster || hit->target != foe || hit->IsHealer) return;
        // A first hit that lands after the skill has ended leaves firstHit empty, and the check of
        // the wind-up is then skipped.
        if (hits++ == 0 && !cast->HasEnded()) firstHit = cast->Elapsed();
    }

    // The outline of who winds up, and the turns of a pack, go by what the skill says.
    void DemandThatItsBlowWasSeenComing() const {
        constexpr float aBlink = 0.15f;
        const float windUp = trial.skill->WindUp();
        // With a first hit at 1 second, a wind-up of 1.1 passes, while 1.2 or 0 fails.
        if (!firstHit || (windUp > 0 && windUp < *firstHit + aBlink)) return;
        Fail(fmt::format("it hits after {:.2f} seconds, but winds up for {:.2f}: its landingFrame tells when",
                         *firstHit, windUp));
    }

    void TakeForm() {
        battle->Press(ActionType::CAST_SKILL1, caster);
        // Compares with the model noted in TakePlaces, so he has to be out of the form when this
        // is called; otherwise the wait would end at once.
        if (!WaitUntil([&] { return ModelOf(caster) != model; }, 5)) Fail("he doesn't take the form");
        battle->Release(ActionType::CAST_SKILL1, caster);
        Pass(0.6);
        hits = 0;
    }

    void Cast() {
        if (trial.fighter.IsForm()) TakeForm();
        UseButtons();
    }

    void UseButtons() {
        const std::string& id = trial.skill->skillStatsId;
        auto buttons = ButtonsFor(*caster->GetComponent<SkillComponent>()->equippedSkills, id);
        // A passive may have been cast already since the listening began, and isn't cast twice.
        if (buttons.empty() && !cast) CharacterOf(caster)->CastSkill(id);  // passives
        for (std::size_t i = 0; i < buttons.size(); ++i) {
            bool isLast = i + 1 == buttons.size();
            battle->Press(buttons[i], caster);
            // An earlier button waits for any cast of his, the last one for the skill on trial.
            // Running out of the 5 seconds isn't judged here but after the loop.
            WaitUntil([&, before = casts] { return isLast ? bool(cast) : casts > before; }, 5);
            if (trial.fighter.IsForm() && !trial.interrupted) Pass(0.5);  // the ray lasts while it is held
            battle->Release(buttons[i], caster);
            if (!isLast) Pass(0.2);
        }
        // The callers use cast without asking again whether it is there.
        if (!cast) Fail("the buttons don't cast it; his state is " + Battle::StateOf(caster));
    }

    // One that the seed chooses.
    void WaitForMoment(const std::string& skillId) {
        // The same seed, facing and skill give the same moment again, so a failed trial can be
        // repeated.
        Random dice(options.seed + int(trial.facing) + items::SkillConfigId(skillId).skillId);
        float busy = cast->ChannelingDuration() > 0 ? cast->ChannelingDuration() : cast->Duration();
        // Long skills count as 10 seconds: one of 20 is stopped between 1 and 9 seconds, one of 2
        // between 0.2 and 1.8.
        float moment = std::min(busy, 10.0f) * dice.Range(0.1f, 0.9f);
        // Also stops when the skill or its caster is gone, as the moment might then never come.
        WaitUntil([&] { return cast->Elapsed() >= moment || cast->HasEnded() || !IsCasterThere(); }, patience);
    }

    // The way a control effect does it.
    void Interrupt(const std::string& skillId) {
        if (cast) WaitForMoment(skillId);
        // He may have died during the wait, and then there is nothing left to interrupt.
        if (!IsCasterThere()) return;
        auto character = CharacterOf(caster);
        if (character->ShowChannelingSkillId() == skillId) character->InterruptChannelingSkill();
        else character->InterruptSkill(skillId);
    }

    void Wound(float share) {
        auto health = caster->GetComponent<HealthComponent>();
        health->SetCurHealth(health->MaxHealth() * share);
    }

    void SufferHeavyBlow() const {
        auto blow = Make<DamageInfo>(DamageSource::BasicAttack, DamageType::Physical, foe, caster, 1.0f);
        blow->Add(DefaultKnockBackInfo{
            .dashInfo = {.distance = 0.4f, .duration = 0.2f}, .knockbackLevel = 2, .shouldInterruptTargetSkill = true});
        // The blow goes straight to the health component, so his immunity at this moment is
        // written into it here.
        blow->isCcImmune = CharacterOf(caster)->HasModifier(ModifierType::CcImmune);
        caster->GetComponent<HealthComponent>()->ReceiveDamage(blow);
    }

    // Asks the model he has now, not the one noted at the start, so it holds in a form too.
    bool CanBeHit() const { return ModelOf(caster)->Get<engine::Collider>()->Enabled(); }

    // Health alone wouldn't do: the id noted at the start shows whether the entity is still the
    // same fighter.
    bool IsCasterThere() const { return caster->UniqueId == casterId && Battle::HealthOf(caster) > 0; }

    void WaitForItsEnd() {
        const auto isOver = [&] {
            // Asked at every look, not just at the end, so a collider that stays off too long is
            // noticed during the skill.
            if (trial.fighter.kind == ShippedFighter::Hero && !trial.interrupted) DemandThatWhoIsFreeCanBeHit();
            return cast->HasEnded() || !IsCasterThere();
        };
        if (!WaitUntil(isOver, patience)) Fail("it never ends");
    }

    // Else he would take the skill's protection along, and a dash out of it would lose its own.
    void DemandThatWhoIsFreeCanBeHit() const {
        if (CharacterOf(caster)->IsChanneling() || CanBeHit()) return;
        Fail("he is free again, but nothing can hit him");
    }

    bool IsSuicide() const {
        return Has(*trial.skill, EventType::Suicide) || engine::Cast<SuicideMeleeSkill>(cast) ||
               engine::Cast<FatalSkill>(cast);
    }

    // Tells whether a comparison with the earlier reading would be pointless: the caster is gone,
    // has another model or has summoned someone. It isn't a mere question, for it fails if he died
    // of a skill that isn't meant to kill him.
    bool MayLeaveSomething() const {
        if (!IsCasterThere() && !IsSuicide()) Fail("he has died of it");
        if (!IsCasterThere() || ModelOf(caster) != model) return true;
        return Has(*trial.skill, EventType::SpawnMonster) && battle->Fighters().size() > present.size();
    }

    Reading Read() const {
        Reading reading;
        for (auto& fighter : present) {
            // The label becomes part of the names in the reading, so that values of different
            // fighters stay apart.
            const char* whose = fighter == caster ? "his" : fighter == foe ? "his foe's" : "his hero's";
            ReadFighter(fighter, whose, reading);
        }
        ReadWorld(*battle->world, reading);
        return reading;
    }

    // And has stayed so for a second: something may still be on its way.
    void WaitUntilAllIsAs(const Reading& before) {
        constexpr double interval = 0.5;
        int calm = 0;
        // Three equal readings in a row, half a second apart, span that second. One that differs
        // sets the count back to 0, and so the earliest success comes after 1.5 seconds.
        for (double waited = 0; waited < patience && calm < 3; waited += interval) {
            Pass(interval);
            // Asked in each round, since the caster may die or a summoned monster appear only
            // after the skill.
            if (MayLeaveSomething()) return;
            calm = Read() == before ? calm + 1 : 0;
        }
        if (calm == 3) return;
        Fail("not all is as it was" + Differences(before, Read()));
    }

    static std::string Differences(const Reading& before, const Reading& after) {
        std::string faults;
        for (auto& [name, now] : after)
            if (now != before.at(name))
                faults += fmt::format("\n    {}: \"{}\", before \"{}\"", name, now, before.at(name));
        return faults;
    }

    const Trial trial;
    const Ref<Battle> battle;
    Ref<Entity> caster, foe;
    std::vector<Ref<Entity>> present;
    std::int64_t casterId = 0;
    Ref<GameObject> model;
    Ref<Skill> cast;
    int casts = 0, hits = 0;
    std::optional<float> firstHit;  // in seconds from the cast
};

}

// The temporary Ref keeps the drill alive until its method returns, and each call begins a battle
// of its own.
bool CastActive(const Trial& trial) { return Drill::Begin(trial)->CastActive(); }
bool StrikesUnderBlows(const Trial& trial) { return Drill::Begin(trial)->StrikesUnderBlows(); }
void FallForTheNext(const Trial& trial) { Drill::Begin(trial)->FallForTheNext(); }
void LeaveFormMeanwhile(const Trial& trial) { Drill::Begin(trial)->LeaveFormMeanwhile(); }
void BearPassive(const Trial& trial) { Drill::Begin(trial)->BearPassive(); }

}
