#pragma once
#include "game/battle/board/battle_mode_logic.h"

namespace online {
using namespace engine;

class ArenaInterfaceView;
class ArenaModeParameter;

// The opening of a duel: the camera goes to the opponent while his card is shown, the player chooses a rune, and the
// banner calls to fight.
class ArenaDungeonStartLogic : public battle::IDungeonStartLogic {
public:
    explicit ArenaDungeonStartLogic(Ref<ArenaModeParameter> parameter) : parameter(std::move(parameter)) {}
    Routine EffectPrepare(Ref<InjectionBinder> injectionBinder) override;
    void OnDungeonStart() override;

private:
    Routine SelectRune(Ref<ArenaInterfaceView> view);
    Ref<ArenaModeParameter> parameter;
};

}
