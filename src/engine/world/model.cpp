#include "engine/world/model.h"

#include <cstddef>
#include <unordered_map>

#include "engine/base/error.h"
#include "engine/base/math.h"

namespace {

// A level serves twice the pixels of the one before, beginning with the view of a whole valley.
constexpr float coarsest = 2;
constexpr int levelCount = 7;

std::unordered_map<uint64_t, Ref<Model>> models;

// FNV over the fields, as the bytes between them are not set.
struct Fingerprint {
    uint64_t value = 14695981039346656037u;
    void Add(const void* data, size_t size) {
        for (size_t i = 0; i < size; i++) value = (value ^ static_cast<const uint8_t*>(data)[i]) * 1099511628211u;
    }
    template <class T>
    void Add(const T& plain) {
        Add(&plain, sizeof plain);
    }
};

// Shapes of the same place make a section; whatever is larger comes last.
std::tuple<bool, int, int> PlaceOf(const Shape& shape) {
    constexpr float side = 32;
    if (std::max(shape.size.x, shape.size.z) > side) return {true, 0, 0};
    return {false, int(std::floor(shape.at.x / side + 0.5f)), int(std::floor(shape.at.z / side + 0.5f))};
}

}  // namespace

struct Model::Level : Object {
    int generation = 0;
    Gpu::Buffer vertices, indices;
    Mesh mesh;
};

Ref<Model> Model::Of(std::span<const std::vector<Shape>* const> parts) {
    Fingerprint print;
    for (const std::vector<Shape>* part : parts) {
        print.Add(part->size());
        for (const Shape& shape : *part) {
            print.Add(shape.solid), print.Add(shape.size), print.Add(shape.at), print.Add(shape.turn),
                print.Add(shape.top);
            print.Add(shape.color.data(), shape.color.size());
        }
    }
    Ref<Model>& model = models[print.value];
    if (!model) {
        Parts copy;
        for (const std::vector<Shape>* part : parts) copy.push_back(*part);
        model = Make<Model>(std::move(copy));
    }
    return model;
}

void Model::ForgetAll() { models.clear(); }

Model::Model(Parts all) : parts(std::move(all)), levels(levelCount) {
    for (const std::vector<Shape>& shapes : parts) {
        bounds.push_back(BoundsOf(shapes));
        for (const Shape& shape : shapes)
            if (!shape.color.starts_with('#')) names.push_back(shape.color);
    }
    for (const Bounds& part : bounds) width = std::max({width, part.size.x, part.size.z});
    std::sort(names.begin(), names.end());
    names.erase(std::unique(names.begin(), names.end()), names.end());
}

const Model::Mesh& Model::For(float pixelsPerUnit) const {
    int index = 0;
    while (index < levelCount - 1 && coarsest * float(1 << index) < pixelsPerUnit * 0.999f) index++;
    Ref<Level>& level = levels[size_t(index)];
    if (!level || level->generation != Gpu::Generation()) {
        level = Make<Level>();
        Build(*level, coarsest * float(1 << index));
    }
    return level->mesh;
}

ShapePaint Model::PaintOf(const Shape& shape, int part) const {
    ShapePaint paint{.part = part};
    auto named = std::lower_bound(names.begin(), names.end(), shape.color);
    if (named != names.end() && *named == shape.color) paint.named = int(named - names.begin()) + 1;
    else if (!ReadColor(shape.color, paint.color))
        throw Error("A shape's colour is '{}'. Write \"#RRGGBB\", or a name that its Renderer has.", shape.color);
    return paint;
}

void Model::Build(Level& level, float pixelsPerUnit) const {
    // From the top down: what lies below is then hidden before it is painted. The first part carries the others.
    ShapeMesh mesh;
    std::vector<const Shape*> shapes;
    for (size_t part = parts.size(); part-- > 0;) {
        shapes.clear();
        for (const Shape& shape : parts[part]) shapes.push_back(&shape);
        std::stable_sort(shapes.begin(), shapes.end(), [](const Shape* a, const Shape* b) {
            return std::tuple(PlaceOf(*a), -a->at.y - a->size.y / 2) <
                   std::tuple(PlaceOf(*b), -b->at.y - b->size.y / 2);
        });
        for (size_t i = 0; i < shapes.size(); i++) {
            AddShape(*shapes[i], PaintOf(*shapes[i], int(part)), pixelsPerUnit, mesh);
            const Bounds bounds = BoundsOf({shapes[i], 1});
            if (i == 0 || PlaceOf(*shapes[i]) != PlaceOf(*shapes[i - 1]))
                level.mesh.sections.push_back({int(part), 0, bounds});
            Section& section = level.mesh.sections.back();
            section.end = int(mesh.indices.size());
            section.bounds = section.bounds.With(bounds);
        }
    }

    using Gpu::Number;
    constexpr int stride = sizeof(ShapeVertex);
    level.generation = Gpu::Generation();
    level.vertices = Gpu::Buffer(Gpu::BufferKind::Vertices);
    level.indices = Gpu::Buffer(Gpu::BufferKind::Indices);
    level.vertices.Fill(std::span<const ShapeVertex>(mesh.vertices));
    level.indices.Fill(std::span<const uint32_t>(mesh.indices));
    Gpu::Inputs& inputs = level.mesh.inputs;
    inputs.Add(level.vertices, {0, 3, Number::Float, stride, offsetof(ShapeVertex, position)});
    inputs.Add(level.vertices, {1, 4, Number::Packed, stride, offsetof(ShapeVertex, normal), true});
    inputs.Add(level.vertices, {2, 4, Number::Byte, stride, offsetof(ShapeVertex, color), true});
    inputs.AddWhole(level.vertices, {3, 2, Number::Short, stride, offsetof(ShapeVertex, part)});
    inputs.SetIndices(level.indices);
    level.mesh.indices = int(mesh.indices.size());
}
