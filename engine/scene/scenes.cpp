#include "engine/scene/assets.h"
#include "engine/scene/loop.h"
#include "engine/scene/scenes.h"
#include <sstream>

namespace engine {

static std::vector<Ref<GameObject>> roots;
static std::unique_ptr<Region> region;
static std::string active, due;
static Ref<SceneLoad> background;

// The scenes in order of their index, a name in each line.
static const std::vector<std::string>& Order() {
    static const std::vector<std::string> names = [] {
        std::vector<std::string> all;
        if (auto list = Assets::Load<TextAsset>("Scenes/Order")) {
            std::istringstream lines(list->text);
            for (std::string line; std::getline(lines, line);)
                if (!line.empty()) all.push_back(line);
        }
        return all;
    }();
    return names;
}

const std::vector<Ref<GameObject>>& Scenes::Roots() { return roots; }
const std::string& Scenes::Active() { return active; }
bool Scenes::Changing() { return !due.empty(); }
int Scenes::ActiveIndex() {
    auto found = std::find(Order().begin(), Order().end(), active);
    return found == Order().end() ? -1 : int(found - Order().begin());
}

void Scenes::Load(std::string_view name) {
    if (!Assets::Load<GameObject>("Scenes/" + std::string(name)))
        Raise(ErrorKind::NullArgument, "no scene \"" + std::string(name) + "\"");
    due = name;
}
void Scenes::Load(int index) {
    if (index < 0 || index >= int(Order().size()))
        Raise(ErrorKind::Index, "no scene has the index " + std::to_string(index));
    Load(Order()[std::size_t(index)]);
}

static Routine Prepare(Ref<SceneLoad> load, std::string name) {
    co_yield NextFrame{};
    load->progress = 0.4f;
    auto scene = Assets::Load<GameObject>("Scenes/" + name);
    co_yield NextFrame{};
    load->progress = 0.9f;
    co_yield Until([&] { return load->allowActivation; });
    background = load;
    Scenes::Load(name);
}
Ref<SceneLoad> Scenes::LoadInBackground(std::string_view name) {
    auto load = Make<SceneLoad>();
    if (!Assets::Exists("Scenes/" + std::string(name)))
        Raise(ErrorKind::NullArgument, "no scene \"" + std::string(name) + "\"");
    tasks.Start(Prepare(load, std::string(name)));
    return load;
}

void Scenes::Close() {
    if (!region) return;
    onClosing.CallEach();
    auto old = roots;
    std::erase_if(old, [](auto& o) { return o->persistent; });
    for (auto& o : old)
        if (o && !o->persistent) o->Deactivate();
    for (auto& o : old)
        if (o && !o->persistent) o->TellDestroyed();
    for (int i = 0; i < 10; ++i)  // what those callbacks made goes too
        for (auto& o : std::vector(roots))
            if (o && !o->persistent && o->active) o->Destroy();
    std::erase_if(roots, [](auto& o) { return !o->persistent; });
    old.clear();
    Region::Current() = nullptr;
    region.reset();
    active.clear();
}

void Scenes::Switch() {
    if (due.empty()) return;
    std::string name = std::exchange(due, {});
    Close();
    region = std::make_unique<Region>();
    Region::Current() = region.get();
    active = name;
    auto kept = std::exchange(roots, {});
    Guard([&] {
        auto content = CopyInactive(Assets::Load<GameObject>("Scenes/" + name));
        roots.clear();
        for (auto& child : content->children) {
            child->parent = nullptr;
            child->placeKnown = true;
            child->Moved();
            roots.push_back(child);
        }
        content->children.clear();
    });
    roots.insert(roots.end(), kept.begin(), kept.end());
    for (auto& root : std::vector(roots))
        if (root && !root->parent) root->Activate();
    Loop::Start();
    if (auto load = std::exchange(background, {})) {
        load->progress = 1;
        load->done = true;
    }
    onLoaded.CallEach(ActiveIndex());
}

Ref<GameObject> Scenes::Find(std::string_view path) {
    for (auto& root : roots)
        if (root->active && root->name == path) return root;
    if (auto slash = path.find('/'); slash != path.npos)
        for (auto& root : roots)
            if (root->active && root->name == path.substr(0, slash))
                if (auto found = root->Find(path.substr(slash + 1)); found && found->active) return found;
    for (auto& root : roots)
        if (root->active)
            if (auto found = root->FindDeep(path, false)) return found;
    return {};
}

}
