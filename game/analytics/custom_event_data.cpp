/*
 * Keeps an event's values as a list of keys and values, and writes them as one JSON object in that
 * order. The setters end in Add, which searches the list from the front and either replaces the
 * value in place or appends it, so a key appears once.
 */
#include "game/analytics/custom_event_data.h"
#include "engine/core/json.h"
#include "game/config/hero_config.h"

namespace services {

CustomEventData::CustomEventData(config::CharacterName hero) { AddHeroName(ToText(hero)); }

CustomEventData& CustomEventData::Add(std::string_view key, Value value) {
    auto known = std::find_if(data.begin(), data.end(), [&](auto& entry) { return entry.first == key; });
    if (known == data.end()) data.emplace_back(key, std::move(value));
    else known->second = std::move(value);
    return *this;
}

CustomEventData& CustomEventData::RemovePlayingTime() {
    std::erase_if(data, [](auto& entry) { return entry.first == "playingTime"; });
    return *this;
}

std::string CustomEventData::Show(std::string_view key) const {
    // A value that isn't text makes std::get throw std::bad_variant_access.
    for (auto& [name, value] : data)
        if (name == key) return std::get<std::string>(value);
    Raise(ErrorKind::MissingKey, "the event has no " + std::string(key));
}

std::string CustomEventData::Json() const {
    std::string text = "{";
    for (auto& [key, value] : data) {
        // More than the brace means that an entry came before.
        if (text.size() > 1) text += ',';
        text += json::From(key) + ':' + std::visit([](auto& held) { return json::From(held); }, value);
    }
    return text + '}';
}

CustomEventData& CustomEventData::AddSkillId(int skillId, int index) {
    return Add("skillId" + std::to_string(index), skillId);
}

CustomEventData& CustomEventData::AddVisualName(Text visualName, int index) {
    // Index 0 gives visualName0, and -1 gives plain visualName.
    return Add(index < 0 ? "visualName" : "visualName" + std::to_string(index), visualName);
}

}
