#pragma once
#include "engine/core/callback.h"

namespace engine {

// How a call to the backend ended.
enum class CallEnd { Completed, Canceled, Faulted };

struct DatabaseAnswer {
    CallEnd end = CallEnd::Completed;
    std::string json = "null";                      // of a read; "null" where nothing is stored
    std::string message, innerMessage, innerTrace;  // of a fault

    explicit operator bool() const { return end == CallEnd::Completed; }
    static DatabaseAnswer Fault(std::string message) { return {CallEnd::Faulted, "null", std::move(message), {}, {}}; }
};

// A tree of JSON values on a server, reached by paths such as "corpses/corpseList/7".
// Each call answers once, later and on the main thread.
class RealtimeDatabase : public Object {
public:
    using Answer = Callback<DatabaseAnswer>;
    using Entries = std::vector<std::pair<std::string, std::string>>;  // paths and their JSON

    static Ref<RealtimeDatabase> At(const std::string& address = {});  // one tree serves all addresses

    virtual void SetJson(const std::string& path, const std::string& json, Answer answer) = 0;  // replaces all below
    virtual void Read(const std::string& path, Answer answer) = 0;
    virtual void ReadFirst(const std::string& path, int children, Answer answer) = 0;
    virtual void Update(const Entries& entries, Answer answer) = 0;  // all at once
    virtual void Remove(const std::string& path, Answer answer) = 0;
};

}
