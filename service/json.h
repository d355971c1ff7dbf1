#pragma once
#include <boost/json.hpp>
#include <cstdint>
#include <string_view>

namespace service {

// JSON texts that others have sent, read with a bound on their depth. A text can take fifty times its size when it is
// parsed, so large ones are only checked.
bool IsEmpty(std::string_view json);                      // null, {} or []; raises Denied for what isn't JSON
boost::json::value Parsed(std::string_view json);         // raises Denied for what isn't JSON
boost::json::object ParsedObject(std::string_view json);  // raises Denied for what is no JSON object
std::int64_t NumberIn(const boost::json::object& object, std::string_view member);  // 0 without one

}
