/*
 * Three companions that redraw from a pager's current values whenever its observables report a
 * change. The first keeps a dot for each page and turns a click on a dot into a focus request, the
 * second passes a light along a fixed set of dots, the third steps with arrows. Subscriptions are
 * made in OnEnable and kept in `untilDisabled`, so each new enabling subscribes again.
 */
#include "ui/pager_navigation.h"

#include "ui/pager.h"
#include "ui/radio_buttons.h"

void NavigationPanelScrollingModule::OnAwake() { points = Owner().Below<RadioButton>(true); }

void NavigationPanelScrollingModule::OnEnable() {
    untilDisabled += scroll->Tabs().Count().Subscribe([this] { ShowPoints(); });
    untilDisabled += scroll->CurrentIndex().Subscribe([this] { ShowPoints(); });
}

void NavigationPanelScrollingModule::SetHasTwoItem(bool to) {
    hasTwoItem = to;
    ShowPoints();
}

void NavigationPanelScrollingModule::ShowPoints() {
    int count = scroll->Tabs().Count().Value();
    if (hasTwoItem) count = std::min(count, 2);
    constexpr int most = 12;                    // more would lie below the arrows, and tell nobody anything
    // With 13 pages all dots go dark and inactive, just as with one page or none.
    if (count == 1 || count > most) count = 0;  // or there is nothing to turn
    while (int(points.size()) < count) points.push_back(navigationPoint.Make({.parent = &Owner()}));
    for (int i = 0; i < int(points.size()); i++) {
        points[i]->Owner().SetActive(i < count);
        // The test `i < count` must come first: it keeps the remainder from dividing by a count of
        // 0. With two pages laid out twice, index 3 lights dot 3 % 2 = 1.
        points[i]->SetSelected(i < count && i == scroll->CurrentIndex().Value() % count);
    }
}

void NavigationPanelScrollingModule::OnChildClick(RadioButton& point) {
    if (switchable) scroll->FocusTab(int(std::ranges::find(points, Weak(point)) - points.begin()));
}

void PointNavigationPanelModule::OnEnable() {
    // The closure holds its own dots and position and does not read the index: three dots light as
    // 0, 1, 2, 0, also when the player turns back. Each enabling begins at dot 0.
    auto light = [points = Owner().Below<RadioButton>(true), lit = size_t(0)]() mutable {
        for (size_t i = 0; i < points.size(); i++) points[i]->SetSelected(i == lit);
        lit = (lit + 1) % points.size();
    };
    untilDisabled += scroll->VisualizationIndex().Subscribe(light);
}

void ArrowScrollingModule::OnEnable() {
    untilDisabled += forwardArrow->OnClick().Subscribe([this] { scroll->StepBy(1); });
    untilDisabled += backArrow->OnClick().Subscribe([this] { scroll->StepBy(-1); });
    untilDisabled += scroll->Tabs().Count().Subscribe([this] { ShowArrows(); });
    untilDisabled += scroll->VisualizationIndex().Subscribe([this] { ShowArrows(); });
}

void ArrowScrollingModule::ShowArrows() {
    int last = scroll->Tabs().Count().Value() - 1, seen = scroll->VisualizationIndex().Value();
    // With three pages `last` is 2, so the forward arrow goes at index 2. One page or none hides
    // both arrows, even in a cyclical pager.
    forwardArrow->Owner().SetActive(last > 0 && (isCyclical || seen < last));
    backArrow->Owner().SetActive(last > 0 && (isCyclical || seen > 0));
}
