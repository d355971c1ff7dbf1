/*
 * Builds the hero who fights in the challenge from a stored preset and the player's own hero. The
 * preset is chosen by group, parsed from its text asset and unpacked; then the player's name,
 * control layout, active skills and looks are written onto it. The player's hero is the source
 * throughout and is read, not changed.
 */
#include "game/lobby/challenge/character_presets.h"
#include "engine/core/json.h"
#include "game/lobby/challenge/challenge_utils.h"
#include "game/player_data/cloud/hero_compression.h"
#include "game/player_data/cloud/key_postfix.h"
#include "game/player_data/gear/worn_equipment.h"
#include "game/records/items/hero_skills.h"

namespace live {
using items::EquipmentType;

static const Registered<CharacterPresets> registered;

Ref<MainCharacterData> CharacterPresets::GetCharacterData(int groupId) const {
    switch (groupId) {
        case 2: return Convert(character2Source);
        case 3: return Convert(character3Source);
        case 4: return Convert(character4Source);
        default: return Convert(character1Source);
    }
}

// Each call parses the text anew, so the caller gets a separate hero that Generate may alter. The
// postfixes are taken off the keys before the hero is decompressed; keep that order.
Ref<MainCharacterData> CharacterPresets::Convert(const Ref<TextAsset>& source) {
    auto hero = json::To<Ref<MainCharacterData>>(source->text);
    player_data::RemovePostfixFromDictionaryKeys(hero);
    player_data::UserDataDecompressOperation().DecompressCharacter(hero);
    return hero;
}

Ref<MainCharacterData> ChallengeCharacterGenerator::Generate(const Ref<MainCharacterData>& target) const {
    target->displayName = source.displayName;
    target->characterSkillData->SetControllerLayoutId(source.characterSkillData->controllerLayoutId);
    TransferSkills(*target);
    TransferLooks(*target);
    return target;
}

void ChallengeCharacterGenerator::TransferSkills(MainCharacterData& target) const {
    constexpr auto preset = items::SkillPreset::PVE;
    const auto& equipped = source.GetPreset(preset)->GetSkillEquippedData()->listActiveSkillEquipped;
    // The position in the list serves as the slot, so skills keep their places. Slots beyond the
    // source's list are not touched here.
    for (int index = 0; index < std::ssize(equipped); ++index)
        target.GetPreset(preset)->GetSkillEquippedData()->EquipSkill(equipped[std::size_t(index)], index);
}

static Ref<items::EquipmentConfigId> WornPiece(MainCharacterData& hero, EquipmentType type, items::Rarity rarity) {
    // A piece the preset already wears is reused. For an empty slot a tier-one piece with a stat
    // of 0 is made, put in the inventory and worn, so there is something to carry the look.
    if (auto worn = items::EquipmentTools::GetEquipmentEquippedInSlot(hero, type)) return worn->configId;
    auto piece = Make<items::EquipmentConfigId>();
    piece->FakeData(type, items::EquipmentTier::ONE, rarity,
                    items::EquipmentStat{0, items::EquipmentTools::GetStatType(type)});
    hero._characterEquippedEquipmentData->EquipEquipment(type, hero.inventoryData->AddNewEquipment(piece)->collectID);
    return piece;
}

void ChallengeCharacterGenerator::TransferLooks(MainCharacterData& target) const {
    using enum EquipmentType;
    for (auto type :
         {WEAPON, COSMETIC_WEAPON, HELMET, COSMETIC_HELMET, CHEST_ARMOR, COSMETIC_CHEST_ARMOR, COSMETIC_WING}) {
        const auto look = items::EquipmentTools::GetEquipmentVisualInfo(source, type, true);
        if (!look.available) continue;
        auto piece = WornPiece(target, type, look.Rarity);
        // Rarity and visual id are the two things overwritten here; nothing else of the player's
        // own piece is carried over to the preset's.
        piece->Rarity = look.Rarity;
        piece->SetVisualId(look.visualId);
    }
}

// ---- The hero who fights

Ref<MainCharacterData> DailyChallengeUtils::GetCharacterPreset(const Hero& hero) {
    return Assets::Load<GameObject>(CharacterPresets::path)->Get<CharacterPresets>()->GetCharacterData(hero.groupId);
}

Ref<MainCharacterData> DailyChallengeUtils::GenerateCharacter(const Hero& hero) {
    return ChallengeCharacterGenerator(hero).Generate(GetCharacterPreset(hero));
}

}
