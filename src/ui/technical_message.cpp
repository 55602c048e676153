/*
 * Queues a message that needs an answer, and fills its screen when its turn comes. `Ask` packs the
 * mode and both actions into a context for the command; `OnShow` shows the texts of that mode and
 * hands each button to `OfferAnswer`, which closes the screen and then runs the action.
 */
#include "ui/technical_message.h"

#include "core/localization/localization.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "ui/input_controller.h"
#include "ui/tap_guard.h"
#include "ui/ui_manager.h"

namespace {

// What differs from mode to mode, where the texts are not laid out one by one.
struct Words {
    // Views of literals, which outlive every use. What a mode leaves out is empty.
    std::string_view description, retry, other;
};
Words WordsFor(TechScreenMode mode) {
    switch (mode) {
        case TechScreenMode::NotSaved: return {"{tech.not_saved.description}", "{common.continue}"};
        case TechScreenMode::OlderCopy: return {"{tech.older_copy.description}", "{tech.older_copy}", "{common.retry}"};
        case TechScreenMode::NewGame: return {"{tech.new_game.description}", "{tech.new_game}", "{common.retry}"};
        // No description: this mode and the next have a text object of their own, and the label
        // for failures is hidden.
        case TechScreenMode::IncompatibleSave: return {"", "{tech.update}", "{common.continue}"};
        case TechScreenMode::ObsoleteVersion: return {"", "{common.close}"};  // nobody knows where the new one is
        default: return {"{tech.failure.description}", "{common.retry}"};
    }
}

}  // namespace

void TechMessageScreen::Ask(TechScreenMode mode, std::function<void()> onRetry, std::function<void()> onOther,
                            std::string detail) {
    TechMessageContext message{mode, std::move(onRetry), std::move(onOther), std::move(detail)};
    UiCommand::FromType(::UiElementType::TechMessageScreen, message)->Persistent()->EnqueueCommand();
}

void TechMessageScreen::OnShow(const TechMessageContext& context) {
    bool noInternet = context.mode == TechScreenMode::NoInternet;
    bool incompatible =
        context.mode == TechScreenMode::IncompatibleSave || context.mode == TechScreenMode::ObsoleteVersion;
    noInternetTitleText->SetActive(noInternet);
    noInternetDescText->SetActive(noInternet);
    incompatibleSaveTitleText->SetActive(incompatible);
    incompatibleSaveDescText->SetActive(incompatible);
    // The two flags cannot both be true, so exactly one pair of title and description is seen.
    failureTitleText->SetActive(!noInternet && !incompatible);
    failureDescText->SetActive(!noInternet && !incompatible);

    Words words = WordsFor(context.mode);
    failureDescText->Get<Label>()->text = Localization::Localize(words.description, {{"[detail]", context.detail}});
    retryText->text = Localization::Localize(words.retry);
    otherText->text = Localization::Localize(words.other);
    // The action decides, not the text: a mode with words for a second button still hides it when
    // no action was given.
    otherButton->Owner().SetActive(bool(context.onOther));
    // Before the buttons are bound, so that a tap meant for what stood here before answers
    // nothing.
    guard->Begin();
    OfferAnswer(*this, untilPurge, *retryButton, context.onRetry);
    OfferAnswer(*this, untilPurge, *otherButton, context.onOther);
}

void OfferAnswer(UIElement& screen, Subscriptions& untilPurge, ::Button& button, std::function<void()> action) {
    // Takes one click, so a second tap while the screen goes does not act twice. The action is
    // held by copy and may be empty; then the button only closes.
    untilPurge += button.OnClick().Take(1).Subscribe([&screen, action] {
        screen.Hide();
        if (action) action();
    });
    untilPurge += InputController::Instance()->Allow(button.Owner());
}
