#pragma once
#include "engine/scene/scene_object.h"

// What a behaviour is to the canvas, so that walks over thousands of them need no casts. Found once for each class.
enum class Role : uint8_t {
    None,
    Canvas,
    Raycaster,
    Group,
    Mask,
    Graphic,
    Label,
    MeshEffect,
    UiEffect,
    LayoutElement,
    LayoutGroup,
    AfterLayout
};
inline bool IsGraphic(Role role) { return role == Role::Graphic || role == Role::Label; }

Role RoleOf(const Behaviour& behaviour);
