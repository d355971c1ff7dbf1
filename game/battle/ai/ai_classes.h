#pragma once
#include "engine/core/ref.h"
#include <functional>
#include <string>

namespace battle {
using namespace engine;

// The classes of a family that the settings may name, each with the kind that it serves unless they say otherwise:
//     const ActionClasses classes{ActionClasses::Of<SeekAction>(ActionName::SEEK), …};
template <class Kind, class Base, class... Arguments>
struct AIClasses {
    struct Class {
        Kind kind;
        std::string name;
        std::function<Ref<Base>(Arguments...)> make;
    };

    AIClasses(std::initializer_list<Class> classes) : AIClasses(std::vector(classes)) {}
    explicit AIClasses(const std::vector<Class>& classes) { All().insert(All().end(), classes.begin(), classes.end()); }

    template <class T>
    static Class Of(Kind kind) {
        std::string name = TypeName(typeid(T));
        return Named<T>(kind, name.substr(name.rfind(':') + 1));
    }
    // For several that differ only in what their constructor is told besides.
    template <class T, class... More>
    static Class Named(Kind kind, std::string name, More... more) {
        return {kind, std::move(name),
                [=](Arguments... arguments) -> Ref<Base> { return Make<T>(arguments..., more...); }};
    }

    // The class that a row of the settings names; raises when there is no row or no such class.
    template <class Row>
    static const Class& Find(const Row* row) {
        if (!row) Raise(ErrorKind::MissingKey, "The settings name no class for this kind");
        for (const Class& known : All())
            if (known.name == row->className) return known;
        Raise(ErrorKind::MissingKey, "There is no class '" + row->className + "'");
    }

    static std::vector<Class>& All() {
        static std::vector<Class> all;
        return all;
    }
};

}
