#include "engine/sound/sound_emitter.h"

void SoundEmitter::Play() {
    static size_t turn = 0;  // of all emitters: most that have a choice play once. No chance, which belongs to the game
    if (!instance || !sounds.empty()) {
        instance = Sounds::Make(sounds.empty() ? sound : sounds[turn++ % sounds.size()]);
        if (!isEverywhere) instance->ComeFrom(Owner());
    }
    instance->Start();
}

void SoundEmitter::Stop() {
    if (instance) instance->Stop(true);
}
