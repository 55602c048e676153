/*
 * Fills small widgets that show a stat. The Show overloads of StatInfoGroup build on one another,
 * from the full info down to the bare text, and the last one switches the group on and hides the
 * change; only the full info brings the change back. FitName then shares out the width between
 * name and values.
 */
#include "modules/stat_widgets.h"

#include <algorithm>

#include "engine/canvas/image.h"
#include "engine/canvas/label.h"
#include "engine/canvas/rect.h"
#include "modules/ui_helper.h"

namespace {
void SetActive(const Weak<SceneObject>& object, bool on) {
    if (object) object->SetActive(on);
}
template <class T>
void SetActive(const Weak<T>& part, bool on) {
    if (part) part->Owner().SetActive(on);
}
}  // namespace

void StatInfoGroup::Show(const StatInfo& info) {
    Show(info.stat, UiHelper::Format(info.stat, info.current));
    if (!info.hasDelta || !deltaText) return;
    deltaText->Owner().SetActive(true);
    // A color set in the template wins over the general one for good or bad changes.
    const std::optional<Color>& own = UiHelper::IsGoodDelta(info.stat, info.delta) ? goodColor : badColor;
    deltaText->color = own.value_or(UiHelper::DeltaColor(info.stat, info.delta));
    deltaText->text = UiHelper::DeltaFormat(info.stat, info.delta);
    // Fitted a second time, because the change is visible now and takes room from the name.
    FitName();
}

void StatInfoGroup::Show(Stat stat, const std::string& text) {
    if (nameText) nameText->text = UiHelper::StatTitle(stat);
    Show(UiHelper::StatIcon(stat), text);
}

void StatInfoGroup::Show(const Ref<Sprite>& icon, const std::string& text) {
    statIcon->sprite = icon;
    Show(text);
}

void StatInfoGroup::Show(const std::string& text) {
    Owner().SetActive(true);
    SetActive(prefixDivider, true);
    SetActive(deltaText, false);
    currentText->text = text;
    FitName();
}

void StatInfoGroup::FitName() {
    bool isBesideValue = nameText && deltaText && Rect::Of(nameText->Owner())->position.y == 0;  // or above it
    if (!isBesideValue) return;
    constexpr float gap = 16, shortestChange = 62, margin = 24;  // units
    float values = currentText->PreferredWidth() + gap + margin;
    // In a group 400 wide with the name at 40, a value of 60 takes 100 with gap and margin. A
    // change of 50 counts as 62 and adds 78, which leaves 182 for the name. One that prefers 220
    // is shown, as it needs 176; one that prefers 240 needs 192 and is hidden.
    if (deltaText->Owner().Active()) values += std::max(deltaText->PreferredWidth(), shortestChange) + gap;
    Rect& name = *Rect::Of(nameText->Owner());
    float left = Rect::Of(Owner())->Size().x - name.position.x - values;
    name.SetSize(Axis::X, left);
    constexpr float readable = 0.8f;  // of its size; below that the icon speaks alone
    nameText->Owner().SetActive(left >= readable * nameText->PreferredWidth());
}

void StatInfoGroup::Hide() {
    SetActive(prefixDivider, false);
    Owner().SetActive(false);
}

void StatDefinitionGroup::Show(Stat stat) {
    if (stat == Stat::None) return Hide();
    Owner().SetActive(true);
    SetActive(prefixDivider, true);
    statIcon->sprite = UiHelper::StatIcon(stat);
    if (statNameText) statNameText->text = UiHelper::StatTitle(stat);
}

void StatDefinitionGroup::Hide() {
    SetActive(prefixDivider, false);
    Owner().SetActive(false);
}
