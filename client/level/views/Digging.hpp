#pragma once
#include "core/level/LevelConfig.hpp"
#include "engine/motion/Figure.hpp"

// What moles share, whatever they dig for.
namespace Gushmere::Client {

// The name of their pictures, by what they were trained for: "mole_diamond".
std::string GetMoleLook(const LevelConfig& rules);

// Brings a digger's node nearer to where he is by now. His figure, a child of it, looks that way and digs as he goes.
void ShowDigging(Engine::Node& digger, Engine::Figure& figure, Engine::Vec2 place);

}  // namespace Gushmere::Client
