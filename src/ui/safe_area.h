#pragma once
#include "engine/canvas/rect.h"

// Screens may lose a strip at the top or bottom to a notch or a bar of the system. A desktop window has none of it.
namespace SafeAreaUtility {
void SetSafeArea(std::optional<Box> pixels);  // none: the whole window
int TopOffset();                              // whole units in a column 1080 wide
int BottomOffset();
int TopOffsetInUnits();  // in the window as it is, rounded up: for what starts below the notch
}  // namespace SafeAreaUtility

// Each changes its rectangle once, when it wakes.
class SafeAreaFitter : public Behaviour {  // down, below the notch
public:
    Weak<Rect> frame;
    FIELDS(frame);

private:
    void OnAwake() override;
};
class SafeAreaBottomFitter : public Behaviour {  // up, above the bar
public:
    Weak<Rect> frame;
    FIELDS(frame);

private:
    void OnAwake() override;
};
class SafeAreaExtender : public Behaviour {  // taller, behind the notch
public:
    Weak<Rect> frame;
    FIELDS(frame);

private:
    void OnAwake() override;
};
class DraftTopOffseter : public Behaviour {  // lower, by its upper edge alone
public:
    Weak<Rect> t;
    FIELDS(t);

private:
    void OnStart() override;
};
class SafeAreaRoot : public Behaviour {  // the parent's rectangle without both strips
    void OnAwake() override;
};
class SafeAreaTopRoot : public Behaviour {  // without the lower strip
    void OnAwake() override;
};
class SafeAreaBottomRoot : public Behaviour {  // without the upper strip
    void OnAwake() override;
};
