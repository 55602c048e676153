#pragma once
#include <string>

#include "engine/base/math.h"
#include "engine/base/random.h"

class SceneObject;

// A player who touches whatever there is: taps, drags, the wheel, the back key, a window of another shape. The same
// seed does the same things.
class RandomTapper {
public:
    explicit RandomTapper(uint64_t seed) : mood(seed) {}
    void Act();                                         // one of these, and the moment after it
    bool FindsHome();                                   // closes all screens; false: something holds him
    const std::string& Story() const { return story; }  // the last things he did

private:
    void TapSomething();
    void Tap(vec2 pixel);
    void Drag(vec2 from, vec2 way);
    void Tell(std::string what);
    vec2 Anywhere();
    Random mood;
    std::string story;
};

// Plays so many taps unseen, as fast as it goes, and prints now and then what it has come to: errors, memory, screens.
void TapUnseen(int taps);
