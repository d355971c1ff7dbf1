#pragma once
#include "engine/scene/scene.h"

namespace app {
using namespace engine;

// Something that a pool lends out.
struct Item {
    virtual bool IsActive() const = 0;  // in use
    virtual void OnObtain() = 0;
    virtual void OnReturn() = 0;
};

// How many items a pool holds of one id, and what they are made from.
class Definition : public Object {
public:
    virtual int Id() const = 0;
    virtual int Size() const = 0;
    virtual bool Expandable() const = 0;  // may grow past its size
    virtual Ref<Item> Prototype() const = 0;
};

struct ItemFactory {
    virtual ~ItemFactory() = default;
    virtual Ref<Item> Produce(const Definition& definition, int itemIndex) = 0;
};

// Told of every item that a pool has newly made.
struct Display {
    virtual void OnObtainNewItem(const Ref<Item>& item, const Definition& definition) = 0;
};

// The definitions of a pool. One that is added later is found when its id is first asked for.
class Config : public Object {
public:
    explicit Config(std::vector<Ref<Definition>> definitions = {}) : definitions(std::move(definitions)) {}
    void AddDefinition(const Ref<Definition>& definition);
    auto begin() const { return definitions.begin(); }
    auto end() const { return definitions.end(); }

private:
    std::vector<Ref<Definition>> definitions;
};

// Lends out items by id, and has new ones made while none is free. What was destroyed elsewhere is forgotten.
//     config->AddDefinition(Make<GameObjectItemDefinition>(5, 2, true, spark));
//     auto item = pool->Obtain<GameObjectItem>(5, GameObjectItemFactory());
class Pool : public Object {
public:
    explicit Pool(Ref<Config> config, Ref<Display> display = {});

    template <class T>
    Ref<T> Obtain(int id, ItemFactory&& itemFactory) {
        return Cast<T>(ObtainItem(id, itemFactory));
    }
    template <class T>
    Ref<T> Obtain(int id, ItemFactory& itemFactory) {
        return Cast<T>(ObtainItem(id, itemFactory));
    }
    void Return(const Ref<Item>& item);
    std::vector<Ref<Item>> ShowAllItems() const;  // id by id, each in the order made

private:
    struct Stock {
        Ref<Definition> definition;
        std::vector<Ref<Item>> items;
        int made = 0;
    };
    Ref<Item> ObtainItem(int id, ItemFactory& itemFactory);
    Stock& StockOf(int id);
    static Ref<Item> Produce(Stock& stock, ItemFactory& itemFactory);

    Ref<Config> config;
    Ref<Display> display;
    Dictionary<int, Stock> itemsById;
};

// ---- Objects of the scene as items

// It is free once it has come back: its holder may hide its object and still need it.
class GameObjectItem : public Component, public Item {
    RECORD(GameObjectItem, Component)
    bool IsActive() const override { return isLent; }
    void OnObtain() override;
    void OnReturn() override;
    std::string goName;  // when it was last obtained

private:
    bool isLent = false;
};

class GameObjectItemDefinition : public Definition {
    RECORD(GameObjectItemDefinition)
    GameObjectItemDefinition() = default;
    GameObjectItemDefinition(int id, int size, bool expandable, Ref<GameObjectItem> prototype);
    FIELD(int, id) = 0;
    FIELD(int, size) = 0;
    FIELD(bool, expandable) = false;
    FIELD(Ref<GameObjectItem>, gameObjectItem);

    int Id() const override { return id; }
    int Size() const override { return size; }
    bool Expandable() const override { return expandable; }
    Ref<Item> Prototype() const override;  // raises when it is not set
};

// Copies the prototype's object, and puts the item's index behind its name.
struct GameObjectItemFactory : ItemFactory {
    Ref<Item> Produce(const Definition& definition, int itemIndex) override;
};

// Definitions that are written in a template.
class InspectorConfig : public Component {
    RECORD(InspectorConfig, Component)
    FIELD(std::vector<Ref<GameObjectItemDefinition>>, definitions);
};

}
