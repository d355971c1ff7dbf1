/*
 * Moves the bulky records of a hero into zipped JSON texts and puts them back. For packing,
 * CompressHero lets each part take its record out of the hero, then stores the part itself in the
 * hero's compressedData under the name of its type. For unpacking, DecompressCharacter walks that
 * map and each part restores its own record, all of them drawing on one UnpackingRoom that limits
 * how much text may come out. Remote settings decide whether anything is packed and how long a
 * piece may be. Both directions change the given hero in place.
 */
#include "game/player_data/cloud/hero_compression.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "game/config/remote/remote_settings.h"
#include "game/records/event_data.h"
#include "game/records/feature_records.h"
#include "game/records/items/crafting_data.h"
#include "game/records/items/hero_skills.h"
#include "game/records/items/equipment.h"
#include "game/records/items/inventory.h"
#include "game/records/progress_data.h"
#include "game/records/quest_data.h"
#include "game/records/tutorial_data.h"
#include "game/records/bought_data.h"
#include "game/ui_services/zip.h"

namespace player_data {

using config::FirebaseRemoteConfigUtils;
using items::SkillPreset;
using ui_services::Zip;

namespace {

using Hero = MainCharacterData;

// Always makes a single text, without regard to the chunk size.
template <class T>
std::string Compressed(const T& record) {
    return Zip::CompressToString(json::From(record));
}

// A record that leaves the hero as a whole.
template <auto member, CompressedDataType type>
class CompressedMember : public CompressedPart {
public:
    CompressedDataType Type() const override { return type; }
    void Compress(Hero& hero, int chunkSize) override {
        SetText(json::From(hero.*member), chunkSize);
        // Cleared only after the text has been made. If packing throws, the hero still has the
        // record, which is what DefaultCompressedData stands for.
        hero.*member = nullptr;
    }
    void Decompress(Hero& hero, UnpackingRoom& room) const override {
        json::Into(hero.*member, GetText(room));
        // A part that yields no record counts as damaged. The shop vendor and tutorial parts make
        // a missing record before packing, so that they don't end here.
        if (!(hero.*member)) Raise(ErrorKind::BadData, "it holds no record");
    }
};

// Stands for a part that could not be made: the hero has kept that record.
class DefaultCompressedData : public CompressedPart {
    RECORD(DefaultCompressedData, CompressedPart)
    CompressedDataType Type() const override { return CompressedDataType::None; }
    void Compress(Hero&, int) override {}
    void Decompress(Hero&, UnpackingRoom&) const override {}
    // DecompressCharacter passes over the type None before it asks for validity, so this doesn't
    // mark the hero as damaged.
    bool IsValid() const override { return false; }
};

// Unlike the records that leave as a whole, the inventory object stays in the hero and only four
// of its collections are emptied. The packed text holds the complete inventory, so unpacking
// replaces the object instead of merging into it.
class CompressedInventoryData : public CompressedPart {
    RECORD(CompressedInventoryData, CompressedPart)
    CompressedDataType Type() const override { return CompressedDataType::Inventory; }
    void Compress(Hero& hero, int chunkSize) override {
        items::InventoryData& inventory = *hero.inventoryData;
        SetText(json::From(hero.inventoryData), chunkSize);
        // The text must be made before this point, or the collections would be packed empty.
        inventory.equipmentCollectDatas.clear();
        inventory.boostItemCollectDatas.clear();
        inventory.memoryShardCollectDatas.clear();
        inventory.petCollectDatas.clear();
    }
    void Decompress(Hero& hero, UnpackingRoom& room) const override {
        // Read into a separate record first, so that a damaged text leaves the hero's present
        // inventory as it is.
        auto inventory = json::To<Ref<items::InventoryData>>(GetText(room));
        if (!inventory) Raise(ErrorKind::BadData, "it holds no record");
        hero.inventoryData = inventory;
    }
};

class CompressedWorldMapData : public CompressedMember<&Hero::worldMapData, CompressedDataType::WorldMap> {
    RECORD(CompressedWorldMapData, CompressedPart)
};
class CompressedAchievementData : public CompressedMember<&Hero::achievementData, CompressedDataType::Achievement> {
    RECORD(CompressedAchievementData, CompressedPart)
};
class CompressedTowerData : public CompressedMember<&Hero::bloodyTowerProgressData, CompressedDataType::Tower> {
    RECORD(CompressedTowerData, CompressedPart)
};
class CompressedSevenDayCampaignData
    : public CompressedMember<&Hero::sevenDayCampaignData, CompressedDataType::Campaign> {
    RECORD(CompressedSevenDayCampaignData, CompressedPart)
};
class CompressedXmasData : public CompressedMember<&Hero::xmasEventData, CompressedDataType::Xmas> {
    RECORD(CompressedXmasData, CompressedPart)
};
class CompressedDailyQuestData : public CompressedMember<&Hero::dailyQuestData, CompressedDataType::DailyQuest> {
    RECORD(CompressedDailyQuestData, CompressedPart)
};
class CompressedEquipmentLockData
    : public CompressedMember<&Hero::equipmentLockData, CompressedDataType::EquipmentLock> {
    RECORD(CompressedEquipmentLockData, CompressedPart)
};

class CompressedRandomSeedData : public CompressedMember<&Hero::randomSeedData, CompressedDataType::RandomSeed> {
    RECORD(CompressedRandomSeedData, CompressedPart)
    void Compress(Hero& hero, int chunkSize) override {
        // The creation time is copied into the record first, so that it becomes part of the packed
        // text.
        hero.GetRandomSeedData()->SetTimeCreateCharacter(hero.timeCreateCharacter);
        CompressedMember::Compress(hero, chunkSize);
    }
};
class CompressedShopVendorData : public CompressedMember<&Hero::shopVendorData, CompressedDataType::ShopVendor> {
    RECORD(CompressedShopVendorData, CompressedPart)
    void Compress(Hero& hero, int chunkSize) override {
        hero.GetShopVendorData();  // made where it is missing
        CompressedMember::Compress(hero, chunkSize);
    }
};
class CompressedTutorialData : public CompressedMember<&Hero::tutorialData, CompressedDataType::Tutorial> {
    RECORD(CompressedTutorialData, CompressedPart)
    void Compress(Hero& hero, int chunkSize) override {
        hero.GetTutorialData();  // made where it is missing
        CompressedMember::Compress(hero, chunkSize);
    }
};

// Keeps two texts of its own instead of the common value or pieces, so it needs its own validity
// test: one missing text makes the whole part invalid.
class CompressedSkillPresetData : public CompressedPart {
    RECORD(CompressedSkillPresetData, CompressedPart)
    FIELD(std::string, pveValue);
    FIELD(std::string, pvpValue);

    CompressedDataType Type() const override { return CompressedDataType::SkillPreset; }
    bool IsValid() const override { return !pveValue.empty() && !pvpValue.empty(); }
    void Compress(Hero& hero, int) override {
        // Both texts are made before either preset is replaced. A hero without arena skills yields
        // the road's preset for PVP as well, and that would already be empty if the steps were
        // mixed.
        pveValue = Compressed(hero.GetPreset(SkillPreset::PVE));
        pvpValue = Compressed(hero.GetPreset(SkillPreset::PVP));
        const auto empty = Make<items::SkillAndEquipmentPresetData>();
        hero.SetPreset(SkillPreset::PVE, empty);
        hero.SetPreset(SkillPreset::PVP, empty);
    }
    void Decompress(Hero& hero, UnpackingRoom& room) const override {
        hero.SetPreset(SkillPreset::PVE, Preset(pveValue, room));
        // A hero without skills for the arena was packed with the road's. The arena goes on following those.
        if (pvpValue != pveValue) hero.SetPreset(SkillPreset::PVP, Preset(pvpValue, room));
    }

private:
    static Ref<items::SkillAndEquipmentPresetData> Preset(const std::string& value, UnpackingRoom& room) {
        auto preset = json::To<Ref<items::SkillAndEquipmentPresetData>>(room.Unpack(value));
        if (!preset) Raise(ErrorKind::BadData, "it holds no record");
        return preset;
    }
};

// The name space is part of the stored texts.
const Registered<DefaultCompressedData, CompressedInventoryData, CompressedWorldMapData, CompressedAchievementData,
                 CompressedTowerData, CompressedSkillPresetData, CompressedRandomSeedData,
                 CompressedSevenDayCampaignData, CompressedShopVendorData, CompressedXmasData, CompressedTutorialData,
                 CompressedDailyQuestData, CompressedEquipmentLockData>
    registered("Vorn.Database.Compressor");

using Parts = std::vector<Ref<CompressedPart>>;

// Each hero needs a fresh set, because the parts themselves become the stored data. A set shared
// by two heroes would leave the first with the texts of the second.
Parts NewParts() {
    return {Make<CompressedInventoryData>(),   Make<CompressedWorldMapData>(),   Make<CompressedAchievementData>(),
            Make<CompressedTowerData>(),       Make<CompressedRandomSeedData>(), Make<CompressedSevenDayCampaignData>(),
            Make<CompressedShopVendorData>(),  Make<CompressedXmasData>(),       Make<CompressedTutorialData>(),
            Make<CompressedSkillPresetData>(), Make<CompressedDailyQuestData>(), Make<CompressedEquipmentLockData>()};
}

// Picks the parts that MainCharacterDataCompressOperation packs; the hero's other records stay
// readable there.
bool IsForOthers(const Ref<CompressedPart>& part) {
    return part->Type() == CompressedDataType::Inventory || part->Type() == CompressedDataType::SkillPreset;
}

// A part that fails doesn't stop the others: its place gets a DefaultCompressedData, and the hero
// is stored with that record unpacked.
void CompressHero(Hero& hero, const Parts& parts) {
    const int chunkSize = FirebaseRemoteConfigUtils::GetInt("zip_chuck_size");
    // Starts with an empty container, so nothing from an earlier packing remains.
    hero.compressedData = Make<CharacterCompressedData>();
    for (const Ref<CompressedPart>& part : parts) {
        const std::string name = ToText(part->Type());
        Ref<BaseCompressedData>& place = hero.compressedData->compressedDatas[name];
        try {
            part->Compress(hero, chunkSize);
            // Stored only once packing has succeeded, so a half-filled part never gets into the
            // map.
            place = part;
        } catch (const std::exception& error) {
            LogError("Compress {} Error: {}", name, error.what());
            place = Make<DefaultCompressedData>();
        }
    }
}

}

// ---- Texts

std::vector<std::string> CompressorUtils::SplitRawData(std::string_view text, int chunkSize) {
    // In UTF-8 the bytes after the first of a character have the form 10xxxxxx. The bytes of é are
    // C3 A9, and A9 & C0 gives 80.
    auto continuesCharacter = [&](std::size_t at) { return at < text.size() && (text[at] & 0xC0) == 0x80; };
    // A size of zero or less means one piece. Inside the loop this is at least 1, so each round
    // takes something off the text and the loop ends.
    const std::size_t most = chunkSize > 0 ? std::size_t(chunkSize) : text.size();
    std::vector<std::string> pieces;
    while (!text.empty()) {
        // The cut moves back to the start of a character. With size 2 the three bytes of "aé"
        // would be cut inside é, so the pieces become "a" and "é". With size 1 the é can't be cut
        // further back, so its piece grows to 2 bytes. Joined in order, the pieces give the same
        // bytes again.
        std::size_t end = std::min(most, text.size());
        while (end > 1 && continuesCharacter(end)) --end;
        while (continuesCharacter(end)) ++end;  // a piece smaller than its first character
        pieces.emplace_back(text.substr(0, end));
        text.remove_prefix(end);
    }
    return pieces;
}

static constexpr std::size_t leastCost = 1 << 10;  // of a text, however short: there may be many

// Unpacks one text and charges its length to the room. The full limit is taken off first and the
// unused part given back afterwards, so a text that throws on the way keeps the whole charge.
std::string UnpackingRoom::Unpack(const std::string& packed) {
    if (left == 0) Raise(ErrorKind::BadData, "there is no room to unpack it");
    const std::size_t most = std::min(left, json::mostSize);
    left -= most;  // damage costs as much as the longest text
    std::string text = Zip::DecompressString(packed, most);
    // With a limit of 5000, a text of 3000 bytes gives back 2000 and one of 300 gives back 3976,
    // since it costs 1024. With a limit of 500 the same short text costs all 500; the inner min
    // keeps the subtraction from going below zero.
    left += most - std::min(most, std::max(text.size(), leastCost));
    return text;
}

// The pieces must be in their original order. Each one is charged separately, so many tiny pieces
// use up the room faster than one text of the same length.
std::string CompressorUtils::DecompressSplitData(const std::vector<std::string>& texts, UnpackingRoom& room) {
    std::string joined;
    for (const std::string& text : texts) joined += room.Unpack(text);
    return joined;
}

bool CompressedPart::IsValid() const {
    if (value && !value->empty()) return true;
    // The test for an empty list is needed because none_of is true for a list without elements.
    return !values.empty() && std::ranges::none_of(values, &std::string::empty);
}

// A text of exactly the chunk size stays whole. With a chunk of 1000, plain ASCII of 1000 bytes
// makes one text, and 1001 bytes make pieces of 1000 and 1.
void CompressedPart::SetText(const std::string& text, int chunk) {
    if (chunk <= 0 || text.size() <= std::size_t(chunk)) {
        value = Zip::CompressToString(text);
        return;
    }
    values.clear();
    for (const std::string& piece : CompressorUtils::SplitRawData(text, chunk))
        values.push_back(Zip::CompressToString(piece));
    // Leaves the pieces as the only form of the text. The library and the chunk size are noted
    // just for split texts, and GetText joins the pieces without them.
    value.reset();
    zLib = int(Zip::GetZipLibrary());
    chuckSize = chunk;
}

// The pieces are used if there are some and none is empty, otherwise the single text.
// DecompressCharacter has checked IsValid before it comes here.
std::string CompressedPart::GetText(UnpackingRoom& room) const {
    const bool isSplit = !values.empty() && std::ranges::none_of(values, &std::string::empty);
    return isSplit ? CompressorUtils::DecompressSplitData(values, room) : room.Unpack(value.value_or(""));
}

// ---- Heroes and accounts

Ref<UserData> UserDataCompressOperation::Compress(const Ref<UserData>& account) const {
    if (!FirebaseRemoteConfigUtils::GetBool("zip_save")) return account;
    for (auto& hero : account->MainCharacterCollectDatas) CompressHero(*hero, NewParts());
    return account;
}

// Also works on the given hero itself, so the caller's object loses its item collections and skill
// presets when the setting is on.
void MainCharacterDataCompressOperation::Compress(const Ref<MainCharacterData>& hero) const {
    if (!FirebaseRemoteConfigUtils::GetBool("zip_arena")) return;
    Parts parts = NewParts();
    std::erase_if(parts, [](const Ref<CompressedPart>& part) { return !IsForOthers(part); });
    CompressHero(*hero, parts);
}

// Restores as many parts as it can and returns false if one of them failed. The room is taken by
// value, so the caller's own stays as it was, while the parts of this hero share one. A hero
// without packed data counts as whole.
bool UserDataDecompressOperation::DecompressCharacter(const Ref<MainCharacterData>& hero, UnpackingRoom room) const {
    bool isWhole = true;
    if (!hero->compressedData) return isWhole;
    for (auto& [name, stored] : hero->compressedData->compressedDatas) {
        auto part = Cast<CompressedPart>(stored);
        if (part && part->Type() == CompressedDataType::None) continue;
        try {
            // Raised for a stored object of another kind as well, since the cast then gives no
            // part.
            if (!part || !part->IsValid()) Raise(ErrorKind::BadData, "its text is missing");
            part->Decompress(*hero, room);
        } catch (const std::exception& error) {
            LogError("Decompress {} Error: {}", name, error.what());
            isWhole = false;
            // With no room left, Unpack would refuse each further text, so the loop ends instead
            // of logging an error for every one.
            if (room.left == 0) break;
        }
    }
    return isWhole;
}

// Stricter than DecompressCharacter: one damaged hero raises for the whole account. Heroes before
// it have been unpacked in place by then, so the account shouldn't be used after an exception.
Ref<UserData> UserDataDecompressOperation::Decompress(const Ref<UserData>& account) const {
    for (auto& hero : account->MainCharacterCollectDatas) {
        if (!DecompressCharacter(hero)) Raise(ErrorKind::BadData, "a part of a hero is damaged");
        // The records are back in the hero, so the packed copies are dropped. An empty container
        // takes their place, not a null reference.
        hero->compressedData = Make<CharacterCompressedData>();
    }
    return account;
}

}
