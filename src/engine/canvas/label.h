#pragma once
#include "engine/canvas/graphic.h"
#include "engine/draw/text/shaped_text.h"
#include "engine/flow/observable.h"

// A text in the rectangle of its object. See ShapedText for the tags it may have. It is shaped when it changes, not
// when it is drawn.
class Label : public Graphic {
public:
    std::string text;
    TextAlignment alignment{};
    Ref<Font> font;                  // none: "TextFont", the one for sentences
    Ref<FontMaterial> fontMaterial;  // none: plain
    float fontSize = 36;
    bool autoSize = false;  // `fontSize` is then the largest allowed
    MORE_FIELDS(Graphic, text, alignment, font, fontMaterial, fontSize, autoSize);

    float PreferredWidth() const { return Measure(INFINITY).x; }  // in one line, at `fontSize`
    float PreferredHeight(float width) const { return Measure(width).y; }
    Observable<>& OnPreRender() { return onPreRender; }  // has changed, is not yet laid out
    void Draw(CanvasRenderer& to, const Box& box) override;

    // The game's way to turn the "{quit.title}" of a template into the player's language, when the label wakes.
    static inline std::function<std::string(const std::string&)> Localize;

protected:
    void OnAwake() override {
        if (Localize && text.find('{') != text.npos) text = Localize(text);
    }

private:
    friend class Layout;
    const ShapedText& Shaped() const;
    vec2 Measure(float width) const;
    bool HasNews() const { return !toldOnce || told != text; }
    void TellNews();

    Subject<> onPreRender;
    std::string told;
    bool toldOnce = false;

    mutable std::string shapedText;
    mutable Ref<Font> shapedFont;
    mutable ShapedText shaped;
    struct Measured {
        float fontSize = 0, width = 0;
        vec2 size{0};
    };
    mutable Measured measured[2];  // as one line, and in the width it has
    mutable bool stale = true;     // what is placed below

    std::vector<ShapedText::PlacedGlyph> placed;
    struct Placing {
        vec4 box;
        TextAlignment alignment;
        float fontSize;
        bool autoSize;
        bool operator==(const Placing&) const = default;
    } placing{};
};
