/*
 * Wraps OpenGL objects in owners and issues the draw calls that use them. Buffers are filled and
 * described to an Inputs, a Program is put in use, textures are bound to units and a Target or the
 * window is bound; then DrawCopies or DrawRuns draws with whatever is bound at that moment. Most
 * methods bind what they work on and leave it bound, so their order matters to the caller. Shaders
 * that fail to compile or link, and framebuffers the driver rejects, throw an Error.
 */
#include "engine/draw/gpu.h"

#include <epoxy/gl.h>

#include "engine/base/error.h"

namespace Gpu {
namespace {

// Starts at 1, so anyone who remembers a generation of 0 finds a difference at the first
// comparison and builds their objects then.
int generation = 1;

// Indexed by BufferKind, and the next table by Number: the order has to follow the enums.
constexpr GLenum bufferTargets[] = {GL_ARRAY_BUFFER, GL_ELEMENT_ARRAY_BUFFER, GL_TEXTURE_BUFFER};
constexpr GLenum numbers[] = {GL_FLOAT, GL_UNSIGNED_BYTE, GL_UNSIGNED_SHORT, GL_INT_2_10_10_10_REV};

struct PixelFormat {
    GLint stored;
    GLenum order, number;
};
// Indexed by Format, in the order of that enum. `stored` is the layout on the card, the other two
// describe the pixels handed over.
constexpr PixelFormat formats[] = {{GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE},
                                   {GL_R8, GL_RED, GL_UNSIGNED_BYTE},
                                   {GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8},
                                   {GL_DEPTH_COMPONENT16, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT}};

Handle NewBuffer() {
    GLuint name;
    glGenBuffers(1, &name);
    glBindBuffer(GL_COPY_WRITE_BUFFER, name);  // the first binding makes it
    return {name, [](uint32_t old) { glDeleteBuffers(1, &old); }};
}

// Leaves the binding to the caller, because the first one fixes for good whether the texture is
// plain, multisampled or a view of a buffer.
Handle NewTexture() {
    GLuint name;
    glGenTextures(1, &name);
    return {name, [](uint32_t old) { glDeleteTextures(1, &old); }};
}

Handle Compile(std::string_view title, GLenum kind, std::string_view source) {
    Handle shader(glCreateShader(kind), [](uint32_t old) { glDeleteShader(old); });
    // The #line makes the compiler's log count lines within the caller's source. The length of -1
    // means "up to the zero"; the source gets its real length, since a string_view need not end
    // with one.
    const char* texts[] = {"#version 330 core\n#line 1\n", source.data()};
    const GLint lengths[] = {-1, GLint(source.size())};
    glShaderSource(shader.Name(), 2, texts, lengths);
    glCompileShader(shader.Name());
    GLint good;
    glGetShaderiv(shader.Name(), GL_COMPILE_STATUS, &good);
    if (!good) {
        char log[2000];
        glGetShaderInfoLog(shader.Name(), sizeof log, nullptr, log);
        throw Error("The {} shader of '{}' does not compile: {}", kind == GL_VERTEX_SHADER ? "vertex" : "fragment",
                    title, log);
    }
    return shader;
}

}  // namespace

int Generation() { return generation; }
void LoseContext() { ++generation; }

// Needs a current context. Both names belong to Mesa's software rasterisers.
bool IsSoftware() {
    std::string_view renderer(reinterpret_cast<const char*>(glGetString(GL_RENDERER)));
    return renderer.find("llvmpipe") != renderer.npos || renderer.find("softpipe") != renderer.npos;
}

Program::Program(std::string_view title, std::string_view vertex, std::string_view fragment) {
    // Both shaders are released when the constructor ends; OpenGL keeps attached ones until the
    // program itself is deleted.
    Handle vertexShader = Compile(title, GL_VERTEX_SHADER, vertex);
    Handle fragmentShader = Compile(title, GL_FRAGMENT_SHADER, fragment);
    handle = {glCreateProgram(), [](uint32_t old) { glDeleteProgram(old); }};
    glAttachShader(handle.Name(), vertexShader.Name());
    glAttachShader(handle.Name(), fragmentShader.Name());
    glLinkProgram(handle.Name());
    GLint good;
    glGetProgramiv(handle.Name(), GL_LINK_STATUS, &good);
    if (!good) {
        char log[2000];
        glGetProgramInfoLog(handle.Name(), sizeof log, nullptr, log);
        throw Error("The shaders of '{}' do not fit together: {}", title, log);
    }
}

void Program::Use() const { glUseProgram(handle.Name()); }
int Program::Uniform(const char* name) const { return glGetUniformLocation(handle.Name(), name); }

// These act on the program in use, so Use() comes first. OpenGL ignores a location of -1, so a
// uniform the shaders do without may be set all the same.
void Set(int uniform, int value) { glUniform1i(uniform, value); }
void Set(int uniform, float value) { glUniform1f(uniform, value); }
void Set(int uniform, glm::vec2 value) { glUniform2fv(uniform, 1, &value.x); }
void Set(int uniform, glm::vec3 value) { glUniform3fv(uniform, 1, &value.x); }
void Set(int uniform, glm::vec4 value) { glUniform4fv(uniform, 1, &value.x); }
void Set(int uniform, const glm::mat4& value) { glUniformMatrix4fv(uniform, 1, GL_FALSE, &value[0].x); }

Buffer::Buffer(BufferKind kind) : handle(NewBuffer()), kind(kind) {}
void Buffer::Bind() const { glBindBuffer(bufferTargets[int(kind)], handle.Name()); }

void Buffer::FillBytes(const void* data, size_t size) {
    // Through GL_COPY_WRITE_BUFFER: binding indices would change the inputs that are bound.
    glBindBuffer(GL_COPY_WRITE_BUFFER, handle.Name());
    // A first fill of 100 bytes reserves exactly 100; a later one of 120 reserves 180, and 150
    // after that fits without growing.
    if (size > capacity) capacity = capacity ? size + size / 2 : size;  // most are filled only once
    // Fresh memory, so that nobody waits until the card is done with the old.
    glBufferData(GL_COPY_WRITE_BUFFER, GLsizeiptr(capacity), nullptr, GL_STREAM_DRAW);
    if (size) glBufferSubData(GL_COPY_WRITE_BUFFER, 0, GLsizeiptr(size), data);
}

// The vertex array records the buffer bound to GL_ARRAY_BUFFER at the moment of the pointer call,
// so both must be bound before it, and the buffer has to be of kind Vertices.
void Inputs::Add(const Buffer& buffer, const Field& field) {
    Bind();
    buffer.Bind();
    glEnableVertexAttribArray(field.location);
    glVertexAttribPointer(field.location, field.count, numbers[int(field.number)], field.normalized, field.stride,
                          reinterpret_cast<const void*>(field.offset));
    // A divisor of 1 moves on once per copy, 0 once per vertex.
    glVertexAttribDivisor(field.location, field.perInstance);
}

// For integer inputs such as uvec4: the plain pointer call would turn the numbers into floats.
// `normalized` has no effect here.
void Inputs::AddWhole(const Buffer& buffer, const Field& field) {
    Bind();
    buffer.Bind();
    glEnableVertexAttribArray(field.location);
    glVertexAttribIPointer(field.location, field.count, numbers[int(field.number)], field.stride,
                           reinterpret_cast<const void*>(field.offset));
    glVertexAttribDivisor(field.location, field.perInstance);
}

void Inputs::SetIndices(const Buffer& buffer) {
    Bind();
    buffer.Bind();
}

void Inputs::Bind() const {
    // Made late, so an Inputs can exist before there is a context. The name stays set after
    // LoseContext(), so the owner has to replace the whole object then.
    if (!handle.Name()) {
        GLuint name;
        glGenVertexArrays(1, &name);
        handle = {name, [](uint32_t old) { glDeleteVertexArrays(1, &old); }};
    }
    glBindVertexArray(handle.Name());
}

Texture::Texture(Format format, glm::ivec2 size, const void* pixels, int samples)
    : handle(NewTexture()), target(samples ? GL_TEXTURE_2D_MULTISAMPLE : GL_TEXTURE_2D), format(format), size(size) {
    const PixelFormat& pixel = formats[int(format)];
    glBindTexture(target, handle.Name());
    // Multisampled textures take neither pixels nor filters, so `pixels` is ignored and the rest
    // is skipped.
    if (samples) {
        glTexImage2DMultisample(target, samples, pixel.stored, size.x, size.y, GL_TRUE);
        return;
    }
    const GLint filter = pixel.order == GL_DEPTH_STENCIL ? GL_NEAREST : GL_LINEAR;
    // Rows are packed without gaps. With OpenGL's default of 4, a gray row 5 pixels wide would be
    // read as 8 bytes.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexImage2D(target, 0, pixel.stored, size.x, size.y, 0, pixel.order, pixel.number, pixels);
    // The default filter expects smaller copies, and without them the texture would count as
    // incomplete.
    glTexParameteri(target, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(target, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(target, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(target, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

// A view, not a copy: Buffer::Fill keeps the buffer's name, so new contents show up here without a
// new texture. Size() stays 0.
Texture::Texture(const Buffer& texels) : handle(NewTexture()), target(GL_TEXTURE_BUFFER) {
    glBindTexture(target, handle.Name());
    glTexBuffer(target, GL_RGBA32F, texels.Name());
}

// `halved` is the level, 0 being the full picture; `at` and `part` count pixels of that level,
// which AddHalves must have made first.
void Texture::Update(glm::ivec2 at, glm::ivec2 part, const void* pixels, int halved) {
    glBindTexture(target, handle.Name());
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(target, halved, at.x, at.y, part.x, part.y, formats[int(format)].order, formats[int(format)].number,
                    pixels);
}

// Sampling then answers whether the given depth is at most the stored one, and the linear filter
// blends the answers of neighbouring texels.
void Texture::CompareDepth() const {
    glBindTexture(target, handle.Name());
    glTexParameteri(target, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
    glTexParameteri(target, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
    glTexParameteri(target, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(target, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

void Texture::AddHalves(int count) {
    const PixelFormat& pixel = formats[int(format)];
    glBindTexture(target, handle.Name());
    // A 1024 wide texture with a count of 3 gets levels of 512, 256 and 128. Neither side may
    // shrink to 0.
    for (int i = 1; i <= count; i++)
        glTexImage2D(target, i, pixel.stored, size.x >> i, size.y >> i, 0, pixel.order, pixel.number, nullptr);
    // Without this limit OpenGL would expect levels all the way down to 1 x 1.
    glTexParameteri(target, GL_TEXTURE_MAX_LEVEL, count);
    glTexParameteri(target, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
}

// The unit stays active, so making or updating another texture of the same target afterwards
// replaces what is bound to it.
void Texture::Bind(int unit) const {
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(target, handle.Name());
}

Target::Target(glm::ivec2 size, int samples, Parts parts)
    : depth(parts == Parts::Both ? Format::Depth : Format::Shadow, size, nullptr, samples) {
    if (parts == Parts::Both) color = Texture(Format::Color, size, nullptr, samples);
    GLuint name;
    glGenFramebuffers(1, &name);
    handle = {name, [](uint32_t old) { glDeleteFramebuffers(1, &old); }};
    const GLenum kind = samples ? GL_TEXTURE_2D_MULTISAMPLE : GL_TEXTURE_2D;
    glBindFramebuffer(GL_FRAMEBUFFER, name);
    // Format::Depth carries a stencil and is attached as both; Format::Shadow has none.
    const GLenum place = parts == Parts::Both ? GL_DEPTH_STENCIL_ATTACHMENT : GL_DEPTH_ATTACHMENT;
    glFramebufferTexture2D(GL_FRAMEBUFFER, place, kind, depth.Name(), 0);
    if (parts == Parts::Both) {
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, kind, color.Name(), 0);
    } else {
        // With no colour attached, drawing and reading colour must be switched off or the
        // framebuffer is incomplete.
        glDrawBuffer(GL_NONE);
        glReadBuffer(GL_NONE);
    }
    if (GLenum status = glCheckFramebufferStatus(GL_FRAMEBUFFER); status != GL_FRAMEBUFFER_COMPLETE)
        throw Error("The driver refuses a picture of {} x {} with {} samples (status {:#x}).", size.x, size.y, samples,
                    status);
}

void Target::Bind() const {
    glBindFramebuffer(GL_FRAMEBUFFER, handle.Name());
    glViewport(0, 0, Size().x, Size().y);
}

void Target::CopyTo(const Target& to, bool withDepth) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, handle.Name());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.Name());
    // The size of `to` decides how much is copied, one to one from the lower left. GL_NEAREST is
    // required as soon as depth is included.
    glm::ivec2 part = to.Size();
    glBlitFramebuffer(0, 0, part.x, part.y, 0, 0, part.x, part.y,
                      GL_COLOR_BUFFER_BIT | (withDepth ? GL_DEPTH_BUFFER_BIT : 0), GL_NEAREST);
}

// With the stencil, though nobody needs it: drivers copy whole pixels many times as fast as parts of them.
void Target::SlideTo(const Target& to, glm::ivec2 by) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, handle.Name());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to.Name());
    // Keeps only what is still inside after the move. For 100 x 50 and `by` (10, -5), the part
    // from (0, 5) to (90, 50) lands on (10, 0) to (100, 45); the uncovered strips of `to` keep
    // their old contents.
    glm::ivec2 low = glm::max(-by, 0), high = Size() - glm::max(by, 0);
    glBlitFramebuffer(low.x, low.y, high.x, high.y, low.x + by.x, low.y + by.y, high.x + by.x, high.y + by.y,
                      GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT, GL_NEAREST);
}

void Target::CopyToWindow(glm::ivec2 corner) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, handle.Name());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    glBlitFramebuffer(0, 0, Size().x, Size().y, corner.x, corner.y, corner.x + Size().x, corner.y + Size().y,
                      GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void BindWindow(glm::ivec2 size) {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(0, 0, size.x, size.y);
}

void ClearWindow(glm::ivec2 size) {
    BindWindow(size);
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

// Reads 32-bit indices from the start of the index buffer held by the bound Inputs.
void DrawCopies(int indices, int copies) {
    glDrawElementsInstanced(GL_TRIANGLES, indices, GL_UNSIGNED_INT, nullptr, copies);
}

// Both spans must be equally long. Starts count indices while OpenGL wants bytes, so 6 becomes 24.
// The static list saves an allocation per call and ties this to one thread at a time.
void DrawRuns(std::span<const int> starts, std::span<const int> counts) {
    static std::vector<const void*> offsets;
    offsets.clear();
    for (int start : starts) offsets.push_back(reinterpret_cast<const void*>(size_t(start) * sizeof(uint32_t)));
    glMultiDrawElements(GL_TRIANGLES, counts.data(), GL_UNSIGNED_INT, offsets.data(), GLsizei(counts.size()));
}

}  // namespace Gpu
