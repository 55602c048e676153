#pragma once
#include "engine/scene/singleton.h"

// Nothing opens by itself under the player's finger, over the room that he is in, or as soon as he comes back.
class PlayerHands : public SingletonBehaviour<PlayerHands> {
public:
    float secondsOfRest = 2;  // since the last touch
    FIELDS(secondsOfRest);
    bool AreFree() const;

private:
    void OnAwake() override;
    void OnUpdate(float seconds) override;
    float sinceTouch = 0;
    bool isTouched = false;
};
