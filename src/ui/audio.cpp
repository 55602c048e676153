/*
 * Plays sounds by their meaning and settles how loud each group is. A sound type leads through
 * Find to one kept instance, made on first use, while all group volumes pass through Apply, which
 * combines the wished volume with the player's switches, the window's focus and the hush for
 * sounds that want no music. The sequence steps and most of the components below are thin callers
 * of the Audio singleton; some play sounds by asset name and go past it.
 */
#include "ui/audio.h"

#include "engine/base/log.h"
#include "engine/flow/loop.h"
#include "engine/system/preferences.h"
#include "engine/world/camera.h"
#include "ui/clickable.h"

namespace {
constexpr const char* musicSwitch = "isMusicDisabled";
constexpr const char* sfxSwitch = "isSFXDisabled";
// Indexed by the number of the VcaType, so the order has to follow that enum; None has no path.
constexpr const char* groups[] = {"", "vca:/Music", "vca:/SFX", "vca:/UI", "vca:/World"};

void PlayAll(const std::vector<AssetName<Sound>>& sounds) {
    for (const std::string& sound : sounds) Sounds::PlayOnce(sound);
}
}  // namespace

void Audio::OnAwake() {
    SingletonBehaviour::OnAwake();
    // Apply reads the focus at the moment it is called, so a change of focus has to call it again.
    // Only these two groups depend on focus.
    untilDestroyed += Loop::OnFocus().Subscribe([this] {
        Apply(VcaType::Music);
        Apply(VcaType::SFX);
    });
}

void Audio::Initialize() {
    for (VcaType group : {VcaType::Music, VcaType::SFX, VcaType::UI, VcaType::World}) SetVolume(group, 1);
    // Setting each switch to what it already is changes no choice of the player but brings the
    // volumes, and sfxMuted, in line with it.
    SetMusicEnabled(IsMusicEnabled());
    SetSFXEnabled(IsSFXEnabled());
    PlaySound(SoundType::MainMusicTheme);
}

void Audio::OnGameInited(const Observable<int>& income) {
    // Only a negative amount is a loss; zero sounds as income.
    incomeSounds =
        income.Subscribe([this](int amount) { PlaySound(amount < 0 ? SoundType::Loss : SoundType::Income); });
}

void Audio::OnAppInited() { following = true; }

void Audio::OnUpdate(float) {
    Camera* camera = Camera::Newest();
    if (!following || !camera) return;
    Sounds::SetListener(camera->Seen());
}

// The preference stores "disabled", so a player who has never touched the switch has no value,
// which counts as 0, and hears the music.
bool Audio::IsMusicEnabled() const { return Preference<int>(musicSwitch).value_or(0) == 0; }
bool Audio::IsSFXEnabled() const { return Preference<int>(sfxSwitch).value_or(0) == 0; }

void Audio::SetMusicEnabled(bool on) {
    SetPreference(musicSwitch, on ? 0 : 1);
    Apply(VcaType::Music);
}

void Audio::SetSFXEnabled(bool on) {
    SetPreference(sfxSwitch, on ? 0 : 1);
    // sfxMuted also decides whether the hush counts for music, hence both groups are applied anew.
    auto mute = [this](bool muted) {
        sfxMuted = muted;
        Apply(VcaType::SFX);
        Apply(VcaType::Music);  // nobody hears what it made way for
    };
    // Drops a mute still waiting, or switching off and on again within 0.2 s would end in silence.
    armedMute.End();
    if (on) mute(false);
    else armedMute = After(0.2, [mute] { mute(true); });
}

void Audio::SetVolume(VcaType group, float volume) {
    if (group == VcaType::None) return Log::Error("Not implemented");
    wanted[int(group)] = std::clamp(volume, 0.0f, 1.0f);
    Apply(group);
}

// Every volume is made here, so that nobody can turn on what the player has turned off.
void Audio::Apply(VcaType group) {
    // For music wished at 0.8 with duck at 0.5 this gives 0.4. With the effects muted the duck is
    // skipped and it stays 0.8; with the music switched off or the window out of focus it is 0.
    float volume = wanted[int(group)];
    if (group == VcaType::Music && !sfxMuted) volume *= duck;
    if (group == VcaType::Music && !(IsMusicEnabled() && Loop::Focused())) volume = 0;
    if (group == VcaType::SFX && (sfxMuted || !Loop::Focused())) volume = 0;
    Sounds::SetVolume(groups[int(group)], volume);
}

Ref<SoundInstance> Audio::Find(SoundType soundType) {
    // The index makes an empty slot for a new type. When no event is found the slot stays empty,
    // so the next call looks, and logs, again.
    Ref<SoundInstance>& instance = instances[soundType];
    if (!instance) {
        auto event = events.find(soundType);
        if (event == events.end()) {
            Log::Error("Audio: event wasn't found");
            return nullptr;
        }
        instance = Sounds::Make(event->second);
        // Done only when the instance is made, so its subscriptions are not doubled by later
        // plays.
        if (std::ranges::count(withoutMusic, soundType)) FadeMusicFor(*instance);
    }
    return instance;
}

Ref<SoundInstance> Audio::PlaySound(SoundType soundType) {
    // Forgets the timed stop of an earlier play, which would otherwise cut this one short.
    timedStops.erase(soundType);
    Ref<SoundInstance> sound = Find(soundType);
    if (sound) sound->Start();
    return sound;
}

Ref<SoundInstance> Audio::PlaySound(SoundType soundType, double seconds, bool fadeOut) {
    Ref<SoundInstance> sound = PlaySound(soundType);
    // Armed after the plain PlaySound, since that erases the entry for this type.
    if (sound) timedStops[soundType] = After(seconds, [=, this] { StopSound(soundType, fadeOut); });
    return sound;
}

void Audio::StopSound(SoundType soundType, bool fadeOut) {
    if (Ref<SoundInstance> sound = Find(soundType)) sound->Stop(fadeOut);
}
void Audio::PauseSound(SoundType soundType, bool pause) {
    if (Ref<SoundInstance> sound = Find(soundType)) sound->Pause(pause);
}
void Audio::MuteSound(SoundType soundType, bool isMute) {
    // Find makes the instance if need be, so a sound can be muted before its first play.
    if (Ref<SoundInstance> sound = Find(soundType)) sound->SetVolume(isMute ? 0 : 1);
}

void Audio::FadeMusicFor(SoundInstance& sound) {
    auto set = [this](float to) {
        duck = to;
        Apply(VcaType::Music);
    };
    untilDestroyed += sound.OnPlayed().Subscribe([this, set] {
        // A return still under way would raise the duck again while this sound plays.
        if (unduck) unduck->Pause();
        set(0);
    });
    untilDestroyed += sound.OnStopped().Subscribe([this, set] {
        // Starts from wherever the duck is now and rises evenly to 1 in five seconds: from 0 it is
        // at 0.4 after two.
        unduck = TweenTo<float>(
                     *this, [this] { return duck; }, set, 1, 5)
                     ->SetEase(Ease::Linear)
                     ->Play();
    });
}

void AudioState::Enter(SequenceSSM& machine) {
    Audio::Instance()->PlaySound(soundType);
    // Completes at once; the sequence does not wait for the sound to end.
    machine.StateCompleted(*this);
}

void MuteSoundStep::Enter(SequenceSSM& machine) {
    for (const MuteSoundInfo& info : infos) Audio::Instance()->MuteSound(info.soundType, info.isMute);
    machine.StateCompleted(*this);
}

void AudioShowHideHandler::OnShow(UIElement&, TransitionMode mode) {
    for (const TransitionEventRefInfo& one : onShowHandlers)
        if (::Any(one.transitionMode & mode)) Sounds::PlayOnce(one.sound);
    // Showing again without a hide between would otherwise leave the earlier voices running beside
    // the new ones.
    StopStaying();
    for (const std::string& sound : onStaySounds) {
        staying.push_back(Sounds::Make(sound));
        staying.back()->Start();
    }
}

void AudioShowHideHandler::OnHide(UIElement&, TransitionMode mode) {
    for (const TransitionEventRefInfo& one : onHideHandlers)
        if (::Any(one.transitionMode & mode)) Sounds::PlayOnce(one.sound);
    StopStaying();
}

void AudioShowHideHandler::StopStaying() {
    for (const Ref<SoundInstance>& sound : std::exchange(staying, {})) sound->Stop(true);
}

void VcaShowHideHandler::OnShow(UIElement&, TransitionMode) {
    // Taken out before being added, so each handler is listed once and the one shown last is at
    // the end.
    Forget();
    onShow.emplace_back(*this);
    if (!Audio::Instance()) return;
    for (const VcaInfo& info : vcaInfos) Audio::Instance()->SetVolume(info.vcaType, info.onShowValue);
}
void VcaShowHideHandler::OnHide(UIElement&, TransitionMode) {
    Forget();
    if (!Audio::Instance()) return;
    std::map<VcaType, float> volumes;
    // Starts from this handler's own hide values, then lets those still on show overwrite them,
    // oldest to newest, so the newest wins. If this one hides with Music at 1 while another on
    // show wants 0.3, the result is 0.3. Groups this handler does not name are left alone.
    for (const VcaInfo& info : vcaInfos) volumes[info.vcaType] = info.onHideValue;
    for (const Weak<VcaShowHideHandler>& other : onShow)
        for (const VcaInfo& info : other->vcaInfos)
            if (volumes.contains(info.vcaType)) volumes[info.vcaType] = info.onShowValue;
    for (auto [group, volume] : volumes) Audio::Instance()->SetVolume(group, volume);
}
void VcaShowHideHandler::Forget() {
    // Drops handlers that are gone as well, which lets OnHide follow the remaining pointers
    // without a check.
    std::erase_if(onShow, [this](const auto& one) { return !one || one.Get() == this; });
}

void AudioClickHandler::OnStart() {
    SceneObject& source = clickableSource ? *clickableSource : Owner();
    auto play = [this] {
        if (onClickSoundType == SoundType::None) Sounds::PlayOnce(sound);
        else Audio::Instance()->PlaySound(onClickSoundType);
    };
    // A source that offers no clicks gives null, and then nothing is subscribed.
    if (Observable<>* clicks = ClicksOf(source)) untilDestroyed += clicks->Subscribe(play);
}

void AudioTransition::Show(ButtonState state) {
    // Any state other than Normal and Pressed gets the disabled sounds.
    PlayAll(state == ButtonState::Normal    ? onNormalSounds
            : state == ButtonState::Pressed ? onPressedSounds
                                            : onDisabledSounds);
}
