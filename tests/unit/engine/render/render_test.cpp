#include "engine/scene/loop.h"
#include "engine/ui/widgets.h"
#include "engine/render/camera_blur.h"
#include "engine/render/changes.h"
#include "engine/render/fetching.h"
#include "engine/render/ground_shadow.h"
#include "engine/render/model.h"
#include "engine/render/particles.h"
#include "engine/render/screen.h"
#include "engine/render/smooth_motion.h"
#include "engine/render/world_renderers.h"
#include "engine/scene/scenes.h"
#include <GLES3/gl3.h>
#include <gtest/gtest.h>
#include <png.h>

using namespace engine;

namespace {

struct RenderTest : testing::Test {
    Region scene;
    Region* before = std::exchange(Region::Current(), &scene);
    Ref<Camera> AddCamera(const Vector3& at, int order = 0) {
        auto object = GameObject::New("Camera");
        object->SetLocalPosition(at);
        auto camera = object->Add<Camera>();
        camera->order = order;
        return camera;
    }
    ~RenderTest() {
        for (auto& root : std::vector<Ref<GameObject>>(Scenes::Roots())) root->Destroy();
        Region::Current() = before;
    }
};

void Near(const Vector3& a, const Vector3& b) {
    EXPECT_LT(Distance(a, b), 0.001f) << a.x << " " << a.y << " " << a.z << " is not " << b.x << " " << b.y << " "
                                      << b.z;
}

}

TEST_F(RenderTest, PointsGoThroughCamerasAndBack) {
    auto flat = AddCamera({10, 20, -10}), deep = AddCamera({0, 0, -10}, 1);
    deep->orthographic = false;
    deep->fieldOfView = 90;
    Near(flat->WorldToViewport({10, 20, 0}), {0.5f, 0.5f, 10});
    Near(flat->WorldToViewport({10 + 640, 20 - 360, 0}), {1, 0, 10});
    Near(deep->WorldToViewport({0, 10, 0}), {0.5f, 1, 10});
    EXPECT_LT(deep->WorldToViewport({0, 0, -20}).z, 0);
    for (auto& camera : {flat, deep})
        for (Vector3 point : {Vector3(3, 4, 5), Vector3(-100, 7, 0)}) {
            Near(camera->ViewportToWorld(camera->WorldToViewport(point)), point);
            Vector3 pixel = camera->WorldToScreen(point);
            Near(camera->ScreenToWorld(pixel, pixel.z), point);
        }
    flat->gameObject->SetLocalScale({0.01f, 0.01f, 1});  // the scale of an interface's root
    Near(flat->WorldToViewport({10 + 640, 20, 0}), {1, 0.5f, 10});
    flat->leastWidth = 1280;  // twice of what it shows
    Near(flat->WorldToViewport({10 + 640, 20 + 720, 0}), {0.75f, 1, 10});
    flat->leastWidth = 480;
    Bounds near, far;
    near.Add({640, 0, 0});
    near.Add({700, 9, 0});
    far.Add({660, 0, 0});
    far.Add({700, 9, 0});
    EXPECT_TRUE(flat->Sees(near));
    EXPECT_FALSE(flat->Sees(far));
    deep->layers = int(Mask(Layer::UI));
    EXPECT_EQ(Camera::For(Layer::UI), deep);
    EXPECT_EQ(Camera::For(Layer::Default), flat);
}

TEST_F(RenderTest, WritingToAMaterialAffectsOneRenderer) {
    auto shared = Material::New("Sprite");
    shared->name = "Face";
    auto first = GameObject::New("a")->Add<SpriteRenderer>(), second = GameObject::New("b")->Add<SpriteRenderer>();
    first->SetMaterial(shared);
    second->SetMaterial(shared);
    first->OwnMaterial()->SetFloat("_flashValue", 1);
    EXPECT_EQ(first->OwnMaterial(), first->SharedMaterial());
    EXPECT_EQ(first->SharedMaterial()->name, "Face");
    EXPECT_EQ(second->SharedMaterial()->GetFloat("_flashValue"), 0);
    auto copy = Copy(first->gameObject)->Get<SpriteRenderer>();
    EXPECT_EQ(copy->SharedMaterial()->GetFloat("_flashValue"), 1);
    first->OwnMaterial()->SetFloat("_flashValue", 0.5f);
    EXPECT_EQ(copy->SharedMaterial()->GetFloat("_flashValue"), 1);
    shared->SetColor("_MainColor", {1, 0, 0, 1});
    EXPECT_EQ(shared->GetColor("_Color"), (Color{1, 0, 0, 1}));
    EXPECT_TRUE(shared->Has("_basetexture"));
    EXPECT_FALSE(shared->Has("_HoleSize"));
}

namespace {
struct Square : Renderer {
    RECORD(Square, Renderer)
    Ref<Texture> texture = Texture::FromPixels(1, 1, "\xff\0\0\xff");
    void Draw(Canvas& canvas) override {
        const Vector3 at = gameObject->Position();
        canvas.Quad(SharedMaterial(), texture,
                    {{at, {0, 1}},
                     {at + Vector3{0, 8, 0}, {0, 0}},
                     {at + Vector3{8, 8, 0}, {1, 0}},
                     {at + Vector3{8, 0, 0}, {1, 1}}});
    }
};
}

TEST_F(RenderTest, APictureTakenBetweenTwoFramesShowsWhoIsSeenAsideWhereHeIsSeen) {
    Screen::Resize(64, 64);
    Screen::Open(64, 64, true, "");
    AddCamera({32, 32, -1})->size = 32;
    auto square = GameObject::New("Square");
    square->Add<Square>();
    square->Add<SmoothMotion>()->aside = {40, 0, 0};
    const auto pixels = Screen::Pixels();
    const auto red = [&](std::size_t x) { return int(pixels[(4 * 64 + x) * 4]); };
    EXPECT_LT(red(4), 200);
    EXPECT_GT(red(44), 200);
    EXPECT_EQ(square->Position().x, 0) << "the battle never meets him there";
    square->Destroy();
    Screen::Close();
}

// Otherwise an afterimage looks like one more fighter, and a missing memory shows who is on it.
TEST_F(RenderTest, WhatShowsOnlyAShapeHidesItsDarkLines) {
    Screen::Resize(64, 64);
    Screen::Open(64, 64, true, "");
    AddCamera({32, 32, -1})->size = 32;
    auto square = GameObject::New("Square")->Add<Square>();
    square->texture = Texture::FromPixels(1, 1, "\0\0\0\xff");
    for (const char* path :
         {"Materials/InGame/dash_shadow", "Materials/InGame/dodge_shadow", "Effect/UI/memoryShard_piece_uncollected"}) {
        square->SetMaterial(Assets::Load<Material>(path));
        const float whole = square->SharedMaterial()->GetColor("_flashColor").b * 255;
        EXPECT_GT(Screen::Pixels()[(4 * 64 + 4) * 4 + 2], whole / 2) << path;
    }
    square->gameObject->Destroy();
    Screen::Close();
}

TEST_F(RenderTest, WhoIsStruckFlaresUpButForHisLines) {
    Screen::Resize(64, 64);
    Screen::Open(64, 64, true, "");
    AddCamera({32, 32, -1})->size = 32;
    auto square = GameObject::New("Square")->Add<Square>();
    square->SetMaterial(Material::New("Model"));
    const auto seen = [&](const char* colour, float flash) {
        square->texture = Texture::FromPixels(1, 1, colour);
        square->OwnMaterial()->SetFloat("_flashValue", flash);
        return int(Screen::Pixels()[(4 * 64 + 4) * 4 + 2]);
    };
    for (const char* fill : {"\x20\x20\x40\xff", "\x80\x80\x80\xff"}) EXPECT_GT(seen(fill, 1), 1.6 * seen(fill, 0));
    const char* line = "\x12\x16\x2b\xff";
    EXPECT_LT(seen(line, 1), 1.3 * seen(line, 0));
    square->gameObject->Destroy();
    Screen::Close();
}

// A hero who picks up a piece of gear would wait for its icon.
TEST_F(RenderTest, APictureThatHasMadeRoomComesBackBeforeItIsDrawn) {
    Screen::Open(64, 64, true, "");
    auto icons = Assets::Load<Atlas>("Atlases/Icon/EquipmentIcon1")->texture;
    icons->Id();
    icons->SetMipmaps(false);  // puts away what it had
    const auto without = Texture::BytesInMemory();
    Fetch(icons);
    EXPECT_GT(Texture::BytesInMemory(), without);
    icons->SetMipmaps(true);
    Screen::Close();
}

TEST_F(RenderTest, WhoHasNotAppearedYetHasNoShadow) {
    Screen::Resize(64, 64);
    Screen::Open(64, 64, true, "");
    AddCamera({32, 32, -1})->size = 32;
    auto shadow = GameObject::New("Figure")->Add<GroundShadow>();
    shadow->onScreen = true;
    shadow->atlas = Assets::Load<Atlas>("Atlases/Effects");
    shadow->sprite = "shadow";
    shadow->width = 60;
    shadow->gameObject->SetPosition({32, 32});
    auto body = GameObject::New("root_joint", shadow->gameObject)->Add<Bone>();
    const auto seen = [] { return int(Screen::Pixels()[(32 * 64 + 32) * 4]); };
    EXPECT_GT(seen(), 100);
    body->opacity = 0;
    EXPECT_LT(seen(), 100);
    shadow->gameObject->Destroy();
    Screen::Close();
}

TEST_F(RenderTest, AFigureIsSeenByItselfAndNotByTheRoomForItsWeapon) {
    auto camera = AddCamera({32, 32, -1});
    camera->size = 32;
    auto figure = GameObject::New("Figure")->Add<Surface>();
    figure->mesh = Make<Mesh>();
    figure->mesh->bounds.Add(Vector3{-4, -4, 0});
    figure->mesh->bounds.Add(Vector3{4, 4, 0});
    for (auto [height, isSeen] : {std::pair{-3, true}, {-6, false}, {67, true}, {70, false}}) {
        figure->gameObject->SetPosition({32, float(height), 0});
        EXPECT_EQ(camera->Sees(figure->StillBounds()), isSeen) << height;
    }
}

TEST_F(RenderTest, WhoIsSeenThroughHasNoOutlineShiningThroughHim) {
    Screen::Resize(64, 64);
    Screen::Open(64, 64, true, "");
    AddCamera({32, 32, -1})->size = 32;
    auto figure = GameObject::New("Figure", GameObject::New("Model"))->Add<Surface>();
    auto bone = GameObject::New("Bone")->Add<Bone>();
    figure->gameObject->Parent()->SetPosition({32, 32, 0});
    bone->gameObject->SetPosition({32, 32, 0});
    figure->mesh = Mesh::Quad("square", 8, 8);
    figure->mesh->page = Texture::FromPixels(1, 1, "\0\0\xff\xff");
    figure->materials = {Material::New("Model")};
    figure->bones = {bone->gameObject};
    figure->outline = Material::New("Ring");
    figure->outline->SetColor("_Outer", {1, 0, 0});
    figure->outline->SetFloat("_Breadth", 4);
    const auto at = [](std::size_t x, std::size_t color) { return int(Screen::Pixels()[(32 * 64 + x) * 4 + color]); };
    const auto redAt = [&](std::size_t x) { return at(x, 0); };
    EXPECT_GT(redAt(42), 200) << "beside him";
    EXPECT_LT(at(42, 1), 100);
    EXPECT_GT(at(40, 1), 200) << "a light line lies between";
    bone->opacity = 0.5f;
    EXPECT_LT(redAt(32), 100);
    figure->mesh->page = nullptr;
    Screen::Close();
}

TEST_F(RenderTest, PicturesThatShareATextureAreDrawnTogetherWithoutChangingWhatLiesAbove) {
    Screen::Open(64, 64, true, "");
    auto camera = AddCamera({32, 32, -1});
    camera->size = 32;
    auto red = Texture::FromPixels(1, 1, "\xff\0\0\xff"), blue = Texture::FromPixels(1, 1, "\0\0\xff\xff");
    Canvas canvas;
    canvas.Begin(*camera);
    auto square = [&](const Ref<Texture>& texture, float x, float y) {
        canvas.Quad(
            {}, texture,
            {{{x, y, 0}, {0, 1}}, {{x, y + 8, 0}, {0, 0}}, {{x + 8, y + 8, 0}, {1, 0}}, {{x + 8, y, 0}, {1, 1}}});
    };
    for (int i = 0; i < 6; ++i) square(i % 2 ? blue : red, float(i) * 10, 40);  // side by side: two batches
    square(red, 1, 1);
    square(blue, 4, 4);
    square(red, 8, 8);  // on each other: blue and red again
    Matrix here;
    canvas.PushClip(here, {30, 0, 4, 64});
    square(red, 30, 1);
    canvas.PopClip();
    {
        Bounds area;
        area.Add({40, 0, 0});
        area.Add({60, 20, 0});
        Canvas::Fade fade(canvas, area, 0.5f);
        square(blue, 40, 4);
        square(red, 44, 4);
    }
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    canvas.End();
    EXPECT_EQ(canvas.drawCalls, 7);
    auto pixel = [](int x, int y) {
        std::uint32_t c = 0;
        glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &c);
        return c;
    };
    EXPECT_EQ(pixel(3, 3), 0xff0000ffu);
    EXPECT_EQ(pixel(6, 6), 0xffff0000u);
    EXPECT_EQ(pixel(10, 10), 0xff0000ffu);
    EXPECT_EQ(pixel(32, 3), 0xff0000ffu);
    EXPECT_NE(pixel(36, 3), 0xff0000ffu);
    EXPECT_EQ(pixel(46, 6) & 0xffff00, 0u);  // no blue behind the red
    EXPECT_NEAR(double(pixel(46, 6) & 255), 128, 2);
    red = blue = nullptr;
    Screen::Close();
}

TEST_F(RenderTest, OnlyWhatHasChangedIsDrawnAnew) {
    constexpr int width = 256, height = 64;
    Screen::Open(width, height, true, "");
    AddCamera({width / 2, height / 2, -1})->size = height / 2;
    const auto show = [](float x) {
        auto sprite = GameObject::New("square")->Add<SpriteRenderer>();
        sprite->texture = Texture::FromPixels(1, 1, "\xff\0\0\xff");
        sprite->size = {20, 20};
        sprite->gameObject->SetLocalPosition({x, height / 2, 0});
        return sprite;
    };
    const auto left = show(40), middle = show(130), right = show(220);
    const std::uint32_t red = 0xff0000ff, blue = 0xffff0000, black = 0xff000000, kept = 0xff00ff00;
    const auto change = [&](auto&& deed) {  // then what isn't drawn anew is green
        glClearColor(0, 1, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        deed();
        Loop::Frame();
    };
    const auto expect = [](const std::string& what, std::vector<std::pair<int, std::uint32_t>> colors) {
        for (auto [x, color] : colors) {
            std::uint32_t seen = 0;
            glReadPixels(x, height / 2, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &seen);
            EXPECT_EQ(seen, color) << what << " at " << x;
        }
    };
    Loop::Frame();
    expect("at first", {{40, red}, {90, black}, {130, red}, {220, red}});
    change([] {});
    expect("nothing has changed", {{40, kept}, {90, kept}, {130, kept}, {220, kept}});
    change([&] { left->gameObject->SetLocalPosition({80, height / 2, 0}); });
    expect("one has moved", {{40, black}, {80, red}, {130, kept}, {220, kept}});
    change([&] { middle->texture->Replace(0, 0, 1, 1, "\0\0\xff\xff"); });
    expect("a picture is another", {{80, kept}, {130, blue}, {220, kept}});
    change([&] { right->OwnMaterial()->SetColor("_Color", {0, 0, 0, 1}); });
    expect("a material is another", {{130, kept}, {220, black}});
    change([&] { right->gameObject->SetActive(false); });
    expect("one is gone", {{130, kept}, {220, black}});
    change([] { Screen::Resize(width, height + 2); });
    expect("the screen is another", {{40, black}, {130, blue}});
    Screen::Close();
}

TEST_F(RenderTest, ManySmallChangesAreDrawnAtOnce) {
    const auto areasFor = [](int changes) {
        Changes::Forget();
        for (std::uint64_t look : {1, 2}) {
            Changes::Begin(1280, 720);
            for (int i = 0; i < changes; ++i) Changes::Add({i % 10 * 128, i / 10 * 64, 32, 32}, look);
            if (look == 1) Changes::End();
        }
        return Changes::End().size();
    };
    EXPECT_EQ(areasFor(20), 20u);
    EXPECT_EQ(areasFor(80), 1u);
    Changes::Forget();
}

TEST_F(RenderTest, ParticlesThatLieApartLeaveTheScreenBetweenThemAsItWas) {
    constexpr int width = 256, height = 64;
    Screen::Open(width, height, true, "");
    AddCamera({width / 2, height / 2, -1})->size = height / 2;
    auto sparks = GameObject::New("sparks")->Add<ParticleSystem>();
    sparks->inWorld = true;
    for (float x : {40.0f, 220.0f}) {
        sparks->gameObject->SetLocalPosition({x, height / 2, 0});
        sparks->Emit(1);
    }
    Loop::Frame();
    glClearColor(0, 1, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    sparks->opacity = 0.5f;
    Loop::Frame();
    for (auto [x, isKept] : {std::pair(40, false), {130, true}, {220, false}}) {
        std::uint32_t seen = 0;
        glReadPixels(x, height / 2, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &seen);
        EXPECT_EQ(seen == 0xff00ff00, isKept) << "at " << x;
    }
    Screen::Close();
}

TEST_F(RenderTest, ABlurSoftensWhatItsCameraDrewAndNothingLater) {
    Screen::Open(64, 64, true, "");
    auto world = AddCamera({0, 0, -1}), screens = AddCamera({0, 0, -1}, 1);
    world->size = screens->size = 32;
    world->clear = ClearMode::Color;
    world->background = {0, 0, 0, 1};
    screens->layers = int(Mask(Layer::UI));
    world->gameObject->Add<CameraBlur>();
    auto show = [](Layer layer, float x, Vector2 size) {
        auto object = GameObject::New("white");
        object->layer = layer;
        object->SetLocalPosition({x, 0, 0});
        auto picture = object->Add<SpriteRenderer>();
        picture->texture = Texture::FromPixels(1, 1, "\xff\xff\xff\xff");
        picture->size = size;
    };
    show(Layer::Default, 16, {32, 64});  // the right half
    show(Layer::UI, -24, {4, 4});
    Loop::Frame();
    auto brightness = [](int x) {
        std::uint32_t c = 0;
        glReadPixels(x, 32, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &c);
        return int(c & 255);
    };
    EXPECT_EQ(brightness(62), 255);
    EXPECT_NEAR(brightness(32), 128, 40);
    EXPECT_GT(brightness(29), 20);
    EXPECT_EQ(brightness(12), 0);
    EXPECT_EQ(brightness(8), 255);
    Screen::Close();
}

TEST_F(RenderTest, EffectsLieBetweenThePanelsTheyBelongTo) {
    Screen::Open(64, 64, true, "");
    AddCamera({0, 0, -1})->size = 32;
    auto upper = GameObject::New("upper")->Add<Panel>(), lower = GameObject::New("lower")->Add<Panel>();
    upper->depth = 2;
    lower->depth = 1;
    const std::uint32_t colors[] = {0xff0000ff, 0xff00ff00, 0xffff0000};
    auto show = [&](const Ref<Panel>& panel, float x, int color) {
        auto picture = GameObject::New("picture", panel->gameObject)->Add<Picture>();
        picture->texture = Texture::FromPixels(1, 1, &colors[color]);
        picture->width = 20;
        picture->height = 20;
        picture->gameObject->SetLocalPosition({x, 0, 0});
    };
    show(upper, 8, 0);
    show(lower, 0, 1);
    auto effect = GameObject::New("effect")->Add<SpriteRenderer>();
    effect->texture = Texture::FromPixels(1, 1, &colors[2]);
    effect->size = {60, 4};
    effect->drawOrder = lower->StartOrder() + 3;
    Loop::Frame();
    auto pixel = [](int x, int y) {
        std::uint32_t c = 0;
        glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &c);
        return c;
    };
    EXPECT_EQ(pixel(40, 32), colors[0]);
    EXPECT_EQ(pixel(26, 32), colors[2]);
    EXPECT_EQ(pixel(26, 38), colors[1]);
    effect->OwnMaterial()->drawOrder = lower->StartOrder() - 3;
    Loop::Frame();
    EXPECT_EQ(pixel(26, 32), colors[1]);
    Screen::Close();
}

TEST_F(RenderTest, ASlicedPictureIsCutRatherThanSqueezedBetweenItsBorders) {
    Screen::Open(64, 64, true, "");
    AddCamera({0, 0, -1})->size = 32;
    const std::uint32_t white = 0xffffffff, red = 0xff0000ff;
    std::vector<std::uint32_t> rows(64, white);
    for (std::size_t i = 4; i < 18; ++i) rows[i] = rows[63 - i] = red;  // inside the borders, away from the middle
    auto atlas = Make<Atlas>();
    atlas->texture = Texture::FromPixels(1, 64, rows.data());
    auto& sprite = atlas->sprites["striped"];
    sprite.rect = {0, 0, 1, 64};
    sprite.border = {0, 4, 0, 4};
    auto button = GameObject::New("button", GameObject::New("panel")->Add<Panel>()->gameObject)->Add<Sprite>();
    button->atlas = atlas;
    button->sprite = "striped";
    button->SetSize(20, 12);
    Loop::Frame();
    for (int y = 27; y < 37; ++y) {
        std::uint32_t seen = 0;
        glReadPixels(32, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &seen);
        EXPECT_EQ(seen, white) << y;
    }
    atlas->texture = nullptr;
    Screen::Close();
}

TEST_F(RenderTest, ALargePictureIsDrawnWholeAndASmallOneEvenly) {
    constexpr int side = 64;
    std::vector<std::uint8_t> stripes(side * side);  // two in eight columns are white
    for (std::size_t i = 0; i < stripes.size(); ++i) stripes[i] = i % 8 == 3 || i % 8 == 4 ? 255 : 0;
    png_image image{.version = PNG_IMAGE_VERSION, .width = side, .height = side, .format = PNG_FORMAT_GRAY};
    std::string bytes(side * side * 2, 0);
    png_alloc_size_t length = bytes.size();
    ASSERT_TRUE(png_image_write_to_memory(&image, bytes.data(), &length, 0, stripes.data(), 0, nullptr));
    bytes.resize(length);
    Assets::Put("Test/Stripes", ".png", bytes);
    Screen::Open(128, side, true, "");
    auto camera = AddCamera({64, 32, -1});
    camera->size = 32;
    auto picture = Assets::Load<Texture>("Test/Stripes");
    picture->SetMipmaps(true);
    const auto brightness = [](int x) {
        std::uint8_t pixel[4];
        glReadPixels(x, 2, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
        return int(pixel[0]);
    };
    for (auto [isLargeShown, isSmallShown] : {std::pair{true, false}, {false, true}, {true, true}, {true, false}}) {
        Canvas canvas;
        canvas.Begin(*camera);
        const auto square = [&](float x, float size) {
            canvas.Quad({}, picture,
                        {{{x, 0, 0}, {0, 1}},
                         {{x, size, 0}, {0, 0}},
                         {{x + size, size, 0}, {1, 0}},
                         {{x + size, 0, 0}, {1, 1}}});
        };
        if (isLargeShown) square(0, side);
        if (isSmallShown) square(100, side / 8);
        canvas.End();
        if (isLargeShown) EXPECT_EQ(std::pair(brightness(10), brightness(11)), std::pair(0, 255));
        if (isSmallShown) EXPECT_NEAR(brightness(104), 64, 2);
    }
    picture = nullptr;
    Screen::Close();
}
