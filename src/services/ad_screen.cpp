#include "services/ad_screen.h"

#include "engine/canvas/image.h"
#include "engine/content/content.h"
#include "engine/controls/button.h"

Task<AdSignal> AdScreen::Present(std::string format) {
    Weak<AdScreen> screen = Instantiate(Content::Get<Template>("AdScreen")->Root())->Get<AdScreen>();
    screen->pays = format == "REWARDED";
    Promise<AdSignal> answered = screen->answered;  // the screen is gone when the answer comes
    co_return co_await answered.Wait();
}

void AdScreen::OnStart() {
    AnsweringSheet::OnStart();
    rewardButton->SetInteractable(false);
    untilDestroyed += rewardButton->OnClick().Subscribe([this] { Close(pays ? AdSignal::Reward : AdSignal::Hidden); });
    untilDestroyed += skipButton->OnClick().Subscribe([this] { Close(AdSignal::Hidden); });
}

void AdScreen::OnUpdate(float passed) {
    progress->fillAmount = std::min(1.0f, progress->fillAmount + passed / seconds);
    if (progress->fillAmount == 1 && !rewardButton->Interactable()) rewardButton->SetInteractable(true);
}
