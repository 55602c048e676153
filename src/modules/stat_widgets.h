#pragma once
#include "engine/scene/scene_object.h"
#include "modules/facility_tier.h"

class Image;
class Label;
class Sprite;

// A value with its icon, and how it is about to change. Whatever is not there in its template is left out.
class StatInfoGroup : public Behaviour {
public:
    Weak<Image> statIcon;
    Weak<Label> nameText, currentText, deltaText;
    Weak<SceneObject> prefixDivider;
    std::optional<Color> goodColor, badColor;  // of changes, on dark ground
    FIELDS(statIcon, nameText, currentText, deltaText, prefixDivider, goodColor, badColor);

    void Show(const StatInfo& info);
    void Show(Stat stat, const std::string& text);
    void Show(const Ref<Sprite>& icon, const std::string& text);
    void Show(const std::string& text);  // with the icon that it has
    void Hide();

private:
    void FitName();  // between icon and value
};

// Names a stat.
class StatDefinitionGroup : public Behaviour {
public:
    Weak<Image> statIcon;
    Weak<Label> statNameText;
    Weak<SceneObject> prefixDivider;
    FIELDS(statIcon, statNameText, prefixDivider);
    void Show(Stat stat);  // `None` hides it
    void Hide();
};
