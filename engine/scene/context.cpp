#include "engine/scene/context.h"
#include "engine/scene/scenes.h"

namespace engine {

// Until there is a root context.
static std::vector<Ref<View>>& Waiting() {
    static std::vector<Ref<View>> views;
    return views;
}
static std::vector<Ref<ContextView>>& Begun() {
    static std::vector<Ref<ContextView>> views;
    return views;
}

void View::OnEnable() {
    if (registered) return;
    auto above = gameObject->GetAbove<ContextView>();
    if (above && above->context && above->context != Context::Root()) Register(*above->context);
}
void View::OnStart() {
    if (registered) return;
    if (auto root = Context::Root()) Register(*root);
    else Waiting().push_back(Ref(this));
}
void View::OnDestroy() {
    if (mediator) mediator->Remove();
}
// Within a scene the application's own screens keep their mediators.
void View::Register(Context& context) {
    registered = true;
    for (Context* each : {&context, Context::Root().Raw()}) {
        auto& makers = each->mediationBinder->makers;
        auto found = makers.find(typeid(*this));
        if (found == makers.end() || !found->second) continue;
        mediator = found->second(*this, *each->injectionBinder);
        return;
    }
}

Context::Context()
    : injectionBinder(Make<InjectionBinder>(root ? root->injectionBinder : nullptr)),
      commandBinder(Make<CommandBinder>(injectionBinder)),
      mediationBinder(Make<MediationBinder>()) {
    injectionBinder->BindValue<InjectionBinder>(injectionBinder);
    injectionBinder->BindValue<CommandBinder>(commandBinder);
    injectionBinder->BindValue<MediationBinder>(mediationBinder);
}
void Context::Start() {
    if (!root) root = Ref(this);
    injectionBinder->Open();
    MapBindings();
    if (root == Ref(this))
        for (auto& view : std::exchange(Waiting(), {}))
            if (view && !view->registered) Guard([&] { view->Register(*this); });
    Launch();
}

Ref<GameObject> ContextView::Current() {
    std::erase_if(Begun(), [](auto& view) { return !view; });
    return Begun().empty() ? Ref<GameObject>() : Begun().back()->gameObject;
}
void ContextView::Begin(const Ref<Context>& made) {
    context = made;
    Begun().push_back(Ref(this));
    Scenes::onClosing.Add(this, &ContextView::SceneCloses);
    made->Start();
}
void ContextView::SceneCloses() {
    if (context != Context::Root()) End();  // the root lives on
}
void ContextView::End() {
    if (!context || std::exchange(ended, true)) return;
    Scenes::onClosing.Remove(this, &ContextView::SceneCloses);
    std::erase(Begun(), Ref(this));
    Guard([&] { context->RemoveContext(); });
}
ContextView::~ContextView() {  // after the last callback of its scene
    if (!context) return;
    context->injectionBinder->End();
    if (context == Context::Root()) Context::root = nullptr;
}

template const Type* TypeOf<View>();

}
