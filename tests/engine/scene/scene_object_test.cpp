/*
 * Checks the life of scene objects: trees are built asleep, copied, switched, moved and destroyed,
 * and the callbacks made on the way are compared. Teller behaviours write each callback into a
 * shared story, so the order between parent and children is part of what is expected. Weak handles
 * turn false when their target is destroyed, which is how the tests see that something is gone.
 * Several tests change the tree from inside its own callbacks and expect everybody concerned to be
 * told exactly once.
 */
#include "engine/scene/scene_object.h"

#include "engine/base/null_reference.h"
#include "engine/content/register.h"
#include "engine/scene/instantiate.h"
#include "engine/scene/singleton.h"
#include "stage/engine_test.h"

using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsEmpty;

namespace {

std::vector<std::string> story;

// Has nothing to do with Behaviour, so the look-ups can be tried with an unrelated interface. The
// virtual destructor makes it polymorphic.
struct IGreets {
    virtual ~IGreets() = default;
};

struct Teller : Behaviour, IGreets {
    void Tell(const char* what) { story.push_back(Owner().Name() + " " + what); }
    void OnAwake() override { Tell("wakes"); }
    void OnEnable() override { Tell("on"); }
    void OnStart() override { Tell("starts"); }
    void OnUpdate(float) override {
        // Silent unless asked for, or each frame would add lines to stories about waking and
        // starting.
        if (updates) Tell("updates");
        if (onUpdate) onUpdate();
    }
    void OnDisable() override { Tell("off"); }
    void OnDestroy() override { Tell("ends"); }
    bool updates = false;
    std::function<void()> onUpdate;
    Weak<Teller> friendInTree;
    int price = 0;
    // Names the members that a copy is expected to carry over; updates and onUpdate are not among
    // them.
    FIELDS(price, friendInTree);
};

struct SceneObjectTest : EngineTest {
    SceneObjectTest() {
        // Instantiate throws for a behaviour type that is not registered, so this must come before
        // any test copies a Teller.
        Register<Teller>();
        story.clear();
    }
    // Parent with two children, asleep.
    Ref<SceneObject> Family() {
        Ref<SceneObject> parent = SceneObject::Build("parent");
        for (const char* name : {"a", "b"}) parent->Adopt(SceneObject::Build(name));
        parent->Add<Teller>();
        // Runs after the parent has its Teller, since each child stores a link to it. The link
        // stays inside the tree when the family is copied, but leads out of it when a child is
        // copied alone.
        for (const Ref<SceneObject>& child : parent->Children())
            child->Add<Teller>()->friendInTree = parent->Get<Teller>();
        return parent;
    }
};

}  // namespace

TEST_F(SceneObjectTest, TreeWakesBeforeItIsEnabledAndStartsWithTheNextFrame) {
    Ref<SceneObject> family = Family();
    EXPECT_THAT(story, IsEmpty());
    // The original stays asleep, so all lines come from the copy. Everyone wakes before the first
    // is enabled, and starting waits for a frame.
    Weak<SceneObject> copy = Instantiate(*family);
    EXPECT_THAT(story, ElementsAre("parent wakes", "a wakes", "b wakes", "parent on", "a on", "b on"));
    story.clear();
    RunFrames(2);
    EXPECT_THAT(story, ElementsAre("parent starts", "a starts", "b starts"));

    story.clear();
    // Off and on again within one frame gives both rounds of calls, but nobody wakes or starts a
    // second time.
    copy->SetActive(false);
    copy->SetActive(true);
    RunFrames(1);
    EXPECT_THAT(story, ElementsAre("parent off", "a off", "b off", "parent on", "a on", "b on"));

    story.clear();
    // Taken before the destruction, to see that a handle to a child's behaviour is emptied as
    // well.
    Weak<Teller> child = copy->Children()[0]->Get<Teller>();
    Destroy(*copy);
    EXPECT_THAT(story, ElementsAre("parent off", "a off", "b off", "parent ends", "a ends", "b ends"));
    EXPECT_FALSE(copy);
    EXPECT_FALSE(child);
    // Holds although the original family still exists, so a tree that was only built does not
    // count among the roots.
    EXPECT_THAT(SceneObject::Roots(), IsEmpty());
}

TEST_F(SceneObjectTest, CopyPointsIntoItselfAndKeepsItsValues) {
    Ref<SceneObject> family = Family();
    family->Children()[0]->Get<Teller>()->price = 7;
    Weak<SceneObject> copy = Instantiate(*family, {.asleep = true});
    EXPECT_THAT(story, IsEmpty());
    Weak<Teller> child = copy->Children()[0]->Get<Teller>();
    EXPECT_EQ(child->price, 7);
    // The original's link led to the original parent; in the copy it must lead to the copied one.
    EXPECT_EQ(child->friendInTree, copy->Get<Teller>());
    // The linked parent is not part of this copy, so the link has to stay with the original.
    Weak<SceneObject> lone = Instantiate(*family->Children()[0]);
    EXPECT_EQ(lone->Get<Teller>()->friendInTree, family->Get<Teller>());
}

TEST_F(SceneObjectTest, BehavioursUpdateOldestFirstAndMayDestroyTheirObject) {
    Weak<SceneObject> late = SceneObject::New("older");
    // Its Teller is created first but enabled a frame later than the other. Updates must go by age
    // and not by the moment of enabling.
    late->SetActive(false);
    late->Add<Teller>()->updates = true;
    Weak<SceneObject> early = SceneObject::New("younger");
    Weak<Teller> young = early->Add<Teller>();
    young->updates = true;
    RunFrames(1);
    late->SetActive(true);
    RunFrames(1);
    story.clear();
    young->onUpdate = [&] {
        Destroy(*early);
        // Asked while the update of the destroyed behaviour is still running: the handle must
        // already be empty when Destroy returns.
        story.push_back(young ? "still there" : "gone");
    };
    RunFrames(1);
    EXPECT_THAT(story, ElementsAre("older updates", "younger updates", "younger off", "younger ends", "gone"));
    RunFrames(1);
    EXPECT_EQ(story.back(), "older updates");
}

TEST_F(SceneObjectTest, DisabledBehaviourWakesButIsNotEnabled) {
    Ref<SceneObject> family = Family();
    // Set on the sleeping original and carried over to the copy, whose parent wakes without being
    // enabled. The children are enabled regardless, as only a behaviour is disabled and not its
    // object.
    family->Get<Teller>()->SetEnabled(false);
    Weak<SceneObject> copy = Instantiate(*family);
    EXPECT_THAT(story, ElementsAre("parent wakes", "a wakes", "b wakes", "a on", "b on"));
    copy->Get<Teller>()->SetEnabled(true);
    EXPECT_EQ(story.back(), "parent on");
}

TEST_F(SceneObjectTest, LookUpsCountBasesAndInterfaces) {
    // The family is a temporary that is gone after this statement, so the copy has to stand on its
    // own.
    Weak<SceneObject> copy = Instantiate(*Family());
    copy->Children()[0]->SetActive(false);
    // The flag tells whether switched-off objects count: without them the parent and b are found,
    // with them also a.
    EXPECT_EQ(copy->Below<IGreets>(false).size(), 2u);
    EXPECT_EQ(copy->Below<IGreets>(true).size(), 3u);
    // The search upward begins at the object itself, so it finds b's own Teller and not the
    // parent's.
    EXPECT_TRUE(copy->Children()[1]->Above<Behaviour>() == copy->Children()[1]->Get<Teller>());
    Weak<IGreets> watched = copy->Get<IGreets>();
    EXPECT_TRUE(FindFirst<IGreets>() == watched);
    Destroy(*copy);
    EXPECT_FALSE(watched);
    // Using an emptied handle throws an error that can be caught instead of reading a dead object.
    EXPECT_THROW((void)*watched, NullReference);
}

TEST_F(SceneObjectTest, ReparentingKeepsTheWorldPoseOrTheLocalOne) {
    Weak<SceneObject> parent = SceneObject::New("parent"), child = SceneObject::New("child");
    parent->SetLocal({{10, 0, 0}, Turn({0, 90, 0})});
    parent->SetScale(vec3(2));
    child->SetPosition({10, 0, 4});
    child->SetParent(parent.Get(), Keep::World);
    EXPECT_NEAR(glm::distance(child->World().position, vec3(10, 0, 4)), 0, 1e-4);
    // The child is (0, 0, 4) away from the parent; undoing the quarter turn makes that (-4, 0, 0),
    // and dividing by the scale of 2 gives (-2, 0, 0). The scale likewise becomes 1 / 2.
    EXPECT_NEAR(glm::distance(child->Local().position, vec3(-2, 0, 0)), 0, 1e-4);
    EXPECT_NEAR(child->Scale().x, 0.5, 1e-4);
    // Keeps the local numbers, so the -2 is now read as a world position.
    child->SetParent(nullptr, Keep::Local);
    EXPECT_NEAR(child->World().position.x, -2, 1e-4);
    parent->SetPosition({0, 5, 0});
    child->SetParent(parent.Get(), Keep::Local);
    EXPECT_NEAR(child->World().position.y, 5, 1e-4);
    // An object below its own child would close the tree into a loop.
    EXPECT_THROW(parent->SetParent(child.Get(), Keep::Local), Error);
}

namespace {
struct Boss : SingletonBehaviour<Boss> {};
struct Listener : Behaviour {
    int heard = 0;
};
}  // namespace

TEST_F(SceneObjectTest, SecondSingletonDestroysOnlyItself) {
    Weak<SceneObject> first = SceneObject::New("first"), second = SceneObject::New("second");
    first->Add<Boss>();
    second->Add<Boss>();
    EXPECT_TRUE(Boss::Instance() == first->Get<Boss>());
    // Only the surplus behaviour is gone; the object it was added to lives on.
    EXPECT_FALSE(second->Get<Boss>());
    EXPECT_TRUE(second);
    Destroy(*first);
    EXPECT_FALSE(Boss::Instance());
}

TEST_F(SceneObjectTest, UpwardEventStopsAtTheNearestObjectThatHearsIt) {
    Weak<SceneObject> parent = SceneObject::New("parent"), child = SceneObject::New("child", parent.Get());
    Weak<Listener> far = parent->Add<Listener>(), one = child->Add<Listener>(), two = child->Add<Listener>();
    // Both Listeners on the child hear the first event, and the parent does not. Once those two
    // are disabled the event climbs further, so each of the three ends up with one.
    auto send = [&] { return SendUp<Listener>(*child, [](Listener& listener) { listener.heard++; }); };
    EXPECT_TRUE(send());
    one->SetEnabled(false);
    two->SetEnabled(false);
    EXPECT_TRUE(send());
    // The extra parentheses keep the macro from splitting its arguments at the commas inside the
    // braces.
    EXPECT_THAT((std::vector{one->heard, two->heard, far->heard}), ElementsAre(1, 1, 1));
}

namespace {
// Does what it is told from inside its own callbacks.
struct Meddler : Behaviour {
    // Empty unless a test fills them, and checked before each call because calling an empty
    // std::function throws.
    std::function<void(Meddler&)> onDisable, onDestroy, onNewParent;
    void OnDisable() override {
        if (onDisable) onDisable(*this);
    }
    void OnDestroy() override {
        if (onDestroy) onDestroy(*this);
    }
    void OnNewParent() override {
        if (onNewParent) onNewParent(*this);
    }
};
}  // namespace

TEST_F(SceneObjectTest, WhateverACallbackDoesEverybodyIsToldOfTheirEndOnce) {
    struct Case {
        const char* name;
        std::function<void(Meddler&)> onDisable, onDestroy;
    };
    auto destroySelf = [](Meddler& self) { Destroy(self); };
    auto destroyOwner = [](Meddler& self) { Destroy(self.Owner()); };
    // Moves the child out of the dying tree. It is still expected to be told of its end, and no
    // root may remain.
    auto flee = [](Meddler& self) { self.Owner().Children()[0]->SetParent(nullptr, Keep::World); };
    auto addChild = [](Meddler& self) { SceneObject::New("late", &self.Owner())->Add<Teller>(); };
    const Case cases[] = {
        {"destroys itself on disable", destroySelf, {}},      {"destroys itself on destroy", {}, destroySelf},
        {"destroys its object on disable", destroyOwner, {}}, {"destroys its object on destroy", {}, destroyOwner},
        {"lets a child flee on disable", flee, {}},           {"lets a child flee on destroy", {}, flee},
        {"makes a child on disable", addChild, {}},           {"makes a child on destroy", {}, addChild}};
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        Weak<SceneObject> parent = SceneObject::New("parent"), child = SceneObject::New("child", parent.Get());
        Weak<Meddler> meddler = parent->Add<Meddler>();
        meddler->onDisable = one.onDisable;
        meddler->onDestroy = one.onDestroy;
        parent->Add<Teller>();
        child->Add<Teller>();
        story.clear();
        Destroy(*parent);
        // Removes what the late child says except its off line, so one list of expected lines
        // serves all the cases.
        std::erase_if(story,
                      [](const std::string& line) { return line.starts_with("late") && !line.ends_with("off"); });
        std::vector<std::string> told{"parent off", "child off", "parent ends", "child ends"};
        // A child made while the parent is being disabled must itself be told off, after the first
        // child and before anyone ends.
        if (one.onDisable && std::string_view(one.name).starts_with("makes")) told.insert(told.begin() + 2, "late off");
        EXPECT_THAT(story, ElementsAreArray(told));
        EXPECT_THAT(SceneObject::Roots(), IsEmpty());
    }
}

TEST_F(SceneObjectTest, ANewParentIsToldToAllWhateverTheyDoAboutIt) {
    Weak<SceneObject> parent = SceneObject::New("parent"), child = SceneObject::New("child");
    int told = 0;
    for (int i = 0; i < 3; i++)
        child->Add<Meddler>()->onNewParent = [&](Meddler& self) {
            told++;
            // Each of the three removes itself while the object is still going through its
            // behaviours, and none of the others may be skipped because of that.
            Destroy(self);
        };
    child->SetParent(parent.Get(), Keep::Local);
    EXPECT_EQ(told, 3);
}

namespace {
struct Stranger : Behaviour {};  // never registered
}  // namespace

TEST_F(SceneObjectTest, AFailedCopyLeavesNoTrace) {
    Weak<SceneObject> original = SceneObject::New("original"), other = SceneObject::New("other");
    // A link from outside into the original, used below to look for leftovers of the failed copy.
    other->Add<Teller>()->friendInTree = original->Add<Teller>();
    // Added after the Teller, and not copyable because its type is unregistered.
    original->Add<Stranger>();
    EXPECT_THROW(Instantiate(*original), Error);
    // If the failed attempt left behind a note of which copy stands for the original Teller, this
    // link would be led there instead of to the original.
    EXPECT_TRUE(Instantiate(*other)->Get<Teller>()->friendInTree == original->Get<Teller>());
}
