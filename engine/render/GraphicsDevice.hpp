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

// The interface to the graphics card, and the frames that the painter prepares for it. Components don't use this
// interface; they draw with the Painter.
namespace Engine {

enum class Blend : uint8_t { Normal, Add, Replace };

struct PixelRect {
    int X = 0, Y = 0, Width = 0, Height = 0;  // in pixels; X and Y count from the lower left corner
    bool operator==(const PixelRect&) const = default;
};

struct DrawCommand {
    const Texture* Picture = nullptr;  // null for a plain colour
    // A mesh that stays in the graphics card's memory. Null if the vertices are part of the frame.
    const Mesh* Kept = nullptr;
    uint64_t PictureRevision = 0, KeptRevision = 0, MapRevision = 0;
    uint32_t First = 0, Count = 0;  // the range of indices that this command draws
    Engine::Effect Effect;
    Rect Area;  // the picture's part of the texture, for effects that read neighbouring pixels
    Engine::Blend Blend = Blend::Normal;
    bool Clipped = false;
    PixelRect Clip;
    Transform Place;  // transforms a kept mesh to pixels; unused if Kept is null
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

// Everything that is drawn in one frame of the window or of a render target.
struct FrameData {
    const RenderTarget* Target = nullptr;  // null for the window
    int Width = 0, Height = 0;
    int WindowWidth = 0, WindowHeight = 0;  // the window's own size, to which the picture is scaled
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
    // Loads new textures of a frame for a few milliseconds. Returns true once all of them are on the graphics card.
    virtual bool Prepare(const FrameData&) { return true; }
    virtual void PreloadPictures(const Texture&) {}  // begins to read a texture that will be needed soon
    virtual void UploadAhead() {}                    // called once a frame to upload preloaded textures
    virtual Picture Read(const RenderTarget* target, int width, int height) = 0;
    virtual void Forget(const Texture& texture) = 0;
    virtual void Forget(const Mesh& mesh) = 0;
    // Returns true if the graphics context was lost, for example after suspend. Nothing can be drawn until the
    // renderer's Rebuild function has been called.
    virtual bool IsLost() const { return false; }
    // Deletes everything on the graphics card, to test a lost context. Textures and meshes are uploaded again with the
    // next frame.
    virtual void ForgetAll() = 0;
    // Sets the number of samples per pixel for multisample anti-aliasing in the window: 1 (off), 2, 4 or 8.
    virtual void SetSamples(int samples) = 0;

    uint64_t DrawnFrames = 0;
    uint64_t DrawCalls = 0;  // number of draw calls in the last frame
};

// Creates a device for OpenGL ES 3 in the current context. Throws if there is no such context.
std::unique_ptr<GraphicsDevice> MakeGlDevice();
// Creates a device that draws nothing, for tests.
std::unique_ptr<GraphicsDevice> MakeNullDevice();

}  // namespace Engine
