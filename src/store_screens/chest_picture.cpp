/*
 * Tints the listed images of a chest with the colour configured for its type.
 */
#include "store_screens/chest_picture.h"

#include "engine/canvas/image.h"
#include "store_screens/collector_ui_config.h"

void ChestPicture::Show(ChestType type) {
    for (const Weak<Image>& image : colored) image->color = CollectorUiConfig::ColorOf(type);
}
