/*
 * Sorts a behaviour into its role by trying casts once for its class and answering from a fixed
 * table afterwards. `RoleOf` starts at a place made from the address of the class's `type_info`,
 * steps onward until it meets that type or a free place, and calls `Find` only for a free one.
 */
#include "engine/canvas/role.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout.h"

namespace {
struct Known {
    const std::type_info* type = nullptr;
    Role role{};
};
// By the address of the class's type, or behind whoever stands there. There are far fewer classes.
Known known[4096];

template <class T>
bool Is(const Behaviour& behaviour) {
    return dynamic_cast<const T*>(&behaviour);
}

Role Find(const Behaviour& behaviour) {
    // The first match wins, so the order matters: a label that is also a graphic must be asked
    // about before `Graphic`.
    if (Is<Label>(behaviour)) return Role::Label;
    if (Is<Graphic>(behaviour)) return Role::Graphic;
    if (Is<Canvas>(behaviour)) return Role::Canvas;
    if (Is<Raycaster>(behaviour)) return Role::Raycaster;
    if (Is<CanvasGroup>(behaviour)) return Role::Group;
    if (Is<RectMask>(behaviour)) return Role::Mask;
    if (Is<MeshEffect>(behaviour)) return Role::MeshEffect;
    if (Is<UiEffect>(behaviour)) return Role::UiEffect;
    if (Is<LayoutElement>(behaviour)) return Role::LayoutElement;
    if (Is<LayoutGroup>(behaviour)) return Role::LayoutGroup;
    if (Is<IAfterLayout>(behaviour)) return Role::AfterLayout;
    return Role::None;
}
}  // namespace

Role RoleOf(const Behaviour& behaviour) {
    const std::type_info& type = typeid(behaviour);
    // The lowest three bits are dropped, as alignment makes them alike for many addresses.
    size_t place = (reinterpret_cast<uintptr_t>(&type) >> 3) % std::size(known);
    while (known[place].type && known[place].type != &type) place = (place + 1) % std::size(known);
    if (!known[place].type) known[place] = {&type, Find(behaviour)};
    return known[place].role;
}
