#include "service/json.h"
#include "service/callers.h"
#include <boost/json/basic_parser_impl.hpp>

namespace service {

using boost::json::object;
using boost::json::value;

static boost::json::parse_options Bounded() {
    boost::json::parse_options options;
    options.max_depth = 100;
    return options;
}

namespace {

// Keeps of a text only whether the last value that ended, the outermost, was empty.
struct Emptiness {
    using Error = boost::system::error_code;
    using Text = boost::json::string_view;
    static constexpr std::size_t max_object_size = SIZE_MAX, max_array_size = SIZE_MAX, max_key_size = SIZE_MAX,
                                 max_string_size = SIZE_MAX;

    bool isEmpty = false;

    bool Ended(bool empty) {
        isEmpty = empty;
        return true;
    }
    bool on_document_begin(Error&) { return true; }
    bool on_document_end(Error&) { return true; }
    bool on_object_begin(Error&) { return true; }
    bool on_object_end(std::size_t size, Error&) { return Ended(size == 0); }
    bool on_array_begin(Error&) { return true; }
    bool on_array_end(std::size_t size, Error&) { return Ended(size == 0); }
    bool on_key_part(Text, std::size_t, Error&) { return true; }
    bool on_key(Text, std::size_t, Error&) { return true; }
    bool on_string_part(Text, std::size_t, Error&) { return true; }
    bool on_string(Text, std::size_t, Error&) { return Ended(false); }
    bool on_number_part(Text, Error&) { return true; }
    bool on_int64(std::int64_t, Text, Error&) { return Ended(false); }
    bool on_uint64(std::uint64_t, Text, Error&) { return Ended(false); }
    bool on_double(double, Text, Error&) { return Ended(false); }
    bool on_bool(bool, Error&) { return Ended(false); }
    bool on_null(Error&) { return Ended(true); }
    bool on_comment_part(Text, Error&) { return true; }
    bool on_comment(Text, Error&) { return true; }
};

}

bool IsEmpty(std::string_view json) {
    boost::json::basic_parser<Emptiness> parser(Bounded());
    boost::system::error_code error;
    const std::size_t read = parser.write_some(false, json.data(), json.size(), error);
    if (error || read < json.size()) throw badRequest;
    return parser.handler().isEmpty;
}

value Parsed(std::string_view json) {
    boost::system::error_code error;
    value parsed = boost::json::parse(json, error, {}, Bounded());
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
