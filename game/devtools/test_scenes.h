#pragma once
#include "engine/core/signal.h"
#include "engine/ui/widgets.h"
#include "game/records/scenario_difficulty.h"
#include "game/records/user_data.h"

// The developers' scene "DevScene", and what the test scenes behind it share.
namespace devtools {
using namespace engine;

// ---- How a tool gets its button

// A tool of the developers' scene. It adds itself, beside its code:
//     static const DevTool preview("Skills: preview", OpenScene("SkillPreview"));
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

Callback<> OpenScene(std::string name);

// A key that a harness asks for; a button beside the log presses it too.
struct HarnessKey {
    std::string key;
    std::string effect;
};

// Tries one mechanism: the component runs by itself in the scene "TestHarness" and reports to the log, which is shown.
// What else it needs stands in another scene, whose template uses that one.
template <class T>
Callback<> RunHarness(std::vector<HarnessKey> keys = {}, std::string scene = "TestHarness");

// ---- The hero to try things with

// Puts a throw-away account with this hero in place of the one in play. Saves go on writing the one of the start.
Ref<player_data::MainCharacterData> PlayAs(int groupId, int subId);
// As a test scene begins: hero 1, 1, on an account that has passed the validation.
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

// ---- Behind RunHarness

class HarnessScene : public Component {
    RECORD(HarnessScene, Component)
    FIELD(Ref<Label>, title);
    FIELD(Ref<GameObject>, keys);
    using Begin = void (*)(const Ref<GameObject>& place);
    static void Open(Begin begin, const std::vector<HarnessKey>& keys, const std::string& scene);

protected:
    void OnStart() override;

private:
    static inline Begin chosen = nullptr;
    static inline std::vector<HarnessKey> chosenKeys;
};

template <class T>
Callback<> RunHarness(std::vector<HarnessKey> keys, std::string scene) {
    return [keys = std::move(keys), scene = std::move(scene)] {
        HarnessScene::Open([](const Ref<GameObject>& place) { place->Add<T>(); }, keys, scene);
    };
}

}
