#include "agents/types.h"

#include "agents/agent.h"
#include "agents/brain.h"
#include "core/register_type.h"

void RegisterAgentTypes() {
    RegisterType<SpeedComponent>();
    RegisterType<GenderComponent>();
    RegisterType<BrainController>();
}
