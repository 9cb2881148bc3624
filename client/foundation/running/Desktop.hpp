#pragma once
#include "client/foundation/running/Singleton.hpp"
#include "engine/app/Platform.hpp"

namespace Gushmere::Client {

// Where the game runs now, whoever it was made for: on a desktop players have a mouse, a window and a way out.
//
//   settings->mouse->SetActive(Desktop::IsHere());
class Desktop : public Singleton<Desktop> {
public:
    bool Is = !Engine::IsPhone();  // tests and tools may say otherwise, before a screen opens
    static bool IsHere() { return Instance()->Is; }
};

}  // namespace Gushmere::Client
