/*
 * Runs the screen on which the player looks through the classes and picks, makes or tries a hero.
 * SelectionScene puts the popup under the shared camera, and the mediator passes signals on to it.
 * OnCreate builds the tabs, Show picks the one to start with, and a tab that is switched on
 * reports to SelectTab. There the account decides: ShowHero if it has a hero of the class,
 * ShowClass if not, both filling the same model and info panels. The state between these calls is
 * the current tab and the id of a hero just made.
 */
#include "engine/scene/mediator_of.h"
#include "game/app/feature.h"
#include "game/app/game_static_data.h"
#include "game/app/signals.h"
#include "game/battle/models/dressed_models.h"
#include "game/config/heroes/character_tables.h"
#include "game/config/items/generation_tables.h"
#include "game/config/shop/shop_config.h"
#include "game/doors/main_scene_entry.h"
#include "game/heroes/roster/roster.h"
#include "game/heroes/roster/selection_views.h"
#include "game/player_data/gear/equipment_generation.h"
#include "game/player_data/heroes/hero_classes.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/player_data/skill_data_utils.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/sound_manager.h"
#include "game/ui_services/utils.h"

namespace lobby {
namespace {

using namespace ui_services;
using app::Service;
using app::SignalManager;
using player_data::CurrentHero;
using player_data::MainCharacterData;
using player_data::UserData;
using player_data::UserDataUtils;
using Roster = CharacterSelectionUtils;

// The config has to hold at least this many entries, as Init takes the first four in their order.
constexpr int tabCount = 4;
// The level at which the skills of a class are asked for, so that the list also holds those that a
// hero gets later.
constexpr int everySkillLevel = 99;

std::vector<ShownSkill> SkillsOfClass(int groupId, int subId) {
    std::vector<ShownSkill> skills;
    for (auto& skill : config::GetConfig<config::HeroConfig>()->GetAllCharacterActiveSkillStats(groupId, subId))
        if (skill->IsUnlock(everySkillLevel)) skills.push_back({skill});
    return skills;
}

// Those in his slots, then the others.
std::vector<ShownSkill> SkillsOf(const MainCharacterData& hero) {
    const auto equipped = items::SkillDataUtils::GetListActiveSkillEquipped(hero, items::SkillPreset::PVE);
    auto slotOf = [&](const ShownSkill& shown) { return std::ranges::find(equipped, shown.skill->skillId); };
    auto skills = SkillsOfClass(hero.groupId, hero.subId);
    // The key is the place in the list of equipped skills, and for a skill not found there it is
    // the end, which sorts after all slots. With 7 and 3 equipped, the class skills 1, 3, 7 become
    // 7, 3, 1. The stable sort keeps the config's order among those that are not equipped.
    std::ranges::stable_sort(skills, {}, slotOf);
    for (auto& shown : skills) shown.isUsable = slotOf(shown) != equipped.end();
    return skills;
}

// One of the sets in which a class is tried.
std::optional<int> DrawSet(int groupId) {
    auto start =
        config::GetConfig<config::CharacterSelectionConfig>()->GetCharacterInitDemoData(groupId, Roster::subId);
    auto& bundles = start->productIdsFromShopBundle;
    // A class without sets is shown and tried with none: LookOf then returns a plain look.
    if (bundles.empty()) return {};
    return bundles[std::size_t(Utils::RandomRange(0, int(bundles.size())))];
}

// Turns a set into what the model wears. The rewards are rules for random equipment, so a piece is
// generated for each just to read its type, visual and rarity, and is then dropped. Rewards of
// other types, rules that the config doesn't know and pieces that can't be generated are passed
// over.
battle::DisplayCharacterInfo LookOf(int groupId, std::optional<int> set) {
    battle::DisplayCharacterInfo look;
    if (!set) return look;
    for (auto& reward : config::GetConfig<config::ShopConfig>()->GetBundlePackageRewardInfos(*set)) {
        if (reward->GetItemType() != player_data::ItemType::RandomEquipment) continue;
        if (!config::GetConfig<config::JsonRandomEquipmentConfig>()->FindRandomEquipment(reward->rewardValue)) continue;
        if (auto piece = items::EquipmentTools::GenerateEquipmentLogic(groupId)->Generate(reward->rewardValue))
            look.UpdateInfo(piece->EquipmentType, {piece->visualId, piece->Rarity, true});
    }
    return look;
}

// A tab for each class, with the player's hero of it or the ways to one.
class CharacterSelectionPopup : public BasePopup {
    RECORD(CharacterSelectionPopup, BasePopup)
    FIELD(Ref<Table>, table_tab);
    FIELD(Ref<lobby::CreateCharacterWidget>, CreateCharacterWidget);
    FIELD(Ref<lobby::SelectCharacterWidget>, SelectCharacterWidget);
    FIELD(Ref<lobby::CharacterModelView>, CharacterModelView);
    FIELD(Ref<lobby::CharacterInfo>, CharacterInfo);
    FIELD(Ref<GameObject>, btn_back);

    void Show() {
        Service::Get<SoundManager>()->playMusic(MusicScene::CHARACTER_SELETION, 0);
        auto link = SoulLinkUtils::GetDataManager();
        // A class that was tried in a dungeon has been left here by CreateCharacterWidget::Try and
        // goes before the tab chosen in Init. It is cleared right after reading, or the next
        // opening would land on it again.
        curTab = link->GetCurrentCharacter().value_or(curTab);
        link->ResetCurrentCharacter();
        UpdateTab();
    }

    void OnCreateCharacter(Ref<MainCharacterData> hero) {
        // Has to be set before UpdateInfo, which leads to ShowHero, where the id is used up.
        newCharId = hero->id;
        UpdateInfo();
    }
    void OnDeleteCharacter(Ref<MainCharacterData>) { UpdateInfo(); }

    bool EnableBack() override { return true; }
    void ExecuteBack() override {
        if (app::Session()->IsInLoadingScene()) return;  // the back key reaches behind its screen
        // If the player has created a hero and doesn't choose him, he returns as the hero with whom he came.
        auto hero = Service::Get<UserData>()->GetMainCharacterData(app::Session()->playedHero);
        // The hero with whom he came may have been deleted on this screen; then the current one is
        // taken. Without either the player stays here.
        if (!hero) hero = CurrentHero();
        if (hero) SignalManager::Get<SelectCharacterSignal>()->Dispatch(hero);
    }

private:
    void OnCreate() override {
        BasePopup::OnCreate();
        OnClick(btn_back).Add(this, &CharacterSelectionPopup::ExecuteBack);
        btn_back->SetActive(app::Session()->hasEnterMainScene);
        Init();
    }

    void Init() {
        auto& entries = config::GetConfig<config::CharacterSelectionConfig>()->GetCharacterSelectionElementInfos();
        for (std::size_t i = 0; i < tabCount; ++i) {
            auto tab = Utils::InstantiatePrefab<CharacterSelectionTabView>(
                "GUIPrefabs/CharacterSelection/CharacterSelectionTabView", table_tab->gameObject);
            tab->gameObject->name = fmt::format("Hero{}", entries.at(i)->groupId);
            tab->Init(*entries[i], {this, &CharacterSelectionPopup::SelectTab});
            tabViews.push_back(tab);
        }
        table_tab->Reposition();
        UpdateTabText();
        // Just notes the tab to start with. It is switched on in Show, which may put a tried class
        // in its place.
        curTab = GetTabSelect();
    }

    // GetCharacterCode is asked only about group ids from 1 up to that of Char5; with no hero, or
    // one of another group, the answer is Max.
    static CharacterCode GetTabSelect() {
        auto hero = CurrentHero();
        const bool isKnown =
            hero && hero->groupId >= 1 && hero->groupId <= Roster::GetCharacterId(CharacterCode::Char5);
        return isKnown ? Roster::GetCharacterCode(hero->groupId) : CharacterCode::Max;
    }

    void UpdateTab() {
        for (auto& tab : tabViews) tab->OnChangeTab(curTab);
    }

    void UpdateTabText() {
        for (auto& tab : tabViews) {
            // The default comes first for all tabs, so that one whose hero has been deleted goes
            // back to the name of its class.
            tab->SetDefaultText();
            auto hero = Roster::FindCharacter(*Service::Get<UserData>(), tab->tabType);
            if (!hero) continue;
            tab->SetText(hero->displayName, fmt::format("{} {}", LocalizationText::GetString("LV"),
                                                        UserDataUtils::GetCharacterLevel(*hero)));
            tab->DisableStatus();
        }
    }

    void UpdateInfo() {
        // Called directly, because after creating or deleting the tab stays the same and wouldn't
        // report a change.
        SelectTab(curTab);
        UpdateTabText();
    }

    void SelectTab(CharacterCode code) {
        curTab = code;
        CreateCharacterWidget->Hide();
        SelectCharacterWidget->Hide();
        if (auto hero = Roster::FindCharacter(*Service::Get<UserData>(), code)) ShowHero(hero);
        else ShowClass(code);
    }

    void ShowHero(const Ref<MainCharacterData>& hero) {
        SelectCharacterWidget->Show(hero);
        // The exchange clears the id while comparing it, so a new hero is greeted as new once;
        // when the player comes back to the tab, he appears like any other.
        CharacterModelView->UpdateModel(hero, hero->id == std::exchange(newCharId, 0));
        CharacterInfo->Show(hero->groupId, SkillsOf(*hero), hero);
        ShowHome(hero->groupId);
    }

    void ShowClass(CharacterCode code) {
        // A class that isn't available yet borrows the model, skills and background of group 1,
        // while the widget still gets the real code.
        const int groupId = Roster::IsCharacterAvailable(code) ? Roster::GetCharacterId(code) : 1;
        // Drawn once and used twice: the model wears this set, and the widget keeps it for the
        // trial. Each visit to the tab draws again.
        const auto set = DrawSet(groupId);
        CreateCharacterWidget->Show(code, set);
        CharacterModelView->UpdateModel(groupId, Roster::subId, LookOf(groupId, set), false);
        CharacterInfo->Show(groupId, SkillsOfClass(groupId, Roster::subId), {});
        ShowHome(groupId);
    }

    static void ShowHome(int groupId) {
        SignalManager::Get<ShowBackgroundPopupSignal>()->Dispatch(
            fmt::format("GUItextures/BG/mainscreen_character{}", groupId));
    }

    std::vector<Ref<CharacterSelectionTabView>> tabViews;
    CharacterCode curTab = CharacterCode::Max;
    int newCharId = 0;  // of a hero made a moment ago
};

class CharacterSelectionPopupMediator : public MediatorOf<CharacterSelectionPopup> {
    RECORD(CharacterSelectionPopupMediator, Mediator)
    void OnRegister() override {
        Listen<OnCreateCharacterSuccessSignal>(&CharacterSelectionPopup::OnCreateCharacter);
        // This signal is sent when the scene has finished loading, so the popup exists and listens
        // by then.
        Listen<ShowCharacterSelectionPopupSignal>(&CharacterSelectionPopup::Show);
        Listen<OnDeleteCharacterSuccessSignal>(&CharacterSelectionPopup::OnDeleteCharacter);
    }
};

// Puts the screen below the camera that all scenes share.
class SelectionScene : public Component {
    RECORD(SelectionScene, Component)
    void OnCreate() override {
        Utils::AddChild("GUIPrefabs/CharacterSelection/CharacterSelectionPopup",
                        Utils::PopupsRoot(Utils::GetCamera(PopupCamera::UI_1)))
            ->SetActive(true);
    }
};

void BindSelectionScreen(Context& context) {
    context.mediationBinder->Bind<CharacterSelectionPopup>().To<CharacterSelectionPopupMediator>();
}
const app::Feature feature("hero selection", BindSelectionScreen);
const Registered<CharacterSelectionPopup, SelectionScene> registered;

}
}
