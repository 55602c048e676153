/*
 * Declares the rating question: its settings, its saved mark, the controller and the two screens.
 * The controller passes itself to a screen as context, and the screen holds it only until it
 * answers or hides. RateScreen needs just the base controller, while RateFeedbackScreen takes the
 * derived one to reach Discord and Email.
 */
#pragma once
#include "core/localization/localizable_text.h"
#include "engine/canvas/graphic.h"
#include "services/in_app_review.h"
#include "ui/child_click.h"
#include "ui/screen_request.h"

class Button;
class Label;

// Must be in the blueprint of the entity: the controller's OnCreate throws without it.
class MorlowInAppReviewSettings : public Utilities::Component {
public:
    std::string discordURL, email;      // where complaints go
    int firstTriggerContractIndex = 2;  // of the first hospital, from 0: nobody is asked before it is done
    FIELDS(discordURL, email, firstTriggerContractIndex);
};

// Added by OnCreate where the entity has none, which then starts as not yet asked.
class MorlowInAppReviewStatus : public Utilities::EntityComponent {
public:
    SAVED(alreadyShown);
    bool alreadyShown = false;  // and answered
};

// Asks when a reward of a contract was taken, and tells analytics the answer.
class MorlowInAppReviewController : public Utilities::InAppReviewController {
public:
    void OnCreate() override;
    void Disable() override;
    // This and Email refer into the settings, so they may be called only after OnCreate.
    const std::string& Discord() const { return morlowSettings->discordURL; }
    const std::string& Email() const { return morlowSettings->email; }

private:
    std::string StoreURL() const override;
    Observable<> TriggerObservable() const override;
    void ShowRateScreen() override;
    void ShowFeedbackScreen() override;
    void OnReviewResolved(Utilities::ReviewResolveType type, int rating) override;

    Ref<MorlowInAppReviewSettings> morlowSettings;
    Ref<MorlowInAppReviewStatus> morlowStatus;
    ScreenRequest screen;  // the question, then what hurts
};

// One of the stars, grey until it is given.
class RateElement : public Behaviour {
public:
    // A star lights when this is not above the answer. It has to be 1 or more, since an answer of
    // 0 means closing.
    int rating = 0;
    Weak<::Button> button;
    Weak<UiEffect> filter;
    FIELDS(rating, button, filter);
    void Light(bool on) { filter->mode = on ? EffectMode::None : EffectMode::Grayscale; }

private:
    // Passes the click up as a child click, from which RateScreen reads the rating.
    void OnStart() override;
};

// A star and the back button both end in Answer, so there is one place that reports to the
// controller.
class RateScreen : public ElementOf<Ref<Utilities::InAppReviewController>>,
                   public IBackButtonHandler,
                   public IChildClickHandler<RateElement> {
public:
    Weak<::Button> closeButton;
    Weak<Label> text;
    LocalizableText question, thanks;
    MORE_FIELDS(UIElement, closeButton, text, question, thanks);
    ::UiElementType UiElementType() const override { return ::UiElementType::Rate; }
    void OnBackButton() override { Answer(0); }
    void OnChildClick(RateElement& star) override { Answer(star.rating); }

private:
    void OnShow(const Ref<Utilities::InAppReviewController>& context) override;
    // A screen that is hidden from outside reports nothing.
    void OnHide(TransitionMode) override { rateAppController = nullptr; }
    void Answer(int rating);
    void Say(const LocalizableText& line, int stars);
    // Null once the answer is given, even while the thanks are still shown.
    Ref<Utilities::InAppReviewController> rateAppController;
};

// Asks who gave few stars what was wrong.
class RateFeedbackScreen : public ElementOf<Ref<MorlowInAppReviewController>>, public IBackButtonHandler {
public:
    Weak<::Button> discordButton, mailButton, closeButton;
    Weak<Label> mailButtonText;
    LocalizableText mailCopiedText;
    MORE_FIELDS(UIElement, discordButton, mailButton, closeButton, mailButtonText, mailCopiedText);
    ::UiElementType UiElementType() const override { return ::UiElementType::RateFeedback; }
    void OnBackButton() override;

private:
    void OnShow(const Ref<MorlowInAppReviewController>& context) override;
    void OnHide(TransitionMode) override { rateAppController = nullptr; }
    Ref<MorlowInAppReviewController> rateAppController;
    // True once the Discord address has opened or the mail address was copied; reported when the
    // screen closes.
    bool feedbackFlag = false;
};
