// Duels against heroes of any class and rank, and whether a replay ends as its duel did.
#include "engine/core/text.h"
#include "engine/ui/widgets.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/hits/damage_system.h"
#include "game/battle/input/input_log.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/world/entity_world.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/dungeon/stages/dungeon.h"
#include "game/online/arena/arena_cache.h"
#include "game/online/arena/arena_functions.h"
#include "game/online/arena/arena_state.h"
#include "game/online/backend/character_storage.h"
#include "game/online/duel/duel_interface.h"
#include "game/online/duel/duel_mode.h"
#include "game/online/duel/duel_signals.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/run.h"
#include <filesystem>
#include <fstream>
#include <iomanip>

namespace runner {
namespace {

using battle::BattleUtils;
using battle::DungeonService;
using player_data::CurrentHero;
using player_data::UserDataUtils;
using namespace engine;

// ---- The end of a duel

struct End {
    // Empty in what EndNow returns; WaitForEnd writes the outcome here once the dungeon has one.
    std::string result;
    float own = 0, opponent = 0;  // health, in percent
    int frame = 0;
    // The floats are compared exactly, with no tolerance, so two ends are equal only if health
    // matches to the last bit and both fell in the same frame.
    bool operator==(const End&) const = default;
};

// Takes the first fighter of the group whose health can be beaten and skips the rest. A fighter at
// 50 of 200 gives 25, and one struck down to -5 gives 0. A group with no such fighter gives 0 as
// well, so one who has already left the world counts as fallen.
float HealthOf(std::string_view group) {
    for (Ref<battle::Entity> fighter : DungeonService::World()->groupManager->GetEntities(group)) {
        auto health = fighter->GetComponent<battle::HealthComponent>();
        if (health && health->IsBeatable()) return 100 * std::max(health->CurHealth(), 0.0f) / health->MaxHealth();
    }
    return 0;
}

// The alliance group is the hero's side and the enemy group the opponent's. In a replay the sides
// are the same, which lets the two ends be compared field by field.
End EndNow() {
    return {"", HealthOf(BattleUtils::ALLIANCE_GROUP), HealthOf(BattleUtils::ENEMY_GROUP), BattleUtils::frame};
}

// As it is at the decisive blow, whenever that falls: the winner burns and heals on until the result is known.
std::optional<End> fall;

// Forgets the previous duel's fall, then listens for deaths. A death counts only if it leaves its
// whole group at 0, so one that happens while the group's fighter still has health is passed over.
// Only the first that counts is kept, since later ones would show the winner's health after the
// blow.
void WatchForTheFall() {
    fall.reset();
    battle::DamageCalculationSystem::ListenToEntityDeath([](Ref<battle::Entity> dead) {
        if (!fall && HealthOf(dead->Group()) == 0) fall = EndNow();
    });
}

// A hero of the current one's level; one of his own class is his double.
Ref<player_data::MainCharacterData> Opponent(int groupId) {
    auto hero = CurrentHero();
    // A copy, so that the double and the hero don't share one data object in the duel.
    if (groupId == hero->groupId) return DeepCopy(hero);
    auto other = UserDataUtils::CreateCharacter(groupId, 1, player_data::CharacterCreationContext::Demo);
    // The experience comes before the skills: these are chosen for the level he has at that
    // moment, and he was created at level 1.
    other->SetExp(hero->GetExp());
    other->displayName = "Wanderer";
    items::SkillDataUtils::AutoGenerateActiveSkillEquippedWithCurrentLevel(*other, items::SkillPreset::PVP);
    return other;
}

// Turns the raw stars into a tier and a division, starts the duel through the same signal that
// loads a dungeon, and returns once both stand in the arena with the fall being watched. The two
// commands that start a new duel go through here and differ only in where the opponent comes from.
void Meet(const Ref<player_data::MainCharacterData>& opponent, int stars) {
    const auto rank = online::StarRank::ParseFromRawStars(stars);
    auto duel =
        Make<online::ArenaModeParameter>(CurrentHero(), opponent, rank.tier, rank.division, 0, "Bot_Wanderer_1");
    app::SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<online::ArenaModeLogic>(duel));
    // The lines below need the new world: the enemy group is empty until the opponent is in it.
    WaitUntilLoaded();
    WatchForTheFall();
    const Ref<battle::Entity> rival = DungeonService::World()->groupManager->GetEntities(BattleUtils::ENEMY_GROUP)[0];
    // The hero stands to the left, so the opponent's right side must not point towards greater x.
    if (battle::ModelOf(rival)->Right().x > 0) Fail("the opponent looks away");
}

const ScriptCommand enter("duel GROUP STARS",
                          "past the arena, so that it can't be counted; until the loading screen lifts",
                          [](const Words& words) { Meet(Opponent(words.Whole(0)), words.Whole(1)); });

const ScriptCommand meetBot("duel_bot ID", "past the arena, against one of [arena] in content/bots.txt: \"Bot_Minh_1\"",
                            [](const Words& words) {
                                Ref<player_data::MainCharacterData> bot;
                                // The answer comes through a callback, which may run some pictures
                                // later. Until then the bot is null, and it stays null if no hero
                                // is found, so the wait below covers both cases.
                                Make<online::MainCharacterDataStorage>(RealtimeDatabase::At())
                                    ->Read(words[0],
                                           [&](bool, const std::string&,
                                               const Ref<player_data::MainCharacterData>& hero) { bot = hero; });
                                if (!WaitUntil([&] { return bool(bot); }, 5)) Fail("there is no such bot");
                                // The number at the end of the ID sets the stars, so an ID must
                                // end in one. "Bot_Minh_1" gives 1 * 5 - 2 = 3 stars, and a bot
                                // ending in 2 gives 8.
                                const int place = *FindNumber<int>(Split(words[0], "_").back());
                                Meet(bot, place * 5 - 2);
                            });

const ScriptCommand result("duel_result win|lose STARS CHANGED [RANK]", "that popup, while the duellists stand still",
                           [](const Words& words) {
                               // Both stop before the popup opens, so that no blow decides the
                               // real duel behind it.
                               DungeonService::Signals()->Get<battle::DisableInputAndAISignal>()->Dispatch(true);
                               // Hides the duel's own interface without destroying it.
                               online::ArenaInterfaceView::OfRun()->Get<Panel>()->alpha = 0;
                               // STARS is the rank before the duel; CHANGED is handed over beside
                               // it and isn't added here.
                               const auto rank = online::StarRank::ParseFromRawStars(words.Whole(1));
                               auto result = Make<online::ArenaResultData>();
                               result->TierBefore = rank.tier;
                               result->DivisionBefore = rank.division;
                               result->starBefore = rank.star;
                               result->starChanged = words.Whole(2);
                               // Without a RANK the result carries 0.
                               result->rankAfter = words.Has(3) ? words.Whole(3) : 0;
                               result->battleTime = 83;
                               auto signals = DungeonService::Signals();
                               if (words[0] == "win")
                                   signals->Get<online::ShowDuelArenaWinPopupSignal>()->Dispatch(result);
                               else signals->Get<online::ShowArenaLosePopupSignal>()->Dispatch(result);
                           });

const ScriptCommand shows("duel_shows STARS DIVISION", "so many lit stars, and that division or rank",
                          [](const Words& words) {
                              int lit = 0;
                              // A star that Look doesn't find counts as unlit, so the five places
                              // always give a number from 0 to 5.
                              for (int place = 1; place <= 5; ++place)
                                  lit += bool(Look(fmt::format("Stars/{}/DuelArenaWinStar/Lit", place)));
                              // The label's text carries its bold mark, so "duel_shows 3 II" wants
                              // three lit stars and exactly "[b]II".
                              const std::string division = Find("Rank/Division")->Get<Label>()->text;
                              if (lit != words.Whole(0) || division != "[b]" + words[1])
                                  Fail(fmt::format("{} stars, {}", lit, division));
                          });

// Runs pictures until the dungeon has a result, and returns the state at the fall together with
// that result. The seconds are counted in game time: at 60 pictures a second each one takes 1/60
// off. The result is looked at before the time, so a duel decided by the very last picture still
// counts.
End WaitForEnd(double seconds, double picturesASecond = 60) {
    // If the decisive blow fell before this call, its record must stay; watching anew would clear
    // it.
    if (!fall) WatchForTheFall();
    auto stages = DungeonService::GetEntry<dungeon::Dungeon>(battle::DungeonBlackBoardName::DUNGEON_MONITOR);
    for (double left = seconds; stages->Result() == dungeon::DungeonResult::Undefined; left -= 1 / picturesASecond) {
        if (left <= 0) Fail("nobody has fallen: " + Snapshot());
        Frame(1 / picturesASecond);
    }
    // Takes the record and leaves none behind for the next duel. If the result came without a
    // fall, the state of this moment stands in.
    End end = std::exchange(fall, {}).value_or(EndNow());
    end.result = ToText(stages->Result());
    return end;
}

const ScriptCommand decide("duel_decide win|lose", "one of them falls as soon as they fight", [](const Words& words) {
    // Gives the duel four seconds to get going before the first blow.
    Pass(4);
    const bool isWin = words[0] == "win";
    auto& groups = *DungeonService::World()->groupManager;
    // Strikes up to five times, a tenth of a second apart, and looks both fighters up anew each
    // time, so a blow that doesn't settle it is followed by another.
    for (int blow = 0; blow < 5; ++blow) {
        Ref<battle::Entity> opponent = groups.GetEntities(BattleUtils::ENEMY_GROUP)[0];
        auto hero = DungeonService::MainCharacter();
        Fell(isWin ? opponent : hero, isWin ? hero : opponent);
        Pass(0.1);
    }
    // The result is the name of the enumerator, seen from the hero's side: "Completed" is his
    // victory.
    if (WaitForEnd(10).result != (isWin ? "Completed" : "Failed")) Fail("nobody falls");
});

const ScriptCommand wonElsewhere("duel_won_elsewhere", "as if he had fought on his other device", [](const Words&) {
    const auto endPoints = online::ConstantConfigHttpEndPoints();
    const std::string id = online::GetCharacterId(*CurrentHero()).Obtain();
    Ref<online::FindOpponentResult> opponent;
    // Stores whatever the server found, which may be null; the wait further down goes by that
    // alone.
    auto meet = [&](bool, online::StatusCode, const std::string&, const Ref<online::FindOpponentResult>& found) {
        opponent = found;
    };
    // The duel has to be opened first, because the result sent below needs its duelId and the
    // opponent's userId.
    Make<online::FindOpponent>(endPoints, id, "1.0")->Find(meet);
    if (!WaitUntil([&] { return bool(opponent); }, 5)) Fail("the server finds nobody");
    Pass(10);  // they fight
    bool isCounted = false;
    Make<online::UpdateDuelResult>(endPoints, id, opponent->duelId, opponent->userId, online::DuelResult::Win, 30, 100)
        ->Update([&](bool success, online::StatusCode, const std::string&, const Ref<online::UpdateDuelResultData>&) {
            // A refusal leaves this false, so it ends like a missing answer: the wait runs out
            // after five seconds.
            isCounted = success;
        });
    if (!WaitUntil([&] { return isCounted; }, 5)) Fail("the server hasn't counted it");
});

// A file and not a variable, so that a later run with the same data folder can still read it.
std::string EndFile() { return options.data + "/duel_end.txt"; }

const ScriptCommand ends("duel_ends SECONDS", "it is decided in that time, and its end kept for the next line",
                         [](const Words& words) {
                             const End end = WaitForEnd(words.Number(0));
                             // With max_digits10 digits, nine for a float, each health reads back
                             // as the same value. Fewer would make the exact comparison in
                             // duel_repeats fail on rounding alone.
                             std::ofstream(EndFile())
                                 << std::setprecision(std::numeric_limits<float>::max_digits10) << end.result << ' '
                                 << end.own << ' ' << end.opponent << ' ' << end.frame;
                         });

const ScriptCommand replay(
    "duel_again win|lose", "replays what has just ended, which that record calls so", [](const Words& words) {
        // Everything is gathered from the duel that is still loaded: seed and runes from the
        // static data, both heroes from its parameter and the inputs from the hero's log. So this
        // must come before anything else replaces that world.
        auto duel = online::RunningDuel();
        auto handedOver = app::Service::Get<online::DuelArenaStaticData>();
        auto replay = Make<online::ArenaReplayData>();
        replay->randomSeed = handedOver->battleRandomSeed;
        replay->mainCharacterData = duel->leftData;
        replay->opponentData = duel->rightData;
        replay->inputs = DungeonService::MainCharacter()->GetComponent<battle::InputLogDataComponent>()->GetInputLog();
        replay->arenaResultData = Make<online::ArenaResultData>();
        replay->SelectArenaRuneParameter = handedOver->selectArenaRuneParameter;
        // Cuts the record loose from the old duel, whose objects it has shared so far; the replay
        // starts from copies.
        replay = DeepCopy(replay);
        auto again = Make<online::ArenaModeParameter>(replay->mainCharacterData, replay->opponentData, duel->ArenaTier);
        app::SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(
            Make<online::ArenaModeLogic>(again->Replay(replay, words[0] == "win")));
        // The old duel is still there right after the signal. Seeing the loading begin first makes
        // sure that the next wait is for the end of this loading.
        WaitUntil(IsLoading, sceneChangeSeconds);
        WaitUntilLoaded();
        WatchForTheFall();
    });

const ScriptCommand older("duels_are_old", "all records, as if other rules had held then", [](const Words&) {
    auto records = online::ArenaCache();
    // Records without replay data have no rules to clear and are passed over.
    for (auto& row : records->GetRowDatas(online::ArenaPreparationTabType::RECORD))
        if (row->ArenaReplayData) row->ArenaReplayData->rules.clear();
});

const ScriptCommand repeats("duel_repeats SECONDS [RATE]", "the replay ends as the duel did", [](const Words& words) {
    End before;
    std::ifstream(EndFile()) >> before.result >> before.own >> before.opponent >> before.frame;
    // RATE changes the length of a picture, 60 a second unless given. With 30 each step is 1/30 s,
    // and the replay must still end in the same frame with the same health.
    const End now = WaitForEnd(words.Number(0), words.Number(1, 60));
    if (now != before)
        Fail(fmt::format("{}, {} % and {} % at {}, was {}, {} % and {} % at {}", now.result, now.own, now.opponent,
                         now.frame, before.result, before.own, before.opponent, before.frame));
});

}
}
