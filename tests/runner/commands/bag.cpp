// The bag and the gallery, and what they show of the hero.
#include "engine/render/camera.h"
#include "engine/render/clips.h"
#include "engine/render/model.h"
#include "engine/ui/lists.h"
#include "game/app/signals.h"
#include "game/bag/equipment/bag_signals.h"
#include "game/bag/equipment/hero_view.h"
#include "game/battle/models/dressing.h"
#include "game/battle/models/model_loading.h"
#include "game/config/heroes/mastery_config.h"
#include "game/config/items/generation_tables.h"
#include "game/items/display/item_texts.h"
#include "game/player_data/current_hero.h"
#include "game/shop/gallery/gallery_signals.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/gear.h"
#include "tests/runner/hands.h"

namespace runner {
namespace {

using namespace items;
using app::SignalManager;

const ScriptCommand preview("preview TYPE RARITY", "shows a rolled piece beside what is worn", [](const Words& words) {
    const auto type = ToEnum<EquipmentType>(words[0]);
    // The hero's piece in that slot goes along with the request, so the popup can set the two side
    // by side.
    auto worn = EquipmentTools::GetEquipmentEquippedInSlot(*player_data::CurrentHero(), type);
    ShowEquipmentPreviewParameter request(RollGear(type, ToEnum<Rarity>(words[1]), EquipmentTier::THREE), 5, 0, {}, {});
    SignalManager::Get<ShowEquipmentPreviewPopupSignal>()->Dispatch(request.SetOwnerName("Wren").SetCompareWith(worn));
    // Gives the popup a frame to appear before the next command looks for it.
    Frame();
});

// What gear and masteries raise must be found on the sheet, but for shares of attack, defence and health.
void CheckSheet(const Words& words) {
    using enum StatType;
    // A set, since gear and masteries may raise the same stat, which needs checking once.
    std::set<StatType> raised;
    // Rows that are marked as not available can't be rolled, so the sheet need not name them.
    for (auto& [key, row] : EquipmentTools::GetJsonEquipmentDropConfig(1)->bonusStatsTypes)
        if (row.availability) raised.insert(row.StatsType());
    for (auto& mastery : config::GetConfig<config::MasteryConfig>()->GetMasteryInfos())
        raised.insert(mastery->GetStatType());
    for (auto share : {BONUS_ATK_PERCENT, BONUS_DEF_PERCENT, BONUS_HP_PERCENT}) raised.erase(share);
    const auto rows = Find(words[0])->AllBelow<CharacterStatDetailRowView>();
    for (StatType stat : raised) {
        // The brackets belong to the markup around the name and make the match exact: "]Attack["
        // is not found in "]Attack Speed[".
        const std::string name = "]" + Utils::GetStatTypeLocalize(stat) + "[";
        if (std::ranges::none_of(rows, [&](auto& row) { return row->lb_title->text.find(name) != std::string::npos; }))
            Fail("it lacks " + ToText(stat));
    }
}
const ScriptCommand sheet("sheet_whole OBJECT", "it names all that gear and masteries raise", CheckSheet);

// ---- Marks: what was seen at one moment, to be compared at a later one, also after a restart

using Marks = std::array<std::size_t, 64>;
// Holds hashes rather than texts or objects, so a mark doesn't depend on what it was taken from
// still being there.
Marks& marks = Shared<Marks>();

std::string LookOfModel() {
    auto model = battle::GetCharacterModelRoot2()->Child(0);  // above a screen that has one too
    if (!model) model = battle::GetCharacterModelRoot()->Child(0);
    if (!model) Fail("no hero is on display");
    std::string look;
    // The look is the list of mesh names, so a piece that swaps a mesh changes it, while a mere
    // change of colour or pose does not.
    for (auto& surface : model->AllBelow<Surface>()) look += surface->mesh->name + " ";
    return look;
}

// Takes the first label and the first picture at or below the object; one that is lacking adds
// nothing to the look.
std::string LookOf(const std::string& name) {
    auto object = Find(name);
    auto label = object->GetBelow<Label>();
    auto picture = object->GetBelow<Sprite>();
    return (label ? label->text : "") + (picture ? picture->sprite : "");
}

std::string PlaceOf(const std::string& name) {
    const Rect bounds = Widget::BoundsOf(Find(name));
    // Rounded to whole units, so a shift by a small fraction seldom counts as a move.
    return fmt::format("{:.0f} {:.0f}", bounds.x, bounds.y);
}

std::size_t Seen(const Words& words) {
    const std::string& what = words[1];
    // Any third word asks for the place, and it goes before the special meaning of "model".
    const bool isPlace = words.Has(2);
    return std::hash<std::string>()(isPlace ? PlaceOf(what) : what == "model" ? LookOfModel() : LookOf(what));
}

// Numbers run from 0 to 63. A negative one becomes huge in the cast, so at() throws for it as it
// does for 64.
std::size_t& Mark(const Words& words) { return marks.at(std::size_t(words.Whole(0))); }

const ScriptCommand mark(
    "mark NUMBER OBJECT [place]",
    "keeps its first text and picture, where it lies, or the look of the hero on display: \"model\"",
    [](const Words& words) { Mark(words) = Seen(words); });

const ScriptCommand same("same NUMBER OBJECT [place]", "as at that mark", [](const Words& words) {
    if (Mark(words) != Seen(words)) Fail("it has changed");
});

// The usage has no third word, so this compares looks and never places.
const ScriptCommand changed("changed NUMBER OBJECT", "since that mark", [](const Words& words) {
    if (Mark(words) == Seen(words)) Fail("it is the same");
});

const ScriptCommand listed("listed LIST COUNT", "the list has so many records", [](const Words& words) {
    const int count = Find(words[0])->GetBelow<ListView>()->Count();
    if (count != words.Whole(1)) Fail(fmt::format("it has {}", count));
});

const ScriptCommand scrollThrough("scroll_through LIST", "to its end; no cells are made on the way",
                                  [](const Words& words) {
                                      auto list = Find(words[0])->GetBelow<ListView>();
                                      // Counted before scrolling, to be held against the number at
                                      // the end: a list that reuses its cells keeps it the same.
                                      const std::size_t cells = list->gameObject->Children().size();
                                      // Goes row by row: 50 records in 4 columns are visited at 0,
                                      // 4, 8 and on to 48. The frame after each step lets the list
                                      // lay out its cells.
                                      for (int index = 0; index < list->Count(); index += list->Columns()) {
                                          list->ScrollTo(index);
                                          Frame();
                                      }
                                      // The last record has a cell only when the list has really
                                      // come to show it.
                                      if (!list->CellOf(list->Count() - 1)) Fail("its end was not reached");
                                      if (const std::size_t now = list->gameObject->Children().size(); now != cells)
                                          Fail(fmt::format("{} cells became {}", cells, now));
                                  });

const ScriptCommand poke("poke CLIP", "taps the hero on display, who then plays this", [](const Words& words) {
    auto model = battle::GetCharacterModelRoot()->Child(0);
    // One unit above the model's origin, so that the tap lands on the body and not at the feet.
    // The camera is the one that draws the model's layer, as another would give a different point
    // on the screen.
    const Vector3 chest = Camera::For(model->layer)->WorldToScreen(model->Position() + Vector3{0, 1, 0});
    Tap({chest.x, chest.y});
    if (!model->GetBelow<ClipPlayer>()->Playing(words[0])) Fail("he doesn't");
});

}
}
