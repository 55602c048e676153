#pragma once
#include "core/localization/localizable_text.h"
#include "services/answering_sheet.h"
#include "services/payment_processor.h"

class Button;
class Label;

// The sheet of the toy till, over everything: what is bought, for how much play money.
class TillSheet : public AnsweringSheet<bool> {
public:
    Weak<Label> shop, title, description, price;
    Weak<Button> pay, refuse;
    FIELDS(shop, title, description, price, pay, refuse);

    static Task<bool> Present(StoreProduct product, std::string terms, bool canPay);  // whether he pays

private:
    void OnStart() override;
    void OnBackButton() override { Close(false); }
};

// Stands where prices do, and says what the purse holds.
class PurseLine : public Behaviour {
public:
    LocalizableText text;
    FIELDS(text);

private:
    void OnEnable() override;
    void OnDisable() override { changes = {}; }
    void Write();
    Subscription changes;
};
