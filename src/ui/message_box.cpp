/*
 * Fills the labels of a message box, with the localized default for a button without a word.
 */
#include "ui/message_box.h"

#include "engine/canvas/label.h"

void MessageBoxPopup::OnShow(const MessageBoxInfo& info) {
    titleText->text = info.title;
    descriptionText->text = info.description;
    okText->text = info.ok.empty() ? defaultOk.Localize() : info.ok;
}
