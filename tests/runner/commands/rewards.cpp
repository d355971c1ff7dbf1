// Rewards, announcements and the chest.
#include "engine/io/preferences.h"
#include "game/app/signals.h"
#include "game/bag/rewards/chest_popup.h"
#include "game/bag/rewards/granting.h"
#include "game/bag/rewards/reward_popup.h"
#include "game/config/hero_config.h"
#include "game/doors/popup_notify.h"
#include "game/heroes/skills/level_up.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/items/display/reward_views.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/resource_commands.h"
#include "game/records/feature_unlocked.h"
#include "game/records/items/weapon_passives.h"
#include "tests/runner/command.h"
#include "tests/runner/game.h"
#include "tests/runner/hands.h"

namespace runner {
namespace {

using namespace items;
using namespace player_data;
using app::SignalManager;

// The commands grant rewards, announce them or lay them out as cards, and check what came of it.
// ReadRewards turns a script's text into the items that granting, queueing and the cards all use.
// Two numbers link the commands: callbacks raise finished when a list, a ticket or a round of
// announcements ends, and gearBefore keeps the size of the bag from before the last grant or
// ticket.
int finished = 0;
int gearBefore = 0;

int GearCount() { return CurrentHero()->inventoryData->TotalEquipmentCount(); }

// Soul:500, Soul:500:3 (three times), Rune:OFFENSE:RARE:4.
ItemList ReadRewards(const std::string& text) {
    ItemList rewards;
    for (auto& word : Split(text, " ")) {
        const auto parts = Split(word, ":");
        if (parts[0] == "Rune") {
            // Rune:OFFENSE:RARE:4 gives the type OFFENSE, the rarity RARE and the number 4. A word
            // without its last part raises an error here, so no incomplete rune is made.
            auto rune = Make<Rune>(0, std::stoi(parts.at(3)), ToEnum<RuneType>(parts[1]), ToEnum<RuneRarity>(parts[2]));
            rewards.push_back(Make<ItemInfo>(rune));
            rewards.back()->quantity = 1;
        } else {
            // For other kinds the third part is optional: Soul:500 passes on 500 and 1, Soul:500:3
            // passes on 500 and 3.
            rewards.push_back(items::Utils::ParseItemInfo2(parts[0], std::stoi(parts.at(1)),
                                                           parts.size() > 2 ? std::stoi(parts[2]) : 1));
        }
    }
    return rewards;
}

void Grant(const Words& words, bool showPopup) {
    // Counted before the signal goes out, because the gear may reach the bag during the dispatch
    // and would then be missing from the difference.
    gearBefore = GearCount();
    SignalManager::Get<AddRewardFromItemInfoSignal>()->Dispatch(Make<AddRewardParameter>(
        ReadRewards(words[0]), [] { ++finished; }, showPopup, RewardReason::GiftCode));
    // One frame passes, so that the next command meets the game after it has had a chance to
    // react.
    Frame();
}

const ScriptCommand reward("reward LIST", "grants and shows \"Soul:500 RandomRune:2:3 Rune:OFFENSE:RARE:4\"",
                           [](const Words& words) { Grant(words, true); });

const ScriptCommand quietReward("reward_quietly LIST", "grants what `reward` does, without popups",
                                [](const Words& words) { Grant(words, false); });

const ScriptCommand rewardsFinished("rewards_finished COUNT",
                                    "so many lists of rewards came to their end since the last check",
                                    [](const Words& words) {
                                        // Reads the counter and clears it in one step, so a failed
                                        // check does not spoil the next. Tickets and announcements
                                        // raise the same counter and are included in the number.
                                        const int count = std::exchange(finished, 0);
                                        if (count != words.Whole(0)) Fail(fmt::format("{} have finished", count));
                                    });

const ScriptCommand ticket("reward_ticket ROW", "opens a ticket of random equipment", [](const Words& words) {
    gearBefore = GearCount();
    SignalManager::Get<OpenRandomEquipmentTicketSignal>()->Dispatch(
        {.ItemInfo = Make<ItemInfo>(ItemType::RandomEquipment, words.Whole(0), 1), .finishFx = [] { ++finished; }});
    Frame();
});

const ScriptCommand queued("reward_queued LIST", "only announces these, behind those that wait",
                           [](const Words& words) {
                               for (auto& item : ReadRewards(words[0]))
                                   app::Service::Get<ShowRewardReceiveQueueManager>()->AddToQueue(item);
                               Frame();
                           });

// ---- The cards that other screens place

template <class Card>
Ref<Card> Lay(const char* path, const std::string& name, Vector2 at) {
    // The first card makes the table, and later ones find it by its name, also those of another
    // reward_cards while the table still stands.
    auto table = Look("Cards");
    if (!table) {
        auto camera = items::Utils::GetCamera(ui_services::PopupCamera::UI_2);
        table = items::Utils::AddChild("Theme/Screen", items::Utils::PopupsRoot(camera));
        table->name = "Cards";
    }
    auto card = items::Utils::InstantiatePrefab<Card>(path, table);
    // Each card gets a name of its own, such as Good0 or Gift2, by which it can be told from
    // others made of the same prefab.
    card->gameObject->name = name;
    card->gameObject->SetLocalPosition({at.x, at.y, 0});
    return card;
}

void LayCards(const Words& words) {
    // Each item takes a column 180 wide, beginning at -540, so the third stands at -180, with its
    // good above and its gift below.
    float x = -540;
    for (int place = 0; auto& item : ReadRewards(words[0])) {
        Lay<SimpleRewardView>("GUIPrefabs/SimpleRewardView", fmt::format("Good{}", place), {x, 260})->Show(item);
        Lay<RewardReceiveView>("GUIPrefabs/RewardReceivedView", fmt::format("Gift{}", place), {x, 30})->Show(item);
        ++place;
        x += 180;
    }
    // Takes the first piece of equipment the hero owns, so he must have at least one.
    auto worn = Make<ItemInfo>(CurrentHero()->inventoryData->GetAllEquipmentCollectDatas().at(0)->configId);
    auto soul = Make<ItemInfo>(ItemType::Soul, 1200, 1);
    // Loot and Purse each show two items in turn, in opposite order: one goes from souls to gear,
    // the other from gear to souls. Whatever a view keeps of its first item becomes visible in one
    // of them.
    auto loot = Lay<RewardItemView>("GUIPrefabs/RewardItemView", "Loot", {-540, -200});
    loot->Show(soul);
    loot->Show(worn);
    auto purse = Lay<RewardItemView>("GUIPrefabs/RewardItemView", "Purse", {-360, -200});
    purse->Show(worn);
    purse->Show(soul);
    Lay<UserDataPreview>("GUIPrefabs/UserDataPreview", "Account", {200, -220})->Show(app::Service::Get<UserData>());
    Frame();
}
const ScriptCommand cards("reward_cards LIST", "each as a good and a gift; below them loot and the account", LayCards);

// ---- Announcements

const ScriptCommand skill("announce_skill ID", "as the next announcement of the reward popup", [](const Words& words) {
    auto stat = config::GetConfig<config::HeroConfig>()->GetCharacterActiveSkillStat(SkillConfigId(words[0]));
    app::Service::Get<ui_services::PopupManager>()->Cached<RewardReceivePopup>()->ShowUnlockSkill(
        stat, lobby::WhatItDoes(stat), {});
    Frame();
});

const ScriptCommand announce("announce SCREEN", "runs the announcements that are due there", [](const Words& words) {
    // The end of the announcements is counted like that of a list of rewards, so rewards_finished
    // can confirm it.
    app::Service::Get<PopupNotifyManager>()->Check(words[0], [] { ++finished; });
    Frame();
});

const ScriptCommand gearGained("gear_gained COUNT", "so many pieces came into the bag with the last rewards",
                               [](const Words& words) {
                                   // The net change since the last grant or ticket: 12 pieces
                                   // before and 14 now make 2. Pieces that left the bag in between
                                   // lower it.
                                   const int gained = GearCount() - gearBefore;
                                   if (gained != words.Whole(0)) Fail(fmt::format("{} came", gained));
                               });

// Every text that is put together from the tables must come out whole.
void CheckItemTexts(const Words&) {
    auto check = [](const std::string& text) {
        // An empty text means that no words were found, and a brace that is left means that a
        // placeholder such as {0} was never filled.
        if (text.empty() || text.find('{') != std::string::npos) Fail("a text reads \"" + text + "\"");
    };
    for (auto stat : EnumMembers<StatType>()) check(items::Utils::GetStatTypeLocalize(stat));
    // Goes through the enum itself, so a passive skill added later is checked without a change
    // here. Its icon must be named icon_passive_ and then the skill's id.
    for (auto passive : EnumMembers<WeaponPassiveSkillName>()) {
        const EquipmentSkillInfo skill{ToText(passive), 1, EquipmentSkillType::PassiveSkill};
        check(items::Utils::GetEquipmentPassiveSkillName(skill));
        check(items::Utils::GetEquipmentPassiveSkillDesc(skill, 1));
        if (!items::Utils::GetAtlas("icon_passive_" + skill.skillId, AtlasName::SKILL_ICON, {}))
            Fail(skill.skillId + " has no icon");
    }
    check(items::Utils::GetEquipmentSkillDesc({"1_1_1001", 1}, 1));
}
const ScriptCommand itemTexts("item_texts", "all stats and weapon skills have their words", CheckItemTexts);

const ScriptCommand unseen("unseen MARK", "the device forgets this preference",
                           [](const Words& words) { Preferences::DeleteKey(words[0]); });

const ScriptCommand untold("untold FEATURE", "the hero has not been told of it yet", [](const Words& words) {
    // Removes every entry of the feature, and does nothing if the hero has not been told of it.
    std::erase(CurrentHero()->featureUnlocked->featuresUnlocked, ToEnum<app::FeatureName>(words[0]));
});

}
}
