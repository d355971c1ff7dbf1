/*
 * Keeps a table of binding functions by name, which Feature objects fill as they are constructed
 * and BindAll() or Bind() applies to a context.
 */
#include "game/app/feature.h"
#include <map>

namespace app {

// Made at first use, so static features in other files can enter themselves whatever their order
// of initialisation.
static std::map<std::string, Feature::Binder, std::less<>>& Features() {
    static std::map<std::string, Feature::Binder, std::less<>> byName;
    return byName;
}

Feature::Feature(std::string_view name, Binder bind) {
    if (!Features().emplace(name, bind).second)
        Raise(ErrorKind::InvalidOperation, "two features are called " + std::string(name));
}

void Feature::BindAll(Context& context) {
    for (auto& [name, bind] : Features()) bind(context);
}

void Feature::Bind(std::string_view name, Context& context) {
    auto found = Features().find(name);
    if (found == Features().end()) Raise(ErrorKind::MissingKey, "there is no feature " + std::string(name));
    found->second(context);
}

}
