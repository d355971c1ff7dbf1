/*
 * Lets a designer pick the parts of a dungeon, then plays them with an edited hero. The inputs are
 * filled from TestLevelDesignTool when the scene is enabled and written back to it in Enter, so
 * they survive the trip into the dungeon and back. The hero is kept there on each edit instead.
 * Enter then copies the settings into a dungeon record and dispatches it with
 * TestLevelDesignModeLogic.
 */
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/assets.h"
#include "game/app/signals.h"
#include "game/config/dungeons/dungeon_tables.h"
#include "game/devtools/hero_editor/hero_editor.h"
#include "game/devtools/level_design/level_design_mode.h"
#include "game/devtools/scene_pieces.h"
#include "game/devtools/test_scenes.h"
#include "game/dungeon/layout/inspectors.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/player_data/current_hero.h"

namespace devtools {
namespace {

using app::SignalManager;
using player_data::CurrentHero;
using player_data::MainCharacterData;

// What the designer typed last. It holds until the game ends.
class TestLevelDesignTool : public Object {
    RECORD(TestLevelDesignTool)
    FIELD(std::string, mainCharacterData);  // the hero, as JSON
    FIELD(std::string, terrainId);          // a resource path
    FIELD(std::string, terrainCollideId);   // a resource path
    FIELD(std::string, stageCamera);        // a resource path
    FIELD(std::string, nodeSpawner);        // a resource path
    FIELD(std::string, stageIds);           // divided by commas
    FIELD(std::string, difficulty);

    static Ref<TestLevelDesignTool> Get() { return Assets::Settings<TestLevelDesignTool>(); }
    // Spaces are removed and empty parts skipped, so stray commas do no harm: "3, 0,,5," becomes
    // 3, 0, 5. Order and repeated ids are kept, as several stages may share one id.
    std::vector<int> GetStageIds() const {
        std::vector<int> ids;
        for (auto& part : Split(Replace(stageIds, " ", ""), ","))
            if (!part.empty()) ids.push_back(ToNumber<int>(part));
        return ids;
    }
};

// A designer joins layout, terrain, colliders and camera to a dungeon and plays it at once.
class TestLevelDesignScene : public Component {
    RECORD(TestLevelDesignScene, Component)
    FIELD(Ref<PvpTestCharacterContainer>, mainCharacter);
    // More than a display: Enter takes the dungeon's difficulty from this text.
    FIELD(Ref<Label>, lb_difficulty);
    FIELD(Ref<devtools::PopupList>, PopupList);
    FIELD(Ref<TextInput>, spawnerInput);
    FIELD(Ref<TextInput>, terrainInput);
    FIELD(Ref<TextInput>, terrainColliderInput);
    FIELD(Ref<TextInput>, stageCameraInput);
    FIELD(Ref<TextInput>, stageIdsInput);
    FIELD(Ref<GameObject>, btn_start);
    FIELD(Ref<GameObject>, btn_back);
    FIELD(Ref<GameObject>, btn_loadSpawner);
    FIELD(Ref<GameObject>, btn_loadTerrain);
    FIELD(Ref<GameObject>, btn_loadTerrainCollider);
    FIELD(Ref<GameObject>, btn_loadStageCamera);

    void GenerateSave();
    void Enter();
    void LoadSpawner();
    void LoadTerrain() { Choose("Terrain", terrainInput); }
    void LoadTerrainCollider() { Choose("TerrainCollider", terrainColliderInput); }
    void LoadStageCamera() { Choose("StageCamera", stageCameraInput); }

protected:
    void OnCreate() override;
    void OnEnable() override { GenerateSave(); }
    void OnStart() override;

private:
    // The answer comes later through `chosen`, not as a result, because the designer first has to
    // pick from a list.
    static void ChoosePath(const std::string& kind, Callback<std::string> chosen);
    static void Choose(const std::string& kind, const Ref<TextInput>& input) {
        // The input is captured as a Ref by value, so the reference is still valid when the choice
        // is made.
        ChoosePath(kind, [input](const std::string& path) { input->SetText(path); });
    }
    void TakeSpawner(const std::string& path);
    void Keep(const Ref<MainCharacterData>& hero);

    Ref<MainCharacterData> mainCharacterData;
};

const Registered<TestLevelDesignTool, TestLevelDesignScene> registered;

void TestLevelDesignScene::OnCreate() {
    InitTest();
    PlayAsTestHero();
    // Nothing else in this class writes the label that Enter reads, so without this listener a
    // newly chosen difficulty would not reach the dungeon.
    PopupList->onChange.Add([this](const std::string& chosen) { lb_difficulty->text = chosen; });
    OnClick(btn_start).Add(this, &TestLevelDesignScene::Enter);
    OnClick(btn_loadSpawner).Add(this, &TestLevelDesignScene::LoadSpawner);
    OnClick(btn_loadTerrain).Add(this, &TestLevelDesignScene::LoadTerrain);
    OnClick(btn_loadTerrainCollider).Add(this, &TestLevelDesignScene::LoadTerrainCollider);
    OnClick(btn_loadStageCamera).Add(this, &TestLevelDesignScene::LoadStageCamera);
    mainCharacter->OnEditData.Add(this, &TestLevelDesignScene::Keep);
}

// On the first visit the tool has no difficulty yet, and NORMAL is preselected; later the last
// choice returns.
void TestLevelDesignScene::GenerateSave() {
    auto tool = TestLevelDesignTool::Get();
    spawnerInput->SetText(tool->nodeSpawner);
    terrainInput->SetText(tool->terrainId);
    terrainColliderInput->SetText(tool->terrainCollideId);
    stageCameraInput->SetText(tool->stageCamera);
    stageIdsInput->SetText(tool->stageIds);
    PopupList->SetValue(tool->difficulty.empty() ? ToText(config::ScenarioDifficulty::NORMAL) : tool->difficulty);
}

void TestLevelDesignScene::OnStart() {
    const std::string& kept = TestLevelDesignTool::Get()->mainCharacterData;
    // Without a kept hero the editor starts from the current one, which OnCreate has prepared
    // through PlayAsTestHero.
    mainCharacterData = kept.empty() ? CurrentHero() : json::To<Ref<MainCharacterData>>(kept, "the kept hero");
    mainCharacter->Init(mainCharacterData, true);
}

// The object serves the next Enter; the JSON in the tool serves the next visit, when this
// component and its member are gone.
void TestLevelDesignScene::Keep(const Ref<MainCharacterData>& hero) {
    mainCharacterData = hero;
    TestLevelDesignTool::Get()->mainCharacterData = json::From(hero);
}

// ---- The files

// Offers the files of all maps: MapConfig/Map1/Terrain/Road is of the kind "Terrain".
void TestLevelDesignScene::ChoosePath(const std::string& kind, Callback<std::string> chosen) {
    std::vector<std::string> paths;
    // The slashes on both sides make the kind match a whole folder name: "Terrain" finds
    // MapConfig/Map1/Terrain/Road but not a file under MapConfig/Map1/TerrainCollider.
    for (auto& path : Assets::Folder("MapConfig"))
        if (path.find("/" + kind + "/") != std::string::npos) paths.push_back(path);
    // The lambda owns a copy of the list, since this function has returned when the index arrives.
    // The index counts in the same order as the list on offer.
    ChooseFrom("Load", paths, [paths, chosen](int index) {
        const std::string& path = paths[std::size_t(index)];
        Log("{}", path);
        chosen(path);
    });
}

void TestLevelDesignScene::LoadSpawner() { ChoosePath("Dungeon", {this, &TestLevelDesignScene::TakeSpawner}); }

// Accepts only a prefab that carries a DungeonConfigInspector. The check comes before the inputs
// are touched, so a wrong file leaves the earlier choice standing.
void TestLevelDesignScene::TakeSpawner(const std::string& path) {
    auto asset = Assets::Load<GameObject>(path);
    auto layout = asset ? asset->Get<dungeon::DungeonConfigInspector>() : nullptr;
    if (!layout) Raise(ErrorKind::BadData, path + " is no layout of a dungeon");
    spawnerInput->SetText(path);
    std::string ids;
    // Each stage of the layout starts out with id 0: three stages give "0,0,0,", which GetStageIds
    // reads as three zeros. This replaces any ids typed before, whose number need not fit the new
    // layout.
    for (std::size_t i = 0; i < layout->stages.size(); ++i) ids += "0,";
    stageIdsInput->SetText(ids);
}

// ---- Into the dungeon

void TestLevelDesignScene::Enter() {
    // The inputs are saved first, because the dungeon record below is filled from the tool and not
    // from the inputs.
    auto tool = TestLevelDesignTool::Get();
    tool->nodeSpawner = spawnerInput->text;
    tool->terrainId = terrainInput->text;
    tool->terrainCollideId = terrainColliderInput->text;
    tool->stageCamera = stageCameraInput->text;
    tool->stageIds = stageIdsInput->text;
    tool->difficulty = PopupList->value;

    // The mode logic is given no hero; it asks CurrentHero. The edited hero must therefore be put
    // in play before the dispatch.
    PlayWith(mainCharacterData);

    // Record 0 of the test table is the base: whatever is not overwritten below keeps the table's
    // value. If there is none, a blank record takes its place.
    auto dungeon = config::GetConfig<config::TestLevelDesignDungeonConfig>()->FindDungeonById(0);
    if (!dungeon) dungeon = Make<config::Dungeon>();
    dungeon->terrainId = tool->terrainId;
    dungeon->terrainColliderId = tool->terrainCollideId;
    dungeon->stageCameraId = tool->stageCamera;
    dungeon->nodeSpawner = tool->nodeSpawner;
    dungeon->stageIds = tool->GetStageIds();
    dungeon->difficulty = lb_difficulty->text;
    SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<TestLevelDesignModeLogic>(dungeon));
}

}
}
