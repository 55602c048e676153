#pragma once
#include "ui/ui_element.h"

class Button;
class EntityBuilder;
class GridBuilder;
class Image;
class Label;

// Somebody of whom there is only one: his blueprint.
using SpecialPatient = Ref<EntityBuilder>;

// What is said about a special patient wherever he is shown, with the cards that change it.
class SpecialPatientInfoView : public Behaviour {
public:
    Weak<SceneObject> portrait;  // he stands here
    Weak<Label> title, hp, damage, subsidy;
    Weak<Label> description;  // where there is room for it
    Weak<Image> securityIcon;
    Weak<SceneObject> triangle;  // in a corner, with the need that he is hard on; without where a line says it
    Weak<Image> stat;
    FIELDS(portrait, title, hp, damage, subsidy, description, securityIcon, triangle, stat);
    void Show(const SpecialPatient& who);

private:
    void ShowBody(const SpecialPatient& who);
    SpecialPatient standing;
};

// One of the collection. A tap tells more about him; nobody has met the others yet.
class SpecialPatientPanel : public UIElement {
public:
    Weak<SpecialPatientInfoView> known;
    Weak<SceneObject> unknown;
    Weak<Button> buttonForPopup;
    MORE_FIELDS(UIElement, known, unknown, buttonForPopup);

private:
    void OnShow(const UiContext& context, TransitionMode) override;  // a `SpecialPatient`, or nobody
};

// All special patients there are: those who have ever come first, in that order.
class SpecialPatientsPanel : public UIElement {
public:
    static constexpr int Total = 15;
    Weak<GridBuilder> panels;
    Weak<SceneObject> nobody;  // says so before the first one
    MORE_FIELDS(UIElement, panels, nobody);
    static std::string CountText();  // "3/15"

private:
    void OnShow(const UiContext&, TransitionMode) override;
    void OnHide(TransitionMode) override;
    void ShowAll();
};

class SpecialPatientPopup : public ElementOf<SpecialPatient> {
public:
    Weak<SpecialPatientInfoView> info;
    Weak<Label> security;
    MORE_FIELDS(UIElement, info, security);
    ::UiElementType UiElementType() const override { return ::UiElementType::SpecialPatientsPopup; }

private:
    void OnShow(const SpecialPatient& who) override;
};
