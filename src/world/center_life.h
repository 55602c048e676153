#pragma once

// What runs while the player is in its center: a controller that the center's blueprint lists, or one of its mechanics.
// The center calls them in the order of these lists once its rooms are awake, and backwards before they sleep. Its
// clock runs only later, when everybody is there.
class ICenterLife {
public:
    virtual void Activate() = 0;
    virtual void Deactivate() = 0;  // also when it never got so far

protected:
    ~ICenterLife() = default;
};
