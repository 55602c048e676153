#pragma once
#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>

#include <glm/glm.hpp>

// Owners of what lives on the graphics card, so that no other header needs OpenGL's.
//
// A context can get lost, with all that is in it. LoseContext() then says so: objects made before no longer touch the
// card, and `Generation()` is another. Whoever keeps some compares it before drawing and makes them anew.
namespace Gpu {

int Generation();
void LoseContext();
bool IsSoftware();  // the processor draws: there is no graphics card, or no driver for it

// A name given by OpenGL, freed by its owner as long as its context lives.
class Handle {
public:
    using Free = void (*)(uint32_t name);
    Handle() = default;
    Handle(uint32_t name, Free free) : name(name), generation(Generation()), free(free) {}
    Handle(Handle&& other) noexcept { *this = std::move(other); }
    Handle& operator=(Handle&& other) noexcept {
        std::swap(name, other.name), std::swap(generation, other.generation), std::swap(free, other.free);
        return *this;
    }
    ~Handle() {
        if (name && generation == Generation()) free(name);
    }
    uint32_t Name() const { return name; }

private:
    uint32_t name = 0;
    int generation = 0;
    Free free = nullptr;
};

// A vertex and a fragment shader, GLSL 3.30 without the #version line. `title` stands in the error when they are wrong.
class Program {
public:
    Program() = default;
    Program(std::string_view title, std::string_view vertex, std::string_view fragment);
    void Use() const;
    int Uniform(const char* name) const;  // where it is; -1 when the shaders do without it

private:
    Handle handle;
};

// Set a uniform of the program in use.
void Set(int uniform, int value);
void Set(int uniform, float value);
void Set(int uniform, glm::vec2 value);
void Set(int uniform, glm::vec3 value);
void Set(int uniform, glm::vec4 value);
void Set(int uniform, const glm::mat4& value);

enum class BufferKind { Vertices, Indices, Texels };

// Bytes on the card. `Fill` replaces them all and keeps the memory when it suffices.
class Buffer {
public:
    Buffer() = default;
    explicit Buffer(BufferKind kind);
    template <class T>
    void Fill(std::span<const T> items) {
        FillBytes(items.data(), items.size_bytes());
    }
    void Bind() const;
    uint32_t Name() const { return handle.Name(); }

private:
    void FillBytes(const void* data, size_t size);

    Handle handle;
    BufferKind kind{};
    size_t capacity = 0;
};

enum class Number { Float, Byte, Short, Packed };  // unsigned but Float and Packed: three of 10 bits with sign

// Where a program finds its inputs: which buffers, and how they are laid out. Draws without any need one, too.
class Inputs {
public:
    struct Field {
        int location, count;
        Number number;
        int stride;
        size_t offset;
        bool normalized = false, perInstance = false;
    };
    void Add(const Buffer& buffer, const Field& field);
    void AddWhole(const Buffer& buffer, const Field& field);  // read as whole numbers
    void SetIndices(const Buffer& buffer);
    void Bind() const;

private:
    mutable Handle handle;  // made when first needed
};

enum class Format { Color, Gray, Depth, Shadow };  // 4 × 8 bits, 8 bits, 24 with 8 of stencil, 16 bits of depth

class Texture {
public:
    Texture() = default;
    Texture(Format format, glm::ivec2 size, const void* pixels = nullptr, int samples = 0);
    explicit Texture(const Buffer& texels);  // a list of vec4 for texelFetch
    void Update(glm::ivec2 at, glm::ivec2 size, const void* pixels, int halved = 0);
    void CompareDepth() const;  // read it with sampler2DShadow
    void AddHalves(int count);  // room for smaller copies, each half as large; `Update` fills them
    void Bind(int unit) const;
    glm::ivec2 Size() const { return size; }
    uint32_t Name() const { return handle.Name(); }

private:
    Handle handle;
    uint32_t target = 0;
    Format format{};
    glm::ivec2 size{0};
};

// A picture to draw into, with its depth.
class Target {
public:
    enum class Parts { Both, DepthOnly };
    Target() = default;
    explicit Target(glm::ivec2 size, int samples = 0, Parts parts = Parts::Both);
    void Bind() const;                                    // and sets the viewport to all of it
    void CopyTo(const Target& to, bool depth) const;      // fills it; averages the samples when it has none
    void SlideTo(const Target& to, glm::ivec2 by) const;  // of the same size, with the depth
    void CopyToWindow(glm::ivec2 corner) const;
    const Texture& Color() const { return color; }
    const Texture& Depth() const { return depth; }
    glm::ivec2 Size() const { return depth.Size(); }
    uint32_t Name() const { return handle.Name(); }

private:
    Texture color, depth;
    Handle handle;
};

void BindWindow(glm::ivec2 size);  // draw into the window again
void ClearWindow(glm::ivec2 size);

// Triangles of the bound inputs.
void DrawCopies(int indices, int copies);
void DrawRuns(std::span<const int> starts, std::span<const int> counts);

}  // namespace Gpu
