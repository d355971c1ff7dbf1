/*
 * Fits a raid's boss to the hero, books the damage dealt and reacts to deaths.
 * RaidMonsterStatsLogic reads the hero's total stats once when it is made, and GenerateLevelStats
 * turns a table row into boss stats with them. RaidBattleData counts damage only for fighters
 * entered with CreateRecord and for their pets, and works out ranks from a sorted copy.
 * RaidBattleLogic takes the rule about pets from the table when it is made.
 */
#include "game/online/raid/raid_battle.h"
#include "game/battle/ai/ai_component.h"
#include "game/battle/battle_utils.h"
#include "game/battle/hud/hud_mediator.h"
#include "game/battle/models/fighter_model.h"
#include "game/battle/status/pet_list.h"
#include "game/battle/world/entity_world.h"
#include "game/online/raid/raid_utils.h"
#include "game/player_data/power_calculator.h"
#include "game/player_data/user_data_utils.h"
#include <algorithm>

namespace online {
using battle::Entity;
using battle::PetListComponent;
using player_data::UserDataUtils;

// ---- The boss

RaidMonsterStatsLogic::RaidMonsterStatsLogic(const MainCharacterData& hero)
    : heroAbilities(
          UserDataUtils::GenerateHeroDataWithEquipment(hero, UserDataUtils::GetCharacterLevel(hero))->GetTotalStats()),
      heroPower(PowerCalculator{heroAbilities->FinalAttack(), heroAbilities->FinalDef(), heroAbilities->FinalHp()}
                    .Calculate()) {}

// The part of `most` that a power has reached.
static int Reached(int most, int power, int step) {
    // Rises with power towards `most` without passing it: most 10, power 300 and step 100 give
    // 7.5, rounded up to 8. Rounding up keeps a positive result from becoming 0, which matters
    // where it is divided by.
    return int(std::ceil(float(most) * float(power) / float(step + power)));
}

Ref<config::HeroLevelStats> RaidMonsterStatsLogic::GenerateLevelStats(
    const config::RaidBossConfig::RaidMonsterLevelStats& row) {
    constexpr double tenth = 0.1f;  // a point of defence takes a tenth of a point from each blow
    const double attack = heroAbilities->FinalAttack(), defence = heroAbilities->FinalDef(),
                 health = heroAbilities->FinalHp();
    hitCountToKillHero = Reached(row.hitCountToKillHero, heroPower, row.step_kill_hero);
    // The stronger the hero, the fewer blows remain: 20 in the table with 15 reached leaves 5.
    hitCountUntilDie = row.hitCountUntilDie - Reached(row.hitCountUntilDie, heroPower, row.step_until_die);
    // At least one blow is always left, or the boss would have no health.
    if (hitCountUntilDie < 2) hitCountUntilDie = 1;

    auto stats = Make<config::HeroLevelStats>();
    stats->level = row.level;
    stats->id = row.id;
    stats->groupId = row.groupId;
    stats->type = row.type;
    stats->aiTag = row.aiTag;
    stats->DamageReduction = row.DamageReduction;
    stats->MagicDamageBarrier = row.MagicDamageBarrier;
    stats->DamageBlockPerAttack = row.DamageBlockPerAttack;
    stats->KnockbackWeight = row.KnockbackWeight;
    stats->KnockdownWeight = row.KnockdownWeight;
    stats->MoveSpeed = row.MoveSpeed;
    // Health 1000, 8 blows, defence 100 and scale 1 give about 125 + 10. The defence takes the 10
    // away again, so eight blows of 125 use up the health.
    stats->Atk = health / hitCountToKillHero + defence * tenth * row.scale;
    stats->HP = attack * hitCountUntilDie * row.scale;
    // Turns a share into points of defence: 0.2 against an attack of 50 gives about 100 points,
    // which take 10, a fifth, from each blow.
    stats->Def = row.physicalDmgReduction * attack / tenth * row.scale;
    // A share of 0.2 gives 50, and 50 / (50 + 200) is 0.2 again. The share has to stay below 1,
    // where the divisor would be 0.
    stats->MagicResist = row.magicDmgReduction * 200 / (1 - row.magicDmgReduction);
    return stats;
}

// Both are 0 until GenerateLevelStats has run.
Vector2 RaidMonsterStatsLogic::GetHitCount() const { return {float(hitCountToKillHero), float(hitCountUntilDie)}; }

// ---- How much damage each hero has dealt

void RaidBattleData::CreateRecord(const Ref<Entity>& entity, const MainCharacterData& hero, bool isMain) {
    records.push_back({entity->Id, UserDataUtils::GetCharacterLevel(hero), hero.displayName, 0});
    if (isMain) mainCharacterId = entity->Id;
}

void RaidBattleData::OnEntityDealDamage(int id, float damage) {
    // Damage from anyone without a record, such as the boss, is dropped.
    if (auto* record = GetContributorRecord(id)) record->totalDamage += damage;
}

// Looks for a record of its own first, then through the pets of each recorded hero. The pointer
// leads into the vector, so it must not be kept across a CreateRecord, which may move the records.
RaidBattleData::Record* RaidBattleData::GetContributorRecord(int id) {
    auto own = std::ranges::find(records, id, &Record::id);
    if (own != records.end()) return &*own;
    for (auto& record : records) {
        // The owner may have left the world; his pets can't be found then.
        auto owner = entityWorld->GetEntity(record.id);
        auto pets = owner ? owner->GetComponent<PetListComponent>() : nullptr;
        if (!pets) continue;
        for (auto& pet : pets->GetPets())
            if (pet && pet->Id == id) return &record;
    }
    return nullptr;
}

std::vector<RaidBattleData::Record> RaidBattleData::GetSortedContributorRecords() const {
    auto sorted = records;
    // Stable, so heroes with equal damage keep the order in which they were entered.
    std::ranges::stable_sort(sorted, std::greater(), &Record::totalDamage);
    return sorted;
}

int RaidBattleData::GetMainCharacterRank() const {
    const auto sorted = GetSortedContributorRecords();
    auto main = std::ranges::find(sorted, mainCharacterId, &Record::id);
    // Without a record of the main hero the rank is 1.
    return main == sorted.end() ? 1 : int(main - sorted.begin()) + 1;
}

// ---- A hero's death

RaidBattleLogic::RaidBattleLogic()
    : disablePetAfterCharacterDie(RaidUtils::GetConstants().disablePetAfterCharacterDie) {}

static void ShowFallOf(const Ref<Entity>& boss) {
    battle::DrawBeforeHelpers(boss);
    for (const Ref<Entity>& ally : boss->entityWorld->groupManager->GetEntities(battle::BattleUtils::ALLIANCE_GROUP))
        if (auto hud = ally->GetComponent<battle::HUDMediatorComponent>()) hud->RemoveBarAndName();
}

void RaidBattleLogic::OnEntityDie(const Ref<Entity>& entity) {
    // Has to come before the next line, which returns for everyone outside the alliance.
    if (entity->Tag() == battle::BattleUtils::BOSS_TAG) ShowFallOf(entity);
    if (!disablePetAfterCharacterDie || entity->Group() != battle::BattleUtils::ALLIANCE_GROUP) return;
    auto pets = entity->GetComponent<PetListComponent>();
    if (!pets) return;
    // The list may hold empty places, and a pet without this AI component is passed over.
    for (auto& pet : pets->GetPets())
        if (auto mind = pet ? pet->GetComponent<battle::NewMonsterAIComponent>() : nullptr) mind->Stop();
}

}
