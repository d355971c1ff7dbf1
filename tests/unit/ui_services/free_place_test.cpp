/*
 * Checks where a notice is put so that it covers as little as possible of what lies below it. A
 * scene is built from boxes around the middle of the screen, the sights below the notice are
 * gathered anew for each question, and the best place is compared with the geometry. Sizes are
 * offered in order of preference, and the answer names the one chosen by its index.
 */
#include "engine/render/model.h"
#include "engine/ui/lists.h"
#include "game/ui_services/free_place.h"
#include "tests/unit/stage.h"

using namespace ui_services;

struct Notices : Stage {
    Ref<GameObject> notice = GameObject::New("Notice", root);
    // By default there is one wished spot, the middle of the screen.
    FreePlaces::Place Best(const std::vector<Vector2>& sizes, const std::vector<Vector2>& spots = {{}}) {
        FreePlaces places;
        places.Look(SightsBelow(notice));
        return places.Best(sizes, spots);
    }
};

TEST_F(Notices, KeepOffTheBarsOfTheScreenButNotOffThoseOverFighters) {
    Box(panel, {}, 200, 20)->gameObject->Add<ProgressBar>();
    // Half the bar is 10 and half the notice 20, so they part at 30; an overlap of 2 is tolerated.
    EXPECT_GE(std::abs(Best({{200, 40}}).area.Center().y), 28);
    panel->tag = "Loose";
    EXPECT_EQ(Best({{200, 40}}).area.Center(), Vector2());
}

TEST_F(Notices, MayLieOverWhatAWindowHides) {
    Box(panel, {}, 200, 1000)->gameObject->Add<ProgressBar>();  // leaves the screen, and so does a foe
    auto world = GameObject::New("World", root)->Add<Camera>();
    world->layers = Mask(Layer::Ghost);
    world->order = -1;
    auto foe = GameObject::New("Foe", root)->Add<Surface>();
    foe->gameObject->SetLayer(Layer::Ghost, false);
    foe->mesh = Mesh::Quad("foe", 30, 500);
    foe->bones = {foe->gameObject->Add<Bone>()->gameObject};
    auto window = Box<Picture>(NewPanel("Window", 2), {}, 400, 730);
    window->texture = Texture::FromPixels(1, 1, "\xff\xff\xff\xff");
    EXPECT_EQ(Best({{200, 40}}).area.Center(), Vector2());
    // A window that can be seen through hides nothing, so the bar and the foe count again.
    window->color.a = 0.4f;
    EXPECT_NE(Best({{200, 40}}).area.Center(), Vector2());
}

TEST_F(Notices, MakeWayForAListThatShowsAllItHas) {
    auto shown = panel->Get<Panel>();
    shown->clipping = Clipping::Clip;
    shown->region = {-300, -150, 600, 300};
    panel->Add<ScrollView>();
    auto row = Box(panel, {}, 600, 80);
    row->gameObject->Add<ProgressBar>();
    const auto covered = [&] { return CoveredBy({-100, -20, 200, 40}, SightsBelow(notice)); };
    EXPECT_GT(covered(), 0);
    // The row is now 400 high in a region of 300, so the list can be scrolled.
    row->SetSize(600, 400);  // a longer one is moved, and the notice would never come to rest
    EXPECT_EQ(covered(), 0);
}

TEST_F(Notices, DontLieAcrossTheEdgeOfAFrame) {
    auto frame = Box<Sprite>(panel, {0, -150}, 800, 300);
    frame->atlas = Assets::Load<Atlas>("Atlases/Theme");
    frame->sprite = "panel";
    // The upper edge of the frame runs through y = 0. A notice 40 high clears it only if its
    // centre is at least 20 away.
    EXPECT_GE(std::abs(Best({{200, 40}}).area.Center().y), 20);
}

TEST_F(Notices, KeepTheirLargeLettersWhereTheseHaveRoomNearby) {
    for (float y : {-25.0f, 25.0f}) Box(panel, {0, y}, 1200, 10)->gameObject->Add<ProgressBar>();
    // The gap between the bars is 40 high. Letters of 44 don't fit, but a short move finds them
    // room; at 160 the way is too far and the smaller size, which fits the gap, wins.
    EXPECT_EQ(Best({{200, 44}, {150, 30}}).size, 0);
    EXPECT_EQ(Best({{200, 160}, {150, 30}}).size, 1);
}

TEST_F(Notices, AreWrappedWhereOnlyANarrowPlaceIsFree) {
    for (float x : {-400.0f, 400.0f}) Box(panel, {x, 0}, 480, 720)->gameObject->Add<ProgressBar>();
    // The bars leave 320 free between them: too little for 600, enough for 300.
    const auto place = Best({{600, 40}, {300, 70}});
    EXPECT_EQ(place.size, 1);
    EXPECT_EQ(place.area.Center(), Vector2());
}

TEST_F(Notices, LieBesideTheirButtonWhereTheMiddleIsTaken) {
    const Vector2 middle{0, 258}, button{400, -300};
    const auto place = [&] { return Best({{200, 40}}, {middle, button}).area.Center(); };
    EXPECT_EQ(place(), middle);
    // Covers x from -350 to 350 and with it the first spot, so the second one, at the button, is
    // used.
    Box(panel, {}, 700, 720)->gameObject->Add<ProgressBar>();
    EXPECT_LE((place() - button).Length(), 90);
}
