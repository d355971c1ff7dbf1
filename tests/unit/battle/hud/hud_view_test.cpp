/*
 * Checks what stands over a fighter's head: the words and style of numbers, their places among
 * other numbers, names and bars, the health bar with its trail, and the reuse of displays from the
 * pool. ComposeDamageText is tried alone. The other tests use OverHeads, which sets up prefabs and
 * pool, and let Frame or Run move time on before they read most labels and positions. Displays
 * from NewDisplay share one target, so they begin in the same place and have to make room for each
 * other.
 */
#include "game/battle/hud/hud_view.h"
#include "engine/render/smooth_motion.h"
#include "game/app/game_static_data.h"
#include "game/app/localization.h"
#include "game/app/service.h"
#include "game/battle/board/dungeon_service.h"
#include "game/battle/camera/camera_component.h"
#include "game/battle/hud/hud_container.h"
#include "game/battle/hud/hud_pool.h"
#include "game/battle/hud/hud_text.h"
#include "game/battle/models/fighter_model.h"
#include "tests/unit/battle/arena.h"

namespace battle {
namespace {

using enum HUDTextType;

TEST(DamageTexts, TheFirstCaseThatAppliesChoosesWordsAndStyle) {
    const std::string block = app::LocalizationText::GetString("INGAME_STATUS_BLOCK");
    struct Case {
        ChangeHpParameter change;
        bool isAlly;
        DamageText expected;
    };
    // The cases are copied out of the list, so the amount can be set here for all of them: -30.9
    // is shown as 30, its fraction cut off. A heal goes before a block, a block before a critical
    // hit, and on an ally a critical hit looks like a plain one.
    for (auto [change, isAlly, expected] :
         std::vector<Case>{{{.isHealer = true, .isBlock = true}, true, {"+30", HEAL}},
                           {{.isBlock = true}, true, {block + " -30", BLOCK_ON_CHARACTER}},
                           {{.isCritical = true}, true, {"-30", DMG_ON_CHARACTER}},
                           {{.isCritical = true, .isBlock = true}, false, {block + " 30", BLOCK_ON_MOB}},
                           {{.isCritical = true, .isIgnoreDef = true}, false, {"30!", IGNORE_DEF_CRIT}},
                           {{.damageType = DamageType::Magical, .isCritical = true}, false, {"30!", CRIT_DMG}},
                           {{.damageType = DamageType::Magical}, false, {"30", DMG_MAGICAL}},
                           {{.damageType = DamageType::Pure}, false, {"30!", DMG_PURE}},
                           {{}, false, {"30", DMG}}}) {
        change.healthChangeAmount = -30.9f;
        auto [text, style] = ComposeDamageText(change, isAlly);
        EXPECT_EQ(text, expected.text);
        EXPECT_EQ(style, expected.style) << text;
    }
    // The amount is cut to 0, and then the word stands without a number.
    EXPECT_EQ(ComposeDamageText({.healthChangeAmount = -0.4f, .isBlock = true}, true).text, block);
}

struct OverHeads : Arena {
    OverHeads() {
        root->tag = "MainCamera";
        // Has to run before the config is asked for its prefabs, and the pool has to be registered
        // before the first display is made.
        Make<InitHUDPrefabConfigCmd>()->Execute();
        auto config = HUDConfigInScene::OfBattle();
        auto pool = Make<HUDPool>(std::vector{config->HUDParentPrefab, config->SpawnDamagePrefab,
                                              config->SpawnEffectPrefab, config->SmallHpBarPrefab});
        pool->Warmup(1);
        DungeonService::SetEntry(DungeonBlackBoardName::HUD_PREFAB_POOL, pool);
    }
    Ref<HUDMediatorComponent> NewDisplay(HpBarType bar = HpBarType::SMALL) {
        return Make<HUDMediatorComponent>(100, 100, root, bar, false);
    }
    static std::vector<std::string> Texts(const Ref<Component>& display) {
        std::vector<std::string> all;
        for (auto& label : display->gameObject->AllBelow<Label>()) all.push_back(label->text);
        return all;
    }
};

TEST_F(OverHeads, ABurstBecomesAStackedStreamWhoseLabelsAreUsedAgain) {
    auto emitter = NewDisplay()->view->damageText;
    Frame();
    // Added in one frame but put out one after another: one label after the first frame, all three
    // 0.04 seconds later.
    for (float number : {-12.5f, 12.5f, 13.5f}) emitter->Add(number, HUDTextInfo());
    Frame();
    EXPECT_EQ(Texts(emitter).size(), 1u);
    Run(0.04);
    // Halves go to the even number, 12.5 to 12 and 13.5 to 14, and a loss is written without its
    // sign.
    EXPECT_EQ(Texts(emitter), (std::vector<std::string>{"12", "+12", "+14"}));
    EXPECT_GT(emitter->gameObject->Child(2)->LocalPosition().y, emitter->gameObject->Child(1)->LocalPosition().y);

    auto game = Make<app::GameStaticData>();
    // A pause stops the ageing of labels: more than a whole duration passes and they still stand.
    // Once the service is taken away, time counts again.
    game->isPaused = true;
    app::Service::Set<app::GameStaticData>(game);
    Run(emitter->duration + 0.1);
    EXPECT_TRUE(emitter->isVisible());
    app::Service::Unset<app::GameStaticData>();
    Run(emitter->duration + 0.1);
    EXPECT_FALSE(emitter->isVisible());
    emitter->Add("again", HUDTextInfo());
    Frame();
    // Still three children, so the fourth text took over a label that had run out.
    EXPECT_EQ(emitter->gameObject->Children().size(), 3u);
}

TEST_F(OverHeads, NumbersOfFightersWhoStandTogetherDontCoverEachOther) {
    auto first = NewDisplay()->view->damageText, second = NewDisplay()->view->damageText;
    HUDTextInfo style;
    style.size = 40;
    for (auto& emitter : {first, second}) {
        // Without the random start the distance comes from the avoiding alone, about 35 for a size
        // of 40.
        emitter->maxRandomStartOffset = {};
        emitter->Add("1234", style);
    }
    Run(0.2);
    auto heightOf = [](const Ref<HUDText>& emitter) { return emitter->gameObject->Child(0)->LocalPosition().y; };
    EXPECT_NEAR(std::abs(heightOf(second) - heightOf(first)), 35, 4);
}

TEST_F(OverHeads, NumbersThatOneFighterCarriesThroughAnothersOrBesideThemStayApart) {
    constexpr float row = 20;
    // In widths of a number: straight over the other, or beside it with a gap of a twentieth or a
    // quarter, where they don't overlap but still need a row between them.
    for (const float beside : {0.0f, 1.05f, 1.25f}) {
        auto first = NewDisplay(), second = NewDisplay();
        std::vector<Ref<Label>> numbers;
        for (auto& display : {first, second})
            display->ChangeHp({.healthChangeAmount = 1608, .curHp = 1, .maxHp = 9000});
        Run(0.1);
        for (auto& display : {first, second})
            numbers.push_back(display->view->damageText->gameObject->Child(0)->Get<Label>());
        auto apart = [&] { return numbers[0]->gameObject->Position() - numbers[1]->gameObject->Position(); };
        // Adding the present distance brings the second number in line with the first sideways;
        // beside then shifts it by that many widths.
        second->view->Get<UIFollowTarget>()->offset.x += apart().x + beside * float(numbers[0]->Width());
        // Carries the second fighter up past the first. More than a row must lie between the
        // numbers at each height, and in the end his is the upper one.
        for (float height : {-60, 0, 60}) {
            second->view->Get<UIFollowTarget>()->offset.y = height;
            Run(0.1);
            EXPECT_GT(std::abs(apart().y), row) << beside << " " << height;
        }
        EXPECT_LT(apart().y, 0);
        Run(1);
    }
}

TEST_F(OverHeads, BarsAndNamesOfFightersWhoStandTogetherDontTouch) {
    std::vector<float> heights;
    std::vector<Ref<HUDMediatorComponent>> displays{NewDisplay(), NewDisplay(), NewDisplay()};
    displays[1]->view->DisplayName("Wrenna");
    for (auto& display : displays) display->ChangeHp({.healthChangeAmount = 9, .curHp = 1, .maxHp = 100});
    Run(1);
    for (auto& display : displays) heights.push_back(display->view->healthBarSlider->gameObject->Position().y);
    auto labels = displays[1]->view->gameObject->AllBelow<Label>(true);
    auto name = std::ranges::find(labels, "Wrenna", [](auto& label) { return label->text; });
    // From the bottom up these are the first bar, the second bar, its name and the third bar. The
    // name goes in at index 2 because the third bar must stand clear of it too.
    heights.insert(heights.begin() + 2, (*name)->gameObject->Position().y);
    for (int i : {1, 2, 3}) EXPECT_GE(heights[i] - heights[i - 1], 16) << i;
}

TEST_F(OverHeads, ASignStandsAtTheBarOrNameOfWhomItIsPutOnWhereverTheseAre) {
    const Ref<Entity> fighter = Dummy();
    const auto display = fighter->GetComponent<HUDMediatorComponent>();
    const auto sign = GameObject::New("Sign");
    ModelOf(fighter)->Add<SmoothMotion>();
    PutOn(ModelOf(fighter), sign);
    sign->Add<SignOverBar>();
    display->ChangeHp({.healthChangeAmount = 9, .curHp = 1, .maxHp = 100});
    // Sets the offset rather than adding to it, so height(0) brings the fighter back to the
    // ground. There the new name alone lifts the sign by 30.
    const auto height = [&](float leap) {
        display->view->Get<UIFollowTarget>()->offset.y = leap;
        Run(0.1);
        return sign->Position().y;
    };
    const float standing = height(0);
    EXPECT_NEAR(height(50) - standing, 50, 1);
    display->DisplayName("Wrenna");
    EXPECT_NEAR(height(0) - standing, 30, 1);
}

TEST_F(OverHeads, NumbersStopBelowWhatIsSeenAlongTheUpperEdgeAndThoseOfHelpersAreFaint) {
    auto bar = GameObject::New("Bar")->Add<Widget>();
    bar->gameObject->SetPosition({500, 300});
    bar->height = 40;
    HUDContainerView::KeepBelow(bar);
    struct Case {
        int x;
        float alpha;
        int highest;
        float barAt = 300;
    };
    // The bar is 40 high around 300, so its lower edge is 280 and a number stops at 268, just
    // under it. Where the bar is off to the side, faint at 0.2 or far down at -265, it doesn't
    // count, and the number rises to 330, which is 30 below the upper edge at 360.
    for (auto [x, alpha, highest, barAt] : {Case{0, 1, 330}, {500, 1, 268}, {500, 0.2f, 330}, {500, 1, 330, -265}}) {
        bar->alpha = alpha;
        bar->gameObject->SetPosition({500, barAt});
        auto display = NewDisplay();
        display->view->gameObject->SetLocalPosition({float(x), 300});
        // The view is placed by hand; left on, this could set it back over its target.
        display->view->Get<UIFollowTarget>()->SetEnabled(false);
        display->ChangeHp({.healthChangeAmount = 9, .curHp = 1, .maxHp = 100, .isByHelper = true});
        Run(0.3);
        auto label = display->view->damageText->gameObject->Child(0)->Get<Label>();
        EXPECT_NEAR(label->gameObject->Position().y, highest, 6) << x;
        EXPECT_LT(label->alpha, 0.7f);
        // The number has to be gone before the next case, or the next one could be stopped below
        // it.
        Run(1);
    }
}

TEST_F(OverHeads, NumbersStopOnlyBelowTheLettersOfATextThatHasShrunk) {
    auto countdown = GameObject::New("Countdown")->Add<Label>();
    countdown->text = "123456789";
    countdown->gameObject->SetPosition({100, 300});
    // At 0.3 of its size the text reaches less than 50 to either side, so a number at 100 stops
    // below it and one at 150 passes.
    countdown->gameObject->SetLocalScale({0.3f, 0.3f, 1});
    HUDContainerView::KeepBelow(countdown);
    for (auto [x, isBelow] : {std::pair{100, true}, {150, false}}) {
        auto display = NewDisplay();
        display->view->gameObject->SetLocalPosition({float(x), 300});
        display->view->Get<UIFollowTarget>()->SetEnabled(false);
        display->ChangeHp({.healthChangeAmount = 9, .curHp = 1, .maxHp = 100});
        Run(0.3);
        EXPECT_EQ(display->view->damageText->gameObject->Child(0)->Position().y < 300, isBelow) << x;
        Run(1);
    }
}

TEST_F(OverHeads, NumbersThatReachTheUpperEdgeStopBelowEachOther) {
    std::vector<float> heights;
    std::vector<Ref<HUDMediatorComponent>> displays{NewDisplay(), NewDisplay(), NewDisplay()};
    for (auto& display : displays) {
        display->view->gameObject->SetLocalPosition({0, 300});
        display->view->Get<UIFollowTarget>()->SetEnabled(false);
        display->ChangeHp({.healthChangeAmount = 1608, .curHp = 1, .maxHp = 9000});
    }
    Run(0.4);
    for (auto& display : displays) heights.push_back(display->view->damageText->gameObject->Child(0)->Position().y);
    // Which display gets the top place doesn't matter, so the heights are sorted before their
    // distances are checked.
    std::ranges::sort(heights);
    EXPECT_NEAR(heights[2], 360 - 30, 4);
    for (int i : {1, 2}) EXPECT_GE(heights[i] - heights[i - 1], 15) << i;
}

TEST_F(OverHeads, WhoIsThrownUpCarriesNoNumberOutOfThePicture) {
    auto display = NewDisplay();
    display->view->Get<UIFollowTarget>()->SetEnabled(false);
    display->ChangeHp({.healthChangeAmount = 1608, .curHp = 1, .maxHp = 9000});
    Run(0.1);
    const auto number = display->view->damageText->gameObject->Child(0);
    // Climbs 30 in each frame, up to 270: the limit has to hold in every one of them and not
    // merely in the end.
    for (float height = 0; height < 300; height += 30) {
        display->view->gameObject->SetLocalPosition({0, height});
        Frame();
        EXPECT_LE(number->Position().y, 360 - 25) << height;
    }
}

TEST_F(OverHeads, BlowsThatFallTogetherAreOneNumberInTheStyleOfTheGreatest) {
    auto display = NewDisplay();
    const auto strike = [&](float amount, bool isCritical, bool isByHelper = false) {
        display->ChangeHp({.healthChangeAmount = amount,
                           .curHp = 1,
                           .maxHp = 9000,
                           .isCritical = isCritical,
                           .isByHelper = isByHelper});
    };
    const auto told = [&] { return Texts(display->view->damageText); };
    strike(100, false);
    // The sum takes over the critical style of the 300, so 100 + 300 is shown with an exclamation
    // mark. The 50 that follows soon still joins it, while a helper's 7 gets a number of its own.
    strike(300, true);
    Run(0.1);
    EXPECT_EQ(told(), std::vector<std::string>{"400!"});
    strike(50, false);
    strike(7, false, true);
    Run(0.1);
    EXPECT_EQ(told(), (std::vector<std::string>{"450!", "7"}));
    Run(0.3);
    // By now the first number is too old to grow, so 20 starts a new one.
    strike(20, false);
    Run(0.1);
    EXPECT_EQ(told(), (std::vector<std::string>{"450!", "7", "20"}));
}

TEST_F(OverHeads, WhatOneBlowBringsBackIsOneNumberAndHardlyAnythingWaitsForMore) {
    auto display = NewDisplay();
    for (float amount : {30, 30, 30})
        display->ChangeHp({.healthChangeAmount = amount, .maxHp = 9000, .isHealer = true});
    Run(0.2);
    EXPECT_EQ(Texts(display->view->damageText), std::vector<std::string>{"+90"});
    // A helper's heal, unlike his damage, joins the number that already stands: 90 + 9.
    display->ChangeHp({.healthChangeAmount = 9, .maxHp = 9000, .isHealer = true, .isByHelper = true});
    Run(0.1);
    EXPECT_EQ(Texts(display->view->damageText), std::vector<std::string>{"+99"});
    EXPECT_EQ(display->view->damageText->GetBelow<Label>()->alpha, 1) << "the greater part is his own";
    Run(1);
    const auto bringBack20 = [&] {
        display->ChangeHp({.healthChangeAmount = 20, .maxHp = 9000, .isHealer = true});
        Run(0.3);
        return Texts(display->view->damageText);
    };
    // A small heal with no number to join is saved up: 20 and 40 stay silent, and the third brings
    // the sum of 60.
    for (int tooLittle = 0; tooLittle < 2; ++tooLittle) EXPECT_TRUE(bringBack20().empty());
    EXPECT_EQ(bringBack20(), std::vector<std::string>{"+60"});
}

TEST_F(OverHeads, NumbersStandAboveTheNameOfWhoStandsThereAlsoWhereHeLeapsIntoThem) {
    auto companion = NewDisplay(), boss = NewDisplay(HpBarType::NONE);
    companion->view->DisplayName("Wrenna");
    Frame();
    const auto labels = companion->view->gameObject->AllBelow<Label>(true);
    auto name = *std::ranges::find(labels, "Wrenna", [](auto& label) { return label->text; });
    // Starts the boss 40 lower, so that his number comes up from below towards the name.
    boss->view->Get<UIFollowTarget>()->offset.y = -40;
    Frame();
    boss->ChangeHp({.healthChangeAmount = 9, .curHp = 1, .maxHp = 100});
    Frame();
    auto number = boss->view->damageText->gameObject->Child(0);
    auto apart = [&] { return number->Position().y - name->gameObject->Position().y; };
    const float held = apart();
    EXPECT_GT(held, 20);
    Run(0.1);
    EXPECT_NEAR(apart(), held, 1) << "it rises into those above";

    // The companion leaps by just the distance between them, which would put the name on the
    // number, so the number has to move clear again.
    companion->view->Get<UIFollowTarget>()->offset.y += apart();
    Run(0.2);
    EXPECT_GT(apart(), 20);
}

TEST_F(OverHeads, ANameFadesBeforeNumbersThatHaveNoRoomAboveIt) {
    auto bar = GameObject::New("Bar")->Add<Widget>();
    HUDContainerView::KeepBelow(bar);
    auto companion = NewDisplay(), boss = NewDisplay(HpBarType::NONE);
    companion->view->DisplayName("Wrenna");
    Frame();
    const auto labels = companion->view->gameObject->AllBelow<Label>(true);
    auto name = *std::ranges::find(labels, "Wrenna", [](auto& label) { return label->text; });
    // Leaves 15 between the name and the lower edge of the bar, less than the 20 that the test
    // above asks for between a number and a name.
    bar->gameObject->SetPosition(name->gameObject->Position() + Vector3{0, float(bar->height) / 2 + 15, 0});
    boss->ChangeHp({.healthChangeAmount = 9, .curHp = 1, .maxHp = 100});
    Run(0.2);
    EXPECT_EQ(name->alpha, 0);
    Run(1.2);
    EXPECT_EQ(name->alpha, 1);
}

TEST_F(OverHeads, ASpeechBubbleStaysBelowTheRoadWhereverHeIs) {
    auto display = NewDisplay();
    display->view->Get<UIFollowTarget>()->SetEnabled(false);
    display->AddObjectOnHead({GameObject::New("Icon")}, "Strike");
    auto bubble = display->view->GetBelow<SpeechBubble>()->gameObject;
    // High up, in the middle and far to the left: the plate must come out in the same place each
    // time.
    for (Vector2 place : {Vector2{0, 350}, {0, 0}, {-600, 0}}) {
        display->view->gameObject->SetLocalPosition({place.x, place.y});
        Frame();
        const Rect plate = Widget::BoundsOf(bubble);
        EXPECT_NEAR(plate.y, -270, 5) << place.y;
        EXPECT_NEAR(plate.x + plate.width / 2, 0, 1) << place.x;
    }
}

TEST_F(OverHeads, AWordThatHasJustBeenSaidIsntSaidAgain) {
    auto display = NewDisplay();
    auto said = [&] { return std::ranges::count(Texts(display->view->effectText), "Immune"); };
    // Five calls in one frame leave one text. 0.7 seconds later the word is allowed again while
    // the first still stands, which makes two.
    for (int i = 0; i < 5; ++i) display->ShowEffectText("Immune", IMMUNE);
    Run(0.3);
    EXPECT_EQ(said(), 1);
    Run(0.4);
    display->ShowEffectText("Immune", IMMUNE);
    Run(0.1);
    EXPECT_EQ(said(), 2);
}

TEST_F(OverHeads, WhatWasLostIsHeldThenClosedAndAHealClosesItAtOnce) {
    auto display = NewDisplay();
    Frame();
    auto trail = display->view->healthBarSlider->Get<SubHpBarView>()->slider;
    display->UpdateHpBar(40, 100);
    // Shortly after the loss the trail still shows a full bar; the next 2.4 seconds are enough for
    // it to close to 0.4.
    Run(0.18);
    EXPECT_EQ(trail->value, 1);
    Run(2.4);
    EXPECT_FLOAT_EQ(trail->value, 0.4f);
    display->UpdateHpBar(70, 100);
    // Read without a frame in between, so the heal has to move the trail within the call itself.
    EXPECT_FLOAT_EQ(trail->value, 0.7f);
}

TEST_F(OverHeads, WhoeverLivesHasABarThatIsntEmpty) {
    auto display = NewDisplay();
    auto widthShown = [&] {
        const auto& fill = display->view->healthBarSlider->foreground;
        return float(fill->width) * fill->fillAmount;
    };
    Frame();
    // Half a point of 100 would fill 0.5 percent of the bar; a width of at least 4 is drawn
    // instead, and none at zero.
    display->UpdateHpBar(0.5f, 100);
    EXPECT_GE(widthShown(), 4);
    display->UpdateHpBar(0, 100);
    EXPECT_EQ(widthShown(), 0);
}

TEST_F(OverHeads, ADisplayFromThePoolKeepsNothingOfItsLastFighter) {
    auto first = NewDisplay();
    // Taken while the first is in use, so the pool has to give it a view of its own.
    auto hidden = NewDisplay();
    EXPECT_NE(hidden->view->damageText, first->view->damageText);
    auto view = first->view;
    first->DisplayName("Ada");
    first->AddObjectOnHead({GameObject::New("Icon"), GameObject::New("Icon")}, "Strike");
    // Numbers may still be waiting when the display is removed, and none of them must show up for
    // the next fighter.
    for (int i = 0; i < 5; ++i) first->ChangeHp({.healthChangeAmount = 9, .curHp = 1, .maxHp = 100});
    Frame();
    first->Remove();

    auto boss = NewDisplay(HpBarType::NONE);
    Run(0.1);
    // The pool hands out the same view again, now without the old name, texts or bar, so the 7
    // below stands alone.
    EXPECT_EQ(boss->view, view);
    EXPECT_TRUE(Texts(view).empty());
    EXPECT_FALSE(view->GetBelow<ProgressBar>());
    boss->ChangeHp({.healthChangeAmount = 7, .curHp = 1, .maxHp = 100});
    Frame();
    EXPECT_EQ(Texts(view), std::vector<std::string>{"7"});
}

}
}
