/*
 * Writes the texts of both saves and ties each button to its own answer, using `untilPurge`.
 */
#include "screens/save_choice.h"

#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "ui/technical_message.h"

void SaveChoiceScreen::OnShow(const SaveChoice& between) {
    here->text = between.here;
    inCloud->text = between.inCloud;
    OfferAnswer(*this, untilPurge, *hereButton, between.onHere);
    OfferAnswer(*this, untilPurge, *cloudButton, between.onCloud);
}
