#pragma once
#include "engine/core/describe.h"
#include "game/battle/terms/action_type.h"

// TODO(fight): the records in full, and the settings that hold them
namespace battle {
using namespace engine;

// One thing that a mind may decide to do.
class ActionConfig : public Object {
public:
    ActionType actionType = ActionType::NONE, actionTypeExit = ActionType::NONE;  // what it presses and releases
};

class NewAIDelayEnableConfig : public Object {};
class NewAIAdvanceConfig : public Object {};

// The minds by their mob type.
struct AIEditorTools {
    static Ref<NewAIDelayEnableConfig> GetDelayEnableConfig(std::string_view) { return Make<NewAIDelayEnableConfig>(); }
    static Ref<NewAIAdvanceConfig> GetAdvanceConfig(std::string_view) { return Make<NewAIAdvanceConfig>(); }
};

struct AITools {
    static std::vector<Ref<ActionConfig>> GetActionConfigs(std::string_view) { return {}; }  // shared by all who ask
};

}
