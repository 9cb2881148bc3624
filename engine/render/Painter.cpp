#include "engine/render/Painter.hpp"

#include <algorithm>

namespace Engine {

void Painter::BeginPass(const DrawPass& pass) {
    data->Passes.push_back(pass);
    data->Passes.back().FirstCommand = data->Commands.size();
}

void Painter::EndPass() {
    DrawPass& pass = data->Passes.back();
    pass.CommandCount = data->Commands.size() - pass.FirstCommand;
}

void Painter::BeginGraphic(const Transform& toPixels, float nodeOpacity, bool clipped, const PixelRect& clip) {
    place = toPixels;
    opacity = nodeOpacity;
    state = {};
    state.Clipped = clipped;
    if (clipped) state.Clip = clip;
}

uint32_t Painter::Pack(const Color& color) const {
    const float alpha = std::clamp(color.A * opacity, 0.f, 1.f);
    const auto byte = [&](float value) {
        return static_cast<uint32_t>(std::clamp(value, 0.f, 1.f) * alpha * 255 + 0.5f);
    };
    return byte(color.R) | byte(color.G) << 8 | byte(color.B) << 16 | static_cast<uint32_t>(alpha * 255 + 0.5f) << 24;
}

uint32_t Painter::Use(const Texture* page, size_t count) {
    state.Picture = page;
    state.PictureRevision = page ? page->revision : 0;
    const size_t first = data->Passes.back().FirstCommand;
    DrawCommand* last = data->Commands.size() > first ? &data->Commands.back() : nullptr;
    if (last) {
        state.First = last->First;
        state.Count = last->Count;
    }
    if (!last || !(*last == state)) {
        state.First = static_cast<uint32_t>(data->Indices.size());
        state.Count = 0;
        data->Commands.push_back(state);
        last = &data->Commands.back();
    }
    last->Count += static_cast<uint32_t>(count);
    return static_cast<uint32_t>(data->Vertices.size());
}

void Painter::DrawSprite(const Sprite* sprite, const Rect& rect, const Color& tint) {
    DrawSpritePart(sprite, {{0, 0}, {1, 1}}, rect, tint);
}

void Painter::DrawSpritePart(const Sprite* sprite, const Rect& part, const Rect& rect, const Color& tint) {
    const uint32_t color = Pack(tint);
    if (color >> 24 == 0) return;
    if (!sprite || sprite->Parts.empty()) return AddQuad(nullptr, {}, rect, color);
    for (const Sprite::Part& piece : sprite->Parts) {
        const Rect seen = piece.Cover.Intersection(part);
        if (seen.IsEmpty()) continue;
        const auto inside = [](const Rect& whole, Vec2 point) {
            return Vec2{(point.X - whole.Min.X) / whole.Width(), (point.Y - whole.Min.Y) / whole.Height()};
        };
        const Vec2 low = inside(piece.Cover, seen.Min), high = inside(piece.Cover, seen.Max);
        const Rect& area = piece.Area;  // counts downwards
        const Rect uv{{Lerp(area.Min.X, area.Max.X, low.X), Lerp(area.Max.Y, area.Min.Y, low.Y)},
                      {Lerp(area.Min.X, area.Max.X, high.X), Lerp(area.Max.Y, area.Min.Y, high.Y)}};
        AddQuad(piece.Page, uv, {rect.At(inside(part, seen.Min)), rect.At(inside(part, seen.Max))}, color);
    }
}

void Painter::AddQuad(const Texture* page, const Rect& uv, const Rect& rect, uint32_t color) {
    const uint32_t first = Use(page, 6);
    const Vec2 origin = place * rect.Min;
    const Vec2 along = place.X * rect.Width(), up = place.Y * rect.Height();
    const Vec2 a = origin + along, b = a + up, c = origin + up;
    data->Vertices.insert(data->Vertices.end(), {{origin.X, origin.Y, uv.Min.X, uv.Min.Y, color},
                                                 {a.X, a.Y, uv.Max.X, uv.Min.Y, color},
                                                 {b.X, b.Y, uv.Max.X, uv.Max.Y, color},
                                                 {c.X, c.Y, uv.Min.X, uv.Max.Y, color}});
    data->Indices.insert(data->Indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
}

void Painter::DrawTriangles(std::span<const MeshPoint> points, std::span<const uint32_t> indices, const Texture* page) {
    const size_t count = indices.empty() ? points.size() / 3 * 3 : indices.size() / 3 * 3;
    if (count == 0) return;
    const uint32_t first = Use(page, count);
    for (const MeshPoint& point : points) {
        const Vec2 at = place * point.Position;
        data->Vertices.push_back({at.X, at.Y, point.Uv.X, point.Uv.Y, Pack(point.Tint)});
    }
    for (size_t i = 0; i < count; ++i) {
        data->Indices.push_back(first + (indices.empty() ? static_cast<uint32_t>(i) : indices[i]));
    }
}

void Painter::DrawMesh(const Mesh& mesh, const Texture* page, const Color& tint) {
    if (mesh.Indices.empty()) return;
    DrawCommand command = state;
    command.Picture = page;
    command.PictureRevision = page ? page->revision : 0;
    command.Kept = &mesh;
    command.KeptRevision = mesh.revision;
    command.First = 0;
    command.Count = static_cast<uint32_t>(mesh.Indices.size());
    command.Place = place;
    command.Tint = tint.WithAlpha(tint.A * opacity);
    data->Commands.push_back(command);
}

}  // namespace Engine
