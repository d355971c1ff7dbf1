#include "engine/scene/loop.h"
#include "engine/render/particles.h"
#include "engine/render/screen.h"
#include "engine/render/world_renderers.h"
#include <GLES3/gl3.h>
#include <gtest/gtest.h>

using namespace engine;

namespace {

struct ParticlesTest : testing::Test {
    Region scene;
    Region* before = std::exchange(Region::Current(), &scene);
    Ref<GameObject> effect = GameObject::New("effect");
    Ref<ParticleSystem> system;
    ParticlesTest() {
        Time::Drive(0);
        Loop::Frame();
        effect->SetActive(false);
        system = effect->Add<ParticleSystem>();
        system->bursts = {{0, {3, 3}}};
        system->startLifetime = {0.2f, 0.2f};
        system->duration = 0.1f;
    }
    ~ParticlesTest() {
        effect->Destroy();
        Region::Current() = before;
    }
    void Run(float seconds) {
        for (int i = 0; i < int(seconds * 50 + 0.5f); ++i) {
            Time::Advance(0.02);
            Loop::Frame();
        }
    }
};

}

TEST_F(ParticlesTest, AnEffectEndsByItselfAndBeginsAnewWhenShownAgain) {
    effect->SetActive(true);
    EXPECT_TRUE(system->IsAlive());
    Run(0.02f);
    EXPECT_EQ(system->Count(), 3);
    Run(0.3f);
    EXPECT_FALSE(system->IsAlive());
    EXPECT_FALSE(system->IsPlaying());
    effect->SetActive(false);
    effect->SetActive(true);
    EXPECT_EQ(system->Count(), 0);
    Run(0.02f);
    EXPECT_EQ(system->Count(), 3);
}

TEST_F(ParticlesTest, WhatIsSetInTheStepOfTheSpawnHoldsBackTheFirstParticle) {
    effect->SetActive(true);
    system->startDelay = 0.1f;
    Run(0.08f);
    EXPECT_EQ(system->Count(), 0);
    EXPECT_TRUE(system->IsAlive());
    Run(0.06f);
    EXPECT_EQ(system->Count(), 3);
    effect->SetActive(false);
    effect->SetActive(true);
    system->Stop();
    Run(0.2f);
    EXPECT_EQ(system->Count(), 0);
    EXPECT_FALSE(system->IsAlive());
    system->startDelay = 0;
    system->Play();
    Run(0.02f);
    EXPECT_EQ(system->Count(), 3);
}

TEST_F(ParticlesTest, APauseHoldsEverythingWithTheChildren) {
    auto child = GameObject::New("child", effect)->Add<ParticleSystem>();
    child->loop = true;
    child->rate = 50;
    child->startLifetime = {9, 9};
    effect->SetActive(true);
    Run(0.1f);
    int born = child->Count();
    EXPECT_GT(born, 3);
    system->Pause();
    Run(0.5f);
    EXPECT_EQ(child->Count(), born);
    EXPECT_EQ(system->Count(), 3);
    system->Play();
    Run(0.2f);
    EXPECT_GT(child->Count(), born);
    EXPECT_EQ(system->Count(), 0);
    EXPECT_TRUE(system->IsAlive());
    EXPECT_FALSE(system->IsAlive(false));
    system->Clear();
    system->Stop();
    EXPECT_FALSE(system->IsAlive());
}

TEST_F(ParticlesTest, AParticleShowsAllOfItsPicture) {
    constexpr int side = 520;
    Screen::Open(side, side, true, "");
    auto camera = GameObject::New("Camera")->Add<Camera>();
    camera->size = side / 2;
    camera->gameObject->SetPosition({0, 0, -1});
    auto picture = GameObject::New("picture")->Add<SpriteRenderer>();
    picture->atlas = system->atlas = Assets::Load<Atlas>("Atlases/Effects");
    picture->pixelsPerUnit = 1;
    system->startLifetime = {99, 99};
    effect->SetActive(true);
    int area = side;  // about the middle
    const auto drawn = [&](Renderer& renderer) {
        Canvas canvas;
        canvas.Begin(*camera);
        renderer.Draw(canvas);
        glClear(GL_COLOR_BUFFER_BIT);
        canvas.End();
        std::vector<std::uint8_t> pixels(std::size_t(area * area * 4));
        glReadPixels((side - area) / 2, (side - area) / 2, area, area, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
        return pixels;
    };
    glClearColor(0, 0, 0, 1);
    for (auto& [name, sprite] : picture->atlas->sprites) {
        picture->sprite = name;
        system->sprites = {name};
        for (float part : {1.0f, 0.25f, 0.2f}) {
            system->startSize = {sprite.rect[3] * part, sprite.rect[3] * part};
            picture->pixelsPerUnit = 1 / part;
            area = std::min(int(std::max(sprite.rect[2], sprite.rect[3]) * part) + 8, side);
            system->Clear();
            system->Emit(1);
            const auto whole = drawn(*picture), shown = drawn(*system);
            int most = 0;
            for (std::size_t i = 0; i < whole.size(); ++i) most = std::max(most, std::abs(whole[i] - shown[i]));
            EXPECT_LE(most, 4) << name << " at " << part;
        }
    }
    picture->gameObject->Destroy();
    camera->gameObject->Destroy();
    Screen::Close();
    Screen::Resize(1280, 720);
}
