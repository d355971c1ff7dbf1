#include "engine/ui/touch.h"
#include "game/config/monster_config.h"
#include "game/config/stat_rows.h"
#include "game/devtools/scene_pieces.h"

namespace devtools {
namespace {

// A button that fills an input with the id of a monster chosen by name, at the lowest level that he has.
class MonsterPicker : public Component {
    RECORD(MonsterPicker, Component)
    FIELD(Ref<TextInput>, id);

protected:
    void OnCreate() override { OnClick(gameObject).Add(this, &MonsterPicker::Open); }

private:
    void Open() {
        auto monsters = config::GetConfig<config::MonsterConfig>();
        std::vector<std::string> ids, names;
        for (auto& [key, row] : monsters->level_1_3_NORMAL) {
            const config::MonsterId monster(key);
            const std::string kind = fmt::format("{}_{}", monster.GroupId, monster.SubId);
            if (!ids.empty() && ids.back().starts_with(kind + "_")) continue;
            ids.push_back(key);
            names.push_back(kind + "  " + monsters->FindHeroAdvanceStats(monster.GroupId, monster.SubId)->name);
        }
        ChooseFrom("Monster", names, {this, [this, ids](int index) { id->SetText(ids[std::size_t(index)]); }});
    }
};
const Registered<MonsterPicker> registered;

}
}
