#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/maths/Geometry.hpp"

namespace Engine {

class GraphicsDevice;

struct Vertex {
    float X, Y, U, V;
    uint32_t Color;  // premultiplied, red in the lowest byte
    bool operator==(const Vertex&) const = default;
};
// Never the same number twice: a new thing at an old thing's address isn't taken for it.
uint64_t NextRevision();
// Colours as the card takes them.
uint32_t PackColor(const Color& color, float opacity = 1);

// Coloured triangles, of any number. Both faces are seen. Large ones stay on the card until they change.
class Mesh {
public:
    Mesh() = default;
    Mesh(const Mesh&) = delete;
    ~Mesh();

    void Clear();
    // Answers the point's number. `uv` is a place on the page it is drawn with, 0 to 1 from the top left.
    uint32_t AddPoint(Vec2 position, const Color& color, Vec2 uv = {});
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
    void AddTriangle(Vec2 a, Vec2 b, Vec2 c, const Color& color);
    // From this point to all that were added after it, which lie round it in order.
    void AddFan(uint32_t middle);
    void AddQuad(const Rect& rect, const Color& color);
    void AddCircle(Vec2 centre, float radius, const Color& color, int corners = 32);
    // Through all points, with sharp corners cut where they would reach far out.
    void AddLine(std::span<const Vec2> points, float width, const Color& color, bool closed = false);
    // With round ends, of so many corners.
    void AddRoundLine(Vec2 from, Vec2 to, float width, const Color& color, int corners);

    const std::vector<Vertex>& GetPoints() const { return vertices; }
    size_t TriangleCount() const { return indices.size() / 3; }
    const Rect& GetBounds() const { return bounds; }

private:
    friend class GlDevice;
    friend class Painter;

    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;
    Rect bounds;
    uint64_t revision = NextRevision();
    mutable uint64_t uploadedRevision = 0;
    mutable uint32_t vertexArray = 0, vertexBuffer = 0, indexBuffer = 0;
    mutable GraphicsDevice* device = nullptr;
};

}  // namespace Engine
