#pragma once
#include "game/battle/world/entity.h"

namespace battle {

// A component that goes back to the world's pool of its class when it leaves its entity.
class ComponentPoolable : public IComponent {
public:
    virtual void Initialize() {}  // when it is handed out
    virtual void CleanUp() {}     // when it is taken back
    int PoolId = 0;
};

class IComponentPool : public RegionObject {
public:
    virtual Ref<ComponentPoolable> New() = 0;
    virtual void ReturnObject(const Ref<ComponentPoolable>& component) = 0;
    virtual void CleanUp() = 0;  // frees what was returned
};

struct ComponentPoolSettings {
    int InitialSize = 10;
    int ResizeSize = 10;
    bool IsResizable = true;
};

// Keeps every component that it ever made. Those handed out stand in its upper slots.
class ComponentPool : public IComponentPool {
public:
    using Allocator = Ref<ComponentPoolable> (*)();
    ComponentPool(ComponentPoolSettings settings, Allocator allocate);
    template <class T>
    static Ref<ComponentPool> Of(ComponentPoolSettings settings = {}) {
        return Make<ComponentPool>(
            settings, +[]() -> Ref<ComponentPoolable> { return Make<T>(); });
    }

    Ref<ComponentPoolable> New() override;
    void ReturnObject(const Ref<ComponentPoolable>& component) override { invalidComponents.push_back(component); }
    void CleanUp() override;

    int InvalidCount() const { return invalidCount; }
    int ValidCount() const { return int(components.size()) - invalidCount; }
    int ResizeAmount() const { return settings.ResizeSize; }
    Ref<ComponentPoolable> operator[](int index) const;  // of those handed out

private:
    void Grow();
    ComponentPoolSettings settings;
    Allocator allocate;
    std::vector<Ref<ComponentPoolable>> components, invalidComponents;
    int invalidCount;
};

}
