#pragma once
#include "engine/core/json.h"
#include <variant>

namespace engine {

// A JSON value of any shape. Reading what isn't there gives an empty value, which reads as 0, false and "".
//     auto answer = Document::Parse(text);
//     int level = answer["hero"]["level"].Whole();
//     answer.Set("seen", true).Remove("hero");
class Document {
public:
    using List = std::vector<Document>;
    using Map = OrderedMap<Document>;

    Document() = default;
    Document(std::nullptr_t) {}
    Document(bool b) : value(b) {}
    template <std::integral N>
    Document(N n) : value(std::int64_t(n)) {}
    template <std::floating_point N>
    Document(N n) : value(double(n)) {}
    Document(std::string text) : value(std::move(text)) {}
    Document(std::string_view text) : value(std::string(text)) {}
    Document(const char* text) : value(std::string(text)) {}
    Document(List list) : value(std::move(list)) {}
    Document(Map map) : value(std::move(map)) {}
    static Document Parse(std::string_view text, std::string_view source = {});  // raises
    template <class T>
    static Document From(const T& record, bool typeHints = true) {
        return Parse(json::From(record, typeHints));
    }

    const Document& operator[](std::string_view name) const;
    const Document& operator[](const char* name) const { return (*this)[std::string_view(name)]; }
    const Document& operator[](int position) const;
    const Document& At(std::string_view name) const;  // raises when it is missing
    const Document& At(int position) const;
    const Document& FindIgnoringCase(std::string_view name) const;
    bool Has(std::string_view name) const { return Members().Contains(name); }
    const Map& Members() const;  // in the order of the text; empty when this is no record
    const List& Elements() const;
    int Count() const { return int(IsMap() ? Members().size() : Elements().size()); }

    bool IsNone() const { return value.index() == 0; }
    bool IsBool() const { return std::holds_alternative<bool>(value); }
    bool IsWhole() const { return std::holds_alternative<std::int64_t>(value); }
    bool IsNumber() const { return IsWhole() || std::holds_alternative<double>(value); }
    bool IsText() const { return std::holds_alternative<std::string>(value); }
    bool IsList() const { return std::holds_alternative<List>(value); }
    bool IsMap() const { return std::holds_alternative<Map>(value); }

    bool Bool(bool missing = false) const;
    int Whole(int missing = 0) const;  // toward zero, and clamped
    std::int64_t Long(std::int64_t missing = 0) const;
    double Real(double missing = 0) const;
    std::string Text(std::string_view missing = {}) const;  // of a number or truth value too

    Document& Set(std::string_view name, Document value);  // adds or replaces
    Document& Add(Document value);                         // to a list
    Document& Remove(std::string_view name);
    Document& Remove(int position);
    Document& Member(std::string_view name);  // added when it is missing

    std::string ToJson() const;
    template <class T>
    T To() const {
        return json::To<T>(ToJson());
    }
    template <class T>
    T Row() const {
        T row{};
        ReadRow(TypeOf<T>(), &row);
        return row;
    }

    // Sets members by name the way table rows are read: a text takes any number, a whole number drops its fraction.
    void ReadRow(const Type* type, void* row) const;

private:
    std::variant<std::monostate, bool, std::int64_t, double, std::string, List, Map> value;
};

}
