/*
 * Plays particle systems frame by frame and checks how many live, where they are and which pixels
 * they colour. The fixture puts a system either under a canvas, where positions are window pixels,
 * or into the world before a turned camera. Tests set fields on the returned pointer, let time
 * pass and read or change Live().
 */
#include "engine/canvas/particles.h"

#include "engine/canvas/canvas.h"
#include "engine/world/camera.h"
#include "stage/stage.h"

namespace {

struct ParticlesTest : Stage {
    ParticlesTest() : Stage({540, 960}) {}

    Weak<Particles> Put(SceneObject* parent) {
        Ref<SceneObject> object = SceneObject::Build("particles");
        if (parent) object->Add<Rect>();
        object->Add<Particles>();
        // The object enters the scene with its components already on it, so the system starts with
        // its defaults and the tests set bursts afterwards.
        SceneObject::Enter(object, parent);
        return object->Get<Particles>();
    }
    Weak<Particles> PutOnCanvas() {
        Weak<SceneObject> canvas = SceneObject::New("canvas");
        canvas->Add<Rect>()->anchorMax = vec2(1);
        canvas->Add<Canvas>();
        return Put(canvas.Get());
    }
    Weak<Particles> PutInWorld() {
        Weak<SceneObject> camera = SceneObject::New("camera");
        quat rotation = Turn({45, 135, 0});
        // 500 units back along its own view direction, so the camera looks at the origin, where
        // the particles are.
        camera->SetLocal({rotation * vec3(0, 0, -500), rotation});
        camera->Add<Camera>()->size = 10;
        return Put(nullptr);
    }
};

}  // namespace

TEST_F(ParticlesTest, BurstsComeOnceAndAStreamUntilItIsStopped) {
    Weak<Particles> particles = PutOnCanvas();
    particles->bursts = {8, 4};  // known only after it was switched on
    particles->Play();
    RunSeconds(0.1, 0.05);
    EXPECT_EQ(particles->Live().size(), 8u);
    RunSeconds(0.1, 0.05);
    EXPECT_EQ(particles->Live().size(), 12u);
    RunSeconds(1.2, 0.05);
    EXPECT_EQ(particles->Live().size(), 0u);

    particles->bursts.clear();
    particles->rate = 100;
    particles->Play();
    RunSeconds(0.5, 0.05);
    EXPECT_NEAR(float(particles->Live().size()), 50, 2);
    particles->Stop();
    RunSeconds(0.2, 0.05);
    EXPECT_GT(particles->Live().size(), 40u);  // the living ones finish
    RunSeconds(1, 0.05);
    EXPECT_EQ(particles->Live().size(), 0u);
}

TEST_F(ParticlesTest, MagnetSteersAndEndsThem) {
    Weak<Particles> particles = PutOnCanvas();
    particles->bursts = {5};
    particles->life = 100;
    RunFrames(1);
    for (Particle& one : particles->Live()) {
        EXPECT_NEAR(glm::distance(one.position, vec3(270, 480, 0)), 0, 5);  // window pixels
        one.position = {10, 20, 0};
        one.velocity = vec3(0);
        one.custom[1] = vec4(7);
    }
    // A spent life removes it at the next frame. The other four close the gap and must keep their
    // custom data; with no velocity and a life of 100 they stay exactly where they were put.
    particles->Live()[0].lifeLeft = -1;
    RunFrames(1);
    ASSERT_EQ(particles->Live().size(), 4u);
    EXPECT_EQ(particles->Live()[3].position, vec3(10, 20, 0));
    EXPECT_EQ(particles->Live()[3].custom[1], vec4(7));
}

TEST_F(ParticlesTest, AreSeenOnACanvasAndInTheWorld) {
    for (bool inWorld : {false, true}) {
        Weak<Particles> particles = inWorld ? PutInWorld() : PutOnCanvas();
        particles->bursts = {1};
        particles->speed = 0;
        particles->size = inWorld ? 2 : 100;
        particles->color = {1, 0, 0, 1};
        EXPECT_GT(Look().At({270, 480}).r, 0.9f) << inWorld;
        EXPECT_LT(Look().At({270, 480}).g, 0.1f) << inWorld;
        // 80 pixels off the centre, past the edge of the picture.
        EXPECT_LT(Look().At({270, 560}).r, 0.9f) << inWorld;
        Destroy(particles->Owner());
    }
}
