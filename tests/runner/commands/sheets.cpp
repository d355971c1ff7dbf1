// Contact sheets: NAME-1.png and so on.
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "engine/scene/assets.h"
#include "engine/render/clips.h"
#include "engine/render/screen.h"
#include "engine/scene/loop.h"
#include "engine/scene/scenes.h"
#include "engine/ui/widgets.h"
#include <fmt/format.h>

namespace runner {
namespace {

using namespace engine;

// Pictures of rows and columns, one after another, each in a scene of its own.
class Sheets {
public:
    // Keeps the size of the screen, then makes it as large as the whole sheet, since a picture is
    // taken of the screen. Half the sheet's height as the camera's size makes one unit one pixel:
    // ten rows of 160 give 800 for a height of 1600. The names get a panel of great depth, so that
    // they lie over the drawings.
    Sheets(const std::string& file, int columns, int rows, float cell)
        : columns(columns),
          rows(std::size_t(rows)),
          cell(cell),
          file(file),
          width(Screen::Width()),
          height(Screen::Height()) {
        Assets::Put("Scenes/Sheet", ".template.json",
                    fmt::format(R"({{"children": [
            {{"name": "Camera", "components": {{"Camera": {{"size": {}, "clear": "Color", "background": "#8d84a6"}}}}}},
            {{"name": "Names", "components": {{"Panel": {{"depth": 1000}}}}}}]}})",
                                cell * float(rows) / 2));
        Screen::Resize(int(cell) * columns, int(cell) * rows);
    }
    // Later commands find the screen as it was before the sheet.
    ~Sheets() { Screen::Resize(width, height); }

    // Loading the scene anew clears away the drawings of the picture before; the frame lets it
    // come up before anything is put into it.
    void Begin() {
        Scenes::Load("Sheet");
        Frame();
    }
    // Counts from the middle of the screen, where the camera looks. With 10 by 10 cells of 160,
    // row 0 and column 0 give (-800, 640). The row is taken modulo rows, so a running index will
    // do: row 12 lands where row 2 does, at y 320.
    Vector2 Corner(std::size_t row, int column) const {  // the left lower one
        return {cell * (float(column) - float(columns) / 2), cell * (float(rows) / 2 - 1 - float(row % rows))};
    }
    void Write(Vector2 corner, const std::string& text) {
        auto name = GameObject::New("Name", Scenes::Find("Names"))->Add<Label>();
        name->text = text;
        name->pivot = Pivot::Left;
        name->fit = LabelFit::Shrink;
        // Leaves 6 pixels free at either side of the cell; a longer name shrinks to fit instead of
        // running into the next cell.
        name->SetSize(int(cell) - 12, 30);
        name->gameObject->SetLocalPosition({corner.x + 6, corner.y + cell - 18});
    }
    void End() { SavePicture(fmt::format("{}-{}", file, ++count)); }

    const int columns;
    const std::size_t rows;
    const float cell;

private:
    std::string file;
    int width, height, count = 0;
};

// Holds the fighter still at one moment of the clip. Speed or time scale is 0, so that the time
// that passes before the picture doesn't move the pose on. A skeletal player goes first; all
// others are taken to have a ClipPlayer.
void ShowPose(const Ref<GameObject>& fighter, const Ref<Clip>& clip, float seconds) {
    if (auto skeletal = fighter->Get<SkeletalPlayer>()) {
        skeletal->timeScale = 0;
        skeletal->Set(clip->name, false)->time = seconds;
        return;
    }
    auto player = fighter->Get<ClipPlayer>();
    auto state = player->Find(clip->name);
    state->speed = 0;
    state->time = seconds;
    player->Play(clip->name);
}

void DrawClips(const std::string& model, const std::string& file) {
    auto fighter = Assets::Load<GameObject>(model);
    // The player is asked for only if the model was loaded; a model without one ends in the same
    // failure as a missing model.
    auto player = fighter ? fighter->Get<PosePlayer>() : Ref<PosePlayer>();
    if (!player) Fail("there is no model \"" + model + "\"");
    Sheets sheets(file, 10, 10, 160);
    float scale = fighter->Get<SkeletalPlayer>() ? 32 : 50;
    auto& all = player->clips->clips;
    // One picture for each ten clips: 23 clips make three, the last with three rows.
    for (std::size_t first = 0; first < all.size(); first += sheets.rows) {
        sheets.Begin();
        for (std::size_t row = first; row < std::min(all.size(), first + sheets.rows); ++row) {
            auto& clip = all[row];
            sheets.Write(sheets.Corner(row, 0), clip->name);
            // A loop ends where it begins, so its end is left out: one second in ten columns gives
            // steps of 0.1 and stops at 0.9. Any other clip is cut into nine steps, so that the
            // last column shows its very end.
            float step = clip->length / float(clip->wrap == WrapMode::Loop ? sheets.columns : sheets.columns - 1);
            for (int column = 0; column < sheets.columns; ++column) {
                // Each cell needs a fighter of its own, as one can hold only one pose at a time.
                auto copy = Copy(fighter);
                copy->SetLocalScale({scale, scale, 1});
                copy->SetLocalPosition(sheets.Corner(row, column) + Vector2{sheets.cell * 0.42f, 20});
                ShowPose(copy, clip, step * float(column));
            }
        }
        Pass(0.03f);
        sheets.End();
    }
}

// An empty folder is a failure, since the loops over the paths would otherwise end without a
// picture or a word.
std::vector<std::string> Below(const std::string& folder) {
    auto paths = Assets::Folder(folder);
    if (paths.empty()) Fail("there is nothing below \"" + folder + "\"");
    return paths;
}

void DrawEffects(const std::string& folder, const std::string& file) {
    // Must rise from left to right, because the waits below are the differences between
    // neighbours.
    constexpr std::array moments{0.05f, 0.1f, 0.16f, 0.25f, 0.4f, 0.65f, 1.0f, 1.5f};
    Sheets sheets(file, int(moments.size()), 8, 200);
    auto paths = Below(folder);
    for (std::size_t first = 0; first < paths.size(); first += sheets.rows) {
        sheets.Begin();
        // All are shown at once, each begun as long ago as it says.
        for (std::size_t moment = moments.size(); moment-- > 0;) {
            for (std::size_t row = first; row < std::min(paths.size(), first + sheets.rows); ++row) {
                Vector2 corner = sheets.Corner(row, int(moment));
                float scale = paths[row].find("/Screen/") == std::string::npos ? 48 : 0.5f;
                auto copy = Copy(Assets::Load<GameObject>(paths[row]));
                copy->SetLocalScale({scale, scale, 1});
                copy->SetLocalPosition(corner + Vector2{sheets.cell / 2, sheets.cell * 0.3f});
                if (moment == 0) sheets.Write(corner, paths[row]);
            }
            // The last column begins first and waits for the others: 0.5 seconds pass after the
            // copies for 1.5, then 0.35 after those for 1.0, and so on, down to 0.05 after the
            // first column. The waits add up to 1.5, so each copy has its own age when the picture
            // is taken.
            Pass(moments[moment] - (moment > 0 ? moments[moment - 1] : 0));
        }
        sheets.End();
    }
}

void DrawTemplates(const std::string& folder, const std::string& file) {
    Sheets sheets(file, 5, 5, 300);
    auto paths = Below(folder);
    std::size_t cells = sheets.rows * std::size_t(sheets.columns);
    for (std::size_t first = 0; first < paths.size(); first += cells) {
        sheets.Begin();
        for (std::size_t i = first; i < std::min(paths.size(), first + cells); ++i) {
            // The column can use i itself, because first is a multiple of 25 and so of the five
            // columns: i = 32 has first = 25 and lands in row 1, column 2.
            Vector2 corner =
                sheets.Corner((i - first) / std::size_t(sheets.columns), int(i % std::size_t(sheets.columns)));
            // The piece is hung below a place of its own, so that scaling, moving and clipping
            // leave the piece's own transform alone.
            auto place = GameObject::New("Piece");
            auto panel = place->Add<Panel>();
            auto piece = Copy(Assets::Load<GameObject>(paths[i]), place);
            piece->SetActive(true);
            if (auto cover = piece->Find("Cover")) cover->Destroy();  // it would darken the others too
            // An empty label would show nothing; the filling comes before the measuring, so that
            // the bounds count it.
            for (auto& label : piece->AllBelow<Label>())
                if (label->text.empty()) label->text = "Lantern";
            Rect size = Widget::BoundsOf(piece, place);
            // Only ever shrinks. A piece of 600 by 200 in a cell of 300 gets min(1, 270 / 600, 240
            // / 200) = 0.45. The lower bound of 1 keeps an empty size from dividing by zero.
            float scale = std::min({1.0f, (sheets.cell - 30) / std::max(size.width, 1.0f),
                                    (sheets.cell - 60) / std::max(size.height, 1.0f)});
            place->SetLocalScale({scale, scale, 1});
            // Puts the middle of the bounds, not the piece's origin, into the middle of the cell,
            // 12 lower to leave room for the name.
            place->SetLocalPosition(corner + Vector2{sheets.cell / 2, sheets.cell / 2 - 12} - size.Center() * scale);
            panel->clipping = Clipping::Clip;
            // The region is measured before scaling, so the cell is divided by the scale: at 0.45
            // a side of 667 comes out as 300 on the sheet. What reaches beyond it is cut off and
            // can't cover the neighbours.
            float side = sheets.cell / scale;
            panel->region = {size.Center().x - side / 2, size.Center().y - side / 2, side, side};
            sheets.Write(corner, paths[i]);
        }
        Pass(0.5f);
        sheets.End();
    }
}

const ScriptCommand clips("clips MODEL NAME", "a sheet of all clips of a model, a row for each",
                          [](const Words& words) { DrawClips(words[0], words[1]); });

const ScriptCommand effects("effects FOLDER NAME", "a sheet of all effects below a folder, with their moments",
                            [](const Words& words) { DrawEffects(words[0], words[1]); });

const ScriptCommand templates("templates FOLDER NAME", "a sheet of all pieces of the interface below a folder",
                              [](const Words& words) { DrawTemplates(words[0], words[1]); });

}
}
