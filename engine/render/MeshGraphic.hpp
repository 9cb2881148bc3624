#pragma once
#include "engine/render/Graphic.hpp"

namespace Engine {

// Shows triangles that code makes, in its node's own space. Change Mesh whenever you like; what is unchanged stays on
// the card.
class MeshGraphic : public Graphic {
public:
    Engine::Mesh Mesh;
    const Texture* Page = nullptr;  // what its points' uv refer to

    void Draw(Painter& painter) override { painter.DrawMesh(Mesh, Page, Tint); }
    Rect GetBounds() const override { return Mesh.GetBounds(); }
};

}  // namespace Engine
