#pragma once
#include "ui/child_click.h"
#include "ui/ui_element.h"

class ChildButton;
class Label;

// Who wants to spend gems, and hears once whether he may.
struct IGemsConfirmationHandler {
    virtual std::string GemsQuestion() const = 0;
    virtual int GemsPrice() const = 0;
    virtual void OnDecision(bool confirmed) = 0;
};

// Asks before gems are spent. Closed in whatever other way, the answer is no.
class GemsSpendConfirmationScreen : public ElementOf<Ref<IGemsConfirmationHandler>>,
                                    public IChildClickHandler<ChildButton> {
public:
    Weak<Label> question, price, balance;
    MORE_FIELDS(UIElement, question, price, balance);
    ::UiElementType UiElementType() const override { return ::UiElementType::GemsSpendConfirmation; }
    void OnChildClick(ChildButton& button) override;  // yes is the one with the context 1

private:
    void OnShow(const Ref<IGemsConfirmationHandler>& asking) override;
    void OnHide(TransitionMode) override { Decide(false); }
    void Decide(bool confirmed);
    Weak<IGemsConfirmationHandler> handler;
};
