/*
 * Drives a pair of tabs and a notification dot on a staged panel, with two small subclasses that
 * supply just a name and a flag. Both tabs report selected pages into one shared list, so the
 * order of its entries shows which spoke and when. The dot is judged by letting measured time run.
 */
#include "game/ui_services/badge.h"
#include "game/ui_services/tab_view.h"
#include "tests/unit/stage.h"

using namespace ui_services;

namespace {

enum class Page { First, Second };

class PageTab : public AbsTabView<Page> {
    RECORD(PageTab, TabView)
    std::string GetTabName(Page page) override { return page == Page::First ? "One" : "Two"; }
};

class Flag : public AbsButtonNotify {
    RECORD(Flag, AbsButtonNotify)
    bool IsNotify() override { return isRaised; }
    bool isRaised = false;
};

struct TabsAndBadges : Stage {
    Ref<PageTab> Tab(Page page, float x) {
        auto object = Box(panel, {x, 0}, 100, 60)->gameObject;
        object->Add<Toggle>()->group = 1;
        // This label is inactive and comes before the badge, so the tab's name has to reach it
        // even while it is hidden.
        Box<Label>(object, {}, 80, 40)->gameObject->SetActive(false);
        Box<Label>(object, {40, 20}, 20, 20)->text = "!";
        auto tab = object->Add<PageTab>();
        tab->Init(page, [this](Page selected) { heard.push_back(selected); });
        return tab;
    }
    std::vector<Page> heard;
};

}

TEST_F(TabsAndBadges, OnlyTheSelectedTabSpeaks) {
    auto first = Tab(Page::First, -100);
    auto second = Tab(Page::Second, 100);
    EXPECT_EQ(second->gameObject->GetBelow<Label>(true)->text, "Two");
    EXPECT_EQ(second->gameObject->Child(1)->Get<Label>()->text, "!") << "its badge keeps its sign";
    for (auto& tab : {first, second}) tab->OnChangeTab(Page::First);
    Frame();
    Tap({100, 0});
    // First comes from the direct call and Second from the tap; the second tab added nothing when
    // told that First was chosen.
    EXPECT_EQ(heard, (std::vector{Page::First, Page::Second}));
    EXPECT_FALSE(first->toggle->value);
}

TEST_F(TabsAndBadges, ADotFollowsWithinATenthOfASecondAndAtOnceWhenShown) {
    auto flag = GameObject::New("Button", panel)->Add<Flag>();
    flag->icon_notify = GameObject::New("Dot", panel);
    Run(0.2);
    EXPECT_FALSE(flag->icon_notify->Active());
    flag->isRaised = true;
    Run(0.12);
    EXPECT_TRUE(flag->icon_notify->Active());

    // No time runs from here on, so the switching on itself has to refresh the dot.
    flag->gameObject->SetActive(false);
    flag->isRaised = false;
    flag->gameObject->SetActive(true);
    EXPECT_FALSE(flag->icon_notify->Active());
}
