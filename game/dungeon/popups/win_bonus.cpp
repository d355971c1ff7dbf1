#include "game/dungeon/popups/win_bonus.h"
#include "engine/scene/mediator_of.h"
#include "engine/ui/lists.h"
#include "engine/ui/touch.h"
#include "game/app/coroutiner.h"
#include "game/app/localization.h"
#include "game/battle/effects/effect_table.h"
#include "game/config/game_constants.h"
#include "game/doors/boost_items.h"
#include "game/doors/payment.h"
#include "game/dungeon/popups/popup_helpers.h"
#include "game/dungeon/results/adventure_end.h"
#include "game/dungeon/run/dungeon_context.h"
#include "game/items/display/item_icons.h"
#include "game/items/display/item_texts.h"
#include "game/items/display/reward_views.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/last_shown.h"
#include "game/player_data/resource_commands.h"
#include "game/player_data/save_controller.h"
#include "game/records/character_data.h"
#include "game/records/preference_store.h"
#include "game/records/progress_data.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/show_each.h"

namespace dungeon {
using namespace player_data;
using app::LocalizationText;
using app::SignalManager;
using items::EquipmentConfigId;

static Registered<DungeonWinButtonX2> buttonX2;
static Registered<DungeonWinBonusRewardContainer> bonusRewardContainer;

static lobby::DungeonWatchVodData& Watched() { return *RunningMode()->MainCharacterData()->dungeonWatchVodData; }

// What the run itself has earned, without the hero's bonuses and tickets, times the rate of the day's next video.
static int MoreExp(const DungeonWinParameter& result) {
    auto& constants = config::GetConfig<config::GameConfigConstant>()->config;
    return constants.GetBonusExpFromWatchVodRate(Watched().watchVodBonusExpCount + 1) * result.expCollected;
}

static int MoreSouls(const DungeonWinParameter& result) {
    auto& constants = config::GetConfig<config::GameConfigConstant>()->config;
    return constants.GetBonusSoulFromWatchVodRate(Watched().watchVodBonusSoulCount + 1) * result.soulCollected;
}

// The last of the highest rarity, or none.
static Ref<EquipmentConfigId> FindEquipmentHighest(const DungeonWinParameter& parameter) {
    Ref<EquipmentConfigId> highest;
    for (auto& reward : parameter.rewards) {
        auto& equipment = reward->EquipmentConfigId;
        if (equipment && (!highest || equipment->Rarity >= highest->Rarity)) highest = equipment;
    }
    return highest;
}

static const config::DungeonDrop* DropsOf(const DungeonWinParameter& parameter) {
    return config::GetConfig<config::JsonDungeonDropConfig>()->FindDungeonDrop(parameter.dungeonId);
}

static bool CanRollItem(const DungeonWinParameter& parameter) {
    return DropsOf(parameter) && FindEquipmentHighest(parameter);
}

static void PayVideoPoint(Reason reason, Callback<> deliver) {
    auto pay = SignalManager::Get<shop::CheckAndConsumeResourcesToPurchaseSignal>();
    pay->Dispatch(shop::Currency::VideoPoint, 1, deliver, reason);
}

static void GrantAndShow(const ItemList& items, RewardReason reason, Callback<> shown) {
    auto reward = Make<AddRewardParameter>(items, shown, true, reason);
    reward->source = "";  // reports tell souls of a video from those of the dungeon
    SignalManager::Get<AddRewardFromItemInfoSignal>()->Dispatch(reward);
    SaveNow();  // the player has watched a video for it, and in a dungeon no other save is due
}

// ---- Taking an offer

namespace {

// The popup of the victory is told once that of the reward has closed.
template <class Told, class Value>
void Grant(const Ref<ItemInfo>& item, Value value) {
    GrantAndShow({item}, RewardReason::DungeonEnd, [told = RunSignal<Told>(), value] { told->Dispatch(value); });
}

void GainExp(const DungeonWinParameter& result) {
    int bonus = MoreExp(result);
    ++Watched().watchVodBonusExpCount;
    Grant<AddBonusExpFromWatchVodSignal>(Make<ItemInfo>(ItemType::Exp, bonus, 1), bonus);
}

void GainSoul(const DungeonWinParameter& result) {
    int bonus = MoreSouls(result);
    ++Watched().watchVodBonusSoulCount;
    Grant<AddBonusSoulFromWatchVodSignal>(Make<ItemInfo>(ItemType::Soul, bonus, 1), bonus);
}

void RegenerateItem(const DungeonWinParameter& result) {
    auto highest = FindEquipmentHighest(result);
    auto generator = items::EquipmentTools::GenerateEquipmentLogic(RunningMode()->MainCharacterData()->groupId);
    auto rolled = generator->Generate({{highest->EquipmentType, 100, ""}}, {{highest->Rarity, 100, ""}},
                                      DropsOf(result)->GradeDropPercentages(), "");
    ++Watched().watchVodRandomItemCount;
    Grant<AddEquipmentFromWatchVodSignal>(Make<ItemInfo>(rolled), rolled);
}

void TakeOffer(BonusItemType type, const Ref<DungeonWinParameter>& result) {
    switch (type) {
        case BonusItemType::Exp: return PayVideoPoint(Reason::ExpBonus, [result] { GainExp(*result); });
        case BonusItemType::Soul: return PayVideoPoint(Reason::SoulBonus, [result] { GainSoul(*result); });
        case BonusItemType::Item:
            if (CanRollItem(*result)) PayVideoPoint(Reason::ItemBonus, [result] { RegenerateItem(*result); });
    }
}

}

// ---- The offers

void DungeonWinButtonX2::Promise(int amount, const char* kind) {
    lb_multiple->text = LocalizationText::GetString(kind) + "\n+" + ToText(amount);
}

static constexpr BonusItemType offers[] = {BonusItemType::Exp, BonusItemType::Soul, BonusItemType::Item};

void DungeonWinBonusRewardContainer::OnCreate() {
    using enum EffectPathIndex;
    for (auto type : offers) {
        auto effect = type == BonusItemType::Item ? BtnBonusItemInDungeon : BtnX2RewardInDungeon;
        sparks.push_back(InstantiateUIFx(effect, ButtonOf(type), 7, true));
        OnClick(ButtonOf(type)).Add(this, [this, type] { TakeOffer(type, parameter); });
    }
}

void DungeonWinBonusRewardContainer::Show(const Ref<DungeonWinParameter>& result) {
    gameObject->SetActive(true);
    parameter = result;
    btn_exp->Promise(MoreExp(*parameter), "ITEM_TYPE_EXP");
    btn_soul->Promise(MoreSouls(*parameter), "ITEM_TYPE_SOUL");
    if (!CanGainExp(*RunningMode()->MainCharacterData())) HideButton(BonusItemType::Exp);
    if (CanRollItem(*parameter)) ShowItemOffer();
    else HideButton(BonusItemType::Item);
    Invite();
    Get<engine::Grid>()->Reposition();  // only now: those that are left stay under the finger
}

void DungeonWinBonusRewardContainer::ShowItemOffer() {
    auto highest = FindEquipmentHighest(*parameter);
    items::Utils::GetEquipmentBgRarity(highest->Rarity, sp_quality);
    items::Utils::GetEquipmentName(LocalizationText::GetString("RANDOM_EQUIPMENT"), highest->Rarity, lb_name);
    items::Utils::GetEquipmentSlotIconDefault(highest->EquipmentType, sp_icon);
}

void DungeonWinBonusRewardContainer::HideButton(BonusItemType type) {
    if (auto button = ButtonOf(type)) button->SetActive(false);
}

void DungeonWinBonusRewardContainer::Hide() {
    gameObject->SetActive(false);
    Invite();
}

// Without a video point the offers lie there, but nothing draws the player to them.
void DungeonWinBonusRewardContainer::Invite() {
    const bool canBeHad = UserResourcesUtils::GetCurrentVideoPoint(*RunningMode()->MainCharacterData()) > 0;
    bool isOpen = false;
    for (auto type : offers) {
        isOpen |= ButtonOf(type)->Active();
        ButtonOf(type)->Get<Button>()->LookUsable(canBeHad);
    }
    for (auto& spark : sparks) spark->SetActive(canBeHad);
    lb_leave->SetActive(isOpen && canBeHad);
}

Ref<GameObject> DungeonWinBonusRewardContainer::ButtonOf(BonusItemType type) const {
    switch (type) {
        case BonusItemType::Exp: return btn_exp->gameObject;
        case BonusItemType::Soul: return btn_soul->gameObject;
        case BonusItemType::Item: return btn_equipment;
    }
    return {};
}

// ---- A popup that offers the rewards once more

class DungeonWinBonusRewardPopup : public ui_services::BasePopup {
    RECORD(DungeonWinBonusRewardPopup, ui_services::BasePopup)
    FIELD(Ref<GameObject>, btn_close);
    FIELD(Ref<GameObject>, btn_skip);
    FIELD(Ref<GameObject>, wg_activeSkip);
    FIELD(Ref<GameObject>, btn_x2);
    FIELD(Ref<Tweener>, tweenAlpha);
    FIELD(std::vector<Ref<items::RewardItemView>>, rewardItemViews);

    static bool IsSkipped() { return PreferenceStore::GetBool(PreferenceStore::SKIP_DUNGEON_WIN_BONUS); }

    void Show(const ItemList& rewards) {
        SetActive(true);
        reward = rewards;
        UpdateReward();
        UpdateSkipIcon();
        SetActive(false);
        app::VORNCoroutiner::StartCoroutine(DelayActive());
    }
    void OnReceiveX2() { Hide(); }
    bool EnableBack() override { return true; }
    void ExecuteBack() override { Hide(); }

protected:
    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(btn_close).Add(this, &DungeonWinBonusRewardPopup::Hide);
        OnClick(btn_skip).Add(this, &DungeonWinBonusRewardPopup::Skip);
        OnClick(btn_x2).Add(this, &DungeonWinBonusRewardPopup::Claim);
    }

private:
    void UpdateReward() { ui_services::ShowEach(rewardItemViews, reward); }

    Routine DelayActive() {
        co_yield Seconds{0.3f};
        tweenAlpha->ResetToBeginning();
        SetActive(true);
        PlaySfx(UISfx::NOTIFY_REWARD);
        tweenAlpha->Play();
    }

    void Skip() {
        PreferenceStore::SetBool(PreferenceStore::SKIP_DUNGEON_WIN_BONUS, !IsSkipped());
        UpdateSkipIcon();
    }
    void UpdateSkipIcon() { wg_activeSkip->SetActive(IsSkipped()); }
    void Claim() { RunSignal<ReceiveX2ItemSignal>()->Dispatch(reward); }

    ItemList reward;
};
static Registered<DungeonWinBonusRewardPopup> bonusRewardPopup;

namespace {

class DungeonWinBonusRewardPopupMediator : public MediatorOf<DungeonWinBonusRewardPopup> {
    RECORD(DungeonWinBonusRewardPopupMediator, Mediator)
    void OnRegister() override { Listen<OnReceiveX2ItemSignal>(&DungeonWinBonusRewardPopup::OnReceiveX2); }
};

class ShowDungeonWinBonusRewardPopupCmd : public ui_services::BaseShowPopupCmd {
    Inject<ItemList> rewards;

    void Execute() override {
        static constexpr live::LastShown lastShown{PreferenceStore::LAST_TIME_SHOW_DUNGEON_WIN_BONUS};
        if (DungeonWinBonusRewardPopup::IsSkipped() && lastShown.WasToday()) return;
        lastShown.Save();
        GetInstance<DungeonWinBonusRewardPopup>("GUIPrefabs/Dungeon/DungeonWinBonusRewardPopup",
                                                ui_services::PopupCamera::UI_2)
            ->Show(rewards);
    }
};

class ReceiveX2ItemCmd : public Command {
    Inject<ItemList> rewards;

    void Execute() override {
        ItemList again = rewards;
        if (again.empty()) return;
        PayVideoPoint(Reason::ItemBonus, [again] {
            GrantAndShow(again, RewardReason::DungeonX2Item, {});
            RunSignal<OnReceiveX2ItemSignal>()->Dispatch();
        });
    }
};

const Bindings bindings("win bonus", [](Context& context) {
    context.commandBinder->Bind<ShowDungeonWinBonusRewardPopupSignal>().To<ShowDungeonWinBonusRewardPopupCmd>();
    context.commandBinder->Bind<ReceiveX2ItemSignal>().To<ReceiveX2ItemCmd>();
    context.mediationBinder->Bind<DungeonWinBonusRewardPopup>().To<DungeonWinBonusRewardPopupMediator>();
});

}
}
