/*
 * Checks the game's own templates instead of drills: it loads them and reports whatever they name
 * that can't be found. FaultsOf collects the errors logged while a template loads, then sends an
 * Inspection through its skills, their frames and their modifiers. All of these add to one list of
 * faults, and each fault begins with the place it was found in or is the logged line itself. A
 * second test compares monsters with their table, and the last feeds in broken templates to prove
 * that the inspection notices them.
 */
#include "engine/io/audio.h"
#include "engine/render/clips.h"
#include "engine/render/screen.h"
#include "game/battle/ai/ai_tools.h"
#include "game/battle/models/model_parts.h"
#include "game/battle/movement/movement_data.h"
#include "game/battle/skills/factory/dependencies.h"
#include "game/config/monster_config.h"
#include "game/fighters/templates/model_setup.h"
#include "game/ui_services/sound_manager.h"
#include <gtest/gtest.h>

namespace battle {
namespace {

using Faults = std::vector<std::string>;

// Walks through one skill, and tells of each thing it names that isn't there.
struct Inspection {
    // A reference, so that the inspections made for single frames add to the same list as the one
    // that made them.
    Faults& faults;
    std::string place;
    Ref<ClipSet> clips;  // of its fighter, when it is on one

    void Expect(bool holds, const std::string& otherwise) const {
        if (!holds) faults.push_back(place + ": " + otherwise);
    }
    template <class Kind>
    void Needs(const std::string& path) const {
        // An empty path names nothing and passes. Where an effect is required, the caller has to
        // check for emptiness itself.
        Expect(path.empty() || Assets::Load<Kind>(path), "there is no " + path);
    }
    void NeedsEffects(const std::vector<std::string>& paths) const {
        for (auto& path : paths) Needs<GameObject>(path);
    }
    void NeedsSounds(const std::vector<std::string>& paths) const {
        for (auto& path : paths)
            for (auto& variant : ui_services::SoundManager::Variants(path)) Needs<AudioClip>(variant);
    }
    void NeedsClip(const std::string& name) const {
        // Without clips there is nothing to compare with, so the name passes unchecked.
        if (name.empty() || !clips) return;
        // A name may also be short for a combo clip: "1" is satisfied by "Combo1".
        Expect(clips->Find(name) || clips->Find("Combo" + name), "there is no clip " + name);
    }

    void Check(const ModifierConfig& modifier) const {
        // The optional parts are looked into only when the modifier has them.
        if (modifier.soundFxConfig) NeedsSounds({modifier.soundFxConfig->audioClipPath});
        if (modifier.soundFxRandomlyConfig) NeedsSounds(modifier.soundFxRandomlyConfig->audioClipPaths);
        if (modifier.playVfxConfig) NeedsEffects({modifier.playVfxConfig->prefabPath});
        if (modifier.beHitBlastWaveConfig) NeedsSounds({modifier.beHitBlastWaveConfig->sfxPath});
        if (auto& buff = modifier.hpDropAttackBuffConfig)
            NeedsSounds({buff->activationSfxPath, buff->deactivationSfxPath});
        if (auto& wave = modifier.comboDamageFrameShockwaveConfig) NeedsSounds({wave->sfxPath});
    }
    void Check(const ActionFrameConfig& action) const {
        NeedsEffects({action.meleeNotificationVfxPrefabPath, action.meleeImpactVfxPrefabPath});
        if (auto& shot = action.rangerProjectileConfig) {
            // Needs lets an empty path through, so a shot without any effect has to be caught
            // here.
            Expect(!shot->rangerProjectilePrefabPath.empty(), "a shot has no effect");
            NeedsEffects({shot->rangerProjectilePrefabPath, shot->rangerProjectileDestroyVfxPrefabPath,
                          shot->rangerProjectileImpactVfxPrefabPath, shot->vfxPrefabPath});
        }
        for (auto& modifier : action.hitboxModifiersConfig.modifierConfigs) Check(*modifier);
    }
    void Check(const EventFrameConfig& frame) const {
        // Only a frame of the Vfx type must name an effect. On other types an empty path is fine,
        // and a path that is given gets checked all the same.
        Expect(frame.eventType != EventType::Vfx || !frame.vfxPrefabPath.empty(), "no effect");
        NeedsEffects(frame.VfxPrefabPaths());
        Expect(frame.eventType != EventType::Teleport || !frame.teleportNotificationPrefabPath.empty(),
               "a teleport without a notice warns at each cast");
        NeedsEffects({frame.teleportNotificationPrefabPath});
        NeedsSounds({frame.sfxPath});
        Needs<engine::Material>(frame.materialPath);
        NeedsClip(frame.moveTowardDirectionPlayAnimationName);
        if (frame.vfxFollowBoneConfig) NeedsEffects({frame.vfxFollowBoneConfig->prefabPath});
        if (frame.spawnMonsterConfig) NeedsEffects({frame.spawnMonsterConfig->minionVfxPrefabPath});
        if (frame.sfxRandomlyConfig) NeedsSounds(frame.sfxRandomlyConfig->paths);
        if (frame.playAnimationConfig) NeedsClip(frame.playAnimationConfig->animationName);
        if (frame.moveUsingSpeedObject) NeedsClip(frame.moveUsingSpeedObject->animationName);
        // The action part is inspected whatever the frame's type, so a wrong path in it is
        // reported even on a frame made for something else.
        Check(*frame.actionFrameConfig);
    }
    void Check(const SkillConfig& skill) const {
        Expect(SkillClass::Find(skill.skillClassName), skill.skillClassName + " isn't registered");
        NeedsClip(skill.animationName);
        for (auto& frame : skill.eventFrameConfigs)
            Inspection{faults, fmt::format("{} frame {}", place, frame->frame), clips}.Check(*frame);
        for (auto& modifier : skill.modifierConfigs) Check(*modifier);
        // An impact sound waits for a hit to be announced, and only frames with
        // shouldTriggerOnHitTarget announce one. A skill with such a sound and no such frame would
        // stay silent. Skills without impact sounds pass either way.
        const bool isHeard = std::ranges::any_of(
            skill.eventFrameConfigs, [](auto& frame) { return frame->actionFrameConfig->shouldTriggerOnHitTarget; });
        Expect(isHeard || !std::ranges::any_of(skill.modifierConfigs, IsImpactSound), "no blow plays its impact sound");
    }
    static bool IsImpactSound(const Ref<ModifierConfig>& modifier) {
        const bool isSound = modifier->soundFxConfig || modifier->soundFxRandomlyConfig;
        return isSound && modifier->triggerType == authored::TriggerType::OnHitTarget;
    }
};

// The clips that the action states and control effects play on any fighter.
void CheckBasicClips(const Inspection& fighter, bool isSkeletal) {
    for (const char* name : {"Spawn", "Idle", "Run", "Stun", "Knockdown", "Die"}) fighter.NeedsClip(name);
    // On a skeletal fighter the spelling "Behit" will do as well. If neither is there, the fault
    // names "BeHit".
    if (!isSkeletal || !fighter.clips->Find("Behit")) fighter.NeedsClip("BeHit");
    // Skeletal fighters are not asked for a Shackle clip.
    if (!isSkeletal) fighter.NeedsClip("Shackle");
}

// What is wrong with a template: what its loading logs, and what it names in vain.
Faults FaultsOf(const std::string& path) {
    Faults faults;
    Callback<LogLine> listen = [&](const LogLine& line) {
        // Warnings and milder lines are left out: only errors count as faults.
        if (line.level >= LogLevel::Error) faults.push_back(line.message);
    };
    LogStream::Lines().Add(listen);
    auto object = Assets::Load<GameObject>(path);
    // The listener refers to the local list, so it has to go before any return. Taking it off
    // right after the load also keeps errors logged during the inspection out of the list.
    LogStream::Lines().Remove(listen);
    // With no object there is nothing to inspect, and what the load logged is the whole answer.
    if (!object) return faults;

    auto player = object->GetBelow<PosePlayer>(true);
    auto clips = player ? player->clips : nullptr;
    auto holders = object->All<SkillEventFrameConfig>();
    // The basic clips are asked for only when the object has both a player with clips and skills.
    // Effects and other plain objects answer just for what their loading logged.
    if (clips && !holders.empty()) CheckBasicClips({faults, path, clips}, bool(Cast<SkeletalPlayer>(player)));
    for (auto& holder : holders)
        for (auto& skill : holder->skillConfigs)
            Inspection{faults, path + " [" + skill->skillStatsId + "]", clips}.Check(*skill);
    return faults;
}

struct ShippedSkills : testing::Test {
    ShippedSkills() { Screen::Open(64, 64, true, ""); }
    ~ShippedSkills() override { Screen::Close(); }
};

TEST_F(ShippedSkills, NameOnlyWhatExists) {
    Assets::Forget();  // a template tells of its faults only as it is loaded
    for (auto& path : Assets::Folder("")) {
        // The broken templates of the last test are put under this folder and are not part of the
        // game.
        if (path.starts_with("Test/")) continue;
        for (auto& fault : FaultsOf(path)) ADD_FAILURE() << fault;
    }
}

// A monster's skills are found by their place, and one without a mind just stands there.
TEST_F(ShippedSkills, OfMonstersStandAsInTheirTableAndHaveAMind) {
    config::ConfigManager tables;
    tables.MapConfig<config::MonsterConfig>(Assets::Load<TextAsset>("Config/MonsterConfig")->text);
    auto table = tables.GetConfig<config::MonsterConfig>();
    // Keeps the order of the skills, because a monster's skills are found by position. The same
    // ids in another order must fail.
    auto idsOf = [](const SkillConfigs& skills) {
        std::vector<std::string> ids;
        for (auto& skill : skills) ids.push_back(skill->skillStatsId);
        return ids;
    };
    std::set<std::string> seen;
    for (auto& [key, row] : table->level_1_3_NORMAL) {
        std::string path = GetCharacterPrefabPath(row->groupId, row->id);
        // Several rows can lead to the same figure. It is checked once, against the first row that
        // names it.
        if (!seen.insert(path).second) continue;
        auto prefab = Assets::Load<GameObject>(path);
        EXPECT_TRUE(prefab) << path << ": no figure";
        // Goes on to the next row, so one missing figure doesn't hide the faults of the others.
        if (!prefab) continue;
        EXPECT_EQ(idsOf(ActiveSkillsOn(prefab)), table->ListAllSkillsBy(row->groupId, row->id, true)) << path;
        EXPECT_EQ(idsOf(PassiveSkillsOn(prefab)), table->ListAllSkillsBy(row->groupId, row->id, false)) << path;
        auto gait = prefab->Get<SimpleMovementConfigData>();
        EXPECT_FLOAT_EQ(gait->moveSpeed, float(row->MoveSpeed)) << path << ": its feet slide at the speed of its table";
        // A monster that walks at 2 must be allowed at least 3.
        EXPECT_GE(gait->MaxMoveSpeed(), 1.5f * gait->moveSpeed) << path << " has no room for rage and haste";
        EXPECT_FALSE(AITools::GetActionConfigs(row->aiTag).empty()) << path << ": no mind " << row->aiTag;
    }
    // An empty table would skip the loop and pass without having checked anything.
    EXPECT_FALSE(seen.empty());
}

TEST_F(ShippedSkills, BadOnesWouldBeFoundWithTheirPlace) {
    // One broken or sound skill: the fields added to its JSON, the pieces of text its single fault
    // must contain, and the clips its fighter has. An empty list of pieces means that no fault may
    // be found.
    struct Case {
        std::string fields;
        std::vector<std::string> told;
        std::string clips = "Spawn Idle Run BeHit Stun Knockdown Die Shackle Skill1";
    };
    const std::string melee = R"("skillClassName": "DefaultMeleeSkill")";
    // Builds a skill with a single frame, number 12, of the given type. The field is pasted in as
    // raw JSON, so it has to bring its own quotes.
    auto frame = [&](EventType type, const std::string& field) {
        return fmt::format(R"({}, "eventFrameConfigs": [{{"frame": 12, "eventType": {}, {}}}])", melee, int(type),
                           field);
    };
    // The first case is sound and guards against false alarms. The last two hold a cut-off JSON
    // string and an unknown buff type. The inspection doesn't look at those fields, so these
    // faults have to come from the errors logged during loading.
    const Case cases[] = {
        {melee + R"(, "animationName": "Skill1")", {}},
        {R"("skillClassName": "DefaultMeleSkill")", {"[7_1_2]", "DefaultMeleSkill isn't registered"}},
        {melee + R"(, "animationName": "Skill9")", {"[7_1_2]", "no clip Skill9"}},
        {melee, {"no clip Stun"}, "Spawn Idle Run BeHit Knockdown Die Shackle"},
        {frame(EventType::Vfx, R"("vfxPrefabPath": "Effects/None")"), {"[7_1_2] frame 12", "no Effects/None"}},
        {frame(EventType::Sfx, R"("sfxPath": "Sounds/None")"), {"[7_1_2] frame 12", "no Sounds/None"}},
        {frame(EventType::Move, R"("moveConfigString": "{\"curve\": ")"), {"7_1_2"}},
        {frame(EventType::Buff, R"("buffString": "{\"buffConfig\": {\"__type__\": \"NoSuchBuff\"}}")"),
         {"7_1_2", "NoSuchBuff"}},
    };
    for (auto& [fields, told, clips] : cases) {
        SCOPED_TRACE(fields);
        // The separator closes one clip object and opens the next, which turns "Spawn Idle" into
        // {"name": "Spawn"}, {"name": "Idle"}.
        Assets::Put(
            "Test/BadClips", ".clips.json",
            fmt::format(R"({{"clips": [{{"name": "{}"}}]}})", fmt::join(Split(clips, " "), R"("}, {"name": ")")));
        Assets::Put("Test/BadFighter", ".template.json",
                    R"({"components": {"ClipPlayer": {"clips": "Test/BadClips"}, "ActiveSkillEventFrameConfig":
                        {"skillConfigs": [{"skillStatsId": "7_1_2", )" +
                        fields + "}]}}}");
        Faults faults = FaultsOf("Test/BadFighter");
        // Puts an empty template in place of the broken one before anything is asserted, since a
        // failing ASSERT leaves the test at once.
        Assets::Put("Test/BadFighter", ".template.json", "{}");
        // Exactly one fault for a broken case: a second would mean that a single mistake is
        // reported twice or has set off another. It also makes sure that faults[0] exists for the
        // checks below, which a sound case skips.
        ASSERT_EQ(faults.size(), told.empty() ? 0 : 1) << testing::PrintToString(faults);
        for (auto& part : told) {
            EXPECT_NE(faults[0].find("Test/BadFighter"), std::string::npos) << faults[0];
            EXPECT_NE(faults[0].find(part), std::string::npos) << faults[0];
        }
    }
}

}
}
