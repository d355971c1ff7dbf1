/*
 * Prepares a fighter with one loaded skill, cut down to what a test needs, and casts it. The
 * constructor registers a camera with fixed boundaries before any cast, CastWith loads and starts
 * the skill, and ShownEffects reads the pool afterwards.
 */
#pragma once
#include "game/battle/camera/camera_component.h"
#include "game/battle/skills/core/projectile.h"
#include "tests/unit/fighters/drill_ground.h"

namespace battle {

// A hero's shipped skills, without sounds and camera, and with no effects but those that a test names.
struct HeroSkills : DrillGround {
    HeroSkills(int groupId, std::string figure) : groupId(groupId), figure(std::move(figure)) {
        auto eye = world->CreateEntity();
        CameraBoundariesData edges;
        edges.left.position = -20;
        edges.right.position = 6;
        eye->MakeComponent<CameraComponent>()->SetBoundaries(edges);
        DungeonService::SetEntry(DungeonBlackBoardName::ENTITY_CAMERA, eye);
    }
    ~HeroSkills() override { Assets::Forget(); }

    // Short effect names get the figure's folder, so "Needle" for "Dancer" becomes
    // "Effects/Dancer/Needle". Group 2 and number 1002 select the config "2_1_1002".
    Ref<Skill> CastWith(int number, std::vector<std::string> effects) {
        for (auto& effect : effects) effect.insert(0, "Effects/" + figure + "/");
        Preload(effects);
        auto config =
            SkillOn(Assets::Load<GameObject>("Skills/" + figure), fmt::format("{}_1_{}", groupId, number))->Clone();
        // Every skill is cast under this one id, which tests also use to recast or interrupt.
        config->skillStatsId = "1_1_1001";
        config->animationName = "Attack1";
        // True removes a frame. An effect frame stays if the first path of its semicolon-separated
        // list was named; of the others, damage and movement stay.
        std::erase_if(config->eventFrameConfigs, [&](auto& frame) {
            if (frame->eventType == EventType::Vfx)
                return !std::ranges::count(effects, Split(frame->vfxPrefabPath, ";").front());
            return frame->eventType != EventType::Damage && frame->eventType != EventType::Move;
        });
        HeroWith({config});
        return Cast("1_1_1001");
    }

    std::vector<Ref<GameObject>> ShownEffects() const {
        std::vector<Ref<GameObject>> shown;
        for (auto& item : pool->ShowAllGameObjectItems())
            if (item->gameObject->ActiveSelf()) shown.push_back(item->gameObject);
        return shown;
    }

    const int groupId;
    const std::string figure;
};

}
