#pragma once
#include "core/state_machines/states.h"
#include "engine/content/content.h"
#include "ui/lesson_tags.h"
#include "ui/place_on_top.h"

class Image;
class Sprite;

// Something on the screen that lessons single out by its tag, together with all others of the same tag.
class TutorialObject : public Behaviour {
public:
    LessonTag tutorialObjectTag;
    FIELDS(tutorialObjectTag);
    virtual void EnableObject(int context) = 0;  // the context tells those that hold several things which one is meant
    virtual void DisableObject() = 0;

protected:
    void OnStart() override;
    void OnDestroy() override;
};

namespace TutorialManager {
std::vector<Weak<TutorialObject>> GetTutorialObjects(std::string_view tag);  // in the order in which they came
void Enable(const std::string& tag, int context);
void Disable(const std::string& tag);
void DisableAll();  // whatever a lesson has left on
}  // namespace TutorialManager

class EnableTutorialObjectStep : public InstantState {
public:
    LessonTag tutorialObjectTag;
    int context = -1;
    FIELDS(tutorialObjectTag, context);
    void Enter(SequenceSSM& machine) override;
};
class DisableTutorialObjectStep : public InstantState {
public:
    LessonTag tutorialObjectTag;
    FIELDS(tutorialObjectTag);
    void Enter(SequenceSSM& machine) override;
};

// ---- kinds

// Lets touches through while input is locked.
class AllowedInputTutorialObject : public TutorialObject {
public:
    std::vector<Weak<SceneObject>> allowed;
    MORE_FIELDS(TutorialObject, allowed);
    void EnableObject(int) override;
    void DisableObject() override;
};

// Jumps to another height, and slides back.
class AnchoredPositionTutorialObject : public TutorialObject {
public:
    int yOffsetDefault = 0, yOffsetTutorial = 0;
    float transitionTime = 0.3f;  // seconds
    MORE_FIELDS(TutorialObject, yOffsetDefault, yOffsetTutorial, transitionTime);
    void EnableObject(int) override;
    void DisableObject() override;
};

// Shows a hand.
class PointerTutorialObject : public TutorialObject {
public:
    Weak<SceneObject> pointerRoot;
    Ref<Template> pointerTemplate;
    float delay = -1;  // seconds
    MORE_FIELDS(TutorialObject, pointerRoot, pointerTemplate, delay);
    void EnableObject(int) override;
    void DisableObject() override;

private:
    void OnDestroy() override;
    Weak<SceneObject> pointer;
    Subscription later;
};

// Lies above the dimmed ground of a message.
class SeparateCanvasTutorialObject : public TutorialObject {
public:
    void EnableObject(int) override { lifted.emplace(Owner()); }
    void DisableObject() override { lifted.reset(); }

private:
    std::optional<PlacedOnTop> lifted;
};

class SwapSpritesTutorialObject : public TutorialObject {
public:
    Weak<Image> picture;
    Ref<Sprite> tutorial, standard;
    MORE_FIELDS(TutorialObject, picture, tutorial, standard);
    void EnableObject(int) override;
    void DisableObject() override;
};

class ToggleTutorialObject : public TutorialObject {
public:
    Weak<Behaviour> component;
    bool enabledWhenTutorial = false;
    MORE_FIELDS(TutorialObject, component, enabledWhenTutorial);
    void EnableObject(int) override { component->SetEnabled(enabledWhenTutorial); }
    void DisableObject() override { component->SetEnabled(!enabledWhenTutorial); }
};
