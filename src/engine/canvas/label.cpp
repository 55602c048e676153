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
        measured[0] = measured[1] = {};
        stale = true;
    }
    return shaped;
}

void Label::Draw(CanvasRenderer& to, const Box& box) {
    const ShapedText& letters = Shaped();
    auto same = [](const Box& a, const Box& b) { return a.x == b.x && a.y == b.y && a.width == b.width && a.height == b.height; };
    if (stale || !same(placing.box, box) || placing.alignment != alignment || placing.fontSize != fontSize || placing.autoSize != autoSize) {
        stale = false;
        placing = {box, alignment, fontSize, autoSize};
        placed.clear();
        float size = autoSize ? letters.FittingSize(fontSize, {box.width, box.height}) : fontSize;
        letters.Place(size, box, alignment, placed);
    }
    to.AddText(placed, color, fontMaterial.Get());
}

vec2 Label::Measure(float width) const {
    const ShapedText& letters = Shaped();
    Measured& known = measured[width < INFINITY];
    if (known.fontSize != fontSize || known.width != width) known = {fontSize, width, letters.Measure(fontSize, width)};
    return known.size;
}

void Label::TellNews() {
    toldOnce = true;
    told = text;
    onPreRender.Publish();
}
