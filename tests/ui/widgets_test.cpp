/*
 * Checks small interface parts by what a player would see: progress bars, a countdown, page dots,
 * the writing of stats and a hint that any click closes. Most of them are made under the manager's
 * container, get a value and, where they move or count, are run for some frames or seconds. The
 * countdown takes its time from a registered service, which a test replaces with a clock it moves
 * by hand.
 */
#include "core/library/date_timer.h"
#include "core/library/services_registry.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "engine/flow/loop.h"
#include "modules/ui_helper.h"
#include "ui/element_handlers.h"
#include "ui/progress_bars.h"
#include "ui/selection_indicator.h"
#include "ui/timer_text.h"
#include "ui/ui_test.h"

using testing::ElementsAre;

namespace {

// Stands still until a test changes it; running frames doesn't move it.
struct Clock : Object, Utilities::ITimeService {
    DateTime now = Date(2024, 1, 1);
    DateTime Now() const override { return now; }
};

struct WidgetsTest : UiTest {
    SceneObject& Put(const std::string& part) {
        return *Instantiate(Content::Get<Template>(part)->Root(), {.parent = &*Manager().expandedSafe});
    }
};

struct Half : Object, IProgress {
    // May be changed at any time, to see whether a bar still reads its source.
    float progress = 0.5f;
    float Progress() const override { return progress; }
};

}  // namespace

TEST_F(WidgetsTest, BarIsRoundAndNeverLeavesItsTrough) {
    SceneObject& object = Put("Bar");
    auto& bar = *object.Get<RoundedProgressBar>();
    Rect& fill = *Rect::Of(*object.Find("Fill"));
    Image& image = *fill.Owner().Get<Image>();
    float width = Rect::Of(object)->Size().x;
    // Each pair is the value and the share to be seen: -1 becomes 0, 2 becomes 1 and NAN counts as
    // 0.
    for (auto [value, shown] : {std::pair(0.5f, 0.5f), {0, 0}, {-1, 0}, {2, 1}, {0.01f, 0.01f}, {NAN, 0}}) {
        bar.SetValue(value);
        // What is seen is the width of the fill times its fillAmount. At 0.01 the fill can't be
        // that narrow, since it must stay at least as wide as it is high, so the image cuts off
        // the rest.
        EXPECT_NEAR(fill.Size().x * image.fillAmount, shown * width, 0.01f) << value;
        EXPECT_GE(fill.Size().x, fill.Size().y) << value;  // room for both round ends
    }

    Ref<Half> source = Make<Half>();
    // With true the bar shows what is left: a source at 0.2 gives 1 - 0.2 = 0.8.
    bar.SetProgressSource(source, true);
    source->progress = 0.2f;
    RunFrames(1);
    EXPECT_EQ(bar.Progress(), 0.8f);
    // From here the bar keeps its last value. If it still read the source, now at 0, it would say
    // 1.
    bar.RemoveProgress();
    source->progress = 0;
    RunFrames(1);
    EXPECT_EQ(bar.Progress(), 0.8f);
}

TEST_F(WidgetsTest, GrowthIsShownAMomentLaterAndLossAtOnce) {
    SceneObject& object = Put("GrowingBar");
    auto& bar = *object.Get<AnimationProgressBar>();
    Rect& fill = *Rect::Of(*object.Find("Fill"));
    // The comma lets the time pass first and then reads the right anchor, which is the filled
    // share of the bar.
    auto shown = [&](float seconds) { return RunSeconds(seconds), fill.anchorMax.x; };
    bar.SetValue(0.5f);
    EXPECT_FLOAT_EQ(shown(0), 0.5f);
    // At 0.9 seconds the growth hasn't begun, at 1.1 it is under way and at 1.4 it has arrived. A
    // loss needs no time at all.
    bar.SetValue(0.7f);
    EXPECT_FLOAT_EQ(shown(0.9f), 0.5f);
    // The same value must not start the wait anew, or the bar would still stand at 0.5 after the
    // next 0.2 seconds.
    bar.SetValue(0.7f);  // said again by a source in each frame
    EXPECT_GT(shown(0.2f), 0.5f);
    EXPECT_FLOAT_EQ(shown(0.3f), 0.7f);
    bar.SetValue(0.5f);
    EXPECT_FLOAT_EQ(shown(0), 0.5f);
}

TEST_F(WidgetsTest, CountdownOfManyHoursIsReadSeldom) {
    Ref<Clock> clock = Make<Clock>();
    // The registry is shared beyond this test, so the clock has to be taken out again at the end.
    Utilities::ServicesRegistry::Register<Utilities::ITimeService>(Ref<Utilities::ITimeService>(clock));
    TimerText& text = *SceneObject::New("time", &*Manager().expandedSafe)->Add<TimerText>();
    text.text = text.Owner().Add<Label>();
    // Moves the clock and the frames by the same time, as both would go on in play.
    auto after = [&](int seconds) {
        clock->now += std::chrono::seconds(seconds);
        RunSeconds(seconds);
        return text.text->text;
    };
    Ref<Utilities::DateTimer> minute = Make<Utilities::DateTimer>(clock->now, clock->now + std::chrono::seconds(65));
    text.Show(minute);
    EXPECT_EQ(text.text->text, "1m 05s");
    EXPECT_EQ(after(2), "1m 03s");
    // 65 - 2 - 70 is below zero, and the text stops at 0s.
    EXPECT_EQ(after(70), "0s");

    Ref<Utilities::DateTimer> day = Make<Utilities::DateTimer>(clock->now, clock->now + std::chrono::hours(5));
    text.Show(day);
    // 4h 59m 40s are left, but with hours to go the text is renewed only now and then and still
    // shows its first reading. Eleven seconds later it has caught up.
    EXPECT_EQ(after(20), "5h 00m");
    EXPECT_EQ(after(11), "4h 59m");
    clock->now += std::chrono::hours(4);
    // 4h 59m 29s were left, less the 4 hours and these 31 seconds: 58m 58s.
    EXPECT_EQ(after(31), "58m 58s");
    EXPECT_EQ(after(1), "58m 57s");  // now each second counts
    text.Hide();
    EXPECT_EQ(after(31), "");
    Utilities::ServicesRegistry::Unregister<Utilities::ITimeService>();
}

TEST_F(WidgetsTest, DotsStandForPages) {
    SceneObject& object = Put("PageDots");
    auto& dots = *object.Get<SelectionIndicator>();
    auto lit = [&] {
        std::string row;
        // Dots that are switched off don't count, so the row is as long as the total and not as
        // the list of children.
        for (const Ref<SceneObject>& dot : object.Children())
            if (dot->Active()) row += dot->Get<Image>()->color == dots.selected ? '*' : '.';
        return row;
    };
    dots.SetTotal(5);
    dots.SetSelected(4);
    EXPECT_EQ(lit(), "....*");
    dots.SetTotal(3);
    dots.SetSelected(1);
    EXPECT_EQ(lit(), ".*.");
    // There is no such page among three, so the choice stays on the second dot.
    dots.SetSelected(7);
    EXPECT_EQ(lit(), ".*.");
}

TEST_F(WidgetsTest, StatsReadAlikeEverywhere) {
    using enum Stat;
    using namespace UiHelper;
    struct Case {
        Stat stat;
        float value;
        const char *text, *change;
        bool good;
    };
    // Time and Biomaterials are better when they fall, so -90 seconds is good and even 0 is, while
    // Income has to rise above 0. A change carries its sign, except for zero, and minus is the
    // long sign and not a hyphen.
    for (Case one : {Case{Income, 1.5f, "1.50", "+1.50", true},
                     {Income, 30, "30", "+30", true},
                     {Income, 1234.56f, "1,235", "+1,235", true},
                     {Income, 0, "0", "0", false},
                     {Time, -90, "−1m 30s", "−1m 30s", true},
                     {Time, 0, "0s", "0s", true},
                     {Time, 4.25f, "4.25s", "+4.25s", false},
                     {Comfort, 8, "8", "+8", true},
                     {Comfort, -2, "−2", "−2", false},
                     {Biomaterials, -2, "−2", "−2", true}}) {
        EXPECT_EQ(Format(one.stat, one.value), one.text);
        EXPECT_EQ(DeltaFormat(one.stat, one.value), one.change);
        // Biomaterials at 0 has the good colour and serves as the measure for the others.
        EXPECT_EQ(DeltaColor(one.stat, one.value) == DeltaColor(Biomaterials, 0), one.good) << one.change;
    }
    // The last argument leaves out the sign: -12.6 is rounded to 13.
    EXPECT_EQ(AsMoneyInteger(-12.6f, false, true).text, "13");
    EXPECT_EQ(AsMoneyInteger(1234.4f, true).text, "+1,234");
    EXPECT_EQ(AsMoneyTwoSigns(0, true).text, "0.00");
    for (Stat stat : {Income, Food, SpecialPatient, None}) EXPECT_TRUE(StatIcon(stat)) << int(stat);
    EXPECT_EQ(StatTitle(Comfort), "Comfort");
}

TEST_F(WidgetsTest, AnyClickClosesAHint) {
    struct Hint : UIElement {
        void OnShow(const UiContext&, TransitionMode) override {}
    };
    Weak<SceneObject> object = SceneObject::New("hint");
    object->Add<HideOnAnyClick>();
    Weak<Hint> hint = object->Add<Hint>();
    for (auto& [what, click] :
         std::map<std::string, std::function<void()>>{{"click", [&] { Tap(vec2(5, 5)); }}, {"key", [&] { Back(); }}}) {
        hint->Show();
        // The hint has to outlast some frames without input, so that its closing is due to the
        // click and not to time.
        RunFrames(3);
        EXPECT_TRUE(hint->IsShowing());
        click();
        EXPECT_FALSE(hint->IsShowing()) << what;
    }
}
