#pragma once
#include <vector>

#include "engine/content/content.h"

class Image;

// A dot for each page, that of the present one highlighted.
class SelectionIndicator : public Behaviour {
public:
    TemplateOf<Image> indicatorTemplate;
    Color inactive = White, selected = White;
    FIELDS(indicatorTemplate, inactive, selected);
    void SetTotal(int total);
    void SetSelected(int index);  // none: -1

private:
    std::vector<Weak<Image>> indicators;  // kept and used again
};
