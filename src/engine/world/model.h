#pragma once
#include <span>
#include <string>
#include <vector>

#include "engine/base/object.h"
#include "engine/draw/gpu.h"
#include "engine/world/shape_mesh.h"

// What a renderer draws: the shapes of its parts, made into triangles once for all copies.
class Model : public Object {
public:
    using Parts = std::vector<std::vector<Shape>>;
    static Ref<Model> Of(std::span<const std::vector<Shape>* const> parts);  // the same shapes give the same model
    static void ForgetAll();

    struct Section {    // of one part, close together
        int part, end;  // behind the last of its indices
        Bounds bounds;
    };
    struct Mesh {
        Gpu::Inputs inputs;
        int indices = 0;
        std::vector<Section> sections;
    };
    const Mesh& For(float pixelsPerUnit) const;  // as fine as that can show

    size_t PartCount() const { return parts.size(); }
    const Bounds& PartBounds(size_t part) const { return bounds[part]; }
    const std::vector<std::string>& ColorNames() const { return names; }  // sorted
    float Width() const { return width; }                                 // of its widest part

    explicit Model(Parts parts);

private:
    struct Level;
    void Build(Level& level, float pixelsPerUnit) const;
    ShapePaint PaintOf(const Shape& shape, int part) const;

    Parts parts;
    std::vector<Bounds> bounds;
    std::vector<std::string> names;
    float width = 0;
    mutable std::vector<Ref<Level>> levels;
};
