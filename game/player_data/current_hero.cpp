/*
 * Asks the registered account for its current hero, and gives an empty Ref without an account.
 */
#include "game/player_data/current_hero.h"
#include "game/app/service.h"
#include "game/records/user_data.h"

namespace player_data {

Ref<MainCharacterData> CurrentHero() {
    auto& account = app::Service::Get<UserData>();
    return account ? account->GetCurrentCharacterData() : Ref<MainCharacterData>();
}

}
