#pragma once
#include "client/level/LevelView.hpp"
#include "engine/render/Mesh.hpp"

namespace Gushmere::Client {

// All rock bodies, hard ones before the others.
class RockScript : public LevelComponent {
public:
    void Created() override { CreateMesh(); }
    void CreateMesh();  // again after an explosion broke some of it

private:
    void AddBody(Engine::Mesh& mesh, const RockWell& body);
};

}  // namespace Gushmere::Client
