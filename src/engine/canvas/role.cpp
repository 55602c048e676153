#include "engine/canvas/role.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/graphic.h"
#include "engine/canvas/layout.h"

namespace {
struct Known {
    const std::type_info* type = nullptr;
    Role role{};
};
Known known[512];  // by the address of the class's type; two that meet push each other out

Role Find(const Behaviour& behaviour) {
    auto is = [&]<class T>(T*) { return dynamic_cast<const T*>(&behaviour) != nullptr; };
    if (is((Graphic*)nullptr)) return Role::Graphic;
    if (is((Canvas*)nullptr)) return Role::Canvas;
    if (is((Raycaster*)nullptr)) return Role::Raycaster;
    if (is((CanvasGroup*)nullptr)) return Role::Group;
    if (is((RectMask*)nullptr)) return Role::Mask;
    if (is((MeshEffect*)nullptr)) return Role::MeshEffect;
    if (is((UiEffect*)nullptr)) return Role::UiEffect;
    if (is((LayoutElement*)nullptr)) return Role::LayoutElement;
    if (is((LayoutGroup*)nullptr)) return Role::LayoutGroup;
    if (is((IAfterLayout*)nullptr)) return Role::AfterLayout;
    return Role::None;
}
}  // namespace

Role RoleOf(const Behaviour& behaviour) {
    const std::type_info& type = typeid(behaviour);
    Known& slot = known[(reinterpret_cast<uintptr_t>(&type) >> 4) % std::size(known)];
    if (slot.type != &type) slot = {&type, Find(behaviour)};
    return slot.role;
}
