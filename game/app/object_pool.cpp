#include "game/app/object_pool.h"
#include "game/app/service.h"
#include <fmt/format.h>

namespace app {

static Registered<GameObjectItem> registered;

void GameObjectItem::OnObtain() {
    gameObject->SetActive(true);
    goName = gameObject->name;
}

Pool::Pool(const std::vector<PoolDefinition>& definitions) {
    for (auto& definition : definitions) AddDefinition(definition);
}

void Pool::AddDefinition(const PoolDefinition& definition) {
    if (!kinds.emplace(definition.id, Kind{definition, {}}).second)
        Raise(ErrorKind::NullArgument, fmt::format("Duplicated definition of id '{}'", definition.id));
}

Ref<GameObjectItem> Pool::Produce(const PoolDefinition& definition, int itemIndex) {
    if (!definition.prototype)
        Raise(ErrorKind::NullReference,
              fmt::format("Pool's config: GameObjectItem of definition id '{}' is not set", definition.id));
    auto copy = Copy(definition.prototype->gameObject);
    copy->name += std::to_string(itemIndex);
    return copy->Get<GameObjectItem>();
}

Ref<GameObjectItem> Pool::Obtain(int id) {
    auto found = kinds.find(id);
    if (found == kinds.end()) Raise(ErrorKind::NullArgument, fmt::format("Definition of id '{}' not existed", id));
    auto& [definition, items, made] = found->second;
    std::erase_if(items, [](auto& item) { return !item; });
    Ref<GameObjectItem> item;
    for (auto& each : items)
        if (!each->IsActive()) {
            item = each;
            break;
        }
    bool isNew = !item;
    if (isNew) {
        if (!definition.expandable && int(items.size()) >= definition.size)
            Raise(ErrorKind::InvalidOperation,
                  fmt::format("Pooled objects count for id '{}' reach maximum of '{}'", id, definition.size));
        item = Produce(definition, made);
        NotNullReference::Check(item, "Item produced by factory");
        ++made;
        items.push_back(item);
    }
    item->OnObtain();
    if (isNew) onNewItem(item, id);
    return item;
}

void Pool::Return(const Ref<GameObjectItem>& item) {
    NotNullReference::Check(item, "Returning item");
    item->OnReturn();
}

std::vector<Ref<GameObjectItem>> Pool::ShowAllItems() const {
    std::vector<Ref<GameObjectItem>> all;
    for (auto& [id, kind] : kinds) all.insert(all.end(), kind.items.begin(), kind.items.end());
    return all;
}

}
