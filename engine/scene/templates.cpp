#include "engine/scene/assets.h"
#include "engine/scene/copier.h"
#include "engine/core/guard.h"

namespace engine {

// Reads an object tree written as JSON; docs/adding.md tells the format. First the whole tree is made, then the
// fields are read, so that they can refer to anything in it.
class TemplateReader : json::Authoring {
public:
    TemplateReader(const std::string& path, std::string_view text) : path(path), reader(text, path) {
        reader.author = this;
    }

    Ref<GameObject> Run() {
        root = Object(nullptr);
        reader.End();
        if (root->name.empty()) root->name = path.substr(path.rfind('/') + 1);
        for (auto& [mark, fill] : std::exchange(later, {})) {
            reader.Return(mark);
            Guard(LogLevel::Error, "template", fill);
        }
        Loaded(root);
        return root;
    }

private:
    Ref<GameObject> Object(GameObject* parent) {
        Ref<GameObject> object;
        bool named = false;
        auto ensure = [&]() -> GameObject& {
            if (!object) object = Make<GameObject>();
            if (!object->stored) {
                MarkStored(object);
                object->parent = parent;
                if (parent) {
                    if (object->layer == Layer::Default) object->SetLayer(parent->layer);
                    parent->children.push_back(object);
                }
            }
            return *object;
        };
        reader.Members([&](std::string_view key) {
            if (key == "use") {
                if (object) reader.Fail("\"use\" comes first");
                std::string used(reader.Text());
                auto source = Assets::Load<GameObject>(used);
                if (!source) reader.Fail("there is no template \"" + used + "\"");
                object = Copier().Apart(source);
                ensure();
            } else if (key == "name") {
                std::string name(reader.Text());
                if (!object && parent)
                    for (auto& child : parent->children)
                        if (child->name == name) object = child;  // one that "use" brought
                ensure().name = name;
                named = true;
            } else Member(ensure(), key);
        });
        if (!named && parent && ensure().name.empty()) reader.Fail("an object lacks its name");
        return Ref(&ensure());
    }

    void Member(GameObject& object, std::string_view key) {
        if (key == "active") reader.Value(TypeOf<bool>(), &object.activeSelf);
        else if (key == "tag") reader.Value(TypeOf<std::string>(), &object.tag);
        else if (key == "position") reader.Value(TypeOf<Vector3>(), &object.position);
        else if (key == "scale") reader.Value(TypeOf<Vector3>(), &object.scale);
        else if (key == "components") Components(object);
        else if (key == "children") reader.Elements([&](int) { Object(&object); });
        else if (key == "set") Settings(object);
        else if (key == "layer") {
            Layer layer{};
            reader.Value(TypeOf<Layer>(), &layer);
            object.SetLayer(layer);
        } else if (key == "rotation") {
            Vector3 angles;
            if (reader.Next() == '[') reader.Value(TypeOf<Vector3>(), &angles);
            else reader.Value(TypeOf<float>(), &angles.z);
            object.SetLocalEulerAngles(angles);
        } else {
            Unknown(reader.Where("an object has no such member"));
            reader.Value(nullptr, nullptr);
        }
    }

    void Components(GameObject& object) {
        reader.Members([&](std::string_view key) {
            std::string name(key.substr(0, key.find('#')));  // "Label#2": a second one
            int wanted = key.size() > name.size() ? std::atoi(key.data() + name.size() + 1) : 1;
            auto* type = Type::ByName(name);
            if (!type || !type->Is(TypeOf<Component>()) || !type->make) {
                Unknown(reader.Where("there is no component \"" + name + "\", or it isn't Registered"));
                return reader.Value(nullptr, nullptr);
            }
            Component* component = nullptr;
            for (auto& c : object.components)
                if (c->type == type && --wanted == 0) component = c.Raw();
            if (reader.Next() == 'n' && reader.Word("null")) {
                if (component) std::erase(object.components, Ref<Component>(component));
                return;
            }
            if (!component) component = object.AddComponent(type);
            Later([this, component] {
                current = component->gameObject;
                reader.Value(component->type, component->type->fromObject(component));
            });
            reader.Value(nullptr, nullptr);
        });
    }

    // "set": {"Frame/Text:Label.text": "OK"} changes single fields below an object.
    void Settings(GameObject& object) {
        reader.Members([&](std::string_view key) {
            std::string where(key);
            Later([this, where, start = Ref(&object)] {
                auto colon = where.find(':'), dot = where.find('.', colon == where.npos ? 0 : colon);
                if (colon == where.npos || dot == where.npos)
                    reader.Fail("\"" + where + "\" is not of the form path:Component.field");
                auto* type = Type::ByName(where.substr(colon + 1, dot - colon - 1));
                auto target = start->Find(where.substr(0, colon));
                auto* component = type && target ? target->Find(type) : nullptr;
                auto* field = component ? component->type->Find(where.substr(dot + 1)) : nullptr;
                if (!field) return Unknown(reader.Where("nothing is found at \"" + where + "\""));
                current = target;
                field->Change(component->type->fromObject(component),
                              [&](void* value) { reader.Value(field->type(), value); });
            });
            reader.Value(nullptr, nullptr);
        });
    }

    void Later(std::function<void()> fill) { later.push_back({reader.Mark(), std::move(fill)}); }

    // "." is the template's root, "./Text" lies below the object that refers, "Frame/Text" below the root, "@UI/Slot"
    // is another template.
    bool Name(const Type* type, void* to, const std::string& name) override {
        if (type->kind == Kind::Record) {
            if (type != TypeOf<Color>() || !name.starts_with('#') || (name.size() != 7 && name.size() != 9))
                return false;
            auto value = std::strtoul(name.c_str() + 1, nullptr, 16);
            *static_cast<Color*>(to) = name.size() == 7 ? Color::Hex(unsigned(value))
                                                        : Color::Hex(unsigned(value >> 8), float(value & 255) / 255);
            return true;
        }
        if (name.empty()) {
            type->clear(to);
            return true;
        }
        auto* wanted = type->element ? type->element() : nullptr;
        if (!wanted) return false;
        bool object = wanted == TypeOf<GameObject>(), component = wanted->Is(TypeOf<Component>());
        Ref<engine::Object> found;
        if (object || component) {
            auto target = name[0] == '@'           ? Assets::Load<GameObject>(name.substr(1))
                          : name == "."            ? root
                          : name.starts_with("./") ? current->Find(name.substr(2))
                                                   : root->Find(name);
            if (target) found = object ? Ref<engine::Object>(target) : Ref<engine::Object>(target->Find(wanted));
        } else found = Assets::Load(name, wanted);
        if (!found) return false;
        type->hold(to, found);
        return true;
    }
    void Unknown(const std::string& where) override { LogError("template {}", where); }

    static void MarkStored(const Ref<GameObject>& object) {
        object->stored = true;
        for (auto& child : object->children) MarkStored(child);
    }
    void Loaded(const Ref<GameObject>& object) const {
        for (auto& c : object->components) Guard(LogLevel::Exception, "template " + path, [&] { c->OnLoaded(); });
        for (auto& child : object->children) Loaded(child);
    }

    std::string path;
    json::Reader reader;
    Ref<GameObject> root, current;
    std::vector<std::pair<const char*, std::function<void()>>> later;
};

static Assets::Kind kind(".template.json", &TypeOf<GameObject>,
                         [](const std::string& path, std::string&& text) -> Ref<Object> {
                             return TemplateReader(path, text).Run();
                         });
static Registered<GameObject> registered;

}
