#include "engine/scene/copier.h"
#include "engine/scene/assets.h"
#include "engine/scene/context.h"

namespace engine {

Ref<GameObject> Copier::Apart(const Ref<GameObject>& source) {
    if (!source) Raise(ErrorKind::NullArgument, "nothing to copy");
    auto copy = Make(*source);
    for (auto& [from, to] : fields) Fields(*from, *to);
    return copy;
}

Ref<GameObject> Copier::Run(const Ref<GameObject>& source, const Ref<GameObject>& parent, bool inactive) {
    auto copy = Apart(source);
    if (inactive) copy->activeSelf = false;
    copy->parent = parent ? parent.Raw() : nullptr;
    Siblings(copy->parent).push_back(copy);
    if (parent && parent->persistent) copy->KeepThroughScenes();
    if (!parent || parent->active) copy->Activate();
    return copy;
}

Ref<GameObject> Copier::Make(const GameObject& from) {
    auto to = engine::Make<GameObject>();
    copies.emplace(&from, to.Raw());
    to->name = from.name;
    to->tag = from.tag;
    to->layer = from.layer;
    to->position = from.position;
    to->angles = from.angles;
    to->rotation = from.rotation;
    to->scale = from.scale;
    to->activeSelf = from.activeSelf;
    to->flat = from.flat;
    to->components.reserve(from.components.size());
    for (auto& c : from.components) {
        if (c.Raw()->type->Is(TypeOf<Mediator>())) continue;  // a copied view gets its own
        auto made = Cast<Component>(c.Raw()->type->make());
        made->gameObject = to;
        made->type = c.Raw()->type;
        to->components.push_back(made);
        copies.emplace(c.Raw(), made.Raw());
        fields.push_back({c.Raw(), made.Raw()});
    }
    to->children.reserve(from.children.size());
    for (auto& child : from.children) {
        auto made = Make(*child);
        made->parent = to.Raw();
        to->children.push_back(made);
    }
    return to;
}

void Copier::Fields(const Component& from, Component& to) {
    auto refer = [this](const Type* slot, void* handle, const Object* held) {
        auto copied = copies.find(held);
        if (copied == copies.end()) return false;
        slot->hold(handle, Ref<Object>(copied->second));
        return true;
    };
    HandleCopy handles = refer;
    CopyRecord(from.type, from.type->fromObject(&to), from.type->fromObject(const_cast<Component*>(&from)), &handles);
}

}
