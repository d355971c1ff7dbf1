/*
 * Loads each game object outside the Test/ folder and checks that the effects, sounds, materials,
 * clips and skill classes its skills name can be found. The test makes one Inspection for each
 * skill. Its Check overloads go down from the skill to its event frames, their actions and the
 * modifiers, and hand names on to the Needs methods. A missing thing is a failed expectation, so
 * the walk goes on and one run can report many of them.
 */
#include "engine/io/audio.h"
#include "engine/render/clips.h"
#include "engine/render/render.h"
#include "game/skills/factory/dependencies.h"
#include <gtest/gtest.h>

namespace skills {
namespace {

// Walks through one skill, and tells of each thing it names that isn't there.
struct Inspection {
    // Begins each failure message, and grows by the frame number on the way down.
    std::string place;
    Ref<ClipSet> clips;  // of its fighter, when it is on one

    // An empty path passes and loads nothing, so a field that must be filled needs a check of its
    // own.
    template <class Kind>
    void Needs(const std::string& path) const {
        EXPECT_TRUE(path.empty() || Assets::Load<Kind>(path)) << place << ": there is no " << path;
    }
    void NeedsEffects(const std::vector<std::string>& paths) const {
        for (auto& path : paths) Needs<GameObject>(path);
    }
    void NeedsSounds(const std::vector<std::string>& paths) const {
        for (auto& path : paths) Needs<AudioClip>(path);
    }
    // A clip may also stand in the set with Combo before its name: "Attack1" passes when there is
    // only "ComboAttack1". Without a set nothing is checked.
    void NeedsClip(const std::string& name) const {
        if (name.empty() || !clips) return;
        EXPECT_TRUE(clips->Find(name) || clips->Find("Combo" + name)) << place << ": there is no clip " << name;
    }

    void Check(const ModifierConfig& modifier) const {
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
            // NeedsEffects would let an empty path pass, and this one is required of every shot.
            EXPECT_NE(shot->rangerProjectilePrefabPath, "") << place << ": a shot has no effect";
            NeedsEffects({shot->rangerProjectilePrefabPath, shot->rangerProjectileDestroyVfxPrefabPath,
                          shot->rangerProjectileImpactVfxPrefabPath, shot->vfxPrefabPath});
        }
        for (auto& modifier : action.hitboxModifiersConfig.modifierConfigs) Check(*modifier);
    }
    void Check(const EventFrameConfig& frame) const {
        // Only an event of the Vfx type must name an effect; for the others an empty path is fine.
        EXPECT_FALSE(frame.eventType == EventType::Vfx && frame.vfxPrefabPath.empty()) << place << ": no effect";
        NeedsEffects(frame.VfxPrefabPaths());
        NeedsEffects({frame.teleportNotificationPrefabPath});
        NeedsSounds({frame.sfxPath});
        Needs<engine::Material>(frame.materialPath);
        NeedsClip(frame.moveTowardDirectionPlayAnimationName);
        if (frame.vfxFollowBoneConfig) NeedsEffects({frame.vfxFollowBoneConfig->prefabPath});
        if (frame.spawnMonsterConfig) NeedsEffects({frame.spawnMonsterConfig->minionVfxPrefabPath});
        if (frame.sfsRandomlyConfig) NeedsSounds(frame.sfsRandomlyConfig->paths);
        if (frame.playAnimationConfig) NeedsClip(frame.playAnimationConfig->animationName);
        if (frame.moveUsingSpeedObject) NeedsClip(frame.moveUsingSpeedObject->animationName);
        // Done for every event type, so each frame must carry an action config.
        Check(*frame.actionFrameConfig);
    }
    void Check(const SkillConfig& skill) const {
        EXPECT_TRUE(SkillClass::Find(skill.skillClassName))
            << place << ": " << skill.skillClassName << " isn't registered";
        NeedsClip(skill.animationName);
        // A new Inspection for each frame keeps the skill's clips and adds to the place, as in
        // "path [1_1_1] frame 12".
        for (auto& frame : skill.eventFrameConfigs)
            Inspection{fmt::format("{} frame {}", place, frame->frame), clips}.Check(*frame);
        for (auto& modifier : skill.modifierConfigs) Check(*modifier);
    }
};

TEST(ShippedSkills, NameOnlyWhatExists) {
    Screen::Open(64, 64, true, "");
    for (auto& path : Assets::Folder("")) {
        auto object = path.starts_with("Test/") ? nullptr : Assets::Load<GameObject>(path);
        if (!object) continue;
        // One player serves all the skills of the object. Without one the clips are null, and clip
        // names go unchecked.
        auto player = object->GetBelow<PosePlayer>(true);
        for (auto& holder : object->All<SkillEventFrameConfig>())
            for (auto& skill : holder->skillConfigs)
                Inspection{path + " [" + skill->skillStatsId + "]", player ? player->clips : nullptr}.Check(*skill);
    }
    Screen::Close();
}

}
}
