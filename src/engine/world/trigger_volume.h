#pragma once
#include "engine/flow/observable.h"
#include "engine/world/box_area.h"

class TriggerVolume;

// Seen by trigger volumes, as a point.
class TriggerBody : public Behaviour {
protected:
    void OnEnable() override;
    void OnDisable() override;  // leaves them all

private:
    friend class TriggerVolume;
    void Compare();
    void Leave(TriggerVolume& volume);

    std::vector<Ref<TriggerVolume>> within;
    uint32_t version = 0;  // of its place when it was last compared
};

// Tells which bodies come into its box and leave it.
class TriggerVolume : public BoxArea {
public:
    Observable<Weak<TriggerBody>>& OnEnter() { return onEnter; }
    Observable<Weak<TriggerBody>>& OnExit() { return onExit; }

    static void AdvanceAll();

protected:
    void OnEnable() override;
    void OnDisable() override;  // all bodies leave it

private:
    friend class TriggerBody;
    bool HasMoved();
    bool Contains(vec3 point) const;

    mat4 toBox{1};
    Bounds bounds;
    uint32_t version = 0;  // of the object's place that these two were made for
    Subject<Weak<TriggerBody>> onEnter, onExit;
};
