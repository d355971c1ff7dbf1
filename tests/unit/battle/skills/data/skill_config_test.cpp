/*
 * Checks how authored skills are loaded from JSON assets, shared, cloned and changed by the
 * editor. The fixture stores a small asset with one skill of three frames, and most values that
 * matter travel as strings inside it. OnAfterDeserialize turns those strings into objects, so a
 * change to a string has no effect until it runs again. The tests then work on the same frames
 * through the holder, the editor or a copy of a fighter.
 */
#include "game/battle/skills/data/skill_editing.h"
#include "game/battle/skills/modifiers/modifier_table.h"
#include "tests/unit/stage.h"

namespace battle {
namespace {

struct AuthoredSkills : Stage {
    AuthoredSkills() {
        // The members below are set up before this body runs, so the buff can be written into the
        // loaded frame. Its success rate of 0.7 and its tie to the parent skill are what later
        // tests look for.
        frames[1]->buffString = WriteBuff(AttackBuff{{0, 0.7f, true}});
        holder->OnAfterDeserialize();
    }
    static Ref<GameObject> Put(const char* path, const char* text) {
        Assets::Put(path, ".template.json", text);
        return Assets::Load<GameObject>(path);
    }
    // Frames: Vfx, Buff, Vfx.
    Ref<SkillEventFrameConfig> holder = Put("Test/Listed", R"({"components": {"ActiveSkillEventFrameConfig": {
        "skillConfigs": [{"skillStatsId": "1_1_1", "eventFrameConfigs": [
            {"eventType": 1, "frame": 1, "vfxConfigString": "{\"offset\": {\"x\": 2}}"},
            {"eventType": 10},
            {"eventType": 1, "frame": 3}]}]}}})")
                                            ->Get<SkillEventFrameConfig>();
    // Refers to the list inside the holder, so edits show here at once. It must be declared after
    // the holder it reads from, and holds good only while that skill config stays in place.
    std::vector<Ref<EventFrameConfig>>& frames = holder->skillConfigs[0]->eventFrameConfigs;
};

TEST_F(AuthoredSkills, AreSharedByCopiesOfAFighterUntilOneIsCloned) {
    auto fighter =
        Put("Test/Fighter", R"({"components": {"ActiveSkillEventFrameConfig": {"source": "@Test/Listed"}}})");
    // The copied fighter names the asset as its source and gets the very same config objects, not
    // copies of them.
    auto own = Copy(fighter)->Get<ActiveSkillEventFrameConfig>()->FindSkillConfigBySkillStatsId("1_1_1");
    EXPECT_EQ(own, holder->skillConfigs[0]);
    EXPECT_THROW(holder->FindSkillConfigBySkillStatsId("1_1_2"), Error);

    // Clone goes all the way down to the buff, so a change there does not reach the shared asset.
    own->Clone()->eventFrameConfigs[1]->buffObject->successRate = 0;
    EXPECT_EQ(frames[1]->buffObject->successRate, 0.7f);
    EXPECT_FALSE(frames[0]->flyUpwardConfig);
}

TEST_F(AuthoredSkills, AcceptOnlyBuffsWithAHintThatFitsAndAValue) {
    auto read = [](std::string_view type, std::string_view rest) {
        // The tail of the JSON goes in as an argument, so its braces are not doubled like those of
        // the format string.
        return ReadBuff(
            fmt::format(R"({{"buffConfig": {{"__type__": "Assets.Scripts.Vorn.Combat.Skills.{}"{}}}}})", type, rest));
    };
    EXPECT_EQ(read("BurnBuffConfig", R"(, "__value__": {"duration": 2})")->duration, 2);
    // Refused in turn: a type that is no buff, a hint without a value, and a further key beside
    // hint and value.
    EXPECT_THROW(read("CameraShakeConfig", R"(, "__value__": {})"), Error);
    EXPECT_THROW(read("BurnBuffConfig", ""), Error);
    EXPECT_THROW(read("BurnBuffConfig", R"(, "__value__": {"duration": 2}, "x": {})"), Error);
}

TEST_F(AuthoredSkills, CanBeReorderedAndPasted) {
    SkillEditor editor(holder);
    editor.GoUpEventFrameConfig(0, 0);
    editor.GoUpEventFrameConfig(0, 2);
    // The two moves turn the order 1, Buff, 3 into 3, Buff, 1.
    EXPECT_EQ(std::tuple(frames[0]->frame, frames[1]->eventType, frames[2]->frame), std::tuple(3, EventType::Buff, 1));

    editor.CopyEventFrameConfig(0, 2);
    editor.PasteEventFrameConfig(0, 0);
    // Pasting brings over the config string but not the object read from it, so the offset is
    // still 0 here and becomes 2 once the strings are read again.
    EXPECT_EQ(frames[0]->vfxConfig.offset.x, 0);
    holder->OnAfterDeserialize();
    EXPECT_EQ(frames[0]->vfxConfig.offset.x, 2);
}

TEST_F(AuthoredSkills, HaveBuffsThatCanChangeTheirKind) {
    SkillEditor editor(holder);
    editor.ChangeBuffTargetModeToAoe(0, 1);
    int refused = 0;
    for (const ModifierRow& row : ModifierRow::All()) {
        if (!row.buff) continue;
        try {
            // Each kind goes through text and back, so what is compared has survived both writing
            // and reading. The area mode set above has to come through every change of kind.
            auto buff = ReadBuff(WriteBuff(*editor.ChangeBuffConfigTo(*row.buff, 0, 1)));
            EXPECT_EQ(buff->type, *row.buff);
            EXPECT_TRUE(Cast<AoeBuffTargetModeInfoConfig>(buff->buffTargetModeInfo));
            EXPECT_EQ(buff->successRate, buff->Is<ReduceDamagePercentageBuff>() ? 0 : 0.7f);
        } catch (const Error&) {
            // Expectations do not throw, so this counts kinds that the editor, the writer or the
            // reader turned down.
            ++refused;
        }
    }
    EXPECT_EQ(refused, 6);
    EXPECT_TRUE(editor.ChangeBuffConfigTo(ModifierType::Silent, 0, 1)->isLifeCycleDependOnParentSkill);
    EXPECT_FALSE(editor.ChangeBuffConfigTo(ModifierType::Cooldown, 0, 1)->isLifeCycleDependOnParentSkill);
}

}
}
