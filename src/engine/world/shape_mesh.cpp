/*
 * Turns one body into triangles that are appended to a mesh which may already hold others.
 * AddShape drops what is too small to see, judges from the size in pixels how many sides are
 * needed and whether the top alone will do, and then has a Builder write it. New indices count
 * from the number of vertices already there. Vertices are copies of one sample that holds colour
 * and part, to which place and normal are added.
 */
#include "engine/world/shape_mesh.h"

#include <glm/gtc/constants.hpp>

namespace {

constexpr int mostSides = 20;
constexpr float clearFrom = 0.3f;     // of a disc's radius: the middle within is all there
constexpr float hiddenPixels = 0.5f;  // how far a flat side may lie inside the true circle

// The middle of a flat side lies radius * (1 - cos(half)) inside the circle, and setting that to
// hiddenPixels gives the angle. At a radius of 10 pixels half is about 0.32, which makes 10 sides;
// at 40 pixels it is 20, the most.
int Sides(const Shape& shape, float pixelsPerUnit) {
    float radius =
        std::max({shape.size.x, shape.size.z, shape.solid == Solid::Ball ? shape.size.y : 0}) / 2 * pixelsPerUnit;
    if (radius < 1.5f) return 4;
    float half = std::acos(std::max(0.5f, 1 - hiddenPixels / radius));  // the angle between a side's middle and its end
    return std::clamp(int(std::lround(glm::pi<float>() / half / 2)) * 2, 6, mostSides);
}

// A path on the ground, a floor, a pool of light: its sides would only make a dotted line.
bool IsSheet(const Shape& shape, float pixelsPerUnit) {
    // A slab of 4 by 4, 0.2 high, at 10 pixels per unit has sides of 2 pixels and is wide, so its
    // top will do. A tilted one keeps its sides, as they may face the camera.
    float side = shape.size.y * pixelsPerUnit;
    bool isWide = std::min(shape.size.x, shape.size.z) > std::max(1.5f, shape.size.y * 10);
    return shape.turn.x == 0 && shape.turn.z == 0 && side < (isWide ? 3 : 0.5f);
}

// Signed numbers of 10 bits in two's complement: 1 gives 511, and -1 gives -511, which the mask
// turns into 513. The normal must have unit length to fit.
uint32_t Pack(vec3 normal) {
    auto bits = [](float value) { return uint32_t(int(std::lround(value * 511))) & 1023; };
    return bits(normal.x) | bits(normal.y) << 10 | bits(normal.z) << 20;
}

// Writes the corners of one shape, turned and put in place.
class Builder {
public:
    Builder(const Shape& shape, const ShapePaint& paint, ShapeMesh& mesh)
        : shape(shape), mesh(mesh), turn(glm::mat3_cast(Turn(shape.turn))) {
        for (int i = 0; i < 4; i++) sample.color[i] = uint8_t(std::lround(glm::clamp(paint.color[i], 0.f, 1.f) * 255));
        sample.part = uint16_t(paint.part);
        sample.named = uint16_t(paint.named);
    }

    void Box(bool onlyTop) {
        vec3 half = shape.size * 0.5f;
        vec3 corners[8];
        for (int i = 0; i < 8; i++) {
            // Bit 0 of the index is the end in x, bit 1 that in z, bit 2 the upper end: corner 5
            // is high in x, low in z and tapered.
            vec2 taper = i & 4 ? shape.top : vec2(1);
            corners[i] = {(i & 1 ? half.x : -half.x) * taper.x, i & 4 ? half.y : -half.y,
                          (i & 2 ? half.z : -half.z) * taper.y};
        }
        // Corners go around each face so that the cross product of its diagonals points outward.
        // The second face must remain the top, since onlyTop picks it by its place.
        static constexpr int faces[6][4] = {{0, 1, 3, 2}, {4, 6, 7, 5}, {0, 4, 5, 1},
                                            {2, 3, 7, 6}, {0, 2, 6, 4}, {1, 5, 7, 3}};
        for (const auto& face : faces) {
            if (onlyTop && &face != &faces[1]) continue;
            vec3 across = corners[face[2]] - corners[face[0]], along = corners[face[3]] - corners[face[1]];
            vec3 normal = glm::cross(across, along);
            // Diagonals give a normal even where one edge has shrunk to a point. A face without
            // area, such as the top of a pyramid, has none and is left out.
            if (float length = glm::length(normal); length > 0) Fan(corners, face, normal / length);
        }
    }

    void Tube(int sides) {
        vec3 half = shape.size * 0.5f;
        uint32_t side = Next();
        // One column more than sides: the last repeats the first, so the triangles need no
        // wrapping around.
        for (int i = 0; i <= sides; i++) {
            vec2 round = Round(i, sides);
            for (int upper = 0; upper < 2; upper++) {
                vec2 taper = upper ? shape.top : vec2(1);
                vec2 steep = glm::max(taper, vec2(0.01f));  // at the tip of a cone the circle has no direction left
                vec3 around(-round.y * half.x * steep.x, 0, round.x * half.z * steep.y);
                // Runs up the wall, so that the normal leans with it. For a cone of size 2 each
                // way this is (-1, 2, 0) at angle 0, and the normal points along (2, 1, 0).
                vec3 up(round.x * half.x * (shape.top.x - 1), shape.size.y, round.y * half.z * (shape.top.y - 1));
                Add({round.x * half.x * taper.x, upper ? half.y : -half.y, round.y * half.z * taper.y},
                    glm::normalize(glm::cross(up, around)));
            }
        }
        for (int i = 0; i < sides; i++) {
            uint32_t a = side + uint32_t(i) * 2;
            Triangle(a, a + 1, a + 2);
            Triangle(a + 2, a + 1, a + 3);
        }
        Cap(sides, -1, vec2(1));
        Top(sides);
    }

    void Top(int sides) {
        if (shape.top.x > 0 && shape.top.y > 0) Cap(sides, 1, shape.top);
    }

    void Ball(int sides) {
        vec3 half = shape.size * 0.5f;
        int rows = sides < 10 ? sides / 2 : sides * 3 / 5;
        uint32_t first = Next();
        for (int row = 0; row <= rows; row++) {
            float angle = glm::pi<float>() * float(row) / float(rows);
            for (int i = 0; i <= sides; i++) {
                vec2 round = Round(i, sides) * std::sin(angle);
                vec3 on(round.x, -std::cos(angle), round.y);
                // Places are multiplied by the half size but normals divided, which keeps them
                // square to a squashed ball.
                Add(on * half, glm::normalize(on / half));
            }
        }
        auto at = [&](int row, int i) { return first + uint32_t(row * (sides + 1) + i); };
        for (int row = 0; row < rows; row++)
            for (int i = 0; i < sides; i++) {
                // At each pole a whole row of corners falls on one point, so one of the two
                // triangles there would have no area.
                if (row > 0) Triangle(at(row, i), at(row + 1, i), at(row, i + 1));
                if (row < rows - 1) Triangle(at(row, i + 1), at(row + 1, i), at(row + 1, i + 1));
            }
    }

    void Disc() {
        vec3 half = shape.size * 0.5f;
        uint32_t first = Next();
        for (int i = 0; i < mostSides; i++) {
            vec2 round = Round(i, mostSides);
            Add({round.x * half.x * clearFrom, 0, round.y * half.z * clearFrom}, {0, 1, 0});
            Add({round.x * half.x, 0, round.y * half.z}, {0, 1, 0});
            mesh.vertices.back().color[3] = 0;
        }
        for (uint32_t i = 0; i < mostSides; i++) {
            uint32_t inner = first + i * 2, next = first + (i + 1) % mostSides * 2;
            Triangle(inner, next, inner + 1);
            Triangle(next, next + 1, inner + 1);
            // Fills the middle with a fan from the first inner corner. Sides 0 and 19 touch that
            // corner themselves and would give no triangle.
            if (i > 0 && i + 1 < mostSides) Triangle(first, next, inner);
        }
    }

private:
    static vec2 Round(int i, int sides) {
        // The remainder puts the last column exactly on the first, where rounding could leave a
        // gap.
        float angle = glm::two_pi<float>() * float(i % sides) / float(sides);
        return {std::cos(angle), std::sin(angle)};
    }
    uint32_t Next() const { return uint32_t(mesh.vertices.size()); }
    void Add(vec3 position, vec3 normal) {
        ShapeVertex vertex = sample;
        vertex.position = shape.at + turn * position;
        vertex.normal = Pack(turn * normal);
        mesh.vertices.push_back(vertex);
    }
    void Triangle(uint32_t a, uint32_t b, uint32_t c) { mesh.indices.insert(mesh.indices.end(), {a, b, c}); }
    void Fan(const vec3* corners, const int (&face)[4], vec3 normal) {
        uint32_t first = Next();
        for (int corner : face) Add(corners[corner], normal);
        Triangle(first, first + 1, first + 2);
        Triangle(first, first + 2, first + 3);
    }
    void Cap(int sides, float end, vec2 taper) {
        vec3 half = shape.size * 0.5f;
        uint32_t first = Next();
        for (int i = 0; i < sides; i++) {
            vec2 round = Round(i, sides) * taper;
            Add({round.x * half.x, half.y * end, round.y * half.z}, {0, end, 0});
        }
        // Seen from the other end the same ring runs the other way, so the order is swapped to
        // keep both ends facing outward.
        for (uint32_t i = 1; i + 1 < uint32_t(sides); i++)
            end > 0 ? Triangle(first, first + i + 1, first + i) : Triangle(first, first + i, first + i + 1);
    }

    const Shape& shape;
    ShapeMesh& mesh;
    glm::mat3 turn;
    ShapeVertex sample{};
};

}  // namespace

void AddShape(const Shape& shape, const ShapePaint& paint, float pixelsPerUnit, ShapeMesh& mesh) {
    if (std::max({shape.size.x, shape.size.y, shape.size.z}) * pixelsPerUnit < 1) return;
    Builder builder(shape, paint, mesh);
    const bool onlyTop = IsSheet(shape, pixelsPerUnit);
    if (shape.solid == Solid::Box) return builder.Box(onlyTop);
    if (shape.solid == Solid::Disc) return builder.Disc();
    int sides = Sides(shape, pixelsPerUnit);
    if (shape.solid == Solid::Tube && onlyTop) return builder.Top(sides);
    shape.solid == Solid::Tube ? builder.Tube(sides) : builder.Ball(sides);
}
