#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/maths/Geometry.hpp"
#include "engine/render/Mesh.hpp"
#include "engine/render/Picture.hpp"

namespace Engine {

class GraphicsDevice;
struct FrameData;

// A picture on the graphics card. It gets there when it is first drawn, and again after the card lost everything: so it
// keeps the way to its pixels, not the pixels.
class Texture {
public:
    using Source = std::function<std::shared_ptr<const Picture>()>;
    Texture(int width, int height, Source source) : Width(width), Height(height), source(std::move(source)) {}
    Texture(const Texture&) = delete;
    virtual ~Texture() { Release(); }

    const int Width, Height;
    bool Smooth = true;          // else the nearest pixel
    bool Repeats = false;        // beyond its edges
    bool Premultiplied = false;  // the source's colours are multiplied with their opacity already
    bool IsFile = false;         // the source may be asked beside the main thread
    int MipLevels = 0;           // smaller copies for drawing it small

    // The source would now give other pixels.
    void Changed() { Changed(0, 0, Width, Height); }
    // Only in this part, counted from the top left.
    void Changed(int x, int y, int width, int height);

protected:
    void Release();
    friend class GlDevice;
    friend class NullDevice;
    friend class TextureStream;
    friend class Painter;
    Source source;
    uint64_t revision = NextRevision();
    mutable int dirtyLeft = 0, dirtyTop = 0, dirtyRight = 0, dirtyBottom = 0;
    uint64_t drawn = 0;  // the number of the last picture that was drawn into it
    // The device's side; it fills these in.
    mutable uint64_t uploadedRevision = 0;
    mutable uint32_t deviceId = 0;
    mutable GraphicsDevice* device = nullptr;
};

// A picture as an artist drew it: from one page, or from several where it is too large for one.
struct Sprite {
    struct Part {
        const Texture* Page = nullptr;
        Rect Area;   // of the page, 0 to 1, counted from the top left as in the file
        Rect Cover;  // of the sprite, 0 to 1, counted from the lower left
    };
    std::vector<Part> Parts;
    Vec2 Size;               // in picture pixels: PicturePixelsPerUnit on canvases, Scene::PixelsPerUnit in the world
    Vec2 Pivot{0.5f, 0.5f};  // where it is held: 0,0 is the lower left corner
    // The frame that nine-slice pictures keep unscaled, in picture pixels.
    float BorderLeft = 0, BorderBottom = 0, BorderRight = 0, BorderTop = 0;
    const Sprite* Mirrored = nullptr;                 // to be drawn instead when it is turned round
    std::map<std::string, Vec2, std::less<>> Points;  // named places, in picture pixels from the pivot

    Vec2 GetPoint(std::string_view name) const {  // the pivot where there is none
        const auto found = Points.find(name);
        return found == Points.end() ? Vec2{} : found->second;
    }
};

// A texture that cameras and Renderer::Bake draw into. What it shows is lost with the graphics context: cameras draw it
// again, who bakes listens to Renderer::PicturesLost.
class RenderTarget final : public Texture {
public:
    RenderTarget(int width, int height, int samples = 1);
    ~RenderTarget() override;
    const int Samples;  // for smooth edges: 1, 2, 4 or 8

    // To show it: `image->Picture = target.GetSprite();`
    const Sprite* GetSprite() const { return &whole; }

private:
    friend class GlDevice;
    friend class Renderer;
    Sprite whole;
    std::unique_ptr<FrameData> shown;
    mutable uint32_t frameBuffer = 0, sampledBuffer = 0, sampledColor = 0;
};

inline constexpr float PicturePixelsPerUnit = 2;  // of pictures on canvases

}  // namespace Engine
