/*
 * Decides when to ask for a rating and where the answer leads. A trigger shows the rating screen
 * only if no rating was given and the cooldown is over; a good rating leads to the platform's
 * review form, a bad one to the feedback screen. The cooldown falls only in OnCreate, by one at
 * most.
 */
#include "services/in_app_review.h"

#include "core/library/services_registry.h"
#include "engine/flow/task.h"
#include "engine/system/desktop.h"
#include "services/platform_requests.h"

namespace Utilities {

static DateTime Now() { return ServicesRegistry::Get<ITimeService>()->Now(); }

static Task<> Review(std::string storePage) {
    bool hasReviewed = co_await ReviewManager::RequestReview();
    if (!hasReviewed && !storePage.empty()) OpenAddress(storePage);
}

void InAppReviewController::OnCreate() {
    settings = Entity()->GetBlueprintComponent<InAppReviewSettings>();
    if (!settings) throw Error("'{}' needs InAppReviewSettings.", Entity()->Blueprint().Config()->Name());
    status = Entity()->GetOrAddComponent<InAppReviewStatus>();
    UpdateCooldown();
    sub = TriggerObservable().Subscribe([this] {
        if (CanShowScreen()) ShowRateScreen();
    });
}

// One day for each on which the game was started, however many lie between.
void InAppReviewController::UpdateCooldown() {
    if (status->cooldown <= 0) return;
    DateTime start = settings->startDate.DateTime(), now = Now();
    // Days run from the hour of startDate: with 06:00, 23:00 and 05:00 the next morning are the
    // same day, and 07:00 is a new one. Moments before startDate count as day 0.
    auto day = [&](DateTime moment) { return std::chrono::floor<std::chrono::days>(std::max(moment, start) - start); };
    if (day(status->lastSeen) < day(now)) status->cooldown--;
    status->lastSeen = now;  // also when the clock was ahead then
}

void InAppReviewController::OnRateResolved(int rating) {
    status->cooldown = settings->cooldown;
    status->lastSeen = Now();  // today is no later day
    // Zero leaves alreadyRated unset, so the question returns after the cooldown.
    if (rating <= 0) return OnReviewResolved(ReviewResolveType::Skipped, rating);
    status->alreadyRated = true;
    if (rating < settings->goodRating) {
        // Kept because OnFeedbackResolved gets no rating but must report one.
        cachedRating = rating;
        return ShowFeedbackScreen();
    }
    OnReviewResolved(ReviewResolveType::GoodRating, rating);
    Review(StoreURL()).Forget();
}

void InAppReviewController::OnFeedbackResolved(bool hasFeedback) {
    OnReviewResolved(hasFeedback ? ReviewResolveType::BadRatingWithFeedback : ReviewResolveType::BadRating,
                     cachedRating);
}

}  // namespace Utilities
