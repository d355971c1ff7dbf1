#pragma once
#include "engine/core/describe.h"

// For walks through all that a record holds.
namespace engine {

// A part with its type. Only the fields of records have names.
using SeePart = FunctionRef<void(const Type* type, void* part, std::string_view name)>;

// The elements of a container, the fields that lie in a record, or the record behind a handle, by its actual type.
inline void EachPart(const Type* whole, void* value, SeePart see) {
    auto seeElement = [&](std::string_view, const void* element) {
        see(whole->element(), const_cast<void*>(element), {});
    };
    switch (whole->kind) {
        case Kind::List:
        case Kind::Map:
        case Kind::Optional: return whole->each(value, seeElement);
        case Kind::Record:
            for (const Field& field : whole->fields)
                if (!field.get && !field.readOnly)
                    see(field.type(), static_cast<char*>(value) + field.offset, field.name);
            return;
        case Kind::Handle:
            if (const Object* held = whole->held(value)) {
                const Type* actual = Type::Of(*held) ? Type::Of(*held) : whole->element();
                see(actual, actual->fromObject(const_cast<Object*>(held)), {});
            }
            return;
        default: return;
    }
}

}
