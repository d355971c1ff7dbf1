/*
 * Parses the condition texts of a goal into records. PropertyText cuts the text at its spaces
 * once, and splits a part into name and value only on request, so that a bad part fails inside the
 * Try that knows its label.
 */
#include "game/config/quests/quest_rows.h"
#include "engine/core/text.h"

namespace config {
namespace {

struct Part {
    std::string name, value;
};

// The parts of a condition's text, each read when it is asked for.
class PropertyText {
public:
    explicit PropertyText(const std::string& text) : tokens(Split(text, " ")) {}

    Part At(std::size_t place) const {
        if (place >= tokens.size()) Raise(ErrorKind::Index, fmt::format("there is no part {}", place + 1));
        const auto sides = Split(tokens[place], "=");
        if (sides.size() < 2) Raise(ErrorKind::BadData, "'" + tokens[place] + "' has no '='");
        return {sides[0], sides[1]};
    }
    int Number(std::size_t place) const { return ToNumber<int>(At(place).value); }
    std::vector<std::string> List(std::size_t place) const {
        auto texts = Split(At(place).value, ";");
        // An empty value, as in "cookies=", gives an empty list and not one with a blank text.
        std::erase(texts, "");
        return texts;
    }

private:
    std::vector<std::string> tokens;
};

}

void GoalItem::ParsePropertiesString() {
    // Conditions have no id of their own: goal 7 with two of them gets {7, 7}.
    PropertyIds.assign(properties.size(), id);
    PropertyItems.clear();
    for (auto& property : properties) {
        const PropertyText text(property);
        PropertyItem item{.id = id};
        item.Group = Try(property, "group", [&] { return text.Number(0); });
        item.cookies = Try(property, "cookies", [&] { return text.List(1); });
        // The third part serves twice: "gt=5" gives the rule by its name and the value 5.
        item.activationRule = Try(property, "activation rule", [&] { return text.At(2).name; });
        item.activationValue = Try(property, "activation value", [&] { return text.Number(2); });
        item.initValue = Try(property, "init value", [&] { return text.Number(3); });
        // The tags aren't kept, but a text without a fifth part raises here.
        Try(property, "tags", [&] { return text.List(4); });
        PropertyItems.push_back(std::move(item));
    }
}

}
