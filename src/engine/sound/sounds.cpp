/*
 * Plays sounds by path through one shared Mixer on top of SDL_mixer. Sounds::Make wraps the cached
 * asset in a SoundInstance, and its Start hands it to the Mixer, which looks for a free channel if
 * there is a device. From then on Update, once per frame, moves its position by real time,
 * crossfades music, sets volumes and publishes the events. The end comes from that position and
 * not from the channel, so the events don't depend on a device. Long sounds are synthesised in
 * SDL's audio thread, so their Performance must outlive the channel's use of it.
 */
#include "engine/sound/sounds.h"

#include <algorithm>

#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>

#include "engine/base/log.h"
#include "engine/content/register.h"
#include "engine/engine.h"
#include "engine/flow/loop.h"
#include "engine/sound/sound.h"
#include "engine/sound/sound_emitter.h"
#include "engine/sound/synthesizer.h"

namespace {
constexpr double fadeOutTime = 0.5, musicChangeTime = 3;
// Loudness falls in a straight line: half is left at 20, nothing from 40 on.
constexpr float hearingDistance = 40;
constexpr float headroom = 0.75f;  // for a few loud sounds at once
constexpr int channels = 128;      // muted and distant sounds hold theirs as well
}  // namespace

// Gives the running instances their voices and volumes, and tells them when they are over.
class Mixer {
public:
    void Add(SoundInstance& instance);
    void Keep(SoundInstance& instance) { kept.emplace_back(&instance); }  // until it is silent
    void ApplyVolume(SoundInstance& instance);
    void ApplyVolumes();
    void Play(SoundInstance& instance);
    SoundInstance* NewestMusic() const;  // that plays; none: silence
    Ref<Sound> Find(std::string_view path);

    // One for each SoundGroup, in the order of the enum, whose value is the index.
    float volumes[4] = {1, 1, 1, 1};
    vec3 listener{0};

private:
    void Start();
    void Stop();
    void Update();
    void Advance(SoundInstance& instance, double seconds);
    static void FadeMusic(SoundInstance& piece, bool isHeard, double seconds);

    // Weak, so that an instance ends with the last Ref of its user; those that have to sound on
    // without one are in `kept` too.
    std::vector<Weak<SoundInstance>> running;
    std::vector<Ref<SoundInstance>> kept;
    std::unordered_map<std::string, Ref<Sound>> sounds;  // kept, so that each is made only once
    double time = 0;
    bool started = false, hasDevice = false;
    Subscriptions untilStopped;
};

namespace {
Mixer& TheMixer() {
    static Mixer mixer;
    return mixer;
}
}  // namespace

void Mixer::Start() {
    started = true;
    // Subscribed before the device is tried: positions and events go on without one.
    untilStopped += Loop::On(Phase::Update).Subscribe([this](float) { Update(); });
    untilStopped += Loop::OnEnd().Subscribe([this] { Stop(); });
    if (!Engine::IsSeen()) return;
    hasDevice = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 &&
                Mix_OpenAudioDevice(sampleRate, AUDIO_S16SYS, 2, 1024, nullptr, 0) == 0;
    if (hasDevice) Mix_AllocateChannels(channels);
    else Log::Info("No sound: {}.", SDL_GetError());
}

void Mixer::Stop() {
    // The channels are halted while the device is still open and before `sounds` lets go of the
    // samples they read.
    for (const Weak<SoundInstance>& one : running)
        if (one) one->Halt();
    running.clear();
    kept.clear();
    sounds.clear();
    if (hasDevice) Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    started = hasDevice = false;
    std::fill(std::begin(volumes), std::end(volumes), 1.f);
    untilStopped.Clear();
}

Ref<Sound> Mixer::Find(std::string_view path) {
    if (path.empty()) return nullptr;
    auto [found, isNew] = sounds.try_emplace(std::string(path));
    // A failed search stays in the map as null, so a missing sound is reported once and not at
    // every play.
    if (isNew) {
        found->second = Content::Get<Sound>(path);
        if (!found->second) Log::Error("There is no sound '{}'. It needs a file of that name in content.", path);
    }
    return found->second;
}

void Mixer::Add(SoundInstance& instance) {
    if (Loop::Ended()) return;
    if (!started) Start();
    // Otherwise the first Update would count from 0 or from an earlier loop, and could end a short
    // sound at once.
    if (running.empty()) time = Loop::RealTime();
    // A restarted instance may still be listed; a second entry would advance it twice in each
    // frame.
    if (std::find(running.begin(), running.end(), Weak(instance)) == running.end()) running.emplace_back(instance);
    Play(instance);
}

namespace {
// A long sound has a voice that says nothing, and is written over that when the sound card asks for more.
void Perform(int channel, void* silence, int bytes, void* performance) {
    // SDL calls this in its audio thread. Returning early leaves the buffer silent and the
    // Performance where it is, so drowned music later goes on from the place where it was last
    // heard.
    if (Mix_Volume(channel, -1) == 0) return;  // nobody hears it: it waits
    // A frame is two samples of two bytes, so 4096 bytes ask for 1024 frames.
    std::span<vec2> frames = static_cast<Performance*>(performance)->Play(size_t(bytes) / (2 * sizeof(int16_t)));
    WriteSamples(frames, static_cast<int16_t*>(silence));
}
}  // namespace

void Mixer::Play(SoundInstance& instance) {
    if (!hasDevice || !instance.sound) return;
    static const std::vector<int16_t> silence(8192);
    const Sound& sound = *instance.sound;
    // Below 3 seconds the whole sound is synthesised here, at most about 529 KB; a longer one gets
    // the silence that Perform writes over.
    const std::vector<int16_t>& samples = sound.IsLong() ? silence : sound.Samples();
    if (samples.empty()) return;
    auto* bytes = reinterpret_cast<Uint8*>(const_cast<int16_t*>(samples.data()));
    *instance.chunk = {0, bytes, Uint32(samples.size() * sizeof(int16_t)), MIX_MAX_VOLUME};
    // The silence of a long sound repeats without end, even if the sound doesn't loop; Advance
    // halts it when its time is over.
    instance.channel = Mix_PlayChannel(-1, instance.chunk.get(), sound.loop || sound.IsLong() ? -1 : 0);
    if (instance.channel < 0) return;
    ApplyVolume(instance);
    if (!sound.IsLong()) return;
    instance.performance = std::make_unique<Performance>(sound.Notes(), sound.loop);
    Mix_RegisterEffect(instance.channel, Perform, nullptr, instance.performance.get());
}

void Mixer::ApplyVolume(SoundInstance& instance) {
    const int voice = instance.Voice();
    // Only Play assigns a channel, and only to an instance with a sound, so `sound` needs no test
    // below.
    if (voice < 0) return;
    SoundGroup group = instance.sound->group;
    // With SFX at 0.5 and UI at 0.8, a UI sound gets 0.4. At a distance of 10 its nearness is
    // 0.75, and with the headroom 0.4 * 0.75 * 0.75 * 128 rounds to 29.
    float volume = instance.volume * instance.presence * volumes[int(group)];
    if (group == SoundGroup::UI || group == SoundGroup::World) volume *= volumes[int(SoundGroup::SFX)];
    if (instance.fadeLeft) volume *= float(std::max(*instance.fadeLeft, 0.0) / fadeOutTime);
    // Once the object is gone, nearness keeps its last value, so the sound ends as loud as it was
    // there.
    if (instance.place) {
        float distance = glm::distance(instance.place->World().position, listener);
        instance.nearness = std::max(1 - distance / hearingDistance, 0.0f);
    }
    Mix_Volume(voice, int(std::lround(volume * instance.nearness * headroom * MIX_MAX_VOLUME)));
}

void Mixer::ApplyVolumes() {
    for (const Weak<SoundInstance>& one : running)
        if (one) ApplyVolume(*one);
}

// Paused and fading pieces don't count, so older music already returns while the newest fades out.
SoundInstance* Mixer::NewestMusic() const {
    SoundInstance* newest = nullptr;
    for (const Weak<SoundInstance>& one : running)
        if (one && one->running && one->IsMusic() && !one->paused && !one->fadeLeft &&
            (!newest || one->turn > newest->turn))
            newest = one.Get();
    return newest;
}

void Mixer::FadeMusic(SoundInstance& piece, bool isHeard, double seconds) {
    // A full change takes 3 seconds: a frame of 0.03 s moves presence by 0.01.
    float step = float(seconds / musicChangeTime);
    piece.presence = std::clamp(piece.presence + (isHeard ? step : -step), 0.f, 1.f);
}

void Mixer::Update() {
    double now = Loop::RealTime(), passed = now - std::exchange(time, now);
    const SoundInstance* music = NewestMusic();
    const size_t count = running.size();  // others may start meanwhile
    // Listeners called from Advance may start sounds and so reallocate `running`, or empty it;
    // hence an index and a fresh look at the size instead of iterators.
    for (size_t i = 0; i < std::min(count, running.size()); i++) {
        // Holds the instance through its own events, in which a listener may drop the last other
        // Ref.
        Ref<SoundInstance> alive(running[i].Get());
        if (!alive || !alive->running) continue;
        if (alive->IsMusic()) FadeMusic(*alive, alive.Get() == music, passed);
        Advance(*alive, passed);
    }
    // Removed only after the loop, which keeps the indices valid. An instance that a listener has
    // restarted is running again and stays.
    std::erase_if(running, [](const Weak<SoundInstance>& one) { return !one || !one->running; });
    std::erase_if(kept, [](const Ref<SoundInstance>& one) { return !one->running; });
}

void Mixer::Advance(SoundInstance& one, double seconds) {
    // Published here and not in Start, so that whoever subscribes right after Start still hears of
    // it.
    if (!std::exchange(one.announced, true)) one.onPlayed.Publish();
    if (one.paused) return;
    one.position += seconds;
    if (one.fadeLeft) *one.fadeLeft -= seconds;

    bool loops = one.sound && one.sound->loop;
    // Once told to stop, only the fade counts. Without a sound the length is 0, so the instance is
    // over at its first Update.
    bool over = one.fadeLeft ? *one.fadeLeft <= 0 : !loops && one.position >= one.Length();
    if (over) {
        one.Halt();
        // Cleared before publishing: a listener may call Start again, and its `running` must not
        // be overwritten.
        one.running = false;
        one.onStopped.Publish();
    } else if (one.channel < 0 && loops && !one.fadeLeft) {
        Play(one);  // a voice may be free by now
    } else {
        ApplyVolume(one);
    }
}

SoundInstance::SoundInstance(Ref<Sound> sound) : sound(std::move(sound)), chunk(std::make_unique<Mix_Chunk>()) {}
SoundInstance::~SoundInstance() { Halt(); }

bool SoundInstance::IsMusic() const { return sound && sound->group == SoundGroup::Music; }
double SoundInstance::Length() const { return sound ? sound->Length() : 0; }

// Each instance has a chunk of its own, so the address tells whose sound the channel carries.
// Without the test, Halt could cut off another sound that took the channel over.
int SoundInstance::Voice() const { return channel >= 0 && Mix_GetChunk(channel) == chunk.get() ? channel : -1; }

void SoundInstance::Halt() {
    // Halting also removes the effect from the channel. It has to come before the reset, or the
    // audio thread could still play a destroyed Performance.
    if (int voice = Voice(); voice >= 0) Mix_HaltChannel(voice);
    channel = -1;
    performance.reset();
}

void SoundInstance::Start() {
    static int starts = 0;
    Halt();
    // Cleared for the next line, so that restarted music doesn't find itself as the piece that
    // plays. Music fades in from 0 over another piece, but starts at full volume when there is
    // none.
    running = false;
    presence = IsMusic() && TheMixer().NewestMusic() ? 0 : 1;
    turn = ++starts;
    running = true;
    announced = paused = false;
    position = 0;
    fadeLeft.reset();
    TheMixer().Add(*this);
}

void SoundInstance::Stop(bool fadeOut) {
    // A second Stop changes nothing, so it can't shorten a fade that has begun.
    if (!running || fadeLeft) return;
    bool fades = fadeOut && !paused;
    fadeLeft = fades ? fadeOutTime : 0;
    // Advance skips paused instances and would never reach the end of this one.
    paused = false;
    // The fade has to finish even if the user drops the last Ref now.
    if (fades) TheMixer().Keep(*this);
    else Halt();
}

void SoundInstance::Pause(bool on) {
    paused = on && running;
    if (int voice = Voice(); voice >= 0) paused ? Mix_Pause(voice) : Mix_Resume(voice);
}

void SoundInstance::SetVolume(float value) {
    volume = std::clamp(value, 0.0f, 1.0f);
    TheMixer().ApplyVolume(*this);
}

void SoundInstance::ComeFrom(Weak<SceneObject> from) {
    place = from;
    TheMixer().ApplyVolume(*this);
}

namespace {
float& GroupVolume(std::string_view path) {
    constexpr std::string_view start = "vca:/";
    std::optional<SoundGroup> group;
    // "vca:/Music" leaves "Music", the name of the enum value.
    if (path.starts_with(start)) group = FromName<SoundGroup>(path.substr(start.size()));
    if (!group) throw Error("There is no sound group '{}'. Ask for vca:/Music, vca:/SFX, vca:/UI or vca:/World.", path);
    return TheMixer().volumes[int(*group)];
}
}  // namespace

void Sounds::RegisterTypes() {
    Register<Sound>();
    Register<SoundEmitter>();
}

Ref<SoundInstance> Sounds::Make(std::string_view path) { return ::Make<SoundInstance>(TheMixer().Find(path)); }

void Sounds::PlayOnce(std::string_view path, Weak<SceneObject> place) {
    Ref<SoundInstance> instance = Make(path);
    instance->ComeFrom(place);
    instance->Start();
    // No one else holds a Ref, so without this the sound would end with this function.
    TheMixer().Keep(*instance);
}

float Sounds::Volume(std::string_view group) { return GroupVolume(group); }

void Sounds::SetVolume(std::string_view group, float volume) {
    GroupVolume(group) = std::clamp(volume, 0.0f, 1.0f);
    TheMixer().ApplyVolumes();  // at once: no frame follows the loss of focus
}

// Heard from the next Update on, when Advance applies the volumes again.
void Sounds::SetListener(vec3 point) { TheMixer().listener = point; }
