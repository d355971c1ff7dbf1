#pragma once
#include "engine/core/callback.h"

namespace engine {

// A tree of JSON values on a server, reached by paths such as "corpses/corpseList/7".
// Each call answers once, later and on the main thread: with false or none when it failed or was cancelled.
class RealtimeDatabase : public Object {
public:
    using Done = Callback<bool>;
    using Answer = Callback<std::optional<std::string>>;  // raw JSON; "null" where nothing is stored

    virtual void SetJson(const std::string& path, const std::string& json, Done done) = 0;  // replaces all below
    virtual void Read(const std::string& path, Answer answer) = 0;
    virtual void ReadFirst(const std::string& path, int children, Answer answer) = 0;
    virtual void Remove(const std::string& path, Done done) = 0;
};

}
