/*
 * Leads live particles along curves to a counter on the screen, which answers arrivals with a
 * pulse and a sound. Targets list themselves while they are enabled; the effect looks for one of
 * its type that is showing and launches its magnets at it. Each magnet then sets the positions of
 * its particles in every late update and lets go of the target when none are left. Once no magnet
 * holds a target, the effect stops.
 */
#include "ui/magnet.h"

#include <algorithm>

#include "engine/base/random.h"
#include "engine/canvas/particles.h"
#include "engine/sound/sounds.h"
#include "engine/tween/tween.h"
#include "engine/world/running_list.h"
#include "ui/ui_element.h"

namespace {
RunningList<MagnetParticlesTarget> running;

// What a particle keeps in its `custom` values while it is led. All but the time is known once it sets out.
struct Flight {
    // A `begins` or `distance` of zero means not chosen yet, so a new particle has to come with
    // these values at zero.
    vec2 from, bend;
    float begins, speed, distance, unused;
};
Flight& FlightOf(Particle& particle) {
    static_assert(sizeof(Flight) == sizeof(particle.custom));
    return reinterpret_cast<Flight&>(particle.custom);
}

vec2 OnCurve(vec2 from, vec2 bend, vec2 to, float t) {
    return glm::mix(glm::mix(from, bend, t), glm::mix(bend, to, t), t);
}
}  // namespace

void MagnetParticlesTarget::OnEnable() { running.Add(*this); }
void MagnetParticlesTarget::OnDisable() { running.Remove(*this); }

Weak<MagnetParticlesTarget> MagnetParticlesTarget::Showing(MagnetParticlesTargetType type) {
    Weak<MagnetParticlesTarget> found;
    running.Each([&](MagnetParticlesTarget& one) {
        // Each match replaces the one before, so the last in the list wins.
        if (one.type == type && one.Owner().Above<UIElement>()->IsShowing()) found = one;
    });
    return found;
}

void MagnetParticlesTarget::OnParticleArrived() {
    // Arrivals during a pulse are passed over, their sounds too, so a dense stream does not pile
    // up.
    if (iconTween && iconTween->IsPlaying()) return;
    if (!iconTween) iconTween = TweenScale(*icon, icon->Scale() * 1.15f, 0.1f)->SetLoops(2, true);
    iconTween->Restart();
    if (!sounds.empty()) Sounds::PlayOnce(sounds[nextSound++ % sounds.size()]);
}

void MagnetParticles::Launch(MagnetParticlesTarget& at) {
    target = at;
    elapsedTime = 0;
}

void MagnetParticles::OnLateUpdate(float seconds) {
    if (!target) return;
    static Random chance{1};  // its own, so that what is only seen does not change what happens
    elapsedTime += seconds;
    Particles& particles = *Owner().Get<Particles>();
    vec2 to = target->icon->World().position;
    // The length of the matrix's first axis is the world size of one unit; it brings
    // `maxMagnetVelocity` to the scale of the positions.
    float pixels = glm::length(vec3(Owner().WorldMatrix()[0]));
    for (Particle& particle : particles.Live()) {
        particle.lifeLeft = particles.life;  // it ends by arriving
        Flight& flight = FlightOf(particle);
        // The small addition keeps the time above zero even without a delay; otherwise it would be
        // drawn again in every update.
        if (flight.begins <= 0) flight.begins = chance.Float(delay, std::max(delay, maxDelay)) + 1e-3f;
        float time = elapsedTime - flight.begins;
        if (time < 0) continue;
        if (flight.distance <= 0) {
            flight.from = particle.position;
            flight.bend = vec2(particle.position + particle.velocity * p1Factor);
            flight.speed = glm::length(particle.velocity);
            // At least 1, since the way is divided by it and a particle may start right on the
            // counter.
            flight.distance = std::max(glm::distance(flight.from, to), 1.f);
        }
        float speed = glm::mix(flight.speed, maxMagnetVelocity * pixels, std::min(time / accelerationTime, 1.f));
        // The share of the curve already flown, measured by the straight distance: 2 seconds at a
        // speed of 300 over 600 give 1, which is arrival.
        float way = time * speed / flight.distance;
        particle.position = vec3(OnCurve(flight.from, flight.bend, to, std::min(way, 1.f)), 0);
        if (way < 1) continue;
        particle.lifeLeft = -1;
        target->OnParticleArrived();
    }
    // Before the delay is over an empty list may only mean that the burst has not begun.
    if (elapsedTime > delay && particles.Live().empty()) target = nullptr;
}

void MagnetCashEffect::Play(const UiContext&) {
    Owner().SetActive(true);
    Weak<MagnetParticlesTarget> target = MagnetParticlesTarget::Showing(type);
    // With no counter to fly to, the effect ends before any magnet is launched.
    if (!target) return Stop();
    for (const Weak<MagnetParticles>& magnet : magnetParticles) magnet->Launch(*target);
}

void MagnetCashEffect::OnLateUpdate(float) {
    bool isFlying = std::ranges::any_of(magnetParticles, [](const auto& magnet) { return magnet->IsFlying(); });
    if (!isFlying) Stop();
}
