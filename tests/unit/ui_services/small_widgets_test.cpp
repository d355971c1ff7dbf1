/*
 * Checks widgets that fit themselves to their surroundings: a scale and a camera size that follow
 * the window's shape, a bar in two colours, tabs that divide a row, and lines that share one
 * letter size. Most tests change an input, run a frame and read the result, because the layout is
 * brought up to date by the frame.
 */
#include "game/ui_services/small_widgets.h"
#include "tests/unit/stage.h"

using namespace ui_services;
using SmallWidgets = Stage;

TEST_F(SmallWidgets, TheNearestShapeOfTheWindowChoosesScaleAndCameraSize) {
    auto scale = panel->Add<CustomScaleWithScreen>();
    auto size = root->Add<CustomCameraSizeWithScreen>();
    scale->screen4_3 = size->screen4_3 = 2;
    scale->screen37_18 = size->screen37_18 = 3;
    scale->screen39_18 = 4;
    // The shapes are 1.34, 2.0, 2.3 and 1.78, nearest to 4:3 (1.33), 37:18 (2.06), 39:18 (2.17)
    // and 16:9 (1.78). The last matches none of the values set above and leaves 1. The camera was
    // given no 39:18 value, so 2.3 falls to 37:18 there.
    for (auto [width, scaled, sized] : {std::tuple{1340, 2, 2}, {2000, 3, 3}, {2300, 4, 3}, {1780, 1, 1}}) {
        Screen::Resize(width, 1000);
        Frame();
        EXPECT_EQ(panel->LocalScale().x, scaled) << width;
        EXPECT_EQ(camera->size, sized) << width;
    }
}

TEST_F(SmallWidgets, ABonusIsDrawnBesideTheBaseAndOnlyWhenThereIsOne) {
    auto bar = panel->Add<ProgressBarTwoColor>();
    bar->firstMg = Box<Sprite>(panel, {}, 100, 10);
    bar->secondMg = Box<Sprite>(panel, {}, 100, 10);
    bar->UpdateBaseBar(1.5f);
    // A bonus that starts and ends at 0.4 is empty, so its sprite is switched off. The base of 1.5
    // is cut to a full bar.
    bar->UpdateBonusBar(0.4f, 0.4f);
    EXPECT_EQ(bar->firstMg->fillAmount, 1);
    EXPECT_FALSE(bar->secondMg->Enabled());
    bar->UpdateBonusBar(0.4f, 0.7f);
    EXPECT_TRUE(bar->secondMg->Enabled());
    EXPECT_EQ(bar->secondMg->fillStart, 0.4f);
}

TEST_F(SmallWidgets, TabsShareTheirRowEvenlyUntilAWordNeedsMore) {
    auto row = Box<Widget>(panel, {}, 400, 60)->gameObject;
    row->Add<EvenRow>();
    std::vector<Ref<Label>> words;
    for (std::string text : {"Set", "Ring", "Jewellery and more"}) {
        auto tab = Box<Widget>(row, {}, 100, 60)->gameObject;
        auto label = Box<Label>(tab, {}, 100, 60);
        label->text = text;
        label->fit = LabelFit::Shrink;
        words.push_back(label);
    }
    auto widthOf = [&](int tab) { return words[std::size_t(tab)]->gameObject->Parent()->Get<Widget>()->width; };
    Frame();
    EXPECT_LT(widthOf(0), widthOf(1));
    EXPECT_GT(widthOf(2), 200);
    // The tabs get 384 of the row's 400. The long word takes over 200, and the rest goes to the
    // others by need; once all words are short, each tab is 384 / 3 = 128.
    EXPECT_NEAR(widthOf(0) + widthOf(1) + widthOf(2), 384, 3);
    words[2]->text = "Wing";
    Frame();
    EXPECT_EQ(widthOf(0), 128);
    EXPECT_EQ(widthOf(2), 128);
}

TEST_F(SmallWidgets, ALineTooLongForItsListMakesAllOfItSmallerUntilItFits) {
    auto list = NewPanel("List", 1);
    std::vector<Ref<Label>> lines;
    for (std::string text : {"Defence +150", "Armour: Damage reduction +0.3%"}) {
        lines.push_back(Box<Label>(list, {}, 200, 30));
        lines.back()->text = text;
        lines.back()->fit = LabelFit::Shrink;
        lines.back()->fontSize = 24;
    }
    auto even = list->Add<EvenLetters>();
    even->lines = lines;
    Frame();
    EXPECT_LT(lines[0]->Layout().style.size, 20);
    EXPECT_EQ(lines[0]->Layout().style.size, lines[1]->Layout().style.size);
    // A wider box or a shorter text must bring the full size of 24 back, so the shared size can't
    // just shrink from frame to frame.
    lines[1]->SetSize(600, 30);
    Frame();
    EXPECT_EQ(lines[0]->Layout().style.size, 24);
    lines[1]->SetSize(200, 30);
    Frame();
    EXPECT_LT(lines[0]->Layout().style.size, 20);
    lines[1]->text = "Speed +2";
    Frame();
    EXPECT_EQ(lines[0]->Layout().style.size, 24);

    even->lines.push_back(Box<Label>(list, {}, 60, 30));
    auto& late = *even->lines.back();
    late.text = "Experience";
    late.fit = LabelFit::Shrink;
    late.fontSize = 24;
    Frame();
    EXPECT_LT(lines[0]->Layout().style.size, 20);
    late.gameObject->SetActive(false);
    Frame();
    EXPECT_EQ(lines[0]->Layout().style.size, 24) << "a spare line counts for nothing";
}
