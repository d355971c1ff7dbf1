/*
 * Checks the controls on the screen: the buttons of each layout must lie below the fighters and
 * apart from each other, a corner that is scaled must keep what it holds in place, and a corner
 * shrinks for a player with keys and grows again for his hand. The first two tests measure the
 * prefabs themselves. The others send SDL events and touches to a small stage, where Scale lets a
 * second pass before it reads the size.
 */
#include "game/dungeon/controls/input_layout.h"
#include "game/config/controller_layouts.h"
#include "tests/unit/stage.h"
#include <SDL.h>

namespace dungeon {
namespace {

// Fingers need more room than what is drawn, and get as much of it however small a layout draws a button.
struct Disc {
    Vector2 place;
    float drawn;
    float touched;
};

Disc DiscOf(const Ref<GameObject>& mark, const Ref<GameObject>& button) {
    // The mark gives place and scale, the button its sizes, and both are halved to radii. Only the
    // drawn one is scaled: a sprite and touch area 200 wide under a mark of scale 0.5 give 50
    // drawn and 100 touched.
    auto sprite = button->Get<Sprite>();
    return {mark->LocalPosition(), sprite->width * mark->LocalScale().x / 2, button->Get<TouchArea>()->Size().x / 2};
}

// Feet, shadows and harmful pools reach down to 195 above the screen's lower edge.
TEST(ControllerLayouts, KeepAllButtonsBelowTheFightersAndApartFromEachOther) {
    constexpr float ground = 195;
    auto controls = Assets::Load<GameObject>("GUIPrefabs/UserButtonInputController");
    auto skill = Assets::Load<GameObject>("GUIPrefabs/Dungeon/ButtonSkillView");
    auto ancient = Assets::Load<GameObject>("GUIPrefabs/Dungeon/ButtonAncientSkillView");
    for (auto& layout : config::ControllerLayoutConfig::Get()->layouts) {
        auto marks = Assets::Load<GameObject>(layout.prefabPath)->Get<SkillInputLayoutTemplate>();
        std::vector<Disc> discs{DiscOf(marks->btn_attack, controls->Find("Right/Attack/Button")),
                                DiscOf(marks->btn_jump, controls->Find("Right/Jump/Button")),
                                DiscOf(marks->btn_dash, controls->Find("Right/Dash/Button"))};
        // The containers have to be in the order of ButtonSkillType, since the index alone decides
        // whether the plain or the ancient button is measured.
        for (std::size_t i = 0; i < marks->skillContainers.size(); ++i)
            discs.push_back(
                DiscOf(marks->skillContainers[i], i < std::size_t(ButtonSkillType::Ancient1) ? skill : ancient));
        for (std::size_t i = 0; i < discs.size(); ++i) {
            // What is drawn decides here, as it could hide the fighters, while the distances below
            // go by what is touched.
            EXPECT_LT(discs[i].place.y + discs[i].drawn, ground) << layout.prefabPath << " " << i;
            // Stopping before i looks at each pair once and never compares a button with itself.
            for (std::size_t j = 0; j < i; ++j)
                EXPECT_GE((discs[i].place - discs[j].place).Length(), discs[i].touched + discs[j].touched)
                    << layout.prefabPath << " " << i << " and " << j;
        }
    }
}

TEST(ControllerLayouts, WhoTakesTheStickAfterKeysFindsItWhereItWasAndThePotionBesideIt) {
    auto placesOf = [](const char* path, const char* control) {
        // The scaling below is done on a copy, so the loaded prefab stays as it was for other
        // tests.
        auto controls = CopyInactive(Assets::Load<GameObject>(path));
        const auto found = controls->Find(control);
        const Vector3 large = found->Position();
        for (auto& corner : controls->AllBelow<ControlsCorner>(true))
            corner->gameObject->SetLocalScale({0.5f, 0.5f, 1});
        // Scaling moves a child towards the origin of its corner: what lies 100 beside it would
        // now lie at 50. Only something at the origin itself stays where it was.
        const Vector3 small = found->Position();
        controls->Destroy();
        return std::pair(large, small);
    };
    const auto [stick, smallStick] = placesOf("GUIPrefabs/UserButtonInputController", "Left/JoyStick");
    EXPECT_EQ(stick, smallStick);
    const auto [potion, smallPotion] = placesOf("GUIPrefabs/Dungeon/HpPotionView", "Corner/Potion");
    // Only the x is compared, so the potion may move up or down.
    EXPECT_EQ(potion.x, smallPotion.x);
}

// Sends J as SDL would. With isRepeated it is the repeat of a key held down and not a new press.
void Key(Uint32 type, bool isRepeated = false) {
    SDL_Event event{};
    event.type = type;
    event.key.keysym = {SDL_SCANCODE_J, SDLK_j, 0, 0};
    event.key.repeat = isRepeated;
    Input::Handle(event);
}
void MouseTo(int x) {
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    event.motion.x = x;
    Input::Handle(event);
}

// A corner with one button, and J for its key.
struct ControlsBesideKeys : Stage {
    ControlsBesideKeys() {
        corner->Add<ControlsCorner>();
        auto hint = Box<Label>(corner, {}, 20, 20)->gameObject->Add<KeyHint>();
        hint->label = hint->Get<Label>();
        hint->keys = {"J"};
        Box(corner, {}, 100, 100, 1)->gameObject->Add<TouchArea>()->key = "J";
        // Gives the mouse a known place to start from, so that 402 is a tremble of 2 and 600 a
        // real move.
        MouseTo(400);
    }
    void StrikeByKey() {
        Key(SDL_KEYDOWN);
        // A frame has to pass between the two, so that the key is seen down.
        Frame();
        Key(SDL_KEYUP);
    }
    float Scale() {
        Run(1);
        return corner->LocalScale().x;
    }
    // Of a window with one button.
    void ClickInPause(Vector2 place) {
        auto window = Box(panel, {}, 1000, 600, 9);
        window->gameObject->Add<TouchArea>();
        auto button = Box(window->gameObject, {200, 0}, 100, 100, 10);
        OnClick(button->gameObject).Add(window, [](Ref<GameObject>) {});
        Frame();
        Tap(place);
        // The window goes before the scale is read, so each click starts with a new one.
        window->gameObject->Destroy();
    }
    static constexpr Vector2 onButton{200, 0};
    static constexpr float small = 0.62f;
    Ref<GameObject> corner = GameObject::New("Corner", panel);
};

// What he aims at stays where he has seen it.
TEST_F(ControlsBesideKeys, ShrinkWithTheFirstBlowAndGrowOnlyWhenAHandClicksElsewhere) {
    EXPECT_FLOAT_EQ(Scale(), 1);
    StrikeByKey();
    // The mouse hasn't moved since before the blow, so this click is no sign that he has gone over
    // to it.
    ClickInPause(onButton);
    EXPECT_FLOAT_EQ(Scale(), small);
    MouseTo(402);  // it only trembles
    ClickInPause(onButton);
    EXPECT_FLOAT_EQ(Scale(), small);
    Key(SDL_KEYDOWN, true);  // by which he still runs
    // Moving the mouse isn't enough by itself. The corner grows only with the click that follows.
    MouseTo(600);
    EXPECT_FLOAT_EQ(Scale(), small);
    ClickInPause(onButton);
    EXPECT_FLOAT_EQ(Scale(), 1);

    StrikeByKey();
    EXPECT_FLOAT_EQ(Scale(), small);
    // Both clicks are at the same place and leave the corner small. The one on the button, 200
    // away, brings it back, and after that not even a key shrinks it.
    Tap({});
    ClickInPause({});
    EXPECT_FLOAT_EQ(Scale(), small);  // a mouse that lies still clicks the same button again
    ClickInPause(onButton);
    StrikeByKey();
    EXPECT_FLOAT_EQ(Scale(), 1);  // for good
}

TEST_F(ControlsBesideKeys, TheStickGrowsAtOnce) {
    auto stick = GameObject::New("Stick", panel);
    Box(stick, {-300, 0}, 100, 100, 1)->gameObject->Add<TouchArea>();
    stick->Add<ControlsCorner>()->hidden = {Box(stick, {-300, 0}, 100, 100)};
    StrikeByKey();
    EXPECT_FLOAT_EQ(Scale(), small);
    EXPECT_FLOAT_EQ(stick->LocalScale().x, small);
    // The shrunken stick lies nearer to the middle, at -300 * 0.62 = -186, and has to be touched
    // there.
    Press({-300 * small, 0});
    // Scale also lets the second pass in which the stick grows, so it has to be asked before the
    // stick is measured. The other corner stays small.
    EXPECT_FLOAT_EQ(Scale(), small);
    EXPECT_FLOAT_EQ(stick->LocalScale().x, 1);
}

}
}
