/*
 * Checks which sprite a country's flag comes down to: an icon named by the country code if there
 * is one, else the world icon, as for an odd code, a blank record or null.
 */
#include "game/outside/country_flags.h"
#include "game/records/character_data.h"
#include "game/records/social_data.h"
#include "tests/unit/stage.h"

using namespace services;

struct Flags : Stage {
    Ref<Sprite> sprite = Box<Sprite>(panel, {}, 40, 30);
    std::string Shown(const Ref<CountryInfo>& country) {
        CountryUtilities::GetCountryFlag(country, sprite);
        return sprite->sprite;
    }
};

TEST_F(Flags, StandForACountryOrTheWorld) {
    EXPECT_EQ(Shown(Make<CountryInfo>("Vietnam", "VN", "")), "icon_VN");
    EXPECT_EQ(Shown(Make<CountryInfo>("Atlantis", "Q9", "")), "icon_global");
    EXPECT_EQ(Shown(Make<CountryInfo>()), "icon_global");
    EXPECT_EQ(Shown(nullptr), "icon_global");
    // The last call fell back to icon_global, so this proves that the atlas holds the fallback
    // too.
    EXPECT_TRUE(sprite->atlas->Holds(sprite->sprite));
}
