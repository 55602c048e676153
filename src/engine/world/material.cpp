/*
 * Gives the fog's share at a height; halfway up it is 0.5.
 */
#include "engine/world/material.h"

float Material::Fog(float y) const {
    if (fogHeight <= 0) return 0;
    return glm::clamp((fogYStartPos + fogHeight - y) / fogHeight, 0.f, 1.f);
}
