/*
 * Runs Register for each control class, which builds a default sample of it to collect its fields,
 * so each needs a default constructor.
 */
#include "engine/controls/controls.h"

#include "engine/canvas/label.h"
#include "engine/content/register.h"
#include "engine/controls/button.h"
#include "engine/controls/dropdown.h"
#include "engine/controls/scroll_view.h"
#include "engine/controls/slider.h"
#include "engine/controls/toggle.h"

void Controls::RegisterTypes() {
    Register<Button>();
    Register<Toggle>();
    Register<ToggleGroup>();
    Register<Slider>();
    Register<Dropdown>();
    Register<ScrollView>();
}
