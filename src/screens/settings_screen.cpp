#include "screens/settings_screen.h"

#include "app/localization/localization.h"
#include "engine/controls/toggle.h"
#include "ui/audio.h"
#include "ui/ui_manager.h"

void SettingsScreen::OnStart() {
    musicButton->Set(Audio::Instance()->IsMusicEnabled());
    sfxButton->Set(Audio::Instance()->IsSFXEnabled());
    untilDestroyed += musicButton->OnChange().Subscribe([](bool on) { Audio::Instance()->SetMusicEnabled(on); });
    untilDestroyed += sfxButton->OnChange().Subscribe([](bool on) { Audio::Instance()->SetSFXEnabled(on); });
}

void SettingsScreen::ShowSelf(const UiContext&, TransitionMode) {
    untilPurge += Localization::Current().SavedLanguage().Skip(1).Subscribe(
        [] { UiCommand::FromType(::UiElementType::LanguageWarningPopup)->Force()->EnqueueCommand(); });
}
