/*
 * Empties the image at once and fills it from a coroutine when the sprite has been read, unless
 * the load was cancelled or the image is gone by then.
 */
#include "ui/sprite_loader.h"

#include "engine/flow/task.h"

namespace {
Task<> Fill(Weak<Image> image, Ref<Loading> loading, Color color, bool setNativeSize, CancelToken token) {
    co_await loading->Wait();
    if (token.IsCancelled() || !image) co_return;  // a newer picture is there, or on its way
    image->sprite = loading->Result<Sprite>();
    image->color = color;
    if (setNativeSize) image->SetNativeSize();
}
}  // namespace

void SpriteLoader::LoadImmediate(const SpriteSource& source, bool setNativeSize) {
    // Comes before `Token()`: cancelling afterwards would stop this load too.
    Purge();
    Fill(image, Content::Load(source), loadedColor, setNativeSize, current.Token()).Forget();
}

void SpriteLoader::Purge() {
    current.Cancel();
    image->sprite = nullptr;
    image->color = Color{0};
}
