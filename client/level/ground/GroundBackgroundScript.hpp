#pragma once
#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

// Draws the uncovered earth behind all underground objects.
class GroundBackgroundScript : public LevelComponent {
public:
    void Created() override { CreateMesh(); }
    void CreateMesh();
};

}  // namespace Gushmere::Client
