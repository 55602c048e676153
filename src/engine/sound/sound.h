#pragma once
#include "engine/content/content.h"
#include "engine/sound/score.h"

// What the player can make louder and softer. UI and World lie below SFX and follow it.
ENUM(SoundGroup, Music, SFX, UI, World);

// A sound of a few numbers. Synthesised when it is first played, or if it is long, while it is heard.
class Sound : public Asset {
public:
    SoundGroup group = SoundGroup::SFX;
    bool loop = false;
    float room = 0;   // how much of the walls is heard, 0..1
    Phrases phrases;  // notes that tones play by name, so that music can repeat itself
    std::vector<Tone> tones;
    FIELDS(group, loop, room, phrases, tones);

    void OnLoaded() override { score = ReadScore(tones, phrases, room, loop); }
    double Length() const { return score.length; }  // seconds
    bool IsLong() const { return score.length >= 3; }
    const Score& Notes() const { return score; }
    const std::vector<int16_t>& Samples() const;  // kept from now on

private:
    Score score;
    mutable std::vector<int16_t> samples;
};
