#pragma once
#include "engine/async/Routine.hpp"
#include "engine/scene/Component.hpp"

// How the players' sheets of a result come in: they drop, some are stamped, and the best one is crowned. Each is a
// routine of the sheet's component, by its scene's clock.
namespace Gushmere::Client {

Engine::Routine DropSheet(Engine::Component& on, Engine::Handle<Engine::Node> sheet, float height, float seconds,
                          int turn);  // later ones sound higher
Engine::Routine PressStamp(Engine::Component& on, Engine::Handle<Engine::Node> stamp, float seconds);
Engine::Routine CrownSheet(Engine::Component& on, Engine::Handle<Engine::Node> laurel,
                           Engine::Handle<Engine::Node> banner, float seconds);
// As if it had been animated.
void ShowAtOnce(Engine::Node& part, bool isShown);

}  // namespace Gushmere::Client
