#pragma once
#include "engine/ui/lists.h"

// What the test scenes are made of, beside the theme's pieces. The templates lie in GUIPrefabs/DevTools.
namespace devtools {
using namespace engine;

// Leads to another scene at once.
class SceneButton : public Component {
    RECORD(SceneButton, Component)
    FIELD(std::string, scene) = "DevScene";

protected:
    void OnCreate() override;
};

// On a tab: shows a part of the scene while the tab is chosen.
class TabPage : public Component {
    RECORD(TabPage, Component)
    FIELD(Ref<GameObject>, page);

protected:
    void OnCreate() override;
};

// Stands for a key of the keyboard: pressed and let go with the button.
class KeyButton : public Component {
    RECORD(KeyButton, Component)
    FIELD(Ref<Label>, label);
    void Show(std::string key, const std::string& effect);

protected:
    void OnCreate() override;

private:
    std::string key;
};

// Lets one go through the inputs below it with the Tab key. An input that is left with a new text counts as entered.
class Form : public Component {
    RECORD(Form, Component)

protected:
    void OnFrame() override;

private:
    void Enter(const Ref<TextInput>& input);
    void Leave();
    void Submitted(const std::string& text) { entered = text; }
    void SelectNext() const;
    Ref<TextInput> selected;
    std::string entered;  // what it held when that was last made use of
};

// One of several texts: a tap on it opens the list of them.
class PopupList : public Component {
    RECORD(PopupList, Component)
    FIELD(std::vector<std::string>, items);
    FIELD(std::string, value);  // change it with SetValue
    FIELD(Ref<Label>, label);
    CallbackList<std::string> onChange;

    void SetValue(const std::string& to);  // tells nobody
    int Index() const;                     // of the value among the items, or -1

protected:
    void OnCreate() override;

private:
    void Choose(int index);
};

// Inputs and selectors for the numbers, texts and enumerations among a component's own fields, one below the other.
void ShowFields(const Ref<Component>& edited, const Type* type, const Ref<GameObject>& place);

// The members of an enumeration, as a PopupList takes them.
std::vector<std::string> Texts(const EnumNames& names);
template <class E>
std::vector<std::string> TextsOf() {
    return Texts(NamesOf(E{}));
}

// Lets the developer choose one of some texts, in a window over the scene. Letters that he types shorten the list.
void ChooseFrom(std::string title, std::vector<std::string> texts, Callback<int> choose);

}
