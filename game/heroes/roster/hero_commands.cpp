/*
 * Carries out renaming, deleting and buying a hero, each as a command that BindHeroCommands ties
 * to the signal that starts it. Renaming and deleting first change the data in memory, then ask
 * for a save, and then dispatch a success signal, so that listeners find the data already changed.
 * Buying just hands a product to the store and changes no hero here.
 */
#include "game/doors/hero_commands.h"
#include "engine/core/text.h"
#include "game/analytics/general_events.h"
#include "game/app/feature.h"
#include "game/app/service.h"
#include "game/config/heroes/character_tables.h"
#include "game/player_data/current_hero.h"
#include "game/player_data/save_controller.h"
#include "game/shop/payment_service.h"

namespace lobby {
namespace {

using app::Service;
using player_data::MainCharacterData;

class ChangeDisplayNameCmd : public Command {
    Inject<std::string> name;
    Inject<OnChangeDisplayNameSuccessSignal> onChanged;

    void Execute() override {
        // The new name goes to the current hero; without one the command ends with no save and no
        // signal.
        auto hero = player_data::CurrentHero();
        if (!hero) return;
        hero->displayName = name.Get();
        player_data::SaveSoon();
        services::SendGeneralSetCharacterName(services::BaseData(hero), name);
        onChanged->Dispatch();
    }
};

class DeleteCharacterCmd : public Command {
    Inject<MainCharacterData> hero;
    Inject<OnDeleteCharacterSuccessSignal> onDeleted;

    void Execute() override {
        Service::Get<player_data::UserData>()->DeleteCharacter(hero);
        player_data::SaveSoon();
        onDeleted->Dispatch(hero.Get());
    }
};

class BuyCharacterCmd : public Command {
    Inject<BuyCharacterParameter> parameter;

    void Execute() override {
        const int code = int(parameter->CharacterCode);
        if (code < 0 || code > int(CharacterCode::Char5))
            Raise(ErrorKind::InvalidOperation, "Undifined group id: " + ToText(code));
        // CharacterCode counts from 0 and the config's ids from 1, so code 0 looks up entry 1. The
        // range check above keeps other numbers out of this lookup.
        auto offer = config::GetConfig<config::CharacterSelectionConfig>()->GetCharacterSelectionElementInfo(code + 1);
        shop::BuyInStore(offer->SkuFinal());
    }
};

void BindHeroCommands(Context& context) {
    auto& commands = *context.commandBinder;
    commands.Bind<ChangeDisplayNameSignal>().To<ChangeDisplayNameCmd>();
    commands.Bind<DeleteCharacterSignal>().To<DeleteCharacterCmd>();
    commands.Bind<BuyCharacterSignal>().To<BuyCharacterCmd>();
}
const app::Feature feature("hero commands", BindHeroCommands);

}
}
