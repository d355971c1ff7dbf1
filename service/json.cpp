#include "service/json.h"
#include "service/callers.h"

namespace service {

using boost::json::object;
using boost::json::value;

value Parsed(std::string_view json) {
    boost::json::parse_options options;
    options.max_depth = 100;
    boost::system::error_code error;
    value parsed = boost::json::parse(json, error, {}, options);
    if (error) throw badRequest;
    return parsed;
}

object ParsedObject(std::string_view json) {
    value parsed = Parsed(json);
    if (!parsed.is_object()) throw badRequest;
    return std::move(parsed.get_object());
}

std::int64_t NumberIn(const object& object, std::string_view member) {
    const value* found = object.if_contains(member);
    if (!found || !found->is_number()) return 0;
    boost::system::error_code inexact;
    return found->to_number<std::int64_t>(inexact);
}

}
