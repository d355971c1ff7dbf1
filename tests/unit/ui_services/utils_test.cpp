/*
 * Checks the helpers for text, versions, chance, ray directions, panel depths and object copies.
 * The plain helpers are compared with fixed values, while the last two tests need a stage, since
 * depths depend on the panels present and copies on a built object tree. The random draws are
 * seeded first, so that their counts repeat.
 */
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"
#include "tests/unit/stage.h"

using namespace ui_services;

TEST(Utils, WriteNumbersWordsAndDigests) {
    EXPECT_EQ(Utils::NumberQuantityFormat(999), "999");
    EXPECT_EQ(Utils::NumberQuantityFormat(2500000), "2,500,000");
    EXPECT_EQ(Utils::NumberQuantityFormat(-5000), "-5000");
    EXPECT_EQ(Utils::FirstLetterUpcase("hELLO wORLD"), "Hello world");
    EXPECT_EQ(Utils::UppercaseWords("the DARK lord a-b"), "The Dark Lord A-b");
    EXPECT_EQ(Utils::UppercaseWords("đường đèn"), "Đường Đèn");
    EXPECT_EQ(Utils::MD5(""), "d41d8cd98f00b204e9800998ecf8427e");
    // Eighty bytes overrun one 64-byte MD5 block, so this also covers carrying the state into a
    // second block.
    EXPECT_EQ(Utils::MD5("12345678901234567890123456789012345678901234567890123456789012345678901234567890"),
              "57edf4a22be3c955ac49da2e2107b67a");
}

TEST(Utils, CompareVersionsByTheirNumbers) {
    struct {
        const char *current, *other;
        bool older, error;
    } cases[] = {{"1.2.3.4", "1.2.4.0", true, false},   {"1.3.0.0", "1.2.9.9", false, false},
                 {"1.0.10.0", "1.0.9.0", false, false}, {"1.2.3.4", "1.2.3.4", false, false},
                 {"1.2.3", "1.2.3.4", true, true},      {"", "1.2.3.4", false, false}};
    for (auto& c : cases) {
        bool error = false;
        EXPECT_EQ(Utils::IsOlderVersion(c.current, c.other, error), c.older) << c.current;
        EXPECT_EQ(error, c.error) << c.current;
    }
}

TEST(Utils, DrawByChanceAndSpreadShots) {
    EXPECT_THROW(Utils::PickRandom({1, 2}, {0.5f}), Error);
    EXPECT_THROW(Utils::PickRandom({1, 2}, {0.6f, 0.5f}), Error);
    std::map<int, int> drawn;
    Utils::InitRandomSeed(7);
    for (int i = 0; i < 3000; ++i) ++drawn[Utils::PickRandom({7, 8, 9}, {0.2f, 0.8f, 0})];
    // 3000 draws at 0.2 give 600 on average with a standard deviation near 22, so 90 leaves room
    // for about four deviations.
    EXPECT_NEAR(drawn[7], 600, 90);
    EXPECT_EQ(drawn[9], 0);
    auto angles = [](const std::vector<Vector2>& rays) {
        std::vector<int> all;
        for (auto& r : rays) all.push_back(int(std::lround(std::atan2(r.y, r.x) * toDegrees)));
        return all;
    };
    EXPECT_EQ(angles(Utils::GenerateSymmetricRaysFollowDirection({1, 0}, 10, 4)), (std::vector{10, -10, 20, -20, 0}));
    // The count includes both outer rays: four across 90 degrees lie 30 apart, and just the inner
    // two are returned.
    EXPECT_EQ(angles(Utils::MiddleRaysBetweenTwoRays({0, 1}, {1, 0}, 4)), (std::vector{30, 60}));
    EXPECT_TRUE(Utils::MiddleRaysBetweenTwoRays({0, 1}, {1, 0}, 2).empty());
}

TEST_F(Stage, ANewPanelLiesAboveAllButTheGods) {
    EXPECT_EQ(Utils::CalculateNextPanelDepth(panel), 29);
    auto low = NewPanel("Low", 5), high = NewPanel("High", 12), god = NewPanel("God", 100),
         popup = NewPanel("Popup", 0);
    god->tag = "GodLayer";
    auto inner = GameObject::New("Inner", popup)->Add<Panel>(), second = GameObject::New("Second", popup)->Add<Panel>();
    Utils::ShowPanelWithNextDepth(popup->Get<Panel>());
    // 12 is the highest depth outside the god layer, and 12 + 30 = 42; the panels inside follow on
    // from there.
    EXPECT_EQ(popup->Get<Panel>()->depth, 42);
    EXPECT_EQ(inner->depth, 43);
    EXPECT_EQ(second->depth, 44);
    camera->SetEnabled(false);
    EXPECT_EQ(Utils::CalculateNextPanelDepth(panel), 10);
}

TEST_F(Stage, ACopyForShowLooksTheSameAndFeelsNothing) {
    auto button = Box<Sprite>(panel, {}, 100, 50)->gameObject;
    button->SetLocalScale({2, 2, 1});
    button->Add<Button>();
    Box<Label>(button, {}, 10, 10);
    Box<Picture>(button, {}, 10, 10);
    Box<Picture>(button, {}, 10, 10, 0, "Hidden")->gameObject->SetActive(false);
    auto copy = Utils::CloneObjectClearComponent(root, button);
    // This search skips inactive objects: the hidden picture keeps its component, as the next
    // check shows.
    EXPECT_FALSE(copy->GetBelow<Picture>());
    EXPECT_TRUE(copy->Find("Hidden")->Get<Picture>());
    EXPECT_EQ(copy->WorldScale(), button->WorldScale());
    EXPECT_TRUE(copy->Get<Sprite>() && copy->GetBelow<Label>());
    EXPECT_FALSE(copy->Get<Button>() || copy->Get<TouchArea>());
}
