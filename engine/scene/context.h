#pragma once
#include "engine/scene/scene.h"
#include "engine/core/signal.h"
#include <functional>
#include <typeindex>
#include <unordered_map>

namespace engine {

class Context;

// Speaks for one view with the rest of the game. What it or its view listens to ends with them.
class Mediator : public Component {
    RECORD(Mediator, Component)
protected:
    virtual void OnRegister() {}  // the view is there and the members are filled
    virtual void OnRemove() {}    // the view or the mediator goes
private:
    void OnCreate() final { OnRegister(); }
    void OnDestroy() final { OnRemove(); }
};

// A component that may have a mediator. It registers with the context of its scene when it is first enabled,
// or else with the root context when it starts. Subclasses call the base of these callbacks first.
class View : public Component {
    RECORD(View, Component)
    bool HasMediator() const { return bool(mediator); }

protected:
    void OnEnable() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    friend class Context;
    void Register(Context& context);
    Ref<Mediator> mediator;
    bool registered = false;
};

// Which mediator each class of view gets: mediators->Bind<SettingPopup>().To<SettingPopupMediator>();
class MediationBinder : public Object {
public:
    using Maker = Mediator* (*)(View& view, InjectionBinder& binder);
    template <class V>
    class Binding {
    public:
        explicit Binding(Maker& maker) : maker(maker) {}
        template <class M>
        void To() {
            maker = [](View& view, InjectionBinder& binder) -> Mediator* {
                Ref<V> itself(static_cast<V*>(&view));
                const void* values[] = {&itself};
                static constexpr const ValueType* types[] = {&valueType<Ref<V>>};
                InjectionSource source(&binder, {types, values, 1});
                return static_cast<M*>(view.gameObject->AddComponent(TypeOf<M>()));
            };
        }

    private:
        Maker& maker;
    };
    template <class V>
    Binding<V> Bind() {
        return Binding<V>(makers[typeid(V)]);
    }
    template <class V>
    void Unbind() {
        makers.erase(typeid(V));
    }

private:
    friend class View;
    std::unordered_map<std::type_index, Maker> makers;
};

// The bindings of the application, or of one scene. The first context is the root; later ones see what it shares.
class Context : public Object {
public:
    Context();
    void Start();  // bindings, then the views that wait, then Launch
    static Ref<Context> Root() { return root; }

    const Ref<InjectionBinder> injectionBinder;
    const Ref<CommandBinder> commandBinder;
    const Ref<MediationBinder> mediationBinder;

protected:
    virtual void MapBindings() {}
    virtual void Launch() {}
    virtual void RemoveContext() {}  // everything can still be injected
private:
    friend class ContextView;
    static inline Ref<Context> root;
};

// The object on which a context stands. The context ends with it.
//     class EntryContextView : public ContextView {
//         RECORD(EntryContextView, ContextView)
//         void OnStart() override { Begin(Make<EntryContext>()); }
//     };
class ContextView : public Component {
    RECORD(ContextView, Component)
    ~ContextView();
    Ref<Context> context;
    static Ref<GameObject> Current();  // the one begun last
protected:
    void Begin(const Ref<Context>& context);
    void OnDestroy() override { End(); }

private:
    void SceneCloses();
    void End();
    bool ended = false;
};

extern template const Type* TypeOf<View>();

}
