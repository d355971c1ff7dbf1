#pragma once
#include "engine/core/callback.h"
#include "engine/core/dictionary.h"
#include "engine/core/document.h"
#include "engine/core/random.h"
#include "engine/core/time.h"

// Small helpers that every feature shares.
namespace ui_services::Utils {
using namespace engine;

// ---- Numbers and texts

std::string NumberQuantityFormat(int number);  // 2,500,000; never shortened
inline std::string GetRealMoneyText() { return "$"; }
std::string FirstLetterUpcase(std::string_view text);  // "Hello world"
std::string UppercaseWords(std::string_view value);    // "The Dark Lord"
std::string MD5(std::string_view text);
std::string GetBytes(std::string_view text);    // as ASCII: every other letter becomes "?"
std::string GetString(std::string_view bytes);  // as ASCII: any other byte becomes "?"
std::string AppURL();

// Versions are four numbers with dots. An unreadable one is logged, sets `error` and counts as older.
bool IsOlderVersion(std::string_view currentVersion, std::string_view version, bool& error);
bool SeparateVersionInfo(std::string_view version, int& prefix, int& major, int& minor, int& patch);

// ---- Chance. Callers reseed the game's one generator before their draws.

inline void InitRandomSeed(int seed) { gameRandom.Seed(seed); }
inline int RandomRange(int min, int max) { return gameRandom.Range(min, max); }
inline float RandomRange(float min, float max) { return gameRandom.Range(min, max); }
inline bool RandomHit(float rate) { return gameRandom.Hit(rate); }
int PickRandom(const std::vector<int>& singletons, const std::vector<float>& probabilities);
template <class T>
void Shuffle(std::vector<T>& list) {
    static Random own(int(Time::Utc() / 10000));
    own.Shuffle(list);
}

// ---- Directions for spread shots, in degrees counter-clockwise

std::vector<Vector2> MiddleRaysBetweenTwoRays(Vector2 ray1, Vector2 ray2, int middleCount);
std::vector<Vector2> GenerateSymmetricRaysFollowDirection(Vector2 direction, float angleStep, int rayCount);

// ---- Records whose fields are known by name

std::string LogPropertyValue(const Ref<Object>& object, std::string_view prefix);
Document GetPropertyValue(std::string_view property, const Ref<Object>& source);  // raises for an unknown one
// Gives `component` the fields of `other`; none when the two are of different classes.
template <class T>
Ref<T> GetCopyOf(const Ref<T>& component, const Ref<T>& other) {
    if (typeid(*component.Raw()) != typeid(*other.Raw())) return {};
    CopyFields(*component, *other);
    return component;
}
// A registered class by its name; it raises for an unknown one.
Ref<Object> CreateObject(std::string_view nameSpace, std::string_view className);
template <class T>
Ref<T> CreateInstance(std::string_view nameSpace, std::string_view className) {
    auto made = Cast<T>(CreateObject(nameSpace, className));
    if (!made) Raise(ErrorKind::InvalidCast, std::string(className) + " is no " + TypeName(typeid(T)));
    return made;
}
template <class T>
Ref<T> MapData(std::string_view json) {
    auto made = Make<T>();
    Document::Parse(json).ReadRow(TypeOf<T>(), made.Raw());
    return made;
}
// The rows of several tables in one text: {"table": {"row": {…}}}.
template <class T>
auto MapJsonToDictionary(std::string_view textJson, std::string_view ignoreDictionaryHasName) {
    Dictionary<std::string, Dictionary<std::string, Ref<T>>> all;
    const Document tables = Document::Parse(textJson);
    for (auto& [name, table] : tables.Members()) {
        if (name == ignoreDictionaryHasName) continue;
        auto& rows = all[name];
        for (auto& [key, row] : table.Members()) {
            rows[key] = Make<T>();
            row.ReadRow(TypeOf<T>(), rows[key].Raw());
        }
    }
    return all;
}

// ---- The device

std::string GetDeviceId();
bool IsTester();  // the build's settings list this device
bool checkPackageAppIsPresent(std::string_view packageName);
bool HasInstalledFbApp();
void CheckInternetConnection(Callback<bool> callback, std::string address);

}
