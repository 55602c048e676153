#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout.h"
#include "engine/draw/text/font.h"
#include "services/purchasing_events.h"
#include "stage/stage.h"
#include "ui/gradients.h"
#include "ui/layout_elements.h"
#include "ui/rich_text.h"
#include "ui/safe_area.h"

// Small parts of screens, in a window of 540 x 960.
struct PanelsTest : Stage {};

TEST_F(PanelsTest, SafeAreaLeavesOutWhatThePhoneCovers) {
    struct Case {
        float top, bottom;  // pixels of the window that are covered
        float pivot, lower, upper;
    };
    for (Case one : {Case{0, 0, 0.5f, 0, 1920}, Case{40, 0, 0, 0, 1840}, Case{0, 20, 1, 40, 1920},
                     Case{40, 20, 1.0f / 3, 40, 1840}}) {
        SafeAreaUtility::SetSafeArea(Box{0, one.bottom, 540, 960 - one.top - one.bottom});
        Weak<SceneObject> canvas = SceneObject::New("canvas");
        canvas->Add<Rect>();
        canvas->Add<Canvas>();
        RunFrames(1);
        Weak<SceneObject> root = SceneObject::New("root", canvas.Get());
        Weak<Rect> rect = root->Add<Rect>();
        root->Add<SafeAreaRoot>();
        Box box = rect->World();
        EXPECT_NEAR(rect->pivot.y, one.pivot, 1e-4);
        EXPECT_NEAR(box.y * 2, one.lower, 0.1);
        EXPECT_NEAR((box.y + box.height) * 2, one.upper, 0.1);
        Destroy(*canvas);
    }
    SafeAreaUtility::SetSafeArea({});
}

TEST_F(PanelsTest, PriceIsWrittenSoThatTheFontCanDrawItAndNobodyErrs) {
    Ref<Font> font = Content::Get<Font>("TextFont");
    struct Case {
        const char *store, *currency;
        double price;
        const char* shown;
    };
    for (Case one : {Case{"$4.99", "USD", 4.99, "$4.99"}, Case{"$99", "MXN", 5.5, "MXN 5.5"},
                     Case{"4,99 €", "EUR", 4.99, "4,99 €"}, Case{"\xF0\x9F\x92\xB0 5", "EUR", 5, "EUR 5"},
                     Case{"", "EUR", 5, "EUR 5"}})
        EXPECT_EQ(CurrencyHelper::GetLocalizedString(
                      font.Get(), {.price = one.price, .currency = one.currency, .priceString = one.store}),
                  one.shown);
}

TEST_F(PanelsTest, RichTextWrapsEachPieceInItsLook) {
    RichTextEntry bold{.localizableText = LocalizableText("Hi"), .bold = true, .color = Color(1, 0, 0, 1)};
    EXPECT_EQ(bold.Localize(), "<b><color=#FF0000>Hi</b></color>");
    RichTextEntry large{.localizableText = LocalizableText("Hi"), .prefix = "(", .suffix = ")", .size = 40};
    EXPECT_EQ(large.Localize(), "<size=40>(Hi)</size>");
}

TEST_F(PanelsTest, TaggedPiecesGetTheirStyle) {
    EXPECT_EQ(TextFormat::FormatStyle("<a> and <a>, but 1 < 2", "[", "]"), "[a] and [a], but 1 < 2");
    EXPECT_EQ(TextFormat::FormatStyle("plain", "[", "]"), "plain");
}

TEST_F(PanelsTest, TextGrowsToItsWidthBeforeItsLettersShrink) {
    Weak<SceneObject> canvas = SceneObject::New("canvas");
    canvas->Add<Rect>();
    canvas->Add<Canvas>();
    Weak<SceneObject> object = SceneObject::New("text", canvas.Get());
    object->Add<Rect>();
    Weak<LayoutElement> layout = object->Add<LayoutElement>();
    Weak<Label> label = object->Add<Label>();
    label->autoSize = true;
    object->Add<PreferMaxSize>();
    for (const char* text : {"Hi", "A sentence that is a good deal longer than the place it has"}) {
        label->text = text;
        RunFrames(1);
        EXPECT_EQ(layout->preferred.x, std::min(label->PreferredWidth(), 300.0f));
    }
    EXPECT_EQ(layout->preferred.x, 300);
}

TEST_F(PanelsTest, GradientRunsAlongItsAngle) {
    ColorGradient gradient{{{0.25f, Color(0, 0, 0, 1)}, {0.75f, Color(1, 1, 1, 1)}}};
    EXPECT_EQ(gradient.At(0), Color(0, 0, 0, 1));
    EXPECT_EQ(gradient.At(0.5f), Color(0.5f, 0.5f, 0.5f, 1));
    EXPECT_EQ(gradient.At(1), White);
}
