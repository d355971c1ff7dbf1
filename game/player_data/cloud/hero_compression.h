#pragma once
#include "game/records/character_data.h"
#include "game/records/user_data.h"

// The large records of a hero travel as compressed texts in his table of parts (MainCharacterData::compressedData).
// Compressing takes them out of the hero: only ever do it to a copy.
namespace player_data {

// How much text may still be unpacked.
struct UnpackingRoom {
    std::size_t left = SIZE_MAX;
    std::string Unpack(const std::string& packed);
};

ENUM(CompressedDataType, None = 0, Inventory, WorldMap, Achievement, Tower, SkillPreset, RandomSeed, Campaign,
     ShopVendor, Xmas, Tutorial, DailyQuest, EquipmentLock)

// One part: what it takes out of a hero, and puts back.
class CompressedPart : public BaseCompressedData {
    RECORD(CompressedPart, BaseCompressedData)
    virtual CompressedDataType Type() const = 0;
    virtual void Compress(MainCharacterData& hero, int chunkSize) = 0;
    virtual void Decompress(MainCharacterData& hero, UnpackingRoom& room) const = 0;
    virtual bool IsValid() const;

protected:
    void SetText(const std::string& text, int chunkSize);
    std::string GetText(UnpackingRoom& room) const;  // raises when it is damaged
};

// For an account's copy in the cloud, if the preference "zip_save" is set.
struct UserDataCompressOperation {
    Ref<UserData> Compress(const Ref<UserData>& account) const;
};

// For a hero's copy that other players meet, if the preference "zip_arena" is set.
struct MainCharacterDataCompressOperation {
    void Compress(const Ref<MainCharacterData>& hero) const;
};

struct UserDataDecompressOperation {
    // Whatever was compressed comes back. Raises when a part can't: its hero would have lost it.
    Ref<UserData> Decompress(const Ref<UserData>& account) const;
    // A part that fails is logged; false then.
    bool DecompressCharacter(const Ref<MainCharacterData>& hero, UnpackingRoom room = {}) const;
};

struct CompressorUtils {
    static std::vector<std::string> SplitRawData(std::string_view text, int chunkSize);  // never within a character
    static std::string DecompressSplitData(const std::vector<std::string>& texts, UnpackingRoom& room);
};

}
