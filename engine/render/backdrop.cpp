#include "engine/render/backdrop.h"
#include "engine/render/camera.h"
#include "engine/scene/loop.h"

namespace engine {

static Registered<Backdrop> backdrop;
static Registered<ViewFollower> viewFollower;

static void Picture(Canvas& canvas, const Ref<Texture>& texture, Vector2 least, Vector2 most) {
    canvas.Quad({}, texture,
                {{{least.x, least.y, 0}, {0, 1}},
                 {{least.x, most.y, 0}, {0, 0}},
                 {{most.x, most.y, 0}, {1, 0}},
                 {{most.x, least.y, 0}, {1, 1}}});
}

void Backdrop::Draw(Canvas& canvas) {
    if (!sheet) return;
    auto floor = gameObject->Position();
    auto view = canvas.camera->View(std::abs(canvas.camera->gameObject->Position().z - floor.z));
    auto center = view.Center(), seen = view.Size();
    Vector2 size{float(sheet->width) / pixelsPerUnit, float(sheet->height) / pixelsPerUnit};
    if (speed == 0) {
        float fit = std::max(seen.x / size.x, seen.y / size.y);
        Picture(canvas, sheet, {center.x - size.x * fit / 2, view.most.y - size.y * fit},
                {center.x + size.x * fit / 2, view.most.y});
        return;
    }
    Vector2 corner{floor.x + (center.x - floor.x - eye.x) * (1 - speed),
                   floor.y + bottom + (center.y - floor.y - eye.y) * (1 - speed)};
    int first = int(std::floor((view.least.x - corner.x) / size.x)),
        last = int(std::floor((view.most.x - corner.x) / size.x));
    for (int i = first; i <= last; ++i) {
        Vector2 place{corner.x + float(i) * size.x, corner.y};
        Picture(canvas, sheet, place, {place.x + size.x, place.y + size.y});
    }
    for (int i = first; i <= last; ++i) DrawHangings(canvas, {corner.x + float(i) * size.x, corner.y}, i);
}

void Backdrop::DrawHangings(Canvas& canvas, Vector2 corner, int copy) const {
    auto* picture = atlas ? atlas->sprites.Find(sprite) : nullptr;
    if (!picture) return;
    float unit = atlas->scale * 100, page = float(atlas->texture->width), high = float(atlas->texture->height);
    float left = picture->rect[0] / page, top = picture->rect[1] / high, right = left + picture->rect[2] / page,
          low = top + picture->rect[3] / high;
    for (std::size_t i = 0; i < hangings.size(); ++i) {
        auto& one = hangings[i];
        float own = float(i) * 1.7f + float(copy) * 2.3f, time = float(Time::Now());
        float angle = wind * (std::sin(time * 1.1f + own) + 0.4f * std::sin(time * 2.7f + own * 3)) * 0.0174533f;
        Vector2 half = Vector2{std::cos(angle), std::sin(angle)} * (picture->rect[2] / unit / 2 * one.scale),
                down = Vector2{std::sin(angle), -std::cos(angle)} * (picture->rect[3] / unit * one.scale);
        Vector2 end = corner + one.place;
        auto at = [&](Vector2 p) { return Vector3{p.x, p.y, 0}; };
        canvas.Quad({}, atlas->texture,
                    {{at(end - half + down), {left, low}},
                     {at(end - half), {left, top}},
                     {at(end + half), {right, top}},
                     {at(end + half + down), {right, low}}});
    }
}

void ViewFollower::OnLateFrame() {
    if (auto camera = Camera::Main())
        gameObject->SetPosition(
            {camera->gameObject->Position().x, camera->gameObject->Position().y, gameObject->Position().z});
}

}
