#pragma once
#include "engine/ui/controls.h"

namespace ui_services {
using namespace engine;

// What all tabs have in their templates. On a Theme/Tab nothing needs to be set.
class TabView : public Component {
    RECORD(TabView, Component)
    FIELD(Ref<Toggle>, toggle);         // none: the one on its object
    FIELD(Ref<GameObject>, wg_active);  // shown while it is selected; may be none
    FIELD(Ref<GameObject>, lb_tab);     // shown while it is not; may be none

    virtual void Select() = 0;  // it was pressed

protected:
    void OnCreate() override;
    void SetCaption(const std::string& text);  // its first label; a badge has another
    bool Switch(bool on);                      // answers whether it is on now

private:
    void onChange();
};

// A tab that stands for one value of an enumeration. Its screen calls Init once, and OnChangeTab on all its tabs to
// select one of them.
//     class ChestTabView : public AbsTabView<ChestTab> {
//         RECORD(ChestTabView, TabView)
//         std::string GetTabName(ChestTab tab) override;
//     };
template <class T>
class AbsTabView : public TabView {
public:
    void Init(T type, Callback<T> listener) {
        tabType = type;
        onSelect.Add(std::move(listener));
        SetCaption(GetTabName(type));
    }
    void OnChangeTab(T selected) {
        if (Switch(tabType == selected)) onSelect(selected);
    }
    void Select() override { OnChangeTab(tabType); }
    virtual std::string GetTabName(T type) = 0;

    T tabType{};
    CallbackList<T> onSelect;
};

}
