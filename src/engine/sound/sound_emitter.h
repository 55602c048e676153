#pragma once
#include <vector>

#include "engine/content/asset_name.h"
#include "engine/scene/scene_object.h"
#include "engine/sound/sounds.h"

// Plays a sound that comes from the place of its object.
class SoundEmitter : public Behaviour {
public:
    AssetName<Sound> sound;
    std::vector<AssetName<Sound>> sounds;  // instead of the one: another each time
    bool isEverywhere = false;             // as loud wherever one looks
    FIELDS(sound, sounds, isEverywhere);

    void Play();
    void Stop();
    CALLS(Play, Stop);

protected:
    void OnDisable() override { Stop(); }

private:
    Ref<SoundInstance> instance;  // made when first played: that may be before the object wakes
};
