/*
 * Asks the player for a hero's name, typed or drawn by dice, and hands an accepted one to the
 * asker. Show stores the asker's parameter and fills in a random name. Click trims the text and
 * checks it: a refused name leaves the popup open with a tooltip, an accepted one closes it and
 * calls the asker back. No hero is changed here, so that is up to the callback.
 */
#include "game/heroes/roster/name_popup.h"
#include "engine/render/font.h"
#include "game/app/feature.h"
#include "game/app/service.h"
#include "game/app/signals.h"
#include "game/config/account/display_names.h"
#include "game/config/game_constants.h"
#include "game/records/user_data.h"
#include "game/ui_services/common_popups.h"
#include "game/ui_services/show_popup.h"

namespace lobby {
namespace {

using namespace ui_services;

constexpr int shortestName = config::GameConfig::DISPLAY_NAME_LENGTH[0];
constexpr int longestName = config::GameConfig::DISPLAY_NAME_LENGTH[1];
// Names become parts of online ids and database paths, so they hold none of these.
constexpr std::string_view signsRefusedInNames = "_/.#$[]";

using ShowChangeDisplayNamePopupCmd = ShowPopupCmd<ChangeDisplayNamePopup, "GUIPrefabs/Popups/ChangeDisplayNamePopup",
                                                   PopupCamera::UI_2, ShowChangeDisplayNameParameter>;

Registered<ChangeDisplayNamePopup> registered;

// Lays the name out with the font and looks for glyph index 0, which fonts keep for characters
// they have no shape for.
bool CanBeDrawn(const std::string& name) {
    constexpr unsigned missing = 0;
    return std::ranges::none_of(LayOut(name, {}).glyphs, [](auto& glyph) { return glyph.index == missing; });
}

}

void ChangeDisplayNamePopup::OnCreate() {
    BasePopup::OnCreate();
    OnClick(btn_confirm).Add(this, &ChangeDisplayNamePopup::Click);
    OnClick(btn_dice).Add(this, &ChangeDisplayNamePopup::RandomName);
    OnClick(btn_close).Add(this, &ChangeDisplayNamePopup::Hide);
    input->onSubmit.Add(this, &ChangeDisplayNamePopup::Click);
    nameArray->text = LocalizationText::Format("CHANGE_DISPLAYNAME_LENGHT_FORMAT", shortestName, longestName);
    input->limit = longestName;
}

void ChangeDisplayNamePopup::Show(const ShowChangeDisplayNameParameter& wanted) {
    SetActive(true);
    parameter = wanted;
    btn_close->SetActive(wanted.mayClose);
    RandomName();
}

void ChangeDisplayNamePopup::RandomName() {
    auto& firstNames = config::GetConfig<config::RandomDisplayNameConfig>()->GetFirstNames();
    if (firstNames.empty()) return;
    // Static, so the time seeds it once and later taps go on in one sequence. Seeded anew on each
    // tap, two taps within a second would give the same name.
    static Random dice{int(Time::Utc())};
    const std::string& name = firstNames[dice.Range(0, int(firstNames.size()))].firstName;
    input->SetText(name + ToText(dice.Range(1, 100)));
    input->Select(true);
}

// Returns the text for the first rule that the name breaks, or an empty string if it may be used.
// The name is compared with those of all the account's heroes, so a hero's own present name counts
// as taken too.
static std::string WhyRefused(const std::string& name) {
    if (Length(name) < shortestName || Length(name) > longestName)
        return LocalizationText::Format("NAME_LENGHT_INVALID_FORMAT", shortestName, longestName);
    if (name.find_first_of(signsRefusedInNames) != std::string::npos)
        return LocalizationText::GetString("NAME_SIGNS_INVALID");
    if (name == "Guest")  // it would be asked for again
        return LocalizationText::GetString("NAME_GUEST_INVALID");
    // Heroes of one name would count as one for gift codes.
    if (std::ranges::count(app::Service::Get<player_data::UserData>()->MainCharacterCollectDatas, name,
                           &player_data::MainCharacterData::displayName))
        return LocalizationText::GetString("NAME_TAKEN");
    return CanBeDrawn(name) ? "" : LocalizationText::GetString("NAME_LETTERS_INVALID");
}

void ChangeDisplayNamePopup::Click() {
    const std::string name(Trim(input->text));
    if (const std::string reason = WhyRefused(name); !reason.empty()) {
        input->Select(true);
        return ShowTooltip(reason);
    }
    // A copy, because the callbacks run after Hide, and one that opens this popup again would
    // overwrite the member.
    const auto asker = parameter;
    Hide();
    asker.OnHide();
    asker.Output(name);
}

static void BindNamePopup(Context& context) {
    context.commandBinder->Bind<ShowChangeDisplayNamePopupSignal>().To<ShowChangeDisplayNamePopupCmd>();
}
static const app::Feature feature("name popup", BindNamePopup);

}
