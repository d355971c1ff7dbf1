// One battle whose every bit is known. Its fighters, numbers, minds and place are those of recorded/, so only a change
// of the rules can alter it. Whoever changes a rule on purpose puts the new hash here.
#include "game/battle/ai/ai_tools.h"
#include "game/battle/models/model_parts.h"
#include "game/config/monster_config.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"
#include "tests/soak/bouts/bout.h"
#include "tests/unit/battle/skills/form.h"

namespace soak {
namespace {

// It holds for 60 pictures a second only: each picture adds to the hash, so another rate gives
// another number even under the same rules.
constexpr std::uint64_t recordedHash = 0xe723578db60ee869;
const std::string home = "tests/soak/bouts/recorded/";

// Call it after PutFixture, as the hero is made here and has to come from the recorded tables.
// Foes without a third value are there from the beginning, and the others must follow in the order
// of their arrival. The eight dots that open the thumbs are 1.6 seconds with nothing held.
Bout RecordedBout() {
    return {
        .plan = {.map = "Recorded",
                 .terrain = "",
                 .isSeen = false,
                 .seed = 20260115,
                 .hero = runner::Battle::NewHero(1, 1, {1001}),
                 .dressed = false},
        .foes = {{"8001_1_1", {9, 0}},
                 {"8003_1_1", {12, 2}},
                 {"8002_1_1", {17, 0}},
                 {"8001_1_1", {2, 0}, 6},
                 {"8003_1_1", {19, 3}, 11.5}},
        .thumbs = "........>>>aaaaaaaaa.1....jaaaa..da...<<<dj....>>>>>aaaaaaa<.j>>>aaa..1....>>>d..aaaaaaaa<<<<aaaa",
    };
}

// The path is relative, so the run has to start in the folder that holds tests/.
std::string TextOf(const std::string& file) { return OutputOf("cat " + home + file); }

void PutTemplate(const std::string& path, const std::string& text) { Assets::Put(path, ".template.json", text); }

// The skills are put under the same name that the template's source asks for: "shooter" is read
// from shooter.txt and found as Recorded/shooter. All the fighters share one body, and differ in
// their skills.
void PutFighter(int groupId, const std::string& name) {
    PutSkills("Recorded/" + name, home + name + ".txt");
    PutTemplate(battle::GetCharacterPrefabPath(groupId, 1),
                R"({"use": "Recorded/body", "components": {"ActiveSkillEventFrameConfig": {"source": "@Recorded/)" +
                    name + R"("}}})");
}

// The minds are written into the object that the game already uses, so whoever holds it sees the
// new ones.
void PutMinds() {
    auto own = Make<battle::AIEditorTools>();
    json::Into(*own, OutputOf(fmt::format("tools/content/mind_form.py --of {0}minds.txt {0}minds.toml", home)));
    auto& inUse = *battle::AIEditorTools::Get();
    inUse.dic = own->dic;
    inUse.delayEnable = own->delayEnable;
    inUse.AdvanceConfigs = own->AdvanceConfigs;
    // What was cached came from the former minds, and would go on leading the fighters if it
    // stayed.
    battle::AITools::ClearCache();
}

// The names must agree with RecordedBout: the map "Recorded" is part of the paths, and groups 8001
// to 8003 begin the ids of its foes.
void PutFixture() {
    config::GetConfigManager()->MapConfig<config::HeroConfig>(TextOf("heroes.json"));
    config::GetConfigManager()->MapConfig<config::MonsterConfig>(TextOf("monsters.json"));
    PutTemplate("MapConfig/Recorded/TerrainCollider/Stages1", TextOf("edges.template.json"));
    PutTemplate("MapConfig/Recorded/StageCamera/Stages1", "{}");
    PutTemplate("MapConfig/Camera/Default", TextOf("camera.template.json"));
    PutTemplate("Recorded/shot", TextOf("shot.template.json"));
    PutTemplate("Recorded/body", TextOf("body.template.json"));
    Assets::Put("Recorded/moves", ".clips.json", TextOf("moves.clips.json"));
    PutFighter(1, "hero");
    PutFighter(8001, "walker");
    PutFighter(8002, "shooter");
    PutFighter(8003, "flyer");
    PutMinds();
}

}

void PlayRecordedBout() {
    runner::WaitForTitle();
    LogStream::Enable(LogLevel::Information, false);
    PutFixture();
    Outcome outcome = Play(RecordedBout(), 60);
    if (outcome.hash != recordedHash)
        runner::Fail(fmt::format("it is {} after {:.2f} seconds, with the hash {:#x} in place of {:#x}",
                                 outcome.won ? "won" : "lost", outcome.seconds, outcome.hash, recordedHash));
}

}
