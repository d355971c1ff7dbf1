/*
 * Tests when the player is asked for a rating. The first part reads the dungeons and the number of
 * showings from a preference; the second drives the real popup prefab through showings and votes.
 * Both keep their state in the preferences, so each test takes its own temporary folder.
 */
#include "game/outside/rating.h"
#include "tests/unit/stage.h"
#include "tests/unit/temporary_folder.h"

using namespace services;

TEST(Rating, TheSettingNamesTheDungeonsAndTheirNumber) {
    TemporaryFolder folder;
    RatingDataManager rules;
    Preferences::SetString("rating_dungeons", "");
    EXPECT_EQ(rules.GetDungeonIDtoShowRatingPopUpList(), (std::vector<int>{0, 1, 2, 3, 4}));
    EXPECT_EQ(rules.NumberOfShowingRatingPopUpMax(), 3);
    // The entry "x" is no number and is dropped, while the space inside "3 0" is removed to give
    // 30.
    Preferences::SetString("rating_dungeons", "10, 20,x, 3 0");
    EXPECT_EQ(rules.GetDungeonIDtoShowRatingPopUpList(), (std::vector<int>{10, 20, 30}));
    Preferences::SetString("rating_dungeons", "5");
    // The result is not needed; the call reads the new setting before the maximum is asked for.
    rules.GetDungeonIDtoShowRatingPopUpList();
    EXPECT_EQ(rules.NumberOfShowingRatingPopUpMax(), 1);
}

struct RatingView : Stage {
    TemporaryFolder folder;
    Ref<RatingPopUpView> view =
        Copy(Assets::Load<GameObject>("GUIPrefabs/Popups/RatingPopUpView"), panel)->Get<RatingPopUpView>();
    bool Shows(int dungeon, int hero) {
        // Hidden first, so that Active tells of this Show and not of an earlier one.
        view->gameObject->SetActive(false);
        view->Show(dungeon, hero);
        return view->gameObject->Active();
    }
};

TEST_F(RatingView, AsksAfterEachTenthDungeonUntilItWasAnswered) {
    EXPECT_FALSE(Shows(11, 1));
    EXPECT_TRUE(Shows(20, 2));
    EXPECT_EQ(view->avatar_Sprite->sprite, "quality_2");
    EXPECT_TRUE(view->avatar_Sprite->Found());
    view->RespondTo1StarVote();
    EXPECT_TRUE(view->ThankYouPopUp->Active());
    view->ClosePopUp();
    EXPECT_TRUE(Shows(10, 9));
    view->ClosePopUp();
    EXPECT_FALSE(Shows(10, 1)) << "three times are enough";
    Preferences::SetInt("1starVote", 0);
    view->RespondTo5StarsVote();
    EXPECT_FALSE(Shows(10, 1));
}
