#include "game/battle/terms/hud_config.h"
#include "engine/ui/widgets.h"

namespace battle {

static Registered<HUDConfig> hudConfig;

void HUDTextInfo::ApplyTo(Label& label) const {
    label.color = color;
    label.outlineColor = outlineColor;
    label.gradientTop = gradientTop;
    label.gradientBottom = gradientBot;
    label.fontSize = float(size);
    label.outline = float(outlineSize);
}

const HUDTextInfo* HUDConfig::GetHUDTextInfo(HUDTextType type) const {
    for (auto& style : sets)
        if (style.type == type) return &style;
    return nullptr;
}

const FlashInfo* HUDConfig::GetFlashInfoByType(FlashType type) const {
    auto found = std::ranges::find(setFlash, type, &FlashInfo::type);
    return found == setFlash.end() ? nullptr : &*found;
}

void HUDConfig::AddNewHUDTextInfo(HUDTextType type, HUDTextGroupType group) {
    if (HasType(type)) return;
    auto& style = sets.emplace_back();
    style.type = type;
    style.groupType = group;
}

void HUDConfig::AddNewFlashInfo(FlashType type) {
    if (!GetFlashInfoByType(type)) setFlash.emplace_back().type = type;
}

}
