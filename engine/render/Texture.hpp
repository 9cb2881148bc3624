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

// A picture on the graphics card. It is uploaded when it is first drawn, and once more after the graphics context was
// lost. Therefore the texture keeps a function that returns its pixels.
class Texture {
public:
    using Source = std::function<std::shared_ptr<const Picture>()>;
    Texture(int width, int height, Source source) : Width(width), Height(height), source(std::move(source)) {}
    Texture(const Texture&) = delete;
    virtual ~Texture() { Release(); }

    const int Width, Height;
    bool Smooth = true;          // interpolates between pixels
    bool Repeats = false;        // repeats the picture beyond its edges
    bool Premultiplied = false;  // the source has premultiplied alpha
    bool IsFile = false;         // the source reads a file, and may be called from another thread
    int MipLevels = 0;           // number of additional, smaller copies for drawing the texture in small sizes

    // Must be called when the texture's pixels have changed.
    void Changed() { Changed(0, 0, Width, Height); }
    // Must be called when only the pixels in this area have changed. Coordinates are counted from the top left.
    void Changed(int x, int y, int width, int height);

protected:
    void Release();
    friend class GlDevice;
    friend class TextureStream;
    friend class Painter;
    Source source;
    uint64_t revision = NextRevision();
    mutable int dirtyLeft = 0, dirtyTop = 0, dirtyRight = 0, dirtyBottom = 0;
    uint64_t drawn = 0;  // only for render targets: the revision of the last picture drawn into it
    // These fields are set by the graphics device.
    mutable uint64_t uploadedRevision = 0;
    mutable uint32_t deviceId = 0;
    mutable GraphicsDevice* device = nullptr;
};

// A picture on an atlas page. If the picture is too large for one page, it is divided into parts on several pages.
struct Sprite {
    struct Part {
        const Texture* Page = nullptr;
        Rect Area;   // position on the page, 0 to 1 from the top left
        Rect Cover;  // position in the sprite, 0 to 1 from the lower left
    };
    std::vector<Part> Parts;
    Vec2 Size;               // in picture pixels; see PicturePixelsPerUnit and Scene::PixelsPerUnit
    Vec2 Pivot{0.5f, 0.5f};  // relative to the size; 0,0 is the lower left corner
    // The widths of a nine-slice picture's borders, in picture pixels. Borders aren't stretched.
    float BorderLeft = 0, BorderBottom = 0, BorderRight = 0, BorderTop = 0;
    const Sprite* Mirrored = nullptr;                 // the sprite to use when this one is drawn mirrored
    std::map<std::string, Vec2, std::less<>> Points;  // named positions in the picture, in pixels from the pivot

    Vec2 GetPoint(std::string_view name) const {  // returns the pivot if there is no such point
        const auto found = Points.find(name);
        return found == Points.end() ? Vec2{} : found->second;
    }
};

// A texture that cameras and Renderer::Bake draw into. Its picture is lost with the graphics context. Cameras then
// redraw their pictures; for baked pictures, subscribe to Renderer::PicturesLost.
class RenderTarget final : public Texture {
public:
    RenderTarget(int width, int height, int samples = 1);
    ~RenderTarget() override;
    const int Samples;  // samples for each pixel: 1, 2, 4 or 8

    // Returns a sprite that shows the target: `image->Picture = target.GetSprite();`
    const Sprite* GetSprite() const { return &whole; }

private:
    friend class GlDevice;
    friend class Renderer;
    Sprite whole;
    std::unique_ptr<FrameData> shown;
    mutable uint32_t frameBuffer = 0, sampledBuffer = 0, sampledColor = 0;
};

inline constexpr float PicturePixelsPerUnit = 2;  // number of picture pixels in a canvas unit

}  // namespace Engine
