#pragma once
#include "core/library/date_timer.h"
#include "core/library/entity.h"
#include "engine/flow/observable.h"

namespace Utilities {

ENUM(ReviewResolveType, Skipped, GoodRating, BadRating, BadRatingWithFeedback);

class InAppReviewSettings : public Component {
public:
    Date startDate;      // its hour begins each day
    int goodRating = 4;  // the least
    int cooldown = 5;    // days of play from one question to the next
    FIELDS(startDate, goodRating, cooldown);
};

class InAppReviewStatus : public EntityComponent {
public:
    SAVED(alreadyRated, cooldown, lastSeen);
    bool alreadyRated = false;
    int32_t cooldown = 0;
    DateTime lastSeen;  // when a day was last counted
};

// Asks the player at a good moment whether he likes the game, until he has said so.
class InAppReviewController : public EntityController {
public:
    void OnCreate() override;
    virtual void Disable() { sub.End(); }  // the game closes
    bool CanShowScreen() const { return !status->alreadyRated && status->cooldown <= 0; }
    void SetAlreadyRated() { status->alreadyRated = true; }  // before this was counted

    void OnRateResolved(int rating);            // in stars; 0: not now
    void OnFeedbackResolved(bool hasFeedback);  // after a bad rating

protected:
    virtual std::string StoreURL() const = 0;            // for those who like it
    virtual Observable<> TriggerObservable() const = 0;  // the good moments
    virtual void ShowRateScreen() = 0;
    virtual void ShowFeedbackScreen() = 0;
    virtual void OnReviewResolved(ReviewResolveType type, int rating) = 0;

private:
    void UpdateCooldown();
    Ref<InAppReviewSettings> settings;
    Ref<InAppReviewStatus> status;
    Subscription sub;
    int cachedRating = 0;  // the bad one
};

}  // namespace Utilities
