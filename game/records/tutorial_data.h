#pragma once
#include "engine/core/describe.h"

namespace tutorial {
using namespace engine;

class TutorialData : public Object {
    RECORD(TutorialData)
    FIELD(std::vector<int>, listIdsComplete);
    FIELD(std::vector<int>, listIdsReceivePrepareData);  // whose items were handed out
};

}
