// Plays the real game off-screen by a script, with a clock of its own, so that every run is the same.
//     playtest SCRIPT --out DIR [--data DIR]
#include "engine/scene/context.h"
#include "engine/io/device.h"
#include "engine/io/files.h"
#include "engine/core/log.h"
#include "engine/scene/loop.h"
#include "engine/io/preferences.h"
#include "engine/ui/touch.h"
#include "engine/io/web.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/waiting_response.h"
#include "tests/battlefield.h"
#include "tests/sheets.h"
#include <charconv>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>
#include <unistd.h>

using namespace engine;

namespace {

constexpr double frame = 1.0 / 60;
constexpr std::int64_t firstMoment = 639040536000000000;  // 15 January 2026, 19:00
constexpr float patience = 2;                             // seconds that something may take to become touchable

struct Failure {
    std::string reason;
};

std::string out;
int exceptions = 0;

// A film is a row of pictures, taken while the script goes on.
struct {
    std::string name;
    double interval = 0, due = 0;
    int count = 0;
} film;

void Frame() {
    Time::Advance(frame);
    Loop::Frame();
    if (film.name.empty() || (film.due -= frame) > frame / 2) return;
    film.due += film.interval;
    Screen::Save(fmt::format("{}/{}-{:02}.png", out, film.name, ++film.count));
}
void Wait(double seconds) {
    for (int i = int(seconds / frame + 0.5); i > 0 && !Loop::Quitting(); --i) Frame();
}

// An active object by its name, or "a/b" below any "a".
Ref<GameObject> Look(const std::string& name) {
    if (auto object = Scenes::Find(name)) return object;
    auto slash = name.find('/');
    auto above = slash == name.npos ? Ref<GameObject>() : Scenes::Find(name.substr(0, slash));
    auto object = above ? above->Find(name.substr(slash + 1)) : above;
    return object && object->Active() ? object : Ref<GameObject>();
}

Ref<GameObject> Find(const std::string& name) {
    auto object = Look(name);
    if (!object) throw Failure{"there is no active object \"" + name + "\""};
    return object;
}

void WaitFor(const std::string& name, double seconds) {
    for (double waited = 0; !Look(name); waited += frame) {
        if (waited > seconds)
            throw Failure{"\"" + name + "\" has not come within " + std::to_string(int(seconds)) + " s"};
        Frame();
    }
}

// Where a finger hits the object, once it stands still and nothing covers it any more.
Vector2 Touchable(const std::string& name) {
    WaitFor(name, patience);
    std::string cover;
    Vector2 last;
    int still = 0;
    for (double waited = 0; waited < patience; waited += frame) {
        auto object = Find(name);
        auto area = object->GetBelow<TouchArea>();
        auto camera = Camera::For(object->layer);
        if (!area) throw Failure{"\"" + name + "\" cannot be touched"};
        if (camera) {
            auto widget = area->Get<Widget>();
            Vector3 center =
                area->gameObject->World().Point(widget ? Vector3(widget->Area().Center()) : Vector3(area->center));
            Vector3 at = camera->WorldToViewport(center);
            Vector2 pixel{at.x * float(Screen::Width()), at.y * float(Screen::Height())};
            auto top = Touches::At(pixel);
            still = pixel == std::exchange(last, pixel) ? still + 1 : 0;
            if (still > 5 && top && top->gameObject->Inside(object)) return pixel;
            cover = top ? top->gameObject->name : "nothing that feels touches";
        }
        Frame();
    }
    throw Failure{"under a finger on \"" + name + "\" lies " + cover};
}

std::string TextOf(const Ref<GameObject>& object) {
    auto label = object->GetBelow<Label>();
    return label ? label->text : "";
}

void PrintTree(const Ref<GameObject>& object, int depth) {
    if (!object->Active()) return;
    auto label = object->Get<Label>();
    std::printf("%*s%s%s%s%s\n", depth * 2, "", object->name.c_str(), label ? "  \"" : "",
                label ? label->text.c_str() : "", label ? "\"" : "");
    for (auto& child : object->Children()) PrintTree(child, depth + 1);
}

// Words are divided by blanks; one with blanks stands in quotes.
std::vector<std::string> Words(const std::string& line) {
    std::vector<std::string> words;
    std::istringstream in(line);
    for (std::string word; in >> std::quoted(word);) words.push_back(word);
    return words;
}

bool IsNumber(const std::string& word) {
    double n;
    auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), n);
    return error == std::errc() && end == word.data() + word.size();
}

// Shows one of the game's common notices: question, heading, error, tooltip with the key of a text, or waiting.
void Notice(const std::string& kind, const std::string& key) {
    using namespace ui_services;
    auto text = key.empty() ? key : LocalizationText::GetString(key), no = LocalizationText::GetString("BTN_NO"),
         yes = LocalizationText::GetString("BTN_YES");
    auto& signals = *Context::Root()->injectionBinder;
    if (kind == "question") signals.Get<ShowConfirmPopupSignal>()->Dispatch({text, no, yes, {}, {}, true});
    else if (kind == "heading")
        signals.Get<ShowConfirmWithTitlePopupSignal>()->Dispatch(
            {LocalizationText::GetString("SETTING_TITLE"), text, no, yes});
    else if (kind == "error")
        signals.Get<ShowErrorPopupSignal>()->Dispatch({text, LocalizationText::GetString("BTN_CLOSE")});
    else if (kind == "tooltip") ShowTooltip(text);
    else if (kind == "waiting") signals.Get<ShowWaitingResponsePopupSignal>()->Dispatch(true, 0);
    else throw Failure{"there is no such notice"};
}

enum class Next { Line, Restart, Quit };

Next Run(const std::vector<std::string>& words) {
    auto word = [&](std::size_t i) -> const std::string& {
        if (i >= words.size()) throw Failure{"the command lacks a word"};
        return words[i];
    };
    auto& command = word(0);
    if (command == "wait") Wait(std::stod(word(1)));
    else if (command == "until") WaitFor(word(1), words.size() > 2 && IsNumber(words[2]) ? std::stod(words[2]) : 10);
    else if (command == "tap") {
        auto at = Touchable(word(1));
        Input::Press(0, at);
        Frame();
        Frame();
        Input::Release(0);
        Frame();
    } else if (command == "press") Input::Press(0, Touchable(word(1))), Frame();
    else if (command == "release") Input::Release(0), Frame();
    else if (command == "key") {
        Input::KeyDown(word(1));
        Frame();
        Input::KeyUp(word(1));
        Frame();
    } else if (command == "screen") {
        Screen::Resize(std::stoi(word(1)), std::stoi(word(2)));
        Frame();
    } else if (command == "shot") {
        Frame();
        Screen::Save(out + "/" + word(1) + ".png");
    } else if (command == "film") film = {word(1), std::stod(word(2)), 0, 0};  // every so many seconds, until "cut"
    else if (command == "cut") film.name.clear();
    else if (command == "tree")
        for (auto& root : std::vector(Scenes::Roots())) PrintTree(root, 0);
    else if (command == "text") {
        if (auto text = TextOf(Find(word(1))); text != word(2))
            throw Failure{"\"" + words[1] + "\" shows \"" + text + "\""};
    } else if (command == "gone") {
        if (Look(word(1))) throw Failure{"\"" + words[1] + "\" is still there"};
    } else if (command == "scene") {
        Scenes::Load(word(1));
        Frame();
    } else if (command == "notice") Notice(word(1), words.size() > 2 ? words[2] : "");
    else if (command == "bindings") {
        for (auto& lacking : Context::Root()->commandBinder->Check()) throw Failure{lacking};
    }  // every command finds what it needs
    else if (command == "restart")
        return Next::Restart;
    else if (command == "quit") return Next::Quit;
    else if (!DrawSheets(words, out) && !RunOnBattlefield(words)) throw Failure{"there is no such command"};
    return Next::Line;
}

}

int main(int argc, char** argv) {
    std::string script, data;
    int from = 0;
    for (int i = 1; i < argc; ++i) {
        std::string word = argv[i];
        if (word == "--out" && i + 1 < argc) out = argv[++i];
        else if (word == "--data" && i + 1 < argc) data = argv[++i];
        else if (word == "--from" && i + 1 < argc) from = std::atoi(argv[++i]);
        else script = word;
    }
    if (script.empty() || out.empty()) {
        std::fprintf(stderr, "playtest SCRIPT --out DIR [--data DIR]\n");
        return 2;
    }
    std::filesystem::create_directories(out);
    if (data.empty()) {
        data = out + "/data";
        std::filesystem::remove_all(data);
    }
    std::ifstream in(script);
    if (!in) {
        std::fprintf(stderr, "%s cannot be read\n", script.c_str());
        return 2;
    }

    Time::Drive(firstMoment);
    files::SetPersistent(data);
    Preferences::Reload();
    device::Simulate("0123456789abcdef0123456789abcdef");
    WebRequest::SetOffline(true);
    LogStream::Lines().Add([](const LogLine& line) { exceptions += line.level == LogLevel::Exception; });
    Screen::Open(1280, 720, true, "Lantern Road");
    Screen::drawFrames = false;
    Scenes::Load(0);
    Frame();

    auto next = Next::Quit;
    int number = 0, failed = 0;
    for (std::string line; std::getline(in, line);) {
        if (++number <= from || line.empty() || line[0] == '#') continue;
        try {
            next = Run(Words(line));
        } catch (const Failure& failure) {
            std::printf("%s:%d: %s: %s\n", script.c_str(), number, line.c_str(), failure.reason.c_str());
            failed = 1;
            next = Next::Quit;
        } catch (const std::exception& error) {
            std::printf("%s:%d: %s: %s\n", script.c_str(), number, line.c_str(), error.what());
            failed = 1;
            next = Next::Quit;
        }
        if (next != Next::Line) break;
    }
    if (failed) Screen::Save(out + "/failed.png");
    if (exceptions) {
        std::printf("%s: %d errors escaped into the log\n", script.c_str(), exceptions);
        failed = 1;
    }
    Input::onQuit();
    Preferences::Flush();
    Loop::End();
    std::fflush(stdout);
    if (failed || next != Next::Restart) return failed;
    auto line = std::to_string(number);
    execl("/proc/self/exe", argv[0], script.c_str(), "--out", out.c_str(), "--data", data.c_str(), "--from",
          line.c_str(), nullptr);
    return 2;
}
