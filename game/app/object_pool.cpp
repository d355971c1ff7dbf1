/*
 * Lends out items by id and makes new ones when none is free. Obtaining finds the stock of the id,
 * takes its first idle item or has the factory make one, and then tells the item that it is lent.
 * Return() only tells the item, because the item itself knows whether it is in use and the pool
 * keeps no list of loans. The GameObject classes do this with copies of a scene object, switched
 * on while lent and off when returned.
 */
#include "game/app/object_pool.h"
#include "game/app/service.h"
#include <fmt/format.h>

namespace app {

static Registered<GameObjectItem, GameObjectItemDefinition, InspectorConfig> registered;

void Config::AddDefinition(const Ref<Definition>& definition) {
    NotNullReference::Check(definition, "Definition");
    definitions.push_back(definition);
}

Pool::Pool(Ref<Config> definitions, Ref<Display> display)
    : config(std::move(definitions)), display(std::move(display)) {
    NotNullReference::Check(config, "Config");
    for (auto& definition : *config) {
        if (itemsById.Contains(definition->Id()))
            Raise(ErrorKind::NullArgument, fmt::format("Duplicated definition of id '{}'", definition->Id()));
        itemsById[definition->Id()].definition = definition;
    }
}

Pool::Stock& Pool::StockOf(int id) {
    if (auto* stock = itemsById.Find(id)) return *stock;
    // Reached only for an id that has no stock yet, such as one added to the config after the pool
    // was made. If several late definitions share the id, the last one counts.
    for (auto& definition : *config)
        if (definition->Id() == id) itemsById[id].definition = definition;
    auto* stock = itemsById.Find(id);
    if (!stock) Raise(ErrorKind::NullArgument, fmt::format("Definition of id '{}' not existed", id));
    return *stock;
}

Ref<Item> Pool::Produce(Stock& stock, ItemFactory& itemFactory) {
    auto& definition = *stock.definition;
    // A fixed pool raises at its limit: with a size of 2 and both items lent, a third request
    // fails. An expandable one ignores the size.
    if (!definition.Expandable() && int(stock.items.size()) >= definition.Size())
        Raise(ErrorKind::InvalidOperation, fmt::format("Pooled objects count for id '{}' reach maximum of '{}'",
                                                       definition.Id(), definition.Size()));
    auto item = itemFactory.Produce(definition, stock.made);
    // Checked before anything is counted or stored, so a failed production leaves the stock as it
    // was.
    NotNullReference::Check(item, "Item produced by factory");
    // `made` does not go down when destroyed items are forgotten, so an index is not given out
    // twice for an id, while the limit above goes by the items still held.
    ++stock.made;
    stock.items.push_back(item);
    return item;
}

Ref<Item> Pool::ObtainItem(int id, ItemFactory& itemFactory) {
    Stock& stock = StockOf(id);
    // Items destroyed elsewhere read as null. They go first, so that they neither fill up the size
    // nor get called below.
    std::erase_if(stock.items, [](auto& item) { return !item; });
    auto free = std::find_if(stock.items.begin(), stock.items.end(), [](auto& item) { return !item->IsActive(); });
    // Settled before Produce(), which appends to the list and so makes `free` and the old end
    // invalid.
    const bool isNew = free == stock.items.end();
    Ref<Item> item = isNew ? Produce(stock, itemFactory) : *free;
    item->OnObtain();
    // Told after OnObtain(), so the display sees an item that is already in use.
    if (isNew && display) display->OnObtainNewItem(item, *stock.definition);
    return item;
}

void Pool::Return(const Ref<Item>& item) {
    NotNullReference::Check(item, "Returning item");
    item->OnReturn();
}

std::vector<Ref<Item>> Pool::ShowAllItems() const {
    std::vector<Ref<Item>> all;
    for (auto& [id, stock] : itemsById)
        for (auto& item : stock.items)
            if (item) all.push_back(item);
    return all;
}

void GameObjectItem::OnObtain() {
    isLent = true;
    gameObject->SetActive(true);
    // Taken at each lending, after the factory has put the index behind the name.
    goName = gameObject->name;
}

void GameObjectItem::OnReturn() {
    isLent = false;
    gameObject->SetActive(false);
}

GameObjectItemDefinition::GameObjectItemDefinition(int id, int size, bool expandable, Ref<GameObjectItem> prototype)
    : id(id), size(size), expandable(expandable), gameObjectItem(std::move(prototype)) {}

Ref<Item> GameObjectItemDefinition::Prototype() const {
    if (!gameObjectItem)
        Raise(ErrorKind::NullReference,
              fmt::format("Pool's config: GameObjectItem of definition id '{}' is not set", id));
    return gameObjectItem;
}

Ref<Item> GameObjectItemFactory::Produce(const Definition& definition, int itemIndex) {
    auto copy = Copy(Cast<GameObjectItem>(definition.Prototype())->gameObject);
    // Indexes count from 0, so the first copy of a prototype named "spark" has a name ending in 0.
    copy->name += std::to_string(itemIndex);
    // The definition holds a GameObjectItem, so the object copied from it carries one too.
    return copy->Get<GameObjectItem>();
}

}
