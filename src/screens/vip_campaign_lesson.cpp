/*
 * Starts the lesson about the guest of honour and picks its steps by what set it off. The trigger
 * fires on a tap on the key, on a room panel closing while money is short, or at once from the
 * third session on. It records the key on the activator, or erases it, and then drops its
 * subscriptions. The decision reads that record and replaces itself with the matching steps,
 * followed by the common ones.
 */
#include "screens/vip_campaign_lesson.h"

#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "core/ecs/entity_references.h"
#include "economy/money.h"
#include "economy/vip_campaign.h"
#include "engine/flow/loop.h"
#include "screens/game_view.h"
#include "screens/vip_campaign_screen.h"
#include "ui/screen_buttons.h"
#include "world/center_controller.h"

void VipCampaignTrigger::Enable(Entity& to) {
    activator = to;
    if (Game::GameInstanceController->SessionsCount() >= 3) return Triggered(false);
    // The key can be reached only through an active game view, so each frame looks for one until
    // it appears.
    gameView = EveryFrames(1, [this] { WatchKey(); });
    auto isLeftPoor = [this](const Ref<UIElement>& element) {
        ::UiElementType type = element->UiElementType();
        bool isRoom =
            type == UiElementType::ModuleBuiltGeneric || type == UiElementType::ModuleBuiltWithAdditionalPanel;
        return isRoom && Game::MoneyController && Game::MoneyController->MoneyLeftInt() < moneyThreshold;
    };
    waiting += UiManager::Instance()->OnAfterHide().Filter(isLeftPoor).Take(1).Subscribe([this] { Triggered(false); });
}

void VipCampaignTrigger::WatchKey() {
    auto view = UiManager::Instance()->GetActiveUiElement<GameViewScreen>();
    if (!view) return;
    // Ends the polling before subscribing to the key; otherwise every further frame would add
    // another subscription.
    gameView.End();
    Weak<VipCampaignInvokerPanel> panel = view->Owner().Below<VipCampaignInvokerPanel>(true).front();
    key = panel->Owner().Get<ShowElementsButton>();
    key->SetTutorialMode(true);
    waiting += key->button->OnClick().Subscribe([this] { Triggered(true); });
}

void VipCampaignTrigger::Triggered(bool byKey) {
    if (byKey) AddObjectRef(*activator, *key, RefContext::Context);
    else activator->GetOrAddComponent<ObjectReferences>()->refs.erase(RefContext::Context);
    // Comes after the key has been stored, because Purge sets it to null, and before the lesson
    // starts, so that no second cause can fire.
    Purge();
    InvokeOnTrigger();
}

void VipCampaignTrigger::Purge() {
    waiting.Clear();
    gameView.End();
    if (key) key->SetTutorialMode(false);
    key = nullptr;
}

void VipCampaignDecision::Enter(SequenceSSM& machine) {
    // With no campaign available the step completes at once and neither branch runs.
    if (!Game::CurrentCenter->VipCampaignController()->IsAvailable().Value()) return machine.StateCompleted(*this);
    bool isByKey = bool(GetObjectRef<ShowElementsButton>(machine.Entity(), RefContext::Context));
    SequenceSSM::States steps = FreshSteps(isByKey ? buttonCase : notEnoughMoneyCase);
    std::ranges::move(FreshSteps(commonContinueSteps), std::back_inserter(steps));
    machine.ReplaceState(std::move(steps));
}

void RefreshVipCampaignClaim::Enter(SequenceSSM& machine) {
    auto screen = UiManager::Instance()->GetActiveUiElement<VipCampaignScreen>();
    if (!screen) return machine.StateFailed(*this);
    screen->Offer();
    machine.StateCompleted(*this);
}
