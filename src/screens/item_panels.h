#pragma once
#include "economy/reward_items.h"
#include "ui/bubbles.h"
#include "ui/layout_elements.h"
#include "ui/sprite_loader.h"

class Label;

// Rewards as screens show them. An item brings an icon, or a whole element made for it.

class VisualItemPanel : public UIElement {
public:
    Weak<Rect> itemRoot;  // the element becomes as wide
    MORE_FIELDS(UIElement, itemRoot);

protected:
    void OnHide(TransitionMode) override;
    Task<> ShowVisual(Address<Template> from, UiContext item);

private:
    void Release();
    std::string source;
    Weak<UIElement> itemInstance;
    CancelSource loading;
};
class ItemPanel : public VisualItemPanel {
    void OnShow(const UiContext& item, TransitionMode) override;
};
class OpenedItemPanel : public VisualItemPanel {  // a container that was opened
    void OnShow(const UiContext& item, TransitionMode) override;
};

class IconItemPanel : public ElementOf<Ref<IIconItem>> {
public:
    SpriteLoader icon;
    Weak<BubbleInvoker> bubble;  // may be none: tells more about the item
    MORE_FIELDS(UIElement, icon, bubble);

private:
    void OnShow(const Ref<IIconItem>& item) override;
    void OnHide(TransitionMode) override { icon.Purge(); }
};
class OpenedIconItemPanel : public ElementOf<Ref<IOpenedIconItem>> {
public:
    SpriteLoader icon;
    MORE_FIELDS(UIElement, icon);

private:
    void OnShow(const Ref<IOpenedIconItem>& item) override { icon.LoadImmediate(item->OpenedIcon()); }
    void OnHide(TransitionMode) override { icon.Purge(); }
};

// An item and how many of it.
class ItemDataPanel : public ElementOf<Utilities::ItemInstanceData> {
public:
    Weak<UIElement> itemPanel;
    Weak<Label> amount;
    MORE_FIELDS(UIElement, itemPanel, amount);

private:
    void OnShow(const Utilities::ItemInstanceData& data) override;
    void OnHide(TransitionMode) override { itemPanel->Hide(); }
};
class ItemPanelLayout : public PanelsLayoutElement<ItemDataPanel, Utilities::ItemInstanceData> {};

// Everything in a container, also in the bubble of one.
class ContainerItemPanel : public ElementOf<Ref<IContainerItem>> {
public:
    Weak<ItemPanelLayout> layout;
    MORE_FIELDS(UIElement, layout);

private:
    void OnShow(const Ref<IContainerItem>& container) override { layout->Show(container->Rewards()); }
    void OnHide(TransitionMode) override { layout->Hide(); }
};
