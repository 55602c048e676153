/*
 * Draws each given rectangle as one instance of a strip with four corners, which the vertex shader
 * picks by their number.
 */
#include "engine/world/tile_program.h"

#include <epoxy/gl.h>

namespace {
constexpr std::string_view partShader = R"(
layout(location = 0) in vec4 part;
void main() { gl_Position = vec4(mix(part.xy, part.zw, vec2(gl_VertexID & 1, gl_VertexID >> 1)), 0, 1); }
)";
}  // namespace

TileProgram::TileProgram(std::string_view title, std::string_view fragment) : program(title, partShader, fragment) {
    inputs.Add(parts, {0, 4, Gpu::Number::Float, sizeof(glm::vec4), 0, false, true});
}

void TileProgram::Draw(std::span<const glm::vec4> where) {
    parts.Fill(where);
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    // With the depth test off no depth would be written, so it is on and lets everything pass.
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_ALWAYS);
    glDepthMask(GL_TRUE);
    program.Use();
    inputs.Bind();
    glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, GLsizei(where.size()));
}
