/*
 * Gives the developers' scenes their buttons, tabs, forms and selectors, and builds an editor for
 * a component's fields out of them. ShowFields wraps each simple field in a FieldValue and adds a
 * row for it: a PopupList where there is a fixed choice, else an input kept up to date by
 * FieldRow. A PopupList opens a ChoiceWindow through ChooseFrom and gets back the place of the
 * chosen text, which it then passes on through onChange to the field.
 */
#include "game/devtools/scene_pieces.h"
#include "engine/core/json.h"
#include "engine/core/text.h"
#include "engine/scene/scenes.h"
#include "engine/ui/key_focus.h"
#include "game/ui_services/utils.h"
#include "game/ui_services/utils_screens.h"

namespace devtools {

namespace Utils = ui_services::Utils;

void SceneButton::OnCreate() {
    OnClick(gameObject).Add([this] { Scenes::Load(scene); });
}

void TabPage::OnCreate() {
    auto toggle = Get<Toggle>();
    toggle->onChange.Add([this](const Ref<Toggle>& changed) { page->SetActive(changed->value); });
    // The listener hears only of later changes, so the state at the start is set by hand.
    page->SetActive(toggle->value);
}

void KeyButton::OnCreate() {
    gameObject->Add<TakesKeys>();
    // The key is read at each touch, so Show may set it after this listener was added.
    TouchArea::Of(gameObject)->onPress.Add([this](const Ref<GameObject>&, bool down) {
        if (down) Input::KeyDown(key);
        else Input::KeyUp(key);
    });
}
void KeyButton::Show(std::string to, const std::string& effect) {
    key = std::move(to);
    gameObject->name = key;
    label->text = fmt::format("{}: {}", key, effect);
}

// ---- Form

void Form::OnFrame() {
    if (selected && Input::Pressed("Tab")) SelectNext();
    auto now = TextInput::Selected();
    if (now == selected) return;
    if (selected) Leave();
    if (now && now->gameObject->GetAbove<Form>().Raw() == this) Enter(now);
}

void Form::Enter(const Ref<TextInput>& input) {
    selected = input;
    entered = input->text;
    input->onSubmit.Add(this, &Form::Submitted);
}

// Leaving with a changed text sends it to the input's other listeners. After "5" becomes "7" and
// is submitted, Submitted has set entered to "7", so leaving sends nothing more; without the
// submit, "7" differs from "5" and is sent here.
void Form::Leave() {
    // The form forgets the input before any listener runs, and takes its own listener off before
    // the call below.
    auto left = std::exchange(selected, {});
    left->onSubmit.Remove(this, &Form::Submitted);
    if (left->text != entered) left->onSubmit(left->text);
}

void Form::SelectNext() const {
    auto inputs = gameObject->AllBelow<TextInput>();
    // Goes round: after the last of three inputs comes the first. OnFrame calls this only while an
    // input is selected.
    auto next = std::ranges::find(inputs, selected);
    if (next != inputs.end()) ++next;
    if (next == inputs.end()) next = inputs.begin();
    (*next)->Select(true);
}

// ---- Choosing

namespace {

class ChoiceCell : public Component {
    RECORD(ChoiceCell, Component)
    FIELD(Ref<Label>, label);
    Callback<> choose;

protected:
    void OnCreate() override {
        OnClick(gameObject).Add([this] { choose(); });
    }
};

class ChoiceWindow : public Component {
    RECORD(ChoiceWindow, Component)
    FIELD(Ref<Label>, title);
    FIELD(Ref<TextInput>, filter);
    FIELD(Ref<ListView>, list);
    FIELD(Ref<GameObject>, btn_close);

    // Filling the list by hand shows the texts before the filter is touched; after that each
    // change of the filter fills it again.
    void Show(const std::string& heading, std::vector<std::string> toShow, Callback<int> toCall) {
        title->text = heading;
        texts = std::move(toShow);
        choose = std::move(toCall);
        filter->onChange.Add(this, &ChoiceWindow::ShowMatching);
        filter->onSubmit.Add(this, &ChoiceWindow::ChooseFirst);
        ShowMatching();
        filter->Select(true);
    }

protected:
    void OnCreate() override { OnClick(btn_close).Add(this, &ChoiceWindow::Close); }

private:
    // Keeps the places of the texts that contain the typed part in any case. With "Fire", "Ice"
    // and "Snow", typing "ic" leaves matching as {1}, so the only row is row 0 but reports choice
    // 1. An empty part is found in every text and hides none.
    void ShowMatching() {
        const std::string part = ToLower(filter->text);
        matching.clear();
        for (int i = 0; i < int(texts.size()); ++i)
            if (ToLower(texts[std::size_t(i)]).find(part) != std::string::npos) matching.push_back(i);
        list->Show<ChoiceCell>(int(matching.size()), [this](ChoiceCell& cell, int index) {
            const int choice = matching[std::size_t(index)];
            cell.gameObject->name = cell.label->text = texts[std::size_t(choice)];
            // The choice is captured by value, because matching changes with the next typed letter
            // while row numbers start again at 0.
            cell.choose = [this, choice] { Choose(choice); };
        });
    }
    void ChooseFirst() {
        // With no match, submitting does nothing and the window stays open.
        if (!matching.empty()) Choose(matching[0]);
    }
    void Choose(int index) {
        // The callback is copied out first, as the member belongs to the window that Close
        // destroys. Called last, it may open a window of its own.
        auto call = choose;
        Close();
        call(index);
    }
    void Close() { gameObject->Destroy(); }

    std::vector<std::string> texts;
    std::vector<int> matching;  // of the texts, by their place
    Callback<int> choose;
};

const Registered<SceneButton, TabPage, KeyButton, Form, PopupList, ChoiceCell, ChoiceWindow> registered;

}

std::vector<std::string> Texts(const EnumNames& names) {
    std::vector<std::string> texts;
    // Keeps the order of the members, so a place in this list is not the member's numeric value.
    for (auto& member : names.Members()) texts.push_back(member.first);
    return texts;
}

void ChooseFrom(std::string title, std::vector<std::string> texts, Callback<int> choose) {
    auto top = Utils::PopupsRoot(Utils::GetCamera(ui_services::PopupCamera::UI_4));
    auto window = Utils::AddChild("GUIPrefabs/DevTools/ChoiceWindow", top);
    window->Get<ChoiceWindow>()->Show(title, std::move(texts), std::move(choose));
}

void PopupList::OnCreate() {
    // Brings the label in line with the value the field already holds.
    SetValue(value);
    // The items are read at the tap, so they may be filled after creation, as ShowField does.
    OnClick(gameObject).Add([this] { ChooseFrom(gameObject->name, items, {this, &PopupList::Choose}); });
}
void PopupList::SetValue(const std::string& to) { label->text = value = to; }
int PopupList::Index() const {
    auto found = std::ranges::find(items, value);
    return found == items.end() ? -1 : int(found - items.begin());
}
// The index counts in the copy of the items that the window was given, so the items must not be
// reordered or shortened while it is open. SetValue is silent, hence the call of onChange.
void PopupList::Choose(int index) {
    SetValue(items[std::size_t(index)]);
    onChange(value);
}

// ---- Fields

// A field of a component, as text.
class FieldValue {
public:
    // The field and its type are kept by address, so these descriptions must outlive the value and
    // its copies.
    FieldValue(Ref<Component> owner, const Type* ownerType, const Field& field)
        : owner(std::move(owner)), ownerType(ownerType), field(&field), type(field.type()) {}

    bool IsChoice() const { return type->kind == Kind::Enum || type->kind == Kind::Bool; }
    // Relies on the order of Kind: whatever comes after Text gets no row.
    bool IsPlain() const { return type->kind <= Kind::Text; }
    const char* Name() const { return field->name; }

    std::vector<std::string> Choices() const {
        if (type->kind == Kind::Bool) return {"false", "true"};
        return Texts(*type->names);
    }
    std::string Text() const {
        std::string text;
        field->Read(Record(), [&](const void* value) {
            // Enumerations are read and written as int, so a field of this kind must be stored as
            // one. Texts bypass JSON, or they would appear with quotes.
            if (type->kind == Kind::Enum) text = EnumText(*type->names, *static_cast<const int*>(value));
            else if (type->kind == Kind::Text) text = *static_cast<const std::string*>(value);
            else text = json::Write(type, value, false);
        });
        return text;
    }
    void Set(const std::string& text) const {
        field->Change(Record(), [&](void* value) {
            if (type->kind == Kind::Enum) *static_cast<int*>(value) = EnumValue(*type->names, text);
            else if (type->kind == Kind::Text) *static_cast<std::string*>(value) = text;
            else json::Read(type, value, text);
        });
    }

private:
    void* Record() const { return ownerType->fromObject(owner.Raw()); }
    Ref<Component> owner;
    const Type* ownerType;
    const Field* field;
    const Type* type;
};

// Shows what the component itself makes of its field.
class FieldRow : public Component {
    RECORD(FieldRow, Component)
    void Follow(const FieldValue& to) {
        // The submit listener holds its own copy of the value, so it needs nothing from this row.
        value = to;
        shown = to.Text();
        input = GetBelow<TextInput>();
        input->SetText(shown);
        input->onSubmit.Add([to](const std::string& text) { to.Set(text); });
    }

protected:
    void OnFrame() override {
        const std::string text = value->Text();
        // Writes to the input only when the field's own text has changed, so half-typed text
        // stays. Say 5 is shown, 12 is submitted and the component limits it to 10: the new text
        // "10" differs from "5" and replaces the typed "12".
        if (text != std::exchange(shown, text)) input->SetText(text);
    }

private:
    std::optional<FieldValue> value;
    std::string shown;
    Ref<TextInput> input;
};
static const Registered<FieldRow> fieldRow;

static void ShowField(const FieldValue& value, const Ref<GameObject>& place) {
    const char* form = value.IsChoice() ? "GUIPrefabs/DevTools/ChoiceField" : "GUIPrefabs/DevTools/Field";
    auto row = Utils::AddChild(form, place);
    row->name = row->Find("Name")->Get<Label>()->text = value.Name();
    if (value.IsChoice()) {
        auto selector = row->GetBelow<PopupList>();
        selector->items = value.Choices();
        // Set before the listener is added, so showing the present value doesn't write it back. A
        // selector is read once here, while FieldRow reads again in each frame.
        selector->SetValue(value.Text());
        selector->onChange.Add([value](const std::string& text) { value.Set(text); });
    } else {
        row->Add<FieldRow>()->Follow(value);
    }
}

void ShowFields(const Ref<Component>& edited, const Type* type, const Ref<GameObject>& place) {
    // The fields inherited from Component stand first in the list. If there were 2 of them, the
    // rows would begin with index 2.
    const std::size_t inherited = TypeOf<Component>()->fields.size();
    for (std::size_t i = inherited; i < type->fields.size(); ++i)
        if (FieldValue value(edited, type, type->fields[i]); value.IsPlain()) ShowField(value, place);
}

}
