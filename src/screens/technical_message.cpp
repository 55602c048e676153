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
    bool noInternet = context.mode == TechScreenMode::NoInternet, failure = context.mode == TechScreenMode::Failure;
    noInternetTitleText->SetActive(noInternet);
    noInternetDescText->SetActive(noInternet);
    failureTitleText->SetActive(failure);
    failureDescText->SetActive(failure);
    incompatibleSaveTitleText->SetActive(!noInternet && !failure);
    incompatibleSaveDescText->SetActive(!noInternet && !failure);
    retryText->text = Localization::Localize(noInternet || failure ? "{common.retry}" : "{tech.update}");
    untilPurge += retryButton->OnClick().Take(1).Subscribe([this, retry = context.onRetry] {
        Hide();
        if (retry) retry();
    });
    InputController::Instance()->AddAllowed(retryButton->Owner());  // also while everything else is locked
}

void TechMessageScreen::OnHide(TransitionMode) { InputController::Instance()->RemoveAllowed(retryButton->Owner()); }
