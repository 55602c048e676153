/*
 * Keeps the managers who were just engaged in a list and welcomes them together once the player
 * can see one of them. The first entry starts a wait, later ones join the list while it lasts, and
 * then a sequence moves the camera, cheers, pauses and tells the game. Cheering empties the list,
 * which lets the next purchase start a new welcome.
 */
#include "economy/managers_congratulations.h"

#include "agents/agent_behaviour.h"
#include "app/app.h"
#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "core/state_machines/waiting_states.h"
#include "economy/manager_activator.h"
#include "ui/audio.h"
#include "ui/effects_manager.h"
#include "ui/player_hands.h"
#include "world/camera_states.h"

void ManagersCongratulations::OnEnable() {
    untilDisabled += App::MessageBroker.Receive<ManagerPurchasedMessage>().Subscribe([this](const auto& engaged) {
        pending.push_back(engaged);
        // Size 1 means no welcome is under way yet. A second manager engaged during the wait
        // starts none, because NewOnes reads the whole list again when it is time to cheer.
        if (pending.size() == 1) Congratulate().Forget();
    });
}

void ManagersCongratulations::OnDisable() {
    wait.Cancel();
    if (celebration) celebration->Cancel();
    pending.clear();
}

std::vector<Weak<SceneObject>> ManagersCongratulations::NewOnes() const {
    std::vector<Weak<SceneObject>> all;
    for (const Weak<GenericManagerActivator>& place : Owner().Below<GenericManagerActivator>(false))
        if (place->Agent() && std::ranges::any_of(pending, [&](const auto& one) { return place->IsFor(one); }))
            all.push_back(place->Agent()->EffectsRoot());
    return all;
}

Task<> ManagersCongratulations::Congratulate() {
    // Part of the condition, so an engaged manager whose agent has not come yet holds the flight
    // back.
    auto canBeSeen = [this] { return PlayerHands::Instance()->AreFree() && !NewOnes().empty(); };
    co_await GameStatusBuilder::Default().NoOutbreak().AddCondition(canBeSeen).BuildAsTask(wait.Token());
    CameraController::Focus flight{.focusSpeed = flightSpeed, .changeZoom = true, .zoom = zoom};
    celebration = SequenceSSM::CreateAndRun(
        {Make<CameraController::FocusCameraOnWorldObjectState>(Owner(), flight), Make<ActionState>([this] { Cheer(); }),
         Make<WaitState>(1.5f),
         Make<ActionState>([] { Game::MessageBroker.Publish(ManagersCongratulationsMessage{}); })},
        this);
}

void ManagersCongratulations::Cheer() {
    // The effects come before the clearing: NewOnes finds the agents through the pending list.
    for (const Weak<SceneObject>& manager : NewOnes()) EffectsManager::Instance()->ShowCuredEffect(*manager);
    Audio::Instance()->PlaySound(SoundType::CardLeveledUp);
    pending.clear();
}
