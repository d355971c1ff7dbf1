#pragma once
#include <string>
#include <string_view>

namespace engine {

// Small settings and marks of this device. What was set is read at once; it reaches the disk within a second, on pause
// and on quit. A key that is missing, or holds another kind of value, gives the default. A bool is the int 1 or 0.
// Keys that were never set have the starting values of "Settings/DefaultPreferences".
class Preferences {
public:
    static bool HasKey(std::string_view key);
    static std::string GetString(std::string_view key, std::string_view otherwise = "");
    static int GetInt(std::string_view key, int otherwise = 0);
    static float GetFloat(std::string_view key, float otherwise = 0);
    static bool GetBool(std::string_view key, bool otherwise = false);

    static void SetString(std::string_view key, std::string_view value);
    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);
    static void SetBool(std::string_view key, bool value) { SetInt(key, value); }
    static void DeleteKey(std::string_view key);

    static void Flush();
    static void Reload();  // from the private folder, after that has changed
};

}
