#include "engine/render/backdrop.h"
#include "engine/core/time.h"
#include "engine/render/camera.h"

namespace engine {

static Registered<Sheet> registeredSheet;
static Registered<Backdrop> backdrop;
static Registered<ViewFollower> viewFollower;
static Assets::Kind kind(".sheet.json", &TypeOf<Sheet>, [](const std::string&, std::string&& bytes) -> Ref<Object> {
    auto sheet = Make<Sheet>();
    json::Into(*sheet, bytes);
    sheet->texture = Assets::Load<Texture>(sheet->page);
    if (!sheet->texture) Raise(ErrorKind::BadData, "its page " + sheet->page + " is missing");
    sheet->FindSolidRows();
    return sheet;
});

static const Ref<Material>& SolidMaterial() {
    static const auto material = Material::New("Solid");
    return material;
}

void Sheet::FindSolidRows() {
    const float width = float(texture->width), height = float(texture->height);
    float top = height;
    while (top > 0) {
        float covered = 0, next = 0;
        for (auto& piece : solid)
            if (piece.y < top && piece.Top() >= top) {
                covered += piece.width;
                next = std::max(next, piece.y);
            }
        if (covered < width) break;
        top = next;
    }
    solidRows = height - top;
}

// A part of a page between two corners in the world, cut to what is seen: a software rasteriser takes several times as
// long for a piece that reaches far beyond the screen.
static void AddSeen(std::vector<Vertex>& corners, Vector2 least, Vector2 most, const Rect& part, const Rect& seen) {
    const float left = std::max(least.x, seen.x), right = std::min(most.x, seen.Right());
    const float low = std::max(least.y, seen.y), high = std::min(most.y, seen.Top());
    if (left >= right || low >= high) return;
    const auto add = [&](float x, float y) {
        const float across = (x - least.x) / (most.x - least.x), down = (most.y - y) / (most.y - least.y);
        corners.push_back({{x, y, 0}, {part.x + part.width * across, part.y + part.height * down}});
    };
    add(left, low);
    add(left, high);
    add(right, high);
    add(right, low);
}

void Backdrop::DrawSheet(Canvas& canvas, Vector2 corner, float pixel, const Rect& seen) const {
    const auto& page = sheet->texture;
    const float width = float(page->width), height = float(page->height);
    // Pieces side by side share their edges exactly, or what lies behind would show between them.
    const auto at = [&](float x, float y) { return corner + Vector2{x * pixel, (height - y) * pixel}; };
    const auto draw = [&](const Ref<Material>& material, const std::vector<Rect>& pieces) {
        std::vector<Vertex> corners;
        for (auto& piece : pieces)
            AddSeen(corners, at(piece.x, piece.Top()), at(piece.Right(), piece.y),
                    {piece.x / width, piece.y / height, piece.width / width, piece.height / height}, seen);
        canvas.Quads(material, page, corners);
    };
    draw(SolidMaterial(), sheet->solid);
    draw({}, sheet->soft);
}

// High windows see deeper than the ground is drawn, and higher than a cave's roof: there the last row goes on.
void Backdrop::DrawBeyond(Canvas& canvas, const Rect& place, const Rect& seen) const {
    const auto draw = [&](const Ref<Material>& material, float from, float to, float row) {
        std::vector<Vertex> corners;
        AddSeen(corners, {place.x, from}, {place.Right(), to}, {0, row / float(sheet->texture->height), 1, 0}, seen);
        canvas.Quads(material, sheet->texture, corners);
    };
    const bool reachesTop = std::ranges::any_of(sheet->solid, [](const Rect& piece) { return piece.y <= 0; });
    if (reachesTop) draw({}, place.Top(), seen.Top(), 0.5f);
    if (speed == 1) draw(SolidMaterial(), seen.y, place.y, float(sheet->texture->height) - 0.5f);
}

// Of the copy that begins beside the floor's origin. Sheets don't rise with the camera, or they would leave the ground.
Vector2 Backdrop::CornerSeenFrom(Vector2 center) const {
    const auto floor = gameObject->Position();
    const float sunk = std::min(center.y - floor.y - eye.y, 0.0f);
    return {floor.x + (center.x - floor.x - eye.x) * (1 - speed), floor.y + bottom + sunk * (1 - speed)};
}

// What of the sheets behind it nobody sees.
Backdrop::Rows Backdrop::HiddenRows(Vector2 seenFrom) const {
    const float low = CornerSeenFrom(seenFrom).y;
    return {speed == 1 ? -FLT_MAX : low, low + sheet->solidRows / pixelsPerUnit};
}

// What nearer sheets don't hide, and a pixel more at each edge.
std::vector<Backdrop::Rows> Backdrop::RowsSeen(const Bounds& view, float pixel) const {
    std::vector<Rows> hidden, seen;
    if (auto place = gameObject->Parent())
        for (auto& other : place->AllBelow<Backdrop>())
            if (other->ActiveAndEnabled() && other->sheet && other->speed > 0 && other->Order() > Order())
                hidden.push_back(other->HiddenRows(view.Center()));
    std::ranges::sort(hidden, {}, &Rows::from);
    float from = view.least.y - 1;
    for (auto& rows : hidden) {
        if (rows.to - std::max(rows.from, from) < 4 * pixel) continue;
        if (rows.from > from) seen.push_back({from, rows.from + pixel});
        from = rows.to - pixel;
    }
    if (from < view.most.y) seen.push_back({from, view.most.y + 1});
    return seen;
}

void Backdrop::DrawSky(Canvas& canvas, const Bounds& view, const Rect& seen) const {
    const auto& page = sheet->texture;
    const Vector2 size{float(page->width) / pixelsPerUnit, float(page->height) / pixelsPerUnit}, whole = view.Size();
    const float fit = std::max(whole.x / size.x, whole.y / size.y);
    constexpr float seam = 0.04f;  // of the sheet, at either side
    const float left = view.Center().x - size.x * fit / 2;
    const float most = std::max(size.x * fit * (0.5f - seam) - whole.x / 2, 0.0f);
    DrawSheet(canvas, {left + std::clamp(aside * whole.x, -most, most), view.most.y - size.y * fit},
              fit / pixelsPerUnit, seen);
}

void Backdrop::Draw(Canvas& canvas) {
    if (!sheet) return;
    const auto view = canvas.camera->View(std::abs(canvas.camera->gameObject->Position().z - gameObject->Position().z));
    const auto& page = sheet->texture;
    const float pixel = 1 / pixelsPerUnit;
    const Vector2 size{float(page->width) * pixel, float(page->height) * pixel};
    const Vector2 corner = CornerSeenFrom(view.Center());
    const int first = int(std::floor((view.least.x - corner.x) / size.x)),
              last = int(std::floor((view.most.x - corner.x) / size.x));
    for (auto& rows : RowsSeen(view, 1 / canvas.camera->PixelsPerUnit({}))) {
        const Rect seen{view.least.x - 1, rows.from, view.Size().x + 2, rows.to - rows.from};
        if (speed == 0) DrawSky(canvas, view, seen);
        else
            for (Rect copy{corner.x + float(first) * size.x, corner.y, size.x, size.y}; copy.x <= view.most.x;
                 copy.x = copy.Right()) {
                DrawSheet(canvas, {copy.x, copy.y}, pixel, seen);
                DrawBeyond(canvas, copy, seen);
            }
    }
    if (speed == 0) return;
    swayed += float(Time::NowExact() - std::exchange(drawnAt, Time::NowExact())) * windSpeed;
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
        float own = float(i) * 1.7f + float(copy) * 2.3f, time = swayed;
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

template const Type* TypeOf<Ref<Sheet>>();

}
