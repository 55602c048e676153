#pragma once
#include "engine/flow/observable.h"
#include "engine/scene/scene_object.h"
#include "engine/world/clips.h"

// Moves the parts below its object as the clips tell: people, tools, arriving trucks.
//
// It begins in "Idle", or at rest without one, and returns there when its object is switched off; a state given
// meanwhile is kept. Parts are posed at once, so what is asked for late in a frame still shows in it.
class Animator : public Behaviour {
public:
    Ref<Clips> clips;
    float speed = 1;
    float groundSpeed = 0;        // units a second that its object makes: clips with a pace keep step with it
    FIELDS(clips, speed, parts);  // the parts are not for designers: the copy of a moving body must know their rest

    void Play(int32_t state, float normalizedTime = 0);                    // 1 is the end of the clip
    void CrossFade(int32_t state, float seconds, float startSeconds = 0);  // from the pose on screen
    void Queue(int32_t state);                                             // when the running clip ends
    void Bind();                                                           // finds the parts again

    int32_t State() const { return state; }  // 0 before the first
    float NormalizedTime() const { return clip ? time / clip->length : 0; }
    Observable<int32_t>& OnEnter() { return onEnter; }
    Observable<int32_t>& OnExit() { return onExit; }

    static void AdvanceAll(float seconds);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    struct Part {
        Weak<SceneObject> object;
        vec3 position{0}, scale{1};  // at rest
        quat rotation{1, 0, 0, 0};
        FIELDS(object, position, scale, rotation);
        PartPose shown, before;  // `before` is where a cross-fade began
        void Show(const PartPose& pose);
        void Rest();
    };
    bool Choose(int32_t state);
    float Rate() const { return clip->pace > 0 && groundSpeed > 0 ? speed * groundSpeed / clip->pace : speed; }
    void Enter(int32_t state, float start, float fadeSeconds);
    void BeginRound();
    void FadeFromHere(float seconds);
    void StandAt(float seconds);
    void Advance(float seconds);
    void ShowPose();

    Ref<Clips> bound;  // whose names `parts` follow
    std::vector<Part> parts;
    const PreparedClip* clip = nullptr;  // of `bound`; none at rest
    int32_t state = 0, queued = 0;
    float time = 0, fade = 0, fadeLeft = 0;
    size_t nextEvent = 0;
    int entries = 0;  // tells a step that its clip was replaced
    Subject<int32_t> onEnter, onExit;
};
