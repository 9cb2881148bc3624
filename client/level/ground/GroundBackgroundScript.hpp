#pragma once
#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

// The uncovered earth behind everything that lies in it.
class GroundBackgroundScript : public LevelComponent {
public:
    void Created() override { CreateMesh(); }
    void CreateMesh();
};

}  // namespace Gushmere::Client
