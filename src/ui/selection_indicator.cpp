/*
 * Makes dots as they are needed, hides the surplus and colours them by index.
 */
#include "ui/selection_indicator.h"

#include "engine/canvas/image.h"

void SelectionIndicator::SetTotal(int total) {
    while (int(indicators.size()) < total) indicators.push_back(indicatorTemplate.Make({.parent = &Owner()}));
    for (int i = 0; i < int(indicators.size()); i++) indicators[i]->Owner().SetActive(i < total);
}

void SelectionIndicator::SetSelected(int index) {
    // An index beyond the dots leaves the colours alone; -1 passes and makes all inactive.
    if (index >= int(indicators.size())) return;
    for (int i = 0; i < int(indicators.size()); i++) indicators[i]->color = i == index ? selected : inactive;
}
