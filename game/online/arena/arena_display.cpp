// How the arena's screens show seasons and ranks.
#include "game/battle/terms/hud_config.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/online/season_names.h"

namespace online {
using app::LocalizationText;
using items::Utils::UpdateIcon;

static constexpr const char* icons = items::AtlasName::ICON_ATLAS;

// ---- Seasons

std::string ArenaUtilities::GetCurrentSeasonName(int seasonCount) { return SeasonName("ARENA", seasonCount, CYCLE); }

// Works greedily: each value is subtracted as often as it fits before the next smaller one is
// tried. The table must stay in falling order with pairs such as 900 and 4 in it, or 4 would come
// out as IIII. For example, 1994 gives M, CM, XC and IV, so MCMXCIV.
std::string ArenaUtilities::ToRoman(int number) {
    static constexpr std::pair<int, const char*> numerals[] = {
        {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
        {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
    std::string roman;
    // Zero, negative numbers and anything from 4000 up give an empty text, as 4000 would need a
    // fourth M.
    if (number < 1 || number > 3999) return roman;
    for (auto& [value, letters] : numerals)
        for (; number >= value; number -= value) roman += letters;
    return roman;
}

// PlaceInGroup chooses the picture while NameGroup chooses its offset, so the two numbers must not
// be swapped.
void ArenaUtilities::GetSeasonIcon(const Ref<Sprite>& sprite, int seasonCount) {
    static constexpr Vector2 places[CYCLE] = {{-14, 0}, {-14, 0},    {-14, 0}, {-14, 0},    {6, -17}, {3.8f, -46.55f},
                                              {-14, 0}, {4, -46.8f}, {0, -33}, {-25.8f, 4}, {3, 31}};
    UpdateIcon(sprite, fmt::format("icon_season_{}", PlaceInGroup(seasonCount)), icons);
    // Groups count from 1 and the table from 0, so NameGroup has to stay within 1 to CYCLE. A
    // longer CYCLE needs further entries in the table.
    const Vector2 place = places[NameGroup(seasonCount, CYCLE) - 1];
    sprite->gameObject->SetLocalPosition({place.x, place.y, 0});
}

void ArenaUtilities::GetSeasonBg(const Ref<Sprite>& sprite, int seasonCount) {
    constexpr int tallGroup = 6, tallHeight = 330;
    const int group = NameGroup(seasonCount, CYCLE);
    UpdateIcon(sprite, fmt::format("icon_seasonBg_{}", group), icons);
    // The native size comes first, as it would otherwise undo the fixed height that group 6 gets
    // below.
    sprite->MakeNative();
    if (group == tallGroup) items::Utils::ResizeBaseOn(sprite, Aspect::HeightLeads, tallHeight);
}

void ArenaUtilities::GetCurrentSeasonIcon(const Ref<Sprite>& sprite) { GetSeasonIcon(sprite, CurrentSeason()); }
void ArenaUtilities::GetPreviousSeasonIcon(const Ref<Sprite>& sprite) { GetSeasonIcon(sprite, CurrentSeason() - 1); }
void ArenaUtilities::GetCurrentSeasonBg(const Ref<Sprite>& sprite) { GetSeasonBg(sprite, CurrentSeason()); }
void ArenaUtilities::GetPreviousSeasonBg(const Ref<Sprite>& sprite) { GetSeasonBg(sprite, CurrentSeason() - 1); }

// ---- Ranks

void ArenaUtilities::GetArenaTierIcon(ArenaTier tier, const Ref<Sprite>& sprite) {
    // The enum counts from 0 and the pictures from 1, so tier 0 shows arena_tier_1.
    UpdateIcon(sprite, fmt::format("arena_tier_{}", int(tier) + 1), icons);
}

std::string ArenaUtilities::GetTierName(ArenaTier tier) {
    return LocalizationText::GetString("ARENA_TIER_" + ToText(tier));
}

void ArenaUtilities::GetTierName(ArenaTier tier, const Ref<Label>& label) {
    label->text = GetTierName(tier);
    UpdateTierTextColor(label, tier, true);
}

// The style is found by name, so a tier needs a HUDTextType called ARENA_TIER_ plus its own name.
// Without one, or without an entry for it in the config, the label is centred and otherwise stays
// as it was.
void ArenaUtilities::UpdateTierTextColor(const Ref<Label>& label, ArenaTier tier, bool updateFontSize) {
    label->align = LabelAlign::Center;
    const auto type = FindEnum<battle::HUDTextType>("ARENA_TIER_" + ToText(tier));
    auto* style = type ? items::Utils::GetHudConfig()->GetHUDTextInfo(*type) : nullptr;
    if (!style) return;
    if (updateFontSize) label->fontSize = float(style->size);
    label->color = style->color;
    label->outline = float(style->outlineSize);
    label->outlineColor = style->outlineColor;
}

void ArenaUtilities::UpdateDivision(const Ref<Label>& label, ArenaTier tier, ArenaDivision division, int rank) {
    const bool isChampion = tier == ArenaTier::CHAMPION;
    // Champions show their rank and the other tiers their division: a champion of rank 12 gets
    // "[b]12" at size 60, division 3 gets "[b]3" at size 100.
    label->text = fmt::format("[b]{}", isChampion ? rank : int(division));
    label->fontSize = isChampion ? 60 : 100;
    label->align = LabelAlign::Center;
    label->italic = false;
}

}
