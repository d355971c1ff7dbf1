/*
 * Loads each resource the game ships and gathers what is wrong with it into one list of texts.
 * Faults come from three sides: errors logged while loading, a walk through the objects of each
 * prefab, and the reading of each settings file into the record it is named after. The list of
 * paths is taken before the first test runs, and the faults are reported together at the end, so
 * one run shows them all.
 */
#include "engine/scene/assets.h"
#include "engine/core/log.h"
#include "engine/core/record_walk.h"
#include "engine/render/screen.h"
#include "engine/ui/widgets.h"
#include "game/app/localization.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/sound_manager.h"
#include <gtest/gtest.h>
#include <regex>
#include <set>

using namespace engine;

namespace {

// Listed before any test has put resources of its own among them.
struct Shipped : testing::Environment {
    static inline std::vector<std::string> paths;
    void SetUp() override { paths = Assets::Folder(""); }
};
// Runs while globals are initialized, ahead of the test run, which GoogleTest needs to call SetUp
// in time. GoogleTest then owns the object, so nothing here may delete it.
const auto* shipped = testing::AddGlobalTestEnvironment(new Shipped);

// Whatever closes or leaves sounds like the back key.
void CheckWaysBack(const Ref<GameObject>& object, const std::string& place, std::vector<std::string>& faults) {
    // The whole name must match: btnClose and btn_no do, btn_normal doesn't.
    static const std::regex wayBack("(btn|button)_?([cC]lose|back|cancel|exit|no|lobby)|closeBtn");
    static const std::set<std::string> misnamed = {"SwapSkillPopup.btn_cancel"};  // it tries the skills
    for (auto& component : object->All<Component>()) {
        const Type* type = Type::Of(*component);
        EachPart(type, type->fromObject(component.Raw()), [&](const Type* slot, void* part, std::string_view name) {
            // The part is an untyped pointer, so this test of its type must come before the cast
            // below.
            if (slot != TypeOf<Ref<GameObject>>()) return;
            const auto button = *static_cast<Ref<GameObject>*>(part);
            const auto sound = button ? button->Get<ui_services::ClickSound>() : nullptr;
            if (!sound || sound->sfx != ui_services::UISfx::BTN_TOUCH) return;
            const std::string field = fmt::format("{}.{}", type->name, name);
            if (std::regex_match(std::string(name), wayBack) && !misnamed.contains(field))
                faults.push_back(place + ": " + field + " leads back, but doesn't sound like it");
        });
    }
}

// For popups alone; other objects pass at once. A field whose name begins with "btn" must point to
// an object, since an empty one means that the prefab names no place for it.
void CheckPopup(const Ref<GameObject>& object, const std::string& place, std::vector<std::string>& faults) {
    const auto popup = object->Get<ui_services::BasePopup>();
    if (!popup) return;
    if (object->ActiveSelf()) faults.push_back(place + ": a popup must be stored with \"active\": false");
    const Type* type = Type::Of(*popup);
    EachPart(type, type->fromObject(popup.Raw()), [&](const Type* slot, void* part, std::string_view name) {
        if (slot == TypeOf<Ref<GameObject>>() && name.starts_with("btn") && !*static_cast<Ref<GameObject>*>(part))
            faults.push_back(fmt::format("{}: its {} names no place for {}", place, type->name, name));
    });
}

// Checks one object and then its children, adding each child's name to the place, so that a fault
// shows the path down to where it is. A sprite without name or atlas and a label without key are
// passed over, as there is nothing to look up.
void Check(const Ref<GameObject>& object, const std::string& place, std::vector<std::string>& faults) {
    for (auto& sprite : object->All<Sprite>())
        if (!sprite->sprite.empty() && sprite->atlas && !sprite->Found())
            faults.push_back(place + ": there is no sprite " + sprite->sprite + " in " + sprite->atlas->path);
    for (auto& label : object->All<app::LocalizedLabel>())
        if (!label->key.empty() && !app::Localization::HasTerm(label->key))
            faults.push_back(place + ": there is no text " + label->key);
    // Finds ways back by their text, where CheckWaysBack finds them by the name of a field.
    if (auto click = object->Get<ui_services::ClickSound>(); click && click->sfx == ui_services::UISfx::BTN_TOUCH)
        for (auto& label : object->AllBelow<app::LocalizedLabel>(true))
            if (label->key == "BTN_CANCEL") faults.push_back(place + ": it leads back, but doesn't sound like it");
    CheckWaysBack(object, place, faults);
    CheckPopup(object, place, faults);
    for (auto& child : object->Children()) Check(child, place + "/" + child->name, faults);
}

}

// Everything the game ships can be loaded, and names only what exists.
TEST(Resources, AreWhole) {
    Screen::Open(64, 64, true, "");
    std::vector<std::string> faults;
    auto listener = Make<TextAsset>();
    // Takes part in the log while the loop loads, since a resource with a fault may still load and
    // tell of it in the log alone. It holds the local list by reference, so it must be removed
    // before this test ends.
    Callback<LogLine> listen(listener.Raw(), [&](const LogLine& line) {
        if (line.level >= LogLevel::Error) faults.push_back(line.message);
    });
    LogStream::Lines().Add(listen);
    Assets::Forget();  // a resource tells of its faults only as it is loaded
    for (auto& path : Shipped::paths) {
        auto asset = Assets::Load(path);
        if (auto object = Cast<GameObject>(asset)) Check(object, path, faults);
        if (!path.starts_with("Settings/")) continue;
        // "Settings/" has 9 letters, so the rest of the path is the name of the record's type.
        auto* type = Type::ByName(path.substr(9));
        if (!type) {
            faults.push_back(path + ": no record bears this name");
            continue;
        }
        // Listens to the reader: whatever it reports as unknown in the file becomes a fault.
        struct Author : json::Authoring {
            std::vector<std::string>& faults;
            explicit Author(std::vector<std::string>& faults) : faults(faults) {}
            bool Name(const Type*, void*, const std::string&) override { return false; }
            void Unknown(const std::string& where) override { faults.push_back(where); }
        } author(faults);
        // What lies under Settings/ must load as a TextAsset, as its text is read here without
        // asking.
        auto text = Cast<TextAsset>(asset)->text;
        json::Reader reader(text, path);
        reader.author = &author;
        // A record for this check alone. It is filled from the file and then let go.
        auto record = type->make();
        Guard([&] { reader.Value(type, type->fromObject(record.Raw())); });
    }
    LogStream::Lines().Remove(listen);
    Screen::Close();
    for (auto& fault : faults) ADD_FAILURE() << fault;
}
