/*
 * Stores an entity's links to other entities and to objects, in components made with the first
 * link. Links to entities are kept as ids and resolved at each query; links to objects are weak.
 * `AddRef` and `AddObjectReference` keep one target for each context, while the multiple
 * references grow.
 */
#include "core/ecs/entity_references.h"

#include "engine/base/log.h"

void AddRef(Entity& entity, const Ref<Entity>& referenced, RefContext context) {
    if (!referenced) return;
    std::vector<EntityReference>& references = entity.GetOrAddComponent<ReferencesComponent>()->references;
    // Copies the id as it is now, so the target must already have its final number.
    EntityReference added{context, referenced->EntityId()};
    auto same = std::ranges::find(references, context, &EntityReference::context);
    // A second link under the same context overwrites the first.
    if (same == references.end()) references.push_back(added);
    else *same = added;
}

Ref<Entity> GetRef(const Entity& entity, RefContext context) {
    auto component = entity.GetComponent<ReferencesComponent>();
    if (!component) return nullptr;
    auto found = std::ranges::find(component->references, context, &EntityReference::context);
    return found == component->references.end() ? nullptr : found->entityId.Entity();
}

void AddMultiRefs(Entity& entity, const std::vector<Ref<Entity>>& referenced, RefContext context) {
    // Repeated targets are kept. An empty list adds no component.
    for (const Ref<Entity>& one : referenced) GetContextReferences(entity, context).push_back(one->EntityId());
}

std::vector<EntityId>& GetContextReferences(Entity& entity, RefContext context) {
    // Asking is enough to add the component to the entity.
    return entity.GetOrAddComponent<MultiReferencesComponent>()->references[context];
}

void AddObjectReference(Entity& entity, Weak<Object> object, RefContext context) {
    if (!object) return;
    Weak<Object>& stored = entity.GetOrAddComponent<ObjectReferences>()->refs[context];
    // Linking the same object again gives no warning.
    if (stored && stored != object)
        Log::Warning("Уже есть связь с контекстом {} между {} и {} возможно это нормально, связь заменена на новую",
                     context, entity.ToString(), TypeName(typeid(*object)));
    stored = object;
}

Weak<Object> GetObjectReference(const Entity& entity, RefContext context) {
    // Only looks: a query adds no component.
    auto component = entity.GetComponent<ObjectReferences>();
    if (!component) return nullptr;
    auto found = component->refs.find(context);
    return found == component->refs.end() ? nullptr : found->second;
}
