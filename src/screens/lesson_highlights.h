#pragma once
#include "patients/needs.h"
#include "progression/tutorial_objects.h"
#include "ui/effects_manager.h"

// What lessons single out on the screens of the hospital, where the general kinds don't do.

// Beside a `SecurityPanel`: its needs stand still, and hygiene, which is low, lies above the dimmed ground.
class NeedProgressTutorialObject : public TutorialObject {
public:
    float hygieneRate = 0.3f, normalRate = 0.5f;
    Color tutorial = White, standard = White;  // of the plate of hygiene
    MORE_FIELDS(TutorialObject, hygieneRate, normalRate, tutorial, standard);
    void EnableObject(int) override;
    void DisableObject() override;

private:
    std::optional<PlacedOnTop> lifted;
};

// Somebody in the hospital: a sign hangs over him, and others step aside.
class SignTutorialObject : public TutorialObject {
public:
    AssetName<Template> sign;
    MORE_FIELDS(TutorialObject, sign);
    void EnableObject(int) override;
    void DisableObject() override;

private:
    Shown<WorldSpaceEffect> shown;
};

// Beside the `StaffScreen`: only scientists can be hired, and the list still scrolls.
class StaffScreenTutorialObject : public TutorialObject {
public:
    Weak<SceneObject> scroll;
    MORE_FIELDS(TutorialObject, scroll);
    void EnableObject(int) override;
    void DisableObject() override;

private:
    void LockOthers(bool on);
};

// Beside a `FacilityCollectionPanel`: shows a hand over one piece of equipment. The context is its place.
class FacilityCollectionTutorialObject : public PointerTutorialObject {
public:
    void EnableObject(int index) override;
};
