#pragma once
#include <stdexcept>

#include "client/foundation/popups/GlobalPopup.hpp"

// Questions that the player hasn't caused by a press, for example because a slow server has just answered.
namespace Gushmere::Client {

// Returns whether a popup interrupts nothing now, because the start screen, the menu or the town's street is open.
bool IsCalm();
Engine::Promise<> WaitForCalm();  // resolved as soon as IsCalm returns true

// Thrown if a question was closed without an answer, because the player has followed a link to another server.
struct UnansweredError : std::runtime_error {
    UnansweredError() : std::runtime_error("The question was closed.") {}
};
// Shows a question and returns whether the player agrees. The popup has room for long texts.
Engine::Promise<bool> AskPlayer(const Engine::PromiseOwner& owner, GlobalPopupConfig popup);

}  // namespace Gushmere::Client
