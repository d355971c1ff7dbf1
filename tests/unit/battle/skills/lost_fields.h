#pragma once
#include "engine/core/json.h"
#include <boost/pfr.hpp>

// Every value in a record, whether texts know it or not.
template <class T>
std::string ValuesOf(const T& value) {
    std::string all;
    if constexpr (std::is_enum_v<T>) all = engine::ToText(value);
    else if constexpr (fmt::is_formattable<T>::value) all = fmt::format("{}", value);
    else if constexpr (requires { value->name; }) all = value ? value->name : "none";
    else if constexpr (engine::isList<T>)
        for (auto& element : value) all += ValuesOf(element);
    else boost::pfr::for_each_field(value, [&](const auto& member) { all += ValuesOf(member); });
    return all + " ";
}

// Records of skill data mark a field with the types (of frames, of modifiers) for which it counts. `make` is given one
// and the JSON of the field, and gives the ValuesOf what it makes of them. Lost are those whose value changes nothing.
template <class Type, class Make>
std::vector<std::string> LostFields(const engine::Type* record, Make make) {
    using engine::Kind;
    const std::map<Kind, std::array<const char*, 2>> different{{Kind::Bool, {"false", "true"}},
                                                               {Kind::Int32, {"30", "60"}},
                                                               {Kind::Float, {"30", "60"}},
                                                               {Kind::Enum, {"1", "2"}},
                                                               {Kind::Text, {R"("Fx/a")", R"("Fx/b")"}},
                                                               {Kind::Record, {R"({"x": 1})", R"({"x": 2})"}}};
    std::vector<std::string> lost;
    for (const engine::Field& field : record->fields) {
        auto values = different.find(field.type()->kind);
        if (values == different.end() || std::string_view(field.name).ends_with("String")) continue;
        auto madeWith = [&](Type type, const char* value) {
            return make(type, fmt::format(R"("{}": {})", field.name, value));
        };
        for (const std::any& mark : field.marks)
            if (auto* type = std::any_cast<Type>(&mark))
                if (madeWith(*type, values->second[0]) == madeWith(*type, values->second[1]))
                    lost.push_back(field.name);
    }
    return lost;
}
