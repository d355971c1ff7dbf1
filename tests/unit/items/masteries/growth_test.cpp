/*
 * Checks how a hero's masteries grow: experience becomes levels, runes put aside become experience
 * at a soul price, and heroes of other groups add a soul link bonus. The fixture selects one
 * mastery in a training manager, and the tests then change the hero's records, inventory or linked
 * heroes and read the result back through that manager or the static rules. The last tests cover
 * the text for a missing bonus and the mapping between group numbers and character codes.
 */
#include "game/app/localization.h"
#include "game/items/masteries/mastery_rules.h"
#include "game/player_data/heroes/hero_classes.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/records/items/inventory.h"
#include "tests/unit/new_hero.h"

using namespace lobby;
using app::Service;
using items::RuneRarity;
using items::RuneType;
using player_data::UserDataUtils;

namespace {

// A hero who is about to train his first mastery.
struct Growth : NewHero {
    Growth() {
        mastery = MasteryUtils::GetMasteryInfos().front();
        chosen->SelectMastery(mastery);
    }

    Ref<MasteryLevelUpInfo> Step(int level) { return MasteryUtils::GetMasteryLevelUpInfo(level, *mastery); }
    Ref<items::MasteryLevelData> Record() { return hero->masteryData->GetMasteryLevelData(mastery->id); }
    // The returned manager is dropped; the call is made for its effect, after which the bonuses of
    // that group's hero are expected to show.
    void Link(int groupId) {
        auto other = UserDataUtils::CreateCharacter(groupId, 1, player_data::CharacterCreationContext::Demo);
        SoulLinkUtils::GetDataManager(other);
    }

    Ref<MasteryInfo> mastery;
    // Member initializers run before the constructor body, so the manager already exists when the
    // constructor selects the mastery.
    Ref<TrainMasteryDataManager> chosen = Make<TrainMasteryDataManager>();
};

}

TEST_F(Growth, ExperienceFillsTheStepsUpToTheTop) {
    const auto first = Step(1)->GetExpRequire();
    const auto second = Step(2)->GetExpRequire();
    EXPECT_EQ(MasteryUtils::GetMasteryLvProgress(0, *mastery), 0);
    EXPECT_EQ(MasteryUtils::GetMasteryLvProgress(first, *mastery), 1);
    // Progress is the number of steps passed plus the filled share of the next: all of step one
    // and a quarter of step two make 1.25.
    EXPECT_EQ(MasteryUtils::GetMasteryLvProgress(first + second / 4, *mastery), 1.25f);
    // The second call would overflow a 32-bit sum that was already at its limit; the level has to
    // stay at the top instead of wrapping round.
    Record()->AddExp(INT32_MAX);
    Record()->AddExp(1);
    EXPECT_EQ(MasteryUtils::GetTotalMasteryLevel(*hero), MasteryUtils::GetMasteryMaxLevel(*mastery));
}

TEST_F(Growth, OldLevelsBecomeExperienceOnceAndStrengthenTheHero) {
    const int power = UserDataUtils::GetCharacterTotalPower(*hero);
    // Writes the old level field directly, as an old save would hold it. Validating twice shows
    // that the conversion is not repeated, since the progress is still exactly 20.
    Record()->levelObscuredInt = 20;
    MasteryUtils::ValidateMasteryData(*hero);
    MasteryUtils::ValidateMasteryData(*hero);
    EXPECT_EQ(chosen->GetLevelProgress(0), 20);
    EXPECT_GT(UserDataUtils::GetCharacterTotalPower(*hero), power);

    // The setter replaces levels and does not promise the exact total: 39 reads back as 32.
    MasteryUtils::SetTotalMasteryLevel(39, *hero);
    EXPECT_EQ(MasteryUtils::GetTotalMasteryLevel(*hero), 32);
}

TEST_F(Growth, OnlyOwnedRunesOfTheRightTypeArePutAsideAtTheNextStepsPrice) {
    MasteryUtils::SetTotalMasteryLevel(32, *hero);
    hero->inventoryData->AddRune(RuneType::OFFENSE, RuneRarity::RARE, 2);
    hero->inventoryData->AddRune(RuneType::TACTIC, RuneRarity::COMMON, 2);
    // Two such runes are owned, so the third call adds nothing. The TACTIC rune is owned but of
    // the wrong type, and the OFFENSE rune of rank MAGIC was not given to him. Removing runes that
    // were not put aside leaves the choice as it was.
    for (int i = 0; i < 3; ++i) chosen->AddMaterial(RuneType::OFFENSE, RuneRarity::RARE);
    chosen->AddMaterial(RuneType::TACTIC, RuneRarity::COMMON);
    chosen->AddMaterial(RuneType::OFFENSE, RuneRarity::MAGIC);
    chosen->RemoveMaterial(RuneType::OFFENSE, RuneRarity::MAGIC);
    chosen->RemoveMaterial(RuneType::TACTIC, RuneRarity::RARE);
    EXPECT_EQ(chosen->GetMaterialDatas().size(), 1u);
    // Two RARE runes give 12,500 each.
    EXPECT_EQ(chosen->GetRawMaterialsExp(), 25'000);
    // The price is per rune and taken from the step ahead: at a total of 32 that is step five,
    // charged twice.
    EXPECT_EQ(chosen->GetSoulRequire(), 2 * Step(5)->soulRequire);
}

TEST_F(Growth, AnotherHerosPowerGivesHisBonusToTheSelectedOne) {
    using enum items::EnhanceItemType;
    chosen->AddMaterialData({RuneRarity::MAGIC, 1});
    EXPECT_EQ(chosen->GetMaterialsExpWithSoulLink(), 2500);
    Link(3);
    EXPECT_GT(chosen->GetMaterialsExpWithSoulLink(), 2500);
    // The bonuses are separate: group 3 raises mastery experience but leaves equipment at 0, group
    // 2 raises equipment, and neither touches pets.
    EXPECT_EQ(SoulLinkUtils::GetAwakenBonusExp(1000, EQUIPMENT), 0);
    Link(2);
    EXPECT_GT(SoulLinkUtils::GetAwakenBonusExp(1000, EQUIPMENT), 0);
    EXPECT_EQ(SoulLinkUtils::GetAwakenBonusExp(1000, PET), 0);

    // Switching off this one entry takes the bonus away although both heroes are still linked, so
    // the result is back at the plain 2500.
    SoulLinkUtils::Config()->constants["0"].enabled = false;
    EXPECT_EQ(chosen->GetMaterialsExpWithSoulLink(), 2500);
    EXPECT_FALSE(SoulLinkUtils::GetNextMilestone(BonusType::INCREASE_ITEM_DROP_RATE, hero));
}

TEST_F(Growth, ASoulLinkWithoutABonusTellsAMissingHeroFromAWeakOne) {
    using app::LocalizationText;
    // A lambda, so that the line is built anew after the hero has been added.
    auto line = [] { return SoulLinkUtils::Describe("MASTERY_SOUL_LINK_BONUS_DESC", BonusType::INCREASE_MASTERY_EXP); };
    const auto name = CharacterSelectionUtils::GetCharacterFirstName(CharacterSelectionUtils::GetCharacterCode(3));
    EXPECT_EQ(line(), LocalizationText::Format("SOUL_LINK_NOT_MET", name));
    Service::Get<player_data::UserData>()->AddCharacter(
        UserDataUtils::CreateCharacter(3, 1, player_data::CharacterCreationContext::Free));
    EXPECT_EQ(line(), LocalizationText::Format("SOUL_LINK_NOT_YET", name));
}

TEST_F(Growth, CodesStandForGroupsAndTheFifthIsOnlyAnnounced) {
    using Roster = CharacterSelectionUtils;
    auto& account = *Service::Get<player_data::UserData>();
    // Max stands for no particular group here and still finds the current hero, while the code of
    // a group he does not own finds nothing.
    EXPECT_EQ(Roster::FindCharacter(account, CharacterCode::Max), hero);
    EXPECT_FALSE(Roster::FindCharacter(account, Roster::GetCharacterCode(2)));
    EXPECT_FALSE(Roster::IsCharacterAvailable(Roster::GetCharacterCode(5)));
    // Group 5 has a code although it is not available; 0 and 6 lie just outside the range and
    // throw.
    for (int groupId : {0, 6}) EXPECT_THROW(Roster::GetCharacterCode(groupId), Error);
}
