#pragma once
#include "engine/core/dictionary.h"
#include "engine/scene/scene.h"
#include <map>

namespace app {
using namespace engine;

// An object of the scene that a pool lends out. It is free while it is not active.
class GameObjectItem : public Component {
    RECORD(GameObjectItem, Component)
    virtual bool IsActive() const { return gameObject && gameObject->Active(); }
    virtual void OnObtain();
    virtual void OnReturn() { gameObject->SetActive(false); }
    std::string goName;  // when it was last obtained
};

// How many objects the pool holds of one id, and what they are copies of.
struct PoolDefinition {
    int id = 0;
    int size = 0;
    bool expandable = false;  // may grow past its size
    Ref<GameObjectItem> prototype;
};

// Lends out objects by id, and makes new ones while none is free. What was destroyed elsewhere is forgotten.
class Pool : public Object {
public:
    explicit Pool(const std::vector<PoolDefinition>& definitions);
    void AddDefinition(const PoolDefinition& definition);
    Ref<GameObjectItem> Obtain(int id);
    template <class T>
    Ref<T> Obtain(int id) {
        return Cast<T>(Obtain(id));
    }
    void Return(const Ref<GameObjectItem>& item);
    std::vector<Ref<GameObjectItem>> ShowAllItems() const;
    CallbackList<Ref<GameObjectItem>, int> onNewItem;  // with its id
protected:
    virtual Ref<GameObjectItem> Produce(const PoolDefinition& definition, int itemIndex);

private:
    struct Kind {
        PoolDefinition definition;
        std::vector<Ref<GameObjectItem>> items;
        int made = 0;
    };
    std::map<int, Kind> kinds;
};

}
