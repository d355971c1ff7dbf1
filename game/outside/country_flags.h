#pragma once
#include "engine/ui/widgets.h"

namespace player_data {
class MainCharacterData;
}

// Shows a country's flag, or a globe where the country is unknown.
namespace services {
using namespace engine;

class CountryInfo;

struct CountryUtilities {
    static void GetCountryFlag(const Ref<player_data::MainCharacterData>& hero, const Ref<Sprite>& sprite);
    static void GetCountryFlag(const Ref<CountryInfo>& country, const Ref<Sprite>& sprite);
    static void GetCountryFlag(const std::string& countryCode, const Ref<Sprite>& sprite);
};

}
