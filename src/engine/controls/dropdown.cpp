/*
 * Builds the list's items on each opening and destroys them on closing. `items` doubles as the
 * open state, and `whileOpen` holds the subscriptions that end with the list.
 */
#include "engine/controls/dropdown.h"

#include "engine/canvas/label.h"
#include "engine/controls/button.h"
#include "engine/scene/instantiate.h"

void Dropdown::OnAwake() {
    if (list) list->SetActive(false);
}

void Dropdown::OnPointerClick(PointerEvent) {
    if (!AnswersPointer(Owner())) return;
    if (items.empty()) Open();
    else Close();
}

void Dropdown::Open() {
    if (!list || !item) return;
    for (int i = 0; i < int(options.size()); i++) {
        Weak<SceneObject> made = Instantiate(item->Owner(), {.parent = item->Owner().Parent().Get()});
        items.push_back(made);
        for (const Weak<Label>& label : made->Below<Label>(true)) label->text = options[i];
        Weak<Toggle> toggle = made->Get<Toggle>();
        // Written directly and before subscribing, so marking the current choice neither calls Set
        // nor closes the list.
        toggle->value = i == value;
        whileOpen += toggle->OnChange().Subscribe([this, i] {
            Set(i);
            Close();
        });
        made->SetActive(true);
    }
    if (outside) whileOpen += outside->OnClick().Subscribe([this] { Close(); });
    list->SetActive(true);
}

void Dropdown::Close() {
    whileOpen.Clear();
    // Emptied before the items are destroyed, so IsOpen is already false meanwhile.
    for (const Weak<SceneObject>& made : std::exchange(items, {}))
        if (made) Destroy(*made);
    if (list) list->SetActive(false);
}

void Dropdown::Show() {
    if (caption && value >= 0 && value < int(options.size())) caption->text = options[value];
}
