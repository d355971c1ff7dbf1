#pragma once
#include <boost/json.hpp>
#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

namespace service {

// JSON texts that others have sent, read with a bound on their depth. A text can take fifty times its size when it is
// parsed, and long to be sorted by its names, so of what callers send only the wanted members are kept.
// Whatever isn't JSON, or no object where one is asked for, raises Denied.
bool IsEmpty(std::string_view json);  // null, {} or []
boost::json::object MembersOf(std::string_view json,
                              const std::vector<std::string_view>& wanted);  // also of an object among them

// Hands over the members of an object that is known to be sound, as its text has them. There may be 100,000.
using TakeMember = std::function<void(std::string_view name, std::string_view value)>;
void ReadMembers(std::string_view object, const TakeMember& take);

// What the operator or the service itself has written, or is short.
boost::json::value Parsed(std::string_view json);
boost::json::object ParsedObject(std::string_view json);
std::int64_t NumberIn(const boost::json::object& object, std::string_view member);  // 0 without one

}
