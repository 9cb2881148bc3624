#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "engine/maths/Geometry.hpp"

namespace Engine {

class GraphicsDevice;

struct Vertex {
    float X, Y, U, V;
    uint32_t Color;  // with premultiplied alpha, red in the lowest byte
    bool operator==(const Vertex&) const = default;
};
// Returns a new number at each call. These numbers identify the states of an object. Unlike addresses, they are never
// used again for another object.
uint64_t NextRevision();
// Converts a colour to the format of Vertex::Color.
uint32_t PackColor(const Color& color, float opacity = 1);

// A set of coloured triangles, visible from both sides. Large meshes stay on the graphics card until they change.
class Mesh {
public:
    Mesh() = default;
    Mesh(const Mesh&) = delete;
    ~Mesh();

    void Clear();
    // Adds a point and returns its index. `uv` is its position on the texture, 0 to 1 from the top left.
    uint32_t AddPoint(Vec2 position, const Color& color, Vec2 uv = {});
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
    void AddTriangle(Vec2 a, Vec2 b, Vec2 c, const Color& color);
    // Adds triangles between this point and all points added after it, which must surround this point in order.
    void AddFan(uint32_t middle);
    void AddQuad(const Rect& rect, const Color& color);
    void AddCircle(Vec2 centre, float radius, const Color& color, int corners = 32);
    // Adds a line through all points. Very sharp corners are cut off.
    void AddLine(std::span<const Vec2> points, float width, const Color& color, bool closed = false);
    // Adds a line with round ends. `corners` is the number of corners with which each end is drawn.
    void AddRoundLine(Vec2 from, Vec2 to, float width, const Color& color, int corners);

    const std::vector<Vertex>& GetPoints() const { return vertices; }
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
