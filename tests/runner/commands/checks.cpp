// What must be seen.
#include "engine/scene/context.h"
#include "engine/scene/scenes.h"
#include "game/app/signals.h"
#include "game/live/quests/quest_notices.h"
#include "game/ui_services/common_popups.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/runner/screen_faults.h"
#include <fmt/format.h>

namespace runner {
namespace {

void PrintTree(const Ref<GameObject>& object, int depth) {
    // An inactive object hides all that is below it, so its children aren't visited, even those
    // that are active themselves.
    if (!object->Active()) return;
    auto label = object->Get<Label>();
    // The empty text is padded to twice the depth: an object at depth 2 is indented by four
    // spaces.
    fmt::print("{:{}}{}{}\n", "", depth * 2, object->name, label ? "  \"" + label->text + "\"" : "");
    for (auto& child : object->Children()) PrintTree(child, depth + 1);
}

const ScriptCommand until("until OBJECT [SECONDS]", "waits for it, 10 seconds at most",
                          [](const Words& words) { WaitFor(words[0], words.Number(1, 10)); });

const ScriptCommand gone("gone OBJECT", "it is not there", [](const Words& words) {
    // Look is used because absence is the wanted result here. It is asked once, without waiting,
    // so something that is still closing counts as there.
    if (Look(words[0])) Fail("it is still there");
});

const ScriptCommand faded("faded OBJECT", "it is there, but nobody sees it", [](const Words& words) {
    const auto widget = Find(words[0])->GetBelow<Widget>();
    // Either factor can hide the widget: the alpha that FinalAlpha reports, or that of its own
    // colour. If one of them is 0, so is the product, and the check passes.
    if (widget->FinalAlpha() * widget->color.a > 0) Fail("it is still seen");
});

const ScriptCommand text("text OBJECT EXPECTED",
                         "its first label shows this, its lines joined by spaces; passed over with --language",
                         [](const Words& words) {
                             // Expected texts are written in one language, so under another one
                             // the comparison would fail for no reason.
                             if (!options.language.empty()) return;
                             auto label = Find(words[0])->GetBelow<Label>();
                             if (!label) Fail("it has no label");
                             std::string shown = label->text;
                             // A label that breaks "Play now" into two lines still matches the
                             // words "Play now". A copy is changed, so the label keeps its breaks.
                             std::ranges::replace(shown, '\n', ' ');
                             if (shown != words[1]) Fail("it shows \"" + shown + "\"");
                         });

const ScriptCommand apart("apart OBJECT OTHER", "neither lies on the other", [](const Words& words) {
    const Rect a = Widget::BoundsOf(Find(words[0]));
    const Rect b = Widget::BoundsOf(Find(words[1]));
    // Edges that merely touch don't overlap: if one ends at 10 and the other begins at 10, they
    // are apart. It is enough to be apart in one direction.
    const bool isBeside = a.Right() <= b.x || b.Right() <= a.x;
    const bool isAboveOrBelow = a.Top() <= b.y || b.Top() <= a.y;
    if (!isBeside && !isAboveOrBelow) Fail("they overlap");
});

const ScriptCommand above("above_floor OBJECT PIXELS", "so far above the picture's lower edge, at least",
                          [](const Words& words) {
                              auto object = Find(words[0]);
                              // The object's position is measured, not its lower edge, so a part
                              // of it may reach below the height given.
                              const float height = Camera::For(object->layer)->WorldToScreen(object->Position()).y;
                              if (height < words.Number(1)) Fail(fmt::format("it lies at {}", height));
                          });

const ScriptCommand ended("ended", "the game has ended by itself", [](const Words&) {
    // The end may take a few frames to arrive, so it gets up to one second.
    if (!WaitUntil(HasEnded, 1)) Fail("the game still runs");
});

const ScriptCommand expect("expect TEXT", "announces an error line that holds this text",
                           [](const Words& words) { ExpectError(words[0]); });

const ScriptCommand bindings("bindings", "every bound command finds what it needs", [](const Words&) {
    for (auto& lacking : Context::Root()->commandBinder->Check()) Fail(lacking);
});

// All faults go into one message, so a single run shows the whole list. An empty list passes.
void FailOn(const std::vector<std::string>& faults) {
    if (!faults.empty()) Fail(fmt::format("{}", fmt::join(faults, "\n    ")));
}

// Of several equally long goals the first is kept. Without any goals, the notice comes back as it
// was constructed.
live::QuestUnlockNotifyParameter LongestGoal() {
    live::QuestUnlockNotifyParameter longest;
    for (auto& goal : config::GetConfig<config::JsonAchievementConfig>()->GetListAllAchievementItems()) {
        live::QuestUnlockNotifyParameter notice(*goal);
        if (notice.text.size() > longest.text.size()) longest = notice;
    }
    return longest;
}

// A reached goal and a refusal at once, both as long as can be.
void TryNotices(const std::string& picture) {
    constexpr double untilTheyStand = 0.4;
    // Nothing is tried unless the option names a text. It is also left out when the game shows one
    // of these notices itself, which would otherwise be mixed up with the ones made here and
    // hidden with them.
    if (options.notice.empty() || Look("TooltipPopup") || Look("AchievementUnlockNotifyPopup")) return;
    app::SignalManager::Get<live::ShowAchievementUnlockNotifyPopupSignal>()->Dispatch(LongestGoal(), {});
    ui_services::ShowTooltip(app::LocalizationText::GetString(options.notice));
    // Both need time to reach their places; a picture taken at once would catch them on their way.
    Pass(untilTheyStand);
    SavePicture(picture + "_notice");
    // The faults are collected while the notices still stand, but reported only after they are
    // hidden, so that a failure doesn't leave them on the screen for the following commands.
    const auto faults = NoticeFaults();
    for (auto* notice : {"TooltipPopup", "AchievementUnlockNotifyPopup"}) Find(notice)->SetActive(false);
    Frame();
    FailOn(faults);
}

const ScriptCommand shot("shot NAME", "saves a picture and checks its texts and buttons", [](const Words& words) {
    // The frame brings the last command's changes onto the screen. The picture is saved before the
    // checks, so that a failing screen can still be looked at. The notices come last, as they
    // would cover what is checked before.
    Frame();
    SavePicture(words[0]);
    FailOn(ScreenFaults());
    TryNotices(words[0]);
});

const ScriptCommand film("film NAME SECONDS", "a picture every so many seconds, until cut",
                         [](const Words& words) { StartFilm(words[0], words.Number(1)); });

const ScriptCommand cut("cut", "ends the film", [](const Words&) { StopFilm(); });

const ScriptCommand tree("tree", "prints the active objects", [](const Words&) {
    for (auto& root : Scenes::Roots()) PrintTree(root, 0);
});

}
}
