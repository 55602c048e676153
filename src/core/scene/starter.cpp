/*
 * Starts loading the project scene by name when its object awakes, without waiting for the end.
 */
#include "core/scene/starter.h"

#include "engine/flow/task.h"

void Starter::OnAwake() { Content::LoadScene(projectScene.name).Forget(); }
