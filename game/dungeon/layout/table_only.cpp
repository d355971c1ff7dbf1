/*
 * Supplies the refusals of the layout made of rows: a question the rows can't answer raises
 * NotImplemented, and an activator with an unknown name raises BadData.
 */
#include "game/dungeon/layout/table_only.h"
#include "game/config/monster_config.h"

namespace dungeon {

void NotInTables(std::string_view what) {
    Raise(ErrorKind::NotImplemented, "A layout made of tables alone has no " + std::string(what));
}

std::string StageActivatorAdapter::ClassName() const {
    if (row.name != "HeroPosition")
        Raise(ErrorKind::BadData, "Not recognized stage activator of name '" + row.name + "'");
    return Configs::StageActivatorClass(row.name);
}

// The callback has no name because it isn't called: the routine ends after one frame.
Routine DungeonConfigAdapter::WaitForLoadDungeon(Callback<>) { co_yield EndOfFrame{}; }

std::vector<config::MonsterId> DungeonConfigAdapter::FindMonsterIdsSpawnInDungeon(int) const {
    NotInTables("monsters");
}

}
