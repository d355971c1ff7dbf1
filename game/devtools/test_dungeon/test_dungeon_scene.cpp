/*
 * Lets a developer type in a hero, rebuilds him from the inputs, shows his stats and sends him
 * into a dungeon, tower floor or raid room. A submitted input only marks the scene stale; the next
 * late frame, or an enter button before it, does the rebuild. TestDungeonTools keeps the numbers:
 * it fills the inputs at creation and takes them back after a rebuild that didn't throw. Skill
 * rows store their levels and orders there themselves, and the rebuild copies the levels into the
 * hero's loadout. Entering equips the active skills before it dispatches its signal.
 */
#include "engine/core/text.h"
#include "game/app/localization.h"
#include "game/app/signals.h"
#include "game/config/dungeons/tower_config.h"
#include "game/config/items/equipment_visuals.h"
#include "game/config/items/pet_tables.h"
#include "game/devtools/scene_pieces.h"
#include "game/devtools/test_dungeon/raid_rooms.h"
#include "game/devtools/test_dungeon/skill_editors.h"
#include "game/devtools/test_scenes.h"
#include "game/doors/last_places.h"
#include "game/doors/tower_signals.h"
#include "game/dungeon/modes/adventure_mode.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/online/raid/raid_state.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/records/items/inventory.h"
#include "game/records/items/pet.h"
#include "game/records/progress_data.h"

namespace devtools {
namespace {

using namespace items;
using app::SignalManager;
using config::ScenarioDifficulty;
using player_data::CurrentHero;
using player_data::MainCharacterData;
using player_data::UserDataUtils;

// What the values of a stat block are called, in their order there.
ENUM(StatName, HP, Def, Atk, CritChance, SkillCritChance, CritDamage, SkillCritDamage, MagicResist, DamageReduction,
     DamageAmplification, DamageBlockPerAttack, MagicDamageBarrier, BonusItemDropRate, BonusExpGain, BonusSoulGain,
     KnockbackWeight, KnockdownWeight, BonusAttack, BonusCritDamage, BonusCritChance, BonusSkillDamage,
     BonusDamageBlockPerAttack, BonusDef, BonusMagicResist, BonusHpPerHit, BonusHp, BonusHpPercent,
     BonusDamageAgainstBoss, BonusDamagePvP, BonusAttackSpeed, BonusCooldownReduction, BonusAttackPercent,
     BonusDefPercent, BlockChance, HpRecoveryPerSecond, LifeSteal, MissChance, BonusMovSpd, DodgeChance,
     BossDamageReduction, AtkSpd, MovSpd, BonusHpPercentPerKill)

Ref<SkillEquippedData> Loadout(const MainCharacterData& hero) {
    // Every read and write of skills in this scene goes through this one preset, so what SaveSkill
    // sets is what GetSkillDesc prints and GenerateData equips into.
    return SkillDataUtils::GetSkillEquippedData(hero, SkillPreset::PVE);
}

// A developer puts a hero together, and enters any dungeon, floor of the tower or room of the raid with him.
class TestDungeonScene : public Component {
    RECORD(TestDungeonScene, Component)
    FIELD(Ref<TextInput>, map);
    FIELD(Ref<TextInput>, nodeOrder);
    FIELD(Ref<TextInput>, floor);
    FIELD(Ref<TextInput>, groupId);
    FIELD(Ref<TextInput>, subId);
    FIELD(Ref<TextInput>, level);
    FIELD(Ref<TextInput>, helmet);
    FIELD(Ref<TextInput>, armor);
    FIELD(Ref<TextInput>, pant);
    FIELD(Ref<TextInput>, weapon);
    FIELD(Ref<TextInput>, amulet);
    FIELD(Ref<TextInput>, ring);
    FIELD(Ref<TextInput>, petGroupId);
    FIELD(Ref<TextInput>, petSubId);
    FIELD(Ref<TextInput>, ancientId1);
    FIELD(Ref<TextInput>, ancientLv1);
    FIELD(Ref<TextInput>, ancientId2);
    FIELD(Ref<TextInput>, ancientLv2);
    FIELD(Ref<devtools::PopupList>, PopupList);
    FIELD(Ref<Label>, lb_difficulty);
    FIELD(Ref<Label>, lb_stat);
    FIELD(Ref<GameObject>, btn_dungeon);
    FIELD(Ref<GameObject>, btn_tower);
    FIELD(Ref<TextInput>, lab);
    FIELD(Ref<GameObject>, btn_raid);
    FIELD(Ref<GameObject>, btn_back);
    FIELD(Ref<GameObject>, table_signature);
    FIELD(Ref<GameObject>, table_passive);

    void GenerateData();  // equips the active skills in the typed order
    void EnterDungeon();
    void EnterTower();
    void EnterRaid();
    void EnterArena() { GenerateData(); }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override { StartTask(ShowSummary(Summary())); }
    void OnLateFrame() override { Rebuild(); }

private:
    // Ties an input of the scene to the number in TestDungeonTools that it edits, both as pointers
    // to members, so that one table serves for filling the inputs and for reading them back.
    struct TypedNumber {
        Ref<TextInput> TestDungeonScene::*input;
        int TestDungeonTools::*value;
    };
    static const std::vector<TypedNumber>& TypedNumbers();
    // A piece of equipment that is described by a single number: the input gives the amount,
    // `stat` says what it raises.
    struct Slot {
        EquipmentType type;
        StatType stat;
        Ref<TextInput> TestDungeonScene::*input;
    };
    static const std::vector<Slot>& Slots();

    void FollowEditors();
    void GenerateSaveDungeon() const;
    void GenerateSaveTower() const;
    ScenarioDifficulty Difficulty() const { return DifficultyOf(lb_difficulty->text); }

    // Takes the Ref by value, because the coroutine goes on after its caller has returned and
    // needs its own hold on the view.
    static Routine ShowSummary(Ref<ScrollView> summary) {
        co_yield NextFrame{};  // once it has been laid out
        summary->ResetPosition();
    }
    Ref<ScrollView> Summary() const { return lb_stat->gameObject->GetAbove<ScrollView>(); }
    // Only sets the flag, so several submits and row events within one frame lead to a single
    // rebuild.
    void LaterUpdateData() { isStale = true; }
    void Rebuild();
    void UpdateData(bool isInit);
    void TakeTyped() const;
    void Wear(MainCharacterData& hero, const Slot& slot) const;
    static Ref<EquipmentConfigId> GenerateEquipmentData(EquipmentType type, StatType stat, const TextInput& input);
    static void UpdateAncient(MainCharacterData& hero, int id, int tier, SlotType slot);
    static void UpdatePet(MainCharacterData& hero, int group, int sub);
    void UpdateSkill(const MainCharacterData& hero, int characterLevel, bool init) const;
    template <class Editor>
    static void UpdateSkill2(const SeparateData& skills, const std::vector<Ref<Editor>>& views, int characterLevel,
                             bool init);
    static void SaveSkill(const MainCharacterData& hero, int characterLevel);
    static std::string GetSkillDesc(const MainCharacterData& hero, int characterLevel);
    static std::string StatLines(const MainCharacterData& hero, int characterLevel);

    std::vector<Ref<TestDungeonActiveSkill>> activeSkills;
    std::vector<Ref<TestDungeonSignatureSkillView>> signatureSkillViews;
    std::vector<Ref<TestDungeonPassiveSkill>> passiveSkills;
    bool isStale = false;  // what was typed isn't the hero's yet
};

const Registered<TestDungeonScene> registered;

const std::vector<TestDungeonScene::TypedNumber>& TestDungeonScene::TypedNumbers() {
    using Scene = TestDungeonScene;
    using Tools = TestDungeonTools;
    // An entry here is all an input needs to be filled at creation, to trigger a rebuild and to be
    // stored afterwards. The map, node, floor and lab inputs are left out because they don't shape
    // the hero; they are read when a fight is entered.
    static const std::vector<TypedNumber> all{
        {&Scene::groupId, &Tools::groupdId},      {&Scene::subId, &Tools::subId},
        {&Scene::level, &Tools::level},           {&Scene::helmet, &Tools::helmetStat},
        {&Scene::armor, &Tools::armorStat},       {&Scene::pant, &Tools::pantStat},
        {&Scene::weapon, &Tools::weaponStat},     {&Scene::amulet, &Tools::amuletStat},
        {&Scene::ring, &Tools::ringStat},         {&Scene::petGroupId, &Tools::petGroupId},
        {&Scene::petSubId, &Tools::petSubId},     {&Scene::ancientId1, &Tools::ancientId1},
        {&Scene::ancientLv1, &Tools::ancientLv1}, {&Scene::ancientId2, &Tools::ancientId2},
        {&Scene::ancientLv2, &Tools::ancientLv2},
    };
    return all;
}

const std::vector<TestDungeonScene::Slot>& TestDungeonScene::Slots() {
    using Scene = TestDungeonScene;
    // Ancient equipment isn't listed, since it is described by a skill id and a tier and may fill
    // two slots; UpdateAncient handles it.
    static const std::vector<Slot> all{
        {EquipmentType::HELMET, StatType::BONUS_DEF, &Scene::helmet},
        {EquipmentType::CHEST_ARMOR, StatType::BONUS_DEF, &Scene::armor},
        {EquipmentType::PANT, StatType::BONUS_DEF, &Scene::pant},
        {EquipmentType::WEAPON, StatType::BONUS_ATK, &Scene::weapon},
        {EquipmentType::AMULET, StatType::BONUS_HP, &Scene::amulet},
        {EquipmentType::RING, StatType::BONUS_HP, &Scene::ring},
    };
    return all;
}

// ---- The scene

void TestDungeonScene::OnCreate() {
    InitTest();
    PlayAsTestHero()->bloodyTowerProgressData->UnlockAllFloor();
    activeSkills = gameObject->AllBelow<TestDungeonActiveSkill>(true);
    signatureSkillViews = table_signature->AllBelow<TestDungeonSignatureSkillView>(true);
    passiveSkills = table_passive->AllBelow<TestDungeonPassiveSkill>(true);
    OnClick(btn_dungeon).Add(this, &TestDungeonScene::EnterDungeon);
    OnClick(btn_tower).Add(this, &TestDungeonScene::EnterTower);
    OnClick(btn_raid).Add(this, &TestDungeonScene::EnterRaid);
    // The text is set before the handler is added, so filling the inputs can't mark the scene
    // stale. Raw() yields the plain pointer that the built-in ->* works on.
    for (auto& [input, value] : TypedNumbers()) {
        (this->*input)->SetText(std::to_string(TestDungeonTools::Get().Raw()->*value));
        (this->*input)->onSubmit.Add([this] { LaterUpdateData(); });
    }
    PopupList->onChange.Add([this](const std::string& chosen) { lb_difficulty->text = chosen; });
    FollowEditors();
    // Comes last because it reads the inputs filled above and shows skills in the rows collected
    // above. `true` makes the rows load their stored levels as well.
    UpdateData(true);
}

void TestDungeonScene::FollowEditors() {
    for (auto& row : activeSkills) {
        row->UpdateData.Add(this, &TestDungeonScene::LaterUpdateData);
        // Submitting one order stores the orders of all shown rows, so a number typed in another
        // row but not submitted there counts too. Hidden rows are skipped: they stand for no skill
        // of the present hero.
        row->updateOrder.Add([this] {
            for (auto& other : activeSkills)
                if (other->IsShown()) other->UpdateOrder();
        });
        // Works like the orders: every shown row checks and stores its three rune levels. Each
        // stored level raises that row's UpdateData, which merely sets the stale flag again.
        row->updateRune.Add([this] {
            for (auto& other : activeSkills)
                if (other->IsShown()) other->UpdateAllRune();
        });
    }
    // These rows store their own level before they raise UpdateData, so the scene has nothing to
    // do but rebuild.
    for (auto& row : signatureSkillViews) row->UpdateData.Add(this, &TestDungeonScene::LaterUpdateData);
    for (auto& row : passiveSkills) row->UpdateData.Add(this, &TestDungeonScene::LaterUpdateData);
}

void TestDungeonScene::OnEnable() {
    // Dungeon and raid share one difficulty list. The raid's choice is set first and then
    // overwritten by that of the last dungeon, so it stays only if GenerateSaveDungeon finds no
    // dungeon.
    ShowLastRaidRoom(*lab, *PopupList);
    lb_difficulty->text = PopupList->value;
    GenerateSaveDungeon();  // its difficulty comes first
    GenerateSaveTower();
}

void TestDungeonScene::GenerateSaveDungeon() const {
    int id = lobby::Places()->lastAdventureDungeonId;
    // An id of -1 means that no adventure dungeon was recorded; the one last entered from this
    // scene, which EnterDungeon stores, takes its place.
    if (id == -1) id = TestDungeonTools::Get()->dungeonId;
    auto dungeon = config::Dungeons()->GetDungeonInfo(id);
    if (!dungeon) return;
    map->SetText(std::to_string(dungeon->mapId));
    nodeOrder->SetText(std::to_string(dungeon->nodeOrder));
    PopupList->SetValue(ToText(dungeon->GetDifficulty()));
    lb_difficulty->text = PopupList->value;
}

void TestDungeonScene::GenerateSaveTower() const {
    auto last = config::GetConfig<config::BloodyTowerConfig>()->FindFloorById(lobby::Places()->lastBloodyDungeonId);
    // The input shows the floor's number, not its id, and 1 if the last id belongs to no floor.
    floor->SetText(std::to_string(last ? last->floor : 1));
}

// ---- The hero

void TestDungeonScene::Rebuild() {
    // The flag is cleared before the work. A rebuild that fails is thus not repeated every frame,
    // and a change announced during it is kept for the next one.
    if (!std::exchange(isStale, false)) return;
    UpdateData(false);
    // The new text may be shorter than the old, which could leave the view scrolled past its end.
    // Unlike ShowSummary, this doesn't ask for a reset to the start.
    Summary()->RestrictWithinBounds();
}

// Makes the hero in a fixed order: experience, equipment, skills, pet, and only then the summary,
// which is computed from all of these. The try encloses the whole body, so an exception from any
// step ends here: its message is added below the text written so far, and the frame goes on. Steps
// already done aren't undone.
void TestDungeonScene::UpdateData(bool isInit) try {
    auto typed = [](const Ref<TextInput>& input) { return ToNumber<int>(input->text); };
    const int group = typed(groupId), sub = typed(subId), characterLevel = typed(level);
    const int petGroup = typed(petGroupId), petSub = typed(petSubId);
    const int firstAncient = typed(ancientId1), firstTier = typed(ancientLv1);
    const int secondAncient = typed(ancientId2), secondTier = typed(ancientLv2);
    // Written before the hero is made, so that the typed numbers stand above the message if a
    // later step throws.
    lb_stat->text = fmt::format("Group: {}\nSubId: {}\nLevel: {}", group, sub, characterLevel);

    auto hero = PlayAs(group, sub);
    // The level is given to the hero as the experience needed to reach it, which depends on his
    // group and sub id.
    hero->SetExp(UserDataUtils::GetExpNeedToUpToLevel(group, sub, characterLevel));
    for (auto& slot : Slots()) Wear(*hero, slot);
    UpdateAncient(*hero, firstAncient, firstTier, SlotType::SLOT_1);
    UpdateAncient(*hero, secondAncient, secondTier, SlotType::SLOT_2);
    // `isInit` is true only for the call from OnCreate.
    UpdateSkill(*hero, characterLevel, isInit);
    SaveSkill(*hero, characterLevel);
    UpdatePet(*hero, petGroup, petSub);

    lb_stat->text += StatLines(*hero, characterLevel) + GetSkillDesc(*hero, characterLevel);
    // Last, so that numbers which made a step throw aren't stored. GenerateData reads group, sub
    // id and level from there.
    TakeTyped();
} catch (const std::exception& error) {
    lb_stat->text += fmt::format("\n\n{}", error.what());
    LogException(error, "the hero of the test dungeon");
}

void TestDungeonScene::TakeTyped() const {
    auto tools = TestDungeonTools::Get();
    for (auto& [input, value] : TypedNumbers()) tools.Raw()->*value = ToNumber<int>((this->*input)->text);
}

void TestDungeonScene::Wear(MainCharacterData& hero, const Slot& slot) const {
    auto& worn = *hero._characterEquippedEquipmentData;
    // The item has to enter the inventory first, because equipping goes by the collectID it gets
    // there. No item means that the slot is emptied, so a piece from before can't stay on.
    if (auto item = GenerateEquipmentData(slot.type, slot.stat, *(this->*slot.input)))
        worn.EquipEquipment(slot.type, hero.inventoryData->AddNewEquipment(item)->collectID);
    else worn.UnEquipEquipment(slot.type);
}

Ref<EquipmentConfigId> TestDungeonScene::GenerateEquipmentData(EquipmentType type, StatType stat,
                                                               const TextInput& input) {
    const int value = ToNumber<int>(input.text);
    // A number below 1 stands for no equipment. With 500 in the weapon input, the result is a
    // common weapon of tier one with 500 BONUS_ATK; with 0 there is none, and Wear empties the
    // slot.
    if (value < 1) return {};
    auto item = Make<EquipmentConfigId>()->FakeData(type, EquipmentTier::ONE, Rarity::COMMON,
                                                    EquipmentStat{float(value), stat});
    return EquipmentTools::ValidateEquipmentHasGenerated(item, *config::GetConfig<config::EquipmentVisualConfig>(),
                                                         "equipment");
}

void TestDungeonScene::UpdateAncient(MainCharacterData& hero, int id, int tier, SlotType slot) {
    auto& worn = *hero._characterEquippedEquipmentData;
    // An id below 1 empties just this slot; the other ancient slot is left as it is.
    if (id < 1) return worn.UnEquipEquipment(EquipmentType::ANCIENT, slot);
    auto item = Make<EquipmentConfigId>()->FakeData(EquipmentType::ANCIENT, EquipmentTier(tier), Rarity::RARE,
                                                    EquipmentStat{0, StatType::BONUS_ATK});
    item = EquipmentTools::ValidateEquipmentHasGenerated(item, *config::GetConfig<config::EquipmentVisualConfig>(),
                                                         fmt::format("ancient_{}", id));
    // Whatever ancient skills the item has by now are dropped, so the typed one is its only skill.
    // This must follow ValidateEquipmentHasGenerated, whose result replaces the item. The typed
    // tier serves twice, as the tier of the item and as that of its skill.
    item->ClearAncientSkills();
    item->AddAncientSkill(id, tier);
    worn.EquipEquipment(EquipmentType::ANCIENT, hero.inventoryData->AddNewEquipment(item)->collectID, slot);
}

void TestDungeonScene::UpdatePet(MainCharacterData& hero, int group, int sub) {
    // The advance stats serve as the test of whether such a pet exists. If not, the pet is taken
    // off and the rebuild goes on without one, so a wrong id doesn't cost the rest of the hero.
    if (!config::GetConfig<config::PetConfig>()->FindHeroAdvanceStats(group, sub)) {
        LogError("Not found pet id: {} {}", group, sub);
        return hero.petEquippedData->UnEquipPet();
    }
    auto pet = Make<PetConfigId>();
    pet->visualId = config::GetConfig<config::PetVisualConfig>()->GetPetVisualAvailableInfoFromId(group, sub).visualId;
    // The main stats are fixed at 1000 each for attack, health and defence; only the look and kind
    // of pet can be chosen.
    pet->mainStat = {{1000, StatType::BONUS_ATK}, {1000, StatType::BONUS_HP}, {1000, StatType::BONUS_DEF}};
    hero.petEquippedData->EquipPet(hero.inventoryData->AddNewPet(pet)->collectID);
}

// ---- His skills

void TestDungeonScene::UpdateSkill(const MainCharacterData& hero, int characterLevel, bool init) const {
    auto table = config::GetConfig<config::HeroConfig>();
    auto& active = table->GetAllCharacterActiveSkillStats(hero.groupId, hero.subId);
    for (std::size_t i = 0; i < activeSkills.size(); ++i) {
        // Rows and skills are matched by index. With 4 skills and 6 rows, rows 4 and 5 are hidden;
        // skills beyond the last row aren't shown.
        if (i >= active.size()) {
            activeSkills[i]->Hide();
            continue;
        }
        // Stored levels are loaded only the first time. Later rebuilds leave the inputs alone, so
        // a number that LevelIn corrected stays there until it is submitted.
        if (init) activeSkills[i]->FillInputs(*active[i]);
        activeSkills[i]->Show(active[i], characterLevel);
    }
    UpdateSkill2(SeparateData(table->GetAllSignatureSkillStats(hero.groupId, hero.subId)), signatureSkillViews,
                 characterLevel, init);
    UpdateSkill2(SeparateData(table->GetAllPassiveSkillStats(hero.groupId, hero.subId)), passiveSkills, characterLevel,
                 init);
}

template <class Editor>
void TestDungeonScene::UpdateSkill2(const SeparateData& skills, const std::vector<Ref<Editor>>& views,
                                    int characterLevel, bool init) {
    // Does for signature and passive skills what the loop above does for active ones, but asks
    // SeparateData which skill belongs to a view, as a gap may occur in the middle: if the first
    // row has 3 skills, view 3 is hidden while view 4 shows the second row's first skill.
    for (std::size_t i = 0; i < views.size(); ++i) {
        auto skill = skills.OfView(i);
        if (!skill) {
            views[i]->Hide();
            continue;
        }
        if (init) views[i]->FillInputs(*skill);
        views[i]->Show(skill, characterLevel);
    }
}

// Copies the stored levels of the skills open at this level into the hero's loadout. Two keys are
// in play: TestDungeonTools goes by the full Id(), the loadout by skillId alone. It must run
// before GetSkillDesc, which prints from the loadout.
void TestDungeonScene::SaveSkill(const MainCharacterData& hero, int characterLevel) {
    auto tools = TestDungeonTools::Get();
    auto loadout = Loadout(hero);
    const int group = hero.groupId, sub = hero.subId;
    for (auto& skill : SkillDataUtils::GetListActiveSkillAvailableWithLevel(group, sub, characterLevel))
        for (auto rune : {SkillRuneType::Power, SkillRuneType::Arcane, SkillRuneType::Tactic})
            loadout->SetRuneLevel(skill->skillId, rune, tools->GetActiveSkillRuneLevel(skill->Id(), rune));
    for (auto& skill : SkillDataUtils::GetListSignatureSkillStatsAvailableWithLevel(group, sub, characterLevel))
        loadout->SetSignatureSkillLevel(skill->skillId, tools->GetSignatureSkillLevel(skill->Id()));
    for (auto& skill : SkillDataUtils::GetListPassiveSkillAvailableWithLevel(group, sub, characterLevel))
        loadout->SetPassiveSkillLevel(skill->skillId, tools->GetPassiveSkillLevel(skill->Id()));
}

std::string TestDungeonScene::StatLines(const MainCharacterData& hero, int characterLevel) {
    auto stats = UserDataUtils::GenerateHeroDataWithEquipment(hero, characterLevel)->GetTotalStats();
    // Fills valueWithAttributeName, which the loop reads, so it has to come first.
    stats->Properties2Map();
    std::string lines;
    int place = 0;
    // Names and values are matched by position alone: the first entry is printed as HP, the second
    // as Def. A stat added to the block needs its name at the same place in StatName, or all later
    // lines carry the wrong name.
    for (auto& [key, value] : stats->valueWithAttributeName)
        lines += fmt::format("\n{}: {}", ToText(StatName(place++)), std::get<double>(value));
    return lines;
}

// Prints the levels from the loadout rather than from the inputs, so the summary shows what the
// hero really has.
std::string TestDungeonScene::GetSkillDesc(const MainCharacterData& hero, int characterLevel) {
    auto loadout = Loadout(hero);
    const int group = hero.groupId, sub = hero.subId;
    auto nameOf = [](const config::ISkillStat& skill) {
        return fmt::format("\n{} ({})", app::LocalizationText::GetString(skill.localizeName),
                           skill.Id().ParseConfigId());
    };
    std::string text = "\n\n-------ACTIVE SKILL-------";
    for (auto& skill : SkillDataUtils::GetListActiveSkillAvailableWithLevel(group, sub, characterLevel)) {
        const auto& runes = loadout->GetActiveSkillRuneData(skill->skillId);
        text += fmt::format("{} : Power ({}),Arcane ({}),Tactic ({})", nameOf(*skill), runes.powerRuneLevel,
                            runes.arcaneRuneLevel, runes.tacticRuneLevel);
    }
    text += "\n\n--------SIGNATURE SKILL-------";
    for (auto& skill : SkillDataUtils::GetListSignatureSkillStatsAvailableWithLevel(group, sub, characterLevel))
        text += fmt::format("{}: {}", nameOf(*skill), loadout->GetSignatureSkillLevel(skill->skillId));
    text += "\n\n--------PASSIVE SKILL-------";
    for (auto& skill : SkillDataUtils::GetListPassiveSkillAvailableWithLevel(group, sub, characterLevel))
        text += fmt::format("{}: {}", nameOf(*skill), loadout->GetPassiveSkillLevel(skill->skillId));
    return text;
}

void TestDungeonScene::GenerateData() {
    // A button may be clicked in the same frame in which a number was submitted, before the late
    // frame. Without this call the fight would start with the old hero.
    Rebuild();
    auto tools = TestDungeonTools::Get();
    // Held by value, because the sort and the partition reorder it.
    std::vector<Ref<config::CharacterActiveSkillStat>> skills =
        SkillDataUtils::GetListActiveSkillAvailableWithLevel(tools->groupdId, tools->subId, tools->level);
    // Skills with the same typed order keep their order in the table, as the sort is stable.
    std::ranges::stable_sort(skills, {}, [&](auto& skill) { return tools->GetActiveSkillOrder(skill->Id()); });
    auto isUltimate = [](auto& skill) { return IsUltimateSkill(skill->skillId); };
    // Moves the ultimates behind the others without disturbing the order in either group, and
    // returns the range of the ultimates. Orders A 2, B 1, C 0 and D 2, with C the ultimate, sort
    // to C, B, A, D and become B, A, D, C; `ultimates` then holds just C.
    const auto ultimates = std::ranges::stable_partition(skills, std::not_fn(isUltimate));

    auto loadout = Loadout(*CurrentHero());
    const int others = int(skills.size() - ultimates.size());
    // Slots count from 0 here, and slot ultimateSlot - 1 is kept for the ultimate. In the example
    // B, A and D go to slots 0, 1 and 2 as far as these lie below it; skills beyond that aren't
    // equipped.
    for (int i = 0; i < std::min(others, SkillDataUtils::ultimateSlot - 1); ++i)
        loadout->EquipSkill(skills[std::size_t(i)]->skillId, i);
    // Of several ultimates, the one with the lowest typed order is taken.
    if (!ultimates.empty()) loadout->EquipSkill(ultimates.front()->skillId, SkillDataUtils::ultimateSlot - 1);
}

// ---- Into the fight

void TestDungeonScene::EnterDungeon() {
    GenerateData();
    auto dungeon =
        config::Dungeons()->GetDungeonInfo(ToNumber<int>(map->text), ToNumber<int>(nodeOrder->text), Difficulty());
    // If map, node and difficulty name no dungeon, nothing is entered, though the hero has been
    // prepared.
    if (!dungeon) return;
    // Remembered for GenerateSaveDungeon, which falls back on it when no last adventure dungeon is
    // recorded.
    TestDungeonTools::Get()->dungeonId = dungeon->id;
    SignalManager::Get<dungeon::LoadDungeonSignal>()->Dispatch(Make<dungeon::AdventureModeLogic>(dungeon));
}

void TestDungeonScene::EnterTower() {
    // Comes before the signal, so that the hero has his skills equipped when its listeners run.
    GenerateData();
    SignalManager::Get<lobby::EnterBloodyTowerSignal>()->Dispatch(
        config::GetConfig<config::BloodyTowerConfig>()->GetBloodyTowerFloorInfo(ToNumber<int>(floor->text)));
}

void TestDungeonScene::EnterRaid() {
    GenerateData();
    // The team consists of the current hero, so he is fetched only after GenerateData, whose
    // rebuild may have replaced him.
    EnterRaidRoom(*lab, lb_difficulty->text, Make<online::RaidTeamData>(CurrentHero()));
}

}
}
