#include "engine/render/clips.h"
#include "engine/core/log.h"
#include "engine/scene/loop.h"
#include "engine/render/model.h"
#include "engine/core/time.h"
#include "engine/scene/scenes.h"
#include <gtest/gtest.h>

using namespace engine;

namespace {

// "Far" and "Near" move the arm over 10 frames; "Stand" loops in 5.
const char* moves = R"({"unit": 1, "targets": ["arm"], "rest": [[0, 0, 0, 100, 100, 100, 5]], "clips": [
    {"name": "Stand", "frames": 5, "loop": true, "tracks": [[0, 0, 0, 1]], "events": [{"frame": 0, "name": "step"}]},
    {"name": "Far", "frames": 10, "tracks": [[0, 0, 0, 0, 10, 100], [0, 2, 0, 17000, 10, 19000], [0, 6, 0, 5, 4, 9]], "events": [{"frame": 4, "name": "hit"}]},
    {"name": "Near", "frames": 10, "tracks": [[0, 0, 0, 10]]}]})";

struct ClipsTest : testing::Test {
    Ref<GameObject> model, arm;
    ClipsTest() {
        Time::Drive(638000000000000000);
        Assets::Put("Scenes/Empty", ".template.json", "{}");
        Assets::Put("Moves", ".clips.json", moves);
        Scenes::Load("Empty");
        Frames(1);
        model = GameObject::New("model");
        arm = GameObject::New("arm", model);
        arm->Add<Bone>();
    }
    ~ClipsTest() override {
        model = arm = nullptr;
        Scenes::Close();
        Assets::Forget();
    }
    static void Frames(double count) {
        for (; count > 0; count -= 2) {
            Time::Advance(std::min(count, 2.0) / 30);
            Loop::Frame();
        }
    }
    float Arm() const { return std::round(arm->LocalPosition().x * 10) / 10; }

    template <class T>
    Ref<T> Player() {
        model->SetActive(false);
        auto player = model->Add<T>();
        player->clips = Assets::Load<ClipSet>("Moves");
        player->softening = 0;
        model->SetActive(true);
        return player;
    }
};

Routine AppearAtTheEndOfAFrame(Ref<GameObject> object) {
    co_yield EndOfFrame{};
    object->SetActive(true);
}

struct ClipPlayerTest : ClipsTest {
    Ref<ClipPlayer> player = Player<ClipPlayer>();
    ClipPlayerTest() { Frames(1); }
    std::string Now() const {
        std::string names;
        for (auto& s : player->States())
            if (s->Playing()) names += s->name + " ";
        return names;
    }
};

}

TEST_F(ClipPlayerTest, DrawsBetweenFramesAndKeepsTheLastPose) {
    EXPECT_EQ(Now(), "Stand ");  // the default clip begins by itself
    player->Play("Far");
    Frames(1);
    EXPECT_EQ(Arm(), 0);  // the first frame is shown
    Frames(2.5);
    EXPECT_EQ(Arm(), 25);
    EXPECT_EQ(arm->Get<Bone>()->order, 5);
    Frames(1.5);
    EXPECT_EQ(arm->Get<Bone>()->order, 9);
    EXPECT_NEAR(std::remainder(arm->LocalEulerAngles().z - 178, 360.0), 0, 0.1);
    Frames(9);
    EXPECT_EQ(Arm(), 100);
    EXPECT_FALSE(player->Playing());
    EXPECT_EQ(player->Find("Far")->time, 0);
    Frames(3);
    EXPECT_EQ(Arm(), 100);
}

TEST_F(ClipPlayerTest, WhoAppearsAtTheEndOfAFrameHasAPoseInItsPicture) {
    model->SetActive(false);
    player->Play("Near");
    GameObject::New("other")->Add<Bone>()->StartTask(AppearAtTheEndOfAFrame(model));
    Frames(1);
    EXPECT_EQ(Arm(), 10);
}

TEST_F(ClipPlayerTest, PlayGoesOnStopsOthersAndDropsWhatWaits) {
    player->Play("Far");
    Frames(1);
    Frames(3);
    auto waiting = player->Queue("Near");
    player->Play("Far");
    Frames(1);
    EXPECT_EQ(Arm(), 40);                    // not rewound
    EXPECT_EQ(player->States().size(), 3u);  // the copy has gone
    player->Stop("Far");
    player->Play("Far");
    Frames(1);
    EXPECT_EQ(Arm(), 0);
    player->Play("Near");
    Frames(1);
    EXPECT_EQ(Now(), "Near ");
}

TEST_F(ClipPlayerTest, AQueuedCopyStartsWhenTheOthersHaveEnded) {
    player->Play("Far");
    auto copy = player->Queue("Far");
    EXPECT_EQ(copy->name.rfind("Far-", 0), 0u);
    copy->speed = 2;
    for (int i = 0; i < 11; ++i) {
        EXPECT_EQ(Now(), "Far ");
        Frames(1);
    }
    EXPECT_EQ(Now(), copy->name + " ");
    Frames(1);
    Frames(2);
    EXPECT_EQ(Arm(), 40);
    Frames(6);
    EXPECT_FALSE(player->Playing());
    EXPECT_EQ(player->States().size(), 3u);
}

TEST_F(ClipPlayerTest, CrossFadeBlendsFromTheTimeSetBefore) {
    player->Play("Near");
    Frames(1);
    player->Find("Far")->time = 5 / 30.0f;
    player->Find("Far")->speed = 0;
    player->CrossFade("Far", 4 / 30.0f);
    EXPECT_EQ(Now(), "Far Near ");
    Frames(2);
    EXPECT_EQ(Arm(), 30);  // half of 10 and of 50
    Frames(2);
    EXPECT_EQ(Now(), "Far ");
    Frames(3);
    EXPECT_EQ(Arm(), 50);  // speed 0 holds the pose and still plays
    EXPECT_EQ(Now(), "Far ");
}

TEST_F(ClipPlayerTest, AFrozenPoseIsExactAndASwitchedOffPlayerWaits) {
    player->softening = 1;
    auto far = player->Find("Far");
    far->time = 3 / 30.0f;
    player->Play("Far");
    far->speed = 0;
    Frames(1);
    EXPECT_EQ(Arm(), 30);
    far->speed = 1;
    player->SetEnabled(false);
    Frames(3);
    EXPECT_EQ(Arm(), 30);
    player->SetEnabled(true);
    Frames(1);
    EXPECT_EQ(Arm(), 40);
}

TEST_F(ClipPlayerTest, ACutIsSmoothedOver) {
    player->softening = 0.2f;
    player->Play("Near");
    Frames(1);
    Frames(9);
    EXPECT_EQ(Arm(), 10);
    player->Stop();
    player->Find("Far")->time = 9 / 30.0f;
    player->Play("Far");
    Frames(1);
    EXPECT_EQ(Arm(), 34.4f) << "it shows at once, but only in part";
}

TEST_F(ClipPlayerTest, AWeaponThatComesFromFarTakesLonger) {
    player->softening = 0.03f;
    player->Play("Far");
    Frames(1);
    EXPECT_NEAR(arm->LocalEulerAngles().z, 170, 1);
    player->clips->hinges = {{Clip::Angle, 0.0f}};
    player->Play("Near");
    Frames(1);
    EXPECT_NEAR(arm->LocalEulerAngles().z, 70, 10);
    Frames(3);
    EXPECT_EQ(arm->LocalEulerAngles().z, 0);
}

TEST_F(ClipPlayerTest, TellsEventsOnceInEveryRound) {
    std::string told;
    player->onEvent.Add([&](const std::string& name) {
        told += name + " ";
        if (name == "hit") player->Play("Near");
    });
    player->Stop();
    player->Play("Stand");
    for (int i = 0; i < 11; ++i) Frames(1);
    EXPECT_EQ(told, "step step ");
    player->Play("Far");
    for (int i = 0; i < 6; ++i) Frames(1);
    EXPECT_EQ(told, "step step hit ");
    EXPECT_EQ(Now(), "Near ");  // what a handler starts goes on
}

TEST_F(ClipPlayerTest, AnUnknownNameIsLoggedAndChangesNothing) {
    int lines = 0;
    LogStream::Lines().Add([&](const LogLine& line) { lines += line.level == LogLevel::Error; });
    player->Play("Dance");
    player->CrossFade("Dance");
    EXPECT_FALSE(player->Queue("Dance"));
    EXPECT_FALSE(player->Find("Dance"));
    EXPECT_EQ(lines, 3);
    EXPECT_EQ(Now(), "Stand ");
    LogStream::Lines().Clear();
}

TEST_F(ClipsTest, SkeletalEntriesTellStartAndEveryEnd) {
    auto player = Player<SkeletalPlayer>();
    EXPECT_THROW(player->Set("Dance", false), Error);
    std::string told;
    auto follow = [&](const Ref<TrackEntry>& entry, const char* name) {
        entry->onStart.Add([&told, name] { told += std::string("+") + name + " "; });
        entry->onComplete.Add([&told, name] { told += std::string("-") + name + " "; });
    };
    follow(player->Set("Far", false), "Far");
    follow(player->Add("Stand", true), "Stand");
    for (int i = 0; i < 11; ++i) Frames(1);
    EXPECT_EQ(told, "+Far -Far ");
    for (int i = 0; i < 12; ++i) Frames(1);
    EXPECT_EQ(told, "+Far -Far +Stand -Stand -Stand ");
    EXPECT_TRUE(player->Current()->Completed());

    player->timeScale = 2;
    player->Set("Far", false)->mixDuration = 0;
    Frames(1);
    Frames(2);
    EXPECT_EQ(Arm(), 40);
    player->Current()->time = 7 / 30.0f;
    player->timeScale = 0;
    Frames(1);
    EXPECT_EQ(Arm(), 70);
    player->Clear();
    Frames(1);
    EXPECT_FALSE(player->Current());
}

TEST_F(ClipsTest, AClipThatHasLoopedForDaysGoesOn) {
    auto player = Player<SkeletalPlayer>();
    player->Set("Stand", true);
    Frames(1);
    player->Current()->time = 6 * 86400;
    Frames(1);
    const float before = player->Current()->time;
    Frames(1);
    EXPECT_NEAR(player->Current()->time - before, 1 / 30.0f, 0.001f);
}

TEST_F(ClipsTest, AnAnimatorPlaysStatesFromTheirStart) {
    auto animator = Player<Animator>();
    Frames(1);
    EXPECT_EQ(animator->Current()->name, "Stand");
    animator->Play("Far");
    Frames(1);
    Frames(5);
    EXPECT_EQ(Arm(), 50);
    animator->Play("Far");
    Frames(1);
    EXPECT_EQ(Arm(), 0);
    animator->speed = 0;
    Frames(4);
    EXPECT_EQ(Arm(), 0);
}

TEST_F(ClipsTest, ASurfaceTakesTheBonesOfAnotherModelByName) {
    auto piece = GameObject::New("piece"), root = GameObject::New("root", piece), old = GameObject::New("arm", piece),
         tail = GameObject::New("tail", piece);
    auto surface = GameObject::New("body", piece)->Add<Surface>();
    surface->rootBone = root;
    surface->bones = {old, {}, tail};
    surface->BindTo(model);
    EXPECT_FALSE(surface->rootBone);
    EXPECT_EQ(surface->bones[0], arm);
    EXPECT_FALSE(surface->bones[1]);
    EXPECT_FALSE(surface->bones[2]);
}

TEST_F(ClipsTest, ChangingAMeshThroughOneRendererSparesTheOthers) {
    auto one = model->Add<MeshRenderer>(), other = arm->Add<MeshRenderer>();
    one->mesh = other->mesh = Mesh::Quad("quad", 2, 1);
    one->OwnMesh()->uv[0] = {5, 5};
    EXPECT_EQ(one->OwnMesh()->uv[0].x, 5);
    EXPECT_EQ(other->mesh->uv[0].x, 0);
    EXPECT_EQ(other->WorldBounds().Size().x, 4);
}
