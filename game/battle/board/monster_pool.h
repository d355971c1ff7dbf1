#pragma once
#include "game/app/object_pool.h"

namespace battle {
using namespace engine;

// Marks a monster's model as one that is used again.
class MonsterModelItem : public app::GameObjectItem {
    RECORD(MonsterModelItem, app::GameObjectItem)
    void SetUndoAction(Callback<> action) { undoAction = std::move(action); }  // runs once, at the next return
    void OnReturn() override;
    void OnRecycled() { ++recycledCount; }
    bool IsRecycled() const { return recycledCount > 0; }
    static Routine Wait();

private:
    Callback<> undoAction;
    int recycledCount = 0;
};

// The models of the monsters of one battle.
class MonsterPool : public RegionObject {
public:
    explicit MonsterPool(std::vector<Ref<GameObject>> modelTemplates);

    void Warmup();                                                 // one of each stands ready
    Ref<GameObject> Obtain(const Ref<GameObject>& modelTemplate);  // of another template: a copy that is never reused
    void Return(const Ref<MonsterModelItem>& item, bool triggerRecord);  // true: it has been in play

private:
    std::vector<Ref<GameObject>> modelTemplates;  // the id of each is its place, from 1
    Ref<app::Pool> pool;
};

}
