// A daily challenge with a hero built by hand and chosen rounds. Neither entries nor crystals are asked for.
#include "engine/core/json.h"
#include "engine/core/random.h"
#include "engine/core/text.h"
#include "engine/scene/assets.h"
#include "game/app/signals.h"
#include "game/devtools/hero_editor/hero_editor.h"
#include "game/devtools/test_dungeon/test_dungeon_tools.h"
#include "game/devtools/test_scenes.h"
#include "game/lobby/challenge/challenge_rounds.h"
#include "game/lobby/challenge/challenge_signals.h"
#include "game/lobby/challenge/challenge_utils.h"

namespace devtools {
namespace {

using live::DailyChallengeUtils;

// What was tried last. It holds until the game ends.
class TestDailyChallengeData : public Object {
    RECORD(TestDailyChallengeData)
    FIELD(std::string, mainCharacterData);  // the hero, as JSON
    FIELD(std::vector<int>, roundIds);      // a sample for each round
    FIELD(std::string, difficulty);         // chosen at first
    FIELD(int, randomSeed) = 0;

    static Ref<TestDailyChallengeData> Get() { return Assets::Settings<TestDailyChallengeData>(); }
};

// The controls write into the kept data, and Enter reads them back. OnCreate wires the buttons and
// the hero editor, OnEnable fills the controls from what was kept, and OnStart hands the editor
// its hero, which comes back through OnEditData.
class TestDailyChallengeScene : public Component {
    RECORD(TestDailyChallengeScene, Component)
    FIELD(Ref<PvpTestCharacterContainer>, mainCharacter);
    FIELD(Ref<devtools::PopupList>, PopupList);
    FIELD(Ref<GameObject>, roundIdContainer);  // of an input for each round
    FIELD(Ref<TextInput>, seedInput);
    FIELD(Ref<GameObject>, btn_start);
    FIELD(Ref<GameObject>, btn_generate);  // draws the rounds by the seed
    FIELD(Ref<GameObject>, btn_random);    // by a new seed

    void GenerateSave() const;
    void GenerateRound() const;
    void RandomRound() const;
    void Enter() const;
    std::vector<int> GetRoundIds() const;

protected:
    void OnCreate() override;
    // OnCreate has to run first, because it collects the round inputs that are filled here.
    void OnEnable() override { GenerateSave(); }
    // Init raises OnEditData before it returns, so mainCharacterData is set even if nobody edits
    // the hero.
    void OnStart() override { mainCharacter->Init(KeptHero(TestDailyChallengeData::Get()->mainCharacterData), true); }

private:
    void UpdateRoundInputs(const TestDailyChallengeData& data) const;
    Hero mainCharacterData;
    std::vector<Ref<TextInput>> roundIdInputs;
};

const Registered<TestDailyChallengeData, TestDailyChallengeScene> registered;

void TestDailyChallengeScene::OnCreate() {
    InitTest();
    PlayAsTestHero();
    roundIdInputs = roundIdContainer->AllBelow<TextInput>(true);
    // Subscribed before OnStart calls Init, or the first hero would be missed. The reference
    // serves Enter, and the JSON brings the hero back when the scene is opened again.
    mainCharacter->OnEditData.Add([this](const Hero& hero) {
        mainCharacterData = hero;
        TestDailyChallengeData::Get()->mainCharacterData = json::From(hero);
    });
    OnClick(btn_start).Add([this] { Enter(); });
    OnClick(btn_generate).Add([this] { GenerateRound(); });
    OnClick(btn_random).Add([this] { RandomRound(); });
}

void TestDailyChallengeScene::GenerateSave() const {
    auto data = TestDailyChallengeData::Get();
    PopupList->SetValue(data->difficulty.empty() ? ToText(config::ScenarioDifficulty::NORMAL) : data->difficulty);
    seedInput->SetText(std::to_string(data->randomSeed));
    UpdateRoundInputs(*data);
}

void TestDailyChallengeScene::UpdateRoundInputs(const TestDailyChallengeData& data) const {
    constexpr int none = -1;
    // Inputs beyond the kept rounds show -1, which GetRoundIds leaves out. With 3 rounds and 5
    // inputs, the last two show -1.
    for (std::size_t i = 0; i < roundIdInputs.size(); ++i)
        roundIdInputs[i]->SetText(std::to_string(i < data.roundIds.size() ? data.roundIds[i] : none));
}

void TestDailyChallengeScene::GenerateRound() const {
    auto data = TestDailyChallengeData::Get();
    // The seed is read from the input, so a typed one works as well as a drawn one, and it is kept
    // for the next time the scene is shown.
    data->randomSeed = ToNumber<int>(seedInput->text);
    data->roundIds = live::DailyChallengeGenerator(DailyChallengeUtils::GetConfig()).Generate(data->randomSeed);
    UpdateRoundInputs(*data);
}

void TestDailyChallengeScene::RandomRound() const {
    // The new seed goes through the input because GenerateRound reads it there. It stays visible
    // and can be typed again to repeat the draw.
    seedInput->SetText(std::to_string(gameRandom.Range(INT32_MIN, INT32_MAX)));
    GenerateRound();
}

// Takes the ids in the order of the inputs and closes the gaps: 12, -1, 7 gives {12, 7}.
std::vector<int> TestDailyChallengeScene::GetRoundIds() const {
    std::vector<int> ids;
    for (auto& input : roundIdInputs)
        if (const int id = ToNumber<int>(input->text); id > 0) ids.push_back(id);
    return ids;
}

void TestDailyChallengeScene::Enter() const {
    auto dungeon = DailyChallengeUtils::GetConfig()->GetDungeonByDifficulty(DifficultyOf(PopupList->value));
    // Without a dungeon for the chosen difficulty nothing is kept or sent.
    if (!dungeon) return;
    auto data = TestDailyChallengeData::Get();
    // The inputs win over the rounds drawn earlier, so ids changed by hand are the ones played.
    data->roundIds = GetRoundIds();
    if (data->roundIds.empty()) GenerateRound();  // a run without rounds would never end its loading
    app::SignalManager::Get<live::EnterDailyChallengeSignal>()->Dispatch({dungeon, mainCharacterData, data->roundIds});
}

}
}
