#pragma once
#include "engine/core/signal.h"
#include "engine/ui/widgets.h"
#include <functional>
#include "game/records/scenario_difficulty.h"
#include "game/records/user_data.h"

// The developers' scene "DevScene", and what the test scenes behind it share.
namespace devtools {
using namespace engine;

// ---- How a tool gets its button

// A tool of the developers' scene. It adds itself, beside its code:
//     static const DevTool preview("Skills: preview", [] { Scenes::Load("SkillPreview"); });
//     static const DevTool kills("Stages: kill ten", RunHarness<KillTest>({{"Delete", "An enemy dies"}}));
// Buttons stand in the order of their titles. The scene's template uses "GUIPrefabs/DevTools/Scene" (a title, the way
// back, a body to fill) and what lies beside it: fields, selectors, lists and the log.
class DevTool {
public:
    DevTool(std::string title, Callback<> open);
    static const std::vector<const DevTool*>& All();
    void Open() const;
    static inline const DevTool* opened = nullptr;  // last

    const std::string title;

private:
    const Callback<> open;
};

// A key that a harness asks for; a button beside the log presses it too.
struct HarnessKey {
    std::string key;
    std::string effect;
};

// Tries one mechanism: the component runs by itself in the scene "TestHarness" and reports to the log, which is shown.
// What else it needs stands in another scene, whose template uses that one.
template <class T>
Callback<> RunHarness(std::vector<HarnessKey> keys = {}, std::string scene = "TestHarness");

// Tries a component whose fields the developer types in, and whose operations he starts by buttons:
//     RunTool<WorldMapTest>({{"Unlock all", &WorldMapTest::UnlockAllNode}})
template <class T>
struct ToolAction {
    std::string name;
    void (T::*run)();
};
template <class T>
Callback<> RunTool(std::vector<ToolAction<T>> actions);

// ---- The hero to try things with

// Puts a throw-away account with this hero in place of the one in play. Saves go on writing the one of the start.
Ref<player_data::MainCharacterData> PlayAs(int groupId, int subId);
// As a test scene begins: hero 1, 1, on an account that has passed the validation, and without lessons.
Ref<player_data::MainCharacterData> PlayAsTestHero();

// The least that a scene needs when it was opened without the start-up; nothing after that.
void InitTest();

// ---- The ways to the test scenes

class LoadTestDungeonSceneSignal : public Signal<> {};
class LoadTestAIPrepareSceneSignal : public Signal<> {};
class LoadTestLevelDesignSceneSignal : public Signal<> {};
class LoadTestPvpSceneSignal : public Signal<> {};
class LoadTestRaidSceneSignal : public Signal<> {};
class LoadTestDailyChallengeSceneSignal : public Signal<> {};

ENUM(TestAIInMode, Adventure = 0, BloodyTower)
class LoadTestAISceneSignal : public Signal<TestAIInMode, config::ScenarioDifficulty> {};

// ---- Behind RunHarness and RunTool

class HarnessScene : public Component {
    RECORD(HarnessScene, Component)
    FIELD(Ref<Label>, title);
    FIELD(Ref<GameObject>, keys);
    using Begin = std::function<void(HarnessScene& scene, const Ref<GameObject>& place)>;
    static void Open(Begin begin, const std::string& scene);

    void AddKey(const HarnessKey& key);
    void AddFields(const Ref<Component>& edited, const Type* type);
    void AddAction(const std::string& name, Callback<> run);

protected:
    void OnStart() override;

private:
    static inline Begin chosen;
};

template <class T>
Callback<> RunHarness(std::vector<HarnessKey> keys, std::string scene) {
    auto begin = [keys = std::move(keys)](HarnessScene& harness, const Ref<GameObject>& place) {
        for (auto& key : keys) harness.AddKey(key);
        place->Add<T>();
    };
    return [begin, scene = std::move(scene)] { HarnessScene::Open(begin, scene); };
}

template <class T>
Callback<> RunTool(std::vector<ToolAction<T>> actions) {
    auto begin = [actions = std::move(actions)](HarnessScene& harness, const Ref<GameObject>& place) {
        auto tool = place->Add<T>();
        harness.AddFields(tool, TypeOf<T>());
        for (auto& action : actions) harness.AddAction(action.name, Callback<>(tool.Raw(), action.run));
    };
    return [begin] { HarnessScene::Open(begin, "TestHarness"); };
}

}
