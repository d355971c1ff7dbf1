/*
 * Plays keys, taps and held fingers on a small stage and checks which buttons they click. A
 * watched button writes its name into a log, and the tests compare that log with what a player
 * would have meant. One group of tests covers how the arrows lead from button to button, another
 * how hammered keys and blows from a fight are kept from pressing what has just appeared, and the
 * last ones text inputs. The time that passes between presses decides many results, so the pauses
 * are part of the cases.
 */
#include "engine/ui/key_focus.h"
#include "engine/ui/secret_text.h"
#include "tests/unit/stage.h"
#include <ranges>

using namespace engine;

struct Keys : Stage {
    std::string log;

    Keys() { Tap({0, 300}); }  // whoever led by keys before has put them away
    // Makes the widget clickable and logs its name, copied now, followed by a space. A touch area
    // made without this still catches clicks but leaves no trace. The area is returned so that a
    // test can choose it or add listeners.
    Ref<TouchArea> Feel(const Ref<Widget>& widget) {
        auto area = TouchArea::Of(widget->gameObject);
        area->onClick.Add([this, name = widget->gameObject->name](Ref<GameObject>) { log += name + " "; });
        return area;
    }
    // What it clicks.
    std::string Key(const char* key) {
        Input::KeyDown(key);
        // Return arrives as a key and as a typed line break, so a text input and a button could
        // both react to one press.
        if (key == std::string("Return")) Input::Type("\n");
        Frame();
        Input::KeyUp(key);
        Frame();
        // A rest longer than the 0.2 seconds between hammered presses, so that the next call
        // counts as a press of its own.
        Run(0.5);
        return std::exchange(log, {});
    }
};

TEST_F(Keys, LeadFromButtonToButtonAndPressTheChosenOne) {
    Feel(Box(panel, {-200, 100}, 80, 80, 0, "left"));
    Feel(Box(panel, {200, 104}, 80, 80, 0, "right"));
    Feel(Box(panel, {-190, -100}, 80, 80, 0, "low"));
    Feel(Box(panel, {200, -100}, 80, 80, 0, "covered"));
    // Lies over "covered" on a higher panel and takes its touches, so the keys must pass that
    // button by.
    auto cover = Box(NewPanel("Over", 2), {200, -100}, 90, 90);
    TouchArea::Of(cover->gameObject);
    auto figure = TouchArea::Of(GameObject::New("figure", root));  // in no panel: no frame would show that it is chosen
    figure->size = {80, 200};
    figure->center = {0, 100};
    figure->onClick.Add([](Ref<GameObject>) {});
    Run(1);

    Key("Right");  // the first press only shows where one is
    EXPECT_EQ(Key("Return"), "left ");
    Key("Right");
    EXPECT_EQ(Key("Space"), "right ");
    Key("Down");
    EXPECT_EQ(Key("Return"), "low ") << "the nearest one that can be reached";
    Key("Tab");
    EXPECT_EQ(Key("Return"), "left ") << "round from the last to the first";
    Tap({0, 300});
    EXPECT_FALSE(KeyFocus::Chosen());

    // The button that was there comes back as if new, and Return follows at once, before anyone
    // could have seen it.
    panel->SetActive(false);
    panel->SetActive(true);
    Input::KeyDown("Return");
    Input::KeyUp("Return");
    Frame();
    EXPECT_FALSE(KeyFocus::Chosen()) << "it was meant for what was there before";
}

TEST_F(Keys, GoOnWhereATapAnywhereWouldUnlessItHasOnlyJustAppeared) {
    auto next = Box(panel, {0, -200}, 200, 80, 1, "next");
    Feel(next);
    next->gameObject->Add<NextStep>();
    Run(1);
    // The key of an attack doesn't take the next step of an ordinary screen; Return does, even
    // with nothing chosen.
    EXPECT_EQ(Key("J"), "");
    EXPECT_EQ(Key("Return"), "next ");
    Input::KeyDown("Return");
    Input::KeyUp("Return");
    Frame();
    EXPECT_EQ(std::exchange(log, {}), "next ") << "both within one slow frame";

    for (auto* key : {"Return", "Space"}) {
        next->gameObject->SetActive(false);
        Run(0.5);
        for (int i = 0; i < 10; ++i) {
            // The button appears at the third of ten presses, so the other eight fall on something
            // that wasn't there when the hammering began.
            next->gameObject->SetActive(i > 1);
            Input::KeyDown(key);
            Input::KeyUp(key);
            Run(0.2);
        }
        EXPECT_EQ(std::exchange(log, {}), "") << "it has come while he hammered " << key;
        // Together with the pause after the last press this makes 0.4 seconds of rest, enough for
        // the next press to count.
        Run(0.2);
        EXPECT_EQ(Key(key), "next ");
        for (int i = 0; i < 3; ++i) {
            Input::KeyDown(key);
            Input::KeyUp(key);
            Run(0.2);
            next->gameObject->SetActive(false);  // as when a panel shows its new state
            next->gameObject->SetActive(true);
        }
        EXPECT_EQ(std::exchange(log, {}), "next next next ") << "what he hammers itself goes on";
    }

    auto over = NewPanel("Over", 2);
    // Fills the whole screen, so a press anywhere, and later the attack key too, means going on.
    // The settings button above it must not get in the way of that.
    auto card = Box(over, {}, 1280, 720, 0, "card");
    Feel(card);
    Feel(Box(over, {500, -300}, 80, 80, 1, "settings"));
    for (auto* key : {"J", "Return"}) {
        over->SetActive(false);
        over->SetActive(true);
        Frame();
        EXPECT_EQ(Key(key), "") << "he was still fighting";
    }
    for (auto* key : {"J", "Space", "Return"}) EXPECT_EQ(Key(key), "card ") << key;

    auto news = Box(NewPanel("News", 3), {}, 200, 80, 0, "news");
    Feel(news)->onClick.Add([news](Ref<GameObject>) { news->gameObject->SetActive(false); });
    news->gameObject->Add<NextStep>();
    news->gameObject->Add<GoesOn>();
    for (auto* key : {"Return", "Space", "J"}) {
        news->gameObject->SetActive(true);
        Run(1);
        for (int i = 0; i < 6; ++i) {
            // The memory of the hammering has to survive a moment in which there is no target, or
            // the card would take the next press as a fresh one.
            card->gameObject->SetActive(i != 1);  // nothing can be pressed for a moment
            Input::KeyDown(key);
            Input::KeyUp(key);
            Run(0.2);
        }
        EXPECT_EQ(std::exchange(log, {}), "news ") << key << " is hammered, and doesn't also end what it covered";
        Run(0.2);
        EXPECT_EQ(Key(key), "card ");
    }
}

TEST_F(Keys, HammeredGetPastWhatHasBeenSeenAndTakeEveryGiftButPayForNothing) {
    auto title = NewPanel("Title", 3), reward = NewPanel("Reward", 2);
    // Both cover the screen and close themselves when clicked, so each shows up in the log once
    // for each time it is opened.
    for (auto& [over, name] : {std::pair{title, "title"}, {reward, "reward"}}) {
        Feel(Box(over, {}, 1280, 720, 0, name))->onClick.Add([over](Ref<GameObject>) { over->SetActive(false); });
        over->SetActive(false);
    }
    for (float y : {200.0f, 100.0f}) {
        auto gift = Feel(Box(panel, {0, y}, 80, 80, 0, "gift"));
        gift->gameObject->Add<NextStep>();
        gift->gameObject->Add<Gives>();
        // Taking a gift removes it and opens the reward over everything, so the same run of
        // presses must first close that before it gets to the second gift.
        gift->onClick.Add([gift, reward](Ref<GameObject>) {
            gift->gameObject->SetActive(false);
            reward->SetActive(true);
        });
    }
    // A next step that isn't marked as giving anything. Fifty presses in ten seconds must not set
    // it off.
    Feel(Box(panel, {}, 80, 80, 0, "price"))->gameObject->Add<NextStep>();
    panel->SetActive(false);
    Run(1);
    for (int i = 0; i < 50; ++i) {
        // The title comes up while Return is already being hammered. It gives way only after it
        // has been there for a while, and the panel below it follows.
        if (i == 2) title->SetActive(true);
        panel->SetActive(i > 2);
        Input::KeyDown("Return");
        Input::KeyUp("Return");
        Run(0.2);
    }
    EXPECT_EQ(log, "title gift reward gift reward ");
}

TEST_F(Keys, HammeredInAFightDoNotEndTheScreenThatTellsHowItWent) {
    auto fight = NewPanel("Fight", 2), result = NewPanel("Result", 3);
    // The stick reads the keys, so D counts as running. Attack and skill have keys of their own, J
    // and U, and places at x = 400 and 500 for the taps below.
    Box(fight, {-400, -200}, 200, 200)->gameObject->Add<Joystick>()->keys = true;
    auto attack = TouchArea::Of(Box(fight, {400, -200}, 80, 80)->gameObject);
    attack->key = "J";
    TouchArea::Of(Box(fight, {500, -200}, 80, 80)->gameObject)->key = "U";
    Feel(Box(result, {}, 1280, 720, 0, "result"));
    auto tap = [this](Vector2 at) {
        Tap(at);
        Run(0.3);
        return std::exchange(log, {});
    };
    // Builds one end of a fight: hides the result, rests for a second so that the last case is
    // forgotten, strikes, and shows the result right after the blow.
    auto endsWith = [&](auto strike) {
        result->SetActive(false);
        Run(1);
        strike();
        result->SetActive(true);
    };

    endsWith([&] { Key("J"); });
    // Half a second between presses is no rest here, as blows come at that pace; attack, skill and
    // running all count.
    for (auto* key : {"J", "U", "J", "D", "U", "J"}) EXPECT_EQ(Key(key), "") << key;
    Run(0.5);
    EXPECT_EQ(Key("J"), "result ") << "after a rest he means it";

    endsWith([&] { Key("J"); });
    int strikes = 0;
    // Strikes every 0.2 seconds until the result gives way, which should take about 20 blows. The
    // limit of 50 ends the loop if it doesn't.
    for (; log.empty() && strikes < 50; ++strikes) {
        Input::KeyDown("J");
        Input::KeyUp("J");
        Run(0.2);
    }
    EXPECT_NEAR(strikes * 0.2, 4, 0.5) << "who strikes on has had time to read it";
    log.clear();

    endsWith([&] { Key("J"); });
    // Held down over the next checks. Running keeps the fight going for the keys, so a second
    // without a blow isn't enough for J.
    Input::KeyDown("D");
    Run(1);
    EXPECT_EQ(Key("J"), "") << "he has run on";
    Run(0.5);
    // Hits the very place of the attack button, but since all blows came from keys, a tap there is
    // meant for the result.
    EXPECT_EQ(tap({400, -200}), "result ") << "who strikes by keys means what he clicks";
    Input::KeyUp("D");

    endsWith([&] {
        Input::KeyDown("J");
        Run(0.1);
    });
    Run(1);
    EXPECT_EQ(tap({400, -200}), "result ") << "also while he still holds the key";
    Input::KeyUp("J");

    constexpr int thumb = 2;
    // The finger stays on the stick until it is released below. Shortly after the end it still
    // counts as fighting, two seconds later it doesn't.
    endsWith([&] { Press({-400, -200}, thumb); });
    EXPECT_EQ(tap({400, -200}), "") << "who runs is between two blows";
    Run(2);
    EXPECT_EQ(tap({400, -200}), "result ") << "a thumb that rests on the stick is no blow";
    Release(thumb);

    endsWith([&] {
        tap({400, -200});
        // The controls are invisible for the next taps, yet hitting where they were still counts
        // as striking, so the same two places stay barred once the result is there.
        fight->Get<Panel>()->alpha = 0;  // first its controls vanish
        Run(1);
        tap({500, -200});
        tap({400, -200});
        fight->Get<Panel>()->alpha = 1;
    });
    for (float x : {400.0f, 500.0f, 400.0f, 500.0f}) EXPECT_EQ(tap({x, -200}), "") << x;
    Run(0.5);
    EXPECT_EQ(tap({400, -200}), "result ");

    auto popup = Box(NewPanel("News", 4), {}, 1280, 720, 0, "news");
    Feel(popup)->onClick.Add([popup](Ref<GameObject>) { popup->gameObject->SetActive(false); });
    popup->gameObject->SetActive(false);
    std::string clicked;
    endsWith([&] { tap({400, -200}); });
    // The popup lies over the result from its first moment. The taps get through the popup once,
    // and the time for the result must be counted from when it is uncovered, not from when it was
    // shown.
    popup->gameObject->SetActive(true);
    for (int i = 0; i < 20; ++i) clicked += tap({400, -200});
    EXPECT_EQ(clicked, "news ") << "what it covered hasn't been before him for long";

    for (Vector2 elsewhere : {Vector2{0, 0}, {500, -200}}) {
        endsWith([&] { tap({400, -200}); });
        EXPECT_EQ(tap({400, -200}), "");
        // This pause makes the difference: after it a tap in another place is taken as meant,
        // while without it, as in the skill case below, it passes for a blow between two others.
        Run(0.2);
        EXPECT_EQ(tap(elsewhere), "result ") << "where he has not struck he means it";
        Run(0.3);
        EXPECT_EQ(tap(elsewhere), "result ") << "and what he means is no blow";
    }

    endsWith([&] { tap({400, -200}); });
    for (float x : {500.0f, 400.0f, 500.0f}) EXPECT_EQ(tap({x, -200}), "") << "a skill between two blows: " << x;
    endsWith([&] {
        tap({400, -200});
        // More than a second lies between the blow and the next tap, and it still counts as the
        // same fight.
        Run(0.8);
    });
    EXPECT_EQ(tap({400, -200}), "") << "who strikes seldom hasn't seen it yet either";

    attack->margin = 50;
    // The button reaches up to y = -160, and its margin of 50 carries it to -110, so -125 is
    // beside the picture but still a hit.
    endsWith([&] { tap({400, -125}); });
    for (int i = 0; i < 5; ++i) EXPECT_EQ(tap({400, -125}), "") << "a thumb beside the button strikes, too: " << i;

    endsWith([&] {
        // Return was pressed only once, followed by five blows with J. By the end it is no longer
        // one of the keys being struck, so it works even while D is held.
        Key("Return");
        for (int i = 0; i < 5; ++i) Key("J");
    });
    Input::KeyDown("D");
    Run(0.5);
    EXPECT_EQ(Key("Return"), "result ") << "he has long struck by another key";
    Input::KeyUp("D");

    for (auto* key : {"Return", "Space"}) {
        // Neither key does anything in the fight, but who pressed them there in vain will press
        // them again, so they are held back like blows.
        endsWith([&] { Key(key); });
        for (int i = 0; i < 3; ++i) EXPECT_EQ(Key(key), "") << "in vain in the fight, too: " << key;
        Run(0.5);
        EXPECT_EQ(Key(key), "result ") << key;
    }
}

TEST_F(Keys, GoStraightAheadBeforeTheyGoAslant) {
    auto quests = Feel(Box(panel, {200, 0}, 80, 80, 0, "quests"));
    // Nearer than the heroes, but at y 45 to 125 it shares no height with the quests at -40 to 40.
    // The heroes at -30 to 50 do, so Left goes to them, far as they are.
    Feel(Box(panel, {110, 85}, 80, 80, 0, "purse"));
    Feel(Box(panel, {-300, 10}, 80, 80, 0, "heroes"));
    Run(1);
    KeyFocus::Choose(quests);
    Key("Left");
    EXPECT_EQ(Key("Return"), "heroes ");
    KeyFocus::Choose(quests);
    Key("Up");
    EXPECT_EQ(Key("Return"), "purse ");

    auto list = NewPanel("List", 2);
    list->SetParent(panel, true);
    Feel(Box(list, {280, -100}, 80, 80, 0, "goods"));
    Run(1);
    KeyFocus::Choose(quests);
    Key("Down");
    EXPECT_EQ(Key("Return"), "goods ") << "into a list of the same screen";
    Key("Up");
    EXPECT_EQ(Key("Return"), "quests ") << "and out of it";

    Feel(Box(panel, {200, -320}, 80, 80, 0, "cellar"));
    // Spans x 60 to 220 and so lies partly under the quests at 160 to 240. The goods begin at 240
    // and only touch that column, and the cellar is farther down.
    Feel(Box(panel, {140, -120}, 160, 80, 0, "shelf"));
    Run(1);
    KeyFocus::Choose(quests);
    Key("Down");
    EXPECT_EQ(Key("Return"), "shelf ") << "which reaches below it";
}

TEST_F(Keys, LeadFromWideRowsAndListsThroughTheirWholeWindow) {
    // On the panel behind the window; Up from the close button must not leave the window for it.
    Feel(Box(panel, {540, 250}, 80, 60, 0, "purse"));
    auto window = NewPanel("Window", 2), list = NewPanel("List", 3);
    list->SetParent(window, true);
    Feel(Box(window, {300, 200}, 80, 80, 0, "close"));
    auto skill = Feel(Box(list, {-200, 100}, 400, 60, 0, "skill"));
    Feel(Box(list, {-200, 20}, 400, 60, 0, "talent"));
    Feel(Box(window, {-320, -60}, 120, 60, 0, "wear"));
    Feel(Box(window, {-80, -60}, 120, 60, 0, "sell"));
    Run(1);
    KeyFocus::Choose(skill);
    // Each step starts where the one before has ended, so the order of the table matters. Both
    // small buttons lie below the wide talent row, and Down takes the left one.
    const std::pair<const char*, const char*> steps[] = {{"Down", "talent "}, {"Down", "wear "}, {"Right", "sell "},
                                                         {"Up", "talent "},   {"Up", "skill "},  {"Up", "close "}};
    for (auto& [key, next] : steps) {
        Key(key);
        EXPECT_EQ(Key("Return"), next);
    }
    Key("Up");
    EXPECT_EQ(Key("Return"), "close ") << "and not to what lies behind the window";
}

TEST_F(Keys, MoveAListToItsEndBeforeTheyLeadPastIt) {
    Feel(Box(panel, {150, 200}, 80, 80, 0, "tab"));
    Feel(Box(panel, {0, -200}, 80, 80, 0, "buy"));
    TouchArea::Of(Box(panel, {}, 400, 200)->gameObject);
    auto list = NewPanel("List", 2);
    list->SetParent(panel, true);
    auto shown = list->Get<Panel>();
    shown->clipping = Clipping::Clip;
    // Shows y from -100 to 100, while the rows lie at 50, -50 and so on down to -550. Two fit in
    // at a time, and the keys must scroll to the others.
    shown->region = {-200, -100, 400, 200};
    list->Add<ScrollView>();
    std::vector<Ref<Widget>> rows;
    for (int i = 0; i < 7; ++i) rows.push_back(Box(list, {0, 50 - 100.0f * float(i)}, 400, 90, 0, "row"));
    Run(1);
    // Presses one key twenty times and lists the chosen names without repeats in a row. A "-"
    // stands for nothing chosen, as while a list without buttons in view is moving.
    auto path = [this](const char* key) {
        std::string names;
        for (int i = 0; i < 20; ++i) {
            Key(key);
            auto chosen = KeyFocus::Chosen();
            const std::string name = chosen ? chosen->gameObject->name + " " : "- ";
            if (!names.ends_with(name)) names += name;
        }
        return names;
    };
    Key("Up");
    EXPECT_EQ(path("Down"), "- buy ") << "a text";
    EXPECT_EQ(path("Up"), "- tab ");

    for (auto& [row, name] : {std::pair{1, "first"}, {5, "last"}}) {
        // Rows 1 and 5 are too far apart to be in view together, so the way from one button to the
        // other leads through a stretch with none chosen, the "-" between the names.
        Feel(Box(rows[std::size_t(row)]->gameObject, {150, 0}, 80, 80, 1, name));
    }
    Run(1);
    EXPECT_EQ(path("Down"), "first - last buy ");
    EXPECT_EQ(path("Up"), "last - first tab ");
}

TEST_F(Keys, TakeNoNextStepBehindACard) {
    auto best = Box(panel, {-300, 0}, 80, 80, 0, "best");
    Feel(best);
    best->gameObject->Add<NextStep>();
    auto card = NewPanel("Card", 2);
    Feel(Box(card, {300, 0}, 80, 80, 0, "remove"));
    Run(1);
    // The card doesn't cover the best button, but being above it is enough to bar that next step.
    // The card has none of its own, so the first press merely chooses its button.
    EXPECT_EQ(Key("Return"), "");
    EXPECT_EQ(Key("Return"), "remove ");
    card->SetActive(false);
    Run(1);
    Tap({0, 300});
    EXPECT_EQ(Key("Return"), "best ");
}

TEST_F(Keys, PassOverNoRowOnTheirWay) {
    Feel(Box(panel, {0, 290}, 160, 60, 0, "purse"));
    Feel(Box(panel, {-150, 200}, 290, 60, 0, "tab"));
    Feel(Box(panel, {150, 200}, 290, 60, 0, "other_tab"));
    Feel(Box(panel, {0, -60}, 600, 60, 0, "rank"));
    Feel(Box(panel, {-500, 200}, 94, 94, 0, "helmet"));
    Feel(Box(panel, {-500, 0}, 94, 94, 0, "armour"));
    struct Case {
        Vector2 from;
        const char *key, *next;
    };
    // Each start has a tempting target beyond the right one. From {-40, 60} the purse lies
    // straight above, but the row of tabs comes first; from {-420, -100} the rank is a nearer row
    // but ends at x = -300, while the armour overlaps the start by 14.
    const Case cases[] = {{{-40, 60}, "Up", "tab "},
                          {{250, -160}, "Up", "rank "},
                          {{250, 110}, "Down", "rank "},
                          {{-420, -100}, "Up", "armour "}};
    for (auto& [from, key, next] : cases) {
        auto start = Box(panel, from, 94, 94, 0, "start");
        KeyFocus::Choose(Feel(start));
        Run(1);
        Key(key);
        EXPECT_EQ(Key("Return"), next);
        // Removed, so that it can't be a target in the next case.
        start->gameObject->Destroy();
    }
}

TEST_F(Keys, ReachTheHeadOfAScreenOnlyUpwards) {
    Feel(Box(panel, {-500, 320}, 80, 60, 0, "purse"));
    Feel(Box(panel, {0, 320}, 80, 60, 0, "stamina"));
    Feel(Box(panel, {-100, -50}, 80, 80, 0, "list"));
    auto tab = Feel(Box(panel, {200, 200}, 80, 80, 0, "tab"));
    auto close = Feel(Box(panel, {50, 200}, 80, 80, 0, "close"));
    close->onClick.Add([&](Ref<GameObject>) { close->gameObject->SetActive(false); });
    Run(1);
    KeyFocus::Choose(close);
    EXPECT_EQ(Key("Return"), "close ");
    Run(1);
    // From the closed button at {50, 200} the stamina is 130 away and the tab 150; nearness alone
    // would choose the wrong one.
    EXPECT_EQ(Key("Return"), "tab ") << "it is farther than the stamina, whose button would open the shop";
    Key("Left");
    EXPECT_EQ(Key("Return"), "list ");
    KeyFocus::Choose(tab);
    Key("Up");
    EXPECT_EQ(Key("Return"), "stamina ");
    KeyFocus::Choose(Feel(Box(panel, {-500, -300}, 80, 80, 0, "bag")));
    // The bag and the purse share a column, but the way up must first go through everything below
    // the head of the screen.
    for (auto* next : {"list ", "tab ", "stamina "}) {
        Key("Up");
        EXPECT_EQ(Key("Return"), next) << "though the purse lies straight above the bag";
    }
}

TEST_F(Keys, BeginBelowTheHeadOfATallScreenToo) {
    Screen::Resize(960, 1200);
    camera->leastWidth = 480;
    Feel(Box(panel, {0, 550}, 80, 60, 0, "purse"));
    Feel(Box(panel, {0, 470}, 80, 60, 0, "tab"));
    Feel(Box(panel, {0, 0}, 80, 80, 0, "goods"));
    Run(1);
    // The first press only shows where the keys begin, and that is the second row from the top,
    // not the head.
    Key("Down");
    EXPECT_EQ(Key("Return"), "tab ");
}

TEST_F(Keys, FollowIntoWhatOpensAndBackToWhereTheyWere) {
    for (auto [name, x] : {std::pair{"bag", -200.0f}, {"skills", 200.0f}}) Feel(Box(panel, {x, 0}, 80, 80, 0, name));
    auto dialog = NewPanel("Over", 2);
    TouchArea::Of(Box(dialog, {}, 1280, 720)->gameObject);
    auto yes = Box(dialog, {100, 0}, 80, 80, 1, "yes");
    Feel(Box(dialog, {-100, 0}, 80, 80, 1, "no"));
    Feel(yes);
    dialog->SetActive(false);
    Run(1);
    // The first press shows the frame on the bag, the second moves it to the skills, the place to
    // come back to later.
    Key("Right");
    Key("Right");

    dialog->SetActive(true);
    Run(1);
    // "yes" was made first, so the order of making doesn't decide where the frame begins.
    EXPECT_EQ(Key("Return"), "no ") << "a question without a next step begins at its careful answer";
    dialog->SetActive(false);
    Run(1);
    yes->gameObject->Add<NextStep>();
    dialog->SetActive(true);
    Run(1);
    EXPECT_EQ(Key("Return"), "yes ");
    dialog->SetActive(false);
    Run(1);
    EXPECT_EQ(Key("Return"), "skills ");

    // Now the chosen button itself goes. The frame may move on, but a press right after that must
    // not set off the neighbour.
    KeyFocus::Chosen()->gameObject->SetActive(false);
    Frame();
    EXPECT_EQ(Key("Return"), "") << "a hammered key was meant for what has gone";
    Run(1);
    EXPECT_EQ(Key("Return"), "bag ") << "its neighbour";

    auto talk = NewPanel("Talk", 3);
    auto words = Box(talk, {}, 1280, 720, 0, "words");
    Feel(words);
    words->gameObject->Add<GoesOn>();
    // Stands up and to the right of the words. Even pressing Up must not lead to it.
    Feel(Box(talk, {500, 300}, 80, 80, 1, "skip"));
    Run(1);
    for (auto* step : {"Left", "Up"}) {
        Key(step);
        EXPECT_EQ(Key("Return"), "words ") << "only who means to skips a talk";
    }
    talk->SetActive(false);

    Tap({0, 300});
    // Its next step would be chosen if the keys were leading, but the tap has put them away.
    dialog->SetActive(true);
    Run(1);
    EXPECT_FALSE(KeyFocus::Chosen()) << "who taps needs no frame";
}

TEST_F(Keys, OfABattleDoNotWanderToItsPause) {
    Feel(Box(panel, {500, 300}, 80, 80, 0, "pause"));
    auto stick = Box(panel, {-400, -200}, 200, 200)->gameObject->Add<Joystick>();
    stick->keys = true;
    Run(1);
    // In a battle these keys belong to the fighter, so even repeated presses choose nothing; Tab
    // is the deliberate way to the pause button.
    for (auto* key : {"Return", "Return", "Right", "Space"}) EXPECT_EQ(Key(key), "") << key;
    Key("Tab");
    EXPECT_EQ(Key("Return"), "pause ");

    auto input = Box(panel, {0, 200}, 200, 40)->gameObject->Add<TextInput>();
    input->Select(true);
    Touches::Click({});
    EXPECT_FALSE(TextInput::Selected()) << "a tap beside it gives the stick its keys back";
}

TEST_F(Keys, LeadThroughAForm) {
    auto field = [&](float y) {
        auto input = Box(panel, {0, y}, 200, 40)->gameObject->Add<TextInput>();
        input->label = Box<Label>(input->gameObject, {}, 200, 40);
        return input;
    };
    auto name = field(100), password = field(0);
    name->gameObject->Add<ExactText>();
    password->gameObject->Add<SecretText>();
    password->onSubmit.Add([this](const std::string& text) { log += text; });
    auto signIn = Box(panel, {0, -100}, 200, 40, 0, "sign-in");
    Feel(signIn);
    signIn->gameObject->Add<NextStep>();
    Run(1);
    auto type = [&](const char* text) {
        Input::Type(text);
        Frame();
    };

    name->SetText("Wayfarer7");
    // Marks the suggested name. The mark must survive the tap beside the field, so that the first
    // text typed replaces it and the second is added.
    name->Select(true);
    Touches::Click({});
    // An e and a separate accent, which have to stay as they were typed.
    type("Le\u0301");
    type("a");
    EXPECT_EQ(name->text, "Le\u0301a") << "a suggestion gives way to what is typed, also after a tap beside it";
    Key("Return");
    // Contains a joiner that can't be seen. Dropping it would change the password without a sign.
    type("k\u200dey");
    EXPECT_EQ(password->text, "k\u200dey") << "what nobody sees is part of a secret";
    EXPECT_EQ(password->label->text.find("k"), std::string::npos);
    EXPECT_NE(password->label->text.find("•••"), std::string::npos);
    // The first Return submits the password. The other four must neither submit it again nor press
    // the sign-in button, though that is the next step.
    for (int i = 0; i < 5; ++i) {
        Input::KeyDown("Return");
        Input::Type("\n");
        Input::KeyUp("Return");
        Run(0.2);
    }
    EXPECT_EQ(std::exchange(log, {}), "k\u200dey") << "and it doesn't press the button too";

    // Presses keys in order and lets them go in reverse, without a frame in between, so a chord
    // and what is typed around it can fall into one frame.
    auto press = [](std::vector<const char*> chord) {
        for (auto* key : chord) Input::KeyDown(key);
        for (auto* key : chord | std::views::reverse) Input::KeyUp(key);
    };
    name->Select(true);
    password->SetText("");
    Input::Type("An");
    press({"Tab"});
    Input::Type("se");
    // Going back marks the whole field, so the second "An" replaces the first. Two steps left then
    // lead to its start, and H makes "HAn". This holds only if keys and text are handled in the
    // order they came.
    press({"Left Shift", "Tab"});
    Input::Type("An");
    press({"Left"});
    press({"Left"});
    Input::Type("H");
    Run(0.5);
    EXPECT_EQ(name->text + "/" + password->text, "HAn/se") << "also when one slow frame brings it all";
    press({"Left Ctrl", "A"});
    Input::Type("Ida");
    press({"Tab"});
    // The second Tab leaves the password for the button, so the x has no field to go to and both
    // texts stay.
    press({"Tab"});
    Input::Type("x");
    Run(0.5);
    EXPECT_EQ(name->text + "/" + password->text, "Ida/se");

    name->Select(true);
    Input::KeyDown("Left Ctrl");
    press({"A"});
    // The pasted text arrives while Ctrl is held, and the V that belongs to it must not add a
    // letter.
    Input::Type("pasted");
    press({"V"});
    Input::KeyUp("Left Ctrl");
    // From "pasted", Home, Right and Delete take out the a, which leaves "psted". End and Left
    // stand before the d, where the dash goes in.
    for (auto* key : {"Home", "Right", "Delete", "End", "Left"}) press({key});
    Input::Type("-");
    Run(0.5);
    EXPECT_EQ(name->text, "pste-d") << "what is pasted takes the place of what was marked";
    press({"Tab"});
    press({"Tab"});
    Run(0.5);
    EXPECT_FALSE(TextInput::Selected());
    EXPECT_EQ(Key("Return"), "sign-in ");
}

TEST_F(Keys, ArentTakenByAnInputBelowAnotherWindow) {
    auto input = Box(panel, {}, 200, 40)->gameObject->Add<TextInput>();
    input->label = Box<Label>(input->gameObject, {}, 200, 40);
    input->onSubmit.Add([this](const std::string& text) { log += text; });
    input->Select(true);
    Run(1);
    auto type = [this](const char* text) {
        Input::Type(text);
        Run(0.1);
    };
    type("co");
    auto error = NewPanel("Error", 2);
    auto close = Box(error, {}, 300, 300, 0, "close");
    Feel(close);
    close->gameObject->Add<NextStep>();
    Run(1);
    // Typed while the window covers the field, so it is lost; after the window closes, typing goes
    // on behind "co".
    type("unseen");
    error->SetActive(false);
    Run(0.1);
    type("de");
    EXPECT_EQ(input->text, "code");
    Key("Left");
    error->SetActive(true);
    Run(0.1);
    // Set by hand as a marker: if the input rewrote its label in each frame, the word would be
    // gone after the next run.
    input->label->text = "untouched";
    Run(0.1);
    EXPECT_EQ(input->label->text, "untouched") << "it isn't laid out anew in each frame";
    Run(1);
    // The log would hold "code" if the covered input had taken Return and submitted.
    EXPECT_EQ(Key("Return"), "close ");
}
