/*
 * GLSL sources that turn one record per rectangle into a panel, disc, picture, letter or glow. The
 * vertex stage picks a corner, places it in the window and fetches clip and style from a table,
 * handing them on unblended. The fragment stage branches on the kind and works out how much of the
 * pixel is covered, which gives smooth edges without extra samples. Both fragment sources put out
 * colour already multiplied by alpha, and the blending has to expect that. The kind numbers in the
 * branches must match the order of CanvasRenderer::Kind.
 */
#include "engine/draw/canvas_shaders.h"

namespace CanvasShaders {

// The two low bits of gl_VertexID choose the corner: 0 lower left, 1 lower right, 2 upper left, 3
// upper right. Positions arrive in window pixels, so x = 600 in a window 800 wide becomes 600 /
// 800 * 2 - 1 = 0.5. A clip takes two texels of the table, edges and then softness; a style takes
// four in the order fetched here, which whoever fills the table must keep. A negative form.w takes
// the corner radii from the style, any other value is the radius of all four.
const std::string_view vertex = R"(
layout(location = 0) in vec4 lowerCorners;
layout(location = 1) in vec4 upperCorners;
layout(location = 2) in vec4 color0;
layout(location = 3) in vec4 color1;
layout(location = 4) in vec4 color2;
layout(location = 5) in vec4 color3;
layout(location = 6) in vec4 inside;
layout(location = 7) in vec4 form;
layout(location = 8) in uvec4 look;
uniform vec2 window;
uniform samplerBuffer table;
out vec2 at;             // in the panel from its middle, or in the atlas
out vec2 around;         // from the middle, in units
out vec4 color;
flat out ivec2 kind;
flat out vec3 size;      // half of it, and the part shown clockwise
flat out float scale;    // pixels of the window per unit, or per pixel of the atlas
flat out vec4 clip;
flat out float softness;
flat out vec4 corners;
flat out vec4 edgeColor;
flat out vec4 edges;     // edge, rim, sink, reach of the glow
flat out vec4 glow;

void main() {
    bool right = (gl_VertexID & 1) != 0, upper = (gl_VertexID & 2) != 0;
    vec4 row = upper ? upperCorners : lowerCorners;
    vec4 left = upper ? color2 : color0;
    color = right ? (upper ? color3 : color1) : left;
    at = vec2(right ? inside.z : inside.x, upper ? inside.w : inside.y);
    around = form.xy * vec2(right ? 1 : -1, upper ? 1 : -1);
    gl_Position = vec4((right ? row.zw : row.xy) / window * 2 - 1, 0, 1);
    kind = ivec2(look.x, look.w);
    size = form.xyz;
    vec2 extent = abs(inside.zw - inside.xy);
    scale = extent.x > 0 ? length(lowerCorners.zw - lowerCorners.xy) / extent.x : 1;
    int style = int(look.y), mask = int(look.z);
    clip = texelFetch(table, mask);
    softness = texelFetch(table, mask + 1).x;
    corners = form.w < 0 ? texelFetch(table, style) : vec4(form.w);
    edgeColor = texelFetch(table, style + 1);
    edges = texelFetch(table, style + 2);
    glow = texelFetch(table, style + 3);
}
)";

// Cover() measures the distance to the rounded edge, negative inside, and scale turns it into
// pixels: on the edge it gives 0.5, half a pixel further out 0. Letters do the same from the
// atlas, where a byte of 128 lies on the outline. For a part shown clockwise, fract() moves angles
// on the left into 0.5 to 1, so straight left is 0.75 and is discarded when size.z is 0.5. With a
// clip softness of 20, a pixel 10 inside the nearest edge is half visible; a hard clip fades over
// one pixel.
const std::string_view fragment = R"(
in vec2 at;
in vec2 around;
in vec4 color;
flat in ivec2 kind;
flat in vec3 size;
flat in float scale;
flat in vec4 clip;
flat in float softness;
flat in vec4 corners;
flat in vec4 edgeColor;
flat in vec4 edges;
flat in vec4 glow;
uniform sampler2D distances;
uniform sampler2D pictures;
uniform sampler2D stage;
out vec4 result;

// How much of the pixel lies in a box with round corners.
float Cover(vec2 point, vec2 low, vec2 high) {
    vec2 from = point - (low + high) / 2, reach = (high - low) / 2;
    vec2 pair = from.x < 0 ? corners.xw : corners.yz;
    float corner = min(from.y > 0 ? pair.x : pair.y, min(size.x, size.y));  // the face of a disc is as round as it
    vec2 over = abs(from) - reach + corner;
    float away = min(max(over.x, over.y), 0) + length(max(over, 0)) - corner;
    return clamp(0.5 - away * scale, 0, 1);
}

void main() {
    vec4 ink = vec4(color.rgb * color.a, color.a);
    if (kind.x == 3) {
        vec4 picture = texture(pictures, at / vec2(textureSize(pictures, 0)), -0.6);
        ink = picture * vec4(ink.rgb, ink.a);
    } else if (kind.x == 4) {
        float away = (texture(distances, at / vec2(textureSize(distances, 0))).r * 255 - 128) / 12.7 * scale;
        float letter = clamp(away + 0.5, 0, 1);
        if (edges.x > 0) {
            float line = clamp(away + edges.x * scale + 0.5, 0, 1);
            ink = mix(vec4(edgeColor.rgb, 1) * edgeColor.a * color.a, ink, letter) * line;
        } else {
            ink *= letter;
        }
    } else if (kind.x == 5) {
        ink *= max(1 - length(at / size.xy), 0);
    } else if (kind.x == 1) {
        vec2 round = at / size.xy;
        float reach = length(round);
        float slope = length(round / size.xy);
        ink *= clamp(0.5 - (reach - 1) * reach / max(slope, 1e-6) * scale, 0, 1);
    } else {
        vec2 low = -size.xy, high = vec2(size.x, size.y - edges.z);
        float whole = Cover(at, low, high);
        vec3 face = color.rgb * (edges.z > 0 ? 0.93 : 1.0);  // a pressed key is a little darker
        if (glow.a > 0) face = mix(face, glow.rgb, glow.a * max(1 - length(at) / (edges.w * max(size.x, size.y)), 0));
        float inner = whole;
        if (edges.x > 0 || edges.y > 0) {
            low.y += edges.x;
            inner = Cover(at, low, high);
            face = mix(face, vec3(1), 0.34 * (1 - min(Cover(at + vec2(0, edges.y), low, high) / max(inner, 0.01), 1)));
        }
        ink = vec4(face * inner + edgeColor.rgb * max(whole - inner, 0), whole) * color.a;
        if (kind.x == 2) ink *= texture(stage, at / size.xy * 0.5 + 0.5);
    }
    if (size.z < 1 && fract(atan(around.x, around.y) / 6.2831853) > size.z) discard;
    if (kind.y != 0) ink.rgb = vec3(dot(ink.rgb, vec3(0.3, 0.59, 0.11)));
    vec2 inner = min(gl_FragCoord.xy - clip.xy, clip.zw - gl_FragCoord.xy);
    float visible = clamp(min(inner.x, inner.y) / max(softness, 1) + (softness < 1 ? 0.5 : 0.0), 0, 1);
    result = ink * visible;
}
)";

// The software rasteriser has a short cut for the simplest shaders that garbles long gradients; sqrt() keeps it away.
const std::string_view plain = R"(
in vec4 color;
out vec4 result;
void main() { result = vec4(color.rgb * color.a, sqrt(color.a * color.a)); }
)";

}  // namespace CanvasShaders
