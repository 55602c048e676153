#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/error.h"
#include "engine/base/type_name.h"
#include "engine/scene/singleton.h"

// Keeps scene objects that come and go often, such as effects, by the name of their template, which is their own too.
class AssetPool : public SingletonBehaviour<AssetPool> {
public:
    // Where the template would stand under this parent; switched off: whoever takes it switches it on.
    Weak<SceneObject> GetAsset(const std::string& name, SceneObject& parent);
    template <class T>
    Weak<T> GetAsset(const std::string& name, SceneObject& parent) {  // by the behaviour on its root
        Weak<SceneObject> object = GetAsset(name, parent);
        if (Weak<T> found = object->template Get<T>()) return found;
        Release(*object);
        throw Error("The template '{}' has no {}.", name, TypeName<T>());
    }
    void Release(SceneObject& object);  // ignored for one that lies here already

private:
    std::unordered_map<std::string, std::vector<Weak<SceneObject>>> pooledAssets;
};

// Gives its object back to the pool some time after it was switched on.
class AutoReleaseToDatabase : public Behaviour {
public:
    float delay = 0;  // seconds
    FIELDS(delay);

private:
    void OnEnable() override;
};
