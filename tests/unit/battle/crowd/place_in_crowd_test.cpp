/*
 * Checks how fighters who share a spot are drawn so that each can be told apart. Their real
 * positions stay as they are; what changes is the aside offset of SmoothMotion and the haze,
 * outline and draw order of Surface. Crowd tests PlaceInCrowd on bare objects turned by the scene.
 * WindUps uses whole monsters from the templates and drives them through Follow, Press, WaitFor
 * and Tick, where Follow chooses the fighter the later calls act on.
 */
#include "game/battle/crowd/place_in_crowd.h"
#include "engine/render/ground_shadow.h"
#include "engine/render/model.h"
#include "game/battle/damage/health_component.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/skills/modifiers/control_states.h"
#include "tests/unit/fighters/fighters.h"

namespace battle {
namespace {

// Six objects on the very same spot. Both vectors are filled in one order, so an index means the
// same fighter in each.
struct Crowd : Arena {
    std::vector<Ref<SmoothMotion>> crowd;
    std::vector<Ref<Surface>> surfaces;
    Crowd() {
        for (int i = 0; i < 6; ++i) {
            auto fighter = GameObject::New("Fighter");
            crowd.push_back(fighter->Add<SmoothMotion>());
            surfaces.push_back(GameObject::New("body", fighter)->Add<Surface>());
            fighter->Add<PlaceInCrowd>();
        }
    }
};

TEST_F(Crowd, WhoeverStandInOnePlaceAreShownInThreeRowsAndBesideOneAnother) {
    Run(2);
    for (auto& one : crowd)
        for (auto& other : crowd) {
            if (one == other) continue;
            const Vector3 apart = one->aside - other->aside;
            // Two in one row have to differ by more than 0.7 sideways; two in different rows need
            // only 0.1 in height.
            EXPECT_TRUE(std::abs(apart.x) > 0.7f || std::abs(apart.y) > 0.1f) << apart.x << " " << apart.y;
        }
}

TEST_F(Crowd, HazeLiesOverThoseBehindAnotherAndLiftsWhenTheyAreAlone) {
    Run(2);
    // The greatest z is farthest from the viewer, so this is the index of the haziest one, who has
    // the most to lose when the others go.
    const auto last = std::ranges::max_element(crowd, {}, [](auto& one) { return one->aside.z; }) - crowd.begin();
    for (std::size_t i = 0; i < crowd.size(); ++i)
        for (std::size_t k = 0; k < crowd.size(); ++k) {
            // Depths closer than 0.005 count as equal, since no order of haze can be asked of two
            // who are level.
            if (crowd[i]->aside.z + 0.005f < crowd[k]->aside.z) EXPECT_LT(surfaces[i]->haze, surfaces[k]->haze);
        }
    for (auto& one : crowd)
        if (one != crowd[std::size_t(last)]) one->gameObject->SetActive(false);
    // No frame has run since they were switched off, so the haze must go in the switching itself.
    // For the one who remains it fades, hence the three seconds below.
    for (auto& surface : surfaces)
        if (surface != surfaces[std::size_t(last)]) EXPECT_EQ(surface->haze, 0);
    Run(3);
    EXPECT_LT(surfaces[std::size_t(last)]->haze, 0.01f);
}

TEST_F(Crowd, NobodyStaysHiddenBehindTheHero) {
    const auto hero = Dummy({.group = BattleUtils::ALLIANCE_GROUP, .tag = BattleUtils::MAIN_CHARACTER_TAG});
    for (float place : {0.0f, 0.4f, -0.4f}) {
        ModelOf(hero)->SetPosition({place, 0, 0});
        Run(2);
        // The fighters stand at x = 0, so aside.x is the place where they are seen and can be
        // compared with the hero's directly.
        for (auto& one : crowd) EXPECT_GT(std::abs(one->aside.x - place), 0.6f) << place;
    }
}

struct WindUps : Fighters {
    struct Member {
        Ref<Entity> entity;
        Ref<Surface> surface;
        // A surface without an outline material counts as one of breadth 0.
        float Outline() const { return surface->outline ? surface->outline->GetFloat("_Breadth") : 0; }
        // Seen and Depth add the drawn offset to the real position, so they tell what the player
        // sees. A smaller depth is nearer to the viewer.
        float Seen() const { return ModelOf(entity)->Position().x + SeenAside(ModelOf(entity)).x; }
        float Depth() const { return ModelOf(entity)->Position().z + ModelOf(entity)->Get<SmoothMotion>()->aside.z; }
        void SetActive(bool active) const { ModelOf(entity)->SetActive(active); }
    };
    std::vector<Member> members;  // the last is a master

    WindUps() {
        Dummy({.group = BattleUtils::ALLIANCE_GROUP, .tag = BattleUtils::MAIN_CHARACTER_TAG});
        for (int i = 0; i < 4; ++i) {
            const auto plan = MonsterArgs();
            plan->instance->Add<SmoothMotion>();
            auto surface = GameObject::New("body", plan->instance)->Add<Surface>();
            auto skill = SkillOn(plan->instance, "1001_1_1");
            auto blow = Make<EventFrameConfig>();
            blow->frame = 15;
            skill->eventFrameConfigs = {blow};
            // The blow was set by hand after the skill was made, so the step that normally follows
            // loading has to be called here.
            skill->OnAfterDeserialize();
            members.push_back({i < 3 ? templates->CreateNormalMob(plan) : templates->CreateMiniBoss(plan), surface});
        }
        // The master starts a little behind the others, so when he stands before them in a test,
        // his wind-up has brought him there.
        const auto master = ModelOf(members.back().entity);
        master->SetPosition(master->Position() + Vector3{0, 0, 0.1f});
    }

    void Put(const Member& member, float x) const { ModelOf(member.entity)->SetPosition({x, 0, 0}); }

    // Leaves the member two ticks into his skill, ahead of the blow at frame 15. He also stays the
    // followed fighter, so a Stun after this call strikes him.
    void WindUp(const Member& member) {
        Follow(member.entity);
        WaitFor("Idle");
        Press(ActionType::CAST_SKILL1);
        WaitFor("Skill");
        Tick(2);
    }
};

TEST_F(WindUps, WhoWindsUpHasAnOutlineUntilHeStrikesAndStandsBeforeTheOthers) {
    for (auto& striker : {members[0], members[3]}) {
        const auto standsBeforeOthers = [&] {
            return striker.Depth() < std::min(members[1].Depth(), members[2].Depth());
        };
        WindUp(striker);
        EXPECT_GT(striker.Outline(), 0);
        EXPECT_EQ(members[1].Outline(), 0);
        EXPECT_TRUE(standsBeforeOthers());
        Tick(30);
        EXPECT_EQ(striker.Outline(), 0);
        EXPECT_TRUE(standsBeforeOthers()) << "still at his blow";
        // Lets the blow finish, so that the first striker is out of the way when the master
        // begins.
        Tick(60);
    }
}

struct TwoOnOneSpot : WindUps {
    // References into the vector of the base, which its constructor has filled by now. They hold
    // only as long as nothing is added to members.
    Member &one = members[0], &other = members[1];
    TwoOnOneSpot() {
        members[2].SetActive(false);
        members[3].SetActive(false);
        Put(one, 10);
        Put(other, 10);
        Tick(60);
    }
};

TEST_F(TwoOnOneSpot, WhoAreStruckTogetherAreSeenBesideOneAnother) {
    // Keeps the two apart long enough to lose the offsets they had from sharing a spot, so they
    // come together already stunned and without any distance between them.
    Put(other, 20);
    Tick(60);
    for (const auto& member : {one, other}) {
        Follow(member.entity);
        Stun(3);
    }
    Put(other, 10);
    Tick(40);
    EXPECT_GT(std::abs(one.Seen() - other.Seen()), 0.5f);
}

TEST_F(TwoOnOneSpot, WhoStrikeAreSeenInTheirOrder) {
    const bool isOneLeft = one.Seen() < other.Seen();
    // Whoever is seen on the left is really put 0.4 to the right of the other, so the order on the
    // picture and the real one now disagree.
    Put(isOneLeft ? one : other, 10.4f);
    WindUp(one);
    WindUp(other);
    Tick(8);
    EXPECT_GT(std::abs(one.Seen() - other.Seen()), 0.4f);
}

TEST_F(WindUps, WhoStandsAloneHasAnOutlineToo) {
    for (int other : {0, 1, 2}) members[std::size_t(other)].SetActive(false);
    WindUp(members[3]);
    EXPECT_GT(members[3].Outline(), 0);
}

TEST_F(WindUps, WhoFallsIsAPaleShapeBehindTheOthersFromThatPictureOn) {
    const auto& fallen = members[0];
    const auto shadow = GameObject::New("shadow", ModelOf(fallen.entity))->Add<GroundShadow>();
    WindUp(fallen);
    fallen.entity->GetComponent<HealthComponent>()->SetCurHealth(0);
    // A single frame is all the fall gets, so haze, order, outline, shadow and depth have to
    // change at once rather than fade.
    Frame();
    EXPECT_GT(fallen.surface->haze, 0.7);
    EXPECT_LT(fallen.surface->drawOrder, 0) << "behind what he drops";
    EXPECT_EQ(fallen.Outline(), 0);
    EXPECT_FALSE(shadow->ActiveAndEnabled());
    EXPECT_GT(fallen.Depth(), std::max(members[1].Depth(), members[2].Depth()));
    const auto motion = ModelOf(fallen.entity)->Get<SmoothMotion>();
    // Written from outside as a blow would do it. The value survives the next frame, so the place
    // in the crowd no longer steers a dead fighter.
    motion->aside.x = 3;
    Frame();
    EXPECT_EQ(motion->aside.x, 3) << "the last blow has thrown him";
    // Stands for a pooled model that is taken back and lent again. No frame runs in between, so
    // the traces of the death must be removed by the switching alone.
    fallen.SetActive(false);
    fallen.SetActive(true);
    EXPECT_EQ(fallen.surface->haze, 0) << "the model serves another";
    EXPECT_EQ(fallen.surface->drawOrder, 0);
    EXPECT_TRUE(shadow->ActiveAndEnabled());
}

TEST_F(WindUps, WhoIsStoppedInHisWindUpLosesHisOutline) {
    // The lambdas read fighter when they are called, not when they are made, and so act on
    // whomever WindUp followed last. Each end gets a member of its own, because the one before is
    // still stunned, frozen or dead.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"stunned", [&] { Stun(1); }},
        {"frozen", [&] { Character()->AddModifier(Make<FreezeModifier>(FreezeBuff{{1}}, fighter)); }},
        {"dead", [&] { fighter->GetComponent<HealthComponent>()->ChangeToDeath(DeathReason::InstantKill); }}};
    for (std::size_t i = 0; i < std::size(ends); ++i) {
        WindUp(members[i]);
        EXPECT_GT(members[i].Outline(), 0);
        ends[i].second();
        Tick(8);
        EXPECT_EQ(members[i].Outline(), 0) << ends[i].first;
    }
}

TEST_F(Fighters, WhoIsStunnedDoesntSlideOutFromBehindTheHero) {
    const auto seen = [&] { return SeenAside(ModelOf(fighter)).x; };
    const auto hero = Dummy({.group = BattleUtils::ALLIANCE_GROUP, .tag = BattleUtils::MAIN_CHARACTER_TAG});
    const auto plan = MonsterArgs();
    plan->instance->Add<SmoothMotion>();
    Follow(templates->CreateNormalMob(plan));
    WaitFor("Idle");
    ModelOf(hero)->SetPosition(ModelOf(fighter)->Position() + Vector3{5, 0, 0});
    Tick(30);
    Stun(1);
    Tick(3);
    const float before = seen();
    ModelOf(hero)->SetPosition(ModelOf(fighter)->Position());
    Tick(30);
    // Compared exactly: the offset is frozen during the stun, even with the hero now on the same
    // spot. Only after the stun has run out does he move aside.
    EXPECT_EQ(seen(), before);
    Tick(60);
    EXPECT_GT(std::abs(seen()), 0.6f);
}

}
}
