#include "engine/render/Mesh.hpp"

#include <algorithm>
#include <array>
#include <numbers>

#include "engine/render/GraphicsDevice.hpp"

namespace Engine {

uint64_t NextRevision() {
    static uint64_t last = 0;
    return ++last;
}

uint32_t PackColor(const Color& color, float opacity) {
    const float alpha = std::clamp(color.A * opacity, 0.f, 1.f);
    const auto byte = [&](float value) {
        return static_cast<uint32_t>(std::clamp(value, 0.f, 1.f) * alpha * 255 + 0.5f);
    };
    return byte(color.R) | byte(color.G) << 8 | byte(color.B) << 16 | static_cast<uint32_t>(alpha * 255 + 0.5f) << 24;
}

Mesh::~Mesh() {
    if (device) device->Forget(*this);
}

void Mesh::Clear() {
    revision = NextRevision();
    vertices.clear();
    indices.clear();
    bounds = {};
}

uint32_t Mesh::AddPoint(Vec2 position, const Color& color, Vec2 uv) {
    revision = NextRevision();
    if (vertices.empty()) bounds = {position, position};
    bounds.Min = {std::min(bounds.Min.X, position.X), std::min(bounds.Min.Y, position.Y)};
    bounds.Max = {std::max(bounds.Max.X, position.X), std::max(bounds.Max.Y, position.Y)};
    vertices.push_back({position.X, position.Y, uv.X, uv.Y, PackColor(color)});
    return static_cast<uint32_t>(vertices.size() - 1);
}

void Mesh::AddTriangle(uint32_t a, uint32_t b, uint32_t c) {
    revision = NextRevision();
    const uint32_t end = static_cast<uint32_t>(vertices.size());
    if (a >= end || b >= end || c >= end) return;  // such an index would make the graphics card read outside the buffer
    indices.push_back(a);
    indices.push_back(b);
    indices.push_back(c);
}

void Mesh::AddTriangle(Vec2 a, Vec2 b, Vec2 c, const Color& color) {
    const uint32_t first = AddPoint(a, color);
    for (const Vec2 at : {b, c}) {  // writes the points directly for speed, since the ground has thousands of triangles
        vertices.push_back({at.X, at.Y, 0, 0, vertices[first].Color});
        bounds = {{std::min(bounds.Min.X, at.X), std::min(bounds.Min.Y, at.Y)},
                  {std::max(bounds.Max.X, at.X), std::max(bounds.Max.Y, at.Y)}};
    }
    AddTriangle(first, first + 1, first + 2);
}

void Mesh::AddQuad(const Rect& rect, const Color& color) {
    const uint32_t first = AddPoint(rect.Min, color);
    AddPoint({rect.Max.X, rect.Min.Y}, color);
    AddPoint(rect.Max, color);
    AddPoint({rect.Min.X, rect.Max.Y}, color);
    AddTriangle(first, first + 1, first + 2);
    AddTriangle(first, first + 2, first + 3);
}

void Mesh::AddCircle(Vec2 centre, float radius, const Color& color, int corners) {
    const uint32_t middle = AddPoint(centre, color);
    for (int i = 0; i < corners; ++i) {
        const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(corners);
        AddPoint(centre + Vec2{std::cos(angle), std::sin(angle)} * radius, color);
    }
    AddFan(middle);
}

void Mesh::AddFan(uint32_t middle) {
    const uint32_t first = middle + 1, count = static_cast<uint32_t>(vertices.size()) - first;
    for (uint32_t i = 0; i < count; ++i) AddTriangle(middle, first + i, first + (i + 1) % count);
}

void Mesh::AddRoundLine(Vec2 from, Vec2 to, float width, const Color& color, int corners) {
    AddLine(std::array{from, to}, width, color);
    AddCircle(from, width / 2, color, corners);
    AddCircle(to, width / 2, color, corners);
}

void Mesh::AddLine(std::span<const Vec2> points, float width, const Color& color, bool closed) {
    // The points without repetitions, since a line between equal points has no direction.
    std::vector<Vec2> path;
    for (const Vec2 point : points) {
        if (path.empty() || Distance(path.back(), point) > 1e-6f) path.push_back(point);
    }
    if (closed && path.size() > 2 && Distance(path.front(), path.back()) <= 1e-6f) path.pop_back();
    if (path.size() < 2) return;
    closed = closed && path.size() > 2;
    const size_t count = path.size();
    const auto way = [&](size_t from) { return (path[(from + 1) % count] - path[from]).Normalized(); };
    const auto left = [](Vec2 direction) { return Vec2{-direction.Y, direction.X}; };
    const auto first = static_cast<uint32_t>(vertices.size());
    const auto add = [&](Vec2 point, Vec2 side) {
        const uint32_t a = AddPoint(point + side, color);
        const uint32_t b = AddPoint(point - side, color);
        if (a == first) return;
        AddTriangle(a - 2, a - 1, a);
        AddTriangle(a - 1, a, b);
    };
    for (size_t i = 0; i < count; ++i) {
        const Vec2 in = i > 0 || closed ? way((i + count - 1) % count) : way(0);
        const Vec2 out = i + 1 < count || closed ? way(i) : in;
        const Vec2 middle = (left(in) + left(out)).Normalized();
        const float cosine = Dot(middle, left(out));  // cosine of half the angle between the two sections of the line
        if (cosine > 0.5f) {
            add(path[i], middle * (width / 2 / cosine));
        } else {  // cuts off a corner that is too sharp
            add(path[i], left(in) * (width / 2));
            add(path[i], left(out) * (width / 2));
        }
    }
    if (!closed) return;
    const auto last = static_cast<uint32_t>(vertices.size() - 2);
    AddTriangle(last, last + 1, first);
    AddTriangle(last + 1, first, first + 1);
}

}  // namespace Engine
