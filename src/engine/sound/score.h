#pragma once
#include <map>
#include <string>
#include <vector>

#include "engine/base/enum.h"
#include "engine/base/fields.h"

ENUM(Wave, Sine, Triangle, Square, Saw, Noise);

// One voice of a sound: its notes, and how each of them sounds.
struct Tone {
    Wave wave{};
    std::string notes;      // "E5 B5 - . C4+G4": "-" holds, "." rests, "+" makes a chord; or names of phrases
    float start = 0;        // seconds
    float step = 0.1f;      // seconds for each note
    float tune = 0;         // half-tones; two voices a hair apart sound wide
    float slide = 0;        // half-tones on the way to the end of a note
    float vibrato = 0;      // half-tones up and down
    float attack = 0.005f;  // seconds to full volume
    float decay = 0;        // seconds until a third is left, like a plucked string; 0 holds the note
    float release = 0.1f;   // seconds to fade once the note is over
    float softness = 0;     // 0 leaves the wave as it is, 1 leaves hardly more than its ground tone
    float side = 0;         // -1 left, 1 right
    float volume = 0.5f;
    FIELDS(wave, notes, start, step, tune, slide, vibrato, attack, decay, release, softness, side, volume);
};

constexpr double roomTail = 1.5;  // seconds until the walls are silent

// A sound ready to be synthesised, on whatever thread.
struct Score {
    struct Note {
        int tone;
        double start, length;  // seconds
        double frequency;
    };
    std::vector<Tone> tones;
    std::vector<Note> notes;  // in the order in which they begin
    float room = 0;           // how much of the walls is heard, 0..1
    bool loop = false;        // what still rings at the end goes on ringing at the start
    double length = 0;        // seconds
};
using Phrases = std::map<std::string, std::vector<std::string>>;  // each in as many lines as it needs
Score ReadScore(const std::vector<Tone>& tones, const Phrases& phrases, float room, bool loop);
