#pragma once
#include "core/ecs/entity_bindings.h"
#include "core/ecs/entity_controller.h"
#include "core/shell.h"
#include "engine/flow/message_broker.h"

// What entities say about themselves. Nothing announces a change by itself: whoever changes a component publishes it.

template <class T>
struct Changed {
    Ref<Entity> entity;
    Ref<T> component;
};

// Its controllers and scene object are still there.
struct PreDestroy {
    Ref<Entity> entity;
    Ref<MainController> destroyable;  // none for an entity without
};

template <class T>
struct Initialized {
    Weak<T> inited;
};

// Carries the messages of one entity. Made for the first listener; disabled last.
class RxController : public EntityController {
public:
    TYPE_ALIAS(RxController);
    int DisablePriority() const override { return 0; }
    void Disable() override { messages.Close(); }
    MessageBroker messages;
};

// Ends subscriptions together with the entity's controllers. Disabled first.
class DisposableController : public EntityController {
public:
    TYPE_ALIAS(DisposableController);
    int DisablePriority() const override { return 100; }
    void Disable() override { disposablesOnDestroy.Close(); }
    Subscriptions disposablesOnDestroy;
};

// Costs nothing while nobody listens.
template <class Message>
void PublishTo(const Entity& entity, const Message& message) {
    if (Ref<IEntityController> controller = GetExistingController(entity, RxController::ClassAlias))
        static_cast<RxController&>(*controller).messages.Publish(message);
}

template <class T>
void PublishChanged(const Ref<T>& component, Entity& entity) {
    PublishTo(entity, Changed<T>{Ref(entity), component});
}

// With `notifyCurrent` it starts with the component as it is, if there is one.
template <class T>
Observable<Changed<T>> OnChanged(Entity& entity, bool notifyCurrent = false) {
    Observable<Changed<T>> changes =
        GetOrCreateController<RxController>(entity)->messages.template Receive<Changed<T>>();
    Ref<T> component = notifyCurrent ? entity.GetComponent<T>() : nullptr;
    return component ? changes.StartWith({Ref(entity), component}) : changes;
}

inline void PublishPreDestroy(Entity& entity, Ref<MainController> destroyable = {}) {
    PublishTo(entity, PreDestroy{Ref(entity), std::move(destroyable)});
}

inline Observable<PreDestroy> OnPreDestroy(Entity& entity) {
    return GetOrCreateController<RxController>(entity)->messages.Receive<PreDestroy>().Take(1);
}

// Tells a dimension's broker that a controller is ready. Listeners: `broker.Receive<Initialized<T>>()`.
template <class T>
void PublishInitialized(T& controller) {
    Shell::GetDimensionBroker(controller.Entity().DimensionName()).Publish(Initialized<T>{controller});
}

// Ends at once when the entity is out of play or has left its dimension.
inline void AddToEntity(Subscription subscription, Entity& entity) {
    if (!entity.InPlay() || entity.EntityId().Entity().Get() != &entity) return;
    GetOrCreateController<DisposableController>(entity)->disposablesOnDestroy += std::move(subscription);
}
