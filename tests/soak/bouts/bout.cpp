/*
 * Plays a bout with a fixed frame time and folds what each frame shows into a hash, so that two
 * plays can be compared. Referee begins the battle, then repeats arrivals, thumbs and frame until
 * the hero or all foes are dead; a bad number, a place outside the world or too long a fight fails
 * it on the way. PlayDuel instead starts a duel by the game's signals, waits for its result and
 * hashes only the deaths.
 */
#include "tests/soak/bouts/bout.h"
#include "game/app/signals.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_config_cache.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/movement/movement_component.h"
#include "game/battle/templates/template_args.h"
#include "game/config/stat_builders.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/online/duel/duel_mode.h"
#include "tests/runner/game.h"
#include "tests/runner/run.h"
#include <bit>

namespace soak {
namespace {

using namespace battle;
using dungeon::DungeonResult;
using runner::Battle;
using runner::Fail;

constexpr double beat = 0.2;  // of the thumbs
constexpr double longestBout = 600;
constexpr double aftermath = 2;  // in which the fallen leave and the last shots land
constexpr float leeway = 0.05f;

ActionType ButtonOf(char letter) {
    if (letter == 'a') return ActionType::ATTACK;
    if (letter == 'd') return ActionType::DASH;
    if (letter == 'j') return ActionType::JUMP;
    // Skill actions lie two apart, so 3 gives CAST_SKILL1 + 4.
    if (letter >= '1' && letter <= '4') return ActionType(int(ActionType::CAST_SKILL1) + 2 * (letter - '1'));
    return ActionType::NONE;
}

std::string Describe(const Ref<Entity>& fighter) {
    auto& data = *fighter->GetComponent<CacheTemplateArgsComponent>()->args->heroData;
    Vector3 at = Battle::PlaceOf(fighter);
    return fmt::format("{}_{} ({} at {}, {} with {:.0f} % health)", data.groupId, data.subId, Battle::StateOf(fighter),
                       at.x, at.y, 100 * Battle::HealthOf(fighter));
}

class Referee {
public:
    Referee(const Bout& bout, double frameTime) : bout(bout), frameTime(frameTime) {}

    Outcome Play() {
        Begin();
        while (!IsDecided()) {
            if (Now() > longestBout) FailAsEndless();
            LetFoesArrive();
            MoveThumbs();
            Frame();
        }
        // Taken before the aftermath: a hero who falls to a last shot has still won, though his
        // fall is in the hash.
        Outcome outcome{.seconds = Now(), .won = IsHeroAlive()};
        while (Now() < outcome.seconds + aftermath) Frame();
        // Read before the pause is run out, as those frames aren't watched and mustn't count.
        outcome.hash = hash.value;
        while (Time::scale < 1) runner::Frame(frameTime);  // a blow's pause would go on when the clock begins anew
        return outcome;
    }

private:
    // Multiplied and not summed, so rounding errors don't pile up over thousands of frames.
    double Now() const { return frames * frameTime; }

    void Begin() {
        runner::BattlePlan plan = bout.plan;
        plan.repeatable = true;
        for (auto& foe : bout.foes) plan.monsters.push_back(foe.monsterId);
        battle = Battle::Begin(plan);
        heroId = battle->hero->UniqueId;
        for (float x : bout.allies) Battle::SetMind(battle->SpawnAlly(plan.hero, x), true);
        auto& edges = *DungeonService::ConfigCache()->dungeonColliderConfig;
        least = {edges.left->Position().x - leeway, edges.bottom->Position().y - leeway};
        most = {edges.right->Position().x + leeway, edges.top->Position().y + leeway};
    }

    // Should another entity become the battle's hero, the id taken at the start keeps that from
    // counting as survival.
    bool IsHeroAlive() const { return battle->hero->UniqueId == heroId && Battle::HealthOf(battle->hero) > 0; }

    bool IsDecided() const {
        if (!IsHeroAlive()) return true;
        // Foes still to come count too, so a lull between arrivals doesn't end the battle.
        return arrived == bout.foes.size() && std::ranges::none_of(battle->Fighters(), [](auto& fighter) {
                   return fighter->Group() == BattleUtils::ENEMY_GROUP && Battle::HealthOf(fighter) > 0;
               });
    }

    void LetFoesArrive() {
        // Stops at the first foe who isn't due, so the list must be sorted by arrival.
        for (; arrived < bout.foes.size() && bout.foes[arrived].arrival <= Now(); ++arrived)
            battle->Spawn(bout.foes[arrived].monsterId, bout.foes[arrived].place);
    }

    void MoveThumbs() {
        // Each letter lasts one beat: at second 0.5, 0.5 / 0.2 gives index 2, the third letter.
        // Past the end the letter is 0.
        auto place = std::size_t(Now() / beat);
        char letter = place < bout.thumbs.size() ? bout.thumbs[place] : '\0';
        if (letter == held) return;
        // The old control is let go before the new one is pressed, so two are never held at once.
        if (held == '<' || held == '>') battle->Steer(0);
        if (ButtonOf(held) != ActionType::NONE) battle->Release(ButtonOf(held));
        held = letter;
        if (held == '<' || held == '>') battle->Steer(held == '<' ? -1 : 1);
        if (ButtonOf(held) != ActionType::NONE) battle->Press(ButtonOf(held));
        // When the letters run out, the hero fights on by himself.
        if (held == '\0') Battle::SetMind(battle->hero, true);
    }

    void Frame() {
        runner::Frame(frameTime);
        ++frames;
        hash.Add(std::uint32_t(BattleUtils::count));
        for (auto& fighter : battle->Fighters()) Watch(fighter);
    }

    void Watch(const Ref<Entity>& fighter) {
        if (fighter->DeletingState) return;
        const Vector3 at = Battle::PlaceOf(fighter);
        const Vector2 velocity = fighter->GetComponent<MovementComponent>()->velocity;
        auto& health = *fighter->GetComponent<HealthComponent>();
        float attack = fighter->GetComponent<AttackComponent>()->CurAttackDamage();
        for (float number : {at.x, at.y, at.z, velocity.x, velocity.y, health.CurHealth(), health.CurDef(), attack}) {
            // Checked before the bounds, since comparisons with a NaN are false and it would pass
            // for inside the world.
            if (!std::isfinite(number))
                Fail(fmt::format("second {:.2f}: not a number in {}", Now(), Describe(fighter)));
            hash.Add(number);
        }
        hash.Add(Battle::StateOf(fighter));
        if (at.x < least.x || at.x > most.x || at.y < least.y || at.y > most.y)
            Fail(fmt::format("second {:.2f}: {} is outside the world", Now(), Describe(fighter)));
    }

    [[noreturn]] void FailAsEndless() const {
        std::string left;
        for (auto& fighter : battle->Fighters()) left += "\n    " + Describe(fighter);
        Fail("the battle doesn't end" + left);
    }

    // Only referred to, so the bout must outlive the referee.
    const Bout& bout;
    const double frameTime;
    Ref<Battle> battle;
    std::int64_t heroId = 0;
    Vector2 least, most;
    Hash hash;
    int frames = 0;
    std::size_t arrived = 0;
    // Neither a control nor 0, so a bout without thumbs sees a change before its first frame and
    // gives the hero his mind.
    char held = '.';
};

}

Outcome Play(const Bout& bout, double picturesASecond) { return Referee(bout, 1 / picturesASecond).Play(); }

DuelEnd PlayDuel(const Ref<online::ArenaModeParameter>& duel) {
    app::SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<online::ArenaModeLogic>(duel));
    runner::WaitUntilLoaded();
    DungeonService::Signals()->Get<SetEnableAISignal>()->Dispatch(true);
    // The listener shares ownership, so the hash stays valid if a death is reported after this
    // function returns.
    auto deaths = std::make_shared<Hash>();
    DamageCalculationSystem::ListenToEntityDeath([deaths](const Ref<Entity>& dead) {
        for (int number : {BattleUtils::frame, BattleUtils::count}) deaths->Add(std::uint32_t(number));
        deaths->Add(dead->Group());
    });
    auto stages = DungeonService::GetEntry<dungeon::Dungeon>(DungeonBlackBoardName::DUNGEON_MONITOR);
    const double begin = runner::SecondsPlayed();
    if (!runner::WaitUntil([&] { return stages->Result() != DungeonResult::Undefined; }, longestDuel))
        Fail("it doesn't end: " + runner::Snapshot());
    // Read before the dungeon is left, as the hero and the result belong to it.
    const DuelEnd end{stages->Result(), runner::SecondsPlayed() - begin,
                      Battle::HealthOf(DungeonService::MainCharacter()) > 0, deaths->value};
    runner::LeaveDungeon();
    runner::WaitUntilLeft();
    return end;
}

}
