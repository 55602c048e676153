#pragma once
#include <string>
#include <vector>

#include "engine/content/content.h"
#include "engine/tween/tween.h"
#include "ui/ui_element.h"

class Button;
class Label;
class LayoutElement;
class Rect;
class ScrollView;

// The game's colours by name, for texts and tools.
struct ColorStyle {
    std::string colorName;
    Color color = White;
    FIELDS(colorName, color);
};
class ColorsLibrary : public Asset {
public:
    std::vector<ColorStyle> colors;
    FIELDS(colors);
    Color GetColor(std::string_view name) const;  // white when it is not there
};

// Lets a text grow to a width before its letters shrink.
class PreferMaxSize : public Behaviour {
public:
    Weak<Label> text;
    Weak<LayoutElement> layout;
    float maxWidth = 300;
    FIELDS(text, layout, maxWidth);

private:
    void OnEnable() override;
    void Fit();
};

// A button that takes a list to its end.
class ScrollToBottom : public Behaviour {
public:
    Weak<ScrollView> scroll;
    Weak<Rect> content;
    Weak<Button> button;
    float scrollFocusSpeed = 2000;  // units a second
    float minAutoScrollTime = 0.1f, maxAutoScrollTime = 0.3f;
    FIELDS(scroll, content, button, scrollFocusSpeed, minAutoScrollTime, maxAutoScrollTime);

private:
    void OnStart() override;
    void GoDown();
    Ref<Tween> tween;
};

// Shows a panel for each item of a list. Panels are made when they are first needed, and kept.
template <class Panel, class Item>
void ShowPanels(std::vector<Weak<Panel>>& panels, const std::vector<Item>& items, const TemplateOf<Panel>& from,
                SceneObject& root) {
    while (panels.size() < items.size()) panels.push_back(from.Make({.parent = &root}));
    for (size_t i = 0; i < panels.size(); i++) {
        if (i >= items.size()) panels[i]->Hide(TransitionMode::Force);
        panels[i]->Owner().SetActive(i < items.size());
        if (i < items.size()) panels[i]->Show(items[i]);
    }
}

// An element that does only this.
template <class Panel, class Item>
class PanelsLayoutElement : public ElementOf<std::vector<Item>> {
public:
    TemplateOf<Panel> template_;
    Weak<SceneObject> panelsRoot;
    int indexOffset = 0;  // the place of the first panel among the root's children
    MORE_FIELDS(ElementOf<std::vector<Item>>, template_, panelsRoot, indexOffset);
    const std::vector<Weak<Panel>>& Panels() const { return panels; }

protected:
    void OnShow(const std::vector<Item>& items) override {
        ShowPanels(panels, items, template_, *panelsRoot);
        for (size_t i = 0; i < items.size(); i++) panels[i]->Owner().SetSiblingIndex(int(i) + indexOffset);
    }
    void OnHide(TransitionMode) override {
        for (auto panel = panels.rbegin(); panel != panels.rend(); ++panel) (*panel)->Hide();
    }

private:
    std::vector<Weak<Panel>> panels;
};

// Lays out a number of equal panels in rows.
class GridBuilder : public Behaviour {
public:
    Weak<Rect> contentRoot;
    TemplateOf<UIElement> sourceTemplate;
    int topOffset = 191, bottomOffset = 30, leftOffset = 30;
    int elementWidth = 300, elementHeight = 475;
    int elementHorizontalMargin = 20, elementVerticalMargin = 20, elementsInRow = 3;
    FIELDS(contentRoot, sourceTemplate, topOffset, bottomOffset, leftOffset, elementWidth, elementHeight,
           elementHorizontalMargin, elementVerticalMargin, elementsInRow);

    const std::vector<Weak<UIElement>>& Build(int amount);
    const std::vector<Weak<UIElement>>& CurrentElements() const { return elements; }
    int GetTotalHeight() const;
    void AdjustContentHeight();

private:
    Weak<UIElement> MakePanel(int index);
    std::vector<Weak<UIElement>> elements;
};

// A line so many pixels thick, however large the window.
class OnePixelLine : public Behaviour {
public:
    int pixels = 1;
    FIELDS(pixels);

private:
    void OnStart() override;
};

// A column reaches both sides of a window that would leave it only a little more.
class ColumnWidth : public Behaviour {
public:
    float width = 1080, most = 1500;  // units; in a wider window it is a column again
    FIELDS(width, most);

private:
    void OnEnable() override;
    void Fit(float window);
};
