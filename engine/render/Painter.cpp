#include "engine/render/Painter.hpp"

#include <algorithm>

namespace Engine {

void Painter::BeginPass(const DrawPass& pass) {
    data->Passes.push_back(pass);
    data->Passes.back().FirstCommand = data->Commands.size();
    const PixelRect& area = pass.Viewport;
    view = Rect::At({static_cast<float>(area.X), static_cast<float>(area.Y)},
                    {static_cast<float>(area.Width), static_cast<float>(area.Height)});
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

void Painter::SetEffect(const Effect& effect) {
    state.Effect = effect;
    state.MapRevision = effect.Map ? effect.Map->revision : 0;
    if (effect.Kind != Shader::Sprite || effect == Effect{}) return;
    const std::array<float, 16>& hole = effect.Values;  // the corners of the sprite's hole, converted to pixels below
    const Rect pixels = place.Around({{hole[0], hole[1]}, {hole[2], hole[3]}});
    state.Effect.Values = {pixels.Min.X, pixels.Min.Y, pixels.Max.X, pixels.Max.Y, hole[4]};
}

bool Painter::IsSeen(const Rect& pixels) const {
    return pixels.Min.X < view.Max.X && pixels.Max.X > view.Min.X && pixels.Min.Y < view.Max.Y &&
           pixels.Max.Y > view.Min.Y;
}

uint32_t Painter::Use(const Texture* page, size_t count) {
    state.Picture = page;
    state.PictureRevision = page ? std::max({page->revision, page->drawn, page->uploadedRevision}) : 0;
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
        const Rect& area = piece.Area;  // in texture coordinates, whose y axis points down
        const Rect uv{{Lerp(area.Min.X, area.Max.X, low.X), Lerp(area.Max.Y, area.Min.Y, low.Y)},
                      {Lerp(area.Min.X, area.Max.X, high.X), Lerp(area.Max.Y, area.Min.Y, high.Y)}};
        AddQuad(piece.Page, uv, {rect.At(inside(part, seen.Min)), rect.At(inside(part, seen.Max))}, color);
    }
}

void Painter::DrawPage(const Texture& page, const Rect& uv, const Rect& rect, const Color& tint) {
    const uint32_t color = Pack(tint);
    if (color >> 24 != 0) AddQuad(&page, {{uv.Min.X, uv.Max.Y}, {uv.Max.X, uv.Min.Y}}, rect, color);
}

void Painter::AddQuad(const Texture* page, Rect uv, Rect rect, uint32_t color) {
    state.Area = {};
    if (state.Effect.Kind != Shader::Sprite) {
        state.Area = {{std::min(uv.Min.X, uv.Max.X), std::min(uv.Min.Y, uv.Max.Y)},
                      {std::max(uv.Min.X, uv.Max.X), std::max(uv.Min.Y, uv.Max.Y)}};
    }
    if (state.Effect.Kind == Shader::Glow && page) {  // makes room for the glow, which extends beyond the picture
        const float size = state.Effect.Values[4];
        const Vec2 texel{size / static_cast<float>(page->Width), size / static_cast<float>(page->Height)};
        const Vec2 part{texel.X / (uv.Max.X - uv.Min.X), texel.Y / (uv.Max.Y - uv.Min.Y)};
        const Vec2 low = Vec2{-std::abs(part.X), -std::abs(part.Y)}, high = Vec2{1, 1} - low;
        uv = {uv.At(low), uv.At(high)};
        rect = {rect.At(low), rect.At(high)};
    }
    const Vec2 origin = place * rect.Min;
    const Vec2 along = place.X * rect.Width(), up = place.Y * rect.Height();
    const Vec2 a = origin + along, b = a + up, c = origin + up;
    const auto [left, right] = std::minmax({origin.X, a.X, b.X, c.X});
    const auto [low, high] = std::minmax({origin.Y, a.Y, b.Y, c.Y});
    if (!IsSeen({{left, low}, {right, high}})) return;
    const uint32_t first = Use(page, 6);
    const Vertex corners[] = {{origin.X, origin.Y, uv.Min.X, uv.Min.Y, color},
                              {a.X, a.Y, uv.Max.X, uv.Min.Y, color},
                              {b.X, b.Y, uv.Max.X, uv.Max.Y, color},
                              {c.X, c.Y, uv.Min.X, uv.Max.Y, color}};
    data->Vertices.insert(data->Vertices.end(), std::begin(corners), std::end(corners));
    const uint32_t order[] = {first, first + 1, first + 2, first, first + 2, first + 3};
    data->Indices.insert(data->Indices.end(), std::begin(order), std::end(order));
}

void Painter::DrawTriangles(std::span<const MeshPoint> points, std::span<const uint32_t> indices, const Texture* page) {
    scratch.Clear();
    for (const MeshPoint& point : points) scratch.AddPoint(point.Position, point.Tint, point.Uv);
    const size_t count = indices.empty() ? points.size() : indices.size();
    for (size_t i = 0; i + 2 < count; i += 3) {
        const auto at = [&](size_t k) { return indices.empty() ? static_cast<uint32_t>(k) : indices[k]; };
        scratch.AddTriangle(at(i), at(i + 1), at(i + 2));
    }
    AddMesh(scratch, page, {});
}

void Painter::DrawLine(std::span<const Vec2> points, float width, const Color& color, bool closed) {
    scratch.Clear();
    scratch.AddLine(points, width, color, closed);
    AddMesh(scratch, nullptr, {});
}

void Painter::AddMesh(const Mesh& mesh, const Texture* page, const Color& tint) {
    if (mesh.indices.empty() || !IsSeen(place.Around(mesh.bounds))) return;
    state.Area = state.Effect.Kind == Shader::Sprite ? Rect{} : Rect{{0, 0}, {1, 1}};
    const uint32_t first = Use(page, mesh.indices.size());
    const float alpha = tint.A * opacity;
    const bool plain = tint == Color{} && opacity == 1;
    const uint32_t factors[] = {static_cast<uint32_t>(std::clamp(tint.R * alpha, 0.f, 1.f) * 256),
                                static_cast<uint32_t>(std::clamp(tint.G * alpha, 0.f, 1.f) * 256),
                                static_cast<uint32_t>(std::clamp(tint.B * alpha, 0.f, 1.f) * 256),
                                static_cast<uint32_t>(std::clamp(alpha, 0.f, 1.f) * 256)};
    for (Vertex vertex : mesh.vertices) {
        const Vec2 at = place * Vec2{vertex.X, vertex.Y};
        vertex.X = at.X;
        vertex.Y = at.Y;
        if (!plain) {
            uint32_t color = 0;
            for (int i = 0; i < 4; ++i) color |= (((vertex.Color >> (8 * i)) & 255) * factors[i] >> 8) << (8 * i);
            vertex.Color = color;
        }
        data->Vertices.push_back(vertex);
    }
    for (const uint32_t index : mesh.indices) data->Indices.push_back(first + index);
}

void Painter::DrawMesh(const Mesh& mesh, const Texture* page, const Color& tint) {
    constexpr size_t FewPoints = 256;  // small meshes are cheaper to copy in each frame than to draw separately
    if (mesh.vertices.size() <= FewPoints) return AddMesh(mesh, page, tint);
    if (mesh.indices.empty() || !IsSeen(place.Around(mesh.bounds))) return;
    DrawCommand command = state;
    command.Picture = page;
    command.PictureRevision = page ? std::max({page->revision, page->drawn, page->uploadedRevision}) : 0;
    command.Kept = &mesh;
    command.KeptRevision = mesh.revision;
    command.First = 0;
    command.Count = static_cast<uint32_t>(mesh.indices.size());
    command.Area = {{0, 0}, {1, 1}};
    command.Place = place;
    command.Tint = tint.WithAlpha(tint.A * opacity);
    data->Commands.push_back(command);
}

}  // namespace Engine
