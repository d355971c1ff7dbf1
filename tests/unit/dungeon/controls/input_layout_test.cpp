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
        for (std::size_t i = 0; i < marks->skillContainers.size(); ++i)
            discs.push_back(
                DiscOf(marks->skillContainers[i], i < std::size_t(ButtonSkillType::Ancient1) ? skill : ancient));
        for (std::size_t i = 0; i < discs.size(); ++i) {
            EXPECT_LT(discs[i].place.y + discs[i].drawn, ground) << layout.prefabPath << " " << i;
            for (std::size_t j = 0; j < i; ++j)
                EXPECT_GE((discs[i].place - discs[j].place).Length(), discs[i].touched + discs[j].touched)
                    << layout.prefabPath << " " << i << " and " << j;
        }
    }
}

TEST(ControllerLayouts, WhoTakesTheStickAfterKeysFindsItWhereItWasAndThePotionBesideIt) {
    auto placesOf = [](const char* path, const char* control) {
        auto controls = CopyInactive(Assets::Load<GameObject>(path));
        const auto found = controls->Find(control);
        const Vector3 large = found->Position();
        for (auto& corner : controls->AllBelow<ControlsCorner>(true))
            corner->gameObject->SetLocalScale({0.5f, 0.5f, 1});
        const Vector3 small = found->Position();
        controls->Destroy();
        return std::pair(large, small);
    };
    const auto [stick, smallStick] = placesOf("GUIPrefabs/UserButtonInputController", "Left/JoyStick");
    EXPECT_EQ(stick, smallStick);
    const auto [potion, smallPotion] = placesOf("GUIPrefabs/Dungeon/HpPotionView", "Corner/Potion");
    EXPECT_EQ(potion.x, smallPotion.x);
}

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

constexpr int mouse = 0;  // among the fingers

// A corner whose only key is J.
struct ControlsBesideKeys : Stage {
    ControlsBesideKeys() {
        corner->Add<ControlsCorner>();
        auto label = Box<Label>(corner, {}, 20, 20);
        auto hint = label->gameObject->Add<KeyHint>();
        hint->label = label;
        hint->keys = {"J"};
    }
    float ScaleAfter(int frames) {
        for (int frame = 0; frame < frames; ++frame) Frame();
        return corner->LocalScale().x;
    }
    Ref<GameObject> corner = GameObject::New("Corner", panel);
};

TEST_F(ControlsBesideKeys, ShrinkAndAreLargeAgainBeforeTheMouseReachesThem) {
    MouseTo(500);
    Key(SDL_KEYDOWN);
    EXPECT_FLOAT_EQ(ScaleAfter(30), 0.62f);
    MouseTo(502);  // it only trembles
    EXPECT_FLOAT_EQ(ScaleAfter(30), 0.62f);
    MouseTo(600);
    Key(SDL_KEYDOWN, true);  // by which he still runs
    EXPECT_FLOAT_EQ(ScaleAfter(30), 1);
    Key(SDL_KEYUP);
    Frame();
}

TEST_F(ControlsBesideKeys, StaySmallWhileTheyAreTapped) {
    Box(corner, {}, 100, 100)->gameObject->Add<TouchArea>();
    MouseTo(500);
    Key(SDL_KEYDOWN);
    Key(SDL_KEYUP);
    EXPECT_FLOAT_EQ(ScaleAfter(30), 0.62f);
    for (int tap = 0; tap < 3; ++tap) {
        Tap({});
        EXPECT_FLOAT_EQ(ScaleAfter(50), 0.62f) << tap;
    }
    Press({});
    EXPECT_FLOAT_EQ(ScaleAfter(200), 0.62f);
    Release();
    EXPECT_FLOAT_EQ(ScaleAfter(50), 0.62f);
    EXPECT_FLOAT_EQ(ScaleAfter(200), 1);
}

TEST_F(ControlsBesideKeys, KeepTheirSizeUnderTheMouseButForOneLeftFromMenus) {
    Box(corner, {}, 100, 100)->gameObject->Add<TouchArea>();
    auto fightByKey = [this] {
        Key(SDL_KEYDOWN);
        Frame();
        Key(SDL_KEYUP);
    };
    Input::Move(mouse, Pixel({30, 0}));
    fightByKey();
    EXPECT_FLOAT_EQ(ScaleAfter(30), 1);

    Input::Move(mouse, Pixel({300, 0}));
    EXPECT_FLOAT_EQ(ScaleAfter(30), 0.62f);
    Press({0, 0}, mouse);
    Release(mouse);
    EXPECT_FLOAT_EQ(ScaleAfter(200), 0.62f);
    Input::Move(mouse, Pixel({300, 0}));
    EXPECT_FLOAT_EQ(ScaleAfter(30), 1);

    Input::Move(mouse, Pixel({0, 0}));
    auto nextFight = GameObject::New("Corner", panel);
    nextFight->Add<ControlsCorner>();
    Box(nextFight, {}, 100, 100, 1)->gameObject->Add<TouchArea>();
    Input::Move(mouse, Pixel({3, 0}));
    fightByKey();
    Run(1);
    EXPECT_FLOAT_EQ(nextFight->LocalScale().x, 0.62f);
}

}
}
