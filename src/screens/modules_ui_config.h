#pragma once
#include "engine/content/content.h"
#include "modules/module_type.h"

struct ModuleZoomEntry {
    ModuleType moduleType{};
    float zoom = 30;
    vec2 focusOffset{-30, 30};
    FIELDS(moduleType, zoom, focusOffset);
};

// How the camera looks into a room whose screen is open, so that the sheet does not hide what it is about.
class ModulesUiConfig : public Asset {
public:
    std::vector<ModuleZoomEntry> zoom;  // for rooms that want it otherwise
    float defaultZoom = 30;
    vec2 defaultOffset{-30, 30};  // x and z from what is looked at to the middle of the window
    float roomZoom = 30;          // a whole room, before it is built
    vec2 roomOffset{-30, 30};
    FIELDS(zoom, defaultZoom, defaultOffset, roomZoom, roomOffset);

    float GetZoom(ModuleType type) const;
    vec3 GetOffset(ModuleType type) const;
};
