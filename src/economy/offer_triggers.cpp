/*
 * Turns events of the session, the interface, rewards and scenarios into bare signals that an
 * offer may come now. Each trigger supplies its own stream, and conditions are laid over it as a
 * filter; a complex trigger merges the finished streams of others and filters the result once
 * more.
 */
#include "economy/offer_triggers.h"

#include "app/app.h"
#include "app/cycle/game_instance.h"
#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "progression/scenario.h"
#include "ui/ui_manager.h"

// Asked at the moment of the signal, never before.
static Observable<> IfAnyIsTrue(const Observable<>& signal, std::vector<Ref<OfferTriggerCondition>> conditions) {
    // Without this an empty list would silence the signal, as any_of is false for no elements. One
    // true condition is enough; a GroupCondition in the list asks for several at once.
    if (conditions.empty()) return signal;
    return signal.Filter([conditions](Unit) {
        return std::ranges::any_of(conditions, [](const auto& condition) { return condition->IsTrue(); });
    });
}

static constexpr auto now = [](const auto&) { return Unit(); };

Observable<> OfferTrigger::Trigger() const {
    return useConditions ? IfAnyIsTrue(TriggerImplementation(), conditions) : TriggerImplementation();
}

// Inner triggers apply their own conditions first. Those of the complex one are used whether or
// not useConditions is set.
Observable<> ComplexTrigger::Trigger() const {
    std::vector<Observable<>> all;
    for (const Ref<OfferTrigger>& trigger : triggers) all.push_back(trigger->Trigger());
    return IfAnyIsTrue(Merge(std::move(all)), conditions);
}

Observable<> InGameOfferTrigger::TriggerImplementation() const {
    return Game::GameInstanceController->SessionState()
        .Filter([](SessionState state) { return state == SessionState::InGame; })
        .Map(now);
}

Observable<> OnUiElementTrigger::TriggerImplementation() const {
    auto isSeen = [type = uiElementType](Unit) {
        return UiManager::Instance()->IsShowing(type) && GameStatusBuilder::Default().BuildAsResult();
    };
    // Looked at after every update of the interface, so Take(1) is what keeps an element that
    // stays open from signalling again and again to the same subscriber.
    return UiManager::Instance()->OnAfterUpdate().Filter(isSeen).Take(1);
}

Observable<> RewardTakenTrigger::TriggerImplementation() const {
    return App::MessageBroker.Receive<RewardTakenMessage>()
        .Filter([only = isContract, contract = contractIndex](const RewardTakenMessage& message) {
            // Without isContract each reward taken passes; with it and contractIndex 2, only a
            // message for contract 2 does.
            return !only || message.contractIndex == contract;
        })
        .Map(now);
}

Observable<> ScenarioCompleteTrigger::TriggerImplementation() const {
    // Fires once per subscription, so repeating the scenario gives that subscriber no second
    // signal.
    return Game::MessageBroker.Receive<ScenarioCompletedMessage>()
        .Filter([lesson = scenario](const ScenarioCompletedMessage& message) { return message.info.type == lesson; })
        .Take(1)
        .Map(now);
}
