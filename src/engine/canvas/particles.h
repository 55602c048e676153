#pragma once
#include <span>
#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/draw/sprite.h"

// Positions and velocities are in the world; below a canvas those are window pixels.
struct Particle {
    vec3 position, velocity;
    float lifeLeft;    // seconds; below 0 it is gone
    vec4 custom[2]{};  // for whoever steers it
    int picture = 0;
};

// Scatters small pictures: at once, or as a stream. It begins when it is switched on, and what is switched off is gone.
// Lengths are in units of the object, so a larger scale makes a larger effect.
class Particles : public Graphic {
public:
    std::vector<int> bursts;  // how many at once; a later one follows after 0.15 s
    float rate = 0;           // a second
    float life = 1, speed = 5, size = 1, gravity = 0;
    float drag = 0;   // of the air: after 1 / drag seconds a third of the speed is left
    float turns = 0;  // a second, of what is flat like paper
    vec3 box{0};      // around the object: where they begin
    std::vector<Ref<Sprite>> pictures;
    MORE_FIELDS(Graphic, bursts, rate, life, speed, size, gravity, drag, turns, box, pictures);

    Particles() { takesPointer = false; }
    void Play();  // no effect while it still scatters
    void Stop();  // the living ones finish
    std::span<Particle> Live() { return live; }

    void Draw(CanvasRenderer& to, const Box& box) override;
    static void AdvanceAll(float seconds);
    static void DrawInWorld(CanvasRenderer& to);  // those below no canvas, as the newest camera sees them

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Advance(float seconds);
    void Scatter(int count);
    void DrawOne(const Particle& particle, vec2 at, float size, CanvasRenderer& to) const;

    std::vector<Particle> live;
    bool playing = false;
    float time = 0, owed = 0;  // since `Play`; of a particle
    size_t nextBurst = 0;
};
