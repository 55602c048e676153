/*
 * Switches tagged things on the screen on and off for the lessons. Objects enter a shared list
 * when they start and leave it when they are destroyed, while a second list remembers which tags
 * are lit. The steps go through TutorialManager, which updates the lit tags and then calls the
 * objects present; one that starts later catches up from the lit tags in OnStart.
 */
#include "progression/tutorial_objects.h"

#include <algorithm>

#include "engine/canvas/image.h"
#include "engine/canvas/rect.h"
#include "engine/flow/loop.h"
#include "engine/tween/tween.h"
#include "ui/input_controller.h"

namespace {
std::vector<Weak<TutorialObject>> tutorialObjects;
// A tag enabled twice stands here twice, and a late object then gets both contexts in that order.
std::vector<std::pair<std::string, int>> lit;  // tags, and what is meant by each
}  // namespace

void TutorialObject::OnStart() {
    tutorialObjects.push_back(this);
    // Runs over a copy, so that an EnableObject that changes the lit tags cannot upset the loop.
    for (const auto& [tag, context] : std::vector(lit))  // a screen may come after the lesson has spoken of it
        if (tag == tutorialObjectTag) EnableObject(context);
}
void TutorialObject::OnDestroy() {
    std::erase(tutorialObjects, Weak(this));
    if (tutorialObjects.empty()) lit.clear();  // the whole interface has gone, and the lesson with it
}

std::vector<Weak<TutorialObject>> TutorialManager::GetTutorialObjects(std::string_view tag) {
    std::vector<Weak<TutorialObject>> found;
    for (const Weak<TutorialObject>& object : tutorialObjects)
        if (object && object->tutorialObjectTag == tag) found.push_back(object);
    return found;
}

void TutorialManager::Enable(const std::string& tag, int context) {
    // Noted before the objects are called: one that starts during the loop is not in the list
    // being walked, but finds its tag here.
    lit.emplace_back(tag, context);
    for (const Weak<TutorialObject>& object : GetTutorialObjects(tag)) object->EnableObject(context);
}

void TutorialManager::Disable(const std::string& tag) {
    std::erase_if(lit, [&](const auto& one) { return one.first == tag; });
    for (const Weak<TutorialObject>& object : GetTutorialObjects(tag)) object->DisableObject();
}

// Each Disable removes all entries of its tag, so the loop ends. The tag is copied because Disable
// erases the entry it comes from.
void TutorialManager::DisableAll() {
    while (!lit.empty()) Disable(std::string(lit.back().first));
}

void EnableTutorialObjectStep::Enter(SequenceSSM& machine) {
    TutorialManager::Enable(tutorialObjectTag, context);
    machine.StateCompleted(*this);
}

void DisableTutorialObjectStep::Enter(SequenceSSM& machine) {
    TutorialManager::Disable(tutorialObjectTag);
    machine.StateCompleted(*this);
}

// ---- kinds

void AllowedInputTutorialObject::EnableObject(int) {
    for (const Weak<SceneObject>& object : allowed) InputController::Instance()->AddAllowed(*object);
}
void AllowedInputTutorialObject::DisableObject() {
    for (const Weak<SceneObject>& object : allowed) InputController::Instance()->RemoveAllowed(*object);
}

void AnchoredPositionTutorialObject::EnableObject(int) {
    Rect& rect = *Rect::Of(Owner());
    // A slide back from an earlier DisableObject may still run and would pull the height away
    // again.
    PauseTweensOf(rect);
    rect.position.y = float(yOffsetTutorial);
}
void AnchoredPositionTutorialObject::DisableObject() {
    Rect& rect = *Rect::Of(Owner());
    TweenTo<float>(
        rect, [&rect] { return rect.position.y; }, [&rect](float y) { rect.position.y = y; }, float(yOffsetDefault),
        transitionTime)
        ->Play();
}

void PointerTutorialObject::EnableObject(int) {
    // Enabling twice must leave neither two hands nor two delays.
    DisableObject();
    auto show = [this] { pointer = Instantiate(pointerTemplate->Root(), {.parent = &*pointerRoot}); };
    if (delay > 0) later = After(delay, show);
    else show();
}
void PointerTutorialObject::DisableObject() {
    // Ends a delay that still runs, or a hand would appear after the lesson has moved on.
    later.End();
    if (pointer) Destroy(*pointer);
}
void PointerTutorialObject::OnDestroy() {
    DisableObject();  // the hand may hang elsewhere
    TutorialObject::OnDestroy();
}

void SwapSpritesTutorialObject::EnableObject(int) { picture->sprite = tutorial; }
void SwapSpritesTutorialObject::DisableObject() { picture->sprite = standard; }
