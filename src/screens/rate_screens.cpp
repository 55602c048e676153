/*
 * Decides when the player is asked for a rating, shows the stars and takes complaints. A taken
 * reward that passes the filter comes out of TriggerObservable, and the two screens hand their
 * answers back through OnRateResolved and OnFeedbackResolved. Each screen lets go of its
 * controller as it answers, so one showing answers at most once.
 */
#include "screens/rate_screens.h"

#include "app/cycle/game_config.h"
#include "app/cycle/game_status_builder.h"
#include "app/game.h"
#include "app/game_messages.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/flow/loop.h"
#include "engine/system/desktop.h"
#include "services/game_event.h"
#include "world/center_type.h"

// ---- when, and what an answer means

void MorlowInAppReviewController::OnCreate() {
    // The other overrides read settings and status, so both are set before the base class starts.
    morlowSettings = Entity()->GetBlueprintComponent<MorlowInAppReviewSettings>();
    if (!morlowSettings) throw Error("'{}' needs MorlowInAppReviewSettings.", Entity()->Blueprint().Config()->Name());
    morlowStatus = Entity()->GetOrAddComponent<MorlowInAppReviewStatus>();
    InAppReviewController::OnCreate();
}

void MorlowInAppReviewController::Disable() {
    InAppReviewController::Disable();
    screen.Cancel();
}

std::string MorlowInAppReviewController::StoreURL() const { return Content::Only<AppConfig>()->storeUrl; }

Observable<> MorlowInAppReviewController::TriggerObservable() const {
    auto isGoodMoment = [this](const RewardTakenMessage& reward) {
        // With a first index of 2, the first hospital lets contract 3 pass, contract 2 only if
        // isContract is set, and contract 1 not at all. Elsewhere, and once alreadyShown is set,
        // the filter holds nothing back.
        if (morlowStatus->alreadyShown || reward.centerType != CenterType::Center1) return true;
        int first = morlowSettings->firstTriggerContractIndex;
        return reward.contractIndex > first || (reward.contractIndex == first && reward.isContract);
    };
    return Game::MessageBroker.Receive<RewardTakenMessage>().Filter(isGoodMoment).Map([](const RewardTakenMessage&) {
        return Unit();
    });
}

void MorlowInAppReviewController::ShowRateScreen() {
    screen.Ask([this] {
        return UiCommand::FromType(UiElementType::Rate, Ref<InAppReviewController>(this))->PerformCondition([] {
            return GameStatusBuilder::Default().NoOutbreak().BuildAsResult();
        });
    });
}

void MorlowInAppReviewController::ShowFeedbackScreen() {
    // One missing address is enough to skip the screen, and the feedback counts as not given.
    if (Discord().empty() || Email().empty()) return OnFeedbackResolved(false);  // nobody would hear it
    screen.Ask([this] {
        return UiCommand::FromType(UiElementType::RateFeedback, Ref(this))->PerformCondition([] {
            return GameStatusBuilder::Default().BuildAsResult();
        });
    });
}

void MorlowInAppReviewController::OnReviewResolved(Utilities::ReviewResolveType type, int rating) {
    screen.Cancel();  // a reward that was taken while the question stood there asks no second time
    // Set for whatever type and rating come in, a refusal included.
    morlowStatus->alreadyShown = true;
    QelAnalytics::Log(GameEvent::Bare("rate_it_event", {{"rating", rating}, {"result", std::string(NameOf(type))}}));
}

// ---- the question

void RateElement::OnStart() {
    untilDestroyed += button->OnClick().Subscribe([this] { ChildClick(*this, Owner()); });
}

void RateScreen::OnShow(const Ref<Utilities::InAppReviewController>& context) {
    rateAppController = context;
    Say(question, 0);
    untilPurge += closeButton->OnClick().Subscribe([this] { OnBackButton(); });
}

void RateScreen::Answer(int rating) {
    // Taken out first: a second tap during the thanks finds no controller and just hides the
    // screen.
    auto controller = std::exchange(rateAppController, nullptr);
    if (controller) controller->OnRateResolved(rating);
    // Closing gives 0, which is reported too but gets no thanks.
    if (!controller || rating <= 0) return Hide();
    Say(thanks, rating);
    untilPurge += After(2, [this] { Hide(); });
}

void RateScreen::Say(const LocalizableText& line, int stars) {
    text->text = line.Localize();
    // An answer of 3 lights the stars rated 1 to 3 and greys one rated 4.
    for (const Weak<RateElement>& star : Owner().Below<RateElement>(false)) star->Light(star->rating <= stars);
}

// ---- what hurts

void RateFeedbackScreen::OnShow(const Ref<MorlowInAppReviewController>& context) {
    rateAppController = context;
    // The screen can be shown again, so the flag of the last time must go.
    feedbackFlag = false;
    untilPurge += discordButton->OnClick().Subscribe([this] {
        // Only an address that really opened counts as feedback.
        if (OpenAddress(rateAppController->Discord())) feedbackFlag = true;
    });
    untilPurge += mailButton->OnClick().Subscribe([this] {
        // A failed copy leaves both the flag and the text of the button as they were.
        if (!CopyToClipboard(rateAppController->Email())) return;
        feedbackFlag = true;
        mailButtonText->text = mailCopiedText.Localize();
    });
    untilPurge += closeButton->OnClick().Subscribe([this] { OnBackButton(); });
}

void RateFeedbackScreen::OnBackButton() {
    // The flag goes out once, however often the screen is closed.
    if (auto controller = std::exchange(rateAppController, nullptr)) controller->OnFeedbackResolved(feedbackFlag);
    Hide();
}
