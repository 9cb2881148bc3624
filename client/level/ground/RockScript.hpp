#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/Mesh.hpp"

namespace Gushmere::Client {

// Draws all rocks, with hard ones in front of the others.
class RockScript : public LevelComponent {
public:
    void Created() override { CreateMesh(); }
    void CreateMesh();  // must be called again after an explosion has destroyed rock

private:
    void AddBody(Engine::Mesh& mesh, const RockWell& body);
};

}  // namespace Gushmere::Client
