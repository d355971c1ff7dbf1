/*
 * Commands that give the hero pets, and checks on pets, worn ancients and how figures appear on
 * the screen. Checks of the account read the current hero, while those of a battle read the
 * running one and need it to have started. Counts and levels go through ExpectCount, which names
 * the value found. Checks over a span of time turn WaitUntil around where something must not
 * happen: there, a condition that comes true is the failure. GivePet is outside the unnamed
 * namespace, so other files of the runner can use it too.
 */
#include "game/player_data/current_hero.h"
#include "tests/runner/pets.h"
#include "engine/render/model.h"
#include "game/app/signals.h"
#include "game/bag/pets/pet_signals.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/status/pet_list.h"
#include "game/items/ancients/ancient_utils.h"
#include "game/items/pets/pet_utilities.h"
#include "game/player_data/gear/pet_generation.h"
#include "game/player_data/gear/worn_ancients.h"
#include "game/player_data/save_controller.h"
#include "tests/runner/battle.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"

namespace runner {
using namespace items;
using player_data::CurrentHero;

// Rarity and tier go in as lists of a single entry, so the roll has no other to choose from. The
// new pet is returned so that the caller can go on to change it, as the pet command does with its
// level.
Ref<PetCollectData> GivePet(const std::string& kind, Rarity rarity, EquipmentTier tier) {
    player_data::SaveSoon();
    return CurrentHero()->inventoryData->AddNewPet(GeneratePetLogic().Generate({{rarity}}, {{tier}}, kind, -1));
}

namespace {

// Demands the exact number, with neither more nor fewer allowed.
void ExpectCount(const std::string& what, int is, int expected) {
    if (is != expected) Fail(fmt::format("{} is {}", what, is));
}

const ScriptCommand pet("pet KIND RARITY [TIER] [COUNT] [LEVEL]",
                        "rolls pets of a name, or any with \"pet\": pet mudling RARE 2", [](const Words& words) {
                            // Left out, TIER is 1, COUNT is 1 and LEVEL is 0. Words count by
                            // position, so a level can only be given after a tier and a count:
                            // "pet mudling RARE 2 3 5" makes three of tier 2 at level 5. A count
                            // of zero makes none.
                            for (int left = words.Whole(3, 1); left > 0; --left)
                                GivePet(words[0], ToEnum<Rarity>(words[1]), EquipmentTier(words.Whole(2, 1)))
                                    ->SetEnhanceLevel(words.Whole(4, 0));
                        });

const ScriptCommand petCount("pet_count COUNT", "the hero owns so many pets", [](const Words& words) {
    ExpectCount("the number of his pets", CurrentHero()->inventoryData->TotalPetCount(), words.Whole(0));
});

const ScriptCommand petOut("pet_out LEVEL PIECES", "the pet that is out is enhanced so far, and wears so many",
                           [](const Words& words) {
                               auto out = PetUtilities::GetCurrentPetEquipped(*CurrentHero());
                               // The lines below use the pet without a further check, so they rely
                               // on Fail not returning.
                               if (!out) Fail("no pet is out");
                               ExpectCount("its level", out->enhanceLevel(), words.Whole(0));
                               ExpectCount("the number of its pieces",
                                           int(PetUtilities::GetListEquipmentEquipped(out, *CurrentHero()).size()),
                                           words.Whole(1));
                           });

const ScriptCommand petNear("pet_near DISTANCE", "in a battle, the hero's pet is unhurt and no farther from him",
                            [](const Words& words) {
                                auto hero = Battle::Current()->hero;
                                auto& pets = hero->GetComponent<battle::PetListComponent>()->GetPets();
                                // Checked before the first pet is taken from the list, as there
                                // would be none to take from an empty one.
                                ExpectCount("the number of his pets", int(pets.size()), 1);
                                // Only the distance along the road counts, on either side of him:
                                // a hero at 3 and a pet at 1.5 are 1.5 apart, whatever their
                                // heights.
                                const float distance = std::abs(Battle::PlaceOf(pets[0]).x - Battle::PlaceOf(hero).x);
                                if (distance > words.Number(0)) Fail(fmt::format("it is {} away", distance));
                                if (Battle::HealthOf(pets[0]) < 1) Fail("it was hurt");
                            });

// Joins the extents of every surface below the figure, then carries the two extreme corners
// through the camera of the figure's layer. The result is in screen coordinates and holds for the
// present pose only, so callers ask for it again at each check.
Bounds OnScreen(const Ref<GameObject>& figure) {
    Bounds extent, seen;
    for (auto& surface : figure->AllBelow<Surface>()) extent.Add(surface->Extent());
    for (auto& corner : {extent.least, extent.most}) seen.Add(Camera::For(figure->layer)->WorldToScreen(corner));
    return seen;
}

const ScriptCommand below("stays_below FIGURE OBJECT SECONDS", "in each pose that he or his pet takes meanwhile",
                          [](const Words& words) {
                              const Ref<GameObject> figure = Find(words[0]), object = Find(words[1]);
                              // The object's edge is worked out once, before the wait, so the
                              // object should be at rest by then. The figure is measured anew each
                              // time.
                              const Vector3 edge = object->World().Point({0, object->Get<Widget>()->Area().y, 0});
                              const float lowest = Camera::For(object->layer)->WorldToScreen(edge).y;
                              auto reachesIt = [&] { return OnScreen(figure).most.y > lowest; };
                              // Passes only after the whole time has gone by without a touch; it
                              // fails as soon as one pose reaches higher than the edge.
                              if (WaitUntil(reachesIt, words.Number(2))) Fail("it reaches over it");
                          });
const ScriptCommand whole("stays_whole FIGURE SECONDS", "in no pose meanwhile does the screen cut off its left",
                          [](const Words& words) {
                              const Ref<GameObject> figure = Find(words[0]);
                              // The screen's left edge is at 0, so any part with a negative x is
                              // cut off. The other three sides are not checked.
                              if (WaitUntil([&] { return OnScreen(figure).least.x < 0; }, words.Number(1)))
                                  Fail("it leaves the screen");
                          });
const ScriptCommand drawnOver("drawn_over OBJECT OTHER", "where both are, one sees the first", [](const Words& words) {
    const auto height = [](const Ref<GameObject>& object) {
        const auto panel = Panel::Of(object);
        // Pairs compare by their first member, then by the second. The camera's order thus
        // decides, and the panel's depth matters only under equal orders: (1, 0) lies over (0, 9).
        // What has no panel counts as depth 0.
        return std::pair(Camera::For(object->layer)->order, panel ? panel->depth : 0);
    };
    // Equal heights fail as well, since then nothing here says which is drawn later.
    if (height(Find(words[0])) <= height(Find(words[1]))) Fail("it lies below");
});

const ScriptCommand cheered("cheered SECONDS", "within that time the hero's attack rises", [](const Words& words) {
    auto attack = Battle::Current()->hero->GetComponent<battle::AttackComponent>();
    // Compares with the original damage, not with that at the command's start, so an attack that
    // is already raised passes at once.
    if (!WaitUntil([&] { return attack->CurAttackDamage() > attack->originalAttackDamage; }, words.Number(0)))
        Fail("it has not risen");
});

const ScriptCommand ancientLevel("ancient_level LEVEL", "of the first ancient that the hero wears",
                                 [](const Words& words) {
                                     auto worn = AncientUtils::GetEquippedAncients(*CurrentHero());
                                     // Must come before worn[0] is read, which an empty list does
                                     // not have.
                                     if (worn.empty()) Fail("he wears none");
                                     ExpectCount("its level", AncientUtils::GetSkillPowerLevel(*worn[0]),
                                                 words.Whole(0));
                                 });

}
}
