/*
 * Moves short-lived particles and draws them in two ways. All running ones advance together in
 * `AdvanceAll`, where each moves its particles, drops the dead and scatters new ones. Those on a
 * rectangle are drawn as graphics of their canvas by `Draw`, the others through the camera by
 * `DrawInWorld`. Positions are kept in world coordinates, so particles in flight don't follow an
 * object that moves.
 */
#include "engine/canvas/particles.h"

#include "engine/base/random.h"
#include "engine/canvas/canvas.h"
#include "engine/draw/canvas_renderer.h"
#include "engine/world/camera.h"
#include "engine/world/running_list.h"

namespace {
constexpr float betweenBursts = 0.15f;
constexpr float fading = 0.3f;  // the last part of a life

RunningList<Particles> running;

// Its own, so that what is only seen does not change what happens.
float Between(float min, float max) {
    static Random chance{1};
    return chance.Float(min, max);
}
}  // namespace

void Particles::OnEnable() {
    running.Add(*this);
    Play();
}

void Particles::OnDisable() {
    running.Remove(*this);
    Stop();
    live.clear();
}

void Particles::Play() {
    // Starting while it plays changes nothing; the bursts don't begin again.
    if (playing) return;
    playing = true;
    time = owed = 0;
    nextBurst = 0;
}

// Only ends the supply: particles in flight live on, unless the object is switched off.
void Particles::Stop() { playing = false; }

void Particles::AdvanceAll(float seconds) {
    running.Each([seconds](Particles& one) { one.Advance(seconds); });
}

void Particles::Advance(float seconds) {
    // Gravity is in units of the object, hence the length of its Y axis. The exponential makes
    // drag independent of the frame rate: two steps of 0.1 seconds slow as much as one of 0.2.
    float pull = gravity * glm::length(vec3(Owner().WorldMatrix()[1])), kept = std::exp(-drag * seconds);
    for (Particle& particle : live) {
        particle.lifeLeft -= seconds;
        particle.velocity *= kept;
        particle.velocity.y -= pull * seconds;
        particle.position += particle.velocity * seconds;
    }
    std::erase_if(live, [](const Particle& particle) { return particle.lifeLeft <= 0; });
    if (!playing) return;

    time += seconds;
    // Burst n is due at n times 0.15 seconds, so a frame that reaches 0.32 from the start releases
    // the first three at once.
    for (; nextBurst < bursts.size() && time >= float(nextBurst) * betweenBursts; nextBurst++)
        Scatter(bursts[nextBurst]);
    owed += rate * std::min(seconds, life);  // after a long frame the earlier ones are gone again
    Scatter(int(owed));
    // The fraction is carried over: at a rate of 10 and 0.016 seconds a frame, the seventh frame
    // brings 1.12, which makes one particle and leaves 0.12.
    owed -= std::floor(owed);
    // With bursts alone it ends by itself after the last one, and `Play` can start it again.
    playing = rate > 0 || nextBurst < bursts.size();
}

void Particles::Scatter(int count) {
    const mat4& world = Owner().WorldMatrix();
    bool flat = bool(Rect::Of(Owner()));
    float scale = glm::length(vec3(world[0]));
    if (scale <= 0) return;  // a sign that has no room, for now
    for (int i = 0; i < count; i++) {
        vec3 from = box * vec3(Between(-0.5f, 0.5f), Between(-0.5f, 0.5f), Between(-0.5f, 0.5f));
        float around = Between(0, 6.2832f), up = flat ? 0 : Between(0.2f, 1);  // on the ground nothing flies down
        // Shortened so that together with `up` the direction has length 1.
        vec2 side = vec2(std::sin(around), std::cos(around)) * std::sqrt(1 - up * up);
        vec3 way = flat ? vec3(world * vec4(side, 0, 0)) / scale : vec3(side.x, up, side.y);
        live.push_back({.position = world * vec4(from, 1),
                        .velocity = way * speed * scale * Between(0.5f, 1),
                        .lifeLeft = life * Between(0.75f, 1),
                        .picture = int(Between(0, 999))});
    }
}

void Particles::DrawOne(const Particle& particle, vec2 at, float size, CanvasRenderer& to) const {
    static const Ref<Sprite> ball = [] {
        Ref<Sprite> made = Make<Sprite>();
        made->shape = SpriteShape::Oval;
        return made;
    }();
    const Ref<Sprite>& picture = pictures.empty() ? ball : pictures[size_t(particle.picture) % pictures.size()];
    if (!picture) return;
    Color faded = color;
    // With a life of 2 seconds the fading starts when 0.6 are left; at 0.3 half the alpha remains.
    faded.a *= std::min(particle.lifeLeft / (life * fading), 1.0f);
    constexpr float paper = 0.6f;  // its height, in parts of its width
    // Counted in whole turns. The picture number shifts it, so that particles don't all turn in
    // step.
    float phase = particle.lifeLeft * turns + float(particle.picture) / 7;
    float height = turns > 0 ? size * paper * std::abs(std::sin(phase * 6.2832f)) : size;
    Box place{at.x - size / 2, at.y - height / 2, size, height};
    if (const Glyph* glyph = picture->Picture()) to.AddPicture(place, *glyph, faded);
    else to.AddPanel(place, *picture, faded);
}

void Particles::Draw(CanvasRenderer& to, const Box&) {
    // The pen already carries the place of the object, so world positions are brought back into
    // its own units.
    mat4 toOwn = glm::inverse(Owner().WorldMatrix());
    for (const Particle& particle : live) DrawOne(particle, vec2(toOwn * vec4(particle.position, 1)), size, to);
}

void Particles::DrawInWorld(CanvasRenderer& to) {
    const Camera* camera = Camera::Newest();
    if (!camera || running.Empty()) return;
    vec2 half = Canvas::WindowSize() / 2.0f;
    mat4 view = camera->View();
    to.SetPen({});
    running.Each([&](const Particles& one) {
        // Those with a rectangle are drawn by `Draw`, in their place among the graphics.
        if (one.live.empty() || Rect::Of(one.Owner())) return;
        // `camera->size` units fill half the height of the window: a particle of 0.5 at scale 1,
        // with a camera size of 6 and 1920 pixels, measures 80.
        float pixels = one.size * glm::length(vec3(one.Owner().WorldMatrix()[0])) * half.y / camera->size;
        // The view gives -1 to 1 across the window; 0 lands in its middle.
        for (const Particle& particle : one.live)
            one.DrawOne(particle, vec2(view * vec4(particle.position, 1)) * half + half, pixels, to);
    });
}
