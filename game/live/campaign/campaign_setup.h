#pragma once
#include "engine/core/signal.h"
#include "game/records/user_data.h"

namespace live {
using namespace engine;

// Begins to count for the selected hero, and brings his campaign up to what he has reached meanwhile.
class InitSevenDaysCampaignLogicCmd : public Command {
    Inject<player_data::UserData> userData;
    void Execute() override;
};

}
