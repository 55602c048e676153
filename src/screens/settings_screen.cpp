/*
 * Connects the settings controls to audio, payment choice, shop and clipboard. OnStart makes the
 * connections that last as long as the screen, while ShowSelf brings the shop part up to date at
 * each opening and again when the language changes. Restoring purchases runs as a task that ends
 * in a message box. The id panels share one OnShow and differ only in where Id comes from.
 */
#include "screens/settings_screen.h"

#include "app/cycle/game_instance.h"
#include "app/game.h"
#include "core/library/services_registry.h"
#include "core/localization/localization.h"
#include "economy/balancy.h"
#include "economy/payment_choice.h"
#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/controls/toggle.h"
#include "engine/flow/loop.h"
#include "engine/flow/task.h"
#include "engine/system/desktop.h"
#include "ui/audio.h"
#include "ui/message_box.h"
#include "ui/radio_buttons.h"
#include "ui/ui_manager.h"

static const Ref<IPurchasing>& Shop() { return Utilities::ServicesRegistry::Get<IPurchasing>(); }

void SettingsScreen::OnStart() {
    // Both toggles are set before anyone listens, so the starting state is not written back to
    // Audio as if the player had chosen it.
    musicButton->Set(Audio::Instance()->IsMusicEnabled());
    sfxButton->Set(Audio::Instance()->IsSFXEnabled());
    untilDestroyed += musicButton->OnChange().Subscribe([](bool on) { Audio::Instance()->SetMusicEnabled(on); });
    untilDestroyed += sfxButton->OnChange().Subscribe([](bool on) { Audio::Instance()->SetSFXEnabled(on); });
    untilDestroyed +=
        payment->OnRadioButtonSelected().Subscribe([](int chosen) { PaymentChoice::Select(PaymentType(chosen)); });
    untilDestroyed += restorePurchasesButton->OnClick().Subscribe([this] { RestorePurchases().Forget(); });
}

void SettingsScreen::ShowSelf(const UiContext& context, TransitionMode mode) {
    TabbedScreen::ShowSelf(context, mode);
    ShowShop();
    // Skip(1) drops the first value, so that merely opening the screen brings up no warning.
    untilPurge += Localization::Current().SavedLanguage().Skip(1).Subscribe([this] {
        ShowShop();
        UiCommand::FromType(::UiElementType::LanguageWarningPopup)->Force()->EnqueueCommand();
    });
}

void SettingsScreen::ShowShop() {
    // Hiding the panel without a shop also keeps RestorePurchases from being started, which relies
    // on there being one.
    restorePanel->SetActive(bool(Shop()));
    paymentPanel->SetActive(PaymentChoice::HasChoice());
    payment->SetActiveButton(int(PaymentChoice::SelectedPaymentType()));
}

Task<> SettingsScreen::RestorePurchases() {
    // Locked while the shop answers, so a second tap cannot start a second restore.
    restorePurchasesButton->SetInteractable(false);
    RestoreResult result = co_await Ref(Shop())->RestorePurchases();
    restorePurchasesButton->SetInteractable(true);
    // Anything restored counts first, whatever success says; after that, success tells an empty
    // result from a failed one.
    const LocalizableText& what = result.AnyRestored() ? somethingRestored
                                  : result.success     ? nothingRestored
                                                       : restoreFailed;
    UiCommand::FromType(::UiElementType::MessageBox, MessageBoxInfo{titleRestored.Localize(), what.Localize()})
        ->Force()
        ->EnqueueCommand();
}

std::string UserIdPanel::Id() const { return Game::GameInstanceController->GameInstanceId(); }

// Empty until the service is ready, and OnShow hides a panel with an empty id.
std::string BalancyIdPanel::Id() const { return BalancyManager::IsReady() ? BalancyManager::GetUserID() : ""; }

void UserIdPanel::OnShow(const UiContext&, TransitionMode) {
    text->text = Id();
    Owner().SetActive(!text->text.empty());
    act->text = copy.Localize();
    untilPurge += button->OnClick().Subscribe([this] {
        // If copying fails, the caption keeps offering to copy.
        if (!CopyToClipboard(text->text)) return;
        act->text = copied.Localize();
        untilPurge += After(2, [this] { act->text = copy.Localize(); });
    });
}
