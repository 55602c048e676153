#pragma once
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"

// Opens for whoever comes into the TriggerVolume beside it, and closes half a second after the last one has left.
class Door : public Behaviour {
public:
    float transitionTime = 0.5f;  // seconds
    Ease openEase = Ease::OutQuad;
    FIELDS(transitionTime, openEase);
    void Open();
    void Close();
    CALLS(Open, Close);

protected:
    void OnEnable() override;
    virtual std::vector<Ref<Tween>> Movements() = 0;  // from where it stands closed
    Ref<Tween> TurnLeaf(SceneObject& leaf, float degrees) const;

private:
    int agentsInDoorway = 0;
    Ref<Sequence> openTween;
};

class HingedDoor : public Door {
public:
    Weak<SceneObject> doorObject;
    float openedAngle = 122;
    MORE_FIELDS(Door, doorObject, openedAngle);

private:
    std::vector<Ref<Tween>> Movements() override { return {TurnLeaf(*doorObject, openedAngle)}; }
};

class Gates : public Door {
public:
    Weak<SceneObject> leftDoor, rightDoor;
    float leftOpenedAngle = 122, rightOpenedAngle = 122;
    MORE_FIELDS(Door, leftDoor, rightDoor, leftOpenedAngle, rightOpenedAngle);

private:
    std::vector<Ref<Tween>> Movements() override {
        return {TurnLeaf(*leftDoor, leftOpenedAngle), TurnLeaf(*rightDoor, rightOpenedAngle)};
    }
};

class SlidingDoor : public Door {
public:
    Weak<SceneObject> doorObject;
    float openedPosition = 0;
    bool yAxis = false;  // up or down; else sideways
    MORE_FIELDS(Door, doorObject, openedPosition, yAxis);

private:
    std::vector<Ref<Tween>> Movements() override;
};

// On a body: outdoors it has the colours of the hour, with all it wears and holds.
class BaseOutdoorsHandler : public Behaviour {
public:
    void SetOutdoors(bool to);
    void Dress();  // again, after a change of clothes

private:
    bool outdoors = false;
};

// Tells everybody who comes into the TriggerVolume beside it where he is from now on.
class OutdoorsTrigger : public Behaviour {
public:
    bool outdoors = false;
    FIELDS(outdoors);

private:
    void OnEnable() override;
};
