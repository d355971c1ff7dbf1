/*
 * Lends out monster models by their templates and takes them back. The constructor gives each
 * template an id in one pool, and Obtain finds that id again.
 */
#include "game/battle/board/monster_pool.h"

namespace battle {

static Registered<MonsterModelItem> monsterModelItem;

void MonsterModelItem::OnReturn() {
    // Emptied before the action runs, so an action that it sets itself is kept for the next
    // return.
    std::exchange(undoAction, {})();
    GameObjectItem::OnReturn();
}

Routine MonsterModelItem::Wait() { co_yield Seconds{0.15f}; }

MonsterPool::MonsterPool(std::vector<Ref<GameObject>> templates) : modelTemplates(std::move(templates)) {
    auto config = Make<app::Config>();
    int id = 0;
    for (auto& modelTemplate : modelTemplates)
        config->AddDefinition(
            Make<app::GameObjectItemDefinition>(++id, 1, true, modelTemplate->GetOrAdd<MonsterModelItem>()));
    pool = Make<app::Pool>(config);
}

void MonsterPool::Warmup() {
    // False, so that a model that has not fought isn't taken for a recycled one.
    for (auto& modelTemplate : modelTemplates) Return(Obtain(modelTemplate)->Get<MonsterModelItem>(), false);
}

Ref<GameObject> MonsterPool::Obtain(const Ref<GameObject>& modelTemplate) {
    auto last = std::find(modelTemplates.rbegin(), modelTemplates.rend(), modelTemplate);
    // Searching from the back makes this distance the id: the second of three gives 2, an unknown
    // template 0.
    int id = int(modelTemplates.rend() - last);
    if (id == 0) return Copy(modelTemplate);
    return pool->Obtain<MonsterModelItem>(id, app::GameObjectItemFactory())->gameObject;
}

void MonsterPool::Return(const Ref<MonsterModelItem>& item, bool triggerRecord) {
    pool->Return(item);
    if (triggerRecord) item->OnRecycled();
}

}
