#include "ui/standing_model.h"

#include <algorithm>

#include "engine/content/content.h"
#include "engine/world/renderer.h"

// Units above his feet, whatever he has on his head.
static float TopOf(const Template& look) {
    float top = 0;
    for (const Weak<Renderer>& part : look.Root().Below<Renderer>(false))
        top = std::max(top, part->WorldBounds().High().y);
    return top;
}

void LetStand(const Template& look, SceneObject& stand, float height, Portion portion) {
    while (!stand.Children().empty()) Destroy(*stand.Children().front());
    constexpr float chest = 1.72f, plain = 4.2f;  // how far down one sees him, and how tall he is without a hat
    float lowest = portion == Portion::Whole ? -0.4f : chest;
    float room = portion == Portion::Whole ? 0.94f : 0.96f;
    float scale = height * std::min(room / (TopOf(look) - lowest), 1 / (plain + 0.42f - lowest));
    stand.SetScale(vec3(scale));
    stand.SetPosition({0, -lowest * scale, 0});
    Instantiate(look.Root(), {.parent = &stand});
}
