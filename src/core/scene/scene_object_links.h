#pragma once
#include <vector>

#include "core/ecs/component.h"
#include "core/ecs/entity_id.h"
#include "engine/base/fields.h"
#include "engine/scene/singleton.h"

// How a designer ties an object that stands in a scene to an entity: the object carries a `SceneObjectLinkBehaviour`,
// the entity's blueprint a `SceneObjectLinkComponent` with the same type alias and number.

// Not unique across aliases: in a scene, numbers of neighbouring aliases stay less than 23 apart.
constexpr int CalculateSceneObjectId(TypeAlias alias, int number) { return number + int(alias) * 23; }

class SceneObjectLinkBehaviour : public Behaviour {
public:
    FIELDS(typeAlias, number);
    int SceneObjectId() const { return CalculateSceneObjectId(typeAlias, number); }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    TypeAlias typeAlias{};
    int number = 0;
};

class SceneObjectLinkComponent : public ReadOnlyComponent {
public:
    TYPE_ALIAS(SceneObjectLinkComponent);
    FIELDS(typeAlias, number);
    int SceneObjectId() const { return CalculateSceneObjectId(typeAlias, number); }

private:
    ::TypeAlias typeAlias{};
    int number = 0;
};

// The enabled links of the scene.
class SceneObjectsLinkController : public SingletonBehaviour<SceneObjectsLinkController> {
public:
    void Add(SceneObjectLinkBehaviour& link) { sceneObjectLinks.push_back(link); }
    void Remove(SceneObjectLinkBehaviour& link) { std::erase(sceneObjectLinks, Weak(link)); }
    Weak<SceneObjectLinkBehaviour> FindSceneObject(int id) const;  // the first one

private:
    std::vector<Weak<SceneObjectLinkBehaviour>> sceneObjectLinks;
};

// Marks an entity's scene object. Names no entity once they are parted.
class SceneObjectId : public Behaviour {
public:
    EntityId eId;
};

class SceneObjectLink : public Component {
public:
    TYPE_ALIAS(SceneObjectLink);
    SAVED(sceneObjectId);
    std::string sceneObjectId;
};
