#include "game/battle/skills/factory/dependencies.h"

namespace battle {

static OrderedMap<SkillClass>& ClassesByName() {
    static OrderedMap<SkillClass> classes;
    return classes;
}

const SkillClass* SkillClass::Find(std::string_view skillClassName) { return ClassesByName().Find(skillClassName); }

std::vector<std::string> SkillClass::Names() {
    std::vector<std::string> names;
    for (auto& [name, described] : ClassesByName()) names.push_back(name);
    return names;
}

void SkillClass::Register(const std::type_info& info, SkillClass skillClass) {
    std::string name = TypeName(info);
    name.erase(0, name.find_last_of(":.") + 1);
    if (Find(name)) Raise(ErrorKind::InvalidOperation, "two skill classes are called " + name);
    ClassesByName()[name] = skillClass;
}

void SkillClass::DrawSkillSpecificGizmos(const SkillEventFrameConfig& holder, const SkillConfig& skillConfig) {
    auto* skillClass = Find(skillConfig.skillClassName);
    if (skillClass && skillClass->drawGizmos) skillClass->drawGizmos(holder, skillConfig);
}

EventTriggerClasses::Maker& EventTriggerClasses::For(authored::TriggerType triggerType,
                                                     authored::ModifierType modifierType) {
    static std::map<std::pair<authored::TriggerType, authored::ModifierType>, Maker> makers;
    return makers[{triggerType, modifierType}];
}

EventTriggerClasses::Maker& EventTriggerClasses::ForSkillNumber(int skillNumber) {
    static std::map<int, Maker> makers;
    return makers[skillNumber];
}

}
