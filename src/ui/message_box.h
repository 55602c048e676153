#pragma once
#include "core/localization/localizable_text.h"
#include "ui/ui_element.h"

class Label;

// What a message box says. Without a word of its own for the button it is "OK".
struct MessageBoxInfo {
    std::string title, description, ok;
};

// Says one thing; its template closes it.
//   UiManager::Instance()->ShowUiElement(UiElementType::MessageBox, MessageBoxInfo{title, description});
class MessageBoxPopup : public ElementOf<MessageBoxInfo> {
public:
    Weak<Label> titleText, descriptionText, okText;
    LocalizableText defaultOk;
    MORE_FIELDS(UIElement, titleText, descriptionText, okText, defaultOk);
    ::UiElementType UiElementType() const override { return ::UiElementType::MessageBox; }

private:
    void OnShow(const MessageBoxInfo& info) override;
};
