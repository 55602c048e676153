#pragma once
#include <map>
#include <vector>

#include "core/state_machines/states.h"
#include "engine/content/asset_name.h"
#include "engine/scene/singleton.h"
#include "engine/sound/sounds.h"
#include "ui/control_looks.h"
#include "ui/element_handlers.h"

ENUM(SoundType, None = 0, MainMusicTheme = 1,  //
     ButtonClick = 100, RadioButtonClick, WindowOpen, WindowClose, Income, Loss, ButtonOpeningClick, ButtonClosingClick,
     OutbreakAlarm, OutbreakMorlows, SponsorPhoneCall, TruckHorn, GemsOrRealMoneySpent, CardShown, CardLeveledUp,  //
     WaterBoil = 200, OutbreakMusic = 300);

ENUM(VcaType, None, Music, SFX, UI, World);

// The sounds of the game by what they mean, the player's two switches, and the hush while the window is away.
class Audio : public SingletonBehaviour<Audio> {
public:
    void Initialize();                                 // applies the switches and begins the music
    void OnAppInited();                                // from now on the ear follows the camera
    void OnGameInited(const Observable<int>& income);  // from now on that is heard

    bool IsMusicEnabled() const;
    bool IsSFXEnabled() const;
    void SetMusicEnabled(bool on);
    void SetSFXEnabled(bool on);  // off: after 0.2 s, so that the switch itself is heard

    // What a group would sound like; the player's switches and the focus have the last word.
    void SetVolume(VcaType group, float volume);

    // One voice for each: playing it again restarts it. None when nothing is authored for it.
    Ref<SoundInstance> PlaySound(SoundType soundType);
    Ref<SoundInstance> PlaySound(SoundType soundType, double seconds, bool fadeOut);
    void StopSound(SoundType soundType, bool fadeOut = true);
    void PauseSound(SoundType soundType, bool pause);
    void MuteSound(SoundType soundType, bool isMute);

    std::map<SoundType, AssetName<Sound>> events;  // by the name of their asset
    std::vector<SoundType> withoutMusic;           // it falls silent with them and comes back over five seconds
    FIELDS(events, withoutMusic);

private:
    void OnAwake() override;
    void OnUpdate(float) override;
    void Apply(VcaType group);
    Ref<SoundInstance> Find(SoundType soundType);
    void FadeMusicFor(SoundInstance& sound);

    std::map<SoundType, Ref<SoundInstance>> instances;
    std::map<SoundType, Subscription> timedStops;
    float wanted[5] = {1, 1, 1, 1, 1};  // by group
    float duck = 1;                     // of the music, beside a sound that wants to be alone
    Ref<Tween> unduck;
    Subscription armedMute, incomeSounds;
    bool sfxMuted = false, following = false;
};

// Plays one sound in a sequence.
class AudioState : public InstantState {
public:
    explicit AudioState(SoundType soundType) : soundType(soundType) {}
    void Enter(SequenceSSM& machine) override;

private:
    SoundType soundType;
};

// Silences sounds for a lesson, or lets them be heard again.
struct MuteSoundInfo {
    SoundType soundType{};
    bool isMute = true;
    FIELDS(soundType, isMute);
};
class MuteSoundStep : public InstantState {
public:
    std::vector<MuteSoundInfo> infos;
    FIELDS(infos);
    void Enter(SequenceSSM& machine) override;
};

// ---- components: sounds by the name of their asset

struct TransitionEventRefInfo {
    ::TransitionMode transitionMode = ::TransitionMode::Any;
    AssetName<Sound> sound;
    FIELDS(transitionMode, sound);
};
class AudioShowHideHandler : public ElementShowHideHandler {
public:
    std::vector<TransitionEventRefInfo> onShowHandlers, onHideHandlers;
    std::vector<AssetName<Sound>> onStaySounds;  // while the element is showing
    FIELDS(onShowHandlers, onHideHandlers, onStaySounds);

private:
    void OnShow(UIElement&, TransitionMode mode) override;
    void OnHide(UIElement&, TransitionMode mode) override;
    void StopStaying();
    std::vector<Ref<SoundInstance>> staying;
};

struct VcaInfo {
    ::VcaType vcaType{};
    float onShowValue = 1, onHideValue = 1;
    FIELDS(vcaType, onShowValue, onHideValue);
};
// When the newest is hidden, those that are still on show have their say again.
class VcaShowHideHandler : public ElementShowHideHandler {
public:
    std::vector<VcaInfo> vcaInfos;
    FIELDS(vcaInfos);

private:
    static inline std::vector<Weak<VcaShowHideHandler>> onShow;  // the newest last
    void Forget();
    void OnShow(UIElement&, TransitionMode) override;
    void OnHide(UIElement&, TransitionMode) override;
};

// On a click on what stands beside it.
class AudioClickHandler : public Behaviour {
public:
    Weak<SceneObject> clickableSource;  // none: its own object
    AssetName<Sound> sound;
    SoundType onClickSoundType{};  // instead of the name
    FIELDS(clickableSource, sound, onClickSoundType);

private:
    void OnStart() override;
};

class AudioTransition : public TransitionHandler {
public:
    std::vector<AssetName<Sound>> onPressedSounds, onNormalSounds, onDisabledSounds;
    FIELDS(onPressedSounds, onNormalSounds, onDisabledSounds);
    void Show(ButtonState state) override;
};
