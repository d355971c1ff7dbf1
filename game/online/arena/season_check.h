#pragma once
#include "game/online/arena/arena_functions.h"

namespace online {

// How a join ended.
class ArenaJoinNewSeasonCallBack : public Object {
public:
    ArenaJoinNewSeasonCallBack(bool success, online::StatusCode status, std::string message,
                               Ref<online::JoinSeasonResult> result)
        : Success(success), StatusCode(status), Message(std::move(message)), JoinSeasonResult(std::move(result)) {}
    bool Success;
    online::StatusCode StatusCode;
    std::string Message;
    Ref<online::JoinSeasonResult> JoinSeasonResult;
};

// To be told why a question about the hero's season was refused. When it is over, the next visit joins the new one.
void NoteRefusal(StatusCode status);

}
