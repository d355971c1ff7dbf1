// A hero built by hand enters the raid, with companions built in the same way, or a dungeon.
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "game/app/signals.h"
#include "game/config/dungeons/dungeon_tables.h"
#include "game/devtools/hero_editor/hero_editor.h"
#include "game/devtools/test_dungeon/raid_rooms.h"
#include "game/devtools/test_dungeon/test_dungeon_tools.h"
#include "game/devtools/test_scenes.h"
#include "game/dungeon/modes/adventure_mode.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/online/raid/raid_state.h"

namespace devtools {
namespace {

// Editors, toggles, heroes and the lists in TestRaidTool are tied together by index alone: place i
// means the same companion in all of them. Whoever adds a companion editor must add its toggle at
// the same place, since OnCreate reads Toggles with at().
class TestRaidScene2 : public Component {
    RECORD(TestRaidScene2, Component)
    FIELD(Ref<PvpTestCharacterContainer>, mainCharacter);
    FIELD(std::vector<Ref<PvpTestCharacterContainer>>, companionCharacters);
    FIELD(std::vector<Ref<Toggle>>, Toggles);  // whether the companion takes part
    FIELD(Ref<TextInput>, lab);
    FIELD(Ref<TextInput>, node);  // of the map that `lab` names then
    FIELD(Ref<devtools::PopupList>, PopupList);
    FIELD(Ref<GameObject>, btn_start);
    FIELD(Ref<GameObject>, btn_startDungeon);

    void GenerateSave() const;
    // The raid reads only `lab` and the popup, while EnterDungeon also needs `node`.
    void Enter() const { EnterRaidRoom(*lab, PopupList->value, GetTeam()); }
    void EnterDungeon() const;
    Ref<online::RaidTeamData> GetTeam() const;

protected:
    void OnCreate() override;
    void OnEnable() override { GenerateSave(); }
    void OnStart() override;

private:
    void KeepCompanion(std::size_t place, const Hero& hero);
    Hero mainCharacterData;
    std::vector<Hero> companionCharacterData;
};

const Registered<TestRaidScene2> registered;

void TestRaidScene2::OnCreate() {
    InitTest();
    PlayAsTestHero();
    // Both lists get one entry per editor before any listener can write to them, because
    // KeepCompanion and OnStart index them without a check. Entries that TestRaidTool already
    // holds survive the resize.
    companionCharacterData.resize(companionCharacters.size());
    TestRaidTool::Get()->companionData.resize(companionCharacters.size());
    mainCharacter->OnEditData.Add([this](const Hero& hero) {
        mainCharacterData = hero;
        TestRaidTool::Get()->mainCharacterData = json::From(hero);
    });
    for (std::size_t i = 0; i < companionCharacters.size(); ++i) {
        companionCharacters[i]->OnEditData.Add([this, i](const Hero& hero) { KeepCompanion(i, hero); });
        // The index is captured by value, as the loop variable is gone by the time a toggle
        // changes.
        Toggles.at(i)->onChange.Add(
            [i](const Ref<Toggle>& toggle) { TestRaidTool::Get()->enableCompanion.at(i) = toggle->value; });
    }
    OnClick(btn_start).Add([this] { Enter(); });
    OnClick(btn_startDungeon).Add([this] { EnterDungeon(); });
}

// Brings the controls back to what TestRaidTool holds. Init comes before the loop, which needs an
// entry in enableCompanion for each toggle.
void TestRaidScene2::GenerateSave() const {
    ShowLastRaidRoom(*lab, *PopupList);
    auto tool = TestRaidTool::Get();
    tool->Init();
    for (std::size_t i = 0; i < Toggles.size(); ++i) Toggles[i]->SetValue(tool->enableCompanion.at(i), false);
}

void TestRaidScene2::OnStart() {
    auto tool = TestRaidTool::Get();
    mainCharacter->Init(KeptHero(tool->mainCharacterData), true);
    // Companions are numbered from 2 on: places 0, 1 and 2 pass 2, 3 and 4 to KeptHero.
    for (std::size_t i = 0; i < companionCharacters.size(); ++i)
        companionCharacters[i]->Init(KeptHero(tool->companionData[i], 2 + int(i)), true);
}

void TestRaidScene2::KeepCompanion(std::size_t place, const Hero& hero) {
    companionCharacterData[place] = hero;
    TestRaidTool::Get()->companionData[place] = json::From(hero);
}

// A companion joins only if its toggle is on and its editor has delivered a hero. Each keeps its
// own place rather than its rank in the team: with places 0 and 2 ticked, the list holds the
// numbers 0 and 2, not 0 and 1.
Ref<online::RaidTeamData> TestRaidScene2::GetTeam() const {
    auto team = Make<online::RaidTeamData>(mainCharacterData);
    auto& takesPart = TestRaidTool::Get()->enableCompanion;
    for (std::size_t i = 0; i < companionCharacterData.size(); ++i)
        if (takesPart.at(i) && companionCharacterData[i])
            team->Companions.push_back({companionCharacterData[i], int(i)});
    return team;
}

void TestRaidScene2::EnterDungeon() const {
    auto dungeon = config::Dungeons()->GetDungeonInfo(ToNumber<int>(lab->text), ToNumber<int>(node->text),
                                                      DifficultyOf(PopupList->value));
    // An unknown dungeon ends the attempt before PlayWith, so neither the hero in play nor the
    // scene is touched.
    if (!dungeon) return;
    PlayWith(mainCharacterData);
    app::SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<dungeon::AdventureModeLogic>(dungeon));
}

}
}
