/*
 * Runs a label from the number in sight to a new one. `shown` follows the tween while `value`
 * already holds the goal, so a change midway counts on from the digits in sight.
 */
#include "ui/counting_number.h"

#include "engine/base/number_text.h"
#include "engine/canvas/label.h"
#include "engine/tween/tween.h"

void CountingNumber::Write(double number) {
    shown = float(number);
    text->text =
        (plus && number >= 1 ? "+" : "") + (grouped ? Grouped(std::trunc(number)) : std::to_string(ToInt(number)));
}

void CountingNumber::ShowValue(int what) {
    if (counting) counting->Pause();
    value = what;
    Write(what);
    text->Owner().SetScale(vec3(1));
}

void CountingNumber::SetValue(int to) {
    // Compared with the goal, not with the digits shown, so repeating a call midway lets the count
    // run on.
    if (to == value) return;
    if (counting) counting->Pause();
    value = to;
    Ref<Sequence> steps = Make<Sequence>(*this);
    steps->Append(TweenTo<float>(
                      *this, [this] { return shown; }, [this](float number) { Write(number); }, to, 0.6f)
                      ->SetEase(Ease::OutQuad));
    steps->Call([this] { ShowValue(value); });  // exactly, also where floats have gaps
    steps->Append(TweenScale(text->Owner(), vec3(1.05f), 0.08f));
    steps->Append(TweenScale(text->Owner(), vec3(1), 0.12f));
    counting = steps->Play();
}
