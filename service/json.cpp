/*
 * Reads JSON texts in three ways. For IsEmpty and MembersOf a parser reports each piece to Reader,
 * which keeps a few members and drops the rest without building the whole tree. ReadMembers walks
 * the text itself and hands out slices of it, unchecked. Parsed builds the full tree, and like the
 * first two answers broken text with badRequest.
 */
#include "service/json.h"
#include "service/callers.h"
#include <boost/json/basic_parser_impl.hpp>
#include <algorithm>
#include <array>
#include <utility>

namespace service {

using boost::json::object;
using boost::json::value;

static boost::json::parse_options Bounded() {
    boost::json::parse_options options;
    options.max_depth = 100;
    return options;
}

namespace {

// Keeps of a text whether its outermost value is empty, and the members that are wanted: of that value, and of an
// object among them.
struct Reader {
    using Error = boost::system::error_code;
    using Text = boost::json::string_view;
    static constexpr std::size_t max_object_size = SIZE_MAX, max_array_size = SIZE_MAX, max_key_size = SIZE_MAX,
                                 max_string_size = SIZE_MAX;

    const std::vector<std::string_view>& wanted;
    bool isEmpty = false;
    value outermost = {};
    // Index 0 belongs to the outermost value, 1 to one directly within it. As depth counts what is
    // open, the current index is depth - 1.
    std::array<object, 2> open = {};
    std::array<std::string, 2> names = {};  // of their members that come next
    std::string text = {};                  // whose end is still to come
    std::size_t depth = 0;

    bool Began() {
        // Elements of an array have no name: in {"a":{"level":1},"b":[7]} the 7 would otherwise be
        // kept under the "level" left over from a.
        if (depth < names.size()) names[depth].clear();
        ++depth;
        return true;
    }
    bool Ended(value ended, bool empty = false) {
        // Each value that ends overwrites this, and the outermost ends last, so its answer stays.
        isEmpty = empty;
        if (depth == 0) outermost = std::move(ended);
        else if (depth <= names.size() && std::ranges::count(wanted, names[depth - 1]))
            open[depth - 1][names[depth - 1]] = std::move(ended);
        return true;
    }
    bool Add(Text part) {
        if (depth <= names.size()) text += part;
        return true;
    }
    std::string Whole(Text last) {
        Add(last);
        return std::exchange(text, {});
    }

    bool on_document_begin(Error&) { return true; }
    bool on_document_end(Error&) { return true; }
    bool on_object_begin(Error&) { return Began(); }
    bool on_object_end(std::size_t size, Error&) {
        --depth;
        // Exchanged, so that the next object at this level starts empty. A deeper one is passed on
        // without members.
        return Ended(depth < open.size() ? std::exchange(open[depth], {}) : object(), size == 0);
    }
    bool on_array_begin(Error&) { return Began(); }
    bool on_array_end(std::size_t size, Error&) {
        --depth;
        // Even a wanted array arrives empty: [1,2] is kept as [].
        return Ended(boost::json::array(), size == 0);
    }
    bool on_key_part(Text part, std::size_t, Error&) { return Add(part); }
    bool on_key(Text last, std::size_t, Error&) {
        std::string name = Whole(last);
        if (depth <= names.size()) names[depth - 1] = std::move(name);
        return true;
    }
    bool on_string_part(Text part, std::size_t, Error&) { return Add(part); }
    bool on_string(Text last, std::size_t, Error&) { return Ended(value(Whole(last))); }
    bool on_number_part(Text, Error&) { return true; }
    bool on_int64(std::int64_t number, Text, Error&) { return Ended(number); }
    bool on_uint64(std::uint64_t number, Text, Error&) { return Ended(number); }
    bool on_double(double number, Text, Error&) { return Ended(number); }
    bool on_bool(bool flag, Error&) { return Ended(flag); }
    bool on_null(Error&) { return Ended(nullptr, true); }
    bool on_comment_part(Text, Error&) { return true; }
    bool on_comment(Text, Error&) { return true; }
};

}

static Reader Read(std::string_view json, const std::vector<std::string_view>& wanted) {
    boost::json::basic_parser<Reader> parser(Bounded(), wanted);
    boost::system::error_code error;
    // With false, nothing more is to come, so a text cut short is an error. Something behind the
    // value, as in {} {}, shows only in the count that was read.
    const std::size_t read = parser.write_some(false, json.data(), json.size(), error);
    if (error || read < json.size()) throw badRequest;
    return std::move(parser.handler());
}

// Reader refers to this empty list, which lives just until the end of the expression.
bool IsEmpty(std::string_view json) { return Read(json, {}).isEmpty; }

object MembersOf(std::string_view json, const std::vector<std::string_view>& wanted) {
    value read = Read(json, wanted).outermost;
    if (!read.is_object()) throw badRequest;
    return std::move(read.get_object());
}

void ReadMembers(std::string_view object, const TakeMember& take) {
    std::string_view lastText;
    std::string_view name;
    std::size_t value = 0;  // where that of this name begins
    int depth = 0;
    for (std::size_t i = 0; i < object.size(); ++i) {
        const char c = object[i];
        if (c == '"') {
            const std::size_t start = i + 1;
            // The character after a backslash is skipped, or an escaped quote would end the text
            // too early.
            for (++i; i < object.size() && object[i] != '"'; ++i) i += object[i] == '\\';
            lastText = object.substr(start, i - start);
        } else if (c == ':' && depth == 1) {
            name = lastText;
            value = i + 1;
        } else if (depth == 1 && (c == ',' || c == '}') && value) {
            // The slice keeps its spaces: {"a": 1,"b":[2,3]} gives a with " 1" and b with "[2,3]".
            // While value is 0 no name has come, so {} hands over nothing.
            take(name, object.substr(value, i - value));
        }
        // Counted last, so that the closing brace still meets depth 1 above and hands over the
        // last member.
        depth += (c == '{' || c == '[') - (c == '}' || c == ']');
    }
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
    // Thanks to the error code a number that is no whole 64-bit one, such as 2.5, gives 0 and
    // raises nothing.
    return found->to_number<std::int64_t>(inexact);
}

}
