/*
 * Lists each link with the scene's controller while it is enabled, so that its object can be found
 * by the computed id.
 */
#include "core/scene/scene_object_links.h"

void SceneObjectLinkBehaviour::OnEnable() { SceneObjectsLinkController::Instance()->Add(*this); }

void SceneObjectLinkBehaviour::OnDisable() {
    if (auto links = SceneObjectsLinkController::Instance()) links->Remove(*this);  // the scene may end in any order
}

Weak<SceneObjectLinkBehaviour> SceneObjectsLinkController::FindSceneObject(int id) const {
    // Ids may coincide: the link enabled earliest wins. Null if none matches.
    for (const Weak<SceneObjectLinkBehaviour>& link : sceneObjectLinks)
        if (link->SceneObjectId() == id) return link;
    return nullptr;
}
