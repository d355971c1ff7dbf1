/*
 * Carries out the signals that give the current hero resources or take them from him. Each signal
 * is bound to a command, which gets its values by injection, changes the hero and in most cases
 * asks for a save. Experience can set off a chain: when it raises the level, the level-up signal
 * starts a second command that opens skills, hands out the rewards of the levels gained and
 * announces the level reached. Some commands also report to the daily quests.
 */
#include "game/player_data/resource_commands.h"
#include "game/config/account/level_up_config.h"
#include "game/player_data/goals/achievement_listeners.h"
#include "game/player_data/goals/daily_quest_logic.h"
#include "game/player_data/save_controller.h"
#include "game/records/saturated.h"
#include "game/player_data/user_data_utils.h"
#include "game/app/feature.h"
#include "game/records/arena_data.h"
#include "game/player_data/news.h"

namespace player_data {
namespace {

// Changes the current hero, then asks for a save.
class HeroCommand : public Command {
protected:
    // Taken when the command is constructed, so the whole of Execute works on the same hero even
    // if the selection changes meanwhile.
    Ref<MainCharacterData> hero = CurrentHero();
};

class AddCharacterExpCmd : public HeroCommand {
    Inject<int> amount;
    Inject<CharacterLevelUpSignal> characterLevelUp;

    void Execute() override {
        // The level must be read before SetExp, as the comparison below is the only sign of a
        // level-up.
        const int levelBefore = UserDataUtils::GetCharacterLevel(*hero);
        // The sum is taken in 64 bits, since 2,000,000,000 + 500,000,000 would overflow an int.
        // The cap then stops experience at the hero's maximum.
        hero->SetExp(std::min(UserDataUtils::GetMaxExpReached(hero->groupId, hero->subId),
                              Saturated(std::int64_t(hero->GetExp()) + amount)));
        const int levelAfter = UserDataUtils::GetCharacterLevel(*hero);
        // A gain over several levels sends one signal with both ends, such as 4 and 6, and not one
        // for each level.
        if (levelAfter > levelBefore) characterLevelUp->Dispatch({levelBefore, levelAfter});
        SaveSoon();
    }
};

class AddCharacterSoulCmd : public HeroCommand {
    Inject<int> amount;
    Inject<std::string> source;

    void Execute() override {
        const auto highest = [&] { return Whole(hero->highestValueData->GetValue(ValueName::Soul)); };
        hero->AddSoul(amount, source);
        // Must be read before PutValue, or the listener would get the same number twice and see no
        // change.
        const int before = highest();
        hero->highestValueData->PutValue(ValueName::Soul, hero->GetSoul());
        SoulChangeListener().OnHighestValueOfSoulChange(before, highest());
        SaveSoon();
        DailyQuest::Report(DailyQuest::GAIN_GOLD, amount);
    }
};

class AddCharacterCrystalCmd : public HeroCommand {
    Inject<int> amount;
    Inject<std::string> source;
    void Execute() override {
        hero->AddCrystal(amount, source);
        SaveSoon();
    }
};

class AddCharacterStaminaCmd : public HeroCommand {
    Inject<int> amount;
    void Execute() override {
        hero->stamina.AddKey(amount);
        SaveSoon();
    }
};
class AddCharacterArenaKeyCmd : public HeroCommand {
    Inject<int> amount;
    void Execute() override {
        hero->duelArenaData->AddKey(amount);
        SaveSoon();
    }
};
class AddCharacterVideoTicketCmd : public HeroCommand {
    Inject<int> amount;
    void Execute() override {
        hero->videoTicket.AddKey(amount);
        SaveSoon();
    }
};

class AddCharacterSkillPointCmd : public HeroCommand {
    Inject<int> points;
    Inject<RewardReason> reason;
    Inject<OnAddCharacterSkillPointSuccessSignal> onAdded;
    void Execute() override {
        // Points from level-ups are booked apart from bonus points, so the reason decides which of
        // the two counts grows.
        reason == RewardReason::LevelUp ? hero->characterSkillData->AddSkillPointByLevel(points)
                                        : hero->characterSkillData->AddPointBonus(points);
        SaveSoon();
        // Sent after the points are added, so a listener that reads the hero finds them there.
        onAdded->Dispatch(points);
    }
};

class ConsumeCrystalCmd : public HeroCommand {
    Inject<int> amount;
    Inject<std::string> source;
    void Execute() override {
        hero->ConsumeCrystal(amount, source);
        SaveSoon();
        // A negative amount isn't reported as spending.
        if (amount >= 0) DailyQuest::Report(DailyQuest::SPEND_CRYSTAL, amount);
    }
};
class ConsumeSoulCmd : public HeroCommand {
    Inject<int> amount;
    Inject<std::string> source;
    void Execute() override {
        hero->ConsumeSoul(amount, source);
        SaveSoon();
        if (amount >= 0) DailyQuest::Report(DailyQuest::SPEND_SOUL, amount);
    }
};

class CharacterLevelUpCmd : public HeroCommand {
    Inject<CharacterLevelUpParameter> levels;
    Inject<LevelReachedSignal> reached;
    Inject<AddRewardFromItemInfoSignal> addReward;

    void Execute() override {
        // Without a rise there is nothing to give; going from 5 to 3, RewardsOfLevels would
        // otherwise hand out -2 skill points.
        if (levels->levelAfter <= levels->levelBefore) return;
        OpenSkills();
        // The reason LevelUp is the one AddCharacterSkillPointCmd looks for when it books points
        // by level.
        addReward->Dispatch(
            Make<AddRewardParameter>(RewardsOfLevels(levels), Callback<>(), false, RewardReason::LevelUp));
        UserDataUtils::NoteHighestStats(*hero);
        // Comes last, after skills, rewards and highest stats have been dealt with. No save is
        // asked for here; AddCharacterExpCmd does that after its dispatch.
        reached->Dispatch(levels->levelAfter);
    }

    void OpenSkills() {
        const auto [before, after] = *levels;
        for (auto preset : EnumMembers<items::SkillPreset>())
            items::SkillDataUtils::AutoGenerateActiveSkillEquippedWithCurrentLevel(*hero, preset);
        const auto unlocked = items::SkillDataUtils::GetNewSkillUnlocked(hero->groupId, hero->subId, before, after);
        // The lists are copied, so unlocked is still whole for LevelUp below. Skills are announced
        // in this order: active, signature, passive.
        for (auto& skills : {unlocked.active, unlocked.signature, unlocked.passive})
            app::OfHero<NewSkillUnlockNotifyData>()->AddToQueue(skills);
        // Two level-ups before the player looks, 3 to 4 and 4 to 6, are kept as 3 to 6. The queue
        // above likewise holds the skills of both, but LevelUp below keeps only those of the
        // second.
        app::OfHero<CharacterLevelUpCacheData>()->SetLevelUp(before, after);
        app::OfHero<NewSkillUnlockDataManager>()->LevelUp(unlocked);
    }
};

}

ItemList RewardsOfLevels(const CharacterLevelUpParameter& levels) {
    auto table = config::GetConfig<config::LevelUpRewardConfig>();
    ItemList rewards;
    // Starts one above the old level, whose reward belongs to an earlier level-up. From 3 to 5
    // this gathers the rewards of levels 4 and 5, then adds one item of 2 skill points, one for
    // each level.
    for (int level = levels.levelBefore + 1; level <= levels.levelAfter; ++level)
        for (auto& item : table->GetLevelUpReward(level)->Generate()) rewards.push_back(item);
    rewards.push_back(Make<ItemInfo>(ItemType::SkillPoint, levels.levelAfter - levels.levelBefore, 1));
    return rewards;
}

static void BindResourceCommands(Context& context) {
    // This signal starts no command here; it is bound as a single shared object so that
    // AddCharacterSkillPointCmd and its listeners meet on the same one.
    context.injectionBinder->BindSingle<OnAddCharacterSkillPointSuccessSignal>();
    auto& commands = *context.commandBinder;
    commands.Bind<AddCharacterExpSignal>().To<AddCharacterExpCmd>();
    commands.Bind<AddCharacterSoulSignal>().To<AddCharacterSoulCmd>();
    commands.Bind<AddCharacterCrystalSignal>().To<AddCharacterCrystalCmd>();
    commands.Bind<AddCharacterStaminaSignal>().To<AddCharacterStaminaCmd>();
    commands.Bind<AddCharacterArenaKeySignal>().To<AddCharacterArenaKeyCmd>();
    commands.Bind<AddCharacterVideoTicketSignal>().To<AddCharacterVideoTicketCmd>();
    commands.Bind<AddCharacterSkillPointSignal>().To<AddCharacterSkillPointCmd>();
    commands.Bind<ConsumeCrystalSignal>().To<ConsumeCrystalCmd>();
    commands.Bind<ConsumeSoulSignal>().To<ConsumeSoulCmd>();
    commands.Bind<CharacterLevelUpSignal>().To<CharacterLevelUpCmd>();
}
// Constructing this object hands over the binding function, which is static and has no other
// caller in this file.
static const app::Feature feature("resources", BindResourceCommands);

}
