#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/render/Effect.hpp"
#include "engine/render/Mesh.hpp"
#include "engine/render/Picture.hpp"
#include "engine/render/Texture.hpp"

// What the painter hands to the graphics card: one frame as plain data. Components never see this; they draw through
// Painter.
namespace Engine {

enum class Blend : uint8_t { Normal, Add, Replace };

struct PixelRect {
    int X = 0, Y = 0, Width = 0, Height = 0;  // from the lower left
    bool operator==(const PixelRect&) const = default;
};

struct DrawCommand {
    const Texture* Picture = nullptr;  // null: plain white
    const Mesh* Kept = nullptr;        // null: the frame's own vertices
    uint64_t PictureRevision = 0, KeptRevision = 0, MapRevision = 0;
    uint32_t First = 0, Count = 0;  // indices
    Engine::Effect Effect;
    Rect Area;  // of the picture on its page; for effects that look at neighbouring pixels
    Engine::Blend Blend = Blend::Normal;
    bool Clipped = false;
    PixelRect Clip;
    Transform Place;  // of a kept mesh, to pixels
    Color Tint;
    bool operator==(const DrawCommand&) const = default;
};

struct DrawPass {
    PixelRect Viewport;
    bool Clears = false;
    Color ClearColor;
    size_t FirstCommand = 0, CommandCount = 0;
    bool operator==(const DrawPass&) const = default;
};

// One picture, of the window or a target.
struct FrameData {
    const RenderTarget* Target = nullptr;  // null: the window
    int Width = 0, Height = 0;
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
    // Reads and uploads for a few milliseconds what this frame shows for the first time. True when all of it is there.
    virtual bool Prepare(const FrameData&) { return true; }
    virtual void ReadAhead(const Texture&) {}  // it will be needed
    virtual void UploadAhead() {}              // once a frame: what was read meanwhile
    virtual Picture Read(const RenderTarget* target, int width, int height) = 0;
    virtual void Forget(const Texture& texture) = 0;
    virtual void Forget(const Mesh& mesh) = 0;
    // Whether the card was reset, as by a new driver or a machine that woke: nothing can be drawn until Rebuild.
    virtual bool IsLost() const { return false; }
    // Drops all that is on the card, as a lost context does; the next frame brings it back.
    virtual void LoseEverything() = 0;
    // Smooth edges in the window: 1 (none), 2, 4 or 8 samples a pixel.
    virtual void SetSamples(int samples) = 0;

    uint64_t DrawnFrames = 0;
    uint64_t DrawCalls = 0;  // of the last picture
};

// OpenGL ES 3 in the current context. Throws if there is none.
std::unique_ptr<GraphicsDevice> MakeGlDevice();
// Draws nothing; for tests of logic and speed.
std::unique_ptr<GraphicsDevice> MakeNullDevice();

}  // namespace Engine
