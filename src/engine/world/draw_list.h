#pragma once
#include <span>
#include <vector>

#include "engine/draw/gpu.h"
#include "engine/world/model.h"
#include "engine/world/renderer.h"

// A material's values as the program takes them.
struct Look {
    explicit Look(const Material* material);
    bool operator==(const Look&) const = default;
    float Change(const Look& to) const;  // how much one sees of it, 0..1
    vec4 tint, surface, fog;
};

// How a material looks in a picture, whatever has become of it since.
struct Paint {
    Weak<Material> material;
    Look look;
};

// The program that draws models.
class ModelProgram {
public:
    enum class Kind {
        Standing,  // in the shadows of what stands
        Quick,     // roughly so
        Moving,    // and of what moves
        Plain,     // in none
        Depth      // no colours: as the sun sees them
    };
    ModelProgram() = default;
    explicit ModelProgram(Kind kind);
    void Use(const mat4& view) const;
    void SetShadows(const mat4& toMap, int stillUnit) const;
    void SetMovingShadows(const mat4& toMap, int movingUnit) const;
    void SetLook(const Look& look) const;
    void SetBlock(int first, int stride, int colors) const;

private:
    Gpu::Program program;
    int view = -1, toMap = -1, toMovingMap = -1, still = -1, moving = -1, rows = -1, block = -1, tint = -1,
        surface = -1, fog = -1;
};

// How the card treats what comes next: nearer things hide others, or let them shine through.
void StartSolid();
void StartSeeThrough();
void StartShadows();  // as the sun sees them

// Renderers that are drawn together: those of one model and material take a single call.
class DrawList {
public:
    void Clear() { items.clear(); }
    void Add(const Renderer& renderer);
    void Upload(std::span<const Paint> paints = {});  // after the last `Add`; materials without a paint look as now
    bool LooksChanged() const;                        // has any of the materials, since `Upload`?
    bool Empty() const { return items.empty(); }

    void Draw(const ModelProgram& program, float pixelsPerUnit, const mat4& seen) const;  // what is between -1 and 1

    static int calls;     // made since somebody set it to 0, for the benchmark
    static long corners;  // and how many corners of triangles they drew

private:
    struct Item {
        const Material* material;
        const Model* model;
        std::span<const vec4> rows;
    };
    struct Batch {
        const Material* material;
        const Model* model;
        Look look;
        int first, copies;
    };
    void FindSections(const Batch& batch, const Model::Mesh& mesh, const mat4& seen) const;

    std::vector<Item> items;
    std::vector<Batch> batches;
    std::vector<vec4> rows;
    mutable std::vector<int> starts, counts;  // of the indices to draw
    Gpu::Buffer buffer;
    Gpu::Texture texels;
};
