#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/render/Picture.hpp"
#include "engine/render/Texture.hpp"

// What the painter hands to the graphics card: one frame as plain data. Components never see this; they draw through
// Painter.
namespace Engine {

struct Vertex {
    float X, Y, U, V;
    uint32_t Color;  // premultiplied, red in the lowest byte
    bool operator==(const Vertex&) const = default;
};

enum class Shader : uint8_t { Sprite, Distortion, Wave, Blur, Glow };
enum class Blend : uint8_t { Normal, Add, Replace };

// Triangles that stay on the card. Change the lists and call Changed().
class Mesh {
public:
    Mesh() = default;
    Mesh(const Mesh&) = delete;
    ~Mesh();
    std::vector<Vertex> Vertices;
    std::vector<uint32_t> Indices;
    void Changed() { ++revision; }

private:
    friend class GlDevice;
    friend class NullDevice;
    friend class Painter;
    uint32_t revision = 1;
    mutable uint32_t uploadedRevision = 0;
    mutable uint32_t vertexArray = 0, vertexBuffer = 0, indexBuffer = 0;
    mutable GraphicsDevice* device = nullptr;
};

struct PixelRect {
    int X = 0, Y = 0, Width = 0, Height = 0;  // from the lower left
    bool operator==(const PixelRect&) const = default;
};

struct DrawCommand {
    const Texture* Picture = nullptr;  // null: plain white
    const Mesh* Kept = nullptr;        // null: the frame's own vertices
    uint32_t PictureRevision = 0, KeptRevision = 0;
    uint32_t First = 0, Count = 0;  // indices
    Engine::Shader Shader = Shader::Sprite;
    Engine::Blend Blend = Blend::Normal;
    bool Clipped = false;
    PixelRect Clip;
    Transform Place;  // to pixels
    Color Tint;
    std::array<float, 16> Values{};  // what the shader wants to know
    bool operator==(const DrawCommand&) const = default;
};

struct DrawPass {
    const RenderTarget* Target = nullptr;  // null: the window
    PixelRect Viewport;
    int Width = 0, Height = 0;  // of the target
    bool Clears = false;
    Color ClearColor;
    size_t FirstCommand = 0, CommandCount = 0;
    bool operator==(const DrawPass&) const = default;
};

struct FrameData {
    std::vector<Vertex> Vertices;
    std::vector<uint32_t> Indices;
    std::vector<DrawCommand> Commands;
    std::vector<DrawPass> Passes;
    void Clear() {
        Vertices.clear();
        Indices.clear();
        Commands.clear();
        Passes.clear();
    }
    bool operator==(const FrameData&) const = default;
};

class GraphicsDevice {
public:
    virtual ~GraphicsDevice() = default;
    virtual void Draw(const FrameData& frame) = 0;
    virtual Picture Read(const RenderTarget* target, int width, int height) = 0;
    virtual void Forget(const Texture& texture) = 0;
    virtual void Forget(const Mesh& mesh) = 0;
    // Drops all that is on the card, as a lost context does; the next frame brings it back.
    virtual void LoseEverything() = 0;

    uint64_t DrawnFrames = 0;
    uint64_t DrawCalls = 0;  // of the last frame
};

// OpenGL ES 3 in the current context. Throws if there is none.
std::unique_ptr<GraphicsDevice> MakeGlDevice();
// Draws nothing; for tests of logic and speed.
std::unique_ptr<GraphicsDevice> MakeNullDevice();

}  // namespace Engine
