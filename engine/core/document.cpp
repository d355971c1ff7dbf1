#include "engine/core/document.h"
#include "engine/core/text.h"
#include <charconv>

namespace engine {

static const Document& None() {
    static const Document none;
    return none;
}

static Document ReadValue(json::Reader& in) {
    switch (in.Next()) {
        case '{': {
            Document::Map map;
            in.Members([&](std::string_view key) { map[key] = ReadValue(in); });
            return map;
        }
        case '[': {
            Document::List list;
            in.Elements([&](int) { list.push_back(ReadValue(in)); });
            return list;
        }
        case '"': return in.Text();
    }
    if (in.Word("null")) return {};
    if (in.Word("true")) return true;
    if (in.Word("false")) return false;
    auto text = in.Number();
    std::int64_t whole = 0;
    auto* end = text.data() + text.size();
    if (auto [last, error] = std::from_chars(text.data(), end, whole); error == std::errc() && last == end)
        return whole;
    double real = 0;
    if (std::from_chars(text.data(), end, real).ec != std::errc())
        in.Fail("the number " + std::string(text) + " does not fit");
    return real;
}

Document Document::Parse(std::string_view text, std::string_view source) {
    json::Reader in(text, source);
    Document document = ReadValue(in);
    in.End();
    return document;
}

const Document::Map& Document::Members() const {
    static const Map empty;
    auto* map = std::get_if<Map>(&value);
    return map ? *map : empty;
}
const Document::List& Document::Elements() const {
    static const List empty;
    auto* list = std::get_if<List>(&value);
    return list ? *list : empty;
}
const Document& Document::operator[](std::string_view name) const {
    auto* found = Members().Find(name);
    return found ? *found : None();
}
const Document& Document::operator[](int position) const {
    if (position < 0 || position >= Count()) return None();
    if (IsList()) return Elements()[std::size_t(position)];
    for (auto& member : Members())
        if (position-- == 0) return member.second;
    return None();
}
const Document& Document::At(std::string_view name) const {
    if (auto* found = Members().Find(name)) return *found;
    Raise(ErrorKind::MissingKey, "no member \"" + std::string(name) + "\"");
}
const Document& Document::At(int position) const {
    if (position < 0 || position >= Count())
        Raise(ErrorKind::Index, "no place " + std::to_string(position) + " among " + std::to_string(Count()));
    return (*this)[position];
}
const Document& Document::FindIgnoringCase(std::string_view name) const {
    for (auto& [key, member] : Members())
        if (SameIgnoringCase(key, name)) return member;
    return None();
}

bool Document::Bool(bool missing) const {
    auto* b = std::get_if<bool>(&value);
    return b ? *b : missing;
}
int Document::Whole(int missing) const { return int(std::clamp<std::int64_t>(Long(missing), INT32_MIN, INT32_MAX)); }
std::int64_t Document::Long(std::int64_t missing) const {
    if (auto* whole = std::get_if<std::int64_t>(&value)) return *whole;
    auto* real = std::get_if<double>(&value);
    return real ? ToWhole<std::int64_t>(*real) : missing;
}
double Document::Real(double missing) const {
    if (auto* whole = std::get_if<std::int64_t>(&value)) return double(*whole);
    auto* real = std::get_if<double>(&value);
    return real ? *real : missing;
}
std::string Document::Text(std::string_view missing) const {
    if (auto* text = std::get_if<std::string>(&value)) return *text;
    if (auto* yes = std::get_if<bool>(&value)) return ToText(*yes);
    if (auto* whole = std::get_if<std::int64_t>(&value)) return std::to_string(*whole);
    if (auto* real = std::get_if<double>(&value)) return ToText(*real);
    return std::string(missing);
}

Document& Document::Member(std::string_view name) {
    if (IsNone()) value = Map();
    if (!IsMap())
        Raise(ErrorKind::InvalidOperation, "a value without members cannot take \"" + std::string(name) + "\"");
    return std::get<Map>(value)[name];
}
Document& Document::Set(std::string_view name, Document member) {
    Member(name) = std::move(member);
    return *this;
}
Document& Document::Add(Document element) {
    if (IsNone()) value = List();
    if (!IsList()) Raise(ErrorKind::InvalidOperation, "only a list takes elements");
    std::get<List>(value).push_back(std::move(element));
    return *this;
}
Document& Document::Remove(std::string_view name) {
    if (IsMap()) std::get<Map>(value).Remove(name);
    return *this;
}
Document& Document::Remove(int position) {
    if (IsMap()) {
        for (auto& member : Members())
            if (position-- == 0) {
                Remove(std::string(member.first));
                break;
            }
    } else if (position >= 0 && position < Count()) {
        auto& list = std::get<List>(value);
        list.erase(list.begin() + position);
    }
    return *this;
}

static void Write(std::string& out, const Document& d) {
    bool first = true;
    auto comma = [&] {
        if (!std::exchange(first, false)) out += ',';
    };
    if (d.IsMap()) {
        out += '{';
        for (auto& [key, member] : d.Members()) {
            comma();
            json::WriteText(out, key);
            out += ':';
            Write(out, member);
        }
        out += '}';
    } else if (d.IsList()) {
        out += '[';
        for (auto& element : d.Elements()) {
            comma();
            Write(out, element);
        }
        out += ']';
    } else if (d.IsText()) json::WriteText(out, d.Text());
    else if (d.IsBool()) out += d.Bool() ? "true" : "false";
    else if (d.IsWhole()) json::WriteNumber(out, d.Long());
    else if (d.IsNumber()) json::WriteNumber(out, d.Real());
    else out += "null";
}
std::string Document::ToJson() const {
    std::string out;
    Write(out, *this);
    return out;
}

void Document::ReadRow(const Type* type, void* row) const {
    for (auto& [key, cell] : Members()) {
        auto* field = type->Find(key);
        if (!field || field->readOnly || field->ignored) continue;
        auto kind = field->type()->kind;
        field->Change(row, [&](void* place) {
            if (kind == Kind::Text) {
                *static_cast<std::string*>(place) = cell.Text();
                return;
            }
            bool cut = cell.IsNumber() && !cell.IsWhole() && kind >= Kind::Int8 && kind <= Kind::UInt64;
            json::Read(field->type(), place, cut ? std::to_string(cell.Whole()) : cell.ToJson(), key);
        });
    }
}

}
