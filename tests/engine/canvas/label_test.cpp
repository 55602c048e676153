/*
 * Checks text shaping and automatic layout by their numbers: glyph counts, line heights, widths
 * and edges. Text tests mostly go through Place, which shapes a string with the shared font and
 * returns the placed glyphs. Layout tests build rows and columns under the fixture's canvas, then
 * run a frame or call RebuildLayout before they read sizes. One test needs neither scene nor font
 * and feeds a small coverage bitmap to DistancesToOutline.
 */
#include "engine/canvas/label.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/layout.h"
#include "engine/draw/text/distances.h"
#include "stage/stage.h"

struct LabelTest : Stage {
    LabelTest() {
        canvas = SceneObject::New("Canvas");
        canvas->Add<Rect>();
        canvas->Add<Canvas>();
    }
    Label& NewLabel(const std::string& text, SceneObject* parent = nullptr) {
        SceneObject& object = *SceneObject::New("Label", parent ? parent : canvas.Get());
        object.Add<Rect>();
        Label& label = *object.Add<Label>();
        label.text = text;
        return label;
    }
    using Glyphs = std::vector<ShapedText::PlacedGlyph>;
    // The default width of 10000 keeps short texts on one line. 40 is the size of a glyph to which
    // no size tag applies.
    Glyphs Place(const std::string& text, float width = 10000, TextAlignment alignment = TextAlignment::Left) {
        Glyphs glyphs;
        ShapedText(text, *font).Place(40, {0, 0, width, 400}, alignment, glyphs);
        return glyphs;
    }
    Weak<SceneObject> canvas;
    Ref<Font> font = Content::Get<Font>("TextFont");
};

// A letter that ends within a pixel: the distances go on evenly from there.
TEST(Distances, KnowWhereAnOutlineRunsThroughAPixel) {
    constexpr int side = 12, reach = 10;
    std::vector<uint8_t> cover(side * side);
    // Coverage 64 of 255 is about a quarter, so the right outline runs at x = 4.25, inside pixel
    // 4.
    for (int i = 0; i < side * side; i++) cover[size_t(i)] = i % side < 4 ? 255 : i % side == 4 ? 64 : 0;
    std::vector<uint8_t> distances = DistancesToOutline(ivec2(side), cover.data(), side, reach);
    ASSERT_EQ(distances.size(), size_t((side + 2 * reach) * (side + 2 * reach)));
    // The result has a border of reach around the bitmap, 32 by 32 here. Row 10 + 6 = 16 is taken
    // from behind the left border, so middle[x] belongs to pixel x.
    const uint8_t* middle = &distances[size_t((reach + side / 2) * (side + 2 * reach) + reach)];
    // 128 lies on the outline and a pixel of distance is worth 128 / 10 = 12.8. Pixel 2 has its
    // centre at 2.5, giving 128 + 12.8 * 1.75 = 150.4. Pixels 0 and 1 are left out because the
    // shape's left edge is nearer to them.
    for (int x = 2; x < side; x++) EXPECT_NEAR(middle[x], 128 + 12.8 * (4.25 - (x + 0.5)), 1.5) << x;
    EXPECT_EQ(distances.back(), 0) << "farther away than it reaches";
}

TEST_F(LabelTest, TagsEndInAnyOrderAndStrangersAreDrawn) {
    Glyphs glyphs = Place("<b><color=#FF0000><size=60>H</size></b></color>!");
    ASSERT_EQ(glyphs.size(), 2);
    EXPECT_EQ(glyphs[0].color, Color(1, 0, 0, 1));
    EXPECT_EQ(glyphs[0].size, 60);
    EXPECT_FALSE(glyphs[1].color);
    EXPECT_EQ(glyphs[1].size, 40);

    Glyphs plain = Place("!");
    EXPECT_EQ(glyphs[1].glyph, plain[0].glyph) << "not bold any more";
    struct Case {
        const char* text;
        size_t drawn;
    };
    // A tag that is unknown, unfinished, out of range or closes nothing is drawn letter by letter,
    // so <size=0> gives 8 glyphs. A valid one vanishes even if it is not closed, and an existing
    // sprite counts as one glyph.
    for (auto [text, drawn] :
         {Case{"<i>a", 4}, Case{"a<b", 3}, Case{"<size=0>", 8}, Case{"</b>", 4}, Case{"<sprite=0>", 1},
          Case{"<sprite=999>", 12}, Case{"<color=white>a", 1}, Case{"<b>open", 4}})
        EXPECT_EQ(Place(text).size(), drawn) << text;
}

TEST_F(LabelTest, DrawsCyrillicAndFallsBackToEmoji) {
    EXPECT_TRUE(font->Has(U'Ж'));
    EXPECT_FALSE(font->Has(U'💵'));
    Glyphs glyphs = Place("Жa💵❤️🧑‍🔬");
    ASSERT_EQ(glyphs.size(), 5) << "a family of characters is one picture";
    for (int i = 0; i < 5; i++) EXPECT_EQ(glyphs[i].glyph->colored, i >= 2);
}

TEST_F(LabelTest, BreaksLinesBetweenWordsAndGivesDigitsOneWidth) {
    ShapedText text("one two three", *font);
    float line = text.Measure(40, INFINITY).y;
    EXPECT_NEAR(text.Measure(40, text.Width(40) - 5).y, 2 * line, 0.01);
    EXPECT_NEAR(text.Measure(40, 1).y, 3 * line, 0.01) << "a word is never cut";
    EXPECT_NEAR(ShapedText("a\n\nb", *font).Measure(40, INFINITY).y, 3 * line, 0.01);
    EXPECT_NEAR(ShapedText("111", *font).Width(40), ShapedText("888", *font).Width(40), 0.01);

    Glyphs right = Place("a", 300, TextAlignment::Right);
    EXPECT_GT(right[0].at.x, 270);
}

// A text grows up to a limit and only then gets smaller, as a subscriber does it.
TEST_F(LabelTest, ASubscriberMayChangeSizesBeforeTheFrameIsDrawn) {
    SceneObject& row = *SceneObject::New("Row", canvas.Get());
    row.Add<Rect>()->sizeDelta = vec2(900, 100);
    row.Add<LayoutGroup>();
    Label& label = NewLabel("Wide", &row);
    label.autoSize = true;
    LayoutElement& element = *label.Owner().Add<LayoutElement>();
    // Runs before the frame is drawn, so the new preferred width and the nested rebuild have to
    // settle within that same frame.
    Subscription limit = label.OnPreRender().Subscribe([&] {
        element.preferred.x = std::min(label.PreferredWidth(), 300.f);
        Rect::Of(row)->RebuildLayout();  // some want to know at once
    });
    int resized = 0;
    Subscription resize = Rect::Of(label.Owner())->OnResize().Subscribe([&] { resized++; });

    RunFrames(1);
    float narrow = label.PreferredWidth();
    EXPECT_LT(narrow, 300);
    EXPECT_NEAR(Rect::Of(label.Owner())->Size().x, narrow, 0.01);

    label.text = "A text that is much wider than three hundred";
    RunFrames(1);
    EXPECT_GT(label.PreferredWidth(), 300);
    EXPECT_NEAR(Rect::Of(label.Owner())->Size().x, 300, 0.01);
    // Two texts, two resizes; idle frames must add none, or label and subscriber would keep
    // driving each other.
    EXPECT_EQ(resized, 2);
    RunFrames(3);
    EXPECT_EQ(resized, 2);
}

TEST_F(LabelTest, AnEvenRowIsSharedByThoseWhoAreThere) {
    SceneObject& row = *SceneObject::New("Row", canvas.Get());
    row.Add<Rect>()->sizeDelta = vec2(620, 100);
    LayoutGroup& group = *row.Add<LayoutGroup>();
    group.spacing = 20;
    group.evenly = true;
    std::vector<Rect*> items;
    for (int i = 0; i < 4; i++) items.push_back(SceneObject::New("Item", &row)->Add<Rect>().Get());
    items[1]->Owner().SetActive(false);
    items[3]->Owner().Add<LayoutElement>()->minimum.x = 500;
    RunFrames(1);
    // Three items are active, so two gaps of 20 leave 620 - 40 = 580 to share. The minimum of 500
    // does not count in an even group.
    for (int i : {0, 2, 3}) EXPECT_NEAR(items[i]->Size().x, 580 / 3.f, 0.01);
    EXPECT_NEAR(items[3]->World().x + items[3]->World().width, Rect::Of(row)->World().x + Rect::Of(row)->World().width,
                0.01);
}

TEST_F(LabelTest, RowsAndColumnsFollowTheirChildren) {
    SceneObject& column = *SceneObject::New("Column", canvas.Get());
    Rect& rect = *column.Add<Rect>();
    rect.pivot = vec2(0.5f, 1);
    LayoutGroup& group = *column.Add<LayoutGroup>();
    group.axis = Axis::Y;
    group.before = 10;
    group.after = 20;
    group.spacing = 5;
    group.fitToContent = true;
    std::vector<Rect*> items;
    for (int i = 0; i < 4; i++) items.push_back(SceneObject::New("Item", &column)->Add<Rect>().Get());
    items[1]->Owner().SetActive(false);
    items[2]->Owner().Add<LayoutElement>()->minimum.y = 150;

    rect.RebuildLayout();
    // The hidden item takes neither room nor a gap. An item that asks for nothing is 100 high.
    EXPECT_EQ(rect.Size().y, 10 + 100 + 5 + 150 + 5 + 100 + 20);
    // World boxes are in pixels with y upwards, so the top edge is y + height and the expected
    // units are scaled. Item 2 starts at 10 + 100 + 5 = 115, item 3 at 115 + 150 + 5 = 270.
    auto top = [&](int i) {
        return rect.World().y + rect.World().height - items[i]->World().y - items[i]->World().height;
    };
    float scale = Canvas::PixelsPerUnit();
    EXPECT_NEAR(top(0), 10 * scale, 0.01);
    EXPECT_NEAR(top(2), 115 * scale, 0.01);
    EXPECT_NEAR(top(3), 270 * scale, 0.01);
}
