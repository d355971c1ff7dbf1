/*
 * Checks that the art named in the tables exists and fits. Each hero with a figure is dressed in
 * turn with the pieces of the visual table, and meshes, bones, effects and wings are looked at on
 * a copy of his model. Names and icons are looked up without a model. Missing ones are gathered in
 * a set and reported together when the fixture goes away, whereas errors and broken models fail on
 * the spot.
 */
#include "engine/render/clips.h"
#include "engine/render/model.h"
#include "engine/render/particles.h"
#include "game/app/localization.h"
#include "game/battle/models/dressing.h"
#include "game/config/items/equipment_visuals.h"
#include "game/config/items/pet_tables.h"
#include "game/items/display/item_icons.h"
#include "tests/unit/items/equipment/shipped_gear.h"
#include <set>

namespace items {
namespace {

using Look = Ref<config::EquipmentVisualAvailableInfo>;

// The empty value only tells NamesOf which enum is meant. A new named member is covered without
// touching the tests.
template <class E>
std::vector<E> Every() {
    std::vector<E> values;
    for (auto& [name, value] : NamesOf(E()).Members()) values.push_back(E(value));
    return values;
}

struct ShippedLooks : GearTables {
    // Runs after the test body, even if an ASSERT has left it early, so the gathered names are
    // reported and the copied models destroyed in any case.
    ~ShippedLooks() override {
        EXPECT_EQ(missing, std::set<std::string>());
        for (auto& model : models) model->Destroy();
    }

    // Group 2 gives "Characters/Group_2/1/2_1_Prefab_Simple".
    static std::string ModelPath(int group) { return fmt::format("Characters/Group_{0}/1/{0}_1_Prefab_Simple", group); }

    // Those who have a figure.
    static std::vector<int> Heroes() {
        std::vector<int> groups;
        for (int group = 1; group <= 5; ++group)
            if (Assets::Load<GameObject>(ModelPath(group))) groups.push_back(group);
        // With no figures at all, the loops of the tests would have nothing to do and pass without
        // checking anything.
        EXPECT_FALSE(groups.empty());
        return groups;
    }

    std::vector<Look> Looks() const {
        std::vector<Look> all;
        for (auto* table :
             {&visuals->weaponAvailables, &visuals->helmetAvailables, &visuals->chestArmorAvailables,
              &visuals->pantAvailables, &visuals->ringAvailables, &visuals->amuletAvailables,
              &visuals->cosmeticWeaponAvailables, &visuals->cosmeticHelmetAvailables,
              &visuals->cosmeticChestArmorAvailables, &visuals->cosmeticWingAvailables, &visuals->ancientAvailables})
            for (auto& [key, look] : *table) all.push_back(look);
        return all;
    }

    static std::vector<Rarity> RaritiesOf(const Look& look) {
        std::vector<Rarity> rarities;
        // Both ends are included, so a look from rank 2 to 4 gives three rarities. This relies on
        // rarities being numbered without gaps.
        for (int rank = int(look->MinRarity()); rank <= int(look->MaxRarity()); ++rank)
            rarities.push_back(Rarity(rank));
        return rarities;
    }

    static std::string_view SurfaceOf(EquipmentType type) {
        using enum EquipmentType;
        if (type == WEAPON || type == COSMETIC_WEAPON) return battle::WEAPON_SURFACE_NAME;
        if (type == HELMET || type == COSMETIC_HELMET) return battle::HEAD_SURFACE_NAME;
        // The empty name stands for what replaces no surface of the body, such as pants, rings and
        // wings. Callers have to skip it.
        return type == CHEST_ARMOR || type == COSMETIC_CHEST_ARMOR ? battle::BODY_SURFACE_NAME : "";
    }

    Ref<GameObject> NewModel(int group) {
        // The fixture keeps each copy, so tests may drop theirs without destroying it. The copies
        // stay inactive.
        return models.emplace_back(CopyInactive(Assets::Load<GameObject>(ModelPath(group))));
    }

    void ExpectToFit(int group, const std::string& path, std::string_view surfaceName) {
        SCOPED_TRACE(path);
        // Dressing changes the model, so each piece gets a fresh one. Otherwise bones and effects
        // of the last piece could hide a fault in the next.
        auto model = NewModel(group);
        ASSERT_TRUE(battle::ReplaceSkinnedMesh(path, surfaceName, model, true));
        auto surface = model->Find(surfaceName)->Get<Surface>();
        ASSERT_TRUE(surface->mesh && surface->mesh->page);
        // A bone outside this model would leave the piece behind when the hero moves.
        for (auto& bone : surface->bones) EXPECT_TRUE(bone && bone->Inside(model));
        // As many effects as the piece itself has: fewer means that some were lost, more that old
        // ones stayed on.
        EXPECT_EQ(model->AllBelow<ParticleSystem>(true).size(),
                  Assets::Load<GameObject>(path)->AllBelow<ParticleSystem>(true).size());
    }

    void ExpectIcon(const std::string& name, const char* family) {
        if (!Utils::GetAtlas(name, family, {})) missing.insert("icon " + name);
    }

    Ref<config::EquipmentVisualConfig> visuals = config::GetConfig<config::EquipmentVisualConfig>();
    std::vector<Ref<GameObject>> models;
    std::set<std::string> missing;  // each is told once, whichever heroes lack it
};

TEST_F(ShippedLooks, EveryPieceFitsItsHero) {
    for (int group : Heroes()) {
        for (auto& [type, bare] : visuals->defaults)
            ExpectToFit(group, bare->GetVisualPath(group, 1), SurfaceOf(ToEnum<EquipmentType>(type)));
        for (auto& look : Looks())
            if (auto surface = SurfaceOf(look->GetEquipmentType()); !surface.empty())
                for (auto rarity : RaritiesOf(look)) ExpectToFit(group, look->GetVisualPath(group, 1, rarity), surface);
    }
    EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(ShippedLooks, WingsHaveAJointToHangOnAndTwoClips) {
    for (int group : Heroes()) {
        // The wing is hung on a joint found by name, and a figure without that joint couldn't wear
        // any.
        EXPECT_TRUE(NewModel(group)->FindDeep(battle::AddWingToCharacterModelAction::GetJointName(group)));
        for (auto& [key, look] : visuals->cosmeticWingAvailables) {
            const auto path = look->GetVisualPath(group, 1, look->MinRarity());
            auto wing = Assets::Load<GameObject>(path);
            ASSERT_TRUE(wing) << path;
            EXPECT_TRUE(wing->GetBelow<Surface>(true)->mesh) << path;
            EXPECT_GE(wing->Get<ClipPlayer>()->clips->clips.size(), 2u) << path;
        }
    }
    EXPECT_EQ(errors, std::vector<std::string>());
}

TEST_F(ShippedLooks, EachHasANameAndAnIconAndModelOfItsOwn) {
    for (int group : Heroes()) {
        // Started anew for each hero: two heroes may share a picture, but two looks of one hero
        // may not. Icons and models go into the same set.
        std::set<std::string> taken;
        for (auto& look : Looks()) {
            const auto name = look->GetLocalizeName(group, 1);
            if (!app::Localization::HasTerm(name)) missing.insert("text " + name);
            const auto icon = look->GetIcon(group, 1), model = look->GetVisualPath(group, 1, look->MinRarity());
            EXPECT_TRUE(taken.insert(icon).second) << icon;
            // A look may do without a model. Those empty paths are let through, or the second one
            // would count as a duplicate.
            EXPECT_TRUE(model.empty() || taken.insert(model).second) << model;
            for (auto rarity : RaritiesOf(look))
                ExpectIcon(Utils::GetEquipmentIconSpriteName(icon, rarity), AtlasName::EQUIPMENT_ICON);
        }
        // A set has a single rarity, unlike the looks above, so one icon is enough.
        for (auto& [key, set] : visuals->sets)
            ExpectIcon(Utils::GetEquipmentIconSpriteName(set->GetIcon(group, 1), set->Rarity()),
                       AtlasName::EQUIPMENT_ICON);
    }
}

TEST_F(ShippedLooks, PetsRunesAndPowdersHaveTheirIcons) {
    for (auto& [key, pet] : config::GetConfig<config::PetVisualConfig>()->pets) {
        ExpectIcon(pet.icon, AtlasName::PET_ICON);
        EXPECT_TRUE(pet.prefabPath.empty() || Assets::Load<GameObject>(pet.GetPath())) << pet.GetPath();
    }
    for (auto type : Every<RuneType>())
        for (auto rarity : Every<RuneRarity>())
            ExpectIcon(Utils::GetRuneIconSpriteName(type, rarity), AtlasName::RUNE_ICON);
    for (auto type : Every<CraftingMaterialType>())
        for (auto rarity : Every<Rarity>())
            ExpectIcon(Utils::GetMaterialIconSpriteName(type, rarity), AtlasName::ICON_ATLAS);
}

}
}
