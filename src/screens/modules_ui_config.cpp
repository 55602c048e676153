/*
 * Gives the zoom and the offset of the camera for a type of room, from its own entry if there is
 * one, otherwise from the defaults.
 */
#include "screens/modules_ui_config.h"

#include <algorithm>

namespace {
const ModuleZoomEntry* Find(const std::vector<ModuleZoomEntry>& entries, ModuleType type) {
    // Of two entries for one type the first counts.
    auto found = std::find_if(entries.begin(), entries.end(), [&](auto& entry) { return entry.moduleType == type; });
    return found != entries.end() ? &*found : nullptr;
}
}  // namespace

float ModulesUiConfig::GetZoom(ModuleType type) const {
    const ModuleZoomEntry* entry = Find(zoom, type);
    return entry ? entry->zoom : defaultZoom;
}

vec3 ModulesUiConfig::GetOffset(ModuleType type) const {
    const ModuleZoomEntry* entry = Find(zoom, type);
    vec2 offset = entry ? entry->focusOffset : defaultOffset;
    return {offset.x, 0, offset.y};
}
