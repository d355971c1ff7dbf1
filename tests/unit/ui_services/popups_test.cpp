/*
 * Runs the popup system on a stage with its signals bound: a test opens windows, lets frames pass,
 * presses Escape or clicks, and reads what the popup manager then holds. The fixture registers the
 * manager first, then starts a context whose bindings turn dispatched signals into popups, and
 * resets the services at the end. Cached hands back the popup of a type, so a test can follow one
 * object through several showings. Fades, delays and keys need frames to take effect.
 */
#include "engine/core/posted.h"
#include "engine/render/drawing.h"
#include "game/app/application_handler.h"
#include "game/ui_services/change_language_popup.h"
#include "game/ui_services/waiting_response.h"
#include "tests/unit/stage.h"
#include "game/app/feature.h"
#include <set>

using namespace ui_services;

struct MapScreen : BasePopup {
    RECORD(MapScreen, BasePopup)
    bool EnableBack() override { return true; }
};
struct BagScreen : BasePopup {
    RECORD(BagScreen, BasePopup)
    bool EnableBack() override { return true; }
};
// Stands for a popup outside the manager's list: it stays up when a full screen opens and is
// absent from Shown().
struct Hint : BasePopup {
    RECORD(Hint, BasePopup)
    bool EnableBack() override { return false; }
    bool AddToListShow() override { return false; }
};

struct Popups : Stage {
    struct Bindings : Context {
        void MapBindings() override {
            app::Feature::Bind("common popups", *this);
            app::Feature::Bind("waiting", *this);
        }
    };
    struct Entry : ContextView {
        RECORD(Entry, ContextView)
        void OnCreate() override { Begin(Make<Bindings>()); }
    };
    // The manager is registered before the context starts, so that whatever asks for it during
    // binding finds it.
    Popups() {
        app::Service::Set<PopupManager>(Make<PopupManager>());
        manager = app::Service::Get<PopupManager>();
        root->Add<app::ApplicationHandler>();
        context = GameObject::New("EntryContext")->Add<Entry>()->context;
    }
    ~Popups() override { app::Service::ResetAll(); }
    template <class S, class... V>
    void Dispatch(const V&... values) {
        context->injectionBinder->Get<S>()->Dispatch(values...);
    }
    // The object is switched off before the popup is added, so nothing opens until the test calls
    // SetActive(true).
    template <class P>
    Ref<P> Make_() {
        auto object = GameObject::New("Popup", root);
        object->SetActive(false);
        return object->template Add<P>();
    }
    // Press and release get a frame each; a key still held down would not count as a new press at
    // the next call.
    void Back() {
        Input::KeyDown("Escape");
        Frame();
        Input::KeyUp("Escape");
        Frame();
    }
    Ref<PopupManager> manager;
    Ref<Context> context;
    std::string log;
};

TEST_F(Popups, AllCommandsFindWhatTheyNeed) { EXPECT_EQ(context->commandBinder->Check(), std::vector<std::string>{}); }

TEST_F(Popups, TheCoverTakesEveryTapFromItsFirstPictureOn) {
    auto popup = Make_<MapScreen>()->gameObject;
    auto cover = Utils::AddChild(Utils::LoadGameObject("Theme/Cover"), popup);
    popup->SetActive(true);
    for (int picture = 0; picture < 3; ++picture) {
        Frame();
        EXPECT_EQ(Touches::At(Pixel({600, 300})), cover->Get<TouchArea>()) << picture;
    }
}

TEST_F(Popups, TheBackKeyIsForTheFrontOneFromTheNextFrameOn) {
    auto map = Make_<MapScreen>(), second = Make_<MapScreen>();
    // The key goes down before the two windows open, and they open within the frame that handles
    // it. That press must not close what was not there yet, so both are still listed afterwards.
    Input::KeyDown("Escape");
    Post([&] {
        map->SetActive(true);
        second->SetActive(true);
    });
    Frame();
    EXPECT_EQ(manager->Shown().size(), 2u);  // too early
    Input::KeyUp("Escape");
    Frame();
    manager->isBackBlocked = [] { return true; };
    Back();
    auto words = manager->Cached<TooltipPopup>();
    EXPECT_TRUE(words->ActiveAndEnabled());  // a lesson holds it
    manager->isBackBlocked = {};
    Back();
    // One press closes one thing: the second window goes, the map and the notice stay. The notice
    // has its turn when no window is left.
    EXPECT_EQ(manager->Shown(), std::vector<Ref<BasePopup>>{map});
    EXPECT_TRUE(words->ActiveAndEnabled());
    map->Hide();
    Back();
    EXPECT_FALSE(words->ActiveAndEnabled()) << "nothing else was left to close";
}

TEST_F(Popups, ANoticeOfAnyWordsLiesOnTheScreen) {
    const std::string letters(300, 'm');
    for (const std::string& words : {std::string(), std::string("One\n\nthree\nfour\nfive\nsix"), letters}) {
        ShowTooltip(words);
        const auto box = manager->Cached<TooltipPopup>()->anchor;
        const Rect area = Widget::BoundsOf(box->gameObject, root);
        // The screen is 1280 by 720 around its middle. A box centred at x = 500 and 300 wide
        // reaches 650 and would fail.
        EXPECT_LE(std::abs(area.Center().x) + area.width / 2, 640) << words;
        EXPECT_LE(std::abs(area.Center().y) + area.height / 2, 360) << words;
    }
}

TEST_F(Popups, ANoticeStaysWhereItIsReadWhenAWindowOpensBesideIt) {
    for (const double shownFor : {0.0, 0.5}) {
        ShowTooltip("The server isn’t answering.");
        const auto notice = manager->Cached<TooltipPopup>()->gameObject;
        Run(shownFor);
        const Vector3 place = notice->Position();
        Dispatch<ShowErrorPopupSignal>(ShowErrorPopupParameter{"Sure?", "Yes"});
        Run(0.5);
        EXPECT_EQ(notice->Position(), place);
        manager->Cached<ErrorPopup>()->Hide();
    }
}

TEST_F(Popups, ANoticeKeepsOffWhatIsReadWhileTheInputIsBlocked) {
    const float usualHeight = 258;
    Box(panel, {0, usualHeight}, 900, 50)->gameObject->Add<ProgressBar>();
    Dispatch<ShowBlockInputPopupSignal>();
    ShowTooltip("Your bag is full.");
    // The bar reaches 25 to either side of 258, from 233 to 283. A notice centred at 270 is 12
    // away and would cover it.
    EXPECT_GT(std::abs(manager->Cached<TooltipPopup>()->Place().Center().y - usualHeight), 25);
}

TEST_F(Popups, ANoticeForgetsWhatWasInItsWayBeforeAWindowOpened) {
    auto crowd = Box(panel, {}, 1280, 720)->gameObject;
    crowd->Add<ProgressBar>();
    ShowTooltip("Your heroes are saved.");
    const auto notice = manager->Cached<TooltipPopup>()->gameObject;
    const Vector3 place = notice->Position();
    crowd->Destroy();
    auto map = Make_<MapScreen>();
    map->gameObject->Add<Panel>();
    map->SetActive(true);
    // The notice was placed while the crowd filled the whole screen. Now this bar alone is in its
    // way, so it has to move; judged by the old crowd, no place would be better than another.
    Box(panel, Vector2(place), 900, 50)->gameObject->Add<ProgressBar>();
    Run(1);
    EXPECT_NE(notice->Position(), place);
}

TEST_F(Popups, ANoticeMakesWayForWhatAppearsBelowItButNotForAListThatScrolls) {
    ShowTooltip("The server isn’t answering.");
    const auto notice = manager->Cached<TooltipPopup>()->gameObject;
    Run(0.5);
    const Vector3 place = notice->Position();
    // A bar inside a ScrollView lies right under the notice, yet the notice stays. The same bar
    // placed directly on the panel makes it move within 0.3 s.
    auto list = Box(panel, Vector2(place), 900, 100);
    list->gameObject->Add<ScrollView>();
    Box(list->gameObject, {}, 900, 50)->gameObject->Add<ProgressBar>();
    Run(0.3);
    EXPECT_EQ(notice->Position(), place);
    Box(panel, Vector2(place), 900, 50)->gameObject->Add<ProgressBar>();
    Run(0.3);
    EXPECT_NE(notice->Position(), place);
}

TEST_F(Popups, LieAboveTheScreenInTheirFirstPicture) {
    auto map = Make_<MapScreen>();
    auto panel = map->gameObject->Add<Panel>();
    // Posted, so the window opens during the frame and its depth has to be right when that same
    // frame ends.
    Post([&] { map->SetActive(true); });
    Frame();
    EXPECT_GT(panel->depth, 0);
}

TEST_F(Popups, StayDarkBehindWhereOneTakesAnothersPlace) {
    // Dark means a cover with a final alpha of 1 that spans at least 1280 by 720. It is measured
    // in the space that holds the popup, so the popup's own scale counts too.
    auto isDark = [](const Ref<BasePopup>& popup) {
        const auto veil = popup->gameObject->Find("Cover")->Get<Widget>();
        const Rect area = Widget::BoundsOf(veil->gameObject, veil->gameObject->Parent()->Parent());
        return veil->FinalAlpha() == 1 && area.width >= 1280 && area.height >= 720;
    };
    const auto ask = [&] { Dispatch<ShowErrorPopupSignal>(ShowErrorPopupParameter{"Sure?", "Yes"}); };
    Post(ask);
    Frame();
    auto question = manager->Cached<ErrorPopup>();
    EXPECT_FALSE(isDark(question)) << "the first one fades in";
    Run(0.5);
    // The swap is tried in both orders, old window closed first and new one opened first, within
    // one posted step. In all 15 frames that follow the new cover must be complete, since a fade
    // from zero would let the screen behind show through.
    for (const bool isNextFirst : {false, true}) {
        Post([&] {
            if (!isNextFirst) question->Hide();
            Dispatch<ShowConfirmPopupSignal>(ShowConfirmPopupParameter("Really?", "No", "Yes", {}, {}));
            if (isNextFirst) question->Hide();
        });
        for (int picture = 0; picture < 15; ++picture) {
            Frame();
            EXPECT_TRUE(isDark(manager->Cached<ConfirmPopup>())) << isNextFirst << picture;
        }
        manager->Cached<ConfirmPopup>()->Hide();
        Run(0.5);
        ask();
        Run(0.5);
    }
}

TEST_F(Popups, NoTwoLeaveTheSameRandomRewardsBehind) {
    std::set<int> drawn;
    auto popup = Make_<MapScreen>();
    for (int shown = 0; shown < 20; ++shown) {
        popup->SetActive(true);
        // Twenty independent draws from about two billion values repeat with a chance below one in
        // ten million, so a repeat points to a generator that showing the popup set back to the
        // same state.
        drawn.insert(gameRandom.Range(0, INT32_MAX));
        popup->SetActive(false);
        Run(0.3);
    }
    EXPECT_EQ(drawn.size(), 20u);
}

TEST_F(Popups, AFullScreenHidesTheOthersAndLeadsBack) {
    manager->AddFullScreen<MapScreen>();
    manager->AddFullScreen<BagScreen>();
    manager->SetAutoBack<BagScreen>([this] { log += "home "; });
    manager->AddToBackPrePopupSystem<BagScreen, MapScreen>([this] { log += "map "; });
    manager->onHidePopup.Add([this](const Ref<BasePopup>&, bool) { log += "hidden "; });
    auto map = Make_<MapScreen>();
    auto bag = Make_<BagScreen>();
    auto hint = Make_<Hint>();
    map->SetActive(true);
    hint->SetActive(true);
    ShowTooltip("This place is closed.");
    bag->SetActive(true);
    EXPECT_FALSE(manager->Cached<TooltipPopup>()->ActiveAndEnabled());
    EXPECT_FALSE(map->gameObject->Active());
    EXPECT_TRUE(hint->gameObject->Active());
    EXPECT_EQ(manager->Shown(), std::vector<Ref<BasePopup>>{bag});
    Frame();
    Frame();
    Back();
    // The first "hidden" is the map making way for the bag, the second is the bag closing. The
    // callback just logs and does not reopen the map, so the bag opened next has nothing to return
    // to and runs its auto back action instead.
    EXPECT_EQ(log, "hidden hidden map ");
    bag->SetActive(true);
    Frame();
    Frame();
    Back();
    EXPECT_EQ(log, "hidden hidden map hidden home ");
}

TEST_F(Popups, ConfirmAnswersOnceAndMayAskAgain) {
    // The yes action below captures this by reference and reads it when the click lands, so it has
    // to outlive the first question.
    ShowConfirmPopupParameter again{"Really?", "No", "Yes", {}, [this] { log += "yes2 "; }};
    Dispatch<ShowConfirmPopupSignal>(ShowConfirmPopupParameter{"Sure?", "No", "Yes", [this] { log += "no "; },
                                                               [&] {
                                                                   log += "yes ";
                                                                   Dispatch<ShowConfirmPopupSignal>(again);
                                                               },
                                                               false, true});
    auto popup = manager->Cached<ConfirmPopup>();
    Run(0.5);
    Touches::Click(popup->btn_right);
    // The answer reopened the same popup object within the click, so hiding the first question
    // must not close the second one.
    EXPECT_EQ(popup->lb_content->text, "Really?");
    Run(0.5);
    Back();  // nobody allowed it this time
    Touches::Click(popup->btn_right);
    EXPECT_EQ(log, "yes yes2 ");
    Dispatch<ShowConfirmPopupSignal>(
        ShowConfirmPopupParameter{"", "", "", [this] { log += "left "; }, {}, false, true}.DisableHideAfterClick());
    Run(0.1);
    Back();
    EXPECT_EQ(log, "yes yes2 left ");
    EXPECT_TRUE(popup->gameObject->Active());
}

TEST_F(Popups, TheBackKeySaysNoToAQuestion) {
    const auto ask = [this] {
        AskYesOrNo(
            "Sure?", [this] { log += "yes "; }, [this] { log += "no "; });
        Run(0.5);
    };
    ask();
    Back();
    ask();
    Touches::Click(manager->Cached<ConfirmPopup>()->btn_right);
    EXPECT_EQ(log, "no yes ");
}

TEST_F(Popups, TheBackKeySoundsLikeTheButtonThatDoesTheSame) {
    if (!Assets::Exists("SoundLocal/UI/btn_cancel")) GTEST_SKIP() << "the resources have not been made";
    auto sounds = GameObject::New("SoundManager")->Add<SoundManager>();
    app::Service::Set<SoundManager>(sounds);
    // Collects the clips that play because of the deed. StopSfx first silences what the opening
    // popup started. A multiset tells a clip played twice from one played once.
    const auto heard = [&](const std::function<void()>& deed) {
        Run(0.5);
        sounds->StopSfx();
        deed();
        std::multiset<std::string> names;
        for (auto& source : sounds->gameObject->All<AudioSource>())
            if (source->IsPlaying()) names.insert(source->clip->name);
        return names;
    };
    // The button comes as a function because the popup may not exist before show has run. Without
    // the size check, two silent answers would count as the same sound.
    const auto expectSame = [&](const auto& show, const auto& button) {
        show();
        const auto byKey = heard([&] { Back(); });
        show();
        EXPECT_EQ(byKey, heard([&] { Touches::Click(button()); }));
        EXPECT_EQ(byKey.size(), 1u);
    };
    ShowConfirmPopupParameter question{"", "", ""};
    question.enableBack = true;
    const auto ask = [&] { Dispatch<ShowConfirmPopupSignal>(question); };
    expectSame(ask, [&] { return manager->Cached<ConfirmPopup>()->btn_left; });
    question.enableClose = true;
    expectSame(ask, [&] { return manager->Cached<ConfirmPopup>()->btn_close; });
    expectSame([&] { Dispatch<ShowConfirmWithTitlePopupSignal>(ShowConfirmWithTitlePopupParameter{}); },
               [&] { return manager->Cached<ConfirmWithTitlePopup>()->btn_left; });
    expectSame([&] { Dispatch<ShowErrorPopupSignal>(ShowErrorPopupParameter{}); },
               [&] { return manager->Cached<ErrorPopup>()->btn_click; });
    sounds->gameObject->Destroy();
}

TEST_F(Popups, ABlackMaskStaysOrGoesAsTold) {
    Dispatch<ShowBlackMaskPopupSignal>(ShowBlackMaskParameter{0.2f, 0, 1, false, [this] { log += "dark "; }});
    auto mask = manager->Cached<BlackMaskPopup>();
    Run(0.1);
    // This comes after 0.1 s, half of the first mask's 0.2 s, so the first callback isn't due yet.
    // The fourth value decides whether the mask goes when its time is up: true here, false in the
    // third call, which stays until told to hide.
    Dispatch<ShowBlackMaskPopupSignal>(ShowBlackMaskParameter{0.2f, 1, 0, true, [this] { log += "light "; }});
    Run(0.5);
    EXPECT_EQ(log, "light ");  // the first end was dropped
    EXPECT_FALSE(mask->gameObject->Active());
    Dispatch<ShowBlackMaskPopupSignal>(ShowBlackMaskParameter{0.1f, 0, 1, false});
    Run(0.5);
    EXPECT_TRUE(mask->gameObject->Active());
    Dispatch<HideBlackMaskPopupSignal>();
    EXPECT_FALSE(mask->gameObject->Active());
}

TEST_F(Popups, WaitingNeverFlashes) {
    auto waiting = Make<WaitResponseManager>();
    auto shown = [&] {
        auto popup = manager->Cached<WaitingResponsePopup>();
        return popup && popup->gameObject->Active();
    };
    auto seen = [&] { return manager->Cached<WaitingResponsePopup>()->container->gameObject->Active(); };
    waiting->OnSendRequest("unknown");
    EXPECT_FALSE(shown());
    waiting->OnSendRequest(WaitResponseManager::GIFT_CODE);
    // The popup is active at once but its container stays hidden for a while: not yet there at 0.3
    // s, there at 0.6 s. An answer at 0.3 s therefore ends the wait with nothing seen.
    Run(0.3);
    EXPECT_TRUE(shown() && !seen());
    waiting->OnServerResponse(WaitResponseManager::GIFT_CODE);
    EXPECT_FALSE(shown());
    waiting->OnSendRequest(WaitResponseManager::GIFT_CODE);
    waiting->OnSendRequest(WaitResponseManager::ARENA_API);
    Run(0.6);
    waiting->OnServerResponse(WaitResponseManager::ARENA_API);
    EXPECT_TRUE(shown() && seen());  // the other is still awaited
    waiting->OnServerResponse(WaitResponseManager::GIFT_CODE);
    Run(0.2);
    EXPECT_FALSE(shown());
    ForgetAfterimage();
    waiting->OnServerResponse(WaitResponseManager::GIFT_CODE);
    EXPECT_FALSE(KeepAfterimage());  // nothing was awaited, so the screen goes on
    // This request shows the container after a single frame, without the delay of the others.
    waiting->OnSendRequest(WaitResponseManager::LOAD_CLOUD_DATA);
    Frame();
    EXPECT_TRUE(seen());

    manager->Cached<WaitingResponsePopup>()->gameObject->Destroy();  // as a change of scene does
    Frame();
    waiting->OnSendRequest(WaitResponseManager::GIFT_CODE);
    waiting->OnServerResponse(WaitResponseManager::GIFT_CODE);
    EXPECT_FALSE(shown());
}
