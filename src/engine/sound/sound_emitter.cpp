#include "engine/sound/sound_emitter.h"

void SoundEmitter::Play() {
    if (!instance) {
        instance = Sounds::Make(sound);
        instance->ComeFrom(Owner());
    }
    instance->Start();
}

void SoundEmitter::Stop() {
    if (instance) instance->Stop(true);
}
