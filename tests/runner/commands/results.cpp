// Brings a run to its ends, and looks at what they leave.
#include "engine/render/model.h"
#include "game/battle/battle_utils.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/movement/character_mediator.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/battle/world/entity_world.h"
#include "game/dungeon/corpses/corpses.h"
#include "game/dungeon/dungeon_data_manager.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/save_controller.h"
#include "game/records/items/inventory.h"
#include "game/records/progress_data.h"
#include "game/records/user_data.h"
#include "tests/runner/battle.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/run.h"
#include <fstream>

namespace runner {
namespace {

using battle::DungeonService;
using player_data::CurrentHero;
using player_data::SaveAndLoadDataController;
using namespace engine;

// The commands bring a dungeon run to its ends, or stage something in it, and check what follows.
// They look at the fighters in the world's ally and enemy groups, at the camera's picture, at the
// hero's belongings in memory and at the save file. Checks over time go through WaitUntil, which
// polls a condition while the game runs. Those that ask DungeonService for fighters, signals or
// the world need a run in progress.
Ref<battle::HealthComponent> Health() {
    return DungeonService::MainCharacter()->GetComponent<battle::HealthComponent>();
}

// Reads the save file anew at each call and parses it with the game's own loader, so a comparison
// with the hero in memory covers both the writing and the reading.
Belongings OnDisk() {
    std::ifstream file(SaveAndLoadDataController::FilePath2(), std::ios::binary);
    std::string text(std::istreambuf_iterator<char>(file), {});
    return Belongings::Of(*SaveAndLoadDataController::FromText(text)->GetCurrentCharacterData());
}

void WinIsWhole(double seconds) {
    // Saving first makes the file equal to what the hero owns now. Otherwise earlier gains that
    // were not yet written would count as part of this victory.
    player_data::SaveNow();
    const Belongings before = OnDisk();
    auto run = dungeon::RunData();
    auto ended = [&] {
        // This runs at each poll, so a reward granted too early fails while the run still goes on,
        // and not only at its end.
        if (!run->IsDungeonEnd() && Belongings::Of(*CurrentHero()) != before) Fail("he has gained before the end");
        return run->IsDungeonEnd();
    };
    if (!WaitUntil(ended, seconds)) Fail("the run goes on");
    const Belongings won = Belongings::Of(*CurrentHero());
    // Nothing lets the game go on between seeing the end and reading the file, so a save that
    // comes some frames later fails here.
    if (OnDisk() != won) Fail("he has " + won.Text() + ", the file " + OnDisk().Text());
    if (!won.HasWholeWin(before, int(run->GetRewards().size()))) Fail(before.Text() + " became " + won.Text());
}

void AlliesAreSeen() {
    const auto camera = battle::CameraComponent::OfBattle()->camera;
    const Vector3 eye = camera->gameObject->Position();
    // The view is measured at the camera's distance from the plane z = 0, and half its width is
    // the reach to either side. With a half width of 5, an ally may stand at most 4.5 from the
    // middle, which leaves room for half of his own width.
    const float halfPicture = camera->View(std::abs(eye.z)).Size().x / 2, halfAlly = 0.5f;
    for (Ref<battle::Entity> ally :
         DungeonService::World()->groupManager->GetEntities(battle::BattleUtils::ALLIANCE_GROUP)) {
        const float place = ally->GetComponent<battle::CharacterMediatorComponent>()->Position().x;
        if (std::abs(place - eye.x) > halfPicture - halfAlly) Fail("an ally stands outside the picture");
    }
}

int OrderOf(const Ref<battle::Entity>& fighter) { return battle::ModelOf(fighter)->GetBelow<Surface>()->Order(); }

// Compares every foe with every ally by the drawing order of their surfaces. Equal orders pass,
// and so does a battle in which either side is empty.
void NoFoeHidesAllies() {
    auto groups = DungeonService::World()->groupManager;
    for (Ref<battle::Entity> foe : groups->GetEntities(battle::BattleUtils::ENEMY_GROUP))
        for (Ref<battle::Entity> ally : groups->GetEntities(battle::BattleUtils::ALLIANCE_GROUP))
            if (OrderOf(foe) > OrderOf(ally)) Fail("a foe is drawn over an ally");
}

const ScriptCommand unhidden("allies_unhidden", "no foe is drawn over whoever fights on the hero's side",
                             [](const Words&) { NoFoeHidesAllies(); });

const ScriptCommand seen("allies_seen", "whoever fights on the hero's side stands in the picture",
                         [](const Words&) { AlliesAreSeen(); });

const ScriptCommand whole("win_is_whole SECONDS", "a first victory comes in that time, and is on disk in its frame",
                          [](const Words& words) { WinIsWhole(words.Number(0)); });

const ScriptCommand onDisk("on_disk", "the file already has all that the hero owns", [](const Words&) {
    const Belongings owned = Belongings::Of(*CurrentHero());
    if (OnDisk() != owned) Fail("he has " + owned.Text() + ", the file " + OnDisk().Text());
});

// Takes the promise from the button's label before the tap, because the label may change
// afterwards, and then compares it with what the hero really gains.
void PayAsPromised(const Words& words) {
    std::string promised = Find(words[0])->GetBelow<Label>()->text;
    // Only digits are kept, so "+1,200" becomes "1200" and can be compared with the gain as text.
    // The label must write the amount in full: "1.2K" would leave "12".
    std::erase_if(promised, [](char letter) { return !std::isdigit(letter); });
    const int before = CurrentHero()->GetSoul();
    Tap(Touchable(words[0]));
    // The wait ends at the first change, so the souls have to arrive in one step; a sum paid in
    // parts would be compared after its first part.
    if (!WaitUntil([&] { return CurrentHero()->GetSoul() != before; }, 10)) Fail("no souls come");
    if (const int gained = CurrentHero()->GetSoul() - before; std::to_string(gained) != promised)
        Fail(fmt::format("{} came in place of {}", gained, promised));
}
const ScriptCommand promise("brings_souls BUTTON", "as many as it says", PayAsPromised);

const ScriptCommand spoilShow("spoil_show", "this run's victory can't be shown", [](const Words&) {
    // The added listener raises an error each time this signal reaches it, whether the mask is
    // being switched on or off.
    DungeonService::Signals()->Get<battle::SetEnableWarningMaskSignal>()->Add(
        [](bool) { Raise(ErrorKind::InvalidOperation, "a spoilt show"); });
});

const ScriptCommand lucky("always_drop COUNT", "the next so many monsters of this run leave gear",
                          [](const Words& words) { AlwaysDrop(words.Whole(0)); });

const ScriptCommand carries("carries COUNT", "the hero has picked up so many pieces in this run",
                            [](const Words& words) {
                                const int count = int(dungeon::RunData()->GetRewards().size());
                                if (count != words.Whole(0)) Fail(fmt::format("he carries {}", count));
                            });

const ScriptCommand nearer(
    "view_height MOST", "the picture shows at most so much of the battle, in a narrow window as much in width",
    [](const Words& words) {
        // The opposite corners of the picture are taken to the plane z = 0, so their difference is
        // the width and height of the battle that is shown.
        auto& camera = battle::CameraComponent::OfBattle()->camera;
        const float distance = std::abs(camera->gameObject->Position().z);
        const auto view = camera->ViewportToWorld({1, 1, distance}) - camera->ViewportToWorld({0, 0, distance});
        // The width is turned into the height it would have at 16:9, and the smaller value counts.
        // A picture 16 wide and 12 high shows 9, and so does one 20 wide and 9 high.
        const float shown = std::min(view.y, view.x * 9 / 16);
        if (shown > words.Number(0)) Fail(fmt::format("it shows {:.2f}", shown));
    });

// The wait is for the thing that must not happen: it returns true as soon as he falls below full
// health, so success always takes the whole time.
const ScriptCommand risen("hero_unhurt SECONDS", "he is at full health, and stays so", [](const Words& words) {
    if (WaitUntil([] { return Health()->CurHealth() < Health()->MaxHealth(); }, words.Number(0))) Fail("he is hurt");
});

// Maximum health is taken and not the current one, so that wounds do not count as lost strength.
std::array<float, 6> StrengthOfHero() {
    const auto attack = DungeonService::MainCharacter()->GetComponent<battle::AttackComponent>();
    return {Health()->MaxHealth(),     Health()->CurDef(),      Health()->CurMagicResist(),
            attack->CurAttackDamage(), attack->CurCritChance(), attack->CurCritDamageMul()};
}

// The noted values live in the lambda itself, which is why it is mutable, and they last from one
// call of the command to the next. A script has to call it with "note" before "same".
const ScriptCommand strength("hero_strength note|same", "his health, defences, attack and critical hits",
                             [noted = std::array<float, 6>{}](const Words& words) mutable {
                                 constexpr float roundingOff = 1e-4f;
                                 const auto isSame = [](float a, float b) {
                                     // The tolerance grows with the noted value: 5000 health may
                                     // differ by 0.5, an attack of 200 by 0.02. A noted zero
                                     // matches nothing but zero.
                                     return std::abs(a - b) <= roundingOff * b;
                                 };
                                 const auto now = StrengthOfHero();
                                 if (words[0] == "note") noted = now;
                                 else if (!std::ranges::equal(now, noted, isSame))
                                     Fail(fmt::format("{} became {}", fmt::join(noted, " "), fmt::join(now, " ")));
                             });

const ScriptCommand lives("lives hero|foe", "he has some health left", [](const Words& words) {
    auto foes = DungeonService::World()->groupManager->GetEntities(battle::BattleUtils::ENEMY_GROUP);
    // The first foe is looked up only when a foe is asked for, so the hero can be checked with no
    // enemy left. For "foe" there must be at least one.
    auto fighter = words[0] == "hero" ? DungeonService::MainCharacter() : Ref<battle::Entity>(foes[0]);
    if (!fighter->GetComponent<battle::HealthComponent>()->IsAlive()) Fail("he is dead");
});

const ScriptCommand isFree("hero_free", "he is neither stunned nor held", [](const Words&) {
    auto hero = DungeonService::MainCharacter()->GetComponent<battle::SkillComponent>()->character;
    if (hero->State() != battle::CharacterState::Default) Fail("he is held");
});

// Only the distance along x counts, and the side does not matter.
float DistanceFromHero(const Ref<battle::Entity>& fighter) {
    return std::abs(Battle::PlaceOf(fighter).x - Battle::PlaceOf(DungeonService::MainCharacter()).x);
}

// Finds the first monster that has a knockback among its modifiers, and gives an empty reference
// if there is none, which lets the caller poll it.
Ref<battle::Entity> MonsterKnockedBack() {
    for (Ref<battle::Entity> monster :
         DungeonService::World()->groupManager->GetEntities(battle::BattleUtils::ENEMY_GROUP))
        for (auto& modifier : monster->GetComponent<battle::SkillComponent>()->character->GetListModifiers())
            if (Cast<battle::KnockbackModifier>(modifier)) return monster;
    return {};
}

void MonsterIsPushedAway(double seconds) {
    if (!WaitUntil([] { return bool(MonsterKnockedBack()); }, seconds)) Fail("nobody is pushed");
    // The wait tells only that someone is being pushed, so the monster itself is looked up again
    // before the game goes on.
    auto monster = MonsterKnockedBack();
    float before = DistanceFromHero(monster);
    // What counts is how far from the hero it gets, not the length of the push: 2.2 must be
    // exceeded at some moment within half a second. The distance before serves the message alone.
    if (!WaitUntil([&] { return DistanceFromHero(monster) > 2.2f; }, 0.5))
        Fail(fmt::format("it went from {} to {}", before, DistanceFromHero(monster)));
}

// The enemy group is asked anew at each poll, so a monster that appears during the wait counts as
// well.
void UntilMonsterWithin(float distance, double seconds) {
    auto isNear = [distance] {
        for (Ref<battle::Entity> monster :
             DungeonService::World()->groupManager->GetEntities(battle::BattleUtils::ENEMY_GROUP))
            if (DistanceFromHero(monster) < distance) return true;
        return false;
    };
    if (!WaitUntil(isNear, seconds)) Fail("none comes so near");
}

const ScriptCommand approached("until_monster_within DISTANCE SECONDS", "of the hero",
                               [](const Words& words) { UntilMonsterWithin(words.Number(0), words.Number(1)); });

const ScriptCommand pushed("monster_pushed SECONDS", "in that time one is thrown out of the hero's reach",
                           [](const Words& words) { MonsterIsPushedAway(words.Number(0)); });

const ScriptCommand undying("hero_undying", "as undying, in a dungeon",
                            [](const Words&) { Battle::MakeUndying(DungeonService::MainCharacter()); });

const ScriptCommand fall("fall hero|monsters", "by a blow, whatever goes on", [](const Words& words) {
    auto hero = DungeonService::MainCharacter();
    if (words[0] == "hero") return Fell(hero, hero);
    for (Ref<battle::Entity> monster :
         DungeonService::World()->groupManager->GetEntities(battle::BattleUtils::ENEMY_GROUP))
        Fell(monster, hero);
});

const ScriptCommand twice("offer_rewards_again", "the popup that no step of a run opens", [](const Words&) {
    auto show = DungeonService::Signals()->Get<battle::ShowDungeonWinBonusRewardPopupSignal>();
    show->Dispatch(dungeon::RunData()->GetRewards());
});

const ScriptCommand tomb("tomb DISTANCE", "his own, so far before the hero", [](const Words& words) {
    Vector3 place = Battle::PlaceOf(DungeonService::MainCharacter());
    // A positive distance puts the tomb to the hero's right, a negative one to his left, wherever
    // he looks.
    place.x += words.Number(0);
    dungeon::PlayerCorpseSystem::OfRun()->Spawn(Make<dungeon::PlayerCorpseData>(CurrentHero(), place));
});

// Counts the references that hold an entity and does not take the group's size, so an empty place
// is no ally.
const ScriptCommand allies("allies COUNT", "so many fight on the hero's side", [](const Words& words) {
    int count = 0;
    for (Ref<battle::Entity> ally :
         DungeonService::World()->groupManager->GetEntities(battle::BattleUtils::ALLIANCE_GROUP))
        count += bool(ally);
    if (count != words.Whole(0)) Fail(fmt::format("there are {}", count));
});

}
}
