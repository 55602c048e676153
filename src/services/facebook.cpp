/*
 * Reports app activations and the finished tutorial to Facebook through ServiceLog. Initialize and
 * each return of the focus run the same path: ask the service unless it has already said yes, then
 * subscribe to the consent, whose callback writes the activation. The state sits in one object
 * that Start replaces.
 */
#include "services/facebook.h"

#include "engine/flow/loop.h"
#include "engine/flow/task.h"

namespace {
struct Facebook {
    Answering service;
    bool initialized = false;
    Subscription focus;
    Subscriptions subscriptions;
};
std::unique_ptr<Facebook> facebook = std::make_unique<Facebook>();

Task<InitializationStatus> InitializeService() {
    if (facebook->initialized) co_return InitializationStatus::AlreadyInitialized;
    facebook->initialized = co_await facebook->service.Answer();
    co_return facebook->initialized ? InitializationStatus::Success : InitializationStatus::Failure;
}

// Nothing is told before the player's consent is known, also not on a return to the window.
void ActivateWithConsent() {
    facebook->subscriptions += QelAnalytics::OnConsent().Subscribe([] { ServiceLog("Facebook", "activate_app"); });
}

Task<> Activate() {
    InitializationStatus status = co_await InitializeService();
    // AlreadyInitialized passes too, so a later return to the window counts as an activation.
    if (status != InitializationStatus::Failure) ActivateWithConsent();
}
}  // namespace

void FacebookManager::Start() { facebook = std::make_unique<Facebook>(); }

Task<> FacebookManager::Initialize() {
    // After a failed first answer, gaining focus asks the service again.
    facebook->focus = Loop::OnFocus().Subscribe([](bool focused) {
        if (focused) Activate().Forget();
    });
    co_await Activate();
}

void FacebookManager::TutorialFinished() {
    ServiceLog call("Facebook", "fb_mobile_tutorial_completion");
    call.Add("value_to_sum", 1.0);
    call.Add("fb_success", 1.0);
}

Answering& FacebookManager::Service() { return facebook->service; }
