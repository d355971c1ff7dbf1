/*
 * Puts a country's flag from one atlas on a sprite; the forms for a hero and a country only find
 * the code and pass it on.
 */
#include "game/outside/country_flags.h"
#include "engine/scene/assets.h"
#include "game/records/character_data.h"
#include "game/records/social_data.h"

namespace services {

void CountryUtilities::GetCountryFlag(const Ref<player_data::MainCharacterData>& hero, const Ref<Sprite>& sprite) {
    GetCountryFlag(hero->CountryInfo, sprite);
}

void CountryUtilities::GetCountryFlag(const Ref<CountryInfo>& country, const Ref<Sprite>& sprite) {
    // "global" becomes "icon_global", the same picture that a code without a flag gets below.
    GetCountryFlag(country && country->hasFound ? country->CountryCode : "global", sprite);
}

void CountryUtilities::GetCountryFlag(const std::string& countryCode, const Ref<Sprite>& sprite) {
    auto flags = Assets::Load<Atlas>("Atlases/Icon/iconCountry1");
    // Without the atlas the sprite keeps what it showed.
    if (!flags) return;
    const std::string flag = "icon_" + countryCode;
    sprite->sprite = flags->Holds(flag) ? flag : "icon_global";
    sprite->atlas = flags;
}

}
