#pragma once
#include "engine/render/Graphic.hpp"

namespace Engine {

// Shows a mesh that is made by code, in its node's own space. The mesh can be changed at any time, and is only uploaded
// after changes.
class MeshGraphic : public Graphic {
public:
    Engine::Mesh Mesh;
    const Texture* Page = nullptr;  // the texture that the points' texture coordinates refer to

    void Draw(Painter& painter) override { painter.DrawMesh(Mesh, Page, Tint); }
    Rect GetBounds() const override { return Mesh.GetBounds(); }
};

}  // namespace Engine
