/*
 * Keeps signs in place over the world. Enabled signs and the counters that hold them off stand in
 * two lists, which ArrangeAll goes through: lost signs stop, Follow works out each tip, scale and
 * box, the board arranges all those that need a place, and Settle moves every active sign towards
 * the result. Play leaves a sign at scale zero until that has happened. What effects and targets
 * in general need for release and visibility is defined here too.
 */
#include "ui/world_space_effect.h"

#include "core/scene/asset_pool.h"
#include "engine/canvas/canvas.h"
#include "engine/world/camera.h"
#include "engine/world/running_list.h"
#include "ui/child_click.h"

namespace {
RunningList<WorldSpaceEffect> running;
RunningList<KeepsSignsAway> counters;

constexpr float growing = 0.12f;     // seconds from nothing to its size
constexpr float steppingAside = 14;  // how fast it goes to its new place

// Of a part of the sign, around the sign's tip.
Box BoxOf(const SceneObject& part, const SceneObject& sign, float scale) {
    // The sign's own box starts at its tip, while a part's box is shifted by where the part lies.
    // At scale 0.5 an x of -50 and a width of 100 become -25 and 50.
    Box box = Rect::Of(part)->Local();
    vec3 at = &part == &sign ? vec3(0) : part.Local().position;
    return {(box.x + at.x) * scale, (box.y + at.y) * scale, box.width * scale, box.height * scale};
}
}  // namespace

void VisualEffect::Release() {
    // From here on every `Shown` made earlier reads as none, whoever gets the object next.
    turn++;
    AssetPool::Instance()->Release(Owner());
}

bool EffectTarget::IsVisible() const {
    const Camera* camera = Camera::Newest();
    if (!camera) return false;
    vec3 at = camera->ToViewport(World().position);
    return at.x >= 0 && at.x <= 1 && at.y >= 0 && at.y <= 1;
}

// ---- its life

void WorldSpaceEffect::OnAwake() {
    if (auto trigger = Owner().Get<ObservablePointerClickWithinThresholdTrigger>())
        untilDestroyed += trigger->OnClick().Subscribe([this] {
            // The target is looked up at the tap, because a pooled sign stands over different
            // things in its life.
            if (const Weak<SceneObject>& object = target.Object())
                SendUp<IChildClickHandler<IClickDispatcher>>(*object,
                                                             [&](auto& handler) { handler.OnChildClick(*this); });
        });
}
void WorldSpaceEffect::OnEnable() { running.Add(*this); }
void WorldSpaceEffect::OnDisable() { running.Remove(*this); }

void WorldSpaceEffect::Play(const UiContext& context) {
    // Set before OnPlay, so that a Stop from within it takes effect and the check below sees it.
    // Without that check a released sign would be switched on again.
    isActive = isNew = true;
    OnPlay(context);
    if (!isActive) return;      // had nothing to show
    Owner().SetScale(vec3(0));  // until it has its place, later in this frame
    Owner().SetActive(true);
}

void WorldSpaceEffect::Stop() {
    // Cleared first, so that a Stop called from OnStop returns at once and the release happens
    // once.
    if (!std::exchange(isActive, false)) return;
    OnStop();
    Release();
}

// ---- its place

void WorldSpaceEffect::StopLost() {
    running.Each([](WorldSpaceEffect& effect) {
        if (effect.target.IsGone()) effect.Stop();
    });
}

void WorldSpaceEffect::ArrangeAll(float seconds) {
    const Camera* camera = Camera::Newest();
    if (!camera) return;
    static SignBoard board;  // like the lists, in memory that stays
    static std::vector<Sign*> signs;
    static std::vector<Box> taken;
    signs.clear();
    taken.clear();
    // Before any Follow, because a target whose object is gone reports the world's origin as its
    // place.
    StopLost();
    mat4 view = camera->View();
    float unit = Canvas::PixelsPerUnit();
    vec2 window = Canvas::WindowSize() / unit;
    running.Each([&](WorldSpaceEffect& effect) {
        if (effect.Follow(view, window, camera->size)) signs.push_back(&effect.sign);
    });
    counters.Each([&](const KeepsSignsAway& counter) {
        Box box = Rect::Of(counter.Owner())->World();
        // From pixels to canvas units, the measure that tips and window use.
        taken.push_back({box.x / unit, box.y / unit, box.width / unit, box.height / unit});
    });
    board.Arrange(signs, taken, window);
    running.Each([&](WorldSpaceEffect& effect) { effect.Settle(window, seconds); });
}

// True: it takes a place.
bool WorldSpaceEffect::Follow(const mat4& view, vec2 window, float cameraSize) {
    if (!isActive) return false;
    vec2 seen(view * vec4(target.World().position + offset, 1));
    sign.priority = priority;
    // From -1..1 to canvas units: 0.5 across a window 1200 wide is 0.75 * 1200 = 900.
    sign.tip = (seen * 0.5f + 0.5f) * window;
    sign.reach = reach;
    // With a reference of 30, a camera size of 60 gives 0.5 and one of 15 gives 2, before the
    // limits.
    scale = std::clamp(referenceOrthographicSize / cameraSize, minScale, maxScale);
    bool isReadable = scale >= readable;
    sign.whole = isReadable && hasMoreToSay ? BoxOf(whole ? *whole : Owner(), Owner(), scale) : Box{};
    sign.brief = isReadable && brief ? BoxOf(*brief, Owner(), scale) : Box{};
    if (!IsEmpty(sign.whole) || !IsEmpty(sign.brief)) return true;
    // Signs that take no place are not handed to the board, so their form and shift are set here.
    sign.form = isReadable && !brief ? SignForm::Whole : SignForm::Hidden;
    sign.aside = vec2(0);
    return false;
}

void WorldSpaceEffect::Settle(vec2 window, float seconds) {
    if (!isActive) return;
    // A new sign always goes through this, since its parts may still be as its last use left them.
    if (sign.form != shownForm || isNew) ShowForm();
    bool isSeen = sign.form != SignForm::Hidden;
    // Must come before `grown` and `isNew` change: a sign that was not on screen goes straight to
    // its place instead of sliding there.
    StepAside(seconds);
    // A frame of 0.03 seconds changes it by a quarter, so four such frames show or hide a sign.
    grown = std::clamp(grown + (isSeen ? seconds : -seconds) / growing, 0.f, 1.f);
    if (std::exchange(isNew, false)) grown = isSeen;  // at once
    Rect& rect = *Rect::Of(Owner());
    // The anchor carries the tip as a share of the window, which leaves only the step aside for
    // the position.
    rect.anchorMin = rect.anchorMax = sign.tip / window;
    rect.position = aside;
    if (vec3 size(scale * grown); Owner().Scale() != size) Owner().SetScale(size);
    if (tail && scale > 0) {
        float most = Rect::Of(Owner())->Size().x / 2 - 44;  // where its corners begin
        // Moves against the shift, in the sign's own scale: 30 aside at scale 0.5 asks for -60,
        // and a sign 200 wide stops it at -56.
        Rect::Of(*tail)->position.x = std::clamp(-aside.x / scale, -most, most);
    }
}

// Pressed against a key it stays there while the world goes on below, and so it does while it shrinks to nothing.
void WorldSpaceEffect::StepAside(float seconds) {
    vec2 moved = sign.tip - std::exchange(tipBefore, sign.tip), way = sign.aside - aside;
    // At least as fast as the tip moves, or a sign could fall behind a moving camera. With 10 to
    // go in 0.02 seconds the step is 2.8, but 4 if the tip moved 4.
    float length = glm::length(way), step = std::max(length * steppingAside * seconds, glm::length(moved));
    if (sign.form == SignForm::Hidden && grown > 0) aside -= moved;
    else if (isNew || grown <= 0 || length <= step) aside = sign.aside;
    else aside += way * (step / length);
}

// On its way to nothing it looks as it did.
void WorldSpaceEffect::ShowForm() {
    shownForm = sign.form;
    if (!brief || sign.form == SignForm::Hidden) return;
    // A change of form drops the size to 0.6 at most, so that the new form visibly grows in. A
    // sign with a brief form needs a whole one too.
    if (whole->Active() != (sign.form == SignForm::Whole)) grown = std::min(grown, 0.6f);
    whole->SetActive(sign.form == SignForm::Whole);
    brief->SetActive(sign.form == SignForm::Brief);
}

void KeepsSignsAway::OnEnable() { counters.Add(*this); }
void KeepsSignsAway::OnDisable() { counters.Remove(*this); }
