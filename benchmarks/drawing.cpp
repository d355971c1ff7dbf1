/*
 * Draws ten thousand sprites from one atlas in every iteration, once through the engine's scene
 * and screen and once through SDL's renderer. Both sides take their pixels, positions and atlas
 * parts from the same three helpers, so they put together the same picture. Each iteration ends
 * with glFinish, so the time includes the drawing itself and not only handing it over. Everything
 * is built before the timed loop and torn down after it.
 */
#include "engine/render/changes.h"
#include "engine/render/world_renderers.h"
#include "engine/render/screen.h"
#include "engine/scene/scenes.h"
#include <SDL.h>
#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>

using namespace engine;

namespace {

constexpr int width = 1280, height = 720, sprites = 10000, cell = 24, page = 512;

// A grid of 24-pixel cells, each with a disc around its middle and clear pixels elsewhere. The
// green part grows by 12 with each row of cells: the last row is 511 / 24 = 21, which gives 252
// and still fits its byte.
std::vector<std::uint32_t> Page() {
    std::vector<std::uint32_t> pixels(page * page);
    for (int i = 0; i < page * page; ++i) {
        int x = i % page % cell - cell / 2, y = i / page % cell - cell / 2;
        pixels[std::size_t(i)] = x * x + y * y < 100 ? 0xff0000ff | std::uint32_t(i / page / cell * 12) << 8 : 0;
    }
    return pixels;
}
// Scatters the sprites the same way in each run. The remainders keep a whole cell inside the
// picture: sprite 1 lands at (383, 329). The second product stays within an int up to about twenty
// thousand sprites.
Vector2 Place(int i) { return {float(i * 7919 % (width - cell)), float(i * 104729 % (height - cell))}; }
Rect Part(int i) { return {float(i % 20 * cell), float(i / 20 % 20 * cell), cell, cell}; }

void Ours(benchmark::State& state) {
    Screen::Open(width, height, true, "");
    Region scene;
    auto* before = std::exchange(Region::Current(), &scene);
    auto eye = GameObject::New("Camera");
    eye->SetLocalPosition({width / 2, height / 2, -10});
    auto camera = eye->Add<Camera>();
    camera->size = height / 2;
    auto atlas = Make<Atlas>();
    atlas->texture = Texture::FromPixels(page, page, Page().data());
    for (int i = 0; i < 400; ++i) {
        auto part = Part(i);
        atlas->sprites[std::to_string(i)].rect = {part.x, part.y, part.width, part.height};
    }
    for (int i = 0; i < sprites; ++i) {
        auto object = GameObject::New("");
        object->SetLocalPosition(Place(i));
        auto sprite = object->Add<SpriteRenderer>();
        sprite->atlas = atlas;
        sprite->sprite = std::to_string(i % 400);
        sprite->pixelsPerUnit = 1;
        sprite->pivot = {0, 0};
    }
    Screen::Draw();  // the first picture has to translate the shaders
    for (auto _ : state) {
        Changes::Forget();  // else nothing is drawn again
        Screen::Draw();
        glFinish();
    }
    // The roots are copied first, because destroying one may change the list that is being walked.
    for (auto& root : std::vector<Ref<GameObject>>(Scenes::Roots())) root->Destroy();
    Region::Current() = before;
    scene.End();
    Screen::Close();
}

void Peer(benchmark::State& state) {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_SetHint(SDL_HINT_RENDER_DRIVER, "opengles2");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    auto* window = SDL_CreateWindow("", 0, 0, width, height, SDL_WINDOW_OPENGL);
    auto* renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_ACCELERATED);
    if (!renderer) {
        state.SkipWithError(SDL_GetError());
        return;
    }
    auto* texture = SDL_CreateTexture(renderer, SDL_PIXELFORMAT_ABGR8888, SDL_TEXTUREACCESS_STATIC, page, page);
    SDL_UpdateTexture(texture, nullptr, Page().data(), page * 4);
    SDL_SetTextureBlendMode(texture, SDL_BLENDMODE_BLEND);
    SDL_SetTextureScaleMode(texture, SDL_ScaleModeLinear);
    const int triangles[] = {0, 1, 2, 0, 2, 3};
    for (auto _ : state) {
        SDL_SetRenderDrawColor(renderer, 0, 0, 0, 255);
        SDL_RenderClear(renderer);
        for (int i = 0; i < sprites; ++i) {
            Vector2 at = Place(i);
            Rect part = Part(i % 400);
            SDL_Vertex corners[4];
            for (int k = 0; k < 4; ++k) {
                // The corners go round the cell: (0, 0), (24, 0), (24, 24), (0, 24). The two
                // triangles share the diagonal from corner 0 to corner 2.
                float x = k == 1 || k == 2 ? cell : 0, y = k > 1 ? cell : 0;
                corners[k] = {{at.x + x, at.y + y}, {255, 255, 255, 255}, {(part.x + x) / page, (part.y + y) / page}};
            }
            SDL_RenderGeometry(renderer, texture, corners, 4, triangles, 6);
        }
        // SDL queues its draw calls, so they must be flushed before glFinish can wait for them.
        SDL_RenderFlush(renderer);
        glFinish();
    }
    SDL_DestroyRenderer(renderer);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

BENCHMARK(Ours)->Name("sprites_of_one_atlas/ours")->Unit(benchmark::kMillisecond);
BENCHMARK(Peer)->Name("sprites_of_one_atlas/peer")->Unit(benchmark::kMillisecond);

}
