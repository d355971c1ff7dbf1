/*
 * Builds the ordered list of tutorial groups for one hero, or an empty list for a hero whose group
 * is not 1. The groups defined here lay out their stages in the constructor, keyed by the game
 * event a stage answers to, and hang hooks on them that run later, while the lesson plays.
 * Condition decides whether a key may open a group, and IsErrorData reports that the player's data
 * no longer suits it. Hooks reach other stages by position in totalStage, so the order in which a
 * constructor adds stages is part of the logic.
 */
#include "game/lessons/lessons.h"
#include "game/analytics/tutorial_events.h"
#include "game/app/signals.h"
#include "game/bag/equipment/equipment_popup.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/world/entity_world.h"
#include "game/config/items/equipment_formulas.h"
#include "game/doors/deeds.h"
#include "game/doors/feature_unlock.h"
#include "game/dungeon/stages/dungeon_systems.h"
#include "game/heroes/masteries/mastery_popup.h"
#include "game/online/duel/duel_signals.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/feature_unlocked.h"
#include "game/records/items/inventory.h"
#include "game/records/progress_data.h"
#include "game/records/tutorial_data.h"
#include "game/tutorial/anchors.h"
#include "game/tutorial/tutorial_rewards.h"
#include "game/ui_services/common_popups.h"

namespace tutorial {
namespace {

using namespace services;
using enum TutorialKey;
using enum TutAnchorObject;
using enum TutorialNpc;
using app::FeatureName;
using app::Service;
using app::SignalManager;
using lobby::FeatureUtils;

// The target in a list: the first cell of that kind.
template <class Popup>
Ref<GameObject> FirstCellOf(items::CollectType wanted) {
    // Takes the popup from the cache and yields an empty reference if it is not there, has no
    // inventory list below it, or shows no cell of the wanted kind.
    auto popup = Service::Get<ui_services::PopupManager>()->Cached<Popup>();
    auto list = popup ? popup->template GetBelow<items::AbstractInventoryView>() : nullptr;
    if (!list) return {};
    // The outer loop follows the order of the list's data, not that of the cells in the hierarchy.
    // If the data runs A, B and the cells stand B, A, the cell of A is returned, provided it is of
    // the wanted kind.
    for (auto& item : list->collectdata)
        for (auto& cell : list->gameObject->template AllBelow<items::BaseInventoryItemView>())
            if (cell->collectData == item && cell->GetCollectType() == wanted) return cell->gameObject;
    return {};
}

// In the dialogs below, a speaker's first line names a side of the screen and his later lines only
// the speaker. A new AddDialog starts over, so the side is given again there.
constexpr auto Left = NpcRequest::LeftScreen, Right = NpcRequest::RightScreen;
using Lines = std::vector<DialogTutParameter>;

PointerTutParameter Pointer(TutAnchorObject target, const char* words) {
    return PointerTutParameter(target, words).SetClone();
}

// Unlike Pointer, this drops the demand that the target itself be touched, so the player may
// ignore it. It does not clone the target either; callers that need a clone add SetClone.
PointerTutParameter Hint(TutAnchorObject target, const char* words = "TAP_HERE") {
    return PointerTutParameter(target, words).DisableRequireTouchToTarget();
}

// ---- Lessons on a screen of their own, to which three optional pointers lead

class ScreenLesson : public ITutorialGroup {
protected:
    using ITutorialGroup::ITutorialGroup;

    // Call this before adding any other stage, because EndWaysThere finds these three by position.
    // They are optional because the player may come by any one of the screens, or open the
    // lesson's own screen unaided.
    void AddWaysThere(const PointerTutParameter& pointer, const TutorialStage::Hook& then = {}) {
        AddStage(SHOW_DUNGEON_WIN_POPUP, pointer).Optional().Then(then).Closing();
        AddStage(SHOW_MAIN, pointer).Optional().Then(then);
        AddStage(SHOW_WORLD_MAP, pointer).Optional().Then(then);
    }

    // Retires the three pointers together, so that the two not followed do not wait for their
    // screens. With fewer than three stages in totalStage, first(3) would reach past the end.
    void EndWaysThere() {
        for (auto& way : std::span(totalStage).first(3)) way->SetComplete();
    }

    // Nodes count from zero through the whole world: HasCleared(3) asks about the dungeon that
    // NodeHints would label 1-4.
    bool HasCleared(int node) const { return hero->worldMapData->HasCleared(node); }
    config::CharacterName HeroName() const { return config::CharacterName(hero->groupId); }
};

// Leads to the inventory, has the worn weapon picked and upgraded, and completes only after the
// closing dialog on the upgrade's success. Here, following one pointer on the way retires all
// three, while the next two lessons do that once their own screen opens.
class TutorialGroup2 : public ScreenLesson {
public:
    explicit TutorialGroup2(const Hero& hero) : ScreenLesson(2, "Upgrade Equipment", hero) {
        AddWaysThere(Pointer(BTN_OPEN_INVENTORY, "TAP_HERE_BUTTON_INVENTORY"), [this] { EndWaysThere(); });
        AddStage(SHOW_INVENTORY)
            .OnStart([this] { SendTutorialHubLevelEnhanceItemStart(HeroName()); })
            .ThenNext()
            .Closing();
        AddDialog(SHOW_INVENTORY, {{1, Left(Max)}, {2, Max}});
        AddStage(SHOW_INVENTORY, Pointer(WEAPON_EQUIPPED, "TAP_HERE"));
        AddStage(SHOW_EQUIPMENT_INFO_POPUP, Pointer(BTN_UPGRADE_EQUIPMENT, "TAP_HERE_BUTTON_UPGRADE")).ThenNext();
        AddDialog(UPGRADE_EQUIPMENT_SUCCESS, {{3, Left(Max)}, {4, Max}});
        AddStage(UPGRADE_EQUIPMENT_SUCCESS).Optional().OnStart([this] { Finish(); }).Closing();
    }

    bool Condition(TutorialKey key) const override {
        // A star total that is not a multiple of three means some dungeon was won with fewer than
        // three stars. With 8 stars, 8 % 3 is 2 and the lesson may start; with 9 it has to wait
        // for node 3 or for the player to open the inventory himself.
        return key == SHOW_INVENTORY || HasCleared(3) || hero->worldMapData->GetTotalStarCollected() % 3 != 0;
    }

    bool IsErrorData() const override {
        using namespace items::EquipmentTools;
        // The lesson cannot be played through without a worn weapon that can still rise and enough
        // soul to pay for it. The price is that of the next level: a weapon at level 4 is priced
        // for level 5. The maximum is tested first, so no price is asked for beyond it.
        const int worn =
            hero->_characterEquippedEquipmentData->GetEquippedEquipmentCollectId(items::EquipmentType::WEAPON);
        auto weapon = hero->inventoryData->GetEquipmentCollectData(worn);
        if (!weapon) return true;
        const int level = weapon->enhanceLevel();
        return IsMaxEnhanceLevel(level, items::EquipmentType::WEAPON, weapon->Tier(), weapon->Rarity()) ||
               hero->GetSoul() < GetEnhanceEquipmentPrice(*weapon->configId, level + 1);
    }

private:
    void Finish() {
        Complete();
        SendTutorialHubLevelEnhanceItemReward(HeroName());
        SendTutorialHubLevelEnhanceItemUpgrade(HeroName());
    }
};

class TutorialGroup3 : public ScreenLesson {
public:
    explicit TutorialGroup3(const Hero& hero) : ScreenLesson(3, "Learn Skill", hero) {
        AddWaysThere(Pointer(BTN_SHOW_SKILL, "TAP_HERE_BUTTON_SKILLS"));
        // front() is the victory popup's stage because AddWaysThere has just added it first; a
        // stage put before that call would receive this hook instead.
        totalStage.front()->Then([] { Log("The skill lesson was entered from a victory"); });
        AddStage(SHOW_SKILL_POPUP).OnStart([this] { Begin(); }).ThenNext();
        AddDialog(SHOW_SKILL_POPUP, {{1, Right(Mina)}, {2, Left(Max)}, {3, Mina}, {4, Mina}, {5, Mina}, {6, Mina}});
        AddStage(SHOW_SKILL_POPUP, Pointer(BTN_INVEST_POWER_RUNE, "TAP_HERE_BUTTON_UPGRADE_POWER"));
        AddStage(INVEST_ACTIVE_SKILL)
            .OnStart([this] { SendTutorialHubLevelUpgradeSkillUpgrade(HeroName()); })
            .ThenNext();
        AddDialog(INVEST_ACTIVE_SKILL, {{7, Left(Max)}, {8, Right(Mina)}, {9, Mina}});
        AddStage(INVEST_ACTIVE_SKILL).OnStart([this] { Finish(); }).ThenNext();
    }

    bool Condition(TutorialKey key) const override {
        // Opening the skill popup is enough by itself. Otherwise the player must be at level 6 or
        // above, or have cleared node 5.
        return key == SHOW_SKILL_POPUP || player_data::UserDataUtils::GetCharacterLevel(*hero) > 5 || HasCleared(5);
    }

    bool IsErrorData() const override {
        const int remaining = items::SkillDataUtils::GetSkillPointRemaining(*hero, items::SkillPreset::PVE);
        // Demands at least one point and none spent in the PVE preset. With 5 of 5 points left the
        // lesson fits; with 4 of 5 the player has already invested, and with 0 of 0 there is
        // nothing to invest.
        return remaining < 1 || remaining != items::SkillDataUtils::GetSkillPointTotal(*hero);
    }

private:
    void Begin() {
        SendTutorialHubLevelUpgradeSkillStart(HeroName());
        EndWaysThere();
    }

    void Finish() {
        Complete();
        SendTutorialHubLevelUpgradeSkillReward(HeroName());
    }
};

class TutorialGroup4 : public ScreenLesson {
public:
    explicit TutorialGroup4(const Hero& hero) : ScreenLesson(4, "Learn Mastery", hero) {
        AddWaysThere(Pointer(BTN_OPEN_MASTERY, "TAP_HERE_BUTTON_MASTERY"));
        AddStage(SHOW_MASTERY).OnStart([this] { Begin(); }).ThenNext().Closing();
        AddDialog(SHOW_MASTERY, {{14, Left(Max)}, {15, Right(Mina)}, {16, Mina}});
        // Asks for the lesson's materials by its id. The next stage listens for
        // FINISH_CLAIM_REWARD rather than SHOW_MASTERY, so the pointer to a mastery waits until
        // the claim is over.
        AddStage(SHOW_MASTERY).Then([this] { SignalManager::Get<SendTutorialPrepareDataSignal>()->Dispatch(Id()); });
        AddStage(FINISH_CLAIM_REWARD, Pointer(BTN_SELECT_MASTERY, "TAP_HERE_BUTTON_SELECT_MASTERY")).OnStart(Refresh);
        // INVENTORY_RUNE is resolved by the finder set in SetFinders, which searches the cells of
        // the mastery popup. That is why Refresh updates the popup's inventory one stage earlier:
        // a rune just received needs a cell to point at.
        AddStage(SHOW_TRAIN_MASTERY_LAYOUT, Pointer(INVENTORY_RUNE, "TAP_HERE_BUTTON_SELECT_RUNE")).ThenNext();
        AddStage(SHOW_TRAIN_MASTERY_LAYOUT, Pointer(BTN_TRAIN_MASTERY, "TAP_HERE_BUTTON_MASTERY_TRAIN")).Closing();
        const auto first = DialogTutParameter(17, Left(Max)).SetDelay(0.3f);
        AddDialog(TRAIN_MASTERY_SUCCESS,
                  {first, {18, Max}, {19, Max}, {20, Right(Mina)}, {21, Mina}, {22, Mina}, {23, Max}, {24, Max}});
        AddStage(TRAIN_MASTERY_SUCCESS).OnStart([this] { Complete(); }).Closing();
    }

    bool Condition(TutorialKey key) const override {
        // The unlock is tested before the key, so even opening the mastery screen does not start
        // the lesson while the feature is locked. After that, a lost dungeon serves as well as
        // clearing node 5.
        if (!FeatureUtils::IsUnlockFeature(FeatureName::Mastery)) return false;
        return key == SHOW_MASTERY || HasCleared(5) || live::Adventures()->hasLoseInDungeon;
    }

    // Once the preparation data for this id has been received, the lesson no longer fits, which
    // keeps it from asking for the materials again.
    bool IsErrorData() const override { return hero->GetTutorialData()->HasReceivePrepareData(Id()); }

private:
    // The lesson also counts as the announcement that masteries are open, which would come after it and be no news.
    void Begin() {
        EndWaysThere();
        hero->featureUnlocked->UnlockFeature(FeatureName::Mastery);
    }

    static void Refresh() {
        if (auto popup = Service::Get<ui_services::PopupManager>()->Cached<lobby::MasteryPopup>())
            popup->UpdateInventory();
    }
};

// ---- The challenges

class TutorialGroup5 : public ITutorialGroup {
public:
    explicit TutorialGroup5(const Hero& hero) : ITutorialGroup(5, "Duel Arena", hero) {
        AddDialog(SHOW_MAIN, {{1, Right(Mina)},
                              {2, Left(Max)},
                              {3, Mina},
                              {4, Max},
                              {5, Mina},
                              {6, Mina},
                              {7, Mina},
                              {8, Max},
                              {9, Mina},
                              {10, Mina}});
        AddStage(SHOW_MAIN, Pointer(BTN_CHALLENGEMAP, "TAP_HERE_BUTTON_CHALLENGE"));
        const auto first = DialogTutParameter(11, {Mina, Position::RightOutOfScreen, Position::OneFifth})
                               .AddSubNpc({.npc = Max, .startPosition = Position::FourFifth});
        AddDialog(SHOW_CHALLENGEMAP, {first, {12, Max}, {13, Max}});
        // Completion comes here, ahead of the two arena pointers, so it does not depend on the
        // player actually starting a duel.
        AddStage(SHOW_CHALLENGEMAP).OnStart([this] { Complete(); }).ThenNext();
        AddStage(SHOW_CHALLENGEMAP, PointerTutParameter(BTN_DUEL_ARENA, "TAP_HERE_BUTTON_CHALLENGE_ARENA"))
            .OnStart([] { app::OfPlay<online::ArenaLesson>()->isInTutorialArena = true; })
            .Then(
                [this] { SignalManager::Get<ui_services::ShowErrorPopupSignal>()->Add(this, &TutorialGroup5::GiveUp); })
            .Closing();
        AddStage(HIDE_JOIN_SEASON_POPUP, Pointer(BTN_START_ARENA, "TAP_HERE_BUTTON_ARENA_FIGHT"))
            .OnStart([this] { hasReachedArena = true; })
            .Closing();
    }

    bool Condition(TutorialKey) const override { return FeatureUtils::IsUnlockFeature(FeatureName::Arena); }
    bool IsErrorData() const override { return hero->featureUnlocked->HasUnlocked(FeatureName::DuelArena); }

private:
    void GiveUp() {
        // exchange returns the old value and sets the flag in one step. The first error before the
        // arena is reached finds false and ends the last stage; a second error, or one after the
        // arena was reached, finds true and does nothing.
        if (std::exchange(hasReachedArena, true)) return;
        Log("complete");
        totalStage.back()->OnComplete();
    }

    bool hasReachedArena = false;
};

// Hints that lead to a mode once it is open.
class ModeHints : public ITutorialGroup {
public:
    ModeHints(int id, std::string name, const Hero& hero, FeatureName feature)
        : ITutorialGroup(id, std::move(name), hero), feature(feature) {}

    bool Condition(TutorialKey) const override { return FeatureUtils::IsUnlockFeature(feature); }
    bool IsCanInterrupt() const override { return true; }

protected:
    // Call it from a hook, not from a constructor: back() must already be the group's final stage.
    // That stage is marked complete here as well, so the group does not stay on it waiting for a
    // tap the hint does not require.
    void Finish() {
        Service::Get<TutorialManager>()->AddTutorialComplete(Id());
        Complete();
        totalStage.back()->SetComplete();
    }

private:
    FeatureName feature;
};

class TutorialGroup6 : public ModeHints {
public:
    explicit TutorialGroup6(const Hero& hero) : ModeHints(6, "Bloody Tower", hero, FeatureName::Tower) {
        AddStage(SHOW_MAIN, Hint(BTN_CHALLENGEMAP, "TAP_HERE_BUTTON_CHALLENGE").SetClone().SetBeside()).Optional();
        AddStage(SHOW_CHALLENGEMAP, Hint(BTN_BLOODY_TOWER, "TAP_HERE_BUTTON_BLOOD_TOWER")).Optional();
        // Arriving at the tower is what finishes this group, since Finish runs when the stage
        // starts. The raid group below has no stage on the boss's screen and finishes from the
        // hook after its last hint.
        AddStage(SHOW_BLOODY_TOWER, Hint(BTN_BLOODYTOWER_START, "TAP_HERE_BUTTON_ARENA_FIGHT").SetBeside())
            .OnStart([this] { Finish(); })
            .Then([this] { totalStage.back()->SetComplete(); })
            .Closing();
    }
};

class TutorialGroup7 : public ModeHints {
public:
    explicit TutorialGroup7(const Hero& hero) : ModeHints(7, "Raid Boss", hero, FeatureName::Raid) {
        AddStage(SHOW_MAIN, Hint(BTN_CHALLENGEMAP).SetClone().SetBeside()).Optional();
        AddStage(SHOW_CHALLENGEMAP, Hint(BTN_RAID_BOSS)).Then([this] { Finish(); }).Closing();
    }
};

// ---- The first three dungeons: hints that lead to one until it is cleared

class NodeHints : public ITutorialGroup {
public:
    NodeHints(int node, TutAnchorObject lantern, const Hero& hero)
        : ITutorialGroup(101 + node, fmt::format("Node 1-{}", node + 1), hero), node(node), lantern(lantern) {
        // The label counts from one and the node from zero: node 0 gives the id 101, the name
        // "Node 1-1" and the key TAP_HERE_BUTTON_MAP1.1.
        const std::string words = fmt::format("TAP_HERE_BUTTON_MAP1.{}", node + 1);
        AddStage(SHOW_MAIN, Hint(BTN_ADVENTURE, "TAP_HERE_BUTTON_ADVENTURE").SetClone().SetBeside()).Optional();
        AddStage(SHOW_WORLD_MAP, Hint(lantern, words.c_str())).Optional().Closing();
        AddStage(SHOW_NODE_INFO, Hint(BTN_NODE_START, "TAP_HERE_BUTTON_FIGHT").SetClone().SetBeside())
            .Optional()
            .Closing();
        // The hint on the victory popup leads on from the dungeon before, which node 0 does not
        // have. Its place is taken by the pause at the start of the first run.
        if (node == 0) AddStage(DUNGEON_START).Optional().OnStart(HoldFirstWave).Closing();
        else
            AddStage(SHOW_DUNGEON_WIN_POPUP, Hint(BTN_NEXT_DUNGEON, "TAP_HERE_BUTTON_NEXT").SetClone().SetWordsBeside())
                .Optional()
                .Closing();
    }

    // The group never counts as complete, so its hints return as often as their screens do. What
    // ends them is IsErrorData, which turns true once the node is cleared, and the constant true
    // of IsAlwaysCheckError asks for that test throughout.
    bool IsComplete() const override { return false; }
    bool IsCanInterrupt() const override { return true; }
    bool IsAlwaysCheckError() const override { return true; }
    bool IsErrorData() const override { return hero->worldMapData->HasCleared(node); }
    bool Condition(TutorialKey key) const override {
        // On the world map the hint needs its lantern to be present as an anchor, or there would
        // be nothing to point at. Other keys pass at once.
        return key != SHOW_WORLD_MAP || TutorialTools::GetAnchorObj(lantern);
    }

private:
    static void HoldFirstWave() { app::VORNCoroutiner::StartCoroutine(PauseDungeon()); }

    // The run's opening releases the stages in the next frame, so they are held after that.
    static Routine PauseDungeon() {
        // The system is fetched before the first wait and kept, so the one released at the end is
        // the one that was held, whatever World() returns by then.
        auto stages = battle::DungeonService::World()->systemManager->GetSystem<dungeon::DungeonSystem>();
        co_yield NextFrame{};
        co_yield EndOfFrame{};
        stages->enableUpdate = false;
        co_yield Seconds{2};
        stages->enableUpdate = true;
    }

    int node;
    TutAnchorObject lantern;
};

// ---- By the fire: what the two say of a map whose master has fallen

// Told over the victory. If the player has hurried on, it comes at the next door; if he has left, at home.
class MapStory : public ITutorialGroup {
public:
    // The lair is the last of a map's ten nodes: map 1 gives 1 * 10 - 1 = 9, and map 5 gives 49.
    MapStory(int map, const Lines& lines, const Hero& hero)
        : ITutorialGroup(200 + map, fmt::format("Story of map {}", map), hero), lair(map * nodesOfMap - 1) {
        // The same dialog is laid down three times, once for each place where it may be told. Only
        // the copy at home is necessary; the first two may be passed over if the player moves on.
        for (auto key : {SHOW_DUNGEON_WIN_POPUP, SHOW_NODE_INFO, SHOW_MAIN}) {
            const bool isLastChance = key == SHOW_MAIN;
            AddDialog(key, lines, isLastChance);
            auto& end = AddStage(key).OnStart([this] { Finish(); }).Closing();
            end.isNecessary = isLastChance;
        }
    }

    bool Condition(TutorialKey) const override {
        // The story is told only between two victories: for map 1, node 9 must be cleared and node
        // 19 not yet. After the next master falls, the older story is out of date and is dropped.
        return hero->worldMapData->HasCleared(lair) && !hero->worldMapData->HasCleared(lair + nodesOfMap);
    }

private:
    void Finish() {
        // Marks the copies under the other keys too, so a story heard over the victory is not
        // repeated at the next door or at home.
        for (auto& stage : totalStage) stage->SetComplete();
        Complete();
    }

    static constexpr int nodesOfMap = 10;
    const int lair;
};

std::vector<Ref<ITutorialGroup>> MakeStory(const ITutorialGroup::Hero& hero) {
    const NpcRequest ila = Right(Mina), brann = Left(Max);
    return {Make<MapStory>(1, Lines{{1, ila}, {2, brann}, {3, Mina}, {4, Max}}, hero),
            Make<MapStory>(2, Lines{{1, brann}, {2, ila}, {3, Mina}, {4, Max}}, hero),
            Make<MapStory>(3, Lines{{1, brann}, {2, ila}, {3, Max}, {4, Mina}}, hero),
            Make<MapStory>(4, Lines{{1, ila}, {2, brann}, {3, Mina}, {4, Max}}, hero),
            Make<MapStory>(
                5, Lines{{1, ila}, {2, brann}, {3, Max}, {4, Mina}, {5, Max}, {6, Mina}, {7, Max}, {8, Mina}}, hero)};
}

}

static void SetFinders() {
    using enum items::CollectType;
    // The finders run when the anchor is asked for, not now, as the cells exist only while the
    // popup has its list. For the weapon no strength is compared: the order of the list's data
    // decides which cell is first.
    TutorialTools::SetFinder(INVENTORY_RUNE, [] { return FirstCellOf<lobby::MasteryPopup>(RUNE); });
    TutorialTools::SetFinder(INVENTORY_HIGHEST_WEAPON, [] { return FirstCellOf<items::EquipmentPopup>(EQUIPMENT); });
}

std::vector<Ref<ITutorialGroup>> MakeLessons(const ITutorialGroup::Hero& hero) {
    // Leaves before SetFinders, so for other hero groups no finder is registered from here.
    if (hero->groupId != 1) return {};
    SetFinders();
    std::vector<Ref<ITutorialGroup>> lessons{MakeFirstDungeon(hero), Make<TutorialGroup2>(hero),
                                             Make<TutorialGroup3>(hero), Make<TutorialGroup4>(hero),
                                             Make<TutorialGroup5>(hero)};
    std::ranges::move(MakeStory(hero), std::back_inserter(lessons));
    // Hints come last: they want every key until they are followed.
    const std::vector<Ref<ITutorialGroup>> hints{
        Make<TutorialGroup6>(hero), Make<TutorialGroup7>(hero), Make<NodeHints>(0, BTN_NODE_1_1, hero),
        Make<NodeHints>(1, BTN_NODE_1_2, hero), Make<NodeHints>(2, BTN_NODE_1_3, hero)};
    std::ranges::copy(hints, std::back_inserter(lessons));
    return lessons;
}

}
