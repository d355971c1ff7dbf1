#pragma once
#include "engine/core/signal.h"
#include "game/app/signals.h"

namespace start {
using namespace app;
using namespace engine;

// Asks for the device's time zone and then for the time there. Without an answer the device's clock goes on to serve.
class GetTimeFromServerCmd : public Command {
    void Execute() override;
    Routine Ask(std::string countryAddress, std::string timeAddress, std::string key);
};

}
