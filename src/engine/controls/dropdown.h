#pragma once
#include "engine/controls/toggle.h"

class Button;
class Label;

// Chooses one of several texts from a list that opens on a click. The items of the open list are toggles, on for the
// chosen one.
class Dropdown : public ValueControl<int>, public IPointerClick {
public:
    std::vector<std::string> options;
    Weak<Label> caption;     // shows the chosen text
    Weak<SceneObject> list;  // switched on while open
    Weak<Toggle> item;       // in the list, switched off: copied for each option, with a label in it
    Weak<Button> outside;    // closes the list
    FIELDS(value, options, caption, list, item, outside);

    void OnPointerClick(PointerEvent) override;
    bool IsOpen() const { return !items.empty(); }
    void Close();

protected:
    void OnAwake() override;
    void OnDisable() override { Close(); }

private:
    void Show() override;
    void Open();
    std::vector<Weak<SceneObject>> items;
    Subscriptions whileOpen;
};
