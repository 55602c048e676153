/*
 * Puts a manager into the scene once he is engaged. OnEnable listens to his status, fires one of
 * the two wired events for each value, and at the first yes starts Appear, which loads his look,
 * creates the agent and sets him to hang around. OnDisable ends the listening and cancels that
 * task.
 */
#include "economy/manager_activator.h"

#include "agents/agent_behaviour.h"
#include "agents/hang_around.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "engine/flow/task.h"

void GenericManagerActivator::OnEnable() {
    if (!Game::IdleManagersController) return;  // a land without a game
    const Reactive<bool>& isEngaged = isIdleManager ? Game::IdleManagersController->IdleManagerStatus(idleManagerType)
                                                    : Game::MasterOfCoins->FinancialManagerStatus(financialManagerType);
    status = isEngaged.Subscribe([this](bool engaged) {
        (engaged ? onPurchased : onNotPurchased)();
        // The exchange lets only the first yes through. The flag is never reset, so a status that
        // goes off and on again doesn't bring a second agent.
        if (engaged && !std::exchange(isComing, true)) Appear().Forget();
    });
}

void GenericManagerActivator::OnDisable() {
    status.End();
    // There is no task until Appear has run to its end.
    if (task) task->Cancel();
}

bool GenericManagerActivator::IsFor(const ManagerPurchasedMessage& engaged) const {
    // The kind is compared first, because only the type field of that kind means anything.
    if (engaged.isIdle != isIdleManager) return false;
    return isIdleManager ? engaged.idleManagerType == idleManagerType
                         : engaged.financialManagerType == financialManagerType;
}

Task<> GenericManagerActivator::Appear() {
    // He may be engaged before the center exists, so his arrival waits for it.
    co_await When([] { return bool(Game::CurrentCenter); });
    Ref<Loading> look = Content::Load(managerAsset);
    co_await look->Wait();
    hangAroundBehaviour->Prepare();
    agent = AgentBehaviour::Appear(*look->Result<Template>(), Owner());
    task = Make<HangAroundTask>(*hangAroundBehaviour, 9999, 1000);
    task->Start(*agent);
}
