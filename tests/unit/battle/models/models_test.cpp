/*
 * Loads small made-up prefabs and checks how a character model is dressed and shown. The fixture
 * builds a bare model and three pieces that differ in the tag on their weapon, so the tag tells
 * which piece is worn. ReplaceSkinnedMesh swaps one piece, ReplaceCharacterWeapon chooses between
 * cosmetic, item and default, and LoadModelReview puts a model under a shared root. The collected
 * error lines set quiet fallbacks apart from reported ones.
 */
#include "engine/render/model.h"
#include "game/battle/models/dressing.h"
#include "game/battle/models/model_loading.h"
#include "game/battle/models/model_parts.h"
#include "game/config/items/equipment_visuals.h"
#include "game/records/items/equipment.h"
#include "tests/unit/battle/movement/yard.h"

namespace battle {
namespace {

struct Models : Yard {
    Models() {
        Assets::Put("Characters/Group_77/1/77_1_Prefab_Simple", ".template.json", R"({"children": [
            {"name": "hip", "children": [{"name": "hand"}, {"name": "spine02_joint"}]},
            {"name": "weapon", "tag": "bare", "components": {"Surface": {}}}]})");
        // The pieces name the bones hand, which the model also has, and tail, which it lacks, so
        // binding is tried both ways. Glow is a normal effect, Sparkle one for showing off.
        for (std::string name : {"Stick", "Sword", "Torch"})
            Assets::Put("Test/" + name, ".template.json", R"({
                "components": {"ModelEffectEditor": {"fx": ["hand/Glow"], "fxShowOff": ["hand/Sparkle"]}},
                "children": [
                    {"name": "hand", "children": [{"name": "Glow", "position": [1, 2]}, {"name": "Sparkle"}]},
                    {"name": "tail"},
                    {"name": "weapon", "tag": ")" + name + R"(",
                     "components": {"Surface": {"rootBone": "hand", "bones": ["hand", "tail"]}}}]})");
        model = Copy(Assets::Load<GameObject>("Characters/Group_77/1/77_1_Prefab_Simple"));
        model->SetLayer(Layer::NormalEntity);
    }
    Ref<GameObject> model;
    ErrorLines errors;
};

TEST_F(Models, WingsTurnWithTheirJointAndFoldOnTheGround) {
    auto joint = model->FindDeep("spine02_joint");
    auto bone = joint->Add<Bone>();
    Assets::Put("Test/FoldingWing", ".template.json", R"({"components": {"WingFolding": {}}})");
    auto wing = Copy(Assets::Load<GameObject>("Test/FoldingWing"), joint);
    // The sign of the width follows stretch. The wing folds to 0.2 when stretch and angle share a
    // sign, as with 1 and 90 or -1 and -90, and keeps full width at 1 and -90.
    struct {
        float stretch, angle, width;
    } cases[] = {{1, 0, 1}, {-1, 0, -1}, {1, 90, 0.2f}, {1, -90, 1}, {-1, -90, -0.2f}};
    for (auto& one : cases) {
        bone->stretch.x = one.stretch;
        joint->SetLocalEulerAngles({0, 0, one.angle});
        Frame();
        EXPECT_NEAR(wing->LocalScale().x, one.width, 0.01f) << one.stretch << " " << one.angle;
    }
}

TEST_F(Models, APieceIsBoundToTheModelAndBringsItsEffects) {
    auto hand = model->Find("hip/hand");
    EXPECT_EQ(ReplaceSkinnedMesh("Test/Sword", "weapon", model, true), hand);
    auto surface = model->Find("weapon")->Get<Surface>();
    EXPECT_EQ(surface->gameObject->layer, Layer::NormalEntity);
    EXPECT_EQ(surface->bones[0], hand);
    // The model has no tail, so this bone stays empty, and no error is logged for it.
    EXPECT_FALSE(surface->bones[1]);
    EXPECT_EQ(hand->Find("Glow")->LocalPosition(), Vector3(1, 2));
    EXPECT_TRUE(hand->Find("Sparkle")->Active());

    // Passing false leaves the show-off effects out. The sword and its effects are gone
    // afterwards: the model has two children, hip and weapon, and hand holds just the torch's
    // Glow.
    ReplaceSkinnedMesh("Test/Torch", "weapon", model, false);
    EXPECT_EQ(model->Find("weapon")->tag, "Torch");
    EXPECT_EQ(model->Children().size(), 2u);
    EXPECT_EQ(hand->Children().size(), 1u);
    EXPECT_TRUE(errors.all.empty());
}

TEST_F(Models, WhatIsMissingIsLoggedAndChangesNothing) {
    EXPECT_FALSE(ReplaceSkinnedMesh("Test/None", "weapon", model, false));
    EXPECT_FALSE(ReplaceSkinnedMesh("Test/Sword", "head", model, false));
    EXPECT_EQ(errors.all.size(), 2u);
    EXPECT_EQ(model->Find("weapon")->tag, "bare");
    EXPECT_TRUE(model->Find("hip/hand")->Children().empty());
}

TEST_F(Models, ACosmeticWinsOverTheItemAndEachFallsBackWhenItsPieceIsMissing) {
    auto look = [](const char* type, int id, const char* piece) {
        return fmt::format(R"("{1}": {{"equipmentType": "{0}", "visualId": {1}, "minRarity": "DAMAGED",
            "maxRarity": "DAMAGED", "visualFolderParent": {{"character11": "Test"}}, "visualCommonPath": "{2}"}})",
                           type, id, piece);
    };
    auto visuals = json::To<Ref<config::EquipmentVisualConfig>>(fmt::format(
        R"({{"defaults": {{"WEAPON": {{"visualFolderParent": {{"character11": "Test"}}, "path": "Stick"}}}},
             "weaponAvailables": {{{}, {}}}, "cosmeticWeaponAvailables": {{{}}}, "cosmeticWingAvailables": {{{}}}}})",
        look("WEAPON", 1, "Sword"), look("WEAPON", 2, "null"), look("COSMETIC_WEAPON", 3, "Torch"),
        look("COSMETIC_WING", 4, "Torch")));
    visuals->OnMapValue("");
    auto worn = [](int id) { return CharacterVisualInfo{.visualId = id, .available = true}; };
    struct Case {
        CharacterVisualInfo item, cosmetic;
        const char* shown;
        std::size_t errorsSoFar;
    };
    // The error count runs on through the cases. Cosmetic 3 shows Torch, but gives way to Sword
    // when it is not available; item 2, whose piece is null, falls back to the default Stick
    // quietly; cosmetic 5 is in no table, so Sword is shown and one error logged.
    for (auto& one : {Case{worn(1), worn(3), "Torch", 0}, Case{worn(1), {.visualId = 3}, "Sword", 0},
                      Case{worn(2), worn(0), "Stick", 0}, Case{worn(1), worn(5), "Sword", 1}}) {
        ReplaceCharacterWeapon({1, 1, model}, one.item, one.cosmetic, *visuals);
        EXPECT_EQ(model->Find("weapon")->tag, one.shown);
        EXPECT_EQ(errors.all.size(), one.errorsSoFar);
    }

    // A wing is hung whole under the joint, with its own hand and effects, rather than bound to
    // the model's bones.
    ReplaceWing({1, 1, model}, CharacterVisualInfo{.visualId = 4}, *visuals);
    Frame();
    auto wing = model->Find("hip/spine02_joint")->Child(0);
    EXPECT_TRUE(wing->Get<RandomPlayWingAnimation>());
    EXPECT_TRUE(wing->Find("hand/Sparkle"));
}

TEST_F(Models, TheSharedRootShowsOneModelWhereItsAnchorIs) {
    auto anchor = Box(panel, {320, -180}, 10, 10)->gameObject;
    anchor->layer = Layer::UI;
    camera->layers = int(Mask(Layer::UI));
    std::vector<Ref<GameObject>> shown;
    for (int i = 0; i < 2; ++i) {
        LoadModelReview(77, 1, Make<DefaultLoadModelLogic>(anchor), [&](Ref<GameObject> one) { shown.push_back(one); });
        Frame();
    }
    ASSERT_EQ(shown.size(), 2u);
    // The second load removes the model of the first.
    EXPECT_FALSE(shown[0]);
    EXPECT_EQ(shown[1]->LocalPosition(), Vector3(0.26f, 0.17f, 10));
    // The anchor lies 320 right of and 180 below the centre, a quarter of a 1280 by 720 view,
    // hence 0.75 across and 0.25 up.
    Vector2 seen = Camera::For(shown[1]->layer)->WorldToViewport(GetCharacterModelRoot()->Position());
    EXPECT_LT(Distance(seen, {0.75f, 0.25f}), 0.001f);

    GetCharacterModelRoot()->SetActive(false);
    LoadModelReview(77, 1, Make<DefaultLoadModelLogic>(anchor), {});
    Frame();
    EXPECT_FALSE(GetCharacterModelRoot()->ActiveSelf()) << "who arrives during a dialog stays hidden";

    // The camera's mask holds UI alone, so UI4 lies outside it; the model is still handed over,
    // with a single error for the whole test.
    anchor->layer = Layer::UI4;
    LoadModelReview(77, 1, Make<UiLoadModelLogic>(anchor), [&](Ref<GameObject> one) { shown.push_back(one); });
    Run(0.1);
    EXPECT_EQ(shown.size(), 3u);
    EXPECT_EQ(errors.all.size(), 1u);
}

}
}
