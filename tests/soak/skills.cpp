// Every shipped fighter casts each of his skills by the buttons, at a foe who only stands there.
#include "engine/render/model.h"
#include "engine/scene/physics.h"
#include "game/battle/battle_utils.h"
#include "game/battle/damage/damage_info.h"
#include "game/battle/damage/damage_system.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/effects/effect_pool.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/status/character_events.h"
#include "game/battle/templates/model_setup.h"
#include "game/battle/world/entity_world.h"
#include "game/dungeon/dungeon_service.h"
#include "game/records/character_data.h"
#include "game/records/items/skill_config_id.h"
#include "game/skills/core/skill.h"
#include "game/skills/data/skill_config.h"
#include "game/skills/fighter/skill_component.h"
#include "game/skills/generic/melee_variants.h"
#include "game/skills/generic/ramming_skills.h"
#include "tests/runner/battle.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/roster.h"
#include "tests/soak/soak.h"

namespace soak {
namespace {

using namespace battle;
using namespace runner;
using dungeon::DungeonService;
using skills::EventType;
using skills::SkillComponent;
using skills::SkillConfig;

constexpr float middleOfTheRoad = 15;
constexpr float distancesTried[] = {1.5f, 3, 4.5f, 6, 8, 0.5f, 10, 12, -1.5f, -3};
constexpr float heightsOfFlight[] = {1, 0.3f, 3};
constexpr double patience = 90;  // seconds, for the longest skill or buff
constexpr double passiveTime = 8;

struct Figures {
    int fighters = 0, skills = 0, damaging = 0, casts = 0;
};

// ---- What a skill must leave as it found it

using Reading = std::map<std::string, std::string>;

const Ref<GameObject>& ModelOf(const Ref<Entity>& fighter) {
    return fighter->GetComponent<CharacterMediatorComponent>()->GetGameObject();
}

Ref<skills::Character> CharacterOf(const Ref<Entity>& fighter) {
    return fighter->GetComponent<SkillComponent>()->character;
}

std::string Numbers(std::initializer_list<float> values) {
    std::string text;
    for (float value : values) text += fmt::format("{:.5g} ", std::round(value * 1000) / 1000 + 0.0f);
    return text;
}

void ReadStats(const Ref<Entity>& fighter, const std::string& whose, Reading& reading) {
    auto& health = *fighter->GetComponent<HealthComponent>();
    auto& attack = *fighter->GetComponent<AttackComponent>();
    auto& movement = *fighter->GetComponent<MovementComponent>();
    reading[whose + " defences"] =
        Numbers({health.MaxHealth(), health.CurDef(), health.UncappedMagicResist(), health.CurDamageReduction(),
                 health.CurMagicDamageBarrier(), health.DodgeChance(), float(health.IsBeatable())});
    reading[whose + " attack"] =
        Numbers({attack.CurAttackDamage(), attack.CurSkillDamage(), attack.CurHpPerHit(), attack.UncappedCritChance(),
                 attack.CurCritDamageMul(), attack.UncappedSkillCritChance(), attack.CurSkillCritDamageMul()});
    reading[whose + " speed, gravity and controls"] = Numbers(
        {movement.RunSpeed(), float(movement.isApplyGravity || !movement.clapmPositionToGround), float(movement.enable),
         float(movement.movable), float(movement.minimumAccessLevel <= AccessLevel::UserAccess)});
    reading[whose + " state"] = Battle::StateOf(fighter);
    reading[whose + " modifiers"] = Numbers({float(CharacterOf(fighter)->GetListModifiers().size())});
    reading[whose + " skills"] = fmt::format("{}", fmt::join(CharacterOf(fighter)->OngoingSkills(), " "));
}

void ReadBody(const Ref<Entity>& fighter, const std::string& whose, Reading& reading) {
    auto& model = ModelOf(fighter);
    auto& box = *model->Get<BoxCollider>();
    reading[whose + " collider"] =
        Numbers({float(box.Enabled()), float(model->layer), box.center.x, box.center.y, box.size.x, box.size.y});
    reading[whose + " tilt and size"] = Numbers({model->Up().y, model->LocalScale().y});
    reading[whose + " animation speed"] = Numbers({CharacterOf(fighter)->GetAnimationSpeed()});
    std::string& looks = reading[whose + " visible surfaces"];
    for (auto& surface : model->AllBelow<Surface>()) {
        auto& material = surface->SharedMaterial();
        if (surface->Enabled()) looks += surface->gameObject->name + ":" + (material ? material->name : "") + " ";
    }
}

void ReadWorld(const EntityWorld& world, Reading& reading) {
    reading["the time scale"] = Numbers({Time::scale});
    reading["the shots"] = Numbers({float(world.groupManager->GetEntities(BattleUtils::PROJECTILE).Count())});
    std::multiset<std::string> lent;
    auto pool = DungeonService::GetEntry<EffectPool>(dungeon::DungeonBlackBoardName::VFX_POOL);
    for (auto& item : pool->ShowAllGameObjectItems())
        if (item->IsActive()) lent.insert(item->gameObject->name);
    reading["the effects out of their pool"] = fmt::format("{}", fmt::join(lent, " "));
}

// ---- What a skill's data promises

bool DealsDamage(const SkillConfig& skill) {
    return std::ranges::any_of(skill.FindAllEventFrameConfigsOf(EventType::Damage), [](auto& frame) {
        auto& action = *frame->actionFrameConfig;
        return !action.isWindbox && action.damageMultiplier > 0 && action.hitboxConfig->hitEnemy;
    });
}

bool Has(const SkillConfig& skill, EventType type) { return !skill.FindAllEventFrameConfigsOf(type).empty(); }

// The buttons that lead to a skill. Each but the last is let go as soon as it has cast something.
std::vector<ActionType> ButtonsFor(const skills::EquippedSkills& equipped, const std::string& id) {
    using enum ActionType;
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
    return {};
}

// ---- One cast, in a battle of its own

struct Trial {
    const ShippedFighter& fighter;
    Ref<SkillConfig> skill;     // none for a weapon's passive
    std::string weaponPassive;  // or this
    Direction facing = Direction::Left;
    bool interrupted = false;
    Vector2 stand{distancesTried[0], fighter.flies ? heightsOfFlight[0] : 0};  // from his foe, and above the road

    std::string Describe() const {
        return fmt::format("{}_{} casts {} to the {}, {:g} from his foe at a height of {:g}{}", fighter.groupId,
                           fighter.subId, skill ? skill->skillStatsId : weaponPassive,
                           facing == Direction::Left ? "left" : "right", stand.x, stand.y,
                           interrupted ? ", and is interrupted" : "");
    }
};

class Drill : public RegionObject {
public:
    // True when the skill has hit the foe.
    static bool CastActive(const Trial& trial) {
        auto drill = Begin(trial);
        const Reading before = drill->Read();
        drill->Cast();
        if (trial.interrupted) drill->Interrupt(trial.skill->skillStatsId);
        drill->WaitForItsEnd();
        bool hasHit = drill->hits > 0;
        if (drill->MayLeaveSomething()) Pass(2);
        else drill->WaitUntilAllIsAs(before);
        return hasHit || drill->hits > 0;
    }

    // A passive answers to blows and wounds, so the two fight.
    static void BearPassive(const Trial& trial) {
        auto drill = Begin(trial);
        if (trial.skill && !CharacterOf(drill->caster)->IsSkillOngoing(trial.skill->skillStatsId)) drill->Cast();
        for (auto& fighter : {drill->caster, drill->foe}) Battle::SetMind(fighter, true);
        Pass(passiveTime / 2);
        if (drill->IsCasterThere()) drill->Wound(0.15f);
        Pass(passiveTime / 4);
        if (trial.interrupted && drill->IsCasterThere())
            for (auto& id : CharacterOf(drill->caster)->OngoingSkills()) drill->Interrupt(id);
        Pass(passiveTime / 4);
    }

    Drill(const Trial& trial, Ref<Battle> battle) : trial(trial), battle(std::move(battle)) {}

private:
    static Ref<player_data::MainCharacterData> HeroFor(const Trial& trial) {
        static const ShippedFighter firstHero = ShippedHeroes().front();
        const bool isCaster = trial.fighter.kind == ShippedFighter::Hero;
        const ShippedFighter& hero = isCaster ? trial.fighter : firstHero;
        const int tried = isCaster && trial.skill ? items::SkillConfigId(trial.skill->skillStatsId).skillId : 0;
        std::vector<int> equipped;
        for (int number : hero.EquippableSkills())
            if (hero.subId == 1 && (number == tried || equipped.empty())) equipped = {number};
        if (hero.subId != 1) equipped = {arcaneFormSkill};
        auto record = Battle::NewHero(hero.groupId, hero.levels.back(), equipped);
        if (trial.skill && trial.skill->skillStatsId.starts_with("0_0_")) GiveAncient(*record, tried);
        if (!trial.weaponPassive.empty()) GiveWeaponWithPassive(*record, trial.weaponPassive);
        if (trial.fighter.kind == ShippedFighter::Pet) GivePetToTakeAlong(*record, trial.fighter);
        return record;
    }

    // A monster's foe is the first hero. That of a hero or a pet is the first monster; a pet's hero stands behind it.
    static Ref<Drill> Begin(const Trial& trial) {
        SetPlace(trial.Describe());
        static const ShippedFighter firstMonster = ShippedMonsters().front();
        const bool isMonster = trial.fighter.kind == ShippedFighter::Monster,
                   isPet = trial.fighter.kind == ShippedFighter::Pet;
        const std::string monsterId = (isMonster ? trial.fighter : firstMonster).MonsterIdNear(1);
        const Vector2 casterPlace{middleOfTheRoad, trial.stand.y};
        const Vector2 foePlace{middleOfTheRoad + float(trial.facing) * trial.stand.x, 0};
        const float heroX = isMonster ? foePlace.x : casterPlace.x - (isPet ? float(trial.facing) : 0);

        auto battle = Battle::Begin({.terrain = "",
                                     .seed = options.seed,
                                     .hero = HeroFor(trial),
                                     .heroX = heroX,
                                     .monsters = {monsterId},
                                     .repeatable = true});
        Ref<Entity> own = isPet ? battle->Fighters().back() : battle->hero;
        if (isPet) ModelOf(own)->SetPosition(casterPlace);
        auto monster = battle->Spawn(monsterId, isMonster ? casterPlace : foePlace);
        auto drill = Make<Drill>(trial, battle);
        drill->TakePlaces(isMonster ? monster : own, isMonster ? own : monster);
        return drill;
    }

    void TakePlaces(const Ref<Entity>& who, const Ref<Entity>& against) {
        caster = who;
        foe = against;
        casterId = caster->UniqueId;
        model = ModelOf(caster);
        present = battle->Fighters();
        for (auto& fighter : present) {
            Battle::SetMind(fighter, false);
            Battle::MakeUndying(fighter);
        }
        auto haveArrived = [&] { return Battle::StateOf(caster) == "Idle" && Battle::StateOf(foe) == "Idle"; };
        if (!WaitUntil(haveArrived, 10)) Fail("they never stand ready");
        Face(caster, trial.facing);
        EndOtherHarmfulPassives();
        Pass(1);
        DungeonService::Observer()->ListenOnCastSkillObject({this, &Drill::OnCast});
        battle->world->systemManager->GetSystem<DamageCalculationSystem>()->ListenOnEnityTakeHpChange(
            {this, &Drill::OnHit});
    }

    // Their hits would count as those of the skill on trial, and never let things come to rest.
    void EndOtherHarmfulPassives() {
        if (trial.fighter.kind != ShippedFighter::Monster) return;
        for (auto& passive : trial.fighter.passiveSkills)
            if (passive != trial.skill && Has(*passive, EventType::Damage))
                CharacterOf(caster)->InterruptSkill(passive->skillStatsId);
    }

    void OnCast(int entityId, std::string skillId, Ref<skills::Skill> skill) {
        if (entityId != caster->Id) return;
        ++casts;
        if (!cast && trial.skill && skillId == trial.skill->skillStatsId) cast = skill;
    }

    void OnHit(Ref<DamageInfo> hit) { hits += cast && hit->caster == caster && hit->target == foe && !hit->IsHealer; }

    void TakeForm() {
        battle->Press(ActionType::CAST_SKILL1, caster);
        if (!WaitUntil([&] { return ModelOf(caster) != model; }, 5)) Fail("he doesn't take the form");
        battle->Release(ActionType::CAST_SKILL1, caster);
        Pass(0.6);
        hits = 0;
    }

    void Cast() {
        const std::string& id = trial.skill->skillStatsId;
        auto buttons = ButtonsFor(*caster->GetComponent<SkillComponent>()->equippedSkills, id);
        if (trial.fighter.IsForm()) TakeForm();
        if (buttons.empty() && !cast) CharacterOf(caster)->CastSkill(id);  // passives
        for (std::size_t i = 0; i < buttons.size(); ++i) {
            bool isLast = i + 1 == buttons.size();
            battle->Press(buttons[i], caster);
            WaitUntil([&, before = casts] { return isLast ? bool(cast) : casts > before; }, 5);
            if (trial.fighter.IsForm() && !trial.interrupted) Pass(0.5);  // the ray lasts while it is held
            battle->Release(buttons[i], caster);
            if (!isLast) Pass(0.2);
        }
        if (!cast) Fail("the buttons don't cast it; his state is " + Battle::StateOf(caster));
    }

    // At a moment that the seed chooses, the way a control effect does it.
    void Interrupt(const std::string& skillId) {
        if (cast) {
            Random dice(options.seed + int(trial.facing) + items::SkillConfigId(skillId).skillId);
            float busy = cast->ChannelingDuration() > 0 ? cast->ChannelingDuration() : cast->Duration();
            float moment = std::min(busy, 10.0f) * dice.Range(0.1f, 0.9f);
            WaitUntil([&] { return cast->Elapsed() >= moment || cast->HasEnded() || !IsCasterThere(); }, patience);
        }
        if (!IsCasterThere()) return;
        auto character = CharacterOf(caster);
        if (character->ShowChannelingSkillId() == skillId) character->InterruptChannelingSkill();
        else character->InterruptSkill(skillId);
    }

    void Wound(float share) {
        auto health = caster->GetComponent<HealthComponent>();
        health->SetCurHealth(health->MaxHealth() * share);
    }

    bool IsCasterThere() const { return caster->UniqueId == casterId && Battle::HealthOf(caster) > 0; }

    void WaitForItsEnd() {
        if (!WaitUntil([&] { return cast->HasEnded() || !IsCasterThere(); }, patience)) Fail("it never ends");
    }

    bool IsSuicide() const {
        return Has(*trial.skill, EventType::Suicide) || engine::Cast<skills::SuicideMeleeSkill>(cast) ||
               engine::Cast<skills::FatalSkill>(cast);
    }

    bool MayLeaveSomething() const {
        if (!IsCasterThere() && !IsSuicide()) Fail("he has died of it");
        if (!IsCasterThere() || ModelOf(caster) != model) return true;
        return Has(*trial.skill, EventType::SpawnMonster) && battle->Fighters().size() > present.size();
    }

    Reading Read() const {
        Reading reading;
        for (auto& fighter : present) {
            const char* whose = fighter == caster ? "his" : fighter == foe ? "his foe's" : "his hero's";
            ReadStats(fighter, whose, reading);
            ReadBody(fighter, whose, reading);
        }
        ReadWorld(*battle->world, reading);
        return reading;
    }

    // And has stayed so for a second: something may still be on its way.
    void WaitUntilAllIsAs(const Reading& before) {
        constexpr double interval = 0.5;
        int calm = 0;
        for (double waited = 0; waited < patience && calm < 3; waited += interval) {
            Pass(interval);
            if (MayLeaveSomething()) return;
            calm = Read() == before ? calm + 1 : 0;
        }
        if (calm == 3) return;
        std::string faults;
        for (auto& [name, now] : Read())
            if (now != before.at(name))
                faults += fmt::format("\n    {}: \"{}\", before \"{}\"", name, now, before.at(name));
        Fail("not all is as it was" + faults);
    }

    const Trial trial;
    const Ref<Battle> battle;
    Ref<Entity> caster, foe;
    std::vector<Ref<Entity>> present;
    std::int64_t casterId = 0;
    Ref<GameObject> model;
    Ref<skills::Skill> cast;
    int casts = 0, hits = 0;
};

// ---- All of them

class Examination {
public:
    Examination(bool isBrief, Figures& figures) : isBrief(isBrief), figures(figures) {}

    void Examine(const ShippedFighter& fighter) {
        ++figures.fighters;
        for (auto& skill : fighter.activeSkills)
            if (!fighter.IsForm() || !skill->skillStatsId.ends_with("_1"))  // no state of a form casts its combo
                ExamineActive({fighter, skill});
        for (auto& skill : fighter.passiveSkills) ExaminePassive({fighter, skill});
        for (auto& name : fighter.weaponPassives) ExaminePassive({fighter, {}, name});
    }

    void ExamineAncients(const ShippedFighter& hero) {
        for (auto& skill : ShippedAncientSkills()) ExamineActive({hero, skill});
    }

private:
    // Facing both ways, to its end and interrupted; a brief run takes one of the four.
    std::vector<Trial> WaysToCast(Trial trial) {
        std::vector<Trial> ways;
        for (bool interrupted : {false, true})
            for (Direction facing : {Direction::Left, Direction::Right}) {
                trial.interrupted = interrupted;
                trial.facing = facing;
                ways.push_back(trial);
            }
        std::size_t turn = (unsigned(options.seed) + unsigned(figures.skills++)) % ways.size();
        return isBrief ? std::vector{ways[turn]} : ways;
    }

    void ExamineActive(const Trial& subject) {
        const bool mustHit = DealsDamage(*subject.skill);
        figures.damaging += mustHit;
        std::optional<Vector2> reach;
        for (Trial& trial : WaysToCast(subject)) {
            if (mustHit && !trial.interrupted && !reach) {
                reach = FindReach(trial);
                continue;
            }
            trial.stand = reach.value_or(trial.stand);
            if (!Hits(trial) && mustHit && !trial.interrupted) Fail("it misses, but hits when he faces the other way");
        }
    }

    Vector2 FindReach(Trial trial) {
        for (float height : heightsOfFlight) {
            for (float distance : distancesTried) {
                trial.stand = {distance, trial.fighter.flies ? height : 0};
                if (Hits(trial)) return trial.stand;
            }
            if (!trial.fighter.flies) break;
        }
        Fail("it hits at no distance");
    }

    bool Hits(const Trial& trial) {
        ++figures.casts;
        return Drill::CastActive(trial);
    }

    void ExaminePassive(const Trial& subject) {
        for (const Trial& trial : WaysToCast(subject)) {
            ++figures.casts;
            Drill::BearPassive(trial);
        }
    }

    const bool isBrief;
    Figures& figures;
};

void DemandUseOfClasses() {
    std::set<std::string> used{"LastStandSkill"};  // left to the trigger that does the same
    for (auto& path : Assets::Folder("Skills")) {
        auto holder = Assets::Load<GameObject>(path);
        for (auto& skills : {ActiveSkillsOn(holder), PassiveSkillsOn(holder)})
            for (auto& skill : skills) used.insert(skill->skillClassName);
    }
    for (auto& name : skills::SkillClass::Names())
        if (!used.contains(name)) Fail("no shipped skill is a " + name);
}

Result RunSkills(double minutes) {
    auto& figures = Shared<Figures>();
    bool held = PlayInOwnProcess([&] {
        WaitForTitle();
        for (auto level : {LogLevel::Information, LogLevel::Warning}) LogStream::Enable(level, false);
        DemandUseOfClasses();
        Examination examination(minutes < 1, figures);
        for (auto& roster : {ShippedHeroes(), ShippedMonsters(), ShippedPets()})
            for (auto& fighter : roster) examination.Examine(fighter);
        for (auto& hero : ShippedHeroes())
            if (hero.subId == 1) examination.ExamineAncients(hero);
    });
    return {held, fmt::format("{} fighters, {} skills of which {} deal damage, {} casts", figures.fighters,
                              figures.skills, figures.damaging, figures.casts)};
}

const Kind skillSoak("skills", "casts every shipped skill in four ways; under a minute, in one of them", RunSkills);

}
}
