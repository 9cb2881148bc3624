#pragma once
#include <span>

#include "engine/maths/Geometry.hpp"
#include "engine/render/GraphicsDevice.hpp"

namespace Engine {

struct MeshPoint {
    Vec2 Position;
    Color Tint;
    Vec2 Uv;  // position on the texture, 0 to 1 from the top left
};

// Draws for a Graphic, in its node's own space. Successive calls with the same texture, shader and blend mode become a
// single draw call. Colours are multiplied with the node's opacity.
class Painter {
public:
    // Fills the rectangle with a sprite, or with a plain colour if the sprite is null.
    void DrawSprite(const Sprite* sprite, const Rect& rect, const Color& tint);
    // Draws a part of a sprite. `part` is a fraction of the sprite, from 0,0 at the lower left to 1,1.
    void DrawSpritePart(const Sprite* sprite, const Rect& part, const Rect& rect, const Color& tint);
    // Draws a rectangle of a texture, for example a glyph. `uv` counts from the top left.
    void DrawPage(const Texture& page, const Rect& uv, const Rect& rect, const Color& tint);
    // Draws triangles, given by three points each or by indices into the points. They are visible from both sides.
    void DrawTriangles(std::span<const MeshPoint> points, std::span<const uint32_t> indices = {},
                       const Texture* page = nullptr);
    void DrawMesh(const Mesh& mesh, const Texture* page = nullptr, const Color& tint = {});
    void DrawLine(std::span<const Vec2> points, float width, const Color& color, bool closed = false);

    // Sets how the following drawing calls of the same Graphic are combined with the background.
    void SetBlend(Blend blend) { state.Blend = blend; }
    void SetEffect(const Effect& effect);

    // Returns the transform from the node's own space to pixels.
    const Transform& GetPlace() const { return place; }
    float GetOpacity() const { return opacity; }

    // The following methods are called by the renderer.
    void Begin(FrameData& frame) { data = &frame; }
    void BeginPass(const DrawPass& pass);  // must be called after Begin
    void BeginGraphic(const Transform& toPixels, float nodeOpacity, bool clipped, const PixelRect& clip);
    void EndPass();

private:
    uint32_t Pack(const Color& color) const { return PackColor(color, opacity); }
    bool IsSeen(const Rect& pixels) const;
    void AddQuad(const Texture* page, Rect uv, Rect rect, uint32_t color);
    void AddMesh(const Mesh& mesh, const Texture* page, const Color& tint);
    // Reserves `count` indices in a draw command with the current state. Returns the index of the next vertex.
    uint32_t Use(const Texture* page, size_t count);

    FrameData* data = nullptr;
    DrawCommand state;
    Transform place;
    Rect view;     // area of the current pass in pixels
    Mesh scratch;  // a mesh that is reused to create lines and triangles
    float opacity = 1;
};

}  // namespace Engine
