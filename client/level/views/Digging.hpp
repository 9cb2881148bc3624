#pragma once
#include "core/level/LevelConfig.hpp"
#include "engine/motion/Figure.hpp"

// Functions shared by all views of digging moles.
namespace Gushmere::Client {

// Returns the name of the mole's pictures, which depends on its training: "mole_diamond".
std::string GetMoleLook(const LevelConfig& rules);

// Moves a digger's node towards its current position. The figure, a child of the node, faces the direction of movement.
void ShowDigging(Engine::Node& digger, Engine::Figure& figure, Engine::Vec2 place);

}  // namespace Gushmere::Client
