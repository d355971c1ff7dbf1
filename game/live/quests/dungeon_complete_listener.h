#pragma once

namespace live {

// Tells achievements and the campaign of a won dungeon: DungeonCompleteListener().OnDungeonCompleted(dungeonId)
struct DungeonCompleteListener {
    void OnDungeonCompleted(int dungeonId) const;
};

}
