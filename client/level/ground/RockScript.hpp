#pragma once
#include "client/level/LevelView.hpp"

namespace Gushmere::Client {

class SoftShadow;

// All rock bodies, hard ones before the others.
class RockScript : public LevelComponent {
public:
    void Created() override { CreateMesh(); }
    void CreateMesh();  // again after an explosion broke some of it
};

}  // namespace Gushmere::Client
