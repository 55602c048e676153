#pragma once
#include "store_screens/carousel_items.h"

class PurchaseButton;
class SkinOfferModel;
class SkinRarityPanel;
class SkinSwitcher;
class StaffSkinInstance;

// The tile of the look on offer: a tap leads to it in the store.
class SkinOfferInvoker : public ElementOf<Ref<SkinOfferModel>> {
public:
    std::string storeElementId;
    Weak<TimerText> timerText;
    MORE_FIELDS(UIElement, storeElementId, timerText);

private:
    void OnShow(const Ref<SkinOfferModel>& model) override;
    void OnHide(TransitionMode) override;
};

// Somebody in the look on offer: a page of the carousel, or a card of the store. It follows the offer from one look to
// the next.
class SkinOfferPanel : public UIElement {
public:
    Weak<TimerText> timerText;
    SpriteLoader offerPicture, portraitPicture;  // from head to foot; only the face
    Weak<Button> infoButton;                     // the picture: all about the look
    Weak<SkinRarityPanel> rarity;
    Weak<Label> reason;  // why this one: the product's title
    Weak<Label> skinTitleText, skinDescriptionText;
    Weak<Image> skinProfessionIcon;
    LocalizableText skinProfessionDesText;  // "Worn by all [name]"
    Weak<PurchaseButton> purchaseButton;
    Weak<SkinSwitcher> skinSwitcher;  // rare, epic, legendary
    MORE_FIELDS(UIElement, timerText, offerPicture, portraitPicture, infoButton, rarity, reason, skinTitleText,
                skinDescriptionText, skinProfessionIcon, skinProfessionDesText, purchaseButton, skinSwitcher);

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void Refresh();
    Ref<StaffSkinInstance> skinInstance;  // none while nothing is on offer
};
