#include "core/scene/starter.h"

#include "engine/flow/task.h"

void Starter::OnAwake() { Load().Forget(); }

Task<> Starter::Load() {
    Weak<SceneObject> project = co_await Content::LoadScene(projectScene.name);
    std::vector<Ref<SceneObject>> roots(SceneObject::Roots().begin(), SceneObject::Roots().end());
    for (const Ref<SceneObject>& root : roots)
        if (root.Get() != project.Get()) Destroy(*root);
}
