/*
 * Fits a square depth map over the ground that the camera sees. Cover follows the view's corners
 * to the lowest and highest level, measures those points along the sun's axes, and moves the map
 * only if they no longer fit or the texel size changes.
 */
#include "engine/world/sun_map.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/world/light.h"

namespace {

constexpr float finest = 0.1f;  // a texel; four of them make the soft edge of a shadow
constexpr float reach = 700;    // before and behind the world's origin
constexpr float lowest = -4, highest = 12;

// Right, up and forward as the sun sees them.
glm::mat3 SunAxes() {
    vec3 forward = -glm::normalize(toSun);
    vec3 right = glm::normalize(glm::cross(vec3(0, 1, 0), forward));
    // Transposing a rotation inverts it, so this leads from the world to the sun's axes.
    return glm::transpose(glm::mat3(right, glm::cross(forward, right), forward));
}

}  // namespace

SunMap::SunMap(int side) : target({side, side}, 0, Gpu::Target::Parts::DepthOnly), side(float(side)) {
    target.Depth().CompareDepth();
}

bool SunMap::Cover(const mat4& cameraView) {
    const glm::mat3 sunAxes = SunAxes();
    mat4 back = glm::inverse(cameraView);
    vec2 seenLow(1e9f), seenHigh(-1e9f);
    for (int corner = 0; corner < 4; corner++) {
        vec2 at(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1);
        vec3 start = back * vec4(at, -1, 1), end = back * vec4(at, 1, 1);
        for (float height : {lowest, highest}) {
            float along = start.y == end.y ? 0 : (height - start.y) / (end.y - start.y);
            vec2 seen = sunAxes * (start + (end - start) * along);
            seenLow = glm::min(seenLow, seen);
            seenHigh = glm::max(seenHigh, seen);
        }
    }
    float needed = std::max(seenHigh.x - seenLow.x, seenHigh.y - seenLow.y) * 1.15f / side;  // with room to move
    // Sizes grow in fixed steps, so a small zoom often keeps the texel, and equal steps give equal
    // floats to compare. A need of 0.14 gives about 0.156.
    float size = finest;
    while (size < needed) size *= 1.25f;
    float covered = size * side;
    if (size == texel && glm::all(glm::greaterThanEqual(seenLow, low)) &&
        glm::all(glm::lessThanEqual(seenHigh, low + covered)))
        return false;

    texel = size;
    // With its corner on a multiple of the texel, the map moves by whole texels only.
    low = glm::floor((seenLow + seenHigh - covered) * 0.5f / texel) * texel;
    view = glm::orthoLH_NO(low.x, low.x + covered, low.y, low.y + covered, -reach, reach) * mat4(sunAxes);
    toMap = glm::translate(mat4(1), vec3(0.5f)) * glm::scale(mat4(1), vec3(0.5f)) * view;
    return true;
}
