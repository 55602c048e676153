#pragma once
#include "engine/flow/task.h"
#include "engine/scene/scene_object.h"
#include "services/payment_processor.h"
#include "ui/ui_element.h"

class Button;
class Label;

// The sheet of the toy till, over everything: what is bought, for how much play money.
class TillSheet : public Behaviour, public IBackButtonHandler {
public:
    Weak<Label> shop, title, description, price;
    Weak<Button> pay, refuse;
    FIELDS(shop, title, description, price, pay, refuse);

    static Task<bool> Present(StoreProduct product);  // whether he pays

private:
    void OnStart() override;
    void OnBackButton() override { Close(false); }
    void Close(bool pays);
    Promise<bool> answered;
    bool isClosing = false;
};
