/*
 * Plays visual effects through the effects manager, or straight on a component, and checks where
 * they sit, how long they live and when their objects are used again. Most tests build a bare
 * scene object as the target, show an effect on it, let frames or seconds run and then count what
 * is still shown. The effects hang below the manager's own object, and a finished one is switched
 * off and kept for the next call. World positions are seen through one camera that the fixture
 * owns, so moving or resizing it changes what counts as visible.
 */
#include "core/scene/asset_pool.h"
#include "engine/canvas/label.h"
#include "engine/canvas/particles.h"
#include "engine/canvas/rect.h"
#include "engine/controls/button.h"
#include "engine/world/box_area.h"
#include "engine/world/camera.h"
#include "engine/world/renderer.h"
#include "stage/test_content.h"
#include "ui/angry_smile.h"
#include "ui/effects_manager.h"
#include "ui/interface_effects.h"
#include "ui/ui_test.h"
#include "ui/waypoints_effect.h"

using testing::ElementsAre;

namespace {

// A camera that looks down on the ground from above.
struct EffectsTest : UiTest {
    // The member initialisers run before this body, so the camera already exists although it is
    // declared further down.
    EffectsTest() {
        camera->Owner().SetLocal({{0, 50, 0}, Turn({90, 0, 0})});
        camera->size = 15;
    }
    static EffectsManager& Effects() { return *EffectsManager::Instance(); }
    // Counts what is shown at the moment; effects that were released still hang below the manager
    // but are switched off and left out. Inside the fixture this name hides the global Shown
    // handle, which is why tests write ::Shown for that one.
    template <class T>
    static int Shown() {
        return int(Effects().Owner().Below<T>(false).size());
    }
    Weak<Camera> camera = SceneObject::New("camera")->Add<Camera>();
    TestContent content;
};

}  // namespace

TEST_F(EffectsTest, LargerEquipmentGetsMoreStars) {
    Weak<SceneObject> burst = SceneObject::New("burst");
    Weak<FacilityUpgradeEffect> effect = burst->Add<FacilityUpgradeEffect>();
    effect->stars = burst->Add<Particles>();
    // These bounds have no height and so no volume: a measure by volume would give the sheet the
    // few stars of a small thing.
    effect->OnPlay(Bounds{vec3(0), {4, 0, 2}});  // a sheet of paper is large, too
    EXPECT_THAT(effect->stars->bursts, testing::ElementsAre(8, 8));
    effect->OnPlay(Bounds{vec3(0), vec3(0.5f)});
    EXPECT_THAT(effect->stars->bursts, testing::ElementsAre(4, 4));
}

TEST_F(EffectsTest, EffectsSayTextsAndNumbers) {
    Weak<SceneObject> effect = SceneObject::New("effect");
    Weak<SimpleTextVisualEffectHandler> handler = effect->Add<SimpleTextVisualEffectHandler>();
    handler->text = effect->Add<Label>();
    handler->OnPlay(25);
    EXPECT_EQ(handler->text->text, "25");
    handler->OnPlay(std::string("New"));
    EXPECT_EQ(handler->text->text, "New");
}

// The indicator is a canvas element, so its anchor has to be worked out again each frame from the
// target's place and the camera. The test changes both and then follows one effect object through
// release and reuse.
TEST_F(EffectsTest, IndicatorHangsOverWhatItBelongsTo) {
    Weak<SceneObject> patient = SceneObject::New("patient");
    ::Shown<WorldSpaceEffect> effect = Effects().Show("WaitingIndicator", *patient);
    Weak<SceneObject> object = effect->Owner();
    Rect& rect = *Rect::Of(*object);
    // Reads the camera when called, so the same check holds after the camera has moved or changed
    // its size.
    auto isOver = [&](vec3 point) {
        return glm::distance(rect.anchorMin, vec2(camera->ToViewport(point + effect->offset))) < 1e-4f;
    };
    RunFrames(1);
    EXPECT_TRUE(isOver({0, 0, 0}));
    EXPECT_EQ(effect->Owner().Scale().x, 2);  // the camera is at half the distance

    patient->SetPosition({3, 0, 5});
    camera->size = 30;
    RunFrames(1);
    EXPECT_TRUE(isOver({3, 0, 5}));
    EXPECT_EQ(effect->Owner().Scale().x, 1);

    // The target takes its indicator with it, but only once a frame has run.
    Destroy(*patient);
    RunFrames(1);
    EXPECT_EQ(Shown<WorldSpaceEffect>(), 0);
    // The released object is handed out again, so an old handle must go empty or it would stop
    // somebody else's effect.
    EXPECT_EQ(&Effects().Show("WaitingIndicator", vec3(0))->Owner(), object.Get());
    EXPECT_FALSE(effect);  // its first owner can't stop it any more
    Effects().Show("WaitingIndicator", vec3(1));
    Effects().ReleaseEffects();
    EXPECT_EQ(Shown<WorldSpaceEffect>(), 0);

    // 500 units to the side lies far outside a camera of size 30, so nothing is shown and the
    // handle comes back empty.
    EXPECT_FALSE(Effects().ShowIfVisible("WaitingIndicator", vec3(500, 0, 0)));
    EXPECT_TRUE(Effects().ShowIfVisible("WaitingIndicator", vec3(0)));
}

TEST_F(EffectsTest, NoSignSlidesBelowAKeyWhileOneLooksAround) {
    Weak<SceneObject> key = SceneObject::New("key", &*Manager().expandedSafe);
    Rect& place = *key->Add<Rect>();
    place.sizeDelta = vec2(300);
    key->Add<KeepsSignsAway>();
    ::Shown<WorldSpaceEffect> sign = Effects().Show("WaitingIndicator", vec3(0));
    sign->reach = 100;
    camera->size = 30;
    int seen = 0;
    // The sweep takes 64 frames, from -16 to 15.5, and carries the sign across the whole width of
    // the key.
    for (float at = -16; at < 16; at += 0.5f) {  // about a window in a second
        camera->Owner().SetPosition({at, 50, 0});
        RunFrames(1);
        Box box = Rect::Of(sign->Owner())->World(), other = place.World();
        // Only the horizontal extent counts, and a sign folded to no width is beside everything.
        bool isBeside = !box.width || box.x >= other.x + other.width || other.x >= box.x + box.width;
        EXPECT_TRUE(isBeside) << "with the camera at " << at;
        seen += sign->Form() != SignForm::Hidden;
    }
    // Without this count a sign that stayed hidden all the way would pass every check above.
    EXPECT_GT(seen, 30);
}

TEST_F(EffectsTest, CrossFaceGoesByItself) {
    Weak<SceneObject> patient = SceneObject::New("patient");
    // The times add up: at 0.1 seconds the face is off its middle, at 1.6 it has come to rest and
    // is still shown, at 2.1 it is gone, without anyone releasing it.
    AngrySmileEffect::ShowOver(*patient);
    RunSeconds(0.1);
    ASSERT_EQ(Shown<AngrySmileEffect>(), 1);
    SceneObject& face = Find("Icon");
    EXPECT_NE(face.Local().position.x, 0);
    RunSeconds(1.5);
    EXPECT_NEAR(face.Local().position.x, 0, 1e-3f);
    EXPECT_EQ(Shown<AngrySmileEffect>(), 1);
    RunSeconds(0.5);
    EXPECT_EQ(Shown<AngrySmileEffect>(), 0);
}

// The three modes differ in what happens when the target moves from 1 to 2: left alone the effect
// stays at 1, snapped it follows without becoming a child, parented it follows as a child. In each
// mode it is still there after 1 second and gone after 2.2.
TEST_F(EffectsTest, WorldEffectLivesAsLongAsItsInfoSays) {
    Weak<SceneObject> target = SceneObject::New("target");
    target->SetPosition({1, 0, 0});
    for (auto [mode, isPart, follows] : {std::tuple(PositionMode::LeaveItBe, false, false),
                                         {PositionMode::SnapToTarget, false, true},
                                         {PositionMode::ParentToTarget, true, true}}) {
        // The round before left the target at 2, so it goes back before the next effect is placed.
        target->SetPosition({1, 0, 0});
        Weak<WorldVisualEffect> effect =
            *WorldEffectInfo{.effect = "StarBurst", .positionMode = mode}.Show(*target, Bounds{});
        EXPECT_EQ(effect->Owner().Parent() == target, isPart);
        target->SetPosition({2, 0, 0});
        RunSeconds(1);
        EXPECT_EQ(effect->Owner().World().position.x, follows ? 2 : 1) << NameOf(mode);
        RunSeconds(1.2);
        EXPECT_FALSE(effect->Owner().Active()) << NameOf(mode);
    }
    EXPECT_FALSE((WorldEffectInfo{.effect = "StarBurst", .showOnlyIfVisible = true}.Show(vec3(500, 0, 0))));
    EXPECT_FALSE((WorldEffectInfo{.effect = "StarBurst", .chance = 0}.Show(vec3(0))));
    // A releaseAfter of 0 means no time limit, so only the end of the target ends this one.
    Weak<WorldVisualEffect> endless =
        *WorldEffectInfo{.effect = "StarBurst", .positionMode = PositionMode::SnapToTarget, .releaseAfter = 0}.Show(
            *target, Bounds{});
    RunSeconds(10, 0.5);
    EXPECT_TRUE(endless->Owner().Active());
    Destroy(*target);
    RunFrames(1);
    EXPECT_FALSE(endless->Owner().Active());
}

TEST_F(EffectsTest, BirdsGoRoundTheirPointsAtOneSpeed) {
    Weak<SceneObject> air = SceneObject::New("air");
    // Kept off while it is set up, because the loop starts when its object is switched on and
    // needs its effect, speed and points by then.
    air->SetActive(false);
    Weak<MoveByWaypointsEffect> loop = air->Add<MoveByWaypointsEffect>();
    loop->effect = "Flock";
    loop->speed = 2;
    auto add = [&](vec3 at) {
        loop->waypoints.push_back(SceneObject::New("point", &*air));
        loop->waypoints.back()->SetPosition(at);
    };
    add({10, 0, 0});
    air->SetActive(true);
    EXPECT_EQ(air->Children().size(), 1);  // there is nowhere to go

    air->SetActive(false);
    add({14, 0, 0});
    add({14, 0, 3});
    air->SetActive(true);
    // The flock is added after the points, so it is the last child; the points come before it.
    SceneObject& birds = *air->Children().back();
    // The sides are 4, 3 and 5 long, 12 in all, so a round at speed 2 takes 6 seconds. After 1
    // second the birds are 2 along, at (12, 0, 0); after 2.5 they are 5 along, one past the second
    // corner; after 6 they are back at the start, and a second later at (12, 0, 0) again.
    for (auto [seconds, at] :
         {std::pair(1.0, vec3(12, 0, 0)), {1.5, vec3(14, 0, 1)}, {3.5, vec3(10, 0, 0)}, {1, vec3(12, 0, 0)}}) {
        RunSeconds(seconds, 0.05);
        EXPECT_LT(glm::distance(birds.Local().position, at), 0.25f) << seconds;
    }
    EXPECT_GT((birds.Local().rotation * vec3(0, 0, 1)).x, 0);  // looks ahead
    loop->Stop();
    EXPECT_FALSE(birds.ActiveInHierarchy());
    vec3 rest = birds.Local().position;
    RunSeconds(1, 0.05);
    EXPECT_EQ(birds.Local().position, rest) << "the next one who takes them leads them";
}

TEST_F(EffectsTest, StarsCoverWhatIsNew) {
    Weak<SceneObject> room = SceneObject::New("room");
    auto add = [&](std::string name, vec3 at, vec3 size) {
        Weak<SceneObject> body = SceneObject::New(name, &*room);
        body->SetPosition(at);
        body->Add<Shapes>()->shapes = {{.size = size, .color = "#FFFFFF"}};
        body->Add<Renderer>();
    };
    add("Bed", {-2, 0, 0}, {2, 1, 4});
    add("Lamp", {2, 0, 0}, {1, 1, 1});
    add("BedShadow", {0, 0, 0}, {20, 1, 20});
    // Reads the boxes first and then lets 3 seconds pass, so the stars of one call are gone before
    // the next one is counted.
    auto boxes = [&] {
        std::vector<vec3> all;
        for (const Weak<Particles>& stars : Effects().Owner().Below<Particles>(false)) all.push_back(stars->box);
        RunSeconds(3, 0.5);
        return all;
    };
    // An upgrade gives each body its own stars. The shadow, 20 wide, gets none.
    Effects().ShowFacilityUpgrade(*room);
    EXPECT_THAT(boxes(), ElementsAre(vec3(2, 1, 4), vec3(1, 1, 1)));
    // Construction gives one box round all bodies: the bed reaches from -3 to -1 and the lamp from
    // 1.5 to 2.5, which makes 5.5 across. The shadow would have stretched it to 20.
    Effects().ShowConstructionEffect(*room, true);
    EXPECT_THAT(boxes(), ElementsAre(vec3(5.5f, 1, 4)));
    // A click area with this name takes the place of the measured bodies.
    SceneObject::New("ClickDispatcher", &*room)->Add<BoxArea>()->size = {9, 3, 9};
    Effects().ShowConstructionEffect(*room, true);
    EXPECT_THAT(boxes(), ElementsAre(vec3(9, 3, 9)));
}

// The click after 0.3 seconds is swallowed, the one after 0.5 is not. The swallowed click must not
// start the wait again, or the third, only 0.2 seconds later, would be swallowed too.
TEST_F(EffectsTest, ManyClicksGiveFewBursts) {
    Weak<SceneObject> object = SceneObject::New("key", &*Manager().expandedSafe);
    Weak<Button> button = object->Add<Button>();
    object->Add<EffectClickHandler>()->effect = {.root = object, .effect = "Sparks"};
    RunFrames(1);
    auto click = [&] {
        button->OnPointerDown({});
        button->OnPointerUp({});
        button->OnPointerClick({});
        return Shown<SimpleParticlesEffect>();
    };
    EXPECT_EQ(click(), 1);
    RunSeconds(0.3);
    EXPECT_EQ(click(), 1);
    RunSeconds(0.2);
    EXPECT_EQ(click(), 2);
    RunSeconds(1);
    EXPECT_EQ(Shown<SimpleParticlesEffect>(), 0);
}

// To look at: WARDKEEPER_PICTURES=folder build/test/wardkeeper_tests --gtest_filter=EffectsTest*
TEST_F(EffectsTest, LooksRightOverARoom) {
    quat rotation = Turn({45, 135, 0});
    vec3 kitchen(21, 0, -36);
    // Stepping back 500 units against the direction of view puts the kitchen in the middle of the
    // picture. Nothing is asserted in this test; it only keeps a picture for the eye.
    camera->Owner().SetLocal({kitchen - rotation * vec3(0, 0, 500), rotation});
    Weak<SceneObject> hospital = Instantiate(Content::Get<Template>("HospitalStage")->Root());
    Effects().Show("WaitingIndicator", kitchen);
    Effects().Show("WaitingIndicator", kitchen + vec3(5, 0, 5));
    Effects().ShowConstructionEffect(*hospital->Find("RoomKitchen"), true);
    RunSeconds(0.35);
    Look().Keep("Effects");
    Destroy(*hospital);
}
