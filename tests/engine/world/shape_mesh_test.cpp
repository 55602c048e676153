/*
 * Checks the triangles that AddShape makes for each kind of solid: that they enclose the right
 * volume, face outwards, stay within the bounds and grow fewer as the shape looks smaller.
 */
#include "engine/world/shape_mesh.h"

#include <gtest/gtest.h>

// Right only if every triangle turns its front to the outside.
float Volume(const ShapeMesh& mesh) {
    float volume = 0;
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        vec3 a = mesh.vertices[mesh.indices[i]].position, b = mesh.vertices[mesh.indices[i + 1]].position,
             c = mesh.vertices[mesh.indices[i + 2]].position;
        // Adds the signed volume between each triangle and the origin. One turned inwards
        // subtracts its part, so a wrong winding changes the sum.
        volume += glm::dot(a, glm::cross(b, c)) / 6;
    }
    return volume;
}

TEST(ShapeMeshTest, BodiesAreClosedAndHaveTheirSize) {
    constexpr float pi = 3.14159f;
    struct {
        Shape shape;
        float volume;
    } cases[] = {
        {{.size = {2, 3, 4}}, 24},
        {{.size = {2, 3, 4}, .at = {9, 9, 9}, .turn = {20, 50, -70}}, 24},
        {{.size = {2, 3, 2}, .top = {0, 0}}, 4},
        {{.solid = Solid::Tube, .size = {2, 3, 4}}, pi * 2 * 3},
        {{.solid = Solid::Tube, .size = {2, 3, 2}, .turn = {90, 0, 0}, .top = {0, 0}}, pi},
        {{.solid = Solid::Ball, .size = {2, 3, 4}}, pi * 4 / 3 * 1 * 1.5f * 2},
    };
    for (const auto& [shape, volume] : cases) {
        ShapeMesh mesh;
        AddShape(shape, {}, 100, mesh);
        // Flat sides cut off some of a round body, hence the 6 percent.
        EXPECT_NEAR(Volume(mesh), volume, volume * 0.06f) << NameOf(shape.solid);
        for (const ShapeVertex& vertex : mesh.vertices) {
            Bounds bounds = BoundsOf({&shape, 1});
            EXPECT_TRUE(
                glm::all(glm::lessThan(glm::abs(vertex.position - bounds.center), bounds.size * 0.5f + 0.001f)));
        }
    }
}

TEST(ShapeMeshTest, WhatLooksSmallHasFewSidesOrIsLeftOut) {
    size_t before = 10000;
    for (float pixelsPerUnit : {100.f, 8.f, 2.f, 0.9f}) {
        ShapeMesh mesh;
        AddShape({.solid = Solid::Ball}, {}, pixelsPerUnit, mesh);
        EXPECT_LT(mesh.indices.size(), before);
        before = mesh.indices.size();
    }
    // At 0.9 pixels a unit the ball is left out entirely.
    EXPECT_EQ(before, 0u);
}

TEST(ShapeMeshTest, ADiscLooksUpAndIsClearAtItsRim) {
    ShapeMesh mesh;
    AddShape({.solid = Solid::Disc, .size = {4, 0, 2}}, {}, 100, mesh);
    for (const ShapeVertex& vertex : mesh.vertices) {
        // Half the size is 2 in x and 1 in z; dividing x by 2 turns the ellipse into a unit
        // circle.
        bool isAtRim = glm::length(vec2(vertex.position.x / 2, vertex.position.z)) > 0.99f;
        EXPECT_EQ(vertex.color[3], isAtRim ? 0 : 255);
    }
    for (size_t i = 0; i < mesh.indices.size(); i += 3) {
        vec3 a = mesh.vertices[mesh.indices[i]].position, b = mesh.vertices[mesh.indices[i + 1]].position,
             c = mesh.vertices[mesh.indices[i + 2]].position;
        // A positive y means that the front of the triangle faces up.
        EXPECT_GT(glm::cross(b - a, c - a).y, 0);
    }
}
