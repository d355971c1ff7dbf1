/*
 * Keeps two separate lists of tutorial ids, the completed ones and those whose items were given,
 * and enters an id in either list only once.
 */
#pragma once
#include "engine/core/describe.h"

namespace tutorial {
using namespace engine;

class TutorialData : public Object {
    RECORD(TutorialData)
    FIELD(std::vector<int>, listIdsComplete);
    FIELD(std::vector<int>, listIdsReceivePrepareData);  // whose items were handed out

    bool HasCompletedTutorial(int id) const { return std::ranges::count(listIdsComplete, id) > 0; }
    void AddTutorialComplete(int id) {
        if (!HasCompletedTutorial(id)) listIdsComplete.push_back(id);
    }
    bool HasReceivePrepareData(int id) const { return std::ranges::count(listIdsReceivePrepareData, id) > 0; }
    // Marks the id and hands out nothing itself; repeating the call changes nothing.
    void ReceivePrepareData(int id) {
        if (!HasReceivePrepareData(id)) listIdsReceivePrepareData.push_back(id);
    }
};

}
