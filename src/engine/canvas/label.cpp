/*
 * Does the costly work on text only when needed. `Shaped` serves both drawing and measuring and
 * shapes anew when text or font differ from last time; `Draw` places the glyphs again only after
 * that or when box, alignment or size change.
 */
#include "engine/canvas/label.h"

#include "engine/draw/canvas_renderer.h"

const ShapedText& Label::Shaped() const {
    static Weak<Font> usual;
    Ref<Font> wanted = font;
    if (!wanted) {
        if (!usual) usual = Content::Get<Font>("TextFont");
        wanted = Ref(*usual);
    }
    if (text != shapedText || wanted != shapedFont) {
        shaped = ShapedText(text, *wanted);
        shapedText = text;
        shapedFont = wanted;
        // Sizes and placed glyphs both derive from the shaped text, so they are dropped together
        // with it.
        measured[0] = measured[1] = {};
        stale = true;
    }
    return shaped;
}

void Label::Draw(CanvasRenderer& to, const Box& box) {
    const ShapedText& letters = Shaped();
    Placing wanted{{box.x, box.y, box.width, box.height}, alignment, fontSize, autoSize};
    // `stale` is needed besides the comparison: another text in the same box has an equal
    // `placing`.
    if (stale || placing != wanted) {
        stale = false;
        placing = wanted;
        placed.clear();
        float size = autoSize ? letters.FittingSize(fontSize, {box.width, box.height}) : fontSize;
        letters.Place(size, box, alignment, placed);
    }
    to.AddText(placed, color, fontMaterial.Get());
}

vec2 Label::Measure(float width) const {
    const ShapedText& letters = Shaped();
    // Slot 0 is for one endless line, slot 1 for a limited width, so asking for both in turn
    // doesn't push either out.
    Measured& known = measured[width < INFINITY];
    if (known.fontSize != fontSize || known.width != width) known = {fontSize, width, letters.Measure(fontSize, width)};
    return known.size;
}

void Label::TellNews() {
    // Noted before publishing, so a subscriber that changes the text again makes fresh news.
    toldOnce = true;
    told = text;
    onPreRender.Publish();
}
