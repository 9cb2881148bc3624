#pragma once
#include "engine/async/Routine.hpp"
#include "engine/scene/Component.hpp"

// Animations for the result sheets of all players: the sheets drop in, some are stamped, and the best one gets a crown.
// Each function is a routine that uses the scene's clock.
namespace Gushmere::Client {

Engine::Routine DropSheet(Engine::Component& on, Engine::Handle<Engine::Node> sheet, float height, float seconds,
                          int turn);  // the sheet's position in a series; later sheets have a higher-pitched sound
Engine::Routine PressStamp(Engine::Component& on, Engine::Handle<Engine::Node> stamp, float seconds);
Engine::Routine AnimateWinnerSheet(Engine::Component& on, Engine::Handle<Engine::Node> laurel,
                                   Engine::Handle<Engine::Node> banner, float seconds);
// Shows or hides a node immediately, without an animation.
void ShowAtOnce(Engine::Node& part, bool isShown);

}  // namespace Gushmere::Client
