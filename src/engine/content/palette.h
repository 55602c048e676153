#pragma once
#include <map>

#include "engine/base/math.h"
#include "engine/content/content.h"

// The colours that have a name: content writes "Teal" where it would write "#19B5A5".
class Palette : public Asset {
public:
    std::map<std::string, Color> colors;
    FIELDS(colors);
};
