/*
 * Builds small scenes in code and checks the numbers and strings that single screen parts make of
 * them: places beside a phone's covered edges, prices, tagged text, gradients, bars and named
 * colours. Tests that need a place on screen hang an object under the Rect from Canvas(), fill in
 * its fields and then read the Rect, label or layout; the others call the class directly. The
 * covered area is static state, so the tests that set it put it back at their end. World positions
 * are in pixels and get doubled for comparison, as 960 pixels stand for 1920 units.
 */
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout.h"
#include "engine/draw/text/font.h"
#include "engine/draw/vertex.h"
#include "services/purchasing_events.h"
#include "stage/stage.h"
#include "ui/gradients.h"
#include "ui/layout_elements.h"
#include "ui/progress_bars.h"
#include "ui/rich_text.h"
#include "ui/safe_area.h"

// Small parts of screens, in a window of 540 x 960.
struct PanelsTest : Stage {
    // The new canvas goes through one frame before it is handed back, so what callers hang under
    // it can be measured against it at once.
    Weak<Rect> Canvas() {
        Weak<SceneObject> canvas = SceneObject::New("canvas");
        Weak<Rect> rect = canvas->Add<Rect>();
        canvas->Add<::Canvas>();
        RunFrames(1);
        return rect;
    }
};

TEST_F(PanelsTest, SafeAreaLeavesOutWhatThePhoneCovers) {
    struct Case {
        float top, bottom;  // pixels of the window that are covered
        float pivot, lower, upper;
    };
    // The pivot is the bottom's share of what is covered: 20 of 40 + 20 pixels gives 1/3, the top
    // alone gives 0, the bottom alone 1, and with nothing covered it stays in the middle. The
    // edges are in units, so 40 pixels at the top bring the upper edge from 1920 down to 1840.
    for (Case one : {Case{0, 0, 0.5f, 0, 1920}, Case{40, 0, 0, 0, 1840}, Case{0, 20, 1, 40, 1920},
                     Case{40, 20, 1.0f / 3, 40, 1840}}) {
        SafeAreaUtility::SetSafeArea(Box{0, one.bottom, 540, 960 - one.top - one.bottom});
        Weak<Rect> canvas = Canvas();
        Weak<SceneObject> root = SceneObject::New("root", &canvas->Owner());
        Weak<Rect> rect = root->Add<Rect>();
        root->Add<SafeAreaRoot>();
        // No frame runs between adding the root and this reading, so the root has to fit itself as
        // it is added.
        Box box = rect->World();
        EXPECT_NEAR(rect->pivot.y, one.pivot, 1e-4);
        EXPECT_NEAR(box.y * 2, one.lower, 0.1);
        EXPECT_NEAR((box.y + box.height) * 2, one.upper, 0.1);
        Destroy(canvas->Owner());
    }
    // A failed EXPECT does not end the test, so this is reached even then and the next test does
    // not inherit the covered edges.
    SafeAreaUtility::SetSafeArea({});
}

// 100 units at the top and 40 at the bottom are covered. What has no root's place begins between 860 and 1060 of 1920.
TEST_F(PanelsTest, EachPartGivesWayToThePhoneInItsOwnWay) {
    SafeAreaUtility::SetSafeArea(Box{0, 20, 540, 890});
    struct Case {
        const char* name;
        void (*add)(SceneObject& part);
        float lower, upper;
    };
    // The first moves down by the 100 units of the top, the second up by the 40 of the bottom. The
    // third grows by 100 around its middle, 50 at either end. The fourth gets a new place: 100
    // units high, ending at 1920 - 100 = 1820. The two roots fill the canvas but give way at one
    // end: "root above" to the bottom, "root below" to the top.
    for (Case one :
         {Case{"lower", [](SceneObject& part) { part.Add<SafeAreaFitter>()->frame = part.Get<Rect>(); }, 760, 960},
          Case{"higher", [](SceneObject& part) { part.Add<SafeAreaBottomFitter>()->frame = part.Get<Rect>(); }, 900,
               1100},
          Case{"taller", [](SceneObject& part) { part.Add<SafeAreaExtender>()->frame = part.Get<Rect>(); }, 810, 1110},
          Case{"cut", [](SceneObject& part) { part.Add<DraftTopOffseter>()->t = part.Get<Rect>(); }, 1720, 1820},
          Case{"root above", [](SceneObject& part) { part.Add<SafeAreaTopRoot>(); }, 40, 1920},
          Case{"root below", [](SceneObject& part) { part.Add<SafeAreaBottomRoot>(); }, 0, 1820}}) {
        // The part is put together outside the scene, so its component already knows which Rect to
        // move when it enters.
        Ref<SceneObject> part = SceneObject::Build(one.name);
        part->Add<Rect>()->sizeDelta = {100, 200};
        one.add(*part);
        SceneObject::Enter(part, &Canvas()->Owner());
        RunFrames(1);
        Box box = Rect::Of(*part)->World();
        EXPECT_NEAR(box.y * 2, one.lower, 0.1) << one.name;
        EXPECT_NEAR((box.y + box.height) * 2, one.upper, 0.1) << one.name;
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
    // The store's own text is kept if the font has its letters and the sign fits the currency. A
    // dollar sign for MXN could be misread, so the code and the number are written instead; the
    // number comes from price, hence 5.5 and not the 99 of the text. The four-byte character is
    // one the font lacks, which leads to the same fallback.
    for (Case one : {Case{"$4.99", "USD", 4.99, "$4.99"}, Case{"$99", "MXN", 5.5, "MXN 5.5"},
                     Case{"4,99 €", "EUR", 4.99, "4,99 €"}, Case{"\xF0\x9F\x92\xB0 5", "EUR", 5, "EUR 5"},
                     Case{"", "EUR", 5, "EUR 5"}})
        EXPECT_EQ(CurrencyHelper::GetLocalizedString(
                      font.Get(), {.price = one.price, .currency = one.currency, .priceString = one.store}),
                  one.shown);
}

TEST_F(PanelsTest, RichTextWrapsEachPieceInItsLook) {
    RichTextEntry bold{.localizableText = LocalizableText("Hi"), .bold = true, .color = Color(1, 0, 0, 1)};
    // The colour is written as two hex digits a channel without its alpha. The second entry names
    // no colour and gets no colour tag, and its prefix and suffix stand inside the size tag, so
    // they grow with the text.
    EXPECT_EQ(bold.Localize(), "<b><color=#FF0000>Hi</b></color>");
    RichTextEntry large{.localizableText = LocalizableText("Hi"), .prefix = "(", .suffix = ")", .size = 40};
    EXPECT_EQ(large.Localize(), "<size=40>(Hi)</size>");
    Ref<SceneObject> text = SceneObject::Build("text");
    text->Add<Label>();
    // The entries are set before the text enters the scene, since the label is read right after
    // that without a frame in between.
    text->Add<RichLocalizableText>()->entries = {bold, large};
    SceneObject::Enter(text, nullptr);
    EXPECT_EQ(text->Get<Label>()->text, bold.Localize() + large.Localize());
}

TEST_F(PanelsTest, TaggedPiecesGetTheirStyle) {
    // A bracket counts as a tag only with its closing partner, so the lone "<" before the 2 stays
    // as it is.
    EXPECT_EQ(TextFormat::FormatStyle("<a> and <a>, but 1 < 2", "[", "]"), "[a] and [a], but 1 < 2");
    EXPECT_EQ(TextFormat::FormatStyle("plain", "[", "]"), "plain");
}

TEST_F(PanelsTest, TextGrowsToItsWidthBeforeItsLettersShrink) {
    Weak<SceneObject> object = SceneObject::New("text", &Canvas()->Owner());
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
    // Shows that the long sentence really reached the limit of 300; the comparison in the loop
    // would also hold if both texts were narrower.
    EXPECT_EQ(layout->preferred.x, 300);
}

TEST_F(PanelsTest, GradientRunsAlongItsAngle) {
    ColorGradient gradient{{{0.25f, Color(0, 0, 0, 1)}, {0.75f, Color(1, 1, 1, 1)}}};
    EXPECT_EQ(gradient.At(0), Color(0, 0, 0, 1));
    // Halfway between the keys: (0.5 - 0.25) / (0.75 - 0.25) = 0.5. Before the first key and after
    // the last one the colour of the nearest key holds.
    EXPECT_EQ(gradient.At(0.5f), Color(0.5f, 0.5f, 0.5f, 1));
    EXPECT_EQ(gradient.At(1), White);
    UIGradientComplex upwards;
    upwards.gradient = gradient;
    // Heights 0, 5 and 10 in a box of 10 give 0, 0.5 and 1 along the gradient. The middle corner
    // lies at the far right, which must not matter as long as the angle is left at its default.
    Vertex corners[] = {{{0, 0}, White}, {{10, 5}, White}, {{0, 10}, White}};
    upwards.Modify(corners, Box{0, 0, 10, 10});
    EXPECT_EQ(corners[0].color, Color(0, 0, 0, 1));
    EXPECT_EQ(corners[1].color, Color(0.5f, 0.5f, 0.5f, 1));
    EXPECT_EQ(corners[2].color, White);
}

TEST_F(PanelsTest, LineIsAsThinAsItsPixels) {
    Weak<SceneObject> line = SceneObject::New("line", &Canvas()->Owner());
    line->Add<Rect>();
    line->Add<OnePixelLine>()->pixels = 3;
    RunFrames(1);
    EXPECT_NEAR(Rect::Of(*line)->World().height, 3, 1e-3);
}

TEST_F(PanelsTest, PictureAppearsBitByBit) {
    Weak<SceneObject> object = SceneObject::New("bar");
    Weak<FillImageProgressBar> bar = object->Add<FillImageProgressBar>();
    bar->progressPicture = object->Add<Image>();
    bar->SetValue(0.4f);
    // The fill is read without a frame in between, so SetValue itself has to pass it on.
    EXPECT_EQ(bar->progressPicture->fillAmount, 0.4f);
}

TEST_F(PanelsTest, ColoursHaveNames) {
    ColorsLibrary library;
    library.colors = {{"sky", Color(0, 0, 1, 1)}};
    EXPECT_EQ(library.GetColor("sky"), Color(0, 0, 1, 1));
    // An unknown name gives white rather than an error.
    EXPECT_EQ(library.GetColor("sea"), White);
}
