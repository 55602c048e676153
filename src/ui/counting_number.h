#pragma once
#include "engine/scene/scene_object.h"

class Label;
class Tween;

// A sum that counts to each new value where everybody can see it, and ends with a little punch.
class CountingNumber : public Behaviour {
public:
    Weak<Label> text;
    bool grouped = true;  // "1,250"
    bool plus = false;    // "+300"
    FIELDS(text, grouped, plus);

    void SetValue(int to);     // counts from what is shown
    void ShowValue(int what);  // at once

private:
    void Write(double number);
    Ref<Tween> counting;
    float shown = 0;
    int value = 0;
};
