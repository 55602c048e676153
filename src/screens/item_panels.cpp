/*
 * Shows items by an icon or by an element loaded for them. A loaded element is kept while the same
 * template is asked for, and is destroyed for another one or on hiding.
 */
#include "screens/item_panels.h"

#include "engine/canvas/label.h"
#include "engine/flow/task.h"

Task<> VisualItemPanel::ShowVisual(Address<Template> from, UiContext item) {
    loading.Cancel();
    if (source != from.name) Release();
    source = from.name;
    if (!itemInstance) {
        // The token is taken before the wait: if a newer show or a hide cancels it meanwhile, the
        // late load creates nothing.
        CancelToken token = loading.Token();
        Ref<Loading> load = Content::Load(from);
        co_await load->Wait();
        if (token.IsCancelled()) co_return;
        itemInstance = Instantiate(load->Result<Template>()->Root(), {.parent = &itemRoot->Owner()})->Get<UIElement>();
        SceneObject& object = itemInstance->Owner();
        // Scaled by width alone, on all axes: an element 400 wide in a root of 200 gets 0.5.
        object.SetScale(vec3(itemRoot->Size().x / Rect::Of(object)->Size().x));
    }
    itemInstance->Show(item);
}

void VisualItemPanel::OnHide(TransitionMode) {
    loading.Cancel();
    Release();
}

void VisualItemPanel::Release() {
    if (Weak<UIElement> shown = std::exchange(itemInstance, nullptr)) Destroy(shown->Owner());
}

void ItemPanel::OnShow(const UiContext& item, TransitionMode) {
    Ref<IVisualItem> visual;
    if (item.Get(visual)) ShowVisual(visual->Visuals(), item).Forget();
}

void OpenedItemPanel::OnShow(const UiContext& item, TransitionMode) {
    Ref<IOpenedIconItem> opened;
    if (item.Get(opened)) ShowVisual(opened->OpenedVisuals(), item).Forget();
}

void IconItemPanel::OnShow(const Ref<IIconItem>& item) {
    icon.LoadImmediate(item->Icon());
    if (bubble) bubble->SetCustomContext(item);
}

void ItemDataPanel::OnShow(const Utilities::ItemInstanceData& data) {
    itemPanel->Show(data.item);
    amount->text = data.amount.DisplayedValue();
}
