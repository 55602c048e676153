/*
 * Builds a random scene whose objects destroy, move, copy and switch each other from within their
 * own callbacks, to see that the engine survives it. The test adds objects and moves a finger for
 * 300 frames; callbacks, tweens, delays and subscriptions all lead back to `Meddle`, which either
 * creates an object or does something to two random ones. Objects are remembered weakly in one
 * global list, so any step may find that another has ended them.
 */
#include "engine/base/random.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/label.h"
#include "engine/canvas/layout.h"
#include "engine/content/register.h"
#include "engine/controls/button.h"
#include "engine/controls/scroll_view.h"
#include "engine/flow/task.h"
#include "engine/input/pointer_input.h"
#include "engine/tween/tween.h"
#include "engine/world/animator.h"
#include "engine/world/nav_agent.h"
#include "engine/world/trigger_volume.h"
#include "stage/stage.h"

namespace {

// Copies and new objects both stop at this count, or the scene would grow without end.
constexpr size_t most = 100;
std::vector<Weak<SceneObject>> all;
Subscriptions listening;

// The list must not be empty. The upper bound of `Int` is exclusive, as the index needs.
Weak<SceneObject> Any() { return all[Chance().Int(0, int(all.size()))]; }
void Meddle();

// Does something to somebody in each of its callbacks.
struct Meddler : Behaviour, IPointerPress, IPointerDrag {
    void OnAwake() override { Meddle(); }
    void OnEnable() override {
        Meddle();
        untilDisabled += After(0.05, Meddle);
        Work().Forget();
    }
    void OnStart() override { Meddle(); }
    void OnUpdate(float) override { Meddle(); }
    void OnDisable() override { Meddle(); }
    void OnDestroy() override { Meddle(); }
    void OnNewParent() override { Meddle(); }
    void OnPointerDown(PointerEvent) override { Meddle(); }
    void OnPointerExit(PointerEvent) override { Meddle(); }
    void OnDrag(PointerEvent) override { Meddle(); }
    Task<> Work() {
        co_await Delay(0.02);
        Meddle();
    }
};

template <class... Behaviours>
void Add(const Weak<SceneObject>& to) {
    ((to ? void(to->Add<Behaviours>()) : void()), ...);  // one of them may end it
}

void Create() {
    if (all.size() >= most) return;
    // One in eight becomes a root, as does one whose chosen parent has already ended.
    Weak<SceneObject> parent = all.empty() || Chance().Int(0, 8) == 0 ? nullptr : Any();
    // A copy, not a reference into the list: adding behaviours can run `Meddle`, which adds to the
    // list and erases from it.
    Weak<SceneObject> made = all.emplace_back(SceneObject::New("thing", parent.Get()));
    Add<Rect>(made);
    if (!parent) Add<Canvas, Raycaster>(made);
    constexpr void (*kinds[])(const Weak<SceneObject>&) = {Add<Label, Button>, Add<Label, ScrollView>, Add<LayoutGroup>,
                                                           Add<TriggerVolume>, Add<TriggerBody>,       Add<NavAgent>,
                                                           Add<Animator>};
    kinds[Chance().Int(0, int(std::size(kinds)))](made);
    // The object may have ended during the adding above, so it is asked again before each use.
    if (Weak<Rect> rect = made ? made->Get<Rect>() : nullptr) listening += rect->OnResize().Subscribe(Meddle);
    if (Weak<Label> label = made ? made->Get<Label>() : nullptr) listening += label->OnPreRender().Subscribe(Meddle);
    Add<Meddler>(made);
}

void MeddleWith(SceneObject& one, SceneObject& other) {
    // Picks anew at each call, and the `Ref` holds the behaviour while it is being changed.
    auto behaviour = [&] { return Ref(one.Behaviours()[Chance().Int(0, int(one.Behaviours().size()))]); };
    // Without behaviours the draw is 0 to 6, which leaves out the two cases that need one.
    switch (Chance().Int(0, one.Behaviours().empty() ? 7 : 9)) {
        case 0: return Destroy(one);
        case 1: return one.SetActive(!one.Active());
        // From -1 to 4, so also places that the object's siblings may not have.
        case 2: return one.SetSiblingIndex(Chance().Int(-1, 5));
        case 3: return void(TweenScale(one, vec3(2), 0.05f)->OnComplete(Meddle)->Play());
        case 4:
            if (Weak<Rect> rect = one.Get<Rect>()) rect->RebuildLayout();
            return;
        case 5:
            if (all.size() < most) all.push_back(Instantiate(one, {.parent = &other}));
            return;
        // Without this check an object could end up below its own child.
        case 6:
            if (!other.IsWithin(one)) one.SetParent(&other, Keep(Chance().Int(0, 2)));
            return;
        case 7: return behaviour()->SetEnabled(!behaviour()->Enabled());
        case 8: return Destroy(*behaviour());
    }
}

void Meddle() {
    static int depth = 0;
    // What is done here sets off callbacks that come back here. Depths 0 to 5 act, so at most six
    // calls are nested, and the seventh returns at once.
    if (depth > 5) return;
    depth++;
    // The dead go first, so that `Any` below gives living objects. Both are then held by a `Ref`,
    // as the first deed may end either of them.
    std::erase_if(all, [](const Weak<SceneObject>& one) { return !one; });
    if (all.empty() || Chance().Int(0, 4) == 0) Create();
    else MeddleWith(*Ref(Any().Get()), *Ref(Any().Get()));
    depth--;
}

}  // namespace

// The sanitizers watch. Another seed is another story: change it when you doubt.
TEST_F(Stage, SurvivesWhateverCallbacksDoToEachOther) {
    Register<Meddler>();
    Chance() = Random(7);
    for (int frame = 0; frame < 300; frame++) {
        Create();
        vec2 finger(Chance().Float(0, 540), Chance().Float(0, 960));
        // Down on frames 0, 4, 8, up on 3, 7, 11: each press lasts four frames and moves on each
        // of them.
        if (frame % 4 == 0) PointerInput::Down(finger);
        PointerInput::Move(finger);
        if (frame % 4 == 3) PointerInput::Up(finger);
        RunFrames(1, 1.0 / 30);
    }
    // Stopping the loop has to leave no root behind, whatever state the scene was in.
    Loop::Stop();
    EXPECT_TRUE(SceneObject::Roots().empty());
    // These globals outlive the test, so they are emptied by hand.
    listening.Clear();
    all.clear();
}
