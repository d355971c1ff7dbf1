/*
 * Walks a described record from the outside in and renames the keys of its maps in place, one
 * character longer for the backend's database or one shorter on the way back. One walk serves both
 * directions: it is given the function that makes the new key, and whether a map of an unlisted
 * kind stops it. A map is emptied and filled again under its new keys, and its values are visited
 * after that, since they may hold maps of their own.
 */
#include "game/player_data/cloud/key_postfix.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "engine/core/record_walk.h"
#include <fmt/format.h>
#include <set>

namespace player_data {

namespace {

constexpr char postfix = '_';

// What the maps of stored records hold. Any other kind is a mistake in a new record.
const std::set<std::string_view> handledRecords = {
    "NodeProgress",        "EquipmentCollectData",    "BoostItemCollectData",
    "ActiveSkillRuneData", "SignatureSkillLevelData", "PassiveSkillLevelData",
    "DailyLoginData",      "AchievementItemData",     "MemoryShardCollectData",
    "DailyQuestStatus",    "PetCollectData",          "BaseKeyData",
    "CampaignQuestStatus", "BaseCompressedData",      "DailyChallengeProgress",
    "EventWarData"};

std::string NameOf(const Type* type) {
    switch (type->kind) {
        case Kind::Bool: return "Boolean";
        case Kind::Int32: return "Int32";
        case Kind::Int64: return "Int64";
        case Kind::Double: return "Double";
        case Kind::Text: return "String";
        case Kind::List: return "List<" + NameOf(type->element()) + ">";
        case Kind::Handle: return type->element ? NameOf(type->element()) : "Object";
        default: return type->name;
    }
}

bool IsHandled(const Type* element) {
    static const std::set<std::string_view> plain = {"Boolean", "Int32", "Int64", "Double", "List<Int32>"};
    std::string name = NameOf(element);
    return plain.contains(name) || handledRecords.contains(name);
}

class KeyWalk {
public:
    using NewKey = std::string (*)(std::string_view);
    KeyWalk(NewKey newKey, bool failsOnUnhandled) : newKey(newKey), failsOnUnhandled(failsOnUnhandled) {}

    // The keys go first. Refilling a map makes new places for its values, so pointers that
    // EachPart took before that would be stale.
    void Visit(const Type* type, void* value, std::string_view field = {}) {
        if (type->kind == Kind::Map && !type->names) RenameKeys(type, value, field);
        EachPart(type, value,
                 [&](const Type* partType, void* part, std::string_view name) { Visit(partType, part, name); });
    }

private:
    struct Entry {
        std::string key;
        Ref<Object> held = {};
        std::string value = {};  // as JSON, of what is no handle
    };

    // Works in two passes. All new keys are made while the map is still whole, so a key that
    // raises leaves this map as it was.
    void RenameKeys(const Type* type, void* map, std::string_view field) {
        if (!IsHandled(type->element())) return TellUnhandled(type, field);
        const Type* element = type->element();
        std::vector<Entry> entries;
        type->each(map, [&](std::string_view key, const void* value) {
            Entry& entry = entries.emplace_back(newKey(key));
            // The Ref keeps an object alive once the map is cleared, so the same object goes back.
            // An empty handle gets its new key but no object.
            if (element->kind != Kind::Handle) entry.value = json::Write(element, value, true);
            else if (const Object* held = element->held(value)) entry.held = Ref(const_cast<Object*>(held));
        });
        type->clear(map);
        for (const Entry& entry : entries) {
            void* place = type->grow(map, entry.key);
            if (element->kind != Kind::Handle) json::Read(element, place, entry.value);
            else if (entry.held) element->hold(place, entry.held);
        }
    }

    // When shortening, the map keeps its keys and the walk goes on into its values.
    void TellUnhandled(const Type* type, std::string_view field) const {
        std::string message = fmt::format("Missing logic to handle 'dictionary<string,{}>' with field name '{}'",
                                          NameOf(type->element()), field);
        LogError("{}", message);
        if (failsOnUnhandled) Raise(ErrorKind::NotSupported, message);
    }

    NewKey newKey;
    bool failsOnUnhandled;
};

std::string Longer(std::string_view key) { return std::string(key) + postfix; }
// Takes off the last character without looking at it: 12_ becomes 12, but a second walk would make
// that 1.
std::string Shorter(std::string_view key) {
    if (key.empty()) Raise(ErrorKind::BadData, "a stored key is empty");
    return std::string(key.substr(0, key.size() - 1));
}

}

void Appender::Walk(const Type* type, void* record) { KeyWalk(Longer, true).Visit(type, record); }
void RemovePostfixFromDictionaryKeys(const Type* type, void* record) { KeyWalk(Shorter, false).Visit(type, record); }

}
