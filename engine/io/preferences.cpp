#include "engine/io/preferences.h"
#include "engine/io/files.h"
#include "engine/core/json.h"
#include "engine/core/guard.h"
#include "engine/core/time.h"
#include "engine/scene/assets.h"
#include "engine/scene/loop.h"

namespace engine {

static constexpr double flushDelay = 1, retryDelay = 30;  // in seconds of Time::Real()

struct StoredPreferences {
    RECORD(StoredPreferences)
    FIELD(OrderedMap<int>, ints);
    FIELD(OrderedMap<float>, floats);
    FIELD(OrderedMap<std::string>, texts);
};
static StoredPreferences values;
static bool loaded = false, changed = false, locked = false;  // locked: the file must not be replaced
static double due = 0;

class DefaultPreferences : public Object {
    RECORD(DefaultPreferences)
    FIELD(OrderedMap<int>, ints);
    FIELD(OrderedMap<std::string>, texts);
};
static Registered<DefaultPreferences> registered;

static std::string Path() { return files::Persistent() + "/preferences.json"; }

static StoredPreferences& Values() {
    if (loaded) return values;
    loaded = true;
    locked = false;
    std::string text;
    try {
        if (files::IsMissing(Path())) return values;
        text = files::ReadText(Path());
    } catch (const std::exception& error) {
        locked = true;
        LogError("preferences: {}", error.what());
        return values;
    }
    try {
        json::Into(values, text);
    } catch (const std::exception& error) {
        values = {};
        locked = true;
        LogError("preferences: {}: {}", Path(), error.what());
        Guard(LogLevel::Error, "preferences", [&] {
            LogError("preferences start anew, the old ones are kept in {}", files::MoveAside(Path()));
            locked = false;
        });
    }
    return values;
}

template <class V>
static const V* Find(OrderedMap<V> StoredPreferences::*kind, std::string_view key) {
    return (Values().*kind).Find(key);
}
template <class V>
static void Set(OrderedMap<V> StoredPreferences::*kind, std::string_view key, V value) {
    if (auto* old = Find(kind, key); old && *old == value) return;
    Preferences::DeleteKey(key);
    (values.*kind)[key] = std::move(value);
}

static bool IsStored(std::string_view key) {
    auto& v = Values();
    return v.ints.Find(key) || v.texts.Find(key) || v.floats.Find(key);
}
static const DefaultPreferences& Defaults() { return *Assets::Settings<DefaultPreferences>(); }

bool Preferences::HasKey(std::string_view key) {
    return IsStored(key) || Defaults().ints.Find(key) || Defaults().texts.Find(key);
}
std::string Preferences::GetString(std::string_view key, std::string_view otherwise) {
    auto* v = (IsStored(key) ? Values().texts : Defaults().texts).Find(key);
    return v ? *v : std::string(otherwise);
}
int Preferences::GetInt(std::string_view key, int otherwise) {
    auto* v = (IsStored(key) ? Values().ints : Defaults().ints).Find(key);
    return v ? *v : otherwise;
}
float Preferences::GetFloat(std::string_view key, float otherwise) {
    auto* v = Find(&StoredPreferences::floats, key);
    return v ? *v : otherwise;
}
bool Preferences::GetBool(std::string_view key, bool otherwise) { return GetInt(key, otherwise) == 1; }
void Preferences::SetString(std::string_view key, std::string_view value) {
    Set(&StoredPreferences::texts, key, std::string(value));
}
void Preferences::SetInt(std::string_view key, int value) { Set(&StoredPreferences::ints, key, value); }
void Preferences::SetFloat(std::string_view key, float value) { Set(&StoredPreferences::floats, key, value); }
void Preferences::DeleteKey(std::string_view key) {
    auto& v = Values();
    v.ints.Remove(key);
    v.floats.Remove(key);
    v.texts.Remove(key);
    if (!std::exchange(changed, true)) due = Time::Real() + flushDelay;
}

void Preferences::Flush() {
    if (!changed || locked) return;
    try {
        files::Write(Path(), json::From(values));
        changed = false;
    } catch (const std::exception& error) {
        LogError("preferences: {}", error.what());
        due = Time::Real() + retryDelay;
    }
}
static Loop::Part flushWhenDue(Loop::Events, 90, [] {
    if (changed && Time::Real() >= due) Preferences::Flush();
});
void Preferences::Reload() {
    values = {};
    loaded = changed = false;
}

}
