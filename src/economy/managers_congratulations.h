#pragma once
#include "app/game_messages.h"
#include "core/state_machines/sequence_ssm.h"
#include "engine/flow/cancel.h"
#include "engine/flow/task.h"
#include "engine/scene/scene_object.h"

// Where managers spend their day. Whoever is engaged is welcomed as soon as the player can see it: the view goes there.
class ManagersCongratulations : public Behaviour {
public:
    float flightSpeed = 90, zoom = 30;  // units a second; half the height that is seen
    FIELDS(flightSpeed, zoom);

private:
    void OnEnable() override;
    void OnDisable() override;
    Task<> Congratulate();
    void Cheer();
    std::vector<Weak<SceneObject>> NewOnes() const;  // who have come already

    std::vector<ManagerPurchasedMessage> pending;
    CancelSource wait;
    Ref<SequenceSSM> celebration;
};
