/*
 * Writes what is left of a timer into a label, alone or within a sentence, and repeats that until
 * the element is purged.
 */
#include "ui/timer_text.h"

#include "core/library/date_timer.h"
#include "core/localization/common_localization_keys.h"
#include "engine/canvas/label.h"
#include "engine/flow/loop.h"

void TimerText::SetTime(TimeSpan left, bool insertSecondSectionIfZero, bool shortFormat) {
    // A timer that has run out shows zero, not a negative time.
    std::string time =
        CommonLocalizationKeys::TwoSectionsTime(std::max(left, TimeSpan()), insertSecondSectionIfZero, shortFormat);
    text->text = sentence.LocalizationKey().empty() ? time : sentence.Localize({{"[timeLeft]", time}});
}

void TimerText::OnShow(const UiContext& context, TransitionMode) {
    Ref<Utilities::ITimer> timer;
    if (!context.Get(timer)) return text->text.clear();
    SetTime(timer->TimeLeft());
    static constexpr auto longTime = std::chrono::hours(3);
    bool isLong = timer->TimeLeft() > longTime;
    // Holds the timer weakly: once it is gone, the last text stays.
    untilPurge += Every(isLong ? 30 : 1, [this, isLong, running = Weak<Utilities::ITimer>(timer)] {
        if (!running) return;
        // At 3 hours and 10 seconds the next look finds 2:59:40 and shows the timer anew, now
        // every second.
        if (isLong && running->TimeLeft() <= longTime) return Show(Ref<Utilities::ITimer>(running.Get()));
        SetTime(running->TimeLeft());
    });
}

void TimerText::OnHide(TransitionMode) { text->text.clear(); }
