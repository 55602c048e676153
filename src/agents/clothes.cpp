#include "agents/clothes.h"

#include <algorithm>

#include "agents/agent.h"
#include "engine/content/content.h"
#include "engine/world/animator.h"
#include "world/doors.h"
#include "world/equipment.h"
#include "world/movement.h"

static constexpr const char* worn = "Look";

// Every look could be a body by itself. What the worker's own body has, too, would move, fight and sound twice.
static void LeaveToBody(SceneObject& look, const SceneObject& body) {
    std::vector<Ref<Behaviour>> parts(look.Behaviours().begin(), look.Behaviours().end());
    auto isPartOf = [&](const Behaviour& part) {
        return std::ranges::any_of(body.Behaviours(), [&](const auto& own) { return own->Class() == part.Class(); });
    };
    for (const Ref<Behaviour>& part : parts)
        if (isPartOf(*part)) Destroy(*part);
}

void PutOn(const Template& look, IAgent& agent) {
    SceneObject& body = agent.Transform();
    SceneObject* before = body.Find(worn);
    Weak<SceneObject> now = Instantiate(look.Root(), {.parent = &body, .asleep = true});
    now->SetName(worn);
    now->SetSiblingIndex(0);  // before what he has beside him
    LeaveToBody(*now, body);
    now->SetActive(true);
    agent.EquipmentController()->Bind(*now);
    agent.MovementBehaviour().BindHead(*now);
    if (before) Destroy(*before);
    agent.Animator().Bind();
    body.Get<BaseOutdoorsHandler>()->Dress();
}
