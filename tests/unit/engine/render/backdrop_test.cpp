#include "engine/render/backdrop.h"
#include "engine/render/screen.h"
#include "engine/scene/scenes.h"
#include <GLES3/gl3.h>
#include <array>
#include <gtest/gtest.h>

using namespace engine;

namespace {

class BackdropTest : public testing::Test {
protected:
    BackdropTest() {
        Screen::Open(80, 80, true, "");
        camera = GameObject::New("Camera")->Add<Camera>();
        camera->size = 4;  // ten pixels for a world unit
    }
    ~BackdropTest() override {
        for (auto& root : std::vector<Ref<GameObject>>(Scenes::Roots())) root->Destroy();
        Region::Current() = before;
        Screen::Close();
        Screen::Resize(1280, 720);
    }

    // Of one colour, four units wide and high, below the middle of the picture.
    Ref<Backdrop> Add(const char* colour, float speed, int order, std::vector<Rect> solid) {
        auto backdrop = GameObject::New("Sheet", place)->Add<Backdrop>();
        backdrop->sheet = Make<Sheet>();
        std::string pixels;
        for (int i = 0; i < 16; ++i) pixels.append(colour, 4);
        backdrop->sheet->texture = Texture::FromPixels(4, 4, pixels.data());
        backdrop->sheet->solid = std::move(solid);
        backdrop->sheet->FindSolidRows();
        backdrop->speed = speed;
        backdrop->drawOrder = order;
        backdrop->pixelsPerUnit = 1;
        backdrop->bottom = -4;
        backdrop->eye = {0, 0};
        return backdrop;
    }

    std::array<std::array<std::uint8_t, 4>, 80> MiddleRowOf(const Ref<Backdrop>& backdrop) const {
        glClear(GL_COLOR_BUFFER_BIT);
        Canvas canvas;
        canvas.Begin(*camera);
        backdrop->Draw(canvas);
        canvas.End();
        std::array<std::array<std::uint8_t, 4>, 80> row;
        glReadPixels(0, 40, 80, 1, GL_RGBA, GL_UNSIGNED_BYTE, row.data());
        return row;
    }

    Region scene;
    Region* before = std::exchange(Region::Current(), &scene);
    Ref<Camera> camera;
    Ref<GameObject> place = GameObject::New("Place");
};

}

TEST_F(BackdropTest, RepeatsWithoutGapsAndPassesAtItsOwnSpeed) {
    auto backdrop = GameObject::New("Sheet")->Add<Backdrop>();
    backdrop->sheet = Make<Sheet>();
    backdrop->sheet->texture = Texture::FromPixels(3, 1, "\xff\0\0\xff\xff\0\0\xff\0\xff\0\xff");  // red, red, green
    backdrop->sheet->solid = {{0, 0, 1, 1}};
    backdrop->sheet->soft = {{1, 0, 2, 1}};
    backdrop->pixelsPerUnit = 1;
    backdrop->bottom = -0.5f;
    backdrop->eye = {0, 0};

    // Where in the world a green stripe ends. The row of pixels has to be covered without a gap.
    auto stripe = [&](float eye) {
        camera->gameObject->SetPosition({eye, 0, -10});
        const auto row = MiddleRowOf(backdrop);
        for (auto& pixel : row) EXPECT_GT(pixel[0] + pixel[1], 200);
        int x = 1;
        while (x < 79 && !(row[x - 1][1] > 128 && row[x][1] <= 128)) ++x;
        return eye - 4 + float(x) / 10;
    };
    for (float speed : {1.0f, 0.5f, 0.1f}) {
        backdrop->speed = speed;
        for (float eye : {0.0f, 0.5f, 7.3f, -40.2f})
            EXPECT_NEAR(std::remainder(stripe(eye) - eye * (1 - speed), 3.0f), 0, 0.15f)
                << "speed " << speed << ", seen from " << eye;
    }
}

TEST_F(BackdropTest, IsSeenWhereverNearerSheetsLeaveAGap) {
    const auto sky = Add("\0\xff\0\xff", 0, 0, {{0, 0, 4, 4}}),
               ground = Add("\xff\0\0\xff", 0.5f, 1, {{0, 2, 2, 1}, {0, 3, 4, 1}});
    camera->gameObject->SetPosition({0, 0, -10});
    Canvas canvas;
    canvas.Begin(*camera);
    sky->Draw(canvas);
    ground->Draw(canvas);
    canvas.End();
    const auto seen = [](int x, int y) {
        std::uint8_t pixel[4];
        glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
        return pixel[0] > 200 ? "ground" : pixel[1] > 200 ? "sky" : "nothing";
    };
    for (int x = 5; x < 80; x += 10) {
        EXPECT_STREQ(seen(x, 0), "ground") << x;
        EXPECT_STREQ(seen(x, 9), "ground") << x;
        EXPECT_STREQ(seen(x, 10), x % 40 < 20 ? "ground" : "sky") << x;
        EXPECT_STREQ(seen(x, 20), "sky") << x;
        EXPECT_STREQ(seen(x, 79), "sky") << x;
    }
}

TEST_F(BackdropTest, CostsNothingBehindTheGroundHoweverDeepAWindowSees) {
    const auto sky = Add("\0\xff\0\xff", 0, 0, {{0, 0, 4, 4}});
    Add("\xff\0\0\xff", 1, 1, {{0, 0, 4, 4}});
    camera->gameObject->SetPosition({0, -5, -10});
    Canvas canvas;
    canvas.Begin(*camera);
    sky->Draw(canvas);
    canvas.End();
    EXPECT_EQ(canvas.drawCalls, 0);
}

TEST_F(BackdropTest, HasNoSeamsBetweenItsPiecesFarFromTheOrigin) {
    std::vector<Rect> pieces;
    for (int i = 0; i < 32; ++i) pieces.push_back({float(i) / 8, 0, 0.125f, 4});
    const auto ground = Add("\xff\0\0\xff", 0.3f, 1, pieces);
    ground->pixelsPerUnit = 3;
    ground->bottom = -1;
    int gaps = 0;
    for (int i = 0; i < 600; ++i) {
        camera->gameObject->SetPosition({400 + float(i) * 0.1317f, 0, -10});
        gaps += int(std::ranges::count_if(MiddleRowOf(ground), [](auto& pixel) { return pixel[0] < 200; }));
    }
    EXPECT_EQ(gaps, 0);
}
