#pragma once
#include "core/localization/localizable_text.h"
#include "economy/price.h"
#include "engine/content/asset_name.h"
#include "engine/input/pointer_event.h"
#include "screens/gems_confirmation.h"
#include "ui/clickable.h"
#include "ui/hold_repeat.h"
#include "ui/input_controller.h"
#include "ui/interface_effects.h"
#include "ui/ui_element.h"

class Button;
class Label;
class Sound;
class UiCommand;

// A button with a price, beside a `Button`. It follows the purse and reports clicks, but never pays: whoever hears the
// click does, and asks the purse again.
//   button->Show(price);
//   untilPurge += button->OnClick().Subscribe([this] { Buy(); });
class ResourceButton : public ElementOf<int>, public IClickable {
public:
    Weak<Label> text;  // the price
    MORE_FIELDS(UIElement, text);

    void SetPrice(int to);
    bool IsBlocked() const { return isBlocked; }
    void SetBlocked(bool on);  // by the screen, which says why; outlasts hiding

protected:
    explicit ResourceButton(Currency currency) : price{currency, 0} {}
    void OnShow(const int& to) override { SetPrice(to); }
    void OnHide(TransitionMode) override;
    virtual void ShowState() = 0;  // after every change of price, purse and block

    ::Button& Button() const;
    CostInfo price;
    bool isEnough = false;

private:
    void Estimate();
    Subscription purse;  // from the first price until hidden
    bool isBlocked = false;
};

// Costs cash. Off while there is too little.
class PriceButton : public ResourceButton, public IPointerPress, public IRestricted {
public:
    PriceButton() : ResourceButton(Currency::Cash) {}
    Observable<>& OnClick() override { return onClick; }
    void OnPointerDown(PointerEvent) override;
    void OnPointerUp(PointerEvent) override;
    void OnPointerExit(PointerEvent) override { isPressed = false; }
    void OnAllowed() override {}
    void OnRestricted() override;

protected:
    void OnHide(TransitionMode mode) override;
    void ShowState() override;
    virtual void OnClickStart() {}
    virtual void OnClickReleased() {}
    Subject<> onClick;
    bool isPressed = false;  // whatever ends the press ends this, also while the button is blocked
};

// Clicks on release.
class RegularPriceButton : public PriceButton {
    void OnClickReleased() override;
};

// Clicks on press, and again while held, as long as there is cash.
class StickyPriceButton : public PriceButton {
public:
    HoldRepeat repeat;
    MORE_FIELDS(ResourceButton, repeat);

private:
    void OnPointerDown(PointerEvent event) override;
    void OnClickStart() override;
    void OnUpdate(float seconds) override;
};

ENUM(GemsButtonContext, Spend,  // now
     ToStore,                   // too few: the player was sent there
     Confirmation);             // was asked; a `Spend` follows if he agrees

// Costs gems.
class GemsButton : public ResourceButton, public IGemsConfirmationHandler {
public:
    bool redirectToStore = false;              // with too few gems it looks off, but leads to where there are more
    LocalizableText notEnoughText{"[price]"};  // how the price reads then
    AssetName<Sound> onNotEnoughGemsSound;
    bool confirmationRequired = false;
    std::function<GemsQuestion()> question;  // asked then
    UiEffectInfo skinableBattlePassEffect;   // gems are points for the pass of the month
    MORE_FIELDS(ResourceButton, redirectToStore, notEnoughText, onNotEnoughGemsSound, confirmationRequired,
                skinableBattlePassEffect);

    GemsButton() : ResourceButton(Currency::Gems) {}
    Observable<>& OnClick() override { return onSpend; }
    Observable<GemsButtonContext>& OnEveryClick() { return onClick; }

    GemsQuestion Question() const override { return question ? question() : GemsQuestion(); }
    int GemsPrice() const override { return price.cost; }
    void OnDecision(bool confirmed) override;

private:
    void OnShow(const int& to) override;
    void OnHide(TransitionMode mode) override;
    void ShowState() override;
    void Click();
    void AskFirst();
    void Spend();

    void OnDestroy() override { asking = nullptr; }  // which holds this
    Ref<UiCommand> asking;                           // while the question is open
    Subject<GemsButtonContext> onClick;
    Subject<> onSpend;
};
