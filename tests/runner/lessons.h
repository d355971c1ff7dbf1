#pragma once
#include <string>

namespace runner {

// The account's heroes count as having had all lessons. Call it before the tap on the title.
void SkipLessons();

// One move of a willing pupil: he taps a line away, does what a pointer asks, or else walks on and fights.
void FollowLesson(bool byKeyboard = false);

bool IsLedByLesson();     // and not only by a hint
std::string PointedAt();  // the kind of anchor, while a pointer is shown
bool IsDialogShown();

}
