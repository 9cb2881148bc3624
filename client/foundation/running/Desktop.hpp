#pragma once
#include "client/foundation/running/Singleton.hpp"
#include "engine/app/Platform.hpp"

namespace Gushmere::Client {

// Tells whether the game is running on a desktop system, with a mouse, a window and a way to quit. This doesn't depend
// on the edition: one that was designed for phones can also run on a desktop.
//
//   settings->mouse->SetActive(Desktop::IsHere());
class Desktop : public Singleton<Desktop> {
public:
    bool IsDesktop = !Engine::IsPhone();  // whether this is a desktop system; tests and tools can change it
    static bool IsHere() { return Instance()->IsDesktop; }
};

}  // namespace Gushmere::Client
