#pragma once
#include "core/localization/localizable_text.h"
#include "engine/base/number_text.h"
#include "ui/child_click.h"
#include "ui/sprite_loader.h"
#include "ui/ui_element.h"

class ChildButton;
class Label;

// What one is asked before gems are spent.
struct GemsQuestion {
    std::string title = LocalizableText("{gems.question}").Localize();  // names the thing
    std::string details;                                                // such as the time it saves
    std::string act = LocalizableText("{gems.spend}").Localize();       // on the button
    SpriteSource picture{"Icons/Gems"};

    static GemsQuestion For(const std::string& thing, SpriteSource picture = {"Icons/Gems"}) {
        return {.title = LocalizableText("{gems.thing_question}").Localize({{"[Thing]", thing}}), .picture = picture};
    }
    static GemsQuestion ForCash(double amount) {
        return For(LocalizableText("{gems.cash}").Localize({{"[amount]", Grouped(amount)}}), {"Icons/Cash"});
    }
};

// Who wants to spend gems, and hears once whether he may. While it is asked, time and price may change.
struct IGemsConfirmationHandler {
    virtual GemsQuestion Question() const = 0;
    virtual int GemsPrice() const = 0;
    virtual void OnDecision(bool confirmed) = 0;
};

// Asks before gems are spent. Closed in whatever other way, the answer is no.
class GemsSpendConfirmationScreen : public ElementOf<Ref<IGemsConfirmationHandler>>,
                                    public IChildClickHandler<ChildButton> {
public:
    Weak<Label> question, price, balance, act;
    SpriteLoader picture;
    MORE_FIELDS(UIElement, question, price, balance, act, picture);
    ::UiElementType UiElementType() const override { return ::UiElementType::GemsSpendConfirmation; }
    void OnChildClick(ChildButton& button) override;  // yes is the one with the context 1

private:
    void OnShow(const Ref<IGemsConfirmationHandler>& asking) override;
    void OnHide(TransitionMode) override { Decide(false); }
    void ShowQuestion();
    void Decide(bool confirmed);
    Weak<IGemsConfirmationHandler> handler;
};
