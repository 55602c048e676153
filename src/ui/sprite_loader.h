#pragma once
#include "engine/canvas/image.h"
#include "engine/content/content.h"
#include "engine/flow/cancel.h"

// A picture that is read when it is first shown; it may come with a download.
using SpriteSource = Address<Sprite>;

// Shows such pictures in an image. While one is being read nothing is seen.
class SpriteLoader {
public:
    Weak<Image> image;
    Color loadedColor = White;
    FIELDS(image, loadedColor);
    void LoadImmediate(const SpriteSource& source, bool setNativeSize = false);
    void Purge();  // shows nothing

private:
    CancelSource current;  // the picture that shows, or is being read
};
