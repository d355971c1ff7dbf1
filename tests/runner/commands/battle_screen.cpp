// Prepares what the interface of a dungeon shows, and checks what its controls do to the hero.
#include "engine/scene/scenes.h"
#include "game/app/signals.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/board/dungeon_signals.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/hud/hud_mediator.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/skills/fighter/skill_component.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "game/doors/boost_items.h"
#include "game/dungeon/controls/input_layout.h"
#include "game/dungeon/hud/dungeon_interface.h"
#include "game/dungeon/hud/objective_views.h"
#include "game/player_data/current_hero.h"
#include "game/records/item_info.h"
#include "game/records/items/hero_skills.h"
#include "game/records/items/inventory.h"
#include "tests/runner/battle.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"

namespace runner {
namespace {

using battle::DungeonService;
using player_data::CurrentHero;

// The commands below use the result without testing it, so a missing hero has to end the command
// here, with a message of its own. It is asked for anew at each use and not kept between commands.
Ref<battle::Entity> Hero() {
    auto hero = DungeonService::MainCharacter();
    if (!hero) Fail("no hero is in a battle");
    return hero;
}

const ScriptCommand takeAlong("take_along BOOST ...", "switches them on for the next runs", [](const Words& words) {
    // Each word is turned into a boost and switched on. Boosts that aren't named keep the setting
    // they had, as nothing is switched off here.
    for (std::size_t i = 0; words.Has(i); ++i) dungeon::SetUseBoostItem(ToEnum<items::BoostItemType>(words[i]), true);
});

const ScriptCommand equip("equip_skills SKILL ...", "the account's hero, for the next runs", [](const Words& words) {
    // The reference leads into the account's own preset, so the change lasts beyond this command.
    // The old list is emptied first: the skills then stand in the order of the words, and a call
    // without words leaves none equipped.
    auto& equipped = CurrentHero()->pvePresetData->skillEquippedData->listActiveSkillEquipped;
    equipped.clear();
    for (std::size_t i = 0; words.Has(i); ++i) equipped.push_back(words.Whole(i));
});

const ScriptCommand layout("button_layout ID", "as if the player had chosen it", [](const Words& words) {
    // The ID is stored before the signal goes out, so that a listener that reads the account finds
    // the new layout and not the former one.
    CurrentHero()->characterSkillData->SetControllerLayoutId(words.Whole(0));
    app::SignalManager::Get<dungeon::OnChangeControllerLayoutSignal>()->Dispatch();
});

const ScriptCommand does("hero_does STATE SECONDS", "in that time he gets into a state whose name begins so",
                         [](const Words& words) {
                             // Hero and state are read afresh at each test, since both can change
                             // while the time runs. Only the beginning is compared, so "Att" would
                             // accept both "Attack1" and "Attack2".
                             auto isThere = [&] { return Battle::StateOf(Hero()).starts_with(words[0]); };
                             if (!WaitUntil(isThere, words.Number(1))) Fail("he is in " + Battle::StateOf(Hero()));
                         });

const ScriptCommand moves("hero_moves SECONDS LEAST MOST", "how far to the right", [](const Words& words) {
    // The difference keeps its sign: from 3 to 5.5 he moved by 2.5, from 3 to 1 by -2. A way to
    // the left is therefore expected with negative bounds, the smaller one first, as in -3 and -1.
    // Both bounds are themselves allowed.
    float from = Battle::PlaceOf(Hero()).x;
    Pass(words.Number(0));
    float way = Battle::PlaceOf(Hero()).x - from;
    if (way < words.Number(1) || way > words.Number(2)) Fail(fmt::format("he moved by {}", way));
});

const ScriptCommand mind("hero_mind on|off", "whether auto-play leads him now", [](const Words& words) {
    // Only the word "on" asks for auto-play to be enabled; any other word expects it to be off.
    if (Hero()->GetComponent<battle::NewMonsterAIComponent>()->Enable() != (words[0] == "on"))
        Fail("it is the other way");
});

const ScriptCommand health("hero_health PERCENT", "leaves him so much", [](const Words& words) {
    auto health = Hero()->GetComponent<battle::HealthComponent>();
    // The health itself comes first, because the bar below is given the value read back from the
    // component. With 200 at most and PERCENT 25, he is left with 50.
    health->SetCurHealth(health->MaxHealth() * words.Number(0) / 100);
    Hero()->GetComponent<battle::HUDMediatorComponent>()->UpdateHpBar(health->CurHealth(), health->MaxHealth());
    // The bar takes amounts, but this signal takes a share: 25 percent is sent as 0.25. Without
    // the two calls after SetCurHealth, the screen would depend on someone else announcing the
    // change.
    DungeonService::Signals()->Get<battle::UpdateMainCharacterHealthSignal>()->Dispatch(words.Number(0) / 100);
});

const ScriptCommand stunned("hero_stunned SECONDS", "as by a blow", [](const Words& words) {
    const battle::DefaultStunInfo blow{.duration = words.Number(0)};
    // The hero stands in for the one who strikes as well: he is handed to the modifier that his
    // own character receives, so no enemy has to be near.
    Hero()->GetComponent<battle::SkillComponent>()->character->AddModifier(Make<battle::StunModifier>(blow, Hero()));
});

const ScriptCommand cell("pickup_cell", "fills the cell that no template has with a piece of the hero's",
                         [](const Words&) {
                             // The view is put together by hand. Both sprites must be assigned
                             // before Show, as they are what the check afterwards looks into for a
                             // picture.
                             auto cell = GameObject::New("Picked", Look("Potion"))->Add<dungeon::PickupItemView>();
                             cell->sp_bg = GameObject::New("Rarity", cell->gameObject)->Add<Sprite>();
                             cell->sp_icon = GameObject::New("Icon", cell->gameObject)->Add<Sprite>();
                             // The first piece of equipment is taken without a test, so the
                             // account must own at least one.
                             auto piece = CurrentHero()->inventoryData->GetAllEquipmentCollectDatas().front();
                             cell->Show(player_data::ItemInfo(piece->configId));
                             if (cell->sp_bg->sprite.empty() || cell->sp_icon->sprite.empty()) Fail("it stays empty");
                             cell->Hide();
                         });

const ScriptCommand countdown("clock_shows SECONDS", "the countdown on the screen alone runs down to that",
                              [](const Words& words) {
                                  auto view = Scenes::First<dungeon::DungeonStageLosingConditionView>();
                                  // The view is told the time that has passed, not the time that
                                  // is left. With 90 seconds left and SECONDS 10 it is told 80,
                                  // which leaves 10. The dungeon's own clock isn't touched.
                                  view->OnDungeonUpdate(view->TimeLeft() - words.Number(0));
                              });

const ScriptCommand below("below_feet OBJECT", "it lies lower in the picture than the hero stands",
                          [](const Words& words) {
                              // The object and the hero may belong to different cameras, so their
                              // places can't be compared directly. Each is first turned into a
                              // point of the picture by the camera of its own layer.
                              const auto heightOf = [](const Ref<GameObject>& object, const Vector3& point) {
                                  return Camera::For(object->layer)->WorldToScreen(point).y;
                              };
                              const Ref<GameObject> object = Find(words[0]), hero = battle::ModelOf(Hero());
                              // The upper edge counts, so the whole object has to lie beneath the
                              // hero's position. Only the height matters, wherever it lies
                              // sideways, and an edge exactly level with him passes.
                              const float top = heightOf(object, {0, Widget::BoundsOf(object).Top(), 0});
                              if (top > heightOf(hero, hero->Position())) Fail("it reaches higher");
                          });

const ScriptCommand form("arcane_buttons on|off", "the controls alone take that form", [](const Words& words) {
    // The hero is only passed along as an argument; this command gives him no other form himself.
    // Any word but "on" brings the normal controls back.
    auto controls = Scenes::First<dungeon::UserButtonInputLayout>();
    if (words[0] == "on") controls->ChangeToArcaneForm(Hero());
    else controls->BackToNormalForm(Hero());
});

}
}
