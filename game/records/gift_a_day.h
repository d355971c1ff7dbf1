#pragma once
#include "engine/core/describe.h"

namespace live {
using namespace engine;

// What brings one gift a date, wherever the clock goes meanwhile.
class GiftADay : public Object {
    RECORD(GiftADay)
    FIELD(int, timeGenerate) = 0;  // it began; no date before that brings one
    FIELD(int, lastTimeClaim) = 0;
    FIELD(std::vector<int>, datesOfGifts);  // as day numbers

    bool IsGiftDue() const;
    void NoteGift();  // of today
};

}
