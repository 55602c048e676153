#pragma once
#include <string>

#include "ui/ui_element.h"

class Label;

// Costs real money. Beside a `Button`, shown with the id of a product; off while the shop does not sell it.
class PurchaseButton : public ElementOf<std::string> {
public:
    Weak<Label> price;
    MORE_FIELDS(UIElement, price);
    bool IsBlocked() const { return isBlocked; }
    void SetBlocked(bool on);

private:
    void OnShow(const std::string& productId) override;
    void ShowState();
    bool isSold = false, isBlocked = false;
};
