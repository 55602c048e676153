#pragma once
#include "core/state_machines/sequence_ssm.h"

// The outside services in the order in which they start.
namespace PlatformSteps {
Ref<IStackState> UMPConsentAndInitAppLovin();  // only the first start of all waits for the player's consent
SequenceSSM::States All();                     // the others
}  // namespace PlatformSteps
