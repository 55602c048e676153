/*
 * Lets won cash fly as particles from an effect to the counter that shows the cash, and checks the
 * flight, the pulse of the counter and the reuse of the effect. The fixture registers a counter as
 * the target for cash but leaves it hidden, and a win finds a target only after the counter is
 * shown.
 */
#include "ui/magnet.h"
#include "engine/canvas/particles.h"
#include "engine/canvas/rect.h"
#include "ui/interface_effects.h"
#include "ui/ui_test.h"

namespace {

struct Counter : UIElement {
    void OnShow(const UiContext&, TransitionMode) override {}
};

struct MagnetTest : UiTest {
    MagnetTest() {
        counter = SceneObject::New("counter", &*Manager().expandedSafe)->Add<Counter>();
        counter->Owner().Add<Rect>()->position = {-300, 700};
        Weak<MagnetParticlesTarget> target = counter->Owner().Add<MagnetParticlesTarget>();
        target->type = MagnetParticlesTargetType::Cash;
        target->icon = counter->Owner();
    }
    // Gives back the newest cash effect on show, or null if the win started none.
    Weak<MagnetCashEffect> Win() {
        UiEffectInfo{.root = Manager().expandedSafe, .effect = "FlyingCash"}.Show();
        auto shown = Manager().Owner().Below<MagnetCashEffect>(false);
        return shown.empty() ? nullptr : shown.back();
    }
    Weak<Counter> counter;
};

}  // namespace

TEST_F(MagnetTest, WinningsFlyToTheirCounter) {
    EXPECT_FALSE(Win());  // nobody sees one
    counter->Show();
    Weak<MagnetCashEffect> effect = Win();
    ASSERT_TRUE(effect);
    Particles& particles = *effect->Owner().Get<Particles>();
    vec2 to = counter->Owner().World().position;
    RunSeconds(0.1);
    EXPECT_EQ(particles.Live().size(), 10);
    // Counts only the moments the counter grows past 1.05, so a pulse that lasts several frames
    // counts once.
    int pulses = 0;
    bool wasLarge = false;
    EXPECT_TRUE(RunUntil(
        [&] {
            for (const Particle& particle : particles.Live())
                EXPECT_LT(glm::distance(vec2(particle.position), to), 1000);
            bool isLarge = counter->Owner().Scale().x > 1.05f;
            pulses += isLarge && !wasLarge;
            wasLarge = isLarge;
            return !effect->Owner().Active();
        },
        3));
    EXPECT_GT(pulses, 1);
    RunSeconds(0.3);
    EXPECT_FLOAT_EQ(counter->Owner().Scale().x, 1);
    // The finished effect is taken again and must start with a full set of 10 particles.
    EXPECT_EQ(Win(), effect);  // used again
    RunSeconds(0.1);
    EXPECT_EQ(particles.Live().size(), 10);
    // With its target gone, the effect has to end in mid flight.
    Destroy(counter->Owner());
    RunFrames(2);
    EXPECT_FALSE(effect->Owner().Active());
}
