#pragma once
#include <vector>

#include "engine/content/content.h"
#include "ui/child_click.h"

// What stands below and beside a pager. All of it follows the pager by itself.

class Button;
class RadioButton;
class ScrollingAxisTab;

// A dot for each page. Those that are there already come first.
class NavigationPanelScrollingModule : public Behaviour, public IChildClickHandler<RadioButton> {
public:
    Weak<ScrollingAxisTab> scroll;
    TemplateOf<RadioButton> navigationPoint;
    bool switchable = true;  // a tap on a dot leads to its page
    FIELDS(scroll, navigationPoint, switchable);
    void SetHasTwoItem(bool to);  // its pages are two, laid out twice
    void OnChildClick(RadioButton& point) override;

private:
    void OnAwake() override;
    void OnEnable() override;
    void ShowPoints();
    std::vector<Weak<RadioButton>> points;
    bool hasTwoItem = false;
};

// A few dots for any number of pages: with each new page the next one lights up.
class PointNavigationPanelModule : public Behaviour {
public:
    Weak<ScrollingAxisTab> scroll;
    FIELDS(scroll);

private:
    void OnEnable() override;
};

// One step on or back. Unless it `isCyclical`, there is no arrow where nothing more comes.
class ArrowScrollingModule : public Behaviour {
public:
    Weak<ScrollingAxisTab> scroll;
    Weak<Button> forwardArrow, backArrow;
    bool isCyclical = false;
    FIELDS(scroll, forwardArrow, backArrow, isCyclical);

private:
    void OnEnable() override;
    void ShowArrows();
};
