/*
 * Shows one local ad as a sheet and ends a task with its outcome. Updates fill the progress bar,
 * and a full bar is what lets a rewarded ad pay. The buttons, the back button and the static calls
 * all close it through Leave.
 */
#include "services/ad_screen.h"

#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/content/content.h"
#include "engine/controls/button.h"

static Weak<AdScreen> screen;

void AdScreen::LeaveAny() {
    if (screen) screen->Leave();
}

void AdScreen::LeaveSeen() {
    if (screen && screen->progress->fillAmount == 1) screen->Leave();
}

Task<AdSignal> AdScreen::Present(std::string format) {
    screen = Instantiate(Content::Get<Template>("AdScreen")->Root())->Get<AdScreen>();
    screen->pays = format == "REWARDED";
    Promise<AdSignal> answered = screen->answered;  // the screen is gone when the answer comes
    co_return co_await answered.Wait();
}

void AdScreen::OnStart() {
    AnsweringSheet::OnStart();
    rewardButton->SetInteractable(false);
    hint->SetActive(pays);
    ShowNextAdvertiser();
    for (const Weak<Button>& button : {rewardButton, skipButton})
        untilDestroyed += button->OnClick().Subscribe([this] { Leave(); });
}

void AdScreen::ShowNextAdvertiser() {
    static size_t next = 0;
    const Advertiser& one = advertisers.at(next++ % advertisers.size());
    title->text = one.title.Localize();
    text->text = one.text.Localize();
    plate->color = one.plate;
    picture->sprite = one.picture;
}

void AdScreen::OnUpdate(float passed) {
    // With 5 seconds to watch, a frame of 0.1 adds 0.02. The cap makes the bar end at exactly 1,
    // the value that leaving compares with.
    progress->fillAmount = std::min(1.0f, progress->fillAmount + passed / seconds);
    // An enabled reward button marks that the end was already handled, so the lines below run
    // once.
    if (progress->fillAmount < 1 || rewardButton->Interactable()) return;
    rewardButton->SetInteractable(true);
    hint->SetActive(false);
}
