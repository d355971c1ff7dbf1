#pragma once
#include "engine/scene/context.h"
#include <string_view>

namespace app {
using namespace engine;

// Enters a feature's signals, commands and mediators into the application's context. It stands beside their code:
//     static const app::Feature runes("runes", BindRunes);
// Features are bound in the order of their names, and no two have the same.
class Feature {
public:
    using Binder = void (*)(Context&);
    Feature(std::string_view name, Binder bind);

    static void BindAll(Context& context);
    static void Bind(std::string_view name, Context& context);  // one alone, for tests
};

}
