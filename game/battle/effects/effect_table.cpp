#include "game/battle/effects/effect_table.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace battle {

static Registered<HackToolsForEffector> hackToolsForEffector;

Ref<HackToolsForEffector> HackToolsForEffector::Get() { return Assets::Settings<HackToolsForEffector>(); }

EffectEditorInfo& HackToolsForEffector::At(EffectPathIndex index) {
    auto place = std::size_t(index);
    if (int(index) >= 0 && place >= EffectEditorInfos.size()) EffectEditorInfos.emplace_back();
    if (place >= EffectEditorInfos.size())
        Raise(ErrorKind::Index, fmt::format("the effect path table has no place {}", int(index)));
    return EffectEditorInfos[place];
}

Ref<GameObject> InstantiateUIFx(EffectPathIndex index, const Ref<GameObject>& parent, int panelDepthOffset,
                                bool updateRenderqueue) {
    const std::string& path = HackToolsForEffector::Get()->GetEffectPath(index);
    return ui_services::Utils::InstantiateUIFx(path, parent, panelDepthOffset, updateRenderqueue);
}

}
