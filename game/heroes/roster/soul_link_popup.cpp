/*
 * Fills a popup with one row per configured hero class. For a class the player has, the row shows
 * what the hero gives and how far his power is from the next milestone; for the others it shows
 * what he would give, with a button to get him. The rows are built once, when the popup is
 * created, and refilled at each Show, so a class gained in between changes its face. A click on
 * the unlock button hands the row's class to the soul link data manager and then opens character
 * selection.
 */
#include "engine/ui/lists.h"
#include "game/app/feature.h"
#include "game/doors/feature_unlock.h"
#include "game/heroes/roster/roster.h"
#include "game/items/display/item_icons.h"
#include "game/player_data/heroes/hero_classes.h"
#include "game/player_data/heroes/soul_link.h"
#include "game/player_data/user_data_utils.h"
#include "game/ui_services/popup.h"
#include "game/ui_services/show_popup.h"

namespace lobby {
namespace {

using namespace ui_services;
using player_data::MainCharacterData;

// Turns a fraction into a percentage with up to two decimals: 0.125 becomes 12.5.
double Percent(double fraction) { return RoundAway(fraction * 100, 2); }
// Joins a stem and a class id, so "SOUL_LINK_DESC_" and 2 give "SOUL_LINK_DESC_2". It serves for
// text keys and for the names of rows.
std::string Key(std::string_view stem, int groupId) { return fmt::format("{}{}", stem, groupId); }

// One class of hero: what he gives and what comes next, or what he would give.
class SoulLinkCharacterView : public Component {
    RECORD(SoulLinkCharacterView, Component)
    FIELD(Ref<Sprite>, sp_avatar);
    FIELD(Ref<GameObject>, objActive);
    FIELD(Ref<Label>, lb_Name);
    FIELD(Ref<Label>, lb_Desc);
    FIELD(Ref<Label>, lb_NextLv);
    FIELD(Ref<Label>, lb_progress);
    FIELD(Ref<ProgressBar>, progressBar);
    FIELD(Ref<GameObject>, objDeactive);
    FIELD(Ref<Label>, lb_NameDeactive);
    FIELD(Ref<Label>, lb_DescDeactive);
    FIELD(Ref<Label>, lb_NextLvDeactive);
    FIELD(Ref<GameObject>, btnUnlock);

    // A class without a bonus entry is allowed: it gets the default description and no next
    // milestone.
    void Show(const Ref<MainCharacterData>& hero) {
        const int groupId = hero->groupId;
        const int power = player_data::UserDataUtils::GetCharacterTotalPower(*hero);
        auto link = SoulLinkUtils::GetBonusInfo(groupId);
        ShowFace(groupId, true);
        lb_Name->text = LocalizationText::Format("SOUL_LINK_CHARACTER_NAME_FORMAT", hero->displayName,
                                                 player_data::UserDataUtils::GetCharacterLevel(*hero),
                                                 Utils::NumberQuantityFormat(power));
        lb_Desc->text = link ? LocalizationText::Format(Key("SOUL_LINK_DESC_", groupId),
                                                        SoulLinkUtils::GetBonusInPercentage(link->BonusType(), hero))
                             : LocalizationText::GetString(Key("SOUL_LINK_DESC_DEFAULT_", groupId));
        // GetMilestone has to yield a milestone here, for its result is dereferenced at once. The
        // next one may be null.
        ShowProgress(power, *SoulLinkUtils::GetMilestone(groupId, power),
                     link ? SoulLinkUtils::GetNextMilestone(link->BonusType(), hero) : nullptr);
    }

    // ShowFace has to come before the name is set, because it stores the characterCode from which
    // the name is looked up.
    void Lock(int groupId) {
        auto lowest = SoulLinkUtils::Config()->GetLowestMilestone(groupId);
        ShowFace(groupId, false);
        lb_NameDeactive->text = CharacterSelectionUtils::GetCharacterFullName(characterCode);
        lb_DescDeactive->text = LocalizationText::GetString(Key("SOUL_LINK_DESC_DEFAULT_", groupId));
        lb_NextLvDeactive->text =
            lowest ? LocalizationText::Format("SOUL_LINK_UNLOCK_DESC_DEFAULT", Percent(lowest->bonus),
                                              Utils::NumberQuantityFormat(lowest->powerThreshold))
                   : "";
        // Only the look changes here. Unlock stays attached to the button whether it is drawn at 1
        // or at 0.6.
        btnUnlock->Get<Widget>()->alpha = FeatureUtils::IsUnlockFeature(FeatureName::SwitchCharacter) ? 1 : 0.6f;
    }

private:
    void OnCreate() override { OnClick(btnUnlock).Add(this, &SoulLinkCharacterView::Unlock); }

    // Besides switching between the two halves of the row, this remembers the class for Lock and
    // for a later click on the button.
    void ShowFace(int groupId, bool isOwned) {
        objActive->SetActive(isOwned);
        objDeactive->SetActive(!isOwned);
        characterCode = CharacterSelectionUtils::GetCharacterCode(groupId);
        items::Utils::UpdateIcon(sp_avatar, CharacterSelectionUtils::GetAvatar(characterCode),
                                 items::AtlasName::ICON_ATLAS);
    }

    void ShowProgress(int power, const config::SoulLinkMilestone& reached, const Ref<config::SoulLinkMilestone>& next) {
        // With no next milestone the goal falls back to the threshold already reached, so the text
        // and the bar still have something to measure against.
        const int goal = next ? next->powerThreshold : reached.powerThreshold;
        const std::string goalText = Utils::NumberQuantityFormat(goal);
        // The text names the gain over the present bonus, not the whole of the next one: from 0.03
        // to 0.05 it says 2.
        lb_NextLv->text =
            next ? LocalizationText::Format("SOUL_LINK_NEXT_BONUS", Percent(next->bonus - reached.bonus), goalText)
                 : "";
        lb_progress->text = Utils::NumberQuantityFormat(power) + "/" + goalText;
        // Power 1500 against a goal of 2000 fills the bar to 0.75. A goal of 0 is caught before
        // the division and leaves it empty.
        progressBar->SetValue(goal == 0 ? 0 : float(power) / float(goal));
    }

    // The class is stored before the selection popup is asked for, so that it is already known
    // when that popup opens.
    void Unlock() {
        app::Service::Get<SoulLinkDataManager>()->SetCurrentCharacter(characterCode);
        CheckAndShowCharacterSelectionPopup();
    }

    // Max until ShowFace has run for the first time.
    CharacterCode characterCode = CharacterCode::Max;
};

class SoulLinkPopup : public BasePopup {
    RECORD(SoulLinkPopup, BasePopup)
    FIELD(Ref<GameObject>, btnClose);
    FIELD(Ref<Table>, container);

    bool EnableBack() override { return true; }

    void Show() {
        SetActive(true);
        SoulLinkUtils::GetDataManager();
        auto account = app::Service::Get<player_data::UserData>();
        for (auto& [groupId, view] : characterViews) {
            if (auto hero = account->FindCharacterWithGroupId(groupId, 1)) view->Show(hero);
            else view->Lock(groupId);
        }
    }

private:
    void OnCreate() override {
        BasePopup::OnCreate();
        // The configured order decides the order of the rows, and each row is kept with its class
        // id so that Show can look up the hero.
        for (int groupId : SoulLinkUtils::GetConstants().characterOrder) {
            auto row = Utils::AddChild("GUIPrefabs/SoulLink/SoulLinkCharacterView", container->gameObject);
            row->name = Key("Hero", groupId);
            characterViews.emplace_back(groupId, row->Get<SoulLinkCharacterView>());
        }
        // The table is laid out once, after the last row has been added.
        container->Reposition();
        OnClick(btnClose).Add(this, &SoulLinkPopup::Hide);
    }

    std::vector<std::pair<int, Ref<SoulLinkCharacterView>>> characterViews;
};

using ShowSoulLinkPopupCmd = ShowPopupCmd<SoulLinkPopup, "GUIPrefabs/SoulLink/SoulLinkPopup", PopupCamera::UI_2>;

void BindSoulLink(Context& context) {
    context.commandBinder->Bind<ShowSoulLinkPopupSignal>().To<ShowSoulLinkPopupCmd>();
}
const app::Feature feature("soul link", BindSoulLink);
const Registered<SoulLinkPopup, SoulLinkCharacterView> registered;

}
}
