#include "engine/render/Image.hpp"

#include <algorithm>
#include <array>
#include <span>
#include <utility>

#include "engine/app/App.hpp"
#include "engine/resources/Resources.hpp"
#include "engine/scene/ComponentTypes.hpp"

namespace Engine {

ENGINE_COMPONENT(Image);

namespace {

struct ClippedCorner {
    static constexpr size_t Most = 8;
    std::array<Vec2, Most> Points;
    size_t Count = 0;
};

// Clips a triangle to a rectangle, one edge after the other.
ClippedCorner ClipCorner(const std::array<Vec2, 3>& triangle, const Rect& rect) {
    ClippedCorner shape;
    for (const Vec2 point : triangle) shape.Points[shape.Count++] = point;
    const auto cut = [&](auto depth) {  // `depth` returns a point's distance from the edge; it is positive inside
        const ClippedCorner before = std::exchange(shape, {});
        for (size_t i = 0; i < before.Count; ++i) {
            const Vec2 here = before.Points[i], next = before.Points[(i + 1) % before.Count];
            const float in = depth(here), nextIn = depth(next);
            if (in >= 0) shape.Points[shape.Count++] = here;
            if ((in < 0) != (nextIn < 0)) shape.Points[shape.Count++] = here + (next - here) * (in / (in - nextIn));
        }
    };
    cut([&](Vec2 p) { return p.X - rect.Min.X; });
    cut([&](Vec2 p) { return rect.Max.X - p.X; });
    cut([&](Vec2 p) { return p.Y - rect.Min.Y; });
    cut([&](Vec2 p) { return rect.Max.Y - p.Y; });
    return shape;
}

}  // namespace

Rect Graphic::GetBounds() const { return GetNode().GetRect(); }

float Image::PixelsPerUnit() const { return GetNode().IsOnCanvas() ? PicturePixelsPerUnit : GetScene().PixelsPerUnit; }

Vec2 Image::GetNaturalSize() const { return Picture ? Picture->Size / PixelsPerUnit() : Vec2{}; }

Rect Image::GetBounds() const {
    const Rect& own = GetNode().GetRect();
    if (!Picture) return own;
    if (own.Size() == Vec2{}) {
        const Vec2 size = GetNaturalSize();
        Vec2 pivot = Picture->Pivot;
        if (FlipX) pivot.X = 1 - pivot.X;
        if (FlipY) pivot.Y = 1 - pivot.Y;
        return Rect::At(-(size * pivot), size);
    }
    if (!KeepsAspect || Picture->Size.X <= 0 || Picture->Size.Y <= 0) return own;
    const float scale = std::min(own.Width() / Picture->Size.X, own.Height() / Picture->Size.Y);
    return Rect::Around(own.Centre(), Picture->Size * scale);
}

void Image::ShowSprite(std::string_view sprite) { Picture = GetApp().Resources.GetSprite(sprite); }

void Image::Draw(Painter& painter) {
    Rect rect = GetBounds();
    // Light must come from the same side in all images. A mirrored image therefore shows a variant of the picture that
    // is lit from the other side.
    const Transform& place = painter.GetPlace();
    const bool isMirrored = FlipX != (place.X.X * place.Y.Y < place.X.Y * place.Y.X);
    const Sprite* sprite = isMirrored && Picture && Picture->Mirrored ? Picture->Mirrored : Picture;
    if (FlipX) std::swap(rect.Min.X, rect.Max.X);
    if (FlipY) std::swap(rect.Min.Y, rect.Max.Y);
    if (Shape == Form::Filled) return DrawFilled(painter, sprite, rect);
    if (!sprite) return painter.DrawSprite(nullptr, rect, Tint);
    if (Shape == Form::Tiled) return DrawTiled(painter, *sprite, rect);
    const bool framed = sprite->BorderLeft + sprite->BorderRight + sprite->BorderTop + sprite->BorderBottom > 0;
    if (framed) return DrawSliced(painter, *sprite, rect);
    painter.DrawSprite(sprite, rect, Tint);
}

void Image::DrawSliced(Painter& painter, const Sprite& sprite, const Rect& rect) const {
    // The borders shrink if they don't fit into the rectangle.
    const float unit = 1 / PixelsPerUnit();
    const float across = std::abs(rect.Width()), tall = std::abs(rect.Height());
    const float wide = (sprite.BorderLeft + sprite.BorderRight) * unit;
    const float high = (sprite.BorderBottom + sprite.BorderTop) * unit;
    const float shrink = unit * std::min({1.f, wide > 0 ? across / wide : 1.f, high > 0 ? tall / high : 1.f});
    if (across <= 0 || tall <= 0) return;
    const std::array xs{0.f, sprite.BorderLeft * shrink / across, 1 - sprite.BorderRight * shrink / across, 1.f};
    const std::array ys{0.f, sprite.BorderBottom * shrink / tall, 1 - sprite.BorderTop * shrink / tall, 1.f};
    const std::array us{0.f, sprite.BorderLeft / sprite.Size.X, 1 - sprite.BorderRight / sprite.Size.X, 1.f};
    const std::array vs{0.f, sprite.BorderBottom / sprite.Size.Y, 1 - sprite.BorderTop / sprite.Size.Y, 1.f};
    for (size_t y = 0; y < 3; ++y) {
        for (size_t x = 0; x < 3; ++x) {
            if (xs[x + 1] <= xs[x] || ys[y + 1] <= ys[y]) continue;
            painter.DrawSpritePart(&sprite, {{us[x], vs[y]}, {us[x + 1], vs[y + 1]}},
                                   {rect.At(Vec2{xs[x], ys[y]}), rect.At(Vec2{xs[x + 1], ys[y + 1]})}, Tint);
        }
    }
}

void Image::DrawTiled(Painter& painter, const Sprite& sprite, const Rect& rect) const {
    const Vec2 tile = sprite.Size / PixelsPerUnit();
    constexpr float MostTiles = 10000;  // upper limit, in case a layout has a wrong size
    if (tile.X <= 0 || tile.Y <= 0 || rect.Width() / tile.X * (rect.Height() / tile.Y) > MostTiles) {
        return painter.DrawSprite(&sprite, rect, Tint);
    }
    for (float y = rect.Min.Y; y < rect.Max.Y; y += tile.Y) {
        for (float x = rect.Min.X; x < rect.Max.X; x += tile.X) {
            const Vec2 seen{std::min(1.f, (rect.Max.X - x) / tile.X), std::min(1.f, (rect.Max.Y - y) / tile.Y)};
            painter.DrawSpritePart(&sprite, {{0, 0}, seen}, Rect::At({x, y}, tile * seen), Tint);
        }
    }
}

void Image::DrawFilled(Painter& painter, const Sprite* sprite, const Rect& rect) const {
    const float fill = std::clamp(Fill, 0.f, 1.f);
    if (fill <= 0) return;
    if (FillFrom != From::Round) {
        Rect part{{0, 0}, {1, 1}};
        if (FillFrom == From::Left) part.Max.X = fill;
        if (FillFrom == From::Right) part.Min.X = 1 - fill;
        if (FillFrom == From::Bottom) part.Max.Y = fill;
        if (FillFrom == From::Top) part.Min.Y = 1 - fill;
        return painter.DrawSpritePart(sprite, part, {rect.At(part.Min), rect.At(part.Max)}, Tint);
    }
    // Draws triangles around the middle of the picture, with a point at each corner. Coordinates run from 0,0 to 1,1.
    const auto edge = [&](float turn) {  // from 0 at the top to 1 after a full turn
        const Vec2 way = Vec2{0, 1}.Rotated(turn * -360);
        return Vec2{0.5f, 0.5f} + way * (0.5f / std::max(std::abs(way.X), std::abs(way.Y)));
    };
    float from = 0;
    for (const float corner : {0.125f, 0.375f, 0.625f, 0.875f, 1.f}) {
        const float to = std::min(corner, fill);
        if (to > from) DrawCorner(painter, sprite, rect, {Vec2{0.5f, 0.5f}, edge(from), edge(to)});
        from = to;
    }
}

void Image::DrawCorner(Painter& painter, const Sprite* sprite, const Rect& rect,
                       const std::array<Vec2, 3>& corner) const {
    static const Sprite::Part plain{nullptr, {}, {{0, 0}, {1, 1}}};
    const std::span<const Sprite::Part> parts =
        sprite && !sprite->Parts.empty() ? std::span(sprite->Parts) : std::span(&plain, 1);
    for (const Sprite::Part& part : parts) {
        // Clips the triangle to this part of the picture, because the texture also contains other pictures.
        const ClippedCorner seen = ClipCorner(corner, part.Cover);
        std::array<MeshPoint, ClippedCorner::Most> points;
        std::array<uint32_t, 3 * ClippedCorner::Most> indices;
        size_t used = 0;
        for (uint32_t i = 0; i < seen.Count; ++i) {
            const Vec2 inside{(seen.Points[i].X - part.Cover.Min.X) / part.Cover.Width(),
                              (part.Cover.Max.Y - seen.Points[i].Y) / part.Cover.Height()};
            points[i] = {rect.At(seen.Points[i]), Tint, part.Area.At(inside)};
            if (i < 2) continue;
            for (const uint32_t index : {0u, i - 1, i}) indices[used++] = index;
        }
        painter.DrawTriangles({points.data(), seen.Count}, {indices.data(), used}, part.Page);
    }
}

}  // namespace Engine
