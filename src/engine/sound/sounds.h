#pragma once
#include <memory>
#include <string_view>

#include "engine/base/math.h"
#include "engine/flow/observable.h"

class Performance;
class SceneObject;
class Sound;
struct Mix_Chunk;

// One voice that plays a sound: starting it again restarts it. It falls silent with its last `Ref`, unless it is
// already fading out. Of all music only what began last is heard; what it drowned comes back when it ends.
class SoundInstance : public Object {
public:
    explicit SoundInstance(Ref<Sound> sound);  // silent without a sound
    ~SoundInstance() override;
    void Start();
    void Stop(bool fadeOut);  // at once, or within half a second
    void Pause(bool on);
    void SetVolume(float volume);            // 0 mutes; it runs on
    void ComeFrom(Weak<SceneObject> place);  // the further from the listener, the softer

    // On the main loop, from the known length: they come without a sound device too.
    Observable<> OnPlayed() const { return onPlayed; }
    Observable<> OnStopped() const { return onStopped; }

private:
    friend class Mixer;
    void Halt();
    int Voice() const;  // -1: it has none, or what has ended by itself gave it to another sound
    bool IsMusic() const;
    double Length() const;
    Ref<Sound> sound;
    Weak<SceneObject> place;
    std::unique_ptr<Mix_Chunk> chunk;
    std::unique_ptr<Performance> performance;  // of a long sound
    int channel = -1;                          // none without a device, or while all are taken
    float volume = 1, nearness = 1;
    float presence = 1;              // of music: 0 while a newer piece is heard
    int turn = 0;                    // grows with each start
    double position = 0;             // seconds played
    std::optional<double> fadeLeft;  // seconds until it is silent, once it was told to stop
    bool running = false, announced = false, paused = false;
    Subject<> onPlayed, onStopped;
};

// Sounds by the name of their asset. Everything works without a sound device as well, only silently.
namespace Sounds {
void RegisterTypes();  // the classes that content may name

Ref<SoundInstance> Make(std::string_view path);
void PlayOnce(std::string_view path, Weak<SceneObject> place = {});  // none: it is as loud everywhere

// Groups are "vca:/Music", "vca:/SFX", and below it "vca:/UI" and "vca:/World"; volumes go from 0 to 1.
float Volume(std::string_view group);
void SetVolume(std::string_view group, float volume);
void SetListener(vec3 point);
}  // namespace Sounds
