/*
 * Fills a message with the title, description and button words that fit its mode, and runs the
 * caller's callback when the button is pressed. `Ask` queues it as a persistent command. While it
 * is shown, its button is on the allowed list of the input controller, and hiding takes it off
 * again.
 */
#include "screens/technical_message.h"

#include "app/localization/localization.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "ui/ui_manager.h"
#include "world/input_controller.h"

void TechMessageScreen::Ask(TechScreenMode mode, std::function<void()> onRetry) {
    TechMessageContext message{mode, std::move(onRetry)};
    UiCommand::FromType(::UiElementType::TechMessageScreen, message)->Persistent()->EnqueueCommand();
}

void TechMessageScreen::OnShow(const TechMessageContext& context) {
    // `NotSaved` borrows the objects of a failure but has its own description and button.
    // `IncompatibleSave` and `ObsoleteVersion` are what remains, and look alike.
    bool noInternet = context.mode == TechScreenMode::NoInternet, notSaved = context.mode == TechScreenMode::NotSaved;
    bool failure = context.mode == TechScreenMode::Failure || notSaved;
    noInternetTitleText->SetActive(noInternet);
    noInternetDescText->SetActive(noInternet);
    failureTitleText->SetActive(failure);
    failureDescText->SetActive(failure);
    failureDescText->Get<Label>()->text =
        Localization::Localize(notSaved ? "{tech.not_saved.description}" : "{tech.failure.description}");
    incompatibleSaveTitleText->SetActive(!noInternet && !failure);
    incompatibleSaveDescText->SetActive(!noInternet && !failure);
    retryText->text = Localization::Localize(notSaved                ? "{common.continue}"
                                             : noInternet || failure ? "{common.retry}"
                                                                     : "{tech.update}");
    // Only the first press counts. The callback is the lambda's own copy and runs after `Hide`, so
    // it may ask for another message.
    untilPurge += retryButton->OnClick().Take(1).Subscribe([this, retry = context.onRetry] {
        Hide();
        if (retry) retry();
    });
    InputController::Instance()->AddAllowed(retryButton->Owner());  // also while everything else is locked
}

void TechMessageScreen::OnHide(TransitionMode) { InputController::Instance()->RemoveAllowed(retryButton->Owner()); }
