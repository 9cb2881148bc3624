#pragma once
#include <span>

#include "engine/maths/Geometry.hpp"
#include "engine/render/GraphicsDevice.hpp"

namespace Engine {

struct MeshPoint {
    Vec2 Position;
    Color Tint;
    Vec2 Uv;  // of the page, 0 to 1, from the top left
};

// What a Graphic draws with, in its node's own space. Neighbours with the same page, shader and blend become one draw
// call. Colours are multiplied with the node's opacity.
class Painter {
public:
    // Fills the rectangle with the whole picture; null fills it plainly.
    void DrawSprite(const Sprite* sprite, const Rect& rect, const Color& tint);
    // A part of the picture, `part` from 0,0 (lower left) to 1,1.
    void DrawSpritePart(const Sprite* sprite, const Rect& part, const Rect& rect, const Color& tint);
    // A rectangle of a page, `uv` counted from the top left: for glyphs and the like.
    void DrawPage(const Texture& page, const Rect& uv, const Rect& rect, const Color& tint);
    // Three points a triangle, or indices into the points. Both faces are seen.
    void DrawTriangles(std::span<const MeshPoint> points, std::span<const uint32_t> indices = {},
                       const Texture* page = nullptr);
    void DrawMesh(const Mesh& mesh, const Texture* page = nullptr, const Color& tint = {});
    void DrawLine(std::span<const Vec2> points, float width, const Color& color, bool closed = false);

    // For all that follows in this Graphic.
    void SetBlend(Blend blend) { state.Blend = blend; }
    void SetEffect(const Effect& effect);

    // From the node's own space to the picture's pixels.
    const Transform& GetPlace() const { return place; }
    float GetOpacity() const { return opacity; }

    // The renderer's side.
    void Begin(FrameData& frame) { data = &frame; }
    void BeginPass(const DrawPass& pass);  // needs Begin
    void BeginGraphic(const Transform& toPixels, float nodeOpacity, bool clipped, const PixelRect& clip);
    void EndPass();

private:
    uint32_t Pack(const Color& color) const { return PackColor(color, opacity); }
    bool IsSeen(const Rect& pixels) const;
    void AddQuad(const Texture* page, Rect uv, Rect rect, uint32_t color);
    void AddMesh(const Mesh& mesh, const Texture* page, const Color& tint);
    // Room for `count` indices in a command of the current state; answers the first vertex' number.
    uint32_t Use(const Texture* page, size_t count);

    FrameData* data = nullptr;
    DrawCommand state;
    Transform place;
    Rect view;     // of the pass, in pixels
    Mesh scratch;  // for lines
    float opacity = 1;
};

}  // namespace Engine
