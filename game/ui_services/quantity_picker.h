#pragma once
#include "engine/ui/controls.h"

namespace ui_services {
using namespace engine;

// Chooses how many: a slider from 0 to a maximum between a minus and a plus button. It is 520 wide and 120 high.
//     picker = Utils::InstantiatePrefab<CurrencyModifierContainer>(CurrencyModifierContainer::PATH, holder);
class CurrencyModifierContainer : public Component {
    RECORD(CurrencyModifierContainer, Component)
    FIELD(Ref<Label>, lb_currentValue);
    FIELD(Ref<Slider>, scrollBar);
    FIELD(Ref<GameObject>, btn_plus);
    FIELD(Ref<GameObject>, btn_minus);
    static constexpr const char* PATH = "GUIPrefabs/CurrencyModifierContainer";

    void ListenerOnChangeValue(Callback<int> listener) { changeValue.Add(std::move(listener)); }
    void Init(int startValue, int maxValue);  // the listeners hear the start value too
    int MaxValue() const { return m_maxvalue; }

protected:
    void OnCreate() override { Wire(); }

private:
    void Wire();
    void MoveTo(int value);
    void UpdateValue();
    void Plus();
    void Minus();

    int currentValue = 0;
    int m_maxvalue = 0;
    bool isWired = false;
    CallbackList<int> changeValue;
};

}
